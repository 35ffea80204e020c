/*
 * Manages the participants of one conference: takes in the server's events, asks the server to
 * invite or remove people, and resets the lists. The lists are in the shared MemberLists and not
 * in the manager, so clearing them here changes what all readers see. Inviting and removing only
 * send a request and leave the lists as they are. Clear prepares the same manager for another
 * join, while Close ends its work.
 */
#include "confctrl/ConfMemberManager.h"

#include <algorithm>
#include <cstring>

#include "confctrl/IConference.h"
#include "dataconf/ShareRecords.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfRecords.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

// DelMember treats this state and higher ones as having left.
constexpr int32_t kHasLeft = 3;

/// Several participants may use the number of their company.
bool IsUsedInConf(const char* number) {
    // An empty number matches nobody; otherwise participants without a number would all seem to
    // share one. Only state 0 counts as being in the conference.
    return *number && std::ranges::any_of(MemberLists::Get().all.InOrderA(), [=](const auto* member) {
        return member->state == 0 && strcmp(member->number, number) == 0;
    });
}

}  // namespace

const MsgRow<ConfMemberManager> ConfMemberManager::kMessages[] = {
    {CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, &ConfMemberManager::HandleAttendeeListUpdate},
    {CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND, &ConfMemberManager::HandleAudienceListUpdate},
    {CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND, &ConfMemberManager::HandleWaitingListUpdate},
    {CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND, &ConfMemberManager::HandleMoveToWaitingRoom},
};

// ---- Beginning and end ----

ConfMemberManager::ConfMemberManager(IConference& conf, ConfViews& views, const BreakoutNotices& breakouts)
    : m_conf(conf),
      m_views(views),
      m_breakouts(breakouts),
      m_muteSelfTimer("ConfMemberManager::MuteSelfTimerProc", [this] { HandleMuteSelfNotify(); }),
      m_rejoinTimer("ConfMemberManager::SeparateConnections", [this] { SeparateConnections(); }),
      m_messages(*this, kMessages, CK_MSG_MODULE_OKO, &ConfMemberManager::IsOfThisConf) {}

// m_messages is declared last and is therefore destroyed first, before the timers and other
// members that its handlers use.
ConfMemberManager::~ConfMemberManager() = default;

// Events stop first, so that no handler can start a timer again after it was stopped.
void ConfMemberManager::Close() {
    m_messages.Close();
    m_muteSelfTimer.Stop();
    m_rejoinTimer.Stop();
    SetCommercialStatus(1);
}

void ConfMemberManager::Clear() {
    m_muteSelfTimer.Stop();
    m_rejoinTimer.Stop();
    m_isWaitingListSubscribed = false;
    ClearAll();
}

ConfInfoRecord& ConfMemberManager::Detail() const {
    return m_conf.GetConfDetail();
}

// Tells the UI and the application of real changes only. The status starts as 1, so Close reports
// nothing if it never changed.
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
    lists.rejoins = {};
}

void ConfMemberManager::ClearAll() {
    LOG(Info) << "clear all mem";
    MemberLists::Get() = {};
    const SharerInfo noSharer{};
    // The sharer is kept in the global settings, outside MemberLists, and would otherwise still
    // name someone from the cleared lists.
    OkoSetGlobalCfg(CFG_SHARER, &noSharer, sizeof noSharer);
}

// ---- Inviting and removing ----

tagSDKERR ConfMemberManager::AddMember(const std::vector<tagQvoAttendeeInfo>& attendees) {
    LOG(Info) << "start";
    std::vector<tagCONFCTRL_S_ATTENDEE> invited;
    for (const tagQvoAttendeeInfo& attendee : attendees) invited.push_back(ToOko(attendee));
    // The request points into invited, so its address is taken only after the last push_back,
    // which could move the elements.
    return oko_confctrl_add_attendee(Detail().confHandle,
                                     {static_cast<uint32_t>(invited.size()), invited.data()});
}

// Chooses the key by which the server finds the participant. Someone in state 3 is removed by
// number, but by participant id if a colleague in state 0 uses the same number. Someone with a
// made-up id is never removed by that id.
tagSDKERR ConfMemberManager::DelMember(uint32_t userId) {
    LOG(Info) << "userId = " << userId;
    const uint32_t confHandle = Detail().confHandle;
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member)) {
        LOG(Warn) << "not found this attendee";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "pid = " << member.participantId;
    if (member.role == QVOSDK::CONF_ROLE_AUDIENCE) {
        // Audience members have no other key here: without a participant id the request is
        // refused.
        if (*member.participantId) return oko_confctrl_remove_audience(confHandle, member.participantId);
        LOG(Error) << "pid not found, return";
        return SDKERR_INVALID_ARGUMENT;
    }

    // An id with "inner" was made up by the conference, and the server cannot find a participant by it.
    const bool isInnerId = strstr(member.participantId, "inner") != nullptr;
    // By the number of a participant who has left, the servers may remove another who uses it as well.
    if (!isInnerId && (member.state < kHasLeft || IsUsedInConf(member.number))) {
        LOG(Info) << "delete by pid";
        return oko_confctrl_remove_attendee(confHandle, member.number, member.participantId);
    }
    // The number takes precedence over the third-party account. Either is sent in the same
    // argument, with an empty participant id.
    const bool isByNumber = *member.number != '\0';
    if (!isByNumber && !*member.thirdAccount) {
        LOG(Error) << "invalid param for removing member!";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << (isByNumber ? "delete by number" : "delete by thirdAccount");
    return oko_confctrl_remove_attendee(confHandle, isByNumber ? member.number : member.thirdAccount, "");
}
