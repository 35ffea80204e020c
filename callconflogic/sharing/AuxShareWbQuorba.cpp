/*
 * Answers a listed sharer by putting in an empty native page, so that the application can be told,
 * and then starts the media by user number.
 */
#include "sharing/AuxShareWbQuorba.h"

#include "sharing/AuxCall.h"
#include "util/LogValues.h"

void AuxShareWbQuorba::HandleRecvWbResult(const WbNotifyInfo& info) {
    LOG(Info) << "recv whiteboard notify. userNo = " << info.userNo;
    sorvik::nmx::WbBoardInfo page{};
    page.isNative = 1;
    StartWhiteBoardMediaSuccess(page);
    CallAuxNativeSdkFunc(sorvik::nmx::AUX_NATIVE_SDK_FUNC_START_WB_MEDIA,
                         sorvik::nmx::AuxWbMedia{0, 0, info.userNo});
}
