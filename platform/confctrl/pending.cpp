/*
 * Answers a set of oko_confctrl requests with fixed values: the int functions return kNotBuilt,
 * and those that return uint32_t give 0, because their return value is the answer itself. No
 * function here reads its arguments, keeps state or sends an event, so calls may come in any order
 * and number. Some of the same functions are also defined in people.cpp, where they do their work,
 * and the signatures must stay alike in both places. QVO_PENDING belongs in front of each
 * definition here, since two ordinary definitions of one function clash when the program is
 * linked.
 */
#include "oko_confctrl/operations.h"

#include "pending.h"

// A request that is not built yet is refused, so that nobody waits for its event.

namespace {
// One nonzero code for all refusals. A caller that gets it must take the request as finished and
// must not read an output it passed: the uint32_t* of oko_confctrl_create_conf, for example, is
// left unwritten.
constexpr int kNotBuilt = 1;
}

// clang-format off
QVO_PENDING int oko_confctrl_create_conf(const tagCONFCTRL_S_CREATE_CONF_INFO&, uint32_t*) { return kNotBuilt; }
// Nothing is stored, so a repeated call adds nothing up, and a later change or cancellation finds
// no booking that was made here.
QVO_PENDING int oko_confctrl_book_conf(const tagCONFCTRL_S_BOOK_CONF_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_book_cycle_conf(const tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_conf(const tagCONFCTRL_S_MODIFY_CONF_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_cycle_conf(const tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_sub_cycle_conf(const tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_cancel_cycle_conf(const tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_cancel_sub_cycle_conf(const tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM&) { return kNotBuilt; }
// The string and the number are ignored, so null passes unnoticed. A body that reads them has to
// check for null first, as oko_confctrl_remove_attendee in people.cpp does.
QVO_PENDING int oko_confctrl_delete_conf(const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_change_vmr_info(const tagCONFCTRL_S_CHANGE_VMR_INFO&) { return kNotBuilt; }
// Both pointers are to const, so a body cannot hand its findings back through them. It has to
// deliver them in another way, such as an event.
QVO_PENDING int oko_confctrl_get_conf_authinfo(const char*, uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_get_conf_info(const tagCONFCTRL_S_GET_CONF_INFO_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_get_vmr_list(const tagCONFCTRL_S_SERVER_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_basic_conf_info(const char*, const char*) { return kNotBuilt; }
// The order of the two 64-bit values is not checked, and swapped arguments compile without
// complaint.
QVO_PENDING int oko_confctrl_query_history_conflist(uint64_t, uint64_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_history_conf_attendee(const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_history_conf_record_file(const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_vote_nonce(const char*) { return kNotBuilt; }
// The name begins with oko_conctrl, unlike its neighbours with oko_confctrl. Callers link to this
// exact spelling, so it has to stay.
QVO_PENDING int oko_conctrl_query_region_control_info(const tagCONFCTRL_S_REGION_CONTROL_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_conctrl_query_region_control_info_ex(const tagCONFCTRL_S_REGION_CONTROL_PARAM&) { return kNotBuilt; }
// No member and no handle come into being here, so a caller has no conference handle to use in
// later requests.
QVO_PENDING int oko_confctrl_join_conf(const tagCONFCTRL_S_JOIN_CONF_PARAM&) { return kNotBuilt; }
// The refusal changes no member. A user who is being called stays in Place::Called, and
// sim::GiveUpCalling in notices.cpp can still send the hangup.
QVO_PENDING int oko_confctrl_accept_conf(uint32_t, uint32_t, const tagCONFCTRL_S_ACCEPT_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_reject_conf(uint32_t, uint32_t) { return kNotBuilt; }
// Takes the same record type that CallTo in notices.cpp fills for an incoming call. A field added
// for the answer has to be filled there too.
QVO_PENDING int oko_confctrl_answer_invite_join_conf(const tagCONFCTRL_S_CONF_INCOMING_INFO&, uint32_t, uint32_t) { return kNotBuilt; }
// Takes the record type that sim::GiveUpCalling sends. Only confId is set there and the rest is
// zero, so a body can rely on no other field of it.
QVO_PENDING int oko_confctrl_process_invite_hangup_info(const tagCONFCTRL_S_HANGUP_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_participant_in_conf(const tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_joinconf(uint32_t, const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_join_nmxmedia(uint32_t, const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_Apply_Refresh_Nmx(uint32_t, int32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_refresh_rtc_signature(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_pre_leaveconf(uint32_t, const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM&) { return kNotBuilt; }
// The member stays where it was, so a client that goes on as if it had left would still get the
// events of the conference.
QVO_PENDING int oko_confctrl_leave_conf(const tagCONFCTRL_S_LEAVE_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_end_conf(uint32_t, int32_t) { return kNotBuilt; }
// The caller must not count on a first set of conference data after this call, because no event is
// sent from here.
QVO_PENDING int oko_confctrl_subscribe_conf_info(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_subscribe_conf_info_for_3L_audience(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_subscribe_conf_notifys(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_subscribe_pre_conf_info(uint32_t, uint32_t) { return kNotBuilt; }
// The message text is not read, so its form is not checked and a malformed one gets the same
// answer as a good one.
QVO_PENDING int oko_confctrl_subscribe_by_msg(uint32_t, uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_re_subscribe_audience(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_subscribe_subtitle_lang(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_lockconf(uint32_t, uint32_t) { return kNotBuilt; }
// Takes three numbers after the handle, all uint32_t. The compiler cannot notice swapped
// arguments, so a body must keep to the order in the declaration.
QVO_PENDING int oko_confctrl_lock_share(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_pause_conf(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_pause_state(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_extend_conf_duration(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_call_in_restriction(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_audience_video_layout(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_multi_share_type(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_interrupt_share_permission(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_water_mark_enable(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_forbidden_screen_shots_enable(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_data_guard_audio_enable(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_data_guard_video_enable(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_qa_mode(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_custom_info(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_init_vote_after_switch_role(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_submit_conf_notice_info(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM&) { return kNotBuilt; }
// The cloudRecordState of the meeting is not touched. If it was 0, a later sim::FailRecording
// therefore finds no recording to fail and tells nobody.
QVO_PENDING int oko_confctrl_record_broadcast(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_rtc_record_broadcast(uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_nmx_live(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_ai_conf_record(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_conf_record_picture_layout(uint32_t, const tagCONFCTRL_S_PICTURE_LAYOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_client_record_mode(uint32_t, uint32_t) { return kNotBuilt; }
// In people.cpp this goes through Report, which writes audioRecordState of the caller's own
// record. Here the record keeps its old value.
QVO_PENDING int oko_confctrl_set_audio_record_state(uint32_t, uint32_t) { return kNotBuilt; }
// The definition in people.cpp hands the status to SetLocalRecording of the world and does not
// write a field itself, unlike most of the other reports there.
QVO_PENDING int oko_confctrl_report_client_record_status(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_open_subtitle(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_asr_language(uint32_t, uint32_t) { return kNotBuilt; }
// The channels of the meeting stay as they are. Their isWorking flag is set elsewhere, by
// sim::Interpret in notices.cpp, and does not depend on this request.
QVO_PENDING int oko_confctrl_set_language_channel(uint32_t, const tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_join_lan_channel_notify(uint32_t, const tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_interpreter_confirm(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_invite_intelligent_assistant(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_request_invite_intelligent_assistant(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_operate_intelligent_assistant(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_start_ar_assist(uint32_t, uint32_t) { return kNotBuilt; }
// In people.cpp this sets showDigitalMan of the caller's own record, so it concerns the caller and
// no other participant.
QVO_PENDING int oko_confctrl_show_digital_man(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_send_chat_message(uint32_t, const tagCONFCTRL_S_CHAT_MESSAGE&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_chat_message(uint32_t, const tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_create_conf_doc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_app_doc_delete_folder(const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_app_doc_operate_right(uint32_t, const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_app_doc_query_file_list(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM&) { return kNotBuilt; }
// The second argument has no type, so the compiler accepts a pointer to any object. A body has to
// agree with its callers on what it points to before it casts.
QVO_PENDING int oko_confctrl_get_data_conf_param(uint32_t, const void*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_start_share_failed(uint32_t) { return kNotBuilt; }
// The definition in people.cpp takes the list as a whole, all or nothing, and answers by events.
// Here the return value is the whole answer, and ADD_ATTENDEE_RESULT does not follow.
QVO_PENDING int oko_confctrl_add_attendee(uint32_t, const tagCONFCTRL_S_ATTENDEE_LIST&) { return kNotBuilt; }
// No handle is passed. The record names the conference by confId and carries confPwd, which
// people.cpp compares before it invites; here neither is looked at.
QVO_PENDING int oko_confctrl_add_attendee_with_pwd(const tagCONFCTRL_S_ATTENDEE_WITH_PWD&) { return kNotBuilt; }
// Takes the number first and the participant id second. Both are const char*, so swapped arguments
// compile; people.cpp uses the id if it is not empty and the number otherwise.
QVO_PENDING int oko_confctrl_remove_attendee(uint32_t, const char*, const char*) { return kNotBuilt; }
// People.cpp answers this with the same event as oko_confctrl_remove_attendee, so a client that
// waits for both cannot tell them apart by the event.
QVO_PENDING int oko_confctrl_remove_audience(uint32_t, const char*) { return kNotBuilt; }
// The handle is not looked up here, so a conference that is over gets the same refusal as a
// running one. People.cpp has a separate result event for that case.
QVO_PENDING int oko_confctrl_hang_up_attendee(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_call_secondary_dialing(uint32_t, const char*, uint32_t) { return kNotBuilt; }
// No result event exists for this request even in people.cpp, which only accepts it. The client
// sees the effect in the changed participants.
QVO_PENDING int oko_confctrl_roll_call_attendee(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_open_waiting_room(uint32_t, uint32_t) { return kNotBuilt; }
// The participant keeps the old place and gets no MOVE_TO_WAITING_ROOM_IND, so nobody waits who
// was not waiting before.
QVO_PENDING int oko_confctrl_move_to_waiting_room(uint32_t, const char*) { return kNotBuilt; }
// The last two numbers are isAllowAll and isCurrentMeetingAllow, in this order. They are of one
// type, and people.cpp turns them into different bits of its result.
QVO_PENDING int oko_confctrl_allow_waiting_attendee_enter(uint32_t, const char*, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_remove_waiting_attendee(uint32_t, const tagCONFCTRL_S_REMOVE_WAITING_PARAM&) { return kNotBuilt; }
// The handle is inside the record, as confHandle, and not a separate argument as in most
// neighbours. People.cpp takes it from there.
QVO_PENDING int oko_confctrl_rename_site(const tagCONFCTRL_S_RENAME_SITE_PARAM&) { return kNotBuilt; }
// The id comes before the new name. Both are plain strings, so swapped arguments compile and would
// look for a participant with the id of the name.
QVO_PENDING int oko_confctrl_chairman_rename(uint32_t, const char*, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_allow_attendee_rename(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING uint32_t oko_confctrl_is_allow_rename() { return 0; }
// The flag comes before the participant id here, while oko_confctrl_mute_attendee has the id
// first.
QVO_PENDING int oko_confctrl_handup(uint32_t, uint32_t, const char*) { return kNotBuilt; }
// Neither the status of the conference nor a single microphone changes, and participants get no
// MUTE_ALL event.
QVO_PENDING int oko_confctrl_mute_conf(uint32_t, const tagCONFCTRL_S_MUTE_CONF_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_mute_attendee(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_ummute(uint32_t, uint32_t) { return kNotBuilt; }
// The terminal type comes before the flag. Both are uint32_t and both can be 1, so swapped
// arguments go unnoticed.
QVO_PENDING int oko_confctrl_set_auto_mute(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_refuse_open_mic(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_music_mode(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_invite_open_camera(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_refuse_open_camera(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_allow_attendee_open_camera(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_camera_permission(uint32_t, uint32_t) { return kNotBuilt; }
// The client's own microphone state is lost here: the record of the participant keeps its old
// isMute, and others go on seeing that.
QVO_PENDING int oko_confctrl_ind_dev_status(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
// Of the two states that follow the handle, people.cpp stores only the second one in the record.
QVO_PENDING int oko_confctrl_notice_camera_state(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_audio_state(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_speaking_status(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_telcall_state(uint32_t, uint32_t) { return kNotBuilt; }
// People.cpp accepts this without storing anything, so the two definitions differ in what they
// return and not in what they change.
QVO_PENDING int oko_confctrl_set_terminal_device_param(uint32_t, const tagCONFCTRL_S_TERMINAL_DEVICE_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_client_capability(const tagCONFCTRL_S_CLIENT_CAPABILITY&) { return kNotBuilt; }
// The record points to a separate array of ids that belongs to the caller. A body that works later
// than the call has to copy the ids first, as people.cpp does.
QVO_PENDING int oko_confctrl_echo_detection(const tagCONFCTRL_S_ECHO_DETECTION_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_poor_network_quality(uint32_t, const CmsQualityReport&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_broadcast_attendee(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_broadcast_aux_pic(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_broadcast_multi_picture(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_request_chairman(uint32_t, const char*, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_release_chairman(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_retrieve_chairman(uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_transfer_chairman(uint32_t, const char*) { return kNotBuilt; }
// The roles stay as they were. In people.cpp, isCohost decides who may mute others or lower their
// hands, so these rights do not change either.
QVO_PENDING int oko_confctrl_set_cohost(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_switch_role_by_chairman(uint32_t, const tagCONFCTRL_S_SWITCH_ROLE_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_allow_audience_speak(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_allow_audience_join(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_chat_permission(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_label_permission(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_conf_permission_mode(uint32_t, const tagCONFCTRL_S_PERMISSION_MODE_LIST&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_grant_attendee_permission(uint32_t, const char*, const tagCONFCTRL_S_PERMISSION_POINT_LIST&, uint32_t) { return kNotBuilt; }
// Nobody is asked, so no answer will arrive. A client has to close its waiting state as soon as it
// gets the refusal.
QVO_PENDING int oko_confctrl_request_permission(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_permission_request(uint32_t, const tagCONFCTRL_S_PERMISSION_ANSWER_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_allow_attendee_record(uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_request_local_record_permission(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_local_record_permission_request(uint32_t, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_request_start_cloud_record(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_start_cloud_record_request(uint32_t, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_invite_intelligent_assistant_request(uint32_t, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_invite_share(uint32_t, uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_share(uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_request_annotation(uint32_t, const char*) { return kNotBuilt; }
// The spelling resopnse is part of the name that callers link to, and a body elsewhere must carry
// it too.
QVO_PENDING int oko_confctrl_resopnse_annotation(uint32_t, uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_create_breakout_conf(uint32_t, const tagCONFCTRL_S_CREATE_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_bc_pure_setting_info(uint32_t, const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_control_breakout_conf(uint32_t, uint32_t, const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_add_breakout_subconf(uint32_t, const tagCONFCTRL_S_ADD_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_modify_breakout_subconf(uint32_t, const tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_delete_breakout_subconf(uint32_t, const tagCONFCTRL_S_DELETE_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_adjust_BC_attendees(uint32_t, const tagCONFCTRL_S_ADJUST_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_move_bc_attendee(uint32_t, const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_ask_help(uint32_t, const tagCONFCTRL_S_ASK_HELP_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_answer_help(uint32_t, const tagCONFCTRL_S_ANSWER_HELP_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_start_wss(const tagCONFCTRL_S_START_WSS_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_create_wss_link() { return kNotBuilt; }
QVO_PENDING int oko_confctrl_clean_token() { return kNotBuilt; }
// The spelling destory is part of the name that callers link to. No connection is closed and no
// status is set here.
QVO_PENDING int oko_confctrl_destory_wss_and_set_status() { return kNotBuilt; }
// The result is the status itself and not a code for success, so kNotBuilt would be taken for a
// status of 1.
QVO_PENDING uint32_t oko_confctrl_get_confctrl_status() { return 0; }
// As with the status above, 0 is the answer and not a sign of success. The handle is not checked,
// so an unknown one gives 0 as well.
QVO_PENDING uint32_t oko_confctrl_get_link_status(uint32_t) { return 0; }
// The buffer is not written, not even with an ending zero. A caller must look at the return value
// before it reads the text.
QVO_PENDING int oko_confctrl_get_region_name(char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_switch_region_name(const char*) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_yel_server(const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_anonymous_server_params(const tagCONFCTRL_S_SERVER_INFO&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_http_set_proxy(const tagCONFCTRL_S_HTTP_PROXY_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_ip_changed(uint32_t) { return kNotBuilt; }
// A report from the client is refused like a request. Nothing depends on the answer here, because
// no state is kept.
QVO_PENDING int oko_confctrl_nostream_notify(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_conf_operate_timeout() { return kNotBuilt; }
QVO_PENDING int oko_confctrl_enable_chip_encrypt(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_send_msg_to_controller(const char*) { return kNotBuilt; }
// The record type has no tagCONFCTRL_S_ prefix, and the same holds for the two detection requests
// below.
QVO_PENDING int oko_confctrl_detect_any_port(uint32_t, const AnyPortDetectParam&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_detect_single_port(uint32_t, const SinglePortDetectParam&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_set_detect_srvs(const DetectSrvsParam&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_detect_net(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_conf_mng_detect(const tagCONFCTRL_S_CONF_MNG_DETECT_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_get_link_conf_random(const tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_link_join_auth_conf(const tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_conf_info_for_join(uint32_t, const tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_query_user_token(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_start_confctrl_wss(const tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_start_projection(const tagCONFCTRL_S_START_PROJECTION_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_loacl_projection(const tagCONFCTRL_S_LOCAL_PROJECTION_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_switch_projection_to_conf(uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_get_avatrix_tts_token(uint32_t, const tagCONFCTRL_S_AVATRIX_ROOM_INFO&) { return kNotBuilt; }
// Takes the same record type as oko_confctrl_start_wss and oko_confctrl_start_kvt_wss, so a change
// to that type touches all three.
QVO_PENDING int oko_confctrl_start_tts_wss(const tagCONFCTRL_S_START_WSS_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_stop_tts_wss() { return kNotBuilt; }
QVO_PENDING int oko_confctrl_tts_text_drive(const tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM&, uint32_t) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_zavo_job_state(uint32_t, const tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_report_local_subtitle(uint32_t, const tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM&) { return kNotBuilt; }
QVO_PENDING int oko_confctrl_start_kvt_wss(const tagCONFCTRL_S_START_WSS_PARAM&) { return kNotBuilt; }
// Stopping is refused even though nothing was started here. Clean-up code in a caller should not
// treat this answer as a reason to try again.
QVO_PENDING int oko_confctrl_stop_kvt_wss() { return kNotBuilt; }
