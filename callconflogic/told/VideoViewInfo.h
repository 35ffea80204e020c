#pragma once

#include <cstdint>
#include <string>

#include "util/MediaRecords.h"

/// A video window of the application, and what is drawn around its picture.
struct SvcVideoViewInfo : SvcBindDecoderInfo {
    uint32_t viewType = 2;  ///< 0 the user's own video, 1 the large window, 2 a small one
    std::string name;
    uint32_t isMute = 0;
    uint32_t isHandup = 0;
    uint32_t netQualityLevel = 4;  ///< 4 when nothing is known
    uint32_t processCircle = 0;
    uint32_t streamType = 0;  ///< a QVOSDK::StreamType
    int32_t cameraState = 0;
    int32_t audioState = 0;
    uint32_t viewPriority = 0;
    uint32_t telCallState = 0;
};
