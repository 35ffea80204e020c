/*
 * Answers queries about members, audience, waiting people, breakout conferences and user ids as if
 * the conference were empty, with empty strings and lists, zeros, false or null. Parameters are
 * unnamed and unread, so an answer doesn't depend on the id asked for or on earlier calls. Changes
 * are not recorded: those with a result report failure, and the others return without effect. The
 * only objects that live on between calls are the function-local statics behind the functions that
 * return references.
 */
#include "confctrl/ConfMemberManager.h"
#include "confctrl/ParticipantUserHelper.h"
#include "confctrl/PingUtils.h"
#include "confctrl/SortedContainer.h"
#include "confctrl/SsrcManager.h"
#include "util/Pending.h"

// Nobody is there.

// clang-format off
QVO_PENDING PingUtils& PingUtils::GetInstance() { static auto& instance = *new PingUtils; return instance; }
QVO_PENDING bool PingUtils::StartPingCloudAndSBCAddr(Scene) { return false; }
QVO_PENDING bool PingUtils::StartPingForFailedCreation(const tagQvoCreateConfInfo&) { return false; }

// The conference reference is not stored by this body, so nothing defined here reaches back into
// the conference.
QVO_PENDING ConfMemberManager::ConfMemberManager(IConference&) {}
QVO_PENDING ConfMemberManager::~ConfMemberManager() {}
QVO_PENDING void ConfMemberManager::Close() {}
// A reference is returned, so the empty list must outlive the call, hence the static. All managers
// share that one object, and its address stays the same between calls.
QVO_PENDING const tagQvoSpeakerInfoList& ConfMemberManager::GetSpeakerList() const { static tagQvoSpeakerInfoList none{}; return none; }
// Callers get a value-initialised record rather than null, so they have to tell "nobody is
// sharing" from its contents.
QVO_PENDING const tagQvoMemberInfo& ConfMemberManager::GetSharingParticipantParam() const { static tagQvoMemberInfo none{}; return none; }
QVO_PENDING std::vector<const tagQvoMemberInfo*> ConfMemberManager::GetMembersInConf() { return {}; }
QVO_PENDING void ConfMemberManager::ClearMembers() {}
QVO_PENDING void ConfMemberManager::ClearAll() {}
QVO_PENDING uint32_t ConfMemberManager::GetSubscribeConfFlag() { return 0; }
QVO_PENDING std::string ConfMemberManager::GetMainConfId() { return {}; }
QVO_PENDING void ConfMemberManager::ClearMainConfId() {}

QVO_PENDING std::string ConfMemberManager::GetMemberNameByUserId(uint32_t) { return {}; }
QVO_PENDING std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> ConfMemberManager::GetDynamicBreakoutConfAttendeesList() { return {}; }
QVO_PENDING std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> ConfMemberManager::GetAttendeesListBeforeBreakoutConf() { return {}; }
QVO_PENDING std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> ConfMemberManager::GetAllBreakoutAttendeesInfo() { return {}; }
QVO_PENDING std::vector<QVOSDK::tagBreakoutSubConfInfo> ConfMemberManager::GetSubConfListBeforeBreakoutConf() { return {}; }
QVO_PENDING std::vector<QVOSDK::tagBreakoutSubConfInfo> ConfMemberManager::GetDynamicBreakoutSubcofList() { return {}; }
QVO_PENDING QVOSDK::tagBasicConfInfoInBreakoutConf ConfMemberManager::GetBreakoutConfInfo() { return {}; }
QVO_PENDING QVOSDK::tagBreakoutConfBasicSetting ConfMemberManager::GetBreakoutConfSetting() { return {}; }

// False tells the caller that the member was not stored. A Find for the same member afterwards
// gives null, and Size stays 0.
QVO_PENDING bool SortMemberMap::Add(const tagQvoMemberInfo&) { return false; }
QVO_PENDING void SortMemberMap::Delete(uint32_t) {}
QVO_PENDING void SortMemberMap::Clear() {}
QVO_PENDING size_t SortMemberMap::Size() const { return 0; }
// Null is the answer for any id, so check the pointer before reading a name or state through it.
QVO_PENDING const tagQvoMemberInfo* SortMemberMap::Find(uint32_t) const { return nullptr; }
QVO_PENDING std::vector<const tagQvoMemberInfo*> SortMemberMap::InOrderA() const { return {}; }
QVO_PENDING std::vector<const tagQvoMemberInfo*> SortMemberMap::InOrderB() const { return {}; }
QVO_PENDING const tagQvoAudienceInfo* SortAudienceMap::Find(uint32_t) const { return nullptr; }
QVO_PENDING std::vector<const tagQvoAudienceInfo*> SortAudienceMap::InOrder() const { return {}; }
QVO_PENDING std::vector<const tagQvoWaitingInfo*> SortWaitingMap::InOrder() const { return {}; }
// The static is a reference to a heap object, so no destructor runs for it at process exit, and
// code running late in shutdown can still use it. C++ makes the first call initialise it once,
// even with several threads.
QVO_PENDING MemberLists& MemberLists::Get() { static auto& lists = *new MemberLists; return lists; }
// The bitset is not cleared either. Bits set before the call are still set after it, so a caller
// that wants only the parsed flags must start from an empty one.
QVO_PENDING void ParseIndexListToFlags(std::string_view, std::bitset<1024>&) {}

// On false the output record is left untouched. A caller that ignores the result reads whatever
// the record held before.
QVO_PENDING bool GetMemberOrAudienceInfo(uint32_t, tagQvoMemberInfo*) { return false; }
QVO_PENDING bool GetWaitingMemberInfo(uint32_t, tagQvoWaitingInfo*) { return false; }
QVO_PENDING tagQvoMemberInfo CopyMemberInfo() { return {}; }
QVO_PENDING void SetWaitingMemberState(uint32_t, uint32_t) {}
QVO_PENDING void ResetAllWaitingMemberStates(uint32_t) {}

QVO_PENDING ParticipantUserHelper& ParticipantUserHelper::GetInstance() { static auto& instance = *new ParticipantUserHelper; return instance; }
QVO_PENDING std::string ParticipantUserHelper::GetPidByUserId(uint32_t) const { return {}; }
QVO_PENDING std::string ParticipantUserHelper::GetRtcUserIdByUserId(uint32_t) const { return {}; }
// Both reverse lookups give 0 for an unknown user, so 0 must not be taken for the id of somebody
// found.
QVO_PENDING uint32_t ParticipantUserHelper::GetUserIdByPid(const std::string&, bool) const { return 0; }
QVO_PENDING uint32_t ParticipantUserHelper::GetUserIdByRtcUserId(const std::string&) const { return 0; }
QVO_PENDING void ParticipantUserHelper::Clear() {}

QVO_PENDING void SsrcManager::ClearUsedSsrc() {}
// The failure code comes back even for an empty vector, as the list is not looked at.
QVO_PENDING tagSDKERR ConfMemberManager::AddMember(const std::vector<tagQvoAttendeeInfo>&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfMemberManager::DelMember(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfMemberManager::RemoveWaitingAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void SsrcManager::SetMobileSsrcConfig(const tagQvoMobileRemoteViewHandleInfo&) {}
