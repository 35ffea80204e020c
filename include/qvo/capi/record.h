#ifndef QVO_CAPI_RECORD_H
#define QVO_CAPI_RECORD_H

/** Recording and live streaming, on the conference's servers ("cloud") and on this computer. The rules for
 * calls are those of control.h. */

#include "qvo/types.h"

typedef enum tagQvoCloudRecordType QVO_32BIT {
    QVO_CLOUD_RECORD_START = 0,
    QVO_CLOUD_RECORD_STOP = 1,
    QVO_CLOUD_RECORD_RESUME = 2, /**< does the same as QVO_CLOUD_RECORD_START */
    QVO_CLOUD_RECORD_PAUSE = 3   /**< ends the recording if tagMeetingInfo::recordServerType is "VRQ" */
} tagQvoCloudRecordType;

typedef enum tagQvoCloudLiveType QVO_32BIT {
    QVO_CLOUD_LIVE_STOP = 0,
    QVO_CLOUD_LIVE_START = 1
} tagQvoCloudLiveType;

/** Who may record on their own computers. The conference server defines the values; the simulated world keeps
 * the value, but does not enforce it. */
typedef enum tagQvoClientRecordMode QVO_32BIT {
    QVO_CLIENT_RECORD_MODE_0 = 0,
    QVO_CLIENT_RECORD_MODE_1 = 1,
    QVO_CLIENT_RECORD_MODE_2 = 2,
    QVO_CLIENT_RECORD_MODE_3 = 3
} tagQvoClientRecordMode;

/** The host's answer to a request of a participant. */
typedef struct tagQvoAnswerParam {
    uint32_t isAccept;
    uint32_t userId; /**< the participant who has asked */
} tagQvoAnswerParam;

/* ---- In the cloud ---- */

/** Controls the recording on the servers. With openSummary 1 the recording also gets a written summary.
 * Answered by OnOperateCloudRecordResult (not in C). */
QVO_API int qvo_conf_cloud_record(tagQvoCloudRecordType cloudRecordType, unsigned int openSummary);
/** Answered by OnOperateCloudLiveResult (not in C). */
QVO_API int qvo_conf_cloud_live(tagQvoCloudLiveType cloudLiveType);
/** Asks the host to start a recording on the servers. Answered by OnRequestStartCloudRecordResult when the
 * request was sent; OnAnswerStartCloudRecordRequestNotify (not in C) brings the host's answer. */
QVO_API int qvo_conf_request_start_cloud_record(void);
/** Answers such a request, as the host. The participant who has asked is told; no report comes to the user.
 */
QVO_API int qvo_conf_answer_start_cloud_record_request(tagQvoAnswerParam* answerParam);
/** Switches on or off the written minutes that the server makes of the conference. Answered by
 * OnAiConfRecordResult. */
QVO_API int qvo_conf_ai_conf_record(unsigned int isOpen);
/** Returns 1 if the user's company has such minutes, otherwise 0; this is no result code. */
QVO_API int qvo_conf_has_ai_conf_record_privilege(void);

/* ---- On this computer ---- */

/** Starts a recording on this computer. Call qvo_set_local_record_path before; otherwise
 * OnLocalRecordStopNotify reports an error at once. OnLocalRecordStateNotify names the folder once there is
 * something in it, and OnLocalRecordStopNotify tells why a recording has ended. The film shows other
 * participants by name only, except those whom the application watches with IConfCtrl::GeneralWatch.
 * Conferences on the second media engine cannot be recorded: SDKERR_CONF_KIND_UNSUPPORTED is returned. The
 * library does not check whether the user has the permission to record, and goes on recording if the
 * permission is taken away: that is up to the application (docs/applications.md, "What the host forbids, and
 * the application enforces"). */
QVO_API int qvo_conf_start_local_record(void);
/** Ends the recording. Answered by OnLocalRecordStopNotify if one runs. The film gets its name, which ends in
 * ".mp4", when it is complete: mostly a moment later. */
QVO_API int qvo_conf_end_local_record(void);
/** Pauses the recording. OnLocalRecordStateNotify reports it, and also that it goes on.
 * OnSelfLocalRecordStateChanged (not in C) reports both as well, except in the audience of a webinar. */
QVO_API int qvo_conf_suspend_local_record(void);
QVO_API int qvo_conf_resume_local_record(void);
/** Answered by OnSetLocalRecordModeResult. */
QVO_API int qvo_conf_local_record_set_mode(tagQvoClientRecordMode mode);
/** Asks the host for the permission to record. Answered by OnRequestLocalRecordPermissionResult when the
 * request was sent; OnAnswerLocalRecordPermissionRequestNotify (not in C) brings the host's answer. */
QVO_API int qvo_conf_request_local_record_permission(void);
/** Answers such a request, as the host. The participant who has asked is told; no report comes to the user.
 */
QVO_API int qvo_conf_answer_local_record_permission_request(tagQvoAnswerParam* answerParam);
/** Gives a participant the permission to record (1), or takes it back (0). Answered by
 * OnGrantLocalRecordPermissionResult and OnGrantAttendeePermissionResult (not in C). */
QVO_API int qvo_conf_local_record_grant_attendee(unsigned int userId, unsigned int enable);
/** Has no effect: returns 0. */
QVO_API int qvo_conf_local_record_grant_all_attendee(void);
/** Sets whether a local recording also gets a file with the sound alone. */
QVO_API int qvo_conf_enable_audio_local_record_file(unsigned int enable);

#endif
