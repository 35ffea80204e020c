#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Json {
class Value;
}

/// The switches that the application sets once for the process, and small questions that many components ask.
/// Any thread.
class PublicUtil {
public:
    // ---- Switches ----
    static void SetPlatformType(int32_t platformType);
    static int32_t GetPlatformType();
    static void SetDevFoldedState(int32_t state);  ///< 1 = folded
    static int32_t GetDevFoldedState();
    static void SetHowlingControl(bool enable);
    static bool GetHowlingControl();
    static void SetHowlingCheck(bool enable);
    static bool GetHowlingCheck();
    static void SetDualMonitorInfo(uint32_t monitor, bool isDualMonitor);
    static uint32_t GetMonitorNumber();
    static bool IsDualMonitor();
    static void SetVideoResolutionMode(int32_t mode);
    static int32_t GetVideoResolutionMode();
    static void SetEnableHighResolution(uint32_t enable);
    static void SetEnableHighResolutionPriority(uint32_t enable);
    static uint32_t GetEnableHighResolutionPriority();
    static void SetEnableHighResolutionSvcMode(uint32_t enable);
    static bool IsHighResolutionSvcEnabled();
    static void SetEnableConfHighResolution(uint32_t enable);
    static uint32_t GetEnableConfHighResolution();

    /// The switches of the initialisation record, handed on whole.
    struct InitParamFlags {
        std::array<uint32_t, 14> values;
        static constexpr size_t kHighResolutionSvc = 6;
        static constexpr size_t kCamera2 = 8;
        static constexpr size_t kHardCodecForced = 9;
        static constexpr size_t kH265Disabled = 10;
    };
    static void SetInitParamFlags(const InitParamFlags& flags);
    static InitParamFlags GetInitParamFlags();
    static int32_t SetH265Disabled(int32_t disabled);
    static int32_t SetHardCodecForced(int32_t forced);

    // ---- The machine ----
    /// From 0 (weak) to 10 (strong).
    static int GetCpuLevel();
    static void GetCpureCoreAndProc(uint32_t& cores, uint32_t& processors);
    /// The desktop in twips, 1440 to the inch.
    static void GetScreenSize(int32_t& width, int32_t& height);
    /// Seconds without media after which that is treated as a fault.
    static uint32_t GetNoStreamTimeout();

    // ---- Video ----
    struct VideoSetInfo {
        uint32_t captureRotation;  ///< quarter turns
        uint32_t displayRotation;
        uint32_t isPortrait;
    };
    static VideoSetInfo GetVideoSetInfo(int32_t orientation, bool isFirstCamera, bool isSvcConf);
    static bool IsVideoMediaType(uint8_t mediaMask) { return (mediaMask & 0x0E) != 0; }

    // ---- Texts ----
    /// The local time as "2026-12-22 23:55:06". Never called.
    static std::string FormatTime();
    /// Milliseconds since 1970 as strftime writes them, in the zone in which the user is by now.
    static std::string FormatTime(uint64_t time, const char* format);
    /// One line without spaces.
    static std::string JsonToString(const Json::Value& value);
    /// The pieces between the separators; a separator at the very end adds no empty piece.
    static std::vector<std::string> SplitString(std::string_view text, std::string_view separator);
    /// Takes an address apart. What the address lacks leaves its output as it was.
    static void SplitUrl(const std::string& url, std::string& host, std::string& path, int32_t& port);
    static void GetAnonymousLinkInfo(const std::string& url, std::string& host, std::string& path,
                                     int32_t& port);
    /// Which characters of a personal text become "*".
    enum MaskMode {
        MASK_SECOND_TO_FOURTH,  ///< all of a text of up to three
        MASK_MIDDLE,            ///< all but as much of the ends as tells two texts apart
        MASK_AFTER_FIRST,
        MASK_AFTER_LAST_DOT,  ///< all of a text without a dot
    };
    static std::string MaskString(std::string_view text, MaskMode mode);
    /// What follows the first occurrence of the pattern, or nothing.
    static std::string GetSubStringAfter(std::string_view text, std::string_view pattern);

    // ---- Chinese texts ----
    /// Characters that GBK lacks are left out.
    static std::string Utf8ToGbk(const std::string& text);
    /// The reading of one GBK character, without tones: "zhong".
    static std::string_view GetHzPy(uint8_t lead, uint8_t trail);
    /// A GBK text with each Chinese character replaced by its reading, as a key for sorting by sound.
    static std::string GetHzPyString(std::string_view gbk, std::string_view separator = {});
};
