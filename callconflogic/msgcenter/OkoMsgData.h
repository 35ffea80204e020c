#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>

/// Where a message comes from.
enum CK_MSG_MODULE : uint32_t {
    CK_MSG_MODULE_OKO = 0,   ///< conference control, and the library's own messages
    CK_MSG_MODULE_RTC = 1,   ///< never sent
    CK_MSG_MODULE_DATA = 2,  ///< the data-conference library
    CK_MSG_MODULE_UI = 3,    ///< notifications to the application
};

/// The data of a message, which the message owns: bytes from a lower library, or a C++ object of this
/// library.
class MsgPayload {
public:
    MsgPayload() = default;

    static MsgPayload CopyBytes(const void* bytes, size_t size);
    /// Refers to bytes with a terminating zero that must outlive the message.
    static MsgPayload Borrow(void* bytes, size_t size) {
        return MsgPayload(bytes, size, nullptr, [](void*) {});
    }
    /// Copies the text with its terminating zero. An empty text gives an empty payload.
    static MsgPayload CopyText(const char* text);
    template <class T>
    static MsgPayload Own(T object) {
        return MsgPayload(new T(std::move(object)), sizeof(T), TypeOf<T>(),
                          [](void* data) { delete static_cast<T*>(data); });
    }

    void* Data() const { return m_data.get(); }
    size_t Size() const { return m_size; }
    bool IsBytes() const { return m_data && !m_type; }

    /// Returns the data as a T, or null if it is an object of another type or has too few bytes.
    template <class T>
    T* As() const {
        const bool fits = IsBytes() ? std::is_trivially_copyable_v<T> && m_size >= sizeof(T)
                                    : m_type == TypeOf<std::remove_const_t<T>>();
        return fits ? static_cast<T*>(Data()) : nullptr;
    }

private:
    using Free = void (*)(void*);

    MsgPayload(void* data, size_t size, const void* type, Free free)
        : m_data(data, free), m_size(size), m_type(type) {}

    template <class T>
    static const void* TypeOf() {
        static constexpr char mark = 0;
        return &mark;
    }

    std::unique_ptr<void, Free> m_data{nullptr, [](void*) {}};
    size_t m_size = 0;
    const void* m_type = nullptr;  // the type of the object; null for bytes
};

/// A message as its observer gets it. It is valid only during the call.
struct OkoMsgData {
    CK_MSG_MODULE module = CK_MSG_MODULE_OKO;
    uint32_t msgId = 0;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    uint32_t param3 = 0;
    MsgPayload data;
};

/// Returns the message's record, or null if there is none, if it is too short, or if it has another type.
template <class T>
T* Payload(const OkoMsgData& msg) {
    return msg.data.As<T>();
}

/// Returns the message's text, or an empty one. The sender's length may or may not include the terminating
/// zero.
inline const char* PayloadText(const OkoMsgData& msg) {
    const char* text = Payload<char>(msg);
    return text ? text : "";
}
