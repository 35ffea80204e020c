#pragma once

// Results of joins and calls, and ends of conferences. Records and texts behind pointers are valid until the
// callback returns.

#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/waiting_room.h"

namespace QVOSDK {

/// The user has joined a conference, or has to wait. `joinStatus` tells which; some fields are only for one
/// status.
struct tagJoinConfResultInfo {
    tagJoinStatusType joinStatus;
    tagMeetingInfo meetingInfo;
    uint32_t isCamOn;  ///< while the user waits: how the device will be in the conference
    uint32_t isMicOn;
    uint32_t isSpkOn;
    uint32_t isSupportCloudVirtualBackground;

    char coverPageUri[256];  ///< only for JOIN_STATUS_AUDIENCE_WAITING

    int64_t startTime;  ///< only for JOIN_STATUS_GUEST_WAITING: when the host starts, and how long before
                        ///< that guests may join
    uint32_t allowGuestStartConf;
    uint32_t joinBeforeHostTime;

    char confId[16];  ///< only for JOIN_STATUS_WAITING_ROOM
    char confSubject[385];
};

/// A join that failed. If another conference of the user was in its way, the conflict fields describe that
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
    const char*
        message;  ///< with the code 111100012: the server through which the user has to join. Otherwise empty
};

struct tagAcceptConfResultInfo {
    uint32_t isVideoConf;
};

struct tagConfConnectedInfo {
    char confId[16];
    char vmrConfId[16];
    char confSubject[385];
    uint32_t mediaType;  ///< 1: with video
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t reserved3;
};

/// Why and how a conference has ended.
struct tagConfEndInfo {
    uint32_t isP2PConf;
    uint32_t endValue;
    char returnDesc[1024];
    char endText[256];
    char confId[16];
};

/// Another person calls the user. The handle is needed to accept or refuse the call.
struct tagConfIncommingInfo {
    uint32_t confHandle;
    uint32_t isVideoConf;
    uint32_t confServerType;  ///< a tagConfServerType
    uint32_t isP2PConf;
    char confId[16];
    char vmrConfId[16];
    char subject[385];
    char accessNum[128];
    char number[128];  ///< this field and the next ones describe the caller
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char thirdAccount[129];
    char extendedField[2048];
    char corpId[64];
};

// ---- Calls of two people ----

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

/// A call that is over. Times are seconds since 1970.
struct tagP2PConfRecordInfo {
    tagP2PPartyInfo callerInfo;
    tagP2PPartyInfo calleeInfo;
    int64_t startTime;     ///< when the talk began, or the call if it was not answered
    int64_t joinRoomTime;  ///< when this computer was ready; it may be before startTime
    int64_t endTime;
    int64_t startTimeStamp;
    int64_t joinRoomTimeStamp;
    int64_t endTimeStamp;
    uint32_t isCaller;
    uint32_t isAnswered;
    uint32_t isVideoConf;
};

// ---- Conferences that the application left by a crash ----

struct tagAbnormalLeaveMeetingInfo {
    char confId[16];
    char message[128];  ///< the conference's password, despite the name
};

struct tagQvoQueryAbnormalLeaveConfInfo {
    char confId[16];
    char confPwd[128];  ///< a password
};

/// For the question whether the user is still in a conference. All fields but the first are sent to the
/// server unchanged.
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

/// The pictures of the slider that the user has to move before the service sends a code.
struct tagSliderInfo {
    char shadowImagePath[512];
    char sliderImagePath[512];
    uint32_t pointY;  ///< how far down the sliding piece is
};

/// The account that the server has created for this conference alone.
struct tagTmpUserInfo {
    char userInfo[256];
};

static_assert(sizeof(tagConfConnectedInfo) == 436);
static_assert(sizeof(tagP2PConfRecordInfo) == 7120);
static_assert(sizeof(tagAbnormalLeaveMeetingInfo) == 144);
static_assert(sizeof(tagSliderInfo) == 1028);

}  // namespace QVOSDK
