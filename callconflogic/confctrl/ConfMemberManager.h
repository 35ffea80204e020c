#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "confctrl/ConfViews.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_commonlib/person_ids.h"
#include "oko_confctrl/participant_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/result_codes.h"

struct ConfInfoRecord;
struct tagCONFCTRL_S_CONF_STATUS;
struct tagQvoAttendeeInfo;
class BreakoutNotices;
class IConference;

/// The participants in the conference, in its audience and in its waiting room. Each conference has a
/// manager, which takes in the server's lists. All code may read them in MemberLists. Participants are named
/// by their userId (ParticipantUserHelper). Logic thread only.
class ConfMemberManager {
public:
    ConfMemberManager(IConference& conf, ConfViews& views, const BreakoutNotices& breakouts);
    ~ConfMemberManager();

    /// Handles no more events, so that the manager of the next conference gets them.
    void Close();
    void Clear();  ///< the conference is joined anew, or another one is joined

    tagSDKERR AddMember(const std::vector<tagQvoAttendeeInfo>& attendees);  ///< invites them
    tagSDKERR DelMember(uint32_t userId);                                   ///< removes the participant
    tagSDKERR RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll);

    /// Whether the servers list the user's microphone as muted. That is what other participants see.
    uint32_t GetListedMute() const { return m_listedMute; }

    // ---- The lists ----
    static void ClearMembers();  ///< attendees only
    static void ClearAll();
    static uint32_t GetSubscribeConfFlag();  ///< whether an attendee list has come; never called
    bool RestoreWishes();  ///< once after each break, when the conference is confirmed and the user known

private:
    // ---- Attendees: MemberAttendees.cpp ----
    void HandleAttendeeListUpdate(const OkoMsgData& msg);
    /// Called after each list. The media engine may have named a speaker, or a sender of pictures, that no
    /// list contained yet. Looks for that participant again.
    void FindActiveSpeaker();
    void DealAttendeeListData(const tagCONFCTRL_S_CONF_STATUS& list);
    ConfViews::People DealAllMemberInfo(const tagCONFCTRL_S_CONF_STATUS& list, bool wasAudioShownAsVideo);
    struct Changes;
    void SortAudioMembers(Changes& changes);
    void DealMember(const std::shared_ptr<tagQvoMemberInfo>& member, Changes& changes);
    void DealOnlineMember(const std::shared_ptr<tagQvoMemberInfo>& member);
    ConfViews::People TellChanges(Changes& changes);
    void TellMembers(bool isFirstWithParticipants);
    void ShowMembers(const ConfViews::People& shown);
    void FollowRejoins();
    void SeparateConnections();
    void CountMembers();
    void UpdateViewShare();
    void NotifyUIAudienceInfo(const tagCONFCTRL_S_CONF_STATUS& list);
    void HandleFirstAttendeeListChanged();
    void RecordConfInfoToDb(const tagCONFCTRL_S_CONF_STATUS& list);
    void SetCommercialStatus(int32_t status);

    // ---- The user: MemberSelf.cpp ----
    void UpdateSelfInfo(tagQvoMemberInfo& self);
    void TellWhoSelfIs();
    void UpdateSelfMute(tagQvoMemberInfo& self);
    void HandleEndOfMuteHold();
    bool WasMutedRecently() const;
    bool WasMutedWhileAway(const tagQvoMemberInfo& self) const;
    void HandleSelfRoleChange(const tagQvoMemberInfo& self);
    void TakeSelfName(const char* name);
    void FollowWaitingRoom();
    void ClearWaitingList();
    void SubscribeWaitingList();
    void HandleMuteSelfNotify();
    void NotifyUIConfInfo(const tagCONFCTRL_S_CONF_STATUS& list);
    void UpdateHandsUp();

    // ---- Audience and waiting room: MemberAudience.cpp ----
    void HandleAudienceListUpdate(const OkoMsgData& msg);
    void DealAudienceListData(const tagCONFCTRL_S_AUDIENCE_LIST& list);
    bool SeparateAudience();
    void TellAudience();
    void UpdateSelfInAudience(const tagCONFCTRL_S_AUDIENCE& entry, const tagQvoAudienceInfo& reported);
    void TellConfState() const;
    void TransAudienceRtcRole(uint32_t speakable);
    void ReopenDevicesOfSpeaker();
    void HandleWaitingListUpdate(const OkoMsgData& msg);
    void HandleMoveToWaitingRoom(const OkoMsgData& msg);
    static bool ClearSameOfflineMember(uint32_t userId);

    /// The watched participants as they were before a change of the lists. After a participant's break, the
    /// media engine has another id for that participant, and the application does not notice it.
    class WatchedPeople {
    public:
        void ShowWhoCameBack() const;  ///< watches them again if such an id has changed

    private:
        static std::vector<EngineId> Ids();
        const std::vector<EngineId> m_ids = Ids();
    };

    ConfInfoRecord& Detail() const;
    bool IsOfThisConf(const OkoMsgData& msg) const;
    static const MsgRow<ConfMemberManager> kMessages[];

    IConference& m_conf;
    ConfViews& m_views;
    const BreakoutNotices& m_breakouts;
    LogicTimer m_muteSelfTimer;
    uint32_t m_listedMute = 0;
    LogicTimer m_rejoinTimer;
    int32_t m_commercialStatus = 1;
    // Whether the conference is in the local history, or is being added. Any thread.
    std::shared_ptr<std::atomic<bool>> m_hasRecordConfInfo = std::make_shared<std::atomic<bool>>(false);
    bool m_isWaitingListSubscribed = false;

    MsgTable<ConfMemberManager> m_messages;
};

// A participant in the waiting room has state 1 while being let in.
void SetWaitingMemberState(uint32_t userId, uint32_t state);
void ResetAllWaitingMemberStates(uint32_t state);
