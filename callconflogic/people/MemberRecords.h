#pragma once

#include <string>

#include "oko_confctrl/participant_records.h"
#include "oko_confctrl/status_records.h"
#include "people/ConfInfoRecord.h"
#include "qvo/capi/member_records.h"

// The people and the state of a conference as conference control reports them, in the library's own records.
// Texts that do not fit are left out and logged. Logic thread only.

/// Without userId, capabilities and confServerType, which the member manager fills in.
tagQvoMemberInfo ToLocal(const tagCONFCTRL_S_PARTICIPANT& participant);
tagQvoAudienceInfo ToLocal(const tagCONFCTRL_S_AUDIENCE& audience);  ///< without userId
tagQvoWaitingInfo ToLocal(const tagCONFCTRL_S_WAITING& waiting);     ///< without userId
/// The first two. Who is unknown counts, but is all zero.
tagQvoSpeakerInfoList ToLocal(const tagCONFCTRL_S_SPEAKER_LIST& speakers);
/// Without its texts, which are not for everybody.
tagQvoSubtitleInfo ToLocal(const tagCONFCTRL_S_SUBTITLE& subtitle);

/// What names a person in breakout conferences: his number, or without an account what else is known of him.
template <class Record>
std::string BreakoutKeyOf(const char* number, const Record& person) {
    const char* name = *number ? number : *person.userUuid ? person.userUuid : person.name;
    return std::string(name) + '\n' + person.userAgent;
}

/// What the server does not know stays as it is.
void UpdateStatus(ConfStatus& status, const tagCONFCTRL_S_CONF_STATUS& reported);

/// One of the audience in the form of a participant.
void CopyAudienceToParticipant(tagQvoMemberInfo& member, const tagQvoAudienceInfo& audience);
