#include "msgcenter/NotifyData.h"

#include "qvo/sdk/frame_records.h"

namespace {

/// A frame with its picture or sound, in one piece.
template <class Frame>
std::shared_ptr<const void> CopyFrame(const void* data, size_t) {
    struct Content {
        Frame frame;
        std::vector<unsigned char> bytes;
    };
    auto content = std::make_shared<Content>(Content{*static_cast<const Frame*>(data), {}});
    Frame& frame = content->frame;
    if (frame.data) content->bytes.assign(frame.data, frame.data + frame.dataLen);
    frame.data = content->bytes.data();
    return {content, &frame};
}

}  // namespace

NotifyData::NotifyData(const char* text)
    : m_data(text), m_type(TypeOf<char>()), m_keep([](const void* data, size_t) {
          const auto copy = std::make_shared<const std::string>(static_cast<const char*>(data));
          return Owner(copy, copy->c_str());
      }) {}

NotifyData::NotifyData(const QVOSDK::tagAudioFrameData* frame)
    : m_data(frame),
      m_type(TypeOf<QVOSDK::tagAudioFrameData>()),
      m_keep(&CopyFrame<QVOSDK::tagAudioFrameData>) {}

NotifyData::NotifyData(const QVOSDK::tagVideoFrameData* frame)
    : m_data(frame),
      m_type(TypeOf<QVOSDK::tagVideoFrameData>()),
      m_keep(&CopyFrame<QVOSDK::tagVideoFrameData>) {}

NotifyData NotifyData::Number(uintptr_t number) {
    NotifyData data;
    data.m_data = reinterpret_cast<const void*>(number);
    return data;
}

NotifyData NotifyData::Keep() const {
    NotifyData kept = *this;
    if (!m_data || m_owner || !m_keep) return kept;
    kept.m_owner = m_keep(m_data, m_count);
    kept.m_data = kept.m_owner.get();
    return kept;
}
