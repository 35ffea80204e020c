/*
 * Declares the requests by which a client manages the people in a conference and reports its own
 * state to it. A call usually names the conference by its handle and the person by the server's
 * id, while larger requests bring their details in a record. Several features run as a dialogue:
 * one side sends a request or an invitation, and the other side replies with the matching answer
 * or refuse function. Others come as a pair of scopes, one call for a single participant and one
 * for the whole conference. Results marked nodiscard have to be looked at, or the compiler warns.
 */
#pragma once

#include <cstdint>

#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/request_records.h"

// Participants of a conference: inviting and removing, rights and roles, microphones and cameras, and what
// participants ask of each other. `participantId` is the server's id of a participant.

// Inviting and removing.

[[nodiscard]] int oko_confctrl_add_attendee(uint32_t confHandle,
                                            const tagCONFCTRL_S_ATTENDEE_LIST& attendees);
// Has no conference handle, unlike oko_confctrl_add_attendee, so everything the request needs has
// to be in the record.
[[nodiscard]] int oko_confctrl_add_attendee_with_pwd(const tagCONFCTRL_S_ATTENDEE_WITH_PWD& attendee);
/// If the participant id is empty, `number` says who is removed.
[[nodiscard]] int oko_confctrl_remove_attendee(uint32_t confHandle, const char* number,
                                               const char* participantId);
// The participant id is the only way to name the person here. There is no number to fall back on
// as in oko_confctrl_remove_attendee.
[[nodiscard]] int oko_confctrl_remove_audience(uint32_t confHandle, const char* participantId);
[[nodiscard]] int oko_confctrl_hang_up_attendee(uint32_t confHandle, const char* participantId);
// Carries one key code per call, so a sequence of keys takes one call for each key, in order.
[[nodiscard]] int oko_confctrl_call_secondary_dialing(uint32_t confHandle, const char* participantId,
                                                      uint32_t keyCode);
[[nodiscard]] int oko_confctrl_roll_call_attendee(uint32_t confHandle, const char* participantId);

// The waiting room.

[[nodiscard]] int oko_confctrl_open_waiting_room(uint32_t confHandle, uint32_t isOpen);
// The way back into the conference is oko_confctrl_allow_waiting_attendee_enter.
[[nodiscard]] int oko_confctrl_move_to_waiting_room(uint32_t confHandle, const char* participantId);
// Serves both for one waiting participant and, with `isAllowAll`, for all of them. Check that flag
// when changing a caller, as a wrong value admits everyone instead of one person.
[[nodiscard]] int oko_confctrl_allow_waiting_attendee_enter(uint32_t confHandle, const char* participantId,
                                                            uint32_t isAllowAll,
                                                            uint32_t isCurrentMeetingAllow);
[[nodiscard]] int oko_confctrl_remove_waiting_attendee(uint32_t confHandle,
                                                       const tagCONFCTRL_S_REMOVE_WAITING_PARAM& param);

// Names and hands.

[[nodiscard]] int oko_confctrl_rename_site(const tagCONFCTRL_S_RENAME_SITE_PARAM& param);
// Id and new name are both plain texts, so swapping them compiles without a warning.
[[nodiscard]] int oko_confctrl_chairman_rename(uint32_t confHandle, const char* participantId,
                                               const char* newName, uint32_t renameType);
// Sets the permission for a conference. The current state is read with
// oko_confctrl_is_allow_rename, which takes no handle and returns the answer itself instead of a
// status.
[[nodiscard]] int oko_confctrl_allow_attendee_rename(uint32_t confHandle, uint32_t isAllow);
/// Whether attendees may rename themselves at present.
[[nodiscard]] uint32_t oko_confctrl_is_allow_rename();
// One function for raising and lowering, chosen by `isHandup`. The participant id comes last here,
// not directly after the handle as in many other calls.
int oko_confctrl_handup(uint32_t confHandle, uint32_t isHandup, const char* participantId);

// Microphones, cameras and the user's own devices.

[[nodiscard]] int oko_confctrl_mute_conf(uint32_t confHandle, const tagCONFCTRL_S_MUTE_CONF_PARAM& param);
// Mutes or unmutes one participant. For the whole conference there is oko_confctrl_mute_conf,
// which takes its options in a record.
[[nodiscard]] int oko_confctrl_mute_attendee(uint32_t confHandle, const char* participantId, uint32_t isMute);
// The flag grants a permission, so its sense is opposite to `isMute`: 1 allows here, whereas 1
// silences in oko_confctrl_mute_attendee. Do not hand one value on to the other.
[[nodiscard]] int oko_confctrl_modify_ummute(uint32_t confHandle, uint32_t isAllow);
// Applies to one terminal type, so several types need several calls.
[[nodiscard]] int oko_confctrl_set_auto_mute(uint32_t confHandle, uint32_t terminalType, uint32_t isMute);
[[nodiscard]] int oko_confctrl_refuse_open_mic(uint32_t confHandle, const char* participantId);
[[nodiscard]] int oko_confctrl_set_music_mode(uint32_t confHandle, uint32_t enable);
// This is an invitation, so success does not mean that the camera has changed: the participant can
// decline with oko_confctrl_refuse_open_camera.
[[nodiscard]] int oko_confctrl_invite_open_camera(uint32_t confHandle, const char* participantId,
                                                  uint32_t isOpen);
[[nodiscard]] int oko_confctrl_refuse_open_camera(uint32_t confHandle, const char* participantId);
[[nodiscard]] int oko_confctrl_allow_attendee_open_camera(uint32_t confHandle, uint32_t isAllow);
// Takes a permission value, where oko_confctrl_allow_attendee_open_camera takes a yes or no.
[[nodiscard]] int oko_confctrl_set_camera_permission(uint32_t confHandle, uint32_t permission);
/// Reports the state of the user's microphone, and whether the user has switched it.
int oko_confctrl_ind_dev_status(uint32_t confHandle, uint32_t isMute, uint32_t isSelfOperation);
/// `cameraState` as for joining.
[[nodiscard]] int oko_confctrl_notice_camera_state(uint32_t confHandle, uint32_t deviceCameraState,
                                                   uint32_t cameraState);
// The result may be ignored here. For oko_confctrl_speaking_status, also a report, it may not.
int oko_confctrl_report_audio_state(uint32_t confHandle, uint32_t audioState);
[[nodiscard]] int oko_confctrl_speaking_status(uint32_t confHandle, uint32_t isSpeaking);
int oko_confctrl_report_telcall_state(uint32_t confHandle, uint32_t telCallStatus);
int oko_confctrl_set_terminal_device_param(uint32_t confHandle,
                                           const tagCONFCTRL_S_TERMINAL_DEVICE_PARAM& param);
// Not bound to a conference by a handle. The record has to say all that is needed.
[[nodiscard]] int oko_confctrl_set_client_capability(const tagCONFCTRL_S_CLIENT_CAPABILITY& capability);
int oko_confctrl_echo_detection(const tagCONFCTRL_S_ECHO_DETECTION_PARAM& param);
int oko_confctrl_report_poor_network_quality(uint32_t confHandle, const CmsQualityReport& report);

// What all participants see.

[[nodiscard]] int oko_confctrl_broadcast_attendee(uint32_t confHandle, const char* participantId,
                                                  uint32_t isBroadcast);
// Has the same parameters as oko_confctrl_broadcast_attendee, so a call to the wrong one of the
// two compiles and is easily overlooked.
[[nodiscard]] int oko_confctrl_broadcast_aux_pic(uint32_t confHandle, const char* participantId,
                                                 uint32_t isBroadcast);
// Names no participant, since the broadcast picture is composed of several. `pictureMode` has to
// be passed even when the broadcast is being stopped.
[[nodiscard]] int oko_confctrl_broadcast_multi_picture(uint32_t confHandle, uint32_t isBroadcast,
                                                       uint32_t pictureMode);

// The host, and other roles.

/// The password is a secret.
[[nodiscard]] int oko_confctrl_request_chairman(uint32_t confHandle, const char* chairmanPwd,
                                                const char* participantId);
[[nodiscard]] int oko_confctrl_release_chairman(uint32_t confHandle, const char* participantId);
[[nodiscard]] int oko_confctrl_retrieve_chairman(uint32_t confHandle, const char* participantId);
// `participantId` is the one who receives the role. No password is passed, in contrast to
// oko_confctrl_request_chairman.
[[nodiscard]] int oko_confctrl_transfer_chairman(uint32_t confHandle, const char* participantId);
// Gives the role with `isSet` 1 and takes it away with 0.
[[nodiscard]] int oko_confctrl_set_cohost(uint32_t confHandle, const char* participantId, uint32_t isSet);
[[nodiscard]] int oko_confctrl_switch_role_by_chairman(uint32_t confHandle,
                                                       const tagCONFCTRL_S_SWITCH_ROLE_PARAM& param);
// Concerns a single member of the audience, whereas oko_confctrl_allow_audience_join is a switch
// for the whole conference.
[[nodiscard]] int oko_confctrl_allow_audience_speak(uint32_t confHandle, const char* participantId,
                                                    uint32_t isAllow);
[[nodiscard]] int oko_confctrl_allow_audience_join(uint32_t confHandle, uint32_t isAllow);

// Permissions.

[[nodiscard]] int oko_confctrl_set_chat_permission(uint32_t confHandle, uint32_t permission);
[[nodiscard]] int oko_confctrl_set_label_permission(uint32_t confHandle, uint32_t permissionType,
                                                    uint32_t isConfLevel);
[[nodiscard]] int oko_confctrl_set_conf_permission_mode(uint32_t confHandle,
                                                        const tagCONFCTRL_S_PERMISSION_MODE_LIST& modes);
// `operation` decides what happens to the listed points for this one participant.
// oko_confctrl_set_conf_permission_mode works on the conference instead.
[[nodiscard]] int oko_confctrl_grant_attendee_permission(uint32_t confHandle, const char* participantId,
                                                         const tagCONFCTRL_S_PERMISSION_POINT_LIST& points,
                                                         uint32_t operation);
// Asks for one permission point per call. The reply is sent with
// oko_confctrl_answer_permission_request.
[[nodiscard]] int oko_confctrl_request_permission(uint32_t confHandle, uint32_t permissionPoint);
[[nodiscard]] int oko_confctrl_answer_permission_request(uint32_t confHandle,
                                                         const tagCONFCTRL_S_PERMISSION_ANSWER_PARAM& answer);
// Decides directly for a participant, without a request having come first. The dialogue for local
// recording is the pair of functions that follows.
[[nodiscard]] int oko_confctrl_allow_attendee_record(uint32_t confHandle, const char* participantId,
                                                     uint32_t isAllow);
// Has no participant id, because the user asks on their own behalf.
[[nodiscard]] int oko_confctrl_request_local_record_permission(uint32_t confHandle);
[[nodiscard]] int oko_confctrl_answer_local_record_permission_request(
    uint32_t confHandle, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer);
[[nodiscard]] int oko_confctrl_request_start_cloud_record(uint32_t confHandle);
// Three answer functions take this same record type, so the compiler cannot tell when a reply goes
// to the wrong kind of request. Choose the function by the request that came in, and remember that
// a change to the record affects all three.
[[nodiscard]] int oko_confctrl_answer_start_cloud_record_request(
    uint32_t confHandle, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer);
[[nodiscard]] int oko_confctrl_answer_invite_intelligent_assistant_request(
    uint32_t confHandle, const tagCONFCTRL_S_ANSWER_REQUEST_PARAM& answer);

// Sharing and annotation.

[[nodiscard]] int oko_confctrl_invite_share(uint32_t confHandle, uint32_t isShare, const char* participantId);
// Answers oko_confctrl_invite_share. `rejectReason` must be passed in any case, but has a meaning
// only when `isAccept` is 0.
[[nodiscard]] int oko_confctrl_answer_share(uint32_t confHandle, uint32_t isAccept, uint32_t rejectReason);
[[nodiscard]] int oko_confctrl_request_annotation(uint32_t confHandle, const char* participantId);
// The reply to oko_confctrl_request_annotation. `participantId` comes last here, after the state.
int oko_confctrl_resopnse_annotation(uint32_t confHandle, uint32_t state, const char* participantId);

// Breakout conferences.

[[nodiscard]] int oko_confctrl_create_breakout_conf(uint32_t confHandle,
                                                    const tagCONFCTRL_S_CREATE_BREAKOUT_PARAM& param);
// Changes the settings alone, through a record of its own, separate from the one that creates
// breakout conferences.
[[nodiscard]] int oko_confctrl_set_bc_pure_setting_info(uint32_t confHandle,
                                                        const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& param);
// One entry point for different actions, selected by `controlType`. The conference to act on is
// given by its id as a text, not by a handle.
[[nodiscard]] int oko_confctrl_control_breakout_conf(uint32_t confHandle, uint32_t controlType,
                                                     const char* confId);
[[nodiscard]] int oko_confctrl_add_breakout_subconf(uint32_t confHandle,
                                                    const tagCONFCTRL_S_ADD_BREAKOUT_PARAM& param);
[[nodiscard]] int oko_confctrl_modify_breakout_subconf(uint32_t confHandle,
                                                       const tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM& param);
// Adding, modifying and deleting each have their own record type, so a record meant for one cannot
// be passed to another by mistake.
[[nodiscard]] int oko_confctrl_delete_breakout_subconf(uint32_t confHandle,
                                                       const tagCONFCTRL_S_DELETE_BREAKOUT_PARAM& param);
[[nodiscard]] int oko_confctrl_adjust_BC_attendees(uint32_t confHandle,
                                                   const tagCONFCTRL_S_ADJUST_BREAKOUT_PARAM& param);
[[nodiscard]] int oko_confctrl_move_bc_attendee(uint32_t confHandle,
                                                const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM& param);
[[nodiscard]] int oko_confctrl_ask_help(uint32_t confHandle, const tagCONFCTRL_S_ASK_HELP_PARAM& param);
// The counterpart of oko_confctrl_ask_help: one side asks, the other replies with this.
[[nodiscard]] int oko_confctrl_answer_help(uint32_t confHandle, const tagCONFCTRL_S_ANSWER_HELP_PARAM& param);
