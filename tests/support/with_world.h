#pragma once

#include <gmock/gmock.h>

#include <mutex>
#include <string>
#include <vector>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/capi/member_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/mgr_records.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/confctrl.h"
#include "sim/world.h"
#include "support/leave_all.h"
#include "told/UIDispatcher.h"

/// Below the library is the conference control of the simulated world, above it an application with only the
/// C notification function.
class WithWorld : public testing::Test {
protected:
    struct Notice {
        uint32_t id;
        int result;
        uint32_t param;
        std::string record;  ///< empty unless a test reads the record of this notification

        template <class Record>
        Record As() const {
            Record copy{};
            EXPECT_EQ(record.size(), sizeof copy) << "notification " << id;
            record.copy(reinterpret_cast<char*>(&copy), sizeof copy);
            return copy;
        }
    };

    WithWorld() {
        s_current = this;
        oko_confctrl_init();
        oko_confctrl_register_process_notifiy(&MsgCenter::OnOkoConfctrlNotify);
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
        UIDispatcher::GetInstance().SetUiNotifyCallback(&Tell);
    }
    ~WithWorld() override {
        UIDispatcher::GetInstance().SetUiNotifyCallback(nullptr);
        LeaveAllConferences();
        oko_confctrl_uninit();
        EXPECT_EQ(sim::InnerMemoryInUse(), 0u);
    }

    template <class F>
    static auto OnLogic(F f) {
        return RunOnLogic("test", f);
    }
    template <class F>
    static void Do(F f) {
        OnLogic(f);
        sim::Settle();
    }

    /// Waits until no work is left. Returns the notifications since the last call of Forget.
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

private:
    static void Tell(unsigned int id, int result, unsigned int param, const void* data, unsigned int) {
        const size_t size = id == UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY
                                ? sizeof(QVOSDK::tagJoinShareConfParamInfo)
                            : id == UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY ? sizeof(tagQvoSwitchRoleNotify)
                                                                    : 0;
        std::lock_guard lock(s_current->m_mutex);
        s_current->m_told.push_back({id, result, param, std::string(static_cast<const char*>(data), size)});
    }

    static inline WithWorld* s_current = nullptr;

    std::mutex m_mutex;
    std::vector<Notice> m_told;
};
