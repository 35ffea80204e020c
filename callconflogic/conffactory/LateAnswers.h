#pragma once

#include <functional>
#include <map>
#include <string>

#include "conffactory/Join.h"
#include "conffactory/MixedAnswers.h"
#include "msgcenter/LogicTimer.h"

/// Questions of joins whose answers do not say what they answer. When a join was given up before its answer,
/// the next question of the same kind waits until that has come, or will hardly come any more: it would lead
/// the user into the conference that he has left. Logic thread only.
class LateAnswers {
public:
    static LateAnswers& GetInstance();

    /// `send` returns 0 when there will be an answer. Its refusal is returned, or fails the join later.
    /// `confId` is what is joined, where answers name a conference: one that names it is believed at once.
    int Ask(Join::Wait kind, std::function<int()> send, const std::string& confId = "");
    /// False for an answer that nobody wants any more, or that may still be an earlier join's: the question
    /// is asked again. `confId` is the conference that a success names, or what else tells it from others.
    bool Take(Join::Wait kind, const std::string& confId = "");
    /// The join has ended.
    void GiveUp();

private:
    struct Question {
        explicit Question(std::function<void()> end) : limit("LateAnswers::SendNext", std::move(end)) {}

        LogicTimer limit;  // runs while an answer may come
        bool isGivenUp = false;
        std::string confId;  // what is joined
        std::function<int()> next;
        std::function<int()> current;  // until it is answered
        MixedAnswers answers;
    };
    static int Send(Question& question, std::function<int()> send);
    static void SendOrFail(Question& question, std::function<int()> send);
    static void SendNext(Question& question);

    std::map<Join::Wait, Question> m_questions;
};
