#pragma once

#include <cstdint>
#include <span>

#include "msgcenter/MsgCenter.h"

/// A message, and the method of T that receives it.
template <class T>
struct MsgRow {
    uint32_t msgId;
    void (T::*handler)(const OkoMsgData& msg);
    bool onRequest = false;  ///< observed only between Register(msgId) and Unregister(msgId)
};

/// Makes its owner the observer of the messages in a constant table. Declare it as the owner's last member:
/// then it is destroyed first, and no message arrives at a half-destroyed object.
///
///     const MsgRow<Join> Join::kRows[] = {
///         {CONFCTRL_E_EVT_CONF_OPERATE_TIMEOUT, &Join::OnConfOperateTimeOut}, ...};
///     Join::Join() : m_messages(*this, kRows) {}
template <class T>
class MsgTable final : private IMsgObserver {
public:
    /// Decides whether the owner accepts a message. Other messages are dropped.
    using Accepts = bool (T::*)(const OkoMsgData& msg) const;

    MsgTable(T& owner, std::span<const MsgRow<T>> rows, CK_MSG_MODULE module = CK_MSG_MODULE_OKO,
             Accepts accepts = nullptr)
        : m_owner(owner), m_rows(rows), m_module(module), m_accepts(accepts) {
        for (const MsgRow<T>& row : rows) {
            if (!row.onRequest) Register(row.msgId);
        }
    }
    ~MsgTable() override { Close(); }

    void Register(uint32_t msgId) {
        auto& dispatcher = MsgCenter::GetInstance().GetMsgDispatcher();
        m_module == CK_MSG_MODULE_DATA ? dispatcher.RegisterDataObserver(msgId, *this)
                                       : dispatcher.RegisterObserver(msgId, *this);
    }
    void Unregister(uint32_t msgId) {
        auto& dispatcher = MsgCenter::GetInstance().GetMsgDispatcher();
        m_module == CK_MSG_MODULE_DATA ? dispatcher.UnregisterDataObserver(msgId)
                                       : dispatcher.UnregisterObserver(msgId);
    }
    /// Stops observing, so that another object can observe the same messages.
    void Close() { MsgCenter::GetInstance().GetMsgDispatcher().RemoveObserver(*this); }

    /// Calls the method of the message's row. A message without a row is ignored.
    void Dispatch(const OkoMsgData& msg) {
        if (m_accepts && !(m_owner.*m_accepts)(msg)) return;
        for (const MsgRow<T>& row : m_rows) {
            if (row.msgId == msg.msgId) return (m_owner.*row.handler)(msg);
        }
    }

private:
    void OnRecvOkoMsg(const OkoMsgData& msg) override { Dispatch(msg); }
    void OnRecvDataMsg(const OkoMsgData& msg) override { Dispatch(msg); }

    T& m_owner;
    std::span<const MsgRow<T>> m_rows;
    CK_MSG_MODULE m_module;
    Accepts m_accepts;
};
