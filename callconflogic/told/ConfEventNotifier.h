#pragma once

#include <cstdint>

/// Tells applications that hand them on what happens in the meeting: each event is a short JSON text for
/// IQvoPrivateConfStateNotifyCallback::OnConfEventInfoNotify. Logic thread only.
class ConfEventNotifier {
public:
    /// While one lives, no state of the meeting is told as ended: what the application heard before was
    /// another meeting's.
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
