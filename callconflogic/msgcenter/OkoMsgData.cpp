#include "msgcenter/OkoMsgData.h"

#include <cstring>

MsgPayload MsgPayload::CopyBytes(const void* bytes, size_t size) {
    if (!bytes || size == 0) return {};
    void* copy = ::operator new(size);
    std::memcpy(copy, bytes, size);
    return MsgPayload(copy, size, nullptr, [](void* data) { ::operator delete(data); });
}

MsgPayload MsgPayload::CopyText(const char* text) {
    return text && *text ? CopyBytes(text, std::strlen(text) + 1) : MsgPayload();
}
