#pragma once

#include <cstdint>

struct OkoMsgData;

/// There is a conference with this handle: it calls the user, a join of it was answered, or it was left or
/// turned down.
void NoteConf(uint32_t confHandle);
/// The user has left, also the breakout conferences around him.
void NoteEndOfStay();
/// Whether an event of conference control may be about the conference with this handle. Many name the one
/// that they are about; what names another one that is known is not. Logic thread only.
bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle);
/// Whether the conference with this handle may be where the user is, or was before a break or a group.
bool IsOfThisStay(uint32_t confHandle);
/// Whether the event has a parameter for the handle of its conference.
bool NamesItsConf(uint32_t event);
/// The operation of conference control that the event answers, without oko_confctrl_. Empty for a
/// notification.
const char* RequestOf(uint32_t event);
bool IsAnswer(const OkoMsgData& event);
/// Whether the event is an answer that the application should hear. The user may have left the conference
/// where the request was made, but may not be in another one. ConfRequests sees to answers that name no
/// conference.
bool IsAnswerToTell(const OkoMsgData& event);
