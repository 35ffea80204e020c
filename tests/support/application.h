#pragma once

#include <any>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <typeindex>
#include <vector>

#include "every_callback.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "told/UIDispatcher.h"

/// An application that has registered an object for every callback interface. It keeps each report as a text:
/// "OnConfIsLockedChanged 1", with "{}" for a record, "[3]" for a list of three, and "[1001 1002]" for a list
/// of participants with these userIds.
class Application final : public EveryCallback<Application> {
public:
    Application() {
        Register(All());
        Heard();  // drops the states of the devices, which a new object is told at once
    }
    ~Application() { Unregister(All()); }

    /// Waits until no report is on its way. Returns those since the last call, in order.
    std::vector<std::string> Heard() {
        MsgMainThreadMgr::GetInstance().WaitUntilIdle();
        std::lock_guard lock(m_mutex);
        return std::exchange(m_heard, {});
    }
    /// The last record of this type that was reported. Arrays that it points to are freed already.
    template <class Record>
    Record Last() {
        std::lock_guard lock(m_mutex);
        const std::any& record = m_records[typeid(Record)];
        return record.has_value() ? std::any_cast<Record>(record) : Record{};
    }

    /// Calls `act` inside a later report; `number` 1 is the next one. `act` may delete this object.
    void CallDuringReport(size_t number, std::function<void()> act) {
        std::lock_guard lock(m_mutex);
        m_reportsBeforeAct = number;
        m_act = std::move(act);
    }

    /// Ignore takes the application's object for one interface away, Listen registers it again.
    template <class Interface>
    void Ignore() {
        Set<Interface>(nullptr);
    }
    template <class Interface>
    void Listen() {
        Set<Interface>(this);
    }

private:
    friend EveryCallback<Application>;

    template <class... Args>
    void Hear(const char* method, const Args&... args) {
        std::unique_lock lock(m_mutex);
        std::string& text = m_heard.emplace_back(method);
        ((text += ' ' + Show(args)), ...);
        if (m_reportsBeforeAct == 0 || --m_reportsBeforeAct > 0) return;
        const auto act = std::move(m_act);
        lock.unlock();
        act();
    }

    template <class Value>
    std::string Show(const Value& value) {
        if constexpr (std::is_same_v<Value, const char*>) {
            return value ? value : "null";
        } else if constexpr (std::is_pointer_v<Value>) {
            return value ? ShowRecord(*value) : "null";
        } else if constexpr (std::is_class_v<Value>) {
            return ShowRecord(value);
        } else {
            return std::to_string(value);
        }
    }
    template <class Record>
    std::string ShowRecord(const Record& record) {
        m_records[typeid(Record)] = record;
        if constexpr (requires { record.attendees->userId; }) {
            std::string people;
            for (uint32_t i = 0; i < record.attendeeSize; ++i) {
                people += (i ? " " : "") + std::to_string(record.attendees[i].userId);
            }
            return '[' + people + ']';
        } else if constexpr (requires { record.count; }) {
            return '[' + std::to_string(record.count) + ']';
        } else {
            return "{}";
        }
    }

    template <class Interface>
    static void Set(Interface* object) {
        if constexpr (std::is_same_v<Interface, IQvoVideoInfoNotifyCallback>) {
            for (const VideoView view :
                 {VideoView::Local, VideoView::Major, VideoView::Normal, VideoView::Share})
                Callback(view).Set(object);
        } else if constexpr (std::is_same_v<Interface, IQvoPrivateE2EENotifyCallback>) {
            UIDispatcher::GetInstance().E2EESlot().Set(object);
        } else {
            UIDispatcher::GetInstance().Set(object);
        }
    }
    template <class... Interfaces>
    void Register(std::tuple<Interfaces*...>) {
        (Set<Interfaces>(this), ...);
    }
    template <class... Interfaces>
    void Unregister(std::tuple<Interfaces*...>) {
        (Set<Interfaces>(nullptr), ...);
    }

    std::mutex m_mutex;
    std::vector<std::string> m_heard;
    std::map<std::type_index, std::any> m_records;
    size_t m_reportsBeforeAct = 0;
    std::function<void()> m_act;
};
