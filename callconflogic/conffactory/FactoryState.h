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

// The state of the factory, in one struct for each lifetime. A reset replaces the whole struct.

/// Kept until the library ends.
struct FactorySettings {
    uint32_t serverCodecType = 0;
    uint32_t serverMultiPicType = 0;
    /// How much of the processor the library may use before it does less. Zeros change nothing.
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

/// A call that the user has not answered yet. Meanwhile the factory holds the call's conference object.
struct RingingCall {
    tagQvoConfIncomingInfo info{};
    /// Set if the call is an invitation. It refuses itself when it is destroyed, unless the user has
    /// accepted.
    std::unique_ptr<Invitation> invitation;
};

/// The last call that the user has refused. The servers may report it once more before the refusal reaches
/// them.
struct RejectedCall {
    std::string name;  ///< identifies the call; the next one may have the same handle
    uint64_t time = 0;
};

/// The user has ended a conference, and the servers have not confirmed it yet. The user has left its media
/// already.
struct EndingConf {
    uint32_t confHandle = 0;
    std::string confId;
    int32_t projectionEnd;    ///< how a projection was ended; -1 for other conferences
    bool needsLogin = false;  ///< the account has to log in again after the end
    P2PConfRecord call;       ///< kept here, because another call may begin before the end is reported
};

/// Kept until the account logs out.
struct FactoryLogin {
    tagQvoAccountInfo self{};
    tagQvoNameInfo names{};       ///< as the application has set them
    std::string accountName;      ///< as the last login has named the user
    std::string nameBefore;       ///< the account's name in conferences, while a guest's name replaces it
    bool isNamedAsGuest = false;  ///< until the guest has left or was refused
    uint32_t enableAnnotatorDynamicBackground = 0;  ///< in data conferences; told once, after the login
};

/// The servers to which the library has switched for a conference. This is undone after the conference was
/// left.
struct ConfServers {
    std::string corpId;         ///< of the other corporation that owns the servers
    std::string regionName;     ///< the region to switch to; empty after the switch
    bool isNonceLogin = false;  ///< the user is logged in by a nonce
};
