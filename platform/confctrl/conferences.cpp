// Conferences that the user creates, books, changes, cancels or asks about.

#include "confctrl/conferences.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <iomanip>
#include <sstream>

#include "confctrl/people.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_os_adapter/vesk.h"

namespace confctrl {

namespace {

using Settings = tagCONFCTRL_S_CONF_SETTINGS;

// The type is 64 bits wide because times here are milliseconds since 1970 and the products grow
// large. kLongestSeries alone is 36600 * 86,400,000 = 3,162,240,000,000, which does not fit 32
// bits.
constexpr uint64_t kMinute = 60000;  // milliseconds
constexpr uint64_t kDay = 24 * 60 * kMinute;
constexpr uint32_t kP2PCall = 1;
// Three bits each count as video, so any one of them is enough in Apply. A media type of 1 gives 1
// & 0x0E = 0, which is not video, while 3 gives 2, which is.
constexpr uint32_t kVideoBits = 0x0E;
constexpr uint32_t kAutoRecord = 2;
constexpr size_t kMaxOccurrences = 50;
// A series may name only days that never come, such as the 31st of every February. So the search for its
// days ends after this time.
constexpr uint64_t kLongestSeries = 100 * 366 * kDay;
// Compared with the number in cycleType. DaysOf tests only for kWeekly and kMonthly, so every
// other number is treated as daily.
enum CycleType { kDaily, kWeekly, kMonthly };

// PersonalRoom looks the room up by this id, and PutListInfo compares with it to mark the room in
// lists. Both must use the same constant, or the room would be created again and not be marked.
constexpr char kPersonalRoomId[] = "800100001";
constexpr char kPersonalVmrId[] = "vmr-800100001";

// Formats in UTC and drops the seconds: 90,061,000 ms is 90,061 s, which gives "1970-01-02 01:01".
// ParseTime reads this format back, so a time that passes through both keeps only its whole
// minutes.
std::string TimeText(uint64_t milliseconds) {
    const std::time_t seconds = static_cast<std::time_t>(milliseconds / 1000);
    std::tm utc{};
    gmtime_r(&seconds, &utc);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", &utc);
    return text;
}

/// Returns the present time if the text is not a time.
uint64_t ParseTime(const char* text) {
    // The longer format must be tried first. The shorter one would also accept "2024-05-01 09:30"
    // and lose the 09:30. Each try gets a new stream and a new date, so nothing is left over from
    // a failed one. A text with only a date means midnight.
    for (const char* format : {"%Y-%m-%d %H:%M", "%Y-%m-%d"}) {
        std::tm utc{};
        std::istringstream stream(text);
        // timegm reads the date as UTC, as TimeText writes it. With mktime the result would shift
        // by this computer's time zone.
        if (stream >> std::get_time(&utc, format)) return static_cast<uint64_t>(timegm(&utc)) * 1000;
    }
    return VESK_GetSystemTime();
}

// The digits are collected as text and not as a number, so leading zeros stay and the length is
// exactly the one asked for.
std::string RandomPassword(uint32_t length) {
    std::string digits;
    while (digits.size() < length) digits += static_cast<char>('0' + VESK_Random() % 10);
    return digits;
}

// Lays the settings over what `info` already holds. A limit of 0 or an empty password means "not
// given" and leaves the old value. That is the random password in CreateFrom and the present one
// in Modify.
void Apply(sim::ConferenceInfo& info, const Settings& settings) {
    info.subject = settings.subject;
    info.isVideo = (settings.mediaType & kVideoBits) != 0;
    info.hasWaitingRoom = settings.exConfigInfo.isOpenWaitingRoom;
    info.waitsForHost = !settings.exConfigInfo.allowGuestStartConf;
    if (settings.concurrentParticipants) info.limit = settings.concurrentParticipants;
    if (*settings.chairmanPwd) info.hostPassword = settings.chairmanPwd;
    if (*settings.generalPwd) info.password = settings.generalPwd;
    // This must stay last, because noPassword wins over a password in the same request. The host's
    // password is not affected.
    if (settings.noPassword) info.password.clear();
}

// Makes the conference that the create and book operations share. It has no schedule and no
// booking yet, so those that book must call StoreBooking and Schedule before they report it.
Meeting& CreateFrom(Access& world, const Settings& settings) {
    sim::ConferenceInfo info;
    info.password = RandomPassword(6);
    info.hostPassword = RandomPassword(8);
    info.engine = world.EngineOfNewMeetings();
    info.isInUsersList = true;
    // Apply must run after the random passwords are set, since it replaces them only where the
    // settings name others. It must also run before Create, which takes over `info`.
    Apply(info, settings);
    Meeting& conf = world.Create(std::move(info));
    conf.booker = world.Account();
    // Who may join is kept in the status and not in ConferenceInfo, so Apply cannot set it. Modify
    // has to repeat this step for the same reason.
    conf.status.allowJoinUserType = AllowedByRestriction(settings.exConfigInfo.callInRestriction);
    return conf;
}

// Reads the times, passwords and subject from the conference and not from the request, so the
// answer shows what was really stored, random passwords included. For booked and changed
// conferences, Schedule must have run before.
void PutResult(tagCONFCTRL_S_CREATE_CONF_RESULT& result, const Meeting& conf) {
    result.confRole = 1;
    Put(result.confId, conf.info.id);
    Put(result.chairmanPwd, conf.info.hostPassword);
    Put(result.generalPwd, conf.info.password);
    result.mediaType = conf.status.mediaType;
    result.confServerType = static_cast<int32_t>(conf.info.engine);
    Put(result.scheduserName, conf.info.organizer);
    Put(result.subject, conf.info.subject);
    Put(result.startTime, TimeText(conf.startTime));
    Put(result.endTime, TimeText(conf.endTime));
    Put(result.guestJoinUri, conf.status.guestJoinUri);
}

/// Sets when the conference takes place. Without a length, it lasts an hour.
void Schedule(Meeting& conf, const char* startTime, uint32_t minutes) {
    conf.startTime = ParseTime(startTime);
    // kMinute makes the product 64 bits wide, so a large number of minutes does not overflow. For
    // example, 0 minutes gives 60 * 60,000 = 3,600,000 ms, and 45 gives 2,700,000 ms.
    conf.endTime = conf.startTime + (minutes ? minutes : 60) * kMinute;
    // The new end replaces the old one together with any extension, so the count of the extension
    // starts again.
    conf.extendedBy = 0;
    // The status holds the times as decimal milliseconds, while lists and results hold them as
    // dates from TimeText. Both come from the same fields and must be written together.
    Put(conf.status.startTime, std::to_string(conf.startTime));
    Put(conf.status.endTime, std::to_string(conf.endTime));
}

/// How far a time zone is ahead of UTC, in milliseconds. `number` is that of the service's list. An empty
/// text and 0 stand for this computer's time zone.
int64_t OffsetOf(const char* number) {
    // Each row covers the numbers after the previous row's `last` up to its own, so the rows must
    // stay in ascending order. Zone 6 is not in a row of its own: the first row with 6 <= last is
    // {7, -420}, seven hours behind UTC. Zone 49 finds {49, 345}, which is 345 * 60,000 =
    // 20,700,000 ms.
    constexpr struct {
        int last;  ///< of successive time zones with the same offset
        int minutes;
    } kZones[] = {{1, -720},  {2, -660},  {3, -600},  {4, -540},  {5, -480},  {7, -420},  {11, -360},
                  {14, -300}, {17, -240}, {18, -180}, {19, -210}, {21, -180}, {22, -120}, {24, -60},
                  {26, 0},    {31, 60},   {37, 120},  {41, 180},  {42, 210},  {44, 240},  {45, 270},
                  {47, 300},  {48, 330},  {49, 345},  {52, 360},  {53, 390},  {55, 420},  {59, 480},
                  {62, 540},  {64, 570},  {69, 600},  {70, 660},  {72, 720},  {73, 780},  {74, 540},
                  {75, 0},    {76, 240},  {77, 720}};
    // atoi gives 0 for an empty text and for one that does not begin with a number, so both end up
    // with this computer's time zone.
    const int zone = std::atoi(number);
    const auto* found = std::find_if(std::begin(kZones), std::end(kZones),
                                     [=](const auto& zones) { return zone <= zones.last; });
    // The sign is turned because the table counts minutes ahead of UTC and VESK_GetTimezone counts
    // the other way. Numbers beyond the last row, such as 78, are taken as UTC.
    const int64_t minutes = zone <= 0 ? -VESK_GetTimezone() : found != std::end(kZones) ? found->minutes : 0;
    return minutes * static_cast<int64_t>(kMinute);
}

/// The days of a recurring conference: every `interval` days, weeks or months. `points` chooses days of the
/// week or month.
std::vector<uint64_t> DaysOf(const tagCONFCTRL_S_CYCLE_CONF_INFO& cycle,
                             const std::vector<uint32_t>& points) {
    std::vector<uint64_t> days;
    const uint64_t first = ParseTime(cycle.startDate);
    // If the end lies before the start, the loop below does not run and the series has no days. An
    // end that cannot be read becomes the present time through ParseTime.
    const uint64_t last = std::min(ParseTime(cycle.endDate), first + kLongestSeries);
    // An interval of 0 would divide by zero in the tests below, so it counts as 1.
    const uint32_t interval = std::max(cycle.interval, 1u);
    // With no points every day is chosen. A weekly series without points therefore takes place on
    // all seven days of each week that counts. Weekdays run from 0 for Sunday to 6, and days of
    // the month from 1 to 31.
    const auto isChosenDay = [&](int point) {
        return points.empty() || std::find(points.begin(), points.end(), point) != points.end();
    };
    const auto dateOf = [](uint64_t time) {
        const std::time_t seconds = static_cast<std::time_t>(time / 1000);
        std::tm date{};
        gmtime_r(&seconds, &date);
        return date;
    };
    const std::tm begin = dateOf(first);
    // Goes through the days one by one, with the last day included. UTC has no daylight saving
    // time, so a step of kDay always lands on the same time of the next day. The loop stops at the
    // end date or at kMaxOccurrences, whichever comes first.
    for (uint64_t day = first; day <= last && days.size() < kMaxOccurrences; day += kDay) {
        const std::tm date = dateOf(day);
        const uint64_t daysPassed = (day - first) / kDay;
        // Counts calendar months, also across the turn of the year: from November to the next
        // February it is 1 * 12 + 1 - 10 = 3. It is never negative, because `day` starts at
        // `first`.
        const int months = (date.tm_year - begin.tm_year) * 12 + date.tm_mon - begin.tm_mon;
        // Weeks are counted from the first day and not from a fixed weekday. With an interval of
        // 2, days 0 to 6 belong to week 0 and count, days 7 to 13 are skipped, and day 14 counts
        // again. A monthly series on the 31st skips the months that have no such day.
        const bool isConferenceDay =
            cycle.cycleType == kWeekly    ? daysPassed / 7 % interval == 0 && isChosenDay(date.tm_wday)
            : cycle.cycleType == kMonthly ? months % interval == 0 && isChosenDay(date.tm_mday)
                                          : daysPassed % interval == 0;
        if (isConferenceDay) days.push_back(day);
    }
    return days;
}

// Needs StoreBooking and Schedule to have run, since it reads the time zone from the booking and
// the start and length from the conference. It builds all occurrences anew, so earlier changes to
// single occurrences are lost.
void ScheduleSeries(Meeting& conf, const tagCONFCTRL_S_CYCLE_CONF_INFO& cycle,
                    const std::vector<uint32_t>& points) {
    conf.cycle = cycle;
    conf.cyclePoints = points;
    conf.occurrences.clear();
    conf.isReusable = true;
    // The days are those of the conference's time zone, and its start is in UTC.
    const int64_t offset = OffsetOf(conf.booking->settings.timeZone);
    // Finds the time of day in the conference's zone. A start at 20:00 UTC on 30 April, 8 hours
    // ahead, is 04:00 on 1 May there. A negative offset works too: the unsigned sum wraps round to
    // the right value as long as the start is later than the offset is long.
    const uint64_t timeOfDay = (conf.startTime + offset) % kDay;
    for (const uint64_t day : DaysOf(cycle, points)) {
        tagCONFCTRL_S_SUB_CYCLE_CONF_INFO& occurrence = conf.occurrences.emplace_back();
        // Cuts the day down to midnight, adds the local time of day and goes back to UTC. In the
        // example above, 1 May 00:00 + 4 h - 8 h is 20:00 on 30 April, the start that was booked.
        const uint64_t start = day / kDay * kDay + timeOfDay - offset;
        // The new entry is already counted, so the ids end in 1, 2, 3 and so on. ChangeOccurrence
        // finds an occurrence by this id.
        Put(occurrence.subConfID, conf.uuid + "-" + std::to_string(conf.occurrences.size()));
        occurrence.confMediaType = conf.status.mediaType;
        Put(occurrence.startTime, TimeText(start));
        // Every occurrence lasts as long as the conference itself, so a later change of the
        // conference's length reaches them only through another ScheduleSeries.
        Put(occurrence.endTime, TimeText(start + conf.endTime - conf.startTime));
        const Settings& settings = conf.booking->settings;
        occurrence.isAutoRecord = settings.recordType == kAutoRecord;
        occurrence.callInRestriction = settings.exConfigInfo.callInRestriction;
        occurrence.allowGuestStartConf = !conf.info.waitsForHost;
        occurrence.joinBeforeHostTime = settings.exConfigInfo.joinBeforeHostTime;
    }
}

template <class Entry>
Entry* NewArray(const std::vector<Entry>& entries) {
    // An empty list becomes a null pointer. Callers set the count beside it from the same vector,
    // so a reader sees 0 and null together.
    if (entries.empty()) return nullptr;
    Entry* array = sim::NewInner<Entry>(entries.size());
    std::copy(entries.begin(), entries.end(), array);
    return array;
}

// The stored cycle still has the `points` pointer of the request, which may refer to memory that
// is gone. So the pointer and its count are replaced with a new array made from our own copy in
// cyclePoints.
tagCONFCTRL_S_CYCLE_CONF_INFO CycleOf(const Meeting& conf) {
    tagCONFCTRL_S_CYCLE_CONF_INFO cycle = conf.cycle;
    cycle.numOfPoint = conf.cyclePoints.size();
    cycle.points = NewArray(conf.cyclePoints);
    return cycle;
}

// Fills the entry in two layers: first what was booked, if there is a booking, then the present
// state on top. Lists and oko_confctrl_get_conf_info both use it.
void PutListInfo(tagCONFCTRL_S_CONF_LIST_INFO& info, const Meeting& conf) {
    info.size = conf.info.limit;
    Put(info.confId, conf.info.id);
    Put(info.subject, conf.info.subject);
    Put(info.chairmanPwd, conf.info.hostPassword);
    Put(info.generalPwd, conf.info.password);
    Put(info.audiencePwd, conf.info.password);
    Put(info.startTime, TimeText(conf.startTime));
    Put(info.endTime, TimeText(conf.endTime));
    info.mediaType = conf.status.mediaType;
    Put(info.scheduserName, conf.info.organizer);
    Put(info.guestJoinUri, conf.status.guestJoinUri);
    Put(info.chairJoinUri, conf.status.guestJoinUri);
    Put(info.audienceJoinUri, conf.status.audienceJoinUri);
    Put(info.confUuid, conf.uuid);
    Put(info.vmrConferenceId, conf.info.id == kPersonalRoomId ? conf.info.id : "");
    if (conf.booking) {
        const Settings& settings = conf.booking->settings;
        info.role = 1;
        Put(info.timeZone, settings.timeZone);
        info.recordType = settings.recordType;
        info.vmrFlag = settings.vmrFlag;
        Put(info.vmrId, settings.vmrId);
        info.vmrIdType = settings.vmrIdType;
        // Copies the whole group first. The next lines then fill in the fields that the settings
        // keep outside this group, so they must follow the copy.
        info.exConfigInfo = settings.exConfigInfo;
        info.exConfigInfo.defaultSummaryState = settings.defaultSummaryState;
        info.exConfigInfo.autoPublishSummary = settings.autoPublishSummary;
        info.exConfigInfo.isAutoMute = settings.autoMuteMode == 1;
        info.exConfigInfo.isHardTerminalAutoMute = settings.hardTerminalAutoMuteMode == 1;
    }
    // These lines must come after the copy of the booked exConfigInfo, which would otherwise
    // overwrite the present state with the booked one.
    info.exConfigInfo.isOpenWaitingRoom = conf.status.isOpenWaitingRoom;
    info.exConfigInfo.callInRestriction = RestrictionOfAllowed(conf.status.allowJoinUserType);
    info.exConfigInfo.allowGuestStartConf = !conf.info.waitsForHost;
    // Joined with `|=` and not assigned, so screenshots are shown as forbidden if either the
    // booking or the present status says so.
    info.exConfigInfo.forbidScreenShots |= conf.status.forbiddenScreenShotsEnableType;
    info.confServerType = static_cast<int32_t>(conf.info.engine);
    info.isWebinar = conf.info.isWebinar;
    info.supportWaitingRoom = conf.status.isSupportWaitingRoom;
    info.concurrentParticipants = conf.info.limit;
    info.cycleConfInfo = CycleOf(conf);
    info.numOfSubConf = conf.occurrences.size();
    info.subConfInfo = NewArray(conf.occurrences);
    // Judged by the occurrences that are left. Once the last one is cancelled, the entry no longer
    // counts as a series.
    info.conferenceType = !conf.occurrences.empty();
}

tagCONFCTRL_S_ATTENDEE AsAttendee(const sim::Person& person) {
    tagCONFCTRL_S_ATTENDEE attendee{};
    Put(attendee.name, person.name);
    Put(attendee.number, person.number);
    attendee.role = person.role == sim::Role::Host;
    return attendee;
}

// Only the name and the number of a member are carried over. The role stays at the default of
// sim::Person.
std::vector<tagCONFCTRL_S_ATTENDEE> ParticipantsOf(const Meeting& conf) {
    std::vector<tagCONFCTRL_S_ATTENDEE> people;
    for (const auto& [handle, member] : conf.members) {
        people.push_back(AsAttendee({.name = member->record.name, .number = member->record.number}));
    }
    return people;
}

// A guest has no list at all. For others, a conference without a booker belongs to whoever is
// signed in, and one with a booker shows only under that account, so the list changes with the
// account.
bool IsInUsersList(Access& world, const Meeting& conf) {
    const std::string& user = world.Account();
    return conf.info.isInUsersList && user != sim::kGuest && (conf.booker.empty() || conf.booker == user);
}

/// The user may change only the conferences in the user's list. Returns null for all others.
Meeting* FindInUsersList(Access& world, const std::string& confId) {
    Meeting* conf = world.FindMeeting(confId);
    return conf && IsInUsersList(world, *conf) ? conf : nullptr;
}

// The event is raised even for no conferences, with counts of 0 and no array. With
// ListUpdate::Whole that is how a listener learns that its list is now empty.
void TellConferences(const std::vector<const Meeting*>& conferences, ListUpdate update) {
    tagCONFCTRL_S_CONF_LIST list{};
    list.total_count = list.current_count = conferences.size();
    list.update_type = static_cast<int32_t>(update);
    if (!conferences.empty())
        list.confListInfo = sim::NewInner<tagCONFCTRL_S_CONF_LIST_INFO>(conferences.size());
    for (size_t i = 0; i < conferences.size(); ++i) PutListInfo(list.confListInfo[i], *conferences[i]);
    Raise(MakeEvent<CONFCTRL_E_EVT_GET_CONF_LIST_RESULT>({0, 0}, list));
}

/// Cancels a conference that the user has booked. If it is running, it ends only with `endOnline`.
uint32_t Cancel(Access& world, const std::string& confId, bool endOnline) {
    Meeting* conf = FindInUsersList(world, confId);
    if (!conf) return sim::kNoSuchConference;
    // The event describes the conference, so it must be raised while the conference still exists.
    // World's End may leave nothing to read.
    TellConferenceList(*conf, ListUpdate::Removed);
    // From here on FindInUsersList no longer returns the conference, so cancelling it again gives
    // kNoSuchConference. If people are inside and `endOnline` is false, they stay in it although
    // it is off the list.
    conf->info.isInUsersList = conf->isReusable = false;
    if (endOnline || conf->CountInside() == 0) world.End(*conf);
    return 0;
}

/// The user's own meeting room. It is created when it is needed for the first time.
Meeting& PersonalRoom(Access& world) {
    // The lookup by id also finds the room after oko_confctrl_change_vmr_info, which changes the
    // subject and the passwords but not the id.
    if (Meeting* room = world.FindMeeting(kPersonalRoomId)) return *room;
    Meeting& room = world.Create({.id = kPersonalRoomId,
                                  .password = "246810",
                                  .hostPassword = "13579",
                                  .subject = "Personal room",
                                  .engine = world.EngineOfNewMeetings()});
    room.isReusable = true;
    return room;
}

std::vector<tagCONFCTRL_S_ATTENDEE> AttendeesOf(const Settings& settings) {
    // Copies the list out of the caller's memory. The operations call this in their lambda
    // captures, before they return, because a captured `info` copies only the pointer to the
    // attendees.
    return Entries(static_cast<const tagCONFCTRL_S_ATTENDEE*>(settings.attendees), settings.numOfAttendee);
}

/// Stores the booking, for later questions about the conference.
template <class Request>
void StoreBooking(Meeting& conf, const Request& request, const std::vector<tagCONFCTRL_S_ATTENDEE>& invited) {
    // Replaces any earlier booking completely, with its list of invited people. The pointer in the
    // settings is then cleared, as it refers to the caller's memory; `invited` holds the people
    // instead. isExperienceConf is copied into exConfigInfo because PutListInfo passes on that
    // group.
    conf.booking = {request, invited};
    conf.booking->settings.attendees = nullptr;
    conf.booking->settings.exConfigInfo.isExperienceConf = request.isExperienceConf;
}

std::vector<uint32_t> PointsOf(const tagCONFCTRL_S_CYCLE_CONF_INFO& cycle) {
    return Entries(static_cast<const uint32_t*>(cycle.points), cycle.numOfPoint);
}

}  // namespace

void TellConferenceList(Access& world) {
    std::vector<const Meeting*> conferences;
    for (const Meeting* conf : world.Meetings()) {
        if (IsInUsersList(world, *conf)) conferences.push_back(conf);
    }
    TellConferences(conferences, ListUpdate::Whole);
}

// Does not check whether the conference is in the user's list. In this file the callers have just
// booked it or found it with FindInUsersList.
void TellConferenceList(const Meeting& conf, ListUpdate update) {
    TellConferences({&conf}, update);
}

}  // namespace confctrl

using namespace confctrl;

// ---- Creating, booking, changing ----

int oko_confctrl_create_conf(const tagCONFCTRL_S_CREATE_CONF_INFO& info, uint32_t* confHandle) {
    // The handle is chosen before the request goes out, so the caller has it at once and can match
    // it with the event that comes later. `confHandle` may be null if the caller does not need it.
    const uint32_t handle = Access::NewUserHandle();
    if (confHandle) *confHandle = handle;
    return Request::OfUser("create_conf", info)
        .SendOutside([=, attendees = AttendeesOf(info)](Access& world, Request::Outcome outcome) {
            outcome.handle = handle;
            if (outcome.result) return outcome.Give<CONFCTRL_E_EVT_CREATE_CONF_RESULT>();
            Meeting& conf = CreateFrom(world, info);
            // CreateFrom marks every conference as listed. One that is created at once is not a
            // booking, so the mark is taken back and no list event is raised.
            conf.info.isInUsersList = false;
            conf.creatorHandle = handle;
            conf.isCall = info.callType == kP2PCall;
            for (const auto& attendee : attendees) {  // the user may be on the list, but joins separately
                if (std::string_view(attendee.number) != world.Account()) Invite(world, conf, attendee);
            }
            tagCONFCTRL_S_CREATE_CONF_RESULT result{};
            PutResult(result, conf);
            outcome.Give<CONFCTRL_E_EVT_CREATE_CONF_RESULT>(result, 0);
        });
}

int oko_confctrl_book_conf(const tagCONFCTRL_S_BOOK_CONF_INFO& info) {
    return Request::OfUser("book_conf", info)
        .AnswerUser<CONFCTRL_E_EVT_TRELLAN_BOOK_CONF_RESULT>(
            [=, invited = AttendeesOf(info)](Access& world, auto& result) {
                // The order matters: the booking and the times must be stored before PutResult and
                // TellConferenceList, which both read them from the conference.
                Meeting& conf = CreateFrom(world, info);
                StoreBooking(conf, info, invited);
                Schedule(conf, info.startTime, info.confLen);
                PutResult(result, conf);
                TellConferenceList(conf, ListUpdate::Changed);
                return 0u;
            });
}

int oko_confctrl_book_cycle_conf(const tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO& info) {
    return Request::OfUser("book_cycle_conf", info)
        .AnswerUser<CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT>(
            [=, points = PointsOf(info.cycleConfInfo), invited = AttendeesOf(info.bookBaseInfo)](
                Access& world, auto& result) {
                Meeting& conf = CreateFrom(world, info.bookBaseInfo);
                StoreBooking(conf, info.bookBaseInfo, invited);
                Schedule(conf, info.bookBaseInfo.startTime, info.bookBaseInfo.confLen);
                // Comes after StoreBooking, for the time zone, and after Schedule, for the start
                // and length. The result and the list event below each get arrays of their own
                // from NewArray.
                ScheduleSeries(conf, info.cycleConfInfo, points);
                PutResult(result, conf);
                result.cycleConfInfo = CycleOf(conf);
                result.numOfSubConf = conf.occurrences.size();
                result.subConfInfo = NewArray(conf.occurrences);
                TellConferenceList(conf, ListUpdate::Changed);
                return 0u;
            });
}

static uint32_t Modify(Access& world, const tagCONFCTRL_S_MODIFY_CONF_INFO& info,
                       const std::vector<tagCONFCTRL_S_ATTENDEE>& invited) {
    Meeting* conf = FindInUsersList(world, info.confId);
    if (!conf) return sim::kNoSuchConference;
    // Apply works on a copy, so empty passwords in the request keep the present ones, and
    // ChangeInfo receives the new information in one piece while the conference still holds the
    // old.
    sim::ConferenceInfo changed = conf->info;
    Apply(changed, info);
    conf->status.allowJoinUserType = AllowedByRestriction(info.exConfigInfo.callInRestriction);
    world.ChangeInfo(*conf, std::move(changed));
    StoreBooking(*conf, info, invited);
    Schedule(*conf, info.startTime, info.confLen);
    return 0;
}

int oko_confctrl_modify_conf(const tagCONFCTRL_S_MODIFY_CONF_INFO& info) {
    return Request::OfUser("modify_conf", info)
        .AnswerUser<CONFCTRL_E_EVT_MODIFY_CONF_RESULT>(
            [=, invited = AttendeesOf(info)](Access& world, auto& result) {
                if (const uint32_t code = Modify(world, info, invited)) return code;
                // The pointer needs no test, because Modify has just found the conference by the
                // same id.
                const Meeting& conf = *world.FindMeeting(info.confId);
                PutResult(result, conf);
                TellConferenceList(conf, ListUpdate::Changed);
                // All returns of a lambda without a stated return type must have the same type.
                // The codes are uint32_t, so a plain 0, which is an int, would not compile.
                return 0u;
            });
}

int oko_confctrl_modify_cycle_conf(const tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO& info) {
    return Request::OfUser("modify_cycle_conf", info)
        .AnswerUser<CONFCTRL_E_EVT_MODIFY_CYCLE_CONF_RESULT>(
            [=, points = PointsOf(info.cycleConfInfo), invited = AttendeesOf(info.modifyBaseInfo)](
                Access& world, auto&) {
                if (const uint32_t code = Modify(world, info.modifyBaseInfo, invited)) return code;
                Meeting& conf = *world.FindMeeting(info.modifyBaseInfo.confId);
                // The occurrences are numbered from 1 again. If the second of four was cancelled,
                // the ids ending in 1, 3 and 4 were left; afterwards the same number may stand for
                // another day.
                ScheduleSeries(conf, info.cycleConfInfo, points);
                TellConferenceList(conf, ListUpdate::Changed);
                return 0u;
            });
}

/// Changes one occurrence of a recurring conference.
template <uint32_t event, class Param, class Change>
static int ChangeOccurrence(std::string_view operation, const Param& param, Change change) {
    const Request request = Request::OfUser(operation, param);
    return request.AnswerUser<event>([=](Access& world, auto&) -> uint32_t {
        Meeting* conf = FindInUsersList(world, param.confId);
        if (!conf) return sim::kNoSuchConference;
        auto& all = conf->occurrences;
        // subConfID is a character array, so it is compared as a string_view. A plain comparison
        // would compare addresses. A wrong conference and a wrong occurrence give different codes,
        // and neither raises a list event.
        const auto found = std::find_if(all.begin(), all.end(), [&](const auto& occurrence) {
            return std::string_view(occurrence.subConfID) == param.subConfID;
        });
        if (found == all.end()) return sim::kNoSuchEntry;
        // `change` may erase the occurrence, which makes `found` invalid, so it must not be used
        // after this call.
        change(*conf, found);
        TellConferenceList(*conf, ListUpdate::Changed);
        return 0;
    });
}

int oko_confctrl_modify_sub_cycle_conf(const tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM& param) {
    return ChangeOccurrence<CONFCTRL_E_EVT_MODIFY_SUB_CYCLE_CONF_RESULT>(
        "modify_sub_cycle_conf", param, [=](Meeting&, auto occurrence) {
            occurrence->confMediaType = param.confMediaType;
            // The request gives the start in seconds of UTC and the length in minutes. A start of
            // 1714554000 with 45 minutes becomes "2024-05-01 09:00" to "2024-05-01 09:45". No time
            // zone offset is applied, unlike in ScheduleSeries. The start of the conference and
            // the other occurrences stay as they are.
            const uint64_t start = param.utcStartTime * 1000;
            Put(occurrence->startTime, TimeText(start));
            Put(occurrence->endTime, TimeText(start + param.confLen * kMinute));
            occurrence->isAutoRecord = param.isAutoRecord;
            occurrence->recordAuthType = param.recordAuthType;
            occurrence->callInRestriction = param.callInRestriction;
            occurrence->allowGuestStartConf = param.allowGuestStartConf;
            occurrence->joinBeforeHostTime = param.allowGuestStartConfTime;
        });
}

int oko_confctrl_cancel_sub_cycle_conf(const tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM& param) {
    // The other occurrences keep their ids, so a gap remains in the numbers. The conference itself
    // stays in the list even without occurrences.
    return ChangeOccurrence<CONFCTRL_E_EVT_CANCEL_SUB_CYCLE_CONF_RESULT>(
        "cancel_sub_cycle_conf", param,
        [](Meeting& conf, auto occurrence) { conf.occurrences.erase(occurrence); });
}

int oko_confctrl_cancel_cycle_conf(const tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM& param) {
    return Request::OfUser("cancel_cycle_conf", param)
        .AnswerUser<CONFCTRL_E_EVT_CANCEL_CYCLE_CONF_RESULT>(
            [=](Access& world, auto&) { return Cancel(world, param.confId, param.endOnlineConf); });
}

int oko_confctrl_delete_conf(const char* confId, uint32_t endOnlineConf) {
    return Request::OfUser("delete_conf", confId, endOnlineConf)
        .SendOutside([=, id = std::string(confId ? confId : "")](Access& world, Request::Outcome outcome) {
            // Cancels only if the request itself succeeded, and keeps the code of Cancel as the
            // outcome. The event is built by hand because its data repeats the id and the code,
            // also when the request fails.
            if (!outcome.result) outcome.result = Cancel(world, id, endOnlineConf);
            tagCONFCTRL_S_DELETE_CONF_RESULT result{{}, outcome.result};
            Put(result.confId, id);
            outcome.Give<CONFCTRL_E_EVT_DELETE_CONF_RESULT>(result, 0);
        });
}

// ---- The user's own meeting room ----

int oko_confctrl_get_vmr_list(const tagCONFCTRL_S_SERVER_INFO& server) {
    return Request::OfUser("get_vmr_list", server)
        .AnswerUser<CONFCTRL_E_EVT_GET_VMR_LIST_RESULT>([](Access& world, auto& list) {
            const Meeting& room = PersonalRoom(world);
            Put(list.vmrName, room.info.subject);
            Put(list.vmrId, kPersonalVmrId);
            Put(list.confId, room.info.id);
            Put(list.chairmanPwd, room.info.hostPassword);
            Put(list.generalPwd, room.info.password);
            Put(list.chairJoinUri, room.status.guestJoinUri);
            Put(list.guestJoinUri, room.status.guestJoinUri);
            list.forbidGuestStartConf = room.info.waitsForHost;
            return 0u;
        });
}

int oko_confctrl_change_vmr_info(const tagCONFCTRL_S_CHANGE_VMR_INFO& info) {
    return Request::OfUser("change_vmr_info", info)
        .AnswerUser<CONFCTRL_E_EVT_CHANGE_VMR_INFO_RESULT>([=](Access& world, auto&) {
            Meeting& room = PersonalRoom(world);
            // A wrong id changes nothing in the room, though the room may just have been created
            // by the line above.
            if (std::string_view(kPersonalVmrId) != info.vmrId) return sim::kNoSuchEntry;
            sim::ConferenceInfo changed = room.info;
            // Unlike in Apply, empty texts are stored as they are, so an empty password here
            // removes the old one.
            changed.subject = info.vmrName;
            changed.hostPassword = info.chairmanPwd;
            changed.password = info.generalPwd;
            world.ChangeInfo(room, std::move(changed));
            return uint32_t{0};
        });
}

// ---- Queries ----

int oko_confctrl_get_conf_info(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& param) {
    return Request::OfUser("get_conf_info", param)
        .AnswerUser<CONFCTRL_E_EVT_GET_CONF_INFO_RESULT>(
            [=](Access& world, auto& info) {
                const Meeting* conf = world.FindMeeting(param.confId);
                if (!conf) return sim::kNoSuchConference;
                PutListInfo(info, *conf);
                // A booked conference answers with the people who were invited, even while others
                // are inside. One without a booking answers with those who are in it now.
                const auto attendees = conf->booking ? conf->booking->invited : ParticipantsOf(*conf);
                info.numOfAttendee = attendees.size();
                info.attendees = NewArray(attendees);
                return uint32_t{0};
            },
            param.askedBy);
}

int oko_confctrl_query_basic_conf_info(const char* confId, const char* random) {
    const std::string id = confId ? confId : "";
    return Request::OfUser("query_basic_conf_info", confId, random)
        .AnswerUser<CONFCTRL_E_EVT_LOGINED_GET_CONF_RESULT>(
            [=, random = std::string(random)](Access& world, auto& info) {
                const Meeting* conf = world.FindMeeting(id);
                if (!conf) return sim::kNoSuchConference;
                // Handed back with the answer, so that the asker can tell which question it
                // belongs to.
                Put(info.random, random);
                Put(info.confId, id);
                Put(info.confPwd, conf->info.password);
                Put(info.pwdType, conf->info.password.empty() ? "NOPASS" : "PASSWORD");
                Put(info.scheduserName, conf->info.organizer);
                Put(info.guestJoinUri, conf->status.guestJoinUri);
                info.mediaType = conf->status.mediaType;
                Put(info.subject, conf->info.subject);
                // This answer holds the start as milliseconds, where the lists hold a text. The
                // length is in whole minutes: 5,400,000 ms gives 90.
                info.startTime = conf->startTime;
                info.confLen = static_cast<uint32_t>((conf->endTime - conf->startTime) / kMinute);
                return uint32_t{0};
            });
}

int oko_confctrl_query_history_conflist(uint64_t beginTime, uint64_t endTime) {
    return Request::OfUser("query_history_conflist", beginTime, endTime)
        .AnswerUser<CONFCTRL_E_EVT_QUERY_HISTORY_CONFLIST_RESULT>([=](Access& world, auto& list) {
            std::vector<tagCONFCTRL_S_HISTORY_CONF_INFO> conferences;
            for (const sim::PastMeeting& past : world.PastMeetings()) {
                // Only the start decides, and both limits are included. A meeting that began
                // before `beginTime` is left out even if it ended after it. The limits are in
                // milliseconds, like the stored times.
                if (past.startTime < beginTime || past.startTime > endTime) continue;
                tagCONFCTRL_S_HISTORY_CONF_INFO& info = conferences.emplace_back();
                Put(info.confId, past.info.id);
                Put(info.confUuid, past.uuid);
                Put(info.subject, past.info.subject);
                Put(info.startTime, TimeText(past.startTime));
                Put(info.endTime, TimeText(past.endTime));
                Put(info.scheduserName, past.info.organizer);
                info.mediaType = past.mediaType;
                info.isHasCloudRecordFile = past.isRecorded;
            }
            list.numOfConf = conferences.size();
            list.confInfo = NewArray(conferences);
            return 0u;
        });
}

/// Asks about a conference that has ended.
template <uint32_t event, class Fill>
static int QueryPast(std::string_view operation, const char* confUuid, Fill fill) {
    // Finds the ended meeting and leaves the answer to `fill`, which returns the result code. The
    // id is copied into a string, since the request is answered when the caller's text may be
    // gone. A null id becomes an empty one.
    return Request::OfUser(operation, confUuid)
        .AnswerUser<event>([=, uuid = std::string(confUuid ? confUuid : "")](Access& world, auto& answer) {
            const auto& all = world.PastMeetings();
            const auto past = std::find_if(all.begin(), all.end(),
                                           [&](const auto& meeting) { return meeting.uuid == uuid; });
            if (past == all.end()) return sim::kNoSuchConference;
            return fill(*past, answer);
        });
}

int oko_confctrl_query_history_conf_attendee(const char* confUuid) {
    return QueryPast<CONFCTRL_E_EVT_HISTORY_CONF_ATTENDEE_RESULT>(
        "query_history_conf_attendee", confUuid, [](const sim::PastMeeting& past, auto& answer) {
            std::vector<tagCONFCTRL_S_ATTENDEE> attendees;
            for (const sim::Person& person : past.people) attendees.push_back(AsAttendee(person));
            answer.numOfAttendee = attendees.size();
            answer.attendees = NewArray(attendees);
            return uint32_t{0};
        });
}

int oko_confctrl_query_history_conf_record_file(const char* confUuid) {
    return QueryPast<CONFCTRL_E_EVT_HISTORY_RECORD_FILE_RESULT>(
        "query_history_conf_record_file", confUuid, [](const sim::PastMeeting& past, std::string& url) {
            // Without a recording the code says so and `url` is not touched.
            if (!past.isRecorded) return sim::kNoSuchEntry;
            url = "https://meeting.qvo.example/records/" + past.uuid;
            return uint32_t{0};
        });
}

int oko_confctrl_query_vote_nonce(const char* confUuid) {
    return Request::OfUser("query_vote_nonce", confUuid)
        .AnswerUser<CONFCTRL_E_EVT_CONFERENCE_QUERY_NONCE_BY_TYPE_RESULT>(
            [uuid = std::string(confUuid ? confUuid : "")](Access& world, auto& nonce) {
                // Looks only at the meeting the user is in now. The id of any other conference,
                // running or past, gives kNoSuchConference.
                const Meeting* conf = world.UsersMeeting();
                if (!conf || conf->uuid != uuid) return sim::kNoSuchConference;
                VESK_Gen_Sequence(nonce.nonce, 33);
                return uint32_t{0};
            });
}

/// Names the service of the country that the user asks about.
template <uint32_t event>
static int QueryRegion(std::string_view operation, const tagCONFCTRL_S_REGION_CONTROL_PARAM& param) {
    // Both public functions below share this and differ only in the event and the name of the
    // operation. The answer is built from the request alone, without the state of any conference.
    return Request::OfUser(operation, param)
        .AnswerUser<event>(
            [=](Access&, auto& info) {
                Put(info.regionUrl, "https://" + std::string(param.countryCode) + ".qvo.example");
                Put(info.countryCode, param.countryCode);
                Put(info.regionText, param.regionText);
                return 0u;
            },
            param.queryType);
}
int oko_conctrl_query_region_control_info(const tagCONFCTRL_S_REGION_CONTROL_PARAM& param) {
    return QueryRegion<CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_RESULT>("query_region_control_info", param);
}
int oko_conctrl_query_region_control_info_ex(const tagCONFCTRL_S_REGION_CONTROL_PARAM& param) {
    return QueryRegion<CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_EX_RESULT>("query_region_control_info_ex",
                                                                           param);
}
