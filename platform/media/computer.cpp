#include "media/computer.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <locale>
#include <map>
#include <sstream>
#include <string>
#include <utility>

namespace media {
namespace {

/// Returns a stream that reads numbers as the system writes them. In some locales, a space is part of a
/// number.
template <class Stream>
Stream Plain(Stream stream) {
    stream.imbue(std::locale::classic());
    return stream;
}

/// The numbers behind the names in a file such as "MemTotal:  1024 kB".
std::map<std::string, uint64_t> Numbers(const char* path) {
    std::map<std::string, uint64_t> numbers;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        auto words = Plain(std::istringstream(line));
        std::string name;
        uint64_t number = 0;
        if (std::getline(words, name, ':') && words >> number) numbers[name] = number;
    }
    return numbers;
}

double Gigahertz() {
    constexpr char kName[] = "cpu MHz";
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);) {
        double megahertz = 0;
        if (line.starts_with(kName) &&
            Plain(std::istringstream(line.substr(line.find(':') + 1))) >> megahertz)
            return megahertz / 1000;
    }
    return 0;
}

/// How long the busiest disk has been working, in milliseconds.
double DiskTime() {
    constexpr int kColumnsBefore = 9;
    std::ifstream file("/proc/diskstats");
    double longest = 0;
    for (std::string line; std::getline(file, line);) {
        auto words = Plain(std::istringstream(line));
        std::string word;
        for (int i = 0; i < 3 + kColumnsBefore; ++i) words >> word;
        double time = 0;
        if (words >> time) longest = std::max(longest, time);
    }
    return longest;
}

double PerCent(double part, double whole) {
    return whole > 0 ? std::clamp(part / whole * 100, 0.0, 100.0) : 0;
}

}  // namespace

Computer::Ticks Computer::ReadTicks() {
    Ticks ticks;
    auto machine = Plain(std::ifstream("/proc/stat"));
    std::string name;
    machine >> name;
    constexpr int kColumns = 8;
    for (int column = 0; column < kColumns; ++column) {
        double value = 0;
        machine >> value;
        ticks.all += value;
        if (column == 3 || column == 4) ticks.idle += value;  // idle, or waiting for disks
    }

    std::ifstream process("/proc/self/stat");
    std::string line;
    std::getline(process, line);
    auto words = Plain(std::istringstream(line.substr(std::min(line.size(), line.rfind(')') + 1))));
    constexpr int kWordsBefore = 11;
    for (int i = 0; i < kWordsBefore; ++i) words >> name;
    double user = 0;
    double system = 0;
    words >> user >> system;
    ticks.own = user + system;

    const auto perSecond = static_cast<double>(sysconf(_SC_CLK_TCK) * sysconf(_SC_NPROCESSORS_ONLN));
    ticks.disk = DiskTime() * perSecond / 1000;
    return ticks;
}

Usage Computer::Measure() {
    constexpr uint64_t kKiB = 1024;
    const Ticks now = ReadTicks();
    const std::lock_guard lock(m_mutex);
    const Ticks last = std::exchange(m_last, now);
    const double elapsed = now.all - last.all;
    auto memory = Numbers("/proc/meminfo");
    auto process = Numbers("/proc/self/status");
    const auto used = [&memory](const char* total, const char* free) {
        return PerCent(static_cast<double>(memory[total] - std::min(memory[total], memory[free])),
                       static_cast<double>(memory[total]));
    };
    std::error_code ignored;
    const std::filesystem::directory_iterator handles("/proc/self/fd", ignored);
    return {.cpu = PerCent(elapsed - (now.idle - last.idle), elapsed),
            .ownCpu = PerCent(now.own - last.own, elapsed),
            .gigahertz = Gigahertz(),
            .disk = PerCent(now.disk - last.disk, elapsed),
            .swap = used("SwapTotal", "SwapFree"),
            .memory = used("MemTotal", "MemAvailable"),
            .totalMemory = memory["MemTotal"] * kKiB,
            .ownMemory = process["RssAnon"] * kKiB,
            .ownMemoryAndSwap = (process["RssAnon"] + process["VmSwap"]) * kKiB,
            .ownThreads = static_cast<uint32_t>(process["Threads"]),
            .ownHandles = static_cast<uint32_t>(std::distance(begin(handles), end(handles)))};
}

}  // namespace media
