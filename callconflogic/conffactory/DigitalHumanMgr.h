#pragma once

struct tagQvoSubtitleInfoEx;

/// A digital human who interprets in the user's place. Logic thread only.
class DigitalHumanMgr {
public:
    void EndTask();                           ///< the user no longer interprets
    void HandleInterpreterBindAvaTrixRoom();  ///< he speaks another language now
    void SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx& subtitle);  ///< somebody has said this
    void LeaveConf();
    void HandleMicOrSpkMuteChanged();
};
