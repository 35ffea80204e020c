#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string>
#include <type_traits>

#include "oko_confctrl/event_records.h"
#include "sim/confctrl.h"
#include "sim/world.h"

// What the conference servers tell the user without being asked. These notices answer no request, and no
// other change in the simulated world causes them.

namespace sim {

// ---- Notices with functions of their own ----

/// The servers had to stop the cloud recording.
void FailRecording(const Conference& conf, uint32_t reason);
/// The host sends a message to all participants, also to those in the waiting room.
void Announce(const Participant& host, const std::string& text);
/// An interpreter begins or stops to interpret into this language of the conference. A user who chooses the
/// language later is told, too.
void Interpret(const Conference& conf, const std::string& language, bool isOn = true);

/// A participant invites the user to the conference. This is no call and does not ring: the user's client
/// accepts as soon as it can.
void InviteUser(const Conference& conf, const std::string& callerName);
/// The caller of Conference::CallUser hangs up before the user has answered.
void GiveUpCalling(const Conference& conf);
/// The user was called, but could not be reached.
void TellMissedCall(const Conference& conf, const std::string& callerName);

// ---- All other notices, by their events ----
//
//     sim::Notify<CONFCTRL_E_EVT_SPEAKER_CHANGE_RESULT>(conf);
//     sim::NotifyAccount<CONFCTRL_E_EVT_SHARE_VMR_EVENT>(1);
//
// Arrays that a record points to must come from NewInner.

/// For a user who is in a conference, or waits to be let in.
inline constexpr uint32_t kConferenceNotices[] = {
    // Its participants
    CONFCTRL_E_EVT_CALL_ATTENDEE_RESULT,     ///< whether the call to this participant was answered
    CONFCTRL_E_EVT_WAITING_STATE_RESET_IND,  ///< this participant was let in from the waiting room, but has
                                             ///< not come
    CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_DYNAMIC_INF,
    CONFCTRL_E_EVT_SPEAKER_CHANGE_RESULT,
    // What is said and shown there
    CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY,
    CONFCTRL_E_EVT_RE_QUERY_CHAT_MESSAGE_NOTIFY,  ///< messages have changed since they were sent
    CONFCTRL_E_EVT_IMAGE_AUDIT_RESULT_NOTIFY,
    CONFCTRL_E_EVT_APP_NOTIFY,
    CONFCTRL_E_EVT_APPLICATIONS_NOTIFY,
    // Its media
    CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY,  ///< media now use the normal network (0) or the accelerated
                                               ///< one (1)
    CONFCTRL_E_EVT_PUBLIC_MEDIA_RESULT_NOTIFY,
    CONFCTRL_E_EVT_VIDEO_MAX_RECV_BANDWIDTH_NOTIFY,
    CONFCTRL_E_EVT_DATA_MAX_RECV_BANDWIDTH_NOTIFY,
    CONFCTRL_E_EVT_CLEAR_AND_SMOOTH_CHANGE_NOTIFY,
    // The connection to its servers
    CONFCTRL_E_EVT_HEART_HANGUP,  ///< the servers have not heard from the user's client for too long
    CONFCTRL_E_EVT_CONFJOIN_WEBSOCKET_FAILED,     ///< the connection broke while the user waits to be let in
    CONFCTRL_E_EVT_REJOIN_CONF_RESULT,            ///< joining a breakout conference has failed
    CONFCTRL_E_EVT_OPERATE_NETWORK_ERROR_NOTIFY,  ///< a request did not get through
    CONFCTRL_E_EVT_CONF_MNG_STATE_NOTIFY,         ///< 1: the management server cannot be reached
    CONFCTRL_E_EVT_REPORT_DEVICE_IND,             ///< the servers ask for the user's devices
    CONFCTRL_E_EVT_REPORT_SIMCALL_STATUS_CONFRECONNECT,
    // Digital humans
    CONFCTRL_E_EVT_AVA_TRIX_ROOMINFO_LIST,
    CONFCTRL_E_EVT_INTERPRETER_GROUP_NOTIFY,
    CONFCTRL_E_EVT_VIRTUAL_HUMAN_DRIVE_INFO,  ///< all digital humans (1), or only those that changed
    CONFCTRL_E_EVT_SPEAKER_SPEECH_CONTENT_RESULT,
    CONFCTRL_E_EVT_RECV_HIS_TEXT_NOTIFY,
    CONFCTRL_E_EVT_RECV_HIS_MSG_NOTIFY,  ///< from the translator, as JSON
    CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY,
    CONFCTRL_E_EVT_MODIFY_ZAVO_INFO_NOTIFY,
    // Notices without any effect
    CONFCTRL_E_EVT_CONF_INFO_IND,
    CONFCTRL_E_EVT_BE_TRANS_TO_CONF_IND,
    CONFCTRL_E_EVT_TRANS_TO_CONF_RESULT,
    CONFCTRL_E_EVT_CTREAT_CALLID_RESULT,
    CONFCTRL_E_EVT_SET_EXTEND_FIELD_RESULT,
};

/// For the user's account, inside and outside of conferences.
inline constexpr uint32_t kAccountNotices[] = {
    // Messages to the user
    CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT,  ///< a result, and the kind of message; 4 is a notice
    CONFCTRL_E_EVT_SHARE_VMR_EVENT,
    CONFCTRL_E_EVT_SCAN_JOIN_CONF_BY_PROXY_RESULT,
    CONFCTRL_E_EVT_UPLOAD_PSTN_MISS_CALL_INFO_RESULT,
    // Settings of the user's company and of the service
    CONFCTRL_E_EVT_PUSH_USER_MSG_INVITATION_SETTING,
    CONFCTRL_E_EVT_PUSH_USER_MSG_CORP_PARA_CHANGE,
    CONFCTRL_E_EVT_PUSH_CORP_PARA_REAL_TIME_NOTIFY,
    CONFCTRL_E_EVT_PUSH_USER_MSG_SERVER_DOMAIN_STRATEGY_CHANGE,
    CONFCTRL_E_EVT_CORP_EVENT_UPDATE_CORP_TYPE,
    CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE,
    CONFCTRL_E_EVT_SWITCH_DEPLOY_MODE_NOTIFY,
    // The account's login no longer works
    CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT,
    CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN,
    CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_USERDATA,
    // For telemetry
    CONFCTRL_E_EVT_UT_EVENT_ADD_ARGS,
};

/// A notice as it is sent. It may carry the record of any event, or none.
struct Notice {
    uint32_t event;
    uint32_t value = 0;
    uint32_t secondValue = 0;
    const void* record = nullptr;
    size_t length = 0;
};
/// Returns false when the user is not in this conference.
bool Send(const Conference& conf, const Notice& notice);
void SendToAccount(const Notice& notice);

/// What a notice carries, for events with a record, with a text or with numbers only.
template <uint32_t event, class Record = typename OkoEvent<event>::Record>
using NoticeRecord = std::conditional_t<std::is_same_v<Record, char>, std::string, Record>;

template <uint32_t event>
Notice MakeNotice(uint32_t value = 0, uint32_t secondValue = 0) {
    return {event, value, secondValue};
}
template <uint32_t event>
Notice MakeNotice(const NoticeRecord<event>& record, uint32_t value = 0, uint32_t secondValue = 0) {
    if constexpr (std::is_same_v<NoticeRecord<event>, std::string>) {
        return {event, value, secondValue, record.c_str(), record.size() + 1};
    } else {
        return {event, value, secondValue, &record, sizeof record};
    }
}

template <uint32_t event, class... Content>
bool Notify(const Conference& conf, const Content&... content) {
    static_assert(std::ranges::find(kConferenceNotices, event) != std::end(kConferenceNotices));
    return Send(conf, MakeNotice<event>(content...));
}
template <uint32_t event, class... Content>
void NotifyAccount(const Content&... content) {
    static_assert(std::ranges::find(kAccountNotices, event) != std::end(kAccountNotices));
    SendToAccount(MakeNotice<event>(content...));
}

}  // namespace sim
