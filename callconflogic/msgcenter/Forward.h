#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>

#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/ReportCall.h"

/// Holds the application's callback object for one kind of reports. Any thread.
template <class T>
class CallbackSlot {
public:
    /// Replaces the object; null removes it. When this has returned, the old object is not called any more.
    void Set(T* callback) {
        auto store = [&] { m_callback.store(callback); };
        auto& logic = MsgMainThreadMgr::GetInstance();
        if (logic.PushCmd("CallbackSlot::Set", store)) return;
        if (!logic.IsLogicThread()) logic.WaitForEnd();
        store();
    }
    T* Get() const { return m_callback.load(); }

private:
    std::atomic<T*> m_callback{nullptr};
};

namespace forward {

/// Whether a copy of the record's bytes is a complete copy, because the record has no pointers.
template <class Record>
constexpr int CopyAsBytes() {
    (void)__builtin_bit_cast(std::array<unsigned char, sizeof(Record)>, Record{});
    return 0;
}
template <class Record>
concept Flat = requires {
    typename std::integral_constant<int, CopyAsBytes<Record>()>;
};

template <class Param>
struct KeptValue {
    Param value;
    Param Get() { return value; }
};

struct KeptText {
    explicit KeptText(const char* source) {
        if (source) text = source;
    }
    explicit KeptText(std::string source) : text(std::move(source)) {}
    const char* Get() { return text ? text->c_str() : nullptr; }
    std::optional<std::string> text;
};

template <class Record>
struct KeptRecord {
    static_assert(Flat<Record>,
                  "a record that points to something is handed over in a shared_ptr to its owner");
    explicit KeptRecord(const Record* source) {
        if (source) record = *source;
    }
    Record* Get() { return record ? &*record : nullptr; }
    std::optional<Record> record;
};

template <class Record>
struct KeptOwner {
    std::shared_ptr<Record> owner;
    Record* Get() { return owner.get(); }
};

template <class T>
inline constexpr bool kIsSharedPtr = false;
template <class T>
inline constexpr bool kIsSharedPtr<std::shared_ptr<T>> = true;

template <class Param, class Arg>
auto Keep(Arg&& arg) {
    using Pointee = std::remove_pointer_t<Param>;
    if constexpr (std::is_same_v<Param, const char*>) {
        return KeptText(std::forward<Arg>(arg));
    } else if constexpr (!std::is_pointer_v<Param>) {
        return KeptValue<Param>{static_cast<Param>(std::forward<Arg>(arg))};
    } else if constexpr (kIsSharedPtr<std::remove_cvref_t<Arg>>) {
        return KeptOwner<Pointee>{std::forward<Arg>(arg)};
    } else {
        return KeptRecord<std::remove_const_t<Pointee>>(arg);
    }
}

}  // namespace forward

/// Reports something to the application: calls `method` of the object in the slot when the running task has
/// returned, in the order of these calls. Texts and records are copied until then. A record that points to an
/// array has to be passed as a shared_ptr that owns the array too. It is shared, not copied. Without an
/// object, or after shutdown, nothing happens.
template <class T, class... Params, class... Args>
requires(sizeof...(Params) == sizeof...(Args)) void Forward(const CallbackSlot<T>& slot,
                                                            void (T::*method)(Params...), Args&&... args) {
    if (!slot.Get()) return;
    AfterTask("Forward", [&slot, method,
                          kept = std::tuple(forward::Keep<Params>(std::forward<Args>(args))...)]() mutable {
        T* callback = slot.Get();
        if (!callback || MsgMainThreadMgr::IsStopped()) return;
        CallApplication(method, [&] {
            std::apply([&](auto&... report) { (callback->*method)(report.Get()...); }, kept);
        });
    });
}
