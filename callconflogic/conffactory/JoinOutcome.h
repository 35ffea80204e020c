#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "qvo/result_codes.h"

class Join;
struct ConfInfoRecord;
struct tagQvoConflictConfInfo;
struct tagQvoSignatureInfo;

/// Makes and drops the application's Join, which exists as long as an outcome is owed: each accepted join is
/// told as one success or one failure, whatever is lost, late or repeated below.
///
///     Begin -> [AwaitAnswer -> AnswerCame]... -> Succeed or Fail
///
/// While the library waits for an answer that may never come, a time-out stands in for it. While the user
/// waits for the host or in the waiting room, nothing does. Logic thread only.
class JoinOutcome {
public:
    /// The owner of the join.
    explicit JoinOutcome(std::unique_ptr<Join>& join) : m_join(join) {}

    /// That of the joins of this process.
    static JoinOutcome& GetInstance();

    /// A join was accepted, or one that waited goes on: it owes an outcome from now on. Changes nothing while
    /// one is owed already, so every step of a join may say it.
    void Begin();
    /// A request went out that has to be answered. Says Begin as well.
    void AwaitAnswer();
    /// It was answered, or nobody needs to answer for the time being.
    void AnswerCame();

    /// At once, or right after the success that is owed, also by a later attempt. The last one counts.
    void TellOnceJoined(const std::function<void()>& tell);
    /// The user is in the conference. After a break that is a reconnection.
    void Succeed(const ConfInfoRecord& conf);
    /// He waits, and there is no conference yet.
    void SucceedAtTheDoor(const tagQvoSignatureInfo& joinResult);
    /// After a break the next attempt may follow. After a success it is the conference that has ended, which
    /// is told once as well.
    void Fail(int result, const char* message = "", const tagQvoConflictConfInfo* conflict = nullptr);
    /// A join that is refused must not be in the way of the next. Whoever was told that it goes on hears of
    /// its failure; others have the result, which is returned.
    tagSDKERR EndIfRefused(tagSDKERR result, bool isAccepted);
    /// The usage events of a join that has failed, also when the user goes on to another conference.
    static void ReportFailure(int result, const char* message);

    /// True once, for whoever has a success or a failure to tell.
    bool TakeSuccess();
    bool TakeFailure();

    /// The application hears of the conference before it is joined: it was created, or a call accepted.
    void NoteConf() { m_isConfKnown = true; }
    void ForgetConf() { m_isConfKnown = false; }
    /// Whether it has heard of a conference, so that now it hears of its end.
    bool IsConfKnown() const { return m_isConfKnown; }
    /// Whether the end of one that has failed so is still to be told by itself.
    bool IsNoErrorOrSpecificError(uint32_t result) const;

    /// False while a creation has not made its conference yet: it has an outcome of its own.
    bool IsOwed() const;
    /// The conference is over or was left: nothing is owed.
    void Reset();

private:
    void Drop();

    std::unique_ptr<Join>& m_join;
    bool m_isConfKnown = false;
};
