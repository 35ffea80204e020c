#pragma once

#include <mutex>

#include "media/pictures.h"
#include "media/pulse.h"
#include "media/room.h"

namespace media {

/// Sound at a point of its way through the engine.
enum class Tone {
    Microphone,  ///< as it comes in
    Processed,   ///< the same after the engine's own processing
    Record,      ///< the same as it is sent: silence while the user is mute
    Playback,    ///< of the others
    Mixed,       ///< the last two together
};

/// An engine's observers. Called on the media thread, with no lock held; frames may be changed in place.
class FrameReceiver {
public:
    virtual bool HasObserver() = 0;
    virtual bool Wants(Tone tone) = 0;
    virtual void OnSound(Tone tone, Samples& samples, uint32_t sampleRate) = 0;
    virtual bool WantsPictures() = 0;
    virtual void OnOwnPicture(Picture& picture) = 0;
    virtual void OnPicture(const Stream& stream, Picture& picture) = 0;
    virtual bool WantsShares() { return false; }
    virtual void OnShared(const Stream&, Picture&) {}

protected:
    ~FrameReceiver() = default;
};

/// Draws and plays what happens in a room, as long as somebody looks or listens. Any thread.
class Frames {
public:
    Frames(Room& room, FrameReceiver& receiver);
    /// Ends the media thread.
    ~Frames();

    /// To be called when there may be something to do: an observer, a room or a preview is new.
    void Wake();
    /// One picture in place of the camera's, which draws none while OwnSide::isExternal.
    void ShowOwn(Picture picture);
    void SetSampleRate(uint32_t sampleRate) { m_sampleRate = sampleRate; }

private:
    void Beat();
    void Play(const Flow& flow);
    void Show(const Flow& flow);
    template <class Hand>
    void Draw(const Flow& flow, const std::vector<Stream>& streams, Hand hand);

    Room& m_room;
    FrameReceiver& m_receiver;
    std::atomic<uint32_t> m_sampleRate{48000};

    std::mutex m_mutex;
    bool m_isRunning = false;

    // On the media thread.
    uint64_t m_beats = 0;
    Picture m_picture;

    Pulse m_pulse{m_thread, [this] { Beat(); }};
    sim::EventThread m_thread{"media"};  // ends first
};

}  // namespace media
