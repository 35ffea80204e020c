#pragma once

#include <functional>
#include <memory>
#include <string>

namespace sim {

/// Counts the work that the platform's threads still have to do, so that a test can wait for its end.
/// A piece of work exists from the moment it is asked for until its last event has been delivered.
class Activity {
public:
    Activity();
    Activity(const Activity&) : Activity() {}
    Activity& operator=(const Activity&) = default;
    ~Activity();
};

/// Names something above the platform that may have work left as well, such as the library's own thread:
/// `flush` returns when it has no work left, what that work handed to it again included. Registered once, for
/// good.
void AddSettler(std::function<void()> flush);

/// Returns when neither the platform nor anything registered has work left, wherever that work led. Timers
/// that are not yet due are no work. Not to be called from a thread that is waited for.
void Settle();

/// A thread of a stand-in's own, from which it raises its events: one at a time, in order, with no lock
/// held. Destroying it delivers what was posted, and joins the thread.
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
