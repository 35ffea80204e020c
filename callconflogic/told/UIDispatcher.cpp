/*
 * Takes numbered notifications from MsgCenter and passes them to the application, through one C
 * function or through registered callback objects. The constructor hooks Notify into MsgCenter, so
 * nothing arrives until GetInstance has run once. Notify queues a call to the C function if that
 * is in use, and in either case goes on to Dispatch. Registering a device callback also schedules
 * a replay of what that object missed.
 */
#include "told/UIDispatcher.h"

#include "msgcenter/MsgCenter.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfNotifyRegulator.h"
#include "util/Log.h"

using namespace QVOSDK;

UIDispatcher& UIDispatcher::GetInstance() {
    // Never destroyed, so code that still runs during static destruction finds a valid object.
    static auto& instance = *new UIDispatcher;
    return instance;
}

UIDispatcher::UIDispatcher() {
    MsgCenter::GetInstance().SetNoticeReceiver(
        [](uint32_t msgId, int result, uint32_t param, const NotifyData& data, uint32_t extra) {
            GetInstance().Notify(msgId, result, param, data, extra);
        });
}

void UIDispatcher::Set(IQvoConfDeviceNotifyCallback* callback) {
    // Must come before the replay, which looks the object up in this slot.
    Slot<IQvoConfDeviceNotifyCallback>().Set(callback);
    if (!callback) return;
    RunOnLogic("ReplayDeviceMessages", [this] {
        static auto& reports = *new ConfNotifyRegulator("ReplayDeviceMessages", [] {
            GetInstance().ReplayDeviceMessages();
            return true;
        });
        // exchange returns the previous value. With 5 missed, the first run compares empty with 5
        // and uses delay 0; the next compares 5 with 5 and uses the pause.
        static std::optional<int> toldResult;
        // A result that no object has been told yet does not wait.
        const bool isNew = std::exchange(toldResult, m_missedBackgroundResult) != m_missedBackgroundResult;
        reports.Notify(isNew ? 0 : ConfNotifyRegulator::kPauseAfterStates);
    });
}

void UIDispatcher::SetUlxInitCallback(void* callback) {
    LOG(Info) << callback;
    m_ulxInit.store(callback);
}

bool UIDispatcher::HasConfMgrCallbacks() const {
    // Slot() is not const, so the tuple is read directly.
    return std::get<CallbackSlot<IQvoConfMgrResultCallback>>(m_slots).Get() &&
           std::get<CallbackSlot<IQvoConfMgrNotifyCallback>>(m_slots).Get();
}

void UIDispatcher::Notify(uint32_t msgId, int result, uint32_t param, const NotifyData& data,
                          uint32_t extra) {
    if (HasNotifyReceiver()) {
        AfterTask("Notify", [=, this, kept = data.Keep()] {
            const QvoNotifyCallback notify = m_notify.load();
            // The function may have been unset since the task was queued, so it is loaded again
            // here.
            if (!notify || MsgMainThreadMgr::IsStopped()) return;
            CallApplication(ReportId(msgId), [&] { notify(msgId, result, param, kept.Get(), extra); });
        });
    }
    Dispatch(msgId, result, param, data);
}

/// Reports what a new callback object for devices has missed. Each new object gets these reports.
void UIDispatcher::ReplayDeviceMessages() {
    // The value is not cleared here, so later objects get it too.
    if (m_missedBackgroundResult) {
        LOG(Info) << "OnBPResultNotify";
        Tell(&IQvoConfDeviceNotifyCallback::OnVirtualBackgroundErrorNotify, *m_missedBackgroundResult);
    }
    LOG(Info) << "OnAlgoAbilityChanged";
    Tell(&IQvoConfDeviceNotifyCallback::OnAlgoAbilityChanged, CallbackToQvosdkHelper::GetAlgoAbility());
    CallbackToQvosdkHelper::RepeatPoorNetwork();
}

bool HasConfCallbacks() {
    const UIDispatcher& dispatcher = UIDispatcher::GetInstance();
    // Once both objects are set, the C function no longer counts and the state object decides.
    if (!dispatcher.HasConfMgrCallbacks()) return dispatcher.HasNotifyReceiver();
    return Callback<IQvoConfStateNotifyCallback>().Get() != nullptr;
}

bool HasPrivateConfMgrCallbacks() {
    return Callback<IQvoPrivateConfMgrResultCallback>().Get() &&
           Callback<IQvoPrivateConfMgrNotifyCallback>().Get();
}
