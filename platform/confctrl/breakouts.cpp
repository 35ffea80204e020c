#include <algorithm>

#include "confctrl/people.h"
#include "oko_confctrl/attendee_operations.h"

// Breakout conferences: planned in the main conference, and conferences of their own once they run.

using namespace confctrl;

namespace {

using SubConf = tagCONFCTRL_S_BREAKOUT_SUBCONF;

constexpr uint32_t kStart = 0;  // how to control them all; any other type stops them

std::string KeyOf(const Member& member) {
    return std::string(member.record.number) + member.record.userAgent;
}

/// The conference that was split.
Meeting& MainOf(Scene& at) {
    Meeting* main = at.conf.mainConfId.empty() ? nullptr : at.world.FindMeeting(at.conf.mainConfId);
    return main ? *main : at.conf;
}

auto Find(Meeting& main, const std::string& breakoutId) {
    auto& all = main.breakout.subConfs;
    return std::find_if(all.begin(), all.end(),
                        [&](const SubConf& sub) { return breakoutId == sub.breakoutId; });
}

tagCONFCTRL_S_BREAKOUT_ATTENDEE AsAttendee(Meeting& main, const Member& member) {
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
    const auto place = main.breakout.places.find(KeyOf(member));
    if (place == main.breakout.places.end()) return attendee;
    Put(attendee.breakoutId, place->second);
    const auto sub = Find(main, place->second);
    if (sub != main.breakout.subConfs.end()) Put(attendee.breakoutName, sub->breakoutName);
    return attendee;
}

SubConf* NewSubConfs(const Meeting& main) {
    const auto& all = main.breakout.subConfs;
    if (all.empty()) return nullptr;
    SubConf* list = sim::NewInner<SubConf>(all.size());
    std::copy(all.begin(), all.end(), list);
    return list;
}

/// Everybody of a conference, as the breakout's lists have them.
tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST Attendees(Meeting& main, const Meeting& conf) {
    tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST list{
        0, 0, sim::NewInner<tagCONFCTRL_S_BREAKOUT_ATTENDEE>(conf.members.size())};
    ForAll(conf, [&](Member& member) { list.attendees[list.count++] = AsAttendee(main, member); });
    return list;
}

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
    const auto attendees = Attendees(main, main);
    info.attendeeCount = attendees.count;
    info.attendees = attendees.attendees;
    return info;
}

/// A host of the conference is one in its breakout conferences, and comes back as one.
const std::string& PasswordFor(const Member& member, const Meeting& conf) {
    const bool isHost = member.IsHost() && !conf.info.hostPassword.empty();
    return isHost ? conf.info.hostPassword : conf.info.password;
}

tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST RunningOf(const Meeting& main, const Member& member) {
    tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST list{};
    Put(list.mainConfId, main.info.id);
    Put(list.confId, main.info.id);
    Put(list.confSubject, main.info.subject);
    Put(list.generalPwd, main.info.password);
    list.subConfCount = main.breakout.subConfs.size();
    list.subConfs = NewSubConfs(main);
    if (member.IsHost()) {
        Put(list.chairmanPwd, main.info.hostPassword);
        for (uint32_t i = 0; i < list.subConfCount; ++i) {
            Put(list.subConfs[i].breakoutConfPwd, PasswordFor(member, main));
        }
    }
    list.startTimeMs = main.startTime;
    list.endTimeMs = main.endTime;
    return list;
}

void TellPlan(Meeting& main) {
    ForHosts(main, [&](Member& host) {
        Tell<CONFCTRL_E_EVT_BC_SETTING_NOTIFY>(host, [&] { return PlanOf(main); });
        Tell<CONFCTRL_E_EVT_ALL_BC_ATTENDEE_NOTIFY>(host, [&] { return Attendees(main, main); });
    });
}

void TellRunning(Meeting& main, Member& member) {
    Tell<CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY>(member, [&] { return RunningOf(main, member); });
    Tell<CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY>(member, [&] { return Attendees(main, main); });
}

SubConf NewSubConf(Meeting& main, const std::string& name) {
    SubConf sub{};
    const std::string number = std::to_string(main.breakout.subConfs.size() + 1);
    Put(sub.breakoutId, number);
    Put(sub.breakoutName, name.empty() ? "Group " + number : name);
    return sub;
}

/// Sends somebody to a breakout conference. The user goes by himself when he is told.
void Move(Scene& at, Member& member, const SubConf& target, uint32_t moveType) {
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
    constexpr uint32_t kInBreakout = 5;
    main.breakout.isRunning = true;
    main.status.breakoutConfStatus = 1;
    for (SubConf& sub : main.breakout.subConfs) {
        sim::ConferenceInfo info = main.info;
        info.id.clear();
        info.subject = sub.breakoutName;
        info.joinStatus = kInBreakout;
        info.isInUsersList = info.hasWaitingRoom = info.waitsForHost = false;
        Meeting& conf = at.world.Create(std::move(info));
        conf.mainConfId = main.info.id;
        conf.status.isBreakoutSubConf = 1;
        Put(sub.breakoutConfId, conf.info.id);
        Put(sub.breakoutConfPwd, conf.info.password);
    }
    ForAll(main, [&](Member& member) {
        TellRunning(main, member);
        const auto place = main.breakout.places.find(KeyOf(member));
        const auto sub =
            place == main.breakout.places.end() ? main.breakout.subConfs.end() : Find(main, place->second);
        if (sub != main.breakout.subConfs.end()) Move(at, member, *sub, 0);
    });
    at.world.Touch(main);
}

/// Who is in a breakout conference is told to return, and the conference ends.
void StopAll(Scene& at, Meeting& main) {
    main.breakout.isRunning = false;
    main.status.breakoutConfStatus = 0;
    for (SubConf& sub : main.breakout.subConfs) {
        Meeting* conf = at.world.FindMeeting(sub.breakoutConfId);
        if (!conf) continue;
        ForAll(*conf, [](Member& member) { Tell<CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED>(member); });
        if (!conf->User()) at.world.End(*conf);
    }
    ForAll(main, [](Member& member) { Tell<CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED>(member); });
    at.world.Touch(main);
}

/// Changes the plan, and tells the hosts of it.
template <uint32_t event, class Change>
int Plan(Request request, Change change) {
    request.ByHost().Do([=](Scene& at) -> uint32_t {
        Meeting& main = MainOf(at);
        if (const uint32_t code = change(main)) return code;
        TellPlan(main);
        return 0;
    });
    return request.Answer<event>();
}

}  // namespace

// ---- The plan ----

int oko_confctrl_create_breakout_conf(uint32_t confHandle, const tagCONFCTRL_S_CREATE_BREAKOUT_PARAM& param) {
    return Plan<CONFCTRL_E_EVT_CONFCTRL_CREATE_BC_RESULT>(
        Request("create_breakout_conf", confHandle, param), [=](Meeting& main) -> uint32_t {
            constexpr uint32_t kMostGroups = 100;
            if (param.groupNumber > kMostGroups) return sim::kConferenceFull;
            main.breakout = {};
            for (uint32_t i = 0; i < param.groupNumber; ++i) {
                const std::string name =
                    *param.breakoutName ? param.breakoutName + std::to_string(i + 1) : "";
                main.breakout.subConfs.push_back(NewSubConf(main, name));
            }
            return 0;
        });
}

int oko_confctrl_set_bc_pure_setting_info(uint32_t confHandle,
                                          const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& param) {
    return Plan<CONFCTRL_E_EVT_CONFCTRL_SET_BC_PURE_RESULT>(
        Request("set_bc_pure_setting_info", confHandle, param), [=](Meeting& main) -> uint32_t {
            main.breakout.settings = param;
            return 0;
        });
}

int oko_confctrl_add_breakout_subconf(uint32_t confHandle, const tagCONFCTRL_S_ADD_BREAKOUT_PARAM& param) {
    return Plan<CONFCTRL_E_EVT_CONFCTRL_ADD_SUB_BC_RESULT>(
        Request("add_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            main.breakout.subConfs.push_back(NewSubConf(main, param.breakoutName));
            return 0;
        });
}

int oko_confctrl_modify_breakout_subconf(uint32_t confHandle,
                                         const tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM& param) {
    return Plan<CONFCTRL_E_EVT_CONFCTRL_MODIFY_SUB_BC_RESULT>(
        Request("modify_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            const auto sub = Find(main, param.breakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            Put(sub->breakoutName, param.breakoutName);
            return 0;
        });
}

int oko_confctrl_delete_breakout_subconf(uint32_t confHandle,
                                         const tagCONFCTRL_S_DELETE_BREAKOUT_PARAM& param) {
    return Plan<CONFCTRL_E_EVT_CONFCTRL_DELETE_SUB_BC_RESULT>(
        Request("delete_breakout_subconf", confHandle, param), [=](Meeting& main) -> uint32_t {
            const auto sub = Find(main, param.breakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            main.breakout.subConfs.erase(sub);
            return 0;
        });
}

int oko_confctrl_adjust_BC_attendees(uint32_t confHandle, const tagCONFCTRL_S_ADJUST_BREAKOUT_PARAM& param) {
    const auto attendees = Entries(param.attendees, param.count);
    return Plan<CONFCTRL_E_EVT_CONFCTRL_ADJUST_BC_ATTENDEES_RESULT>(
        Request("adjust_BC_attendees", confHandle, attendees), [=](Meeting& main) -> uint32_t {
            for (const auto& attendee : attendees) {
                main.breakout.places[std::string(attendee.callNumber) + attendee.userAgent] =
                    attendee.targetBreakoutNumber;
            }
            return 0;
        });
}

// ---- While they run ----

int oko_confctrl_control_breakout_conf(uint32_t confHandle, uint32_t controlType, const char* confId) {
    return Request("control_breakout_conf", confHandle, controlType, confId)
        .ByHost()
        .Do([=](Scene& at) -> uint32_t {
            Meeting& main = MainOf(at);
            const bool isStart = controlType == kStart;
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
            const auto sub = Find(main, param.targetBreakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            Member* member = main.FindByNumber(param.callNumber);
            if (!member) return sim::kNoSuchParticipant;
            main.breakout.places[KeyOf(*member)] = sub->breakoutId;
            Move(at, *member, *sub, param.moveType);
            tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY moved{param.moveType, {}, {}, {}, {}};
            Put(moved.operatorName, at.me.record.name);
            Put(moved.targetBreakoutName, sub->breakoutName);
            Tell<CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY>(*member, moved);
            ForHosts(main, [&](Member& host) {
                Tell<CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY>(host, [&] { return Attendees(main, main); });
            });
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_RESULT>(param.moveType);
}

/// From a breakout conference to the hosts of the main one.
int oko_confctrl_ask_help(uint32_t confHandle, const tagCONFCTRL_S_ASK_HELP_PARAM& param) {
    return Request("ask_help", confHandle, param)
        .AnswerWith<CONFCTRL_E_EVT_CONFCTRL_BC_ASK_HELP_RESULT>([=](Scene& at, auto& result) {
            tagCONFCTRL_S_ASK_HELP_PARAM asked = param;
            Put(asked.confId, at.conf.info.id);
            Put(asked.callNumber, at.me.record.number);
            Put(asked.userAgent, at.me.record.userAgent);
            Put(asked.askerName, at.me.record.name);
            Put(asked.askerAliasCN, at.me.record.aliasCN);
            Put(asked.askerAliasEN, at.me.record.aliasEN);
            Meeting& main = MainOf(at);
            const auto sub = Find(main, param.askerBreakoutId);
            if (sub != main.breakout.subConfs.end()) Put(asked.askerBreakoutName, sub->breakoutName);
            ForHosts(main, [&](Member& host) { Tell<CONFCTRL_E_EVT_CONFCTRL_ASK_HELP>(host, asked); });

            at.me.record.askHelpStatus = 1;
            at.world.Touch(at.me);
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
            const auto sub = Find(main, param.askerBreakoutId);
            if (sub == main.breakout.subConfs.end()) return sim::kNoSuchEntry;
            const Meeting* conf = at.world.FindMeeting(sub->breakoutConfId);
            if (conf) {
                ForAll(*conf, [&](Member& member) {
                    if (!std::exchange(member.record.askHelpStatus, 0)) return;
                    at.world.Touch(member);
                    Tell<CONFCTRL_E_EVT_CONFCTRL_ANSWER_HELP>(member, param);
                });
            }
            result.answerHelpType = param.answerHelpType;
            Put(result.askerBreakoutId, param.askerBreakoutId);
            return uint32_t{0};
        });
}
