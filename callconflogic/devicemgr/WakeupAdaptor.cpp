#include "devicemgr/WakeupAdaptor.h"

#include <array>
#include <memory>
#include <set>
#include <utility>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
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

struct WakeupLibrary {
    std::unique_ptr<RuntimeLibrary> file;
    decltype(&GetWakeUp) getEngine = nullptr;
};

/// Read by the threads of the media engine and of the wake-word library. The number of a group is its place
/// in `keywords`.
struct Listening {
    std::shared_ptr<WakeupLibrary> library;  // stays loaded while a thread runs its code
    WAKEUPSDK::IWakeUpEngine* engine = nullptr;
    std::array<std::set<std::string>, 3> keywords;
};

std::shared_ptr<WakeupLibrary>& Library() {
    static auto& library = *new std::shared_ptr<WakeupLibrary>;
    return library;
}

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
        if (!listening) return;
        const auto& groups = listening->keywords;
        for (uint32_t group = 0; group < groups.size(); ++group) {
            if (groups[group].contains(keyword)) return MsgCenter::Post(WAKEUP_SDK_NOTIFY, group);
        }
        LOG(Error) << "keywordStr = " << keyword;
    }
};

/// The last reference may end on a thread of the library itself. Unloading waits for that thread, so the
/// logic thread does it.
void Unload(WakeupLibrary* library) {
    if (MsgMainThreadMgr::IsLogicThread()) {
        delete library;
    } else {
        PostToLogic("WakeupAdaptor::Unload", [library] { delete library; });
    }
}

bool LoadWakeupLibrary() {
    if (Library()) return true;
    std::string error;
    WakeupLibrary library{RuntimeLibrary::Load(kLibrary, "", error)};
    if (!library.file) {
        LOG(Error) << "not find wakeup, error=" << error;
        return false;
    }
    library.getEngine = library.file->Find<decltype(&GetWakeUp)>("GetWakeUp");
    if (!library.getEngine) {
        LOG(Error) << "m_fnGetEngine get error";
        return false;
    }
    Library() = {new WakeupLibrary(std::move(library)), &Unload};
    LOG(Info) << "success";
    return true;
}

/// Returns null when the library cannot listen.
std::shared_ptr<const Listening> Start(const std::string& logPath, const std::string& modelPath) {
    auto listening = std::make_shared<Listening>();
    listening->library = Library();
    auto& [first, second, third] = listening->keywords;
    if (GetWakeupKeyWords(first, second, third) != 0) {
        LOG(Error) << "init failed ";
        return nullptr;
    }
    listening->engine = Library()->getEngine();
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
    Current().Set(listening);
    if (!listening) return SDKERR_MEDIA_NOT_READY;
    static auto& callback = *new SNMXWakeUpNotifyCallback;
    listening->engine->RegisterNotifyCallback(&callback);
    return SDKERR_SUCCESS;
}

int WakeupAdaptor::WakeupUnInit() {
    LOG(Info) << "interface in ";
    Current().Set(nullptr);
    return std::exchange(Library(), nullptr) ? 0 : 1;
}

void WakeupAdaptor::ListenToConf(bool isWanted) {
    constexpr uint32_t kConsumer = 3;
    void (*const consumer)(const sorvik::nmx::SRTCAudioFrame*) = &WakeupAdaptor::WriteAudio;
    RawDataCallbackManager::GetInstance()
        .GetNmxRawDataCallback()
        .SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(kConsumer, isWanted ? consumer : nullptr);
}

void WakeupAdaptor::WriteAudio(const sorvik::nmx::SRTCAudioFrame* frame) {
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
