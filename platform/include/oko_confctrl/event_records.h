/*
 * Turns one macro list of events into compile-time and run-time descriptions of what each event
 * carries. Each list row is expanded twice: into a specialisation of OkoEvent, which gives code
 * the record type and parameter layout for an event it names, and into a row of kOkoEventRows,
 * which is searched by number. PlaceEventParams then turns a layout into the two numbers that
 * travel with the event. Checks at the end stop the build when the rows and the list in events.h
 * differ in number or order, so a new event needs its row at the same position in both lists.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/status_records.h"

// What each event of conference control carries, for code that raises events and for code that handles them.

/// The names of two events have another form. These are their usual names.
enum : uint32_t {
    // The list's expansions build an event's name by pasting CONFCTRL_E_EVT_ in front of the row's
    // first argument. These two events are declared with a different prefix, so without the
    // aliases their rows would name something undeclared and the header would not compile. Each
    // alias takes its value from the original name, so the number cannot drift and the comparison
    // with events.h still holds.
    CONFCTRL_E_EVT_SET_CONF_PERMISSION_MODE_RESULT = CONFCTRL_E_OPERATOR_TYPE_SET_CONF_PERMISSION_MODE_RESULT,
    CONFCTRL_E_EVT_GRANT_ATTENDEE_PERMISSION_RESULT =
        CONFCTRL_E_OPERATOR_TYPE_GRANT_ATTENDEE_PERMISSION_RESULT,
};

/// The meaning of an event's two parameters, in their order. "Value" is what the request had asked for, or
/// what the event reports.
enum class OkoEventParams : uint8_t {
    // Both parameters are 0, which says nothing about success. DETECT_NET_RESULT, for example,
    // uses this layout and has its outcome in the record's result field.
    None,
    // The handle is in param1 and param2 is 0. Some answers to requests use this layout too, such
    // as CONFCTRL_PRE_LEAVECONF_RESULT, so that 0 must not be read as a result.
    Handle,
    // The handle is in param1 and the result in param2. Both places are then taken, so anything
    // more has to travel in the record, as with the uint32_t of MUTE_CONF_RESULT.
    HandleResult,
    // param2 has the same place as the result in HandleResult but holds a value here, so a handler
    // must know the layout before it treats a nonzero number as an error.
    HandleValue,
    // The result is in param1, where the layouts with a handle keep the handle. The parameters do
    // not tell which conference is meant.
    Result,
    // The result comes first here, unlike in HandleResult. LOCK_SHARE_RESULT has its result in
    // param2, but RENAME_SITE_RESULT has it in param1. Since both are plain uint32_t, the compiler
    // does not notice when a handler mixes them up.
    ResultValue,
    // The value is in param1 and param2 is 0. There is neither a handle nor a result in the
    // parameters.
    Value,
    // The only layout that uses the secondValue argument of PlaceEventParams. Both numbers depend
    // on the event, so their order is part of what the sender and the handler must agree on.
    ValueValue,
};

/// Every event in the order of events.h:
///   its name without CONFCTRL_E_EVT_,
///   its record: void for none, char for a text (a participant id unless the event says otherwise),
///   its parameters,
///   the request that it answers, without oko_confctrl_, or nothing for a notification,
///   what its record points to.
// clang-format off
#define OKO_CONFCTRL_EVENT_RECORDS(X) \
    X(BROADCAST_ATTENDEE_RESULT, void, HandleResult, broadcast_attendee, "") \
    X(CANCEL_BROADCAST_ATTENDEE_RESULT, void, HandleResult, broadcast_attendee, "") \
    X(CONF_INCOMING_IND, tagCONFCTRL_S_CONF_INCOMING_INFO, HandleValue, , "") \
    X(CONF_CONNECTED_IND, void, Handle, , "") \
    X(CONF_INFO_IND, void, Handle, , "") \
    X(END_CONF_IND, tagCONFCTRL_S_END_CONF_INFO, Handle, , "") \
    X(BE_TRANS_TO_CONF_IND, void, Handle, , "") \
    X(FLOOR_ATTENDEE_IND, tagCONFCTRL_S_SPEAKER_LIST, Handle, , "") \
    X(ATTENDEE_LIST_UPDATE_IND, tagCONFCTRL_S_CONF_STATUS, Handle, , "participants and languages") \
    X(CREATE_CONF_RESULT, tagCONFCTRL_S_CREATE_CONF_RESULT, HandleResult, create_conf, "") \
    X(DETECT_SINGLE_PORT_RESULT, tagCONFCTRL_S_DETECT_RESULT, None, detect_single_port, "") \
    X(DETECT_ANY_PORT_RESULT, tagCONFCTRL_S_ANY_PORT_RESULT, None, detect_any_port, "") \
    X(DETECT_NET_RESULT, tagCONFCTRL_S_DETECT_RESULT, None, detect_net, "") \
    X(END_CONF_RESULT, tagCONFCTRL_S_END_CONF_RESULT, HandleResult, end_conf, "") \
    X(ADD_ATTENDEE_RESULT, void, HandleResult, add_attendee, "") \
    X(DEL_ATTENDEE_RESULT, void, HandleResult, remove_attendee, "") \
    X(CALL_ATTENDEE_RESULT, char, HandleResult, , "") \
    X(HANGUP_ATTENDEE_RESULT, void, HandleResult, hang_up_attendee, "") \
    X(REQ_CHAIRMAN_RESULT, void, HandleResult, request_chairman, "") \
    X(REALSE_CHAIRMAN_RESULT, void, HandleResult, release_chairman, "") \
    X(LEAVE_CONF_RESULT, void, HandleResult, leave_conf, "") \
    X(MUTE_CONF_RESULT, uint32_t, HandleResult, mute_conf, "") \
    X(MUTE_ATTENDEE_RESULT, tagCONFCTRL_S_MUTE_ATTENDEE_RESULT, HandleResult, mute_attendee, "") \
    X(ALLOW_AUDIENCE_SPEAK_RESULT, uint32_t, HandleResult, allow_audience_speak, "") \
    X(ALLOW_AUDIENCE_JOIN_RESULT, uint32_t, HandleResult, allow_audience_join, "") \
    X(HANDUP_RESULT, uint32_t, HandleResult, handup, "") \
    X(HANDDOWN_ATTENDEE_RESULT, void, HandleResult, handup, "") \
    X(TRANS_TO_CONF_RESULT, void, HandleResult, , "") \
    X(CONF_CTRL_BREAK_RESULT, void, ResultValue, , "") \
    X(LOCK_CONF_RESULT, uint32_t, HandleResult, lockconf, "") \
    X(GET_CONF_LIST_RESULT, tagCONFCTRL_S_CONF_LIST, Result, , "conferences, each with cycle points and sub-conferences") \
    X(GET_CONF_INFO_RESULT, tagCONFCTRL_S_CONF_INFO, ResultValue, get_conf_info, "cycle points, sub-conferences and attendees") \
    X(GET_VMR_LIST_RESULT, tagCONFCTRL_S_VMR_INFO, Result, get_vmr_list, "rooms") \
    X(TRELLAN_BOOK_CONF_RESULT, tagCONFCTRL_S_CREATE_CONF_RESULT, ResultValue, book_conf, "") \
    X(DATACONF_PARAMS_RESULT, tagCONFCTRL_S_DATACONF_PARAMS, HandleResult, get_data_conf_param, "") \
    X(SVC_WATCH_IND, void, Handle, , "") \
    X(CONF_AUTHINFO, tagCONFCTRL_S_CONF_AUTHINFO, Result, get_conf_authinfo, "") \
    X(TRANSFER_CHAIRMAN_RESULT, void, HandleResult, transfer_chairman, "") \
    X(CONF_LIST_BREAK_RESULT, void, ResultValue, , "") \
    X(DELETE_CONF_RESULT, tagCONFCTRL_S_DELETE_CONF_RESULT, Result, delete_conf, "") \
    X(RECORD_CONF_RESULT, void, ResultValue, record_broadcast, "") \
    X(RENAME_SITE_RESULT, void, ResultValue, rename_site, "") \
    X(MODIFY_UNMUTE_RESULT, void, ResultValue, modify_ummute, "") \
    X(ADD_ATTENDEE_WITH_PWD_RESULT, void, Result, add_attendee_with_pwd, "") \
    X(CHANGE_VMR_INFO_RESULT, void, Result, change_vmr_info, "") \
    X(MODIFY_CONF_RESULT, tagCONFCTRL_S_CREATE_CONF_RESULT, Result, modify_conf, "") \
    X(LOCK_SHARE_RESULT, uint32_t, HandleResult, lock_share, "") \
    X(LOCK_SHARE_EX_RESULT, uint32_t, HandleResult, lock_share, "") \
    X(MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT, uint32_t, HandleResult, modify_interrupt_share_permission, "") \
    X(AI_CONF_RECORD_RESULT, uint32_t, HandleResult, set_ai_conf_record, "") \
    X(REPORT_DEVICE_IND, tagCONFCTRL_S_REPORT_DEVICE_NOTIFY, Handle, , "") \
    X(MUTE_ATTENDEE, tagCONFCTRL_S_MUTE_ATTENDEE_NOTIFY, Handle, , "") \
    X(JOIN_CONF_RESULT, tagCONFCTRL_S_SIGNATURE_INFO, HandleResult, join_conf, "ulxVqeParam") \
    X(SUBSCRIBE_CONFINFO_RESULT, void, HandleResult, subscribe_conf_info, "") \
    X(REPORT_JOIN_CONF_RESULT, void, HandleResult, report_joinconf, "") \
    X(SET_CHAT_PERMISSION_RESULT, uint32_t, HandleResult, set_chat_permission, "") \
    X(CUSTOM_BROADCAST_MULTIPIC_NOTIFY, CONFCTRL_S_CUSTOM_MULTIPIC_INFO, Handle, , "") \
    X(AUDIENCE_LIST_UPDATE_IND, tagCONFCTRL_S_AUDIENCE_LIST, Handle, , "audiences") \
    X(CONFERENCE_STATE_NOTIFY, tagCONFCTRL_S_CONFERENCE_STATE, Handle, , "") \
    X(PAUSE_CONF_RESULT, uint32_t, HandleResult, pause_conf, "") \
    X(OPEN_SUBTITLE_RESULT, uint32_t, HandleResult, open_subtitle, "") \
    X(REALTIME_SUBTITLE_IND, tagCONFCTRL_S_SUBTITLE, Handle, , "") \
    X(PUSH_USER_MSG_RESULT, tagCONFCTRL_S_CONF_NOTICE, ResultValue, , "") \
    X(SET_LANGUAGE_CHANNEL_RESULT, uint32_t, HandleResult, set_language_channel, "") \
    X(INTERPRETER_CONFIRM_RESULT, void, HandleResult, interpreter_confirm, "") \
    X(JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT, HandleValue, report_join_lan_channel_notify, "") \
    X(REFRESH_RTC_SIGNATURE_RESULT, tagCONFCTRL_S_LANGUAGE_ROOM_INFO, Value, refresh_rtc_signature, "") \
    X(LINK_CONF_RANDOM_RESULT, tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT, Result, get_link_conf_random, "returnDesc") \
    X(SET_AUDIENCE_VIDEO_LAYOUT_RESULT, uint32_t, HandleResult, set_audience_video_layout, "") \
    X(ASYN_ADD_ATTENDEE_RESULT, tagCONFCTRL_S_ADD_ATTENDEE_RESULT, HandleResult, add_attendee, "attendees") \
    X(CHAIRMAN_RENAME_RESULT, void, ResultValue, chairman_rename, "") \
    X(SET_COHOST_RESULT, tagCONFCTRL_S_SET_COHOST_RESULT, HandleResult, set_cohost, "") \
    X(SWITCH_ROLE_BY_CHAIRMAN_RESULT, tagCONFCTRL_S_SWITCH_ROLE_PARAM, HandleResult, switch_role_by_chairman, "") \
    X(SWITCH_ROLE, void, HandleValue, , "") \
    X(ALLOW_ATTENDEE_RECORD_RESULT, tagCONFCTRL_S_ALLOW_RECORD_RESULT, HandleResult, allow_attendee_record, "") \
    X(SET_CLIENT_REC_MODE_RESULT, void, ResultValue, set_client_record_mode, "") \
    X(QUERY_HISTORY_CONFLIST_RESULT, tagCONFCTRL_S_HISTORY_CONF_LIST, Result, query_history_conflist, "conferences") \
    X(HISTORY_CONF_ATTENDEE_RESULT, tagCONFCTRL_S_HISTORY_CONF_ATTENDEE, Result, query_history_conf_attendee, "attendees") \
    X(HISTORY_RECORD_FILE_RESULT, char, Result, query_history_conf_record_file, "") \
    X(INIVTE_SHARE, tagCONFCTRL_S_INVITE_SHARE_INFO, Handle, , "") \
    X(ANSWER_SHARE, tagCONFCTRL_S_ANSWER_SHARE_INFO, Handle, , "") \
    X(INIVTE_SHARE_RESULT, tagCONFCTRL_S_INVITE_SHARE_INFO, HandleResult, invite_share, "") \
    X(ANSWER_SHARE_RESULT, tagCONFCTRL_S_INVITE_SHARE_INFO, HandleResult, answer_share, "") \
    X(ALLOW_WAITING_ATTENDEE_ENTER_RESULT, tagCONFCTRL_S_ALLOW_WAITING_RESULT, HandleResult, allow_waiting_attendee_enter, "") \
    X(MOVE_TO_WAITING_ROOM_RESULT, void, HandleResult, move_to_waiting_room, "") \
    X(OPEN_WAITING_ROOM_RESULT, void, ResultValue, open_waiting_room, "") \
    X(SET_CALL_IN_RESTRICTION_RESULT, void, ResultValue, set_call_in_restriction, "") \
    X(REMOVE_WAITING_ATTENDEE_RESULT, void, ResultValue, remove_waiting_attendee, "") \
    X(WAITING_LIST_UPDATE_IND, tagCONFCTRL_S_WAITING_LIST, Handle, , "waitings") \
    X(WAITING_ROOM_INFO_IND, tagCONFCTRL_S_WAITING_ROOM_INFO, Handle, , "") \
    X(WAITING_JOIN_CONF_IND, tagCONFCTRL_S_WAITING_JOIN_CONF, Handle, , "") \
    X(MOVE_TO_WAITING_ROOM_IND, void, Handle, , "") \
    X(REPORT_SITE_DETECT_RESULT, void, Result, , "") \
    X(REFUSE_OPEN_MIC_RESULT, void, Result, refuse_open_mic, "") \
    X(REFUSE_OPEN_MIC, char, Handle, , "") \
    X(INVITE_OPEN_CAMERA_RESULT, void, Result, invite_open_camera, "") \
    X(INVITE_OPEN_CAMERA, tagCONFCTRL_S_INVITE_OPEN_CAMERA, Value, , "") \
    X(REFUSE_OPEN_CAMERA_RESULT, void, Result, refuse_open_camera, "") \
    X(REFUSE_OPEN_CAMERA, char, Handle, , "") \
    X(SET_CAMERA_PERMISSION_RESULT, uint32_t, HandleResult, set_camera_permission, "") \
    X(ALLOW_ATTENDEE_OPEN_CAMERA_RESULT, void, Result, allow_attendee_open_camera, "") \
    X(MUTE_ALL, char, Value, , "") \
    X(LOGINED_GET_CONF_RESULT, tagCONFCTRL_S_BASIC_CONF_INFO, Result, query_basic_conf_info, "") \
    X(BOOK_CYCLE_CONF_RESULT, tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT, Result, book_cycle_conf, "cycle points and sub-conferences") \
    X(MODIFY_CYCLE_CONF_RESULT, void, Result, modify_cycle_conf, "") \
    X(MODIFY_SUB_CYCLE_CONF_RESULT, void, Result, modify_sub_cycle_conf, "") \
    X(CANCEL_CYCLE_CONF_RESULT, void, Result, cancel_cycle_conf, "") \
    X(CANCEL_SUB_CYCLE_CONF_RESULT, void, Result, cancel_sub_cycle_conf, "") \
    X(ALLOW_ATTENDEE_RENAME_RESULT, void, ResultValue, allow_attendee_rename, "") \
    X(WSS_RECONNER_WITH_REFRESH_TOKEN, void, Value, , "") \
    X(PUSH_USER_MSG_INVITATION_SETTING, void, ValueValue, , "") \
    X(SHARE_VMR_EVENT, void, Value, , "") \
    X(CONFERENCE_VOTE_INFO_NOTIFY, tagCONFCTRL_S_VOTE_INFO, Result, , "") \
    X(CONFERENCE_QUERY_NONCE_BY_TYPE_RESULT, tagCONFCTRL_S_NONCE_INFO, Result, query_vote_nonce, "") \
    X(SENSITIVE_WORD_UPDATE_IND, tagCONFCTRL_S_SENSITIVE_WORD_LIST, Handle, , "sensitive_words") \
    X(EXTEND_CONF_NOTIFY, tagCONFCTRL_S_EXTEND_CONF_NOTIFY, Handle, , "") \
    X(RECORD_ERR_CONF_NOTIFY, void, HandleValue, , "") \
    X(PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY, void, HandleValue, , "") \
    X(SET_EXTEND_CONF_DURATION_RESULT, void, HandleResult, set_extend_conf_duration, "") \
    X(CTREAT_CALLID_RESULT, void, HandleResult, , "") \
    X(DETECT_NETWORK, void, None, , "") \
    X(SET_ANNOTATION_PERMISSION_RESULT, void, HandleResult, set_label_permission, "") \
    X(SET_CONF_ANNOTATION_PERMISSION_RESULT, void, HandleResult, set_label_permission, "") \
    X(PUSH_USER_MSG_CORP_PARA_CHANGE, void, ValueValue, , "") \
    X(PUSH_CORP_PARA_REAL_TIME_NOTIFY, tagCONFCTRL_S_CORP_PARA_NOTIFY, ValueValue, , "") \
    X(PUSH_USER_MSG_SERVER_DOMAIN_STRATEGY_CHANGE, void, ValueValue, , "") \
    X(CONFJOIN_WEBSOCKET_FAILED, void, Result, , "") \
    X(CONF_OPERATE_TIMEOUT, void, None, conf_operate_timeout, "") \
    X(CONFCTRL_STATUS_CHANGE, void, Value, , "") \
    X(CONFCTRL_ESTABLISH_SUCCESS, void, None, start_wss, "") \
    X(START_AR_ASSIST_RESULT, void, HandleResult, start_ar_assist, "") \
    X(APPLY_DOC_OPER_RIGHT_RESULT, char, Result, app_doc_operate_right, "") \
    X(UPLOAD_PSTN_MISS_CALL_INFO_RESULT, tagCONFCTRL_S_PSTN_MISS_CALL_INFO, Result, , "") \
    X(CREATE_FOLDER_RESULT, char, Result, create_conf_doc, "") \
    X(DOC_QUERY_FILE_LIST_RESULT, tagCONFCTRL_S_DOC_FILE_LIST, Result, app_doc_query_file_list, "files") \
    X(DOC_DEL_FOLDER_RESULT, void, Result, app_doc_delete_folder, "") \
    X(APPLICATIONS_NOTIFY, char, Handle, , "") \
    X(CUSTOM_TRANS, tagCONFCTRL_S_CUSTOM_TRANS, HandleValue, , "") \
    X(REQUEST_LOCAL_RECORD_PERMISSION, void, HandleResult, request_local_record_permission, "") \
    X(REQUEST_LOCAL_RECORD_PERMISSION_PARAM_RESULT, void, Result, request_local_record_permission, "") \
    X(REQUEST_START_CLOUD_RECORD, void, HandleResult, request_start_cloud_record, "") \
    X(REQUEST_START_CLOUD_RECORD_PARAM_RESULT, void, Result, request_start_cloud_record, "") \
    X(HANDLE_REQUEST_ANNOTATION, char, Value, , "") \
    X(HANDLE_REQUEST_LOCAL_RECORD_PERMISSION, char, Handle, , "") \
    X(HANDLE_REQUEST_START_CLOUD_RECORD, char, Handle, , "") \
    X(HANDLE_ANSWER_LOCAL_RECORD_PERMISSION_REQUEST, char, Value, , "") \
    X(HANDLE_ANSWER_START_CLOUD_RECORD_REQUEST, char, Value, , "") \
    X(ANSWER_LOCAL_RECORD_PERMISSION_REQUEST, void, HandleResult, answer_local_record_permission_request, "") \
    X(ANSWER_START_CLOUD_RECORD_REQUEST, void, HandleResult, answer_start_cloud_record_request, "") \
    X(CORP_EVENT_UPDATE_CORP_TYPE, void, Value, , "") \
    X(APP_CONF_CTRL_PARA, tagCONFCTRL_S_APP_CONF_CTRL_PARA, None, , "") \
    X(NMX_LIVE_RESULT, void, ResultValue, nmx_live, "") \
    X(CONFCTRL_CREATE_BC_RESULT, void, Result, create_breakout_conf, "") \
    X(CONFCTRL_CONTROL_BC_RESULT, uint32_t, HandleResult, control_breakout_conf, "") \
    X(CONFCTRL_ADJUST_BC_ATTENDEES_RESULT, void, Result, adjust_BC_attendees, "") \
    X(SET_CONF_PERMISSION_MODE_RESULT, void, Result, set_conf_permission_mode, "") \
    X(GRANT_ATTENDEE_PERMISSION_RESULT, void, Result, grant_attendee_permission, "") \
    X(CONFCTRL_ADD_SUB_BC_RESULT, void, Result, add_breakout_subconf, "") \
    X(CONFCTRL_MODIFY_SUB_BC_RESULT, void, Result, modify_breakout_subconf, "") \
    X(CONFCTRL_DELETE_SUB_BC_RESULT, void, Result, delete_breakout_subconf, "") \
    X(CONFCTRL_BC_ASK_HELP_RESULT, tagCONFCTRL_S_ASK_HELP_RESULT, HandleResult, ask_help, "") \
    X(CONFCTRL_BC_ANSWER_HELP_RESULT, tagCONFCTRL_S_ANSWER_HELP_RESULT, HandleResult, answer_help, "") \
    X(CONFCTRL_BC_MOVE_ATTENDEE_RESULT, uint32_t, HandleResult, move_bc_attendee, "") \
    X(CONFCTRL_PRE_LEAVECONF_RESULT, tagCONFCTRL_S_PRE_LEAVE_CONF_RESULT, Handle, pre_leaveconf, "") \
    X(CONFCTRL_SET_BC_PURE_RESULT, void, Result, set_bc_pure_setting_info, "") \
    X(BC_SETTING_NOTIFY, tagCONFCTRL_S_BREAKOUT_SETTING_INFO, Handle, , "sub-conferences and attendees") \
    X(ALL_BC_ATTENDEE_NOTIFY, tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST, Handle, , "attendees") \
    X(DYNAMIC_BC_SUBCONF_NOTIFY, tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST, Handle, , "sub-conferences") \
    X(DYNAMIC_BC_ATTENDEES_NOTIFY, tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST, Handle, , "attendees") \
    X(CONFCTRL_SUBSCRIBE_CONF_NOTIFYS_RESULT, void, HandleResult, subscribe_conf_notifys, "") \
    X(CONFCTRL_BC_MOVE_ATTENDEE, tagCONFCTRL_S_MOVE_BREAKOUT_PARAM, Handle, , "") \
    X(CONFCTRL_ASK_HELP, tagCONFCTRL_S_ASK_HELP_PARAM, Handle, , "") \
    X(CONFCTRL_ANSWER_HELP, tagCONFCTRL_S_ANSWER_HELP_PARAM, Handle, , "") \
    X(CONFCTRL_BC_STOPPED, void, Handle, , "") \
    X(CONFCTRL_INVITE_INCOMMING, tagCONFCTRL_S_CONF_INCOMING_INFO, HandleValue, , "") \
    X(CONFCTRL_IVR_PLAY, tagCONFCTRL_S_IVR_PLAY_INFO, Handle, , "") \
    X(CONFCTRL_SERVER_MULTIPIC_NOTIFY, tagCONFCTRL_S_SERVER_MULTIPIC_INFO, Handle, , "") \
    X(CONFCTRL_WAITINGROOM_DYNAMIC_INF, tagCONFCTRL_S_WAITING_ROOM_DYNAMIC_INFO, Handle, , "") \
    X(CONFCTRL_WAITINGROOM_MANGER_LIST, tagCONFCTRL_S_WAITING_ROOM_MANAGER_LIST, Handle, , "managers") \
    X(CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, tagCONFCTRL_S_LANGUAGE_ROOM_INFO, Handle, , "") \
    X(CONFCTRL_NMX_DYNAMIC_LAN_CHANNEL, tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST, Handle, , "languages") \
    X(RETRIEVE_CHAIRMAN_RESULT, void, HandleResult, retrieve_chairman, "") \
    X(WEBSOCKET_AUTH_FAIL, void, Result, start_wss, "") \
    X(REJOIN_CONF_RESULT, void, HandleResult, join_conf, "") \
    X(MEDIA_AVAILABILITY_TIMEOUT, void, None, , "") \
    X(WSS_RECONNER_WITH_REFRESH_USERDATA, void, Value, , "") \
    X(NMX_MEDIA_REJOIN, tagCONFCTRL_S_NMX_MEDIA_REJOIN, Handle, , "") \
    X(ECHO_DETECTION, char, Handle, , "") \
    X(INCOMING_HANGUP, tagCONFCTRL_S_HANGUP_INFO, Handle, , "") \
    X(QUERY_CONF_INFO_FOR_JOIN_RESULT, tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_RESULT, Result, query_conf_info_for_join, "") \
    X(QUERY_USER_TOKEN_RESULT, tagCONFCTRL_S_QUERY_USER_TOKEN_RESULT, Result, query_user_token, "") \
    X(CONFCTRL_WEBSOCKT_LINK_STATUS_NOTIFY, char, Result, start_confctrl_wss, "") \
    X(CONF_MNG_DETECT_RESULT, tagCONFCTRL_S_CONF_MNG_DETECT_RESULT, None, conf_mng_detect, "") \
    X(PARTICIPANT_VIEW_NOTIFY, CONFCTRL_S_CUSTOM_MULTIPIC_INFO, Handle, , "") \
    X(RECV_POOR_NETWORK_QUALITY, PoorNetworkQualityNotifyInfo, Handle, , "") \
    X(WAITING_STATE_RESET_IND, char, HandleValue, , "") \
    X(WAITING_ROOM_SELF_UPDATE_IND, tagCONFCTRL_S_WAITING_SELF_UPDATE, Handle, , "") \
    X(LINK_JOIN_AUTH_CONF_RESULT, tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT, Result, link_join_auth_conf, "returnDesc") \
    X(QUERY_REGION_CONTROL_INFO_RESULT, tagCONFCTRL_S_REGION_CONTROL_INFO, ResultValue, query_region_control_info, "") \
    X(CONF_MNG_STATE_NOTIFY, void, HandleValue, , "") \
    X(SCAN_JOIN_CONF_BY_PROXY_RESULT, tagCONFCTRL_S_SCAN_JOIN_CONF_RESULT, Result, , "") \
    X(OPERATE_NETWORK_ERROR_NOTIFY, void, HandleValue, , "") \
    X(APP_REFRESH_NMX_RESULT, tagCONFCTRL_S_REFRESH_NMX_RESULT, Handle, Apply_Refresh_Nmx, "") \
    X(TRANSFER_CHAIRMAN_NOTIFY, tagCONFCTRL_S_TRANSFER_CHAIRMAN, Handle, , "") \
    X(RECV_MSG_FROM_CONTROLLER_NOTIFY, char, None, , "") \
    X(IMAGE_AUDIT_RESULT_NOTIFY, tagCONFCTRL_S_IMAGE_AUDIT_RESULT, None, , "") \
    X(CONF_IM_NOTIFY, tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO, Handle, , "messages and their receivers") \
    X(WAITING_ROOM_IM_NOTIFY, tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO, Handle, , "messages and their receivers") \
    X(BROADCAST_IM_NOTIFY, tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO, Handle, , "messages and their receivers") \
    X(SEND_CHAT_MESSAGE_RESULT, tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT, HandleResult, send_chat_message, "") \
    X(QUERY_CHAT_MESSAGE_RESULT, tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT, HandleResult, query_chat_message, "messages and their receivers") \
    X(APP_NOTIFY, tagCONFCTRL_S_APP_NOTIFY_LIST, Handle, , "items") \
    X(RE_QUERY_CHAT_MESSAGE_NOTIFY, void, Handle, , "") \
    X(PUBLIC_MEDIA_RESULT_NOTIFY, void, Value, , "") \
    X(HEARTBEAT_NOTIFY, void, Value, , "") \
    X(CONFCTRL_WEBSOCKT_CREATE_INFO_NOTIFY, char, ValueValue, , "") \
    X(CONFCTRL_JOIN_CONF_ACTION_NOTIFY, char, None, , "") \
    X(VIDEO_MAX_RECV_BANDWIDTH_NOTIFY, void, Value, , "") \
    X(DATA_MAX_RECV_BANDWIDTH_NOTIFY, void, Value, , "") \
    X(START_PROJECTION_RESULT, tagCONFCTRL_S_START_PROJECTION_RESULT, Result, start_projection, "") \
    X(LOCAL_PROJECTION_RESULT, tagCONFCTRL_S_LOCAL_PROJECTION_RESULT, Result, loacl_projection, "") \
    X(SWITCH_PROJECTION_TO_CONF_RESULT, void, Result, switch_projection_to_conf, "") \
    X(DATACONF_START_SHARE_FAILED, void, Value, , "") \
    X(DATACONF_SHARE_INIT_FAILED, void, ValueValue, , "") \
    X(PARTICIPANT_IN_CONF_RESULT, tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT, Result, participant_in_conf, "") \
    X(YEL_MNG_LINK_STATUS_CHANGE, void, Value, , "") \
    X(SET_AUTOMUTE_RESULT, void, Result, set_auto_mute, "") \
    X(CONFCTRL_MEDIA_NET_NOTIFY, void, Value, , "") \
    X(AVATRIX_START_CHAT_RESULT, void, Result, , "") \
    X(AVATRIX_START_SPEAKING, void, None, , "") \
    X(AVATRIX_STOP_SPEAKING, void, None, , "") \
    X(AVA_TRIX_ROOMINFO_LIST, tagCONFCTRL_S_AVATRIX_ROOM_LIST, Handle, , "rooms") \
    X(INTERPRETER_GROUP_NOTIFY, tagCONFCTRL_S_INTERPRETER_GROUP_LIST, Handle, , "groups and their interpreters") \
    X(GET_AVATRIX_ROOMTOKEN, void, Result, , "") \
    X(VIRTUAL_HUMAN_DRIVE_INFO, tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST, HandleValue, , "items") \
    X(SPEAKER_SPEECH_CONTENT_RESULT, tagCONFCTRL_S_SPEAKER_SPEECH_LIST, Handle, , "speakers and their contents") \
    X(WEBINAR_STATES_RESULT, void, Value, , "") \
    X(SPEAKER_CHANGE_RESULT, void, Handle, , "") \
    X(GET_AVATRIX_TTS_TOKEN, char, Result, get_avatrix_tts_token, "") \
    X(GET_AVATRIX_TTS_VOICE_DATA, tagCONFCTRL_S_TTS_VOICE_DATA, None, tts_text_drive, "voiceData") \
    X(SET_EXTEND_FIELD_RESULT, void, Result, , "") \
    X(RECV_HIS_TEXT_NOTIFY, tagCONFCTRL_S_HIS_TEXT_INFO, Handle, , "") \
    X(KVT_WEBSOCKT_STATUS_NOTIFY, void, ResultValue, start_kvt_wss, "") \
    X(RECV_HIS_MSG_NOTIFY, char, None, , "") \
    X(TTS_WEBSOCKT_STATUS_NOTIFY, void, ResultValue, start_tts_wss, "") \
    X(ZAVO_WEBSOCKT_STATUS_NOTIFY, void, ResultValue, , "") \
    X(CLEAR_AND_SMOOTH_CHANGE_NOTIFY, void, Value, , "") \
    X(BROADCAST_AUX_PIC_RESULT, void, HandleResult, broadcast_aux_pic, "") \
    X(CANCEL_BROADCAST_AUX_PIC_RESULT, void, HandleResult, broadcast_aux_pic, "") \
    X(RESPONSE_ANNOTATION_NOTIFY, char, Value, , "") \
    X(CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY, tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY, Handle, , "") \
    X(RESET_ZAVO_DRIVE_NOTIFY, void, Handle, , "") \
    X(MODIFY_ZAVO_INFO_NOTIFY, tagCONFCTRL_S_MODIFY_ZAVO_INFO, Handle, , "") \
    X(HEART_HANGUP, void, Handle, , "") \
    X(HANGUP_ATTENDEE_RESULT_NO_CONF, void, HandleResult, , "") \
    X(QUERY_REGION_CONTROL_INFO_EX_RESULT, tagCONFCTRL_S_REGION_CONTROL_INFO, ResultValue, query_region_control_info_ex, "") \
    X(SET_WATER_MARK_ENABLE_RESULT, void, ResultValue, set_water_mark_enable, "") \
    X(SET_FORBIDDEN_SCREEN_SHOTS_ENABLE_RESULT, void, ResultValue, set_forbidden_screen_shots_enable, "") \
    X(RECV_CORP_SERVICE_TP_CHANGE, void, None, , "") \
    X(SWITCH_DEPLOY_MODE_NOTIFY, void, ValueValue, , "") \
    X(INTELLIGENT_ASSISTANT_STATE_NOTIFY, tagCONFCTRL_S_INTELLIGENT_ASSISTANT_STATE, Handle, , "") \
    X(SET_QA_MODE_RESULT, void, HandleResult, set_qa_mode, "") \
    X(INVITE_INTELLIGENT_ASSISTANT_RESULT, void, HandleResult, invite_intelligent_assistant, "") \
    X(OPERATE_INTELLIGENT_ASSISTANT_RESULT, void, HandleResult, operate_intelligent_assistant, "") \
    X(REQUEST_INVITE_INTELLIGENT_ASSISTANT_RESULT, void, HandleResult, request_invite_intelligent_assistant, "") \
    X(HANDLE_REQUEST_INVITE_INTELLIGENT_ASSISTANT, char, Handle, , "") \
    X(ANSWER_INVITE_INTELLIGNET_ASSISTANT_REQUEST, void, HandleResult, answer_invite_intelligent_assistant_request, "") \
    X(HANDLE_INVITE_INTELLIGNET_ASSISTANT_REQUEST, char, Value, , "") \
    X(SET_CUSTOM_INFO_RESULT, void, Result, set_custom_info, "") \
    X(SET_DATA_GUARD_AUDIO_ENABLE_RESULT, void, ResultValue, set_data_guard_audio_enable, "") \
    X(SET_DATA_GUARD_VIDEO_ENABLE_RESULT, void, ResultValue, set_data_guard_video_enable, "") \
    X(INVITE_HANGUP_INFO, tagCONFCTRL_S_HANGUP_INFO, Handle, , "") \
    X(REPORT_SIMCALL_STATUS_CONFRECONNECT, void, Handle, , "") \
    X(SEND_P2P_CONF_RECORD_NOTIFY, tagCONFCTRL_S_CONF_INCOMING_INFO, HandleValue, , "") \
    X(CALL_SECONDARY_DIALING_RESULT, void, HandleResult, call_secondary_dialing, "") \
    X(SET_REC_PICTURE_RESULT, void, HandleResult, set_conf_record_picture_layout, "") \
    X(UT_EVENT_ADD_ARGS, tagCONFCTRL_S_UT_EVENT_ARGS, None, , "") \
    X(SET_MULTISHARE_TYPE_RESULT, void, HandleResult, set_multi_share_type, "") \
    X(REQUEST_PERMISSION_RESULT, void, HandleResult, request_permission, "") \
    X(REQUEST_PERMISSION_NOTIFY, char, Value, , "") \
    X(ANSWER_PERMISSION_RESULT, void, ResultValue, answer_permission_request, "") \
    X(ANSWER_PERMISSION_NOTIFY, char, ValueValue, , "")
// clang-format on

/// One row of this list by its event, for code that knows the event at compile time.
template <uint32_t event>
struct OkoEvent;

// Makes one full specialisation from a row; the request and arrays columns are not used here.
// OkoEvent itself is only declared, so using it with a number that has no row is a compile error
// instead of a silent default. Record may be void: a Record pointer is still valid then, but
// sizeof(Record) is not, and generic code has to branch first. For a text Record is char, so
// sizeof(Record) is 1 and not the length of the text.
#define OKO_EVENT_TRAITS(event, record, params, request, arrays)          \
    template <>                                                           \
    struct OkoEvent<CONFCTRL_E_EVT_##event> {                             \
        using Record = record;                                            \
        static constexpr OkoEventParams kParams = OkoEventParams::params; \
    };
// The rows have no separators of their own, so each macro passed to the list must supply them:
// this one ends in a semicolon, the table's macro in a comma. As an example, the row
// JOIN_CONF_RESULT makes OkoEvent<CONFCTRL_E_EVT_JOIN_CONF_RESULT> with
// tagCONFCTRL_S_SIGNATURE_INFO as Record and HandleResult as kParams. Two rows with the same event
// number would define the same specialisation twice, which does not compile.
OKO_CONFCTRL_EVENT_RECORDS(OKO_EVENT_TRAITS)
#undef OKO_EVENT_TRAITS

/// The list as a table, for code that gets events as numbers at run time.
struct OkoEventRow {
    // The key for a search at run time. The row's index in the table is only its position in the
    // list, and nothing here makes that index equal to this number.
    uint32_t event;
    // Can be passed directly to PlaceEventParams. It comes from the same column as OkoEvent's
    // kParams, so both views of an event agree.
    OkoEventParams params;
    // A string literal, so it lives as long as the program and must not be freed. For a
    // notification it is an empty string and not null, because the macro turns an empty argument
    // into text. It is no unique key: BROADCAST_ATTENDEE_RESULT and
    // CANCEL_BROADCAST_ATTENDEE_RESULT both name broadcast_attendee, so a search by request can
    // match more than one row.
    const char* request;
    // Words for a reader, not a list of field names to parse: some match a field, such as "items",
    // others are phrases such as "messages and their receivers". Copying the bytes of such a
    // record copies its pointers but not the arrays behind them.
    const char* arrays;
};

// Being inline, the table is one object shared by all source files that include this header. The
// request column is turned into text with the # operator, while the arrays column is already a
// string literal and is used as it is. The record type has no place in a row, since a type cannot
// be stored as a value; code that needs it for an event known only at run time has to expand the
// list itself, for instance into the cases of a switch.
inline constexpr OkoEventRow kOkoEventRows[] = {
#define OKO_EVENT_ROW(event, record, params, request, arrays) \
    {CONFCTRL_E_EVT_##event, OkoEventParams::params, #request, arrays},
    OKO_CONFCTRL_EVENT_RECORDS(OKO_EVENT_ROW)
#undef OKO_EVENT_ROW
};

// The two numbers in the order in which OkoConfctrlNotify takes them. The function below fills
// this struct by position, so swapping the fields would swap the parameters of every layout that
// uses both.
struct OkoEventParamPair {
    uint32_t param1;
    uint32_t param2;
};

/// Puts the parameters of an event where the code that handles the event expects them.
constexpr OkoEventParamPair PlaceEventParams(OkoEventParams params, uint32_t confHandle, uint32_t result,
                                             uint32_t value, uint32_t secondValue = 0) {
    // The layout alone decides which arguments are used; the others are dropped without notice.
    // With handle 5, result 0 and value 7, HandleResult gives 5 and 0, HandleValue gives 5 and 7,
    // ResultValue gives 0 and 7, and Value gives 7 and 0. The three numbers have the same type, so
    // callers must keep the order handle, result, value themselves. There is no default case,
    // which lets compilers that check switches over enums warn when a new layout is not handled.
    switch (params) {
        case OkoEventParams::None:
            break;
        case OkoEventParams::Handle:
            // A result or value passed along with this layout is lost, so a sender that has one to
            // report must put it in the record.
            return {confHandle, 0};
        case OkoEventParams::HandleResult:
            return {confHandle, result};
        case OkoEventParams::HandleValue:
            return {confHandle, value};
        case OkoEventParams::Result:
            return {result, 0};
        case OkoEventParams::ResultValue:
            return {result, value};
        case OkoEventParams::Value:
            return {value, 0};
        case OkoEventParams::ValueValue:
            // secondValue defaults to 0, so a caller that forgets it for an event with this layout
            // still compiles and sends 0 as param2.
            return {value, secondValue};
    }
    // Reached for None, and also for a number cast to OkoEventParams that matches no layout.
    // Without this return such a value would run off the end of the function, which is undefined
    // behaviour.
    return {0, 0};
}

namespace oko_confctrl_detail {

// The event numbers as events.h lists them, taken from its own macro list and not from the rows
// above. Only this independence makes the comparison below meaningful: an array built from the
// rows would always match them. The name column is not needed here.
constexpr uint32_t kEventIds[] = {
#define OKO_EVENT_ID_ROW(id, name) id,
    OKO_CONFCTRL_EVENTS(OKO_EVENT_ID_ROW)
#undef OKO_EVENT_ID_ROW
};

// Runs in the compiler and compares the two lists position by position. It can do so because both
// arrays are constexpr, which makes their elements readable in a constant expression. It has to be
// defined before the static_assert that calls it.
constexpr bool HasARowForEveryEvent() {
    constexpr size_t count = sizeof kEventIds / sizeof kEventIds[0];
    // Must come before the loop, which uses one count for both arrays. With too few rows the loop
    // would read past the table's end, which is not allowed in a constant expression; with too
    // many, the surplus rows at the end would never be looked at.
    if (count != sizeof kOkoEventRows / sizeof kOkoEventRows[0]) return false;
    for (size_t i = 0; i < count; i++) {
        // Comparing by position also catches rows in the wrong order. If the second and third rows
        // were swapped, the counts would still agree, but the numbers would differ at i = 1 and
        // the function would return false.
        if (kEventIds[i] != kOkoEventRows[i].event) return false;
    }
    return true;
}
// Checked in every source file that includes this header, so an event added to events.h without a
// row here stops the build. It covers only the numbers and their order. A wrong record type,
// layout, request or arrays text in a row still compiles, and code that relies on the row would
// then misread the event, so these columns have to be checked by hand whenever a row is added or
// changed.
static_assert(HasARowForEveryEvent(), "one row for each event, in the order of events.h");

}  // namespace oko_confctrl_detail
