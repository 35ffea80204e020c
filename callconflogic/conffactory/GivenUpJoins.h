#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

struct tagCONFCTRL_S_SIGNATURE_INFO;

/// Takes the user out of conferences in which the servers may still list the user. These are joins that were
/// given up before their answer, and conferences that the user left or ended while the connection to the
/// servers was broken. Logic thread only.
class GivenUpJoins {
public:
    static GivenUpJoins& GetInstance();

    /// In milliseconds. Later, the handle of a given-up join may belong to another conference.
    static constexpr uint64_t kLongestWait = 60000;
    /// Adds a join that was given up before its answer. `confHandle` is 0 if it is not known yet. `age` tells
    /// how long ago the request was sent, in milliseconds.
    void Add(uint32_t confHandle, const std::string& confId, uint64_t age = 0);
    /// Whether an answer to a given-up join without a handle may still come.
    bool IsAnswerLikely() const { return m_lateAnswer.IsRunning(); }
    /// Returns true while the answer to a given-up join may still come and could be taken for the answer to
    /// the next join. Then `send` is called later, when that answer has come or is not expected any more. It
    /// sends the next join, or handles the refusal that was held back. `confId` is the conference of the next
    /// join.
    bool HoldBack(std::function<void()> send, const std::string& confId = "");
    void ForgetHeldBack();
    /// A join begins. `confHandle` is the handle that its conference has already, or 0. Answers with this
    /// handle belong to the new join from now on. The user leaves all other conferences first, because the
    /// servers would refuse the join otherwise.
    void BeginJoin(uint32_t confHandle);
    /// Whether a success looks like another one that came less than `kRepeatedWithin` milliseconds before.
    /// Then the servers may have sent that one once more. It may also be the answer to another join, because
    /// conference control may use a handle again. The time is long, so that a slow answer to that other join
    /// comes first, and shorter than the time limit of a join.
    static constexpr uint32_t kRepeatedWithin = 20000;
    bool IsRepeated(const OkoMsgData& msg);
    /// Whether the conference in the answer has this id. It may be that of a meeting room.
    static bool NamesConf(const tagCONFCTRL_S_SIGNATURE_INFO& answer, const std::string& id);
    /// Returns true if the answer belongs to a given-up join, and deals with it. `confId` is the conference
    /// that is being joined now, if there is one. It may be empty for a cast.
    bool TakeAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                    const std::optional<std::string>& confId);

    // For the time without a ConfJoin, which observes the answers otherwise.
    void StartListening();
    void StopListening() { m_messages.reset(); }

    /// From now on, the handle belongs to a new conference. 0 stands for a join that is not answered yet.
    void NoteJoin(uint32_t confHandle);
    /// The servers have let the user in, so they do not list the user in any other conference.
    void NoteLetIn(uint32_t confHandle) {
        NoteJoin(confHandle);
        m_isLeaveLost = false;
    }
    /// The user has left, and the request had this result. It is repeated if it may have got lost.
    void NoteLeave(uint32_t confHandle, int result) {
        if (confHandle) RepeatIfLost(confHandle, result);
    }
    /// The same for a join that was not answered yet.
    void NoteLeaveUnanswered(int result) { RepeatIfLost(0, result); }
    /// Whether an unanswered join was left since the last join began. The servers do not confirm that.
    bool HasLeftUnanswered() const { return m_tries.contains(0); }
    /// The user has left only to rejoin. If the rejoin is given up, GiveUpRejoin leaves once more, because
    /// the servers may still list the user.
    void NoteLeaveToRejoin(uint32_t confHandle);
    void GiveUpRejoin();
    void NoteRejoined() { m_leftToRejoin.clear(); }
    /// The user changes between the live stream and the conference itself, which have the same handle. Events
    /// that come before the answer to the request to leave are about the earlier place.
    void NoteChangeOfPlace(uint32_t confHandle) { m_changingPlace = confHandle; }
    bool IsChangingPlace(uint32_t confHandle) const { return confHandle && confHandle == m_changingPlace; }
    /// Ends a conference that the user has created. The request is repeated if it may have got lost. Returns
    /// false if it is refused.
    bool End(uint32_t confHandle);
    /// The user has ended the current conference while the connection was broken. It is ended later, or left
    /// if the user may not end it.
    void EndLater(uint32_t confHandle);
    /// Conferences of EndLater are only left from now on. The reason is that the user joins a conference,
    /// perhaps the same one, or that too much time has passed.
    void LeaveInsteadOfEnding();
    /// The connection to the servers has broken. If an unanswered join was left just before, the servers may
    /// not know that, so the request is repeated. This is not done after another join has begun, because the
    /// request would end that one.
    void NoteBreak() {
        if (IsAnswerLikely() && m_tries.contains(0)) m_toLeave.insert(0);
    }
    /// Repeats the requests that may have got lost. Called when the connection stands again, or before
    /// another conference is joined.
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
    LogicTimer m_lateAnswer;  // runs while an answer to a join without a handle is likely
    std::function<void()> m_heldBack;
    std::map<std::string, uint64_t> m_successes;  // those of the last seconds, with their time
    std::set<uint32_t> m_toEnd;
    uint64_t m_endTime = 0;  // when the user last ended a conference without a connection
    std::set<uint32_t> m_toLeave;
    std::set<uint32_t> m_leftToRejoin;
    uint32_t m_changingPlace = 0;  // a handle
    // How often it was tried to leave, by handle, until the servers confirm it.
    std::map<uint32_t, uint32_t> m_tries;
    // The request to leave an unanswered join may have got lost. Holds until the user is let in.
    bool m_isLeaveLost = false;
    LogicTimer m_nextTry;
    std::optional<MsgTable<GivenUpJoins>> m_messages;
    MsgTable<GivenUpJoins> m_leaves;
};
