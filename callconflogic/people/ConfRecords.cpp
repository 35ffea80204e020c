/*
 * Converts records between the application's types and those of conference control: ToOko for what
 * goes out, ToLocal for what comes back. The overloads copy fields of equal name, replace numbers
 * outside the accepted range, and leave the parts that several records share to the Fill helpers.
 * CopyArray puts nested arrays into memory of the OwnedRecord that is returned, so these arrays
 * last as long as that record. A count must be set in the target before its array is copied,
 * because CopyArray reads the count there and may change it to 0. Nothing is kept between calls.
 */
#include "people/ConfRecords.h"

#include <algorithm>

#include "util/Bounded.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

namespace {

/// The value if it lies between 0 and `last`, otherwise 0.
int32_t UpTo(int32_t last, int64_t value) {
    // The parameter has 64 bits, so an unsigned 4294967295 stays a large number and gives 0
    // instead of turning into -1. A value beyond the range is not cut down to `last`: UpTo(2, 3)
    // is 0, not 2.
    return value >= 0 && value <= last ? static_cast<int32_t>(value) : 0;
}

// Lets the server types 1 and 5 through. Other numbers, such as 3, become 0.
int32_t ServerType(int32_t type) {
    return type == 1 || type == 5 ? type : 0;
}

/// Copies an array into memory that belongs to the record. Without an array the count becomes 0.
template <class To, class Record, class From, class Convert>
To* CopyArray(const OwnedRecord<Record>& owner, const From* from, uint32_t& count, Convert&& convert) {
    // `count` refers to the field in the new record, so the correction is made there: a source
    // with a count of 5 and a null array ends with a count of 0, and nothing is read through the
    // null pointer.
    if (!from) count = 0;
    To* to = owner.template NewArray<To>(count);
    // `convert` may itself take memory from the same owner while this runs, as it does for the
    // receivers of chat messages and for the entries of a conference list.
    std::transform(from, from + count, to, convert);
    return to;
}

// ---- For conference control ----

template <class Record, class Local>
void FillSettings(const OwnedRecord<Record>& owner, tagCONFCTRL_S_CONF_SETTINGS& to, const Local& from) {
    // `owner` and `to` are separate parameters because `to` can be a mere part of the record that
    // owns the memory, as bookBaseInfo is for a repeated conference. numOfAttendee has to be
    // copied here, before CopyArray reads it below.
    COPY_FIELDS(to, from, subject, callType, multiStreamFlag, mediaType, numOfAttendee, timeZone, noPassword,
                reserved3, reserved4, vmrFlag, vmrId, vmrIdType, chairmanPwd, generalPwd, reservedText1,
                reservedText2, concurrentParticipants, autoMuteMode, hardTerminalAutoMuteMode);
    // These numbers go out as 0 when they are out of range, so a confMode of 3 is sent as 0 and
    // not as 2.
    to.confFlag = UpTo(1, from.confFlag);
    to.confMode = UpTo(2, from.confMode);
    to.confLevel = UpTo(2, from.confLevel);
    to.attendees = CopyArray<tagCONFCTRL_S_ATTENDEE>(
        owner, from.attendees, to.numOfAttendee, [](const tagQvoAttendeeInfo& one) { return ToOko(one); });
    COPY_FIELDS(to.exConfigInfo, from.exConfigInfo, isGuestFreePwd, isSendNotify, isSendSms,
                isSendCalendarNotify, isOpenWaitingRoom, forbidScreenShots, supportMultiShare, reserved2,
                enableDataGuardAudio, enableDataGuardVideo, reserved3);
    // Not in the list above, because it is limited first: 0 to 3 pass, and 4 becomes 0.
    to.exConfigInfo.callInRestriction = UpTo(3, from.exConfigInfo.callInRestriction);
}

/// Settings that only a conference with a later start has.
template <class Local>
void FillGuestSettings(tagCONFCTRL_S_CONF_SETTINGS& to, const Local& from) {
    COPY_FIELDS(to.exConfigInfo, from.exConfigInfo, allowGuestStartConf, joinBeforeHostTime);
    // The overload for tagQvoCreateConfInfo does not come through here. It takes recordType from
    // isRecordConf.
    to.recordType = from.recordType;
}

// For a single booking `to` is the owned record itself, for a repeated one it is the bookBaseInfo
// inside it.
template <class Record>
void FillBooking(const OwnedRecord<Record>& owner, tagCONFCTRL_S_BOOK_CONF_INFO& to,
                 const tagQvoBookConfInfo& from) {
    FillSettings(owner, to, from);
    FillGuestSettings(to, from);
    // The application's booking record has the two summary fields at its top level, unlike the
    // records for creating and changing a conference, which have them in exConfigInfo.
    COPY_FIELDS(to, from, reserved1, reserved2, startTime, confLen, isUseServerAutoInvite, isExperienceConf,
                confResType, defaultSummaryState, autoPublishSummary);
}

template <class Record>
void FillModification(const OwnedRecord<Record>& owner, tagCONFCTRL_S_MODIFY_CONF_INFO& to,
                      const tagQvoModifyConfInfo& from) {
    FillSettings(owner, to, from);
    FillGuestSettings(to, from);
    COPY_FIELDS(to, from, confId, reserved1, reserved2, startTime, confLen, isUseServerAutoInvite);
    // These three move from exConfigInfo up to the top level of the target, so they need a
    // COPY_FIELDS with another source.
    COPY_FIELDS(to, from.exConfigInfo, isExperienceConf, defaultSummaryState, autoPublishSummary);
}

// ---- Cycles, in both directions ----

template <class Record, class To, class From>
void FillCycle(const OwnedRecord<Record>& owner, To& to, const From& from) {
    // When the application books or changes a cycle, `from` is its whole parameter record, which
    // has these fields at the top level. In results it is the nested cycleConfInfo.
    COPY_FIELDS(to, from, startDate, endDate, cycleType, interval, numOfPoint, preRemindDays);
    // Copying the pointer alone would tie the new record to memory of the source, so the points
    // are copied one by one.
    to.points = CopyArray<uint32_t>(owner, from.points, to.numOfPoint, [](uint32_t point) { return point; });
}

tagQvoSubCycleConfInfo ToLocal(const tagCONFCTRL_S_SUB_CYCLE_CONF_INFO& from) {
    tagQvoSubCycleConfInfo to{};
    COPY_FIELDS(to, from, subConfID, confMediaType, startTime, endTime, isAutoRecord, recordAuthType,
                callInRestriction, allowGuestStartConf, joinBeforeHostTime);
    return to;
}

/// The days of a repeated conference, and its single conferences.
template <class Record, class To, class From>
void FillOccurrences(const OwnedRecord<Record>& owner, To& to, const From& from) {
    FillCycle(owner, to.cycleConfInfo, from.cycleConfInfo);
    // Must stay above CopyArray, which takes the length from here and sets it to 0 if there is no
    // array.
    to.numOfSubConf = from.numOfSubConf;
    to.subConfInfo = CopyArray<tagQvoSubCycleConfInfo>(
        owner, from.subConfInfo, to.numOfSubConf,
        [](const tagCONFCTRL_S_SUB_CYCLE_CONF_INFO& one) { return ToLocal(one); });
}

// ---- For the application ----

template <class Record>
void FillListEntry(const OwnedRecord<Record>& owner, tagQvoConfListInfo& to,
                   const tagCONFCTRL_S_CONF_LIST_INFO& from) {
    // vmrConferenceId is left to the callers, because they treat it differently: the details of
    // one conference take it as it is, and the list leaves it out for webinars.
    COPY_FIELDS(to, from, size, confId, subject, accessNum, chairmanPwd, generalPwd, audiencePwd, startTime,
                endTime, timeZone, mediaType, reservedText5, scheduserName, reservedText6, chairJoinUri,
                guestJoinUri, audienceJoinUri, reservedText7, reservedText8, confUuid, vmrId, vmrIdType,
                recordType, reserved4, vmrFlag, reserved8, reserved9, reserved10, reservedText9,
                reservedText4, isWebinar, role, recordAuthType, supportWaitingRoom, conferenceType,
                reservedText2, concurrentParticipants);
    COPY_FIELDS(to.exConfigInfo, from.exConfigInfo, isGuestFreePwd, isSendNotify, isSendSms,
                isSendCalendarNotify, callInRestriction, isOpenWaitingRoom, allowGuestStartConf,
                joinBeforeHostTime, isExperienceConf, forbidScreenShots, defaultSummaryState,
                autoPublishSummary, isAutoMute, isHardTerminalAutoMute, supportMultiShare, reserved2,
                enableDataGuardAudio, enableDataGuardVideo, reserved3);
    to.confType = UpTo(3, from.confType);
    to.confServerType = ServerType(from.confServerType);
    // In a list, `to` is a local entry that is copied into the array afterwards. The pointers set
    // here stay valid, since they lead into memory of `owner` and not into the entry.
    FillOccurrences(owner, to, from);
}

void FillCreateResult(tagQvoCreateConfResult& to, const tagCONFCTRL_S_CREATE_CONF_RESULT& from) {
    COPY_FIELDS(to, from, confId, vmrConfId, chairmanPwd, mediaType, accessNum, scheduserName, subject,
                generalPwd, startTime, endTime, guestJoinUri, createType, skipJoinRequest);
    to.confServerType = ServerType(from.confServerType);
    // Roles 0 to 2 are kept, and a 3 becomes -1. The fallback is not 0 as elsewhere, because 0 is
    // one of the accepted roles and could not be told apart from an unknown one.
    to.confRole = from.confRole <= 2 ? static_cast<int32_t>(from.confRole) : -1;
}

// Copies two levels of arrays, the messages and the receivers of each. The lambda holds `owner` by
// reference, so both levels belong to the same record.
template <class Record>
QVOSDK::tagChatMessageInfo* CopyMessages(const OwnedRecord<Record>& owner,
                                         const tagCONFCTRL_S_CHAT_MESSAGE* from, uint32_t& count) {
    return CopyArray<QVOSDK::tagChatMessageInfo>(
        owner, from, count, [&](const tagCONFCTRL_S_CHAT_MESSAGE& one) {
            QVOSDK::tagChatMessageInfo to{};
            // receiverSize is set for each message here and gives the length for its receivers
            // below. A message without a receivers array ends with 0.
            COPY_FIELDS(to, one, sendTime, senderUuid, senderName, senderAliasCN, senderAliasEN, senderText1,
                        messageId, content, reserved1, receiverSize, sequence, groupId);
            // Exactly 1 means private; a 2 would give false.
            to.isPrivate = one.isPrivate == 1;
            to.messageType = static_cast<QVOSDK::tagChatMessageType>(UpTo(2, one.messageType));
            to.receivers = CopyArray<QVOSDK::tagChatReceiverInfo>(
                owner, one.receivers, to.receiverSize, [](const tagCONFCTRL_S_CHAT_RECEIVER& receiver) {
                    QVOSDK::tagChatReceiverInfo copy{};
                    COPY_FIELDS(copy, receiver, userUuid, name);
                    return copy;
                });
            return to;
        });
}

}  // namespace

// ---- For conference control ----

tagCONFCTRL_S_ATTENDEE ToOko(const tagQvoAttendeeInfo& from) {
    // Starts from zeros, so a field that is not named below goes out as 0 or empty and not with
    // chance contents.
    tagCONFCTRL_S_ATTENDEE to{};
    COPY_FIELDS(to, *Bounded(from), number, userUuid, name, email, sms, accountId, isMute, reserved1, appId,
                thirdAccount, realNameAccount, aliasCN, aliasEN, extendedField, orgId);
    // The limits differ by field: role 2, type 12 and reserved3 of 3 are each the first number
    // that is sent as 0.
    to.role = UpTo(1, from.role);
    to.type = UpTo(11, from.type);
    to.reserved3 = UpTo(2, from.reserved3);
    return to;
}

OwnedRecord<tagCONFCTRL_S_CREATE_CONF_INFO> ToOko(const tagQvoCreateConfInfo& from) {
    OwnedRecord<tagCONFCTRL_S_CREATE_CONF_INFO> to;
    // `to` is passed twice: as the owner of the attendees array, and dereferenced as the record to
    // fill.
    FillSettings(to, *to, from);
    COPY_FIELDS(*to, from, accessNum, reserved5, reserved7, confResType, reservedText3);
    COPY_FIELDS(*to, from.exConfigInfo, defaultSummaryState, autoPublishSummary);
    // The setting has different names in the two records, so COPY_FIELDS cannot take it.
    to->recordType = from.isRecordConf;
    to->useConfResource = from.useConfResource == 1;
    return to;
}

OwnedRecord<tagCONFCTRL_S_BOOK_CONF_INFO> ToOko(const tagQvoBookConfInfo& from) {
    OwnedRecord<tagCONFCTRL_S_BOOK_CONF_INFO> to;
    FillBooking(to, *to, from);
    return to;
}

OwnedRecord<tagCONFCTRL_S_MODIFY_CONF_INFO> ToOko(const tagQvoModifyConfInfo& from) {
    OwnedRecord<tagCONFCTRL_S_MODIFY_CONF_INFO> to;
    FillModification(to, *to, from);
    return to;
}

// FillBooking and FillCycle fill two parts of one record and both use it as the owner, so the
// attendees and the points last equally long.
OwnedRecord<tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO> ToOko(const tagQvoBookCycleConfParam& from) {
    OwnedRecord<tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO> to;
    FillBooking(to, to->bookBaseInfo, from.bookBaseInfo);
    FillCycle(to, to->cycleConfInfo, from);
    return to;
}

// Works in the same two steps as a repeated booking. The base part also carries the confId, which
// FillModification copies.
OwnedRecord<tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO> ToOko(const tagQvoModifyCycleConfParam& from) {
    OwnedRecord<tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO> to;
    FillModification(to, to->modifyBaseInfo, from.modifyBaseInfo);
    FillCycle(to, to->cycleConfInfo, from);
    return to;
}

// ---- For the application: conferences ----

tagQvoAttendeeInfo ToLocal(const tagCONFCTRL_S_ATTENDEE& from) {
    tagQvoAttendeeInfo to{};
    COPY_FIELDS(to, from, number, name, aliasCN, aliasEN, email, sms, accountId, userUuid, isMute, reserved1,
                thirdAccount, reserved2, orgId);
    to.role = UpTo(1, from.role);
    // The limit is 8 here and 11 in ToOko, so a type of 9 can go out to conference control, but
    // reaches the application as 0.
    to.type = UpTo(8, from.type);
    return to;
}

OwnedRecord<tagQvoCreateConfResult> ToLocal(const tagCONFCTRL_S_CREATE_CONF_RESULT& from) {
    OwnedRecord<tagQvoCreateConfResult> to;
    FillCreateResult(*to, from);
    return to;
}

// Fills the same result type as the overload for a single conference, and adds the days and the
// single conferences. Those arrays are why the record is passed as owner too.
OwnedRecord<tagQvoCreateConfResult> ToLocal(const tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT& from) {
    OwnedRecord<tagQvoCreateConfResult> to;
    FillCreateResult(*to, from);
    FillOccurrences(to, *to, from);
    return to;
}

OwnedRecord<tagQvoConfInfo> ToLocal(const tagCONFCTRL_S_CONF_INFO& from, bool withAttendees) {
    OwnedRecord<tagQvoConfInfo> to;
    FillListEntry(to, to->confListInfo, from);
    CopyText(to->confListInfo.vmrConferenceId, from.vmrConferenceId);
    // The count and the pointer then stay as they are in a new record, even if `from` has
    // attendees.
    if (!withAttendees) return to;
    to->numOfAttendee = from.numOfAttendee;
    to->attendees =
        CopyArray<tagQvoAttendeeInfo>(to, from.attendees, to->numOfAttendee,
                                      [](const tagCONFCTRL_S_ATTENDEE& one) { return ToLocal(one); });
    return to;
}

OwnedRecord<tagQvoConfList> ToLocal(const tagCONFCTRL_S_CONF_LIST& from) {
    OwnedRecord<tagQvoConfList> to;
    // current_count is the length of the array, while total_count is only passed on. With a total
    // of 30, a current count of 10 and a null array, the application gets 30 and 0.
    COPY_FIELDS(*to, from, total_count, current_count);
    to->update_type = UpTo(2, from.update_type);
    to->confListInfo = CopyArray<tagQvoConfListInfo>(
        to, from.confListInfo, to->current_count, [&](const tagCONFCTRL_S_CONF_LIST_INFO& one) {
            tagQvoConfListInfo entry{};
            FillListEntry(to, entry, one);
            // For a webinar the field stays empty, because the entry starts from zeros.
            if (!one.isWebinar) {
                CopyText(entry.vmrConferenceId, one.vmrConferenceId);
            }
            return entry;
        });
    return to;
}

OwnedRecord<tagQvoHistoryConfList> ToLocal(const tagCONFCTRL_S_HISTORY_CONF_LIST& from) {
    OwnedRecord<tagQvoHistoryConfList> to;
    // The count is copied into the target first, because CopyArray may have to change it and
    // `from` is const.
    to->numOfConf = from.numOfConf;
    to->confInfo = CopyArray<tagQvoHistoryConfInfo>(
        to, from.confInfo, to->numOfConf, [](const tagCONFCTRL_S_HISTORY_CONF_INFO& one) {
            tagQvoHistoryConfInfo conf{};
            COPY_FIELDS(conf, one, confId, confUuid, subject, startTime, endTime, mediaType, vmrConferenceId,
                        scheduserUuid, scheduserName, isHasCloudRecordFile, recordAuthType, reserved1,
                        reserved3, isHasSummaryFile);
            return conf;
        });
    return to;
}

OwnedRecord<tagQvoHistoryConfAttendeeList> ToLocal(const tagCONFCTRL_S_HISTORY_CONF_ATTENDEE& from) {
    OwnedRecord<tagQvoHistoryConfAttendeeList> to;
    COPY_FIELDS(*to, from, numOfAttendee, reservedText1);
    // Uses the same conversion as the attendees of a conference, so its limits for role and type
    // hold for the history too.
    to->attendees =
        CopyArray<tagQvoAttendeeInfo>(to, from.attendees, to->numOfAttendee,
                                      [](const tagCONFCTRL_S_ATTENDEE& one) { return ToLocal(one); });
    return to;
}

OwnedRecord<tagQvoVmrInfo> ToLocal(const tagCONFCTRL_S_VMR_INFO& from) {
    OwnedRecord<tagQvoVmrInfo> to;
    COPY_FIELDS(*to, from, vmrName, accessNum, vmrId, confId, chairmanPwd, generalPwd, chairJoinUri,
                guestJoinUri, reservedText3, returnDesc, reserved1, reservedText1, reservedText2, reserved2,
                forbidGuestStartConf, numOfSpecVmr, reserved4, reserved6);
    // Writes the two ids only. The record also holds passwords and join addresses, which must not
    // be added here.
    LOG(Info) << "ckVmrInfo.confId = " << to->confId << ", ckVmrInfo.vmrId = " << to->vmrId;
    // numOfSpecVmr came with the fields above. A room has no inner array, so the lambda needs no
    // owner and captures nothing.
    to->specVmrInfo = CopyArray<tagQvoSpecVmrInfo>(
        to, from.specVmrInfo, to->numOfSpecVmr, [](const tagCONFCTRL_S_SPEC_VMR_INFO& one) {
            tagQvoSpecVmrInfo room{};
            COPY_FIELDS(room, one, vmrName, vmrId, confId, chairmanPwd, generalPwd, chairJoinUri,
                        guestJoinUri, reserved1, duration, reserved2, reservedText1, reservedText2, reserved3,
                        forbidGuestStartConf, reserved4, reserved5);
            return room;
        });
    return to;
}

OwnedRecord<tagQvoBasicConfInfo> ToLocal(const tagCONFCTRL_S_BASIC_CONF_INFO& from) {
    OwnedRecord<tagQvoBasicConfInfo> to;
    // No limits are applied here: numbers such as pwdType and result reach the application as
    // conference control gave them.
    COPY_FIELDS(*to, from, random, confId, confPwd, pwdType, result, returnDesc, scheduserName, guestJoinUri,
                reserved1, reservedText1, reservedText2, reservedText3, vmrConferenceId, reservedText4,
                mediaType, reserved2, reserved3, reservedText5, reserved4, reservedText6, subject, startTime,
                confLen);
    return to;
}

tagQvoConfIncomingInfo ToLocal(const tagCONFCTRL_S_CONF_INCOMING_INFO& from) {
    tagQvoConfIncomingInfo to{};
    COPY_FIELDS(to, from, mediaType, reservedText1, subject, accessNum, confId, isP2PConf, transType,
                isVideoCall, reserved1, number, name, aliasCN, aliasEN, extendedField, vmrConfId,
                thirdAccount, calleeName, calleeAliasCN, calleeAliasEN, calleeExtendedField, uuid, calleeUuid,
                corpId, callTime);
    // Derived from the media type and separate from isVideoCall, which is copied above. The cast
    // keeps the low eight bits, so 258 would be tested as 2.
    to.isVideoConf = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(from.mediaType));
    to.confServerType = ServerType(from.confServerType);
    return to;
}

// ---- For the application: what belongs to a conference ----

OwnedRecord<tagQvoDocFileList> ToLocal(const tagCONFCTRL_S_DOC_FILE_LIST& from) {
    OwnedRecord<tagQvoDocFileList> to;
    to->numOfDoc = from.numOfDoc;
    to->docFileInfo = CopyArray<tagQvoDocFileInfo>(
        to, from.docFileInfo, to->numOfDoc, [](const tagCONFCTRL_S_DOC_FILE_INFO& one) {
            tagQvoDocFileInfo file{};
            COPY_FIELDS(file, one, reserved1, reserved2, fileGuid, fileName, reserved3, reserved4);
            return file;
        });
    return to;
}

OwnedRecord<tagQvoNonceInfo> ToLocal(const tagCONFCTRL_S_NONCE_INFO& from) {
    OwnedRecord<tagQvoNonceInfo> to;
    COPY_FIELDS(*to, from, nonce, returnDesc, nonceType, reserved1);
    return to;
}

tagQvoVoteInfo ToLocal(const tagCONFCTRL_S_VOTE_INFO& from) {
    tagQvoVoteInfo to{};
    COPY_FIELDS(to, from, returnDesc, voteStatus, voteType, reserved1, voteUrl);
    return to;
}

OwnedRecord<QVOSDK::tagLatestChatMessageInfo> ToLocal(const tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO& from) {
    OwnedRecord<QVOSDK::tagLatestChatMessageInfo> to;
    COPY_FIELDS(*to, from, groupId, sequence, messageSize);
    // Passes the target's messageSize by reference, so it becomes 0 when there are no messages to
    // copy.
    to->messages = CopyMessages(to, from.messages, to->messageSize);
    return to;
}

OwnedRecord<QVOSDK::tagQueryChatMessageResultInfo> ToLocal(
    const tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT& from) {
    OwnedRecord<QVOSDK::tagQueryChatMessageResultInfo> to;
    COPY_FIELDS(*to, from, groupId, messageSize, sequence, isForward, hasMore);
    // Only messageSize is corrected if the array is missing. sequence and hasMore keep their
    // values, so hasMore can be set together with an empty list.
    to->messages = CopyMessages(to, from.messages, to->messageSize);
    return to;
}

// This result has no array, so it needs no owner and is returned as a plain value.
QVOSDK::tagSendChatMessageResultInfo ToLocal(const tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT& from) {
    QVOSDK::tagSendChatMessageResultInfo to{};
    COPY_FIELDS(to, from, sendTime, messageId, groupId, sequence);
    return to;
}
