#include "msgcenter/ConfOfEvent.h"

#include <algorithm>
#include <iterator>

#include "msgcenter/OkoMsgData.h"
#include "oko_confctrl/event_records.h"

namespace {

static_assert(std::ranges::is_sorted(kOkoEventRows, {}, &OkoEventRow::event));

const OkoEventRow* RowOf(uint32_t event) {
    const auto* row = std::ranges::lower_bound(kOkoEventRows, event, {}, &OkoEventRow::event);
    return row != std::end(kOkoEventRows) && row->event == event ? row : nullptr;
}

bool NamesItsConf(uint32_t event) {
    const OkoEventRow* row = RowOf(event);
    if (!row) return false;
    return row->params == OkoEventParams::Handle || row->params == OkoEventParams::HandleResult ||
           row->params == OkoEventParams::HandleValue;
}

}  // namespace

bool IsAnswer(const OkoMsgData& event) {
    const OkoEventRow* row = RowOf(event.msgId);
    return row && *row->request;
}

bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle) {
    constexpr uint32_t kNone = 0;
    return event.param1 == confHandle || event.param1 == kNone || !NamesItsConf(event.msgId);
}
