#pragma once

#include <functional>
#include <map>
#include <string>

#include "conffactory/Join.h"
#include "conffactory/MixedAnswers.h"
#include "msgcenter/LogicTimer.h"

/// Asks the questions of joins whose answers do not name their question. If a join was given up before its
/// answer, the next question of the same kind waits until that answer has come or is not expected any more.
/// Otherwise the old answer could lead the user into the conference that was given up. Logic thread only.
class LateAnswers {
public:
    static LateAnswers& GetInstance();

    /// `send` returns 0 if there will be an answer. If it is called at once, its refusal is returned; if it
    /// is called later, a refusal fails the join. `confId` is the conference that is joined, if answers name
    /// a conference: an answer that names this one is accepted at once.
    int Ask(Join::Wait kind, std::function<int()> send, const std::string& confId = "");
    /// Returns false for an answer that is not awaited, or that may belong to an earlier join; then the
    /// question is asked again. `confId` is the conference that a success names, or another text by which
    /// answers differ.
    bool Take(Join::Wait kind, const std::string& confId = "");
    /// The join has ended.
    void GiveUp();

private:
    struct Question {
        explicit Question(std::function<void()> end) : limit("LateAnswers::SendNext", std::move(end)) {}

        LogicTimer limit;  // runs while an answer may come
        bool isGivenUp = false;
        std::string confId;  // the conference that is joined
        std::function<int()> next;
        std::function<int()> current;  // until it is answered
        MixedAnswers answers;
    };
    static int Send(Question& question, std::function<int()> send);
    static void SendOrFail(Question& question, std::function<int()> send);
    static void SendNext(Question& question);

    std::map<Join::Wait, Question> m_questions;
};
