#pragma once

/// The path of an encryption library, as an application may name it to the library.
const char* CryptLibrary();
