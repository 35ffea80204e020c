#pragma once

/// Reports from time to time how much memory a conference takes. Logic thread only.
class MemoryDetect {
public:
    MemoryDetect();
    ~MemoryDetect();

    void StartDetectTimer();
};
