#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// The load of the processors and the memory of this machine, from the kernel's files. In a container, the
/// container's limits (cgroup) count. Values that cannot be read are 0 or missing. Logic thread only.
class MachineUsage {
public:
    /// For tests: the folder below which the kernel's files are. Empty for the machine's own.
    static void SetRoot(const std::string& root);

    /// Returns the load of the processors since the last call, in percent: that of the whole machine, or of
    /// the part that this process may use, whichever is higher.
    std::optional<double> Cpu();

    /// The memory of this machine, in KiB.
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

    /// The memory of this process in KiB, without memory that it shares with others.
    struct Private {
        uint64_t workingSet = 0;
        uint64_t usage = 0;  ///< including swapped memory
    };
    static Private GetPrivate();

private:
    /// Processor time: used, and available.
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
