#pragma once

// What becomes of joins, calls and conferences: the records of the conference-management callbacks. Texts and
// records behind pointers last until the callback returns.

#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/waiting_room.h"

namespace QVOSDK {

/// The user is in a conference, or waits for one: `joinStatus` tells, and which fields count.
struct tagJoinConfResultInfo {
    tagJoinStatusType joinStatus;
    tagMeetingInfo meetingInfo;
    uint32_t isCamOn;  ///< for who has to wait: how the devices will be once inside
    uint32_t isMicOn;
    uint32_t isSpkOn;
    uint32_t isSupportCloudVirtualBackground;

    char coverPageUri[256];  ///< JOIN_STATUS_AUDIENCE_WAITING

    int64_t startTime;  ///< JOIN_STATUS_GUEST_WAITING: the host's time, and how early guests may come
    uint32_t allowGuestStartConf;
    uint32_t joinBeforeHostTime;

    char confId[16];  ///< JOIN_STATUS_WAITING_ROOM
    char confSubject[385];
};

/// A join that failed. When it collides with a conference that the user is in, the conflict fields name that
/// one.
struct tagJoinConfFailedInfo {
    char confId[16];
    char confPwd[64];  ///< a password
    char accessNum[64];
    uint32_t isVideoConf;
    uint32_t isConflict;
    char conflictConfId[32];
    char conflictConfSubject[385];
    char conflictConfOwner[256];
    uint32_t isOwnConflictConf;
    const char* message;  ///< code 111100012: the address of the server to join through; otherwise empty
};

struct tagAcceptConfResultInfo {
    uint32_t isVideoConf;
};

struct tagConfConnectedInfo {
    char confId[16];
    char vmrConfId[16];
    char confSubject[385];
    uint32_t mediaType;  ///< 1 with video
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t reserved3;
};

/// How a conference ended.
struct tagConfEndInfo {
    uint32_t isP2PConf;
    uint32_t endValue;
    char returnDesc[1024];
    char endText[256];
    char confId[16];
};

/// Somebody calls. The handle is for accepting or rejecting the call.
struct tagConfIncommingInfo {
    uint32_t confHandle;
    uint32_t isVideoConf;
    uint32_t confServerType;  ///< a tagConfServerType
    uint32_t isP2PConf;
    char confId[16];
    char vmrConfId[16];
    char subject[385];
    char accessNum[128];
    char number[128];  ///< from here on: the caller
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char thirdAccount[129];
    char extendedField[2048];
    char corpId[64];
};

// ---- Calls of two ----

struct tagP2PPartyInfo {
    char number[128];
    char name[256];
    char sms[128];
    char accountId[129];
    char thirdAccount[129];
    char uuid[129];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t reserved1;
    char extendedField[2048];
    char corpId[64];
};

/// A finished call. Times are seconds since 1970.
struct tagP2PConfRecordInfo {
    tagP2PPartyInfo callerInfo;
    tagP2PPartyInfo calleeInfo;
    int64_t startTime;     ///< of the talk; of the call when nobody has answered
    int64_t joinRoomTime;  ///< when this side was ready, maybe before that
    int64_t endTime;
    int64_t startTimeStamp;
    int64_t joinRoomTimeStamp;
    int64_t endTimeStamp;
    uint32_t isCaller;
    uint32_t isAnswered;
    uint32_t isVideoConf;
};

// ---- Conferences left by a crash ----

struct tagAbnormalLeaveMeetingInfo {
    char confId[16];
    char message[128];  ///< the conference's password
};

struct tagQvoQueryAbnormalLeaveConfInfo {
    char confId[16];
    char confPwd[128];  ///< a password
};

/// Who asks whether he is still in a conference. All but the first text go to the server as they are.
struct tagQvoCheckInfo {
    char thirdUserId[256];
    char checkText1[129];
    char checkText2[129];
    char checkText3[64];
    char checkText4[128];
    char checkText5[512];
    char checkText6[512];
    uint32_t checkValue1;
    uint32_t checkValue2;
    uint32_t checkValue3;
};

// ---- Joining without an account ----

/// The pictures of a slider that the user must solve before a code is sent to the phone.
struct tagSliderInfo {
    char shadowImagePath[512];
    char sliderImagePath[512];
    uint32_t pointY;  ///< how far down the piece moves
};

/// The account that the server made for this one conference.
struct tagTmpUserInfo {
    char userInfo[256];
};

static_assert(sizeof(tagConfConnectedInfo) == 436);
static_assert(sizeof(tagP2PConfRecordInfo) == 7120);
static_assert(sizeof(tagAbnormalLeaveMeetingInfo) == 144);
static_assert(sizeof(tagSliderInfo) == 1028);

}  // namespace QVOSDK
