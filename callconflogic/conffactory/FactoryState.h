#pragma once

#include <cstdint>
#include <deque>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/IConfFactory.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/join_payloads.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/private_records.h"
#include "qvo/sdk/waiting_room.h"

// What the factory knows, by how long it holds. A reset replaces a whole struct.

/// Who gets an answer. Answers come in the order of the requests.
enum class Asker : uint8_t { Application, Join, Pairing, Nobody };

/// As long as the library runs.
struct FactorySettings {
    tagQvoNetConnectType netConnectType{};
    uint32_t serverCodecType = 0;
    uint32_t serverMultiPicType = 0;
    uint32_t echoDetectNotifyInterval = 60;   // seconds
    uint32_t mediaAvailabilityInterval = 60;  // seconds
    CpuThreshold cpuThreshold;
    std::string noNeedFrameCheckList;  // each entry with a "|" behind it
    bool isInBackground = false;
    bool isRejoinAfterCrashEnabled = false;
    bool isCrashCheckDisabled = false;
    uint32_t simCallState = 0;

    // Requests under way. Their answers also come when the account has logged out.
    std::map<uint32_t, std::deque<Asker>> dueAnswers;  // by message id
    std::deque<bool> areCtdBookings;
    /// The conference that the servers were last asked about, after a crash.
    std::string askedConfId;
    SecretText askedConfPwd;
};

/// Somebody calls, and the user has not answered yet. The factory holds the call's conference object
/// meanwhile.
struct RingingCall {
    tagQvoConfIncomingInfo info{};
};

/// The user has ended a conference, and the servers have not confirmed it yet. He is out of its media
/// already.
struct EndingConf {
    uint32_t confHandle = 0;
    std::string confId;
};

/// Until the account logs out.
struct FactoryLogin {
    tagQvoAccountInfo self{};
    std::string queriedConfId;
    std::shared_ptr<const SortConfSet> confs = std::make_shared<SortConfSet>();
    QVOSDK::tagLatestConfNoticeInfo latestNotice{};
    int32_t bookedAttendees = 0;
    int32_t bookedEmailAttendees = 0;
    std::deque<std::string> projectionCodes;  // of requests under way

    // The query for the address of a conference's documents.
    struct DocQuery {
        tagQvoQueryDocAccessUrlParam param{};
        bool isCreating = false;
        bool isApplyingRight = false;
    };
    DocQuery docQuery;
};

/// Until the conference was left, however often it is joined again meanwhile.
struct FactoryConference {
    uint32_t enableAnnotatorDynamicBackground = 0;
    tagCONFCTRL_S_DATACONF_PARAMS dataConfParams{};
    bool isOfflineJoin = false;
    bool isUseTempToken = false;
    bool isConfirmedByClient = false;  // an interpreter's languages
    bool isSubscribedWhileWaiting = false;
    bool isTemplateSwitchPending = false;
    bool isMicMutedForPhone = false;
    std::map<std::string, QVOSDK::tagWaitingRoomManagerInfo> waitingRoomManagers;  // by participant id

    struct DrivenInterpreter {
        std::string interpreterPID;
        std::string driveKey;
        std::string driveText;
        uint32_t state = 0;
        uint32_t driveValue = 0;
        uint32_t language = 0;
    };
    std::list<DrivenInterpreter> drivenInterpreters;

    // The network.
    std::string mrcDetectSn;
    uint32_t noStreamSecond = 0;
    uint32_t lastZubPort = 0;
    uint32_t tcp2udpCount = 0;
};

/// How the library has got to the conference's servers, where that is to be undone. Until it was left.
struct ConfServers {
    std::string corpId;         ///< of another corporation, whose servers they are
    std::string regionName;     ///< until they are those of this region
    bool isNonceLogin = false;  ///< the user is logged in by a nonce
};
