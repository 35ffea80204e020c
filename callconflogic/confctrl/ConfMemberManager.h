#pragma once

#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "qvo/capi/member_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/breakout.h"

struct tagQvoAttendeeInfo;
class IConference;

/// Who is in the conference, in its audience and in its waiting room. Each conference has a manager, which
/// takes in the server's lists; the lists themselves are there for everybody. People are named by their
/// userId. Logic thread only.
class ConfMemberManager {
public:
    explicit ConfMemberManager(IConference& conf);
    ~ConfMemberManager();

    /// Takes no more events, so that the manager of the next conference may.
    void Close();

    tagSDKERR AddMember(const std::vector<tagQvoAttendeeInfo>& attendees);  ///< invites them
    tagSDKERR DelMember(uint32_t userId);                                   ///< out of the conference
    tagSDKERR RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll);

    const tagQvoSpeakerInfoList& GetSpeakerList() const;
    const tagQvoMemberInfo& GetSharingParticipantParam() const;  ///< who shares; all zero for nobody

    // ---- The lists ----
    /// Those with video, then the others.
    static std::vector<const tagQvoMemberInfo*> GetMembersInConf();
    static void ClearMembers();  ///< attendees only
    static void ClearAll();
    static uint32_t GetSubscribeConfFlag();  ///< an attendee list has come

    static std::string GetMainConfId();  ///< while the user is in a breakout conference
    static void ClearMainConfId();
    static std::string GetMemberNameByUserId(uint32_t userId);

    // ---- Breakout conferences: who is there now, who belongs there, and who could be sent there ----
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetDynamicBreakoutConfAttendeesList();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAllBreakoutAttendeesInfo();
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetDynamicBreakoutSubcofList();
    static QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo();
    static QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting();
};

// These leave the record as it is when there is nobody with this userId.
bool GetMemberOrAudienceInfo(uint32_t userId, tagQvoMemberInfo* member);
bool GetWaitingMemberInfo(uint32_t userId, tagQvoWaitingInfo* member);
/// The first one but the user; all zero when there is nobody else.
tagQvoMemberInfo CopyMemberInfo();
// A state of 1 is shown for those who are being let in.
void SetWaitingMemberState(uint32_t userId, uint32_t state);
void ResetAllWaitingMemberStates(uint32_t state);
/// Which numbers stand in a list such as "7,23", the form of a client's capabilities.
void ParseIndexListToFlags(std::string_view text, std::bitset<1024>& flags);
