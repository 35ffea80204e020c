// The conference of a share policy: it begins, breaks and ends.

#include <bit>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/SignatureInfo.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "qvo/sdk/share_records.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;
using This = AuxSharePolicy;

std::unique_ptr<SharePolicy> MakeAuxSharePolicy() {
    return std::make_unique<AuxSharePolicy>();
}

This::AuxSharePolicy() = default;

// ---- Joining ----

void This::HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle) {
    LOG(Info) << "HandleJoinConfResult, confHandle: " << confHandle;
    // Kept until LeaveConfProc clears it; StartScreenShareTrack puts it into the usage event of a
    // started share.
    m_confId = joinResult.confId;
    ConfFactory::GetInstance().ForwardJoinConfResultToConfJoin(joinResult, confHandle);
}

void This::SetDataConfParam(uint32_t confHandle) {
    LOG_VALUES(Info, confHandle);
    // The handle is kept before the conference is looked up. With no conference object the method
    // returns early, so the handle is set all the same, but the engine is not told whether several
    // shares at once are supported.
    m_confHandle = confHandle;
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) return;
    const uint32_t supportMultiShare = conf->GetConfDetail().confStatus.supportMultiShare;
    LOG_VALUES(Info, supportMultiShare);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE, supportMultiShare);
}

void This::JoinDataConfSuccess() {
    if (m_isRecordCallbackEnabled) EnableRecordCallback();
    // The second of the two things IsInDataConf asks for; the other is the handle from
    // SetDataConfParam. Until both are there, the queries that go through IsInDataConf answer
    // false.
    m_isJoined = true;
    LogState();
}

void This::LogState(std::source_location where) const {
    LOG_AT(where, Info) << "m_auxShareState.confHandle = " << m_confHandle.load()
                        << ", m_auxShareState.isInScreenShare() = " << IsInScreenShare()
                        << ", m_auxShareState.selfUserId = " << m_selfUserId;
}

// ---- Leaving ----

void This::LeaveConfProc() {
    LogState();
    // This has to come before the resets below: it reads m_isInSendScreenShare, m_shareUserSet and
    // m_startShareParam to decide what to save and stop. After the resets it would find no share
    // and return early. The false marks a plain leave and is passed on to the reconnector.
    StopShareBeforeLeave(false);
    GetWbService().LeaveConfProc();

    m_confId.clear();
    m_selfUserId = 0;
    m_confHandle = 0;
    m_isJoined = false;
    m_isInSendScreenShare = false;
    m_shareUserSet.Clear();
    m_appShareHwnd = 0;
    // Only the wish to start again is dropped; the other start parameters stay as they were.
    m_startShareParam.needReStart = false;
    m_auxNotifyMap.clear();
    m_annoNotifyMap.clear();
    m_auxWatchMap.clear();
    m_annoStatusSet.clear();
}

void This::LeaveConfByReconnect(uint32_t isLeaveConf) {
    // The argument is only logged. Whatever its value, the whole of LeaveConfProc follows.
    LOG_VALUES(Info, isLeaveConf);
    LeaveConfProc();
}

/// What the user shares is kept, for when the conference is joined again.
void This::StopShareBeforeLeave(bool isReconnect) {
    // Control ends in every case, even when nobody shares and the method returns early below.
    m_remoteControl.End();
    if (m_isInSendScreenShare) {
        const StartShareParam& share = m_startShareParam;
        // Numbers of the reconnector's shareType. A share that is neither camera nor window is
        // saved as kScreen, so it goes out as 2.
        enum Kept : uint32_t { kWindow = 1, kScreen = 2, kCamera = 4 };
        ConfReconnector& reconnector = ConfReconnector::GetInst();
        reconnector.SaveDataShareForReconnect(
            {.shareType = share.type == StartShareParam::kCamera   ? kCamera
                          : share.type == StartShareParam::kWindow ? kWindow
                                                                   : kScreen,
             .shareHwnd = share.shareHwnd,
             .index = share.index,
             .shareAudio = share.shareAudio,
             .shareStrategy = share.shareStrategy},
            isReconnect);
        // std::bit_cast compiles only if both types have the same size and are trivially copyable,
        // so a field added to one of them alone breaks the build instead of the data.
        reconnector.SaveDataShareForReconnectMobile(std::bit_cast<MobileDataShareParam>(m_castShareParam),
                                                    isReconnect);
        // Comes after the saving, which still needs the parameters of the running share.
        StopShare();
    } else if (m_shareUserSet.IsEmpty()) {
        // Neither the user nor anybody else shares, so there is no share state to reset. When only
        // others share, nothing is saved, but the reset below still happens.
        return;
    }
    ResetShareState();
}

void This::StopShareByReconnect() {
    LOG(Info) << "in";
    // While the conference is being rejoined nothing is saved or stopped, and remote control is
    // not ended either.
    if (ConfReconnector::GetInst().m_isRejoinConf) return LOG(Info) << "rejoin conf. return.";
    StopShareBeforeLeave(true);
}
void This::ReStartShareAfterReconnect() {
    ConfReconnector::GetInst().ReStartShareAfterReconnect();
}

// ---- What is shared ----

bool This::IsInDataConf() {
    // Both are needed: the handle alone may be set before the join has succeeded.
    return m_isJoined && m_confHandle != 0;
}
bool This::IsInSharing() {
    return IsInDataConf() && (IsInScreenShare() || GetWbService().IsWbSharing());
}
bool This::IsInSendShare() {
    // The bare flag, without asking whether the conference is joined. With the flag set and
    // m_confHandle still 0, this answers true while IsInSendScreenShare answers false.
    return m_isInSendScreenShare;
}
bool This::IsInSendScreenShare() {
    return IsInDataConf() && m_isInSendScreenShare;
}
bool This::IsInWbSharing() {
    return IsInDataConf() && GetWbService().IsWbSender();
}
bool This::IsInSharingCamera() {
    return IsInSendScreenShare() && m_startShareParam.type == StartShareParam::kCamera;
}
bool This::IsInRecvSharing(uint32_t userId) {
    // Goes by what the user watches, not by who shares: somebody whose share is not being watched
    // gives false. The watch is looked up by the RTC user id, hence the conversion.
    const bool isWatched = IsWatching(RtcUserIdOf(userId));
    LOG_VALUES(Info, userId, isWatched);
    return isWatched;
}
bool This::IsAuxMultiShare() {
    IConference* conf = GetConfFactory()->GetConfObject();
    // Without a conference object the answer is false, and the detail is not touched.
    return conf && conf->GetConfDetail().confStatus.multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE;
}

AuxShareWbService& This::GetWbService() {
    // Chosen anew at each call, and each service holds its own state. A start and the stop that
    // belongs to it reach the same service only as long as IsSmartBoard gives the same answer, so
    // do not keep the reference for later.
    return AuxDataConfMang::GetInstance().IsSmartBoard() ? m_wbQuorba : m_wbService;
}
