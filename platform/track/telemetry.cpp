/*
 * Keeps tracks and recorded calls in memory, so that the functions in sim can hand copies of them
 * to a test. A timed event waits in a map under its index name; finishing it moves its steps and
 * duration into the track. One lock guards both lists and the map. The functions that take it do
 * not call one another, because std::mutex cannot be locked twice by the same thread.
 */
#include "track/telemetry.h"

#include <algorithm>
#include <deque>

#include "oko_os_adapter/vesk.h"

namespace {

constexpr size_t kMaxRecords = 4096;
constexpr size_t kMaxSteps = 256;  // for an event that is never finished

struct RunningEvent {
    // Empty if a step arrived without a start. Such an event sets no duration.
    std::optional<uint64_t> startTime;
    std::vector<sim::UserTrack::Step> steps;
};

struct Call {
    std::string function;
    std::vector<std::string> arguments;
};

struct Records {
    std::mutex lock;
    std::deque<sim::UserTrack> tracks;
    std::deque<Call> calls;
    std::map<std::string, RunningEvent, std::less<>> running;
};

Records& TheRecords() {
    // Never destroyed, so a thread or static destructor that reports during exit still finds a
    // valid lock.
    static Records& records = *new Records;
    return records;
}

// The caller holds the lock. In a full list the newest entry pushes out the oldest: the 4097th
// replaces the first.
template <class T>
void Keep(std::deque<T>& list, T entry) {
    if (list.size() == kMaxRecords) list.pop_front();
    list.push_back(std::move(entry));
}

}  // namespace

namespace telemetry {

void AddTrack(sim::UserTrack track) {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    Keep(records.tracks, std::move(track));
}

void StartEvent(std::string_view indexName) {
    // Read before the lock, so waiting for the lock is not lost from the measured time.
    const uint64_t now = VESK_GetSysRunTimeEx();
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    // A second start under the same name begins anew: earlier steps are dropped, also those added
    // before the first start.
    records.running.insert_or_assign(std::string(indexName), RunningEvent{now, {}});
}

void AddStep(std::string_view indexName, sim::UserTrack::Step step) {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    auto& steps = records.running[std::string(indexName)].steps;
    // Unlike Keep, this holds on to the earliest entries: the 257th step is dropped.
    if (steps.size() < kMaxSteps) steps.push_back(std::move(step));
}

void FinishEvent(std::string_view indexName, sim::UserTrack track) {
    const uint64_t now = VESK_GetSysRunTimeEx();
    track.indexName = indexName;
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    // Taking the entry out lets the name be used again. With no entry, the track is still kept,
    // just without steps from here.
    if (auto event = records.running.extract(track.indexName)) {
        track.steps = std::move(event.mapped().steps);
        // A start at 1000 and a finish at 1250 give 250.
        if (event.mapped().startTime) track.milliseconds = now - *event.mapped().startTime;
    }
    Keep(records.tracks, std::move(track));
}

void AddCall(std::string_view function, std::vector<std::string> arguments) {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    Keep(records.calls, Call{std::string(function), std::move(arguments)});
}

}  // namespace telemetry

namespace sim {

std::vector<UserTrack> UserTracks(std::string_view eventName) {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    std::vector<UserTrack> found;
    // Copies in order of arrival, so the caller can read them without the lock. An empty name
    // selects all tracks.
    std::copy_if(records.tracks.begin(), records.tracks.end(), std::back_inserter(found),
                 [&](const UserTrack& track) { return eventName.empty() || track.eventName == eventName; });
    return found;
}

std::vector<std::vector<std::string>> TrackCalls(std::string_view function) {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    std::vector<std::vector<std::string>> found;
    for (const Call& call : records.calls) {
        // No wildcard here: an empty name matches only calls recorded under an empty name.
        if (call.function == function) found.push_back(call.arguments);
    }
    return found;
}

void ClearTelemetry() {
    Records& records = TheRecords();
    const std::lock_guard guard(records.lock);
    records.tracks.clear();
    records.calls.clear();
    records.running.clear();
}

}  // namespace sim
