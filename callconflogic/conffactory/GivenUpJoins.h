#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

struct tagCONFCTRL_S_SIGNATURE_INFO;

/// What the servers may still hold although the user has gone: joins that ended before their answer, which
/// may let him in all the same, and conferences that he left or ended while the servers could not hear it. He
/// is taken out of them as soon as possible. Logic thread only.
class GivenUpJoins {
public:
    static GivenUpJoins& GetInstance();

    /// Before the first answer the handle is not known, and counts as 0. `age` is the request's, in
    /// milliseconds.
    void Add(uint32_t confHandle, const std::string& confId, uint64_t age = 0);
    /// One without a handle may still be answered.
    bool IsAnswerLikely() const { return m_lateAnswer.IsRunning(); }
    /// True when an answer may still come that could not be told from the next join's. That one is sent, or
    /// its refusal believed, by `send`, when it has come or will hardly come any more. `confId` is what that
    /// one joins.
    bool HoldBack(std::function<void()> send, const std::string& confId = "");
    void ForgetHeldBack();
    /// A conference is joined, with the handle that it has already, or 0: whatever answer comes for that is
    /// wanted. The others are left first, or the servers would refuse it.
    void BeginJoin(uint32_t confHandle);
    /// Whether one of the last successes has come once more. The handle alone would not tell: conference
    /// control may use it again.
    bool IsRepeated(const OkoMsgData& msg);
    /// Takes an answer that belongs to one of them. `confId` is what is being joined now, if anything is.
    /// A cast may be joined with an empty one.
    bool TakeAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                    const std::optional<std::string>& confId);

    // Only while there is no ConfJoin, which hears the answers otherwise.
    void StartListening();
    void StopListening() { m_messages.reset(); }

    /// The handle is a new conference's from now on, 0 that of one whose join is not answered yet.
    void NoteJoin(uint32_t confHandle);
    /// The servers have let him in, so they hold him nowhere else.
    void NoteLetIn(uint32_t confHandle) {
        NoteJoin(confHandle);
        m_isLeaveLost = false;
    }
    /// The user has left with this result. The request is repeated if it may have got lost.
    void NoteLeave(uint32_t confHandle, int result) {
        if (confHandle) RepeatIfLost(confHandle, result);
    }
    /// The same before the join was answered.
    void NoteLeaveUnanswered(int result) { RepeatIfLost(0, result); }
    /// Whether he has left one so since the last join. Nobody confirms that he is out.
    bool HasLeftUnanswered() const { return m_tries.contains(0); }
    /// The same to join again. Whoever gives that up leaves for good what the servers may still hold of him.
    void NoteLeaveToRejoin(uint32_t confHandle);
    void GiveUpRejoin();
    void NoteRejoined() { m_leftToRejoin.clear(); }
    /// He takes another place in the same conference, with its handle. What comes before the answer to the
    /// leave is about the old one.
    void NoteLeaveOfPlace(uint32_t confHandle) { m_placeLeft = confHandle; }
    bool IsLeavingPlace(uint32_t confHandle) const { return confHandle && confHandle == m_placeLeft; }
    /// Ends a conference that he has created, and once more if the request may have got lost. False: refused.
    bool End(uint32_t confHandle);
    /// The user has ended the one that he was in, without a line. Where he may not, he leaves it.
    void EndLater(uint32_t confHandle);
    /// He only leaves it: he joins one before the line stands, perhaps the same, or it has gone on for long.
    void LetOthersGoOn();
    /// The line to the servers is lost, and perhaps with it that he has left a join without an answer. Once
    /// he has joined another one, he would be put out of that.
    void NoteBreak() {
        if (IsAnswerLikely() && m_tries.contains(0)) m_toLeave.insert(0);
    }
    /// The line stands again, or another conference is to be joined.
    void LeaveAgain();

private:
    void RepeatIfLost(uint32_t confHandle, int result);
    GivenUpJoins();
    void SendHeldBack();
    void OnAnswer(const OkoMsgData& msg);
    void OnLeaveResult(const OkoMsgData& msg);
    void HandleRefusal(uint32_t confHandle);

    static const MsgRow<GivenUpJoins> kRows[];
    static const MsgRow<GivenUpJoins> kLeaveRows[];

    struct GivenUpJoin {
        uint32_t confHandle;
        std::string confId;
        uint64_t time;  ///< when it was given up, in milliseconds
    };
    std::vector<GivenUpJoin> m_joins;
    LogicTimer m_lateAnswer;  // runs while one without a handle may well come
    std::function<void()> m_heldBack;
    std::deque<std::string> m_successes;  // the last ones
    std::set<uint32_t> m_toEnd;
    uint64_t m_endTime = 0;  // when he has ended one without a line
    std::set<uint32_t> m_toLeave;
    std::set<uint32_t> m_leftToRejoin;
    uint32_t m_placeLeft = 0;              // a handle
    std::map<uint32_t, uint32_t> m_tries;  // of leaving, by handle, until the servers let him go
    bool m_isLeaveLost = false;            // perhaps, of a join without an answer: until he is let in
    LogicTimer m_nextTry;
    std::optional<MsgTable<GivenUpJoins>> m_messages;
    MsgTable<GivenUpJoins> m_leaves;
};
