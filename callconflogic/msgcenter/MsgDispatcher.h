#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <unordered_map>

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

/// Knows the one observer of each message id. Any thread; messages are delivered on the logic thread.
class MsgDispatcher {
public:
    /// The first observer of an id keeps it until it is removed; later ones are ignored.
    void RegisterObserver(uint32_t msgId, IMsgObserver& observer);
    void RegisterDataObserver(uint32_t msgId, IMsgObserver& observer);
    /// Removes the id's observer, whichever it is.
    void UnregisterObserver(uint32_t msgId);
    /// Removes all ids of this observer. Returns when no message is being delivered to it, unless it is
    /// called on the logic thread, from inside the delivery.
    void RemoveObserver(IMsgObserver& observer);

    void NotifyObs(const OkoMsgData& msg);

private:
    void Register(uint32_t key, IMsgObserver& observer);

    std::mutex m_mutex;
    std::condition_variable m_delivered;
    std::unordered_map<uint32_t, IMsgObserver*> m_observers;
    IMsgObserver* m_running = nullptr;
};
