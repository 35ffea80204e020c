// Random bytes that nobody can guess.

#include "oko_commonlib/crypt.h"

#include <openssl/rand.h>

int OKO_CPYPT_RealRandom(void* buffer, uint32_t size) {
    return RAND_bytes(static_cast<unsigned char*>(buffer), static_cast<int>(size)) == 1 ? 0 : -1;
}
