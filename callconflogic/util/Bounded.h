#pragma once

#include <cstddef>
#include <type_traits>

#include "RecordFields.h"
#include "util/Secret.h"

/// Makes sure that each text in the field ends within the field. If a text fills its field without a
/// terminating zero, its last character is cut off.
template <class Field>
void EndTexts(Field& field) {
    if constexpr (std::is_same_v<Field, char[std::extent_v<Field>]>) {
        size_t end = std::extent_v<Field> - 1;
        while (end > 0 && (field[end] & 0xC0) == 0x80) --end;  // back to the first byte of the last character
        field[end] = '\0';
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) EndTexts(item);
    } else if constexpr (requires { sizeof(RecordFields<Field>); }) {
        RecordFields<Field>::Visit(field, [](const char*, auto& inner) { EndTexts(inner); });
    } else {
        static_assert(!std::is_class_v<Field>, "list the header of this record in cmake/RecordFields.cmake");
    }
}

/// A copy of an application's record in which every text ends within its field. It is wiped when it is
/// destroyed. A null pointer stays null.
///
///     return RunApi([&] { return ConfSDKInterfaceImpl::CreateConf(Bounded(createConfInfo)); });
template <class Record>
class Bounded {
public:
    explicit Bounded(const Record& record) : Bounded(&record) {}
    explicit Bounded(const Record* record) : m_isNull(!record) {
        if (record) *m_record = *record;
        EndTexts(*m_record);
    }

    const Record& operator*() const { return *m_record; }
    operator const Record*() const { return m_isNull ? nullptr : &*m_record; }

private:
    bool m_isNull;
    WipedRecord<Record> m_record;
};
template <class Record>
Bounded(Record*) -> Bounded<std::remove_const_t<Record>>;
