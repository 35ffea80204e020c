#pragma once

/// Hands out the numbers of the streams that carry remote videos. Logic thread only.
class SsrcManager {
public:
    static void ClearUsedSsrc();
};
