#pragma once

#include <cstdint>

struct ConfInfoRecord;
struct tagQvoConflictConfInfo;
struct tagQvoSignatureInfo;

namespace qvoconflogic {

// What the application hears of a join. JoinOutcome knows whether it is to be told, and what follows from it.

/// How the conference is, ahead of the success itself.
void TellConfOnJoining(const ConfInfoRecord& conf);
/// Whether the media server can replace the user's background: 0 when it can.
void TellCloudBackground(uint32_t vrbkType);
void TellJoined(const ConfInfoRecord& conf);
/// The user waits, and there is no conference yet.
void TellAtTheDoor(const tagQvoSignatureInfo& joinResult);

/// To an application that registers in the middle of a conference, or has been away meanwhile.
void TellWhatWasMissed();

/// Whoever waits for a host goes on waiting.
void ForgetFailedJoin();
/// As an end, when the application has heard of the conference already.
void TellNotJoined(int result, const char* message, const tagQvoConflictConfInfo* conflict, bool isEnd);
/// The user goes back to the main conference.
void TellBreakoutRefused(int result);

}  // namespace qvoconflogic
