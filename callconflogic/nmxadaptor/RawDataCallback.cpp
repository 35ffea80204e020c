/*
 * Passes raw audio and video frames from the two engines to registered consumers, and gathers
 * mixed NMX sound into pieces of a set length for the application. Registering a consumer also
 * asks the engine for the frames if that has not been done yet; frames then arrive on engine
 * threads and go through the atomic function tables without a lock. Sound for the application
 * takes a second path through RawDataCallbackManager, whose mutex guards the buffer that is
 * filled, copied and sent to the message center.
 */
#include "nmxadaptor/RawDataCallback.h"

#include <algorithm>
#include <cstring>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/notifications.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "util/Log.h"

// ---- Consumers ----

template <class... Args>
bool FrameConsumers<Args...>::Set(uint32_t key, Func callback, const char* kind) {
    // The table has five slots, so keys 0 to 4 are valid; 5 is refused instead of indexing past
    // the end.
    if (key >= m_callbacks.size()) {
        LOG(Error) << "type: " << key << ", no such consumer of " << kind;
        return false;
    }
    // One atomic step stores the new function and yields the old one. Engine threads need no lock,
    // but a call that has already loaded the old function can still run after this returns.
    const Func old = m_callbacks[key].exchange(callback, std::memory_order_acq_rel);
    // Removing a consumer that was not there is no change, so it does not mark the table as used.
    if (!old && !callback) return false;
    LOG(Info) << "type: " << key << ", " << kind << " callback "
              << (!callback ? "disable"
                  : old     ? "changed"
                            : "add");
    m_isUsed = true;
    return true;
}

namespace {

/// Registers a consumer, and has the engine hand out frames once there is one.
template <class Consumers>
void Set(Consumers& consumers, uint32_t key, typename Consumers::Func callback, const char* kind,
         bool wasUsed, tagSDKERR (*enable)()) {
    // `wasUsed` has to be read before consumers.Set marks the table as used. The callers ensure
    // this by passing HasAny() as an argument; read afterwards, it would be true and the engine
    // would not be asked.
    if (consumers.Set(key, callback, kind) && !wasUsed) enable();
}

}  // namespace

void NmxRawDataCallback::SetNMXRawDataPlaybackAudioFrameOutputCallback(uint32_t key,
                                                                       AudioFrameFunc callback) {
    Set(m_playback, key, callback, "playback audio", m_playback.HasAny(),
        &NMXAdaptor::EnableRtcAudioPlaybackRawCallback);
}

void NmxRawDataCallback::SetNMXRawDataMixedAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback) {
    Set(m_mixed, key, callback, "mixed audio", m_mixed.HasAny(),
        &NMXAdaptor::EnableRtcAudioMixAllRawCallback);
}

void NmxRawDataCallback::SetNMXRawDataRecordAudioFrameOutputCallback(uint32_t key, AudioFrameFunc callback) {
    Set(m_record, key, callback, "record audio", m_record.HasAny(),
        &NMXAdaptor::EnableRtcAudioRecordRawCallback);
}

void NmxRawDataCallback::SetNMXRawDataCaptureVideoFrameOutputCallback(uint32_t key,
                                                                      CaptureConsumers::Func callback) {
    // Captured and rendered pictures share one engine switch, so with a render consumer in place,
    // adding a capture consumer does not enable it again.
    Set(m_capture, key, callback, "capture video", m_capture.HasAny() || m_render.HasAny(),
        &NMXAdaptor::EnableRtcVideoRawCallback);
}

void NmxRawDataCallback::SetNMXRawDataRenderVideoFrameOutputCallback(uint32_t key,
                                                                     RenderConsumers::Func callback) {
    Set(m_render, key, callback, "render video", m_capture.HasAny() || m_render.HasAny(),
        &NMXAdaptor::EnableRtcVideoRawCallback);
}

void NmxRawDataCallback::SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(uint32_t key,
                                                                              AudioFrameFunc callback) {
    // Processed and microphone sound share one table and are told apart by key: frames go to slot
    // 3 and slot 4. The engine is told of each change that Set reports, so a removal passes false.
    if (m_specifyNodes.Set(key, callback, "VQE audio"))
        NMXAdaptor::EnableSpecifyNodesVQECallback(callback != nullptr);
}

void NmxRawDataCallback::SetNMXRawDataSpecifyNodesMicInAudioFrameOutputCallback(uint32_t key,
                                                                                AudioFrameFunc callback) {
    if (m_specifyNodes.Set(key, callback, "microphone audio"))
        NMXAdaptor::EnableSpecifyNodesMicInCallback(callback != nullptr);
}

// HasAny stays true after a removal, so a kind that has lost its last consumer is asked for here
// too.
void NmxRawDataCallback::RegisterNMXFrameObservers() {
    if (m_playback.HasAny()) NMXAdaptor::EnableRtcAudioPlaybackRawCallback();
    if (m_mixed.HasAny()) NMXAdaptor::EnableRtcAudioMixAllRawCallback();
    if (m_record.HasAny()) NMXAdaptor::EnableRtcAudioRecordRawCallback();
    if (m_capture.HasAny() || m_render.HasAny()) NMXAdaptor::EnableRtcVideoRawCallback();
}

void RtcRawDataCallback::SetRTCRawDataMixedAudioFrameOutputCallback(uint32_t key,
                                                                    AudioConsumers::Func callback) {
    Set(m_mixed, key, callback, "mixed audio", HasAudio(), &RTCAdaptor::EnableRtcAudioRawCallback);
}

void RtcRawDataCallback::SetRTCRawDataRecordAudioFrameOutputCallback(uint32_t key,
                                                                     AudioConsumers::Func callback) {
    Set(m_record, key, callback, "record audio", HasAudio(), &RTCAdaptor::EnableRtcAudioRawCallback);
}

void RtcRawDataCallback::SetRTCRawDataCaptureVideoFrameOutputCallback(uint32_t key,
                                                                      CaptureConsumers::Func callback) {
    Set(m_capture, key, callback, "capture video", HasVideo(), &RTCAdaptor::EnableRtcVideoRawCallback);
}

void RtcRawDataCallback::SetRTCRawDataRenderVideoFrameOutputCallback(uint32_t key,
                                                                     RenderConsumers::Func callback) {
    Set(m_render, key, callback, "render video", HasVideo(), &RTCAdaptor::EnableRtcVideoRawCallback);
}

void RtcRawDataCallback::RegisterRTCFrameObservers() {
    RTCAdaptor::EnableRtcAudioRawCallback();  // also silences the microphone
    if (HasVideo()) RTCAdaptor::EnableRtcVideoRawCallback();
}

// ---- Mixed sound for the application ----

RawDataCallbackManager& RawDataCallbackManager::GetInstance() {
    // Not destroyed at exit, so late frames and pieces that still refer to m_pendingPieces find
    // the object alive.
    static auto& instance = *new RawDataCallbackManager;
    return instance;
}

void RawDataCallbackManager::SetMixedAudioBufferParam(uint32_t milliseconds, bool isEnabled) {
    constexpr uint32_t kLongest = 10000;
    std::lock_guard lock(m_mutex);
    m_isEnabled = isEnabled;
    m_duration = std::min(milliseconds, kLongest);
    // An empty buffer makes the next frame call StartPiece, which applies the new duration.
    m_samples = {};
    m_filled = 0;
}

bool RawDataCallbackManager::IsMixedSoundWanted() {
    std::lock_guard lock(m_mutex);
    return m_isEnabled;
}

void RawDataCallbackManager::DropMixedAudio() {
    std::lock_guard lock(m_mutex);
    m_filled = 0;
}

// Has the signature of AudioFrameFunc, so it can itself be registered as a consumer. `frame` must
// not be null while sound is enabled.
void RawDataCallbackManager::NMXRawDataMixedAudioFrameToUI(const sorvik::nmx::SRTCAudioFrame* frame) {
    RawDataCallbackManager& manager = GetInstance();
    std::lock_guard lock(manager.m_mutex);
    if (manager.m_isEnabled) manager.AddMixedAudio(*frame);
}

void RawDataCallbackManager::AddMixedAudio(const sorvik::nmx::SRTCAudioFrame& frame) {
    const bool isSameShape = frame.sampleRate == m_pieceFormat.sampleRate &&
                             frame.channels == m_pieceFormat.channels &&
                             frame.bytesPerSample == m_pieceFormat.bytesPerSample;
    // A change of format in mid-piece discards what has been collected, since a piece has a single
    // format.
    if (m_samples.empty() || !isSameShape) StartPiece(frame);

    const auto* data = reinterpret_cast<const unsigned char*>(frame.data);
    // A duration below 10 ms leaves the buffer empty. The loop is then skipped, because with no
    // room it would copy 0 bytes and report pieces without end.
    for (size_t left = m_samples.empty() ? 0 : frame.dataLength; left > 0;) {
        // A frame may span pieces: with 9600-byte pieces, 12000 bytes complete one and leave 2400
        // in the next.
        const size_t count = std::min(left, m_samples.size() - m_filled);
        std::memcpy(m_samples.data() + m_filled, data, count);
        data += count;
        left -= count;
        m_filled += count;
        if (m_filled < m_samples.size()) return;
        m_filled = 0;
        ReportPiece();
    }
}

/// If the application is too slow, sound is dropped, because it must not delay other reports.
void RawDataCallbackManager::ReportPiece() {
    constexpr uint32_t kMaxPendingMs = 500;  // milliseconds
    // Counts itself for as long as it exists, so m_pendingPieces falls when the last owner of the
    // message lets go.
    struct Piece {
        explicit Piece(std::atomic<uint32_t>& pendingPieces) : m_pendingPieces(pendingPieces) {
            ++m_pendingPieces;
        }
        ~Piece() { --m_pendingPieces; }
        QVOSDK::tagAudioFrameData frame{};
        std::vector<unsigned char> samples;

    private:
        std::atomic<uint32_t>& m_pendingPieces;
    };
    // With 50 ms pieces the limit is 500 / 50 = 10, so a piece is dropped once more than 10 are
    // pending; with 1000 ms it is max(0, 1) = 1. The inner max prevents a division by 0.
    if (m_pendingPieces > std::max(kMaxPendingMs / std::max(m_duration, 1u), 1u)) return;
    const auto piece = std::make_shared<Piece>(m_pendingPieces);
    // Copied because m_samples is refilled while the application may still read the piece.
    piece->samples = m_samples;
    piece->frame = m_pieceFormat;
    piece->frame.data = piece->samples.data();
    // The aliasing pointer exposes the frame but owns the whole Piece, so the samples last as long
    // as the frame is held.
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY>(
        0, 0, std::shared_ptr<QVOSDK::tagAudioFrameData>(piece, &piece->frame));
}

void RawDataCallbackManager::StartPiece(const sorvik::nmx::SRTCAudioFrame& frame) {
    constexpr uint32_t kFramesPerSecond = 100;
    // Counts whole steps of 10 ms: 48000 Hz and 55 ms give 480 * 5 = 2400 samples, which is 50 ms;
    // two channels of 2 bytes make 9600 bytes.
    const uint32_t samples = frame.sampleRate / kFramesPerSecond * (m_duration / 10);
    const uint32_t length = samples * frame.bytesPerSample * frame.channels;
    m_samples.assign(length, 0);
    m_filled = 0;
    m_pieceFormat = {.frameType = frame.type,
                     .samplesPerChannel = samples,
                     .sampleRate = frame.sampleRate,
                     .bytesPerSample = frame.bytesPerSample,
                     .channels = frame.channels,
                     .data = m_samples.data(),
                     .dataLen = length,
                     .bufferLen = length};
    LOG(Info) << "first time to get buffer m_audioFrameData.uiDataLen: " << length
              << " audioFrame.datalen: " << frame.dataLength;
}
