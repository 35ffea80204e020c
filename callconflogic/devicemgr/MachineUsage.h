#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// What the machine has and how much of it is in use, as the kernel's files tell. In a container its limits
/// (cgroup) count. What cannot be read is 0 or nothing. Logic thread only.
class MachineUsage {
public:
    /// For tests: the folder below which the kernel's files are. Empty for the machine's own.
    static void SetRoot(const std::string& root);

    /// How busy the processors were since the last call, in percent: those of the machine, or the share of
    /// them that this process may use, whichever is busier.
    std::optional<double> Cpu();

    /// In KiB.
    struct Memory {
        uint64_t total = 0;
        uint64_t available = 0;
        uint64_t commitTotal = 0;  ///< promised to all processes
        uint64_t commitLimit = 0;
        uint64_t systemCache = 0;
        uint64_t kernelPaged = 0;
        uint64_t kernelNonpaged = 0;
    };
    static Memory GetMemory();

    /// Of this process, in KiB: memory that it shares with nobody.
    struct Private {
        uint64_t workingSet = 0;
        uint64_t usage = 0;  ///< with what was swapped out
    };
    static Private GetPrivate();

private:
    /// Time used, and time there was.
    struct Time {
        double used = 0;
        double all = 0;
    };
    static std::optional<double> Since(std::optional<Time>& last, const std::optional<Time>& now);
    static std::optional<Time> MachineTime();
    static std::optional<Time> GroupTime();

    std::optional<Time> m_machine;
    std::optional<Time> m_group;
};
