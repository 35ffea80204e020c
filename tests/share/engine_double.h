#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// The NMX engine as sharing sees it: rooms are joined at once, people have numbers, and what was asked of
/// the auxiliary stream is written down.
namespace engine {

/// Each request since the last call: "call 21", or the name of an operation with what matters of it.
std::vector<std::string> Asked();
/// The data that came with the last call of a function.
template <class Record>
Record DataOf(uint32_t function);
void FailCalls(uint32_t function, uint32_t result);  ///< 0: no more

std::string LastData(uint32_t function);
template <class Record>
Record DataOf(uint32_t function) {
    Record record{};
    LastData(function).copy(reinterpret_cast<char*>(&record), sizeof record);
    return record;
}

uint64_t NumberOf(const std::string& rtcUserId);

}  // namespace engine
