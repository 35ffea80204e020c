#pragma once

#include <span>

#include "support/careless.h"

/// Something that the application or a lower library may do at any time.
struct HostileCall {
    const char* name;
    void (*act)(BadInput);
};

/// Calls of the C API and of the interface objects, except those that end the library or take callbacks away.
std::span<const HostileCall> ApplicationCalls();
/// Calls of the private interface.
std::span<const HostileCall> LoginCalls();
/// Events of conference control, the data conference and the media engines.
std::span<const HostileCall> LowerLibraryEvents();
