// Functions of IConfFactory that belong to one subject: each is one line that calls its object.

#include "conffactory/ConfFactory.h"
#include "nmxadaptor/MediaRelay.h"

// ---- Conferences for later ----

tagSDKERR ConfFactory::BookConf(const tagQvoBookConfInfo* info) {
    // `info` goes on as it came. Nothing here asks whether a conference or a join is running,
    // whereas `SetNonceConfParam` returns early when `IsBusy()`.
    return m_subjects.bookings.BookConf(info);
}
// Takes the same record type as `BookConf`, so the compiler does not notice if the two are mixed
// up. Only the method that is called tells the bookings object which kind is wanted.
tagSDKERR ConfFactory::BookCtdConf(const tagQvoBookConfInfo* info) {
    return m_subjects.bookings.BookCtdConf(info);
}
tagSDKERR ConfFactory::ModifyConf(const tagQvoModifyConfInfo* info) {
    return m_subjects.bookings.ModifyConf(info);
}
tagSDKERR ConfFactory::BookCycleConf(const tagQvoBookCycleConfParam* param) {
    return m_subjects.bookings.BookCycleConf(param);
}
tagSDKERR ConfFactory::ModifyCycleConf(const tagQvoModifyCycleConfParam* param) {
    return m_subjects.bookings.ModifyCycleConf(param);
}
tagSDKERR ConfFactory::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) {
    return m_subjects.bookings.ModifySubCycleConf(param);
}
tagSDKERR ConfFactory::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) {
    return m_subjects.bookings.CancelCycleConf(param);
}
tagSDKERR ConfFactory::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) {
    return m_subjects.bookings.CancelSubCycleConf(param);
}

// ---- Conferences that are over ----

tagSDKERR ConfFactory::QueryHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    // Both times are handed on in the order given. They are neither swapped nor limited at this
    // level.
    return m_subjects.history.QueryHistoryConflist(beginTime, endTime);
}
// The id is a `std::string`, so a caller that holds a `const char*` must rule out null first:
// building a string from a null pointer is undefined behaviour.
tagSDKERR ConfFactory::QueryHistoryConfAttendee(const std::string& confUuid) {
    return m_subjects.history.QueryHistoryConfAttendee(confUuid);
}
tagSDKERR ConfFactory::QueryHistoryConfRecordFile(const std::string& confUuid) {
    return m_subjects.history.QueryHistoryConfRecordFile(confUuid);
}
// The four functions for local history call `ConfHistory` by its class name and do not use
// `m_subjects.history`, as the three queries above do.
tagSDKERR ConfFactory::QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime) {
    return ConfHistory::QueryLocalHistoryConflist(beginTime, endTime);
}
tagSDKERR ConfFactory::UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile) {
    return ConfHistory::UpdateLocalConfRecordFile(confId, localRecordFile);
}
// The return value is only the status. The number itself has its own pointer, `count`, which is
// passed on unchanged.
tagSDKERR ConfFactory::QueryLocalHistoryConfCount(const char* confId, uint32_t* count) {
    return ConfHistory::QueryLocalHistoryConfCount(confId, count);
}
tagSDKERR ConfFactory::DeleteLocalHistoryConfInfo(uint64_t olderThan) {
    return ConfHistory::DeleteLocalHistoryConfInfo(olderThan);
}

// ---- Questions about other conferences ----

tagSDKERR ConfFactory::GetConfInfo(const tagQvoGetConfInfoParam* param) {
    return m_subjects.queries.GetConfInfo(param);
}
tagSDKERR ConfFactory::QueryBasicConfInfo(const char* confId, const char* random) {
    return m_subjects.queries.QueryBasicConfInfo(confId, random);
}
tagSDKERR ConfFactory::QueryNonceByType(QVOSDK::tagNonceType nonceType) {
    return m_subjects.queries.QueryNonceByType(nonceType);
}
// The caller shares ownership, so the set stays alive while the caller holds the pointer, even if
// the login's own reference goes away meanwhile. It is const because other holders may be reading
// the same set.
std::shared_ptr<const SortConfSet> ConfFactory::GetSortConfSet() {
    return m_subjects.login.planned.GetSortConfSet();
}

// ---- Room devices and documents ----

tagSDKERR ConfFactory::StartProjection(const QVOSDK::tagStartProjectionParam* param) {
    return m_subjects.projection.StartProjection(param);
}
tagSDKERR ConfFactory::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) {
    return m_subjects.documents.QueryDocAccessUrl(param);
}
tagSDKERR ConfFactory::ClearQueryDocAccessUrlData() {
    // This call gives no result to pass on, so success is the only value that a caller can get
    // from here.
    m_subjects.documents.ClearQueryDocAccessUrlData();
    return SDKERR_SUCCESS;
}

// ---- What participants ask of each other ----

tagSDKERR ConfFactory::StartShareAnnotation(uint32_t userId) {
    return m_subjects.permissions.StartShareAnnotation(userId);
}
tagSDKERR ConfFactory::RequestLocalRecordPermission() {
    return m_subjects.permissions.RequestLocalRecordPermission();
}
tagSDKERR ConfFactory::RequestStartCloudRecord() {
    return m_subjects.permissions.RequestStartCloudRecord();
}
// The three answers take the same parameter type. An answer passed to the wrong one still
// compiles, so the caller has to choose the method that matches the request.
tagSDKERR ConfFactory::AnswerStartCloudRecordRequest(const tagQvoAnswerParam* answer) {
    return m_subjects.permissions.AnswerStartCloudRecordRequest(answer);
}
tagSDKERR ConfFactory::AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam* answer) {
    return m_subjects.permissions.AnswerInviteIntelligentAssistantRequest(answer);
}
tagSDKERR ConfFactory::AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* answer) {
    return m_subjects.permissions.AnswerLocalRecordPermissionRequest(answer);
}

// ---- The media relay and the network ----

void ConfFactory::StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn) {
    // The relay is a single shared instance and not a member of `m_subjects`. Nothing is returned,
    // so the caller cannot tell from this call how the resolving went.
    MediaRelay::GetInstance().StartDnsMrcDomainResolve(domainUrl, sn);
}
// The relay's own `int` comes back as it is, and is not turned into a `tagSDKERR`.
int ConfFactory::StartMrcAddressDetect(const QvoMrcDetectMrcList& list) {
    return MediaRelay::GetInstance().StartMrcAddressDetect(list);
}
void ConfFactory::SetMediaAvailabilityDetectInterval(uint32_t seconds) {
    NoStream::SetMediaAvailabilityDetectInterval(seconds);
}
void ConfFactory::RejoinDataConf() {
    // Reached through `m_stay`, so it acts on the connection of the present stay. `connection` has
    // to be set by then, because it is dereferenced without a test.
    m_stay->connection->mediaNet.RejoinDataConf();
}

// ---- Interpretation ----

void ConfFactory::JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms) {
    // Interpretation belongs to the stay as well, and not to the login or to `m_subjects`.
    m_stay->interpretation.JoinLanguageRoom(rooms);
}

// ---- Notices that the servers push ----

tagSDKERR ConfFactory::SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice) {
    // Submitting uses the class `PushedMessages` alone, while the two functions below read and
    // mark the notice in the object that is kept with the login.
    return PushedMessages::SubmitConfNotice(notice);
}
// Returned by value, so changing the result does not change the stored notice. Use
// `SetLatestConfNoticeChecked` to mark that one.
QVOSDK::tagLatestConfNoticeInfo ConfFactory::GetLatestConfNoticeInfo() {
    return m_subjects.login.pushed.GetLatestConfNoticeInfo();
}
uint32_t ConfFactory::SetLatestConfNoticeChecked() {
    return m_subjects.login.pushed.SetLatestConfNoticeChecked();
}
