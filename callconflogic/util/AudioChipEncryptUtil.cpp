/*
 * Lets the application encrypt and decrypt the audio frames of the engines with its own two
 * functions. Enabling first registers one long-lived callback object and switches it on, and only
 * then asks E2EEUtil to start. From then on each frame is copied through a local buffer and
 * written back in place, or emptied if its encryption fails. The functions and the switch are
 * shared between the controlling calls and the engines' threads, under one lock. The functions
 * must be set again after each disabling, which forgets them.
 */
#include "util/AudioChipEncryptUtil.h"

#include <atomic>
#include <cstring>
#include <mutex>
#include <shared_mutex>

#include "msgcenter/UIDispatcher.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/server_operations.h"
#include "util/E2EEUtil.h"
#include "util/Log.h"

using QVOSDK::tagMediaFrameBuffer;

namespace {

constexpr int kMaxBlock = 2000;
constexpr char kMarkerBlock[] = {'x', 'd', 's', 'n', 'd', 'a', 't', 'a'};  // carries nothing to play

/// Runs the application's functions on the engines' audio frames, on their threads. A frame that cannot be
/// encrypted is not sent.
class ChipCallback final : public QVOSDK::IQvoPrivateE2EENotifyCallback {
public:
    void SetFunctions(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
        // Waits until the frames in progress are done, so neither function is exchanged while it
        // runs.
        const std::unique_lock lock(m_mutex);
        m_encrypt = encrypt;
        m_decrypt = decrypt;
    }
    /// When this returns, no frame is still treated the old way.
    void SetOn(bool isOn) {
        const std::unique_lock lock(m_mutex);
        m_isOn = isOn;
    }

    void OnE2EEAudioEncryptNotify(tagMediaFrameBuffer* frame) override {
        // Shared, so that sending and receiving can work at the same time; only a change of
        // functions or switch has to wait for them.
        const std::shared_lock lock(m_mutex);
        if (!IsOurs(frame)) return;
        char output[kMaxBlock];
        const int size = Run(m_encrypt, *frame, output, "audio encrypt failed : ");
        // After a failure size is 0, and Replace then empties the frame, so the unencrypted audio
        // does not go out.
        Replace(*frame, output, size);
    }

    void OnE2EEAudioDecryptNotify(tagMediaFrameBuffer* frame) override {
        const std::shared_lock lock(m_mutex);
        if (!IsOurs(frame)) return;
        char output[kMaxBlock];
        const int size = Run(m_decrypt, *frame, output, "audio decrypt failed : ");
        const bool isMarker = size >= static_cast<int>(sizeof kMarkerBlock) &&
                              !std::memcmp(output, kMarkerBlock, sizeof kMarkerBlock);
        if (isMarker) {
            frame->dataSize = 0;
        } else if (size > 0) {
            Replace(*frame, output, size);
        }
    }

private:
    bool IsOurs(const tagMediaFrameBuffer* frame) const {
        return m_isOn && frame && frame->data && frame->dataSize && !E2EEUtil::IsTestFrame(*frame);
    }

    /// The size of the output, 0 after a failure.
    static int Run(QvoAudioCryptFunc function, const tagMediaFrameBuffer& frame, char* output,
                   const char* failure) {
        // The function is not told how much room the output has. Frames with a buffer of kMaxBlock
        // bytes or more are therefore refused: 1999 passes, 2000 does not.
        if (!function || frame.bufferSize >= kMaxBlock) {
            LOG_FREQUENT(Error) << "buffer->bufferSize = " << frame.bufferSize;
            return 0;
        }
        int size = 0;
        const uint32_t result =
            function(reinterpret_cast<char*>(frame.data), static_cast<int>(frame.dataSize), output, &size);
        if (result != 0) LOG_FREQUENT(Error) << failure << result;
        return result == 0 && size <= kMaxBlock ? size : 0;
    }

    static void Replace(tagMediaFrameBuffer& frame, const char* output, int size) {
        // The result may be longer than the input, but has to fit into the engine's buffer. With a
        // bufferSize of 1000, an output of 1040 bytes gives a dataSize of 0 and nothing is copied.
        const bool fits = size > 0 && static_cast<uint32_t>(size) <= frame.bufferSize;
        if (!fits) LOG_FREQUENT(Error) << (size > 0 ? "data is overflow" : "data is error");
        frame.dataSize = fits ? static_cast<uint32_t>(size) : 0;
        std::memcpy(frame.data, output, frame.dataSize);
    }

    mutable std::shared_mutex m_mutex;
    QvoAudioCryptFunc m_encrypt = nullptr;
    QvoAudioCryptFunc m_decrypt = nullptr;
    bool m_isOn = false;
};

std::atomic<bool> g_isEnabled{false};

ChipCallback& Chip() {
    // Never destroyed, because an engine's thread may still call it while the process ends.
    static auto& callback = *new ChipCallback;
    return callback;
}

}  // namespace

AudioChipEncryptUtil& AudioChipEncryptUtil::GetInstance() {
    static AudioChipEncryptUtil instance;
    return instance;
}

void AudioChipEncryptUtil::SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    Chip().SetFunctions(encrypt, decrypt);
}

uint32_t AudioChipEncryptUtil::EnableChipEncrypt(bool enable) {
    LOG(Info) << "enable:" << enable;
    if (!enable) {
        // The engine is told to stop before the callback is switched off and loses its functions.
        // With the functions gone and the switch still on, frames to be sent would be emptied.
        E2EEUtil::EnableE2EE(0);
        g_isEnabled = false;
        Chip().SetOn(false);
        Chip().SetFunctions(nullptr, nullptr);
        oko_confctrl_enable_chip_encrypt(0);
        return 0;
    }
    if (g_isEnabled) return 0;
    // Encryption that was enabled by other means is left as it is, and the caller gets 1 for
    // failure.
    if (NMXAdaptor::GetE2EEEnable()) {
        LOG(Warn) << "E2EE is alreadyEnabled";
        return 1;
    }
    UIDispatcher::GetInstance().E2EESlot().Set(&Chip());
    // Before the engine calls for the first time, or that frame would go out in clear.
    Chip().SetOn(true);
    if (E2EEUtil::EnableE2EE(1) != SDKERR_SUCCESS) {
        // Takes back the switch, so that a failed start leaves the callback idle. The functions
        // stay for another try.
        Chip().SetOn(false);
        return 1;
    }
    g_isEnabled = true;
    oko_confctrl_enable_chip_encrypt(1);
    return 0;
}

bool AudioChipEncryptUtil::IsEnabled() {
    return g_isEnabled;
}
