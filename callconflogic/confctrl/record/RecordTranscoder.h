#pragma once

#include <string>

/// What is done to a recording after its end. Nothing is encoded anew. Any thread; takes about as long as it
/// takes to copy the file. Results are 0 or a negative FFmpeg code.
class RecordTranscoder {
public:
    /// Rewrites an MP4 file of fragments as one whole, in which players find any moment at once. The file is
    /// replaced when that has succeeded, else it stays as it is.
    static int TransCode(const std::string& path);
    /// Writes the sound of a recording to a file of its own.
    static int AudioTransCode(const std::string& path, const std::string& audioPath);
};
