#pragma once

#include <optional>

struct PublicConfParam;

/// What is stored about the current conference for a rejoin after a crash. It is written by UserDisk. Logic
/// thread only.
class CrashRecord {
public:
    /// An empty record means that the user has left. If the disk is slow, only the latest record is written.
    static void Write(PublicConfParam param);
    /// The latest record. Nothing if none was ever written, or if the disk does not answer.
    static std::optional<PublicConfParam> Read();
};
