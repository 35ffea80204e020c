// Reports about breakout conferences, and which participants are planned for them and present.

#include <map>

#include "oko_confctrl/event_payloads.h"
#include "people/BreakoutConfs.h"
#include "people/MemberRecords.h"
#include "told/Told.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using Participant = tagBreakoutConfAttendeeInfo;

// Participants with this breakoutId are in the main conference, or planned for no other.
constexpr std::string_view kMainConfId = "0";

// Planned and present participants are matched by this key. SelfInBreakout builds its key with the
// same function from an attendee's number, so a change to the key must suit both.
std::string KeyOf(const Participant& participant) {
    return BreakoutKeyOf(participant.callNumber, participant);
}

template <class Item>
std::shared_ptr<const std::vector<Item>> Share(std::vector<Item> items) {
    return std::make_shared<const std::vector<Item>>(std::move(items));
}

}  // namespace

/// First the participants who are in their breakout conference, then those who have not joined it yet.
CallbackToQvosdkHelper::List<Participant> CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf() {
    const BreakoutConfs::ParticipantList present = BreakoutConfs::GetDynamicBreakoutConfAttendeesList();
    std::map<std::string, Participant> notJoined;
    for (const Participant& participant : BreakoutConfs::GetAttendeesListBeforeBreakoutConf()) {
        // If a key occurs twice, the later entry wins. The map also puts those who have not joined
        // in the order of their keys.
        if (participant.breakoutId != kMainConfId) notJoined[KeyOf(participant)] = participant;
    }

    std::vector<Participant> participants;
    participants.reserve(present->size() + notJoined.size());
    // Taken by value, because the shared list is constant and the copy is changed below.
    for (Participant participant : *present) {
        const auto assigned = notJoined.find(KeyOf(participant));
        // the participant is still in the main conference
        if (participant.breakoutId == kMainConfId && assigned != notJoined.end()) {
            // The present record replaces the planned one but keeps the planned conference.
            // Someone planned for "3" and still in "0" stays in the map with breakoutId "3" and is
            // added below as not joined.
            COPY_FIELDS(participant, assigned->second, breakoutId);
            assigned->second = participant;
            continue;
        }
        // Erased before the next test, so that a present participant without support for breakout
        // conferences does not turn up among those who have not joined.
        if (assigned != notJoined.end()) notJoined.erase(assigned);
        if (!participant.supportBreakoutConf) continue;
        participant.isJoined = 1;
        participants.push_back(participant);
    }
    for (auto& [key, participant] : notJoined) {
        participant.isJoined = 0;
        participants.push_back(participant);
    }
    // The first number includes the second: size 12 with 3 unjoined means that 9 have joined.
    LOG(Info) << "GetAttendeeListInBreakoutConf size:" << participants.size()
              << " unjoined size:" << notJoined.size();
    return Share(std::move(participants));
}

CallbackToQvosdkHelper::List<Participant> CallbackToQvosdkHelper::GetAttendeeListSupportBreakoutConf() {
    return BreakoutConfs::GetAllBreakoutAttendeesInfo();
}
CallbackToQvosdkHelper::List<Participant> CallbackToQvosdkHelper::GetAttendeesListBeforeBreakoutConf() {
    return Share(BreakoutConfs::GetAttendeesListBeforeBreakoutConf());
}
CallbackToQvosdkHelper::List<tagBreakoutSubConfInfo>
CallbackToQvosdkHelper::GetSubConfListBeforeBreakoutConf() {
    return Share(BreakoutConfs::GetSubConfListBeforeBreakoutConf());
}
CallbackToQvosdkHelper::List<tagBreakoutSubConfInfo> CallbackToQvosdkHelper::GetSubConfListInBreakoutConf() {
    return Share(BreakoutConfs::GetDynamicBreakoutSubcofList());
}

// Finds the user's entry in the plan made before the breakout, also if it names the main
// conference. Without a match the result is an empty record.
Participant SelfInBreakout() {
    tagAttendeeInfo self{};
    CallbackToQvosdkHelper::GetAttendeeByUserId(GetTold().selfConstant.userId, &self);
    const std::string key = BreakoutKeyOf(self.number, self);
    for (const Participant& participant : BreakoutConfs::GetAttendeesListBeforeBreakoutConf()) {
        if (KeyOf(participant) == key) return participant;
    }
    return {};
}

tagBasicConfInfoInBreakoutConf BreakoutMainConf() {
    return BreakoutConfs::GetBreakoutConfInfo();
}

tagBreakoutConfBasicSetting BreakoutSetting() {
    return BreakoutConfs::GetBreakoutConfSetting();
}

// ---- Notices ----

void CallbackToQvosdkHelper::OnSubConfListInBreakoutConfNotify(
    std::shared_ptr<const tagConfInfoInBreakoutConf> info) {
    // Read before the report, because info is given away there. A missing info is still reported,
    // and the remembered type stays as it was.
    if (info) GetTold().breakoutImType = info->imType;
    Tell(&IQvoConfCtrlNotifyCallback::OnSubConfListInBreakoutConfNotify, std::move(info));
}

void CallbackToQvosdkHelper::OnMoveBreakoutConfAttendeeNotify(
    const tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY* info) {
    if (!info) return;
    tagMoveBreakoutConfAttendeeNotifyInfo moved{};
    COPY_FIELDS(moved, *info, moveType, operatorName, targetBreakoutName);
    // The aliases have other names in the two records, so COPY_FIELDS cannot take them along.
    CopyText(moved.operatorNameCn, info->operatorAliasCN);
    CopyText(moved.operatorNameEn, info->operatorAliasEN);
    Tell(&IQvoConfCtrlNotifyCallback::OnMoveBreakoutConfAttendeeNotify, &moved);
}

}  // namespace qvoconflogic
