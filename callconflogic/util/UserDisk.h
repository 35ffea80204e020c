#pragma once

#include "util/AskDisk.h"

/// The disk with the user's data: the history of conferences, and what a rejoin after a crash needs. It may
/// stop answering, because the home folder may be on a file server. So a thread of its own does the work
/// there, in the order in which it was posted. Any thread may call.
class UserDisk {
public:
    /// Returns at once.
    static void Post(std::function<void()> work);

    /// Returns what `look` finds after all earlier work. Nothing if the disk does not answer. `look` may
    /// still run then, so it must own what it needs.
    template <class Look>
    static auto Ask(Look look) {
        // Long enough for a disk that is busy because the computer has just started.
        constexpr std::chrono::seconds kLimit{2};
        return AskDisk(std::move(look), &Post, kLimit);
    }

    /// For work that writes. Calls `write` until it returns true, five times at most, because another client
    /// may hold the file for a moment.
    template <class Write>
    static bool TryToWrite(Write write) {
        for (int attempt = 0; attempt < 5; ++attempt) {
            if (write()) return true;
        }
        return false;
    }

    /// Called when the library ends. Returns when all work is done, or if the disk does not answer.
    static void WaitUntilDone() {
        Ask([] { return true; });
    }
};
