#ifndef QVO_CAPI_CONTROL_H
#define QVO_CAPI_CONTROL_H

/** Conference control: participants, roles, locks, the waiting room, permissions and the conference's
 * documents.
 *
 * Any thread may call these functions. They wait for the library's own thread and return a code of
 * qvo/result_codes.h. 0 means that the request was sent; its result comes in the report that the function's
 * comment names. Arguments are copied. A userId is the library's own number for a participant, and never 0.
 */

#ifdef __cplusplus
#include <list>
#endif

#include "qvo/capi/attendee_records.h"
#include "qvo/capi/control_records.h"

/* ---- Participants ---- */

/** Calls other people into the conference. Answered by OnAddAttendeeResult; OnAsyncAddAttendeeResult then
 * tells which of them can be reached. */
QVO_API int qvo_conf_add_attendee(const tagQvoAttendeeInfo* attendees, unsigned int num_of_attendee);
/** Answered by OnAddAttendeeWithPwdResult. */
QVO_API int qvo_conf_add_attendee_with_pwd(const tagQvoAddAttendeeWithPwdParam* param);
/** Has no effect: returns 0 in a conference. To call a listed participant again, use qvo_conf_add_attendee.
 */
QVO_API int qvo_conf_call_attendee(const char* attendeeNum);
/** Disconnects a participant, who stays in the list. Answered by OnHangupAttendeeResult. */
QVO_API int qvo_conf_hangup_attendee(unsigned int userId);
/** Answered by OnDeleteAttendeeResult. */
QVO_API int qvo_conf_remove_attendee(unsigned int userId);

/** Renames the user, also for later conferences. Answered by OnRenameAttendeeResult. Outside of a conference
 * the name is kept for the next one, and no report comes. A name that a host gives the user holds only in
 * that conference. */
QVO_API int qvo_conf_attendee_change_name(const char* newName, tagQvoRenameType renameType);
/** Answered by OnRenameAttendeeResult. */
QVO_API int qvo_conf_chairman_rename(unsigned int userId, const char* newName, tagQvoRenameType renameType);
/** Answered by OnAllowAttendeeRenameResult. */
QVO_API int qvo_conf_allow_attendee_rename(unsigned int isAllow);

/** Raises (1) or lowers (0) a hand. For the user's own hand userId may be 0. A host may lower the hand of
 * another participant. Answered by OnHandsUpResult. */
QVO_API int qvo_conf_attendee_handsup(unsigned int userId, unsigned int isHanding);
/** Mutes (1) or unmutes (0) another participant. Answered by OnMuteAttendeeResult. For the user's own
 * microphone call qvo_media_set_mic_mute. */
QVO_API int qvo_conf_mute_attendee(unsigned int userId, unsigned int isMute);
/** Mutes (1) or unmutes (0) all participants. `allowUnmute` counts only while `isMute` is 1: after 0, all
 * participants may open their microphones. Answered by OnMuteConfResult. A host who unmutes all participants
 * is unmuted, too: OnMicStateNotify 1 comes, in C UIMSG_NOTIFY_DEVICES_STATE. To stay silent, the host has to
 * close the microphone after this call. */
QVO_API int qvo_conf_mute_all(unsigned int isMute, unsigned int allowUnmute);
/** Answered by OnModifyUnmuteResult. */
QVO_API int qvo_conf_set_allow_attendee_unmute(unsigned int allow_unmute);
/** Asks a participant to open (1) or close (0) the camera. Answered by OnInviteOpenCameraResult (not in C).
 */
QVO_API int qvo_conf_invite_open_camera(int userId, unsigned int isOpen);
/** Answered by OnAllowAttendeeOpenCameraResult (not in C). */
QVO_API int qvo_conf_allow_attendee_open_camera(unsigned int isAllow);
/** Refuses a participant who has asked to open the camera. Answered by OnRefuseOpenCameraResult (not in C).
 */
QVO_API int qvo_conf_refuse_open_camera(int userId);
/** Refuses a participant who has asked to open the microphone. Answered by OnRefuseOpenMicResult (not in C).
 */
QVO_API int qvo_conf_refuse_open_mic(int userId);

/** Shows this participant, or what this participant shares, to everybody. Answered by
 * OnBroadcastAttendeeResult. */
QVO_API int qvo_conf_broadcast_attendee(unsigned int userId, unsigned int isBroadcasting);
/** Answered by OnBroadcastAuxPicResult (not in C). */
QVO_API int qvo_conf_broadcast_aux_pic(unsigned int userId, unsigned int isBroadcastingAuxPic);

/* ---- Roles ---- */

/** Makes the user the host. Answered by OnRequestChairmanResult. */
QVO_API int qvo_conf_request_chairman_right(const char* chairmanPwd);
/** Answered by OnReleaseChairmanResult. */
QVO_API int qvo_conf_release_chairman_right(void);
/** Makes the user the host again, after the user has given that role to another participant. Answered by
 * OnRetrieveChairmanResult. */
QVO_API int qvo_conf_retrieve_chairman_right(void);
/** Answered by OnTransferChairmanResult. */
QVO_API int qvo_conf_transfer_chairman_right(unsigned int userId);
/** Answered by OnSetCohostResult. */
QVO_API int qvo_conf_set_cohost_right(unsigned int userId, unsigned int isSetCoHost);
/** Moves a participant of a webinar to its audience, or back. Answered by OnSwitchRoleByChairmanResult. */
QVO_API int qvo_conf_switch_role_by_chairman(unsigned int userId, tagQvoConfRole confRole);

/* ---- Locks, waiting room and audience ---- */

/** Answered by OnLockConfResult. */
QVO_API int qvo_conf_lock_conf(unsigned int is_lock);
/** Answered by OnLockShareResult, or with isLockShareEx by OnLockShareExResult. */
QVO_API int qvo_conf_lock_share(unsigned int is_lock, unsigned int cancelCurrentShare,
                                unsigned int isLockShareEx);
/** Answered by OnOpenWaitingRoomResult. */
QVO_API int qvo_conf_open_waiting_room(unsigned int isOpen);
/** Lets a participant in from the waiting room, or all of them with isAllowAll. userId may be 0 with
 * isAllowAll, unless isCurrentMeetingAllow is 1. isCurrentMeetingAllow is passed to the server. Answered by
 * OnAllowWaitingAttendeeEnterResult, or with isAllowAll by OnAllowAllWaitingAttendeeEnterResult. */
QVO_API int qvo_conf_allow_waiting_attendee_enter(unsigned int userId, unsigned int isAllowAll,
                                                  unsigned int isCurrentMeetingAllow);
/** Removes a participant from the waiting room, or all of them with isRemoveAll. Answered by
 * OnRemoveWaitingAttendeeResult, or with isRemoveAll by OnRemoveAllWaitingAttendeeResult. */
QVO_API int qvo_conf_remove_waiting_attendee(unsigned int userId, unsigned int isRemoveAll);
/** Answered by OnMoveToWaitingRoomResult. */
QVO_API int qvo_conf_move_to_waiting_room(unsigned int userId);
/** Answered by OnAllowAudienceJoinResult. */
QVO_API int qvo_conf_allow_audience_join(unsigned int isAllow);
/** Answered by OnAllowAudienceSpeakResult. */
QVO_API int qvo_conf_allow_audience_speak(unsigned int userId, unsigned int isAllow);
/** Answered by OnSetAudienceLayoutResult. */
QVO_API int qvo_conf_set_audience_video_layout(tagQvoAudienceLayoutType viewMode);
/** Answered by OnSetCallInRestrictionResult. */
QVO_API int qvo_conf_set_call_in_restriction(tagQvoCallInRestrictionType restriction);

/* ---- Permissions ---- */

#ifdef __cplusplus
/** Answered by OnSetConfPermissionModeResult. */
QVO_API int qvo_conf_permission_set_mode(std::list<tagQvoConfPermissionMode> permissionModes);
/** Grants the permissions (`operation` 1) or takes them back (0). Answered by
 * OnGrantAttendeePermissionResult. */
QVO_API int qvo_conf_grant_attendee_permission(unsigned int userId,
                                               std::list<tagQvoPermissionPoint> permissionPoints,
                                               int operation);
/** Appends the user's own permissions to the list. */
QVO_API int qvo_conf_get_self_permission(std::list<tagQvoForbidden>& permissions);
#endif

/** Answered by OnSetCameraPermissionResult (not in C). */
QVO_API int qvo_conf_set_camera_permission(int permission);
/** Answered by OnSetChatPermissionResult. */
QVO_API int qvo_conf_set_chat_permission(QvoChatPermission permission);
/** Answered by OnModifyInterruptSharePermissionResult. */
QVO_API int qvo_conf_modify_interrupt_share_permission(tagQvoInterruptSharePermission permission);

/* ---- The conference's documents ---- */

/** Answered by OnApplyDocOperateRightResult (not in C). */
QVO_API int qvo_conf_apply_doc_operate_right(const tagQvoApplyDocOperRightParam* param);
/** Answered by OnDeleteDocumentResult (not in C). */
QVO_API int qvo_conf_delete_doc_folder(const tagQvoDeleteFileParam* param);
/** Answered by OnQueryDocFileListsResult (not in C). */
QVO_API int qvo_conf_get_doc_file_list(const tagQvoQueryFileListsParam* param);
/** Asks for the address at which the user's browser opens a folder. If no folder is named, the server creates
 * one. Answered by OnQueryDocAccessUrlResult (not in C). Until then another query returns SDKERR_FAILED and
 * gets no report. */
QVO_API int qvo_conf_query_doc_access_url(const tagQvoQueryDocAccessUrlParam* param);

/* ---- Annotation and sharing ---- */

/** Answers a participant who asks to draw on the user's share: 0 allows it, SDKERR_ANNOTATION_REFUSED refuses
 * it.
 *
 * Where the media engine carries the shares, the library also allows it by itself as soon as the share can be
 * drawn on, and then OnRecvRequestAnnotationNotify (not in C) comes. A refusal still takes effect after that:
 * it ends all drawing on the share, including the user's own, which qvo_conf_data_start_annotation starts
 * again. If the media engine refuses to end it, the result is not 0, and the library tries again for a
 * minute.
 *
 * In a data conference, 0 does not allow it: call qvo_conf_data_start_annotation. A refusal ends the drawing
 * that this has started.
 *
 * A refusal holds for all participants until this share ends: the library refuses further requests without a
 * report. After a call with 0, participants can ask again. */
QVO_API int qvo_conf_response_annotation_request(int result);
/** Sets whether the names of those who draw are shown. It holds for the current conference, or for the next
 * one if the user is in none. */
QVO_API int qvo_conf_set_show_annotator_name(unsigned int bShowName);
/** Shares a window, or if shareHwnd is 0, the whole screen `index`. Answered by OnStartDataShareNotify.
 * qvo_conf_data_stop_share ends the share.
 *
 * Screens are numbered from 0, in the order in which the window system lists them. The library has no list of
 * them: the application asks the window system. If there is no such screen, nothing is shared: this function
 * returns an error, or the report brings it. A share that was running has ended then. */
QVO_API int qvo_conf_start_multi_screen_share(QvoWindowHandle shareHwnd, unsigned int index,
                                              unsigned int shareAudio, unsigned int isQualityFirst);
/** Has no effect: returns 0 in a conference. */
QVO_API int qvo_conf_set_data_share_param(unsigned int isWatching,
                                          tagQvoGeneralWatchResolutionLevel resolutionLevel);

#endif
