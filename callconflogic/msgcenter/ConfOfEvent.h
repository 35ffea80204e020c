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
/// Whether the event has a parameter for the handle of its conference.
bool NamesItsConf(uint32_t event);
/// The operation of conference control that the event answers, without oko_confctrl_. Empty for a
/// notification.
const char* RequestOf(uint32_t event);
/// Whether the event answers a request.
bool IsAnswer(const OkoMsgData& event);
/// Whether the event is an answer that the application should hear. The user may have left the conference
/// where the request was made, but may not be in another one. ConfRequests sees to answers that name no
/// conference.
bool IsAnswerToTell(const OkoMsgData& event);
