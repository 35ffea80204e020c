/*
 * Answers questions about past conferences from two sources. Questions to the server are
 * registered in m_answers, and when the matching event arrives, a handler turns the payload into
 * SDK records and passes them to the UI and to the application's callback. The local history is a
 * database that is touched only on the thread of UserDisk: methods pack their arguments into a
 * lambda, and either wait for its result with Ask or leave it to run with Post. ForAccount ties
 * such work to the account of the moment. Stored visits to one conference share the same list of
 * recordings, and the helpers for adding and updating preserve that.
 */
#include "confctrl/ConfHistory.h"

#include <cstdlib>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "confctrl/HistoryAccount.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfOwner.h"
#include "people/ConfRecords.h"
#include "qvo/notifications.h"
#include "sqlite_plugin.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/PublicUtil.h"
#include "util/TextStream.h"
#include "util/UserDisk.h"
#include "util/WebAddress.h"

namespace {

// 15 days are 1,296,000,000 ms. The ull suffix makes the product 64 bits wide; as an int it would
// overflow from 25 days on (2,160,000,000).
constexpr uint64_t kKeepingPeriod = 15ull * 24 * 60 * 60 * 1000;  // ms

// Fills the conditions in the order given. Their number is not compared with the room in
// query.conditions, so a caller must not pass more than fit; those here pass one or two. The texts
// are copied into the query, so views of temporaries such as std::to_string(time) are enough.
OkoHistoryQuery HistoryQuery(uint32_t mode,
                             std::initializer_list<std::pair<std::string_view, uint32_t>> conditions) {
    OkoHistoryQuery query{};
    query.mode = mode;
    for (const auto& [value, column] : conditions) {
        OkoHistoryCondition& condition = query.conditions[query.conditionCount++];
        CopyText(condition.value, value);
        condition.column = column;
    }
    return query;
}

// Asked only before something is written. Queries and deletions do without it, so entries stored
// earlier can still be read and removed after the history is switched off.
bool IsKept() {
    const bool isKept = Cfg(CFG_KEEP_LOCAL_HISTORY, 1) != 0;
    if (!isKept) LOG(Info) << "bEnableRecordConfInfo is false";
    return isKept;
}

/// The account that is logged in, also while its user is in a conference as a guest.
std::string& Account() {
    // Allocated once and never freed, so the string remains usable while other static objects are
    // destroyed at exit.
    static auto& account = *new std::string;
    return account;
}

/// Work for the thread of UserDisk. The account is that of the time of the call, not of the work.
auto ForAccount(auto work) {
    // The copy is made on the calling thread, so the thread of UserDisk never reads Account(),
    // which has no lock. Work that is queued before a logout or a change of account still goes to
    // the earlier account.
    return [=, account = Account()] {
        // Without this function, the history shows the conferences of all accounts.
        if (oko_sqlite_set_history_account) oko_sqlite_set_history_account(account.c_str());
        return work();
    };
}

// ---- What is done on the thread of UserDisk ----

/// Returns nothing if the history cannot be read.
std::optional<std::vector<OkoHistoryConf>> Find(const OkoHistoryQuery& query) {
    OkoHistoryConf* found = nullptr;
    uint32_t count = 0;
    const int isDone = oko_sqlite_query_historyconf(query, &found, &count);
    // Takes ownership before the result is examined, so rows that come with a failure are freed
    // too.
    const std::unique_ptr<OkoHistoryConf, decltype(&std::free)> owner(found, &std::free);
    if (!isDone) return std::nullopt;
    // A null pointer counts as no rows, whatever count says. The result is then an empty vector,
    // which callers can tell from the failure above. The rows are copied before owner frees them.
    return std::vector(found, found + (found ? count : 0));
}

std::optional<std::vector<OkoHistoryConf>> FindVisits(const std::string& confId) {
    return Find(HistoryQuery(HISTORY_MODE_BY_CONF, {{confId, HISTORY_COLUMN_CONF_ID}}));
}

/// The recordings of earlier visits to a conference. All entries of a conference name the same files. Returns
/// nothing if the history cannot be read.
std::optional<std::string> RecordFilesOf(const std::string& confId) {
    // A conference without visits gives an empty string, not nothing. Callers depend on the
    // difference: they may write after the former, but must stop after the latter, or they would
    // overwrite names that they could not read.
    const auto visits = FindVisits(confId);
    if (!visits) return std::nullopt;
    return visits->empty() ? "" : visits->front().localRecordFile;
}

// Gives the new entry the recordings that earlier entries name. Without this the entries of a
// conference would differ, and RecordFilesOf, which looks at the first one only, could miss
// recordings.
bool AddVisit(OkoHistoryConf visit) {
    const auto files = RecordFilesOf(visit.confId);
    if (!files) return false;
    CopyText(visit.localRecordFile, *files);
    return oko_sqlite_add_historyconf(visit) != 0;
}

/// `files` names all parts of a recording, separated by ";". Returns as many of the names as the history has
/// room for.
std::string FilesThatFit(std::string_view files) {
    // One character of the field is left for the terminating null.
    constexpr size_t kMaxLength = sizeof OkoHistoryConf::localRecordFile - 1;
    if (files.size() <= kMaxLength) return std::string(files);
    // Searches one character past the limit, because a separator there means that the name before
    // it just fits. With a limit of 11, "a.mp4;b.mp4;c.mp4" is cut to "a.mp4;b.mp4;", the last
    // separator is at 11, and both names stay. A search in 11 characters would find the one at 5
    // and lose b.mp4.
    const size_t end = files.substr(0, kMaxLength + 1).rfind(';');
    // Without a separator even the first name is too long. The result is then empty, never part of
    // a name.
    return std::string(files.substr(0, end == files.npos ? 0 : end));
}

// Replaces the names for a conference that has visits. One that has none counts as success and
// nothing is written.
tagSDKERR SetRecordFiles(const std::string& confId, const std::string& allFiles) {
    const std::string files = FilesThatFit(allFiles);
    // Not even the first name fits. Going on would erase the stored names; only a caller that
    // passes an empty list may do that.
    if (files.empty() && !allFiles.empty()) return SDKERR_INVALID_ARGUMENT;
    const auto visits = FindVisits(confId);
    if (!visits) return SDKERR_FAILED;
    if (visits->empty()) return SDKERR_SUCCESS;
    // The conference id selects the entries, while the second condition carries the new value
    // instead of narrowing the selection.
    const OkoHistoryQuery update = HistoryQuery(
        HISTORY_MODE_BY_CONF, {{confId, HISTORY_COLUMN_CONF_ID}, {files, HISTORY_COLUMN_LOCAL_RECORD_FILE}});
    return oko_sqlite_update_historyconf(update) ? SDKERR_SUCCESS : SDKERR_FAILED;
}

bool AddRecordFiles(const std::string& confId, const std::string& files, const std::string& before) {
    const auto stored = RecordFilesOf(confId);
    if (!stored) return false;
    std::string earlier = *stored;
    // The history may lack some of the files in `before`, because it had no room for their names.
    for (const std::string& file : PublicUtil::SplitString(before, ";")) {
        // A search for an empty name succeeds at position 0, and the erase below would then take
        // the first character of another name. Empty parts are therefore skipped.
        const size_t begin = file.empty() ? earlier.npos : earlier.find(file);
        // The extra character is the separator behind the name. For the last name there is none,
        // and erase stops at the end of the text.
        if (begin != earlier.npos) earlier.erase(begin, file.size() + 1);
    }
    // Avoids an empty name in the list: no separator is added if either side is empty or `files`
    // already ends with one.
    const char* separator = earlier.empty() || files.empty() || files.ends_with(';') ? "" : ";";
    // The earlier recordings come last, so they are the first to go when SetRecordFiles has to
    // shorten the list.
    return SetRecordFiles(confId, files + separator + earlier) == SDKERR_SUCCESS;
}

tagSDKERR DeleteOlderThan(uint64_t time) {
    OkoHistoryCondition condition{};
    // Condition values are text, so the time is passed as decimal digits.
    CopyText(condition.value, std::to_string(time));
    condition.column = HISTORY_COLUMN_OLDER_THAN;
    return oko_sqlite_delete_historyconf(condition) ? SDKERR_SUCCESS : SDKERR_FAILED;
}

// ---- The log ----

std::string Masked(const char* text) {
    return PublicUtil::MaskString(text, PublicUtil::MASK_MIDDLE);
}

void PrintHistoryConfListInfo(const tagQvoHistoryConfList& list) {
    // Leaves before the text is built, since masking a long list is wasted work if nobody logs it.
    if (!LogStream::IsOn(LogStream::Info)) return;
    TextStream line;
    line << "history conf list: count: " << list.numOfConf;
    // Without an array the span is empty, even if numOfConf is not 0.
    for (const tagQvoHistoryConfInfo& conf : std::span(list.confInfo, list.confInfo ? list.numOfConf : 0)) {
        line << "confId: " << conf.confId << "vmrConferenceId: " << conf.vmrConferenceId
             << "scheduserName: " << LogStream::FilterWord(conf.scheduserName)
             << "subject: " << Masked(conf.subject) << "isHasCloudRecordFile: " << conf.isHasCloudRecordFile
             << "recordAuthType: " << conf.recordAuthType
             << "isHasLocalRecordFile: " << conf.isHasLocalRecordFile
             << "localRecordFile: " << Masked(conf.localRecordFile) << "startTime: " << conf.startTime
             << "isHasSummaryFile: " << conf.isHasSummaryFile;
    }
    LOG(Info) << line.str();
}

void PrintHistoryAttendeeListInfo(const tagQvoHistoryConfAttendeeList& list) {
    if (!LogStream::IsOn(LogStream::Info)) return;
    TextStream line;
    line << "history attendee list: count: " << list.numOfAttendee;
    for (const tagQvoAttendeeInfo& attendee :
         std::span(list.attendees, list.attendees ? list.numOfAttendee : 0)) {
        line << "number: " << Masked(attendee.number) << "name: " << LogStream::FilterWord(attendee.name)
             << "acountId: " << Masked(attendee.accountId);
    }
    LOG(Info) << line.str();
}

}  // namespace

// The queries below pass the same event ids to AskForList, so a change of an id here must be made
// there too.
const MsgRow<ConfHistory> ConfHistory::kRows[] = {
    {CONFCTRL_E_EVT_QUERY_HISTORY_CONFLIST_RESULT, &ConfHistory::OnQueryHistoryConflist, true},
    {CONFCTRL_E_EVT_HISTORY_CONF_ATTENDEE_RESULT, &ConfHistory::OnQueryHistoryConfAttendee, true},
    {CONFCTRL_E_EVT_HISTORY_RECORD_FILE_RESULT, &ConfHistory::OnQueryHistoryConfRecordFile, true},
};

ConfHistory::ConfHistory() : m_answers(*this, kRows) {}

// ---- The history on the server. Some servers keep none ----

tagSDKERR ConfHistory::QueryHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    // With this setting nothing is sent to the server. The callback gets the same code as the
    // caller, and it is called before this method returns.
    if (Cfg(CFG_SINK_MODE_115)) {
        CallbackToQvosdkHelper::OnQueryHistoryConflistResult(SDKERR_CYCLE_AND_HISTORY_OFF, "", nullptr);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    return m_answers.AskForList(CONFCTRL_E_EVT_QUERY_HISTORY_CONFLIST_RESULT, {},
                                [=] { return oko_confctrl_query_history_conflist(beginTime, endTime); });
}

tagSDKERR ConfHistory::QueryHistoryConfAttendee(const std::string& confUuid) {
    LOG(Info) << "QueryHistoryConfAttendee start";
    if (Cfg(CFG_SINK_MODE_115)) {
        CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult(SDKERR_CYCLE_AND_HISTORY_OFF, "", nullptr);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    // Capturing by value copies the string although the parameter is a reference, so c_str() does
    // not depend on the caller's string when the lambda runs.
    return m_answers.AskForList(CONFCTRL_E_EVT_HISTORY_CONF_ATTENDEE_RESULT, {},
                                [=] { return oko_confctrl_query_history_conf_attendee(confUuid.c_str()); });
}

tagSDKERR ConfHistory::QueryHistoryConfRecordFile(const std::string& confUuid) {
    LOG(Info) << "QueryHistoryConfRecordFile start";
    if (Cfg(CFG_SINK_MODE_115)) {
        CallbackToQvosdkHelper::OnQueryHistoryConfRecordFileResult(SDKERR_CYCLE_AND_HISTORY_OFF, "", nullptr);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    return m_answers.AskForList(CONFCTRL_E_EVT_HISTORY_RECORD_FILE_RESULT, {}, [=] {
        return oko_confctrl_query_history_conf_record_file(confUuid.c_str());
    });
}

void ConfHistory::OnQueryHistoryConflist(const OkoMsgData& msg) {
    // An answer that Take turns down is dropped without telling the UI or the application.
    if (!m_answers.Take(msg)) return;
    const auto* okoList = ListOf<tagCONFCTRL_S_HISTORY_CONF_LIST>(msg);
    // The list goes into the result as well, because the code after the check dereferences it
    // without another test.
    const int result = ResultOf(msg, okoList);
    if (result) {
        LOG(Error) << "OnQueryHistoryConflist failed, ret = " << result;
        MsgCenter::NotifyUI(UIMSG_NOTIFY_QUERY_HISTORY_CONFLIST_RESULT, result);
        return CallbackToQvosdkHelper::OnQueryHistoryConflistResult(result, "", nullptr);
    }
    // The message to the UI shares ownership, so the list can outlive this handler. The callback
    // gets a bare pointer that does not keep the list alive.
    const std::shared_ptr<tagQvoHistoryConfList> list = ToLocal(*okoList);
    PrintHistoryConfListInfo(*list);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QUERY_HISTORY_CONFLIST_RESULT>(SDKERR_SUCCESS, 0, list, 0);
    CallbackToQvosdkHelper::OnQueryHistoryConflistResult(SDKERR_SUCCESS, "", list.get());
}

void ConfHistory::OnQueryHistoryConfAttendee(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    const auto* okoList = ListOf<tagCONFCTRL_S_HISTORY_CONF_ATTENDEE>(msg);
    const int result = ResultOf(msg, okoList);
    if (result) {
        LOG(Error) << "OnQueryHistoryConfAttendee failed, ret = " << result;
        MsgCenter::NotifyUI(UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT, result);
        return CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult(result, "", nullptr);
    }
    LOG(Info) << "okoListInfo->num_of_addendee = " << okoList->numOfAttendee;
    const std::shared_ptr<tagQvoHistoryConfAttendeeList> list = ToLocal(*okoList);
    PrintHistoryAttendeeListInfo(*list);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT>(SDKERR_SUCCESS, 0, list, 0);
    CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult(SDKERR_SUCCESS, "", list.get());
}

void ConfHistory::OnQueryHistoryConfRecordFile(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    const char* fileUrl = PayloadText(msg);
    // The application opens it, so it must be a web address.
    const std::string_view address = WebAddressOnly(fileUrl);
    // An address that was refused is passed on as a missing payload, so it takes the same failure
    // path as an error from the server.
    const int result = ResultOf(msg, address.empty() ? nullptr : fileUrl);
    if (result) {
        LOG(Error) << "OnQueryHistoryConfRecordFile failed, ret = " << result;
        MsgCenter::NotifyUI(UIMSG_NOTIFY_QUERY_HISTORY_CONF_RECORD_FILE_RESULT, result);
        return CallbackToQvosdkHelper::OnQueryHistoryConfRecordFileResult(result, "", nullptr);
    }
    // If there is no '?', find returns npos and substr keeps the whole address.
    LOG(Info) << "fileUrl = " << address.substr(0, address.find('?'));  // the query contains a token
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QUERY_HISTORY_CONF_RECORD_FILE_RESULT>(SDKERR_SUCCESS, 0, fileUrl, 0);
    CallbackToQvosdkHelper::OnQueryHistoryConfRecordFileResult(SDKERR_SUCCESS, "", fileUrl);
}

void SetHistoryAccount(const std::string& account) {
    Account() = account;
}

void ConfHistory::HandleLogout() {
    Account().clear();
    // The condition accepts every question, so none is left waiting for an answer meant for the
    // previous account.
    m_answers.Refuse(SDKERR_NOT_LOGGED_IN, [](const Question&) { return true; });
}

// ---- The history on this computer ----

tagSDKERR ConfHistory::QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    const auto find = [=, now = VESK_GetSystemTime()] {
        // Expired entries are removed with each query. The comparison prevents a wrap: with a
        // clock that is set to less than 15 days after 1970, the unsigned difference would be huge
        // and nearly everything would count as old. If the deletion fails, the query still runs.
        if (now > kKeepingPeriod) DeleteOlderThan(now - kKeepingPeriod);
        return Find(
            HistoryQuery(HISTORY_MODE_BY_TIME, {{std::to_string(beginTime), HISTORY_COLUMN_START_TIME},
                                                {std::to_string(endTime), HISTORY_COLUMN_END_TIME}}));
    };
    // Ask adds an optional of its own around that of Find. Flattening them treats a disk that does
    // not answer like a history that cannot be read.
    const auto rows = UserDisk::Ask(ForAccount(find)).value_or(std::nullopt);
    if (!rows) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT, SDKERR_FAILED);
        CallbackToQvosdkHelper::OnQueryLocalHistoryConflistResult(SDKERR_FAILED, "", nullptr);
        return SDKERR_FAILED;
    }
    // Keys and pointers refer into rows, which must stay unchanged until the list is built.
    std::map<std::string_view, const OkoHistoryConf*> lastVisits;  // by conference
    for (const OkoHistoryConf& row : *rows) {
        const OkoHistoryConf*& last = lastVisits[row.confId];
        // Start times are compared as text, which gives the order in time only while they have the
        // same format and length. Of two equal times, the row that comes first stays.
        if (!last || std::string_view(row.startTime) > last->startTime) last = &row;
    }
    // The conference that has not ended. The user may be in one of its breakout conferences, or be rejoining
    // it.
    tagQvoConfEndInfo running{};
    ConfOwner::Get().GetConfEndInfo(&running);
    const OwnedRecord<tagQvoHistoryConfList> list;
    // Has room for all rows, the most that can be needed. numOfConf counts only the entries that
    // are filled in.
    list->confInfo = list.NewArray<tagQvoHistoryConfInfo>(rows->size());
    for (const OkoHistoryConf& row : *rows) {
        const bool isOver = std::string_view(running.confId) != row.confId;
        // Compares addresses, so exactly one row of a conference passes and the order of the
        // database is kept. Of visits that began at 100, 300 and 200, only the second is listed.
        if (!isOver || lastVisits[row.confId] != &row) continue;
        tagQvoHistoryConfInfo& conf = list->confInfo[list->numOfConf++];
        COPY_FIELDS(conf, row, confId, subject, startTime, mediaType, vmrConferenceId, scheduserName,
                    localRecordFile);
        conf.isHasLocalRecordFile = row.localRecordFile[0] != '\0';
        // The two records keep this value under different names. AddLocalHistoryConfInfo copies it
        // the other way, and both places must agree.
        conf.reserved3 = row.reserved1;
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT>(
        SDKERR_SUCCESS, 0, std::shared_ptr<tagQvoHistoryConfList>(list), 0);
    CallbackToQvosdkHelper::OnQueryLocalHistoryConflistResult(SDKERR_SUCCESS, "", &*list);
    return SDKERR_SUCCESS;
}

tagSDKERR ConfHistory::QueryLocalHistoryConfCount(const char* confId, uint32_t* count) {
    if (!confId || !count) return SDKERR_INVALID_ARGUMENT;
    // The work has its own copy of the id, because it runs on another thread and must not depend
    // on the caller's buffer.
    const auto find = [id = std::string(confId)] { return FindVisits(id); };
    const auto visits = UserDisk::Ask(ForAccount(find)).value_or(std::nullopt);
    *count = visits ? static_cast<uint32_t>(visits->size()) : 0;
    // After a failure the count is 0, so only the return value tells an unreadable history from a
    // conference without visits.
    return visits ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR ConfHistory::AddLocalHistoryConfInfo(const tagQvoHistoryConfInfo* info,
                                               std::function<void()> onFailure) {
    // A history that is switched off gives the same code as a missing record, and onFailure is not
    // called for either.
    if (!IsKept()) return SDKERR_INVALID_ARGUMENT;
    if (!info) return SDKERR_INVALID_ARGUMENT;
    OkoHistoryConf row{};
    // The recordings are left out on purpose: AddVisit takes them from earlier visits, not from
    // info.
    COPY_FIELDS(row, *info, confId, vmrConferenceId, subject, startTime, mediaType, scheduserName);
    row.reserved1 = info->reserved3;
    // The lambda copies row and onFailure but does not use info, which may be gone when the work
    // runs. Success below means that the work is queued, not that the entry is written.
    UserDisk::Post(ForAccount([=] {
        if (UserDisk::TryToWrite([&] { return AddVisit(row); })) return;
        LOG(Error) << "the conference cannot be added to the history";
        if (onFailure) onFailure();
    }));
    return SDKERR_SUCCESS;
}

// Replaces all names of the conference, including those from earlier visits, and waits for the
// disk. AddLocalConfRecordFiles keeps the earlier ones and does not wait.
tagSDKERR ConfHistory::UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile) {
    if (!IsKept()) return SDKERR_INVALID_ARGUMENT;
    if (!confId || !localRecordFile) return SDKERR_INVALID_ARGUMENT;
    const auto update = [id = std::string(confId), files = std::string(localRecordFile)] {
        return SetRecordFiles(id, files);
    };
    return UserDisk::Ask(ForAccount(update)).value_or(SDKERR_FAILED);
}

void ConfHistory::AddLocalConfRecordFiles(const std::string& confId, const std::string& files,
                                          const std::string& before) {
    if (!IsKept()) return;
    // Reading, merging and writing happen in one piece of work, so no other work on that thread
    // can change the names in between. A failure is only logged.
    UserDisk::Post(ForAccount([=] {
        if (!UserDisk::TryToWrite([&] { return AddRecordFiles(confId, files, before); }))
            LOG(Error) << "the history cannot name the recordings";
    }));
}

tagSDKERR ConfHistory::DeleteLocalHistoryConfInfo(uint64_t olderThan) {
    return UserDisk::Ask([=] { return DeleteOlderThan(olderThan); }).value_or(SDKERR_FAILED);
}
