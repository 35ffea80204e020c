#include "devicemgr/MachineUsage.h"

#include <algorithm>
#include <fstream>
#include <locale>
#include <map>
#include <utility>

#include "oko_os_adapter/vesk.h"

namespace {

std::string& Root() {
    static auto& root = *new std::string;
    return root;
}

std::ifstream Open(const std::string& path) {
    std::ifstream file(Root() + path);
    // In some locales of the application, a space is part of a number.
    file.imbue(std::locale::classic());
    return file;
}

/// Returns the numbers in a file with lines such as "MemTotal:  1024 kB", by their keys.
std::map<std::string, uint64_t> Numbers(const std::string& path) {
    std::map<std::string, uint64_t> numbers;
    std::ifstream file = Open(path);
    for (std::string line; std::getline(file, line);) {
        const size_t end = line.find_first_of(": ");
        if (end == line.npos) continue;
        numbers[line.substr(0, end)] = std::strtoull(line.c_str() + end + 1, nullptr, 10);
    }
    return numbers;
}

/// Returns the path of a file of this process's control group.
std::string GroupFile(const std::string& name) {
    constexpr std::string_view kUnified = "0::";
    std::ifstream groups = Open("/proc/self/cgroup");
    for (std::string line; std::getline(groups, line);) {
        if (line.starts_with(kUnified)) return "/sys/fs/cgroup" + line.substr(kUnified.size()) + "/" + name;
    }
    return "/sys/fs/cgroup/" + name;
}

/// Returns nothing if there is no limit. The file says "max" then.
std::optional<uint64_t> GroupNumber(const std::string& name) {
    std::ifstream file = Open(GroupFile(name));
    uint64_t number = 0;
    if (!(file >> number)) return std::nullopt;
    return number;
}

}  // namespace

void MachineUsage::SetRoot(const std::string& root) {
    Root() = root;
}

// ---- Processors ----

std::optional<double> MachineUsage::Cpu() {
    const std::optional<double> machine = Since(m_machine, MachineTime());
    const std::optional<double> group = Since(m_group, GroupTime());
    return std::max(machine, group);
}

std::optional<double> MachineUsage::Since(std::optional<Time>& last, const std::optional<Time>& now) {
    const std::optional<Time> before = std::exchange(last, now);
    if (!before || !now || now->all <= before->all) return std::nullopt;
    return std::clamp((now->used - before->used) / (now->all - before->all) * 100, 0.0, 100.0);
}

std::optional<MachineUsage::Time> MachineUsage::MachineTime() {
    std::ifstream file = Open("/proc/stat");
    std::string name;
    double user = 0, nice = 0, system = 0, idle = 0, iowait = 0, irq = 0, softirq = 0, steal = 0;
    if (!(file >> name >> user >> nice >> system >> idle >> iowait >> irq >> softirq >> steal))
        return std::nullopt;
    const double used = user + nice + system + irq + softirq + steal;
    return Time{used, used + idle + iowait};
}

std::optional<MachineUsage::Time> MachineUsage::GroupTime() {
    constexpr double kMicrosecondsPerMs = 1000;
    std::ifstream limit = Open(GroupFile("cpu.max"));
    double quota = 0;
    double period = 0;
    if (!(limit >> quota >> period) || period <= 0) return std::nullopt;
    const auto usage = Numbers(GroupFile("cpu.stat"));
    const auto used = usage.find("usage_usec");
    if (used == usage.end()) return std::nullopt;
    const double now = static_cast<double>(VESK_GetSysRunTimeEx()) * kMicrosecondsPerMs;
    return Time{static_cast<double>(used->second), now * quota / period};
}

// ---- Memory ----

MachineUsage::Memory MachineUsage::GetMemory() {
    constexpr uint64_t kKiB = 1024;
    auto numbers = Numbers("/proc/meminfo");
    Memory memory{.total = numbers["MemTotal"],
                  .available = numbers["MemAvailable"],
                  .commitTotal = numbers["Committed_AS"],
                  .commitLimit = numbers["CommitLimit"],
                  .systemCache = numbers["Cached"],
                  .kernelPaged = numbers["SReclaimable"],
                  .kernelNonpaged = numbers["SUnreclaim"]};
    if (const auto limit = GroupNumber("memory.max"); limit && *limit / kKiB < memory.total) {
        const uint64_t used = std::min(GroupNumber("memory.current").value_or(0), *limit);
        memory.total = *limit / kKiB;
        memory.available = std::min(memory.available, (*limit - used) / kKiB);
    }
    return memory;
}

MachineUsage::Private MachineUsage::GetPrivate() {
    auto numbers = Numbers("/proc/self/status");
    return {numbers["RssAnon"], numbers["RssAnon"] + numbers["VmSwap"]};
}
