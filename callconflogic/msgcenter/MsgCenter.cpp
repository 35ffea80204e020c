/*
 * Brings events of the lower libraries and the library's own messages to the logic thread, and
 * sends notifications and login events on to the application. An incoming message is looked up in
 * a sorted table; its row gives the name, the log flag and the place of its observers.
 * DealMsgCommonLogic then queues a Task that carries a copy of the record, and the Task tells the
 * dispatcher when it runs on the logic thread. The way out, through SendNotice and
 * NotifyLogicEvent, does not use the dispatcher. The tables are constant, so any thread may search
 * them without a lock.
 */
#include "msgcenter/MsgCenter.h"

#include <algorithm>
#include <cstring>
#include <new>
#include <span>
#include <vector>

#include "msgcenter/ConfRequests.h"
#include "msgcenter/EventTexts.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/notifications.h"
#include "util/Log.h"
#include "util/Secret.h"

namespace {

// These messages are too frequent to be logged.
constexpr uint32_t kSilentOko[] = {1118, 1024, 65024, 64001, 64002, 62464, 62465, 1256, 62208};
constexpr uint32_t kSilentData[] = {1000, 3001, 3002};
constexpr uint32_t kSilentUi[] = {0, 114, 62, 66, 115, 86, 145, 149, 190, 191, 192, 193, 221, 218, 188};

struct Message {
    uint32_t id;
    bool isLogged;
    const char* name;
    // Set only for events of conference control. The other row macros leave it null, so it must be
    // tested before the call.
    void (*endTexts)(const MsgPayload& data) = nullptr;
};

constexpr bool IsLogged(std::span<const uint32_t> silent, uint32_t id) {
    return std::ranges::find(silent, id) == silent.end();
}

#define QVO_EVENT_ROW(id, name) Message{id, IsLogged(kSilentOko, id), #name, &EndEventTexts<id>},
#define QVO_OWN_ROW(id, name) Message{id, IsLogged(kSilentOko, id), #name},
#define QVO_DATA_ROW(id, name) Message{id, IsLogged(kSilentData, id), #name},
#define QVO_UI_ROW(id, name) Message{id, IsLogged(kSilentUi, id), #name},

// The order of the two lists matters: GetPlace and MessageAt count rows from the start of this
// table, and Find needs ascending ids across the seam between the lists too.
constexpr Message kOkoMessages[] = {OKO_CONFCTRL_EVENTS(QVO_EVENT_ROW) QVO_INTERNAL_MESSAGES(QVO_OWN_ROW)};
constexpr Message kDataMessages[] = {OKO_DATACONF_EVENTS(QVO_DATA_ROW)};
constexpr Message kUiMessages[] = {QVO_NOTIFICATIONS(QVO_UI_ROW)};

static_assert(std::ranges::is_sorted(kOkoMessages, {}, &Message::id), "in the order of the ids, for Find");
static_assert(std::ranges::is_sorted(kDataMessages, {}, &Message::id), "in the order of the ids, for Find");
static_assert(std::ranges::is_sorted(kUiMessages, {}, &Message::id), "in the order of the ids, for Find");

template <size_t N>
const Message* Find(const Message (&table)[N], uint32_t msgId) {
    // Finds the first row whose id is not lower than msgId, which may be another message: a search
    // for 0xFFF6 stops at 0xFFF7. That is why the id is compared again.
    const Message* row = std::ranges::lower_bound(table, msgId, {}, &Message::id);
    return row != std::end(table) && row->id == msgId ? row : nullptr;
}

const Message* FindMsg(CK_MSG_MODULE module, uint32_t msgId) {
    switch (module) {
        case CK_MSG_MODULE_OKO:
            return Find(kOkoMessages, msgId);
        case CK_MSG_MODULE_DATA:
            return Find(kDataMessages, msgId);
        case CK_MSG_MODULE_UI:
            return Find(kUiMessages, msgId);
        case CK_MSG_MODULE_RTC:
            break;
    }
    return nullptr;
}

// The number of places in the dispatcher's table. First come the messages of conference control and of the
// library itself, then those of the data conference.
constexpr size_t kPlaces = std::size(kOkoMessages) + std::size(kDataMessages);

// The reverse of GetPlace. The place std::size(kOkoMessages) is row 0 of the data conference. The
// place is not checked, so it must come from GetPlace.
const Message& MessageAt(size_t place) {
    return place < std::size(kOkoMessages) ? kOkoMessages[place]
                                           : kDataMessages[place - std::size(kOkoMessages)];
}

}  // namespace

/// A message in the logic thread's queue, in one piece of memory with its record.
class MsgCenter::Task final : public LogicTask {
public:
    // Asks for the record's size and one byte more, for a closing zero: a record of 100 bytes adds
    // 101 to the task. Null data counts as size 0, whatever size was given.
    static Task* New(size_t place, OkoMsgData&& msg, Bytes record) {
        const size_t size = record.data ? record.size : 0;
        return new (size + 1) Task(place, std::move(msg), record.data, size);
    }

    void Execute() override {
        if (m_msg.module == CK_MSG_MODULE_OKO && ConfRequests::GetInstance().IsTooLate(m_msg)) return;
        MsgDispatcher& dispatcher = MsgCenter::GetInstance().m_dispatcher;
        dispatcher.Notify(dispatcher.m_observers[m_place], m_msg);
    }

    /// Gives the memory that the record points to back to the lower library, also when the message was
    /// dropped, unless that library has ended.
    void Finish(bool) override {
        // The copy in this task holds the same inner pointers as the library's record, because
        // memcpy does not follow them. So what they point to may be freed only here, after the
        // observer has run, and before the task and its copy are deleted.
        if (m_msg.module == CK_MSG_MODULE_OKO && m_msg.data.IsBytes() && !MsgMainThreadMgr::IsStopped()) {
            oko_confctrl_free_msg_inner_mem(m_msg.msgId, m_msg.data.Data());
        }
        delete this;
    }

    static void operator delete(void* task) { taskmemory::Free(task); }

private:
    Task(size_t place, OkoMsgData&& msg, const void* record, size_t size)
        : LogicTask({"message ", MessageAt(place).name}), m_place(place), m_msg(std::move(msg)) {
        if (size == 0) return;
        // The record begins right behind the object. The size of a type is a multiple of its
        // alignment, so this address is aligned like the task itself.
        char* copy = reinterpret_cast<char*>(this) + sizeof *this;
        std::memcpy(copy, record, size);
        copy[size] = '\0';
        m_msg.data = MsgPayload::Borrow(copy, size);
        if (const auto endTexts = MessageAt(place).endTexts) endTexts(m_msg.data);
    }

    static void* operator new(size_t size, size_t record) { return taskmemory::Allocate(size + record); }
    // Called only if the constructor throws after the operator new above. A finished task is freed
    // by the other operator delete.
    static void operator delete(void* task, size_t) { taskmemory::Free(task); }

    alignas(std::max_align_t)
        const size_t m_place;  // so that the record, which follows the task in memory, is aligned too
    OkoMsgData m_msg;
};

MsgCenter& MsgCenter::GetInstance() {
    static auto* instance = new MsgCenter;
    return *instance;
}

MsgCenter::MsgCenter() : m_dispatcher(kPlaces) {}

std::optional<size_t> MsgCenter::GetPlace(CK_MSG_MODULE module, uint32_t msgId) {
    // Only these two modules have observers in the dispatcher. Notifications to the application go
    // through SendNotice instead.
    if (module != CK_MSG_MODULE_OKO && module != CK_MSG_MODULE_DATA) return std::nullopt;
    const Message* message = FindMsg(module, msgId);
    if (!message) return std::nullopt;
    return module == CK_MSG_MODULE_OKO ? message - kOkoMessages
                                       : std::size(kOkoMessages) + (message - kDataMessages);
}

void MsgCenter::OnOkoConfctrlNotify(uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                                    uint32_t length) {
    if (MsgMainThreadMgr::IsStopped()) return;
    const std::optional<size_t> place = GetPlace(CK_MSG_MODULE_OKO, msgId);
    if (!place) {
        // No task is made for an unknown event, so Finish will not run and the memory must be
        // given back here.
        if (data && length > 0) oko_confctrl_free_msg_inner_mem(msgId, data);
        return;
    }
    DealMsgCommonLogic(*place, {CK_MSG_MODULE_OKO, msgId, param1, param2, 0, {}}, {data, length});
}

void MsgCenter::OnDataConfNotify(uint32_t msgId, uint32_t param1, uint32_t param2, uint32_t param3,
                                 void* data) {
    const std::optional<size_t> place = GetPlace(CK_MSG_MODULE_DATA, msgId);
    if (!place) return;
    const auto* text = static_cast<const char*>(data);
    size_t size = DataRecordSize(msgId);
    // A record size of 0 marks a text, which is copied with its terminating zero: "abc" gives 4
    // bytes. An empty or null text gives a message without data.
    if (size == 0 && text && *text) size = std::strlen(text) + 1;
    DealMsgCommonLogic(*place, {CK_MSG_MODULE_DATA, msgId, param1, param2, param3, {}}, {data, size});
}

void MsgCenter::Post(uint32_t msgId, uint32_t param1, uint32_t param2, MsgPayload data) {
    const std::optional<size_t> place = GetPlace(CK_MSG_MODULE_OKO, msgId);
    // For an unknown id nothing is queued, and `data` is destroyed on return together with the
    // object it owns.
    if (place) DealMsgCommonLogic(*place, {CK_MSG_MODULE_OKO, msgId, param1, param2, 0, std::move(data)});
}

void MsgCenter::DealMsgCommonLogic(size_t place, OkoMsgData msg, Bytes record) {
    if (MessageAt(place).isLogged) {
        LOG_FREQUENT(Info) << "recv<-------msgmode:" << GetModuleName(msg.module) << " msgid:" << msg.msgId
                           << " msgdesc:" << MessageAt(place).name;
    }
    // Task::New copies the record on the sender's thread, so the sender may reuse its buffer once
    // this returns. The task later deletes itself in Finish.
    MsgMainThreadMgr::GetInstance().PostCmd(*Task::New(place, std::move(msg), record));
}

void MsgCenter::NotifyLogicEvent(uint32_t msgId, int param1, int param2, const void* data, int length,
                                 TaskOrder order) {
    if (!m_logicEventCallback.load()) return;
    LOG(Info) << "[login] msgID = " << msgId;
    using Bytes = std::vector<char, WipingAllocator<char>>;  // some records have secrets
    const auto* bytes = static_cast<const char*>(data);
    const bool hasData = bytes && length > 0;
    Bytes copied = hasData ? Bytes(bytes, bytes + length) : Bytes();
    // The zero is not counted in `length`: "abc" with length 3 is kept as 4 bytes and still
    // reported as 3.
    copied.push_back('\0');  // for a text whose length does not include the terminating zero
    auto tell = [=, this, copy = std::move(copied)]() mutable {
        // Loaded again, because the application may have removed its function since the event was
        // queued. The local copy makes the test and the call use the same value.
        const LogicEventCallback callback = m_logicEventCallback.load();
        if (!callback || MsgMainThreadMgr::IsStopped()) return;
        callback(msgId, param1, param2, hasData ? copy.data() : nullptr, length);
    };
    AfterTask("NotifyLogicEvent", std::move(tell), order);
}

void MsgCenter::SendNotice(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                           uint32_t extra) {
    // On another thread the function posts itself and returns; the second call then passes this
    // test. `data` is only a reference, so the posted task holds the result of Keep instead.
    if (!MsgMainThreadMgr::IsLogicThread()) {
        return PostToLogic("NotifyUI",
                           [=, data = data.Keep()] { SendNotice(msgId, result, param, data, extra); });
    }
    if (IsNeedPrintLog(CK_MSG_MODULE_UI, msgId)) {
        LOG(Info) << "msgid:" << msgId << " msgdesc:" << GetMsgDesc(CK_MSG_MODULE_UI, msgId)
                  << " result:" << result << " param:" << param;
    }
    const NoticeReceiver receiver = GetInstance().m_noticeReceiver;
    if (receiver) receiver(msgId, result, param, data, extra);
}

const char* MsgCenter::GetModuleName(CK_MSG_MODULE module) {
    switch (module) {
        case CK_MSG_MODULE_OKO:
            return "OKO";
        case CK_MSG_MODULE_RTC:
            return "RTC";
        case CK_MSG_MODULE_DATA:
            return "DATA";
        case CK_MSG_MODULE_UI:
            return "UI";
    }
    return "unkonw";
}

const char* MsgCenter::GetMsgDesc(CK_MSG_MODULE module, uint32_t msgId) {
    const Message* row = FindMsg(module, msgId);
    return row ? row->name : nullptr;
}

bool MsgCenter::IsNeedPrintLog(CK_MSG_MODULE module, uint32_t msgId) {
    const Message* row = FindMsg(module, msgId);
    // A message without a row counts as one to be logged, so unknown ids do not go unnoticed.
    return !row || row->isLogged;
}
