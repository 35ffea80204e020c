/*
 * Turns conference control events about the waiting room into SDK callbacks and, for some of them,
 * UI notifications. kRows pairs each event with its handler, and m_messages gets IsOfThisConf as
 * the test for whether a message belongs to the current stay. The handlers for room data drop a
 * message without a payload, while the hand result is still reported without one. The managers are
 * the only data kept between messages, because a later update may hold just the changes.
 */
#include "conffactory/WaitingRoom.h"

#include <algorithm>

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_commonlib/log_stream.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

// Capabilities arrive as one comma-separated string and leave as separate flags, so a capability
// without a flag here does not get through.
QVOSDK::tagWaitingRoomManagerInfo ConvertWaitingRoomManager(const tagCONFCTRL_S_WAITING_ROOM_MANAGER& from) {
    QVOSDK::tagWaitingRoomManagerInfo to{};
    COPY_FIELDS(to, from, name, orgId, accountId, thirdAccount, userUuid, clientDeviceType, reserved1,
                userAgent, aliasCN, aliasEN, realNameAccount, extendedField);
    // Role 0 becomes 1 and role 1 becomes 3. Anything else becomes 0, so a role of 2 is not passed
    // on as 2.
    to.role = from.role == 0 ? 1 : from.role == 1 ? 3 : 0;

    const std::vector<std::string> capabilities = StringHelper::Split(from.clientCapabilities, ",");
    // Compares whole numbers, not text: "17,40" is split in two and each part converted, so
    // has(17) and has(40) are true and has(23) is false. A search in the string would also find 17
    // in "170".
    const auto has = [&](int32_t capability) {
        return std::ranges::count(capabilities, capability, StringHelper::StringToInt) > 0;
    };
    to.hasWaitingRoomChatCapability = has(17);
    to.hasCIMCapability = has(23);
    to.hasModifyCustomInfoInConfCapability = has(40);
    return to;
}

}  // namespace

// An event reaches a handler here only through its row, so a new event needs both a row and a
// member function of the same signature.
const MsgRow<WaitingRoom> WaitingRoom::kRows[] = {
    {CONFCTRL_E_EVT_WAITING_ROOM_INFO_IND, &WaitingRoom::HandleWaitingRoomInfo},
    {CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_DYNAMIC_INF, &WaitingRoom::HandleWaitingRoomDynamicInfoNotify},
    {CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_MANGER_LIST, &WaitingRoom::HandleWaitingRoomManagerList},
    {CONFCTRL_E_EVT_WAITING_ROOM_SELF_UPDATE_IND, &WaitingRoom::HandleWaitingRoomSelfUpdate},
    {CONFCTRL_E_EVT_HANDUP_RESULT, &WaitingRoom::HandleHandsUpResult},
};

// m_messages is declared after m_managers, so it is built when the map exists and destroyed before
// it. Keep that order, as the handlers use the map.
WaitingRoom::WaitingRoom() : m_messages(*this, kRows, CK_MSG_MODULE_OKO, &WaitingRoom::IsOfThisConf) {}

// Accepts a message in two cases: it answers a request made in this stay, while a conference
// exists or is being rejoined, or it may be about the current handle.
bool WaitingRoom::IsOfThisConf(const OkoMsgData& msg) const {
    const uint32_t confHandle = GetConfFactory()->GetConfHandle();
    // A rejoin can be under way while the handle is 0, so a zero handle counts only together with
    // the rejoin flag.
    const bool isDuringRejoin = !confHandle && CurrentRejoin().m_isRejoinConf;
    const bool hasConf = GetConfFactory()->GetConfObject() != nullptr;
    const bool isAnswerInThisStay = IsAnswer(msg) && IsOfThisStay(msg.param1);
    return ((isDuringRejoin || hasConf) && isAnswerInThisStay) || MayBeAbout(msg, confHandle);
}

void WaitingRoom::HandleWaitingRoomInfo(const OkoMsgData& msg) {
    LOG(Info) << "HandleWaitingRoomInfo in";
    const auto* info = Payload<tagCONFCTRL_S_WAITING_ROOM_INFO>(msg);
    if (!info) return;
    LOG(Info) << "confid:" << info->confId << "waiting_room_notice" << info->waitingRoomNotice;
    tagQvoWaitingRoomInfo room{};
    COPY_FIELDS(room, *info, confId, waitingRoomNotice, confText24, confText32, confText188);
    room.imType = 1;
    // The SDK side is told first, still without a subject. The record read back afterwards
    // supplies only that subject, and the notice keeps its own values for the other fields that
    // the UI gets.
    CallbackToQvosdkHelper::OnWaitingRoomInfoNotify(&room);
    QVOSDK::tagWaitingRoomInfo reportedInfo{};
    CallbackToQvosdkHelper::GetWaitingRoomInfo(&reportedInfo);
    COPY_FIELDS(room, reportedInfo, confSubject);  // only the answer to the join contains it
    MsgCenter::NotifyUI<UIMSG_NOTIFY_WAITING_ROOM_INFO>(SDKERR_SUCCESS, 0, &room);
}

void WaitingRoom::HandleWaitingRoomDynamicInfoNotify(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_WAITING_ROOM_DYNAMIC_INFO>(msg);
    if (!notice) return;
    QVOSDK::tagWaitingRoomDynamicInfo info{};
    COPY_FIELDS(info, *notice, confText24, confText188);
    info.imType = 1;
    CallbackToQvosdkHelper::OnWaitingRoomDynamicInfoNotify(&info);
}

// A full list replaces the map and an incremental one edits it. With a and b known, the changes
// "a, operation 1" and "c, operation 0" leave b and c, while a full list holding just c leaves c
// alone.
void WaitingRoom::HandleWaitingRoomManagerList(const OkoMsgData& msg) {
    const auto* update = Payload<tagCONFCTRL_S_WAITING_ROOM_MANAGER_LIST>(msg);
    LOG(Info) << (update && update->isIncremental ? "changes: " : "managers: ")
              << (update ? update->count : 0);
    if (!update) return;
    auto& managers = m_managers;
    if (!update->isIncremental) managers.clear();
    // A null array counts as empty whatever the count says, so a full list with a null array ends
    // with no managers.
    for (uint32_t i = 0; update->managers && i < update->count; ++i) {
        const tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE& change = update->managers[i];
        const std::string participantId(copying::TextOf(change.participantId));
        // The operation counts only in an incremental update. In a full list, an entry with
        // operation 1 is still added.
        const bool isRemoved = update->isIncremental && change.operation == 1;
        if (isRemoved) {
            managers.erase(participantId);
        } else {
            // Adds or overwrites, so if an id comes twice the later entry wins. Erasing an unknown
            // id above does nothing.
            managers[participantId] = ConvertWaitingRoomManager(change.manager);
        }
    }
    if (managers.empty()) LOG(Info) << "no  member";
    std::vector<QVOSDK::tagWaitingRoomManagerInfo> list;
    // The receiver gets the complete list even after an incremental update, ordered by participant
    // id because the map is.
    for (const auto& [participantId, manager] : managers) list.push_back(manager);
    CallbackToQvosdkHelper::OnWaitingRoomManagerList(std::move(list));
}

void WaitingRoom::HandleWaitingRoomSelfUpdate(const OkoMsgData& msg) {
    LOG(Info) << "in";
    const auto* self = Payload<tagCONFCTRL_S_WAITING_SELF_UPDATE>(msg);
    if (!self) return;
    LOG(Info) << "participant_id:" << self->participantId << ", is_operator_other:" << self->isChangedByOther
              << ", name:" << LogStream::FilterWord(self->name)
              << ", aliasCN:" << LogStream::FilterWord(self->aliasCN)
              << ", aliasEN:" << LogStream::FilterWord(self->aliasEN) << ", handState:" << self->isHandup;
    // The name that the user has wished for does not count any more.
    if (self->isChangedByOther) CurrentWishes().name.clear();
    CallbackToQvosdkHelper::OnWaitingRoomSelfNameChanged(self->name, self->aliasCN, self->aliasEN,
                                                         self->isChangedByOther);
    // Sent for each self update, even if only a name has changed, so the receiver may get the same
    // hand state again.
    CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(self->isHandup);
}

/// This is for a user who waits to be let in, or who rejoins. In a conference, ConfCtrlManager handles the
/// answer.
void WaitingRoom::HandleHandsUpResult(const OkoMsgData& msg) {
    const bool isDuringRejoin = CurrentRejoin().IsBetweenConnections();
    IConference* conf = GetConfFactory()->GetConfObject();
    // Between two connections of a rejoin the answer is handled here even if a conference object
    // exists. Otherwise the conference's manager takes it, and without a manager the message ends
    // here.
    if (conf && !isDuringRejoin) {
        if (ConfCtrlManager* control = conf->GetConfCtrlMgr()) control->Dispatch(msg);
        return;
    }
    const uint32_t* isHandup = Payload<uint32_t>(msg);
    const int result = static_cast<int>(msg.param2);
    if (result == 0 && isHandup) CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(*isHandup);
    // Without a payload the request counts as a lowered hand, and no hand state has been reported
    // above.
    const uint32_t wanted = isHandup ? *isHandup : 0;
    // A rejoin restores the hand as the user wanted it in the conference, so this is reported as a success.
    // In the waiting room, the result counts.
    const bool isRaisedAfterRejoin = CurrentWishes().hand.IsKeptRaised();
    // With a result of 5 for a raised hand during a rejoin, the UI gets success if the hand is
    // kept raised and 5 if it is not. Outside a rejoin it gets 5 in both cases.
    const bool willBeAsWanted = isDuringRejoin && isRaisedAfterRejoin == (wanted != 0);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, willBeAsWanted ? SDKERR_SUCCESS : result,
                        wanted);
}
