#pragma once

#include <cstdint>

// How the NMX engine shows remote videos and encodes the local one.

namespace sorvik::nmx {

/// One remote video to receive, and the window that shows it. Each request lists all videos. A video that is
/// not in the list is not received any more.
struct SRTCRemoteView {
    static constexpr uint32_t kMaxViews = 26;

    uintptr_t render;
    uint32_t level;      ///< 0 below 180 lines, 1 from 180, 2 from 360, 3 from 720, 4 from 1080
    const char* userId;  ///< "0" for the participant who speaks
    uint32_t reserved2;
    uint32_t minResolution;
    uint32_t isAux;
    uint32_t decFrameRate;
    uint32_t isCombined;  ///< drawn into a window together with other videos, at these coordinates
    uint32_t combineCoordinates[6];
    uint32_t decWidth;
    uint32_t reserved1;
    uint32_t displayMode;
    uint32_t reserved3;
    bool isMultiPicture;
    bool isCameraOpen;
};

/// How a picture fills its window, as the engine numbers it.
struct SRTCRenderParam {
    uint32_t wndType;  ///< 0 remote, 1 local
    uint32_t displayType;
    uint32_t rotation;
    uint32_t mirrorType;
    uint32_t orientation;
    uint32_t renderMode;
    uint32_t renderFrameRate;
};

struct SRTCCaptureParam {
    uint32_t captureIndex;
    uint32_t captureRotation;
    uint32_t userRotation;
};

struct SRTCEncodeLevel {
    static constexpr uint32_t kMaxLevels = 5;

    uint32_t level;
    uint32_t reserved1[7];
};
static_assert(sizeof(SRTCEncodeLevel) == 32);

struct SRTCLocalRecordParam {
    uint32_t enable;
    uint32_t width;
    uint32_t height;
    uint32_t value1;
    uint32_t value2;
    uint32_t value3;
};
static_assert(sizeof(SRTCLocalRecordParam) == 24);

struct SRTCAlgoInfo {
    uint32_t mask;
    char name[64];
    char version[64];
};

}  // namespace sorvik::nmx
