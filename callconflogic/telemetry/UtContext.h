#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "nmx_sdk/stats.h"

/// What usage events tell about the rest of the library, which is asked when an event needs it. The start of
/// the library brings the answers (process/UsageContext.cpp); until then there are none. The logic thread
/// only.
class UtContext {
public:
    virtual ~UtContext() = default;
    static const UtContext& Get();
    static void Set(const UtContext& context);  ///< lives as long as the process

    struct Conf {
        std::string confId;
        std::string breakoutId;
        std::string mainConfId;  ///< while in a breakout conference, else empty
    };
    /// Nothing without a conference object.
    virtual std::optional<Conf> CurrentConf() const { return {}; }
    /// The conference whose breakout conferences are known, or empty.
    virtual std::string MainConfId() const { return {}; }

    struct Account {
        std::string appUserId;
        std::string appId;
    };
    virtual Account Login() const { return {}; }

    struct Devices {
        bool isMicOpen = false;
        bool isCameraOpen = false;
        bool isCamera2Enabled = false;
        int32_t audioVqeMode = 0;
        int32_t upAudioTnr = 0;
    };
    virtual Devices MediaDevices() const { return {}; }

    struct Share {
        bool isAux = false;  ///< over the media engine's auxiliary stream
        bool isAuxMultiShare = false;
    };
    virtual Share Sharing() const { return {}; }

    /// As the network detection found it, and the conference that it was for.
    struct Network {
        int32_t currentMode = 0;
        std::string mediaIp;
        std::string msAddr;
        std::string sbcAddress;
        std::string confId;
        std::string attendeeNum;
        std::string pid;
        int64_t joinRoomTime = 0;  ///< seconds since 1970
        uint32_t isLinkUnestablish = 0;
    };
    virtual Network MediaNetwork() const { return {}; }

    // ---- The NMX engine ----
    virtual sorvik::nmx::tagGlobalSysInfo SystemInfo() const { return {}; }
    virtual int32_t RecvCheckErrDataNum() const { return 0; }
    /// It reports events of its own, under the same ids.
    virtual void SetConfId(const std::string&, const std::string&) const {}
};
