#pragma once

#include <cstddef>

// The C string and memory functions with a limit on what they write. Each returns 0 or an errno value. A text
// that does not fit leaves the target empty. Null pointers and a size of 0 are errors, and never crash.

int memcpy_s(void* target, size_t targetSize, const void* source, size_t size);
int memset_s(void* target, size_t targetSize, int value, size_t size);
int strcpy_s(char* target, size_t targetSize, const char* source);
int strncpy_s(char* target, size_t targetSize, const char* source, size_t count);
int strcat_s(char* target, size_t targetSize, const char* source);
/// Returns the length of the text, or -1.
int sprintf_s(char* target, size_t targetSize, const char* format, ...) __attribute__((format(printf, 3, 4)));
