#pragma once

#include <cstdint>

/// Reports what happens in the meeting as short JSON texts, for applications that pass them on: see
/// IQvoPrivateConfStateNotifyCallback::OnConfEventInfoNotify. Logic thread only.
class ConfEventNotifier {
public:
    /// Lives while the first state of a conference is reported. If the application knew another meeting
    /// before, the end of that meeting's states is not reported.
    class FirstStates {
    public:
        explicit FirstStates(bool isOtherMeeting);
        ~FirstStates();
        FirstStates(const FirstStates&) = delete;
        FirstStates& operator=(const FirstStates&) = delete;
    };

    // Sound and video; what the host did, and what the user did
    static void NotifyMuteAllState(uint32_t isMuted);
    static void NotifyMuteAllByHost(int failure, uint32_t isMuted);
    static void NotifyMutedByHost(uint32_t isMuted);
    static void NotifyVideoOffByHost(uint32_t isOpen);
    static void NotifyMicMuteState(uint32_t isMute);
    static void NotifyVideoState(uint32_t isOpen);
    static void NotifyAudioNone(uint32_t state);

    // The meeting
    static void NotifyWaitingState(uint32_t joinStatus);
    static void NotifyLockState(uint32_t isLocked);
    static void NotifyHostChange(uint32_t selfRole);
    static void NotifyInterpretationState(uint32_t isOpened);
    static void NotifyRejoin();

    // Recording, live streaming and captions
    static void NotifyCloudRecordState(uint32_t state);
    static void NotifyCloudRecordResult(int failure, uint32_t isStart);
    static void NotifyLocalRecordState(uint32_t state);
    static void NotifyLocalRecordStop(uint32_t reason);
    static void NotifyCloudLiveState(uint32_t state);
    static void NotifyLiveStream(int failure, uint32_t operation);
    static void NotifyCaptions(int failure, uint32_t isOpen);
};
