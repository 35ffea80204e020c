#pragma once

// Permissions in a conference, and requests for them.

#include "qvo/types.h"

namespace QVOSDK {

/// An action that needs a permission.
enum tagPermissionPoint : uint32_t {
    PERMISSION_POINT_LOCAL_RECORD = 1,
};

enum tagPermissionChangeReason : uint32_t {
    PERMISSION_CHANGE_DEFAULT = 1,
};

/// Who may start a share while another share runs.
enum tagInterruptSharePermission : uint32_t {
    INTERRUPT_SHARE_HOST_ONLY = 0,
    INTERRUPT_SHARE_EVERYBODY = 1,
};

/// Who may write in the chat. The conference server may know more values; the simulated world treats them
/// as 1.
enum ChatPermission : uint32_t {
    CHAT_PERMISSION_HOSTS = 0,
    CHAT_PERMISSION_DEFAULT = 1,  ///< everybody
};

/// Who may draw on a share. The conference server defines the other values; the simulated world keeps and
/// reports them.
enum AnnotationPermission : uint32_t {
    ANNOTATION_PERMISSION_DEFAULT = 0,
};

/// What the operating system allows the application to use. Other values are only counted for the usage
/// statistics.
enum DevicePermission : uint32_t {
    DEVICE_PERMISSION_DEFAULT = 0,  ///< no microphone
    DEVICE_PERMISSION_MICROPHONE = 1,
};

/// Whether the user lacks a permission.
struct tagForbidden {
    uint32_t permissionType;  ///< a tagPermissionPoint
    uint32_t isForbidden;
};

struct tagForbiddenList {
    tagForbidden* items;
    uint32_t count;
};

/// Which participants have a permission in this conference.
struct tagConfPermissionMode {
    uint32_t permissionType;  ///< a tagPermissionPoint
    uint32_t scope;           ///< defined by the conference server; the simulated world only keeps it
};

struct tagConfPermissionModeList {
    uint32_t count;
    tagConfPermissionMode* items;
};

// ---- Requests to the host ----

struct tagPermissionRequestParam {
    uint32_t userId;  ///< the participant who asks, also in the next records
    tagPermissionPoint permissionPoint;
};

/// A participant's request to record, on the participant's computer or on the servers.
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
