// Reports about breakout conferences, and which participants are planned for them and present.

#include <map>

#include "oko_confctrl/event_payloads.h"
#include "people/BreakoutConfs.h"
#include "people/MemberRecords.h"
#include "told/Told.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using Person = tagBreakoutConfAttendeeInfo;

constexpr std::string_view kMainConf = "0";

std::string KeyOf(const Person& person) {
    return BreakoutKeyOf(person.callNumber, person);
}

template <class Item>
std::shared_ptr<const std::vector<Item>> Share(std::vector<Item> items) {
    return std::make_shared<const std::vector<Item>>(std::move(items));
}

}  // namespace

/// First the participants who are in their breakout conference, then those who have not joined it yet.
CallbackToQvosdkHelper::List<Person> CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf() {
    const BreakoutConfs::ParticipantList present = BreakoutConfs::GetDynamicBreakoutConfAttendeesList();
    std::map<std::string, Person> missing;
    for (const Person& person : BreakoutConfs::GetAttendeesListBeforeBreakoutConf()) {
        if (person.breakoutId != kMainConf) missing[KeyOf(person)] = person;
    }

    std::vector<Person> people;
    people.reserve(present->size() + missing.size());
    for (Person person : *present) {
        const auto assigned = missing.find(KeyOf(person));
        // the participant is still in the main conference
        if (person.breakoutId == kMainConf && assigned != missing.end()) {
            COPY_FIELDS(person, assigned->second, breakoutId);
            assigned->second = person;
            continue;
        }
        if (assigned != missing.end()) missing.erase(assigned);
        if (!person.supportBreakoutConf) continue;
        person.isJoined = 1;
        people.push_back(person);
    }
    for (auto& [key, person] : missing) {
        person.isJoined = 0;
        people.push_back(person);
    }
    LOG(Info) << "GetAttendeeListInBreakoutConf size:" << people.size()
              << " unjoined size:" << missing.size();
    return Share(std::move(people));
}

CallbackToQvosdkHelper::List<Person> CallbackToQvosdkHelper::GetAttendeeListSupportBreakoutConf() {
    return BreakoutConfs::GetAllBreakoutAttendeesInfo();
}
CallbackToQvosdkHelper::List<Person> CallbackToQvosdkHelper::GetAttendeesListBeforeBreakoutConf() {
    return Share(BreakoutConfs::GetAttendeesListBeforeBreakoutConf());
}
CallbackToQvosdkHelper::List<tagBreakoutSubConfInfo>
CallbackToQvosdkHelper::GetSubConfListBeforeBreakoutConf() {
    return Share(BreakoutConfs::GetSubConfListBeforeBreakoutConf());
}
CallbackToQvosdkHelper::List<tagBreakoutSubConfInfo> CallbackToQvosdkHelper::GetSubConfListInBreakoutConf() {
    return Share(BreakoutConfs::GetDynamicBreakoutSubcofList());
}

Person SelfInBreakout() {
    tagAttendeeInfo self{};
    CallbackToQvosdkHelper::GetAttendeeByUserId(GetTold().selfConstant.userId, &self);
    const std::string key = BreakoutKeyOf(self.number, self);
    for (const Person& person : BreakoutConfs::GetAttendeesListBeforeBreakoutConf()) {
        if (KeyOf(person) == key) return person;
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
    if (info) GetTold().breakoutImType = info->imType;
    Tell(&IQvoConfCtrlNotifyCallback::OnSubConfListInBreakoutConfNotify, std::move(info));
}

void CallbackToQvosdkHelper::OnMoveBreakoutConfAttendeeNotify(
    const tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY* info) {
    if (!info) return;
    tagMoveBreakoutConfAttendeeNotifyInfo moved{};
    COPY_FIELDS(moved, *info, moveType, operatorName, targetBreakoutName);
    CopyText(moved.operatorNameCn, info->operatorAliasCN);
    CopyText(moved.operatorNameEn, info->operatorAliasEN);
    Tell(&IQvoConfCtrlNotifyCallback::OnMoveBreakoutConfAttendeeNotify, &moved);
}

}  // namespace qvoconflogic
