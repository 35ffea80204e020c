#pragma once

#include <cstdint>

#include "oko_confctrl/server_records.h"

// The records of events while the user joins a conference: whether the user may join, the answer to the join
// with all that the media engine and the data conference need, and the answers that are used when the
// management server cannot be reached.

/// The size of the text at the start of some answers. It describes what went wrong.
inline constexpr uint32_t kReturnDescSize = 766;

/// CONFCTRL_E_EVT_CONF_AUTHINFO: whether the user can join the conference with the given id and password.
struct tagCONFCTRL_S_CONF_AUTHINFO {
    uint32_t confServerType;  ///< 0 is a conference that cannot be joined this way
    uint32_t hasNoAccessNum;
    char accessNum[64];
    uint32_t needPwd;
    uint32_t isVideoConf;
    uint32_t isLiveWebinarAudience;
    char corpId[64];
    char regionName[128];
    char returnDesc[kReturnDescSize];
};

/// One media room: the user's identity in it, and the servers through which it is reached. The addresses are
/// those of the media relay (MRC).
struct tagCONFCTRL_S_RTC_JOIN_INFO {
    char joinText1[512];  ///< signature of the room, secret
    char joinText2[128];  ///< logged as the private application id
    char roomId[64];
    char joinText3[256];  ///< the user's id in the room
    char joinNumber[32];  ///< a 64-bit number in decimal
    uint32_t joinValue;
    char joinText4[32];
    char appId[128];
    char mrcDomain[256];
    char mrcExternalIp[70];
    char extraMrcAddr1[70];
    char mrcInternalIp[70];
    char signature[512];  ///< secret
    uint32_t mrcPort;
    char mrcIp[70];
    char backupMrcIp[70];
    char backupMrcDomain[256];
    char backupMrcExternalIp[70];
    char extraMrcAddr2[70];
    char backupMrcInternalIp[256];
    char reserved1[200];
};
static_assert(sizeof(tagCONFCTRL_S_RTC_JOIN_INFO) == 3132);

/// The main media room. It is also sent alone, when the user has to join only that room again.
struct tagCONFCTRL_S_NMX_JOIN_INFO : tagCONFCTRL_S_RTC_JOIN_INFO {
    char subject[385];
    uint32_t mediaType;
    char confId[16];
    char vmrConferenceId[16];  ///< not for a webinar
    char mediaNodeName[128];
    char mediaNodeRegion[128];
    uint32_t enableE2EE;
};
static_assert(sizeof(tagCONFCTRL_S_NMX_JOIN_INFO) == 3816);

/// CONFCTRL_E_EVT_JOIN_CONF_RESULT. A failure may carry the record, too. If the user is already in another
/// conference, the conflict fields describe that one.
struct tagCONFCTRL_S_SIGNATURE_INFO : tagCONFCTRL_S_NMX_JOIN_INFO {
    uint32_t videoEncValue1;
    uint32_t videoEncValue2;
    uint32_t isWebinar;
    uint32_t role;  ///< 0 attendee, 1 host, 2 audience
    char selfUserId[128];

    uint32_t joinStatus;  ///< 0, 2, 5, 6: inside; 1: not started; 3: waiting for the host; 4: waiting room
    char startTime[32];
    char endTime[32];
    char serverTime[32];
    char scheduserName[256];
    char vmrId[16];
    char audiencePwd[192];  ///< secret
    char audienceJoinUri[256];
    char coverPageUri[256];  ///< shown to the audience until a webinar starts
    uint32_t hasVideo;
    uint32_t allowAudience;

    char conflictConfId[16];
    char conflictConfSubject[385];
    char conflictConfOwner[256];
    uint32_t isOwnConflictConf;

    uint32_t isLocalConf;
    uint32_t forbiddenOpenCamera;
    uint32_t joinMicMode;
    uint32_t isP2PConf;
    uint32_t immediatelyConfStartMode;
    uint32_t isCtd;
    uint32_t joinValue1;
    const char* ulxVqeParam;  ///< settings of the voice enhancement; may be null
    uint32_t keyFrameInterval;
    uint32_t audioSampleRate;
    uint32_t audioCodecSampleRate;
    uint32_t isAllowOpenCamera;
    uint32_t supportMultiStreamRTCP;
    uint32_t pingWaitMode;
    uint32_t defaultViewSharePolicy;
    uint32_t isHighResolution;
    uint32_t forbidScreenShotsEnableType;
    uint32_t supportSecondaryDialing;
    uint32_t enableCollaborate;
    uint32_t viewShare;
    uint32_t extendConfig1;
    uint32_t poorNetworkSwitch;
    uint32_t extendConfig2;
    uint32_t joinValue2;
    uint32_t joinValue3;
    uint32_t enableAdn;
    uint32_t enableH265;
    uint32_t serverCodecType;
    char guestStartTime[32];  ///< for a guest who waits for the host, like the next two
    uint32_t allowGuestStartConf;
    uint32_t joinBeforeHostTime;
    char audienceText1[256];  ///< for the audience of a webinar that is watched as a live stream
    char audienceText2[256];
    char audienceText3[256];
    uint32_t joinValue4;
    uint32_t joinValue5;
    uint32_t joinValue6;
    uint32_t isSimuInterpret;  ///< each language has a media room of its own
};

/// CONFCTRL_E_EVT_APP_REFRESH_NMX_RESULT: other media servers, because the user could not reach those of the
/// join.
struct tagCONFCTRL_S_REFRESH_NMX_RESULT {
    char returnDesc[kReturnDescSize];
    uint32_t result;
    tagCONFCTRL_S_NMX_JOIN_INFO joinInfo;
    uint32_t sdkErrorCode;
};

/// CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND: the host lets participants in from the waiting room.
struct tagCONFCTRL_S_WAITING_JOIN_CONF {
    uint32_t isAll;
    char selfUserId[128];  ///< the participant who is let in, unless isAll is set
};

/// CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY: sent to those who wait for the conference to start.
struct tagCONFCTRL_S_CONFERENCE_STATE {
    uint32_t conferenceState;  ///< 0, 1: it can be joined; 2: it was cancelled
    uint32_t allowAudience;
};

/// CONFCTRL_E_EVT_END_CONF_IND.
struct tagCONFCTRL_S_END_CONF_INFO {
    uint32_t result;
    char returnDesc[1024];
    uint32_t endValue;
    char endText[256];
    int32_t endType;
};

/// CONFCTRL_E_EVT_END_CONF_RESULT.
struct tagCONFCTRL_S_END_CONF_RESULT {
    char confId[128];
    int32_t projectionEndReason;
};

/// CONFCTRL_E_EVT_CONFCTRL_PRE_LEAVECONF_RESULT: what the user needs to join the breakout conference.
struct tagCONFCTRL_S_PRE_LEAVE_CONF_RESULT {
    char returnDesc[kReturnDescSize];
    uint32_t result;
    char confId[16];
    char confPwd[192];  ///< secret
};

/// CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT.
struct tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT {
    uint32_t isInConf;
    char confId[16];
};

/// CONFCTRL_E_EVT_LINK_CONF_RANDOM_RESULT and CONFCTRL_E_EVT_LINK_JOIN_AUTH_CONF_RESULT.
struct tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT {
    char siteUrl[256];
    char random[128];
    char confIdPrefix[32];
    char confId[16];
    const char* returnDesc;  ///< may be null
    uint32_t isLiveWebinarAudience;
};

/// CONFCTRL_E_EVT_QUERY_CONF_INFO_FOR_JOIN_RESULT.
struct tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_RESULT {
    uint32_t isAllowed;
    char confPassword[192];  ///< secret
};

/// CONFCTRL_E_EVT_QUERY_USER_TOKEN_RESULT.
struct tagCONFCTRL_S_QUERY_USER_TOKEN_RESULT {
    char returnDesc[kReturnDescSize];
    char jwtToken[512];  ///< secret
    uint32_t isAllowed;
    char tmpUserInfo[256];
    char confPassword[192];  ///< secret
};

/// CONFCTRL_E_EVT_CONF_MNG_DETECT_RESULT. A result of 0 means that the server answered.
struct tagCONFCTRL_S_CONF_MNG_DETECT_RESULT {
    uint32_t serverResult;
    uint32_t confMngResult;
    char requestId[33];
};

/// CONFCTRL_E_EVT_SCAN_JOIN_CONF_BY_PROXY_RESULT.
struct tagCONFCTRL_S_SCAN_JOIN_CONF_RESULT {
    char serverUrl[512];
    char confId[16];
    char random[192];
};
static_assert(sizeof(tagCONFCTRL_S_SCAN_JOIN_CONF_RESULT) == 720);

/// CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY and CONFCTRL_E_EVT_REFRESH_RTC_SIGNATURE_RESULT: the
/// rooms of simultaneous interpretation.
struct tagCONFCTRL_S_LANGUAGE_ROOM_INFO {
    char returnDesc[kReturnDescSize];
    uint32_t result;
    tagCONFCTRL_S_RTC_JOIN_INFO speakRoom;
    tagCONFCTRL_S_RTC_JOIN_INFO listenRoom;
    tagCONFCTRL_S_RTC_JOIN_INFO silentRoom;
    uint32_t reserved1;
    uint32_t speakChannel;
    uint32_t silentChannel;
    uint32_t isConfirmedByClient;
};
static_assert(sizeof(tagCONFCTRL_S_LANGUAGE_ROOM_INFO) == 10184);

/// CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT.
struct tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT {
    char returnDesc[kReturnDescSize];
    uint32_t result;
    char firstRoomId[64];
    char secondRoomId[64];
    uint32_t firstChannel;
    uint32_t secondChannel;
    uint32_t isWorking;
};

/// CONFCTRL_E_EVT_DATACONF_PARAMS_RESULT: everything that the data conference needs to join.
struct tagCONFCTRL_S_DATACONF_PARAMS {
    char confId[16];
    char confText2[32];
    char confText3[64];
    char reserved1[256];
    char confText4[256];
    char confText5[16];
    char msAddress[256];
    char userid[256];
    char confText7[256];
    char confText8[256];
    char confText10[256];
    char confText11[128];
    char confText12[128];
    char reserved2[256];
    char server_address[256];
    char sbcdomian[128];
    char sbcAddress[256];
    uint32_t siteTypeChar;
    uint32_t cascadeIdHigh;
    uint32_t cascadeIdLow;
    char reserved3[768];
    char dataCodecVer[20];  ///< "1.0", "3.0", "auto" or empty
    char server_port_1[32];
    char server_port_2[32];
    char server_udp_port[32];
    char server_tcp_port[32];
    char adn_port_1[32];
    char adn_udp_port[32];
    char adn_tcp_port[32];
    char sbc_port_1[32];
    char sbc_port_2[32];
    char sbc_udp_port[32];
    char sbc_tcp_port[32];
    char adnDomain[129];
    uint32_t enableAdn;
};
static_assert(sizeof(tagCONFCTRL_S_DATACONF_PARAMS) == 4360);

/// CONFCTRL_E_EVT_NMX_MEDIA_REJOIN: the user has to join the media room, the data conference or both again.
struct tagCONFCTRL_S_NMX_MEDIA_REJOIN {
    char confId[16];
    uint32_t reserved1;
    uint32_t rejoinKind;  ///< 1 media, 2 data, 3 both
    tagCONFCTRL_S_NMX_JOIN_INFO mediaParams;
    tagCONFCTRL_S_DATACONF_PARAMS dataConfParams;
};
