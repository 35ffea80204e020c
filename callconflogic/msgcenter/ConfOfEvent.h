#pragma once

#include <cstdint>

struct OkoMsgData;

/// Whether an event of conference control may be about the conference with this handle. Many name the one
/// that they are about; an answer to what was asked in another one comes too late.
bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle);
/// Whoever has asked hears of it, also when he has left meanwhile.
bool IsAnswer(const OkoMsgData& event);
