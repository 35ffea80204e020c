#pragma once

#include <cstdint>
#include <string>

#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/waiting_room.h"
#include "util/MediaRecords.h"

struct tagCONFCTRL_S_RTC_JOIN_INFO;
struct tagCONFCTRL_S_SIGNATURE_INFO;

/// The answer to a join: the conference, the user's place in it and, as the base class, the media room to
/// join. Times are texts: a decimal number of milliseconds since 1970.
struct tagQvoSignatureInfo : MainRoomInfo {
    // ---- What it is ----
    std::string confId;
    std::string vmrId;
    std::string vmrConfId;  ///< not for a webinar
    std::string confSubject;
    std::string scheduserName;
    std::string startTime;
    std::string endTime;
    std::string serverTime;
    uint32_t mediaType = 0;  ///< see PublicUtil::IsVideoMediaType
    QVOSDK::tagConfServerType confServerType = QVOSDK::CONF_SERVER_RTC;
    uint32_t isWebinar = 0;
    uint32_t isSimuInterpret = 0;
    uint32_t isP2PConf = 0;
    uint32_t isCtd = 0;
    uint32_t isLocalConf = 0;
    uint32_t isHighResolution = 0;
    uint32_t isSupportE2E = 0;
    uint32_t immediatelyConfStartMode = 0;

    // ---- The user ----
    QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_NONE;
    std::string selfUserId;
    uint32_t hasVideo = 0;
    uint32_t allowAudience = 0;
    int32_t viewShare = -1;  ///< whether the user may see shares: 1 yes, 0 no, -1 unknown
    uint32_t defaultViewSharePolicy = 0;
    uint32_t forbidScreenShotsEnableType = 0;
    uint32_t isSupportSecondaryDialing = 0;

    // ---- For guests and audience who wait, and for a webinar that is watched as a live stream ----
    std::string audienceJoinUri;
    SecretText audiencePwd;
    std::string coverPageUri;
    std::string guestStartTime;
    uint32_t allowGuestStartConf = 0;
    uint32_t joinBeforeHostTime = 0;
    std::string audienceText1;
    std::string audienceText2;
    std::string audienceText3;
};

tagQvoSignatureInfo ToSignatureInfo(const tagCONFCTRL_S_SIGNATURE_INFO& answer);
/// Fills in what is needed to join the media room.
void FillRoomInfo(MediaRoomInfo& target, const tagCONFCTRL_S_RTC_JOIN_INFO& room);
