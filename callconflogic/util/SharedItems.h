#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

/// A list that is passed to readers without copying it. If the list changes, a reader that still has the old
/// list keeps it unchanged.
template <class Item>
class SharedItems {
public:
    const std::vector<Item>& operator*() const { return *m_items; }
    const std::vector<Item>* operator->() const { return m_items.get(); }
    std::shared_ptr<const std::vector<Item>> Share() const { return m_items; }
    /// Returns the list for changes. It is copied first if a reader still has it, or if it has no room for
    /// `size` items. The copy has room for more items, because copying a large list is slow, and most large
    /// lists go on growing.
    std::vector<Item>& Edit(size_t size = 0) {
        const bool isSeen = !IsOurs(m_items);
        if (isSeen || m_items->capacity() < size) {
            // The memory of the previous list is used again, because getting new memory takes longer than
            // copying. Readers that always take the newest list have released the previous one by now.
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

    /// Whether no reader has the items any more. Reading the count alone does not order this thread after the
    /// last reader's accesses. Taking and releasing a reference does.
    static bool IsOurs(const Items& items) {
        const bool isOurs = items.use_count() == 1;
        Items(items).reset();
        return isOurs;
    }

    Items m_items = std::make_shared<std::vector<Item>>();
    Items m_seenBefore;  // the previous list, kept because its memory can be used again
};
