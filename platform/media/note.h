#pragma once

#include "sim/world_state.h"

// What an engine is told and only keeps in mind: World::Calls has it. A refusal that a test has planned is
// returned.

namespace media {

/// For what the engine is asked and does not know.
template <class... Values>
void Zero(Values*... values) {
    ((values ? void(*values = {}) : void()), ...);
}

/// Stands for a record that may be missing.
template <class Record>
Record Optional(const Record* record) {
    return record ? *record : Record{};
}

template <class... Args>
uint32_t Note(const char* operation, const Args&... args) {
    return static_cast<uint32_t>(sim::NoteCall(operation, args...).refusal);
}

/// A text as it comes from outside.
inline std::string Text(const char* text) {
    return text ? text : "";
}

template <size_t size>
void Put(char (&field)[size], std::string_view text) {
    text.copy(field, size - 1);
}

}  // namespace media
