#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "msgcenter/LogicTimer.h"

/// Tells a join's own answers from late ones to joins before it, where they do not name their question. The
/// question is repeated until the same answer has come more often than those could bring it. Logic thread
/// only.
class MixedAnswers {
public:
    /// `askAgain` is called when the answers to this join have been lost with those to others.
    explicit MixedAnswers(const std::function<void()>& askAgain = [] {});

    /// What is asked from now on belongs to another join.
    void BeginJoin();
    void NoteQuestion();
    void NoteAnswer();
    /// False for one that may be another join's: the question is to be asked again.
    bool IsOwn(const std::string& answer);

private:
    uint32_t m_due = 0;
    std::optional<uint32_t> m_dueToOthers;  // when this join asked for the first time
    std::string m_lastAnswer;
    uint32_t m_sameAnswers = 0;
    LogicTimer m_limit;  // while answers may come
};
