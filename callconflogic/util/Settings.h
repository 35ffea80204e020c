#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "qvo/capi/client_records.h"

enum tagQvoNetConnectType : uint32_t;
namespace QVOSDK {
enum tagTelCallStatusType : uint32_t;
}

/// Values of the whole process that several folders read, mostly set by the application. The code that sets a
/// value also applies it. Logic thread only, except for the atomics.
struct Settings {
    std::atomic<bool> isInitialised{false};  ///< the application has started the library
    std::string appVersion;
    std::string osName;
    std::string logPath;
    std::string selfConfName;  ///< the user's name in the next conference
    std::atomic<bool> isKeyLogUploaded{false};
    uint32_t uploadAudioFrequency = 0;
    tagQvoConfExtendConfig extendConfig{};  ///< of the last conference

    uint32_t qualityPromptEnable = 1;          ///< 1: the application is told of a poor network
    std::atomic<bool> isChipEncryptOn{false};  ///< see AudioChipEncryptUtil
    std::string noNeedFrameCheckList;  ///< clients whose shares are not checked; each name is followed by "|"

    // ---- The computer ----
    std::string localIp;
    tagQvoNetConnectType netConnectType{};
    std::string localLanguage = "zh-cn";
    bool IsEnglish() const;
    /// Returns the text in the application's language, or the default text if that one is empty.
    std::string TextInLocalLanguage(const std::string& defaultText, const std::string& zhText,
                                    const std::string& enText) const;
    struct Processor {
        uint32_t coreCount = 0;
        float gigahertz = 0;
    } processor;  ///< as the application has described it; 0 until then

    QVOSDK::tagTelCallStatusType telCallStatus{};  ///< whether the user is on the telephone

    /// Whether the application delivers the sound instead of a microphone, and in which format.
    struct ExternalAudio {
        uint32_t isEnabled = 0;
        uint32_t sampleRate = 0;
        uint32_t channels = 0;
    } externalAudio;
};

Settings& GetSettings();
