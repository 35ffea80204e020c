#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/ConfCreater.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinConfParam.h"
#include "oko_confctrl/join_payloads.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/private_records.h"

// What the factory knows, by how long it holds. A reset replaces a whole struct.

/// As long as the library runs.
struct FactorySettings {
    tagQvoNetConnectType netConnectType{};
    uint32_t serverCodecType = 0;
    uint32_t serverMultiPicType = 0;
    uint32_t echoDetectNotifyInterval = 60;  // seconds
    CpuThreshold cpuThreshold;
    std::string noNeedFrameCheckList;  // each entry with a "|" behind it
    bool isInBackground = false;
    bool isRejoinAfterCrashEnabled = false;
    bool isCrashCheckDisabled = false;
    uint32_t simCallState = 0;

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
};

/// Until the conference was left, however often it is joined again meanwhile.
struct FactoryConference {
    uint32_t enableAnnotatorDynamicBackground = 0;
    bool isOfflineJoin = false;
    bool isUseTempToken = false;
    bool isSubscribedWhileWaiting = false;
    bool isTemplateSwitchPending = false;
    bool isMicMutedForPhone = false;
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
