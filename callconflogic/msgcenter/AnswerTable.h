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

/// The messages of somebody who asks questions. Answers count in the order of the questions, but for
/// BringForward, so each finds what was kept with its question; whoever has asked has one answer. Logic
/// thread only.
///
/// A row marked as on request is observed only while an answer is due. When nothing of a kind has been asked
/// for so long that the answers that are still due will not come, T gets a time-out as the first value of
/// each.
template <class T, class Question>
class AnswerTable {
public:
    AnswerTable(T& owner, std::span<const MsgRow<T>> rows) : m_rows(rows), m_messages(owner, rows) {}

    /// `send` returns 0 when there will be an answer.
    template <class Send>
    tagSDKERR Ask(uint32_t answerId, Question question, Send send) {
        if (const auto result = static_cast<tagSDKERR>(send())) return result;
        Kind& kind = m_kinds.try_emplace(answerId, *this, answerId).first->second;
        kind.due.push_back({std::move(question)});
        if (IsOnRequest(answerId)) m_messages.Register(answerId);
        kind.limit.Start(kLimit);
        return SDKERR_SUCCESS;
    }

    /// The same for who only wants to know. The first answer may be dropped as that to a refused question
    /// before, which was lost: then this is asked once more. `send` outlives the call.
    template <class Send>
    tagSDKERR AskForList(uint32_t answerId, Question question, Send send) {
        const tagSDKERR result = Ask(answerId, std::move(question), send);
        if (result == SDKERR_SUCCESS) m_kinds.at(answerId).due.back().sendAgain = send;
        return result;
    }

    /// The question that this is the answer to. Nothing when nobody waits for it.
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

    /// The same for a part of the answer: the question stays until the last one has come.
    std::optional<Question> Peek(const OkoMsgData& part) {
        const Kind* kind = Find(part);
        return kind && !kind->due.front().isRefused ? std::optional(kind->due.front().question)
                                                    : std::nullopt;
    }

    /// Answers may overtake each other. Where one says which questions it may belong to, the first of these
    /// is answered next.
    template <class IsMeant>
    void BringForward(const OkoMsgData& answer, IsMeant isMeant) {
        Kind* kind = Find(answer);
        if (!kind) return;
        const auto meant = std::ranges::find_if(kind->due, isMeant, &Due::question);
        if (meant != kind->due.end()) std::rotate(kind->due.begin(), meant, meant + 1);
    }

    /// Finds the question of an answer that says what it is about, and that comes next then. False when it is
    /// the last such answer once more, by the servers' own id: those that are due still wait for theirs.
    template <class IsAbout>
    bool IsDue(const OkoMsgData& answer, std::string_view id, IsAbout isAbout) {
        BringForward(answer, isAbout);
        Kind* kind = Find(answer);
        if (!kind) return false;
        // Once only: the next that does not fit was asked for by another name.
        if (!isAbout(kind->due.front().question)) return id.empty() || std::exchange(kind->lastId, {}) != id;
        kind->lastId = id;
        return true;
    }

    /// The answers to these questions still come, but may not be heard any more. Whoever waits for one gets
    /// this result.
    template <class IsMeant>
    void Refuse(tagSDKERR result, IsMeant isMeant) {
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
        bool isRefused = false;  ///< whoever has asked has his answer, and the real one is still to come
        std::function<int()> sendAgain = nullptr;
    };

    /// The questions that have the same answer.
    struct Kind {
        std::deque<Due> due;
        std::string lastId;  ///< of what the last answer was about that has found its question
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

    /// Null when nobody waits for the answer.
    Kind* Find(const OkoMsgData& answer) {
        const auto kind = m_kinds.find(answer.msgId);
        return kind == m_kinds.end() || kind->second.due.empty() ? nullptr : &kind->second;
    }

    void GiveUp(uint32_t answerId) {
        Kind& kind = m_kinds.at(answerId);
        kind.lastId.clear();  // no answer is repeated so late
        for (size_t count = kind.due.size(); count > 0; --count) {
            m_messages.Dispatch({.msgId = answerId, .param1 = SDKERR_TIMEOUT, .data = {}});
        }
    }

    std::span<const MsgRow<T>> m_rows;
    std::map<uint32_t, Kind> m_kinds;  // by the answer's id
    MsgTable<T> m_messages;
};
