#pragma once

#include <span>

#include "support/careless.h"

/// Something that the application or a lower library may do at any time.
struct Deed {
    const char* name;
    void (*act)(Care);
};

/// Calls of the C API and of the interface objects, except those that end the library or take callbacks away.
std::span<const Deed> ApplicationDeeds();
/// Calls of the private interface.
std::span<const Deed> LoginDeeds();
/// Events of conference control, the data conference and the media engines.
std::span<const Deed> LowerLibraryDeeds();
