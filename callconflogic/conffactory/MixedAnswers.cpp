/*
 * Counts questions and answers across joins, and accepts an answer once it has come more often
 * than the answers still due to earlier joins could explain.
 */
#include "conffactory/MixedAnswers.h"

#include <utility>

#include "util/Log.h"

MixedAnswers::MixedAnswers(const std::function<void()>& askAgain)
    : m_limit("MixedAnswers::ForgetLostAnswers", [=, this] {
          m_due = 0;
          if (std::exchange(m_dueToOthers, 0).value_or(0) > 0) askAgain();
      }) {}

void MixedAnswers::BeginJoin() {
    m_dueToOthers.reset();
    m_lastAnswer.clear();
    m_sameAnswers = 0;
}

void MixedAnswers::NoteQuestion() {
    constexpr uint32_t kLongestWait = 29000;  // ms, a little less than a join waits
    // Taken before the count goes up, so this join's own question is not among those of others.
    if (!m_dueToOthers) m_dueToOthers = m_due;
    ++m_due;
    m_limit.Start(kLongestWait);
}

void MixedAnswers::NoteAnswer() {
    if (m_due > 0) --m_due;
}

bool MixedAnswers::IsOwn(const std::string& answer) {
    if (answer != m_lastAnswer) m_sameAnswers = 0;
    m_lastAnswer = answer;
    // With 2 answers due to others, the first two equal answers return false and the third returns
    // true.
    if (++m_sameAnswers > m_dueToOthers.value_or(0)) return true;
    LOG(Warn) << "may be the answer to an earlier join";
    return false;
}
