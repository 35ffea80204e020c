#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

#include "msgcenter/OkoMsgData.h"

/// Receives messages, on the logic thread. Most classes use a MsgTable instead of deriving from this one.
class IMsgObserver {
public:
    IMsgObserver() = default;
    IMsgObserver(const IMsgObserver&) = delete;
    IMsgObserver& operator=(const IMsgObserver&) = delete;
    virtual ~IMsgObserver();

    virtual void OnRecvOkoMsg(const OkoMsgData&) {}
    virtual void OnRecvRtcMsg(const OkoMsgData&) {}
    virtual void OnRecvDataMsg(const OkoMsgData&) {}
};

/// Knows the observer of each message. Any thread; messages are delivered on the logic thread.
class MsgDispatcher {
public:
    /// An id has one observer. While it has one, further observers are ignored.
    void RegisterObserver(uint32_t msgId, IMsgObserver& observer);
    void RegisterDataObserver(uint32_t msgId, IMsgObserver& observer);
    /// Removes the id's observer.
    void UnregisterObserver(uint32_t msgId);
    void UnregisterDataObserver(uint32_t msgId);
    /// Removes this observer from all its ids, and waits until no message is being delivered to it. On the
    /// logic thread it does not wait, because the caller may be that delivery.
    void RemoveObserver(IMsgObserver& observer);

    void NotifyObs(const OkoMsgData& msg);  ///< for tests

private:
    friend class MsgCenter;
    using Observer = std::atomic<IMsgObserver*>;

    /// `messages` is the number of messages that the message centre knows. Each has a place in the table.
    explicit MsgDispatcher(size_t messages);
    Observer* Find(CK_MSG_MODULE module, uint32_t msgId);
    static void Register(Observer* place, IMsgObserver& observer);
    void Notify(Observer& place, const OkoMsgData& msg);

    const std::unique_ptr<Observer[]> m_places;
    const std::span<Observer> m_observers;
    std::atomic<IMsgObserver*> m_running{nullptr};
};
