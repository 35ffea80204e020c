/*
 * Treats a whiteboard as started without waiting for the engine to report media: the user's own
 * right after asking for them, another's on its notice or, while the user is unknown, from the
 * cached native board.
 */
#include "conffactory/share/AuxShareWbQuorba.h"

#include "util/LogValues.h"

static sorvik::nmx::WbBoardInfo NativeBoard() {
    sorvik::nmx::WbBoardInfo board{};
    board.isNative = 1;
    return board;
}

void AuxShareWbQuorba::StartMedia() {
    AuxShareWbService::StartMedia();
    StartWhiteBoardMediaSuccess(NativeBoard());
}

void AuxShareWbQuorba::HandleRecvWbResult(const WbNotifyInfo& info) {
    if (!IsSelfKnown()) {
        LOG(Error) << "attendee list not update. cache info.";
        m_wbMediaCache = NativeBoard();
        return;
    }
    LOG(Info) << "recv whiteboard notify. userNo = " << info.userNo;
    RecvWhiteBoardSuccess();
    CallStartMedia(0, 0);
}
