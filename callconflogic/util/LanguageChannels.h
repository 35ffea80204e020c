#pragma once

#include <cstdint>

/// Among the numbers of languages that the user hears or speaks into: the sound of the conference itself. It
/// comes with the main room, and has no language room of its own.
inline constexpr uint32_t kOriginalSound = 1;
