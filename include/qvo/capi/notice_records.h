#ifndef QVO_CAPI_NOTICE_RECORDS_H
#define QVO_CAPI_NOTICE_RECORDS_H

/** Records and values that notifications bring and that C++ callback objects receive as well. In C++ they are
 * in the namespace QVOSDK. */

#include "qvo/types.h"

#ifdef __cplusplus
namespace QVOSDK {
#endif

/* ---- Recording on this computer ---- */

typedef enum tagLocalRecordState QVO_32BIT {
    LOCAL_RECORD_START = 0,
    LOCAL_RECORD_STOP = 1,
    LOCAL_RECORD_PAUSE = 2,
    LOCAL_RECORD_RESUME = 3
} tagLocalRecordState;

/** UIMSG_NOTIFY_LOCAL_RECORD_STATE_NOTIFY: the folder of a local recording. The film in it is meeting_1.mp4.
 * The next recording of the same conference is meeting_2.mp4, and so on; a new film also begins after three
 * hours. */
typedef struct tagLocalRecordPathInfo {
    tagLocalRecordState state;
    char path[512];
} tagLocalRecordPathInfo;

/** Why a local recording has ended: the argument of OnLocalRecordStopNotify, and `param` of
 * UIMSG_NOTIFY_STOP_LOCAL_RECORD_REASON. */
typedef enum tagLocalRecordStopReason QVO_32BIT {
    LOCAL_RECORD_STOP_BY_USER = 0,
    LOCAL_RECORD_STOP_LEFT_CONF = 1,
    LOCAL_RECORD_STOP_ROLE_CHANGED = 2,
    LOCAL_RECORD_STOP_DISK_FULL = 3,
    LOCAL_RECORD_STOP_FILE_ERROR = 4,
    LOCAL_RECORD_STOP_NO_AUDIO = 5,
    LOCAL_RECORD_STOP_BUFFER_FULL = 6,
    LOCAL_RECORD_STOP_WAITING_ROOM = 7,
    LOCAL_RECORD_STOP_IO_ERROR = 8,
    LOCAL_RECORD_STOP_SEGMENT = 9,
    LOCAL_RECORD_STOP_ENCODER = 10 /**< also if libqvo_record.so cannot be used: see the README */
} tagLocalRecordStopReason;

/* ---- Sharing ---- */

/** The result of starting to draw: `result` of UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT and, where the
 * media engine carries the shares, of UIMSG_NOTIFY_AUX_START_ANNOTATION_RESULT. There, other numbers are
 * failures of the sharer's media engine. */
typedef enum tagStartAnnotationResult QVO_32BIT {
    START_ANNOTATION_SUCCESS = 0,
    START_ANNOTATION_NOT_SHARING = 1,
    START_ANNOTATION_RUNNING_ALREADY = 2,
    START_ANNOTATION_ALLOWED = 3, /**< the sharer has allowed it: the user may draw now */
    START_ANNOTATION_FAILED = 4,  /**< or the sharer's application has refused it */
    START_ANNOTATION_SHARER_UNABLE = 5,
    START_ANNOTATION_NOT_RECEIVING = 6,
    START_ANNOTATION_NO_CONF = 7,
    START_ANNOTATION_TOO_MANY = 8,
    START_ANNOTATION_REFUSED = 9 /**< the sharer has refused it, or the share has ended */
} tagStartAnnotationResult;

/** Where drawing was to start, at the sharer or at a viewer: `param` of
 * UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT. */
typedef enum tagStartAnnotationResultRole QVO_32BIT {
    START_ANNOTATION_ROLE_SHARER = 0,
    START_ANNOTATION_ROLE_VIEWER = 1,
    START_ANNOTATION_ROLE_OTHER = 2
} tagStartAnnotationResultRole;

/** UIMSG_NOTIFY_INVITE_SHARE: the host invites the user to share. */
typedef struct tagInviteShareInfo {
    uint32_t userId; /**< the host who invites */
} tagInviteShareInfo;

/** UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY: for an application that joins the data conference by itself. */
typedef struct tagJoinShareConfParamInfo {
    uint32_t callId;
    char shareText1[32];
    char shareText2[32];
    char shareText3[64];
    char shareText4[256];
    char shareText5[16];
    char shareText6[128];
    char shareText7[256];
    char shareText8[256];
    char selfNumber[128];
    char shareText9[64];
    char shareText10[128];
    char shareText11[128];
    uint32_t shareValue1;
    uint32_t shareValue2;
    uint32_t shareValue3;
    char stgAddress[256];
    char sbcAddress[256];
    char backupAddress[256];
    char msAddress[256];
    uint32_t option;
    uint32_t firewallMode;
    char reservedText1[256];
    uint32_t dataCodecVer;
    uint32_t ulDecodeVerType;
    uint32_t ulMaxEncodeBitRate;
    uint32_t ulMaxDecodeBitRate;
    char ports[4][32];
    uint32_t mediaTransMode;
} tagJoinShareConfParamInfo;

/* ---- Sound ---- */

/** UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY: a piece of sound with 16 bits for each sample. The data is valid only
 * during the call. */
typedef struct tagAudioFrameData {
    uint32_t frameType;
    uint32_t samplesPerChannel;
    uint32_t sampleRate;
    uint32_t bytesPerSample;
    uint32_t channels;
    unsigned char* data;
    uint32_t dataLen;
    uint32_t bufferLen;
} tagAudioFrameData;

/** UIMSG_NOTIFY_AUDIO_QUALITY. Levels are from 0 (good) to 3. */
typedef struct tagAudioQualityInfo {
    uint32_t sendQuality;
    uint32_t recvQuality;
} tagAudioQualityInfo;

/** UIMSG_NOTIFY_AUDIO_ECHO_DETECTED: the participant whose computer returns an echo. */
typedef struct tagAudioEchoDetectedInfo {
    uint32_t userId;
} tagAudioEchoDetectedInfo;

/* ---- Camera ---- */

/** Why a camera has failed to start: `result` of UIMSG_NOTIFY_CAMERA_START_ERR. 3 is another failure. */
typedef enum tagCameraStartErrorType QVO_32BIT {
    CAMERA_START_SUCCESS = 0, /**< it works again */
    CAMERA_START_FAILED = 1,
    CAMERA_START_OCCUPIED = 2, /**< another application uses it */
    CAMERA_START_ERROR_4 = 4,
    CAMERA_START_ERROR_5 = 5
} tagCameraStartErrorType;

#ifdef __cplusplus
}  // namespace QVOSDK
#endif

#endif
