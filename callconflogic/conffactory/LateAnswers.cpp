/*
 * Matches answers to questions by keeping one Question for each kind of wait. Ask sends at once,
 * unless an earlier join left its question unanswered; then the request is parked in `next`.
 * SendNext sends it when Take sees the old answer or when the limit of five seconds ends. GiveUp
 * must run between two joins, since it marks the questions that are still open.
 */
#include "conffactory/LateAnswers.h"

#include <utility>

#include "conffactory/JoinOutcome.h"
#include "util/Log.h"

LateAnswers& LateAnswers::GetInstance() {
    static auto& instance = *new LateAnswers;
    return instance;
}

int LateAnswers::Ask(Join::Wait kind, std::function<int()> send, const std::string& confId) {
    // When the limit ends for a question that was not given up, `next` is empty and nothing is
    // sent.
    const auto [entry, isNew] = m_questions.try_emplace(kind, [=, this] { SendNext(m_questions.at(kind)); });
    Question& question = entry->second;
    question.confId = confId;
    if (!question.isGivenUp) return Send(question, std::move(send));
    LOG(Info) << "waits for the answer to an earlier join";
    question.next = std::move(send);
    return 0;
}

int LateAnswers::Send(Question& question, std::function<int()> send) {
    constexpr uint32_t kLongestWait = 5000;  // ms
    question.limit.Start(kLongestWait);
    question.current = std::move(send);
    const int refusal = question.current();
    // After a refusal no answer will come, so it is not counted as a question and nothing waits
    // for it.
    refusal ? question.limit.Stop() : question.answers.NoteQuestion();
    return refusal;
}

void LateAnswers::SendOrFail(Question& question, std::function<int()> send) {
    if (!send) return;
    if (const int refusal = Send(question, std::move(send))) JoinOutcome::GetInstance().Fail(refusal);
}

void LateAnswers::SendNext(Question& question) {
    question.isGivenUp = false;
    SendOrFail(question, std::exchange(question.next, nullptr));
}

bool LateAnswers::Take(Join::Wait kind, const std::string& confId) {
    const auto entry = m_questions.find(kind);
    // A kind that never went through Ask is not checked, and its answer is accepted.
    if (entry == m_questions.end()) return true;
    Question& question = entry->second;
    question.limit.Stop();
    question.answers.NoteAnswer();
    if (question.isGivenUp) {
        LOG(Warn) << "the answer to a join that was given up";
        SendNext(question);
        return false;
    }
    const std::function<int()> current = std::exchange(question.current, nullptr);
    // A repeated answer finds `current` already taken and is rejected.
    if (!current) return false;
    const bool isOwnAnswer = confId.empty() || confId == question.confId;
    if (isOwnAnswer || question.answers.IsOwn(confId)) return true;
    JoinOutcome::GetInstance().AwaitAnswer();  // the servers are slow, but they answer
    SendOrFail(question, current);
    return false;
}

void LateAnswers::GiveUp() {
    for (auto& [kind, question] : m_questions) {
        question.next = question.current = nullptr;
        question.answers.BeginJoin();
        // If the limit has stopped, no old answer is expected and the next Ask sends at once.
        if (question.limit.IsRunning()) question.isGivenUp = true;
    }
}
