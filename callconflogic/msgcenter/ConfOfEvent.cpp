#include "msgcenter/ConfOfEvent.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "msgcenter/ConfRequests.h"
#include "msgcenter/OkoMsgData.h"
#include "oko_confctrl/event_records.h"
#include "oko_confctrl/events.h"

namespace {

static_assert(std::ranges::is_sorted(kOkoEventRows, {}, &OkoEventRow::event),
              "in the order of the ids, for RowOf");

const OkoEventRow* RowOf(uint32_t event) {
    const auto* row = std::ranges::lower_bound(kOkoEventRows, event, {}, &OkoEventRow::event);
    return row != std::end(kOkoEventRows) && row->event == event ? row : nullptr;
}

/// The handles of the last conferences. No events are expected of conferences before these.
std::array<uint32_t, 16> g_joinedConfs{};
size_t g_joinCount = 0;
std::array<uint32_t, 16> g_leftConfs{};  ///< what g_joinedConfs was when the user's last stay ended

/// Whether the event is about breakout conferences. Such a notification may name the main conference, but is
/// for the participants of all breakout conferences. An answer to a host's request about them counts even if
/// the host has moved to another of these conferences.
bool IsAboutBreakoutConfs(uint32_t event) {
    return (event >= CONFCTRL_E_EVT_BC_SETTING_NOTIFY && event <= CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED) ||
           (event >= CONFCTRL_E_EVT_CONFCTRL_BC_ASK_HELP_RESULT &&
            event <= CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_RESULT) ||
           event == CONFCTRL_E_EVT_CONFCTRL_CONTROL_BC_RESULT ||
           event == CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY;
}

}  // namespace

const char* RequestOf(uint32_t event) {
    const OkoEventRow* row = RowOf(event);
    return row ? row->request : "";
}

bool NamesItsConf(uint32_t event) {
    const OkoEventRow* row = RowOf(event);
    if (!row) return false;
    return row->params == OkoEventParams::Handle || row->params == OkoEventParams::HandleResult ||
           row->params == OkoEventParams::HandleValue;
}

bool IsAnswer(const OkoMsgData& event) {
    return *RequestOf(event.msgId) != '\0';
}

bool IsAnswerToTell(const OkoMsgData& event) {
    const bool isOfEarlierStay = NamesItsConf(event.msgId) && !IsOfThisStay(event.param1);
    return IsAnswer(event) && !(isOfEarlierStay && ConfRequests::GetInstance().IsInConf());
}

void NoteConf(uint32_t confHandle) {
    g_joinedConfs[g_joinCount++ % g_joinedConfs.size()] = confHandle;
}

void NoteEndOfStay() {
    g_leftConfs = g_joinedConfs;
    ConfRequests::GetInstance().HandleEndOfStay();
}

bool IsOfThisStay(uint32_t confHandle) {
    return std::ranges::find(g_leftConfs, confHandle) == g_leftConfs.end();
}

bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle) {
    const auto& otherConfs = IsAboutBreakoutConfs(event.msgId) ? g_leftConfs : g_joinedConfs;
    const bool isAboutOtherConf = event.param1 != 0 && event.param1 != confHandle &&
                                  std::ranges::find(otherConfs, event.param1) != otherConfs.end();
    return !isAboutOtherConf || !NamesItsConf(event.msgId);
}
