#pragma once

#include <bitset>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "confctrl/SortedContainer.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/participant_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/breakout.h"

struct ConfInfoRecord;
struct PictureUser;
struct tagCONFCTRL_S_CONF_STATUS;
struct tagQvoAttendeeInfo;
class IConference;

/// Who is in the conference, in its audience and in its waiting room. Each conference has a manager, which
/// takes in the server's lists; the lists themselves are there for everybody (MemberLists). People are named
/// by their userId. Logic thread only.
class ConfMemberManager {
public:
    explicit ConfMemberManager(IConference& conf);
    ~ConfMemberManager();

    /// Takes no more events, so that the manager of the next conference may.
    void Close();

    tagSDKERR AddMember(const std::vector<tagQvoAttendeeInfo>& attendees);  ///< invites them
    tagSDKERR DelMember(uint32_t userId);                                   ///< out of the conference
    tagSDKERR RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll);

    const tagQvoSpeakerInfoList& GetSpeakerList() const { return m_speakerList; }
    /// The media engine and the server both know who speaks: the application hears it from the first.
    void TellSpeakers(int result, uint32_t param, const tagQvoSpeakerInfoList& speakers);
    static const SharingParticipant& GetSharingParticipantParam();
    /// Somebody begins or ends a share, as a media engine sees it. `notify` tells the application.
    static void DealShareState(uint32_t userId, bool isSharing, bool notify);

    // ---- The lists ----
    /// Those with video, then the others.
    static std::vector<const tagQvoMemberInfo*> GetMembersInConf();
    static void ClearMembers();  ///< attendees only
    static void ClearAll();
    static uint32_t GetSubscribeConfFlag();  ///< an attendee list has come

    static std::string GetMainConfId();  ///< while the user is in a breakout conference
    static void ClearMainConfId();
    static std::string GetMemberNameByUserId(uint32_t userId);
    /// False when there is nobody with this number and kind of device of the data conference.
    static bool GetMemberByNumAndDataDevcieType(const std::string& number, int32_t dataDeviceType,
                                                tagQvoMemberInfo* member);

    // ---- Breakout conferences: who is there now, who belongs there, and who could be sent there ----
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetDynamicBreakoutConfAttendeesList();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutConfAttendeeInfo> GetAllBreakoutAttendeesInfo();
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static std::vector<QVOSDK::tagBreakoutSubConfInfo> GetDynamicBreakoutSubcofList();
    static QVOSDK::tagBasicConfInfoInBreakoutConf GetBreakoutConfInfo();
    static QVOSDK::tagBreakoutConfBasicSetting GetBreakoutConfSetting();

private:
    /// The special people in an attendee list, and whom the user is to look at.
    struct Views {
        uint32_t rollCallUserId = 0;
        uint32_t broadCastUserId = 0;
        uint32_t broadCastAuxPicUserId = 0;
        uint32_t watchUserId = 0;
        uint32_t viewType = 0;
    };
    /// What became of the shares of others in an attendee list.
    struct ShareChanges {
        std::string previousSharer;
        bool isAnotherSharing = false;
        bool hasChanged = false;
    };

    // ---- Attendees: MemberAttendees.cpp ----
    void HandleAttendeeListUpdate(const OkoMsgData& msg);
    void DealAttendeeListData(const tagCONFCTRL_S_CONF_STATUS& list);
    Views DealAllMemberInfo(const tagCONFCTRL_S_CONF_STATUS& list);
    void DealOnlineMember(const tagCONFCTRL_S_PARTICIPANT& participant,
                          const std::shared_ptr<tagQvoMemberInfo>& member);
    void CountMembers();
    void UpdateViewShare();
    void NotifyUIAudienceInfo(const tagCONFCTRL_S_CONF_STATUS& list);
    void HandleFirstAttendeeListChanged();
    void RecordConfInfoToDb(const tagCONFCTRL_S_CONF_STATUS& list);
    void SetCommercialStatus(int32_t status);

    // ---- The user: MemberSelf.cpp ----
    void UpdateSelfInfo(tagQvoMemberInfo& self);
    void UpdateSelfMute(tagQvoMemberInfo& self);
    uint32_t HandleSelfRoleChange(const tagQvoMemberInfo& self);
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
    void UpdateSelfInAudience(const tagCONFCTRL_S_AUDIENCE& entry, const tagQvoAudienceInfo& reported);
    void TransAudienceRtcRole(uint32_t speakable);
    void HandleWaitingListUpdate(const OkoMsgData& msg);
    void HandleMoveToWaitingRoom(const OkoMsgData& msg);
    static bool ClearSameOfflineMember(uint32_t userId);

    // ---- Speakers and subtitles: MemberSpeakers.cpp ----
    void HandleSpeakerListUpdate(const OkoMsgData& msg);
    bool IsNeedMaxSpeakerNotify();
    void HandleSubtitleMsgInd(const OkoMsgData& msg);
    bool IsSubtitleSpeakerAccepted(const tagCONFCTRL_S_SUBTITLE& subtitle, uint32_t userId);

    // ---- Results, shares, sensitive words: MemberEvents.cpp ----
    void HandleAddAttendeeResult(const OkoMsgData& msg);
    void HandleAsynAddAttendeeResult(const OkoMsgData& msg);
    void HandleDelAttendeeResult(const OkoMsgData& msg);
    void HandleInviteShareResult(const OkoMsgData& msg);
    void HandleAnswerShareResult(const OkoMsgData& msg);
    void HandleSensitiveWordUpdate(const OkoMsgData& msg);
    static void FollowShare(const tagQvoMemberInfo& member, ShareChanges& changes);

    // ---- What everybody sees: MemberViews.cpp ----
    void HandleConfModeTypeChange(const Views& views);
    bool HandleRollCallNotify(const Views& views);
    bool HandleBroadcastNotify(const Views& views);
    void HandleBroadcastAuxPicNotify(const Views& views);
    bool IsNewView(uint32_t Views::*shown, const Views& views);
    void NotifyUIConfModeTypeChange(uint32_t mode);
    std::string ConfModeText(uint32_t mode) const;
    void HandleCustomMultiPicNotify(const OkoMsgData& msg);
    void HandleParticipantViewNotify(const OkoMsgData& msg);
    void HandleServerMultiPicNotify(const OkoMsgData& msg);
    void HandleCustomMultiPicCommon(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    void ReplayCustomMultiPic();
    void ApplyCustomMultiPic(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    void ShowCustomMultiPic(const CONFCTRL_S_CUSTOM_MULTIPIC_INFO& layout);
    static uint32_t FindPictureUser(const CONFCTRL_S_MULTIPIC_USER& picture, PictureUser& user);

    // ---- Breakout conferences and the assistant: MemberBreakout.cpp ----
    void HandleBreakoutConfSettingInfoUpdate(const OkoMsgData& msg);
    void HandleAllBreakoutConfAttendeesUpdate(const OkoMsgData& msg);
    void HandleDynamicBreakoutConfSubconfUpdate(const OkoMsgData& msg);
    void HandleDynamicBreakoutConfAttendeesUpdate(const OkoMsgData& msg);
    void HandleIntelligentAssistantStateNotify(const OkoMsgData& msg);
    void TellBreakoutPeople();
    static void ClearBreakoutConfs();

    ConfInfoRecord& Detail() const;
    static const MsgRow<ConfMemberManager> kMessages[];

    IConference& m_conf;
    LogicTimer m_muteSelfTimer;
    LogicTimer m_breakoutPeopleTimer;
    int32_t m_commercialStatus = 1;
    bool m_hasRecordConfInfo = false;  // in the local history
    bool m_hasBreakoutSetting = false;
    bool m_isWaitingListSubscribed = false;

    tagQvoSpeakerInfoList m_speakerList{};
    std::vector<uint32_t> m_lastSpeakers;  // userIds, as the server told last
    std::vector<uint32_t> m_toldSpeakers;  // userIds, as the application was told last

    uint32_t m_modeType = 0;         // as last told
    Views m_views;                   // the same
    bool m_isRollCallNewer = false;  // than the broadcast, when there are both
    std::unique_ptr<CONFCTRL_S_CUSTOM_MULTIPIC_INFO>
        m_receivedMultiPic;                                             // the last one, whether shown or not
    std::unique_ptr<CONFCTRL_S_CUSTOM_MULTIPIC_INFO> m_customMultiPic;  // the one in force
    std::optional<tagQvoCustomMultiPicInfo> m_toldMultiPic;

    MsgTable<ConfMemberManager> m_messages;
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
