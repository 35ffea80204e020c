#pragma once

struct tagQvoMobileRemoteViewHandleInfo;

/// Hands out the numbers of the streams that carry remote videos. Logic thread only.
class SsrcManager {
public:
    static void ClearUsedSsrc();
    /// The windows that a mobile device shows videos in.
    static void SetMobileSsrcConfig(const tagQvoMobileRemoteViewHandleInfo& info);
};
