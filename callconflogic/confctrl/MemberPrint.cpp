/*
 * Writes the attendee, audience and waiting lists to the log as they come in. Each public function
 * first checks that the Info level is on, then writes a head line with fields of the list itself,
 * and then one record for each entry through the Print overload for its type. Long lists get the
 * head line without their entries. Text passes through small helpers that bound the read and, for
 * numbers, names and accounts, filter what is written. The lists are only read.
 */
#include "confctrl/MemberPrint.h"

#include <span>

#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

// The limit itself is already too many: 19 entries are all printed, 20 are not printed at all.
// There is no shortened list.
constexpr uint32_t kTooManyToPrint = 20;

using copying::TextOf;  // also reads a field that is full and has no end

// Takes the array by reference, so its size N stays part of the type and the read can be bounded
// by it. A plain pointer would not compile here.
template <size_t N>
std::string Masked(const char (&number)[N]) {
    return commonutil::PublicUtil::FilterSensitiveWord(TextOf(number));
}
// For names and accounts, which go through the logger's own filter and not through the one for
// numbers. Ids are printed with TextOf alone, so whoever adds a text field has to choose between
// the three.
template <size_t N>
std::string Filtered(const char (&name)[N]) {
    return LogStream::FilterWord(TextOf(name));
}

// A null pointer gives an empty span whatever the count says: null with a count of 5 has no
// entries. The callers can loop and test the size without a null check of their own.
template <class Entry>
std::span<const Entry> EntriesOf(const Entry* entries, uint32_t count) {
    return {entries, entries ? count : 0};
}

// Several labels differ from the field they show, which matters when a log is searched: hand_state
// is isHandup, client_login_type is clientDeviceType, and is_allow_client_record is
// hasLocalRecordPermission. Number, name and both accounts are filtered, the ids are not.
void Print(const tagCONFCTRL_S_PARTICIPANT& p) {
    LOG_FREQUENT(Info) << "nummber: " << Masked(p.number) << ", name: " << Filtered(p.name)
                       << ", participant_id: " << TextOf(p.participantId)
                       << ", rtc_user_id: " << TextOf(p.rtcUserId) << ", is_mute: " << p.isMute
                       << ", is_deaf: " << p.isDeaf << ", hand_state: " << p.isHandup
                       << ", is_broadcast: " << p.isBroadcasted
                       << ", is_broadcast_aux_pic: " << p.isBroadcastedAuxPic << ", role: " << p.role
                       << ", state: " << p.state << ", inviteResult: " << p.inviteResult
                       << ", media_type: " << p.mediaType << ", is_anonymous: " << p.isAnonymous
                       << ", m: " << p.mNumber << ", t: " << p.tNumber
                       << ", client_login_type: " << p.clientDeviceType << ", add_time: " << TextOf(p.addTime)
                       << ", camera_state: " << p.cameraState
                       << ", third_account: " << Filtered(p.thirdAccount) << ", org_id: " << TextOf(p.orgId)
                       << ", is_allow_client_record: " << p.hasLocalRecordPermission
                       << ", view_type: " << p.viewType << ", view_pid: " << TextOf(p.viewPid)
                       << ", is_roll_call: " << p.isRollCall << ", ar_assist_state: " << p.arAssistState
                       << ", is_enable_music_mode: " << p.isEnableMusicMode
                       << ", askHelpState: " << p.askHelpStatus << ", display: " << p.display
                       << ", deltype: " << p.delType
                       << ", has_retrieve_host_permission: " << p.hasRetrieveHostPermission
                       << ", audioState: " << p.audioState << ", forbidden: " << p.forbidden
                       << ", viewPriority: " << p.viewPriority << ", projectionRole: " << p.projectionRole
                       << ", showDigitalMan: " << p.showDigitalMan
                       << ", real_name_account: " << Filtered(p.realNameAccount)
                       << ", aiAttendeeType: " << p.aiAttendeeType;
}

// Shares many labels with the participants' record, so the two can be searched alike. It adds what
// that one lacks, such as the capabilities, the user agent and the speak and listen channels, and
// filters the account id.
void Print(const tagCONFCTRL_S_AUDIENCE& a) {
    LOG_FREQUENT(Info) << "speakable: " << a.speakable << ", mode: " << a.mode
                       << ", nummber: " << Masked(a.number) << ", name: " << Filtered(a.name)
                       << ", participant_id: " << TextOf(a.participantId)
                       << ", rtc_user_id: " << TextOf(a.rtcUserId) << ", is_mute: " << a.isMute
                       << ", hand_state: " << a.isHandup << ", role: " << a.role << ", state: " << a.state
                       << ", media_type: " << a.mediaType << ", is_anonymous: " << a.isAnonymous
                       << ", client_login_type: " << a.clientDeviceType << ", add_time: " << TextOf(a.addTime)
                       << ", org_id: " << TextOf(a.orgId) << ", account_id: " << Filtered(a.accountId)
                       << ", client_capabilities: " << TextOf(a.clientCapabilities)
                       << ", audioState: " << a.audioState << ", user_agent: " << TextOf(a.userAgent)
                       << ", speak_channel: " << a.speakChannel << ", listen_channel: " << a.listenChannel;
}

// Prints neither a number nor an rtc_user_id, so a waiting person has to be found by
// participant_id or name. The label yel_account shows userUuid, filtered like the two accounts.
void Print(const tagCONFCTRL_S_WAITING& w) {
    LOG_FREQUENT(Info) << "mode: " << w.mode << ", name: " << Filtered(w.name)
                       << ", participant_id: " << TextOf(w.participantId)
                       << ", is_anonymous: " << w.isAnonymous << ", client_login_type: " << w.clientDeviceType
                       << ", add_time: " << TextOf(w.addTime)
                       << ", client_capabilities: " << TextOf(w.clientCapabilities)
                       << ", org_id: " << TextOf(w.orgId) << ", account_id: " << Filtered(w.accountId)
                       << ", yel_account: " << Filtered(w.userUuid)
                       << ", third_account: " << Filtered(w.thirdAccount)
                       << ", waiting_state: " << w.waitingState << ", user_agent: " << TextOf(w.userAgent)
                       << ", hand_state: " << w.isHandup;
}

}  // namespace

void PrintMemberInfo(const tagCONFCTRL_S_CONF_STATUS& list) {
    // Leaves before any work is done. Without this the entries would still be walked, and the
    // search for oneself below would still be run, for nothing.
    if (!LogStream::IsOn(LogStream::Info)) return;
    // The count is printed as it came. If the array is null, the log can show a count of 5 with no
    // entries after it.
    LOG_FREQUENT(Info) << "[CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND]count: " << list.participantCount
                       << ", record_status: " << list.cloudRecordState << ", record_type: " << list.recordType
                       << ", lock_state: " << list.isLocked << ", is_all_mute: " << list.isAllMuted
                       << ", conf_id: " << TextOf(list.confId)
                       << ", createor: " << Filtered(list.scheduserName)
                       << ", subject: " << Masked(list.confSubject) << ", media_type: " << list.mediaType
                       << ", update_type: " << list.updateType << ", remainning_time: " << list.remainingTime
                       << ", allow_unmute: " << list.isAllowUnmute
                       << ", ai_record_state:" << list.isSupportAiRecord
                       << ", supportWatermark:" << list.isSupportWatermark
                       << ", allowAudience:" << list.isAllowAudienceJoin << ", pause:" << list.isPaused
                       << ", commercial_status:" << list.commercialStatus
                       << ", invite_open_mic:" << list.isInviteOpenMic
                       << ", enable_allow_open_camera:" << list.enableAllowOpenCamera
                       << ", enable_force_close_camera:" << list.enableForceCloseCamera
                       << ", allow_open_camera:" << list.isAllowOpenCamera
                       << ", enable_origin_voice:" << list.enableOriginVoice
                       << ", supportForbiddenMobileViewShare:" << list.supportForbiddenMobileViewShare
                       << ", isSupportThirdAudioRecordControl:" << list.supportAudioSubscribeControl;
    const auto participants = EntriesOf(list.participants, list.participantCount);
    // A condition and not an early return as in the two functions below, because the hasSelf line
    // has to follow for long lists too.
    if (participants.size() < kTooManyToPrint) {
        for (const tagCONFCTRL_S_PARTICIPANT& participant : participants) Print(participant);
    }
    // Looks through the whole list, also when its entries were too many to print. Only an entry
    // that is both oneself and in state 0 counts: oneself in another state gives false, and so
    // does an empty list.
    LOG_FREQUENT(Info) << "hasSelf: " << (std::ranges::any_of(participants, [](const auto& participant) {
        return participant.isSelf && participant.state == 0;
    }));
}

void PrintAudienceInfo(const tagCONFCTRL_S_AUDIENCE_LIST& list) {
    if (!LogStream::IsOn(LogStream::Info)) return;
    LOG_FREQUENT(Info) << "[CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND]update_count: " << list.updateCount
                       << ", msg_mode: " << list.msgMode;
    // Here the length comes from updateCount, the same number that the head line shows.
    const auto audience = EntriesOf(list.audiences, list.updateCount);
    // Nothing follows the entries, so a long list can simply end here with its head line written.
    if (audience.size() >= kTooManyToPrint) return;
    for (const tagCONFCTRL_S_AUDIENCE& participant : audience) Print(participant);
}

void PrintWaitingInfo(const tagCONFCTRL_S_WAITING_LIST& list) {
    if (!LogStream::IsOn(LogStream::Info)) return;
    LOG_FREQUENT(Info) << "[CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND]update_count: " << list.updateCount
                       << ", msg_mode: " << list.msgMode;
    // The span covers the null case, so a list without an array ends after its head line.
    const auto waiting = EntriesOf(list.waitings, list.updateCount);
    if (waiting.size() >= kTooManyToPrint) return;
    // The type of the entry picks the Print overload, so another kind of list would need its own.
    for (const tagCONFCTRL_S_WAITING& participant : waiting) Print(participant);
}
