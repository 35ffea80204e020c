/*
 * Raises simulated conference control events at a factory and checks, through its state and the
 * log, that it survives missing records and handles an event once while started and not at all
 * while closed.
 */
#include "conffactory/with_factory.h"
#include "oko_confctrl/event_records.h"
#include "sim/log_capture.h"

namespace {

/// The library must go on when an event comes without its record.
TEST_F(WithFactory, GoesOnAfterEveryEventWithoutItsRecord) {
    for (const OkoEventRow& row : kOkoEventRows) {
        sim::RaiseConfctrlEvent(row.event, 0, 0);
        // The second round has nonzero parameters, so handlers that branch on them are also run
        // without a record.
        sim::RaiseConfctrlEvent(row.event, 1, 1);
        sim::Settle();
    }
    EXPECT_FALSE(OnLogic([&] { return factory.IsInConf(); }));
}

TEST_F(WithFactory, HandlesEachEventOnceAfterRepeatedStarts) {
    Do([&] {
        factory.Init();
        factory.Init();
    });
    sim::LogCapture log;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN);
    sim::Settle();
    // A handler added anew by each Init would make this count exceed 1.
    EXPECT_EQ(log.Count("on websocket reconner with refresh token"), 1u);
}

TEST_F(WithFactory, HandlesEventsOnlyWhileStarted) {
    sim::LogCapture log;
    Do([&] { factory.Close(); });
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN);
    sim::Settle();
    EXPECT_EQ(log.Count("on websocket reconner with refresh token"), 0u);
    Do([&] { factory.Init(); });
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN);
    sim::Settle();
    // The log spans both halves, so an event kept from the closed time and handled after Init
    // would make this 2.
    EXPECT_EQ(log.Count("on websocket reconner with refresh token"), 1u);
}

}  // namespace
