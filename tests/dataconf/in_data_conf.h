/*
 * Puts the user into a data conference before each test and offers helpers to run time, read
 * reports and count library calls. The constructor enters a conference, fetches the data
 * conference's parameters through TakeParams and hands them to the conference object. It then
 * drops all reports and calls so far, so a test sees only its own. Time moves only through Wait.
 */
#pragma once

#include "confctrl/in_conference.h"
#include "dataconf/DataLogicManager.h"
#include "oko_confctrl/join_payloads.h"
#include "sim/data_conf.h"
#include "support/application.h"

using namespace std::chrono_literals;

/// The user is in the data conference of a conference. The clock is stopped.
class InDataConf : public InConference {
protected:
    explicit InDataConf(sim::MediaEngine engine = sim::MediaEngine::Nmx) {
        // The clock is taken over before anything is entered, so that timers started on the way in
        // depend on Wait too.
        sim::Clock::TakeOver();
        OnLogic([&] { front.SetRemoteControlCapacity(1); });
        Enter({.id = "123", .engine = engine});
        oko_confctrl_register_process_notifiy(&TakeParams);
        oko_confctrl_get_data_conf_param(conf->GetConfDetail().confHandle, nullptr);
        sim::Settle();
        // TakeParams has stored the answer by now, because the simulation was settled after the
        // request.
        Do([&] { conf->HandleBigParamNotify(0, &s_params, 0); });
        Heard();
        Library().ClearCalls();
    }
    ~InDataConf() override {
        Do([&] { front.LeaveDataConf(); });
    }

    static sim::World& Library() { return sim::World::Get(); }
    static size_t Count(const std::string& operation) { return Library().Calls(operation).size(); }
    /// Waits in steps, so that timers which start meanwhile run as well.
    static void Wait(sim::milliseconds time) {
        // Wait(2500ms) advances by 1 s, 1 s and 500 ms, and settles before the first step and
        // after each one.
        for (sim::Settle(); time > 0ms; sim::Settle()) {
            const sim::milliseconds step = std::min<sim::milliseconds>(time, 1s);
            sim::Clock::Advance(step);
            time -= step;
        }
    }

    std::vector<std::string> Heard() {
        sim::Settle();
        return application.Heard();
    }
    template <class F>
    std::vector<std::string> After(F f) {
        Do(f);
        return Heard();
    }
    void ShareScreen() {
        EXPECT_EQ(OnLogic([&] { return front.StartMultiScreenShare(0, 0, 0, 0); }), SDKERR_SUCCESS);
        Heard();
        EXPECT_TRUE(OnLogic([&] { return front.IsSendSharing(); }));
    }

    Application application;
    DataLogicManager& front = DataLogicManager::GetInstance();

private:
    // Takes a copy of the parameters and passes every event on to MsgCenter, whose place as the
    // receiver it has taken. It is a plain callback, hence the static storage.
    static void TakeParams(uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
        if (event == CONFCTRL_E_EVT_DATACONF_PARAMS_RESULT && record) {
            s_params = *static_cast<const tagCONFCTRL_S_DATACONF_PARAMS*>(record);
        }
        MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
    }

    static inline tagCONFCTRL_S_DATACONF_PARAMS s_params{};
};
