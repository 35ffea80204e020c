#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <optional>

#include "msgcenter/InternalMsgIds.h"
#include "msgcenter/MsgDispatcher.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/NoticeTypes.h"
#include "msgcenter/NotifyData.h"
#include "msgcenter/OkoMsgData.h"

/// Takes all events of the lower libraries and all messages that the library sends to itself, and delivers
/// each on the logic thread to its one observer. Any thread.
class MsgCenter {
public:
    static MsgCenter& GetInstance();

    MsgDispatcher& GetMsgDispatcher() { return m_dispatcher; }

    /// Receives the events of conference control. Copies `length` bytes of `data`; if `length` is 0, `data`
    /// is not read.
    static void OnOkoConfctrlNotify(uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                                    uint32_t length);
    /// Receives the events of the data conference. The id tells whether `data` points to a record or to a
    /// text.
    static void OnDataConfNotify(uint32_t msgId, uint32_t param1, uint32_t param2, uint32_t param3,
                                 void* data);

    /// Sends one of the library's own messages, with any object as its record.
    static void Post(uint32_t msgId, uint32_t param1 = 0, uint32_t param2 = 0, MsgPayload data = {});

    /// The application's function for login events (qvo/login_events.h). Null removes it.
    using LogicEventCallback = void (*)(uint32_t msgId, int param1, int param2, void* data, int length);
    void SetSipCallback(LogicEventCallback callback) { m_logicEventCallback.store(callback); }
    /// Reports a login event to the application when the running task has returned. TaskOrder::First puts it
    /// before the task's other reports. The bytes are copied.
    void NotifyLogicEvent(uint32_t msgId, int param1 = 0, int param2 = 0, const void* data = nullptr,
                          int length = 0, TaskOrder order = TaskOrder::InTurn);

    /// Sends a notification of qvo/notifications.h to the application: to the callback object that the number
    /// belongs to, and to the C notification function, unless both callback objects of conference management
    /// are registered. `result` may be a code of any library. The application is called when the running task
    /// has returned.
    static void NotifyUI(uint32_t msgId, int result = 0, uint32_t param = 0, uint32_t extra = 1) {
        SendNotice(msgId, result, param, {}, extra);
    }
    /// Sends a notification with its record (NoticeRecords.h). `data` is a shared_ptr or a pointer, which may
    /// be null.
    template <uint32_t msgId, class Data>
    static void NotifyUI(int result, uint32_t param, const Data& data, uint32_t extra = 1) {
        static_assert(std::is_same_v<NoticeHeldBy<Data>, NoticeRecord<msgId>>, "see NoticeRecords.h");
        if constexpr (std::is_same_v<Data, uintptr_t>) {
            SendNotice(msgId, result, param, NotifyData::Number(data), extra);
        } else {
            SendNotice(msgId, result, param, data, extra);
        }
    }

    /// The function that delivers notifications to the application (UIDispatcher).
    using NoticeReceiver = void (*)(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                                    uint32_t extra);
    void SetNoticeReceiver(NoticeReceiver receiver) { m_noticeReceiver.store(receiver); }

    static const char* GetModuleName(CK_MSG_MODULE module);
    /// Returns the message's name, or null if the module has no message with this id.
    static const char* GetMsgDesc(CK_MSG_MODULE module, uint32_t msgId);
    /// Returns a number to add to the module's ids, so that messages of several modules can be in one map.
    static constexpr uint32_t GetMsgOffset(CK_MSG_MODULE module) {
        return module == CK_MSG_MODULE_RTC ? 200000 : module == CK_MSG_MODULE_DATA ? 100000 : 0;
    }
    static bool IsNeedPrintLog(CK_MSG_MODULE module, uint32_t msgId);

private:
    friend class MsgDispatcher;
    class Task;
    struct Bytes {
        const void* data;
        size_t size;
    };

    MsgCenter();
    /// Queues the message together with the bytes or the object that belong to it.
    static void DealMsgCommonLogic(size_t place, OkoMsgData msg, Bytes record = {});
    /// Returns the message's place in the dispatcher's table, or nothing for an unknown message.
    static std::optional<size_t> GetPlace(CK_MSG_MODULE module, uint32_t msgId);
    static void SendNotice(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                           uint32_t extra);

    MsgDispatcher m_dispatcher;
    std::atomic<LogicEventCallback> m_logicEventCallback{nullptr};
    std::atomic<NoticeReceiver> m_noticeReceiver{nullptr};
};
