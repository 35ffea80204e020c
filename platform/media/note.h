#pragma once

#include "sim/world_state.h"

// Calls to an engine that have no effect beyond being recorded for World::Calls. They return the refusal that
// a test has planned, or 0.

namespace media {

/// Writes zeros, for questions to which this engine has no answer.
template <class... Values>
void Zero(Values*... values) {
    ((values ? void(*values = {}) : void()), ...);
}

/// Returns the record, or an empty one for null.
template <class Record>
Record Optional(const Record* record) {
    return record ? *record : Record{};
}

template <class... Args>
uint32_t Note(const char* operation, const Args&... args) {
    return static_cast<uint32_t>(sim::NoteCall(operation, args...).refusal);
}

/// Converts a caller's text. Null becomes an empty text.
inline std::string Text(const char* text) {
    return text ? text : "";
}

template <size_t size>
void Put(char (&field)[size], std::string_view text) {
    text.copy(field, size - 1);
}

}  // namespace media
