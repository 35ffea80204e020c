#pragma once

#include <memory>
#include <mutex>
#include <utility>

/// A shared pointer that one thread replaces while others read it.
template <class T>
class LockedSharedPtr {
public:
    std::shared_ptr<T> Get() const {
        const std::lock_guard lock(m_mutex);
        return m_pointer;
    }
    /// Returns the old pointer.
    std::shared_ptr<T> Set(std::shared_ptr<T> pointer) {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_pointer, std::move(pointer));
    }

private:
    mutable std::mutex m_mutex;
    std::shared_ptr<T> m_pointer;
};
