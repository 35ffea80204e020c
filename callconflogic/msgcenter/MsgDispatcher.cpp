#include "msgcenter/MsgDispatcher.h"

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

IMsgObserver::~IMsgObserver() {
    LOG(Info) << "IMsgObserver::~IMsgObserver(). m_stopRunFlag: " << MsgMainThreadMgr::IsStopped();
    if (!MsgMainThreadMgr::IsStopped()) MsgCenter::GetInstance().GetMsgDispatcher().RemoveObserver(*this);
}

void MsgDispatcher::RegisterObserver(uint32_t msgId, IMsgObserver& observer) {
    Register(msgId + MsgCenter::GetMsgOffset(CK_MSG_MODULE_OKO), observer);
}

void MsgDispatcher::RegisterDataObserver(uint32_t msgId, IMsgObserver& observer) {
    Register(msgId + MsgCenter::GetMsgOffset(CK_MSG_MODULE_DATA), observer);
}

void MsgDispatcher::Register(uint32_t key, IMsgObserver& observer) {
    std::lock_guard lock(m_mutex);
    m_observers.emplace(key, &observer);
}

void MsgDispatcher::UnregisterObserver(uint32_t msgId) {
    std::lock_guard lock(m_mutex);
    m_observers.erase(msgId);
}

void MsgDispatcher::RemoveObserver(IMsgObserver& observer) {
    std::unique_lock lock(m_mutex);
    std::erase_if(m_observers, [&](const auto& entry) { return entry.second == &observer; });
    if (!MsgMainThreadMgr::IsLogicThread()) m_delivered.wait(lock, [&] { return m_running != &observer; });
}

void MsgDispatcher::NotifyObs(const OkoMsgData& msg) {
    const uint32_t key = msg.msgId + MsgCenter::GetMsgOffset(msg.module);
    IMsgObserver* observer = nullptr;
    {
        std::lock_guard lock(m_mutex);
        if (auto entry = m_observers.find(key); entry != m_observers.end()) observer = entry->second;
        m_running = observer;
    }
    if (!observer) {
        LOG(Error) << "msg id observer is null id is: " << key;
        return;
    }
    const auto deliver = [&] {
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
    };
    struct Delivered {
        MsgDispatcher& dispatcher;
        ~Delivered() {
            std::lock_guard lock(dispatcher.m_mutex);
            dispatcher.m_running = nullptr;
            dispatcher.m_delivered.notify_all();
        }
    } delivered{*this};
    deliver();
}
