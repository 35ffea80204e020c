#pragma once

#include <cstdint>
#include <vector>

#include "confctrl/request.h"

namespace confctrl {

/// The entries of a request's list, which may have none.
template <class Entry>
std::vector<Entry> Entries(const Entry* entries, uint32_t count) {
    return entries ? std::vector<Entry>(entries, entries + count) : std::vector<Entry>();
}

/// Calls `f` for everybody inside, the audience included.
template <class F>
void ForAll(const Meeting& conf, F f) {
    for (const auto& [handle, member] : conf.members) {
        if (member->place == sim::Place::Inside) f(*member);
    }
}

/// Calls `f` for those who decide: the host and the co-hosts.
template <class F>
void ForHosts(const Meeting& conf, F f) {
    ForAll(conf, [&](Member& member) {
        if (member.IsHost() || member.record.isCohost) f(member);
    });
}

/// Somebody whom a conference calls, as a request describes her.
void Invite(Access& world, Meeting& conf, const tagCONFCTRL_S_ATTENDEE& attendee);

/// The conference is over for the user alone.
void TellEnd(Member& user, uint32_t result, const std::string& reason, int32_t endType = -1);

/// What somebody's client has reported of the own network, and all that is poor by now.
void TellNetworkOf(const Member& person, Member& to);
void TellPoorNetworks(Member& to);

/// What may not be written in the chat.
void TellSensitiveWords(Member& member);

/// Lets somebody in from the waiting room. The user has to join again and is told so.
void LetIn(Access& world, Member& member, bool isAll);

}  // namespace confctrl
