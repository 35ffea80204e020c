#ifndef QVO_TYPES_H
#define QVO_TYPES_H

/** Types and macros that all headers of the C API use. */

#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
#define QVO_API extern "C" __attribute__((visibility("default")))
/** Written after the name of an enum: makes its values 32 bits wide in C++, as they are in C. */
#define QVO_32BIT : uint32_t
#else
#define QVO_API extern
#define QVO_32BIT
#endif

/** The window system's id of a window, or a pointer to it. 0 means no window. */
typedef uintptr_t QvoWindowHandle;

#endif
