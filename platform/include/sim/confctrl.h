#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

namespace sim {

/// Raises an event of the conference-control library from that library's event thread. The record's bytes are
/// copied. Arrays that the record points to must come from NewInner, and belong to the event from then on.
void RaiseConfctrlEvent(uint32_t event, uint32_t param1 = 0, uint32_t param2 = 0,
                        const void* record = nullptr, uint32_t length = 0);

template <class Record>
requires std::is_trivially_copyable_v<Record>
void RaiseConfctrlEvent(uint32_t event, uint32_t param1, uint32_t param2, const Record& record) {
    RaiseConfctrlEvent(event, param1, param2, &record, sizeof record);
}

/// Zeroed memory for an array inside an event's record.
void* NewInnerBytes(size_t size);
template <class T>
T* NewInner(size_t count) {
    return static_cast<T*>(NewInnerBytes(count * sizeof(T)));
}
/// How many of these arrays have not been released yet.
size_t InnerMemoryInUse();

}  // namespace sim
