#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "msgcenter/LogicTimer.h"

/// Tells the answers to a join from late answers to earlier joins, if the answers do not name their question.
/// The question is repeated until the same answer has come more often than the earlier joins can explain.
/// Logic thread only.
class MixedAnswers {
public:
    /// `askAgain` is called if no answer has come for a long time, and answers to earlier joins were still
    /// due when this join asked.
    explicit MixedAnswers(const std::function<void()>& askAgain = [] {});

    /// The next questions belong to another join.
    void BeginJoin();
    void NoteQuestion();
    void NoteAnswer();
    /// Returns false if the answer may belong to another join. Then the caller asks again.
    bool IsOwn(const std::string& answer);

private:
    uint32_t m_due = 0;
    std::optional<uint32_t> m_dueToOthers;  // answers due to earlier joins when this join first asked
    std::string m_lastAnswer;
    uint32_t m_sameAnswers = 0;
    LogicTimer m_limit;  // runs while answers may come
};
