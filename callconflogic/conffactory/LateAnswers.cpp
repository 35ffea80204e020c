#include "conffactory/LateAnswers.h"

#include <utility>

#include "conffactory/JoinOutcome.h"
#include "util/Log.h"

LateAnswers& LateAnswers::GetInstance() {
    static auto& instance = *new LateAnswers;
    return instance;
}

int LateAnswers::Ask(Join::Wait kind, std::function<int()> send) {
    const auto [place, isNew] = m_questions.try_emplace(kind, [=, this] { SendNext(m_questions.at(kind)); });
    Question& question = place->second;
    if (!question.isGivenUp) return Send(question, send);
    LOG(Info) << "waits for the answer to an earlier join";
    question.next = std::move(send);
    return 0;
}

int LateAnswers::Send(Question& question, const std::function<int()>& send) {
    constexpr uint32_t kLongestWait = 5000;  // ms
    question.limit.Start(kLongestWait);
    const int refusal = send();
    if (refusal) question.limit.Stop();
    return refusal;
}

void LateAnswers::SendNext(Question& question) {
    question.isGivenUp = false;
    const std::function<int()> next = std::exchange(question.next, nullptr);
    if (!next) return;
    if (const int refusal = Send(question, next)) JoinOutcome::GetInstance().Fail(refusal);
}

bool LateAnswers::Take(Join::Wait kind) {
    const auto place = m_questions.find(kind);
    if (place == m_questions.end()) return true;
    Question& question = place->second;
    question.limit.Stop();
    if (!question.isGivenUp) return true;
    LOG(Warn) << "the answer to a join that was given up";
    SendNext(question);
    return false;
}

void LateAnswers::GiveUp() {
    for (auto& [kind, question] : m_questions) {
        question.next = nullptr;
        if (question.limit.IsRunning()) question.isGivenUp = true;
    }
}
