#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/UIDispatcher.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/operations.h"
#include "qvo/capi/member_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/mgr_records.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/confctrl.h"
#include "sim/world.h"

/// A conference object whose user is in a conference of the simulated world already, and the application,
/// which is told of it.
class InConference : public testing::Test {
protected:
    struct Notice {
        uint32_t id;
        int result;
        uint32_t param;
        std::string record;  ///< of those that a test looks into

        template <class Record>
        Record As() const {
            Record copy{};
            EXPECT_EQ(record.size(), sizeof copy) << "notification " << id;
            record.copy(reinterpret_cast<char*>(&copy), sizeof copy);
            return copy;
        }
    };

    template <class F>
    static auto OnLogic(F f) {
        return RunOnLogic("test", f);
    }
    template <class F>
    static void Do(F f) {
        OnLogic(f);
        sim::Settle();
    }

    InConference() {
        s_current = this;
        oko_confctrl_init();
        oko_confctrl_register_process_notifiy(&Hear);
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
        UIDispatcher::GetInstance().SetUiNotifyCallback(&Tell);
    }
    ~InConference() override {
        OnLogic([&] { Drop(); });
        UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr);
        oko_confctrl_uninit();
        EXPECT_EQ(sim::InnerMemoryInUse(), 0u);
    }

    void Enter(sim::ConferenceInfo info, const std::string& password = {}) {
        world.emplace(sim::World::Get().AddConference(info));
        tagCONFCTRL_S_JOIN_CONF_PARAM join{};
        world->Id().copy(join.confId, sizeof join.confId - 1);
        password.copy(join.confPwd, sizeof join.confPwd - 1);
        oko_confctrl_join_conf(join);
        sim::Settle();
        ASSERT_NE(m_confHandle, 0u);
        oko_confctrl_report_joinconf(m_confHandle, {});
        sim::Settle();
        OnLogic([&] { conf = NewConf(info); });
        sim::World::Get().ClearCalls();
        Forget();
    }
    std::unique_ptr<IConference> NewConf(const sim::ConferenceInfo& info) {
        auto made = MakeConference(info.isVideo, static_cast<uint32_t>(info.engine));
        made->GetConfDetail().confHandle = m_confHandle;
        return made;
    }
    /// As the factory does it.
    void Drop() {
        if (!conf) return;
        conf->Close();
        Retire(std::move(conf));
    }

    /// Everything that the application was told since Forget, when nothing is left to do.
    std::vector<Notice> Told() {
        sim::Settle();
        std::lock_guard lock(m_mutex);
        return m_told;
    }
    std::vector<Notice> Told(uint32_t id) {
        std::vector<Notice> told = Told();
        std::erase_if(told, [&](const Notice& notice) { return notice.id != id; });
        return told;
    }
    void Forget() {
        sim::Settle();
        std::lock_guard lock(m_mutex);
        m_told.clear();
    }

    std::optional<sim::Conference> world;
    std::unique_ptr<IConference> conf;

private:
    static void Hear(uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
        if (event == CONFCTRL_E_EVT_JOIN_CONF_RESULT) s_current->m_confHandle = param1;
        MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
    }
    static void Tell(unsigned int id, int result, unsigned int param, const void* data, unsigned int) {
        const size_t size = id == UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY
                                ? sizeof(QVOSDK::tagJoinShareConfParamInfo)
                            : id == UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY ? sizeof(tagQvoSwitchRoleNotify)
                                                                    : 0;
        std::lock_guard lock(s_current->m_mutex);
        s_current->m_told.push_back({id, result, param, std::string(static_cast<const char*>(data), size)});
    }

    static inline InConference* s_current = nullptr;

    std::atomic<uint32_t> m_confHandle{0};
    std::mutex m_mutex;
    std::vector<Notice> m_told;
};
