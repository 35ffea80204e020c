#include "dataconf/OwnShare.h"

#include <algorithm>

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataConference.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/ClosingClick.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/E2EEUtil.h"
#include "oko_conf_sdk/messages.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentStay.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "telemetry/UtEventNotify.h"
#include "told/UIDispatcher.h"
#include "util/LogValues.h"
#include "util/Settings.h"

namespace {

constexpr uint8_t kRequest = 1;
constexpr uint8_t kRelease = 0;
// Milliseconds.
constexpr uint32_t kReleaseTimeout = 10000;      // for the confirmation that a token was released
constexpr uint32_t kReleaseRetryPause = 1000;    // before a refused release is repeated
constexpr uint64_t kCameraSwitchTimeout = 3000;  // for the report that the earlier camera has ended

constexpr uint32_t kMaxReleaseRetries = 2;  // how often a refused release is repeated

}  // namespace

OwnShare::OwnShare(DataConference& conf)
    : m_conf(conf),
      m_endTimer("OwnShare: the end of the last one", [this] { HandleEndTimeOut(); }),
      m_stopAgain("OwnShare::StopAgain", [this] { StopAgain(); }) {}

// ---- What the user wants ----

tagSDKERR OwnShare::Start(const ShareRequest& request) {
    // An earlier share may be waiting for the next data conference, after a break. The new one waits in its
    // place.
    const bool hasEarlierWish = std::exchange(CurrentWishes().share, std::nullopt) || m_conf.stay->wish;
    if (!m_conf.isIn && !m_conf.IsComingBack() && !hasEarlierWish) {
        LOG(Warn) << " not in dataconf";
        return SDKERR_NOT_IN_DATA_CONF;
    }
    LOG(Info) << "kind: " << request.kind << ", shareHwnd: " << request.hwnd << ", index: " << request.index
              << ", shareAudio: " << request.shareAudio << ", shareStrategy: " << request.shareStrategy
              << ", state: " << m_state;
    const bool isAnotherWindow = m_state == kRunning && m_request.hwnd != 0 && request.hwnd != 0;
    // If the library refuses to remove an old window, the share is started again. Otherwise participants
    // would see both windows.
    if (isAnotherWindow && RemoveSharedWindows()) return SwitchWindow(request);
    CurrentWishes().isDrawingRefused = false;
    // The application may still wait for the result of the earlier share. If both are of the same kind, the
    // result of the new one is enough.
    const auto& earlier = m_conf.stay->wish;
    const bool isResultDue = earlier && m_conf.stay->timeOuts.IsDataShareTimerRunning();
    if (isResultDue && earlier->IsWhiteBoard() != request.IsWhiteBoard()) TellRefusal(0);
    m_conf.stay->wish = request;
    m_conf.stay->wish->isNew = !m_conf.isIn;
    m_conf.stay->timeOuts.StartDataShareTimer();
    if (m_conf.isIn) Pursue();
    return SDKERR_SUCCESS;
}

void OwnShare::Stop() {
    DropWish();
    if (m_state != kNone) Pursue();
    m_conf.UpdateIsRecordData();
}

void OwnShare::StopAgain() {
    if (m_isStopRefused) StopPictures();
    for (const DataToken token : std::set(m_keptTokens)) {
        const bool isWantedAgain = IsUnderWay() && token == m_request.Token();
        if (!isWantedAgain) Release(token);
    }
    RepeatRefusedStop();
    if (m_state == kNone && m_isTold) Finish();
}

void OwnShare::DropWish() {
    m_conf.stay->wish.reset();
    m_conf.stay->timeOuts.StopDataShareTimer();
}

void OwnShare::Resume() {
    const auto& wish = m_conf.stay->wish;
    if (!wish || m_state != kNone) return;
    if (wish->hwnd != 0 && !IsThere(wish->hwnd)) {
        LOG(Info) << "app has been close";
        return GiveUp();
    }
    if (!wish->IsWhiteBoard() && !wish->isNew && IsShareOfOtherShown()) {
        LOG(Info) << "a participant shares by now";
        return GiveUp();
    }
    m_conf.stay->timeOuts.StartDataShareTimer();
    Pursue();
}

void OwnShare::Leave() {
    if (m_state != kNone && m_state != kEnding) {
        StopSending();
        OperateToken(kRelease, m_request.Token());
    }
    m_stopAgain.Stop();
    m_isStopRefused = false;  // whatever was refused ends with the data conference
    m_keptTokens.clear();
    if (m_state == kNone) return TellOver();
    Finish();
    // Limits how long the share waits for the next data conference.
    if (m_conf.stay->wish) m_conf.stay->timeOuts.StartDataShareTimer();
}

void OwnShare::GiveUp(tagSDKERR reason) {
    if (!m_conf.stay->wish) return;
    if (m_state == kRunning) {
        m_stopReason = reason;
    } else {
        TellRefusal(reason);
    }
    Stop();
}

void OwnShare::HandleStartTimeOut() {
    static constexpr const char* kStages[] = {"default",      "request token",   "token gotten",
                                              "token gotten", "channel created", "sharing success",
                                              "default"};
    static_assert(std::size(kStages) == kEnding + 1, "one text for each State, in its order");
    if (!m_conf.stay->wish || m_state == kRunning) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_START_SHARE_RESULT, SDKERR_TIMEOUT);
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_start_data_share",
                                        .reason = SDKERR_TIMEOUT,
                                        .reasonDesc = kStages[m_state],
                                        .isTimed = true,
                                        .isSender = true,
                                        .captureType = -1,
                                        .localIp = GetSettings().localIp});
    const bool isWhiteBoard = m_conf.stay->wish->IsWhiteBoard();
    share::OnStartFailed(SDKERR_TIMEOUT, isWhiteBoard);
    if (isWhiteBoard) TellRefusal(SDKERR_TIMEOUT);
    Stop();
}

tagSDKERR OwnShare::SetShareAudio(bool shareAudio) {
    m_conf.stay->wish->shareAudio = shareAudio;
    if (!IsUnderWay()) return SDKERR_SUCCESS;
    m_request.shareAudio = shareAudio;
    if (!IsRunning()) return SDKERR_SUCCESS;
    UtEventNotify::AddUtEventIsShareAudio(shareAudio);
    const tagSDKERR result = SwitchComputerSound(shareAudio);
    // A restored share has no sound either.
    if (result) m_request.shareAudio = m_conf.stay->wish->shareAudio = false;
    return result;
}

void OwnShare::SetShareStrategy(uint32_t shareStrategy) {
    m_request.shareStrategy = shareStrategy;
    if (m_conf.stay->wish) m_conf.stay->wish->shareStrategy = shareStrategy;
    if (m_conf.isIn) DataConfSdkWrapper::SetShareStrategy(m_conf.handle, shareStrategy);
}

// ---- Starting ----

/// Takes the next step towards what the user wants.
void OwnShare::Pursue() {
    const auto& wish = m_conf.stay->wish;
    switch (m_state) {
        case kNone:
            return wish ? Ask() : void();
        case kAsked:
        case kGranted:  // the same token allows another share
            return wish && wish->Token() == m_request.Token() ? void() : End();
        case kEnding:
            return;
        default:
            if (m_state != kRunning || !wish || wish->Type() != DATA_SHARE_CAMERA ||
                m_request.Type() != DATA_SHARE_CAMERA) {
                return End();
            }
            return BeginSharing();  // the share goes on with another camera
    }
}

void OwnShare::Ask() {
    TellOver();  // the library has refused to end the last share, which this one replaces
    m_request = *m_conf.stay->wish;
    m_stopReason = 0;
    if (E2EEUtil::IsWanted()) {  // the data-conference library does not encrypt from end to end
        LOG(Warn) << "media are encrypted from end to end, and this share would not be";
        ReportStart(static_cast<int32_t>(SDKERR_SHARE_NOT_ENCRYPTED), "not encrypted", false);
        return GiveUp(SDKERR_SHARE_NOT_ENCRYPTED);
    }
    m_state = kAsked;
    UtEventNotify::StartUtEvent("ut_index_data_share");
    m_conf.UpdateIsRecordData();
    if (!m_request.IsWhiteBoard()) {
        DataConfSdkWrapper::SetDataConfCodec(m_conf.handle, m_conf.stay->way.info.dataCodecVer);
        m_conf.share.DeployDataDotFeq();
    }
    const int result = OperateToken(kRequest, m_request.Token());
    if (result == 0) return LOG(Info) << "request token success";
    LOG(Error) << "request token fail";
    ReportStart(result, m_request.IsWhiteBoard() ? "request token failed" : "request oko_conf_operate_token",
                true);
    m_state = kNone;
    TellRefusal(0);
    Stop();
}

void OwnShare::HandleAnswer(const tagCOMPT_TOKEN_INFO& answer) {
    constexpr uint8_t kRefused = 1;
    const auto token = static_cast<DataToken>(answer.tokenType);
    if (answer.result == 0) return HandleGranted(token);
    if (token != m_request.Token() || (m_state != kAsked && m_state != kEnding)) return;
    LOG(Error) << "request token fail. type: " << token;
    const auto& wish = m_conf.stay->wish;
    if (m_state == kAsked && wish && wish->Token() == token) {
        TellRefusal(answer.result == kRefused ? uint32_t{SDKERR_ONLY_CHAIRMAN_SHARES} : 0);
        DropWish();
    }
    Finish();
    Pursue();
}

void OwnShare::HandleGranted(DataToken token) {
    if (m_state == kNone || token != m_request.Token()) {
        LOG(Warn) << "the token is no longer wanted. type: " << token;
        Release(token);
        return;
    }
    if (m_state != kAsked) return;
    LOG(Info) << "request token success. type: " << token;
    m_endTimer.Stop();
    m_keptTokens.erase(token);
    m_state = kGranted;
    const auto& wish = m_conf.stay->wish;
    if (!wish || wish->Token() != token) return End();
    if (token == DATA_TOKEN_WHITEBOARD) Begin();
}

void OwnShare::HandleSession() {
    if (m_state == kAsked) HandleGranted(DATA_TOKEN_SHARE);
    if (m_state == kGranted) BeginSharing();
}

/// Starts a whiteboard.
void OwnShare::Begin() {
    if (ClosingClick::IsWaiting(Closes::WhiteBoard)) return LOG(Info) << "the user is about to stop it";
    m_request = *m_conf.stay->wish;
    m_state = kBegun;
    DataConfSdkWrapper::SetShareStrategy(m_conf.handle, m_request.shareStrategy);
    UtEventNotify::State().shareStrategy = m_request.shareStrategy;
    if (m_conf.board.Create()) return;
    if (!m_areBoardsLoaded) {
        m_state = kGranted;
        return LOG(Info) << "whiteboards are still being loaded";
    }
    TellRefusal(0);
    Stop();
}

void OwnShare::HandleBoardsLoaded() {
    m_areBoardsLoaded = true;
    if (m_state == kGranted && m_request.IsWhiteBoard()) Begin();
}

void OwnShare::BeginSharing() {
    if (ClosingClick::IsWaiting(Closes::Share)) return LOG(Info) << "the user is about to stop it";
    const bool isCameraSwitch = m_state == kRunning;  // the share goes on with another camera
    m_request = *m_conf.stay->wish;
    m_state = kBegun;
    const uint32_t handle = m_conf.handle;
    int result = DataConfSdkWrapper::SetShareType(handle, m_request.Type());
    if (m_request.hwnd != 0) {
        DataConfSdkWrapper::GetApplist(handle);  // the library shares windows of its last list only
        DataConfSdkWrapper::setAppShareBgColor(handle);
        const int refusal = DataConfSdkWrapper::SetSharingAppHwnd(handle, m_request.hwnd, true);
        if (result == 0) result = refusal;
    }
    if (m_request.kind == ShareRequest::kCamera) {
        if (result == 0) result = DataConfSdkWrapper::SetCameraInfo(handle, m_request.camera);
    } else {
        const int refusal = DataConfSdkWrapper::SetSharingDisplay(handle, m_request.index);
        if (result == 0 && m_request.hwnd == 0) result = refusal;
    }
    DataConfSdkWrapper::SetShareStrategy(handle, m_request.shareStrategy);
    UtEventNotify::State().shareStrategy = m_request.shareStrategy;

    // Repeated here, because the library may have refused it when the data conference began.
    const std::vector<QvoWindowHandle>& hidden = m_conf.settings.hiddenWindows;
    if (!hidden.empty() && m_request.kind != ShareRequest::kCamera) {
        const int refusal = DataConfSdkWrapper::SetSkipPrivacyWindow(handle, hidden);
        if (result == 0) result = refusal;
    }

    // The share does not start if a step above has failed: participants could see the whole screen instead of
    // a window, another window or camera than the user has chosen, or a window that the user has hidden.
    if (result == 0) result = DataConfSdkWrapper::StartASShare(handle);
    if (result == 0) {
        m_isStopRefused = false;  // a share is to be sent again
        LOG(Info) << "DataConfSdkWrapper::StartASShare success ";
        if (!isCameraSwitch) return;
        m_switchTime = VESK_GetSystemTime();
        return void(HandleRunning());  // the library may not report this again
    }
    LOG(Error) << "DataConfSdkWrapper::StartASShare fail! ";
    if (isCameraSwitch) return End();  // the library cannot change the running share, so a new one is started
    MsgCenter::NotifyUI(UIMSG_NOTIFY_START_SHARE_RESULT_NOTIFY, SDKERR_START_DATA_SHARE,
                        SDKERR_START_DATA_SHARE);
    ReportStart(result, "oko_conf_as_start", false);
    Stop();  // participants would wait for the share
}

void OwnShare::HandleChannelCreated() {
    if (m_state == kBegun) m_state = kConnected;
}

bool OwnShare::HandleRunning() {
    if (m_state != kBegun && m_state != kConnected) return false;
    LOG(Info) << " start share success. kind: " << m_request.kind;
    m_state = kRunning;
    m_isTold = true;
    m_conf.stay->wish->isNew = false;
    m_conf.stay->timeOuts.StopDataShareTimer();
    ReportStart(0, "", true);
    ApplyComputerSound();
    if (!m_request.IsWhiteBoard()) {
        UtEventNotify::AddUtEventIsShareAudio(m_request.shareAudio);
        m_conf.share.SetIsOwn(true);
        TellStarted();
    }
    m_conf.UpdateIsRecordData();
    return true;
}

/// Switches the computer's sound on or off, as the user wants it for this share.
void OwnShare::ApplyComputerSound() {
    const tagSDKERR refusal = SwitchComputerSound(m_request.shareAudio);
    if (!m_request.shareAudio || refusal == SDKERR_SUCCESS) return;
    m_request.shareAudio = m_conf.stay->wish->shareAudio = false;  // a restored share has no sound either
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareAudioNotify, refusal, QVOSDK::SHARE_AUDIO_ON);
}

bool OwnShare::IsThere(QvoWindowHandle window) const {
    const auto windows = DataConfSdkWrapper::GetApplist(m_conf.handle);
    return std::ranges::find(windows, window, &tagOkoAppWndInfo::hwnd) != windows.end();
}

void OwnShare::SetWindowAdded(QvoWindowHandle window, bool isAdded) {
    if (DataConfSdkWrapper::SetSharingAppHwnd(m_conf.handle, window, isAdded) != 0) return;
    if (!isAdded) return void(m_addedWindows.erase(window));
    const bool isNew = m_addedWindows.insert(window).second;
    if (isNew) m_conf.share.EndControlOfOwnShare();  // the user has allowed it for the other windows
}

/// Removes the old windows from the share. The library may refuse this if a window has been closed, but then
/// participants do not see it any more.
bool OwnShare::RemoveSharedWindows() const {
    const auto remove = [this](QvoWindowHandle window) {
        return DataConfSdkWrapper::SetSharingAppHwnd(m_conf.handle, window, false) == 0 || !IsThere(window);
    };
    return remove(m_request.hwnd) && std::ranges::all_of(m_addedWindows, remove);
}

void OwnShare::SetWindowsShared(bool isShared) const {
    DataConfSdkWrapper::SetSharingAppHwnd(m_conf.handle, m_request.hwnd, isShared);
    for (const QvoWindowHandle window : m_addedWindows)
        DataConfSdkWrapper::SetSharingAppHwnd(m_conf.handle, window, isShared);
}

/// Shares another window. The old windows have been removed from the share already. They are shared again if
/// the library refuses the new one.
tagSDKERR OwnShare::SwitchWindow(const ShareRequest& next) {
    const uint32_t handle = m_conf.handle;
    LOG(Info) << "is change app handle,oldAppShareHwnd = " << m_request.hwnd;
    DataConfSdkWrapper::GetApplist(handle);
    if (DataConfSdkWrapper::SetSharingAppHwnd(handle, next.hwnd, true) != 0) {
        SetWindowsShared(true);
        return SDKERR_FAILED;
    }
    m_addedWindows.clear();
    m_conf.share.EndControlOfOwnShare();  // the user has allowed it for the old window
    if (m_conf.share.IsAnnoStatus()) m_conf.share.StopAnnotation();
    const ShareRequest old = std::exchange(m_request, next);
    m_conf.stay->wish = next;
    DataConfSdkWrapper::SetSharingDisplay(handle, next.index);
    TellStarted();
    ApplyComputerSound();
    if (next.shareStrategy != old.shareStrategy) {
        DataConfSdkWrapper::SetShareStrategy(handle, next.shareStrategy);
    }
    return SDKERR_SUCCESS;
}

// ---- Ending ----

/// Gives the token back. The next share begins when that is confirmed. `isOver` means that the share has
/// ended already. Then it is no failure if the library refuses to stop it or to take the token.
void OwnShare::End(bool isOver) {
    const bool isTokenRequested = m_state == kAsked;
    StopSending(isOver);
    if (!isTokenRequested) m_state = kEnding;
    const int result = Release(m_request.Token());
    m_state = kEnding;
    m_retries = result == 0 ? 0 : kMaxReleaseRetries;
    if (result == 0) {
        LOG(Info) << "release token success";
        m_endTimer.Start(kReleaseTimeout);
        return;
    }
    LOG(Error) << "release token fail";
    if (!isOver) ReportClose(result, "oko_conf_operate_token");
    if (isTokenRequested) m_state = kAsked;  // the token may still come, and is given back then
    m_endTimer.Start(isTokenRequested ? kReleaseTimeout : kReleaseRetryPause);
}

void OwnShare::HandleEndTimeOut() {
    LOG(Warn) << "the token has not been released. state: " << m_state;
    if (m_retries > 0) {
        const bool isReleased = Release(m_request.Token()) == 0;
        m_retries = isReleased ? 0 : m_retries - 1;
        m_state = isReleased ? kEnding : m_state;
        m_endTimer.Start(isReleased ? kReleaseTimeout : kReleaseRetryPause);
        return;
    }
    Finish();
    Pursue();
}

void OwnShare::StopSending(bool isOver) {
    if (m_state < kBegun) return;
    SwitchComputerSound(false);
    if (m_request.IsWhiteBoard()) return;
    m_conf.share.EndControlOfOwnShare();
    if (m_request.hwnd != 0 || !m_addedWindows.empty()) SetWindowsShared(false);
    m_addedWindows.clear();
    const int result = StopPictures();
    if (result != 0 && !isOver) ReportClose(result, "oko_conf_as_stop");
}

int OwnShare::StopPictures() {
    const int result = DataConfSdkWrapper::StopASShare(m_conf.handle);
    if (result != 0) LOG(Error) << "DataConfSdkWrapper::StopASShare fail! ";
    m_isStopRefused = result != 0;
    RepeatRefusedStop();
    return result;
}

int OwnShare::Release(DataToken token) {
    const int result = OperateToken(kRelease, token);
    const bool isNotGranted = m_state == kAsked && token == m_request.Token();
    if (result == 0 || isNotGranted) {
        m_keptTokens.erase(token);
    } else {
        m_keptTokens.insert(token);
    }
    RepeatRefusedStop();
    return result;
}

void OwnShare::RepeatRefusedStop() {
    const bool isRefused = m_isStopRefused || !m_keptTokens.empty();
    if (isRefused && m_stopAgain.IsDue()) return;
    m_stopAgain.After(isRefused ? SDKERR_FAILED : SDKERR_SUCCESS);
}

void OwnShare::HandleReleased(DataToken token) {
    m_keptTokens.erase(token);
    if (m_state == kNone && m_isTold) Finish();
    const bool isForEarlierShare = m_unconfirmedRelease == token && m_state != kEnding;
    if (m_unconfirmedRelease == token) m_unconfirmedRelease = 0;
    if (isForEarlierShare || token != m_request.Token() || m_state == kNone || m_state == kAsked) return;
    LOG(Info) << "release token success. type: " << token;
    if (m_state != kEnding) {
        // A participant has taken the token. Or the release of an earlier share is confirmed again: then the
        // participants still see the current one, so it has to be ended here.
        constexpr bool kIsOver = true;
        if (!m_isTold) TellRefusal(0);
        DropWish();
        StopSending(kIsOver);
        OperateToken(kRelease, token);
    }
    Finish();
    Pursue();
}

void OwnShare::HandleEnded() {
    const uint64_t switchTime = std::exchange(m_switchTime, 0);
    const bool isEndOfOldCamera = switchTime != 0 && VESK_GetSystemTime() - switchTime < kCameraSwitchTimeout;
    if (m_state == kRunning && isEndOfOldCamera) return LOG(Info) << "goes on with another camera";
    m_conf.share.SetIsOwn(false);
    if (m_state == kRunning) {
        constexpr bool kIsOver = true;
        DropWish();
        End(kIsOver);
        m_conf.UpdateIsRecordData();
    }
    m_isStopRefused = false;
    if (m_state == kEnding) TellStopped();
    if (m_state == kNone && m_isTold) Finish();
}

void OwnShare::HandleFailure() {
    if (IsUnderWay() && !m_request.IsWhiteBoard()) Stop();
}

void OwnShare::Finish() {
    m_endTimer.Stop();
    m_state = kNone;
    if (IsStillSent()) return LOG(Error) << "the library refuses to end the share";  // told when it is over
    TellOver();
    m_conf.UpdateIsRecordData();
}

/// Whether the library has refused everything that would end the last share, so participants still see it.
bool OwnShare::IsStillSent() const {
    return !m_request.IsWhiteBoard() && m_isStopRefused && m_keptTokens.contains(m_request.Token());
}

void OwnShare::TellOver() {
    m_request.IsWhiteBoard() ? m_conf.board.CloseOwn() : m_conf.share.SetIsOwn(false);
    TellStopped();
}

int OwnShare::OperateToken(uint8_t operation, DataToken token) {
    const int result =
        DataConfSdkWrapper::SetOperateToken(m_conf.handle, m_conf.selfUserId, operation, token);
    if (operation == kRelease && result == 0) m_unconfirmedRelease = token;
    return result;
}

// ---- Reports to the application and to telemetry ----

void OwnShare::TellRefusal(uint32_t error) const {
    const auto& wish = m_conf.stay->wish;
    const bool isWhiteBoard = wish ? wish->IsWhiteBoard() : m_request.IsWhiteBoard();
    MsgCenter::NotifyUI(isWhiteBoard ? UIMSG_NOTIFY_DATACONF_SHOW_WB : UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1,
                        error);
}

void OwnShare::TellStarted() const {
    constexpr uint32_t kOwnShare = 1;
    tagQvoScreenShareInfo info = m_conf.share.ShareInfo(m_conf.selfUserId);
    info.isAppShare = m_request.hwnd != 0;
    info.shareHwnd = m_request.hwnd;
    info.shareType = m_request.Type();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_CONTROL>(1, kOwnShare, &info);
    share::MakeRoom();
}

void OwnShare::TellStopped() {
    constexpr uint32_t kOwnShare = 1;
    if (!std::exchange(m_isTold, false)) return;
    const bool isWhiteBoard = m_request.IsWhiteBoard();
    MsgCenter::NotifyUI(isWhiteBoard ? UIMSG_NOTIFY_DATACONF_SHOW_WB : UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0,
                        m_stopReason ? m_stopReason : kOwnShare);
    ReportClose(0, isWhiteBoard ? "stop white board" : "");
    if (!isWhiteBoard) UtEventNotify::AddUtEventIsShareAudio(m_request.shareAudio);
    share::ShowVideos();
}

tagSDKERR OwnShare::SwitchComputerSound(bool isOn) const {
    return share::SwitchComputerSound(m_conf.stay->way.info.confServerType, m_conf.handle, isOn);
}

// A reason of 0 is a success.

void OwnShare::ReportStart(int32_t reason, const char* reasonDesc, bool isTimed) const {
    const int32_t shareType = m_request.Type() == DATA_SHARE_CAMERA ? 4 : m_request.hwnd != 0 ? 3 : 1;
    Report("ut_event_sdk_start_data_share", shareType, reason, reasonDesc, isTimed);
}

void OwnShare::ReportClose(int32_t reason, const char* reasonDesc) const {
    Report("ut_event_sdk_close_data_share", m_request.hwnd != 0 ? 3 : 1, reason, reasonDesc, false);
}

void OwnShare::Report(const char* eventName, int32_t shareType, int32_t reason, const char* reasonDesc,
                      bool isTimed) const {
    constexpr int32_t kWhiteBoard = 2;
    constexpr int32_t kNoCapture = -2;
    const bool isWhiteBoard = m_request.IsWhiteBoard();
    UtEventNotify::AddUtEventDataShare(
        {.eventName = eventName,
         .confId = m_conf.stay->way.info.confId,
         .isSuccess = reason == 0,
         .shareType = isWhiteBoard ? kWhiteBoard : shareType,
         .reason = reason,
         .reasonDesc = reasonDesc,
         .isTimed = isTimed,
         .isSender = true,
         .captureType = isWhiteBoard ? kNoCapture : static_cast<int32_t>(m_conf.share.GetCaptureType())});
}
