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

/// The application's functions. This object lives until the last frame that uses them is done.
struct Functions {
    QvoAudioCryptFunc encrypt = nullptr;
    QvoAudioCryptFunc decrypt = nullptr;
    std::promise<void> gone;

    ~Functions() { gone.set_value(); }
};

class Chip {
public:
    static Chip& Get() {
        static auto& chip = *new Chip;
        return chip;
    }

    std::shared_ptr<const Functions> Current() {
        const std::lock_guard lock(m_mutex);
        return m_functions;
    }
    void Replace(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
        auto next = std::make_shared<Functions>();
        next->encrypt = encrypt;
        next->decrypt = decrypt;
        const std::lock_guard lock(m_mutex);
        std::erase_if(m_former, [](const auto& gone) {
            return gone.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        m_former.push_back(m_functions->gone.get_future().share());
        m_functions.swap(next);
    }
    void WaitForFormer() {
        std::unique_lock lock(m_mutex);
        const auto former = m_former;
        lock.unlock();
        for (const auto& gone : former) gone.wait();
    }

private:
    std::mutex m_mutex;  // never held while the application is called
    std::shared_ptr<Functions> m_functions = std::make_shared<Functions>();
    std::vector<std::shared_future<void>> m_former;
};

thread_local bool t_isInFunction = false;

/// Has the application encrypt or decrypt a frame. If that fails, the frame is emptied, because sound must be
/// neither sent nor played without encryption.
void Treat(tagMediaFrameBuffer& frame, QvoAudioCryptFunc Functions::*function, const char* name) {
    if (!frame.data || !frame.dataSize) return;
    const std::shared_ptr<const Functions> functions = Chip::Get().Current();
    const QvoAudioCryptFunc treat = (*functions).*function;
    const auto data = reinterpret_cast<char*>(frame.data);
    const uint32_t dataSize = std::exchange(frame.dataSize, 0);
    if (!treat || frame.bufferSize >= kMaxBlock) {
        LOG_FREQUENT(Error) << name << ": buffer->bufferSize = " << frame.bufferSize;
        return;
    }
    char output[kMaxBlock];
    int size = kMaxBlock;  // the size of `output`, and then how much of it the application has filled
    t_isInFunction = true;
    const uint32_t result = treat(data, static_cast<int>(dataSize), output, &size);
    t_isInFunction = false;
    if (result != 0 || size <= 0 || static_cast<uint32_t>(size) > frame.bufferSize) {
        LOG_FREQUENT(Error) << name << " failed : " << result << ", size: " << size;
        return;
    }
    const bool isMarker = function == &Functions::decrypt && size >= static_cast<int>(sizeof kMarkerBlock) &&
                          !std::memcmp(output, kMarkerBlock, sizeof kMarkerBlock);
    if (isMarker) return;
    std::memcpy(frame.data, output, static_cast<size_t>(size));
    frame.dataSize = static_cast<uint32_t>(size);
}

void Encrypt(tagMediaFrameBuffer* frame) {
    Treat(*frame, &Functions::encrypt, "audio encrypt");
}
void Decrypt(tagMediaFrameBuffer* frame) {
    Treat(*frame, &Functions::decrypt, "audio decrypt");
}
/// Leaves a video frame as it is: the chip is for sound only, and the transport encrypts videos.
void Leave(tagMediaFrameBuffer*) {}

}  // namespace

AudioChipEncryptUtil& AudioChipEncryptUtil::GetInstance() {
    static AudioChipEncryptUtil instance;
    return instance;
}

void AudioChipEncryptUtil::SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    Chip::Get().Replace(encrypt, decrypt);
}

void AudioChipEncryptUtil::WaitForFormerFunctions() {
    if (!t_isInFunction && !MsgMainThreadMgr::IsLogicThread()) Chip::Get().WaitForFormer();
}

uint32_t AudioChipEncryptUtil::EnableChipEncrypt(bool enable) {
    LOG(Info) << "enable:" << enable;
    std::atomic<bool>& isOn = GetSettings().isChipEncryptOn;
    if (!enable) {
        if (isOn.exchange(false)) {
            NMXAdaptor::ConfigE2EE({});
            oko_confctrl_enable_chip_encrypt(0);
        }
        Chip::Get().Replace(nullptr, nullptr);
        return 0;
    }
    if (isOn) return 0;
    if (NMXAdaptor::GetE2EEEnable()) {
        LOG(Warn) << "E2EE is alreadyEnabled";
        return 1;
    }
    if (E2EEUtil::IsConfInClear()) return 1;
    // In an encrypted conference, the transport's own encryption is off. It is needed here, because the chip
    // does not encrypt videos.
    if (NMXAdaptor::EncryptTransport(true) != 0) return 1;
    if (NMXAdaptor::ConfigE2EE({1, &Encrypt, &Leave, &Decrypt, &Leave}) != SDKERR_SUCCESS) return 1;
    oko_confctrl_enable_chip_encrypt(1);  // its result has no meaning
    isOn = true;
    return 0;
}

bool AudioChipEncryptUtil::IsEnabled() {
    return GetSettings().isChipEncryptOn;
}
