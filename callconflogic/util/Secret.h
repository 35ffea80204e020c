#pragma once

#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Types for passwords, tokens and keys. They cannot be written to the log.

/// Overwrites memory before it frees it.
template <class T>
struct WipingAllocator : std::allocator<T> {
    template <class U>
    struct rebind {
        using other = WipingAllocator<U>;
    };
    void deallocate(T* memory, size_t count) {
        explicit_bzero(memory, count * sizeof(T));
        std::allocator<T>::deallocate(memory, count);
    }
};

/// A secret text. Its memory is overwritten when the object is destroyed. Only copies made by ToGiveAway live
/// longer.
class SecretText {
public:
    SecretText() = default;
    explicit SecretText(std::string_view text) {
        if (text.empty()) return;
        m_text.resize(text.size() + 1);
        text.copy(m_text.data(), text.size());
    }
    /// Makes a secret of a text that comes as a std::string, and overwrites that string.
    static SecretText Take(std::string&& text) {
        SecretText secret{std::string_view(text)};
        explicit_bzero(text.data(), text.size());
        text.clear();
        return secret;
    }

    bool empty() const { return m_text.empty(); }
    const char* c_str() const { return empty() ? "" : m_text.data(); }
    std::string_view view() const { return {c_str(), empty() ? 0 : m_text.size() - 1}; }
    /// Returns a copy from malloc for another library, which has to free it. Returns null for an empty text.
    char* ToGiveAway() const { return empty() ? nullptr : strdup(c_str()); }

    /// For two texts of the same length, always takes the same time. So an attacker cannot measure how many
    /// characters are right.
    bool operator==(std::string_view other) const {
        const std::string_view own = view();
        if (own.size() != other.size()) return false;
        volatile unsigned char difference = 0;
        for (size_t i = 0; i < own.size(); ++i) difference = difference | (own[i] ^ other[i]);
        return difference == 0;
    }
    bool operator==(const SecretText& other) const { return *this == other.view(); }

private:
    std::vector<char, WipingAllocator<char>> m_text;  // with the terminating zero
};

/// A record with a secret in one of its fields. At first all fields are 0. When the object is destroyed, its
/// memory is overwritten.
template <class T>
requires std::is_trivially_copyable_v<T>
class WipedRecord {
public:
    WipedRecord() { memset(static_cast<void*>(&m_record), 0, sizeof m_record); }
    explicit WipedRecord(const T& record) : m_record(record) {}
    WipedRecord(const WipedRecord&) = default;
    WipedRecord& operator=(const WipedRecord&) = default;
    ~WipedRecord() { explicit_bzero(static_cast<void*>(&m_record), sizeof m_record); }

    T& operator*() { return m_record; }
    const T& operator*() const { return m_record; }
    T* operator->() { return &m_record; }
    const T* operator->() const { return &m_record; }

private:
    T m_record;
};
