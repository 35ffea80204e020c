#ifndef QVO_CAPI_CONTROL_RECORDS_H
#define QVO_CAPI_CONTROL_RECORDS_H

/** Types for control.h: roles, permissions, invitations, and the conference's documents. */

#include "qvo/types.h"

/* ---- Participants ---- */

typedef enum tagQvoConfRole QVO_32BIT {
    QVO_CONF_ROLE_ATTENDEE = 0,
    QVO_CONF_ROLE_CHAIRMAN = 1,
    QVO_CONF_ROLE_AUDIENCE = 2 /**< watches and listens to a webinar */
} tagQvoConfRole;

/** Where the participant is who gets another name. */
typedef enum tagQvoRenameType QVO_32BIT {
    QVO_RENAME_IN_CONF = 0,
    QVO_RENAME_IN_WAITING_ROOM = 1
} tagQvoRenameType;

/** An invitation that contains the conference's password. */
typedef struct tagQvoAddAttendeeWithPwdParam {
    char confId[16];
    char confPwd[192]; /**< a password */
    char inviteText[16];
    char number[128];
    uint32_t inviteValue;
} tagQvoAddAttendeeWithPwdParam;

/* ---- The conference ---- */

/** Who may join without an invitation. The conference server defines what 1 to 3 mean; the simulated world
 * keeps the value, but lets everybody join. */
typedef enum tagQvoCallInRestrictionType QVO_32BIT {
    QVO_CALL_IN_EVERYBODY = 0,
    QVO_CALL_IN_RESTRICTION_1 = 1,
    QVO_CALL_IN_RESTRICTION_2 = 2,
    QVO_CALL_IN_RESTRICTION_3 = 3
} tagQvoCallInRestrictionType;

/** What the audience of a webinar sees. */
typedef enum tagQvoAudienceLayoutType QVO_32BIT {
    QVO_AUDIENCE_LAYOUT_DEFAULT = 1,
    QVO_AUDIENCE_LAYOUT_GALLERY = 2
} tagQvoAudienceLayoutType;

typedef enum tagQvoExtendConfType QVO_32BIT { QVO_EXTEND_CONF_BY_DURATION = 0 } tagQvoExtendConfType;

/** The size in which a video or a share is received. */
typedef enum tagQvoGeneralWatchResolutionLevel QVO_32BIT {
    QVO_WATCH_1080P = 0,
    QVO_WATCH_720P = 1,
    QVO_WATCH_360P = 2,
    QVO_WATCH_180P = 3,
    QVO_WATCH_90P = 4,
    QVO_WATCH_LEVEL_5 = 5, /**< 360p */
    QVO_WATCH_LEVEL_6 = 6, /**< this and the next two are 720p */
    QVO_WATCH_LEVEL_7 = 7,
    QVO_WATCH_LEVEL_8 = 8
} tagQvoGeneralWatchResolutionLevel;

/* ---- Permissions ---- */

/** Who may write in the chat. The conference server may know more values; the simulated world treats them
 * as 1. */
typedef enum QvoChatPermission QVO_32BIT {
    QVO_CHAT_PERMISSION_HOSTS = 0,
    QVO_CHAT_PERMISSION_DEFAULT = 1 /**< everybody */
} QvoChatPermission;

/** Who may draw on a share. The conference server defines the other values; the simulated world keeps and
 * reports them. */
typedef enum tagQvoAnnotationPermission QVO_32BIT {
    QVO_ANNOTATION_PERMISSION_DEFAULT = 0
} tagQvoAnnotationPermission;

/** What the operating system allows the application to use. Other values are only counted for the usage
 * statistics. */
typedef enum tagQvoDevicePermission QVO_32BIT {
    QVO_DEVICE_PERMISSION_DEFAULT = 0, /**< no microphone */
    QVO_DEVICE_PERMISSION_MICROPHONE = 1
} tagQvoDevicePermission;

/** How participants may share, as the conference server reports it. It is always 0 in the simulated world. */
typedef enum tagQvoConfShareMode QVO_32BIT { QVO_CONF_SHARE_MODE_DEFAULT = 0 } tagQvoConfShareMode;

/** Who may start a share while another share runs. */
typedef enum tagQvoInterruptSharePermission QVO_32BIT {
    QVO_INTERRUPT_SHARE_HOST_ONLY = 0,
    QVO_INTERRUPT_SHARE_EVERYBODY = 1
} tagQvoInterruptSharePermission;

/** An action that needs a permission. */
typedef enum tagQvoPermissionPoint QVO_32BIT { QVO_PERMISSION_LOCAL_RECORD = 1 } tagQvoPermissionPoint;

/** Which participants have a permission in this conference. */
typedef struct tagQvoConfPermissionMode {
    uint32_t permissionType; /**< a tagQvoPermissionPoint */
    uint32_t scope;          /**< defined by the conference server; the simulated world only keeps it */
} tagQvoConfPermissionMode;

/** Whether the user lacks a permission. */
typedef struct tagQvoForbidden {
    uint32_t permissionType; /**< a tagQvoPermissionPoint */
    uint32_t isForbidden;
} tagQvoForbidden;

/* ---- The conference's documents ---- */

typedef struct tagQvoApplyDocOperRightParam {
    uint32_t appType;
    char confId[16];
    uint32_t isAnonymous; /**< the user has no account at the document service */
} tagQvoApplyDocOperRightParam;

typedef struct tagQvoDeleteFileParam {
    char folderGuid[256];
    uint32_t deleteValue;
} tagQvoDeleteFileParam;

/** `queryValue1` to `queryValue6` choose a part of the list and its order; the conference server defines
 * them. */
typedef struct tagQvoQueryFileListsParam {
    char folderGuid[256];
    uint32_t queryValue1;
    uint32_t reserved1;
    uint32_t queryValue3;
    uint32_t queryValue4;
    uint32_t queryValue5;
    uint32_t queryValue6;
} tagQvoQueryFileListsParam;

typedef struct tagQvoQueryDocAccessUrlParam {
    char confId[16];
    uint32_t isCollaborator;
    char folderGuid[256];
    uint32_t permissionType;
    uint32_t appType;
} tagQvoQueryDocAccessUrlParam;

#ifdef __cplusplus
static_assert(sizeof(tagQvoApplyDocOperRightParam) == 24);
static_assert(sizeof(tagQvoQueryFileListsParam) == 280);
#endif

#endif
