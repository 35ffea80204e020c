#pragma once

#include <concepts>
#include <cstddef>
#include <cstring>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

/// A record together with the arrays that it points to. At first all fields are 0. Copies of this object
/// share the record, and so do reports. When the last of them is gone, the memory is overwritten with zeros,
/// because it may contain passwords.
///
///     OwnedRecord<QVOSDK::tagVmrInfoList> list;
///     list->vmrSize = source.numOfSpecVmr;
///     list->vmrs = list.NewArray<QVOSDK::tagVmrInfo>(list->vmrSize);
template <class Record>
requires std::is_trivially_destructible_v<Record>
class OwnedRecord {
public:
    OwnedRecord() : m_content(std::make_shared<Content>()) {}

    Record& operator*() const { return m_content->record; }
    Record* operator->() const { return &m_content->record; }

    /// Returns an array of zeros that lives as long as the record. Returns null if `count` is 0.
    template <class Item>
    requires std::is_trivially_destructible_v<Item> Item* NewArray(size_t count) const {
        if (count == 0) return nullptr;
        std::shared_ptr<Item[]> items(new Item[count](), [count](Item* array) {
            explicit_bzero(static_cast<void*>(array), count * sizeof(Item));
            delete[] array;
        });
        m_content->arrays.push_back(items);
        return items.get();
    }

    /// Returns the pointer that reports and notifications take.
    std::shared_ptr<const Record> Share() const { return *this; }
    template <class Target>
    requires std::convertible_to<Record*, Target*>
    operator std::shared_ptr<Target>() const { return {m_content, &m_content->record}; }

private:
    struct Content {
        ~Content() { explicit_bzero(static_cast<void*>(&record), sizeof record); }
        Record record{};
        std::vector<std::shared_ptr<void>> arrays;
    };
    std::shared_ptr<Content> m_content;
};

/// Returns a list record, {length, address}, for a vector. The vector is shared, not copied.
template <class List, class Item>
std::shared_ptr<const List> SharedList(std::shared_ptr<const std::vector<Item>> items) {
    struct Content {
        std::shared_ptr<const std::vector<Item>> items;
        List list;
    };
    const auto count = static_cast<uint32_t>(items->size());
    auto* first = count > 0 ? const_cast<Item*>(items->data()) : nullptr;  // the records have no const arrays
    auto content = std::make_shared<Content>(Content{std::move(items), {}});
    if constexpr (requires { List{count, first, 0}; }) {
        content->list = List{count, first, 0};  // tagAttendeeList also has a capacity
    } else {
        content->list = List{count, first};
    }
    return {content, &content->list};
}

template <class List, class Item>
std::shared_ptr<const List> SharedList(std::vector<Item> items) {
    return SharedList<List>(std::make_shared<const std::vector<Item>>(std::move(items)));
}
