#pragma once

#include <cstdint>
#include <deque>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/ConfCreater.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinConfParam.h"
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

/// From one join to the next.
struct FactoryJoin {
    JoinConfParam param;
    /// How to enter which conference. Counts only for the conference with this id.
    std::string advanceSetConfId;
    tagQvoConfAdvanceSet advanceSet{};

    std::string confCorpId;
    std::string confRegionName;

    // Waits for a link, a region or the login. At most one of both.
    std::optional<ConfCreater::CreateConfParam> pendingCreate;
    std::optional<WipedRecord<tagQvoOneKeyEnterConfParamEx>> pendingJoin;
    bool isWaitingForMngLink = false;
    bool isWaitingForCascade = false;

    // A join by nonce: it counts once.
    WipedRecord<tagQvoNonceConfInfo> nonceParam;
    bool isNonceConf = false;
    bool hasNonceJoined = false;

    bool IsNonceWaiting() const { return isNonceConf && !hasNonceJoined; }
};

/// Questions for a conference's authentication information. The answers do not say which question they belong
/// to. So when the join before was given up without its answer, the next one asks again until the same answer
/// has come more often than the ones that are still due could.
struct AuthQuestions {
    uint32_t due = 0;
    bool isAwaited = false;  ///< a join goes on with the answer
    bool isMixed = false;    ///< it may also be the answer to somebody else
};
