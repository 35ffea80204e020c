// Random texts of letters and digits.

#include <cstdlib>

#include "oko_httptrans.h"

// Fills the buffer with size - 1 evenly drawn signs and a closing zero; a null buffer or size 0
// does nothing.
void oko_websocket_gen_sequence(char* buffer, uint32_t size) {
    constexpr char kSigns[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    if (!buffer || size == 0) return;
    for (uint32_t i = 0; i + 1 < size; ++i) buffer[i] = kSigns[arc4random_uniform(sizeof kSigns - 1)];
    buffer[size - 1] = '\0';
}
