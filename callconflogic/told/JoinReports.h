#pragma once

#include <cstdint>

struct ConfInfoRecord;
struct tagQvoConflictConfInfo;
struct tagQvoSignatureInfo;

namespace qvoconflogic {

// Reports about a join. JoinOutcome decides whether they are made, and what follows from them.

/// Reports the state of the conference before TellJoined reports the success.
void TellConfOnJoining(const ConfInfoRecord& conf);
/// Whether the media server can replace the user's background: 0 when it can.
void TellCloudBackground(uint32_t vrbkType);
void TellJoined(const ConfInfoRecord& conf);
/// Reports that the user is in the waiting room or waits for the host.
void TellWaitingOutcome(const tagQvoSignatureInfo& joinResult);

/// Reports what the application has missed, when it registers callback objects during a conference.
void TellWhatWasMissed();
/// Report the present states of devices and shares to a new callback object. Outside of a conference, nothing
/// is reported, and they return false.
bool RepeatDevices();
bool RepeatShares();

/// Forgets the state of the failed join. A user who waits for the host goes on waiting.
void ForgetFailedJoin();
/// Reports that the join has failed. With `isEnd`, the application knows of the conference already and is
/// told that it has ended.
void TellNotJoined(int result, const char* message, const tagQvoConflictConfInfo* conflict, bool isEnd);
/// Reports that a breakout conference has refused the user, who is led back to the main conference.
void TellBreakoutRefused(int result);

}  // namespace qvoconflogic
