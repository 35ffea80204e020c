#include "sharing/AuxOwnShare.h"

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/ClosingClick.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_records.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxDataConfMang.h"
#include "sharing/AuxSharePolicy.h"
#include "sharing/WhoShares.h"
#include "telemetry/UtEventNotify.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

namespace {

// Milliseconds.
constexpr uint32_t kScreenStartTimeout = 30000;
constexpr uint32_t kWhiteBoardStartTimeout = 10000;
constexpr uint32_t kEndTimeout = 5000;
constexpr uint32_t kLateEndTimeout = 30000;
constexpr uint32_t kSoundPermissionTimeout = 10000;
constexpr uint32_t kStopRetryPause = 1000;
constexpr uint32_t kRejoinTimeout = 10000;

// How often a refused stop is repeated before the next share begins. If there is none, it is repeated longer.
constexpr uint32_t kMaxStopRetries = 2;

constexpr uint32_t kNoFailure = 1;  // reported as the reason when a share ends without a failure

/// The numbers of shares in usage events.
enum UtShareType : int32_t {
    UT_SHARE_SCREEN = 1,
    UT_SHARE_BOARD = 2,
    UT_SHARE_WINDOW = 3,
    UT_SHARE_CAMERA = 4
};

/// The reasons that the application gets when a whiteboard has not started.
enum BoardFailure : uint32_t { kUnknown = 0, kAnnotated = 2, kBusy = 8 };

void TellBoardFailure(uint32_t reason) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1, reason);
}

bool IsMultiShare() {
    ConfInfoRecord* conf = CurrentConf();
    return conf && conf->confStatus.multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE;
}

/// The windows with the videos of participants make room for a whiteboard.
void MakeRoomForWhiteBoard() {
    ShareFollower::Get().OpenSvcWatchSwitch(0);
    if (!PublicUtil::IsDualMonitor() || PublicUtil::GetMonitorNumber() < 2) {
        ShareFollower::Get().ReturnToLastLevitateMode();
    }
}

}  // namespace

AuxOwnShare::InEngine::InEngine(AuxOwnShare& own, bool isWhiteBoard)
    : stopAgain("AuxOwnShare::StopEngine",
                [&own, isWhiteBoard] {
                    if (own.IsLeftOver(isWhiteBoard)) own.StopLeftOver(isWhiteBoard);
                }),
      oldEnd("AuxOwnShare: until the end of an earlier share is reported", [] {}) {}

AuxOwnShare::AuxOwnShare(AuxSharePolicy& share)
    : m_share(share),
      m_picturesAgain("AuxOwnShare::StopPictures", [this] { StopPicturesAgain(); }),
      m_limit("AuxOwnShare: until the engine has answered", [this] { OnTimeOut(); }),
      m_lost("AuxOwnShare: until the conference may have followed", [] {}),
      m_soundLimit("AuxOwnShare: until the sound is allowed", [this] {
          if (share::IsComputerHeard()) return;  // the sound is shared already, so the server need not answer
          SetSoundRefused(true);
          TellSoundRefused(SDKERR_TIMEOUT);
      }) {}

std::optional<AuxShareWish> AuxOwnShare::Wanted() const {
    if (m_next) return m_next;
    const bool isEndedByBreak = m_lost.IsRunning() && CurrentRejoin().m_isRejoinConf;
    return IsWanted() || isEndedByBreak ? std::optional(m_wish) : std::nullopt;
}

// ---- Starting and stopping ----

tagSDKERR AuxOwnShare::Start(AuxShareWish wish) {
    LOG_VALUES(Info, wish.kind, static_cast<int>(m_state.load()));
    CurrentWishes().ForgetShare();  // the new share replaces one that was to be restored after a break
    CurrentWishes().isDrawingRefused = false;
    if (m_state == State::None) return Begin(std::move(wish));
    if (const auto replacedWish = std::exchange(m_next, std::move(wish))) TellStopped(*replacedWish);
    if (m_state != State::Ending) End(true);
    return SDKERR_SUCCESS;
}

void AuxOwnShare::StartAndTell(AuxShareWish wish) {
    const AuxShareWish requested = wish;
    if (const tagSDKERR result = Start(std::move(wish))) TellFailure(requested, result);
}

void AuxOwnShare::Stop(bool isWhiteBoard) {
    LOG_VALUES(Info, isWhiteBoard, static_cast<int>(m_state.load()));
    m_lost.Stop();
    if (m_next && m_next->IsWhiteBoard() == isWhiteBoard) {
        const AuxShareWish waitingWish = *std::exchange(m_next, std::nullopt);
        TellStopped(waitingWish);
    }
    const bool isCurrentKind = m_wish.IsWhiteBoard() == isWhiteBoard;
    if (IsWanted() && isCurrentKind) return End(true);
    if (!isWhiteBoard && m_arePicturesStillSent) StopPicturesAgain();
    const bool isEnding = m_state == State::Ending && isCurrentKind;
    if (!isEnding && IsLeftOver(isWhiteBoard)) StopLeftOver(isWhiteBoard);
}

void AuxOwnShare::Leave() {
    m_lost.Stop();
    if (const auto waitingWish = std::exchange(m_next, std::nullopt)) TellStopped(*waitingWish);
    if (IsWanted()) End(true);
    if (m_state != State::Ending) return TellEnd();
    const bool isWhiteBoard = m_wish.IsWhiteBoard();
    // The last try, because the conference ends.
    if (m_retries > 0) m_hasAgreedToEnd = StopEngine(isWhiteBoard) == 0;
    Of(isWhiteBoard).oldEnd.Start(kLateEndTimeout);
    Finish();
}

// ---- Beginning ----

tagSDKERR AuxOwnShare::Begin(AuxShareWish wish) {
    m_lost.Stop();
    TellEnd();  // the engine has refused to end the last share, which this one replaces
    m_wish = std::move(wish);
    m_docId = m_pageId = 0;
    m_isScreenLocked = false;
    // Without a media room, the engine may never answer. During a break, a cast is refused at once, because
    // the device that casts does not wait for the next connection.
    const bool isCastInBreak = m_wish.kind == AuxShareWish::kCast && CurrentRejoin().IsBetweenConnections();
    const bool canAskEngine = CurrentConf() && !isCastInBreak;
    if (const tagSDKERR result =
            canAskEngine ? ErrorCodeConvert(AskEngine()) : tagSDKERR{SDKERR_NOT_IN_DATA_CONF}) {
        LOG(Error) << "the engine refuses to share: " << result;
        TrackFailure(result);
        return result;
    }
    m_state = State::Asked;
    m_limit.Start(m_wish.IsWhiteBoard() ? kWhiteBoardStartTimeout : kScreenStartTimeout);
    return SDKERR_SUCCESS;
}

tagSDKERR AuxOwnShare::AskEngine() const {
    const AuxShareWish& wish = m_wish;
    switch (wish.kind) {
        case AuxShareWish::kWhiteBoard: {
            LOG(Info) << "start wb signal";
            const tagSDKERR result =
                NMXAdaptor::StartWhiteBoardShare({wish.width, wish.height, wish.timeStamp});
            if (result == SDKERR_SUCCESS) DataLogicManager::GetInstance().SetIsRecordData(true);
            return result;
        }
        case AuxShareWish::kCast:
            return NMXAdaptor::SetCastShareParam(&wish.cast);
        case AuxShareWish::kCamera: {
            AuxCameraShare request{wish.index, wish.shareStrategy, {}, {}};
            CopyText(request.cameraName, wish.cameraName);
            CopyText(request.cameraPath, wish.cameraPath);
            if (const tagSDKERR result =
                    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PREPARE_CAMERA_SHARE, request))
                return result;
            return NMXAdaptor::StartCameraShare(wish.cameraName, wish.cameraPath, wish.shareAudio,
                                                wish.shareStrategy);
        }
        case AuxShareWish::kScreen:
        case AuxShareWish::kWindow:
            break;
    }
    constexpr uint32_t kIsPrimaryMonitor = 0;
    if (const tagSDKERR refusal = AuxDataConfMang::GetInstance().HideWindowsAgain()) return refusal;
    UtEventNotify::StartUtEvent("ut_index_data_close_share");
    if (const tagSDKERR result =
            CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PREPARE_SCREEN_SHARE,
                                 AuxScreenShare{wish.shareHwnd, kIsPrimaryMonitor, wish.shareAudio,
                                                wish.shareStrategy, wish.index}))
        return result;
    return NMXAdaptor::StartScreenShare({.shareHwnd = wish.shareHwnd,
                                         .index = wish.index,
                                         .shareAudio = wish.shareAudio,
                                         .shareStrategy = wish.shareStrategy,
                                         .isAppShare = wish.shareHwnd != 0,
                                         .timeStamp = wish.timeStamp});
}

void AuxOwnShare::OnScreenAnswer(tagSDKERR result) {
    const bool isScreen = !m_wish.IsWhiteBoard();
    LOG(Info) << "StartScreenShareNotify errorCode: " << result
              << ", state: " << static_cast<int>(m_state.load());
    if (result == SDKERR_SUCCESS) {
        if (m_state == State::Asked && isScreen) return Run();
        if (m_state == State::Running && isScreen) return LOG(Warn) << "told before";
        StopEngine(false);  // the share is not wanted any more
        return;
    }
    LOG(Error) << "start screen share failed.";
    const bool isRefused = result >= SDKERR_ENGINE_BASE;  // otherwise capturing has failed
    if (m_state == State::Ending && isScreen && isRefused) return Finish();
    if (!IsWanted() || !isScreen) return;
    if (m_state != State::Running) TrackFailure(result);
    TellFailure(m_wish, result);
    // The share had started, so its end is reported too.
    if (m_state == State::Running) return End(true, result);
    if (!isRefused) return End(false);
    m_isEndUnreported = false;
    // The engine may still list a share from before a break, which the refused share was to replace.
    m_hasAgreedToEnd = StopEngine(false) == 0;
    if (m_hasAgreedToEnd) m_screen.oldEnd.Start(kLateEndTimeout);
    Finish();
}

/// For a cast, this list may be the only sign that it has started.
void AuxOwnShare::OnScreenListed() {
    m_screen.isListed = true;
    // The user shares nothing any more, but a break may have lost the request to stop. It is sent again,
    // unless a share waits to be restored and will replace the listed one.
    if (IsLeftOver(false) && !CurrentWishes().share) return StopLeftOver(false);
    m_screen.oldEnd.Stop();  // the engine would have reported the end of the previous share first
    if (!IsLeftOver(false)) m_hasAgreedToEnd = false;
    if (m_state == State::Asked && m_wish.kind == AuxShareWish::kCast) Run();
}

void AuxOwnShare::Run() {
    if (ClosingClick::IsWaiting(Closes::Share)) return LOG(Info) << "the user is about to stop it";
    m_limit.Stop();
    m_state = State::Running;
    tagSDKERR refusal = SendPictures();
    if (refusal != SDKERR_SUCCESS) {  // the engine may still have the last share
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_SHARE);
        refusal = SendPictures();
    }
    if (refusal != SDKERR_SUCCESS) {  // participants would wait for pictures
        TellFailure(m_wish, refusal);
        return End(false, refusal);
    }
    ShowScreenShareControl();
    if (m_wish.shareAudio) ShareAudio(m_wish.shareAudio);
}
tagSDKERR AuxOwnShare::SendPictures() {
    return ErrorCodeConvert(CallAuxNativeSdkFunc(IsMultiShare() ? AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA
                                                                : AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA));
}

void AuxOwnShare::ShowScreenShareControl() const {
    tagQvoScreenShareInfo info = m_share.OwnShareInfo();
    info.isAppShare = m_wish.shareHwnd != 0;
    info.shareHwnd = m_wish.shareHwnd;
    info.shareType = m_wish.kind == AuxShareWish::kCast ? AuxShareWish::kScreen : m_wish.kind;
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_CONTROL>(1, 1, &info);
}

// ---- A whiteboard starts in steps: the engine accepts it, the user's layer opens, a page is there ----

void AuxOwnShare::OnWhiteBoardAnswer(uint32_t errorCode, bool isAnnotating) {
    const bool isBoard = m_wish.IsWhiteBoard();
    LOG_VALUES(Info, errorCode, isBoard, static_cast<int>(m_state.load()));
    if (errorCode != 0) {
        if (m_state == State::Ending && isBoard) return Finish();
        if (m_state != State::Asked || !isBoard) return;
        TellBoardFailure(errorCode != ENGINE_TOO_MANY ? kUnknown : isAnnotating ? kAnnotated : kBusy);
        m_isEndUnreported = false;
        return Finish();
    }
    if (IsWhiteBoardShown()) return LOG(Warn) << "told before";
    if (m_state != State::Asked || !isBoard) {
        StopEngine(true);  // the share is not wanted any more
        return;
    }
    if (ClosingClick::IsWaiting(Closes::WhiteBoard)) return LOG(Info) << "the user is about to stop it";
    m_state = State::Begun;
    DealShareState(m_share.SelfUserId(), true, true);
    if (m_wish.shareAudio) ShareAudio(m_wish.shareAudio);
    if (m_share.IsAnnotating(m_share.SelfUserId())) StartPages();
}

void AuxOwnShare::OnWhiteBoardListed(uint64_t timeStamp) {
    m_board.isListed = true;
    if (IsLeftOver(true)) return StopLeftOver(true);  // a break may have lost an earlier request to stop
    m_wish.timeStamp = timeStamp;
    m_share.StartShareAnnotation(m_share.SelfUserId());
}

void AuxOwnShare::OnLayerOpened() {
    if (m_state == State::Begun && m_wish.IsWhiteBoard()) StartPages();
}

/// A smart board draws without documents, so the engine reports no page.
void AuxOwnShare::StartPages() {
    LOG(Info) << "self anno start. start wb share media";
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_START_WB_MEDIA, AuxWbMedia{m_wish.width, m_wish.height, 0});
    if (AuxDataConfMang::GetInstance().IsSmartBoard()) OnPage(0, 0);
}

bool AuxOwnShare::OnPage(uint32_t docId, uint32_t pageId) {
    if (!IsWhiteBoardShown()) return false;
    if (m_state == State::Running && m_docId == docId && m_pageId == pageId) {
        LOG(Error) << "already in wb share.";
        return true;
    }
    m_limit.Stop();
    const bool isFirst = m_state.exchange(State::Running) != State::Running;
    m_board.oldEnd.Stop();
    m_docId = docId;
    m_pageId = pageId;
    if (isFirst) {
        UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_start_data_share",
                                            .isSuccess = true,
                                            .shareType = UT_SHARE_BOARD,
                                            .isSender = true,
                                            .captureType = -2});
    }
    const tagQvoWhiteBoardInfo info = WhiteBoardInfo();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_WB>(1, 0, &info);
    MakeRoomForWhiteBoard();
    return true;
}

tagQvoWhiteBoardInfo AuxOwnShare::WhiteBoardInfo() const {
    tagQvoWhiteBoardInfo info{};
    info.docId = m_docId;
    info.pageId = m_pageId;
    info.selfUserId = m_share.SelfUserId();
    info.isSender = 1;
    info.timeStamp = m_wish.timeStamp;
    return info;
}

// ---- While it runs ----

/// If the new window cannot be shared, the old one stays.
tagSDKERR AuxOwnShare::SwitchWindow(const AuxShareWish& wish) {
    LOG(Info) << "is change app handle, m_appShareHwnd = " << m_wish.shareHwnd
              << ", shareHwnd = " << wish.shareHwnd;
    const auto setWindowShared = [&](QvoWindowHandle window, uint32_t isAdded) {
        return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_APP_SHARE_HWND,
                                    AuxAppWindow{window, isAdded, wish.index});
    };
    if (setWindowShared(m_wish.shareHwnd, 0) != 0) return Start(wish);  // participants would see both windows
    if (const tagSDKERR refusal = ErrorCodeConvert(setWindowShared(wish.shareHwnd, 1))) {
        setWindowShared(m_wish.shareHwnd, 1);
        return refusal;
    }
    const AuxShareWish before = std::exchange(m_wish, wish);
    m_share.EndRemoteControl();  // the user has allowed it for the old window
    m_share.StopOwnAnnotation();
    if (before.shareStrategy != wish.shareStrategy) m_share.SetShareStrategy(wish.shareStrategy);
    ShowScreenShareControl();
    SendPictures();
    if (before.shareAudio || wish.shareAudio) ShareAudio(wish.shareAudio);
    return SDKERR_SUCCESS;
}

/// The computer's sound is shared only together with something else.
tagSDKERR AuxOwnShare::ShareAudio(uint32_t isOpen) {
    if (m_next) {
        m_next->shareAudio = m_next->cast.shareAudio = isOpen;
        return SDKERR_SUCCESS;
    }
    if (!IsWanted()) {
        LOG(Warn) << "nothing is shared";
        return SDKERR_NOT_IN_DATA_CONF;
    }
    m_wish.shareAudio = m_wish.cast.shareAudio = isOpen;
    if (m_state == State::Asked && isOpen) return SDKERR_SUCCESS;  // the sound begins with the share
    // The first list of participants tells whether the servers have to allow the sound. OnParticipantsListed
    // then switches it on.
    if (m_share.SelfUserId() == 0 && isOpen) return SDKERR_SUCCESS;
    ConfInfoRecord* conf = CurrentConf();
    const bool needsPermission =
        !conf || (m_wish.IsWhiteBoard() ? IsMultiShare() : conf->confStatus.supportMultiShare != 0);
    const tagSDKERR result = ShareSound(isOpen != 0, needsPermission);
    SetSoundRefused(result != SDKERR_SUCCESS);
    if (isOpen && needsPermission && result == SDKERR_SUCCESS) m_soundLimit.Start(kSoundPermissionTimeout);
    if (!isOpen && needsPermission && result == SDKERR_SUCCESS) m_isSoundOffUnconfirmed = true;
    return result;
}

void AuxOwnShare::OnParticipantsListed() {
    if (IsShown() && m_wish.shareAudio) ShareAudio(m_wish.shareAudio);
}

void AuxOwnShare::SetSoundRefused(bool isRefused) {
    m_soundLimit.Stop();
    m_wish.isSoundRefused = isRefused;
}

// ---- Ending ----

void AuxOwnShare::End(bool isTold, tagSDKERR failure) {
    m_soundLimit.Stop();
    m_isEndUnreported = isTold;
    const uint32_t refusal = m_wish.IsWhiteBoard() ? EndWhiteBoard() : EndScreen(failure);
    m_state = State::Ending;
    m_retries = kMaxStopRetries;
    AwaitEnd(refusal);
}

void AuxOwnShare::AwaitEnd(uint32_t refusal) {
    m_hasAgreedToEnd = refusal == 0;
    if (m_hasAgreedToEnd) m_retries = 0;
    m_limit.Start(refusal == 0 ? kEndTimeout : kStopRetryPause);
}

/// Whether the participants see a share of this kind that the user does not want any more.
bool AuxOwnShare::IsLeftOver(bool isWhiteBoard) {
    const bool isWanted = IsWanted() && m_wish.IsWhiteBoard() == isWhiteBoard;
    return Of(isWhiteBoard).isListed && !isWanted;
}

void AuxOwnShare::StopLeftOver(bool isWhiteBoard) {
    const bool isStopped = StopEngine(isWhiteBoard) == 0;
    if (m_state != State::None) return;
    m_hasAgreedToEnd = isStopped;
    if (!isStopped) return;
    Of(isWhiteBoard).oldEnd.Start(kLateEndTimeout);
    if (m_wish.IsWhiteBoard() == isWhiteBoard) TellEnd();
}

/// Repeated until the engine accepts it; otherwise participants would go on seeing the share.
uint32_t AuxOwnShare::StopEngine(bool isWhiteBoard) {
    return Of(isWhiteBoard)
        .stopAgain.After(isWhiteBoard ? NMXAdaptor::StopWhiteBoardShare() : NMXAdaptor::StopScreenShare());
}

/// Repeated until the engine accepts it; otherwise the screen would still be sent.
uint32_t AuxOwnShare::StopPictures() {
    LOG(Info) << "stop share media.";
    const auto result = static_cast<tagSDKERR>(CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_SHARE));
    m_arePicturesStillSent = result != SDKERR_SUCCESS;
    // The user's requests do not count as the library's own attempts, and do not delay them.
    if (m_arePicturesStillSent && m_picturesAgain.IsDue()) return result;
    return m_picturesAgain.After(result);
}

void AuxOwnShare::StopPicturesAgain() {
    const bool isScreen = !m_wish.IsWhiteBoard();
    if (IsWanted() && isScreen) return;
    if (StopPictures() == 0 && isScreen) TellEnd();
}

/// The application is told at once, unless the engine refuses everything and the share goes on.
uint32_t AuxOwnShare::EndScreen(tagSDKERR failure) {
    m_share.RefuseAnnotation();  // there is nothing to draw on any more
    m_share.StopOwnAnnotation();
    const bool isSent = StopPictures() != 0;
    SwitchShareSound(false);
    const uint32_t refusal = StopEngine(false);
    DealShareState(m_share.SelfUserId(), false, true);
    m_share.EndRemoteControl();
    if (!isSent || refusal == 0) TellEnd();
    if (!IsShown()) return refusal;  // a share that never started has no usage event
    UtEventNotify::AddUtEventDataShare(
        {.eventName = "ut_event_sdk_close_data_share",
         .confId = m_share.ConfId(),
         .isSuccess = failure == SDKERR_SUCCESS,
         .shareType = m_wish.shareHwnd != 0 ? UT_SHARE_WINDOW : UT_SHARE_SCREEN,
         .reason = static_cast<int32_t>(failure),
         .reasonDesc = failure == SDKERR_SUCCESS ? "" : "mrc failed",
         .isSender = true});
    return refusal;
}

/// The application is told later, when the engine has ended the whiteboard.
uint32_t AuxOwnShare::EndWhiteBoard() {
    LOG(Info) << "Stop White Board";
    m_share.StopShareAnnotation(m_share.SelfUserId());
    const uint32_t refusal = StopEngine(true);
    if (!m_share.IsOtherWhiteBoardThere()) CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA);
    SwitchShareSound(false);
    DealShareState(m_share.SelfUserId(), false, true);
    if (m_state != State::Running) return refusal;  // its start was not reported either
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_close_data_share",
                                        .isSuccess = true,
                                        .shareType = UT_SHARE_BOARD,
                                        .reasonDesc = "Stop White Board",
                                        .isSender = true});
    return refusal;
}

void AuxOwnShare::OnEnded(bool isWhiteBoard) {
    InEngine& engine = Of(isWhiteBoard);
    engine.stopAgain.Stop();
    // The engine may report the end of the previous share late. If it has refused to end that share, this is
    // possible only until the current share has started: then both are the same share for the engine.
    const bool mayBeOfPreviousShare = m_hasAgreedToEnd ? IsWanted() : m_state == State::Asked;
    const bool isOfPreviousShare = engine.oldEnd.IsRunning() && mayBeOfPreviousShare;
    engine.oldEnd.Stop();
    engine.isListed = isOfPreviousShare && IsShown();
    // The current share has not started yet, so it cannot have ended.
    const bool isBeforeStart = m_hasAgreedToEnd && m_state == State::Asked;
    if (isOfPreviousShare || isBeforeStart || m_wish.IsWhiteBoard() != isWhiteBoard) return;
    if (m_state == State::None) return TellEnd();
    LOG(Info) << "stop share success. state: " << static_cast<int>(m_state.load());
    if (m_state != State::Ending) {
        if (CurrentRejoin().IsEndOfBreak()) m_lost.Start(kRejoinTimeout);
        End(true);
    }
    if (m_state == State::Ending) Finish();
}

void AuxOwnShare::OnTimeOut() {
    LOG(Error) << "the engine has not answered. state: " << static_cast<int>(m_state.load());
    if (m_state == State::Ending && m_retries > 0) {
        --m_retries;
        return AwaitEnd(StopEngine(m_wish.IsWhiteBoard()));
    }
    if (m_state == State::Ending) {
        InEngine& engine = Of(m_wish.IsWhiteBoard());
        engine.oldEnd.Start(kLateEndTimeout);
        const bool isStillSeen = !m_hasAgreedToEnd && engine.isListed;
        if (!isStillSeen || m_next) return Finish();
        m_state = State::None;  // StopEngine is repeated, and the end is told when the engine accepts that
        return;
    }
    if (!IsWanted()) return;
    TrackFailure(SDKERR_TIMEOUT);
    TellFailure(m_wish, SDKERR_TIMEOUT);
    End(false);
}

/// The current share has ended, and the next one can begin.
void AuxOwnShare::Finish() {
    m_limit.Stop();
    m_state = State::None;
    TellEnd();
    if (auto next = std::exchange(m_next, std::nullopt)) StartAndTell(*std::move(next));
}

// ---- Reports to the application ----

void AuxOwnShare::TellFailure(const AuxShareWish& wish, tagSDKERR result) {
    if (wish.IsWhiteBoard()) return TellBoardFailure(kUnknown);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, result);
}

void AuxOwnShare::TrackFailure(tagSDKERR result) const {
    if (m_wish.IsWhiteBoard()) return;
    const bool isTimed = m_wish.kind == AuxShareWish::kScreen || m_wish.kind == AuxShareWish::kWindow;
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_close_data_share",
                                        .confId = m_share.ConfId(),
                                        .shareType = UT_SHARE_SCREEN,
                                        .reason = static_cast<int32_t>(result),
                                        .reasonDesc = "mrc failed",
                                        .isTimed = isTimed,
                                        .isSender = true});
}

void AuxOwnShare::TellStopped(const AuxShareWish& wish) const {
    constexpr uint32_t kIsOwn = 1;
    wish.IsWhiteBoard() ? MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 0, kIsOwn)
                        : TellScreenStopped(kNoFailure);
}
/// Tells the end of the current share, unless that was done before.
void AuxOwnShare::TellEnd() {
    if (!std::exchange(m_isEndUnreported, false)) return;
    if (m_wish.IsWhiteBoard() || !m_isScreenLocked) return TellStopped(m_wish);
    TellScreenStopped(SDKERR_SHARE_SCREEN_LOCKED);
}
void AuxOwnShare::TellScreenStopped(uint32_t reason) const {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0, reason);
}
