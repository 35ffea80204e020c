#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "conffactory/IConfFactory.h"
#include "conffactory/Invitation.h"
#include "oko_confctrl/join_payloads.h"
#include "people/P2PConfRecord.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/private_records.h"

// What the factory knows, by how long it holds. A reset replaces a whole struct.

/// As long as the library runs.
struct FactorySettings {
    uint32_t serverCodecType = 0;
    uint32_t serverMultiPicType = 0;
    /// How much of the processor the library may use before it does less. Zeros leave that as it is.
    struct {
        uint8_t above = 0;
        uint8_t belowSlow = 0;
        uint8_t belowQuick = 0;
    } cpuThreshold;
    bool isInBackground = false;
    bool isRejoinAfterCrashEnabled = false;
    bool isCrashCheckDisabled = false;
    bool isTemplateSwitchPending = false;  // until no conference needs the other servers

    /// The conference that the servers were last asked about, after a crash.
    std::string askedConfId;
    SecretText askedConfPwd;
};

/// Somebody calls, and the user has not answered yet. The factory holds the call's conference object
/// meanwhile.
struct RingingCall {
    tagQvoConfIncomingInfo info{};
    std::unique_ptr<Invitation> invitation;  ///< if it is one, which ends refused unless the user accepts
};

/// What the servers still say of it may have crossed the user's answer.
struct RejectedCall {
    std::string name;  ///< the next call may have the same handle
    uint64_t time = 0;
};

/// The user has ended a conference, and the servers have not confirmed it yet. He is out of its media
/// already.
struct EndingConf {
    uint32_t confHandle = 0;
    std::string confId;
    int32_t projectionEnd;    ///< which of its ways a projection was ended in, else -1
    bool needsLogin = false;  ///< afterwards
    P2PConfRecord call;       ///< another may begin before it is told
};

/// Until the account logs out.
struct FactoryLogin {
    tagQvoAccountInfo self{};
    tagQvoNameInfo names{};                         ///< as the application has set them
    std::string nameBefore;                         ///< in conferences, when a guest's took its place
    bool isNamedAsGuest = false;                    ///< until he has left, or is refused
    uint32_t enableAnnotatorDynamicBackground = 0;  ///< in data conferences; told once, after the login
};

/// How the library has got to the conference's servers, where that is to be undone. Until it was left.
struct ConfServers {
    std::string corpId;         ///< of another corporation, whose servers they are
    std::string regionName;     ///< until they are those of this region
    bool isNonceLogin = false;  ///< the user is logged in by a nonce
};
