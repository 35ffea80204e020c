/*
 * Returns the macro CRYPT_LIBRARY, which the build has to supply.
 */
#include "support/crypt_library.h"

const char* CryptLibrary() {
    return CRYPT_LIBRARY;
}
