#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

/// A list that is handed out without copying. A reader who still holds it keeps the old state when the list
/// changes.
template <class Item>
class SharedItems {
public:
    const std::vector<Item>& operator*() const { return *m_items; }
    const std::vector<Item>* operator->() const { return m_items.get(); }
    std::shared_ptr<const std::vector<Item>> Share() const { return m_items; }
    /// Returns the list for changes. It is copied first when a reader still holds it, or when `size` items do
    /// not fit. The new one has room for more, because copying a large list is slow and it mostly goes on
    /// growing.
    std::vector<Item>& Edit(size_t size = 0) {
        const bool isSeen = !IsOurs(m_items);
        if (isSeen || m_items->capacity() < size) {
            // The memory of the list before is used again, because new memory takes longer than copying. A
            // reader who follows the list has released it by now.
            auto items = std::exchange(m_seenBefore, isSeen ? m_items : nullptr);
            if (!items || !IsOurs(items)) items = std::make_shared<std::vector<Item>>();
            size = std::max(size, m_items->size());
            if (items->capacity() < size) {
                items->clear();
                items->reserve(size + size / 4);
            }
            *items = *m_items;
            m_items = std::move(items);
        }
        return *m_items;
    }
    void Replace(std::vector<Item> items) { m_items = std::make_shared<std::vector<Item>>(std::move(items)); }

private:
    using Items = std::shared_ptr<std::vector<Item>>;

    /// Whether no reader holds the items. Reading the count alone does not order this thread after the last
    /// reader's accesses. Taking and releasing a reference does.
    static bool IsOurs(const Items& items) {
        const bool isOurs = items.use_count() == 1;
        Items(items).reset();
        return isOurs;
    }

    Items m_items = std::make_shared<std::vector<Item>>();
    Items m_seenBefore;  // kept for its memory
};
