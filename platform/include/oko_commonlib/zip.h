#pragma once

// Archives. Both return 0, or -1 with the reason in the log. Any thread.

/// Packs a file, or all files below a folder, into the new archive `target`.
int ZipCompressFile(const char* source, const char* target);

/// Unpacks into the folder `target`. An archive that could write outside of it, holds links or would fill the
/// disk is refused before anything is written. Files that were unpacked before a later failure stay.
int ZipDecompressFile(const char* source, const char* target);
