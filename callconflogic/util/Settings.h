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
    std::atomic<bool> isInitialised{false};  ///< the application's first start has succeeded
    std::string appVersion;
    std::string osName;
    std::string logPath;
    std::string selfConfName;  ///< the user's name in the next conference
    std::atomic<bool> isKeyLogUploaded{false};
    uint32_t uploadAudioFrequency = 0;
    tagQvoConfExtendConfig extendConfig{};  ///< of the last conference

    uint32_t qualityPromptEnable = 1;          ///< the application is told of poor networks
    std::atomic<bool> isChipEncryptOn{false};  ///< see AudioChipEncryptUtil
    std::string noNeedFrameCheckList;  ///< clients whose shares are not checked, each with a "|" behind it

    // ---- The computer ----
    std::string localIp;
    tagQvoNetConnectType netConnectType{};
    std::string localLanguage = "zh-cn";
    bool IsEnglish() const;
    /// Of a name or text in both languages; the default where it lacks one.
    std::string TextInLocalLanguage(const std::string& defaultText, const std::string& zhText,
                                    const std::string& enText) const;
    struct Processor {
        uint32_t coreCount = 0;
        float gigahertz = 0;
    } processor;  ///< as the application described it; zeros at first

    QVOSDK::tagTelCallStatusType telCallStatus{};  ///< of the user's phone

    /// The application brings its own sound.
    struct ExternalAudio {
        uint32_t isEnabled = 0;
        uint32_t sampleRate = 0;
        uint32_t channels = 0;
    } externalAudio;
};

Settings& GetSettings();
