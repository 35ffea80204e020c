#include "msgcenter/EventTexts.h"

#include <algorithm>

#include "oko_confctrl/event_records.h"
#include "util/Bounded.h"

namespace {

template <class Record>
void End(const MsgPayload& data) {
    if constexpr (std::is_class_v<Record>) {
        if (auto* record = data.As<Record>()) EndTexts(*record);
    }
}

struct Row {
    uint32_t event;
    void (*end)(const MsgPayload& data);
};
#define ROW(id, name) {id, &End<OkoEvent<id>::Record>},
constexpr Row kRows[] = {OKO_CONFCTRL_EVENTS(ROW)};
#undef ROW
static_assert(std::ranges::is_sorted(kRows, {}, &Row::event));

}  // namespace

void EndEventTexts(uint32_t event, const MsgPayload& data) {
    const Row* row = std::ranges::lower_bound(kRows, event, {}, &Row::event);
    if (row != std::end(kRows) && row->event == event) row->end(data);
}
