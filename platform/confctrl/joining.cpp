// Joining and leaving a conference.

#include <algorithm>

#include "confctrl/languages.h"
#include "confctrl/links.h"
#include "confctrl/media_rooms.h"
#include "confctrl/people.h"
#include "confctrl/settings.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_os_adapter/vesk.h"

namespace confctrl {

namespace {

// Join statuses.
constexpr uint32_t kNotStarted = 1;
constexpr uint32_t kPaused = 2;
constexpr uint32_t kWaitingForHost = 3;
constexpr uint32_t kInWaitingRoom = 4;
constexpr uint32_t kReturnedToMain = 6;

uint32_t JoinStatus(const Member& member) {
    switch (member.place) {
        case sim::Place::Early:
            return member.IsAudience() ? kNotStarted : kWaitingForHost;
        case sim::Place::Waiting:
            return kInWaitingRoom;
        default:
            if (member.IsAudience() && member.meeting->status.isPaused) return kPaused;
            return member.meeting->info.joinStatus;
    }
}

tagCONFCTRL_S_SIGNATURE_INFO JoinAnswer(const Member& member) {
    const Meeting& conf = *member.meeting;
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    PutMainRoom(answer, member);
    answer.isWebinar = conf.info.isWebinar;
    answer.role = static_cast<uint32_t>(member.record.role);
    Put(answer.selfUserId, member.record.participantId);
    answer.joinStatus = JoinStatus(member);
    Put(answer.startTime, conf.status.startTime);
    Put(answer.endTime, conf.status.endTime);
    Put(answer.serverTime, std::to_string(VESK_GetSystemTime()));
    Put(answer.scheduserName, conf.info.organizer);
    Put(answer.audienceJoinUri, conf.status.audienceJoinUri);
    answer.hasVideo = conf.info.isVideo;
    answer.allowAudience = conf.status.isAllowAudienceJoin;
    answer.joinMicMode = conf.status.isAutoMute;
    answer.isAllowOpenCamera = conf.status.isAllowOpenCamera;
    answer.isP2PConf = conf.isCall;
    if (conf.info.isLiveForAudience && member.IsAudience()) {
        Put(answer.audienceText1, "https://live.qvo.example/" + conf.uuid);
    }
    answer.keyFrameInterval = 5;
    answer.audioSampleRate = 48000;
    answer.audioCodecSampleRate = 48000;
    answer.viewShare = 1;
    answer.poorNetworkSwitch = conf.status.enableQosBroadcast;
    answer.enableAdn = conf.info.hasSecondNetwork;
    answer.isHighResolution = 1;
    answer.supportSecondaryDialing = 1;
    answer.enableCollaborate = conf.info.sharesOverEngine;
    answer.isSimuInterpret = conf.info.engine == sim::MediaEngine::Nmx && !conf.channels.empty();
    answer.forbidScreenShotsEnableType = conf.status.forbiddenScreenShotsEnableType;
    return answer;
}

/// Describes the other conference that the user is in.
tagCONFCTRL_S_SIGNATURE_INFO Conflict(const Meeting& conf) {
    tagCONFCTRL_S_SIGNATURE_INFO answer{};
    Put(answer.conflictConfId, conf.info.id);
    Put(answer.conflictConfSubject, conf.info.subject);
    Put(answer.conflictConfOwner, conf.info.organizer);
    answer.isOwnConflictConf = conf.creatorHandle != 0;
    return answer;
}

/// Returns why the user may not join, or 0. With `isAuthorised`, the user was in the conference before, or
/// waits for it, and needs no password again.
uint32_t Refusal(const Meeting& conf, const tagCONFCTRL_S_JOIN_CONF_PARAM& param, bool isHost,
                 bool isAuthorised) {
    if (isHost || isAuthorised) return 0;
    const bool isMember = IsMembersPassword(conf, param.confPwd);
    if (!conf.info.password.empty() && conf.info.password != param.confPwd && !isMember)
        return sim::kWrongPassword;
    if (conf.status.isLocked) return sim::kConferenceLocked;
    if (conf.info.isWebinar && !isMember)
        return conf.CountInside(true) < conf.info.audienceLimit ? 0 : sim::kAudienceFull;
    return conf.CountInside() < conf.info.limit ? 0 : sim::kConferenceFull;
}

/// Whether the user was the host before moving to this breakout conference, or returning to this main one,
/// and therefore stays the host. If a main conference has a host's password, only that password decides.
bool KeepsHostRole(Access& world, const Meeting& conf) {
    const Meeting* main = conf.mainConfId.empty() ? &conf : world.FindMeeting(conf.mainConfId);
    return main && main->breakout.hosts.contains(world.Account()) &&
           (main != &conf || conf.info.hostPassword.empty());
}

/// Whether this conference belongs to a room device, to which the user casts.
bool IsCastTo(const Meeting& conf) {
    constexpr int32_t kReceiver = 2;
    return std::ranges::any_of(conf.members, [](const auto& entry) {
        return !entry.second->isUser && entry.second->record.projectionRole == kReceiver;
    });
}

/// A user who casts need not name a conference. Returns the newest conference of a room device.
Meeting* FindCastTarget(Access& world) {
    const std::vector<Meeting*> all = world.Meetings();
    const auto last =
        std::ranges::find_if(all.rbegin(), all.rend(), [](const Meeting* conf) { return IsCastTo(*conf); });
    return last == all.rend() ? nullptr : *last;
}

/// Remembers whether the user was the host, when the user moves to a breakout conference or returns. The
/// conference that the user leaves gets no other host meanwhile.
void RememberHost(Access& world, const Member& member) {
    Meeting& conf = *member.meeting;
    Meeting* main = conf.mainConfId.empty() ? &conf : world.FindMeeting(conf.mainConfId);
    if (!main) return;
    if (member.IsHost()) {
        main->breakout.hosts.insert(member.record.number);
    } else {
        main->breakout.hosts.erase(member.record.number);
    }
}

/// Finds a breakout conference by its id. The id "0" stands for the main conference.
Meeting* FindBreakout(Access& world, const Meeting& conf, std::string_view breakoutId) {
    Meeting* main = world.FindMeeting(conf.mainConfId.empty() ? conf.info.id : conf.mainConfId);
    if (!main || breakoutId == "0") return main;
    for (const tagCONFCTRL_S_BREAKOUT_SUBCONF& subConf : main->breakout.subConfs) {
        if (breakoutId == subConf.breakoutId) return world.FindMeeting(subConf.breakoutConfId);
    }
    return nullptr;
}

void Join(Access& world, const tagCONFCTRL_S_JOIN_CONF_PARAM& param, Request::Outcome outcome) {
    const auto refuse = [&](uint32_t code) {
        outcome.result = code;
        outcome.Give<CONFCTRL_E_EVT_JOIN_CONF_RESULT>();
    };
    outcome.handle = param.confHandle ? param.confHandle : Access::NewUserHandle();
    if (outcome.result) return refuse(outcome.result);
    const bool isFoundById = *param.confId || !param.projectionRole;
    Meeting* conf = isFoundById ? world.FindMeeting(param.confId) : FindCastTarget(world);
    if (!conf) return refuse(sim::kNoSuchConference);

    // If the handle belongs to another conference, the user leaves that one. This happens with breakout
    // conferences.
    Member* me = world.FindMember(outcome.handle);
    if (me && me->meeting != conf) world.Leave(*std::exchange(me, nullptr));
    Meeting* currentConf = world.UsersMeeting();
    if (currentConf && currentConf != conf && currentConf->User()->place == sim::Place::Inside) {
        outcome.result = sim::kInAnotherConference;
        return outcome.Give<CONFCTRL_E_EVT_JOIN_CONF_RESULT>(Conflict(*currentConf), 0);
    }

    const bool hasHostPassword = !conf->info.hostPassword.empty() && conf->info.hostPassword == param.confPwd;
    const bool isHost = hasHostPassword || conf->creatorHandle == outcome.handle ||
                        (me && me->isHostByRight) || KeepsHostRole(world, *conf) || IsCastTo(*conf);
    // A join type. The user still has a place in the main conference.
    constexpr uint32_t kReturnFromBreakout = 3;
    // If the servers have not noticed the break yet, they still list the user.
    const Member* listed = conf->User();
    const bool isRejoin = conf->mayUserRejoin || (listed && listed->place == sim::Place::Inside);
    const bool isAuthorised =
        me || isRejoin || param.joinType == kReturnFromBreakout || !conf->mainConfId.empty();
    if (const uint32_t code = Refusal(*conf, param, isHost, isAuthorised)) return refuse(code);

    const bool isNew = !me;
    if (isNew) {
        if (Member* old = conf->User()) world.Leave(*old);
        const std::string name = *param.selfConfName ? param.selfConfName : LocalConfName();
        const bool isAudience = conf->info.isWebinar && !IsMembersPassword(*conf, param.confPwd);
        const sim::Role roleIfNotHost = isAudience ? sim::Role::Audience : sim::Role::Attendee;
        me = &world.Arrive(*conf,
                           {.name = name.empty() ? "User" : name,
                            .role = isHost ? sim::Role::Host : roleIfNotHost,
                            .isMuted = !param.isOpenMic,
                            .hasCameraOpen = param.cameraState == 1,
                            .isGuest = world.Account() == sim::kGuest,
                            .number = world.Account(),
                            .capabilities = UserCapabilities()},
                           outcome.handle);
        me->record.isInterpreter = conf->lastUser.isInterpreter;  // the user still has this task
        me->record.hasConfirm = conf->lastUser.hasConfirm;
        me->record.firstLanguage = conf->lastUser.firstLanguage;
        me->record.secondLanguage = conf->lastUser.secondLanguage;
        me->record.hasLocalRecordPermission = conf->lastUser.hasLocalRecordPermission;
        if (param.joinType == kReturnFromBreakout) me->record.isCohost = conf->lastUser.isCohost;
        me->isSpeakable = isAudience && conf->wasUserSpeakable;
    }
    me->record.projectionRole = static_cast<int32_t>(param.projectionRole);
    world.Enter(*me);
    if (conf->mainConfId.empty()) conf->breakout.hosts.erase(world.Account());  // the user has returned
    if (isNew && isHost && me->place == sim::Place::Inside)
        world.MakeHost(*me);  // the previous host loses the role
    Raise(MakeEvent<CONFCTRL_E_EVT_CONFCTRL_JOIN_CONF_ACTION_NOTIFY>({0, 0}, "JoinConfAnswered"));
    tagCONFCTRL_S_SIGNATURE_INFO answer = JoinAnswer(*me);
    if (answer.joinStatus == 0 && param.joinType == kReturnFromBreakout) answer.joinStatus = kReturnedToMain;
    outcome.Give<CONFCTRL_E_EVT_JOIN_CONF_RESULT>(answer, 0);
}

/// The breakout conferences were closed while the user was still in this one. It ends now that the user has
/// left it.
void EndClosedBreakout(Access& world, Meeting& conf) {
    const Meeting* main = world.FindMeeting(conf.mainConfId);
    const bool isClosed = !conf.mainConfId.empty() && !(main && main->breakout.isRunning);
    if (isClosed) world.End(conf);
}

/// The user leaves. A conference that was created for one meeting, or was cancelled, ends with its last
/// participant.
void LeaveAndClose(Access& world, Member& member, bool isForRejoin = false) {
    Meeting& conf = *member.meeting;
    if (isForRejoin) return world.LeaveToRejoin(member);
    world.Leave(member);
    conf.mayUserRejoin = false;
    conf.lastUser = {};
    conf.wasUserSpeakable = false;
    const bool isCancelled = conf.booking && !conf.info.isInUsersList;
    if ((conf.creatorHandle || isCancelled) && conf.CountInside() == 0) return world.End(conf);
    EndClosedBreakout(world, conf);
}

}  // namespace

}  // namespace confctrl

using namespace confctrl;

int oko_confctrl_get_conf_authinfo(const char* confId, uint32_t, const char* confPwd, uint32_t) {
    const std::string id = confId ? confId : "";
    const std::string password = confPwd ? confPwd : "";
    return Request::OfUser("get_conf_authinfo", confId, confPwd)
        .AnswerUser<CONFCTRL_E_EVT_CONF_AUTHINFO>([=](Access& world, auto& info) -> uint32_t {
            const Meeting* conf = id.empty() ? FindCastTarget(world) : world.FindMeeting(id);
            if (!conf) return sim::kNoSuchConference;
            const bool isMember = IsMembersPassword(*conf, password);
            const bool isAuthorised = password == conf->info.password || isMember;
            info.confServerType = static_cast<uint32_t>(conf->info.engine);
            info.hasNoAccessNum = 1;
            info.needPwd = !conf->info.password.empty() && !isAuthorised;
            info.isVideoConf = conf->info.isVideo;
            info.isLiveWebinarAudience = conf->info.isLiveForAudience && !isMember;
            Put(info.corpId, conf->info.corpId);
            Put(info.regionName, conf->info.region);
            return 0;
        });
}

int oko_confctrl_join_conf(const tagCONFCTRL_S_JOIN_CONF_PARAM& param) {
    TakeHandle(param.confHandle);
    return Request::OfUser("join_conf", param)
        .SendOutside([=](Access& world, const Request::Outcome& outcome) { Join(world, param, outcome); });
}

/// The user counts as connected only now.
int oko_confctrl_report_joinconf(uint32_t confHandle, const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM& param) {
    return Request("report_joinconf", confHandle, param)
        .Do([=](Scene& at) {
            tagCONFCTRL_S_PARTICIPANT& me = at.me.record;
            me.isMute = param.is_mute;
            me.cameraState = static_cast<int32_t>(param.camera_state);
            me.audioState = static_cast<int32_t>(param.audioState);
            me.isCollaborator = param.enableCollaborate;
            at.world.Touch(at.me);
        })
        .Send([](Scene* at, const Request::Outcome& outcome) {
            outcome.Give<CONFCTRL_E_EVT_REPORT_JOIN_CONF_RESULT>();
            if (!at) return;
            Tell<CONFCTRL_E_EVT_CONF_CONNECTED_IND>(at->me);
            TellInterpreterRooms(at->me);
        });
}

/// A user who gives up a join before it is answered has no handle yet.
static int LeaveWithoutHandle(const tagCONFCTRL_S_LEAVE_CONF_PARAM& param) {
    return Request::OfUser("leave_conf", param.confHandle, param).AcceptUser([=](Access& world) {
        Meeting* conf = world.UsersMeeting();
        const sim::Place place = conf ? conf->User()->place : sim::Place::Gone;
        if (place != sim::Place::Gone && place != sim::Place::Called)
            LeaveAndClose(world, *conf->User(), param.isRejoin);
    });
}

int oko_confctrl_leave_conf(const tagCONFCTRL_S_LEAVE_CONF_PARAM& param) {
    const int result = param.confHandle == 0
                           ? LeaveWithoutHandle(param)
                           : Request("leave_conf", param.confHandle, param)
                                 .Do([=](Scene& at) { LeaveAndClose(at.world, at.me, param.isRejoin); })
                                 .Answer<CONFCTRL_E_EVT_LEAVE_CONF_RESULT>();
    if (!param.isRejoin) ReleaseHandle(param.confHandle);
    return result;
}

int oko_confctrl_end_conf(uint32_t confHandle, int32_t endType) {
    return Request("end_conf", confHandle, endType)
        .ByHost()
        .AnswerWith<CONFCTRL_E_EVT_END_CONF_RESULT>([=](Scene& at, auto& result) {
            Put(result.confId, at.conf.info.id);
            result.projectionEndReason = endType;
            at.conf.endType = endType;
            at.world.Leave(at.me);
            at.world.End(at.conf);
            return 0u;
        });
}

/// The user moves to a breakout conference, or returns to the main one. When the answer comes, the user has
/// already left.
int oko_confctrl_pre_leaveconf(uint32_t confHandle, const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM& param) {
    return Request("pre_leaveconf", confHandle, param)
        .AnswerWith<CONFCTRL_E_EVT_CONFCTRL_PRE_LEAVECONF_RESULT>([=](Scene& at, auto& result) {
            // A user who waits has to be let in first.
            const bool isInside = at.me.place == sim::Place::Inside;
            const Meeting* target = isInside ? FindBreakout(at.world, at.conf, param.breakoutId) : nullptr;
            result.result = target ? 0 : sim::kNoSuchConference;
            if (!target) return 0u;
            const bool isHost = at.me.IsHost() && !target->info.hostPassword.empty();
            Put(result.confId, target->info.id);
            const bool wasAudience = target->lastUser.role == static_cast<int32_t>(sim::Role::Audience);
            Put(result.confPwd, isHost        ? target->info.hostPassword
                                : wasAudience ? target->info.password
                                              : target->status.generalPwd);
            RememberHost(at.world, at.me);
            at.world.Leave(at.me);
            EndClosedBreakout(at.world, at.conf);
            return 0u;
        });
}

/// Asked after a crash: whether the servers still list the user in a conference.
int oko_confctrl_participant_in_conf(const tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM& param) {
    return Request::OfUser("participant_in_conf", param)
        .AnswerUser<CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT>([=](Access& world, auto& result) {
            for (Meeting* conf : world.Meetings()) {
                const Member* member = conf->FindById(ParticipantId(param.participantId));
                if (!member || member->place != sim::Place::Inside) continue;
                result.isInConf = 1;
                Put(result.confId, conf->info.id);
            }
            return 0u;
        });
}

// ---- Incoming calls: the user joins with the call's handle, or declines ----

int oko_confctrl_accept_conf(uint32_t confHandle, uint32_t isVideoConf,
                             const tagCONFCTRL_S_ACCEPT_CONF_PARAM& param) {
    return Request("accept_conf", confHandle, isVideoConf, param)
        .Do([=](Scene& at) {
            at.me.record.isMute = !param.isOpenMic;
            at.me.record.cameraState = static_cast<int32_t>(param.cameraState);
            at.world.Enter(at.me);
            Tell<CONFCTRL_E_EVT_CONF_CONNECTED_IND>(at.me);
        })
        .Accept();
}

int oko_confctrl_reject_conf(uint32_t confHandle, uint32_t isByUser) {
    const int result = Request("reject_conf", confHandle, isByUser)
                           .Do([](Scene& at) { LeaveAndClose(at.world, at.me); })
                           .Accept();
    ReleaseHandle(confHandle);
    return result;
}

/// If the user accepts an invitation, the servers let the user join at once.
int oko_confctrl_answer_invite_join_conf(const tagCONFCTRL_S_CONF_INCOMING_INFO& invitation,
                                         uint32_t isAccept, uint32_t callId) {
    tagCONFCTRL_S_JOIN_CONF_PARAM param{};
    Put(param.confId, invitation.confId);
    return Request::OfUser("answer_invite_join_conf", isAccept, callId, invitation)
        .SendOutside([=](Access& world, const Request::Outcome& outcome) mutable {
            const Meeting* conf = world.FindMeeting(param.confId);
            if (conf) Put(param.confPwd, conf->info.password);
            if (isAccept) Join(world, param, outcome);
        });
}

/// The caller has hung up.
int oko_confctrl_process_invite_hangup_info(const tagCONFCTRL_S_HANGUP_INFO& info) {
    return Request::OfUser("process_invite_hangup_info", info).AcceptUser([=](Access& world) {
        Meeting* conf = world.FindMeeting(info.confId);
        Member* user = conf ? conf->User() : nullptr;
        if (!user || user->place != sim::Place::Called) return;
        Tell<CONFCTRL_E_EVT_INCOMING_HANGUP>(*user, info);
        TellEnd(*user, 0, "hung up");
        world.Leave(*user);
    });
}
