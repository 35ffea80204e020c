// The requests to conference control. Only what conference control cannot know is checked here.

#include <source_location>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfRequests.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "qvo/private_records.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"

/// The participant that a request is about, and the request's place in the code, for the log.
struct ConfCtrlManager::Person {
    // Not explicit on purpose: callers pass a plain userId, and the conversion builds a Person.
    // The default argument is evaluated where that conversion happens, so `where` names the
    // requesting method, such as MuteAttendee, and not FindPid or AskAbout. Making the constructor
    // explicit would break those calls.
    Person(uint32_t id, std::source_location request = std::source_location::current())
        : userId(id), where(request) {}
    uint32_t userId;
    std::source_location where;
};

// Although the method is const, it hands out a reference to the conference's own record, so
// whatever a caller writes through it changes the shared state at once.
ConfInfoRecord& ConfCtrlManager::Detail() const {
    return m_conf.GetConfDetail();
}

/// The participant's id at the server. Empty if it is not known.
ParticipantId ConfCtrlManager::FindPid(const Person& person) {
    // A failed lookup is logged here with the place of the request, so callers need only test for
    // an empty id and return their error.
    ParticipantId pid = ParticipantUserHelper::GetInstance().GetPidByUserId(person.userId);
    if (pid.empty()) LOG_AT(person.where, Error) << "pid not found, return";
    return pid;
}

// Sends a request whose first two arguments are the conference handle and the participant id.
// `Params` is deduced from the request function and `Args` from the values passed. Keeping them
// apart lets a literal such as 1 convert to uint32_t instead of causing a conflict in deduction.
template <class... Params, class... Args>
tagSDKERR ConfCtrlManager::AskAbout(const Person& person, int (*request)(uint32_t, const char*, Params...),
                                    Args... args) {
    LOG_AT(person.where, Info) << "userId = " << person.userId;
    // The local string keeps the text behind `c_str()` alive until the request function returns.
    const std::string pid = FindPid(person);
    // An unknown participant ends here with SDKERR_INVALID_ARGUMENT, and nothing is sent.
    // Otherwise the caller gets the request's own result unchanged.
    return pid.empty() ? SDKERR_INVALID_ARGUMENT : request(Detail().confHandle, pid.c_str(), args...);
}

// ---- Microphones, cameras, names and hands ----

tagSDKERR ConfCtrlManager::MuteAttendee(uint32_t userId, uint32_t isMute) {
    // Checked before the branch for the user, so even muting oneself fails while the userId has no
    // participant id yet.
    if (FindPid(userId).empty()) return SDKERR_INVALID_ARGUMENT;
    // The user's own microphone is switched through CallConfController instead of the mute request
    // for attendees. The click is noted only for opening, and before MuteSelf runs.
    if (userId == Detail().m_selfInfo.userId) {
        if (!isMute) DeviceManager::GetInstance().NoteClickToOpen(QVO_DEVICE_MIC);
        return CallConfController::GetInstance().MuteSelf(isMute, 0);
    }
    return AskAbout(userId, oko_confctrl_mute_attendee, isMute);
}

// The first value of the record chooses the direction: 1 mutes everybody here, and UnmuteConf
// sends 0. The second tells whether participants may unmute themselves. UnmuteConf always sends 1
// for it, while here the caller decides.
tagSDKERR ConfCtrlManager::MuteConf(uint32_t allowUnmute) {
    LOG(Info) << "allowUnmute = " << allowUnmute;
    return oko_confctrl_mute_conf(Detail().confHandle, {1, allowUnmute, {}});
}

tagSDKERR ConfCtrlManager::UnmuteConf() {
    const tagSDKERR result = oko_confctrl_mute_conf(Detail().confHandle, {0, 1, {}});
    LOG(Info) << "result = " << result;
    // Starts the time span in which IsUnmutingAll lets the server's notice open the user's own
    // microphone. With a request at 50000 ms, a notice at 65000 ms still counts, because 15000 is
    // less than 20000, but one at 71000 ms does not. A failed request stores 0, which means that
    // no answer is expected, and so also cancels an earlier request.
    m_unmuteAllAskedAt = result ? 0 : VESK_GetSysRunTimeEx();
    // HandleMuteAllNotify opens the microphone only while selfMutedAt is 0. Without this reset, an
    // earlier mute by the user would keep it closed although the user has just asked to unmute
    // everybody.
    if (!result) Detail().selfMutedAt = 0;  // set again if the user closes the microphone after this
    return result;
}

tagSDKERR ConfCtrlManager::EnableAttendeeUnmute(uint32_t isAllow) {
    LOG(Info) << "isAllow = " << isAllow;
    const int result = ConfRequests::Note<CONFCTRL_E_EVT_MODIFY_UNMUTE_RESULT>(
        oko_confctrl_modify_ummute(Detail().confHandle, isAllow));
    // Recorded for failed requests as well, with their result.
    UtEventNotify::AddUtEventAllowUmmute(Detail().confStatus.confId, isAllow, result);
    return result;
}

tagSDKERR ConfCtrlManager::SetMusicMode(uint32_t enable) {
    const int result = oko_confctrl_set_music_mode(Detail().confHandle, enable);
    // Stored only if the request was accepted, so after a failure the earlier wish remains.
    if (result == 0) CurrentWishes().musicMode = enable;
    return result;
}

// Only keeps the value in this object. No request is sent to the conference.
void ConfCtrlManager::SetAllowAttendeeOpenCamera(uint32_t isAllow) {
    m_allowOpenCamera = isAllow;
    LOG(Info) << "isAllow: " << isAllow;
}

tagSDKERR ConfCtrlManager::AttendeeRename(const std::string& newName, uint32_t renameType) {
    LOG(Info) << "userId = " << Detail().m_selfInfo.userId << ", renameType = " << renameType;
    // Takes the user's own participant id directly, not through a userId, so this does not depend
    // on the lookup in FindPid.
    const std::string pid = SelfPid();
    if (pid.empty()) return SDKERR_INVALID_ARGUMENT;

    tagCONFCTRL_S_RENAME_SITE_PARAM param{};
    // The length counts bytes, not characters. A name that is exactly as long as the field is
    // refused too, because the terminating zero needs the last byte: a field of 8 bytes would take
    // at most 7. Refusing comes before copying, so a long name is never sent cut off. An empty
    // name passes here, unlike in ChairManRename.
    if (newName.size() >= sizeof param.newName) return SDKERR_INVALID_ARGUMENT;
    param.confHandle = Detail().confHandle;
    param.renameType = renameType;
    CopyText(param.participantId, pid);
    CopyText(param.newName, newName);
    return ConfRequests::Note<CONFCTRL_E_EVT_RENAME_SITE_RESULT>(oko_confctrl_rename_site(param));
}

tagSDKERR ConfCtrlManager::ChairManRename(uint32_t userId, const std::string& newName, uint32_t renameType) {
    // The limit is the size of the name field in the member record, again less one byte for the
    // terminating zero. The name is checked before the participant is looked up.
    if (newName.empty() || newName.size() >= sizeof tagQvoMemberInfo::name) return SDKERR_INVALID_ARGUMENT;
    // If the participant is unknown, AskAbout sends nothing, and its SDKERR_INVALID_ARGUMENT is
    // what Note receives.
    return ConfRequests::Note<CONFCTRL_E_EVT_CHAIRMAN_RENAME_RESULT>(
        AskAbout(userId, oko_confctrl_chairman_rename, newName.c_str(), renameType));
}

tagSDKERR ConfCtrlManager::AllowAttendeeRename(uint32_t isAllow) {
    LOG(Info) << "isAllow = " << isAllow;
    return ConfRequests::Note<CONFCTRL_E_EVT_ALLOW_ATTENDEE_RENAME_RESULT>(
        oko_confctrl_allow_attendee_rename(Detail().confHandle, isAllow));
}

// For an unknown participant the request is sent without an id, and the server decides.
tagSDKERR ConfCtrlManager::AttendeeHandsupSelf(uint32_t userId) {
    // FindPid still logs an error for an unknown participant, but its empty result is passed on as
    // "". The temporary id lives until the call has returned, so the pointer stays valid.
    return oko_confctrl_handup(Detail().confHandle, 1, FindPid(userId).c_str());
}

tagSDKERR ConfCtrlManager::AttendeeHandsup(uint32_t userId) {
    // The same request as in AttendeeHandsupSelf, with 0 in place of 1. It too goes out with an
    // empty id if the participant is unknown.
    return oko_confctrl_handup(Detail().confHandle, 0, FindPid(userId).c_str());
}

// ---- Participants, and which of them everybody sees ----

tagSDKERR ConfCtrlManager::HangupAttendee(uint32_t userId) {
    // The id is looked up here instead of in AskAbout because the telemetry below needs it too.
    // For an unknown participant neither the request nor the telemetry is sent.
    const std::string pid = FindPid(userId);
    if (pid.empty()) return SDKERR_INVALID_ARGUMENT;
    const int result = oko_confctrl_hang_up_attendee(Detail().confHandle, pid.c_str());
    UtEventNotify::AddUtEventHangupAttendee(Detail().confStatus.confId, pid, result);
    return result;
}

tagSDKERR ConfCtrlManager::CallAttendee(uint32_t) {
    return SDKERR_SUCCESS;
}

tagSDKERR ConfCtrlManager::BroadcastAttendee(uint32_t userId) {
    // 1 starts the broadcast and 0 ends it. The cancelling method uses the same request, and the
    // pair for BroadcastAuxPic works likewise.
    return AskAbout(userId, oko_confctrl_broadcast_attendee, 1);
}

tagSDKERR ConfCtrlManager::CancelBroadcastAttendee(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_broadcast_attendee, 0);
}

tagSDKERR ConfCtrlManager::BroadcastAuxPic(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_broadcast_aux_pic, 1);
}

tagSDKERR ConfCtrlManager::CancelBroadcastAuxPic(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_broadcast_aux_pic, 0);
}

tagSDKERR ConfCtrlManager::AllowAudienceSpeak(uint32_t userId, uint32_t isAllow) {
    LOG(Info) << "isAllow" << isAllow;
    return AskAbout(userId, oko_confctrl_allow_audience_speak, isAllow);
}

tagSDKERR ConfCtrlManager::AllowAudienceJoin(uint32_t isAllow) {
    LOG(Info) << "isAllow = " << isAllow;
    return oko_confctrl_allow_audience_join(Detail().confHandle, isAllow);
}

tagSDKERR ConfCtrlManager::SetAudienceVideoLayout(uint32_t viewMode) {
    LOG(Info) << "viewMode = " << viewMode;
    return oko_confctrl_set_audience_video_layout(Detail().confHandle, viewMode);
}

tagSDKERR ConfCtrlManager::OpenWaitingRoom(uint32_t isOpen) {
    LOG(Info) << "isOpen = " << isOpen;
    return ConfRequests::Note<CONFCTRL_E_EVT_OPEN_WAITING_ROOM_RESULT>(
        oko_confctrl_open_waiting_room(Detail().confHandle, isOpen));
}

tagSDKERR ConfCtrlManager::AllowWaitingAttendeeEnter(uint32_t userId, uint32_t isAllowAll,
                                                     uint32_t isCurrentMeetingAllow) {
    // When everybody is let in, userId is ignored and an empty participant id goes out. After
    // success the state of all waiting members becomes 1, as it does below for a single one.
    if (isAllowAll) {
        const int result = oko_confctrl_allow_waiting_attendee_enter(Detail().confHandle, "", isAllowAll,
                                                                     isCurrentMeetingAllow);
        if (result == 0) ResetAllWaitingMemberStates(1);
        return result;
    }

    // People in the waiting room are looked up in their own list, not through FindPid. The record
    // starts zeroed, so if the lookup fills nothing in, participantId stays empty and the check
    // below refuses the request.
    tagQvoWaitingInfo waiting{};
    GetWaitingMemberInfo(userId, &waiting);
    if (!waiting.participantId[0]) {
        LOG(Error) << "pid not found, return";
        return SDKERR_INVALID_ARGUMENT;
    }
    const int result = oko_confctrl_allow_waiting_attendee_enter(Detail().confHandle, waiting.participantId,
                                                                 0, isCurrentMeetingAllow);
    // State 1 marks a member who has been let in by an accepted request.
    // HandleWaitingStateResetNotify sets it back to 0 when the server reports that participant.
    // After a failed request the state is left alone.
    if (result == 0) SetWaitingMemberState(userId, 1);
    return result;
}

tagSDKERR ConfCtrlManager::MoveToWaitingRoom(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_move_to_waiting_room);
}

tagSDKERR ConfCtrlManager::SetCallInRestriction(uint32_t restriction) {
    LOG(Info) << "restriction = " << restriction;
    return ConfRequests::Note<CONFCTRL_E_EVT_SET_CALL_IN_RESTRICTION_RESULT>(
        oko_confctrl_set_call_in_restriction(Detail().confHandle, restriction));
}

// ---- Roles ----

/// While the user rejoins, requests about the host's role are refused, because the new connection decides who
/// is host. That also holds between two attempts.
static bool IsRejoining() {
    // Asks about the rejoin as a whole, not about a single attempt, which is why the answer holds
    // in the pauses too.
    return CurrentRejoin().IsRejoiningConf();
}

/// Sends the participant id, because the user has no userId before the first list of participants.
static tagSDKERR AskAboutSelf(uint32_t confHandle, auto request) {
    // Comes before the lookup of the id, so during a rejoin the caller gets SDKERR_CONF_NOT_EXIST
    // even if the id is missing as well.
    if (IsRejoining()) return SDKERR_CONF_NOT_EXIST;
    const std::string pid = SelfPid();
    return pid.empty() ? SDKERR_INVALID_ARGUMENT : request(confHandle, pid.c_str());
}

tagSDKERR ConfCtrlManager::RequestChairmanRight(const SecretText& chairmanPwd) {
    // The password stands between the handle and the participant id, so the request does not fit
    // the two arguments that AskAboutSelf passes. The lambda puts it in place. Capturing by
    // reference is enough, because AskAboutSelf calls it before returning.
    return AskAboutSelf(Detail().confHandle, [&](uint32_t confHandle, const char* pid) {
        return oko_confctrl_request_chairman(confHandle, chairmanPwd.c_str(), pid);
    });
}

tagSDKERR ConfCtrlManager::ReleaseChairmanRight() {
    return AskAboutSelf(Detail().confHandle, oko_confctrl_release_chairman);
}

tagSDKERR ConfCtrlManager::RetrieveChairmanRight() {
    return AskAboutSelf(Detail().confHandle, oko_confctrl_retrieve_chairman);
}

tagSDKERR ConfCtrlManager::TransferChairmanRight(uint32_t userId) {
    // The explicit type gives both branches the same type. During a rejoin AskAbout is not
    // evaluated, so nothing is looked up or sent.
    return IsRejoining() ? tagSDKERR{SDKERR_CONF_NOT_EXIST}
                         : AskAbout(userId, oko_confctrl_transfer_chairman);
}

tagSDKERR ConfCtrlManager::SetCoHostRight(uint32_t userId, uint32_t isSet) {
    return AskAbout(userId, oko_confctrl_set_cohost, isSet);
}

tagSDKERR ConfCtrlManager::SwitchRoleByChairman(uint32_t userId, uint32_t confRole) {
    // An unknown participant is refused directly through the return value, even in a paused
    // conference. Only after this can the pause be reported.
    const std::string pid = FindPid(userId);
    if (pid.empty()) return SDKERR_INVALID_ARGUMENT;

    // A paused conference gets no request, so no answer would come from the server. The refusal is
    // therefore delivered as a result, to the UI and to the SDK's callback, with the userId and
    // role that were asked for. The method then returns success, so that the caller does not see
    // the same refusal twice.
    if (Detail().confStatus.isPaused) {
        LOG(Error) << "conf is pause";
        const tagQvoSwitchRoleResult refused{userId, confRole};
        MsgCenter::NotifyUI<UIMSG_NOTIFY_SWITCH_ROLE_BY_CHAIRMAN_RESULT>(SDKERR_CONF_PAUSED, 0, &refused);
        CallbackToQvosdkHelper::OnSwitchRoleByChairmanResult(SDKERR_CONF_PAUSED, refused,
                                                             Detail().m_selfInfo.isCohost);
        return SDKERR_SUCCESS;
    }

    tagCONFCTRL_S_SWITCH_ROLE_PARAM param{};
    param.confRole = confRole;
    CopyText(param.participantId, pid);
    return oko_confctrl_switch_role_by_chairman(Detail().confHandle, param);
}

// ---- Sharing and assistance ----

tagSDKERR ConfCtrlManager::InviteShare(uint32_t userId, uint32_t isShare) {
    const std::string pid = FindPid(userId);
    if (pid.empty()) return SDKERR_INVALID_ARGUMENT;
    // Here isShare stands before the participant id, whereas AskAbout passes the id directly after
    // the handle. So the id is looked up by hand.
    return oko_confctrl_invite_share(Detail().confHandle, isShare, pid.c_str());
}

tagSDKERR ConfCtrlManager::AnswerShare(uint32_t isAccept, uint32_t rejectReason) {
    LOG(Info) << "isAccept = " << isAccept << ", rejectReason = " << rejectReason;
    return oko_confctrl_answer_share(Detail().confHandle, isAccept, rejectReason);
}

tagSDKERR ConfCtrlManager::ModifyInterruptSharePermission(uint32_t permission) {
    LOG(Info) << "permission = " << permission;
    // Only the value 1 grants the permission. Any other value, for example 2, is sent as false.
    return oko_confctrl_modify_interrupt_share_permission(Detail().confHandle, permission == 1);
}

tagSDKERR ConfCtrlManager::RequestAnnotation(uint32_t userId) {
    // userId matters only in the aux share mode. Otherwise the id found here is replaced by that
    // of the sharing participant, so an unknown userId does no harm there.
    ParticipantId pid = ParticipantUserHelper::GetInstance().GetPidByUserId(userId);
    // The data conference has one share at a time, so its sender is meant.
    if (!AuxDataConfMang::GetInstance().IsAuxShareMode()) {
        pid = ParticipantId(GetSharingParticipantParam().participantId);
    }
    // Reached with an empty id in two cases: userId is unknown in the aux share mode, or no
    // sharing participant is known in the other mode.
    if (pid.empty()) {
        LOG(Error) << "no participant shares";
        return SDKERR_FAILED;
    }

    const int result = oko_confctrl_request_annotation(Detail().confHandle, pid.c_str());
    UtEventNotify::AddUtEventRequestAnnotation(Detail().confStatus.confId, result, 1,
                                               Detail().m_selfInfo.participantId, pid);
    LOG(Info) << "pid = " << pid;
    return result;
}

tagSDKERR ConfCtrlManager::SwitchProjectionToConf() {
    UtEventNotify::StartUtEvent("ut_index_event_switch_projection_to_conf_result");
    return ConfRequests::Note<CONFCTRL_E_EVT_SWITCH_PROJECTION_TO_CONF_RESULT>(
        oko_confctrl_switch_projection_to_conf(Detail().confHandle));
}

tagSDKERR ConfCtrlManager::StartArAssist(uint32_t arAssistType) {
    LOG(Info) << "arAssistType = " << arAssistType;
    return oko_confctrl_start_ar_assist(Detail().confHandle, arAssistType);
}

// ---- Recording and live streaming ----

tagSDKERR ConfCtrlManager::OperateCloudRecord(uint32_t operateType, uint32_t isOpenSummary) {
    const ConfInfoRecord& detail = Detail();
    // Types 0 and 2 both count as a start. All other types count as a stop for the "VRQ" server,
    // while the other servers tell type 1 from the rest below.
    const bool isStart = operateType == 0 || operateType == 2;

    // This kind of server is told only on or off, so types 1 and 3 lead to the same request, and
    // isOpenSummary is not used.
    if (std::string_view(detail.confStatus.recordServerType) == "VRQ") {
        LOG(Info) << "isOpen = " << isStart
                  << ", m_ptrConf->GetConfDetail().m_isRecord = " << detail.m_isRecord;
        // The recording is already as wanted, so no request is sent. While an answer is due, that may still
        // change.
        if (m_recordAnswersDue == 0 && detail.m_isRecord == uint32_t{isStart}) {
            // Without a request there will be no answer to report, so the result is given here: 0
            // for a start and 1 for a stop. For example, a start while m_isRecord is 1 and no
            // answer is due reports success with 0.
            CallbackToQvosdkHelper::OnOperateCloudRecordResult(SDKERR_SUCCESS, isStart ? 0 : 1);
            return SDKERR_SUCCESS;
        }
        const int result = ConfRequests::Note<CONFCTRL_E_EVT_RECORD_CONF_RESULT>(
            oko_confctrl_record_broadcast(detail.confHandle, isStart, 0));
        // Only accepted requests are counted. If a refused one were counted, the number would stay
        // above 0 without an answer to wait for, and the shortcut above would not be taken.
        if (result == 0) ++m_recordAnswersDue;
        return result;
    }

    // Types 0 and 2 become 1, type 1 becomes 0, and any other type, such as 3, becomes 2. Unlike
    // the branch above, this one sends the request even if the recording is already in the wanted
    // state.
    const uint32_t recordType = isStart ? 1 : operateType == 1 ? 0 : 2;
    LOG(Info) << "OperateCloudRecord in and recordType is" << recordType;
    UtEventNotify::AddUtEventOpenSummary(isOpenSummary != 0, detail.confStatus.autoPublishSummary != 0);
    return ConfRequests::Note<CONFCTRL_E_EVT_RECORD_CONF_RESULT>(
        oko_confctrl_rtc_record_broadcast(detail.confHandle, recordType, 0, isOpenSummary));
}

tagSDKERR ConfCtrlManager::OperateCloudLive(uint32_t cloudLiveType) {
    if (Detail().m_confServerType == QVOSDK::CONF_SERVER_MCU) {
        LOG(Error) << "MCU not support cloud live";
        return SDKERR_CONF_KIND_UNSUPPORTED;
    }
    // Type 1 switches the live stream on. Every other value is sent as false and switches it off.
    return ConfRequests::Note<CONFCTRL_E_EVT_NMX_LIVE_RESULT>(
        oko_confctrl_nmx_live(Detail().confHandle, cloudLiveType == 1));
}

tagSDKERR ConfCtrlManager::StartAiConfRecord() {
    return oko_confctrl_set_ai_conf_record(Detail().confHandle, 1);
}

// Takes no value despite its name: it sends 0, the opposite of StartAiConfRecord.
tagSDKERR ConfCtrlManager::SetAiConfRecord() {
    return oko_confctrl_set_ai_conf_record(Detail().confHandle, 0);
}

tagSDKERR ConfCtrlManager::GrantAttendeeRecord(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_allow_attendee_record, 1);
}

tagSDKERR ConfCtrlManager::UnGrantAttendeeRecord(uint32_t userId) {
    return AskAbout(userId, oko_confctrl_allow_attendee_record, 0);
}

void ConfCtrlManager::UpdateRecordInfo(uint32_t isRecord, uint32_t recordType, uint32_t haveRecord,
                                       uint32_t recordStatus) {
    ConfInfoRecord& detail = Detail();
    // Type 2 counts as recording here and as live streaming in UpdateLiveInfo. Type 1 is recording
    // only, type 3 live streaming only, and 0 is neither.
    detail.isRecordType = recordType == 1 || recordType == 2;
    detail.recordType = recordType;
    // OperateCloudRecord compares this value with the wanted state, as 0 or 1, to decide whether a
    // request is needed at all.
    detail.m_isRecord = isRecord;
    detail.m_haveRecord = haveRecord;
    // Only the statuses 1 and 2 are kept. Any other value, for example 3, is stored as 0, so
    // readers of recordStatus need to handle just these three.
    detail.recordStatus = recordStatus == 1 || recordStatus == 2 ? recordStatus : 0;
    LOG_FREQUENT(Info) << "recordStatus:" << detail.recordStatus;
}

void ConfCtrlManager::UpdateLiveInfo(uint32_t liveStatus, uint32_t recordType) {
    ConfInfoRecord& detail = Detail();
    detail.isLiveType = recordType == 3 || recordType == 2;
    // The same field that UpdateRecordInfo writes, so it holds the type from whichever of the two
    // ran last.
    detail.recordType = recordType;
    // Must come before liveStatus is overwritten below, or the change could no longer be seen.
    // Repeated reports of the same status add no telemetry.
    if (detail.liveStatus != liveStatus) {
        UtEventNotify::AddUtEventCloudLive(0, detail.confStatus.confId, detail.mediaServerType, 0, 0, 1);
    }
    detail.liveStatus = liveStatus;
    LOG_FREQUENT(Info) << "liveStatus:" << liveStatus;
}

// ---- Settings and queries ----

tagSDKERR ConfCtrlManager::SetChatPermission(uint32_t permission) {
    LOG(Info) << "permission = " << permission;
    return oko_confctrl_set_chat_permission(Detail().confHandle, permission);
}

tagSDKERR ConfCtrlManager::OpenSubtitle(uint32_t isOpen) {
    ConfInfoRecord& detail = Detail();
    const int result = oko_confctrl_open_subtitle(detail.confHandle, isOpen);
    // Both the current state and the user's wish change, but only after success. After a failure
    // both keep their old values, while the telemetry below still records the attempt with its
    // result.
    if (result == 0) detail.isSubtitleOpen = CurrentWishes().hasSubtitles = isOpen;
    UtEventNotify::AddUtEventOpenSubtitle(detail.confStatus.confId, isOpen != 0, detail.subtitleSrcLang,
                                          detail.subtitleDstLang, result);
    return result;
}

tagSDKERR ConfCtrlManager::SubscribeConfNotifys(uint32_t subscribeCollection, uint32_t isOpen) {
    LOG(Info) << "subscribeCollection in :" << subscribeCollection << " isOpen:" << isOpen;
    // Recorded before the request is sent, so it shows what was asked for and not whether that
    // succeeded.
    UtEventNotify::AddUtEventSubscribeConfNotifys(subscribeCollection, isOpen != 0);
    const int result = oko_confctrl_subscribe_conf_notifys(Detail().confHandle, subscribeCollection, isOpen);
    // The wish is kept under the collection value exactly as passed. A second call with the same
    // value replaces the first, while a different value gets an entry of its own.
    if (result == 0) CurrentWishes().notifys[subscribeCollection] = isOpen;
    return result;
}

namespace {

// A template because the two queries take different parameter types that share the three copied
// fields. Fields that are not set here stay zero.
template <class Param>
tagCONFCTRL_S_REGION_CONTROL_PARAM RegionQuery(uint32_t confHandle, const Param& param) {
    tagCONFCTRL_S_REGION_CONTROL_PARAM query{};
    query.confHandle = confHandle;
    COPY_FIELDS(query, param, queryType, countryCode, regionText);
    return query;
}

}  // namespace

tagSDKERR ConfCtrlManager::QueryRegionControl(const tagQvoQueryRegionControlParam& param) {
    return oko_conctrl_query_region_control_info(RegionQuery(Detail().confHandle, param));
}

tagSDKERR ConfCtrlManager::QueryRegionControlEx(const tagQvoQueryRegionControlExParam& param) {
    return oko_conctrl_query_region_control_info_ex(RegionQuery(Detail().confHandle, param));
}
