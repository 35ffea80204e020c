/*
 * Limits how long a share may take to start, with one timer for the user's own share or whiteboard
 * and one for the share of a participant. Callers start a timer when the wait begins and stop it
 * once the share is there or given up. ShareFollower handles the end of the first wait. At the end
 * of the second, the state of the connection and of the received share decides between waiting
 * again, doing nothing and reporting a failure.
 */
#include "dataconf/DataShareTimeOutManager.h"

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareRecords.h"
#include "msgcenter/EngineFollower.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/server_operations.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Settings.h"

namespace {

// Milliseconds.
constexpr uint32_t kOwnShareTimeout = 30000;
constexpr uint32_t kOwnWhiteBoardTimeout = 10000;
// Also the length of a further wait. If the connection is down when the timer runs out, the same
// limit starts anew, so a failure may be reported up to 40 seconds after the connection is back.
constexpr uint32_t kReceivedShareTimeout = 40000;

}  // namespace

DataShareTimeOutManager::DataShareTimeOutManager()
    : m_dataShareTimer("DataShareTimeOutManager: own share",
                       [] { ShareFollower::Get().HandleStartShareTimerOutNotify(); }),
      m_recvShareTimer("DataShareTimeOutManager: received share",
                       [this] { HandleRecvShareTimerOutNotify(); }) {}

void DataShareTimeOutManager::StartDataShareTimer() {
    m_dataShareTimer.Start(kOwnShareTimeout);
}

void DataShareTimeOutManager::StartWhiteBoardDataShareTimer() {
    LOG(Info) << "start whiteboard timer";
    m_dataShareTimer.Start(kOwnWhiteBoardTimeout);
}

// OwnShare::Start takes a running timer as the sign that the application still waits for the
// result of an earlier share. It therefore has to be stopped as soon as that result is settled.
void DataShareTimeOutManager::StopDataShareTimer() {
    LOG(Info) << "stop datashare timer";
    m_dataShareTimer.Stop();
}

void DataShareTimeOutManager::StartShareTimer() {
    m_recvShareTimer.Start(kReceivedShareTimeout);
}

void DataShareTimeOutManager::StopShareTimer() {
    m_recvShareTimer.Stop();
}

// The participant's id is kept for the usage event that a later timeout sends. Without this call,
// that event would carry the id of an earlier sharer, or none.
void DataShareTimeOutManager::UpdateSharerInfo(const SharerInfo& sharer) {
    m_sharerPid = copying::TextOf(sharer.participantId);
    LOG(Info) << "clientType:" << sharer.clientDeviceType << ", pid:" << m_sharerPid;
}

void DataShareTimeOutManager::AddShareReconnectEvent(uint32_t state, uint32_t portType) {
    const auto& dataConf = DataLogicManager::GetInstance();
    UtEventNotify::AddUtEventDataShareReconnect(dataConf.GetConfId(), dataConf.IsInDataConf(), state,
                                                static_cast<int32_t>(portType));
}

void DataShareTimeOutManager::HandleRecvShareTimerOutNotify() {
    // During a break, the servers send no list of participants. So the participant may have stopped sharing
    // without the library knowing it, and the wait goes on.
    const uint32_t connectionStatus = oko_confctrl_get_confctrl_status();
    if (connectionStatus == kLinkReconnecting || connectionStatus == kLinkConnecting)
        return StartShareTimer();
    const auto& dataConf = DataLogicManager::GetInstance();
    // A received screen counts as visible only after its first key frame, while another kind of
    // share counts as soon as it is received. So a screen share without a key frame is reported as
    // failed below.
    const bool isScreenReceived = dataConf.IsInRecvScreenShare();
    LOG(Info) << "IsInDataConf: " << dataConf.IsInDataConf()
              << " hasRecvKeyFrame: " << dataConf.HasRecvKeyFrame()
              << " IsInRecvSharing: " << dataConf.IsInRecvSharing()
              << " IsInRecvScreenSharing: " << isScreenReceived;
    // Nothing is wrong if the share can be seen.
    if (dataConf.IsInRecvSharing() && (!isScreenReceived || dataConf.HasRecvKeyFrame())) return;

    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_RECV_SHARE_FAILED);
    // In this mode ShareFollower takes over once the application has been told, and the usage
    // event below is not sent from here.
    if (EngineFollower::Get().IsAuxShareMode()) return ShareFollower::Get().HandleRecvShareTimerOutNotify();
    UtEventNotify::AddUtEventRecvShareTimeout(dataConf.GetConfId(), dataConf.IsInDataConf(), m_sharerPid,
                                              GetSettings().localIp);
}
