#pragma once

#include <string>

#include "oko_confctrl/participant_records.h"
#include "oko_confctrl/status_records.h"
#include "people/ConfInfoRecord.h"
#include "qvo/capi/member_records.h"

// Converts the participants and the state of a conference from conference control's records to the library's
// own. Texts that do not fit are left out and logged. Logic thread only.

/// Without userId, capabilities and confServerType, which the member manager fills in.
tagQvoMemberInfo ToLocal(const tagCONFCTRL_S_PARTICIPANT& participant);
tagQvoAudienceInfo ToLocal(const tagCONFCTRL_S_AUDIENCE& audience);  ///< without userId
tagQvoWaitingInfo ToLocal(const tagCONFCTRL_S_WAITING& waiting);     ///< without userId
/// The first two speakers. The entry of an unknown participant is all zero.
tagQvoSpeakerInfoList ToLocal(const tagCONFCTRL_S_SPEAKER_LIST& speakers);
/// Without the texts: ConfSpeakers adds them.
tagQvoSubtitleInfo ToLocal(const tagCONFCTRL_S_SUBTITLE& subtitle);

/// The key of a participant in the lists of breakout conferences: the number and the user agent. If there is
/// no number, `userUuid` takes its place, or else the name.
template <class Record>
std::string BreakoutKeyOf(const char* number, const Record& person) {
    const char* name = *number ? number : *person.userUuid ? person.userUuid : person.name;
    return std::string(name) + '\n' + person.userAgent;
}

/// Values that the servers do not report stay as they are.
void UpdateStatus(ConfStatus& status, const tagCONFCTRL_S_CONF_STATUS& reported);

/// Fills in the participant's record for a member of the audience.
void CopyAudienceToParticipant(tagQvoMemberInfo& member, const tagQvoAudienceInfo& audience);
