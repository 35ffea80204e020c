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

    /// The conference-control library's notification entry. `length` bytes of `data` are copied; a pointer
    /// without a length is not followed.
    static void OnOkoConfctrlNotify(uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                                    uint32_t length);
    /// The data-conference library's notification entry. The id tells whether `data` points to a record or to
    /// a text.
    static void OnDataConfNotify(uint32_t msgId, uint32_t param1, uint32_t param2, uint32_t param3,
                                 void* data);

    /// Sends one of the library's own messages, with any object as its record.
    static void Post(uint32_t msgId, uint32_t param1 = 0, uint32_t param2 = 0, MsgPayload data = {});

    /// The application's callback for numbered events of login, registration and the like; null for none.
    using LogicEventCallback = void (*)(uint32_t msgId, int param1, int param2, void* data, int length);
    void SetSipCallback(LogicEventCallback callback) { m_logicEventCallback.store(callback); }
    /// Reports such an event when the running task has returned. TaskOrder::First puts it before the task's
    /// other reports. The bytes are copied.
    void NotifyLogicEvent(uint32_t msgId, int param1 = 0, int param2 = 0, const void* data = nullptr,
                          int length = 0, TaskOrder order = TaskOrder::InTurn);

    /// Notifies the application under a number of qvo/notifications.h. The callback object that the number
    /// belongs to is told, and the C function, unless both callback objects of conference management are
    /// registered. `result` may be a code of any library. The application is called when the running task has
    /// returned.
    static void NotifyUI(uint32_t msgId, int result = 0, uint32_t param = 0, uint32_t extra = 1) {
        SendNotice(msgId, result, param, {}, extra);
    }
    /// The same with the record that belongs to the number (NoticeRecords.h): a pointer, which may be null,
    /// or a shared_ptr.
    template <uint32_t msgId, class Data>
    static void NotifyUI(int result, uint32_t param, const Data& data, uint32_t extra = 1) {
        static_assert(std::is_same_v<NoticeHeldBy<Data>, NoticeRecord<msgId>>, "see NoticeRecords.h");
        if constexpr (std::is_same_v<Data, uintptr_t>) {
            SendNotice(msgId, result, param, NotifyData::Number(data), extra);
        } else {
            SendNotice(msgId, result, param, data, extra);
        }
    }

    /// Delivers notifications to the application (UIDispatcher).
    using NoticeReceiver = void (*)(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                                    uint32_t extra);
    void SetNoticeReceiver(NoticeReceiver receiver) { m_noticeReceiver.store(receiver); }

    static const char* GetModuleName(CK_MSG_MODULE module);
    /// The message's name, or null for an id that the module does not have.
    static const char* GetMsgDesc(CK_MSG_MODULE module, uint32_t msgId);
    /// Keeps the ids of the modules apart where they share one map.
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
    /// Queues the message with the bytes or the object that came with it.
    static void DealMsgCommonLogic(size_t place, OkoMsgData msg, Bytes record = {});
    /// The message's number among all that may have an observer; none for an unknown one.
    static std::optional<size_t> GetPlace(CK_MSG_MODULE module, uint32_t msgId);
    static void SendNotice(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                           uint32_t extra);

    MsgDispatcher m_dispatcher;
    std::atomic<LogicEventCallback> m_logicEventCallback{nullptr};
    std::atomic<NoticeReceiver> m_noticeReceiver{nullptr};
};
