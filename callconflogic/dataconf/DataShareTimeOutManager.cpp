#include "dataconf/DataShareTimeOutManager.h"

#include "conffactory/ShareRecords.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/EngineFollower.h"
#include "qvo/notifications.h"
#include "util/Copy.h"
#include "util/Settings.h"
#include "util/UtEventNotify.h"

using This = DataShareTimeOutManager;

namespace {

// Milliseconds.
constexpr uint32_t kOwnShare = 30000;
constexpr uint32_t kOwnWhiteBoard = 10000;
constexpr uint32_t kReceivedShare = 40000;

}  // namespace

This::DataShareTimeOutManager()
    : m_dataShareTimer("DataShareTimeOutManager: own share",
                       [] { ShareFollower::Get().HandleStartShareTimerOutNotify(); }),
      m_recvShareTimer("DataShareTimeOutManager: received share",
                       [this] { HandleRecvShareTimerOutNotify(); }) {}

void This::StartDataShareTimer() {
    m_dataShareTimer.Start(kOwnShare);
}

void This::StartWhiteBoardDataShareTimer() {
    LOG(Info) << "start whiteboard timer";
    m_dataShareTimer.Start(kOwnWhiteBoard);
}

void This::StopDataShareTimer() {
    LOG(Info) << "stop datashare timer";
    m_dataShareTimer.Stop();
}

void This::StartShareTimer() {
    m_recvShareTimer.Start(kReceivedShare);
}

void This::StopShareTimer() {
    m_recvShareTimer.Stop();
}

void This::UpdateSharerInfo(const SharerInfo& sharer) {
    m_sharerPid = copying::TextOf(sharer.participantId);
    LOG(Info) << "clientType:" << sharer.clientDeviceType << ", pid:" << m_sharerPid;
}

void This::AddShareReconnectEvent(uint32_t state, uint32_t portType) {
    const auto& dataConf = DataLogicManager::GetInstance();
    UtEventNotify::AddUtEventDataShareReconnect(dataConf.GetConfId(), dataConf.IsInDataConf(), state,
                                                static_cast<int32_t>(portType));
}

void This::HandleRecvShareTimerOutNotify() const {
    const auto& dataConf = DataLogicManager::GetInstance();
    const bool isScreen = dataConf.IsInRecvScreenShare();
    LOG(Info) << "IsInDataConf: " << dataConf.IsInDataConf()
              << " hasRecvKeyFrame: " << dataConf.HasRecvKeyFrame()
              << " IsInRecvSharing: " << dataConf.IsInRecvSharing() << " IsInRecvScreenSharing: " << isScreen;
    if (dataConf.IsInRecvSharing() && (!isScreen || dataConf.HasRecvKeyFrame())) return;  // it is there

    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_RECV_SHARE_FAILED);
    if (EngineFollower::Get().IsAuxShareMode()) return ShareFollower::Get().HandleRecvShareTimerOutNotify();
    UtEventNotify::AddUtEventRecvShareTimeout(dataConf.GetConfId(), dataConf.IsInDataConf(), m_sharerPid,
                                              GetSettings().localIp);
}
