#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Json {
class Value;
}

/// Switches that the application sets once for the process, and small functions that many folders use. Any
/// thread.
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

    /// The switches of the application's initialisation record.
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
    /// Returns how powerful the processor is, from 0 (weak) to 10 (strong).
    static int GetCpuLevel();
    static void GetCpureCoreAndProc(uint32_t& cores, uint32_t& processors);
    /// Returns the size of the desktop in twips. An inch has 1440 twips.
    static void GetScreenSize(int32_t& width, int32_t& height);
    /// Returns after how many seconds without sound and pictures the library reacts.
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
    /// Returns the local time as "2026-12-22 23:55:06". Never called.
    static std::string FormatTime();
    /// Formats a time, in milliseconds since 1970, as strftime does. Uses the computer's current time zone,
    /// which may have changed since the start.
    static std::string FormatTime(uint64_t time, const char* format);
    /// Returns the value as JSON in one line, without spaces.
    static std::string JsonToString(const Json::Value& value);
    /// Returns the pieces between the separators. A separator at the very end adds no empty piece.
    static std::vector<std::string> SplitString(std::string_view text, std::string_view separator);
    /// Splits an address into its parts. If the address lacks a part, that argument stays unchanged.
    static void SplitUrl(const std::string& url, std::string& host, std::string& path, int32_t& port);
    static void GetAnonymousLinkInfo(const std::string& url, std::string& host, std::string& path,
                                     int32_t& port);
    /// Which characters of a personal text are replaced by "*".
    enum MaskMode {
        MASK_SECOND_TO_FOURTH,  ///< or all characters if the text has up to three
        MASK_MIDDLE,            ///< all but a few at both ends, which tell two texts apart
        MASK_AFTER_FIRST,
        MASK_AFTER_LAST_DOT,  ///< or all characters if the text has no dot
    };
    static std::string MaskString(std::string_view text, MaskMode mode);
    /// Returns the text after the first occurrence of the pattern, or an empty text if there is none.
    static std::string GetSubStringAfter(std::string_view text, std::string_view pattern);

    // ---- Chinese texts ----
    /// Characters that GBK does not have are left out.
    static std::string Utf8ToGbk(const std::string& text);
    /// Returns how a GBK character is pronounced, without tones: "zhong".
    static std::string_view GetHzPy(uint8_t lead, uint8_t trail);
    /// Replaces each Chinese character of a GBK text by its pronunciation. The result is used for sorting.
    static std::string GetHzPyString(std::string_view gbk, std::string_view separator = {});
};
