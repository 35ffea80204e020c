/*
 * Keeps one atomic observer pointer for each message that MsgCenter can place, and passes a
 * message to the observer found there. Registering and unregistering touch a single place.
 * Delivery and removal meet through m_running, which holds the observer being called: removal
 * first empties the places, then lets the logic thread finish what it is running.
 */
#include "msgcenter/MsgDispatcher.h"

#include <optional>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

IMsgObserver::~IMsgObserver() {
    LOG(Info) << "IMsgObserver::~IMsgObserver(). m_stopRunFlag: " << MsgMainThreadMgr::IsStopped();
    // By now the derived part is gone, and a virtual call would reach only the empty methods of
    // this base. A derived class that needs its own members while receiving must remove itself
    // earlier, as MsgTable does in its destructor.
    if (!MsgMainThreadMgr::IsStopped()) MsgCenter::GetInstance().GetMsgDispatcher().RemoveObserver(*this);
}

// make_unique sets every place to null, which means unobserved. The span reads m_places, so
// m_places must stay declared before m_observers.
MsgDispatcher::MsgDispatcher(size_t messages)
    : m_places(std::make_unique<Observer[]>(messages)), m_observers(m_places.get(), messages) {}

MsgDispatcher::Observer* MsgDispatcher::Find(CK_MSG_MODULE module, uint32_t msgId) {
    const std::optional<size_t> place = MsgCenter::GetPlace(module, msgId);
    return place ? &m_observers[*place] : nullptr;
}

void MsgDispatcher::RegisterObserver(uint32_t msgId, IMsgObserver& observer) {
    Register(Find(CK_MSG_MODULE_OKO, msgId), observer);
}

void MsgDispatcher::RegisterDataObserver(uint32_t msgId, IMsgObserver& observer) {
    Register(Find(CK_MSG_MODULE_DATA, msgId), observer);
}

void MsgDispatcher::Register(Observer* place, IMsgObserver& observer) {
    IMsgObserver* noObserver = nullptr;
    // The exchange succeeds only on an empty place, so two threads that register at once cannot
    // overwrite each other. The loser gets no report.
    if (place) place->compare_exchange_strong(noObserver, &observer);
}

void MsgDispatcher::UnregisterObserver(uint32_t msgId) {
    // This clears the place whoever holds it, and does not wait: a delivery that has already begun
    // may still be running afterwards.
    if (Observer* place = Find(CK_MSG_MODULE_OKO, msgId)) *place = nullptr;
}

void MsgDispatcher::UnregisterDataObserver(uint32_t msgId) {
    if (Observer* place = Find(CK_MSG_MODULE_DATA, msgId)) *place = nullptr;
}

void MsgDispatcher::RemoveObserver(IMsgObserver& observer) {
    for (Observer& place : m_observers) {
        // Set again for each place, because a failed exchange overwrites it with the value found.
        IMsgObserver* expected = &observer;
        if (place.load(std::memory_order_relaxed) == expected) {
            place.compare_exchange_strong(expected, nullptr);
        }
    }
    // On the logic thread, this call may come from the running delivery itself, so it would wait for ever.
    if (MsgMainThreadMgr::IsLogicThread() || !m_running) return;
    auto& logic = MsgMainThreadMgr::GetInstance();
    auto nothing = [] {};
    // Tasks run in order, so when the empty one has run, the delivery that was running before it
    // is over. A refusal means that the thread is stopping, perhaps still inside that delivery, so
    // the end of the thread is awaited instead.
    if (!logic.PushCmd("RemoveObserver", nothing)) logic.WaitForEnd();
}

void MsgDispatcher::NotifyObs(const OkoMsgData& msg) {
    if (Observer* place = Find(msg.module, msg.msgId)) Notify(*place, msg);
}

void MsgDispatcher::Notify(Observer& place, const OkoMsgData& msg) {
    // RemoveObserver empties the place and then reads m_running. Here m_running is set and then the place is
    // read again. So at least one of the two threads notices the other.
    IMsgObserver* observer = place.load();
    // An observer may cause another delivery from within its own method. If A's method leads to a
    // message for B, m_running goes from A to B and back to A, so it does not become null while A
    // is still running.
    IMsgObserver* const outerObserver = observer ? m_running.exchange(observer) : m_running.load();
    struct Delivered {
        std::atomic<IMsgObserver*>& running;
        IMsgObserver* outerObserver;
        ~Delivered() { running.store(outerObserver, std::memory_order_release); }
    } const delivered{m_running, outerObserver};
    // If the place was emptied or given to another observer in between, the message is dropped and
    // logged, not passed to the newcomer.
    observer = place.load() == observer ? observer : nullptr;
    if (!observer) {
        LOG(Error) << "msg id observer is null id is: " << msg.msgId + MsgCenter::GetMsgOffset(msg.module);
        return;
    }
    switch (msg.module) {
        case CK_MSG_MODULE_OKO:
            return observer->OnRecvOkoMsg(msg);
        case CK_MSG_MODULE_RTC:
            return observer->OnRecvRtcMsg(msg);
        case CK_MSG_MODULE_DATA:
            return observer->OnRecvDataMsg(msg);
        case CK_MSG_MODULE_UI:
            return;
    }
}
