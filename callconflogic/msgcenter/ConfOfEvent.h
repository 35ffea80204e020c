#pragma once

#include <cstdint>

struct OkoMsgData;

/// Notes the handle of a conference when it calls the user, when a join of it is answered, and when it is
/// left or rejected.
void NoteConf(uint32_t confHandle);
/// Called when the user has left the conference and all its breakout conferences.
void NoteEndOfStay();
/// Whether an event of conference control may be about the conference with this handle. Many events name
/// their conference; this returns false when that is another known one. Logic thread only.
bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle);
/// Whether this may be the conference of the user's current stay: also the handle before a break, or that of
/// the main or a breakout conference.
bool IsOfThisStay(uint32_t confHandle);
/// Whether the event answers a request. Such an answer is reported even when the user has left in the
/// meantime.
bool IsAnswer(const OkoMsgData& event);
