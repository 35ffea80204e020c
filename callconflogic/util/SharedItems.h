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
        if (m_items.use_count() > 1 || m_items->capacity() < size) {
            const auto items = std::make_shared<std::vector<Item>>();
            size = std::max(size, m_items->size());
            items->reserve(size + size / 4);
            *items = *m_items;
            m_items = items;
        }
        // Whoever let go of them has read them before: the count orders it when it goes down, not when it is
        // read.
        std::shared_ptr(m_items).reset();
        return *m_items;
    }
    void Replace(std::vector<Item> items) { m_items = std::make_shared<std::vector<Item>>(std::move(items)); }

private:
    std::shared_ptr<std::vector<Item>> m_items = std::make_shared<std::vector<Item>>();
};
