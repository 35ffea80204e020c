#pragma once

#include "confctrl/request.h"

namespace confctrl {

/// Adds the languages of subtitles and interpretation, as arrays of an event.
void PutLanguages(tagCONFCTRL_S_CONF_STATUS& status, const Meeting& conf);

/// What it takes to join the room of one language.
tagCONFCTRL_S_LANGUAGE_ROOM_INFO LanguageRoom(const Member& member, uint32_t channel);

/// An interpreter who has confirmed the task starts in the rooms of both languages, and listens to the main
/// room. This also happens after a rejoin.
void TellInterpreterRooms(Member& member);

/// Tells a participant into which languages an interpreter speaks now.
void TellInterpreters(sim::Member& member);

/// The assistant joins, for all participants.
void InviteAssistant(Scene& at);
/// Tells a participant who joins the state of the assistant.
void TellAssistant(sim::Member& user);

}  // namespace confctrl
