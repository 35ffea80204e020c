#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "confctrl/record/YuvUtil.h"

/// What a player makes of an MP4 file.
struct Mp4File {
    /// Decodes the whole file. Without streams when it is none.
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
    double duration = 0;      ///< seconds, as the file itself tells
    std::string colourSpace;  ///< in the same way
    std::vector<Picture> pictures;
    uint32_t sampleRate = 0;
    std::vector<float> sound;

    double SoundSeconds() const { return sampleRate ? static_cast<double>(sound.size()) / sampleRate : 0; }
    /// The pitch of the sound in its middle, in hertz.
    double Pitch() const;
    double Loudness() const;  ///< the mean of the samples without their signs
};

/// One channel of a sine.
std::vector<int16_t> Tone(double hertz, uint32_t sampleRate, uint32_t first, uint32_t count);
