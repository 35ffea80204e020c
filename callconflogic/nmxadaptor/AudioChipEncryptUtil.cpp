#include "nmxadaptor/AudioChipEncryptUtil.h"

#include <atomic>
#include <cstring>
#include <future>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/server_operations.h"
#include "qvo/sdk/frame_records.h"
#include "util/Log.h"
#include "util/Settings.h"

using QVOSDK::tagMediaFrameBuffer;

namespace {

constexpr int kMaxBlock = 2000;
constexpr char kMarkerBlock[] = {'x', 'd', 's', 'n', 'd', 'a', 't', 'a'};  // a block without sound

/// The application's functions for the chip. This object is destroyed when no frame uses them any more.
struct CryptFunctions {
    QvoAudioCryptFunc encrypt = nullptr;
    QvoAudioCryptFunc decrypt = nullptr;
    std::promise<void> destroyed;

    bool AreComplete() const { return encrypt && decrypt; }
    ~CryptFunctions() { destroyed.set_value(); }
};

/// Keeps the functions in use, and knows which earlier ones are still running.
class FunctionStore {
public:
    static FunctionStore& Get() {
        static auto& store = *new FunctionStore;
        return store;
    }

    std::shared_ptr<const CryptFunctions> Current() {
        const std::lock_guard lock(m_mutex);
        return m_functions;
    }
    void Replace(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
        auto next = std::make_shared<CryptFunctions>();
        next->encrypt = encrypt;
        next->decrypt = decrypt;
        const std::lock_guard lock(m_mutex);
        std::erase_if(m_former, [](const auto& destroyed) {
            return destroyed.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        m_former.push_back(m_functions->destroyed.get_future().share());
        m_functions.swap(next);
    }
    void WaitForFormer() {
        std::unique_lock lock(m_mutex);
        const auto former = m_former;
        lock.unlock();
        for (const auto& destroyed : former) destroyed.wait();
    }

private:
    std::mutex m_mutex;  // never held while the application is called
    std::shared_ptr<CryptFunctions> m_functions = std::make_shared<CryptFunctions>();
    std::vector<std::shared_future<void>> m_former;  // each becomes ready when those functions are destroyed
};

thread_local bool t_isInFunction = false;

/// Has the application encrypt or decrypt a frame. If that fails, the frame is emptied, because sound must be
/// neither sent nor played without encryption.
void EncryptOrDecrypt(tagMediaFrameBuffer& frame, QvoAudioCryptFunc CryptFunctions::*function,
                      const char* name) {
    if (!frame.data || !frame.dataSize) return;
    const std::shared_ptr<const CryptFunctions> functions = FunctionStore::Get().Current();
    const QvoAudioCryptFunc cryptFunction = (*functions).*function;
    const auto data = reinterpret_cast<char*>(frame.data);
    const uint32_t dataSize = std::exchange(frame.dataSize, 0);
    if (!cryptFunction || frame.bufferSize >= kMaxBlock) {
        LOG_FREQUENT(Error) << name << ": buffer->bufferSize = " << frame.bufferSize;
        return;
    }
    char output[kMaxBlock];
    int size = kMaxBlock;  // the size of `output`, and then how much of it the application has filled
    t_isInFunction = true;
    const uint32_t result = cryptFunction(data, static_cast<int>(dataSize), output, &size);
    t_isInFunction = false;
    if (result != 0 || size <= 0 || static_cast<uint32_t>(size) > frame.bufferSize) {
        LOG_FREQUENT(Error) << name << " failed : " << result << ", size: " << size;
        return;
    }
    const bool isMarker = function == &CryptFunctions::decrypt &&
                          size >= static_cast<int>(sizeof kMarkerBlock) &&
                          !std::memcmp(output, kMarkerBlock, sizeof kMarkerBlock);
    if (isMarker) return;
    std::memcpy(frame.data, output, static_cast<size_t>(size));
    frame.dataSize = static_cast<uint32_t>(size);
}

void Encrypt(tagMediaFrameBuffer* frame) {
    EncryptOrDecrypt(*frame, &CryptFunctions::encrypt, "audio encrypt");
}
void Decrypt(tagMediaFrameBuffer* frame) {
    EncryptOrDecrypt(*frame, &CryptFunctions::decrypt, "audio decrypt");
}
/// Leaves a video frame as it is: the chip is for sound only, and the transport encrypts videos.
void LeaveUnchanged(tagMediaFrameBuffer*) {}

}  // namespace

AudioChipEncryptUtil& AudioChipEncryptUtil::GetInstance() {
    static AudioChipEncryptUtil instance;
    return instance;
}

void AudioChipEncryptUtil::SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    FunctionStore::Get().Replace(encrypt, decrypt);
}

void AudioChipEncryptUtil::WaitForFormerFunctions() {
    if (!t_isInFunction && !MsgMainThreadMgr::IsLogicThread()) FunctionStore::Get().WaitForFormer();
}

uint32_t AudioChipEncryptUtil::EnableChipEncrypt(bool enable) {
    LOG(Info) << "enable:" << enable;
    std::atomic<bool>& isOn = GetSettings().isChipEncryptOn;
    if (!enable) {
        if (isOn && E2EEUtil::IsConfEncrypted()) {
            LOG(Warn) << "the chip cannot be switched off in an encrypted conference";
            return 1;
        }
        if (isOn.exchange(false)) {
            NMXAdaptor::ConfigE2EE({});
            oko_confctrl_enable_chip_encrypt(0);
        }
        FunctionStore::Get().Replace(nullptr, nullptr);
        return 0;
    }
    if (!FunctionStore::Get().Current()->AreComplete()) {
        LOG(Warn) << "the application has not set both functions";
        return 1;
    }
    if (isOn) return 0;
    if (NMXAdaptor::GetE2EEEnable()) {
        LOG(Warn) << "E2EE is alreadyEnabled";
        return 1;
    }
    if (E2EEUtil::IsConfInClear()) return 1;
    if (NMXAdaptor::ConfigE2EE({1, &Encrypt, &LeaveUnchanged, &Decrypt, &LeaveUnchanged}) != SDKERR_SUCCESS)
        return 1;
    oko_confctrl_enable_chip_encrypt(1);  // its result has no meaning
    isOn = true;
    return 0;
}

bool AudioChipEncryptUtil::IsEnabled() {
    return GetSettings().isChipEncryptOn;
}
