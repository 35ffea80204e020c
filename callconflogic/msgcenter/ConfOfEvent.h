#pragma once

#include <cstdint>

struct OkoMsgData;

/// The servers have answered a join of the conference with this handle.
void NoteConf(uint32_t confHandle);
/// Whether an event of conference control may be about the conference with this handle. Many name the one
/// that they are about; what comes for another one that was joined comes too late. Logic thread only.
bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle);
/// Whoever has asked hears of it, also when he has left meanwhile.
bool IsAnswer(const OkoMsgData& event);
