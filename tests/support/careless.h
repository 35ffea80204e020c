#pragma once

#include <algorithm>

#include "support/records.h"

/// What a careless caller passes: null pointers, empty records, texts without an end, and those with numbers
/// that mean nothing.
enum class Care { Nothing, Empty, Endless, Worst };
constexpr Care kCares[] = {Care::Nothing, Care::Empty, Care::Endless, Care::Worst};

constexpr int NumberOf(Care care) {
    return care == Care::Nothing ? 0 : care == Care::Worst ? -1 : 1;
}

template <class Field>
void Spoil(Field& field, Care care) {
    if constexpr (copying::kIsText<Field>) {
        if (care >= Care::Endless) std::ranges::fill(field, 'A');
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Spoil(item, care);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { Spoil(inner, care); });
    } else if constexpr (records::Number<Field>) {
        field = static_cast<Field>(care == Care::Empty ? 0 : NumberOf(care));
    }
}

/// Its pointers are null.
template <class Record>
Record Spoilt(Care care) {
    Record record{};
    Spoil(record, care);
    return record;
}
