/*
 * Carries requests for permission, and the answers to them, between the application, the server
 * and the other participants. A call from the application goes to the oko library and returns just
 * the result of sending; the server's verdict comes later as a message, which the tables below
 * route to a handler. Handlers translate participant ids into the user ids that the application
 * knows and then report by callback or UI message. A participant's request that arrives before the
 * list of participants is put off in CurrentWishes, while m_askedPoints remembers which permission
 * point each open request was for.
 */
#include "conffactory/Permissions.h"

#include <functional>

#include "confctrl/CallConfController.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/ConfRequests.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/record.h"
#include "qvo/notifications.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/permissions.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

// In usage events: a participant's action, or its result.
constexpr int32_t kAction = 1;
// With this kind the server's later verdict is recorded, whereas kAction marks the moment when
// something was asked or answered.
constexpr int32_t kResult = 2;
constexpr char kLocalRecordRequest[] = "ut_event_sdk_request_local_record_permission";
constexpr char kCloudRecordRequest[] = "ut_event_sdk_request_start_cloud_record";
constexpr char kLocalRecordAnswer[] = "ut_event_sdk_answer_local_record_permission_request";
constexpr char kCloudRecordAnswer[] = "ut_event_sdk_answer_start_cloud_record_request";

enum AnnotationState : uint32_t {
    // These states are what the application is told about an annotation. The refusal is also sent
    // to the participant who asked.
    kAnnotationAllowed = 3,
    kAnnotationRefused = 4,
    kAnnotationWithoutShare = 6,
};
constexpr uint32_t kShareAccepted = 3;

// Returns 0 for a participant who is not known. TellOfAsker and the handlers of participants'
// answers test for that before they tell the application.
uint32_t UserIdOf(const std::string& participantId) {
    LOG(Info) << "pid = " << participantId;
    return ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(participantId));
}

/// Tells the application which participant asks the user for something. Before the first list of
/// participants, the participant has no userId, so the report waits for the list.
void TellOfAsker(const std::string& asker, const std::function<void(uint32_t userId)>& tell) {
    if (const uint32_t userId = UserIdOf(asker)) return tell(userId);
    const ConfInfoRecord* conf = CurrentConf();
    // With a conference record, the list is still to come until m_hasRecvPartInfo is set. Without
    // a record, it can come only if a conference is expected.
    const bool isListToCome = conf ? !conf->m_hasRecvPartInfo : CallConfController::IsConfExpected();
    if (!isListToCome) return;  // the user may have left, and may not be the host next time
    // The copies in the lambda outlive the message. The second call runs through the same checks,
    // so an asker who is still unknown once the list has been received is dropped and not put off
    // for ever.
    CurrentWishes().tellOnceListed.push_back([=] { TellOfAsker(asker, tell); });
}
// For callbacks that need nothing but the user: builds the record from the userId. The record
// lives only during the call, so the callback must not keep the pointer.
template <class Request>
void TellOfAsker(const std::string& asker, void (*report)(const Request*)) {
    TellOfAsker(asker, [report](uint32_t userId) {
        const Request request{userId};
        report(&request);
    });
}

/// The participant who allows the annotation may have stopped sharing.
uint32_t PresentAnnotationState(uint32_t state, uint32_t sharerId) {
    tagQvoMemberInfo sharer{};
    // A participant who cannot be looked up counts as not sharing.
    const bool isSharing = GetMemberOrAudienceInfo(sharerId, &sharer) && sharer.isSharing;
    // Only a permission is changed. State 3 becomes 6 if the sharer has stopped, while a refusal,
    // 4, stays 4 either way.
    return state == kAnnotationAllowed && !isSharing ? kAnnotationWithoutShare : state;
}

}  // namespace

// These messages pass through IsWanted before a handler sees them. The recording requests have two
// result events each, and the two carry the result in different parameters, so they need separate
// handlers.
const MsgRow<Permissions> Permissions::kRows[] = {
    {CONFCTRL_E_EVT_REQUEST_LOCAL_RECORD_PERMISSION, &Permissions::OnRequestLocalRecordPermissionResult},
    {CONFCTRL_E_EVT_REQUEST_LOCAL_RECORD_PERMISSION_PARAM_RESULT,
     &Permissions::OnRequestLocalRecordPermissionParamResult},
    {CONFCTRL_E_EVT_REQUEST_START_CLOUD_RECORD, &Permissions::OnRequestStartCloudRecordResult},
    {CONFCTRL_E_EVT_REQUEST_START_CLOUD_RECORD_PARAM_RESULT,
     &Permissions::OnRequestStartCloudRecordParamResult},
    {CONFCTRL_E_EVT_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST,
     &Permissions::OnAnswerLocalRecordPermissionRequestResult},
    {CONFCTRL_E_EVT_ANSWER_START_CLOUD_RECORD_REQUEST, &Permissions::OnAnswerStartCloudRecordRequestResult},
    {CONFCTRL_E_EVT_ANSWER_INVITE_INTELLIGNET_ASSISTANT_REQUEST,
     &Permissions::OnAnswerInviteIntelligentAssistantRequestResult},
    {CONFCTRL_E_EVT_INVITE_INTELLIGENT_ASSISTANT_RESULT,
     &Permissions::HandleInviteIntelligentAssistantResult},
    {CONFCTRL_E_EVT_OPERATE_INTELLIGENT_ASSISTANT_RESULT,
     &Permissions::HandleOperateIntelligentAssistantResult},
    {CONFCTRL_E_EVT_REQUEST_INVITE_INTELLIGENT_ASSISTANT_RESULT,
     &Permissions::HandleRequestInviteIntelligentAssistantResult},
    {CONFCTRL_E_EVT_HANDLE_REQUEST_LOCAL_RECORD_PERMISSION, &Permissions::OnRecvLocalRecordPermissionRequest},
    {CONFCTRL_E_EVT_HANDLE_REQUEST_START_CLOUD_RECORD, &Permissions::OnRecvStartCloudRecordRequest},
    {CONFCTRL_E_EVT_HANDLE_REQUEST_INVITE_INTELLIGENT_ASSISTANT,
     &Permissions::OnRecvInviteIntelligentAssistantRequest},
    {CONFCTRL_E_EVT_HANDLE_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST,
     &Permissions::OnRecvAnswerLocalRecordPermissionReqeust},
    {CONFCTRL_E_EVT_HANDLE_ANSWER_START_CLOUD_RECORD_REQUEST,
     &Permissions::OnRecvAnswerStartCloudRecordReqeust},
    {CONFCTRL_E_EVT_HANDLE_INVITE_INTELLIGNET_ASSISTANT_REQUEST,
     &Permissions::OnRecvAnswerInviteIntelligentAssistantRequestResult},
    {CONFCTRL_E_EVT_ANSWER_PERMISSION_RESULT, &Permissions::HandleAnswerPermission},
    {CONFCTRL_E_EVT_REQUEST_PERMISSION_NOTIFY, &Permissions::HandleRequestPermissionNotify},
    {CONFCTRL_E_EVT_ANSWER_PERMISSION_NOTIFY, &Permissions::HandleAnswerPermissionNotify},
    {CONFCTRL_E_EVT_INIVTE_SHARE, &Permissions::OnInviteShareNotify},
    {CONFCTRL_E_EVT_ANSWER_SHARE, &Permissions::OnAnswerShareNotify},
    {CONFCTRL_E_EVT_HANDLE_REQUEST_ANNOTATION, &Permissions::OnRecvRequestAnnotationResult},
    {CONFCTRL_E_EVT_CUSTOM_TRANS, &Permissions::OnRequestAnnotationResult},
    {CONFCTRL_E_EVT_RESPONSE_ANNOTATION_NOTIFY, &Permissions::OnResponseAnnotationNotify},
};

// This event is kept out of kRows because its handler has to tick off the open request even if the
// message is no longer wanted. It therefore calls IsWanted itself, after Take.
const MsgRow<Permissions> Permissions::kAskedRows[] = {
    {CONFCTRL_E_EVT_REQUEST_PERMISSION_RESULT, &Permissions::HandleRequestPermission},
};

Permissions::Permissions()
    : m_askedPoints(*this, kAskedRows), m_messages(*this, kRows, CK_MSG_MODULE_OKO, &Permissions::IsWanted) {}

bool Permissions::IsWanted(const OkoMsgData& msg) const {
    // One of the two is enough: an answer that is still to be told passes even if it does not
    // belong to the present conference.
    return IsAnswerToTell(msg) || MayBeAbout(msg, GetConfFactory()->GetConfHandle());
}

// ---- The user asks ----

tagSDKERR Permissions::RequestLocalRecordPermission() {
    return ConfRequests::Note<CONFCTRL_E_EVT_REQUEST_LOCAL_RECORD_PERMISSION_PARAM_RESULT>(RequestRecord(
        oko_confctrl_request_local_record_permission, UtEventNotify::AddUtEventRequestLocalRecordPermission));
}

tagSDKERR Permissions::RequestStartCloudRecord() {
    return ConfRequests::Note<CONFCTRL_E_EVT_REQUEST_START_CLOUD_RECORD_PARAM_RESULT>(RequestRecord(
        oko_confctrl_request_start_cloud_record, UtEventNotify::AddUtEventRequestStartCloudRecord));
}

// The common part of both recording requests, which differ only in the library function and the
// usage event. The return value says whether the request was sent; the host's decision comes later
// as a message.
tagSDKERR Permissions::RequestRecord(int (*request)(uint32_t confHandle), UtPermissionEvent event) {
    // A conference without a handle counts as none, because the library is addressed by the
    // handle.
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !conf->confHandle) {
        LOG(Error) << "m_pConf is nullptr:";
        return SDKERR_CONF_NOT_EXIST;
    }
    const int result = request(conf->confHandle);
    const std::string sharer = GetSharingParticipantParam().participantId;
    LOG(Info) << "m_pConf->GetConfMemMgr()->GetSharingParticipantParam().participantId = " << sharer;
    // The event is recorded for failed requests too, with their result.
    event(result, kAction, SelfPid(), sharer);
    return static_cast<tagSDKERR>(result);
}

/// Reports the server's result for a request or an answer.
void Permissions::ReportRecordRequest(uint32_t result, const char* event) {
    // Without a conference only the usage event is left out. The callers that inform the
    // application do so regardless.
    if (CurrentConf())
        UtEventNotify::AddUtEventRecordRequestInteract(static_cast<int32_t>(result), kResult, event);
}

void Permissions::OnRequestLocalRecordPermissionResult(const OkoMsgData& msg) {
    // In this event the result is in param2. In the matching PARAM_RESULT event below it is in
    // param1, so the two handlers cannot be merged as they stand.
    ReportRecordRequest(msg.param2, kLocalRecordRequest);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_REQUEST_LOCAL_RECORD_PERMISSION_RESULT, static_cast<int>(msg.param2));
}
void Permissions::OnRequestLocalRecordPermissionParamResult(const OkoMsgData& msg) {
    ReportRecordRequest(msg.param1, kLocalRecordRequest);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_REQUEST_LOCAL_RECORD_PERMISSION_RESULT, static_cast<int>(msg.param1));
}
void Permissions::OnRequestStartCloudRecordResult(const OkoMsgData& msg) {
    // As with local recording, the plain event has its result in param2 and the PARAM_RESULT event
    // in param1.
    ReportRecordRequest(msg.param2, kCloudRecordRequest);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_REQUEST_STAET_CLOUD_RECORD_RESULT, static_cast<int>(msg.param2));
}
void Permissions::OnRequestStartCloudRecordParamResult(const OkoMsgData& msg) {
    ReportRecordRequest(msg.param1, kCloudRecordRequest);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_REQUEST_STAET_CLOUD_RECORD_RESULT, static_cast<int>(msg.param1));
}
void Permissions::OnAnswerLocalRecordPermissionRequestResult(const OkoMsgData& msg) {
    // The outcome of the user's own answer goes into the usage events only; the application is not
    // told.
    ReportRecordRequest(msg.param2, kLocalRecordAnswer);
}
void Permissions::OnAnswerStartCloudRecordRequestResult(const OkoMsgData& msg) {
    ReportRecordRequest(msg.param2, kCloudRecordAnswer);
}
void Permissions::OnAnswerInviteIntelligentAssistantRequestResult(const OkoMsgData&) {}

void Permissions::HandleInviteIntelligentAssistantResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnInviteIntelligentAssistantResult(static_cast<int>(msg.param2));
}
void Permissions::HandleOperateIntelligentAssistantResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnOperateIntelligentAssistantResult(static_cast<int>(msg.param2));
}
void Permissions::HandleRequestInviteIntelligentAssistantResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnRequestInviteIntelligentAssistantResult(static_cast<int>(msg.param2));
}

// ---- The user answers ----

tagSDKERR Permissions::AnswerStartCloudRecordRequest(const tagQvoAnswerParam* answer) {
    return Answer(answer, "answer start cloud record request with no answerParam",
                  oko_confctrl_answer_start_cloud_record_request,
                  UtEventNotify::AddUtEventAnswerStartCloudRecordRequest);
}

tagSDKERR Permissions::AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* answer) {
    return Answer(answer, "answer local record permission request with no answerParam",
                  oko_confctrl_answer_local_record_permission_request,
                  UtEventNotify::AddUtEventAnswerLocalRecordPermissionRequest);
}

tagSDKERR Permissions::AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam* answer) {
    // This answer has no usage event, which Answer allows for by testing the pointer.
    return Answer(answer, " no answerParam", oko_confctrl_answer_invite_intelligent_assistant_request,
                  nullptr);
}

// The common part of the three answers. The conference is checked before the argument, so a null
// answer outside a conference gives SDKERR_CONF_NOT_EXIST and not SDKERR_INVALID_ARGUMENT.
tagSDKERR Permissions::Answer(const tagQvoAnswerParam* answer, const char* noAnswerText, OkoAnswer send,
                              UtPermissionEvent event) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !conf->confHandle) {
        LOG(Error) << "m_pConf is nullptr:";
        return SDKERR_CONF_NOT_EXIST;
    }
    if (!answer) {
        LOG(Error) << noAnswerText;
        return SDKERR_INVALID_ARGUMENT;
    }
    // The application names the asker by userId, but the request carries the participant id. The
    // asker may have left since, and then there is nobody to answer.
    const ParticipantId asker = ParticipantUserHelper::GetInstance().GetPidByUserId(answer->userId);
    if (asker.empty()) {
        LOG(Error) << "can not find pid with userid " << answer->userId;
        return SDKERR_INVALID_ARGUMENT;
    }
    tagCONFCTRL_S_ANSWER_REQUEST_PARAM request{};
    CopyText(request.participantId, asker);
    // Any nonzero value from the application counts as acceptance.
    request.isAccept = answer->isAccept != 0;
    const int result = send(conf->confHandle, request);
    if (event) {
        event(result, kAction, SelfPid(), asker);
        LOG(Info) << "pid = " << asker;
    }
    return static_cast<tagSDKERR>(result);
}

// ---- Participants ask the user ----

void Permissions::OnRecvLocalRecordPermissionRequest(const OkoMsgData& msg) {
    const std::string asker = PayloadText(msg);
    if (CurrentConf())
        UtEventNotify::AddUtEventRecvLocalRecordPermissionRequest(1, kAction, asker, SelfPid());
    // The usage event above is recorded when the message comes in, even if telling the application
    // has to wait for the list of participants.
    TellOfAsker(asker, &CallbackToQvosdkHelper::OnLocalRecordPermissionRequest);
}

void Permissions::OnRecvStartCloudRecordRequest(const OkoMsgData& msg) {
    const std::string asker = PayloadText(msg);
    if (CurrentConf()) UtEventNotify::AddUtEventRecvStartCloudRecordRequest(1, kAction, asker, SelfPid());
    TellOfAsker(asker, &CallbackToQvosdkHelper::OnStartCloudRecordRequestNotify);
}

void Permissions::OnRecvInviteIntelligentAssistantRequest(const OkoMsgData& msg) {
    const std::string asker = PayloadText(msg);
    // Without an id there is nobody whom the list of participants could later identify, so putting
    // the request off would be pointless.
    if (asker.empty()) {
        LOG(Error) << "pid is null";
        return;
    }
    TellOfAsker(asker, &CallbackToQvosdkHelper::OnInviteIntelligentAssistantNotify);
}

// ---- Participants answer the user ----

void Permissions::OnRecvAnswerLocalRecordPermissionReqeust(const OkoMsgData& msg) {
    const std::string answerer = PayloadText(msg);
    if (CurrentConf())
        UtEventNotify::AddUtEventRecvAnswerLocalRecordPermissionRequest(1, kAction, answerer, SelfPid());
    const QVOSDK::tagAnswerParam answer{msg.param1, UserIdOf(answerer)};
    // Unlike a request, an answer from an unknown participant is dropped and not put off until the
    // list comes.
    if (answer.userId == 0) return;
    CallbackToQvosdkHelper::OnAnswerLocalRecordPermissionNotify(&answer);
}

void Permissions::OnRecvAnswerStartCloudRecordReqeust(const OkoMsgData& msg) {
    const std::string answerer = PayloadText(msg);
    if (CurrentConf())
        UtEventNotify::AddUtEventRecvAnswerStartCloudRecordRequest(1, kAction, answerer, SelfPid());
    const QVOSDK::tagAnswerParam answer{msg.param1, UserIdOf(answerer)};
    // As above, the usage event has been recorded by now, but an unknown participant is not
    // reported to the application.
    if (answer.userId == 0) return;
    CallbackToQvosdkHelper::OnAnswerStartCloudRecordNotify(&answer);
}

void Permissions::OnRecvAnswerInviteIntelligentAssistantRequestResult(const OkoMsgData& msg) {
    const std::string answerer = PayloadText(msg);
    if (answerer.empty()) {
        LOG(Error) << "pid is null";
        return;
    }
    const QVOSDK::tagAnswerParam answer{msg.param1, UserIdOf(answerer)};
    if (answer.userId == 0) return;
    CallbackToQvosdkHelper::OnAnswerInviteIntelligentAssistantNotify(&answer);
}

// ---- The same for any permission ----

int Permissions::Request(uint32_t confHandle, uint32_t point) {
    // The point is kept together with the handle, because HandleRequestPermission takes the point
    // from this record and not from the message.
    const int result = m_askedPoints.Ask(CONFCTRL_E_EVT_REQUEST_PERMISSION_RESULT, {confHandle, point},
                                         [=] { return oko_confctrl_request_permission(confHandle, point); });
    // Recorded here with the result of sending, and once more in HandleRequestPermission with the
    // server's result.
    UtEventNotify::AddUtEventRequestCommonPermission(static_cast<int32_t>(point), result);
    return result;
}

void Permissions::HandleRequestPermission(const OkoMsgData& msg) {
    // Several requests may be open at once. Preferring one with the message's conference handle
    // keeps an answer from being paired with a request made in another conference.
    m_askedPoints.BringForward(msg, [&](const AskedPoint& asked) { return asked.confHandle == msg.param1; });
    const std::optional<AskedPoint> asked = m_askedPoints.Take(msg);
    // AnswerTable reports a missing answer in this way. The application is not told of it.
    const bool isLost = msg.param1 == SDKERR_TIMEOUT;
    // These tests come after Take, so a lost or unwanted answer still removes its request.
    // Otherwise the next answer would be matched with the old point.
    if (!asked || isLost || !IsWanted(msg)) return;
    UtEventNotify::AddUtEventRequestCommonPermission(static_cast<int32_t>(asked->point), msg.param2);
    CallbackToQvosdkHelper::OnRequestPermissionResult(static_cast<QVOSDK::tagPermissionPoint>(asked->point),
                                                      static_cast<int>(msg.param2));
}

void Permissions::HandleAnswerPermission(const OkoMsgData& msg) {
    // Take care with the order: here param2 is the point and param1 the result, whereas in
    // HandleRequestPermission param1 is the conference handle and param2 the result.
    const auto point = static_cast<QVOSDK::tagPermissionPoint>(msg.param2);
    UtEventNotify::AddUtEventAnswerCommonPermissionRequest(static_cast<int32_t>(msg.param2), msg.param1);
    CallbackToQvosdkHelper::OnAnswerPermissionResult(point, static_cast<int>(msg.param1));
}

void Permissions::HandleRequestPermissionNotify(const OkoMsgData& msg) {
    const std::string asker = PayloadText(msg);
    if (asker.empty()) {
        LOG(Error) << "pid is null";
        return;
    }
    // The id and the point are captured by value, because the lambda may run only when the list of
    // participants has come, long after `msg` is gone.
    TellOfAsker(asker, [asker, point = msg.param1](uint32_t userId) {
        const QVOSDK::tagPermissionRequestParam request{userId,
                                                        static_cast<QVOSDK::tagPermissionPoint>(point)};
        // This stands inside the lambda, so unlike a recording request, this one is recorded only
        // once the asker is known.
        UtEventNotify::AddUtEventRecvCommonPermissionRequest(static_cast<int32_t>(point), 0, SelfPid(),
                                                             asker);
        CallbackToQvosdkHelper::OnPermissionRequestNotify(&request);
    });
}

void Permissions::HandleAnswerPermissionNotify(const OkoMsgData& msg) {
    const std::string answerer = PayloadText(msg);
    if (answerer.empty()) {
        LOG(Error) << "pid is null";
        return;
    }
    // param1 is the point and param2 the participant's decision.
    const QVOSDK::tagPermissionAnswerParam answer{
        UserIdOf(answerer), static_cast<QVOSDK::tagPermissionPoint>(msg.param1), msg.param2};
    // This return comes before the usage event, so an answer from an unknown participant leaves no
    // trace there.
    if (answer.userId == 0) return;
    UtEventNotify::AddUtEventRecvAnswerCommonPermissionRequest(static_cast<int32_t>(msg.param1), 0, SelfPid(),
                                                               answerer);
    CallbackToQvosdkHelper::OnAnswerPermissionNotify(&answer);
}

// ---- Sharing by invitation ----

/// The event may name the inviter only by the userId.
void Permissions::OnInviteShareNotify(const OkoMsgData& msg) {
    // The payload is read in two ways: first as a bare number, then as a full record. The number
    // alone is enough to notice an invitation that was taken back.
    const auto* first = Payload<uint32_t>(msg);
    if (!first || *first == 0) return;  // the invitation was taken back; the lists of participants show that
    const auto* invitation = Payload<tagCONFCTRL_S_INVITE_SHARE_INFO>(msg);
    const bool hasPid = invitation && *invitation->participantId;
    // A participant id in the record is looked up. If there is no record or its id is empty, the
    // leading number itself is the inviter's userId.
    const QVOSDK::tagInviteShareInfo inviter{hasPid ? UserIdOf(invitation->participantId) : *first};
    LOG(Info) << "OnInviteShareNotify " << inviter.userId;
    MsgCenter::NotifyUI<UIMSG_NOTIFY_INVITE_SHARE>(SDKERR_SUCCESS, inviter.userId, &inviter);
}

void Permissions::OnAnswerShareNotify(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_ANSWER_SHARE_INFO>(msg);
    if (!answer) return;
    LOG(Info) << "OnAnswerShareNotify " << answer->answer << " reason: " << answer->reason
              << " pid: " << answer->participantId;
    const uint32_t userId = UserIdOf(answer->participantId);
    if (userId == 0) return;
    // The UI message uses 0 for acceptance, so a refusal without a reason has to become 1. An
    // answer of 3 thus gives 0, a refusal with reason 0 gives 1, and one with reason 5 gives 5.
    const uint32_t refusal = answer->reason ? answer->reason : 1;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ANSWER_SHARE,
                        answer->answer == kShareAccepted ? 0 : static_cast<int>(refusal), userId);
}

// ---- Annotating a share ----

void Permissions::OnRecvRequestAnnotationResult(const OkoMsgData& msg) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    const std::string asker = PayloadText(msg);
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    // The user's own refusal and a shared camera turn the request down in both sharing modes.
    const bool isRefused = sharing->IsInSharingCamera() || CurrentWishes().isDrawingRefused;
    const bool isCollaborative = NMXAdaptor::RtcGetEnableCollaborateShare();
    // A request that comes before the share is refused. Otherwise the participant could draw on the next
    // share, and the user would not be asked.
    const bool isTooEarly = isCollaborative && !sharing->IsInSendShare();
    if (isRefused || isTooEarly || !CallOkoWrapper::GetEnableRequestAnnotation()) {
        // An answer needs somebody to go to. If the annotation is merely switched off and the
        // share is not collaborative, the request is ignored without a refusal.
        if (asker.empty() || !(isCollaborative || isRefused)) return;
        oko_confctrl_resopnse_annotation(conf->confHandle, kAnnotationRefused, asker.c_str());
        // Clears the participant whom an earlier request may have left there, so that a refused
        // request leaves no annotator set.
        sharing->SetShareSessionId("");
        return;
    }
    const uint32_t selfUserId = conf->m_selfInfo.userId;
    UtEventNotify::AddUtEventRequestAnnotation(conf->confStatus.confId, 0, kResult, asker, SelfPid());
    LOG(Info) << "pid = " << asker;
    if (isCollaborative) {
        // In collaborative mode the asker is noted as the session, and
        // OnRecvRequestAnnotationNotify is not called.
        sharing->SetShareSessionId(asker);
    } else if (sharing->IsInSendShare() && !sharing->IsAnnoStatus(selfUserId)) {
        // Reached only while the user is sharing and not yet annotating, so a further request
        // during a running annotation does not notify the application again.
        CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify();
    }
    // A nonzero param1 also starts the annotation on the user's own side.
    if (msg.param1 != 0) StartShareAnnotation(selfUserId);
}

void Permissions::OnRequestAnnotationResult(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_CUSTOM_TRANS>(msg);
    if (!answer) return;
    const bool isRefused = msg.param2 != 0;
    // In collaborative mode only a failure is reported here. OnResponseAnnotationNotify is what
    // reports the sharer's decision in that mode.
    if (NMXAdaptor::RtcGetEnableCollaborateShare() && !isRefused) return;
    const uint32_t userId = UserIdOf(answer->participantId);
    const uint32_t state = isRefused ? kAnnotationRefused : kAnnotationAllowed;
    // The share may have ended while the request was under way, so a permission is checked against
    // the sharer's present state before it is passed on.
    AuxDataConfMang::GetInstance()->NotifyAnnotationRequest(userId, PresentAnnotationState(state, userId), 1);
}

void Permissions::OnResponseAnnotationNotify(const OkoMsgData& msg) {
    if (!CurrentConf()) return;
    const uint32_t userId = UserIdOf(PayloadText(msg));
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    // Without collaborative sharing, a response matters only for a user whose annotation is going
    // on, and others are dropped.
    if (!NMXAdaptor::RtcGetEnableCollaborateShare() && !sharing->IsUserInAnnotation(userId)) return;
    LOG(Info) << "userId = " << userId << ", msgData->param1 = " << msg.param1;
    // A param1 of 0 stands for permission. It becomes 3, and then 6 if that participant no longer
    // shares.
    const uint32_t state = msg.param1 ? msg.param1 : kAnnotationAllowed;
    sharing->NotifyAnnotationRequest(userId, PresentAnnotationState(state, userId), 1);
}

// `userId` is the participant whose share is to be drawn on. The user's own share is handled
// first, then a share that is being received; without either, the call fails.
tagSDKERR Permissions::StartShareAnnotation(uint32_t userId) {
    LOG(Info) << "userId = " << userId;
    enum Role : int { kViewer = 1, kSharer = 0 };
    constexpr int kAlreadyAnnotating = 2;
    AuxDataConfMang& sharing = AuxDataConfMang::GetInstance();
    const ConfInfoRecord* conf = CurrentConf();
    const uint32_t selfUserId = conf ? conf->m_selfInfo.userId : 0;
    // In collaborative mode the user may be sending a share and still mean another participant's,
    // so the id has to be the user's own. Otherwise sending a share is enough, whatever the id.
    const bool isOwnShare =
        sharing->IsInSendShare() && (!NMXAdaptor::RtcGetEnableCollaborateShare() || userId == selfUserId);
    if (isOwnShare) {
        if (sharing->IsAnnoStatus(userId)) {
            LOG(Info) << "already in anno status";
            // Starting twice is no error: the application is told that the annotation already
            // runs, and the call succeeds.
            MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT, kAlreadyAnnotating, kSharer);
        } else {
            sharing->StartShareAnnotation(userId);
        }
        return SDKERR_SUCCESS;
    }
    if (!sharing->IsInRecvSharing(userId)) {
        // The application learns through this state that there is no share to draw on, besides
        // getting SDKERR_FAILED.
        sharing->NotifyAnnotationRequest(userId, kAnnotationWithoutShare, 2);
        return SDKERR_FAILED;
    }
    // Here the return value is the only sign of the failure, because no notification is sent.
    if (!CallOkoWrapper::GetEnableRequestAnnotation()) return SDKERR_FAILED;
    if (sharing->IsAnnoStatus(userId)) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT, kAlreadyAnnotating, kViewer);
        sharing->NotifyAnnotationRequest(userId, 2, 1);
        return SDKERR_SUCCESS;
    }
    // Reached only for a received share that is not being annotated yet, with requests for
    // annotation switched on.
    return sharing->ViewerStartAnno(userId);
}
