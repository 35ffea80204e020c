#pragma once

#include <cstdint>
#include <vector>

#include "confctrl/request.h"

namespace confctrl {

/// The entries of a request's list. The list may be null.
template <class Entry>
std::vector<Entry> Entries(const Entry* entries, uint32_t count) {
    return entries ? std::vector<Entry>(entries, entries + count) : std::vector<Entry>();
}

/// Calls `f` for all participants in the conference, including the audience.
template <class F>
void ForAll(const Meeting& conf, F f) {
    for (const auto& [handle, member] : conf.members) {
        if (member->place == sim::Place::Inside) f(*member);
    }
}

/// Calls `f` for the host and the co-hosts.
template <class F>
void ForHosts(const Meeting& conf, F f) {
    ForAll(conf, [&](Member& member) {
        if (member.IsHost() || member.record.isCohost) f(member);
    });
}

/// The conference calls a participant, whom the request describes.
void Invite(Access& world, Meeting& conf, const tagCONFCTRL_S_ATTENDEE& attendee);

/// Tells this user that the conference has ended. It may go on for the others.
void TellEnd(Member& user, uint32_t result, const std::string& reason, int32_t endType = -1);

/// The first function tells a participant what the client of `person` has reported about its network. The
/// second one does this for all participants whose network is poor at present.
void TellNetworkOf(const Member& person, Member& to);
void TellPoorNetworks(Member& to);

/// Tells a participant which words may not be written in the chat.
void TellSensitiveWords(Member& member);

/// Lets a participant in from the waiting room. The user is told to join again.
void LetIn(Access& world, Member& member, bool isAll);

}  // namespace confctrl
