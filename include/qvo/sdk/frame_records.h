#pragma once

// Pictures and sound that the library hands to the application, and packets that it may encrypt.

#include "qvo/types.h"

namespace QVOSDK {

/// A piece of sound, 16 bits a sample. The data is valid during the call only.
struct tagAudioFrameData {
    uint32_t frameType;
    uint32_t samplesPerChannel;
    uint32_t sampleRate;
    uint32_t bytesPerSample;
    uint32_t channels;
    unsigned char* data;
    uint32_t dataLen;
    uint32_t bufferLen;
};

/// A picture. The data is valid during the call only.
struct tagVideoFrameData {
    uint32_t format;
    uint32_t width;
    uint32_t height;
    unsigned char* data;
    uint32_t dataLen;
    uint32_t rotation;
};

/// A media packet to encrypt or decrypt in place.
struct tagMediaFrameBuffer {
    unsigned char* data;
    uint32_t dataSize;    ///< bytes in use; set it to the length of the result
    uint32_t bufferSize;  ///< bytes available
};

/// A library with four functions that encrypt and decrypt media; each takes a tagMediaFrameBuffer*.
struct tagE2EEConfig {
    uint32_t enable;
    char libName[256];  ///< the first one that could be loaded serves until the process ends
    char audioEncrtptFuncName[128];
    char audioDecrtptFuncName[128];
    char videoEncrtptFuncName[128];
    char videoDecrtptFuncName[128];
};

/// Asks for the conference's mixed sound.
struct tagRawAudioFrameSubscribeInfo {
    uint32_t enable;
    int32_t period;  ///< milliseconds a piece: 10, or 50 and more
};

static_assert(sizeof(tagE2EEConfig) == 772);

}  // namespace QVOSDK
