#pragma once

#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "oko_commonlib/person_ids.h"
#include "people/SortedContainer.h"
#include "qvo/capi/member_records.h"

// Questions about the participants of the conference. Logic thread only.

// These return false and leave the record as it is if the userId is unknown.
/// Also for a participant who has left. The camera's state is that of the connection which CameraIdOf
/// returns.
bool GetMemberOrAudienceInfo(uint32_t userId, tagQvoMemberInfo* member);
/// The servers do not tell whether a camera in the audience is open, but its pictures do while the
/// application watches them.
bool IsCameraSeen(const tagQvoAudienceInfo& listener);
bool GetWaitingMemberInfo(uint32_t userId, tagQvoWaitingInfo* member);
/// The connection whose video the windows show. That is the one in the list, unless a participant seems to
/// have rejoined with a closed camera: it may be a second computer, so the earlier video stays until that is
/// clear.
EngineId CameraIdOf(uint32_t userId);
std::string GetMemberNameByUserId(uint32_t userId);  ///< empty if unknown
/// The first participant other than the user. If the list of videos is not empty, only participants in that
/// list count, even if it contains only the user. All zero if there is none.
tagQvoMemberInfo CopyMemberInfo();
/// The user and the participants: first those with video, then the others.
std::vector<const tagQvoMemberInfo*> GetMembersInConf();
const SharingParticipant& GetSharingParticipantParam();
/// Whether another participant has a share that would end if the user shared something. `boardSharer` is
/// marked for a whiteboard alone, which would go on.
bool IsShareOfOtherShown(uint32_t boardSharer = 0);

/// Sets the flags of the numbers in a list such as "7,23". Clients report their capabilities in this form.
void ParseIndexListToFlags(std::string_view text, std::bitset<1024>& flags);
