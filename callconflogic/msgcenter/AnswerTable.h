#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"

/// Finds the question for each answer from the servers. Answers are taken in the order of the questions,
/// unless BringForward says otherwise. Each question gets exactly one answer. Logic thread only.
///
/// A row of T's MsgTable with `onRequest` is observed only while an answer is due. If answers are still
/// missing 30 seconds after the last question of a kind, T gets a message with SDKERR_TIMEOUT for each
/// missing answer.
template <class T, class Question>
class AnswerTable {
public:
    AnswerTable(T& owner, std::span<const MsgRow<T>> rows) : m_rows(rows), m_messages(owner, rows) {}

    /// Sends a question. `send` returns 0 if an answer will come.
    template <class Send>
    tagSDKERR Ask(uint32_t answerId, Question question, Send send) {
        if (const auto result = static_cast<tagSDKERR>(send())) return result;
        Kind& kind = m_kinds.try_emplace(answerId, *this, answerId).first->second;
        kind.due.push_back({std::move(question)});
        if (IsOnRequest(answerId)) m_messages.Register(answerId);
        kind.limit.Start(kLimit);
        return SDKERR_SUCCESS;
    }

    /// Sends a question that changes nothing on the servers. Its answer may be dropped by mistake: if the
    /// answer to an earlier, refused question was lost, this one is taken for it. Then `send` is called once
    /// more, so it must not refer to anything that ends before the answer comes.
    template <class Send>
    tagSDKERR AskForList(uint32_t answerId, Question question, Send send) {
        const tagSDKERR result = Ask(answerId, std::move(question), send);
        if (result == SDKERR_SUCCESS) m_kinds.at(answerId).due.back().sendAgain = send;
        return result;
    }

    /// Returns the question that this answer belongs to, or nothing if no question waits for an answer.
    std::optional<Question> Take(const OkoMsgData& answer) {
        Kind* kind = Find(answer);
        if (!kind) return std::nullopt;
        auto& due = kind->due;
        Due first = std::move(due.front());
        due.pop_front();
        if (due.empty() && IsOnRequest(answer.msgId)) m_messages.Unregister(answer.msgId);
        if (!first.isRefused) return std::move(first.question);
        if (!due.empty() && !due.front().isRefused && due.front().sendAgain) due.front().sendAgain();
        return std::nullopt;
    }

    /// Returns the question that this part of an answer belongs to. The question stays in the table until
    /// Take is called for the last part.
    std::optional<Question> Peek(const OkoMsgData& part) {
        const Kind* kind = Find(part);
        return kind && !kind->due.front().isRefused ? std::optional(kind->due.front().question)
                                                    : std::nullopt;
    }

    /// For answers that may overtake each other: `isMeant` tells which questions this answer can belong to.
    /// The first of them is answered next.
    template <class Predicate>
    void BringForward(const OkoMsgData& answer, Predicate isMeant) {
        Kind* kind = Find(answer);
        if (!kind) return;
        const auto meant = std::ranges::find_if(kind->due, isMeant, &Due::question);
        if (meant != kind->due.end()) std::rotate(kind->due.begin(), meant, meant + 1);
    }

    /// For answers that name their subject: brings the question about that subject forward. Returns false if
    /// the servers have repeated their last answer (the same `id`). Such an answer belongs to no waiting
    /// question.
    template <class IsAbout>
    bool IsDue(const OkoMsgData& answer, std::string_view id, IsAbout isAbout) {
        BringForward(answer, isAbout);
        Kind* kind = Find(answer);
        if (!kind) return false;
        // The id is forgotten after one repetition. A further answer belongs to a question that used another
        // name.
        if (!isAbout(kind->due.front().question)) return id.empty() || std::exchange(kind->lastId, {}) != id;
        kind->lastId = id;
        return true;
    }

    /// Answers these questions with `result` at once. The servers' answers to them are dropped when they
    /// come.
    template <class Predicate>
    void Refuse(tagSDKERR result, Predicate isMeant) {
        for (auto& [answerId, kind] : m_kinds) {
            auto& due = kind.due;
            for (size_t place = 0; place < due.size(); ++place) {
                if (due[place].isRefused || !isMeant(due[place].question)) continue;
                auto others = std::exchange(due, {});
                due.push_back(others[place]);
                others[place].isRefused = true;
                m_messages.Dispatch({.msgId = answerId, .param1 = result, .data = {}});
                due = std::move(others);
                if (IsOnRequest(answerId)) m_messages.Register(answerId);
            }
        }
    }

private:
    static constexpr uint32_t kLimit = 30000;  // ms

    struct Due {
        Question question;
        bool isRefused = false;  ///< answered by Refuse; the servers' answer is still to come
        std::function<int()> sendAgain = nullptr;
    };

    /// The questions that have the same answer.
    struct Kind {
        std::deque<Due> due;
        std::string lastId;  ///< the servers' id of the last answer that has found its question
        LogicTimer limit;

        Kind(AnswerTable& table, uint32_t answerId)
            : limit("AnswerTable", [&table, answerId] { table.GiveUp(answerId); }) {}
    };

    bool IsOnRequest(uint32_t answerId) const {
        for (const MsgRow<T>& row : m_rows) {
            if (row.msgId == answerId) return row.onRequest;
        }
        return false;
    }

    /// Returns null if no question waits for the answer.
    Kind* Find(const OkoMsgData& answer) {
        const auto kind = m_kinds.find(answer.msgId);
        return kind == m_kinds.end() || kind->second.due.empty() ? nullptr : &kind->second;
    }

    void GiveUp(uint32_t answerId) {
        Kind& kind = m_kinds.at(answerId);
        kind.lastId.clear();  // the servers do not repeat an answer so late
        for (size_t count = kind.due.size(); count > 0; --count) {
            m_messages.Dispatch({.msgId = answerId, .param1 = SDKERR_TIMEOUT, .data = {}});
        }
    }

    std::span<const MsgRow<T>> m_rows;
    std::map<uint32_t, Kind> m_kinds;  // by the answer's id
    MsgTable<T> m_messages;
};
