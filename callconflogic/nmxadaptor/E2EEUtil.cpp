#include "nmxadaptor/E2EEUtil.h"

#include <dlfcn.h>

#include <algorithm>
#include <filesystem>
#include <functional>

#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"

using QVOSDK::tagMediaFrameBuffer;

namespace {

constexpr uint32_t kTestFrameSize = 3110400;
constexpr uint32_t kTestBufferSize = 2 * kTestFrameSize;  // functions may make a frame larger
constexpr uint64_t kSlowCallMs = 3;

using CryptFunc = std::function<void(tagMediaFrameBuffer*)>;

void RunTimed(const CryptFunc& function, tagMediaFrameBuffer& frame, const char* what, const char* kind) {
    const uint64_t begin = VESK_GetSysRunTimeEx();
    function(&frame);
    const uint64_t elapsedMs = VESK_GetSysRunTimeEx() - begin;
    if (elapsedMs > kSlowCallMs) LOG(Warn) << what << " " << kind << " over time : " << elapsedMs;
}

/// Encrypts and decrypts a frame, which has to be unchanged afterwards.
tagSDKERR Check(const char* kind, const CryptFunc& encrypt, const CryptFunc& decrypt) {
    std::vector<unsigned char> buffer(kTestBufferSize);
    std::fill_n(buffer.begin(), kTestFrameSize, 'A');
    tagMediaFrameBuffer frame{buffer.data(), kTestFrameSize, kTestBufferSize};

    LOG(Info) << "before Encrypt " << kind << " dataSize : " << frame.dataSize;
    RunTimed(encrypt, frame, "Encrypt", kind);
    LOG(Info) << "after Encrypt " << kind << " dataSize : " << frame.dataSize;
    if (frame.dataSize <= kTestBufferSize) RunTimed(decrypt, frame, "Decrypt", kind);

    const auto isUnchanged = [](unsigned char c) { return c == 'A'; };
    if (frame.dataSize == kTestFrameSize &&
        std::all_of(buffer.begin(), buffer.begin() + kTestFrameSize, isUnchanged)) {
        return SDKERR_SUCCESS;
    }
    LOG(Error) << "check " << kind << " enc&dec func ERROR, out put buffer size: " << frame.dataSize;
    return SDKERR_E2EE_SELF_TEST;
}

/// The library that the application has named.
class EncryptLibrary {
public:
    static EncryptLibrary& Get() {
        static auto& library = *new EncryptLibrary;
        return library;
    }

    tagSDKERR Load(const QVOSDK::tagE2EEConfig& config) {
        const std::string names[] = {std::string(copying::TextOf(config.audioEncrtptFuncName)),
                                     std::string(copying::TextOf(config.videoEncrtptFuncName)),
                                     std::string(copying::TextOf(config.audioDecrtptFuncName)),
                                     std::string(copying::TextOf(config.videoDecrtptFuncName))};
        if (std::ranges::any_of(names, &std::string::empty)) {
            LOG(Error) << "SetE2EEConfig param error";
            return SDKERR_INVALID_ARGUMENT;
        }
        if (m_handle) return SDKERR_SUCCESS;

        // This library sees every frame, so only a full path is accepted: a search by name could find another
        // library.
        const std::filesystem::path path = copying::TextOf(config.libName);
        std::error_code error;
        if (!path.is_absolute() || path.extension() != ".so" ||
            !std::filesystem::is_regular_file(path, error)) {
            LOG(Error) << "wrong lib path : " << path.filename().string();
            return SDKERR_INVALID_ARGUMENT;
        }
        void* handle = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
        if (!handle) {
            LOG(Error) << "LoadLibrary e2e-encryption dll failed, " << dlerror();
            return SDKERR_E2EE_LIBRARY;
        }
        MediaCryptFunc found[std::size(names)];
        for (size_t i = 0; i < std::size(names); ++i) {
            found[i] = reinterpret_cast<MediaCryptFunc>(dlsym(handle, names[i].c_str()));
            if (found[i]) continue;
            LOG(Error) << "Load " << names[i] << " failed";
            dlclose(handle);
            return SDKERR_INVALID_ARGUMENT;
        }
        m_handle = handle;
        m_functions = {0, found[0], found[1], found[2], found[3]};
        return SDKERR_SUCCESS;
    }

    /// All null until a library is loaded.
    const E2EEEngineConfig& Functions() const { return m_functions; }

private:
    void* m_handle = nullptr;
    E2EEEngineConfig m_functions;
};

/// Passes the outcome of the tests to the engine. If a test has failed, its code is returned, whatever the
/// engine returns.
tagSDKERR Configure(E2EEEngineConfig config, bool isWanted, tagSDKERR audioResult, tagSDKERR videoResult) {
    // The chip's encryption stays on.
    if (!isWanted && AudioChipEncryptUtil::IsEnabled()) return SDKERR_SUCCESS;
    if (isWanted) LOG(Info) << "check audio result:" << audioResult << ",video result:" << videoResult;
    const tagSDKERR failure = audioResult != SDKERR_SUCCESS ? audioResult : videoResult;
    // Encryption that is on stays on. Otherwise the next share, or the media after a break, would be sent
    // without it.
    if (failure != SDKERR_SUCCESS && E2EEUtil::IsWanted()) return failure;
    config.enable = isWanted && failure == SDKERR_SUCCESS;
    const tagSDKERR result = NMXAdaptor::ConfigE2EE(config);
    return failure != SDKERR_SUCCESS ? failure : result;
}

bool MustRefuse(bool isWanted) {
    if (!isWanted) {
        if (!E2EEUtil::IsWanted() || !E2EEUtil::IsConfEncrypted()) return false;
        LOG(Warn) << "encryption cannot be switched off in an encrypted conference";
        return true;
    }
    if (AudioChipEncryptUtil::IsEnabled()) {
        LOG(Warn) << "Chip Encrypt is already Enabled";
        return true;
    }
    return E2EEUtil::IsConfInClear();
}

CryptFunc CallbackFunction(void (QVOSDK::IQvoPrivateE2EENotifyCallback::*method)(tagMediaFrameBuffer*)) {
    return
        [method](tagMediaFrameBuffer* frame) { UIDispatcher::GetInstance().E2EESlot().Call(method, frame); };
}

}  // namespace

bool E2EEUtil::IsConfInClear() {
    ConfInfoRecord* conf = CurrentConf();
    if (!conf || conf->isChipEncrypt) return false;
    LOG(Warn) << "this conference is not encrypted";
    return true;
}

bool E2EEUtil::IsConfEncrypted() {
    const ConfInfoRecord* conf = CurrentConf();
    return CurrentWishes().isConfEncrypted || (conf && conf->isChipEncrypt);
}

bool E2EEUtil::IsWanted() {
    return NMXAdaptor::GetE2EEEnable() && !AudioChipEncryptUtil::IsEnabled();
}

bool E2EEUtil::IsRequired() {
    return IsWanted() || (AudioChipEncryptUtil::IsEnabled() && CurrentWishes().isConfEncrypted);
}

tagSDKERR E2EEUtil::PrepareConf(uint32_t isEncrypted) {
    if (!isEncrypted && IsRequired()) {
        LOG(Error) << "this conference is not encrypted";
        return SDKERR_E2EE_SELF_TEST;
    }
    bool& wasEncrypted = CurrentWishes().isConfEncrypted;
    SNMXPacketFrameObserver& packets = NmxFrameObservers::Get().packets;
    // What the callback object did in another conference does not count here.
    if (!wasEncrypted) packets.isEncryptionWanted = NMXAdaptor::GetE2EEEnable() != 0;
    wasEncrypted = isEncrypted != 0;
    // The transport's own encryption is off only where the application's takes its place. That by a chip does
    // not, because it leaves out the videos.
    const bool needsTransport = !IsWanted() || !packets.HasFunctions();
    const tagSDKERR result = NMXAdaptor::EnableE2EE(isEncrypted, needsTransport);
    if (result == SDKERR_SUCCESS) return result;
    // The engine may have refused this because encryption is on already, from the last conference or from
    // before a break. So it is switched off first. Otherwise this conference would have no encryption, or no
    // media.
    if (isEncrypted) NMXAdaptor::EnableE2EE(0, true);
    return NMXAdaptor::EnableE2EE(isEncrypted, needsTransport);
}

tagSDKERR E2EEUtil::SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) {
    if (!config) {
        LOG(Error) << "params is null.";
        LOG(Error) << "SetE2EEConfig param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "enable e2ee, able:" << config->enable;
    if (MustRefuse(config->enable)) return SDKERR_FAILED;
    EncryptLibrary& library = EncryptLibrary::Get();
    if (!config->enable) return Configure(library.Functions(), false, SDKERR_SUCCESS, SDKERR_SUCCESS);
    if (copying::TextOf(config->libName).empty()) {
        LOG(Error) << "SetE2EEConfig param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (const tagSDKERR result = library.Load(*config); result != SDKERR_SUCCESS) {
        LOG(Error) << "LoadLibrary failed : " << result;
        return result;
    }
    const E2EEEngineConfig& functions = library.Functions();
    return Configure(functions, true, Check("audio", functions.audioEncrytFunc, functions.audioDecrytFunc),
                     Check("video", functions.videoEncrytFunc, functions.videoDecrytFunc));
}

tagSDKERR E2EEUtil::EnableE2EE(uint32_t enable) {
    LOG(Info) << "enable e2ee, able:" << enable;
    if (MustRefuse(enable)) return SDKERR_FAILED;
    if (!enable) return Configure({}, false, SDKERR_SUCCESS, SDKERR_SUCCESS);
    if (!UIDispatcher::GetInstance().E2EESlot().IsSet()) {
        return Configure({}, true, SDKERR_INVALID_ARGUMENT, SDKERR_INVALID_ARGUMENT);
    }
    return Configure(
        {}, true,
        Check("audio", CallbackFunction(&QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioEncryptNotify),
              CallbackFunction(&QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioDecryptNotify)),
        Check("video", CallbackFunction(&QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEVideoEncryptNotify),
              CallbackFunction(&QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEVideoDecryptNotify)));
}
