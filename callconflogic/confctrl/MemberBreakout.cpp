/*
 * Turns messages about breakout conferences and the assistant into callbacks for the application,
 * and keeps what they said so that it can be asked for later. A handler checks its payload, then
 * builds a fresh record or updates a map of people, stores that in the one state behind
 * TheBreakout(), and reports it. The getters answer from the same state, by value. Both attendee
 * handlers end in TellBreakoutPeople, which may put a report off while a timer runs. The
 * assistant's state lives in the conference status instead, and is told when it differs from the
 * stored one.
 */
#include <map>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/MemberRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/breakout_records.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/UtEventNotify.h"

// Breakout conferences: how they are planned, which of them run and who is in them. And the assistant, whose
// state comes the same way.

using namespace QVOSDK;

namespace {

using Person = tagBreakoutConfAttendeeInfo;

/// By BreakoutKeyOf.
using People = std::map<std::string, Person>;

/// What belongs to the conference and its breakout conferences. Records that the application gets are shared
/// with it, and never change.
struct Breakout {
    // A new OwnedRecord already holds a record, so this and `running` can be dereferenced before
    // the first message has come. An update puts a new record here and leaves the old one as it
    // was.
    OwnedRecord<tagBreakoutConfSetting> setting;
    OwnedRecord<tagConfInfoInBreakoutConf> running;
    People everybody;
    People present;
    // Raised by an update and lowered when the list is reported. It stays raised while the timer
    // holds the report back.
    bool isEverybodyToTell = false;
    bool isPresentToTell = false;
};

// Made at the first call and never deleted, so it can still be used while other static objects are
// destroyed at exit. Every ConfMemberManager shares it.
Breakout& TheBreakout() {
    static auto& breakout = *new Breakout;
    return breakout;
}

// Fields that are not listed stay zero. The updateFlag of an entry is not carried over, so
// UpdatePeople has to read it from the message.
Person ToLocal(const tagCONFCTRL_S_BREAKOUT_ATTENDEE& from) {
    Person to{};
    COPY_FIELDS(to, from, callNumber, userAgent, userUuid, name, aliasCN, aliasEN, breakoutId, breakoutName,
                askHelpStatus, isAnonymous, orgId, supportBreakoutConf, role, realNameAccount, extendedField);
    return to;
}

// A null array counts as no conferences, whatever `count` says. The getters build a range from
// subConfs and subConfCount, so the two must always agree.
template <class Record>
void CopySubConfs(const OwnedRecord<Record>& to, const tagCONFCTRL_S_BREAKOUT_SUBCONF* from, uint32_t count) {
    to->subConfCount = from ? count : 0;
    to->subConfs = to.template NewArray<tagBreakoutSubConfInfo>(to->subConfCount);
    for (uint32_t i = 0; i < to->subConfCount; ++i) {
        COPY_FIELDS(to->subConfs[i], from[i], breakoutId, breakoutName, breakoutConfId, breakoutConfPwd);
    }
}

void PrintBreakattendttsInfo(const Person& person) {
    LOG_FREQUENT(Info) << "callNumber: " << commonutil::PublicUtil::FilterSensitiveWord(person.callNumber)
                       << ", userAgent: " << person.userAgent << ", askHelpStatus: " << person.askHelpStatus
                       << ", role: " << person.role << ", supportBreakoutConf: " << person.supportBreakoutConf
                       << ", isAnonymous: " << person.isAnonymous << ", breakoutID: " << person.breakoutId;
}

// The type of the update decides whether flags count. Say the map has A and B, and the list has B
// with updateFlag 1 and C with 0. With updateType 1 B goes and C comes, which leaves A and C. With
// updateType 0 the map is emptied first and flags are ignored, which leaves B and C.
void UpdatePeople(People& people, const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list) {
    constexpr uint32_t kWholeList = 0;
    constexpr uint32_t kRemoved = 1;
    const bool isWhole = list.updateType == kWholeList;
    // Comes before the loop, so a whole list without entries leaves nobody in the map.
    if (isWhole) people.clear();
    for (uint32_t i = 0; list.attendees && i < list.count; ++i) {
        const Person person = ToLocal(list.attendees[i]);
        // Adding and removing must build the key the same way, or a removal would miss its entry.
        const std::string key = BreakoutKeyOf(person.callNumber, person);
        if (!isWhole && list.attendees[i].updateFlag == kRemoved) {
            LOG(Info) << "update remove number:"
                      << commonutil::PublicUtil::FilterSensitiveWord(person.callNumber)
                      << "useragent:" << commonutil::PublicUtil::FilterSensitiveWord(person.userAgent);
            // Somebody who is not in the map is passed over without harm.
            people.erase(key);
        } else {
            PrintBreakattendttsInfo(person);
            // Replaces the whole entry, so the last one wins if a list names somebody twice.
            people[key] = person;
        }
    }
}

// The order is that of the keys, not the order in which people came.
std::vector<Person> ListOf(const People& people) {
    std::vector<Person> list;
    for (const auto& [key, person] : people) list.push_back(person);
    return list;
}

}  // namespace

/// The way back to the main conference stays known.
void ConfMemberManager::ClearBreakoutConfs() {
    // A new record is filled because the application may still hold the old one, which must not
    // change.
    const OwnedRecord<tagConfInfoInBreakoutConf> main;
    *main = *TheBreakout().running;
    // The copy above also took the pointer to the old record's array. Both fields are reset so
    // that the new record does not point into memory that goes with the old one.
    main->subConfCount = 0;
    main->subConfs = nullptr;
    // What is not named here gets its default: the plan, both maps and both flags. A report that
    // was waiting for the timer is therefore dropped.
    TheBreakout() = {.running = main};
}

// ---- The plan ----

void ConfMemberManager::HandleBreakoutConfSettingInfoUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleBreakoutCconfSettingInfoUpdate in";
    const auto* plan = Payload<tagCONFCTRL_S_BREAKOUT_SETTING_INFO>(msg);
    if (!plan) {
        LOG(Error) << "invalid param";
        return;
    }
    m_hasBreakoutSetting = true;
    const OwnedRecord<tagBreakoutConfSetting> setting;
    COPY_FIELDS(*setting, *plan, freeAccess, allowReturn, forceMove, duration, stopConfirm, autoStop,
                stopCountdown, countdownSeconds, byeText);
    CopySubConfs(setting, plan->subConfs, plan->subConfCount);
    // With a null array the count becomes 0, so the transform below gets an empty range and copies
    // nothing.
    setting->attendeeCount = plan->attendees ? plan->attendeeCount : 0;
    setting->attendees = setting.NewArray<Person>(setting->attendeeCount);
    std::transform(plan->attendees, plan->attendees + setting->attendeeCount, setting->attendees,
                   [](const tagCONFCTRL_S_BREAKOUT_ATTENDEE& one) { return ToLocal(one); });
    // Stored before the callback, so that a getter called from within it already answers with the
    // new plan.
    TheBreakout().setting = setting;
    CallbackToQvosdkHelper::OnBreakoutConfSettingChanged(setting.Share());
}

std::vector<tagBreakoutSubConfInfo> ConfMemberManager::GetSubConfListBeforeBreakoutConf() {
    const tagBreakoutConfSetting& setting = *TheBreakout().setting;
    // The two pointers are taken as the begin and end of a range, so the vector gets a copy of
    // each entry.
    return {setting.subConfs, setting.subConfs + setting.subConfCount};
}

std::vector<Person> ConfMemberManager::GetAttendeesListBeforeBreakoutConf() {
    const tagBreakoutConfSetting& setting = *TheBreakout().setting;
    return {setting.attendees, setting.attendees + setting.attendeeCount};
}

// Only the rules of the plan. Its conferences and attendees have getters of their own.
tagBreakoutConfBasicSetting ConfMemberManager::GetBreakoutConfSetting() {
    tagBreakoutConfBasicSetting basic{};
    COPY_FIELDS(basic, *TheBreakout().setting, freeAccess, allowReturn, forceMove, duration, stopConfirm,
                stopCountdown, countdownSeconds, autoStop, byeText);
    return basic;
}

// ---- The conferences that run ----

void ConfMemberManager::HandleDynamicBreakoutConfSubconfUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleDynamicBreakoutConfSubconfUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    // Has to run before the record is replaced: it passes on the imType of the old record, while
    // the new one always has 1.
    UtEventNotify::AddUtEventImTypeChange(TheBreakout().running->imType, 1, "dynamicBreakoutConfSubconf");
    const OwnedRecord<tagConfInfoInBreakoutConf> running;
    COPY_FIELDS(*running, *list, mainConfId, confId, confSubject, reserved1, reserved3, chairmanPwd,
                generalPwd, reservedText1, reservedText2, reservedText3, reserved4, startTimeMs, endTimeMs,
                reserved5, reserved6, confText188);
    running->reserved2 = list->reserved1;
    // The record has the times in both units. Whole seconds are kept and the rest is dropped, so
    // 61500 ms becomes 61 s.
    running->startTime = list->startTimeMs / 1000;
    running->endTime = list->endTimeMs / 1000;
    running->imType = 1;
    CopySubConfs(running, list->subConfs, list->subConfCount);
    TheBreakout().running = running;
    CallbackToQvosdkHelper::OnSubConfListInBreakoutConfNotify(running.Share());
    LOG(Info) << "breakoutSubConfsCount: " << running->subConfCount;
}

std::vector<tagBreakoutSubConfInfo> ConfMemberManager::GetDynamicBreakoutSubcofList() {
    const tagConfInfoInBreakoutConf& running = *TheBreakout().running;
    return {running.subConfs, running.subConfs + running.subConfCount};
}

tagBasicConfInfoInBreakoutConf ConfMemberManager::GetBreakoutConfInfo() {
    tagBasicConfInfoInBreakoutConf info{};
    COPY_FIELDS(info, *TheBreakout().running, mainConfId, confId, confSubject, reserved1, reserved2,
                reserved3, chairmanPwd, generalPwd, reservedText1, reservedText2, reservedText3, reserved4,
                startTimeMs, endTimeMs, startTime, endTime, reserved5, reserved6, confText188, imType);
    return info;
}

std::string ConfMemberManager::GetMainConfId() {
    return TheBreakout().running->mainConfId;
}

/// Its passwords go as well.
void ConfMemberManager::ClearMainConfId() {
    // Unlike ClearBreakoutConfs this leaves the plan and the people alone. Records that were
    // handed out before keep their content.
    TheBreakout().running = {};
}

// ---- The people ----

void ConfMemberManager::HandleAllBreakoutConfAttendeesUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleAllBreakoutConfAttendeesUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    UpdatePeople(TheBreakout().everybody, *list);
    LOG(Info) << "m_allBCAttendeesMap size: " << TheBreakout().everybody.size();
    // Raised for any valid update, even if it left the map as it was.
    TheBreakout().isEverybodyToTell = true;
    TellBreakoutPeople();
}

void ConfMemberManager::HandleDynamicBreakoutConfAttendeesUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleDynamicBreakoutCconfAttendeesUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    UpdatePeople(TheBreakout().present, *list);
    TheBreakout().isPresentToTell = true;
    TellBreakoutPeople();
}

/// Each report has the whole list. So long ones wait for each other while people come one by one.
void ConfMemberManager::TellBreakoutPeople() {
    constexpr uint32_t kInterval = 200;  // milliseconds
    constexpr size_t kFew = 50;
    Breakout& breakout = TheBreakout();
    // Returning here leaves the flags raised, so nothing is lost. With 60 people an update at 0 ms
    // is reported and starts the timer. Updates at 50 and 120 ms only change the map and raise the
    // flag, and the first call after the timer has run out reports both in one list.
    if (m_breakoutPeopleTimer.IsRunning() || !(breakout.isEverybodyToTell || breakout.isPresentToTell))
        return;
    // Lowered before the callback, so that a flag raised during the callback is kept for a later
    // report.
    if (std::exchange(breakout.isEverybodyToTell, false)) {
        CallbackToQvosdkHelper::OnAllBreakoutConfAttendeeNotify(
            SharedList<tagBreakoutConfAttendeesList>(ListOf(breakout.everybody)));
    }
    if (std::exchange(breakout.isPresentToTell, false)) {
        CallbackToQvosdkHelper::OnOnlineAttendeeListInBreakoutConfNotify(
            SharedList<tagBreakoutConfAttendeesList>(ListOf(breakout.present)));
    }
    // The longer list decides, even if only the shorter one was reported. 50 in `everybody` and 3
    // in `present` start the timer, 49 and 3 do not.
    if (std::max(breakout.everybody.size(), breakout.present.size()) >= kFew) {
        m_breakoutPeopleTimer.Start(kInterval);
    }
}

// Reads the map itself, so it can be ahead of the last report while the timer runs.
std::vector<Person> ConfMemberManager::GetAllBreakoutAttendeesInfo() {
    return ListOf(TheBreakout().everybody);
}
std::vector<Person> ConfMemberManager::GetDynamicBreakoutConfAttendeesList() {
    return ListOf(TheBreakout().present);
}

// ---- The assistant ----

void ConfMemberManager::HandleIntelligentAssistantStateNotify(const OkoMsgData& msg) {
    constexpr uint32_t kFailed = 6;
    const auto* notice = Payload<tagCONFCTRL_S_INTELLIGENT_ASSISTANT_STATE>(msg);
    if (!notice || !m_conf.GetConfPolicy()) {
        LOG(Error) << "params is null";
        return;
    }
    ConfStatus& status = Detail().confStatus;
    // Stores the new state and compares the old one in a single step. The status is up to date
    // when the callback runs, and a repeated state is not told again.
    if (std::exchange(status.intelligentAssistantState, notice->state) != notice->state) {
        CallbackToQvosdkHelper::OnIntelligentAssistantStateChanged(
            static_cast<tagIntelligentAssistantState>(notice->state));
    }
    // Does not depend on a change of state: a repeated failure with an error code is reported each
    // time. A failure with code 0 only shows as a state.
    if (notice->state == kFailed && notice->errorCode != 0) {
        CallbackToQvosdkHelper::OnIntelligentAssistantNotify(
            commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(notice->errorCode)));
    }
    if (std::exchange(status.questionAnswerMode, notice->questionAnswerMode) != notice->questionAnswerMode) {
        CallbackToQvosdkHelper::OnQuestionAnswerModeChanged(
            static_cast<tagQuestionAnswerMode>(notice->questionAnswerMode));
    }
}
