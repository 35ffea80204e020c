/*
 * Checks how date texts and the C records of conferences are turned into the records of the QVOSDK
 * namespace. A test fills a source record, converts it and compares the result with numbers worked
 * out by hand; ListedConference supplies a well-filled source for two of them. The conversion of
 * dates depends on the time zone of the process, so the tests with date texts set it first. Nobody
 * sets it back, so a new test must not rely on the zone it finds. The source records hold plain
 * pointers to arrays that belong to the test.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <ctime>

#include "told/ConflogicDataConvert.h"
#include "util/Copy.h"

namespace {

using QVOSDK::QvoList;

constexpr int64_t kJune = 1781524800;  // 2026-06-15 12:00:00 UTC

void UseTimeZone(const char* name) {
    // The 1 replaces a zone that is already set, and tzset makes the C library take it over. The
    // setting stays for the rest of the process.
    setenv("TZ", name, 1);
    tzset();
}

// Each text is read twice, as local time and as UTC. Noon in Shanghai is 04:00 UTC, hence kJune -
// 8 * 3600; Berlin has summer time in June, hence two hours. A text without a time means midnight,
// and fractions of a second are dropped. A "Z" at the end does not change the reading: in
// Shanghai, such a text still counts as local time in the first column.
TEST(Times, AreReadAsLocalTimeOrUtc) {
    struct Case {
        const char* zone;
        const char* text;
        // -1 if the text has another form or lies before 1970, 0 if it is empty
        int64_t local;
        // 0 for an empty text and also for one of another form, such as "2026-06-15 noon"; -1 for
        // 1969-12-31
        int64_t utc;
    } const cases[] = {{"UTC", "2026-06-15 12:00:00", kJune, kJune},
                       {"Asia/Shanghai", "2026-06-15 12:00:00", kJune - 8 * 3600, kJune},
                       {"Europe/Berlin", "2026-06-15 12:00", kJune - 2 * 3600, kJune},
                       {"UTC", "2026-06-15", kJune - 12 * 3600, kJune - 12 * 3600},
                       {"UTC", "", 0, 0},
                       {"UTC", "2026-06-15T12:00", kJune, kJune},
                       {"Asia/Shanghai", "2026-06-15T12:00:00.000Z", kJune - 8 * 3600, kJune},
                       {"UTC", "2026-06-15 12:00:00.500 ", kJune, kJune},
                       {"UTC", "2026-06-15 12:00:00 UTC", kJune, kJune},
                       {"UTC", "2026-06-15T12:00:00+08:00", -1, 0},
                       {"UTC", "2026-06-15 noon", -1, 0},
                       {"UTC", "20260615T120000Z", -1, 0},
                       {"UTC", "1781524800000", -1, 0},
                       {"UTC", "soon", -1, 0},
                       {"UTC", "-2147483648-01-01", -1, 0},
                       {"UTC", "1969-12-31", -1, -1}};
    for (const Case& c : cases) {
        UseTimeZone(c.zone);
        EXPECT_EQ(ConflogicDataConvert::StringToDatetime(c.text), c.local) << c.zone << " " << c.text;
        EXPECT_EQ(ConflogicDataConvert::ZeroTimeZoneToLocalTimeZone(c.text), c.utc)
            << c.zone << " " << c.text;
    }
}

/// Each field gets a different value, so that a lost or swapped one shows.
tagQvoConfListInfo ListedConference() {
    // Starts from zeros, so whatever is not set below, such as the dates of the series, arrives as
    // missing.
    tagQvoConfListInfo conf{};
    conf.size = 1;
    CopyText(conf.confId, "id");
    CopyText(conf.subject, "subject");
    CopyText(conf.accessNum, "access");
    CopyText(conf.chairmanPwd, "chair");
    CopyText(conf.generalPwd, "general");
    CopyText(conf.audiencePwd, "audience");
    CopyText(conf.startTime, "2026-06-15 12:00:00");
    CopyText(conf.endTime, "2026-06-15 13:30:00");
    CopyText(conf.timeZone, "49");  // 5:45 hours ahead of UTC
    conf.mediaType = 17;
    conf.confType = 2;
    CopyText(conf.scheduserName, "olivia");
    CopyText(conf.chairJoinUri, "chairUri");
    CopyText(conf.guestJoinUri, "guestUri");
    CopyText(conf.audienceJoinUri, "audienceUri");
    CopyText(conf.confUuid, "uuid");
    CopyText(conf.vmrId, "vmr");
    CopyText(conf.vmrConferenceId, "vmrConf");
    conf.vmrIdType = 2;
    conf.recordType = 2;
    conf.vmrFlag = 5;
    conf.exConfigInfo = {.isGuestFreePwd = 9,
                         .isSendNotify = 10,
                         .isSendSms = 11,
                         .isSendCalendarNotify = 12,
                         .callInRestriction = 13,
                         .reserved1 = 14,
                         .isOpenWaitingRoom = 15,
                         .allowGuestStartConf = 16,
                         .joinBeforeHostTime = 17,
                         .isExperienceConf = 18,
                         .forbidScreenShots = 19,
                         .defaultSummaryState = 20,
                         .autoPublishSummary = 21,
                         .isAutoMute = 0,
                         .isHardTerminalAutoMute = 23,
                         .supportMultiShare = 24,
                         .reserved2 = 25,
                         .enableDataGuardAudio = 26,
                         .enableDataGuardVideo = 27,
                         .reserved3 = 28};
    conf.confServerType = 5;
    conf.isWebinar = 31;
    conf.role = 1;
    conf.recordAuthType = 32;
    conf.conferenceType = 33;
    conf.concurrentParticipants = 34;
    return conf;
}

TEST(ConferenceRecords, DetailHasEveryField) {
    UseTimeZone("UTC");
    // The record will only point to this array, to sub and to attendee, so they have to live until
    // the conversion is done.
    uint32_t points[] = {1, 3, 5};
    tagQvoSubCycleConfInfo sub{};
    CopyText(sub.subConfID, "sub");
    CopyText(sub.startTime, "2026-06-15 12:00:00");
    // Translated, not copied: the 2 arrives as 1.
    sub.confMediaType = 2;
    sub.isAutoRecord = 41;
    sub.recordAuthType = 42;
    sub.callInRestriction = 43;
    sub.allowGuestStartConf = 44;
    sub.joinBeforeHostTime = 45;
    tagQvoAttendeeInfo attendee{};
    CopyText(attendee.number, "number");
    CopyText(attendee.email, "email");
    CopyText(attendee.accountId, "account");
    CopyText(attendee.userUuid, "userUuid");
    CopyText(attendee.thirdAccount,
             std::string(128, 't'));  // one character too many for the application's field
    attendee.role = 1;

    tagQvoConfInfo info{};
    info.confListInfo = ListedConference();
    tagQvoCycleConfInfo& cycle = info.confListInfo.cycleConfInfo;
    // The same text as the start of the conference, so that the different treatment of the time
    // zone shows below.
    CopyText(cycle.startDate, "2026-06-15 12:00:00");
    cycle.cycleType = 51;
    cycle.interval = 52;
    cycle.numOfPoint = 3;
    cycle.points = points;
    cycle.preRemindDays = 53;
    info.confListInfo.numOfSubConf = 1;
    info.confListInfo.subConfInfo = &sub;
    info.numOfAttendee = 1;
    info.attendees = &attendee;

    const auto detail = ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo(info);
    const QVOSDK::tagConfBaseInfo& base = detail->baseInfo;
    // Thirteen texts go into one comparison. As they are different words, a swapped pair changes
    // the order.
    const std::string texts = std::string(base.confId) + " " + base.vmrConferenceId + " " + base.subject +
                              " " + base.chairmanPwd + " " + base.generalPwd + " " + base.confUuid + " " +
                              base.scheduserName + " " + base.chairJoinUri + " " + base.guestJoinUri + " " +
                              base.accessNum + " " + base.audienceJoinUri + " " + base.audiencePwd + " " +
                              detail->vmrId;
    EXPECT_EQ(
        texts,
        "id vmrConf subject chair general uuid olivia chairUri guestUri access audienceUri audience vmr");
    const int64_t numbers[] = {base.startTime,
                               base.utcEndTime,
                               base.mediaType,
                               base.role,
                               base.isWebinar,
                               base.confServerType,
                               base.confType,
                               base.conferenceType,
                               base.isExperienceConf,
                               base.concurrentParticipants,
                               base.defaultSummaryState,
                               base.autoPublishSummary,
                               base.autoMuteMode,
                               base.hardTerminalAutoMuteMode,
                               base.supportMultiShare,
                               base.enableDataGuardAudio,
                               base.enableDataGuardVideo};
    // The 5400 s are the hour and a half between start and end. Three values are translated:
    // mediaType 17 gives 0, isAutoMute 0 gives mode 2, and isHardTerminalAutoMute 23 gives mode 1.
    // The other numbers arrive as they were set.
    EXPECT_THAT(numbers, testing::ElementsAre(kJune, kJune + 5400, 0, 1, 31, 5, 2, 33, 18, 34, 20, 21, 2, 1,
                                              24, 26, 27));
    const int64_t details[] = {detail->size,
                               detail->isVmr,
                               detail->vmrIdType,
                               detail->callInRestriction,
                               detail->isAutoRecord,
                               detail->recordType,
                               detail->recordAuthType,
                               detail->isSendNotify,
                               detail->isSendSms,
                               detail->isSendCalendarNotify,
                               detail->isGuestFreePwd,
                               detail->confLen,
                               detail->isOpenWaitingRoom,
                               detail->allowGuestStartConf,
                               detail->forbiddenScreenShots,
                               detail->allowGuestStartConfTime};
    // The length of 90 is in minutes, from 12:00 to 13:30. isAutoRecord is worked out by the
    // conversion, as ListedConference sets no such member. joinBeforeHostTime 17 arrives under
    // another name, as allowGuestStartConfTime.
    EXPECT_THAT(details, testing::ElementsAre(1, 5, 2, 13, 1, 2, 32, 10, 11, 12, 9, 90, 15, 16, 19, 17));

    // Time zone 49 is 5:45 hours ahead, and 5 * 3600 + 45 * 60 = 20700. startDate takes this zone
    // into account, while plainStartDate, like startTime above, reads the same text without it.
    EXPECT_EQ(base.cycleConfInfo.startDate, kJune - 20700);
    EXPECT_EQ(base.cycleConfInfo.plainStartDate, kJune);
    EXPECT_EQ(base.cycleConfInfo.endDate, 0) << "a missing date must stay zero";
    EXPECT_STREQ(base.cycleConfInfo.points, "1,3,5");
    // Ends the test if the entry is missing, because the first element is read next.
    ASSERT_EQ(base.numOfSubConf, 1u);
    const QVOSDK::tagSubCycleConfParam& only = base.subConfInfo[0];
    const int64_t subNumbers[] = {only.startTime,         only.confMediaType,     only.isAutoRecord,
                                  only.recordAuthType,    only.callInRestriction, only.allowGuestStartConf,
                                  only.joinBeforeHostTime};
    EXPECT_THAT(subNumbers, testing::ElementsAre(kJune, 1, 41, 42, 43, 44, 45));

    ASSERT_EQ(detail->attendeeList.attendeeSize, 1u);
    const QVOSDK::tagAttendeeInfo& person = detail->attendeeList.attendees[0];
    EXPECT_EQ(std::string(person.number) + person.email + person.accountId + person.userUuid,
              "numberemailaccountuserUuid");
    EXPECT_EQ(person.role, 1u);
    // A text that does not fit is dropped as a whole, not cut to the 127 characters that would
    // fit.
    EXPECT_STREQ(person.thirdAccount, "");
}

/// The texts are in UTC: in Los Angeles, it is the evening before the clocks change. Read as local times,
/// they would be an hour closer together.
TEST(ConferenceRecords, DurationIsCorrectWhenTheClocksChange) {
    UseTimeZone("America/Los_Angeles");
    tagQvoConfInfo info{};
    CopyText(info.confListInfo.startTime, "2026-03-08 01:00");
    CopyText(info.confListInfo.endTime, "2026-03-08 04:00");
    // The clocks in Los Angeles jump from 02:00 to 03:00 that night, so 01:00 to 04:00 would be
    // 120 minutes in local time. In UTC it is 180.
    EXPECT_EQ(ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo(info)->confLen, 180u);
}

TEST(ConferenceRecords, ListKeepsItsDatesAndCanBeEmpty) {
    UseTimeZone("UTC");
    // The second conference is empty and still has to be counted.
    tagQvoConfListInfo conferences[] = {ListedConference(), {}};
    CopyText(conferences[0].cycleConfInfo.startDate, "2026-06-15 12:00:00");
    tagQvoConfList source{};
    // A count without a list has to give an empty result instead of a read through a null pointer.
    source.current_count = 2;
    EXPECT_EQ(ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(source)->confListSize, 0u);
    source.confListInfo = conferences;
    const auto list = ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(source);
    ASSERT_EQ(list->confListSize, 2u);
    EXPECT_STREQ(list->confListItem[0].confId, "id");
    // Unlike the detail, the list does not apply time zone 49: the date is not moved by 20700 s.
    EXPECT_EQ(list->confListItem[0].cycleConfInfo.startDate, kJune);

    // Sixty times "10" and 59 commas make 179 characters. The result is then empty, not the first
    // days that would fit.
    std::vector<uint32_t> days(60, 10);  // more than fit into the text
    conferences[0].cycleConfInfo.points = days.data();
    conferences[0].cycleConfInfo.numOfPoint = static_cast<uint32_t>(days.size());
    EXPECT_STREQ(
        ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(source)->confListItem[0].cycleConfInfo.points,
        "");
}

TEST(ConferenceRecords, RoomsAndBasicInformationAreConverted) {
    // The first room stays zero, for comparison with the second one.
    tagQvoSpecVmrInfo rooms[2] = {};
    CopyText(rooms[1].vmrId, "second");
    rooms[1].forbidGuestStartConf = 1;
    rooms[1].duration = 60;
    tagQvoVmrInfo own{};
    CopyText(own.vmrId, "own");
    // Without special rooms the set is empty. The vmrId of the record itself makes no entry.
    EXPECT_EQ(ConflogicDataConvert::ConfLogicToQvoSDKVmrInfoSet(own)->vmrSize, 0u);
    own.numOfSpecVmr = 2;
    own.specVmrInfo = rooms;
    const auto set = ConflogicDataConvert::ConfLogicToQvoSDKVmrInfoSet(own);
    ASSERT_EQ(set->vmrSize, 2u);
    EXPECT_STREQ(set->vmrs[1].vmrId, "second");
    EXPECT_EQ(set->vmrs[1].vmrType, 2u);
    // The meaning is turned round: forbidGuestStartConf 1 gives 0 here, and the untouched 0 of the
    // first room gives 1.
    EXPECT_EQ(set->vmrs[1].allowGuestStartConf, 0u);
    EXPECT_EQ(set->vmrs[0].allowGuestStartConf, 1u);
    EXPECT_EQ(set->vmrs[1].duration, 60u);

    tagQvoBasicConfInfo basic{};
    // In milliseconds. The 123 at the end is lost when the value becomes seconds, which leaves
    // kJune.
    basic.startTime = 1781524800123;
    // In minutes. The result is in seconds: 30 * 60 = 1800.
    basic.confLen = 30;
    CopyText(basic.pwdType, "no_pwd");
    QVOSDK::tagBasicConfInfo target{};
    ConflogicDataConvert::ConfLogicToQvoSDKBasicConfInfo(basic, target);
    EXPECT_EQ(target.startTime, kJune);
    EXPECT_EQ(target.confLen, 1800u);
    EXPECT_EQ(target.hasPwd, 0u);
}

}  // namespace
