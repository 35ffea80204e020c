// Inviting and removing participants, the waiting room, names, hands, microphones and cameras.

#include "confctrl/people.h"

#include <algorithm>
#include <cstring>

#include "oko_confctrl/attendee_operations.h"

namespace confctrl {

namespace {

// Goes into the third field of the mute notification.
constexpr uint32_t kAskedByHost = 1;
// The terminal type that has an automatic mute setting of its own; other values share the general
// one.
constexpr uint32_t kHardTerminal = 1;

/// The host can mute and unmute simulated participants. The user can be muted, but is only asked to unmute.
void SetMute(Scene& at, Member& member, bool isMute) {
    // Comparing addresses tells whether the user acts for themselves. In that case no notification
    // is sent, and unmuting takes effect at once.
    if (member.isUser && &member != &at.me) {
        tagCONFCTRL_S_MUTE_ATTENDEE_NOTIFY notify{isMute, 0, kAskedByHost, {}};
        Put(notify.participantId, at.me.record.participantId);
        Tell<CONFCTRL_E_EVT_MUTE_ATTENDEE>(member, notify);
        // An unmute by somebody else ends here with the record unchanged. The microphone opens
        // only when the user's client reports it through oko_confctrl_ind_dev_status.
        if (!isMute) return;
    }
    member.record.isMute = isMute;
    // A muted participant cannot go on counting as a speaker, so the volume drops to 0 together
    // with the mute.
    if (isMute) at.world.SetSpeaking(member, 0);
    at.world.Touch(member);
}

void Remove(Access& world, Member& member) {
    // The user is told while still a member, before Leave takes them out. Simulated participants
    // have no client to tell.
    if (member.isUser) TellEnd(member, sim::kRemovedByHost, "removed by the host");
    world.Leave(member, true);
}

/// Sets the name that all participants see. A participant who waits is told in a separate event.
void Rename(Scene& at, Member& member, const std::string& name) {
    Put(member.record.name, name);
    at.world.Touch(member);
    if (member.place != sim::Place::Waiting) return;
    tagCONFCTRL_S_WAITING_SELF_UPDATE update{};
    Put(update.participantId, member.record.participantId);
    Put(update.name, name);
    // Tells the waiting participant whether the new name is their own choice or came from another
    // member.
    update.isChangedByOther = &member != &at.me;
    update.isHandup = member.record.isHandup;
    Tell<CONFCTRL_E_EVT_WAITING_ROOM_SELF_UPDATE_IND>(member, update);
}

/// Some requests have another answer if the caller is the participant that they are about. This also holds
/// for failures.
bool IsAboutCaller(uint32_t confHandle, const char* participantId) {
    // Runs before the request itself, because the choice of the answer event is also needed when
    // the request fails. An unknown handle or a null id gives false.
    Access world;
    const Member* me = world.FindMember(confHandle);
    return me && participantId && std::string_view(me->record.participantId) == participantId;
}

/// What the user's client reports about the user. There is no answer.
template <class Field>
int Report(std::string_view operation, uint32_t confHandle, Field tagCONFCTRL_S_PARTICIPANT::*field,
           uint32_t value) {
    // The field pointer selects which part of the caller's record is written, so one body serves
    // all simple reports. The value is cast to the type of that field, and a narrower type cuts
    // it.
    return Request(operation, confHandle, value)
        .Do([=](Scene& at) {
            at.me.record.*field = static_cast<Field>(value);
            at.world.Touch(at.me);
        })
        .Accept();
}

}  // namespace

void Invite(Access& world, Meeting& conf, const tagCONFCTRL_S_ATTENDEE& attendee) {
    // An attendee without a number is reached by thirdAccount, which from here on serves as the
    // number.
    const char* number = *attendee.number ? attendee.number : attendee.thirdAccount;
    Member* known = conf.FindByNumber(number);
    // A second call to somebody who is already inside would disturb them, so it is dropped without
    // an error.
    if (known && known->place == sim::Place::Inside) return;
    // Somebody known by this number who is not inside, for instance still being called, leaves
    // first and is then called anew. The pointer is not used after that.
    if (known) world.Leave(*known, true);

    // Only role 1 makes a host. Any other value, including the 0 of a zeroed record, makes an
    // attendee.
    Member& called = world.Invite(conf, {.name = attendee.name,
                                         .role = attendee.role == 1 ? sim::Role::Host : sim::Role::Attendee,
                                         .isMuted = attendee.isMute != 0,
                                         .number = number});
    tagCONFCTRL_S_PARTICIPANT& record = called.record;
    // These three ids are written only if the caller gave them, so that an empty one does not wipe
    // what the world's Invite has put into the record. The fields further down are copied even
    // when empty.
    if (*attendee.userUuid) Put(record.userUuid, attendee.userUuid);
    if (*attendee.accountId) Put(record.accountId, attendee.accountId);
    if (*attendee.orgId) Put(record.orgId, attendee.orgId);
    Put(record.thirdAccount, attendee.thirdAccount);
    Put(record.realNameAccount, attendee.realNameAccount);
    Put(record.aliasCN, attendee.aliasCN);
    Put(record.aliasEN, attendee.aliasEN);
    Put(record.extendedField, attendee.extendedField);
}

// Sends the report stored in the member, so person.network has to be up to date before the call.
void TellNetworkOf(const Member& person, Member& to) {
    const CmsQualityReport& network = person.network;
    PoorNetworkQualityNotifyInfo info{{}, network.audio, network.video, network.share};
    Put(info.from, person.record.participantId);
    Tell<CONFCTRL_E_EVT_RECV_POOR_NETWORK_QUALITY>(to, info);
}

void TellPoorNetworks(Member& to) {
    ForAll(*to.meeting, [&](const Member& person) {
        const CmsQualityReport& network = person.network;
        // One nonzero status is enough: audio 0, video 2 and share 0 count as poor. Participants
        // with three zeros are left out, and so is the receiver.
        const bool isPoor = network.audio.status || network.video.status || network.share.status;
        if (&person != &to && isPoor) TellNetworkOf(person, to);
    });
}

// Only sends the event. The member stays in the conference until the caller of this function makes
// it leave.
void TellEnd(Member& user, uint32_t result, const std::string& reason, int32_t endType) {
    tagCONFCTRL_S_END_CONF_INFO info{};
    info.result = result;
    info.endType = endType;
    Put(info.returnDesc, reason);
    Tell<CONFCTRL_E_EVT_END_CONF_IND>(user, info);
}

// A simulated participant enters at once. The user is only told of the admission and stays in the
// same place, with isAdmitted set for the time when the client joins.
void LetIn(Access& world, Member& member, bool isAll) {
    member.isAdmitted = true;
    if (!member.isUser) return world.Enter(member);
    tagCONFCTRL_S_WAITING_JOIN_CONF admission{isAll, {}};
    Put(admission.selfUserId, member.record.participantId);
    Tell<CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND>(member, admission);
}

}  // namespace confctrl

using namespace confctrl;

// ---- Inviting and removing ----

/// Calls all of these participants at once. Those who answer the call join.
int oko_confctrl_add_attendee(uint32_t confHandle, const tagCONFCTRL_S_ATTENDEE_LIST& attendees) {
    // The list is taken out first, and the steps below hold their own copy of it.
    const auto invited = Entries(attendees.attendees, attendees.numOfAttendee);
    return Request("add_attendee", confHandle, invited)
        .Do([=](Scene& at) -> uint32_t {
            // The list is taken as a whole or not at all. With a limit of 10 and 8 inside, two
            // more fit, since 10 is not above 10, but three make 11 and nobody is called. Invitees
            // who are already inside count again.
            if (at.conf.CountInside() + invited.size() > at.conf.info.limit) {
                // Hosts learn of the full conference by an event of their own, besides the result
                // that goes to the caller.
                ForHosts(at.conf, [](Member& host) {
                    Tell<CONFCTRL_E_EVT_PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY>(host, {},
                                                                               sim::kConferenceFull);
                });
                return sim::kConferenceFull;
            }
            for (const auto& attendee : invited) Invite(at.world, at.conf, attendee);
            return 0;
        })
        .Send([=](Scene*, const Request::Outcome& outcome) {
            outcome.Give<CONFCTRL_E_EVT_ADD_ATTENDEE_RESULT>();
            // The list of those called follows only after a success, and only if outcome.person is
            // not set. The plain result above is given in either case.
            if (outcome.result || outcome.person) return;
            // The items are inner memory that the event's record points to, so they must come from
            // NewInner and must not be freed here.
            auto* items = sim::NewInner<tagCONFCTRL_S_ADD_ATTENDEE_RESULT_ITEM>(invited.size());
            for (size_t i = 0; i < invited.size(); ++i) {
                Put(items[i].number, invited[i].number);
                Put(items[i].accountId, invited[i].accountId);
                Put(items[i].orgId, invited[i].orgId);
            }
            outcome.Give<CONFCTRL_E_EVT_ASYN_ADD_ATTENDEE_RESULT>(
                {static_cast<uint32_t>(invited.size()), items}, 0);
        });
}

int oko_confctrl_add_attendee_with_pwd(const tagCONFCTRL_S_ATTENDEE_WITH_PWD& attendee) {
    // The user need not be in the conference, so the request has no handle and finds the meeting
    // by the id in the record.
    return Request::OfUser("add_attendee_with_pwd", attendee)
        .AnswerUser<CONFCTRL_E_EVT_ADD_ATTENDEE_WITH_PWD_RESULT>([=](Access& world, auto&) -> uint32_t {
            Meeting* conf = world.FindMeeting(attendee.confId);
            if (!conf) return sim::kNoSuchConference;
            // Checked after the conference is found, so an unknown id and a wrong password give
            // different results. A conference without a password needs an empty one.
            if (conf->info.password != attendee.confPwd) return sim::kWrongPassword;
            tagCONFCTRL_S_ATTENDEE invited{};
            Put(invited.number, attendee.number);
            // The record brings no name that is used here, so the number is shown as the name. The
            // zeroed role makes this participant an attendee.
            Put(invited.name, attendee.number);
            Invite(world, *conf, invited);
            return 0;
        });
}

int oko_confctrl_remove_attendee(uint32_t confHandle, const char* number, const char* participantId) {
    return Request("remove_attendee", confHandle, number, participantId)
        .ByHost()
        .Do([number = std::string(number ? number : ""),
             id = ParticipantId(participantId ? participantId : "")](Scene& at) -> uint32_t {
            // The id decides if there is one, even if the number belongs to somebody else. Null
            // arguments were turned into empty strings before.
            Member* member = id.empty() ? at.conf.FindByNumber(number) : at.conf.FindById(id);
            if (!member) return sim::kNoSuchParticipant;
            Remove(at.world, *member);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_DEL_ATTENDEE_RESULT>();
}

int oko_confctrl_remove_audience(uint32_t confHandle, const char* participantId) {
    return Request("remove_audience", confHandle, participantId)
        .ByHost()
        .About(participantId)
        .Do([](Scene& at) { Remove(at.world, *at.other); })
        .Answer<CONFCTRL_E_EVT_DEL_ATTENDEE_RESULT>();
}

int oko_confctrl_hang_up_attendee(uint32_t confHandle, const char* participantId) {
    return Request("hang_up_attendee", confHandle, participantId)
        .ByHost()
        .About(participantId)
        .Do([](Scene& at) { at.other->isUser ? Remove(at.world, *at.other) : at.world.Leave(*at.other); })
        .Send([](Scene*, const Request::Outcome& outcome) {
            // The event depends on the result, so the answer is chosen in Send and not fixed in
            // advance by Answer.
            const bool isConfOver = outcome.result == sim::kNoSuchConference;
            isConfOver ? outcome.Give<CONFCTRL_E_EVT_HANGUP_ATTENDEE_RESULT_NO_CONF>()
                       : outcome.Give<CONFCTRL_E_EVT_HANGUP_ATTENDEE_RESULT>();
        });
}

/// Presses keys for a participant who takes part by telephone.
int oko_confctrl_call_secondary_dialing(uint32_t confHandle, const char* participantId, uint32_t keyCode) {
    return Request("call_secondary_dialing", confHandle, participantId, keyCode)
        .About(participantId)
        .Do([=](Scene& at) -> uint32_t {
            // The caller cannot press keys for themselves, and a participant who waits or is still
            // being called has no line for them yet.
            if (at.other == &at.me || at.other->place != sim::Place::Inside) return sim::kNoSuchParticipant;
            // Keys are appended, one for each request, so their order is kept.
            at.other->pressedKeys.push_back(keyCode);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_CALL_SECONDARY_DIALING_RESULT>();
}

/// Only one participant can be called up at a time.
int oko_confctrl_roll_call_attendee(uint32_t confHandle, const char* participantId) {
    return Request("roll_call_attendee", confHandle, participantId)
        .ByHost()
        .About(participantId)
        .Do([](Scene& at) {
            ForAll(at.conf, [&](Member& member) {
                // Calling up the same participant again ends the call, since the flag is turned
                // round. Everyone else gets 0, which keeps at most one participant called up.
                const uint32_t isCalled = &member == at.other && !member.record.isRollCall;
                // Only those whose flag changes are touched. When the call passes from one
                // participant to another, these two are reported and the rest are not.
                if (std::exchange(member.record.isRollCall, isCalled) != isCalled) at.world.Touch(member);
            });
        })
        .Accept();
}

// ---- The waiting room ----

int oko_confctrl_move_to_waiting_room(uint32_t confHandle, const char* participantId) {
    return Request("move_to_waiting_room", confHandle, participantId)
        .ByHost()
        .About(participantId)
        .Do([](Scene& at) {
            // The move comes first, so the participant gets the event when already in the waiting
            // room.
            at.world.MoveToWaitingRoom(*at.other);
            Tell<CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND>(*at.other);
        })
        .Answer<CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_RESULT>();
}

int oko_confctrl_allow_waiting_attendee_enter(uint32_t confHandle, const char* participantId,
                                              uint32_t isAllowAll, uint32_t isCurrentMeetingAllow) {
    // Bit 1 stands for isCurrentMeetingAllow and bit 2 for isAllowAll, so both together give 3.
    tagCONFCTRL_S_ALLOW_WAITING_RESULT result{(isCurrentMeetingAllow ? 1u : 0) | (isAllowAll ? 2u : 0), {}};
    // The id is copied into the record, which the steps below capture by value. They do not depend
    // on the caller's string any more.
    Put(result.participantId, participantId);
    return Request("allow_waiting_attendee_enter", confHandle, participantId, isAllowAll,
                   isCurrentMeetingAllow)
        .ByHost()
        .Do([=](Scene& at) -> uint32_t {
            Member* chosen = at.conf.FindById(ParticipantId(result.participantId));
            // A single participant must be waiting. With isAllowAll the id does not matter, and an
            // empty waiting room is a success too.
            if (!isAllowAll && (!chosen || chosen->place != sim::Place::Waiting))
                return sim::kNoSuchParticipant;
            for (const auto& [handle, member] : at.conf.members) {
                const bool isChosen =
                    isAllowAll ? member->place == sim::Place::Waiting : member.get() == chosen;
                // The flag goes on to the admission event, so the user's client can tell a general
                // admission from a personal one.
                if (isChosen) LetIn(at.world, *member, isAllowAll);
            }
            return 0;
        })
        .AnswerRecord<CONFCTRL_E_EVT_ALLOW_WAITING_ATTENDEE_ENTER_RESULT>(result);
}

int oko_confctrl_remove_waiting_attendee(uint32_t confHandle,
                                         const tagCONFCTRL_S_REMOVE_WAITING_PARAM& param) {
    const auto attendees = Entries(param.attendees, param.count);
    return Request("remove_waiting_attendee", confHandle, param.isRemoveAll, attendees)
        .ByHost()
        .Do([attendees, isRemoveAll = param.isRemoveAll](Scene& at) {
            const auto isChosen = [&](const Member& member) {
                // With isRemoveAll the list is not looked at, so it may be empty.
                return isRemoveAll ||
                       std::any_of(attendees.begin(), attendees.end(), [&](const auto& chosen) {
                           return std::string_view(chosen.participantId) == member.record.participantId;
                       });
            };
            for (const auto& [handle, member] : at.conf.members) {
                // Participants who are not waiting are left alone even if they are listed, and ids
                // that match nobody are passed over without an error.
                if (member->place == sim::Place::Waiting && isChosen(*member)) Remove(at.world, *member);
            }
        })
        .Answer<CONFCTRL_E_EVT_REMOVE_WAITING_ATTENDEE_RESULT>(param.isRemoveAll);
}

// ---- Names and hands ----

int oko_confctrl_rename_site(const tagCONFCTRL_S_RENAME_SITE_PARAM& param) {
    return Request("rename_site", param.confHandle, param)
        .Do([name = std::string(param.newName)](Scene& at) -> uint32_t {
            // The conference setting binds attendees only; a host can always change their own
            // name.
            if (!at.conf.status.isAllowRename && !at.me.IsHost()) return sim::kNoPermission;
            Rename(at, at.me, name);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_RENAME_SITE_RESULT>(param.renameType);
}

int oko_confctrl_chairman_rename(uint32_t confHandle, const char* participantId, const char* newName,
                                 uint32_t renameType) {
    return Request("chairman_rename", confHandle, participantId, newName, renameType)
        .ByHost()
        .About(participantId)
        .Do([name = std::string(newName ? newName : "")](Scene& at) { Rename(at, *at.other, name); })
        .Answer<CONFCTRL_E_EVT_CHAIRMAN_RENAME_RESULT>(renameType);
}

uint32_t oko_confctrl_is_allow_rename() {
    Access world;
    const Meeting* conf = world.UsersMeeting();
    // Outside a meeting there is no setting that could forbid it, so the answer is yes.
    return conf ? conf->status.isAllowRename : 1;
}

/// Participants raise and lower their own hands. Hosts can also lower those of others.
int oko_confctrl_handup(uint32_t confHandle, uint32_t isHandup, const char* participantId) {
    // Found out before the request runs, because the answer needs it even if the request fails and
    // has no scene.
    const bool isOwnHand = IsAboutCaller(confHandle, participantId);
    return Request("handup", confHandle, isHandup, participantId)
        .About(participantId)
        .Do([=](Scene& at) -> uint32_t {
            // Raising another participant's hand is refused even to a host. Lowering it is open to
            // hosts and cohosts.
            const bool isAllowed =
                at.other == &at.me || (!isHandup && (at.me.IsHost() || at.me.record.isCohost));
            if (!isAllowed) return sim::kNoPermission;
            at.other->record.isHandup = isHandup;
            at.world.Touch(*at.other);
            return 0;
        })
        .Send([=](Scene*, const Request::Outcome& outcome) {
            // Raising a hand and lowering one's own give the same event with the flag in it. Only
            // lowering the hand of another gives HANDDOWN_ATTENDEE_RESULT.
            isHandup || isOwnHand ? outcome.Give<CONFCTRL_E_EVT_HANDUP_RESULT>(isHandup, 0)
                                  : outcome.Give<CONFCTRL_E_EVT_HANDDOWN_ATTENDEE_RESULT>();
        });
}

// ---- Microphones, cameras and the user's own devices ----

int oko_confctrl_mute_conf(uint32_t confHandle, const tagCONFCTRL_S_MUTE_CONF_PARAM& param) {
    return Request("mute_conf", confHandle, param)
        .ByHost()
        .Do([=](Scene& at) {
            // The status of the conference is set before the participants, and it stays in force
            // for the conference even if everyone unmutes later.
            at.conf.status.isAllMuted = param.isMute;
            at.conf.status.isAllowUnmute = param.allowUnmute;
            at.world.Touch(at.conf);
            ForAll(at.conf, [&](Member& member) {
                Tell<CONFCTRL_E_EVT_MUTE_ALL>(member, at.me.record.participantId, param.isMute);
                // The caller keeps their own microphone as it is. The user is muted like the
                // others, but on unmute gets only the event above, since nobody can open the
                // user's microphone from outside.
                if (&member == &at.me || (member.isUser && !param.isMute)) return;
                member.record.isMute = param.isMute;
                if (param.isMute) at.world.SetSpeaking(member, 0);
                at.world.Touch(member);
            });
        })
        .Answer<CONFCTRL_E_EVT_MUTE_CONF_RESULT>(param.isMute);
}

int oko_confctrl_mute_attendee(uint32_t confHandle, const char* participantId, uint32_t isMute) {
    tagCONFCTRL_S_MUTE_ATTENDEE_RESULT result{isMute, {}};
    Put(result.participantId, participantId);
    return Request("mute_attendee", confHandle, participantId, isMute)
        .About(participantId)
        .Do([=](Scene& at) -> uint32_t {
            // Participants may always change their own microphone. For that of another, the caller
            // must be host or cohost.
            if (at.other != &at.me && !at.me.IsHost() && !at.me.record.isCohost) return sim::kNoPermission;
            // If a host unmutes the user, this only asks. The result is still 0, and the user's
            // microphone stays closed until they open it.
            SetMute(at, *at.other, isMute);
            return 0;
        })
        .AnswerRecord<CONFCTRL_E_EVT_MUTE_ATTENDEE_RESULT>(result);
}

int oko_confctrl_set_auto_mute(uint32_t confHandle, uint32_t terminalType, uint32_t isMute) {
    return Request("set_auto_mute", confHandle, terminalType, isMute)
        .ByHost()
        .Do([=](Scene& at) {
            // The choice is between two settings of the conference: terminal type 1 sets the one
            // for hard terminals, any other value the general one. Microphones that are open now
            // are not changed.
            auto& status = at.conf.status;
            (terminalType == kHardTerminal ? status.isHardTerminalAutoMute : status.isAutoMute) = isMute;
            at.world.Touch(at.conf);
        })
        .Answer<CONFCTRL_E_EVT_SET_AUTOMUTE_RESULT>();
}

int oko_confctrl_refuse_open_mic(uint32_t confHandle, const char* participantId) {
    return Request("refuse_open_mic", confHandle, participantId)
        .About(participantId)
        .Do([](Scene& at) { Tell<CONFCTRL_E_EVT_REFUSE_OPEN_MIC>(*at.other, at.me.record.participantId); })
        .Answer<CONFCTRL_E_EVT_REFUSE_OPEN_MIC_RESULT>();
}

int oko_confctrl_invite_open_camera(uint32_t confHandle, const char* participantId, uint32_t isOpen) {
    return Request("invite_open_camera", confHandle, participantId, isOpen)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) {
            tagCONFCTRL_S_INVITE_OPEN_CAMERA invitation{};
            Put(invitation.inviteKind, "openCamera");
            // This id names who invites, not who is invited; the event already goes to the latter.
            // The camera state is not changed, because the client decides.
            Put(invitation.participantId, at.me.record.participantId);
            Tell<CONFCTRL_E_EVT_INVITE_OPEN_CAMERA>(*at.other, invitation, isOpen);
        })
        .Answer<CONFCTRL_E_EVT_INVITE_OPEN_CAMERA_RESULT>();
}

int oko_confctrl_refuse_open_camera(uint32_t confHandle, const char* participantId) {
    return Request("refuse_open_camera", confHandle, participantId)
        .About(participantId)
        .Do([](Scene& at) { Tell<CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA>(*at.other, at.me.record.participantId); })
        .Answer<CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA_RESULT>();
}

int oko_confctrl_ind_dev_status(uint32_t confHandle, uint32_t isMute, uint32_t isSelfOperation) {
    // The member and the caller are the same here, so SetMute writes the record directly and sends
    // no notification. This is how an unmute that a host asked for takes effect. The value
    // isSelfOperation does not change the outcome.
    return Request("ind_dev_status", confHandle, isMute, isSelfOperation)
        .Do([=](Scene& at) { SetMute(at, at.me, isMute); })
        .Accept();
}

int oko_confctrl_notice_camera_state(uint32_t confHandle, uint32_t deviceCameraState, uint32_t cameraState) {
    return Request("notice_camera_state", confHandle, deviceCameraState, cameraState)
        .Do([=](Scene& at) {
            // Does not use Report, because the request has two values. Only cameraState reaches
            // the record; deviceCameraState is passed to the request and goes no further.
            at.me.record.cameraState = static_cast<int32_t>(cameraState);
            at.world.Touch(at.me);
        })
        .Accept();
}

int oko_confctrl_set_music_mode(uint32_t confHandle, uint32_t enable) {
    return Report("set_music_mode", confHandle, &tagCONFCTRL_S_PARTICIPANT::isEnableMusicMode, enable);
}
int oko_confctrl_report_audio_state(uint32_t confHandle, uint32_t audioState) {
    return Report("report_audio_state", confHandle, &tagCONFCTRL_S_PARTICIPANT::audioState, audioState);
}
int oko_confctrl_report_telcall_state(uint32_t confHandle, uint32_t telCallStatus) {
    return Report("report_telcall_state", confHandle, &tagCONFCTRL_S_PARTICIPANT::telCallState,
                  telCallStatus);
}
int oko_confctrl_show_digital_man(uint32_t confHandle, uint32_t isShow) {
    return Report("show_digital_man", confHandle, &tagCONFCTRL_S_PARTICIPANT::showDigitalMan, isShow);
}
int oko_confctrl_report_client_record_status(uint32_t confHandle, uint32_t recordStatus) {
    return Request("report_client_record_status", confHandle, recordStatus)
        .Do([=](Scene& at) { at.world.SetLocalRecording(at.me, recordStatus); })
        .Accept();
}
int oko_confctrl_set_audio_record_state(uint32_t confHandle, uint32_t isOpen) {
    return Report("set_audio_record_state", confHandle, &tagCONFCTRL_S_PARTICIPANT::audioRecordState, isOpen);
}

int oko_confctrl_speaking_status(uint32_t confHandle, uint32_t isSpeaking) {
    // The client says only whether the user speaks, not how loudly, so speaking counts as 50 and
    // silence as 0.
    constexpr uint32_t kUsualVolume = 50;
    return Request("speaking_status", confHandle, isSpeaking)
        .Do([=](Scene& at) { at.world.SetSpeaking(at.me, isSpeaking ? kUsualVolume : 0); })
        .Accept();
}

int oko_confctrl_set_terminal_device_param(uint32_t confHandle,
                                           const tagCONFCTRL_S_TERMINAL_DEVICE_PARAM& param) {
    // There is no Do step: the request goes through the usual checks and nothing is stored.
    return Request("set_terminal_device_param", confHandle, param).Accept();
}

int oko_confctrl_echo_detection(const tagCONFCTRL_S_ECHO_DETECTION_PARAM& param) {
    std::vector<ParticipantId> causers;
    // The ids are copied at once because the array belongs to the caller. A null array gives an
    // empty list, whatever count says.
    for (uint32_t i = 0; param.echoParticipantIds && i < param.count; ++i) {
        causers.emplace_back(param.echoParticipantIds[i]);
    }
    return Request::OfUser("echo_detection", param).AcceptUser([causers](Access& world) {
        Meeting* conf = world.UsersMeeting();
        for (const ParticipantId& id : causers) {
            // Ids that match nobody are skipped, and without a meeting none match. Each
            // participant found is told their own id.
            if (Member* causer = conf ? conf->FindById(id) : nullptr)
                Tell<CONFCTRL_E_EVT_ECHO_DETECTION>(*causer, id);
        }
    });
}

int oko_confctrl_report_poor_network_quality(uint32_t confHandle, const CmsQualityReport& report) {
    return Request("report_poor_network_quality", confHandle, report)
        .Do([=](Scene& at) {
            // Kept in the member so that TellPoorNetworks can pass it on later. It must be set
            // first, because TellNetworkOf below reads it from there.
            at.me.network = report;
            ForAll(at.conf, [&](Member& member) {
                // The others are told of any report, a good one too, so that they also learn when
                // the network has recovered.
                if (&member != &at.me) TellNetworkOf(at.me, member);
            });
        })
        .Accept();
}
