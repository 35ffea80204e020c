#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "msgcenter/Forward.h"
#include "msgcenter/NotifyData.h"
#include "qvo/capi/init_records.h"
#include "qvo/sdk/callbacks.h"
#include "qvo_utils/common_util.h"

/// The kinds of video windows that have a callback object each.
enum class VideoView { Local, Major, Normal, Share };

/// Holds a callback object that media threads call directly, without the logic thread.
template <class T>
class DirectSlot {
public:
    /// When this returns, no call into the old object is running. Called from inside such a call, it does not
    /// wait: the application may hold a lock there that another call needs in order to end.
    void Set(T* callback) {
        m_callback.store(callback);
        if (s_isInCall) return;
        // New calls begin all the time, so there may never be a moment without one. Therefore new calls are
        // counted in one of two generations, while this waits for the calls in the other.
        std::lock_guard lock(m_setting);
        for (int i = 0; i < 2; ++i) {
            std::atomic<uint32_t>& ending = m_calls[m_generation.fetch_xor(1)];
            while (uint32_t calls = ending.load()) ending.wait(calls);
        }
    }
    bool IsSet() const { return m_callback.load() != nullptr; }
    /// Returns false if there is no object.
    template <class... Params, class... Args>
    bool Call(void (T::*method)(Params...), Args&&... args) {
        const Running running(m_calls[m_generation.load()]);
        T* callback = m_callback.load();
        if (callback) (callback->*method)(std::forward<Args>(args)...);
        return callback != nullptr;
    }

private:
    struct Running {
        explicit Running(std::atomic<uint32_t>& calls) : m_calls(calls), m_wasInCall(s_isInCall) {
            ++m_calls;
            s_isInCall = true;
        }
        ~Running() {
            s_isInCall = m_wasInCall;
            if (--m_calls == 0) m_calls.notify_all();
        }
        std::atomic<uint32_t>& m_calls;
        bool m_wasInCall;
    };

    static inline thread_local bool s_isInCall = false;
    std::atomic<T*> m_callback{nullptr};
    std::atomic<uint32_t> m_calls[2]{};
    std::atomic<uint32_t> m_generation{0};
    std::mutex m_setting;
};

/// Knows the application's callback objects and its notification function, and delivers numbered
/// notifications to them. Any thread may use the slots. Dispatch runs on the logic thread.
class UIDispatcher {
public:
    static UIDispatcher& GetInstance();

    /// The slot for the one object of an interface.
    template <class T>
    CallbackSlot<T>& Slot() {
        return std::get<CallbackSlot<T>>(m_slots);
    }
    CallbackSlot<QVOSDK::IQvoVideoInfoNotifyCallback>& Slot(VideoView view) {
        return m_videoSlots[static_cast<size_t>(view)];
    }
    DirectSlot<QVOSDK::IQvoPrivateE2EENotifyCallback>& E2EESlot() { return m_e2eeSlot; }

    /// Registers an object; null takes the old one out. When this returns, the old one is no longer called.
    template <class T>
    void Set(T* callback) {
        Slot<T>().Set(callback);
    }
    /// Also reports the state of the virtual background to the new object, before this returns.
    void Set(QVOSDK::IQvoConfDeviceNotifyCallback* callback);
    void SetUiNotifyCallback(QvoNotifyCallback callback) { m_notify.store(callback); }
    /// Kept for applications that set it; nothing calls it.
    void SetUlxInitCallback(void* callback);

    bool HasConfMgrCallbacks() const;
    /// Whether numbered notifications go to the C function.
    bool HasNotifyReceiver() const { return m_notify.load() && !HasConfMgrCallbacks(); }

    /// See MsgCenter::NotifyUI.
    void Notify(uint32_t msgId, int result, uint32_t param, const NotifyData& data, uint32_t extra);

private:
    UIDispatcher();
    void Dispatch(uint32_t msgId, int result, uint32_t param, const NotifyData& data);
    void ReplayDeviceMessages();

    std::tuple<
        CallbackSlot<QVOSDK::IQvoConfMgrResultCallback>, CallbackSlot<QVOSDK::IQvoConfMgrNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoConfStateNotifyCallback>, CallbackSlot<QVOSDK::IQvoConfCtrlResultCallback>,
        CallbackSlot<QVOSDK::IQvoConfCtrlNotifyCallback>, CallbackSlot<QVOSDK::IQvoConfDeviceResultCallback>,
        CallbackSlot<QVOSDK::IQvoConfDeviceNotifyCallback>, CallbackSlot<QVOSDK::IQvoConfShareResultCallback>,
        CallbackSlot<QVOSDK::IQvoConfShareNotifyCallback>, CallbackSlot<QVOSDK::IQvoConfYelResultCallback>,
        CallbackSlot<QVOSDK::IQvoConfYelNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfMgrResultCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfMgrNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfStateNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfCtrlResultCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfCtrlNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfDeviceResultCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfDeviceNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfShareResultCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfShareNotifyCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfArAssistResultCallback>,
        CallbackSlot<QVOSDK::IQvoPrivateConfArAssistNotifyCallback>>
        m_slots;
    CallbackSlot<QVOSDK::IQvoVideoInfoNotifyCallback> m_videoSlots[4];
    DirectSlot<QVOSDK::IQvoPrivateE2EENotifyCallback> m_e2eeSlot;
    std::atomic<QvoNotifyCallback> m_notify{nullptr};
    std::atomic<void*> m_ulxInit{nullptr};
    std::optional<int> m_missedBackgroundResult;  // came while no callback object for devices was registered
};

/// The application's object of an interface: Callback<IQvoConfStateNotifyCallback>().Get().
template <class T>
CallbackSlot<T>& Callback() {
    return UIDispatcher::GetInstance().Slot<T>();
}
inline CallbackSlot<QVOSDK::IQvoVideoInfoNotifyCallback>& Callback(VideoView view) {
    return UIDispatcher::GetInstance().Slot(view);
}

/// Reports to the application, as Forward does, to its one object with this method:
/// Tell(&IQvoConfStateNotifyCallback::OnConfIsLockedChanged, isLocked).
template <class T, class... Params, class... Args>
requires(sizeof...(Params) == sizeof...(Args)) void Tell(void (T::*method)(Params...), Args&&... args) {
    Forward(Callback<T>(), method, std::forward<Args>(args)...);
}

/// Reports the result of a request. Its code is converted to one of the application's codes. The message is
/// mostly empty.
template <class T, class... Params, class... Args>
void TellResult(void (T::*method)(tagSDKERR, const char*, Params...), int result, const char* message,
                Args&&... args) {
    Tell(method, commonutil::CommonUtil::GetGlobalErrorCode(result), message, std::forward<Args>(args)...);
}

/// Reports to the object for one kind of video window.
template <class... Params, class... Args>
void TellView(VideoView view, void (QVOSDK::IQvoVideoInfoNotifyCallback::*method)(uint32_t, Params...),
              uint32_t userId, Args&&... args) {
    Forward(Callback(view), method, userId, std::forward<Args>(args)...);
}

// Some values are only kept, and some reports only made, for an application that follows conferences. These
// functions tell whether it does.

/// Whether the two callback objects of conference management and the one for the conference's state are
/// registered. Without the first two, the C notification function is enough.
bool HasConfCallbacks();
/// Whether the two private callback objects of conference management are registered.
bool HasPrivateConfMgrCallbacks();
