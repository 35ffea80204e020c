#pragma once

#include "confctrl/ConfMemberManager.h"
#include "confctrl/in_conference.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"

/// The user is in a conference of the simulated world, and the library gets all its lists.
class WithParticipants : public InConference {
protected:
    void Enter(const sim::ConferenceInfo& info, const std::string& password = {}) {
        InConference::Enter(info, password);
        Do([&] { oko_confctrl_subscribe_conf_info(conf->GetConfDetail().confHandle); });
        application.Heard();
    }
    void EnterAsHost(sim::ConferenceInfo info = {}) {
        info.hostPassword = "host";
        Enter(info, "host");
    }

    using List = CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo>;
    /// The names in a list for the application, in its order.
    std::vector<std::string> Names(List (*list)() = &CallbackToQvosdkHelper::GetAttendeeList) {
        sim::Settle();
        return OnLogic([=] {
            std::vector<std::string> names;
            for (const auto& attendee : *list()) names.push_back(attendee.name);
            return names;
        });
    }
    QVOSDK::tagAttendeeInfo Find(const std::string& name) {
        sim::Settle();
        return OnLogic([=] {
            for (const auto& attendee : *CallbackToQvosdkHelper::GetAttendeeList()) {
                if (attendee.name == name) return attendee;
            }
            return QVOSDK::tagAttendeeInfo{};
        });
    }
    /// The reports of one kind since the last call.
    std::vector<std::string> Heard(const std::string& method) {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [&](const std::string& report) { return !report.starts_with(method); });
        return heard;
    }
    template <class F>
    auto Ask(F question) {
        sim::Settle();
        return OnLogic([&] { return question(conf->GetConfDetail()); });
    }

    Application application;
};
