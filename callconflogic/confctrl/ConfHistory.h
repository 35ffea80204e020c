#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "msgcenter/AnswerTable.h"

struct tagQvoHistoryConfInfo;

/// Conferences that have ended: those that the server knows, and those that this computer keeps. Times are
/// milliseconds since 1970. Logic thread only.
///
/// UserDisk reads and writes this computer's history. The functions that add to it return at once, the others
/// fail if the disk does not answer.
class ConfHistory {
public:
    ConfHistory();

    tagSDKERR QueryHistoryConflist(uint64_t beginTime, uint64_t endTime);
    tagSDKERR QueryHistoryConfAttendee(const std::string& confUuid);
    tagSDKERR QueryHistoryConfRecordFile(const std::string& confUuid);
    /// Requests that wait for an answer fail, because they are about an account that has logged out.
    void HandleLogout();

    /// Returns one entry for each conference, that of the user's last visit. A series or the user's own
    /// meeting room counts as one conference.
    static tagSDKERR QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime);
    static tagSDKERR QueryLocalHistoryConfCount(const char* confId, uint32_t* count);
    /// Each visit has an entry of its own. If it cannot be written, `onFailure` is called on the thread of
    /// UserDisk.
    static tagSDKERR AddLocalHistoryConfInfo(const tagQvoHistoryConfInfo* info,
                                             std::function<void()> onFailure = {});
    static tagSDKERR UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile);
    /// Puts the recordings of this visit before those of earlier visits to the same conference. They replace
    /// `before`: the recordings that were stored earlier for this visit.
    static void AddLocalConfRecordFiles(const std::string& confId, const std::string& files,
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
