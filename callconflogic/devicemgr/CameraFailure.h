#pragma once

/// The open camera gives no pictures, because another program uses it or it is broken. The others are told
/// that it is closed until it works. Logic thread only.
struct CameraFailure {
    bool isOn = false;

    static CameraFailure& Get() {
        static CameraFailure failure;
        return failure;
    }
};
