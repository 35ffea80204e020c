#pragma once

#include <cstdint>

struct OkoMsgData;

/// Remembers the handle of a conference. Has to be called when the conference calls the user, when the
/// servers answer a join, and when the user leaves or refuses the conference.
void NoteConf(uint32_t confHandle);
/// Called when the user has left the conference and all its breakout conferences.
void NoteEndOfStay();
/// Whether an event of conference control may be about the conference with this handle. Many events name
/// their conference. Returns false if that is another conference whose handle is known. Logic thread only.
bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle);
/// Whether this handle may belong to the user's current stay. The handle before a break belongs to it too,
/// and so do those of the main conference and its breakout conferences.
bool IsOfThisStay(uint32_t confHandle);
/// Whether the event has a parameter for the handle of its conference.
bool NamesItsConf(uint32_t event);
/// The operation of conference control that the event answers, without oko_confctrl_. Empty for a
/// notification.
const char* RequestOf(uint32_t event);
/// Whether the event answers a request.
bool IsAnswer(const OkoMsgData& event);
/// Whether the application should be told of this answer. It should, unless the user is in another conference
/// than the one in which the request was made. For answers that name no conference, ConfRequests decides
/// this.
bool IsAnswerToTell(const OkoMsgData& event);
