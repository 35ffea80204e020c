/*
 * Ties notification ids to the types of their records at compile time. The struct declarations
 * name the types, QVO_NOTICE_RECORDS lists the pairs, and a single expansion at the end turns each
 * row into a specialization of notices::RecordOf whose Type is the record. Nothing here exists at
 * run time. The list takes the macro to apply as its parameter X, so other code can generate
 * something else from the same rows. A new row needs its type declared above the expansion.
 */
#pragma once

#include "msgcenter/NoticeTypes.h"
#include "qvo/notifications.h"

// Declarations are enough here, because an alias may name an incomplete type. Code that reads
// members of a record or takes its size needs the full definition. This record serves two
// notifications, entering by conference id and joining by verification code, so a change to it
// affects the readers of both.
struct tagQvoAnonyConfInfoResult;
struct tagQvoAnonyLoginInfo;
struct tagQvoAudienceInfo;
struct tagQvoAudienceSizeInfo;
struct tagQvoAuxScreenSize;
struct tagQvoCaptureTypeInfo;
struct tagQvoConfConnectedInfo;
struct tagQvoConfEndInfo;
struct tagQvoConfIncomingInfo;
// Used both for the answer to a query and for the notification sent when the member list changes.
// UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY, despite its similar name, carries tagQvoJoinedConfInfo.
struct tagQvoConfInfo;
struct tagQvoConfList;
struct tagQvoConflictConfInfo;
struct tagQvoCreateConfResult;
struct tagQvoDataConfJoinResult;
struct tagQvoDataMemberInfo;
struct tagQvoGrantLocalRecordResult;
struct tagQvoHistoryConfAttendeeList;
// The plain and the local history query share this type, so a reader must tell the two apart by
// the notification id, not by the record type.
struct tagQvoHistoryConfList;
struct tagQvoIndStartAnnoInfo;
struct tagQvoJoinedConfInfo;
struct tagQvoNeedPwdInfo;
struct tagQvoNoStreamInfo;
// Belongs to UIMSG_NOTIFY_CREATE_VIDEO_PREVIEW_WND, a pairing that the two names do not suggest.
struct tagQvoOneKeyEnterConfParam;
struct tagQvoPairReqInfo;
struct tagQvoPairedInfo;
struct tagQvoProcessCircle;
struct tagQvoRecordWhenEndInfo;
struct tagQvoRefreshWindowCell;
struct tagQvoRemoteControlStatus;
// Comes with UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY, while the network quality of each window has the
// separate record tagQvoWndNetQuality.
struct tagQvoRtcDialogStreamInfo;
// Shared by four notifications: showing the control, showing the received share, loading a window
// and receiving an auxiliary data share. A field added for one of them is visible to the readers
// of all four.
struct tagQvoScreenShareInfo;
struct tagQvoSetCohostResult;
// The results of inviting and of answering share this record. The invitation itself carries
// QVOSDK::tagInviteShareInfo.
struct tagQvoShareStateResult;
struct tagQvoSliderInfo;
struct tagQvoSpeakerInfoList;
struct tagQvoSubtitleInfo;
// A type of its own with a notification of its own. Since the two subtitle records are unrelated
// to the compiler here, code written for one id cannot simply be given the other.
struct tagQvoSubtitleInfoEx;
struct tagQvoSwitchRoleNotify;
struct tagQvoSwitchRoleResult;
struct tagQvoUploadKeyLogInfo;
struct tagQvoVmrInfo;
// Goes with the update of the waiting list. The notification about the waiting room carries
// tagQvoWaitingRoomInfo.
struct tagQvoWaitingInfo;
struct tagQvoWaitingRoomInfo;
struct tagQvoWhiteBoardInfo;
struct tagQvoWndNetQuality;
namespace QVOSDK {
// These must be declared inside QVOSDK. A declaration in the global namespace would create a
// different type with the same short name. The rows therefore write the qualified name, since the
// expansion takes place in namespace notices, where the short one would not be found.
struct tagAudioEchoDetectedInfo;
// Used for live audio frames and also for the audio of a local recording.
struct tagAudioFrameData;
struct tagAudioQualityInfo;
struct tagAudioShareAudioInfo;
struct tagInviteShareInfo;
struct tagJoinShareConfParamInfo;
struct tagLocalRecordPathInfo;
// The video, data and image notifications of a local recording all carry this type, so only the id
// tells which kind of frame has arrived.
struct tagVideoFrameData;
}  // namespace QVOSDK

/// The type of the record that comes with each notification. Some notifications come with an array of such
/// records. `char` stands for a text. A notification without a row has no record. Code that sends or reads a
/// notification with another type does not compile.
#define QVO_NOTICE_RECORDS(X)                                                           \
    X(UIMSG_NOTIFY_CREATECONF_RESULT, tagQvoCreateConfResult)                           \
    X(UIMSG_NOTIFY_BOOKCONF_RESULT, char)                                               \
    X(UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY, tagQvoNeedPwdInfo)                          \
    X(UIMSG_NOTIFY_CONF_INCOMING_NOTIFY, tagQvoConfIncomingInfo)                        \
    X(UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY, tagQvoJoinedConfInfo)                        \
    X(UIMSG_NOTIFY_CALL_ATTENDEE_RESULT, char)                                          \
    X(UIMSG_NOTIFY_GET_CONF_LIST_RESULT, tagQvoConfList)                                \
    X(UIMSG_NOTIFY_GET_VMR_LIST_RESULT, tagQvoVmrInfo)                                  \
    X(UIMSG_NOTIFY_GET_CONF_INFO_RESULT, tagQvoConfInfo)                                \
    X(UIMSG_NOTIFY_CONF_ENDED_IND, tagQvoConfEndInfo)                                   \
    X(UIMSG_NOTIFY_CONF_NOSTREAM, tagQvoNoStreamInfo)                                   \
    X(UIMSG_NOTIFY_MOBILE_CONF_CONNECTED, tagQvoConfConnectedInfo)                      \
    X(UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE, tagQvoConfInfo)                   \
    X(UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY, QVOSDK::tagJoinShareConfParamInfo)           \
    X(UIMSG_NOTIFY_JOIN_VMR_CONF_CONFLICT, tagQvoConflictConfInfo)                      \
    X(UIMSG_NOTIFY_WAITING_ROOM_INFO, tagQvoWaitingRoomInfo)                            \
    X(UIMSG_NOTIFY_UPLOAD_KEY_LOG_NOTIFY, tagQvoUploadKeyLogInfo)                       \
    X(UIMSG_NOTIFY_SITE_INFO_NOTIFY, char)                                              \
    /* Past conferences */                                                              \
    X(UIMSG_NOTIFY_QUERY_HISTORY_CONFLIST_RESULT, tagQvoHistoryConfList)                \
    X(UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT, tagQvoHistoryConfAttendeeList)   \
    X(UIMSG_NOTIFY_QUERY_HISTORY_CONF_RECORD_FILE_RESULT, char)                         \
    X(UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT, tagQvoHistoryConfList)          \
    /* Guests and paired devices */                                                     \
    X(UIMSG_NOTIFY_ANONY_JOINCONF_LOGINSUCCESS, tagQvoAnonyLoginInfo)                   \
    X(UIMSG_NOTIFY_ANONY_JOINCONF_FAIL, char)                                           \
    X(UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT, tagQvoAnonyConfInfoResult)      \
    X(UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT, tagQvoAnonyConfInfoResult) \
    X(UIMSG_NOTIFY_CREATE_VIDEO_PREVIEW_WND, tagQvoOneKeyEnterConfParam)                \
    X(UIMSG_NOTIFY_CHECK_NEED_SLIDER_AUTH_RESULT, tagQvoSliderInfo)                     \
    X(UIMSG_NOTIFY_PAIR_UNIVERSAL_INFO, char)                                           \
    X(UIMSG_NOTIFY_PAIRED_OR_CANCELED, tagQvoPairedInfo)                                \
    X(UIMSG_NOTIFY_CANCEL_PAIRING_REQ, tagQvoPairReqInfo)                               \
    /* People */                                                                        \
    X(UIMSG_NOTIFY_AUDIENCELIST_UPDATE, tagQvoAudienceInfo)                             \
    X(UIMSG_NOTIFY_WAITINGLIST_UPDATE, tagQvoWaitingInfo)                               \
    X(UIMSG_NOTIFY_QUERY_ATTENDEE_NUMBER_NOTIFY, tagQvoAudienceSizeInfo)                \
    X(UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY, tagQvoSpeakerInfoList)                         \
    X(UIMSG_NOTIFY_REFRESH_WINDOW_CELL, tagQvoRefreshWindowCell)                        \
    X(UIMSG_NOTIFY_SET_COHOST_RESULT, tagQvoSetCohostResult)                            \
    X(UIMSG_NOTIFY_SWITCH_ROLE_BY_CHAIRMAN_RESULT, tagQvoSwitchRoleResult)              \
    X(UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY, tagQvoSwitchRoleNotify)                          \
    X(UIMSG_NOTIFY_INVITE_SHARE, QVOSDK::tagInviteShareInfo)                            \
    X(UIMSG_NOTIFY_INVITE_SHARE_RESULT, tagQvoShareStateResult)                         \
    X(UIMSG_NOTIFY_ANSWER_SHARE_RESULT, tagQvoShareStateResult)                         \
    X(UIMSG_NOTIFY_SUBTITLE_MSG_IND, tagQvoSubtitleInfo)                                \
    X(UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND, tagQvoSubtitleInfoEx)                           \
    /* Media */                                                                         \
    X(UIMSG_NOTIFY_AUDIO_QUALITY, QVOSDK::tagAudioQualityInfo)                          \
    X(UIMSG_NOTIFY_AUDIO_ECHO_DETECTED, QVOSDK::tagAudioEchoDetectedInfo)               \
    X(UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY, QVOSDK::tagAudioFrameData)                       \
    X(UIMSG_NOTIFY_AUDIO_RECV_SHARE_SOUND, QVOSDK::tagAudioShareAudioInfo)              \
    X(UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE, tagQvoWndNetQuality)                    \
    X(UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY, tagQvoRtcDialogStreamInfo)                   \
    X(UIMSG_NOTIFY_PROCESS_CIRCLE_NOTIFY, tagQvoProcessCircle)                          \
    X(UIMSG_NOTIFY_CAPTURE_TYPE_CHANGED_NOTIFY, tagQvoCaptureTypeInfo)                  \
    /* Recordings */                                                                    \
    X(UIMSG_NOTIFY_RECORD_WHEN_END_CONF, tagQvoRecordWhenEndInfo)                       \
    X(UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT, tagQvoGrantLocalRecordResult)    \
    X(UIMSG_NOTIFY_LOCAL_RECORD_STATE_NOTIFY, QVOSDK::tagLocalRecordPathInfo)           \
    X(UIMSG_NOTIFY_LOCAL_RECORD_AUDIO_NOTIFY, QVOSDK::tagAudioFrameData)                \
    X(UIMSG_NOTIFY_LOCAL_RECORD_VIDEO_NOTIFY, QVOSDK::tagVideoFrameData)                \
    X(UIMSG_NOTIFY_LOCAL_RECORD_DATA_NOTIFY, QVOSDK::tagVideoFrameData)                 \
    X(UIMSG_NOTIFY_LOCAL_RECORD_IMAGE_NOTIFY, QVOSDK::tagVideoFrameData)                \
    /* Sharing */                                                                       \
    X(UIMSG_NOTIFY_DATACONF_JOINRESULT, tagQvoDataConfJoinResult)                       \
    X(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, tagQvoScreenShareInfo)                        \
    X(UIMSG_NOTIFY_DATACONF_SHOW_RECV, tagQvoScreenShareInfo)                           \
    X(UIMSG_NOTIFY_LOAD_WINDOW, tagQvoScreenShareInfo)                                  \
    X(UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE, tagQvoScreenShareInfo)                       \
    X(UIMSG_NOTIFY_DATACONF_SHOW_WB, tagQvoWhiteBoardInfo)                              \
    X(UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS, tagQvoRemoteControlStatus)            \
    X(UIMSG_NOTIFY_DATACONF_NAME_CHANGE, tagQvoDataMemberInfo)                          \
    X(UIMSG_NOTIFY_DATACONF_APPSHARINGSTATE, uintptr_t)                                 \
    X(UIMSG_NOTIFY_DATACONF_IND_ANNOTATION_NOTIFY, tagQvoIndStartAnnoInfo)              \
    X(UIMSG_NOTIFY_RECV_KEY_FRAME, uint32_t)                                            \
    X(UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO, tagQvoAuxScreenSize)

namespace notices {

// The id becomes a template argument, so it must be a constant expression. For example, the row of
// UIMSG_NOTIFY_CONF_ENDED_IND gives RecordOf<UIMSG_NOTIFY_CONF_ENDED_IND> with Type equal to
// tagQvoConfEndInfo. The semicolon is part of the macro, because the rows follow each other
// without a separator. A record type with a comma outside parentheses would be split into two
// macro arguments, so it needs an alias first.
#define QVO_NOTICE_RECORD(msgId, Record) \
    template <>                          \
    struct RecordOf<msgId> {             \
        using Type = Record;             \
    };
// Two rows with the same id, or with ids of equal value, would define one specialization twice and
// fail to compile. A specialization must also be seen before the first use that would instantiate
// RecordOf for its id, so code that asks for a record type has to include this header first. The
// helper macro is dropped afterwards, while the list stays available.
QVO_NOTICE_RECORDS(QVO_NOTICE_RECORD)
#undef QVO_NOTICE_RECORD

}  // namespace notices
