/*
 * Defines the records for conferences, their participants, virtual meeting rooms and history.
 * Creating, booking and changing share one base with the common settings, and the details of a
 * conference extend the entry used in lists. A series is described by a cycle record, which
 * requests embed next to the ordinary booking and answers embed next to the list of its single
 * conferences. Text sits in fixed arrays whose widths differ between records, and lists hang on as
 * a count and a pointer. Order and width of the fields are the interface, and a static_assert pins
 * the size of some records.
 */
#pragma once

#include <cstdint>

// Conferences that are created, booked, changed, listed or over, as requests and events describe them. A
// request copies everything that it needs before it returns, also what the pointers refer to. The arrays of
// an event are valid until it is given back. A count without an array means that there are no entries. Fields
// named reserved… are passed on unchanged.

// ---- Participants ----

struct tagCONFCTRL_S_ATTENDEE {
    // With its padding one entry takes 4192 bytes, so 500 attendees need 2,096,000 bytes, about 2
    // MB. Build such lists on the heap, not on the stack.
    char number[128];
    char userUuid[129];
    char name[256];
    char email[256];
    char sms[128];
    char accountId[129];
    uint32_t isMute;
    uint32_t reserved1;
    int32_t role;  ///< 0 attendee, 1 host
    int32_t type;  ///< kind of terminal, 0 to 11
    char appId[129];
    char thirdAccount[129];
    uint32_t reserved2;
    // Wider than in the waiting room and breakout records, which have 129 bytes for this and 32
    // for orgId. Check the length before copying a value there.
    char realNameAccount[256];
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    int32_t reserved3;
    char orgId[64];
};

struct tagCONFCTRL_S_ATTENDEE_LIST {
    uint32_t numOfAttendee;
    const tagCONFCTRL_S_ATTENDEE* attendees;
};

/// Invites a participant, who is also sent the conference's password.
struct tagCONFCTRL_S_ATTENDEE_WITH_PWD {
    char confId[16];
    char inviteText[16];
    char number[128];
    char confPwd[192];  ///< secret
    uint32_t inviteValue;
};
static_assert(sizeof(tagCONFCTRL_S_ATTENDEE_WITH_PWD) == 356);

// ---- Creating, booking, changing ----

struct tagCONFCTRL_S_EX_CONFIG_INFO {
    // Twenty fields of four bytes, 80 in all. Settings and list entries both embed this record, so
    // an added field moves everything behind it in both, and two swapped fields leave the size
    // unchanged.
    uint32_t isGuestFreePwd;
    uint32_t isSendNotify;
    uint32_t isSendSms;
    uint32_t isSendCalendarNotify;
    int32_t callInRestriction;
    uint32_t reserved1;
    uint32_t isOpenWaitingRoom;
    uint32_t allowGuestStartConf;
    int32_t joinBeforeHostTime;
    uint32_t isExperienceConf;
    uint32_t forbidScreenShots;
    uint32_t defaultSummaryState;
    uint32_t autoPublishSummary;
    uint32_t isAutoMute;
    uint32_t isHardTerminalAutoMute;
    uint32_t supportMultiShare;
    uint32_t reserved2;
    uint32_t enableDataGuardAudio;
    uint32_t enableDataGuardVideo;
    uint32_t reserved3;
};

/// What creating, booking and changing a conference have in common.
struct tagCONFCTRL_S_CONF_SETTINGS {
    // No field has a default value. Start from an empty initializer: otherwise numOfAttendee and
    // attendees are indeterminate, and the request would copy from a stray pointer.
    char subject[385];
    uint32_t callType;  ///< 1: a call of two people, 2: a conference that calls all its attendees
    uint32_t multiStreamFlag;
    uint32_t mediaType;
    uint32_t confFlag;
    uint32_t confMode;
    uint32_t confLevel;
    uint32_t numOfAttendee;
    tagCONFCTRL_S_ATTENDEE* attendees;
    char timeZone[32];
    uint32_t noPassword;
    uint32_t reserved3;
    uint32_t recordType;
    uint32_t reserved4;
    uint32_t vmrFlag;
    char vmrId[128];
    uint32_t vmrIdType;
    char chairmanPwd[192];  ///< secret
    char generalPwd[192];   ///< secret
    tagCONFCTRL_S_EX_CONFIG_INFO exConfigInfo;
    char reservedText1[2048];
    char reservedText2[2048];
    uint32_t concurrentParticipants;
    // exConfigInfo has two fields with the same names as this and the next one. They are separate
    // storage, so setting one pair leaves the other as it was.
    uint32_t defaultSummaryState;
    uint32_t autoPublishSummary;
    int32_t autoMuteMode;
    int32_t hardTerminalAutoMuteMode;
};

// The base and this part both hold data, so the type is not standard-layout in C++. Set fields by
// name and do not rely on offsets. The same goes for the other records here that add fields to a
// base.
struct tagCONFCTRL_S_CREATE_CONF_INFO : tagCONFCTRL_S_CONF_SETTINGS {
    char accessNum[128];
    char accountId[129];
    uint32_t reserved5;
    uint32_t useConfResource;
    uint32_t reserved7;
    int32_t confResType;
    char reservedText3[129];
    uint32_t micState;
    uint32_t cameraState;   ///< 3 without a camera
    char picturePath[512];  ///< the picture shown while the camera sends none
};

struct tagCONFCTRL_S_BOOK_CONF_INFO : tagCONFCTRL_S_CONF_SETTINGS {
    uint32_t reserved1;
    uint32_t reserved2;
    char startTime[32];
    uint32_t confLen;
    uint32_t isUseServerAutoInvite;
    uint32_t isExperienceConf;
    int32_t confResType;
    uint32_t isCtd;
    uint32_t isAudioOnly;
};

// Close to the booking record but not interchangeable with it: confId comes first, and confResType
// and isCtd are absent. Copy field by field, or only the common base as a whole.
struct tagCONFCTRL_S_MODIFY_CONF_INFO : tagCONFCTRL_S_CONF_SETTINGS {
    char confId[16];
    uint32_t reserved1;
    uint32_t reserved2;
    char startTime[32];
    uint32_t confLen;
    uint32_t isUseServerAutoInvite;
    uint32_t isExperienceConf;
    uint32_t isAudioOnly;
};

// Used in both directions. In a request, points is the caller's and is copied during the call; in
// an event it goes away with the event.
struct tagCONFCTRL_S_CYCLE_CONF_INFO {
    char startDate[32];
    char endDate[32];
    int32_t cycleType;
    uint32_t interval;
    uint32_t numOfPoint;
    uint32_t* points;
    uint32_t preRemindDays;
};

struct tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO {
    tagCONFCTRL_S_BOOK_CONF_INFO bookBaseInfo;
    tagCONFCTRL_S_CYCLE_CONF_INFO cycleConfInfo;
};

struct tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO {
    tagCONFCTRL_S_MODIFY_CONF_INFO modifyBaseInfo;
    tagCONFCTRL_S_CYCLE_CONF_INFO cycleConfInfo;
};

// The two ids end at byte 145, so three bytes of padding put confMediaType at 148 and startTime at
// 152. The six fields after the times then end at 192.
struct tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM {
    char confId[16];
    char subConfID[129];
    uint32_t confMediaType;
    // A number in seconds, while tagCONFCTRL_S_SUB_CYCLE_CONF_INFO delivers the start as text, so
    // a value read there has to be converted first.
    uint64_t startTime;  ///< in seconds since 1970
    uint64_t utcStartTime;
    uint32_t confLen;
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t allowGuestStartConfTime;
};
static_assert(sizeof(tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM) == 192);

struct tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM {
    char confId[16];
    uint32_t endOnlineConf;
};
static_assert(sizeof(tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM) == 20);

struct tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM {
    char confId[16];
    char subConfID[129];
    uint32_t endOnlineConf;
};
static_assert(sizeof(tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM) == 152);

struct tagCONFCTRL_S_CHANGE_VMR_INFO {
    char vmrId[128];
    // Room names arrive in arrays of 385 bytes but have only 256 here. A name of 256 or more
    // characters does not fit with its terminating zero.
    char vmrName[256];
    char chairmanPwd[192];  ///< secret
    char generalPwd[192];   ///< secret
    uint32_t reserved1;
    // Swapping it with reserved2 would keep the size at 780, so the static_assert gives no
    // protection here.
    uint32_t reserved3;  ///< before reserved2, unlike in the application's record
    uint32_t reserved2;
};
static_assert(sizeof(tagCONFCTRL_S_CHANGE_VMR_INFO) == 780);

// ---- Existing conferences ----

struct tagCONFCTRL_S_GET_CONF_INFO_PARAM {
    char confId[16];
    uint32_t reserved1;
    uint32_t reserved2;
    // Only 16 bytes, so 15 characters and the terminating zero, whereas the subConfID of the cycle
    // records has 129.
    char subConfId[16];
    uint32_t askedBy;  ///< comes back with the answer: 0 the application, 1 a join
};
static_assert(sizeof(tagCONFCTRL_S_GET_CONF_INFO_PARAM) == 44);

struct tagCONFCTRL_S_SUB_CYCLE_CONF_INFO {
    char subConfID[129];
    uint32_t confMediaType;
    char startTime[32];
    char endTime[32];
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t joinBeforeHostTime;
};
static_assert(sizeof(tagCONFCTRL_S_SUB_CYCLE_CONF_INFO) == 220);

/// One conference of a list.
struct tagCONFCTRL_S_CONF_LIST_INFO {
    // A plain copy of an entry still shares cycleConfInfo.points and subConfInfo with the event.
    // To keep an entry after the event is given back, copy both arrays too, and for
    // tagCONFCTRL_S_CONF_INFO also attendees.
    uint32_t size;
    char confId[16];
    char subject[385];
    char accessNum[128];
    char chairmanPwd[192];  ///< secret
    char generalPwd[192];   ///< secret
    char audiencePwd[192];  ///< secret
    char startTime[32];
    char endTime[32];
    char timeZone[32];
    uint32_t mediaType;
    int32_t confType;
    char reservedText5[128];
    char scheduserName[256];
    char reservedText6[256];
    char chairJoinUri[256];
    char guestJoinUri[256];
    char audienceJoinUri[256];
    char reservedText7[256];
    char reservedText8[256];
    char confUuid[256];
    char vmrId[128];
    char vmrConferenceId[128];
    uint32_t vmrIdType;
    uint32_t recordType;
    uint32_t reserved4;
    uint32_t vmrFlag;
    uint32_t reserved8;
    uint32_t reserved9;
    uint32_t reserved10;
    char reservedText9[32];
    tagCONFCTRL_S_EX_CONFIG_INFO exConfigInfo;
    char reservedText4[2048];
    int32_t confServerType;
    uint32_t isWebinar;
    int32_t role;
    uint32_t recordAuthType;
    uint32_t supportWaitingRoom;
    tagCONFCTRL_S_CYCLE_CONF_INFO cycleConfInfo;
    uint32_t numOfSubConf;
    tagCONFCTRL_S_SUB_CYCLE_CONF_INFO* subConfInfo;
    uint32_t conferenceType;
    char reservedText2[2048];
    uint32_t concurrentParticipants;
};

struct tagCONFCTRL_S_CONF_LIST {
    uint32_t total_count;
    uint32_t current_count;
    // With A and B known, an update that lists C leaves only C for 0, and A, B and C for 1. An
    // update that lists A leaves B for 2.
    int32_t update_type;  ///< 0: the whole list, 1: added or changed, 2: removed
    tagCONFCTRL_S_CONF_LIST_INFO* confListInfo;
};

struct tagCONFCTRL_S_CONF_INFO : tagCONFCTRL_S_CONF_LIST_INFO {
    uint32_t numOfAttendee;
    tagCONFCTRL_S_ATTENDEE* attendees;
};

struct tagCONFCTRL_S_CREATE_CONF_RESULT {
    int32_t confRole;
    char confId[16];
    char vmrConfId[16];
    char chairmanPwd[192];  ///< secret
    uint32_t mediaType;
    int32_t confServerType;
    char accessNum[128];
    char scheduserName[256];
    char subject[385];
    char generalPwd[192];  ///< secret
    char startTime[32];
    char endTime[32];
    char guestJoinUri[256];
    uint32_t createType;  ///< 2: a call of two people has become this conference
    uint32_t skipJoinRequest;
};

struct tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT : tagCONFCTRL_S_CREATE_CONF_RESULT {
    tagCONFCTRL_S_CYCLE_CONF_INFO cycleConfInfo;
    uint32_t numOfSubConf;
    tagCONFCTRL_S_SUB_CYCLE_CONF_INFO* subConfInfo;
};

struct tagCONFCTRL_S_BASIC_CONF_INFO {
    char random[128];  ///< secret
    char confId[16];
    char confPwd[192];  ///< secret
    char pwdType[16];
    uint32_t result;
    char returnDesc[1024];
    char scheduserName[256];
    char guestJoinUri[256];
    uint8_t reserved1;
    char reservedText1[192];
    char reservedText2[256];
    char reservedText3[128];
    char vmrConferenceId[16];
    char reservedText4[192];
    uint32_t mediaType;
    uint32_t reserved2;
    uint32_t reserved3;
    char reservedText5[16];
    uint32_t reserved4;
    char reservedText6[16];
    char subject[385];
    uint64_t startTime;  ///< milliseconds since 1970
    // The end is startTime plus confLen * 60000: 45 minutes add 2,700,000 ms. Widen confLen to 64
    // bits first, because the 32-bit product wraps from 71,583 minutes on.
    uint32_t confLen;    ///< minutes
};
static_assert(sizeof(tagCONFCTRL_S_BASIC_CONF_INFO) == 3136);

/// A participant calls the user, or invites the user to a conference. The caller's fields come first, then
/// those of the participant who is called.
struct tagCONFCTRL_S_CONF_INCOMING_INFO {
    // Holds no pointers, so a plain copy is complete and outlives the event. Keep one, since
    // oko_confctrl_answer_invite_join_conf wants the whole record back.
    uint32_t mediaType;
    char reservedText1[128];
    char subject[385];
    char accessNum[128];
    char confId[16];
    int32_t confServerType;
    uint32_t isP2PConf;
    uint32_t transType;  ///< 2: the running call becomes a conference
    uint32_t isVideoCall;
    uint32_t reserved1;
    char number[128];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char vmrConfId[16];
    char thirdAccount[129];
    char calleeName[256];
    char calleeAliasCN[256];
    char calleeAliasEN[256];
    char calleeExtendedField[2048];
    char uuid[128];
    char calleeUuid[128];
    char corpId[64];
    // Seconds here, but milliseconds in tagCONFCTRL_S_BASIC_CONF_INFO: multiply by 1000 before
    // comparing the two.
    uint64_t callTime;  ///< seconds since 1970
};

// ---- Virtual meeting rooms ----

struct tagCONFCTRL_S_SPEC_VMR_INFO {
    char vmrName[385];
    char vmrId[128];
    char confId[16];
    char chairmanPwd[192];  ///< secret
    char generalPwd[192];   ///< secret
    char chairJoinUri[256];
    char guestJoinUri[256];
    uint32_t reserved1;
    uint32_t duration;
    uint32_t reserved2;
    char reservedText1[256];
    char reservedText2[129];
    uint32_t reserved3[3];
    uint32_t forbidGuestStartConf;
    uint32_t reserved4[6];
    uint32_t reserved5;
};
static_assert(sizeof(tagCONFCTRL_S_SPEC_VMR_INFO) == 1872);

// Shares many fields with tagCONFCTRL_S_SPEC_VMR_INFO, but accessNum moves vmrId from byte 385 to
// 513, so neither can be read as the other.
struct tagCONFCTRL_S_VMR_INFO {
    char vmrName[385];
    char accessNum[128];
    char vmrId[128];
    char confId[16];
    char chairmanPwd[192];  ///< secret
    char generalPwd[192];   ///< secret
    char chairJoinUri[256];
    char guestJoinUri[256];
    char reservedText3[128];
    char returnDesc[766];
    uint32_t reserved1;
    char reservedText1[256];
    char reservedText2[129];
    uint8_t reserved2;
    uint32_t forbidGuestStartConf;
    uint32_t numOfSpecVmr;
    tagCONFCTRL_S_SPEC_VMR_INFO* specVmrInfo;
    uint32_t reserved4[6];
    uint32_t reserved6[4];
};

// ---- History ----

struct tagCONFCTRL_S_HISTORY_CONF_INFO {
    char confId[16];
    // The key for the history queries on attendees, recordings and vote nonces. List entries
    // reserve 256 bytes for it, so check the length when copying from there.
    char confUuid[129];
    char subject[385];
    char startTime[32];
    char endTime[32];
    uint32_t mediaType;
    char vmrConferenceId[128];
    char scheduserUuid[129];
    char scheduserName[256];
    uint32_t isHasCloudRecordFile;
    uint32_t recordAuthType;
    uint32_t reserved1[6];
    uint32_t reserved3;
    uint32_t isHasSummaryFile;
};

// The pointer comes before the count, the reverse of the other lists here, which matters for
// initializers that go by position.
struct tagCONFCTRL_S_HISTORY_CONF_LIST {
    tagCONFCTRL_S_HISTORY_CONF_INFO* confInfo;
    uint32_t numOfConf;
};

// Has no field for a conference id, so the caller should remember which confUuid it asked about.
struct tagCONFCTRL_S_HISTORY_CONF_ATTENDEE {
    uint32_t numOfAttendee;
    tagCONFCTRL_S_ATTENDEE* attendees;
    char reservedText1[2048];
};
