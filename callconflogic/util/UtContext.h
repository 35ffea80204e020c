#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// What usage events tell about the rest of the library, each asked for when an event needs it. The logic
/// thread only.
struct UtContext {
    struct Conf {
        std::string confId;
        std::string breakoutId;
        std::string mainConfId;  ///< while in a breakout conference, else empty
    };
    /// Nothing without a conference object.
    static std::optional<Conf> CurrentConf();
    /// The conference whose breakout conferences are known, or empty.
    static std::string MainConfId();

    struct Account {
        std::string appUserId;
        std::string appId;
    };
    static Account Login();

    struct Devices {
        bool isMicOpen = false;
        bool isCameraOpen = false;
        int32_t audioVqeMode = 0;
        int32_t upAudioTnr = 0;
    };
    static Devices MediaDevices();

    struct Share {
        bool isAux = false;  ///< over the media engine's auxiliary stream
        bool isAuxMultiShare = false;
    };
    static Share Sharing();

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
    static Network MediaNetwork();
};
