#pragma once

/// Where the encryption library of an application lies that tests have loaded.
const char* CryptLibrary();
