// Converts planned, created and past conferences for the C++ interface.

#include <cstdio>
#include <ctime>
#include <optional>

#include "told/ConflogicDataConvert.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/DataConvert.h"

using namespace QVOSDK;

namespace {

// CopyCycle gets this for lists and creation results, while details pass the conference's own time
// zone.
constexpr uint32_t kUtcTimeZone = 25;  // the time zone with no offset

/// Reads "2026-12-23 04:51:00", also without the seconds or the time of day, and "2026-12-23T04:51:00.000Z".
/// Nothing is read from a text in which something else follows, such as another time zone.
std::optional<std::tm> ReadCalendar(std::string_view text) {
    // sscanf needs a terminating null character, which a string_view does not promise.
    const std::string copy(text);
    std::tm time{};
    // Stays 0 until a complete date has been matched, which is how a text without a date is
    // recognised below.
    int year = 0, month = 0, length = 0;
    // Each %n stores how far the text has been read, so a text that ends early leaves `length`
    // behind its last complete part. "2026-12-23" gives 10, "2026-12-23 04:51" gives 16 and
    // "2026-12-23 04:51:00" gives 19; parts that are absent keep their zeros. The separator and
    // the %n entries do not add to `count`, which is therefore at most 6.
    const int count =
        std::sscanf(copy.c_str(), "%4d-%2d-%2d%n%*1[ T]%2d%n:%2d%n:%2d%n", &year, &month, &time.tm_mday,
                    &length, &time.tm_hour, &length, &time.tm_min, &length, &time.tm_sec, &length);
    int fraction = 0;
    // Skips a fraction of a second. In "2026-12-23T04:51:00.000Z", `length` is 19 and `fraction`
    // becomes 4, so that only "Z" is left over. Without a fraction it stays 0.
    std::sscanf(copy.c_str() + length, ".%*[0-9]%n", &fraction);
    std::string zone = copy.substr(static_cast<size_t>(length + fraction));
    // Lets " UTC" pass as well as "UTC", and ignores trailing blanks.
    std::erase(zone, ' ');
    if (length == 0 || !(zone.empty() || zone == "Z" || zone == "UTC")) {
        LOG(Error) << "secure func return err: " << count;
        return std::nullopt;
    }
    // std::tm counts years from 1900 and months from 0, so December 2026 becomes 126 and 11.
    time.tm_year = year - 1900;
    time.tm_mon = month - 1;
    // Leaves it to mktime to find out whether summer time applies on that date; 0 would claim
    // standard time all year round.
    time.tm_isdst = -1;
    return time;
}

// Turns every negative time into -1, so callers have one value to test for, whether the conversion
// failed or the date lies before 1970.
constexpr int64_t OrInvalid(int64_t time) {
    return time < 0 ? -1 : time;
}

// Reads the same two texts in up to two ways: as local time for startTime and endTime, and as UTC
// for utcStartTime and utcEndTime. On a machine that is not on UTC the two results differ by its
// offset.
template <class Source, class Target>
void CopyTimes(const Source& source, Target& target) {
    const std::string_view start = copying::TextOf(source.startTime);
    const std::string_view end = copying::TextOf(source.endTime);
    // A target whose startTime is not an integer gets only the UTC values here; its startTime and
    // endTime remain as the caller has set them.
    if constexpr (std::is_integral_v<decltype(target.startTime)>) {
        target.startTime = ConflogicDataConvert::StringToDatetime(start);
        target.endTime = ConflogicDataConvert::StringToDatetime(end);
    }
    target.utcStartTime = ConflogicDataConvert::ZeroTimeZoneToLocalTimeZone(start);
    target.utcEndTime = ConflogicDataConvert::ZeroTimeZoneToLocalTimeZone(end);
}

/// Subtracts the time zone's offset, unless no valid time would be left.
int64_t SubtractOffset(int64_t time, int64_t offset) {
    // With an offset of 28800, a time of 100000 becomes 71200, but 0 (no date) and -1 (unreadable
    // date) pass through unchanged and keep their meaning. Comparing with the absolute value
    // treats offsets on both sides of UTC alike.
    return time > std::abs(offset) ? time - offset : time;
}

// Fills each date of a recurring conference twice: the plain one as StringToDatetime reads it, and
// the other with the offset of the given time zone taken off. An index that the table does not
// know counts as offset 0, which makes both equal.
void CopyCycle(const tagQvoCycleConfInfo& source, tagCycleConfParam& target, uint32_t timeZoneIndex) {
    const int64_t offset = tables::TimeZoneOffset(timeZoneIndex).value_or(0);
    target.plainStartDate = ConflogicDataConvert::StringToDatetime(copying::TextOf(source.startDate));
    target.plainEndDate = ConflogicDataConvert::StringToDatetime(copying::TextOf(source.endDate));
    target.startDate = SubtractOffset(target.plainStartDate, offset);
    target.endDate = SubtractOffset(target.plainEndDate, offset);

    // The points become one text with commas between them: 1, 3 and 5 give "1,3,5". A null array
    // gives an empty text, whatever numOfPoint says.
    std::string points;
    for (uint32_t i = 0; source.points && i < source.numOfPoint; ++i) {
        if (i > 0) points += ',';
        points += std::to_string(source.points[i]);
    }
    CopyText(target.points, points);
    COPY_FIELDS(target, source, cycleType, interval, preRemindDays);
}

// The array is requested from `owner`, the record that is finally returned, and not from `target`,
// which may be just one item inside it.
template <class Source, class Target, class Record>
void CopySubConferences(const Source& source, Target& target, const OwnedRecord<Record>& owner) {
    // Leaves count and array of the target untouched, so that no count is set without an array to
    // go with it.
    if (!source.subConfInfo) return;
    target.numOfSubConf = source.numOfSubConf;
    target.subConfInfo = owner.template NewArray<tagSubCycleConfParam>(source.numOfSubConf);
    for (uint32_t i = 0; i < source.numOfSubConf; ++i) {
        const tagQvoSubCycleConfInfo& from = source.subConfInfo[i];
        tagSubCycleConfParam& to = target.subConfInfo[i];
        CopyTimes(from, to);
        COPY_FIELDS(to, from, subConfID, isAutoRecord, recordAuthType, callInRestriction, allowGuestStartConf,
                    joinBeforeHostTime);
        to.confMediaType = IsVideoMediaType(from.confMediaType);
    }
}

/// Copies what lists and details of conferences have in common.
template <class Record>
void CopyBase(const tagQvoConfListInfo& source, tagConfBaseInfo& target, uint32_t timeZoneIndex,
              const OwnedRecord<Record>& owner) {
    // These fields have the same name on both sides and need no conversion; those below are
    // renamed, converted or checked.
    COPY_FIELDS(target, source, confId, vmrConferenceId, subject, chairmanPwd, generalPwd, confUuid,
                scheduserName, chairJoinUri, guestJoinUri, accessNum, isWebinar, confServerType,
                audienceJoinUri, audiencePwd, conferenceType, concurrentParticipants);
    CopyTimes(source, target);
    target.mediaType = IsVideoMediaType(source.mediaType);
    target.role = ConvertConfRoleToQvoSDK(static_cast<uint32_t>(source.role));
    // Values outside 0 to 3 become 0, so both -1 and 7 end up as 0.
    target.confType = source.confType >= 0 && source.confType <= 3 ? source.confType : 0;
    target.isExperienceConf = source.exConfigInfo.isExperienceConf;
    CopyCycle(source.cycleConfInfo, target.cycleConfInfo, timeZoneIndex);
    CopySubConferences(source, target, owner);
}

// The target must have room for `count` entries. A null source copies nothing.
void CopyAttendees(const tagQvoAttendeeInfo* source, uint32_t count, tagAttendeeInfo* target) {
    for (uint32_t i = 0; source && i < count; ++i) {
        COPY_FIELDS(target[i], source[i], number, name, aliasCN, aliasEN, email, sms, accountId, userUuid,
                    isMute, reserved1, reserved2, type, thirdAccount, orgId);
        target[i].role = ConvertConfRoleToQvoSDK(static_cast<uint32_t>(source[i].role));
    }
}

// Serves both the record itself, with type 1, and the entries of its specVmrInfo, with type 2. The
// caller chooses the type, as it is not read from the source.
template <class Source>
void CopyVmr(const Source& source, uint32_t vmrType, tagVmrInfo& target) {
    target.vmrType = vmrType;
    COPY_FIELDS(target, source, vmrId, vmrName, confId, chairmanPwd, generalPwd, chairJoinUri, guestJoinUri);
    // The source says what is forbidden and the target what is allowed, hence the negation.
    target.allowGuestStartConf = !source.forbidGuestStartConf;
}

std::string UpperCase(std::string_view text) {
    std::string upper(text);
    // The parameter is an unsigned char because std::toupper is undefined for negative values,
    // which a plain char outside ASCII may have.
    std::ranges::transform(upper, upper.begin(), [](unsigned char c) { return std::toupper(c); });
    return upper;
}

/// Adds an entry for each stream of one direction.
template <class Item, class Stream, size_t N, class Fill>
void AddStreams(const Stream (&streams)[N], uint32_t count, bool isSent, QvoList<Item>& target, Fill fill) {
    // The reported count is limited to the size of the array, so a count of 12 for an array of 10
    // reads 10 entries.
    for (uint32_t i = 0; i < std::min<uint32_t>(count, N); ++i) {
        // Starts from zeroed fields, so whatever `fill` does not set has a defined value.
        Item item{};
        item.isLocalData = isSent;
        fill(streams[i], item);
        target.push_back(&item);
    }
}

}  // namespace

// Takes the text as local time of this machine and returns seconds since 1970. An empty text gives
// 0, an unreadable one -1.
int64_t ConflogicDataConvert::StringToDatetime(std::string_view text) {
    if (text.empty()) return 0;
    std::optional<std::tm> time = ReadCalendar(text);
    return time ? OrInvalid(std::mktime(&*time)) : -1;
}

// Despite the name, the result is not shifted to local time: the text is taken as UTC and returned
// as seconds since 1970. Unlike in StringToDatetime, an unreadable text gives 0, the same as an
// empty one; a date before 1970 still gives -1.
int64_t ConflogicDataConvert::ZeroTimeZoneToLocalTimeZone(std::string_view text) {
    if (text.empty()) return 0;
    std::optional<std::tm> time = ReadCalendar(text);
    return time ? OrInvalid(timegm(&*time)) : 0;
}

// CopyBase has to run before the length is worked out, since that uses the UTC times it sets. The
// length is in whole minutes: 5430 seconds between start and end give 90. If a time is missing or
// the end is not after the start, confLen is not set.
OwnedRecord<tagConfDetailInfo> ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo(
    const tagQvoConfInfo& source) {
    constexpr int32_t kRecordsAutomatically = 2;
    const tagQvoConfListInfo& from = source.confListInfo;
    const tagQvoConfExConfigInfo& extra = from.exConfigInfo;
    OwnedRecord<tagConfDetailInfo> detail;
    tagConfBaseInfo& base = detail->baseInfo;
    // The time zone arrives as text but the table of offsets is looked up by number. It affects
    // only the dates of a recurring conference, not the start and end times.
    CopyBase(from, base, static_cast<uint32_t>(StringToInt64OrZero(copying::TextOf(from.timeZone))), detail);
    COPY_FIELDS(base, extra, defaultSummaryState, autoPublishSummary, supportMultiShare, enableDataGuardAudio,
                enableDataGuardVideo, reserved2, reserved3);
    // The target has no 0 for "off" here: a set flag becomes 1 and a cleared one 2.
    base.autoMuteMode = extra.isAutoMute ? 1 : 2;
    base.hardTerminalAutoMuteMode = extra.isHardTerminalAutoMute ? 1 : 2;

    COPY_FIELDS(*detail, from, size, timeZone, reservedText2, reservedText4, vmrId, vmrIdType, recordType,
                recordAuthType);
    COPY_FIELDS(*detail, extra, callInRestriction, isSendNotify, isSendSms, isSendCalendarNotify,
                isGuestFreePwd, isOpenWaitingRoom, allowGuestStartConf);
    detail->isVmr = from.vmrFlag;
    // Only the value 2 counts as automatic; recordType itself is also handed on unchanged above.
    detail->isAutoRecord = from.recordType == kRecordsAutomatically;
    detail->forbiddenScreenShots = extra.forbidScreenShots;
    detail->allowGuestStartConfTime = extra.joinBeforeHostTime;
    // In UTC, because local time may change to or from summer time in between.
    if (base.utcStartTime > 0 && base.utcEndTime > base.utcStartTime)
        detail->confLen = static_cast<uint32_t>((base.utcEndTime - base.utcStartTime) / 60);

    tagAttendeeList& list = detail->attendeeList;
    // A null array counts as empty, so size and array always agree and the size can be used for
    // the allocation and the copy.
    list.attendeeSize = source.attendees ? source.numOfAttendee : 0;
    list.attendees = detail.NewArray<tagAttendeeInfo>(list.attendeeSize);
    CopyAttendees(source.attendees, list.attendeeSize, list.attendees);
    return detail;
}

// Sub-conferences of all items are requested from the one list record, so the items do not own
// anything separately.
OwnedRecord<tagConfListInfo> ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(
    const tagQvoConfList& source) {
    OwnedRecord<tagConfListInfo> list;
    list->confListSize = source.confListInfo ? source.current_count : 0;
    list->confListItem = list.NewArray<tagConfListItem>(list->confListSize);
    for (uint32_t i = 0; i < list->confListSize; ++i) {
        CopyBase(source.confListInfo[i], list->confListItem[i], kUtcTimeZone, list);
        // Not part of CopyBase, because in the details the size belongs to the outer record and
        // not to baseInfo.
        list->confListItem[i].size = source.confListInfo[i].size;
    }
    return list;
}

OwnedRecord<tagCreateConfResult> ConflogicDataConvert::ConfLogicToQvoSDKCreateConfResult(
    const tagQvoCreateConfResult& source) {
    OwnedRecord<tagCreateConfResult> result;
    COPY_FIELDS(*result, source, confId, vmrConfId, accessNum, chairmanPwd, generalPwd, scheduserName,
                subject, startTime, endTime, guestJoinUri, confServerType, confRole);
    // Adds the UTC times to the startTime and endTime already copied above.
    CopyTimes(source, *result);
    result->mediaType = IsVideoMediaType(source.mediaType);
    CopyCycle(source.cycleConfInfo, result->cycleConfInfo, kUtcTimeZone);
    CopySubConferences(source, *result, result);
    return result;
}

OwnedRecord<tagHistoryConfListInfo> ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfListInfo(
    const tagQvoHistoryConfList& source) {
    OwnedRecord<tagHistoryConfListInfo> list;
    list->confSize = source.confInfo ? source.numOfConf : 0;
    list->confInfo = list.NewArray<tagHistoryConfInfo>(list->confSize);
    for (uint32_t i = 0; i < list->confSize; ++i) {
        const tagQvoHistoryConfInfo& from = source.confInfo[i];
        tagHistoryConfInfo& to = list->confInfo[i];
        COPY_FIELDS(to, from, confId, confUuid, subject, vmrConferenceId, scheduserUuid, scheduserName,
                    isHasCloudRecordFile, isHasLocalRecordFile, localRecordFile, recordAuthType,
                    isHasSummaryFile);
        // Here startTime and endTime themselves hold the UTC reading, whereas CopyTimes puts the
        // local reading into fields of these names.
        to.startTime = ZeroTimeZoneToLocalTimeZone(copying::TextOf(from.startTime));
        to.endTime = ZeroTimeZoneToLocalTimeZone(copying::TextOf(from.endTime));
        to.mediaType = IsVideoMediaType(from.mediaType);
    }
    return list;
}

OwnedRecord<tagHistoryConfAttendeeResult> ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfAttendeeResult(
    const tagQvoHistoryConfAttendeeList& source) {
    OwnedRecord<tagHistoryConfAttendeeResult> result;
    COPY_FIELDS(*result, source, reservedText1, reservedText2);
    tagAttendeeList& list = result->attendeeList;
    list.attendeeSize = source.attendees ? source.numOfAttendee : 0;
    list.attendees = result.NewArray<tagAttendeeInfo>(list.attendeeSize);
    CopyAttendees(source.attendees, list.attendeeSize, list.attendees);
    return result;
}

void ConflogicDataConvert::ConfLogicToQvoSDKBasicConfInfo(const tagQvoBasicConfInfo& source,
                                                          tagBasicConfInfo& target) {
    constexpr size_t kNoPasswordLength = 6;  // the length of `pwdType` if there is no password
    COPY_FIELDS(target, source, random, confId, confPwd, returnDesc, scheduserName, guestJoinUri, reserved1,
                reservedText1, reservedText2, reservedText3, vmrConferenceId, reservedText4, reserved2,
                reserved3, reservedText5, reserved4, subject, reservedText6);
    // Only the length of the text is compared, not its content, so any length other than 6 sets
    // hasPwd.
    target.hasPwd = copying::TextOf(source.pwdType).size() != kNoPasswordLength;
    target.mediaType = IsVideoMediaType(source.mediaType);
    // Milliseconds become seconds: 1700000000000 gives 1700000000. The source is a number and not
    // a calendar text, so both fields can share one value.
    target.startTime = target.utcStartTime = static_cast<int64_t>(source.startTime / 1000);
    // A source value of 90 becomes 5400. The confLen of the details is in minutes instead, so the
    // two must not be compared directly.
    target.confLen = source.confLen * 60;
}

void ConflogicDataConvert::ConfLogicToQvoSDKVmrInfo(const tagQvoVmrInfo& source, tagVmrInfo& target) {
    CopyVmr(source, 1, target);
}

// Covers only the entries in specVmrInfo; the record's own data goes through
// ConfLogicToQvoSDKVmrInfo. Without such entries the list is returned as it was created.
OwnedRecord<tagVmrInfoList> ConflogicDataConvert::ConfLogicToQvoSDKVmrInfoSet(const tagQvoVmrInfo& source) {
    OwnedRecord<tagVmrInfoList> list;
    if (!source.specVmrInfo) {
        LOG(Info) << "ckVmrInfo.specVmrInfo is nullptr";
        return list;
    }
    list->vmrSize = source.numOfSpecVmr;
    list->vmrs = list.NewArray<tagVmrInfo>(source.numOfSpecVmr);
    for (uint32_t i = 0; i < source.numOfSpecVmr; ++i) {
        CopyVmr(source.specVmrInfo[i], 2, list->vmrs[i]);
        // Duration and reserved5 are set for these entries only, which is why CopyVmr leaves them
        // out.
        list->vmrs[i].duration = source.specVmrInfo[i].duration;
        list->vmrs[i].reserved5 = source.specVmrInfo[i].reserved5 != 0;
    }
    return list;
}

// ---- Statistics ----

void ConflogicDataConvert::ConfLogicToQvoSDKRTCAudioQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                                            List<tagAudioQOSInfo>* target) {
    // The network is known once for the whole dialog, so it is converted once and repeated in
    // every entry.
    const std::string network = UpperCase(copying::TextOf(source.mediaNetworkInfo));
    const auto fill = [&](const tagQvoAudioStreamInfo& stream, tagAudioQOSInfo& item) {
        COPY_FIELDS(item, stream, name, codecName, bitRate, packetLoss, delay, jitter);
        CopyText(item.mediaNetworkInfo, network);
    };
    // Sent streams come first, then received ones, told apart by isLocalData. Entries are
    // appended, so anything already in the target stays in front of them.
    AddStreams(source.audioSend, source.audioSendCount, true, *target, fill);
    AddStreams(source.audioRecv, source.audioRecvCount, false, *target, fill);
}

void ConflogicDataConvert::ConfLogicToQvoSDKRTCVideoQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                                            List<tagVideoQOSInfo>* target) {
    const auto fill = [](const tagQvoVideoStreamInfo& stream, tagVideoQOSInfo& item) {
        COPY_FIELDS(item, stream, name, codecName, width, height, bitRate, frameRate, packetLoss, delay,
                    jitter, userId);
        // Width and height are also given as one text, such as "1280*720".
        CopyText(item.resolution, std::to_string(stream.width) + "*" + std::to_string(stream.height));
    };
    AddStreams(source.videoSend, source.videoSendCount, true, *target, fill);
    AddStreams(source.videoRecv, source.videoRecvCount, false, *target, fill);
}
