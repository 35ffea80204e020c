#pragma once

#include <cstddef>
#include <functional>

namespace confctrl {

/// Runs the work on the library's event thread. False when there is none: before init and after uninit.
bool Post(std::function<void()> work);

/// Gives the record arrays of its own, equal to those that it points to.
void CopyInnerMemory(void* record, size_t size);
/// For records that nobody will get.
void ReleaseInnerMemory(const void* record, size_t size);

}  // namespace confctrl
