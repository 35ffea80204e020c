#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"

/// The messages of somebody who asks questions. Answers count in the order of the questions, but for
/// BringForward, so each finds what was kept with its question; whoever has asked has one answer. Logic
/// thread only.
///
/// A row marked as on request is observed only while an answer is due. When nothing has been asked for so
/// long that the answers that are still due will not come, T gets a time-out as the first value of each.
template <class T, class Question>
class AnswerTable {
public:
    AnswerTable(T& owner, std::span<const MsgRow<T>> rows)
        : m_rows(rows), m_limit("AnswerTable", [this] { GiveUp(); }), m_messages(owner, rows) {}

    /// `send` returns 0 when there will be an answer.
    template <class Send>
    tagSDKERR Ask(uint32_t answerId, Question question, Send send) {
        if (const auto result = static_cast<tagSDKERR>(send())) return result;
        m_due[answerId].push_back({std::move(question)});
        if (IsOnRequest(answerId)) m_messages.Register(answerId);
        m_limit.Start(kLimit);
        return SDKERR_SUCCESS;
    }

    /// The same for who only wants to know. The first answer may be dropped as that to a refused question
    /// before, which was lost: then this is asked once more. `send` outlives the call.
    template <class Send>
    tagSDKERR AskForList(uint32_t answerId, Question question, Send send) {
        const tagSDKERR result = Ask(answerId, std::move(question), send);
        if (result == SDKERR_SUCCESS) m_due[answerId].back().sendAgain = send;
        return result;
    }

    /// The question that this is the answer to. Nothing when nobody waits for it.
    std::optional<Question> Take(const OkoMsgData& answer) {
        auto& due = m_due[answer.msgId];
        if (due.empty()) return std::nullopt;
        Due first = std::move(due.front());
        due.pop_front();
        if (due.empty() && IsOnRequest(answer.msgId)) m_messages.Unregister(answer.msgId);
        if (!first.isRefused) return std::move(first.question);
        if (!due.empty() && !due.front().isRefused && due.front().sendAgain) due.front().sendAgain();
        return std::nullopt;
    }

    /// The same for a part of the answer: the question stays until the last one has come.
    std::optional<Question> Peek(const OkoMsgData& part) const {
        const auto due = m_due.find(part.msgId);
        if (due == m_due.end() || due->second.empty() || due->second.front().isRefused) return std::nullopt;
        return due->second.front().question;
    }

    /// Answers may overtake each other. Where one says which questions it may belong to, the first of these
    /// is answered next.
    template <class IsMeant>
    void BringForward(const OkoMsgData& answer, IsMeant isMeant) {
        auto& due = m_due[answer.msgId];
        const auto meant = std::ranges::find_if(due, isMeant, &Due::question);
        if (meant != due.end()) std::rotate(due.begin(), meant, meant + 1);
    }

    /// Finds the question of an answer that says what it is about, and that comes next then. False when it is
    /// the last such answer once more: those that are due still wait for theirs.
    template <class IsAbout>
    bool IsDue(const OkoMsgData& answer, IsAbout isAbout) {
        BringForward(answer, isAbout);
        const auto& due = m_due[answer.msgId];
        const auto last = m_named.find(answer.msgId);
        const bool isFound = !due.empty() && isAbout(due.front().question);
        if (!isFound) return last == m_named.end() || !isAbout(last->second);
        m_named.insert_or_assign(answer.msgId, due.front().question);
        return true;
    }

    /// The answers to these questions still come, but may not be heard any more. Whoever waits for one gets
    /// this result.
    template <class IsMeant>
    void Refuse(tagSDKERR result, IsMeant isMeant) {
        for (auto& [answerId, due] : m_due) {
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

    bool IsOnRequest(uint32_t answerId) const {
        for (const MsgRow<T>& row : m_rows) {
            if (row.msgId == answerId) return row.onRequest;
        }
        return false;
    }

    void GiveUp() {
        for (auto& [answerId, due] : m_due) {
            for (size_t count = due.size(); count > 0; --count) {
                m_messages.Dispatch({.msgId = answerId, .param1 = SDKERR_TIMEOUT, .data = {}});
            }
        }
    }

    std::span<const MsgRow<T>> m_rows;
    std::map<uint32_t, std::deque<Due>> m_due;  // by the answer's id, as the next one
    std::map<uint32_t, Question> m_named;       // the last that an answer was about
    LogicTimer m_limit;
    MsgTable<T> m_messages;
};
