#ifndef QVO_CAPI_RECORD_H
#define QVO_CAPI_RECORD_H

/** Recording and live streaming, in the cloud and on this computer. The rules are those of control.h. */

#include "qvo/types.h"

typedef enum tagQvoCloudRecordType QVO_32BIT {
    QVO_CLOUD_RECORD_START = 0,
    QVO_CLOUD_RECORD_STOP = 1,
    QVO_CLOUD_RECORD_RESUME = 2, /**< the same as starting */
    QVO_CLOUD_RECORD_PAUSE = 3   /**< ends it where tagMeetingInfo's recordServerType is "VRQ" */
} tagQvoCloudRecordType;

typedef enum tagQvoCloudLiveType QVO_32BIT {
    QVO_CLOUD_LIVE_STOP = 0,
    QVO_CLOUD_LIVE_START = 1
} tagQvoCloudLiveType;

/** Who may record on the own computer. What the values mean is up to the conference server; the simulated
 * world keeps them, and hinders nobody. */
typedef enum tagQvoClientRecordMode QVO_32BIT {
    QVO_CLIENT_RECORD_MODE_0 = 0,
    QVO_CLIENT_RECORD_MODE_1 = 1,
    QVO_CLIENT_RECORD_MODE_2 = 2,
    QVO_CLIENT_RECORD_MODE_3 = 3
} tagQvoClientRecordMode;

/** The answer to what a participant asks the chairman for. */
typedef struct tagQvoAnswerParam {
    uint32_t isAccept;
    uint32_t userId; /**< who asked */
} tagQvoAnswerParam;

/* ---- In the cloud ---- */

/** With openSummary the recording also gets a written summary. Answered by OnOperateCloudRecordResult. */
QVO_API int qvo_conf_cloud_record(tagQvoCloudRecordType cloudRecordType, unsigned int openSummary);
/** Answered by OnOperateCloudLiveResult. */
QVO_API int qvo_conf_cloud_live(tagQvoCloudLiveType cloudLiveType);
/** Asks the chairman to start a cloud recording. Answered by OnRequestStartCloudRecordResult; what the
 * chairman says comes to OnAnswerStartCloudRecordRequestNotify. */
QVO_API int qvo_conf_request_start_cloud_record(void);
/** Who asked hears of it; nothing answers the user. */
QVO_API int qvo_conf_answer_start_cloud_record_request(tagQvoAnswerParam* answerParam);
/** The minutes that the server writes by itself. Answered by OnAiConfRecordResult. */
QVO_API int qvo_conf_ai_conf_record(unsigned int isOpen);
/** Returns whether the user's company has such minutes, not a result code. */
QVO_API int qvo_conf_has_ai_conf_record_privilege(void);

/* ---- On this computer ---- */

/** Needs qvo_set_local_record_path: without it OnLocalRecordStopNotify tells of an error at once.
 * OnLocalRecordStateNotify names the folder once there is something in it, and OnLocalRecordStopNotify tells
 * why a recording has ended. Only conferences on the first media engine can be recorded: on the second one,
 * nothing begins, and SDKERR_CONF_KIND_UNSUPPORTED is returned. Who may record is up to the application:
 * without the permission a recording begins too, and it goes on when that is taken away. */
QVO_API int qvo_conf_start_local_record(void);
/** Answered by OnLocalRecordStopNotify, and by nothing when none runs. The film gets its name, which ends in
 * ".mp4", once it is complete: mostly a moment later. */
QVO_API int qvo_conf_end_local_record(void);
/** OnLocalRecordStateNotify tells of it, as of the next one. OnSelfLocalRecordStateChanged does not in the
 * audience of a webinar. */
QVO_API int qvo_conf_suspend_local_record(void);
QVO_API int qvo_conf_resume_local_record(void);
/** Answered by OnSetLocalRecordModeResult. */
QVO_API int qvo_conf_local_record_set_mode(tagQvoClientRecordMode mode);
/** Asks the chairman for the permission to record. Answered by OnRequestLocalRecordPermissionResult; what the
 * chairman says comes to OnAnswerLocalRecordPermissionRequestNotify. */
QVO_API int qvo_conf_request_local_record_permission(void);
/** Who asked hears of it; nothing answers the user. */
QVO_API int qvo_conf_answer_local_record_permission_request(tagQvoAnswerParam* answerParam);
/** Answered by OnGrantLocalRecordPermissionResult and by OnGrantAttendeePermissionResult. */
QVO_API int qvo_conf_local_record_grant_attendee(unsigned int userId, unsigned int enable);
/** Kept, without effect: returns 0. */
QVO_API int qvo_conf_local_record_grant_all_attendee(void);
/** Whether local recordings get a file of their own for the sound. */
QVO_API int qvo_conf_enable_audio_local_record_file(unsigned int enable);

#endif
