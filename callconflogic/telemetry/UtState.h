#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>

#include "oko_os_adapter/vesk.h"

/// The values that the usage events of one join report. They are reset at each join and rejoin. If an event
/// uses another name for a value, the comment gives it in quotes.
struct UtJoinRecord {
    int32_t joinConfType = 0;           ///< a UtJoinType
    VESK_TIMEVAL joinConfStartTime{};   ///< 0: never
    VESK_TIMEVAL confInfoNotifyTime{};  ///< when the application was told of the conference; 0: not yet
    std::string joinConfState =
        "confmgr";  ///< which server the join waits for; later "confctrl", "mrc" and "mgr"
    std::string joinConfAction;
    int32_t joinStatus = -1;
    int32_t inviteMode = 0;
    uint32_t isOfflineJoin = 0;
    uint32_t isSinkJoinConf = 0;    ///< until the next join event
    uint32_t isProjectionConf = 0;  ///< until the next join event
    bool isYelLogined = false;
    uint32_t isNmxSimuInterpret = 0;
    uint32_t isLiveWebinarAudience = 0;
    int32_t liveWebinarRejoinReason = 0;  ///< 1 the hand was raised, 2 the stream failed
    /// Several parts of the library may notice a failure; only the first report knows the reason.
    bool isFailureReported = false;

    std::string faultNmxIds;
    std::string successNmxId;
    bool joinConfByRefreshNmx = false;
    std::string currentConfNmxDomainUrls;
    std::string nmxMrcAddr;
    uint16_t nmxMrcPort = 0;
    std::string nmxMgrAddr;
    uint16_t nmxMgrPort = 0;
    uint32_t cryptoSuiteType = 0;
    bool isAsynDetectMrcAddress = false;
};

/// The conference that events belong to. The values are reset when the user joins another one.
struct UtConfRecord {
    int32_t confServerType = 1;      ///< "confMode": 0 MCU, 1 NMX, 5 RTC
    int32_t joinConfServerType = 1;  ///< "confServerType"
    int32_t selfRole = 0;
    uint32_t isWebinar = 0;
    std::string confUuid;
    uint32_t shareStrategy = 0;  ///< of the user's last share
};

/// Values that other folders store here, so that later usage events can report them. This object lives as
/// long as the process. Logic thread only.
struct UtState : UtJoinRecord, UtConfRecord {
    // ---- The conference. Through UtEventNotify::SetConfId ----
    std::string confId;     ///< in a breakout conference, the id of the main conference
    std::string subConfId;  ///< the id of the breakout conference
    std::unordered_map<uint16_t, bool> tmmbrAtMax;  ///< by media type
    uint32_t concurrentParticipants = 0;  ///< the number of the conference that was last booked or created

    // ---- The login and its servers ----
    std::string confCorpId;
    std::string accountCorpId;
    uint32_t accessType = 0;
    uint32_t winClientType = 0;
    std::string confCtrlWssAddr;
    uint16_t confCtrlWssPort = 0;
    std::string confMgrWssAddr;
    uint16_t confMgrWssPort = 0;
    /// Values that the conference servers want to have in the next join event, by action and key.
    std::map<std::string, std::string> eventArgs;

    // ---- Devices and the computer ----
    std::string deviceLists[3];  ///< as last reported: microphones, speakers, cameras
    std::string accessPointBSSID;
    struct PerformanceIndicatorCfg {
        uint32_t interval = 60;            ///< seconds
        uint32_t cpuSpeedThreshold = 800;  ///< MHz
        uint32_t cpuSpeedPercentageThreshold = 50;
        uint32_t recoveryInterval = 15;  ///< seconds
    } performanceIndicatorCfg;
    uint32_t isThrottling = 0;
    /// The time, since the computer started, of the last sample that agreed with `isThrottling`.
    uint64_t lastDotDataTime = 0;

    // ---- Local recording ----
    /// 1: the name of the recording's folder or file contains the conference's subject.
    int32_t hasSubject = 1;
    std::string allocMemoryFailed;  ///< reported when the recording ends
    int32_t saveTempRecordFile = 0;
};

/// How a join has begun, for UtEventNotify::StartJoinConfTiming.
enum UtJoinType : int32_t {
    UT_JOIN_OTHER = 0,  ///< a move between the main conference and a breakout conference, or a join of
                        ///< another corporation's conference
    UT_JOIN_BY_ID = 1,
    UT_JOIN_CREATE = 2,
    UT_JOIN_ONE_KEY = 3,
    UT_JOIN_ANONYMOUS = 4,
    UT_JOIN_LINK = 5,
    UT_JOIN_ACCEPT = 7,
    UT_JOIN_QUICK_ANONYMOUS = 8,
    UT_JOIN_NONCE = 9,
    UT_JOIN_RECONNECT = 10,
    UT_JOIN_CREATE_P2P = 11,
    UT_JOIN_ACCEPT_INCOMING = 12,
    UT_JOIN_CONF_STATE = 13,
    UT_JOIN_FROM_WAITING_ROOM = 14,
};
