#include "msgcenter/MsgCenter.h"

#include <algorithm>
#include <array>
#include <vector>

#include "msgcenter/EventTexts.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/UIDispatcher.h"
#include "oko_conf_sdk/messages.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/notifications.h"
#include "util/Log.h"
#include "util/Secret.h"

namespace {

struct MsgName {
    uint32_t id;
    const char* name;
};

#define QVO_MSG_ROW(id, name) MsgName{id, #name},

constexpr MsgName kOkoMessages[] = {OKO_CONFCTRL_EVENTS(QVO_MSG_ROW) QVO_INTERNAL_MESSAGES(QVO_MSG_ROW)};
constexpr MsgName kDataMessages[] = {OKO_DATACONF_EVENTS(QVO_MSG_ROW)};
constexpr MsgName kUiMessages[] = {QVO_NOTIFICATIONS(QVO_MSG_ROW)};

static_assert(std::ranges::is_sorted(kOkoMessages, {}, &MsgName::id));
static_assert(std::ranges::is_sorted(kDataMessages, {}, &MsgName::id));
static_assert(std::ranges::is_sorted(kUiMessages, {}, &MsgName::id));

// Too frequent to be logged one by one.
constexpr uint32_t kSilentOko[] = {1118, 1024, 65024, 64001, 64002, 62464, 62465, 1256, 62208};
constexpr uint32_t kSilentData[] = {1000, 3001, 3002};
constexpr uint32_t kSilentUi[] = {0, 114, 62, 66, 115, 86, 145, 149, 190, 191, 192, 193, 221, 218};

template <size_t N>
const MsgName* Find(const MsgName (&table)[N], uint32_t msgId) {
    const MsgName* row = std::ranges::lower_bound(table, msgId, {}, &MsgName::id);
    return row != std::end(table) && row->id == msgId ? row : nullptr;
}

const MsgName* FindMsg(CK_MSG_MODULE module, uint32_t msgId) {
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

/// A message in the logic thread's queue.
class MsgTask final : public LogicTask {
public:
    explicit MsgTask(OkoMsgData&& msg)
        : LogicTask({"message ", MsgCenter::GetMsgDesc(msg.module, msg.msgId)}), m_msg(std::move(msg)) {}

    void Execute() override { MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs(m_msg); }

    /// Whatever became of it: what the lower library's record points to goes back once.
    void Finish(bool) override {
        if (m_msg.module == CK_MSG_MODULE_OKO && m_msg.data.IsBytes()) {
            oko_confctrl_free_msg_inner_mem(m_msg.msgId, m_msg.data.Data());
        }
        delete this;
    }

private:
    OkoMsgData m_msg;
};

}  // namespace

MsgCenter& MsgCenter::GetInstance() {
    static auto* instance = new MsgCenter;
    return *instance;
}

void MsgCenter::OnOkoConfctrlNotify(uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                                    uint32_t length) {
    if (MsgMainThreadMgr::IsStopped() || !FindMsg(CK_MSG_MODULE_OKO, msgId)) {
        if (data && length > 0) oko_confctrl_free_msg_inner_mem(msgId, data);
        return;
    }
    MsgPayload copy = MsgPayload::CopyBytes(data, length);
    EndEventTexts(msgId, copy);
    DealMsgCommonLogic({CK_MSG_MODULE_OKO, msgId, param1, param2, 0, std::move(copy)});
}

void MsgCenter::OnDataConfNotify(uint32_t msgId, uint32_t param1, uint32_t param2, uint32_t param3,
                                 void* data) {
    if (!FindMsg(CK_MSG_MODULE_DATA, msgId)) return;
    const size_t size = DataRecordSize(msgId);
    DealMsgCommonLogic({CK_MSG_MODULE_DATA, msgId, param1, param2, param3,
                        size > 0 ? MsgPayload::CopyBytes(data, size)
                                 : MsgPayload::CopyText(static_cast<const char*>(data))});
}

void MsgCenter::Post(uint32_t msgId, uint32_t param1, uint32_t param2, MsgPayload data) {
    if (!FindMsg(CK_MSG_MODULE_OKO, msgId)) return;
    DealMsgCommonLogic({CK_MSG_MODULE_OKO, msgId, param1, param2, 0, std::move(data)});
}

void MsgCenter::DealMsgCommonLogic(OkoMsgData msg) {
    if (IsNeedPrintLog(msg.module, msg.msgId)) {
        LOG_FREQUENT(Info) << "recv<-------msgmode:" << GetModuleName(msg.module) << " msgid:" << msg.msgId
                           << " msgdesc:" << GetMsgDesc(msg.module, msg.msgId);
    }
    MsgMainThreadMgr::GetInstance().PostCmd(*new MsgTask(std::move(msg)));
}

void MsgCenter::NotifyLogicEvent(uint32_t msgId, int param1, int param2, const void* data, int length) {
    if (!m_logicEventCallback.load()) return;
    LOG(Info) << "[login] msgID = " << msgId;
    using Bytes = std::vector<char, WipingAllocator<char>>;  // some records have secrets
    const auto* bytes = static_cast<const char*>(data);
    const bool hasData = bytes && length > 0;
    Bytes own = hasData ? Bytes(bytes, bytes + length) : Bytes();
    own.push_back('\0');  // some data are texts, whose end the length leaves out
    AfterTask("NotifyLogicEvent", [=, this, copy = std::move(own)]() mutable {
        const LogicEventCallback callback = m_logicEventCallback.load();
        if (!callback || MsgMainThreadMgr::IsStopped()) return;
        callback(msgId, param1, param2, hasData ? copy.data() : nullptr, length);
    });
}

void MsgCenter::SendNotice(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                           uint32_t extra) {
    if (!MsgMainThreadMgr::IsLogicThread()) {
        return PostToLogic("NotifyUI",
                           [=, data = data.Keep()] { SendNotice(msgId, result, param, data, extra); });
    }
    if (IsNeedPrintLog(CK_MSG_MODULE_UI, msgId)) {
        LOG(Info) << "msgid:" << msgId << " msgdesc:" << GetMsgDesc(CK_MSG_MODULE_UI, msgId)
                  << " result:" << result << " param:" << param;
    }
    UIDispatcher::GetInstance().Notify(msgId, result, param, data, extra);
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
    const MsgName* row = FindMsg(module, msgId);
    return row ? row->name : nullptr;
}

bool MsgCenter::IsNeedPrintLog(CK_MSG_MODULE module, uint32_t msgId) {
    const auto has = [msgId](const auto& list) { return std::ranges::find(list, msgId) != std::end(list); };
    switch (module) {
        case CK_MSG_MODULE_OKO:
            return !has(kSilentOko);
        case CK_MSG_MODULE_DATA:
            return !has(kSilentData);
        case CK_MSG_MODULE_UI:
            return !has(kSilentUi);
        case CK_MSG_MODULE_RTC:
            break;
    }
    return true;
}
