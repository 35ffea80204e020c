#pragma once

// Small records and enums of conference management.

#include "qvo/capi/notice_records.h"
#include "qvo/sdk/list.h"

namespace QVOSDK {

// ---- Conferences that repeat ----

struct tagCancelCycleConfParam {
    char confId[16];
    uint32_t endOnlineConf;  ///< 1: also ends it if it runs already
};

struct tagCancelSubCycleConfParam {
    char confId[16];
    char subConfID[256];
    uint32_t endOnlineConf;
};

/// One changed date of a conference that repeats.
struct tagModifySubCycleConfParam {
    char confId[16];
    char subConfID[256];
    int32_t confMediaType;  ///< 1: with video
    uint32_t reserved1;
    uint64_t startTime;     ///< this and the next are seconds since 1970, as in tagSubCycleConfParam
    uint64_t utcStartTime;  ///< when the conference begins
    uint32_t confLen;       ///< in minutes
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t allowGuestStartConfTime;  ///< how long before the start guests may join
};

/// All recordings of a past conference, for the list that this computer keeps.
struct tagHistoryConfInfoParam {
    char confId[16];
    char localRecordFile[1960];  ///< paths, separated by ";". Paths that do not fit into 511 characters are
                                 ///< left out
};

// ---- Projection to a room device ----

struct tagStartProjectionParam {
    char projectionCode[128];  ///< the code that the device shows
    char projectionText2[128];
    char projectionText3[32];
};

/// The conference that carries the projection. Join it with these values.
struct tagStartProjectionResult {
    char confId[16];
    char random[64];  ///< everybody who has it can join
};

struct tagStartProjectionFailedInfo {
    char reason[384];
};

// ---- Pairing with a room device ----

enum tagConfPairState : uint32_t {
    CONF_PAIR_IDLE = 0,
    CONF_PAIR_PAIRING = 1,
    CONF_PAIR_PAIRED = 2,
    CONF_PAIR_CANCELING = 3,
    CONF_PAIR_STATE_4 = 4,
};

/// A device asks this application to join a conference.
struct tagPairUniversalInfo {
    uint32_t result;
    uint32_t reserved1;
    char confId[16];
    char confPwd[128];  ///< a password
};

struct tagPairedInfo {
    uint32_t isPaired;
    uint32_t pairId;
};

struct tagPairReqInfo {
    uint32_t pairId;
    char name[256];
    char number[128];
};

// ---- Documents of a conference ----

struct tagDocFileInfo {
    uint32_t reserved1;
    uint32_t reserved2;
    char fileGuid[256];
    char fileName[256];
    uint32_t reserved3;
    uint32_t reserved4;
};

struct tagQueryFileListsResult {
    const QvoList<tagDocFileInfo>* docListInfo;
};

struct tagApplyDocOperRightResult {
    char surveyInfo[256];  ///< everybody who has it can edit the documents
};

// ---- Notices and reports ----

/// A notice from the conference service. Times are milliseconds since 1970.
struct tagLatestConfNoticeInfo {
    char taskUuid[64];
    uint64_t createTime;
    uint32_t noticeType;
    char noticeText[256];
    uint32_t hasRead;
};

/// What the service has found in a picture that it was asked to check.
struct tagConfServiceAuditTaskResult {
    uint32_t code;
    char fileId[64];
    uint32_t auditResult;
    uint32_t operation;
};

/// The application has to upload the archive with the key logs, for the support.
struct tagUploadKeyLogInfo {
    uint32_t value;
    char text1[256];
    char text2[256];
    char text3[2048];
    char text4[256];
    char text5[256];
};

// ---- Settings ----

enum tagNonceType : uint32_t {
    NONCE_VOTE = 0,
};

/// Whether the computer's sound is connected to the conference. All values but 1 mean that it is.
enum tagAudioState : uint32_t {
    AUDIO_STATE_CONNECTED = 0,
    AUDIO_STATE_DISCONNECTED = 1,
};

enum tagConfRunningMode : uint32_t {
    CONF_RUNNING_NORMAL = 0,
    /// Saves power. Choosing it in a conference closes the camera, which the user may open again, and
    /// switches off the beauty filter and brightening until the mode is normal again. The virtual background
    /// is off only as long as the camera is closed.
    CONF_RUNNING_SAVING = 1,
};

/// The videos that this computer can receive, for the servers at the next join. The simulated world ignores
/// this value and the next one.
enum tagServerCodecType : uint32_t {
    SERVER_CODEC_DEFAULT = 0,
};

enum tagServerMultiPicType : uint32_t {
    SERVER_MULTI_PIC_DEFAULT = 0,
};

static_assert(sizeof(tagStartProjectionResult) == 80);
static_assert(sizeof(tagLatestConfNoticeInfo) == 336);
static_assert(sizeof(tagUploadKeyLogInfo) == 3076);

}  // namespace QVOSDK
