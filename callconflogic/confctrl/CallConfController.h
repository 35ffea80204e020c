#pragma once

#include <cstdint>

#include "qvo/capi/media_records.h"

/// Answers small questions about the conference that runs, whichever it is. Logic thread only.
class CallConfController {
public:
    static CallConfController& GetInstance();

    /// The handle for requests that concern no particular conference.
    uint32_t GetConfHandle() const { return 0; }
    /// SDKERR_NOT_IN_CALL_OR_CONF, and a call id of 0, outside a conference.
    int GetCurCallId(uint32_t* callId);
    /// Closes or opens the user's microphone and tells the conference.
    int MuteSelf(uint32_t isMute, uint32_t isSelfOperation);
    /// The application takes everybody's sound, in blocks of so many milliseconds, or no longer.
    static int SetAudioRecordState(uint32_t enable, int32_t duration);
    /// Whether it gets any: the RTC engine has none for it.
    static bool IsSoundHandedOut();
    /// The library tells the servers that the microphone is closed. What is to open it again still does.
    void ReportClosedMic();
    /// The servers hear only now how it is: what he has taken back in the break never reaches them.
    static void ReportMicAfterBreak();
    /// Has conference control tell the others about that. A rejoin repeats it.
    static int ReportAudioRecordState(uint32_t confHandle, bool isOn);

    /// The user waits at the door, or his connection is being restored. What he does with his devices then
    /// counts as soon as he is in.
    static bool IsConfToCome();
    /// So it does while nobody has been asked yet to let him in, and while his conference is being created.
    static bool AreDevicesKept();
    static int KeepDevice(tagQvoDeviceType type, bool isOpen);

private:
    CallConfController() = default;
};
