#pragma once

// Sound and pictures that the library delivers to the application, and media packets that the application
// encrypts.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

namespace QVOSDK {

/// A picture. The data is valid only during the call.
struct tagVideoFrameData {
    uint32_t format;
    uint32_t width;
    uint32_t height;
    unsigned char* data;
    uint32_t dataLen;
    uint32_t rotation;
};

/// A media packet that is encrypted or decrypted in place.
struct tagMediaFrameBuffer {
    unsigned char* data;
    uint32_t dataSize;    ///< the packet's length; set it to the length of the result
    uint32_t bufferSize;  ///< the size of the buffer
};

/// A library with four functions that encrypt and decrypt media. The argument of each is a
/// tagMediaFrameBuffer*.
struct tagE2EEConfig {
    uint32_t enable;
    char libName[256];  ///< the first library that could be loaded is used until the process ends
    char audioEncrtptFuncName[128];
    char audioDecrtptFuncName[128];
    char videoEncrtptFuncName[128];
    char videoDecrtptFuncName[128];
};

/// A request for the conference's mixed sound.
struct tagRawAudioFrameSubscribeInfo {
    uint32_t enable;
    int32_t period;  ///< the length of a piece in milliseconds: 10, or 50 and more
};

static_assert(sizeof(tagE2EEConfig) == 772);

}  // namespace QVOSDK
