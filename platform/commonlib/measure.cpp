// Measures how long operations and their steps take.

#include "oko_commonlib/measure.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "oko_commonlib/log_stream.h"
#include "oko_os_adapter/vesk.h"

namespace {

// Adds up how long operations and their steps run and writes one log line for each when it ends,
// if that log level is on. Entries live in one table, keyed by category and operation name and
// guarded by a mutex. An operation started as a whole stays there until it is finished as a whole,
// while one that consists of steps alone ends as soon as none of them runs.
struct Span {
    std::optional<uint64_t> start;  // while it runs
    uint64_t taken = 0;

    void Start() { start = VESK_GetSysRunTimeEx(); }
    void Finish() {
        // Clearing the start makes a second Finish add nothing, while a new Start continues the
        // sum: runs of 30 and 20 give 50.
        if (start) taken += VESK_GetSysRunTimeEx() - *std::exchange(start, std::nullopt);
    }
};

struct Operation {
    Span total;
    std::vector<std::pair<std::string, Span>> steps;  // in the order of their first start

    Span& Step(std::string_view name) {
        for (auto& [known, span] : steps) {
            if (known == name) return span;
        }
        // A new step may move the others in memory, so a returned reference holds only until the
        // next one is added.
        return steps.emplace_back(name, Span{}).second;
    }
    bool IsRunning() const {
        return total.start || std::any_of(steps.begin(), steps.end(),
                                          [](const auto& step) { return step.second.start.has_value(); });
    }
};

using Key = std::pair<uint32_t, std::string>;

struct Measurements {
    std::mutex mutex;
    std::map<Key, Operation> operations;
};

Measurements& TheMeasurements() {
    // Never deleted, so it still exists while other static objects are destroyed at exit.
    static auto* const measurements = new Measurements;
    return *measurements;
}

void Log(const Key& key, const Operation& operation) {
    if (!LogStream::IsOn(LogStream::Info)) return;
    LogStream line("native_sdk", LogStream::Info, __FILE__, key.second, __LINE__);
    line << "time taken(ms), category: " << key.first;
    for (const auto& [name, span] : operation.steps) line << ", " << name << ": " << span.taken;
}

}  // namespace

void StartTimeTaken(uint32_t category, const char* operation) {
    std::lock_guard lock(TheMeasurements().mutex);
    Operation& measured = TheMeasurements().operations[{category, operation}];
    // Drops whatever an unfinished run of the same operation has left, including steps started
    // before this call.
    measured = {};
    measured.total.Start();
}

void StartTimeTakenStep(uint32_t category, const char* operation, const char* step) {
    std::lock_guard lock(TheMeasurements().mutex);
    TheMeasurements().operations[{category, operation}].Step(step).Start();
}

void FinishTimeTakenStep(uint32_t category, const char* operation, const char* step) {
    std::unique_lock lock(TheMeasurements().mutex);
    auto& operations = TheMeasurements().operations;
    const auto found = operations.find({category, operation});
    if (found == operations.end()) return;
    found->second.Step(step).Finish();
    if (found->second.IsRunning()) return;
    // Taking the entry out of the table lets the lock go before logging, so other threads do not
    // wait for the log.
    const auto ended = operations.extract(found);
    lock.unlock();
    Log(ended.key(), ended.mapped());
}

void FinishTimeTaken(uint32_t category, const char* operation) {
    std::unique_lock lock(TheMeasurements().mutex);
    auto ended = TheMeasurements().operations.extract({category, operation});
    lock.unlock();
    if (!ended) return;
    Span& total = ended.mapped().total;
    total.Finish();
    // A step that still runs is logged with the time of its finished runs alone.
    ended.mapped().steps.emplace_back("total", total);
    Log(ended.key(), ended.mapped());
}
