#pragma once

#include <cstddef>
#include <functional>

namespace confctrl {

/// Runs the work on the library's event thread. Returns false if there is no such thread: before
/// oko_confctrl_init, and after oko_confctrl_uninit.
bool Post(std::function<void()> work);

/// Replaces all arrays that the record points to by copies.
void CopyInnerMemory(void* record, size_t size);
/// Frees the arrays of a record that will not be sent.
void ReleaseInnerMemory(const void* record, size_t size);

}  // namespace confctrl
