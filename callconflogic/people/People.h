#pragma once

#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "people/SortedContainer.h"
#include "qvo/capi/member_records.h"

// What others may want to know of the people in the conference, by userId. Logic thread only.

// These leave the record as it is when there is nobody with this userId.
bool GetMemberOrAudienceInfo(uint32_t userId, tagQvoMemberInfo* member);  ///< also of who has left
bool GetWaitingMemberInfo(uint32_t userId, tagQvoWaitingInfo* member);
std::string GetMemberNameByUserId(uint32_t userId);  ///< empty for nobody
/// The first one but the user; all zero when there is nobody else.
tagQvoMemberInfo CopyMemberInfo();
/// Those with video, then the others.
std::vector<const tagQvoMemberInfo*> GetMembersInConf();
const SharingParticipant& GetSharingParticipantParam();

/// Which numbers stand in a list such as "7,23", the form of a client's capabilities.
void ParseIndexListToFlags(std::string_view text, std::bitset<1024>& flags);
