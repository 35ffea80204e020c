#pragma once

// Packs and unpacks archives. Both functions return 0, or -1 after writing the reason to the log. Any thread.

/// Packs a file, or all files below a folder, into the new archive `target`.
int ZipCompressFile(const char* source, const char* target);

/// Unpacks into the folder `target`. An archive that could write outside of the folder, contains links or
/// would fill the disk is refused before anything is written. If unpacking fails later, the files that were
/// unpacked so far stay.
int ZipDecompressFile(const char* source, const char* target);
