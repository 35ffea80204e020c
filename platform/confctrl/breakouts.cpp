// Breakout conferences. They are planned in the main conference. When they run, each is a conference of its
// own.

#include "confctrl/breakouts.h"

#include <algorithm>

#include "confctrl/events.h"
#include "confctrl/people.h"
#include "oko_confctrl/attendee_operations.h"

namespace confctrl {

namespace {

using SubConf = tagCONFCTRL_S_BREAKOUT_SUBCONF;

// Plans, starts and stops breakout conferences and tells participants about them through events.
// The plan consists of settings, a list of breakout conferences and the places of participants. It
// belongs to the main conference, so a request from a breakout conference first looks up its main
// one. Starting creates a conference for each list entry and asks participants with a place to
// move; stopping asks all to return and keeps the plan. Joins and leaves arrive through
// TellBreakoutChanges. Of the requests at the end, only the call for help is open to participants
// who are not hosts.
constexpr uint32_t kStart = 0;  // the control type that starts all breakout conferences; others stop them
constexpr const char* kMainConference = "0";

// The key of a participant in the planned places. The number alone is not enough, since entries
// with the same number and different user agents have separate places.
// oko_confctrl_adjust_BC_attendees builds the same key by hand, so both must change together.
std::string KeyOf(const Member& member) {
    return std::string(member.record.number) + member.record.userAgent;
}

/// Returns the main conference of a breakout conference. Any other conference is its own main one.
Meeting& MainOf(Access& world, Meeting& conf) {
    // If the main conference cannot be found, the breakout conference stands in for it, so callers
    // get a valid reference in either case.
    Meeting* main = conf.mainConfId.empty() ? nullptr : world.FindMeeting(conf.mainConfId);
    return main ? *main : conf;
}
Meeting& MainOf(Scene& at) {
    return MainOf(at.world, at.conf);
}

// Returns an iterator into the list, which is its end for an unknown id. Callers must test for
// that, and must not use the iterator after adding or erasing entries.
auto FindSubConf(Meeting& main, const std::string& breakoutId) {
    auto& all = main.breakout.subConfs;
    return std::find_if(all.begin(), all.end(),
                        [&](const SubConf& sub) { return breakoutId == sub.breakoutId; });
}

// Fills in what does not depend on a breakout conference. The id and name of one stay empty here:
// PlannedAttendee takes them from the plan, PresentAttendee from the conference that the
// participant is in.
tagCONFCTRL_S_BREAKOUT_ATTENDEE AsAttendee(const Member& member) {
    const tagCONFCTRL_S_PARTICIPANT& from = member.record;
    tagCONFCTRL_S_BREAKOUT_ATTENDEE attendee{};
    Put(attendee.callNumber, from.number);
    Put(attendee.userAgent, from.userAgent);
    Put(attendee.userUuid, from.userUuid);
    Put(attendee.name, from.name);
    Put(attendee.orgId, from.orgId);
    Put(attendee.aliasCN, from.aliasCN);
    Put(attendee.aliasEN, from.aliasEN);
    attendee.askHelpStatus = static_cast<int32_t>(from.askHelpStatus);
    attendee.isAnonymous = static_cast<int32_t>(from.isAnonymous);
    attendee.supportBreakoutConf = 1;
    attendee.role = static_cast<uint32_t>(from.role);
    return attendee;
}

/// The participant, with the breakout conference that is planned for this participant.
tagCONFCTRL_S_BREAKOUT_ATTENDEE PlannedAttendee(Meeting& main, const Member& member) {
    tagCONFCTRL_S_BREAKOUT_ATTENDEE attendee = AsAttendee(member);
    // The default for participants without a place.
    Put(attendee.breakoutId, kMainConference);
    const auto place = main.breakout.places.find(KeyOf(member));
    if (place == main.breakout.places.end()) return attendee;
    Put(attendee.breakoutId, place->second);
    // A place can be "0" after a move back to the main conference. The list has no such entry,
    // since its ids start at 1, so the name then stays empty.
    const auto sub = FindSubConf(main, place->second);
    if (sub != main.breakout.subConfs.end()) Put(attendee.breakoutName, sub->breakoutName);
    return attendee;
}

/// The participant, with the breakout conference that this participant is in.
tagCONFCTRL_S_BREAKOUT_ATTENDEE PresentAttendee(const Member& member) {
    const Meeting& conf = *member.meeting;
    const bool isInBreakoutConf = !conf.mainConfId.empty();
    tagCONFCTRL_S_BREAKOUT_ATTENDEE attendee = AsAttendee(member);
    Put(attendee.breakoutId, isInBreakoutConf ? conf.breakoutId : kMainConference);
    // StartAll has made the name of the breakout conference the subject of this conference.
    if (isInBreakoutConf) Put(attendee.breakoutName, conf.info.subject);
    return attendee;
}

// Copies the list, so that an event does not point into a plan that may change later. An empty
// list gives null, which goes with a count of 0.
SubConf* NewSubConfs(const Meeting& main) {
    const auto& all = main.breakout.subConfs;
    if (all.empty()) return nullptr;
    SubConf* list = sim::NewInner<SubConf>(all.size());
    std::copy(all.begin(), all.end(), list);
    return list;
}

using Attendee = tagCONFCTRL_S_BREAKOUT_ATTENDEE;

tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST AsList(const std::vector<Attendee>& attendees, bool isWhole) {
    // The first field is 0 for a complete list and 1 for one that holds changes alone, as
    // TellChanged sends it.
    tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST list{!isWhole, static_cast<uint32_t>(attendees.size()), nullptr};
    if (attendees.empty()) return list;
    list.attendees = sim::NewInner<Attendee>(attendees.size());
    std::copy(attendees.begin(), attendees.end(), list.attendees);
    return list;
}

/// All participants who may be sent to a breakout conference.
tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST PlannedAttendees(Meeting& main) {
    std::vector<Attendee> attendees;
    ForAll(main, [&](Member& member) { attendees.push_back(PlannedAttendee(main, member)); });
    return AsList(attendees, true);
}

/// Calls `f` for the main conference and for its breakout conferences.
template <class F>
void ForEachPart(Access& world, Meeting& main, F f) {
    f(main);
    for (const SubConf& sub : main.breakout.subConfs) {
        // An entry has no conference to be found before the start or after its conference has
        // ended, and is then skipped.
        if (Meeting* conf = world.FindMeeting(sub.breakoutConfId)) f(*conf);
    }
}

/// All participants of the main conference and of its breakout conferences.
tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST PresentAttendees(Access& world, Meeting& main) {
    std::vector<Attendee> attendees;
    ForEachPart(world, main, [&](const Meeting& conf) {
        ForAll(conf, [&](Member& member) { attendees.push_back(PresentAttendee(member)); });
    });
    return AsList(attendees, true);
}

// Puts the settings, the list of breakout conferences and the planned participants into one event.
// Both lists are newly made on each call, so each receiver gets its own.
tagCONFCTRL_S_BREAKOUT_SETTING_INFO PlanOf(Meeting& main) {
    const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& settings = main.breakout.settings;
    tagCONFCTRL_S_BREAKOUT_SETTING_INFO info{};
    info.subConfCount = main.breakout.subConfs.size();
    info.subConfs = NewSubConfs(main);
    info.freeAccess = settings.freeAccess;
    info.allowReturn = settings.allowReturn;
    info.forceMove = settings.forceMove;
    info.autoStop = settings.autoStop;
    info.duration = settings.duration;
    info.stopConfirm = settings.stopConfirm;
    info.stopCountdown = settings.stopCountdown;
    info.countdownSeconds = settings.countdownSeconds;
    Put(info.byeText, settings.byeText);
    const auto attendees = PlannedAttendees(main);
    info.attendeeCount = attendees.count;
    info.attendees = attendees.attendees;
    return info;
}

/// The running breakout conferences, and the passwords for returning to the main conference. Only the host
/// gets the password of the host.
tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST RunningSubConfs(const Member& member, const Meeting& main) {
    // The result depends on the receiver, because of the host's password. It has to be built anew
    // for each member and must not be shared.
    tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST list{};
    Put(list.mainConfId, main.info.id);
    Put(list.confId, main.info.id);
    Put(list.confSubject, main.info.subject);
    Put(list.generalPwd, main.status.generalPwd);
    if (member.IsHost()) Put(list.chairmanPwd, main.info.hostPassword);
    list.subConfCount = main.breakout.subConfs.size();
    list.subConfs = NewSubConfs(main);
    list.startTimeMs = main.startTime;
    list.endTimeMs = main.endTime;
    return list;
}

// The second event repeats the participants that the first one already contains, as a list of its
// own.
void TellPlan(Meeting& main, Member& host) {
    Tell<CONFCTRL_E_EVT_BC_SETTING_NOTIFY>(host, [&] { return PlanOf(main); });
    Tell<CONFCTRL_E_EVT_ALL_BC_ATTENDEE_NOTIFY>(host, [&] { return PlannedAttendees(main); });
}
/// Calls `f` for all hosts. Some may be in a breakout conference.
template <class F>
void ForHostsAnywhere(Access& world, Meeting& main, F f) {
    ForEachPart(world, main, [&](const Meeting& conf) { ForHosts(conf, f); });
}

// The participants in the second event refer by id to the breakout conferences in the first one.
// Unlike the plan, these show where people are now and not where they should go.
void TellRunningSubConfs(Access& world, Meeting& main, Member& member) {
    Tell<CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY>(member, [&] { return RunningSubConfs(member, main); });
    Tell<CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY>(member, [&] { return PresentAttendees(world, main); });
}

SubConf NewSubConf(Meeting& main, const std::string& name) {
    SubConf sub{};
    const auto& all = main.breakout.subConfs;
    // Counts on from the last entry, so ids rise along the list. After "1", "2", "3", deleting "2"
    // makes the next one "4", but deleting "3" makes it "3" again. stoi relies on ids being
    // decimal numbers.
    const std::string number = std::to_string(all.empty() ? 1 : std::stoi(all.back().breakoutId) + 1);
    Put(sub.breakoutId, number);
    Put(sub.breakoutName, name.empty() ? "Group " + number : name);
    return sub;
}

/// Looks in the breakout conferences first, and then in the main one.
Member* FindParticipant(Access& world, Meeting& main, std::string_view number) {
    for (const SubConf& sub : main.breakout.subConfs) {
        Meeting* conf = world.FindMeeting(sub.breakoutConfId);
        Member* member = conf ? conf->FindByNumber(number) : nullptr;
        // The same number may be known in several conferences, so an entry counts only if its
        // participant is inside.
        if (member && member->place == sim::Place::Inside) return member;
    }
    // Here the place is not checked, so the result may be someone who is not inside, or null for
    // an unknown number.
    return main.FindByNumber(number);
}

/// Tells a participant to move to a breakout conference. The user's library then moves by itself.
void TellToMove(Scene& at, Member& member, const SubConf& target, uint32_t moveType) {
    // Only sends the event. The planned place stays as it is, so a caller that changes the target
    // must store it, as oko_confctrl_move_bc_attendee does.
    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM notify{};
    Put(notify.callNumber, member.record.number);
    Put(notify.userAgent, member.record.userAgent);
    notify.moveType = moveType;
    Put(notify.targetBreakoutId, target.breakoutId);
    Put(notify.targetBreakoutName, target.breakoutName);
    Put(notify.operatorName, at.me.record.name);
    Tell<CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE>(member, notify);
}

void StartAll(Scene& at, Meeting& main) {
    constexpr uint32_t kInBreakout = 5;  // a join status
    main.breakout.isRunning = true;
    main.status.breakoutConfStatus = 1;
    // All conferences are created before anyone is told, so that the lists sent below already hold
    // every id and password. The loop needs a reference, since it stores both in the plan.
    for (SubConf& sub : main.breakout.subConfs) {
        sim::ConferenceInfo info = main.info;
        // The copy must not carry the id of the main conference. The id of the new one is read
        // back from conf after Create.
        info.id.clear();
        info.subject = sub.breakoutName;
        info.joinStatus = kInBreakout;
        // Participants who are sent here should get in directly, without a waiting room and
        // without waiting for a host.
        info.isInUsersList = info.hasWaitingRoom = info.waitsForHost = false;
        Meeting& conf = at.world.Create(std::move(info));
        // This link is what MainOf follows, and what marks a conference as a breakout conference
        // throughout this code.
        conf.mainConfId = main.info.id;
        conf.breakoutId = sub.breakoutId;
        conf.status.isBreakoutSubConf = 1;
        Put(sub.breakoutConfId, conf.info.id);
        Put(sub.breakoutConfPwd, conf.status.generalPwd);
    }
    ForAll(main, [&](Member& member) {
        // Sent to everyone, with or without a place, and before the request to move, which names
        // one of these conferences.
        TellRunningSubConfs(at.world, main, member);
        const auto place = main.breakout.places.find(KeyOf(member));
        // Participants without a place, or with one that is not in the list, are not asked to move
        // and stay in the main conference.
        const auto sub = place == main.breakout.places.end() ? main.breakout.subConfs.end()
                                                             : FindSubConf(main, place->second);
        if (sub != main.breakout.subConfs.end()) TellToMove(at, member, *sub, 0);
    });
    at.world.Touch(main);
}

/// Tells all participants of the breakout conferences to return. A breakout conference ends at once, unless
/// the user is still in it and the servers wait for that.
void StopAll(Scene& at, Meeting& main) {
    // The list and the places are kept, so the same plan can be started again. StartAll then
    // creates new conferences and overwrites the ids and passwords of the old ones.
    main.breakout.isRunning = false;
    main.status.breakoutConfStatus = 0;
    for (SubConf& sub : main.breakout.subConfs) {
        Meeting* conf = at.world.FindMeeting(sub.breakoutConfId);
        // This conference may have ended already.
        if (!conf) continue;
        ForAll(*conf, [](Member& member) { Tell<CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED>(member); });
        if (!conf->User() || sim::GetManners().areBreakoutsClosedAtOnce) at.world.End(*conf);
    }
    // Those who stayed in the main conference are told as well, since they have the lists of
    // running conferences too.
    ForAll(main, [](Member& member) { Tell<CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED>(member); });
    at.world.Touch(main);
}

/// Changes the plan, and tells the hosts.
template <uint32_t event, class Change>
int ChangePlan(Request request, Change change) {
    request.ByHost().Do([=](Scene& at) -> uint32_t {
        // A host may ask from within a breakout conference, but the plan that changes is the one
        // of the main conference.
        Meeting& main = MainOf(at);
        // A code other than 0 becomes the answer, and no host is told. So a change must make all
        // its checks before it alters anything.
        if (const uint32_t code = change(main)) return code;
        ForHostsAnywhere(at.world, main, [&](Member& host) { TellPlan(main, host); });
        return 0;
    });
    return request.Answer<event>();
}

/// Tells the user which participants have moved, joined or left. The user may be in the main conference or in
/// any of its breakout conferences. To find out in which, the world has to be locked again, so this happens
/// after the caller has unlocked it.
void TellChanged(const std::string& mainId, const std::vector<Attendee>& changed) {
    // Captures copies, since this runs after the caller has returned and its variables are gone.
    Post([mainId, changed] {
        Access world;
        Meeting* conf = world.UsersMeeting();
        // By now the user may have left or joined another conference, so the main conference is
        // looked up again and compared.
        if (!conf || MainOf(world, *conf).info.id != mainId) return;
        Member& user = *conf->User();
        if (user.place != sim::Place::Inside || !user.topics) return;
        Tell<CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY>(user, [&] { return AsList(changed, false); });
    });
}

/// Hosts see in their lists which participants wait for help.
void SetAskHelp(Access& world, const Meeting& main, Member& member, uint32_t status) {
    // Has to be set before PresentAttendee below, which copies it into the event.
    member.record.askHelpStatus = status;
    world.Touch(member);
    TellChanged(main.info.id, {PresentAttendee(member)});
}

}  // namespace

// Brings one participant up to date: hosts and cohosts get the plan, and everyone gets the lists
// of running breakout conferences if there are any.
void TellBreakouts(Access& world, Member& user) {
    if (user.IsHost() || user.record.isCohost) TellBreakoutPlan(world, user);
    Meeting& main = MainOf(world, *user.meeting);
    if (main.breakout.isRunning) TellRunningSubConfs(world, main, user);
}

void TellBreakoutPlan(Access& world, Member& host) {
    Meeting& main = MainOf(world, *host.meeting);
    // Without breakout conferences there is nothing to tell. ChangePlan calls TellPlan directly
    // instead, so that hosts also learn when the last one has been deleted.
    if (!main.breakout.subConfs.empty()) TellPlan(main, host);
}

void TellBreakoutChanges(const sim::Change& change) {
    constexpr uint32_t kRemoved = 1;
    const std::string mainId =
        change.meeting.mainConfId.empty() ? change.meeting.info.id : change.meeting.mainConfId;
    // In the main conference, coming and going matters only while breakout conferences run.
    // Changes in a breakout conference are told in any case, since people still leave it after
    // StopAll has cleared isRunning.
    if (change.meeting.mainConfId.empty() && !change.meeting.breakout.isRunning) return;
    std::vector<Attendee> changed;
    const auto addIfMoved = [&](const Member& member) {
        // When a conference is over, everyone counts as outside, whatever their place says.
        const bool isInside = member.place == sim::Place::Inside && !change.isOver;
        // Only a change of side counts. Someone who was inside and now is not is reported as
        // removed, someone who was outside and now is inside as joined, and other changes are left
        // out.
        if (isInside == member.wasInside) return;
        changed.push_back(PresentAttendee(member));
        if (!isInside) changed.back().updateFlag = kRemoved;
    };
    if (change.isOver) {
        // The end affects all members, so the list of changed ones is not enough here.
        for (const auto& [handle, member] : change.meeting.members) addIfMoved(*member);
    } else {
        for (const Member* member : change.members) addIfMoved(*member);
    }
    if (!changed.empty()) TellChanged(mainId, changed);
}

}  // namespace confctrl

using namespace confctrl;

// ---- The plan ----

int oko_confctrl_create_breakout_conf(uint32_t confHandle, const tagCONFCTRL_S_CREATE_BREAKOUT_PARAM& param) {
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_CREATE_BC_RESULT>(
        Request("create_breakout_conf", confHandle, param), [=](Meeting& main) -> uint32_t {
            constexpr uint32_t kMaxSubConfs = 100;
            if (param.groupNumber > kMaxSubConfs) return sim::kConferenceFull;
            // Otherwise the participants of the running breakout conferences could not return.
            if (main.breakout.isRunning) return sim::kNoPermission;
            // Clears the settings and places along with the list, so settings have to be sent
            // after this request and not before it.
            main.breakout = {};
            for (uint32_t i = 0; i < param.groupNumber; ++i) {
                // With the name "Team" and two groups, this gives "Team1" and "Team2". Without a
                // name, NewSubConf makes "Group 1" and "Group 2".
                const std::string name =
                    *param.breakoutName ? param.breakoutName + std::to_string(i + 1) : "";
                main.breakout.subConfs.push_back(NewSubConf(main, name));
            }
            return 0;
        });
}

int oko_confctrl_set_bc_pure_setting_info(uint32_t confHandle,
                                          const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& param) {
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_SET_BC_PURE_RESULT>(
        Request("set_bc_pure_setting_info", confHandle, param), [=](Meeting& main) -> uint32_t {
            // Replaces all settings at once. The list of breakout conferences and the places stay
            // as they are.
            main.breakout.settings = param;
            return 0;
        });
}

int oko_confctrl_add_breakout_subconf(uint32_t confHandle, const tagCONFCTRL_S_ADD_BREAKOUT_PARAM& param) {
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_ADD_SUB_BC_RESULT>(
        Request("add_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            main.breakout.subConfs.push_back(NewSubConf(main, param.breakoutName));
            return 0;
        });
}

int oko_confctrl_modify_breakout_subconf(uint32_t confHandle,
                                         const tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM& param) {
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_MODIFY_SUB_BC_RESULT>(
        Request("modify_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            // The id stays the same when the name changes, so the places that refer to it remain
            // valid.
            const auto sub = FindSubConf(main, param.breakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            Put(sub->breakoutName, param.breakoutName);
            return 0;
        });
}

int oko_confctrl_delete_breakout_subconf(uint32_t confHandle,
                                         const tagCONFCTRL_S_DELETE_BREAKOUT_PARAM& param) {
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_DELETE_SUB_BC_RESULT>(
        Request("delete_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            const auto sub = FindSubConf(main, param.breakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            // Removes the places as well, since NewSubConf may give the id of a deleted last entry
            // to the next one, which would otherwise inherit these participants.
            std::erase_if(main.breakout.places,
                          [&](const auto& place) { return place.second == param.breakoutId; });
            main.breakout.subConfs.erase(sub);
            return 0;
        });
}

int oko_confctrl_adjust_BC_attendees(uint32_t confHandle, const tagCONFCTRL_S_ADJUST_BREAKOUT_PARAM& param) {
    // A copy of param would still point to the caller's array, so the entries are taken from it
    // here and the change captures the result.
    const auto attendees = Entries(param.attendees, param.count);
    return ChangePlan<CONFCTRL_E_EVT_CONFCTRL_ADJUST_BC_ATTENDEES_RESULT>(
        Request("adjust_BC_attendees", confHandle, attendees), [=](Meeting& main) -> uint32_t {
            for (const auto& attendee : attendees) {
                // Must match KeyOf. A new place replaces an old one, participants who are not
                // named keep theirs, and nobody is moved by this: StartAll reads the places later.
                main.breakout.places[std::string(attendee.callNumber) + attendee.userAgent] =
                    attendee.targetBreakoutNumber;
            }
            return 0;
        });
}

// ---- Running breakout conferences ----

int oko_confctrl_control_breakout_conf(uint32_t confHandle, uint32_t controlType, const char* confId) {
    return Request("control_breakout_conf", confHandle, controlType, confId)
        .ByHost()
        .Do([=](Scene& at) -> uint32_t {
            Meeting& main = MainOf(at);
            const bool isStart = controlType == kStart;
            // Refuses a start while breakout conferences run and a stop while none do. With
            // control type 0 during a run, both sides are true, so the answer is kNoSuchEntry.
            if (main.breakout.subConfs.empty() || main.breakout.isRunning == isStart)
                return sim::kNoSuchEntry;
            isStart ? StartAll(at, main) : StopAll(at, main);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_CONFCTRL_CONTROL_BC_RESULT>(controlType);
}

int oko_confctrl_move_bc_attendee(uint32_t confHandle, const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM& param) {
    return Request("move_bc_attendee", confHandle, param)
        .ByHost()
        .Do([=](Scene& at) -> uint32_t {
            Meeting& main = MainOf(at);
            const auto sub = FindSubConf(main, param.targetBreakoutId);
            const bool isToMainConf = std::string_view(param.targetBreakoutId) == kMainConference;
            // The main conference has no entry in the list, so its id has to be let through before
            // an unknown id is refused. Only then may sub be dereferenced.
            if (!isToMainConf && sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            SubConf target = isToMainConf ? SubConf{} : *sub;
            if (isToMainConf) {
                // Gives the main conference the form of a list entry, so that the steps below need
                // not tell the two cases apart.
                Put(target.breakoutId, kMainConference);
                Put(target.breakoutName, main.info.subject);
            }
            Member* member = FindParticipant(at.world, main, param.callNumber);
            if (!member) return sim::kNoSuchParticipant;
            // Keeps the plan in step with the move, so that hosts see the new place when they next
            // get the plan.
            main.breakout.places[KeyOf(*member)] = target.breakoutId;
            TellToMove(at, *member, target, param.moveType);
            tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY moved{param.moveType, {}, {}, {}, {}};
            Put(moved.operatorName, at.me.record.name);
            Put(moved.targetBreakoutName, target.breakoutName);
            // The event from TellToMove makes the library move. This one tells the participant who
            // ordered the move, and where to.
            Tell<CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY>(*member, moved);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_RESULT>(param.moveType);
}

/// A participant of a breakout conference asks all hosts for help.
int oko_confctrl_ask_help(uint32_t confHandle, const tagCONFCTRL_S_ASK_HELP_PARAM& param) {
    return Request("ask_help", confHandle, param)
        .AnswerWith<CONFCTRL_E_EVT_CONFCTRL_BC_ASK_HELP_RESULT>([=](Scene& at, auto& result) {
            tagCONFCTRL_S_ASK_HELP_PARAM helpRequest = param;
            // What the caller has entered about itself is replaced with what the conference knows,
            // so hosts see the actual sender.
            Put(helpRequest.confId, at.conf.info.id);
            Put(helpRequest.callNumber, at.me.record.number);
            Put(helpRequest.userAgent, at.me.record.userAgent);
            Put(helpRequest.askerName, at.me.record.name);
            Put(helpRequest.askerAliasCN, at.me.record.aliasCN);
            Put(helpRequest.askerAliasEN, at.me.record.aliasEN);
            Meeting& main = MainOf(at);
            const auto sub = FindSubConf(main, param.askerBreakoutId);
            // For an id that is not in the list, the name that came with the request is kept.
            if (sub != main.breakout.subConfs.end()) Put(helpRequest.askerBreakoutName, sub->breakoutName);
            ForHostsAnywhere(at.world, main, [&](Member& host) {
                Tell<CONFCTRL_E_EVT_CONFCTRL_ASK_HELP>(host, helpRequest);
            });

            // The status stays set until a host answers, and TellChanged makes it visible in the
            // lists of participants.
            SetAskHelp(at.world, main, at.me, 1);
            result.askHelpType = param.askHelpType;
            Put(result.callNumber, at.me.record.number);
            return 0u;
        });
}

int oko_confctrl_answer_help(uint32_t confHandle, const tagCONFCTRL_S_ANSWER_HELP_PARAM& param) {
    return Request("answer_help", confHandle, param)
        .ByHost()
        .AnswerWith<CONFCTRL_E_EVT_CONFCTRL_BC_ANSWER_HELP_RESULT>([=](Scene& at, auto& result) {
            Meeting& main = MainOf(at);
            const auto sub = FindSubConf(main, param.askerBreakoutId);
            // The id has to be in the plan, but its conference need not run. If it does not, the
            // request still succeeds and nobody is told.
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            const Meeting* conf = at.world.FindMeeting(sub->breakoutConfId);
            if (conf) {
                ForAll(*conf, [&](Member& member) {
                    // One answer serves everyone in this breakout conference who waits for help.
                    // Since it clears their status, a second answer reaches only those who have
                    // asked again.
                    if (!member.record.askHelpStatus) return;
                    SetAskHelp(at.world, main, member, 0);
                    Tell<CONFCTRL_E_EVT_CONFCTRL_ANSWER_HELP>(member, param);
                });
            }
            result.answerHelpType = param.answerHelpType;
            Put(result.askerBreakoutId, param.askerBreakoutId);
            return uint32_t{0};
        });
}
