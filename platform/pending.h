#pragma once

/// Marks an operation that is declared but not built yet. The real definition, anywhere in the platform,
/// takes its place; then the line with this mark goes. Only in files named pending.cpp.
#define QVO_PENDING __attribute__((weak))
