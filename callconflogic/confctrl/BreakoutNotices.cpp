/*
 * Takes the notices about breakout conferences from the message table, stores each in
 * BreakoutConfs and reports the stored result to the application. Settings and running conferences
 * are reported at once. The two participant lists only set a flag and go through
 * ReportParticipants, which holds them back while its timer runs. The flags thus remember what is
 * still to be reported, and the lists themselves stay in BreakoutConfs.
 */
#include "confctrl/BreakoutNotices.h"

#include <algorithm>

#include "confctrl/IConference.h"
#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/events.h"
#include "people/BreakoutConfs.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"

const MsgRow<BreakoutNotices> BreakoutNotices::kMessages[] = {
    {CONFCTRL_E_EVT_BC_SETTING_NOTIFY, &BreakoutNotices::HandleBreakoutConfSettingInfoUpdate},
    {CONFCTRL_E_EVT_ALL_BC_ATTENDEE_NOTIFY, &BreakoutNotices::HandleAllBreakoutConfAttendeesUpdate},
    {CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY, &BreakoutNotices::HandleDynamicBreakoutConfSubconfUpdate},
    {CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY, &BreakoutNotices::HandleDynamicBreakoutConfAttendeesUpdate},
};

BreakoutNotices::BreakoutNotices(IConference& conf)
    : m_conf(conf),
      m_participantsTimer("BreakoutNotices::PeopleTimerProc", [this] { ReportParticipants(); }),
      m_messages(*this, kMessages, CK_MSG_MODULE_OKO, &BreakoutNotices::IsOfThisConf) {}

bool BreakoutNotices::IsOfThisConf(const OkoMsgData& msg) const {
    return m_conf.IsAboutThisConf(msg);
}

// The timer has to stop as well, or it could still report a list that was held back.
void BreakoutNotices::Close() {
    m_messages.Close();
    m_participantsTimer.Stop();
}

void BreakoutNotices::Clear() {
    // A timer that is still running may go on: when it fires with both flags cleared, it reports
    // nothing. m_hasSetting keeps its value.
    m_isListToReport = m_isPresentListToReport = false;
    BreakoutConfs::Clear();
}

void BreakoutNotices::HandleBreakoutConfSettingInfoUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleBreakoutCconfSettingInfoUpdate in";
    const auto* setting = Payload<tagCONFCTRL_S_BREAKOUT_SETTING_INFO>(msg);
    if (!setting) {
        LOG(Error) << "invalid param";
        return;
    }
    m_hasSetting = true;
    CallbackToQvosdkHelper::OnBreakoutConfSettingChanged(BreakoutConfs::TakeSetting(*setting));
}

void BreakoutNotices::HandleDynamicBreakoutConfSubconfUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleDynamicBreakoutConfSubconfUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    CallbackToQvosdkHelper::OnSubConfListInBreakoutConfNotify(BreakoutConfs::TakeRunning(*list));
}

// ---- Participants ----

void BreakoutNotices::HandleAllBreakoutConfAttendeesUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleAllBreakoutConfAttendeesUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    // The store is updated even while reports are held back, so the next report contains all
    // changes up to then.
    BreakoutConfs::UpdateEverybody(*list);
    m_isListToReport = true;
    ReportParticipants();
}

void BreakoutNotices::HandleDynamicBreakoutConfAttendeesUpdate(const OkoMsgData& msg) {
    LOG(Info) << "HandleDynamicBreakoutCconfAttendeesUpdate in";
    const auto* list = Payload<tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST>(msg);
    if (!list) {
        LOG(Error) << "invalid param";
        return;
    }
    BreakoutConfs::UpdatePresent(*list);
    m_isPresentListToReport = true;
    ReportParticipants();
}

/// Each report contains the whole list. So a long list is reported at most every 200 ms, because participants
/// often come one by one.
void BreakoutNotices::ReportParticipants() {
    using List = QVOSDK::tagBreakoutConfAttendeesList;
    constexpr uint32_t kInterval = 200;  // milliseconds
    constexpr size_t kLongList = 50;
    // The flags stay set on this return, and the timer calls this method again when it fires.
    if (m_participantsTimer.IsRunning()) return;
    size_t longest = 0;
    const auto toSharedList = [&longest](BreakoutConfs::ParticipantList participants) {
        // The size has to be read before the list is moved away in the next statement.
        longest = std::max(longest, participants->size());
        return SharedList<List>(std::move(participants));
    };
    // The flag is cleared before the application is called, so a notice that sets it during the
    // call is not lost.
    if (std::exchange(m_isListToReport, false)) {
        CallbackToQvosdkHelper::OnAllBreakoutConfAttendeeNotify(
            toSharedList(BreakoutConfs::GetAllBreakoutAttendeesInfo()));
    }
    if (std::exchange(m_isPresentListToReport, false)) {
        CallbackToQvosdkHelper::OnOnlineAttendeeListInBreakoutConfNotify(
            toSharedList(BreakoutConfs::GetDynamicBreakoutConfAttendeesList()));
    }
    // Lists of 30 and 60 participants give 60, which starts the pause; with 49 as the longest, the
    // next notice is reported at once. If nothing new comes during the pause, longest stays 0 and
    // the timer is not started again.
    if (longest >= kLongList) m_participantsTimer.Start(kInterval);
}
