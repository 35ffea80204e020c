#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

#include "msgcenter/OkoMsgData.h"

/// Receives messages, on the logic thread. MsgTable is the usual way to be one.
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

/// Has the observer of each message. Any thread; messages are delivered on the logic thread.
class MsgDispatcher {
public:
    /// The first observer of an id keeps it until it is removed; later ones are ignored.
    void RegisterObserver(uint32_t msgId, IMsgObserver& observer);
    void RegisterDataObserver(uint32_t msgId, IMsgObserver& observer);
    /// Removes the id's observer, whichever it is.
    void UnregisterObserver(uint32_t msgId);
    void UnregisterDataObserver(uint32_t msgId);
    /// Removes all ids of this observer. Returns when no message is being delivered to it, unless it is
    /// called on the logic thread, from inside the delivery.
    void RemoveObserver(IMsgObserver& observer);

    void NotifyObs(const OkoMsgData& msg);  ///< for tests

private:
    friend class MsgCenter;
    using Observer = std::atomic<IMsgObserver*>;

    /// One place for each message that the message centre knows.
    explicit MsgDispatcher(size_t messages);
    Observer* Find(CK_MSG_MODULE module, uint32_t msgId);
    static void Register(Observer* place, IMsgObserver& observer);
    void Notify(Observer& place, const OkoMsgData& msg);

    const std::unique_ptr<Observer[]> m_places;
    const std::span<Observer> m_observers;
    std::atomic<IMsgObserver*> m_running{nullptr};
};
