// AuxSharePolicy: how its conference begins, breaks and ends.

#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/share_records.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxDataConfMang.h"
#include "sharing/AuxSharePolicy.h"
#include "util/Config.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

std::unique_ptr<SharePolicy> MakeAuxSharePolicy() {
    return std::make_unique<AuxSharePolicy>();
}

AuxSharePolicy::AuxSharePolicy()
    : m_restartLimit("AuxSharePolicy: until the engine restarts the user's share",
                     [] { CurrentRejoin().GiveUpShare(); }),
      m_ownLayerLimit("AuxSharePolicy: until the user's layer has opened", [this] { OnOwnLayerTimeOut(); }) {}

// ---- Joining ----

void AuxSharePolicy::SetDataConfParam(uint32_t confHandle) {
    LOG_VALUES(Info, confHandle);
    m_confHandle = confHandle;
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    m_confId = conf->confStatus.confId;
    // After a break of the media room alone, the userId is known already.
    m_selfUserId = conf->m_selfInfo.userId;
    TellMultiShareSupport();
}

void AuxSharePolicy::TellMultiShareSupport() {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !m_confHandle) return;
    const uint32_t supportMultiShare = conf->confStatus.supportMultiShare;
    LOG_VALUES(Info, supportMultiShare);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE, supportMultiShare);
}

void AuxSharePolicy::JoinDataConfSuccess() {
    if (m_settings.isRecordCallbackEnabled) EnableRecordCallback();
    RepeatSettings();
    m_isJoined = true;
    LogState();
    // If a rejoin was refused, the user has no userId at the moment. The last list of participants then
    // belongs to a connection that is lost.
    const ConfInfoRecord* conf = CurrentConf();
    m_isListed = m_isListed && conf && conf->m_selfInfo.userId != 0;
    if (m_isListed) CurrentRejoin().ReStartShareAfterReconnect();
}

void AuxSharePolicy::LogState(std::source_location where) const {
    LOG_AT(where, Info) << "m_auxShareState.confHandle = " << m_confHandle.load()
                        << ", m_auxShareState.isInScreenShare() = " << IsInScreenShare()
                        << ", m_auxShareState.selfUserId = " << m_selfUserId;
}

// ---- Leaving ----

/// Ends all shares. ForNextConf keeps what the application has set.
void AuxSharePolicy::LeaveConfProc() {
    LogState();
    m_remoteControl.End();
    if (CurrentRejoin().m_isRejoinConf) KeepShare();
    const bool isAnythingShared = m_own.IsWanted() || !m_shareUserSet.IsEmpty() || !m_auxNotifyMap.empty();
    m_own.Leave();
    if (isAnythingShared) ResetShareState();
    GetWbService().Leave();
    m_isJoined = false;
}
std::unique_ptr<SharePolicy> AuxSharePolicy::ForNextConf() const {
    auto next = std::make_unique<AuxSharePolicy>();
    next->m_settings = m_settings;
    // The engine may still open these annotation layers. Then they are closed, because they are not wanted.
    for (const auto& [userId, isDue] : m_requestedLayers) next->m_requestedLayers[userId] = false;
    return next;
}

void AuxSharePolicy::LeaveConfByReconnect(uint32_t isLeaveConf) {
    LOG_VALUES(Info, isLeaveConf);
    LeaveConfProc();
}

/// Keeps the user's share, to restore it after the rejoin. A cast is not kept, because its pictures come from
/// another device.
void AuxSharePolicy::KeepShare() const {
    const std::optional<AuxShareWish> share = m_own.Wanted();
    if (!share || share->kind == AuxShareWish::kCast) return;
    DataShareParam kept{.shareType = share->kind == AuxShareWish::kWhiteBoard ? DataShareParam::kWhiteBoard
                                     : share->kind == AuxShareWish::kCamera   ? DataShareParam::kCamera
                                     : share->kind == AuxShareWish::kWindow   ? DataShareParam::kWindow
                                                                              : DataShareParam::kScreen};
    COPY_FIELDS(kept, *share, shareHwnd, isPrimaryMonitor, index, shareAudio, shareStrategy, width, height,
                cameraName, cameraPath);
    if (share->isSoundRefused) kept.shareAudio = 0;
    // A share that the user has asked for during the break replaces the share that has just ended.
    if (!CurrentWishes().share) CurrentWishes().share = kept;
    // The reason with which the end of the share is reported.
    if (!share->IsWhiteBoard()) OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 1);
}

/// The engine restarts the user's share. The shares of participants go on. If the restart does not come soon,
/// the share is given up, because the user would not expect it to begin later.
void AuxSharePolicy::StopShareByReconnect() {
    constexpr uint32_t kRestartTimeout = 30000;  // milliseconds
    LOG(Info) << "in";
    if (CurrentRejoin().m_isRejoinConf) return LOG(Info) << "rejoin conf. return.";
    m_remoteControl.End();
    KeepShare();
    m_own.Leave();
    m_restartLimit.Start(kRestartTimeout);
}
void AuxSharePolicy::ReStartShareAfterReconnect() {
    m_restartLimit.Stop();
    if (CurrentRejoin().m_isRejoinConf) return LOG(Info) << "begins when the conference is there again";
    CurrentRejoin().ReStartShareAfterReconnect();
}

// ---- What is shared ----

bool AuxSharePolicy::IsInDataConf() {
    return m_isJoined && m_confHandle != 0;
}
bool AuxSharePolicy::IsInSharing() {
    return IsInDataConf() && (m_own.IsShown() || !m_shareUserSet.IsEmpty() || GetWbService().IsWbSharing());
}
bool AuxSharePolicy::IsInSendShare() {
    return m_own.IsScreenShown();
}
bool AuxSharePolicy::IsInSendScreenShare() {
    return IsInDataConf() && m_own.IsScreenShown();
}
bool AuxSharePolicy::IsInWbSharing() {
    return IsInDataConf() && m_own.IsWhiteBoardShown();
}
bool AuxSharePolicy::IsInSharingCamera() {
    return IsInSendScreenShare() && m_own.Wish().kind == AuxShareWish::kCamera;
}
bool AuxSharePolicy::IsInRecvSharing(uint32_t userId) {
    const bool isWatched = IsWatching(RtcUserIdOf(userId));
    LOG_VALUES(Info, userId, isWatched);
    return isWatched;
}
bool AuxSharePolicy::IsAuxMultiShare() {
    ConfInfoRecord* conf = CurrentConf();
    return conf && conf->confStatus.multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE;
}

AuxShareWbService& AuxSharePolicy::GetWbService() {
    return AuxDataConfMang::GetInstance().IsSmartBoard() ? m_wbQuorba : m_wbService;
}
