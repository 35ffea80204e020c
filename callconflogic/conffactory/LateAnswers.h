#pragma once

#include <functional>
#include <map>

#include "conffactory/Join.h"
#include "msgcenter/LogicTimer.h"

/// Questions of joins whose answers do not say what they answer. When a join was given up before its answer,
/// the next question of the same kind waits until that has come, or will hardly come any more: it would lead
/// the user into the conference that he has left. Logic thread only.
class LateAnswers {
public:
    static LateAnswers& GetInstance();

    /// `send` returns 0 when there will be an answer. Its refusal is returned, or fails the join later.
    int Ask(Join::Wait kind, std::function<int()> send);
    /// False for an answer that nobody wants any more.
    bool Take(Join::Wait kind);
    /// The join has ended.
    void GiveUp();

private:
    struct Question {
        explicit Question(std::function<void()> end) : limit("LateAnswers::SendNext", std::move(end)) {}

        LogicTimer limit;  // runs while an answer may come
        bool isGivenUp = false;
        std::function<int()> next;
    };
    static int Send(Question& question, const std::function<int()>& send);
    static void SendNext(Question& question);

    std::map<Join::Wait, Question> m_questions;
};
