/*
 * Declares the calls with which the application creates, books, queries, joins, controls and
 * leaves conferences. Input goes in as plain values or as records from the included headers.
 * Results such as a created conference or a refreshed signature arrive later as events, so the
 * returned int is not the answer itself. Many calls name their conference by confHandle, while
 * bookings and queries use ids. The result of a call marked nodiscard has to be looked at; for the
 * others, such as leaving and ending, it may be dropped.
 */
#pragma once

#include <cstdint>

#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/request_records.h"
#include "oko_confctrl/server_records.h"

// Conferences: creating, booking and querying them, joining and leaving, and requests that concern a
// conference as a whole.

// Creating, booking, changing.

/// The event brings the handle to use for the conference.
[[nodiscard]] int oko_confctrl_create_conf(const tagCONFCTRL_S_CREATE_CONF_INFO& info, uint32_t* confHandle);
// Takes a start time and a length where oko_confctrl_create_conf takes the microphone and camera
// state, and has no parameter that returns a handle.
[[nodiscard]] int oko_confctrl_book_conf(const tagCONFCTRL_S_BOOK_CONF_INFO& info);
[[nodiscard]] int oko_confctrl_book_cycle_conf(const tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO& info);
// The record has no marker for fields that stay as they are, so a zero cannot be told from a field
// that was forgotten. Fill it from the current conference and then change what is needed.
[[nodiscard]] int oko_confctrl_modify_conf(const tagCONFCTRL_S_MODIFY_CONF_INFO& info);
[[nodiscard]] int oko_confctrl_modify_cycle_conf(const tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO& info);
// A series is named by confId alone. A single conference of the series also needs subConfID, which
// is why the sub_cycle calls have records of their own.
[[nodiscard]] int oko_confctrl_modify_sub_cycle_conf(const tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM& param);
[[nodiscard]] int oko_confctrl_cancel_cycle_conf(const tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM& param);
[[nodiscard]] int oko_confctrl_cancel_sub_cycle_conf(const tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM& param);
[[nodiscard]] int oko_confctrl_delete_conf(const char* confId, uint32_t endOnlineConf);
// The record holds both passwords of the room. It is copied before the call returns, so the caller
// can wipe its own copy right afterwards.
[[nodiscard]] int oko_confctrl_change_vmr_info(const tagCONFCTRL_S_CHANGE_VMR_INFO& info);

// Queries.

[[nodiscard]] int oko_confctrl_get_conf_authinfo(const char* confId, uint32_t confIdSize, const char* confPwd,
                                                 uint32_t confPwdSize);
// Set askedBy in the record: it comes back with the answer and is what separates a query of the
// application from one that a join made.
[[nodiscard]] int oko_confctrl_get_conf_info(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& param);
[[nodiscard]] int oko_confctrl_get_vmr_list(const tagCONFCTRL_S_SERVER_INFO& server);
// The answer, tagCONFCTRL_S_BASIC_CONF_INFO, has fields for confId and random too. Its random is a
// secret, so the argument should stay out of logs as well.
[[nodiscard]] int oko_confctrl_query_basic_conf_info(const char* confId, const char* random);
/// Conferences between the two times, in milliseconds since 1970.
[[nodiscard]] int oko_confctrl_query_history_conflist(uint64_t beginTime, uint64_t endTime);
// This query and the next two take the confUuid of a history entry, not its confId. Both are plain
// strings, so the compiler does not notice a mix-up.
[[nodiscard]] int oko_confctrl_query_history_conf_attendee(const char* confUuid);
[[nodiscard]] int oko_confctrl_query_history_conf_record_file(const char* confUuid);
[[nodiscard]] int oko_confctrl_query_vote_nonce(const char* confUuid);
// The two region queries begin with oko_conctrl_, so a search for the usual prefix does not find
// them.
[[nodiscard]] int oko_conctrl_query_region_control_info(const tagCONFCTRL_S_REGION_CONTROL_PARAM& param);
[[nodiscard]] int oko_conctrl_query_region_control_info_ex(const tagCONFCTRL_S_REGION_CONTROL_PARAM& param);

// Joining, incoming calls, leaving.

[[nodiscard]] int oko_confctrl_join_conf(const tagCONFCTRL_S_JOIN_CONF_PARAM& param);
[[nodiscard]] int oko_confctrl_accept_conf(uint32_t confHandle, uint32_t isVideoConf,
                                           const tagCONFCTRL_S_ACCEPT_CONF_PARAM& param);
/// 1: the user declines the call. 0: the user is in another conference.
int oko_confctrl_reject_conf(uint32_t confHandle, uint32_t isByUser);
// Names the invitation by its whole record instead of a handle, and covers both outcomes with
// isAccept. With a handle, accepting and declining are two calls: oko_confctrl_accept_conf and
// oko_confctrl_reject_conf.
[[nodiscard]] int oko_confctrl_answer_invite_join_conf(const tagCONFCTRL_S_CONF_INCOMING_INFO& invitation,
                                                       uint32_t isAccept, uint32_t callId);
int oko_confctrl_process_invite_hangup_info(const tagCONFCTRL_S_HANGUP_INFO& info);
[[nodiscard]] int oko_confctrl_participant_in_conf(const tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM& param);
[[nodiscard]] int oko_confctrl_report_joinconf(uint32_t confHandle,
                                               const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM& param);
int oko_confctrl_report_join_nmxmedia(uint32_t confHandle, const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM& param);
/// Reports that the media servers of the join did not accept the user. `errorCode` is the engine's.
[[nodiscard]] int oko_confctrl_Apply_Refresh_Nmx(uint32_t confHandle, int32_t errorCode);
/// `kind` is 0 for the user's rooms, and 1 for a change of the user's role. The event returns it.
int oko_confctrl_refresh_rtc_signature(uint32_t confHandle, uint32_t kind, uint32_t channel);
[[nodiscard]] int oko_confctrl_pre_leaveconf(uint32_t confHandle,
                                             const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM& param);
int oko_confctrl_leave_conf(const tagCONFCTRL_S_LEAVE_CONF_PARAM& param);
int oko_confctrl_end_conf(uint32_t confHandle, int32_t endType);

// What the server tells the user.

[[nodiscard]] int oko_confctrl_subscribe_conf_info(uint32_t confHandle);
int oko_confctrl_subscribe_conf_info_for_3L_audience(uint32_t confHandle, uint32_t isOpen);
[[nodiscard]] int oko_confctrl_subscribe_conf_notifys(uint32_t confHandle, uint32_t subscribeCollection,
                                                      uint32_t isOpen);
int oko_confctrl_subscribe_pre_conf_info(uint32_t confHandle, uint32_t isOpen);
/// `topics` are the names of notifications, separated by commas.
int oko_confctrl_subscribe_by_msg(uint32_t confHandle, uint32_t isOpen, const char* topics);
// Has no isOpen, unlike the subscriptions above that can also be closed, so this call cannot end a
// subscription.
int oko_confctrl_re_subscribe_audience(uint32_t confHandle);
// Takes no handle, so the language is not tied to a conference by its arguments.
// oko_confctrl_set_asr_language, in contrast, needs one.
[[nodiscard]] int oko_confctrl_subscribe_subtitle_lang(uint32_t language);

// Settings of the conference.

[[nodiscard]] int oko_confctrl_lockconf(uint32_t confHandle, uint32_t isLock);
// All four parameters are uint32_t, so swapped flags still compile. A lock that leaves the running
// share alone is isLock 1 with cancelCurrentShare 0.
[[nodiscard]] int oko_confctrl_lock_share(uint32_t confHandle, uint32_t isLock, uint32_t cancelCurrentShare,
                                          uint32_t isLockShareEx);
[[nodiscard]] int oko_confctrl_pause_conf(uint32_t confHandle, uint32_t isPause);
// Has the same parameters as oko_confctrl_pause_conf, so one can be written for the other without
// a complaint from the compiler.
int oko_confctrl_pause_state(uint32_t confHandle, uint32_t isPause);
[[nodiscard]] int oko_confctrl_set_extend_conf_duration(uint32_t confHandle, uint32_t extendType,
                                                        uint32_t duration);
[[nodiscard]] int oko_confctrl_set_call_in_restriction(uint32_t confHandle, uint32_t restriction);
[[nodiscard]] int oko_confctrl_set_audience_video_layout(uint32_t confHandle, uint32_t viewMode);
[[nodiscard]] int oko_confctrl_set_multi_share_type(uint32_t confHandle, uint32_t multiShareType);
[[nodiscard]] int oko_confctrl_modify_interrupt_share_permission(uint32_t confHandle, uint32_t permission);
[[nodiscard]] int oko_confctrl_set_water_mark_enable(uint32_t confHandle, uint32_t enable);
[[nodiscard]] int oko_confctrl_set_forbidden_screen_shots_enable(uint32_t confHandle, uint32_t enable);
[[nodiscard]] int oko_confctrl_set_data_guard_audio_enable(uint32_t confHandle, uint32_t enable);
[[nodiscard]] int oko_confctrl_set_data_guard_video_enable(uint32_t confHandle, uint32_t enable);
[[nodiscard]] int oko_confctrl_set_qa_mode(uint32_t confHandle, uint32_t questionAnswerMode);
[[nodiscard]] int oko_confctrl_set_custom_info(uint32_t confHandle, const char* customInfo);
int oko_confctrl_init_vote_after_switch_role(uint32_t confHandle);
// There is no confHandle parameter, so whatever ties the notice to a conference has to be in the
// record.
[[nodiscard]] int oko_confctrl_submit_conf_notice_info(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM& param);

// Recording and live streaming.

[[nodiscard]] int oko_confctrl_record_broadcast(uint32_t confHandle, uint32_t isOpen, uint32_t reserved);
// The second argument is a type, where oko_confctrl_record_broadcast has its on/off flag. An
// isOpen value passed here by habit would be read as a recordType.
[[nodiscard]] int oko_confctrl_rtc_record_broadcast(uint32_t confHandle, uint32_t recordType,
                                                    uint32_t reserved, uint32_t isOpenSummary);
[[nodiscard]] int oko_confctrl_nmx_live(uint32_t confHandle, uint32_t isOpen);
[[nodiscard]] int oko_confctrl_set_ai_conf_record(uint32_t confHandle, uint32_t isOpen);
[[nodiscard]] int oko_confctrl_set_conf_record_picture_layout(
    uint32_t confHandle, const tagCONFCTRL_S_PICTURE_LAYOUT_PARAM& param);
[[nodiscard]] int oko_confctrl_set_client_record_mode(uint32_t confHandle, uint32_t recordMode);
int oko_confctrl_set_audio_record_state(uint32_t confHandle, uint32_t isOpen);
/// The state of the user's own recording: 0 none, 1 running, 2 paused.
int oko_confctrl_report_client_record_status(uint32_t confHandle, uint32_t recordStatus);

// Languages, subtitles, the assistant and digital humans.

[[nodiscard]] int oko_confctrl_open_subtitle(uint32_t confHandle, uint32_t isOpen);
[[nodiscard]] int oko_confctrl_set_asr_language(uint32_t confHandle, uint32_t language);
[[nodiscard]] int oko_confctrl_set_language_channel(uint32_t confHandle,
                                                    const tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM& param);
int oko_confctrl_report_join_lan_channel_notify(uint32_t confHandle,
                                                const tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM& param);
/// Whether the user agrees to interpret: 0 declines, 1 accepts, 2 gives up an accepted interpretation.
int oko_confctrl_interpreter_confirm(uint32_t confHandle, uint32_t isAccept);
[[nodiscard]] int oko_confctrl_invite_intelligent_assistant(uint32_t confHandle);
[[nodiscard]] int oko_confctrl_request_invite_intelligent_assistant(uint32_t confHandle);
[[nodiscard]] int oko_confctrl_operate_intelligent_assistant(uint32_t confHandle, uint32_t operation);
[[nodiscard]] int oko_confctrl_start_ar_assist(uint32_t confHandle, uint32_t arAssistType);
[[nodiscard]] int oko_confctrl_show_digital_man(uint32_t confHandle, uint32_t isShow);

// Chat and documents.

/// The message and its receivers have to come from malloc. After the call they belong to the library.
[[nodiscard]] int oko_confctrl_send_chat_message(uint32_t confHandle, tagCONFCTRL_S_CHAT_MESSAGE* message);
// The answer has a hasMore field, so one query need not bring the whole history. It also has
// groupId, sequence and isForward, which help to match it to its query.
[[nodiscard]] int oko_confctrl_query_chat_message(uint32_t confHandle,
                                                  const tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM& param);
[[nodiscard]] int oko_confctrl_create_conf_doc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& param);
[[nodiscard]] int oko_confctrl_app_doc_delete_folder(const char* folderGuid);
int oko_confctrl_app_doc_operate_right(uint32_t confHandle,
                                       const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& param);
[[nodiscard]] int oko_confctrl_app_doc_query_file_list(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM& param);

// The data conference.

[[nodiscard]] int oko_confctrl_get_data_conf_param(uint32_t confHandle, const void* reserved);
// Carries no reason for the failure. A caller who wants to keep the cause has to record it
// separately.
int oko_confctrl_report_start_share_failed(uint32_t confHandle);
