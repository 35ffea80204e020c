// Random bytes that cannot be predicted.

#include "oko_commonlib/crypt.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>

/// Keeps OpenSSL usable while the process exits, because other threads may still need random bytes.
[[maybe_unused]] static const int g_isKeptAtExit = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

int OKO_CPYPT_RealRandom(void* buffer, uint32_t size) {
    return RAND_bytes(static_cast<unsigned char*>(buffer), static_cast<int>(size)) == 1 ? 0 : -1;
}
