#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "qvo/result_codes.h"

class Join;
struct ConfInfoRecord;
struct tagQvoConflictConfInfo;
struct tagQvoSignatureInfo;

/// Makes and drops the Join, which exists until the application was told the outcome. Each accepted join is
/// reported as one success or one failure, also if answers are lost, late or repeated.
///
///     Begin -> [AwaitAnswer -> AnswerCame]... -> Succeed or Fail
///
/// If an answer does not come in time, the join fails with a time-out. There is no time limit while the user
/// waits for the host or in the waiting room. Logic thread only.
class JoinOutcome {
public:
    /// `join` is the member of the conference factory that holds the join.
    explicit JoinOutcome(std::unique_ptr<Join>& join) : m_join(join) {}

    /// Returns the object of the conference factory.
    static JoinOutcome& GetInstance();

    /// A join was accepted, or one that waited goes on: from now on, the application must be told an outcome.
    /// If a join runs already, this only looks whether the computer has slept. So each step may call it.
    void Begin();
    /// A request was sent that has to be answered in time. Calls Begin as well.
    void AwaitAnswer();
    /// The answer has come, or none is expected for the time being.
    void AnswerCame();

    /// Calls `tell` at once, or after the success if a join runs. Only the last `tell` is kept.
    void TellOnceJoined(const std::function<void()>& tell);
    /// The user is in the conference. After a break, this is reported as a reconnection.
    void Succeed(const ConfInfoRecord& conf);
    /// The user waits to be let in, and there is no conference object yet.
    void SucceedWaiting(const tagQvoSignatureInfo& joinResult);
    /// The join has failed. During a rejoin, the next attempt may follow. After a success, this means that
    /// the conference has ended, which is also reported once.
    void Fail(int result, const char* message = "", const tagQvoConflictConfInfo* conflict = nullptr);
    /// If `result` is a refusal, ends the join, so that the next one can begin. With `isAccepted`, the
    /// application was told that the join goes on, so the failure is reported. Returns `result`.
    tagSDKERR EndIfRefused(tagSDKERR result, bool isAccepted);
    /// Reports the usage events of a failed join, also if the user goes on to another conference.
    static void ReportFailure(int result, const char* message);

    /// Each returns true once, to the caller that has to report the success or the failure.
    bool TakeSuccess();
    bool TakeFailure();

    /// The application knows the conference before it is joined, because it was created or a call was
    /// accepted.
    void NoteConf() { m_isConfKnown = true; }
    void ForgetConf() { m_isConfKnown = false; }
    /// Whether the application knows of a conference, so that its end has to be reported.
    bool IsConfKnown() const { return m_isConfKnown; }
    /// Whether the end of the conference has to be reported in addition to a failure with this result.
    bool IsNoErrorOrSpecificError(uint32_t result) const;

    /// Whether an outcome has to be reported. False while a conference is still being created, because the
    /// result of a creation is reported separately.
    bool IsOutcomeDue() const;
    /// The conference has ended or was left, so no outcome is reported any more.
    void Reset();

private:
    void Drop();

    std::unique_ptr<Join>& m_join;
    bool m_isConfKnown = false;
};
