#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "msgcenter/Forward.h"

/// The data of a notification: nothing, a record, an array of records, a text, or a number in place of the
/// pointer. It refers to the sender's memory until Keep copies it.
class NotifyData {
public:
    NotifyData(std::nullptr_t = nullptr) {}
    NotifyData(const char* text);
    template <class Record>
    requires forward::Flat<Record> NotifyData(const Record* record)
        : m_data(record), m_count(1), m_type(TypeOf<Record>()), m_keep([](const void* data, size_t) {
              return Owner(std::make_shared<Record>(*static_cast<const Record*>(data)));
          }) {}
    template <class Record>
    requires forward::Flat<Record> NotifyData(std::span<const Record> records)
        : m_data(records.data()),
          m_count(records.size()),
          m_type(TypeOf<Record>()),
          m_keep([](const void* data, size_t count) {
              const auto* first = static_cast<const Record*>(data);
              auto copy = std::make_shared<std::vector<Record>>(first, first + count);
              return Owner(copy, copy->data());
          }) {}
    template <class Record>
    NotifyData(const std::vector<Record>& records) : NotifyData(std::span<const Record>(records)) {}
    /// For a record with pointers. `owner` also owns everything that they point to.
    template <class Record>
    NotifyData(std::shared_ptr<Record> owner)
        : m_data(owner.get()),
          m_count(1),
          m_type(TypeOf<std::remove_const_t<Record>>()),
          m_owner(std::move(owner)) {}
    static NotifyData Number(uintptr_t number);

    const void* Get() const { return m_data; }
    uintptr_t AsNumber() const { return reinterpret_cast<uintptr_t>(m_data); }
    /// Returns the record, or null if there is none or if it has another type.
    template <class Record>
    const Record* As() const {
        return m_type == TypeOf<Record>() ? static_cast<const Record*>(m_data) : nullptr;
    }
    /// Returns the records of an array, or nothing if they have another type. A single record counts as an
    /// array with one element.
    template <class Record>
    std::span<const Record> Items() const {
        return {As<Record>(), As<Record>() ? m_count : 0};
    }
    /// Returns a copy that owns its data.
    NotifyData Keep() const;
    template <class Record>
    std::shared_ptr<Record> Share() const {
        const NotifyData kept = Keep();
        return {kept.m_owner, const_cast<Record*>(kept.As<Record>())};
    }

private:
    using Owner = std::shared_ptr<const void>;
    using KeepFunc = Owner (*)(const void* data, size_t count);

    template <class T>
    static const void* TypeOf() {
        static constexpr char mark = 0;
        return &mark;
    }

    const void* m_data = nullptr;
    size_t m_count = 0;
    const void* m_type = nullptr;
    KeepFunc m_keep = nullptr;  // null if there is nothing to copy
    Owner m_owner;
};
