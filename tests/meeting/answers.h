#pragma once

#include <map>
#include <string>

#include "support/filled_records.h"

/// Texts by the question that they answer, with the field of a record: {"GetConfIsLocked", "1"},
/// {"GetMeetingInfo.confId", "123"}.
using Texts = std::map<std::string, std::string>;

template <class Value>
void Write(Texts& texts, const std::string& name, const Value& value) {
    if constexpr (records::Known<Value>) {
        RecordFields<Value>::Visit(
            value, [&](const char* field, const auto& inner) { Write(texts, name + '.' + field, inner); });
    } else if constexpr (std::is_array_v<Value> && !copying::kIsText<Value>) {
        for (size_t i = 0; i < std::size(value); ++i) {
            Write(texts, name + '[' + std::to_string(i) + ']', value[i]);
        }
    } else {
        texts[name] = records::Show(value);
    }
}

/// Asks everything that the application may ask about its conference.
Texts Answers();
