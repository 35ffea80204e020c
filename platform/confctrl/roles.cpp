// Hosts and other roles, permissions, and what participants ask of each other.

#include "confctrl/breakouts.h"
#include "confctrl/languages.h"
#include "confctrl/people.h"
#include "oko_confctrl/attendee_operations.h"

using namespace confctrl;

namespace {

using Record = tagCONFCTRL_S_PARTICIPANT;

// This point has a field of its own in the record, hasLocalRecordPermission, so the functions
// below treat it apart from the other points.
constexpr uint32_t kLocalRecording = 1;  // a permission point
// The first field of the answer to an invitation to share: 3 for yes, 0 for no.
constexpr uint32_t kShareAccepted = 3;
constexpr uint32_t kShareRejected = 0;
// The first field of the custom message that AnnotationAnswer builds for clients that do not share
// over the media engine.
constexpr uint32_t kAnnotationAnswer = 1;
// The state that stands for a refusal. AnnotationAnswer compares the state with it, so the two
// ways of answering agree on what a refusal is.
constexpr uint32_t kAnnotationRefused = 4;

/// Sets a field to 1 for the participant named in the request, and to 0 for all others. Without `isSet`,
/// sets it to 0 for all. While it is 1, that participant watches the host who has made the request.
void SetForOne(Scene& at, uint32_t Record::*field, bool isSet) {
    constexpr uint32_t kChosenView = 2;
    // One pass over all participants both sets the new one and clears the one before. If the field
    // moves from A to B, A goes from 1 to 0 and loses the view, B goes from 0 to 1 and gets it,
    // and C stays at 0 and is left alone.
    ForAll(at.conf, [&](Member& member) {
        // The result is 0 or 1 even if the caller passes another nonzero number as the flag.
        const uint32_t value = isSet && &member == at.other;
        // The new value is stored and compared with the old one in one step. Participants whose
        // value stays the same return here, so their view is not reset and they are not touched.
        if (std::exchange(member.record.*field, value) == value) return;
        // A host can choose itself. Its field then becomes 1, but it gets no view, as it would be
        // watching itself.
        const bool isWatching = value && &member != &at.me;
        member.record.viewType = isWatching ? kChosenView : 0;
        Put(member.record.viewPid, isWatching ? at.me.record.participantId : "");
        at.world.Touch(member);
    });
}

// Unlike SetForOne, this touches the participant even if the value is the same as before. The
// pointer to a member lets one function serve several fields of the record.
void SetField(Scene& at, Member& member, uint32_t Record::*field, uint32_t value) {
    member.record.*field = value;
    at.world.Touch(member);
}

// Null gives a blank record, so PassHostRole can describe the old host without first checking
// whether there is one.
tagCONFCTRL_S_CHAIRMAN_INFO AsChairman(const Member* member) {
    tagCONFCTRL_S_CHAIRMAN_INFO info{};
    if (!member) return info;
    Put(info.name, member->record.name);
    Put(info.aliasCN, member->record.aliasCN);
    Put(info.aliasEN, member->record.aliasEN);
    Put(info.participantId, member->record.participantId);
    return info;
}

void PassHostRole(Scene& at, Member& newHost) {
    // Both records are filled before MakeHost runs. Afterwards, Host() would no longer name the
    // participant who gives the role away.
    const tagCONFCTRL_S_TRANSFER_CHAIRMAN transfer{AsChairman(at.conf.Host()), AsChairman(&newHost)};
    at.world.MakeHost(newHost);
    // The notice goes to the whole conference, old and new host included. The breakout plan then
    // goes to the new host alone.
    ForAll(at.conf, [&](Member& member) { Tell<CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_NOTIFY>(member, transfer); });
    TellBreakoutPlan(at.world, newHost);
}

/// Tells all other hosts which participant asks.
template <uint32_t notification>
void TellOtherHosts(Scene& at) {
    ForHosts(at.conf, [&](Member& host) {
        // A host may ask, too, but is not told of its own request.
        if (&host != &at.me) Tell<notification>(host, at.me.record.participantId);
    });
}

/// A participant asks the hosts for something.
template <uint32_t answer, uint32_t notification>
int AskHosts(std::string_view operation, uint32_t confHandle) {
    // ByHost is not called here, as the asker need not be a host. The notification goes to the
    // other hosts, while the answer event only tells the asker how the request itself went. What a
    // host decides comes later, through AnswerAsker.
    Request request(operation, confHandle);
    request.Do(TellOtherHosts<notification>);
    return request.Answer<answer>();
}

/// The same for a recording. If the conference does not allow it (`isPossible`), another event answers.
template <uint32_t answer, uint32_t refusal, uint32_t notification>
int AskToRecord(std::string_view operation, uint32_t confHandle,
                bool (*isPossible)(const tagCONFCTRL_S_CONF_STATUS&)) {
    return Request(operation, confHandle)
        .Do([=](Scene& at) -> uint32_t {
            // This comes before the hosts are told, so they do not see a request that the
            // conference cannot grant.
            if (!isPossible(at.conf.status)) return sim::kNoPermission;
            TellOtherHosts<notification>(at);
            return 0;
        })
        .Send([](Scene*, const Request::Outcome& outcome) {
            // The result code alone picks the event: kNoPermission leads to the refusal, and
            // success or another error to the usual answer. A new check in the step above that
            // returns kNoPermission would therefore also be answered with the refusal event.
            outcome.result == sim::kNoPermission ? outcome.Give<refusal>() : outcome.Give<answer>();
        });
}

/// A host answers. The participant who asked is told which host has answered. If the host agrees, `grant`
/// does what the participant asked for.
template <uint32_t answer, uint32_t notification, class Grant>
int AnswerAsker(std::string_view operation, uint32_t confHandle,
                const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& param, Grant grant) {
    Request request(operation, confHandle, param);
    // About makes the asker `at.other`, while `at.me` is the host who answers. The flag and
    // `grant` are captured by value, so the work does not depend on the caller's parameters still
    // being there.
    request.ByHost().About(param.participantId).Do([isAccept = param.isAccept, grant](Scene& at) {
        // The grant comes before the notice, so the asker already has what was asked for when told
        // of it. After a refusal nothing changes, and the asker only gets the notice with a flag
        // of 0.
        if (isAccept) grant(at);
        Tell<notification>(*at.other, at.me.record.participantId, isAccept);
    });
    return request.Answer<answer>();
}

}  // namespace

// ---- What all participants see ----

int oko_confctrl_broadcast_attendee(uint32_t confHandle, const char* participantId, uint32_t isBroadcast) {
    Request request("broadcast_attendee", confHandle, participantId, isBroadcast);
    // Cancelling also names a participant, but SetForOne then clears the field for all, whoever is
    // named.
    request.ByHost().About(participantId).Do([=](Scene& at) {
        SetForOne(at, &Record::isBroadcasted, isBroadcast);
    });
    // Both directions do the same work. Only the event that reports the result differs.
    return isBroadcast ? request.Answer<CONFCTRL_E_EVT_BROADCAST_ATTENDEE_RESULT>()
                       : request.Answer<CONFCTRL_E_EVT_CANCEL_BROADCAST_ATTENDEE_RESULT>();
}

// Works like oko_confctrl_broadcast_attendee, but on a field of its own, so the two can name
// different participants at the same time. The fields for the view are shared by both.
int oko_confctrl_broadcast_aux_pic(uint32_t confHandle, const char* participantId, uint32_t isBroadcast) {
    Request request("broadcast_aux_pic", confHandle, participantId, isBroadcast);
    request.ByHost().About(participantId).Do([=](Scene& at) {
        SetForOne(at, &Record::isBroadcastedAuxPic, isBroadcast);
    });
    return isBroadcast ? request.Answer<CONFCTRL_E_EVT_BROADCAST_AUX_PIC_RESULT>()
                       : request.Answer<CONFCTRL_E_EVT_CANCEL_BROADCAST_AUX_PIC_RESULT>();
}

// ---- The host, and other roles ----

int oko_confctrl_request_chairman(uint32_t confHandle, const char* chairmanPwd, const char* participantId) {
    return Request("request_chairman", confHandle, chairmanPwd, participantId)
        .Do([password = std::string(chairmanPwd ? chairmanPwd : "")](Scene& at) -> uint32_t {
            // The place is checked first, so a participant who is not inside gets the same result
            // whether the password is right or wrong.
            if (at.me.place != sim::Place::Inside) return sim::kNoPermission;
            if (at.conf.info.hostPassword != password) return sim::kWrongPassword;
            // The role goes to the participant who makes the request. The id passed in does not
            // change that.
            PassHostRole(at, at.me);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_REQ_CHAIRMAN_RESULT>();
}

int oko_confctrl_release_chairman(uint32_t confHandle, const char* participantId) {
    return Request("release_chairman", confHandle, participantId)
        .Do([](Scene& at) -> uint32_t {
            // No successor is named here: the host becomes an attendee, and PassHostRole with its
            // notice to all is not used.
            if (!at.me.IsHost()) return sim::kNoPermission;
            at.me.record.role = static_cast<int32_t>(sim::Role::Attendee);
            // This only marks the record. Whether the role can really be taken back is decided in
            // oko_confctrl_retrieve_chairman, by isHostByRight and the place.
            at.me.record.hasRetrieveHostPermission = 1;
            at.world.Touch(at.me);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_REALSE_CHAIRMAN_RESULT>();
}

/// For a participant who has been the host before.
int oko_confctrl_retrieve_chairman(uint32_t confHandle, const char* participantId) {
    return Request("retrieve_chairman", confHandle, participantId)
        .Do([](Scene& at) -> uint32_t {
            // No password is compared here, unlike in oko_confctrl_request_chairman: isHostByRight
            // takes its place. The participant must be inside again before the role can come back.
            if (!at.me.isHostByRight || at.me.place != sim::Place::Inside) return sim::kNoPermission;
            PassHostRole(at, at.me);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_RETRIEVE_CHAIRMAN_RESULT>();
}

int oko_confctrl_transfer_chairman(uint32_t confHandle, const char* participantId) {
    return Request("transfer_chairman", confHandle, participantId)
        .About(participantId)
        .Do([](Scene& at) -> uint32_t {
            if (!at.me.IsHost()) return sim::kNoPermission;
            // A participant who is known but not inside cannot become the host. Both checks come
            // before the first write, so a refused transfer changes neither of the two.
            if (at.other->place != sim::Place::Inside) return sim::kNoSuchParticipant;
            at.me.record.hasRetrieveHostPermission = 1;
            PassHostRole(at, *at.other);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_RESULT>();
}

int oko_confctrl_set_cohost(uint32_t confHandle, const char* participantId, uint32_t isSet) {
    // The record is filled from the arguments before the request runs, so the answer names the
    // participant and the wanted state, not what the work has found.
    tagCONFCTRL_S_SET_COHOST_RESULT result{isSet, {}};
    Put(result.participantId, participantId);
    return Request("set_cohost", confHandle, participantId, isSet)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) {
            SetField(at, *at.other, &Record::isCohost, isSet);
            // Only a new cohost gets the breakout plan, and only after the record says that this
            // participant is one. Taking the role away sends none.
            if (isSet) TellBreakoutPlan(at.world, *at.other);
        })
        .AnswerRecord<CONFCTRL_E_EVT_SET_COHOST_RESULT>(result);
}

int oko_confctrl_switch_role_by_chairman(uint32_t confHandle, const tagCONFCTRL_S_SWITCH_ROLE_PARAM& param) {
    return Request("switch_role_by_chairman", confHandle, param)
        .ByHost()
        .About(param.participantId)
        .Do([role = param.confRole](Scene& at) -> uint32_t {
            // The host has to pass this role on before getting another one.
            constexpr auto kHost = static_cast<uint32_t>(sim::Role::Host);
            // Audience counts as the highest role. A role added after it in sim::Role would be
            // refused below until this bound is raised.
            constexpr auto kLast = static_cast<uint32_t>(sim::Role::Audience);
            if (role > kLast || at.other->IsHost()) return sim::kNoPermission;
            // The participant is told before the role is written. A request refused above sends no
            // such event.
            Tell<CONFCTRL_E_EVT_SWITCH_ROLE>(*at.other, {}, role);
            // Becoming the host goes through MakeHost as in PassHostRole, but without the transfer
            // notice to all and without the breakout plan.
            if (role == kHost) at.world.MakeHost(*at.other);
            at.other->record.role = static_cast<int32_t>(role);
            at.other->isSpeakable = false;  // a right of the audience, which has to be given again each time
            // The role has to be written before this, as the question is whether the participant
            // belongs to the audience now. Work as an interpreter, and the confirmation of it, do
            // not survive that move.
            if (at.other->IsAudience()) at.other->record.isInterpreter = at.other->record.hasConfirm = 0;
            if (at.other->IsAudience() && !at.other->isUser) {  // the user's client ends its shares by itself
                // A simulated participant has no client that would do it, so the share and the
                // whiteboard are ended here.
                at.other->record.isSharing = 0;
                at.world.StopWhiteBoard(*at.other);
            }
            at.world.Touch(*at.other);
            return 0;
        })
        .AnswerRecord<CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT>(param);
}

int oko_confctrl_allow_audience_speak(uint32_t confHandle, const char* participantId, uint32_t isAllow) {
    return Request("allow_audience_speak", confHandle, participantId, isAllow)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) {
            // oko_confctrl_switch_role_by_chairman resets this flag with each change of role, so
            // the right lasts only while the role does.
            at.other->isSpeakable = isAllow;
            // Taking the right away also mutes. Giving it does not unmute: someone muted before
            // stays muted until something else changes that.
            if (!isAllow) at.other->record.isMute = 1;
            at.world.Touch(*at.other);
        })
        .Answer<CONFCTRL_E_EVT_ALLOW_AUDIENCE_SPEAK_RESULT>(isAllow);
}

// ---- Permissions ----

int oko_confctrl_grant_attendee_permission(uint32_t confHandle, const char* participantId,
                                           const tagCONFCTRL_S_PERMISSION_POINT_LIST& points,
                                           uint32_t operation) {
    const auto wanted = Entries(points.permissionPoints, points.count);
    return Request("grant_attendee_permission", confHandle, participantId, wanted, operation)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) {
            for (const uint32_t point : wanted) {
                // Local recording is kept in two places: in this field, and as the lowest bit of
                // the mask below. Both are written in the same pass so that they agree.
                if (point == kLocalRecording) at.other->record.hasLocalRecordPermission = operation;
                // The mask has room for points 1 to 32. For 0 or 33 the shift below would be
                // undefined, so such points are passed over while the rest of the list still
                // counts.
                if (point == 0 || point > 32) continue;
                // Point 1 gives 1, point 3 gives 4, and point 32 gives the highest bit.
                const uint32_t bit = 1u << (point - 1);
                // Despite this name, it holds the permissions that the participant has.
                uint32_t& held = at.other->record.forbidden;
                // With 5 held, which is points 1 and 3, granting point 2 gives 7, and then
                // withdrawing point 3 gives 3. Granting a point twice changes nothing.
                held = operation ? held | bit : held & ~bit;
            }
            // Once after the loop, so a list of several points counts as one change.
            at.world.Touch(*at.other);
        })
        .Answer<CONFCTRL_E_EVT_GRANT_ATTENDEE_PERMISSION_RESULT>();
}

int oko_confctrl_request_permission(uint32_t confHandle, uint32_t permissionPoint) {
    return Request("request_permission", confHandle, permissionPoint)
        .Do([=](Scene& at) {
            // All hosts are told, even the asker if that is a host; TellOtherHosts would leave the
            // asker out. The point goes along, so that a host can send it back with the answer.
            ForHosts(at.conf, [&](Member& host) {
                Tell<CONFCTRL_E_EVT_REQUEST_PERMISSION_NOTIFY>(host, at.me.record.participantId,
                                                               permissionPoint);
            });
        })
        .Answer<CONFCTRL_E_EVT_REQUEST_PERMISSION_RESULT>();
}

int oko_confctrl_answer_permission_request(uint32_t confHandle,
                                           const tagCONFCTRL_S_PERMISSION_ANSWER_PARAM& answer) {
    return Request("answer_permission_request", confHandle, answer)
        .ByHost()
        .About(answer.participantId)
        .Do([point = answer.permissionPoint, isAccept = answer.answer](Scene& at) {
            // Only consent to local recording changes the record. For other points the answer is
            // just passed on, and a refusal does not withdraw a permission given earlier.
            if (point == kLocalRecording && isAccept)
                SetField(at, *at.other, &Record::hasLocalRecordPermission, 1);
            Tell<CONFCTRL_E_EVT_ANSWER_PERMISSION_NOTIFY>(*at.other, at.me.record.participantId, point,
                                                          isAccept);
        })
        .Answer<CONFCTRL_E_EVT_ANSWER_PERMISSION_RESULT>(answer.permissionPoint);
}

int oko_confctrl_allow_attendee_record(uint32_t confHandle, const char* participantId, uint32_t isAllow) {
    tagCONFCTRL_S_ALLOW_RECORD_RESULT result{{}, isAllow};
    Put(result.participantId, participantId);
    // A host can call this without having been asked. It gives or withdraws the permission, and no
    // separate event goes to the participant as it does in AnswerAsker.
    return Request("allow_attendee_record", confHandle, participantId, isAllow)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) { SetField(at, *at.other, &Record::hasLocalRecordPermission, isAllow); })
        .AnswerRecord<CONFCTRL_E_EVT_ALLOW_ATTENDEE_RECORD_RESULT>(result);
}

int oko_confctrl_request_local_record_permission(uint32_t confHandle) {
    return AskToRecord<CONFCTRL_E_EVT_REQUEST_LOCAL_RECORD_PERMISSION,
                       CONFCTRL_E_EVT_REQUEST_LOCAL_RECORD_PERMISSION_PARAM_RESULT,
                       CONFCTRL_E_EVT_HANDLE_REQUEST_LOCAL_RECORD_PERMISSION>(
        "request_local_record_permission", confHandle,
        [](const auto& status) { return status.supportLocalRecord != 0; });
}
int oko_confctrl_request_start_cloud_record(uint32_t confHandle) {
    // For cloud recording, isSupportAiRecord is the status field that decides whether hosts are
    // asked at all.
    return AskToRecord<CONFCTRL_E_EVT_REQUEST_START_CLOUD_RECORD,
                       CONFCTRL_E_EVT_REQUEST_START_CLOUD_RECORD_PARAM_RESULT,
                       CONFCTRL_E_EVT_HANDLE_REQUEST_START_CLOUD_RECORD>(
        "request_start_cloud_record", confHandle,
        [](const auto& status) { return status.isSupportAiRecord != 0; });
}
int oko_confctrl_request_invite_intelligent_assistant(uint32_t confHandle) {
    // No status field is checked here, so this needs no refusal event and uses the simpler
    // AskHosts.
    return AskHosts<CONFCTRL_E_EVT_REQUEST_INVITE_INTELLIGENT_ASSISTANT_RESULT,
                    CONFCTRL_E_EVT_HANDLE_REQUEST_INVITE_INTELLIGENT_ASSISTANT>(
        "request_invite_intelligent_assistant", confHandle);
}

int oko_confctrl_answer_local_record_permission_request(uint32_t confHandle,
                                                        const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer) {
    return AnswerAsker<CONFCTRL_E_EVT_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST,
                       CONFCTRL_E_EVT_HANDLE_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST>(
        "answer_local_record_permission_request", confHandle, answer,
        [](Scene& at) { SetField(at, *at.other, &Record::hasLocalRecordPermission, 1); });
}
int oko_confctrl_answer_start_cloud_record_request(uint32_t confHandle,
                                                   const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer) {
    // This grant changes the conference and not the asker, so the conference is what gets touched.
    return AnswerAsker<CONFCTRL_E_EVT_ANSWER_START_CLOUD_RECORD_REQUEST,
                       CONFCTRL_E_EVT_HANDLE_ANSWER_START_CLOUD_RECORD_REQUEST>(
        "answer_start_cloud_record_request", confHandle, answer, [](Scene& at) {
            at.conf.status.cloudRecordState = at.conf.status.cloudRecordOccurred = 1;
            at.world.Touch(at.conf);
        });
}
int oko_confctrl_answer_invite_intelligent_assistant_request(
    uint32_t confHandle, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer) {
    // InviteAssistant is itself the grant, so it runs only if the host agrees.
    return AnswerAsker<CONFCTRL_E_EVT_ANSWER_INVITE_INTELLIGNET_ASSISTANT_REQUEST,
                       CONFCTRL_E_EVT_HANDLE_INVITE_INTELLIGNET_ASSISTANT_REQUEST>(
        "answer_invite_intelligent_assistant_request", confHandle, answer, InviteAssistant);
}

// ---- Sharing and annotation ----

int oko_confctrl_invite_share(uint32_t confHandle, uint32_t isShare, const char* participantId) {
    tagCONFCTRL_S_INVITE_SHARE_INFO result{isShare, {}};
    Put(result.participantId, participantId);
    return Request("invite_share", confHandle, isShare, participantId)
        .ByHost()
        .About(participantId)
        .Do([=](Scene& at) {
            // The handle is kept instead of a pointer, as the host may be gone when
            // oko_confctrl_answer_share looks it up. A later invitation replaces it, so only the
            // host who invited last gets the answer.
            at.other->invitedBy = at.me.handle;
            SetField(at, *at.other, &Record::isInviteShare, isShare);
            // The same type is used in both directions: `result` tells the host who was invited,
            // and this one tells the participant who invites.
            tagCONFCTRL_S_INVITE_SHARE_INFO invitation{isShare, {}};
            Put(invitation.participantId, at.me.record.participantId);
            Tell<CONFCTRL_E_EVT_INIVTE_SHARE>(*at.other, invitation);
        })
        .AnswerRecord<CONFCTRL_E_EVT_INIVTE_SHARE_RESULT>(result);
}

int oko_confctrl_answer_share(uint32_t confHandle, uint32_t isAccept, uint32_t rejectReason) {
    return Request("answer_share", confHandle, isAccept, rejectReason)
        .AnswerWith<CONFCTRL_E_EVT_ANSWER_SHARE_RESULT>([=](Scene& at, auto& result) -> uint32_t {
            // Reading the inviter also clears it, so one invitation is answered once: a second
            // answer looks for handle 0. If the host cannot be found, nobody is told and the
            // request fails.
            Member* inviter = at.world.FindMember(std::exchange(at.me.invitedBy, 0));
            if (!inviter) return sim::kNoSuchEntry;
            result.isShare = isAccept;
            Put(result.participantId, inviter->record.participantId);
            // The reason is passed on as it came, even with an acceptance.
            tagCONFCTRL_S_ANSWER_SHARE_INFO answer{
                isAccept ? kShareAccepted : kShareRejected, rejectReason, {}};
            Put(answer.participantId, at.me.record.participantId);
            Tell<CONFCTRL_E_EVT_ANSWER_SHARE>(*inviter, answer);
            return 0;
        });
}

/// The answer to a participant who has asked to annotate. A client that shares over the media engine is told
/// `state` itself. Other clients are only told whether it is a refusal.
static Event AnnotationAnswer(const Member& asker, const Member& sharer, uint32_t state) {
    // The asker's record decides, not the sharer's, because it is the asker's client that has to
    // understand the event.
    if (asker.record.isCollaborator) {
        using Answer = OkoEvent<CONFCTRL_E_EVT_RESPONSE_ANNOTATION_NOTIFY>;
        return MakeEvent<CONFCTRL_E_EVT_RESPONSE_ANNOTATION_NOTIFY>(
            PlaceEventParams(Answer::kParams, asker.handle, 0, state), sharer.record.participantId);
    }
    using Answer = OkoEvent<CONFCTRL_E_EVT_CUSTOM_TRANS>;
    tagCONFCTRL_S_CUSTOM_TRANS answer{kAnnotationAnswer, {}};
    Put(answer.participantId, sharer.record.participantId);
    // State 4 becomes 1, and any other state becomes 0.
    return MakeEvent<CONFCTRL_E_EVT_CUSTOM_TRANS>(
        PlaceEventParams(Answer::kParams, asker.handle, 0, state == kAnnotationRefused), answer);
}

/// A participant asks to draw on the share of another one. Simulated participants always allow the user to do
/// so, unless a test lets the request fail.
int oko_confctrl_request_annotation(uint32_t confHandle, const char* participantId) {
    const ParticipantId sharerId(participantId ? participantId : "");
    return Request("request_annotation", confHandle, participantId)
        .SendOutside([sharerId](Access& world, const Request::Outcome& outcome) {
            // Both are looked up again by handle and id when the answer is due, as either may have
            // left since the request.
            Member* asker = world.FindMember(outcome.handle);
            Member* sharer = asker ? asker->meeting->FindById(sharerId) : nullptr;
            if (!sharer || outcome.result == sim::kNoAnswer) return;
            Tell<CONFCTRL_E_EVT_HANDLE_REQUEST_ANNOTATION>(*sharer, asker->record.participantId,
                                                           sharer->record.isCollaborator);
            // If the asker is simulated, the sharer has been told and nothing more happens here;
            // the reply comes through oko_confctrl_resopnse_annotation. If a test drops the
            // answer, this returns before annotating is switched on, so the world does not show
            // something the user was never told.
            if (!asker->isUser || outcome.fate.answers == 0) return;
            const bool isAllowed = outcome.result == 0 && sharer->record.isSharing;
            // Annotating starts before the answer is given, so the world already agrees with it
            // when the user hears of it.
            if (isAllowed) world.SetAnnotating(*sharer, true);
            outcome.Give(AnnotationAnswer(*asker, *sharer, isAllowed ? 0 : kAnnotationRefused));
        });
}

int oko_confctrl_resopnse_annotation(uint32_t confHandle, uint32_t state, const char* participantId) {
    return Request("resopnse_annotation", confHandle, state, participantId)
        .About(participantId)
        .Do([=](Scene& at) { Tell(*at.other, AnnotationAnswer(*at.other, at.me, state)); })
        .Accept();
}
