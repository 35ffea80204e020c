#include "media/frames.h"

#include <utility>

namespace media {
namespace {

constexpr std::chrono::milliseconds kPeriod{1000 / kFramesOfSoundPerSecond};

}  // namespace

Frames::Frames(Room& room, FrameReceiver& receiver) : m_room(room), m_receiver(receiver) {}
Frames::~Frames() {
    m_pulse.Stop();
}

void Frames::Wake() {
    const std::lock_guard lock(m_mutex);
    if (!std::exchange(m_isRunning, true)) m_pulse.Start(kPeriod);
}

void Frames::ShowOwn(Picture picture) {
    if (picture.data.empty()) return;
    m_thread.Post([this, picture = std::move(picture)]() mutable {
        if (m_receiver.WantsPictures() && !m_room.Look().sent.empty()) m_receiver.OnOwnPicture(picture);
    });
}

void Frames::Beat() {
    RoomMedia flow;
    {
        // Wake is called after new work was made, and needs this lock. So no work is missed.
        const std::lock_guard lock(m_mutex);
        if (!m_isRunning) return;  // a beat that was due when the pulse stopped
        flow = m_room.Look();
        m_isRunning = m_receiver.HasObserver() && (!flow.roomId.empty() || !flow.sent.empty());
        if (!m_isRunning) return m_pulse.Stop();
    }
    if (!flow.roomId.empty()) Play(flow);
    Show(flow);
    ++m_beats;
}

void Frames::Play(const RoomMedia& flow) {
    const uint32_t rate = m_sampleRate;
    const Samples silence(rate / kFramesOfSoundPerSecond);
    const auto hand = [&](Tone tone, Samples& samples) {
        if (!m_room.IsOver(flow) && m_receiver.Wants(tone)) m_receiver.OnSound(tone, samples, rate);
    };
    Samples microphone = silence;
    if (flow.user.volume) AddVoice(microphone, flow.user, m_beats);
    hand(Tone::Microphone, microphone);
    hand(Tone::Processed, microphone);
    Samples record = flow.isMuted ? silence : microphone;
    hand(Tone::Record, record);

    Samples playback = silence;
    for (const Voice& voice : flow.voices) AddVoice(playback, voice, m_beats);
    hand(Tone::Playback, playback);
    Mix(playback, record);
    hand(Tone::Mixed, playback);
}

void Frames::Show(const RoomMedia& flow) {
    if (m_receiver.WantsPictures()) {
        if (!m_room.own.isExternal)
            Draw(flow, flow.sent, [this](const Stream&) { m_receiver.OnOwnPicture(m_picture); });
        Draw(flow, flow.received, [this](const Stream& stream) { m_receiver.OnPicture(stream, m_picture); });
    }
    if (m_receiver.WantsShares()) {
        Draw(flow, flow.shared, [this](const Stream& stream) { m_receiver.OnShared(stream, m_picture); });
    }
}

template <class Hand>
void Frames::Draw(const RoomMedia& flow, const std::vector<Stream>& streams, Hand hand) {
    for (const Stream& stream : streams) {
        // Draws in only as many beats of each second as the stream has pictures.
        const auto picturesUntil = [&](uint64_t beats) {
            return beats * stream.frameRate / kFramesOfSoundPerSecond;
        };
        if (picturesUntil(m_beats) == picturesUntil(m_beats + 1)) continue;
        m_picture.Resize(stream.width, stream.height);
        (stream.isShare ? DrawShare : DrawPerson)(m_picture, stream.person.userNo, m_beats * kPeriod);
        if (!m_room.IsOver(flow)) hand(stream);
    }
}

}  // namespace media
