#pragma once

#include <cstdint>
#include <functional>

/// Owns the outcome of joins: each accepted join is reported as one success or one failure, whatever is lost,
/// late or repeated below. Whoever reports an outcome asks here first whether it is still owed:
///
///     Begin -> [AwaitAnswer -> AnswerCame]... -> TakeSuccess or TakeFailure
///
/// While the library waits for an answer that may never come, a time-out stands in for it. While the user
/// waits for the host or in the waiting room, nothing does. Logic thread only.
class JoinOutcome {
public:
    /// Starts and stops the time-out, which ends in whatever reports the failure.
    struct Timeout {
        std::function<void()> start;
        std::function<void()> stop;
        std::function<void()> end = [] {};  ///< also of whatever else the join has waited for
    };
    explicit JoinOutcome(Timeout timeout) : m_timeout(std::move(timeout)) {}

    /// That of the joins of this process.
    static JoinOutcome& GetInstance();

    /// A join was accepted, or one that waited goes on: it owes an outcome from now on. Changes nothing while
    /// one is owed already, so every step of a join may say it.
    void Begin();
    /// A request went out that has to be answered. Says Begin as well.
    void AwaitAnswer();
    /// It was answered, or nobody needs to answer for the time being.
    void AnswerCame();

    /// True once: the caller reports the success.
    bool TakeSuccess();
    /// True once: the caller reports the failure. After a success it is the conference that ended, which is
    /// reported once as well.
    bool TakeFailure();

    bool IsOwed() const { return m_state == State::Owed; }
    /// The conference is over or was left: nothing is owed.
    void Reset();

private:
    enum class State : uint8_t { Idle, Owed, Joined };

    Timeout m_timeout;
    State m_state = State::Idle;
};
