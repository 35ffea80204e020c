#pragma once

#include <mutex>

#include "media/pictures.h"
#include "media/pulse.h"
#include "media/room.h"

namespace media {

/// Sound at one point of its way through the engine.
enum class Tone {
    Microphone,  ///< as it comes in
    Processed,   ///< the same after the engine's own processing
    Record,      ///< the same as it is sent: silence while the user is mute
    Playback,    ///< the sound of the other participants
    Mixed,       ///< Record and Playback together
};

/// The observers of an engine. Called on the media thread, with no lock held. They may change frames in
/// place.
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

/// Makes the pictures and sounds of a room, as long as there is an observer for them. Any thread.
class Frames {
public:
    Frames(Room& room, FrameReceiver& receiver);
    /// Ends the media thread.
    ~Frames();

    /// To be called when there may be something to do: after a new observer, room or preview.
    void Wake();
    /// Shows one picture in place of the camera's. The camera makes none while OwnSide::isExternal is set.
    void ShowOwn(Picture picture);
    void SetSampleRate(uint32_t sampleRate) { m_sampleRate = sampleRate; }

private:
    void Beat();
    void Play(const RoomMedia& flow);
    void Show(const RoomMedia& flow);
    template <class Hand>
    void Draw(const RoomMedia& flow, const std::vector<Stream>& streams, Hand hand);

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
