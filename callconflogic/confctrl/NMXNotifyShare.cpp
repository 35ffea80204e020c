// Shares over the auxiliary stream. The engine's records become those of the sharing facade, which also have
// the userId. That is 0 until the participant is in a list.

#include <span>
#include <vector>

#include "confctrl/NMXNotifyImpl.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "people/ParticipantUserHelper.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

namespace {

// A result of 0 is a normal case and no reason to drop an event. That is why the callers pass on
// the engine's own id as well, by which the user can still be told apart.
uint32_t UserIdOf(const char* rtcUserId) {
    return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(EngineId(rtcUserId));
}

AuxNotifyRecord Convert(const tagSRTCAuxInfoItem& item) {
    AuxNotifyRecord record;
    record.userId = UserIdOf(item.userId);
    record.pid = EngineId(item.userId);
    // An item of another kind goes to the list of stopped shares, for which the two ids are
    // enough. Its size, mode and other fields keep the defaults of AuxNotifyRecord and must not be
    // read as the engine's values.
    if (item.kind != 0) return record;
    COPY_FIELDS(record, item, value1, value2, value3, value4, width, height, userNo, timeStamp, shareMode,
                shareType);
    return record;
}

// Mind the names: in this record `userId` is the engine's id and `qvoUserId` the participant's,
// while AuxNotifyRecord calls them `pid` and `userId`. The status is a parameter because
// HandleRtcNotifyAnnoResult gets it apart from the item.
AuxAnnoInfo Convert(const tagSRTCAnnoInfoItem& item, tagSRTCAnnoStatus status) {
    AuxAnnoInfo info;
    COPY_FIELDS(info, item, width, height, ppix, ppiy, userNo, errorCode);
    info.userId = EngineId(item.userId);
    info.status = status;
    info.qvoUserId = UserIdOf(item.userId);
    return info;
}

RemoteControlRecord Convert(tagSRTCRcAction action, const tagSRTCRcInfo& info) {
    RemoteControlRecord record;
    // Whatever is not add, request or reject ends up as kDelete. A new action of the engine
    // therefore needs its own branch here, or it would be passed on as the end of remote control.
    record.action = action == SRTC_RC_NOTIFY_ADD       ? RemoteControlRecord::kAdd
                    : action == SRTC_RC_NOTIFY_REQUEST ? RemoteControlRecord::kRequest
                    : action == SRTC_RC_NOTIFY_REJECT  ? RemoteControlRecord::kReject
                                                       : RemoteControlRecord::kDelete;
    record.result = info.errorCode;
    return record;
}

/// False while the user changes conferences. Then the engine's events may still be about the last one.
bool IsInConf() {
    if (CurrentConf() && !NMXAdaptor::HasLeftRoom(NMXAdaptor::RtcGetJoinRoomId())) return true;
    LOG(Error) << "not in conf ,so return";
    return false;
}

}  // namespace

void NMXNotifyImpl::HandleRtcNotifyAuxNotify(tagSRTCAuxStatus status, const tagSRTCAuxInfo& info) {
    if (!IsInConf() || status != SRTC_AUX_LIST) return;
    LOG(Info) << "info->size = " << info.size;
    // A null array counts as empty whatever `size` says, so the loop below never reads through a
    // null pointer.
    const std::span items(info.items, info.items ? info.size : 0);
    // Only logged, not returned from: the facade is still called, with two empty lists and
    // `isAll`.
    if (items.empty()) LOG(Info) << "clear all recv data. isAll: " << info.isAll;

    std::vector<AuxNotifyRecord> started;
    std::vector<AuxNotifyRecord> stopped;
    // Kinds 0, 1, 0 give two started records and one stopped. Within each list the engine's order
    // is kept.
    for (const tagSRTCAuxInfoItem& item : items)
        (item.kind == 0 ? started : stopped).push_back(Convert(item));
    AuxDataConfMang::GetInstance()->HandleAuxStatusChangeNotify(started, stopped, info.isAll);
}

void NMXNotifyImpl::HandleRtcNotifyAuxResult(tagSRTCAuxStatus status, uint32_t error) {
    if (!IsInConf() || status != SRTC_AUX_OWN_START) return;
    AuxDataConfMang::GetInstance().StartScreenShareNotify(OffsetErrorCode(error, SDKERR_ENGINE_BASE));
}

void NMXNotifyImpl::HandleRtcNotifyAnnoNotify(const tagSRTCAnnoInfo& info) {
    if (!IsInConf()) return;
    const std::span items(info.items, info.items ? info.size : 0);
    // Here an empty list ends the call, since there is neither a started nor a stopped item to
    // tell the facade about.
    if (items.empty()) {
        LOG(Error) << "invalid param";
        return;
    }
    std::vector<AuxAnnoInfo> started;
    std::vector<AuxAnnoInfo> stopped;
    for (const tagSRTCAnnoInfoItem& item : items) {
        // Items with a status other than started or stopped are left out of both lists. If no item
        // matches, the facade is called with two empty lists.
        if (item.status == SRTC_ANNO_STARTED) {
            LOG(Info) << "item->userNo = " << item.userNo << ", item->width = " << item.width
                      << ", item->height = " << item.height << ", item->ppix = " << item.ppix
                      << ", item->ppiy = " << item.ppiy;
            started.push_back(Convert(item, item.status));
        } else if (item.status == SRTC_ANNO_STOPPED) {
            stopped.push_back(Convert(item, item.status));
        }
    }
    AuxDataConfMang::GetInstance()->HandleAnnoStatusChangeNotify(started, stopped);
}

void NMXNotifyImpl::HandleRtcNotifyAnnoResult(tagSRTCAnnoStatus status, const tagSRTCAnnoInfoItem& item) {
    auto& share = AuxDataConfMang::GetInstance();
    // The conference is checked first, so the facade is not asked for its mode after the room has
    // been left.
    if (IsInConf() && share.IsAuxShareMode()) share->OnIndependentAnnoResult(status, Convert(item, status));
}

void NMXNotifyImpl::HandleRtcNotifyWbNotify(tagSRTCWbStatus status, const tagSRTCWbInfo& info) {
    if (!IsInConf()) return;
    WbNotifyInfo board;
    COPY_FIELDS(board, info, width, height, userNo, timeStamp);
    board.pid = EngineId(info.userId);
    // An empty engine id is not looked up and gives 0 directly. Neither this nor an unsuccessful
    // lookup stops the notification: the error is logged, and the board goes on with its `pid`.
    board.userId = info.userId[0] ? UserIdOf(info.userId) : 0;
    if (board.userId == 0) LOG(Error) << "userId is zero.";
    LOG(Info) << "wbStatus = " << status << ", notifyInfo.userId = " << board.userId
              << ", notifyInfo.pid = " << board.pid;
    AuxDataConfMang::GetInstance()->HandleWbShareNotify(status, info.errorCode, board);
}

void NMXNotifyImpl::HandleRtcNotifyRcActionNotify(tagSRTCRcAction action, const tagSRTCRcInfo& info) {
    if (!IsInConf()) return;
    AuxDataConfMang::GetInstance()->RemoteCtrlNotify(Convert(action, info), EngineId(info.userId));
}

void NMXNotifyImpl::HandleRtcNotifyRcActionResult(tagSRTCRcAction action, const tagSRTCRcInfo& info) {
    if (!IsInConf()) return;
    AuxDataConfMang::GetInstance()->RemoteCtrlResult(Convert(action, info));
}

void NMXNotifyImpl::HandleRtcNotifyRecvAudioShare(bool enable, int32_t result) {
    if (!IsInConf()) return;
    AuxDataConfMang::GetInstance()->OnShareAudioResult(enable, result);
}
