#pragma once

#include "confctrl/request.h"

namespace confctrl {

/// Languages of subtitles and interpretation, as arrays of an event.
void PutLanguages(tagCONFCTRL_S_CONF_STATUS& status, const Meeting& conf);

/// The way into the room of one language.
tagCONFCTRL_S_LANGUAGE_ROOM_INFO LanguageRoom(const Member& member, uint32_t channel);

/// Whoever has confirmed that he interprets begins in both of his rooms, and hears the main one. Also when he
/// comes back.
void LeadInterpreter(Member& member);

/// Into which languages somebody interprets just now.
void TellInterpreters(sim::Member& member);

/// The assistant comes, for everybody.
void InviteAssistant(Scene& at);
/// The assistant's state, to somebody who comes.
void TellAssistant(sim::Member& user);

}  // namespace confctrl
