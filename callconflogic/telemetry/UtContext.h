#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "nmx_sdk/stats.h"

/// Answers the questions of usage events about the rest of the library. The start of the library registers
/// the real object (process/UsageContext.cpp); this base class gives empty answers. Logic thread only.
class UtContext {
public:
    virtual ~UtContext() = default;
    static const UtContext& Get();
    static void Set(const UtContext& context);  ///< `context` must live as long as the process

    struct Conf {
        std::string confId;
        std::string breakoutId;
        std::string mainConfId;  ///< empty unless the user is in a breakout conference
    };
    /// Returns nothing if there is no conference object.
    virtual std::optional<Conf> CurrentConf() const { return {}; }
    /// Returns the id of the conference whose breakout conferences are known, or an empty text.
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

    /// The result of the last network detection, and the conference that it was made for.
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
    /// Tells the engine the ids of the conference, because the engine reports usage events of its own.
    virtual void SetConfId(const std::string&, const std::string&) const {}
};
