/*
 * Runs the one whiteboard that is shared, the user's own or another's, and tells the UI when it
 * starts and stops. For the user's own, StartWhiteBoard asks the engine, its answer sets the
 * sharing state, the start of annotation asks for media, and the UI hears of the board when media
 * have started. For another's, the notice and the media may come in either order, and the later
 * one leads to the UI message. What arrives before the people are known is cached and replayed by
 * HandleAttendeeListUpdate. StopWhiteBoardNotify clears the state and then makes up for a start
 * that had to wait.
 */
#include "conffactory/share/AuxShareWbService.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "dataconf/DataLogicManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_records.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/UtEventNotify.h"

using namespace sorvik::nmx;
using This = AuxShareWbService;

namespace {

constexpr int32_t kUtWhiteBoard = 2;  // as usage events number what is shared

void TellStarted(const tagQvoWhiteBoardInfo& info) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1, 0, &info);
}
void TellNotStarted(uint32_t reason) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1, reason);
}
void TellStopped(bool isSender) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 0, isSender);
}

}  // namespace

bool This::IsSelfKnown() const {
    return m_owner.SelfUserId() != 0;
}

// ---- The user's own ----

void This::StartWhiteBoard(const StartParam& param, bool useOldTimeStamp) {
    LOG_VALUES(Info, param.width, param.height, param.isPrimaryMonitor, param.shareAudio,
               param.shareStrategy);
    // Stored before the two checks, because a start that has to wait is repeated from m_startParam
    // by CheckNeedReStartShare once the running share has ended.
    m_startParam = param;
    if (m_owner.CheckIsInScreenShare(m_needReStart)) return LOG(Info) << "need stop screen share.";
    if (CheckIsInWbShare(m_needReStart)) return LOG(Info) << "need stop whiteboard share.";
    LOG(Info) << "start wb signal";
    // Time stamp 0 goes out unless the caller wants the earlier whiteboard continued; a start that
    // had to wait passes false and so sends 0.
    NMXAdaptor::StartWhiteBoardShare({param.width, param.height, useOldTimeStamp ? m_selfTimeStamp : 0});
    DataLogicManager::GetInstance().SetIsRecordData(true);
    m_timeOutManager.StartWhiteBoardDataShareTimer();
}

void This::StartWbShareNotify(uint32_t errorCode, bool isAnnotating) {
    LOG(Info) << "StartScreenShareNotify errorCode: " << errorCode;
    if (errorCode != 0) {
        constexpr uint32_t kEngineBusy = 90000060;
        enum Reason : uint32_t { kUnknown = 0, kAnnotated = 2, kBusy = 8 };
        // The engine's code becomes one of three reasons: 90000060 gives 2 while the user
        // annotates and 8 otherwise, and another code, such as 5, gives 0.
        TellNotStarted(errorCode != kEngineBusy ? kUnknown : isAnnotating ? kAnnotated : kBusy);
        return m_timeOutManager.StopDataShareTimer();
    }
    if (m_startParam.shareAudio) ShareAudio(m_startParam.shareAudio);
    // Sharing counts from here, before there are media; StartWhiteBoardAfterAnno lets media start
    // only once this is set.
    m_isWbSharing = true;
    m_isWbSender = true;
    m_shareOwnerID = m_owner.SelfUserId();
    ConfMemberManager::DealShareState(m_shareOwnerID, true, true);
    LOG_VALUES(Info, m_shareOwnerID);
}

void This::StartWhiteBoardAfterAnno() {
    // Nothing to do without a shared board or once its media run. On another's board the user's
    // annotation does not start media either, hence the check for the sender below.
    if (!m_isWbSharing || m_isWbMediaStarted) return;
    LOG(Info) << "self anno start. start wb share media";
    if (m_isWbSender) StartMedia();
}
void This::StartMedia() {
    LOG(Info) << "start whiteboard native.";
    CallStartMedia(m_startParam.width, m_startParam.height);
}
void This::CallStartMedia(uint32_t width, uint32_t height) const {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_START_WB_MEDIA, AuxWbMedia{width, height, m_shareUserNo});
}

bool This::StartWhiteBoardMediaSuccess(const WbBoardInfo& board) {
    LOG_VALUES(Info, m_owner.SelfUserId(), board.docId, board.pageId, IsWbSharing(), m_isWbSender);
    if (!IsSelfKnown()) {
        LOG(Error) << "attendee list not update. cache info.";
        // A board is worth keeping if it is native or has both ids: docId 3 with pageId 0 is
        // dropped, a native board with two zeros is kept.
        if (board.isNative || (board.docId && board.pageId)) m_wbMediaCache = board;
        return false;
    }
    // Only the same document and page count as a repeat. After page 1 of document 3, page 2 of it
    // is accepted and reported anew.
    if (m_isWbMediaStarted && m_docId == board.docId && m_pageId == board.pageId) {
        LOG(Error) << "already in wb share.";
        return false;
    }
    m_docId = board.docId;
    m_pageId = board.pageId;
    // Without a start notice yet, this just records the ids and the flag, and HandleRecvWbResult
    // reports the board when the notice comes.
    if (m_isWbSharing) m_isWbSender ? StartWhiteBoardSuccess() : RecvWhiteBoardSuccess();
    m_isWbMediaStarted = true;
    m_timeOutManager.StopDataShareTimer();
    return true;
}

void This::StartWhiteBoardSuccess() {
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_start_data_share",
                                        .isSuccess = true,
                                        .shareType = kUtWhiteBoard,
                                        .isSender = true,
                                        .captureType = -2});
    LOG(Info) << "start wb share. shareOwnerID: " << m_shareOwnerID;
    TellStarted(BoardInfo());

    // The windows of other people's videos make room for it.
    IConfFactory& factory = *GetConfFactory();
    factory.OpenSvcWatchSwitch(0, 0);
    if (!PublicUtil::IsDualMonitor() || PublicUtil::GetMonitorNumber() < 2) {
        factory.HandleModeSwith(factory.GetLastLevitateMode());
    }
}

tagSDKERR This::ShareAudio(uint32_t isOpen) {
    m_startParam.shareAudio = isOpen;
    IConference* conf = GetConfFactory()->GetConfObject();
    const uint32_t multiShareType = conf ? conf->GetConfDetail().confStatus.multiShareType : 0;
    LOG_VALUES(Info, multiShareType);
    return ShareSound(isOpen != 0, !conf || multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE);
}

/// The state changes when the engine tells that it has stopped.
void This::StopWhiteBoard() {
    LOG(Info) << "Stop White Board";
    NMXAdaptor::RtcStopIndAnno(RtcUserIdOf(m_shareOwnerID));
    NMXAdaptor::StopWhiteBoardShare();
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA);
    // The member's share mark goes at once, while m_isWbSharing and m_isWbSender stay set until
    // StopWhiteBoardNotify.
    ConfMemberManager::DealShareState(m_owner.SelfUserId(), false, true);
    m_timeOutManager.StopDataShareTimer();
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_close_data_share",
                                        .isSuccess = true,
                                        .shareType = kUtWhiteBoard,
                                        .reasonDesc = "Stop White Board",
                                        .isSender = true});
}

bool This::CheckIsInWbShare(bool& needReStart) {
    LOG_VALUES(Info, IsWbSharing(), m_isWbSender);
    if (!m_isWbSharing || !m_isWbSender) return false;
    LOG(Info) << "need to stop whiteboard";
    needReStart = true;
    StopWhiteBoard();
    return true;
}

void This::CheckNeedReStartShare() {
    LOG(Info) << "stop share notify. needReStart: " << m_needReStart;
    // The flag is cleared before the start, not after it: StartWhiteBoard hands it to both checks,
    // where it may be set again, and clearing it later would lose that wait.
    if (std::exchange(m_needReStart, false)) StartWhiteBoard(m_startParam, false);
}

void This::HandleStartShareTimerOutNotify() {
    LOG(Info) << "start whiteboard timeout";
    TellNotStarted(0);
    StopWhiteBoard();
}

/// What the user shares is kept, for when the conference is joined again.
void This::LeaveConfProc() {
    // Reconnect data number a whiteboard 3, usage events 2, so kUtWhiteBoard does not fit here.
    constexpr uint32_t kWhiteBoard = 3;
    LOG(Info) << "leave conf proc. m_isWbSharing = " << IsWbSharing() << ", m_isWbSender = " << m_isWbSender;
    // Must come before StopWhiteBoardNotify, which ends by making up for a waiting start and would
    // share again while the user leaves.
    m_needReStart = false;
    m_isWatchingWb = false;
    if (m_isWbSharing) {
        if (m_isWbSender) {
            ConfReconnector::GetInst().SaveDataShareForReconnect(
                {.shareType = kWhiteBoard,
                 .isPrimaryMonitor = m_startParam.isPrimaryMonitor,
                 .shareAudio = m_startParam.shareAudio,
                 .shareStrategy = m_startParam.shareStrategy,
                 .width = m_startParam.width,
                 .height = m_startParam.height},
                false);
        }
        // Does the clean-up directly, without waiting for the engine's stop notice; passing the
        // owner's id selects the branch that clears the sharing flags.
        StopWhiteBoardNotify(m_shareOwnerID);
    }
    m_needReNotice = false;
}

// ---- What the engine tells ----

void This::HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& info,
                               bool isAnnotating) {
    LOG(Info) << "wbStatus = " << status << ", errorCode = " << errorCode
              << ", notifyInfo.userId = " << info.userId << ", m_selfUserId = " << m_owner.SelfUserId();
    switch (status) {
        case SRTC_WB_OWN_START:
            return StartWbShareNotify(errorCode, isAnnotating);
        case SRTC_WB_OWN_STOP:
            return LOG(Info) << "stop wb success.";
        case SRTC_WB_STARTED:
            return HandleRecvWbShareNotify(info);
        case SRTC_WB_STOPPED:
            return StopWhiteBoardNotify(info.userId);
    }
}

void This::HandleRecvWbShareNotify(const WbNotifyInfo& info) {
    m_shareTimeStamp = info.timeStamp;
    if (!GetConfFactory()->GetConfObject()) return LOG(Error) << "GetConfInterface is null";
    const bool isAudience = IsAudience();
    LOG_VALUES(Info, info.width, info.height, info.userId, info.timeStamp, isAudience, m_isWbSender);

    // The user's own board comes back as a notice too. StartWbShareNotify sets the state for it,
    // so this keeps the time stamp for a later continuation and begins annotation, after which
    // media can start.
    if (IsSelfKnown() && info.userId == m_owner.SelfUserId()) {
        m_selfTimeStamp = info.timeStamp;
        m_owner.StartShareAnnotation(info.userId);
        return LOG(Info) << "self share. return. timestamp: " << m_selfTimeStamp;
    }
    if (!isAudience && info.userId != 0) m_owner.StartShareAnnotation(info.userId);
    // A second whiteboard changes neither owner nor sender while one is shared; its time stamp and
    // annotation have been dealt with above.
    if (m_isWbSharing) return;

    LOG(Info) << "recv wb share. userId: " << info.userId;
    m_isWbSharing = true;
    m_isWbSender = false;
    m_shareOwnerID = info.userId;
    m_shareUserNo = info.userNo;
    // User id 0 means that the notice cannot be matched yet. It waits in the cache with the owner
    // 0, which also holds back a cached media start.
    if (info.userId == 0) {
        LOG(Error) << "userId is invalid. selfUserId: " << m_owner.SelfUserId();
        m_wbNotifyCache = info;
    } else {
        ConfMemberManager::DealShareState(info.userId, true, true);
        HandleRecvWbResult(info);
    }
    DataLogicManager::GetInstance().SetIsRecordData(true);
}

void This::HandleRecvWbResult(const WbNotifyInfo& info) {
    // If media came first, this is the moment to tell the UI; otherwise
    // StartWhiteBoardMediaSuccess does it when they start.
    if (m_isWbMediaStarted) RecvWhiteBoardSuccess();
    UtEventNotify::AddUtEventStartRecvAuxWbShare({.width = info.width,
                                                  .height = info.height,
                                                  .userId = info.userId,
                                                  .timeStamp = info.timeStamp,
                                                  .pid = info.pid},
                                                 kUtWhiteBoard);
}

void This::RecvWhiteBoardSuccess() {
    tagQvoWhiteBoardInfo info = BoardInfo();
    // A sharer without a member record blocks the message; the flag lets
    // CheckNeedReNoticeRecWhiteBoard try again, and each try sets it anew.
    m_needReNotice = !DescribeSharer(info);
    if (m_needReNotice) return;
    LOG(Info) << "recv wb share. shareOwnerID: " << m_shareOwnerID;
    GetConfFactory()->HandleDataConfModeSwith(true);
    if (IsSelfKnown()) TellStarted(info);
}

/// Somebody's whiteboard has ended. Another one than the user's own does not end that.
void This::StopWhiteBoardNotify(uint32_t shareUserId) {
    const uint32_t selfUserId = m_owner.SelfUserId();
    const bool isSelf = shareUserId == selfUserId;
    const bool isOwnBoard = m_shareOwnerID == selfUserId;
    LOG_VALUES(Info, shareUserId, IsWbSharing(), m_shareOwnerID, selfUserId, m_isWbSender);
    if (!m_isWbSharing) {
        isOwnBoard || isSelf ? void(m_shareOwnerID = 0) : TellStopped(false);
    } else if (isOwnBoard && isSelf) {
        SwitchShareSound(false);
        TellStopped(true);
    } else if (!isSelf) {
        TellStopped(!isOwnBoard && m_isWbSender);
    }

    ConfMemberManager::DealShareState(shareUserId, false, true);
    m_isWbMediaStarted = false;
    m_docId = m_pageId = 0;
    m_shareUserNo = m_shareTimeStamp = 0;
    m_wbMediaCache.reset();
    m_wbNotifyCache.reset();

    // With the user as 5 sharing, a stop for 7 leaves both flags set; a stop for 5, or for 7 while
    // 7 shares, clears them.
    if (m_isWbSharing && isOwnBoard && !isSelf) {
        LOG(Info) << "self sharing whiteboard.";
    } else {
        LOG(Info) << "stop whiteboard media";
        m_isWbSharing = false;
        m_isWbSender = false;
        m_needReNotice = false;
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA);
        m_timeOutManager.StopDataShareTimer();
        if (!isSelf) {
            UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_stop_recv_data_share",
                                                .isSuccess = true,
                                                .shareType = kUtWhiteBoard,
                                                .reasonDesc = "stop receive whiteboard",
                                                .captureType = -2});
        }
    }
    // These come last, after the flags are cleared; otherwise StartWhiteBoard would find the
    // user's old board still shared, stop it again and wait for one more notice.
    m_owner.CheckNeedReStartShare();
    CheckNeedReStartShare();
}

void This::RecvWhiteBoardDrawDataNotify() {
    if (!m_isWbSender && !m_isWatchingWb) return LOG(Info) << "not sending or watching";
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_RECV_WBDATA);
}
void This::NotifyWbRenderMessage() {
    LOG(Info) << "AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY";
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_RECV_WBDATA);
}

// ---- The people ----

void This::HandleAttendeeListUpdate() {
    // The order counts: the cached notice supplies m_shareOwnerID, without which the cached media
    // start is not replayed.
    if (m_wbNotifyCache) HandleWbNotifyCache();
    if (m_wbMediaCache && m_shareOwnerID != 0) HandleWbMediaCache();
}

void This::HandleWbNotifyCache() {
    LOG(Info) << "cache pid: " << m_wbNotifyCache->pid;
    // The notice had no user id, so the user is looked up by pid; as long as that gives 0, the
    // cache stays for the next update.
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(m_wbNotifyCache->pid);
    if (userId == 0) return;
    LOG(Info) << "cache userId: " << userId;
    WbNotifyInfo info = *std::exchange(m_wbNotifyCache, {});
    info.userId = m_shareOwnerID = userId;
    m_shareUserNo = info.userNo;
    ConfMemberManager::DealShareState(userId, true, true);
    HandleRecvWbResult(info);
}

void This::HandleWbMediaCache() {
    LOG(Info) << "cache docId: " << m_wbMediaCache->docId << ", ownerId: " << m_shareOwnerID;
    // Handed over as a copy, since StartWhiteBoardMediaSuccess may assign the same cache from its
    // argument. On false the cache is kept.
    if (!StartWhiteBoardMediaSuccess(WbBoardInfo(*m_wbMediaCache))) return;
    LOG(Info) << "clear wb media cache";
    m_wbMediaCache.reset();
}

void This::CheckNeedReNoticeRecWhiteBoard(uint32_t userId) {
    if (!m_needReNotice || userId != m_shareOwnerID) return;
    LOG(Info) << "wb share re-notice. userId: " << userId;
    RecvWhiteBoardSuccess();
}

// ---- Watching somebody else's ----

void This::StartRecvWb(uint32_t userId) {
    if (userId != m_shareOwnerID) {
        return LOG(Error) << "user id is not correct, userId=" << userId
                          << ", m_shareOwnerID=" << m_shareOwnerID;
    }
    // Sent without the check of RecvWhiteBoardDrawDataNotify, because m_isWatchingWb is not set
    // until the next line.
    NotifyWbRenderMessage();
    // The engine is asked once per watch; a repeated call only tells the UI, until StopWatchWb
    // clears the flag.
    if (!std::exchange(m_isWatchingWb, true)) CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_RECV_WB);
}
void This::StopWatchWb() {
    LOG(Info) << "stop recv wb";
    m_isWatchingWb = false;
}

void This::NotifyWbShareInfo() {
    LOG_VALUES(Info, m_shareOwnerID, m_shareTimeStamp);
    tagQvoWhiteBoardInfo info = BoardInfo();
    // A failure is accepted here: the message then goes out with the sharer's fields at zero.
    DescribeSharer(info);
    TellStarted(info);
}

tagQvoWhiteBoardInfo This::BoardInfo() const {
    tagQvoWhiteBoardInfo info{};
    info.docId = m_docId;
    info.pageId = m_pageId;
    info.selfUserId = m_owner.SelfUserId();
    info.isSender = m_isWbSender;
    info.timeStamp = m_shareTimeStamp;
    return info;
}

bool This::DescribeSharer(tagQvoWhiteBoardInfo& info) const {
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(m_shareOwnerID, &member)) {
        LOG(Error) << "get participant info failed";
        return false;
    }
    CopyText(info.number, member.participantId);  // applications know the sharer by it
    CopyText(info.name, member.name);
    info.shareUserId = m_shareOwnerID;
    info.shareUserNo = m_shareUserNo;
    info.clientDeviceType = ShareDeviceType(member.clientDeviceType);
    return true;
}
