#pragma once

// The smaller records and enums of conference management.

#include "qvo/sdk/list.h"

namespace QVOSDK {

// ---- Conferences that repeat ----

struct tagCancelCycleConfParam {
    char confId[16];
    uint32_t endOnlineConf;  ///< also when it is running
};

struct tagCancelSubCycleConfParam {
    char confId[16];
    char subConfID[256];
    uint32_t endOnlineConf;
};

/// One occurrence as it shall be from now on.
struct tagModifySubCycleConfParam {
    char confId[16];
    char subConfID[256];
    int32_t confMediaType;  ///< 1 with video
    uint32_t reserved1;
    uint64_t startTime;     ///< both in seconds since 1970, as in tagSubCycleConfParam
    uint64_t utcStartTime;  ///< when it begins
    uint32_t confLen;       ///< in minutes
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t allowGuestStartConfTime;  ///< how early guests may join
};

/// All recordings of a conference, for the local history.
struct tagHistoryConfInfoParam {
    char confId[16];
    char localRecordFile[1960];  ///< separated by ";". What does not fit into 511 characters is left out
};

// ---- Projection to a room device ----

struct tagStartProjectionParam {
    char projectionCode[128];  ///< as the device shows it
    char projectionText2[128];
    char projectionText3[32];
};

/// The conference that carries the projection: join it with these.
struct tagStartProjectionResult {
    char confId[16];
    char random[64];  ///< lets its holder join; secret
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

/// The device asks this client to join a conference.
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
    char surveyInfo[256];  ///< lets its holder edit; secret
};

// ---- Notices and reports ----

/// A notice from the conference service. Times in milliseconds since 1970.
struct tagLatestConfNoticeInfo {
    char taskUuid[64];
    uint64_t createTime;
    uint32_t noticeType;
    char noticeText[256];
    uint32_t hasRead;
};

/// What the service found in a picture it was asked to check.
struct tagConfServiceAuditTaskResult {
    uint32_t code;
    char fileId[64];
    uint32_t auditResult;
    uint32_t operation;
};

/// The archive with keys for the support is to be uploaded.
struct tagUploadKeyLogInfo {
    uint32_t value;
    char text1[256];
    char text2[256];
    char text3[2048];
    char text4[256];
    char text5[256];
};

/// For an application that joins the data conference itself.
struct tagJoinShareConfParamInfo {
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
};

// ---- Settings ----

enum tagNonceType : uint32_t {
    NONCE_VOTE = 0,
};

/// Whether the user's computer sound runs through the conference. Any value but 1 leaves it connected.
enum tagAudioState : uint32_t {
    AUDIO_STATE_CONNECTED = 0,
    AUDIO_STATE_DISCONNECTED = 1,
};

enum tagConfRunningMode : uint32_t {
    CONF_RUNNING_NORMAL = 0,
    /// Choosing it in a conference closes the camera, which the user may open again, and ends virtual
    /// background and beauty. They have to be set anew, also when the mode is normal again.
    CONF_RUNNING_SAVING = 1,
};

/// What the servers are told at the next join about the videos that this computer can take. The simulated
/// world ignores it, and the next one.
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
