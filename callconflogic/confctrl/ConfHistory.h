#pragma once

#include <cstdint>
#include <string>

#include "msgcenter/AnswerTable.h"

struct tagQvoHistoryConfInfo;

/// Conferences that are over: those that the server knows, and those that this computer keeps. Times are
/// milliseconds since 1970. Logic thread only.
class ConfHistory {
public:
    ConfHistory();

    tagSDKERR QueryHistoryConflist(uint64_t beginTime, uint64_t endTime);
    tagSDKERR QueryHistoryConfAttendee(const std::string& confUuid);
    tagSDKERR QueryHistoryConfRecordFile(const std::string& confUuid);
    /// Answers that are due are about an account that has logged out: who waits for one has a failure.
    void HandleLogout();

    /// One entry for each conference, also for a series or the user's own room: it tells of his last visit.
    static tagSDKERR QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime);
    static tagSDKERR QueryLocalHistoryConfCount(const char* confId, uint32_t* count);
    /// Each visit has an entry of its own.
    static tagSDKERR AddLocalHistoryConfInfo(const tagQvoHistoryConfInfo* info);
    static tagSDKERR UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile);
    /// Names them before those of earlier visits to the same conference, and in place of what has been named
    /// of this one.
    static tagSDKERR AddLocalConfRecordFiles(const std::string& confId, const std::string& files,
                                             const std::string& before);
    static tagSDKERR DeleteLocalHistoryConfInfo(uint64_t olderThan);

private:
    struct Question {};

    void OnQueryHistoryConflist(const OkoMsgData& msg);
    void OnQueryHistoryConfAttendee(const OkoMsgData& msg);
    void OnQueryHistoryConfRecordFile(const OkoMsgData& msg);

    static const MsgRow<ConfHistory> kRows[];
    AnswerTable<ConfHistory, Question> m_answers;
};
