#pragma once

#include "confctrl/IConference.h"
#include "confctrl/NMXConfMediaManager.h"
#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "quality/engine_double.h"

/// The user is in a conference on the NMX engine.
class JoinedMeeting : public JoiningUser {
protected:
    explicit JoinedMeeting(const sim::ConferenceInfo& info = {.id = "123"})
        : conf(world.AddConference(info)) {
        EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
        OnLogic([] { EngineDouble::Get().Take(); });
    }

    static NMXConfMediaManager& Media() { return *GetConfFactory()->GetConfObject()->GetNMXConfMediaMgr(); }
    /// Calls `f` on the logic thread. Returns the calls that the engine gets because of it.
    template <class F>
    std::vector<std::string> EngineHearsAfter(F f) {
        OnLogic(f);
        sim::Settle();
        return OnLogic([] { return EngineDouble::Get().Take(); });
    }
    /// Waits until no work is left. Returns the reports since the last call whose names begin like this.
    std::vector<std::string> Heard(std::string_view method) {
        sim::Settle();
        std::vector<std::string> reports = application.Heard();
        std::erase_if(reports, [&](const std::string& report) { return !report.starts_with(method); });
        return reports;
    }

    sim::Conference conf;
};
