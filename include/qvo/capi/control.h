#ifndef QVO_CAPI_CONTROL_H
#define QVO_CAPI_CONTROL_H

/** Conference control: people, roles, locks, the waiting room, permissions and the conference's documents.
 *
 * Any thread may call these functions. They wait for the logic thread and return a code of
 * qvo/result_codes.h, 0 for a request that is on its way; its outcome comes as the report named beside it.
 * What their arguments point to is not used after the call. A userId is the library's own number of a
 * participant, never 0. */

#ifdef __cplusplus
#include <list>
#endif

#include "qvo/capi/attendee_records.h"
#include "qvo/capi/control_records.h"

/* ---- People ---- */

/** Calls people into the conference. Answered by OnAddAttendeeResult; OnAsyncAddAttendeeResult tells who of
 * them can be reached. */
QVO_API int qvo_conf_add_attendee(const tagQvoAttendeeInfo* attendees, unsigned int num_of_attendee);
/** Answered by OnAddAttendeeWithPwdResult. */
QVO_API int qvo_conf_add_attendee_with_pwd(const tagQvoAddAttendeeWithPwdParam* param);
/** Kept, without effect: returns 0 in a conference. Who is listed and not there is called again by
 * qvo_conf_add_attendee. */
QVO_API int qvo_conf_call_attendee(const char* attendeeNum);
/** Ends somebody's call; the person stays listed. Answered by OnHangupAttendeeResult. */
QVO_API int qvo_conf_hangup_attendee(unsigned int userId);
/** Answered by OnDeleteAttendeeResult. */
QVO_API int qvo_conf_remove_attendee(unsigned int userId);

/** Renames the user. Answered by OnRenameAttendeeResult. Outside a conference the name is for the next one,
 * and nothing answers. */
QVO_API int qvo_conf_attendee_change_name(const char* newName, tagQvoRenameType renameType);
/** Answered by OnRenameAttendeeResult. */
QVO_API int qvo_conf_chairman_rename(unsigned int userId, const char* newName, tagQvoRenameType renameType);
/** Answered by OnAllowAttendeeRenameResult. */
QVO_API int qvo_conf_allow_attendee_rename(unsigned int isAllow);

/** Raises (1) or lowers (0) a hand: the user's own, for which userId may be 0, or as a host lowers another's.
 * Answered by OnHandsUpResult. */
QVO_API int qvo_conf_attendee_handsup(unsigned int userId, unsigned int isHanding);
/** Answered by OnMuteAttendeeResult. The own microphone: qvo_media_set_mic_mute. */
QVO_API int qvo_conf_mute_attendee(unsigned int userId, unsigned int isMute);
/** `allowUnmute` counts with `isMute` 1 alone: after 0 everybody may open his microphone. Answered by
 * OnMuteConfResult. */
QVO_API int qvo_conf_mute_all(unsigned int isMute, unsigned int allowUnmute);
/** Answered by OnModifyUnmuteResult. */
QVO_API int qvo_conf_set_allow_attendee_unmute(unsigned int allow_unmute);
/** Asks somebody to open (1) or close (0) the camera. Answered by OnInviteOpenCameraResult. */
QVO_API int qvo_conf_invite_open_camera(int userId, unsigned int isOpen);
/** Answered by OnAllowAttendeeOpenCameraResult. */
QVO_API int qvo_conf_allow_attendee_open_camera(unsigned int isAllow);
/** Turns down what the participant userId has asked for. Answered by OnRefuseOpenCameraResult. */
QVO_API int qvo_conf_refuse_open_camera(int userId);
/** The same for the microphone. Answered by OnRefuseOpenMicResult. */
QVO_API int qvo_conf_refuse_open_mic(int userId);

/** Everybody sees this participant, or what the participant shares. Answered by OnBroadcastAttendeeResult. */
QVO_API int qvo_conf_broadcast_attendee(unsigned int userId, unsigned int isBroadcasting);
/** Answered by OnBroadcastAuxPicResult. */
QVO_API int qvo_conf_broadcast_aux_pic(unsigned int userId, unsigned int isBroadcastingAuxPic);

/* ---- Roles ---- */

/** Becomes the host, with the password that makes one. Answered by OnRequestChairmanResult. */
QVO_API int qvo_conf_request_chairman_right(const char* chairmanPwd);
/** Answered by OnReleaseChairmanResult. */
QVO_API int qvo_conf_release_chairman_right(void);
/** Takes the role back that the user gave away. Answered by OnRetrieveChairmanResult. */
QVO_API int qvo_conf_retrieve_chairman_right(void);
/** Answered by OnTransferChairmanResult. */
QVO_API int qvo_conf_transfer_chairman_right(unsigned int userId);
/** Answered by OnSetCohostResult. */
QVO_API int qvo_conf_set_cohost_right(unsigned int userId, unsigned int isSetCoHost);
/** Makes an attendee of a webinar part of its audience, or the other way round. Answered by
 * OnSwitchRoleByChairmanResult. */
QVO_API int qvo_conf_switch_role_by_chairman(unsigned int userId, tagQvoConfRole confRole);

/* ---- Locks, waiting room and audience ---- */

/** Answered by OnLockConfResult. */
QVO_API int qvo_conf_lock_conf(unsigned int is_lock);
/** Answered by OnLockShareResult, or with isLockShareEx by OnLockShareExResult. */
QVO_API int qvo_conf_lock_share(unsigned int is_lock, unsigned int cancelCurrentShare,
                                unsigned int isLockShareEx);
/** Answered by OnOpenWaitingRoomResult. */
QVO_API int qvo_conf_open_waiting_room(unsigned int isOpen);
/** userId may be 0 with isAllowAll, unless isCurrentMeetingAllow, which goes to the server, is 1. Answered by
 * OnAllowWaitingAttendeeEnterResult, or with isAllowAll by OnAllowAllWaitingAttendeeEnterResult. */
QVO_API int qvo_conf_allow_waiting_attendee_enter(unsigned int userId, unsigned int isAllowAll,
                                                  unsigned int isCurrentMeetingAllow);
/** Answered by OnRemoveWaitingAttendeeResult, or with isRemoveAll by OnRemoveAllWaitingAttendeeResult. */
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
/** The operation 1 grants them, 0 takes them back. Answered by OnGrantAttendeePermissionResult. */
QVO_API int qvo_conf_grant_attendee_permission(unsigned int userId,
                                               std::list<tagQvoPermissionPoint> permissionPoints,
                                               int operation);
/** Appends to the list. */
QVO_API int qvo_conf_get_self_permission(std::list<tagQvoForbidden>& permissions);
#endif

/** Answered by OnSetCameraPermissionResult. */
QVO_API int qvo_conf_set_camera_permission(int permission);
/** Answered by OnSetChatPermissionResult. */
QVO_API int qvo_conf_set_chat_permission(QvoChatPermission permission);
/** Answered by OnModifyInterruptSharePermissionResult. */
QVO_API int qvo_conf_modify_interrupt_share_permission(tagQvoInterruptSharePermission permission);

/* ---- The conference's documents ---- */

/** Answered by OnApplyDocOperateRightResult. */
QVO_API int qvo_conf_apply_doc_operate_right(const tagQvoApplyDocOperRightParam* param);
/** Answered by OnDeleteDocumentResult. */
QVO_API int qvo_conf_delete_doc_folder(const tagQvoDeleteFileParam* param);
/** Answered by OnQueryDocFileListsResult. */
QVO_API int qvo_conf_get_doc_file_list(const tagQvoQueryFileListsParam* param);
/** Where the user's browser opens a folder; without a folder one is created. Answered by
 * OnQueryDocAccessUrlResult. Until then another query returns SDKERR_FAILED, and is not answered. */
QVO_API int qvo_conf_query_doc_access_url(const tagQvoQueryDocAccessUrlParam* param);

/* ---- Annotation and sharing ---- */

/** Answers who wants to draw on the user's share, where the media engine carries the shares: 0 lets them,
 * SDKERR_ANNOTATION_REFUSED does not. They are also let by themselves, as soon as the share can be drawn on.
 * OnRecvRequestAnnotationNotify comes after that, when nothing is left to answer. In a data conference this
 * function does nothing: who agrees there begins to annotate himself, with qvo_conf_data_start_annotation. */
QVO_API int qvo_conf_response_annotation_request(int result);
/** Counts for one conference: the user's, or the next one when he is in none. */
QVO_API int qvo_conf_set_show_annotator_name(unsigned int bShowName);
/** Shares a window, or the whole screen `index` when shareHwnd is 0. OnStartDataShareNotify answers it;
 * qvo_conf_data_stop_share ends the share. */
QVO_API int qvo_conf_start_multi_screen_share(QvoWindowHandle shareHwnd, unsigned int index,
                                              unsigned int shareAudio, unsigned int isQualityFirst);
/** Kept, without effect: returns 0 in a conference. */
QVO_API int qvo_conf_set_data_share_param(unsigned int isWatching,
                                          tagQvoGeneralWatchResolutionLevel resolutionLevel);

#endif
