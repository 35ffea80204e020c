/*
 * Hands the engine's raw media to their consumers on the engine's media threads. Frames go to the
 * callbacks held by RawDataCallbackManager, and packets go through Crypt, where the application
 * changes them in place. The logic thread steers this through the wanted flags and the crypt
 * functions, which are atomic because media threads read them at the same time. RegisterWanted
 * turns earlier requests into registrations, and Unregister takes back both.
 */
#include "nmxadaptor/NmxFrameObservers.h"

#include <cstring>

#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "nmxadaptor/RawDataCallback.h"
#include "qvo/sdk/frame_records.h"
#include "told/UIDispatcher.h"
#include "util/Log.h"

using namespace sorvik::nmx;
using QVOSDK::tagMediaFrameBuffer;

NmxFrameObservers& NmxFrameObservers::Get() {
    static NmxFrameObservers& instance = *new NmxFrameObservers;
    return instance;
}

void NmxFrameObservers::RegisterWanted() {
    if (audio.IsAnyWanted()) NMXAdaptor::RegisterRtcAudioFrameObserver();
    if (NmxSettings::Get().isVideoObserverWanted) NMXAdaptor::EnableRtcVideoRawCallback();
}

void NmxFrameObservers::Unregister() {
    // Cleared before the observers are removed, so needPlaybackAudioFrame and needMixedAudioFrame
    // already answer false if the engine still asks.
    audio.isRecordWanted = audio.isPlaybackWanted = audio.isMixedWanted = audio.isMuteDue = false;
    NMXAdaptor::UnregisterRtcAudioFrameObserver();
    NMXAdaptor::DisableMediaProcess();
    NMXAdaptor::EnableSpecifyNodesMicInCallback(false);
    NMXAdaptor::EnableSpecifyNodesVQECallback(false);
    if (NMXAdaptor::IsInitFinish()) NMXAdaptor::EnableE2EE(0, true);
    // An empty config clears all four functions, but isEncryptionWanted can stay on while the
    // conference is encrypted.
    packets.SetFunctions({});
}

// ---- Frames ----

namespace {

const NmxRawDataCallback& Consumers() {
    return RawDataCallbackManager::GetInstance().GetNmxRawDataCallback();
}

}  // namespace

bool SNMXVideoFrameObserver::onCaptureVideoFrame(const SRTCCaptureInfo* capture, SRTCVideoFrame* frame) {
    Consumers().OnNMXCaptureVideoFrame(capture, frame);
    return true;
}
bool SNMXVideoFrameObserver::onRenderVideoFrame(const char* userId, SRTCVideoFrame* frame) {
    Consumers().OnNMXRenderVideoFrame(userId, frame);
    return true;
}

bool SNMXAudioFrameObserver::onPlaybackAudioFrame(SRTCAudioFrame* frame) {
    Consumers().OnNMXPlaybackAudioFrame(frame);
    return true;
}
bool SNMXAudioFrameObserver::onMixedAudioFrame(SRTCAudioFrame* frame) {
    Consumers().OnNMXMixedAudioFrame(frame);
    return true;
}
bool SNMXAudioFrameObserver::onRecordAudioFrame(SRTCAudioFrame* frame) {
    // Read once, so both calls of silence() act alike even if the microphone's state changes while
    // the consumers run.
    const bool isSilenced = IsSilenced();
    const auto silence = [&] {
        if (isSilenced) std::memset(frame->data, 0, frame->dataLength);
    };
    // Comes before both consumers, so that neither gets the user's voice.
    silence();
    NMXAdaptor::RtcRawDataRecordAudioFrameCallback(frame);
    Consumers().OnNMXRecordAudioFrame(frame);
    silence();  // the digital human may have spoken into the frame
    return true;
}

bool SNMXSpecifyNodesAudioFrameObserver::onSpecifyNodesVQEAudioFrame(SRTCAudioFrame* frame) {
    Consumers().OnNMXSpecifyNodesVQEAudioFrame(frame);
    return true;
}
bool SNMXSpecifyNodesMicInAudioFrameObserver::onSpecifyNodesMicInAudioFrame(SRTCAudioFrame* frame) {
    Consumers().OnNMXSpecifyNodesMicInAudioFrame(frame);
    return true;
}

// ---- Packets ----

namespace {

/// Has the application encrypt or decrypt a packet. If the application wants encryption and has no function
/// for it any more, the packet is emptied, because media must be neither sent nor played without encryption.
/// A packet that does not fit into its buffer any more is emptied too: the engine must neither read past the
/// end nor send a part of it.
void Crypt(SRTCPacket& packet, MediaCryptFunc function, std::atomic<bool>& isEncryptionWanted,
           void (QVOSDK::IQvoPrivateE2EENotifyCallback::*method)(tagMediaFrameBuffer*),
           const char* loggedAs = nullptr) {
    // Wraps the packet's own memory, so the application works in place and reports the new length
    // in dataSize.
    tagMediaFrameBuffer buffer{packet.data, packet.dataSize, packet.bufferSize};
    if (function) {
        // The library's function goes before the callback object. It was loaded from its atomic
        // when Crypt was called, so the check and this call use the same pointer even if
        // SetFunctions runs meanwhile.
        function(&buffer);
    } else if (UIDispatcher::GetInstance().E2EESlot().Call(method, &buffer)) {
        // Remembered so that, if the callback object goes away later, packets are emptied instead
        // of passing unchanged.
        isEncryptionWanted = true;
    } else if (isEncryptionWanted) {
        LOG_FREQUENT(Error) << "the application has set no function that encrypts or decrypts";
        buffer.dataSize = 0;
    }
    // With a bufferSize of 1500, a result of 1500 bytes passes, while 1516 sets the packet's size
    // to 0.
    const bool fits = buffer.dataSize <= packet.bufferSize;
    packet.dataSize = fits ? buffer.dataSize : 0;
    if (fits || !loggedAs) return;
    LOG_FREQUENT(Error) << "after " << loggedAs << ", bufferSize:" << packet.bufferSize
                        << " dataSize:" << buffer.dataSize;
}

}  // namespace

void SNMXPacketFrameObserver::SetFunctions(const E2EEEngineConfig& config) {
    // After a refusal, the functions that were used in this conference may be gone.
    isEncryptionWanted = config.enable != 0 || (isEncryptionWanted && E2EEUtil::IsConfEncrypted());
    // Stored after the flag, so a media thread that already finds a new null function also finds
    // the new flag and decides by it.
    m_audioEncrytFunc = config.audioEncrytFunc;
    m_videoEncrytFunc = config.videoEncrytFunc;
    m_audioDecrytFunc = config.audioDecrytFunc;
    m_videoDecrytFunc = config.videoDecrytFunc;
}

// Of the library's four functions, only the one for audio encryption is tested, so it stands for
// the whole set.
bool SNMXPacketFrameObserver::HasFunctions() const {
    return m_audioEncrytFunc || UIDispatcher::GetInstance().E2EESlot().IsSet();
}

void SNMXPacketFrameObserver::onSendAudioPacket(SRTCPacket* packet) {
    Crypt(*packet, m_audioEncrytFunc, isEncryptionWanted,
          &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioEncryptNotify, "OnE2EEAudioEncryptNotify");
}
void SNMXPacketFrameObserver::onSendVideoPacket(SRTCPacket* packet) {
    Crypt(*packet, m_videoEncrytFunc, isEncryptionWanted,
          &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEVideoEncryptNotify, "OnE2EEVideoEncryptNotify");
}
// Received packets pass no name to Crypt, so a result that is too large is emptied without a log
// entry.
void SNMXPacketFrameObserver::onRecvAudioPacket(SRTCPacket* packet) {
    Crypt(*packet, m_audioDecrytFunc, isEncryptionWanted,
          &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioDecryptNotify);
}
void SNMXPacketFrameObserver::onRecvVideoPacket(SRTCPacket* packet) {
    Crypt(*packet, m_videoDecrytFunc, isEncryptionWanted,
          &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEVideoDecryptNotify);
}
