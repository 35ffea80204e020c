#pragma once

#include "confctrl/IConference.h"
#include "confctrl/NMXConfMediaManager.h"
#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "quality/engine_double.h"

/// The application's user is in a conference on the NMX engine.
class JoinedMeeting : public JoiningUser {
protected:
    explicit JoinedMeeting(const sim::ConferenceInfo& info = {.id = "123"})
        : conf(world.AddConference(info)) {
        EXPECT_EQ(Join(conf.Id()), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
        OnLogic([] { EngineDouble::Get().Take(); });
    }

    static NMXConfMediaManager& Media() { return *GetConfFactory()->GetConfObject()->GetNMXConfMediaMgr(); }
    /// Does something on the logic thread, and returns what the engine was asked for because of it.
    template <class F>
    std::vector<std::string> EngineHearsAfter(F f) {
        OnLogic(f);
        sim::Settle();
        return OnLogic([] { return EngineDouble::Get().Take(); });
    }
    /// All reports of one kind that the application gets, with what they say.
    std::vector<std::string> Heard(std::string_view method) {
        sim::Settle();
        std::vector<std::string> reports = application.Heard();
        std::erase_if(reports, [&](const std::string& report) { return !report.starts_with(method); });
        return reports;
    }

    sim::Conference conf;
};
