#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

/// A list that is handed out as it is. Whoever still looks at it keeps the old one when it changes.
template <class Item>
class SharedItems {
public:
    const std::vector<Item>& operator*() const { return *m_items; }
    const std::vector<Item>* operator->() const { return m_items.get(); }
    std::shared_ptr<const std::vector<Item>> Share() const { return m_items; }
    /// For changes: copies the items when somebody else has them, or when so many do not fit in. Some more
    /// will: a large list takes long to copy, and the next one who comes would have it copied again.
    std::vector<Item>& Edit(size_t size = 0) {
        const bool isSeen = !IsOurs(m_items);
        if (isSeen || m_items->capacity() < size) {
            // Fresh memory takes longer than copying. Whoever looks at each list lets go of the one before.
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

    /// Whoever let go of them has read them before: the count orders it when it goes down, not when it is
    /// read.
    static bool IsOurs(const Items& items) {
        const bool isOurs = items.use_count() == 1;
        Items(items).reset();
        return isOurs;
    }

    Items m_items = std::make_shared<std::vector<Item>>();
    Items m_seenBefore;  // until somebody needs its memory
};
