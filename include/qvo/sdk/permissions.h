#pragma once

// Who may do what in a conference, and asking for it.

#include "qvo/types.h"

namespace QVOSDK {

/// Something that one has to be allowed to do.
enum tagPermissionPoint : uint32_t {
    PERMISSION_POINT_LOCAL_RECORD = 1,
};

enum tagPermissionChangeReason : uint32_t {
    PERMISSION_CHANGE_DEFAULT = 1,
};

/// Whether somebody may start a share while another one runs.
enum tagInterruptSharePermission : uint32_t {
    INTERRUPT_SHARE_HOST_ONLY = 0,
    INTERRUPT_SHARE_EVERYBODY = 1,
};

/// Who may write in the chat. Further values are the conference server's; the simulated world takes them
/// for 1.
enum ChatPermission : uint32_t {
    CHAT_PERMISSION_HOSTS = 0,
    CHAT_PERMISSION_DEFAULT = 1,  ///< everybody
};

/// Who may draw on a share. What other values mean is up to the conference server; the simulated world keeps
/// and reports them.
enum AnnotationPermission : uint32_t {
    ANNOTATION_PERMISSION_DEFAULT = 0,
};

/// What the system lets the application use. Further values are counted for the usage statistics alone.
enum DevicePermission : uint32_t {
    DEVICE_PERMISSION_DEFAULT = 0,  ///< no microphone
    DEVICE_PERMISSION_MICROPHONE = 1,
};

/// What the user may or may not do.
struct tagForbidden {
    uint32_t permissionType;  ///< a tagPermissionPoint
    uint32_t isForbidden;
};

struct tagForbiddenList {
    tagForbidden* items;
    uint32_t count;
};

/// Who has a permission in this conference.
struct tagConfPermissionMode {
    uint32_t permissionType;  ///< a tagPermissionPoint
    uint32_t scope;           ///< up to the conference server; the simulated world keeps it
};

struct tagConfPermissionModeList {
    uint32_t count;
    tagConfPermissionMode* items;
};

// ---- Asking the host ----

struct tagPermissionRequestParam {
    uint32_t userId;  ///< who asks; so in the next records
    tagPermissionPoint permissionPoint;
};

/// For a recording here or in the cloud.
struct tagRecordRequestParam {
    uint32_t userId;
};

struct tagIntelligentAssistantRequestParam {
    uint32_t userId;
};

struct tagPermissionAnswerParam {
    uint32_t userId;
    tagPermissionPoint permissionPoint;
    uint32_t answer;
};

struct tagAnswerParam {
    uint32_t isAccept;
    uint32_t userId;
};

}  // namespace QVOSDK
