#include "msgcenter/ConfOfEvent.h"

#include <algorithm>
#include <iterator>

#include "msgcenter/OkoMsgData.h"
#include "oko_confctrl/event_records.h"

namespace {

static_assert(std::ranges::is_sorted(kOkoEventRows, {}, &OkoEventRow::event));

bool NamesItsConf(uint32_t event) {
    const auto* row = std::ranges::lower_bound(kOkoEventRows, event, {}, &OkoEventRow::event);
    if (row == std::end(kOkoEventRows) || row->event != event) return false;
    return row->params == OkoEventParams::Handle || row->params == OkoEventParams::HandleResult ||
           row->params == OkoEventParams::HandleValue;
}

}  // namespace

bool MayBeAbout(const OkoMsgData& event, uint32_t confHandle) {
    constexpr uint32_t kNone = 0;
    return event.param1 == confHandle || event.param1 == kNone || !NamesItsConf(event.msgId);
}
