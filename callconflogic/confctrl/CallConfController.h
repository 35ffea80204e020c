#pragma once

#include <cstdint>

#include "qvo/capi/media_records.h"

/// Small questions and requests about the current conference. Logic thread only.
class CallConfController {
public:
    static CallConfController& GetInstance();

    /// The handle for requests that concern no particular conference.
    uint32_t GetConfHandle() const { return 0; }
    /// Outside a conference it returns SDKERR_NOT_IN_CALL_OR_CONF and sets the call id to 0.
    int GetCurCallId(uint32_t* callId);
    /// Closes or opens the user's microphone and tells the conference.
    int MuteSelf(uint32_t isMute, uint32_t isSelfOperation);
    /// Starts or stops handing the sound of all participants to the application, in blocks of `duration`
    /// milliseconds.
    static int SetAudioRecordState(uint32_t enable, int32_t duration);
    /// Whether the application gets this sound. The RTC engine does not provide it.
    static bool IsSoundGivenToApplication();
    /// Tells the servers that the microphone is closed. Unlike MuteSelf, this does not change whether it
    /// opens again later, for example after a phone call.
    void ReportClosedMic();
    /// Tells the servers after a break whether the microphone is open. The user may have switched it during
    /// the break.
    static void ReportMicAfterBreak();
    /// Makes conference control tell the other participants whether the application gets the sound. Reported
    /// again after each rejoin.
    static int ReportAudioRecordState(uint32_t confHandle, bool isOn);

    /// Whether the user is joining, in the waiting room, or rejoining. If the user switches a device during
    /// that time, the change takes effect when the user is in the conference.
    static bool IsConfExpected();
    /// Like IsConfExpected, but also true before the servers have been asked, and while a conference is being
    /// created.
    static bool AreDeviceChangesDeferred();
    static int KeepDeviceWish(tagQvoDeviceType type, bool isOpen);

private:
    CallConfController() = default;
};
