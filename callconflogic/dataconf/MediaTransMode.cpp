/*
 * Records the settings for the transport of media and passes each change on. Set first settles the
 * value, asking the media engine where the caller's text does not count, and saves it in g_mode.
 * Then it hands the text to the engine and the packed word from Get to the data conference. A
 * detected transport may also be told to the application, depending on the enterprise setting and
 * the version.
 */
#include "dataconf/MediaTransMode.h"

#include <cstdlib>

#include "dataconf/DataLogicManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

// The order matters: Save compares with MODE_TCP to cover both TCP and AUTO. Values must stay
// below 16 to fit into the 4 bits that Get gives them.
enum Mode : uint32_t { MODE_NONE = 0, MODE_UDP = 1, MODE_TCP = 2, MODE_AUTO = 3 };
constexpr uint32_t kCurrentVersion = 1;

struct {
    uint32_t enterprise = MODE_NONE;
    uint32_t detectSetting = MODE_NONE;
    uint32_t detected = MODE_NONE;
    uint8_t version = 0;
} g_mode;

// The comparison is exact, so an empty text or "TCP" gives MODE_NONE.
uint32_t ModeOf(const std::string& text) {
    return text == "auto" ? MODE_AUTO : text == "tcp" ? MODE_TCP : text == "udp" ? MODE_UDP : MODE_NONE;
}

void Save(const std::string& text, uint32_t setType) {
    const uint32_t mode = ModeOf(text);
    switch (setType) {
        case MediaTransMode::kEnterprise:
            g_mode.enterprise = mode;
            // TCP or auto needs a starting point until something is detected. Example: "auto" on
            // fresh settings gives enterprise 3 and detectSetting 1, so Get returns 0x13. An
            // existing detectSetting is kept.
            if (mode >= MODE_TCP && g_mode.detectSetting == MODE_NONE) g_mode.detectSetting = MODE_UDP;
            break;
        case MediaTransMode::kDetectSetting:
            g_mode.detectSetting = mode;
            break;
        case MediaTransMode::kDetected:
            g_mode.detected = g_mode.detectSetting = mode;
            break;
        case MediaTransMode::kVersion:
            // Text that is no number gives 0, which ReportDetected treats as an unknown version.
            g_mode.version = static_cast<uint8_t>(strtoul(text.c_str(), nullptr, 10));
            break;
        default:
            LOG(Warn) << "not found set type. mediaTransMode: [" << text << "], set type: " << setType;
            return;
    }
    LOG(Info) << "mediaTransMode: [" << text << "], setType: " << setType
              << ", enterpriseCfg: " << g_mode.enterprise << ", detect: " << g_mode.detectSetting
              << ", tcp2UdpVersionCfg: " << g_mode.version << ", curr version: " << kCurrentVersion;
}

/// Tells the application which transport was detected, if the company leaves the choice to the client. If the
/// server's version is not known here, only TCP is reported.
void ReportDetected() {
    if (g_mode.enterprise != MODE_AUTO) return;
    // With kCurrentVersion at 1, only version 1 counts as known. For version 2, a detected UDP is
    // withheld and a detected TCP is still reported.
    const bool isVersionKnown = g_mode.version != 0 && g_mode.version <= kCurrentVersion;
    if (isVersionKnown || g_mode.detected == MODE_TCP) {
        qvoconflogic::CallbackToQvosdkHelper::OnMediaTransModeNotify(g_mode.detected);
    }
}

}  // namespace

void MediaTransMode::Set(const std::string& mode, uint32_t setType) {
    LOG(Info) << "mediaTransMode: " << mode << ", type: " << setType
              << ", tcp2UdpVersionCfg: " << g_mode.version;
    // For kDetectSetting the caller's text is ignored. For kDetected it is replaced only if it is
    // empty.
    const bool askEngine = setType == kDetectSetting || (setType == kDetected && mode.empty());
    const auto engineUsesTcp = [] {
        return strtol(NMXAdaptor::RtcGetMediaTransMode(kVersion).c_str(), nullptr, 10) == 1;
    };
    const std::string newMode = !askEngine ? mode : engineUsesTcp() ? "tcp" : "udp";
    // Has to come first: Get and ReportDetected below read what is saved here.
    Save(newMode, setType);
    NMXAdaptor::SetMediaTransMode(newMode, setType);
    DataLogicManager::GetInstance().SetMediaTransMode(Get(), setType);
    if (setType == kDetected) ReportDetected();
}

uint32_t MediaTransMode::Get() {
    // From the lowest bit: enterprise, detectSetting, detected, version. Example: auto, tcp, tcp
    // and version 1 give 0x1223.
    return g_mode.enterprise | g_mode.detectSetting << 4 | g_mode.detected << 8 |
           uint32_t{g_mode.version} << 12;
}
