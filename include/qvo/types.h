#ifndef QVO_TYPES_H
#define QVO_TYPES_H

/** What every header of the C API shares. */

#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
#define QVO_API extern "C" __attribute__((visibility("default")))
/** Stands behind an enum's name: its values are 32 bits wide in C++ as in C. */
#define QVO_32BIT : uint32_t
#else
#define QVO_API extern
#define QVO_32BIT
#endif

/** A window, as the window system names it: wide enough for an id as for a pointer. 0 is no window. */
typedef uintptr_t QvoWindowHandle;

#endif
