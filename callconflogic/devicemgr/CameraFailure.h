#pragma once

/// Whether the open camera gives no pictures, because another program uses it or it is broken. Participants
/// are told that the camera is closed until it works. Logic thread only.
struct CameraFailure {
    bool isOn = false;

    static CameraFailure& Get() {
        static CameraFailure failure;
        return failure;
    }
};
