#pragma once

#include <optional>

struct PublicConfParam;

/// What is stored about the current conference for a rejoin after a crash. It lies among the user's settings,
/// whose disk may stop answering: the home folder may be on a file server. So a thread of its own writes it.
/// Logic thread only.
class CrashRecord {
public:
    /// An empty record means that the user has left. If the disk is slow, only the latest record is written.
    static void Write(PublicConfParam param);
    /// The latest record. Nothing if none was ever written, or if the disk does not answer.
    static std::optional<PublicConfParam> Read();
    /// Called when the library ends. Returns when the latest record is on the disk, or after half a second.
    static void WaitUntilWritten();
};
