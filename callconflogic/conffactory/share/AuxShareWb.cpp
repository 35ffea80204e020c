// The whiteboard as the share policy offers it: most of it is the service's.

#include "confctrl/LocalRecorder.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "nmx_sdk/share.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;
using This = AuxSharePolicy;

void This::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                           uint32_t shareStrategy, uint32_t isRestart) {
    // The five values go by position into the service's record, so their order matters. Any
    // isRestart other than 0 counts as a restart.
    GetWbService().StartWhiteBoard({width, height, isPrimaryMonitor, shareAudio, shareStrategy},
                                   isRestart != 0);
}
void This::StopWhiteBoard() {
    GetWbService().StopWhiteBoard();
}
void This::HandleStartShareTimerOutNotify() {
    GetWbService().HandleStartShareTimerOutNotify();
}

void This::HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& board) {
    LOG(Info) << "SetWebShareUserNo: " << board.userNo;
    // Only a board that has started gives the recorder its user number. Any other status leaves
    // the recorder with the number it had.
    if (status == SRTC_WB_STARTED) LocalRecorder::SetWebShareUserNo(board.userNo);
    // The last argument tells the service whether m_annoNotifyMap holds any entry at this moment.
    GetWbService().HandleWbShareNotify(status, errorCode, board, !m_annoNotifyMap.empty());
}
void This::StartWhiteBoardMediaSuccess(const WbBoardInfo& board) {
    GetWbService().StartWhiteBoardMediaSuccess(board);
}
void This::RecvWhiteBoardDrawDataNotify() {
    GetWbService().RecvWhiteBoardDrawDataNotify();
}

void This::StartWatchWb(uint32_t userId) {
    // The application is told that super resolution is off before the board is received.
    // m_superResolution itself is not changed here.
    if (m_superResolution) qvoconflogic::CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(0);
    GetWbService().StartRecvWb(userId);
    // The service is told first, then the engine, with 1 for watching. StopWatchWb keeps the same
    // order and sends 0, so the two calls belong together.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_WATCH_WB, {.param1 = 1});
}
void This::StopWatchWb() {
    GetWbService().StopWatchWb();
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_WATCH_WB, {.param1 = 0});
}
bool This::IsWatchingWb() {
    return GetWbService().IsWatchingWb();
}

void This::GetWbNotifyInfo() {
    GetWbService().NotifyWbShareInfo();
}
uint32_t This::GetWbShareOwnerId() {
    return GetWbService().IsWbSharing();
}
void This::CheckNeedReNoticeRecWhiteBoard(uint32_t userId) {
    GetWbService().CheckNeedReNoticeRecWhiteBoard(userId);
}
void This::SetWhiteboardCanvasSize(const tagQvoSize* size) {
    const AuxShareWbService& board = GetWbService();
    // True only for somebody else's board. If the user shares the board, or there is none, the
    // engine gets the size with this flag false.
    const bool isReceived = board.IsWbSharing() && !board.IsWbSender();
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_CANVAS_SIZE,
                         AuxCanvasSize{size->width, size->height, 0, isReceived});
}
