#pragma once

#include <gtest/gtest.h>

#include <mutex>
#include <string>
#include <vector>

#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/event_records.h"
#include "oko_confctrl/operations.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/confctrl.h"
#include "sim/world.h"
#include "support/leave_all.h"

/// Takes the library's place, and keeps the events that conference control raises.
class LibraryDouble {
public:
    struct Event {
        uint32_t id;
        uint32_t param1;
        uint32_t param2;
        std::vector<char> record;

        template <class Record>
        const Record& As() const {
            EXPECT_EQ(record.size(), sizeof(Record)) << "event " << id;
            static const Record none{};
            return record.size() == sizeof(Record) ? *reinterpret_cast<const Record*>(record.data()) : none;
        }
    };

    LibraryDouble() {
        s_current = this;
        oko_confctrl_init();
        oko_confctrl_register_process_notifiy(
            [](uint32_t id, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
                const char* bytes = static_cast<const char*>(record);
                std::lock_guard lock(s_current->m_mutex);
                s_current->m_events.push_back({id, param1, param2, {bytes, bytes + length}});
            });
    }
    ~LibraryDouble() {
        LeaveAllConferences();
        oko_confctrl_uninit();
        Forget();
        EXPECT_EQ(sim::InnerMemoryInUse(), 0u);
    }

    /// Waits until no work is left. Returns the events with this id since the last call of Forget.
    std::vector<Event> Heard(uint32_t id) {
        sim::Settle();
        std::lock_guard lock(m_mutex);
        std::vector<Event> wanted;
        for (const Event& event : m_events) {
            if (event.id == id) wanted.push_back(event);
        }
        return wanted;
    }
    /// The ids of all these events, in order.
    std::vector<uint32_t> Order() {
        sim::Settle();
        std::lock_guard lock(m_mutex);
        std::vector<uint32_t> ids;
        for (const Event& event : m_events) ids.push_back(event.id);
        return ids;
    }
    /// Frees the events' memory and forgets the events.
    void Forget() {
        sim::Settle();
        std::lock_guard lock(m_mutex);
        for (Event& event : m_events) oko_confctrl_free_msg_inner_mem(event.id, event.record.data());
        m_events.clear();
    }

    /// Asks to join. Returns the handle from the answer.
    uint32_t AskToJoin(const std::string& confId, const std::string& password = {}, uint32_t handle = 0) {
        tagCONFCTRL_S_JOIN_CONF_PARAM param{};
        param.confHandle = handle;
        confId.copy(param.confId, sizeof param.confId - 1);
        password.copy(param.confPwd, sizeof param.confPwd - 1);
        EXPECT_EQ(oko_confctrl_join_conf(param), 0);
        const auto answers = Heard(CONFCTRL_E_EVT_JOIN_CONF_RESULT);
        return answers.empty() ? 0 : answers.back().param1;
    }
    /// Joins, and waits until the lists have come.
    uint32_t Join(const std::string& confId, const std::string& password = {}) {
        const uint32_t handle = AskToJoin(confId, password);
        EXPECT_EQ(oko_confctrl_report_joinconf(handle, {}), 0);
        EXPECT_EQ(oko_confctrl_subscribe_conf_info(handle), 0);
        sim::Settle();
        return handle;
    }

private:
    static inline LibraryDouble* s_current = nullptr;

    std::mutex m_mutex;
    std::vector<Event> m_events;
};
