#pragma once

namespace sorvik::nmx {
struct SRTCAudioFrame;
}
struct tagQvoSubtitleInfoEx;

/// A digital human who interprets in the user's place. Logic thread only.
class DigitalHumanMgr {
public:
    void EndTask();                           ///< the user no longer interprets
    void HandleInterpreterBindAvaTrixRoom();  ///< he speaks another language now
    void SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx& subtitle);  ///< somebody has said this
    void LeaveConf();
    void HandleMicOrSpkMuteChanged();

    // What the conference and the user say, whether he listens or not. Threads of the media engine.
    static void PlaybackAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame);
    static void RecordAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame);
};
