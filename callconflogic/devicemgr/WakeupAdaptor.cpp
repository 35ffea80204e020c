/*
 * Passes sound to the wake-word engine and turns recognised words into messages with a group
 * number. WakeupInit loads the library, prepares the engine with its keywords, publishes both as
 * one Listening object and registers the callback last. The audio and callback threads take their
 * own shared pointer from Current(), so WakeupUnInit can withdraw the object while they still use
 * it.
 */
#include "devicemgr/WakeupAdaptor.h"

#include <array>
#include <memory>
#include <set>
#include <utility>

#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_track.h"
#include "util/Copy.h"
#include "util/LockedSharedPtr.h"
#include "util/Log.h"
#include "util/ResultCodes.h"
#include "util/RuntimeLibrary.h"

namespace {

constexpr char kLibrary[] = "libWakeUpSDK.so";
constexpr uint32_t kInitMode = 2;

/// Null until the library is loaded. Logic thread only.
decltype(&GetWakeUp) g_getEngine = nullptr;

/// Read by the threads of the media engine and of the wake-word library. The number of a group is its place
/// in `keywords`.
struct Listening {
    WAKEUPSDK::IWakeUpEngine* engine = nullptr;
    std::array<std::set<std::string>, 3> keywords;
};

// The holder is not destroyed at exit, so a thread that still delivers sound then finds a valid
// object.
LockedSharedPtr<const Listening>& Current() {
    static auto& current = *new LockedSharedPtr<const Listening>;
    return current;
}

class SNMXWakeUpNotifyCallback final : public WAKEUPSDK::IWakeUpNotifyCallback {
public:
    void OnWakeUpInfoNotify(const char* keyword) override {
        if (!keyword) {
            LOG(Error) << "invalid param";
            return;
        }
        const auto listening = Current().Get();
        // A word that arrives after WakeupUnInit ends here.
        if (!listening) return;
        const auto& groups = listening->keywords;
        for (uint32_t group = 0; group < groups.size(); ++group) {
            // The whole word has to be equal to a keyword. If it is in groups 0 and 2, the message
            // carries 0, because the first group found ends the search.
            if (groups[group].contains(keyword)) return MsgCenter::Post(WAKEUP_SDK_NOTIFY, group);
        }
        LOG(Error) << "keywordStr = " << keyword;
    }
};

bool LoadWakeupLibrary() {
    // A repeated WakeupInit keeps the function found earlier and goes straight to the engine.
    if (g_getEngine) return true;
    std::string error;
    const auto library = RuntimeLibrary::Load(kLibrary, "", error);
    if (!library) {
        LOG(Error) << "not find wakeup, error=" << error;
        return false;
    }
    g_getEngine = library->Find<decltype(&GetWakeUp)>("GetWakeUp");
    if (!g_getEngine) {
        LOG(Error) << "m_fnGetEngine get error";
        return false;
    }
    LOG(Info) << "success";
    return true;
}

/// Returns null when the library cannot listen.
std::shared_ptr<const Listening> Start(const std::string& logPath, const std::string& modelPath) {
    auto listening = std::make_shared<Listening>();
    // These names refer to the sets in the array, so the call below fills the groups in place.
    // Their order decides the group numbers that are posted.
    auto& [first, second, third] = listening->keywords;
    if (GetWakeupKeyWords(first, second, third) != 0) {
        LOG(Error) << "init failed ";
        return nullptr;
    }
    listening->engine = g_getEngine();
    if (!listening->engine) {
        LOG(Error) << "param error";
        return nullptr;
    }
    WAKEUPSDK::WakeUpInitParam param{};
    CopyText(param.modelPath, modelPath);
    CopyText(param.logPath, logPath);
    param.mode = kInitMode;
    if (const int32_t result = listening->engine->Init(&param); result != 0) {
        LOG(Error) << "init failed " << result;
        return nullptr;
    }
    return listening;
}

}  // namespace

tagSDKERR WakeupAdaptor::WakeupInit(const std::string& logPath, const std::string& modelPath) {
    if (!LoadWakeupLibrary()) return SDKERR_MEDIA_NOT_READY;
    const auto listening = Start(logPath, modelPath);
    // Published before the callback is registered, because a word could come at once and needs the
    // new groups. A failed start publishes null, which also ends any earlier listening.
    Current().Set(listening);
    if (!listening) return SDKERR_MEDIA_NOT_READY;
    // One object without state serves every start. It is not deleted, so the engine's pointer to
    // it stays valid.
    static auto& callback = *new SNMXWakeUpNotifyCallback;
    listening->engine->RegisterNotifyCallback(&callback);
    return SDKERR_SUCCESS;
}

int WakeupAdaptor::WakeupUnInit() {
    LOG(Info) << "interface in ";
    Current().Set(nullptr);
    // Forgetting the function makes the next WakeupInit load the library again. The result is 0
    // even if the library was loaded but its engine failed to start.
    return std::exchange(g_getEngine, nullptr) ? 0 : 1;
}

void WakeupAdaptor::ListenToConf(bool isWanted) {
    constexpr uint32_t kConsumer = 3;
    // The pointer's type selects the overload that takes a raw frame. The other WriteAudio has a
    // different signature.
    void (*const consumer)(const sorvik::nmx::SRTCAudioFrame*) = &WakeupAdaptor::WriteAudio;
    RawDataCallbackManager::GetInstance()
        .GetNmxRawDataCallback()
        .SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(kConsumer, isWanted ? consumer : nullptr);
}

void WakeupAdaptor::WriteAudio(const sorvik::nmx::SRTCAudioFrame* frame) {
    // The two values in braces form an audio block, so this calls the other overload and not
    // itself. Its result is dropped, because the consumer returns nothing.
    if (frame) WriteAudio({frame->data, frame->dataLength});
}

tagSDKERR WakeupAdaptor::WriteAudio(const WAKEUPSDK::WakeUpAudioBlock& block) {
    const auto listening = Current().Get();
    if (!listening) return SDKERR_MEDIA_NOT_READY;
    const int32_t result = listening->engine->WriteAudio(&block);
    if (result == 0) return SDKERR_SUCCESS;
    LOG_FREQUENT(Error) << "WriteAudio failed " << result;
    return WakeupErrorToSdkError(result);
}
