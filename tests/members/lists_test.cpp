#include <gmock/gmock.h>

#include "confctrl/ConfMemberManager.h"
#include "confctrl/SortedContainer.h"
#include "confctrl/in_conference.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "support/application.h"

// Who is there, as the application is told, while people come, change and go in the simulated world.

namespace {

using testing::ElementsAre;

class Members : public InConference {
protected:
    void Enter(const sim::ConferenceInfo& info, const std::string& password = {}) {
        InConference::Enter(info, password);
        Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
    }
    std::vector<std::string> Names() {
        sim::Settle();
        return OnLogic([] {
            std::vector<std::string> names;
            for (const auto& attendee : *CallbackToQvosdkHelper::GetAttendeeList())
                names.push_back(attendee.name);
            return names;
        });
    }

    Application application;
};

TEST_F(Members, EverybodySeesWhoComesAndGoes) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    world->Join("Bert");
    EXPECT_THAT(Names(), ElementsAre("User", "Anna", "Bert"));
    anna.Leave();
    EXPECT_THAT(Names(), ElementsAre("User", "Bert", "Anna"));  // absent
}

}  // namespace
