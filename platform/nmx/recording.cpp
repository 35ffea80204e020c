// What a recording gets from the engine.

#include "nmx/nmx_engine.h"

namespace nmx {

uint32_t Engine::setRecordCallback(SRTCRecordCallback callback) {
    return m_observers.SetRecordCallback(callback);
}

uint32_t Engine::setLocalRecordParam(SRTCLocalRecordParam param) {
    const sim::Fate fate = sim::NoteCall("setLocalRecordParam", param);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    std::shared_ptr<RecordEncoder> encoder;
    if (param.enable && !fate.failure) {
        // The receiver runs on the encoder's thread, so onEncodeVideoFrameOutput is told from
        // there.
        encoder = std::make_shared<RecordEncoder>(param, [this](const SRTCEncodedVideoFrame& packet) {
            Tell(&ISRTCEngineEventHandler::onEncodeVideoFrameOutput, &packet);
        });
    }
    // A failure set for the call comes first. Otherwise an encoder that did not open gives 1, and
    // switching the recording off gives 0.
    const uint32_t failure = fate.failure ? fate.failure : encoder && !encoder->IsOpen();
    const tagLocalRecordEncoderResult result{param.enable, failure};
    {
        const std::lock_guard lock(m_recordMutex);
        // After the swap, `encoder` holds the previous encoder, which is released after the lock.
        // Its destructor still encodes all waiting pictures, and under the lock that would hold up
        // pushRecordVideoFrame.
        m_recordEncoder.swap(encoder);
    }
    Answer(fate, [result](auto& handler) { handler.onLocalRecordEncoderResultNotify(&result); });
    return 0;
}

uint32_t Engine::pushRecordVideoFrame(const SRTCExternalVideoFrame* frame) {
    if (const uint32_t refusal = Note("pushRecordVideoFrame")) return refusal;
    const std::lock_guard lock(m_recordMutex);
    if (m_recordEncoder && frame) m_recordEncoder->Push(*frame);
    return 0;
}

}  // namespace nmx
