#pragma once

// Marks in the sound that the user hears, by which a leak can be traced. Logic thread only.

/// The host wants the conference's sound marked, or does not want that any more. The company may want it in
/// all conferences (CFG_DATA_GUARD_AUDIO); then the marks stay.
void MarkSound(bool isWantedByHost);
/// Called for each new media room, because the engine marks nothing there until it is told.
void MarkSoundAgain();
