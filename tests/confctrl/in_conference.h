#pragma once

#include <memory>

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "support/with_world.h"

/// After `Enter`, the user is in a conference: `world` is the conference in the simulated world, and `conf`
/// the library's object for it.
class InConference : public WithWorld {
protected:
    InConference() {
        GetConfFactory();  // a conference needs the factory, which owns it
        s_confHandle = 0;
        oko_confctrl_register_process_notifiy(&Hear);
    }
    ~InConference() override {
        OnLogic([&] { Drop(); });
    }

    void Enter(sim::ConferenceInfo info, const std::string& password = {}) {
        world.emplace(sim::World::Get().AddConference(info));
        tagCONFCTRL_S_JOIN_CONF_PARAM join{};
        world->Id().copy(join.confId, sizeof join.confId - 1);
        password.copy(join.confPwd, sizeof join.confPwd - 1);
        oko_confctrl_join_conf(join);
        sim::Settle();
        ASSERT_NE(s_confHandle, 0u);
        oko_confctrl_report_joinconf(s_confHandle, {});
        sim::Settle();
        OnLogic([&] { conf = NewConf(info); });
        sim::World::Get().ClearCalls();
        Forget();
    }
    std::unique_ptr<IConference> NewConf(const sim::ConferenceInfo& info) {
        auto made = MakeConference(info.isVideo, static_cast<QVOSDK::tagConfServerType>(info.engine));
        made->GetConfDetail().confHandle = s_confHandle;
        return made;
    }
    /// Ends the conference object as the factory does.
    void Drop() {
        if (!conf) return;
        conf->Close();
        Retire(std::move(conf));
    }

    std::optional<sim::Conference> world;
    std::unique_ptr<IConference> conf;

private:
    static void Hear(uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
        if (event == CONFCTRL_E_EVT_JOIN_CONF_RESULT) s_confHandle = param1;
        MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
    }

    static inline std::atomic<uint32_t> s_confHandle{0};
};
