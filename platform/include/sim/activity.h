#pragma once

#include <functional>
#include <memory>
#include <string>

namespace sim {

/// Counts the work that the platform's threads still have to do, so that a test can wait until all of it is
/// done. A piece of work counts from the request until its last event has been delivered.
class Activity {
public:
    Activity();
    Activity(const Activity&) : Activity() {}
    Activity& operator=(const Activity&) = default;
    ~Activity();
};

/// Registers something above the platform that may have work left as well, such as the library's own thread.
/// `flush` returns when no work is left there, including new work that came out of it. A registration is
/// permanent: make it only once.
void AddSettler(std::function<void()> flush);

/// Returns when neither the platform nor anything registered with AddSettler has work left, including all
/// work that resulted from it. Timers that are not due yet do not count as work. Do not call this from a
/// thread whose work it waits for.
void Settle();

/// A thread of one stand-in. The stand-in raises its events from it: one at a time, in order, and with no
/// lock held. The destructor delivers what was posted, then joins the thread.
class EventThread {
public:
    explicit EventThread(std::string name);
    ~EventThread();
    EventThread(const EventThread&) = delete;
    EventThread& operator=(const EventThread&) = delete;

    void Post(std::function<void()> event);

private:
    struct State;
    std::unique_ptr<State> m_state;
};

}  // namespace sim
