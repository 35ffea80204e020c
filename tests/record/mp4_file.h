#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "confctrl/record/YuvUtil.h"

/// What a player gets from an MP4 file.
struct Mp4File {
    /// Decodes the whole file. If it is not an MP4 file, there are no streams.
    explicit Mp4File(const std::string& path);

    struct Picture {
        double time;  ///< seconds
        I420Picture picture;

        uint8_t LumaAt(uint32_t x, uint32_t y) const { return picture.View().y[y * width + x]; }
        uint32_t width;
        uint32_t height;
    };

    bool hasVideo = false;
    bool hasAudio = false;
    double duration = 0;      ///< in seconds, as the file says
    std::string colourSpace;  ///< as the file says
    std::vector<Picture> pictures;
    uint32_t sampleRate = 0;
    std::vector<float> sound;

    double SoundSeconds() const { return sampleRate ? static_cast<double>(sound.size()) / sampleRate : 0; }
    /// The pitch of the sound in its middle, in hertz.
    double Pitch() const;
    double Loudness() const;  ///< the mean of the samples' absolute values
};

/// One channel of a sine tone.
std::vector<int16_t> Tone(double hertz, uint32_t sampleRate, uint32_t first, uint32_t count);
