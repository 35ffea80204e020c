#include "nmx/engine.h"

namespace nmx {

uint32_t Engine::setRecordCallback(SRTCRecordCallback callback) {
    return m_observers.SetRecordCallback(callback);
}

uint32_t Engine::setLocalRecordParam(SRTCLocalRecordParam param) {
    if (const uint32_t refusal = Note("setLocalRecordParam", param)) return refusal;
    std::shared_ptr<RecordEncoder> encoder;
    if (param.enable) {
        encoder = std::make_shared<RecordEncoder>(param, [this](const SRTCEncodedVideoFrame& packet) {
            Tell(&ISRTCEngineEventHandler::onEncodeVideoFrameOutput, &packet);
        });
    }
    const tagLocalRecordEncoderResult result{param.enable, encoder && !encoder->IsOpen()};
    {
        const std::lock_guard lock(m_recordMutex);
        m_recordEncoder.swap(encoder);
    }
    Raise([result](auto& handler) { handler.onLocalRecordEncoderResultNotify(&result); });
    return 0;
}

uint32_t Engine::pushRecordVideoFrame(const SRTCExternalVideoFrame* frame) {
    if (const uint32_t refusal = Note("pushRecordVideoFrame")) return refusal;
    const std::lock_guard lock(m_recordMutex);
    if (m_recordEncoder && frame) m_recordEncoder->Push(*frame);
    return 0;
}

}  // namespace nmx
