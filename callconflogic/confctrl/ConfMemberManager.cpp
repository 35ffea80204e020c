#include "confctrl/ConfMemberManager.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/MemberRecords.h"
#include "confctrl/ParticipantUserHelper.h"
#include "confctrl/SortedContainer.h"
#include "conffactory/ConfRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "qvo/notifications.h"
#include "qvo_utils/public_util.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

constexpr int32_t kAudience = 2;
constexpr int32_t kHasLeft = 3;

}  // namespace

const MsgRow<ConfMemberManager> ConfMemberManager::kMessages[] = {
    {CONFCTRL_E_EVT_ADD_ATTENDEE_RESULT, &ConfMemberManager::HandleAddAttendeeResult},
    {CONFCTRL_E_EVT_DEL_ATTENDEE_RESULT, &ConfMemberManager::HandleDelAttendeeResult},
    {CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, &ConfMemberManager::HandleAttendeeListUpdate},
    {CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND, &ConfMemberManager::HandleAudienceListUpdate},
    {CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND, &ConfMemberManager::HandleSpeakerListUpdate},
    {CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY, &ConfMemberManager::HandleCustomMultiPicNotify},
    {CONFCTRL_E_EVT_REALTIME_SUBTITLE_IND, &ConfMemberManager::HandleSubtitleMsgInd},
    {CONFCTRL_E_EVT_ASYN_ADD_ATTENDEE_RESULT, &ConfMemberManager::HandleAsynAddAttendeeResult},
    {CONFCTRL_E_EVT_INIVTE_SHARE_RESULT, &ConfMemberManager::HandleInviteShareResult},
    {CONFCTRL_E_EVT_ANSWER_SHARE_RESULT, &ConfMemberManager::HandleAnswerShareResult},
    {CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND, &ConfMemberManager::HandleWaitingListUpdate},
    {CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND, &ConfMemberManager::HandleMoveToWaitingRoom},
    {CONFCTRL_E_EVT_SENSITIVE_WORD_UPDATE_IND, &ConfMemberManager::HandleSensitiveWordUpdate},
    {CONFCTRL_E_EVT_BC_SETTING_NOTIFY, &ConfMemberManager::HandleBreakoutConfSettingInfoUpdate},
    {CONFCTRL_E_EVT_ALL_BC_ATTENDEE_NOTIFY, &ConfMemberManager::HandleAllBreakoutConfAttendeesUpdate},
    {CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, &ConfMemberManager::HandleDynamicBreakoutConfSubconfUpdate},
    {CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY,
     &ConfMemberManager::HandleDynamicBreakoutConfAttendeesUpdate},
    {CONFCTRL_E_EVT_CONFCTRL_SERVER_MULTIPIC_NOTIFY, &ConfMemberManager::HandleServerMultiPicNotify},
    {CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, &ConfMemberManager::HandleParticipantViewNotify},
    {CONFCTRL_E_EVT_INTELLIGENT_ASSISTANT_STATE_NOTIFY,
     &ConfMemberManager::HandleIntelligentAssistantStateNotify},
};

// ---- Beginning and end ----

ConfMemberManager::ConfMemberManager(IConference& conf)
    : m_conf(conf),
      m_muteSelfTimer("ConfMemberManager::MuteSelfTimerProc", [this] { HandleMuteSelfNotify(); }),
      m_breakoutPeopleTimer("ConfMemberManager::BreakoutPeopleTimerProc", [this] { TellBreakoutPeople(); }),
      m_messages(*this, kMessages) {}

ConfMemberManager::~ConfMemberManager() = default;

void ConfMemberManager::Close() {
    m_messages.Close();
    m_muteSelfTimer.Stop();
    m_breakoutPeopleTimer.Stop();
    SetCommercialStatus(1);
}

ConfInfoRecord& ConfMemberManager::Detail() const {
    return m_conf.GetConfDetail();
}

void ConfMemberManager::SetCommercialStatus(int32_t status) {
    if (status == m_commercialStatus) return;
    m_commercialStatus = status;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_COMMERCIAL_STATUS_CHANGE, status);
    CallbackToQvosdkHelper::OnCommercialStatusChanged(status);
}

// ---- The lists as a whole ----

void ConfMemberManager::ClearMembers() {
    MemberLists& lists = MemberLists::Get();
    for (SortMemberMap* list :
         {&lists.all, &lists.audio, &lists.video, &lists.offline, &lists.handsUp, &lists.realAudio}) {
        list->Clear();
    }
    lists.leftInOrder.clear();
}

void ConfMemberManager::ClearAll() {
    LOG(Info) << "clear all mem";
    MemberLists::Get() = {};
    ClearBreakoutConfs();
}

const SharingParticipant& ConfMemberManager::GetSharingParticipantParam() {
    return MemberLists::Get().sharer;
}

// ---- People ----

/// In the conference or no longer in it.
static const tagQvoMemberInfo* FindMember(uint32_t userId) {
    const MemberLists& lists = MemberLists::Get();
    for (const SortMemberMap* list : {&lists.video, &lists.audio, &lists.offline}) {
        if (const tagQvoMemberInfo* member = list->Find(userId)) return member;
    }
    return nullptr;
}

bool GetMemberOrAudienceInfo(uint32_t userId, tagQvoMemberInfo* member) {
    if (const tagQvoMemberInfo* found = FindMember(userId)) {
        *member = *found;
        return true;
    }
    const tagQvoAudienceInfo* audience = MemberLists::Get().audience.Find(userId);
    if (audience) CopyAudienceToParticipant(*member, *audience);
    return audience != nullptr;
}

bool GetWaitingMemberInfo(uint32_t userId, tagQvoWaitingInfo* member) {
    const tagQvoWaitingInfo* found = MemberLists::Get().waiting.Find(userId);
    if (found) *member = *found;
    return found != nullptr;
}

tagQvoMemberInfo CopyMemberInfo() {
    const MemberLists& lists = MemberLists::Get();
    const bool hasVideos = lists.video.Size() != 0;
    for (const tagQvoMemberInfo* member : (hasVideos ? lists.video : lists.audio).InOrderA()) {
        if (!member->isSelf && (!hasVideos || member->state == 0)) return *member;
    }
    return {};
}

std::string ConfMemberManager::GetMemberNameByUserId(uint32_t userId) {
    if (const tagQvoMemberInfo* member = FindMember(userId)) return member->name;
    const tagQvoAudienceInfo* audience = MemberLists::Get().audience.Find(userId);
    return audience ? audience->name : "";
}

bool ConfMemberManager::GetMemberByNumAndDataDevcieType(const std::string& number, int32_t dataDeviceType,
                                                        tagQvoMemberInfo* member) {
    const uint32_t userId =
        ParticipantUserHelper::GetInstance().GetUserIdByNumberAndType(number, dataDeviceType);
    LOG_FREQUENT(Info) << "PublicUtil::FilterSensitiveWord(number) = "
                       << commonutil::PublicUtil::FilterSensitiveWord(number) << ", userId = " << userId
                       << ", deviceType = " << dataDeviceType;
    const tagQvoMemberInfo* found = FindMember(userId);
    if (found) *member = *found;
    return found != nullptr;
}

std::vector<const tagQvoMemberInfo*> ConfMemberManager::GetMembersInConf() {
    const SortMemberMap::Order& audio = MemberLists::Get().audio.InOrderA();
    SortMemberMap::Order members = MemberLists::Get().video.InOrderA();
    members.insert(members.end(), audio.begin(), audio.end());
    return members;
}

// ---- Inviting and removing ----

tagSDKERR ConfMemberManager::AddMember(const std::vector<tagQvoAttendeeInfo>& attendees) {
    LOG(Info) << "start";
    std::vector<tagCONFCTRL_S_ATTENDEE> invited;
    for (const tagQvoAttendeeInfo& attendee : attendees) invited.push_back(ToOko(attendee));
    return oko_confctrl_add_attendee(Detail().confHandle,
                                     {static_cast<uint32_t>(invited.size()), invited.data()});
}

tagSDKERR ConfMemberManager::DelMember(uint32_t userId) {
    LOG(Info) << "userId = " << userId;
    const uint32_t confHandle = Detail().confHandle;
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member)) {
        LOG(Warn) << "not found this attendee";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "pid = " << member.participantId;
    if (member.role == kAudience) {
        if (*member.participantId) return oko_confctrl_remove_audience(confHandle, member.participantId);
        LOG(Error) << "pid not found, return";
        return SDKERR_INVALID_ARGUMENT;
    }

    // Ids that the conference has made up itself are none that the server could find.
    const bool isInnerId = strstr(member.participantId, "inner") != nullptr;
    if (!isInnerId && member.state < kHasLeft) {
        LOG(Info) << "delete by pid";
        return oko_confctrl_remove_attendee(confHandle, member.number, member.participantId);
    }
    const bool isByNumber = !isInnerId || *member.number;
    if (!isByNumber && !*member.thirdAccount) {
        LOG(Error) << "invalid param for removing member!";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << (isByNumber ? "delete by number" : "delete by thirdAccount");
    return oko_confctrl_remove_attendee(confHandle, isByNumber ? member.number : member.thirdAccount, "");
}
