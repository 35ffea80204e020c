// AuxSharePolicy: whiteboards. AuxOwnShare has the user's own, AuxShareWbService that of a participant.

#include "dataconf/ShareFollower.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmx_sdk/share.h"
#include "people/CurrentConf.h"
#include "qvo/notifications.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

void AuxSharePolicy::HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& board) {
    LOG(Info) << "SetWebShareUserNo: " << board.userNo << ", wbStatus = " << status
              << ", errorCode = " << errorCode << ", notifyInfo.userId = " << board.userId;
    // While the user's id is not known, m_selfUserId is 0, and so can be the id of a sharer who is
    // not listed yet. Without the first test those two zeros would match as the user's own
    // whiteboard.
    const bool isOwn = m_selfUserId != 0 && board.userId == m_selfUserId;
    switch (status) {
        case SRTC_WB_OWN_START:
            return m_own.OnWhiteBoardAnswer(errorCode, !m_annoNotifyMap.empty());
        case SRTC_WB_OWN_STOP:
            return LOG(Info) << "stop wb success.";
        case SRTC_WB_STARTED:
            ShareFollower::Get().SetWebShareUserNo(board.userNo);
            return isOwn ? HandleOwnWhiteBoard(board) : GetWbService().HandleRecvWbShareNotify(board);
        case SRTC_WB_STOPPED:
            if (!isOwn) GetWbService().StopWhiteBoardNotify(board);
            // This is not the opposite of the test above. isOwn is false while m_selfUserId is 0,
            // but IsOwn also gets the pid, so one event can reach both.
            if (IsOwn(board.userId, board.pid)) m_own.OnEnded(true);
            return;
    }
}
void AuxSharePolicy::HandleOwnWhiteBoard(const WbNotifyInfo& board) {
    m_settings.whiteBoardTimeStamp = board.timeStamp;
    m_own.OnWhiteBoardListed(board.timeStamp);
}
void AuxSharePolicy::StartWhiteBoardMediaSuccess(const WbBoardInfo& board) {
    if (!CurrentConf()) return LOG(Info) << "of a conference that was left";
    // A participant may replace the user's whiteboard with another. The engine may report that whiteboard and
    // its page before the end of the user's.
    const bool isReplacedByParticipant = m_own.HasPage() && GetWbService().AwaitsPage();
    // OnPage is tried first, and a page it does not take goes to the participant's whiteboard.
    // During a replacement it is not called, so the participant's page cannot be taken for one of
    // the user's.
    if (isReplacedByParticipant || !m_own.OnPage(board.docId, board.pageId))
        GetWbService().StartWhiteBoardMediaSuccess(board);
}
void AuxSharePolicy::RecvWhiteBoardDrawDataNotify() {
    GetWbService().RecvWhiteBoardDrawDataNotify();
}

void AuxSharePolicy::StartWatchWb(uint32_t userId) {
    if (m_hasSuperResolution) qvoconflogic::CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(0);
    GetWbService().StartRecvWb(userId);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_WATCH_WB, {.param1 = 1});
}
void AuxSharePolicy::StopWatchWb() {
    if (GetWbService().StopWatchWb()) CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_WATCH_WB, {.param1 = 0});
}

void AuxSharePolicy::GetWbNotifyInfo() {
    // If both whiteboards exist, the user's own is the one that is reported again.
    if (!m_own.IsWhiteBoardShown()) return GetWbService().NotifyWbShareInfo();
    const tagQvoWhiteBoardInfo info = m_own.WhiteBoardInfo();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_WB>(1, 0, &info);
}
// Returns 1 if a whiteboard is shown or received and 0 otherwise, not a user id.
uint32_t AuxSharePolicy::GetWbShareOwnerId() {
    return m_own.IsWhiteBoardShown() || GetWbService().IsWbSharing();
}
bool AuxSharePolicy::IsWhiteBoardOfOtherShown() {
    const uint32_t sharer = GetWbService().FindSharer();
    return sharer != 0 && sharer != m_selfUserId;
}
// A sharer who also has an entry in m_auxNotifyMap is left out: if user 7 has the whiteboard and
// an entry there, the result is 0, otherwise 7.
uint32_t AuxSharePolicy::FindBoardSharer() {
    const uint32_t sharer = GetWbService().ShareOwnerId();
    const auto isOfSharer = [=](const auto& share) { return share.second.userId == sharer; };
    return std::ranges::any_of(m_auxNotifyMap, isOfSharer) ? 0 : sharer;
}
void AuxSharePolicy::CheckNeedReNoticeRecWhiteBoard(uint32_t userId) {
    GetWbService().CheckNeedReNoticeRecWhiteBoard(userId);
}
void AuxSharePolicy::SetWhiteboardCanvasSize(const tagQvoSize* size) {
    // The user's own whiteboard takes precedence: with both present, the size is sent as that of a
    // whiteboard that is not received.
    const bool isReceived = GetWbService().IsWbSharing() && !m_own.IsWhiteBoardShown();
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_CANVAS_SIZE,
                         AuxCanvasSize{size->width, size->height, 0, isReceived});
}
