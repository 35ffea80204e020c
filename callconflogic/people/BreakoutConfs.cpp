/*
 * Keeps one process-wide state of breakout conferences: the plan, the conferences that run, and
 * two sets of participants. Data from conference control comes in through TakeSetting(),
 * TakeRunning() and the Update functions, is copied into local types and stored, and the getters
 * then read that state. The Take functions put a new record in place of the old one, while
 * participants are merged into a map from which a shared list is built on request.
 */
#include "people/BreakoutConfs.h"

#include <algorithm>
#include <map>

#include "oko_confctrl/breakout_records.h"
#include "people/MemberRecords.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/SharedItems.h"

using namespace QVOSDK;

namespace {

using Participant = tagBreakoutConfAttendeeInfo;

// Changes go into the map, and Share() turns the map into a list only when asked, so several
// updates in a row cost one rebuild.
class Participants {
public:
    void Update(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list);
    // Resets the map, the list and the flag together, so the empty map is not paired with a list
    // from before.
    void Clear() { *this = {}; }
    size_t Size() const { return m_participants.size(); }
    /// Returns the same list until a participant comes, goes or changes. The list's memory is used again: for
    /// thousands of large records, new memory takes much longer than writing them.
    BreakoutConfs::ParticipantList Share();

private:
    std::map<std::string, Participant> m_participants;  // by BreakoutKeyOf
    SharedItems<Participant> m_list;
    bool m_isListOld = false;
};

/// The application shares these records, so an update replaces them and never changes them.
struct Breakout {
    // The getters dereference this record and the next without a test, so a default OwnedRecord
    // must already hold a record.
    OwnedRecord<tagBreakoutConfSetting> setting;
    OwnedRecord<tagConfInfoInBreakoutConf> running;
    Participants all;
    Participants present;
};

Breakout& TheBreakout() {
    // Never deleted, so no destructor runs at exit and the reference stays good for late callers.
    static auto& breakout = *new Breakout;
    return breakout;
}

Participant ToLocal(const tagCONFCTRL_S_BREAKOUT_ATTENDEE& from) {
    Participant to{};
    COPY_FIELDS(to, from, callNumber, userAgent, userUuid, name, aliasCN, aliasEN, breakoutId, breakoutName,
                askHelpStatus, isAnonymous, orgId, supportBreakoutConf, role, realNameAccount, extendedField);
    return to;
}

template <class Record>
void CopySubConfs(const OwnedRecord<Record>& to, const tagCONFCTRL_S_BREAKOUT_SUBCONF* from, uint32_t count) {
    // A null array counts as empty whatever the count says: null with a count of 3 gives
    // subConfCount 0, and the loop is skipped. The count is set first because the allocation and
    // the loop both use it.
    to->subConfCount = from ? count : 0;
    to->subConfs = to.template NewArray<tagBreakoutSubConfInfo>(to->subConfCount);
    for (uint32_t i = 0; i < to->subConfCount; ++i) {
        COPY_FIELDS(to->subConfs[i], from[i], breakoutId, breakoutName, breakoutConfId, breakoutConfPwd);
    }
}

void PrintBreakattendttsInfo(const Participant& participant) {
    LOG_FREQUENT(Info) << "callNumber: "
                       << commonutil::PublicUtil::FilterSensitiveWord(participant.callNumber)
                       << ", userAgent: " << participant.userAgent
                       << ", askHelpStatus: " << participant.askHelpStatus << ", role: " << participant.role
                       << ", supportBreakoutConf: " << participant.supportBreakoutConf
                       << ", isAnonymous: " << participant.isAnonymous
                       << ", breakoutID: " << participant.breakoutId;
}

void Participants::Update(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list) {
    constexpr uint32_t kWholeList = 0;
    constexpr uint32_t kRemoved = 1;
    const bool isWhole = list.updateType == kWholeList;
    // Raised even if no entry follows, since a whole list without attendees still empties the map.
    m_isListOld = true;
    if (isWhole) m_participants.clear();
    for (uint32_t i = 0; list.attendees && i < list.count; ++i) {
        const Participant participant = ToLocal(list.attendees[i]);
        const std::string key = BreakoutKeyOf(participant.callNumber, participant);
        // In a whole list the flag is ignored, so an entry marked as removed is still stored. In a
        // partial one, removing an unknown key does nothing.
        if (!isWhole && list.attendees[i].updateFlag == kRemoved) {
            LOG(Info) << "update remove number:"
                      << commonutil::PublicUtil::FilterSensitiveWord(participant.callNumber)
                      << "useragent:" << commonutil::PublicUtil::FilterSensitiveWord(participant.userAgent);
            m_participants.erase(key);
        } else {
            PrintBreakattendttsInfo(participant);
            // Replaces the full record; if a key comes twice in one list, the later entry wins.
            m_participants[key] = participant;
        }
    }
}

BreakoutConfs::ParticipantList Participants::Share() {
    // Reads the flag and lowers it in one step. After an update, the first call copies the map,
    // and a second call returns the list without copying again.
    if (std::exchange(m_isListOld, false)) {
        std::vector<Participant>& list = m_list.Edit(m_participants.size());
        list.clear();
        for (const auto& [key, participant] : m_participants) list.push_back(participant);
    }
    return m_list.Share();
}

/// What is known of the main conference, without its breakout conferences.
OwnedRecord<tagConfInfoInBreakoutConf> MainConf() {
    const OwnedRecord<tagConfInfoInBreakoutConf> main;
    *main = *TheBreakout().running;
    // The copy above also took the subConfs pointer, whose array was allocated through the earlier
    // record. Without this reset the new record would refer to memory it does not own.
    main->subConfCount = 0;
    main->subConfs = nullptr;
    return main;
}

}  // namespace

void BreakoutConfs::Clear() {
    // MainConf() runs before the assignment, so it still sees the old record. The plan and both
    // participant sets go back to their defaults.
    TheBreakout() = {.running = MainConf()};
}

// ---- The plan ----

std::shared_ptr<const tagBreakoutConfSetting> BreakoutConfs::TakeSetting(
    const tagCONFCTRL_S_BREAKOUT_SETTING_INFO& plan) {
    const OwnedRecord<tagBreakoutConfSetting> setting;
    COPY_FIELDS(*setting, plan, freeAccess, allowReturn, forceMove, duration, stopConfirm, autoStop,
                stopCountdown, countdownSeconds, byeText);
    CopySubConfs(setting, plan.subConfs, plan.subConfCount);
    // Null attendees give 0, so the transform below gets an empty range.
    setting->attendeeCount = plan.attendees ? plan.attendeeCount : 0;
    setting->attendees = setting.NewArray<Participant>(setting->attendeeCount);
    std::transform(plan.attendees, plan.attendees + setting->attendeeCount, setting->attendees,
                   [](const tagCONFCTRL_S_BREAKOUT_ATTENDEE& one) { return ToLocal(one); });
    TheBreakout().setting = setting;
    return setting;
}

std::vector<tagBreakoutSubConfInfo> BreakoutConfs::GetSubConfListBeforeBreakoutConf() {
    const tagBreakoutConfSetting& setting = *TheBreakout().setting;
    return {setting.subConfs, setting.subConfs + setting.subConfCount};
}

std::vector<Participant> BreakoutConfs::GetAttendeesListBeforeBreakoutConf() {
    const tagBreakoutConfSetting& setting = *TheBreakout().setting;
    return {setting.attendees, setting.attendees + setting.attendeeCount};
}

tagBreakoutConfBasicSetting BreakoutConfs::GetBreakoutConfSetting() {
    tagBreakoutConfBasicSetting basic{};
    COPY_FIELDS(basic, *TheBreakout().setting, freeAccess, allowReturn, forceMove, duration, stopConfirm,
                stopCountdown, countdownSeconds, autoStop, byeText);
    return basic;
}

// ---- The conferences that run ----

std::shared_ptr<const tagConfInfoInBreakoutConf> BreakoutConfs::TakeRunning(
    const tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST& list) {
    // Has to run before the new record is stored, because it passes on the imType of the previous
    // one.
    UtEventNotify::AddUtEventImTypeChange(TheBreakout().running->imType, 1, "dynamicBreakoutConfSubconf");
    const OwnedRecord<tagConfInfoInBreakoutConf> running;
    COPY_FIELDS(*running, list, mainConfId, confId, confSubject, reserved1, reserved3, chairmanPwd,
                generalPwd, reservedText1, reservedText2, reservedText3, reserved4, startTimeMs, endTimeMs,
                reserved5, reserved6, confText188);
    running->reserved2 = list.reserved1;
    // Milliseconds become seconds, 90000 giving 90; the fields copied above keep the milliseconds.
    running->startTime = list.startTimeMs / 1000;
    running->endTime = list.endTimeMs / 1000;
    // Survives Clear() and ForgetPresent(), as MainConf() copies it, so a TakeRunning() after them
    // passes on 1 as the earlier type.
    running->imType = 1;
    CopySubConfs(running, list.subConfs, list.subConfCount);
    TheBreakout().running = running;
    LOG(Info) << "breakoutSubConfsCount: " << running->subConfCount;
    return running;
}

std::vector<tagBreakoutSubConfInfo> BreakoutConfs::GetDynamicBreakoutSubcofList() {
    const tagConfInfoInBreakoutConf& running = *TheBreakout().running;
    return {running.subConfs, running.subConfs + running.subConfCount};
}

tagBasicConfInfoInBreakoutConf BreakoutConfs::GetBreakoutConfInfo() {
    tagBasicConfInfoInBreakoutConf info{};
    COPY_FIELDS(info, *TheBreakout().running, mainConfId, confId, confSubject, reserved1, reserved2,
                reserved3, chairmanPwd, generalPwd, reservedText1, reservedText2, reservedText3, reserved4,
                startTimeMs, endTimeMs, startTime, endTime, reserved5, reserved6, confText188, imType);
    return info;
}

std::string BreakoutConfs::GetMainConfId() {
    return TheBreakout().running->mainConfId;
}

SecretText BreakoutConfs::GetMainConfPwd() {
    return SecretText(TheBreakout().running->generalPwd);
}

void BreakoutConfs::ClearMainConfId() {
    // Drops the whole record, so the password, the times and the running breakout conferences go
    // along with the id. The plan and the participants stay.
    TheBreakout().running = {};
}

// ---- The participants ----

void BreakoutConfs::UpdateEverybody(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list) {
    TheBreakout().all.Update(list);
    LOG(Info) << "m_allBCAttendeesMap size: " << TheBreakout().all.Size();
}
void BreakoutConfs::UpdatePresent(const tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST& list) {
    TheBreakout().present.Update(list);
}
void BreakoutConfs::ForgetPresent() {
    // The plan and the set kept by UpdateEverybody() stay, and so does the main conference's own
    // data.
    TheBreakout().present.Clear();
    TheBreakout().running = MainConf();
}

BreakoutConfs::ParticipantList BreakoutConfs::GetAllBreakoutAttendeesInfo() {
    return TheBreakout().all.Share();
}
BreakoutConfs::ParticipantList BreakoutConfs::GetDynamicBreakoutConfAttendeesList() {
    return TheBreakout().present.Share();
}
