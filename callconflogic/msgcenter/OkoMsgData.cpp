/*
 * Copies bytes or text into memory that the payload frees itself.
 */
#include "msgcenter/OkoMsgData.h"

#include <cstring>

MsgPayload MsgPayload::CopyBytes(const void* bytes, size_t size) {
    if (!bytes || size == 0) return {};
    // The extra byte holds a zero, so text stays terminated even without the sender's own.
    char* copy = static_cast<char*>(::operator new(size + 1));
    std::memcpy(copy, bytes, size);
    copy[size] = '\0';
    return MsgPayload(copy, size, nullptr, [](void* data) { ::operator delete(data); });
}

MsgPayload MsgPayload::CopyText(const char* text) {
    return text && *text ? CopyBytes(text, std::strlen(text) + 1) : MsgPayload();
}
