/*
 * Holds the simulated conferences, their participants and the log of calls in process-wide
 * objects, each with its own mutex. An Access locks the world from its constructor to its
 * destructor. Its functions change a Meeting or Member at once and note that in one Change per
 * conference. The destructor hands these changes to the views, then forgets participants who are
 * gone, removes ended conferences and opens the next one of a series. Calls take another path:
 * NoteCall logs a call and uses up the first plan that fits it, without the world's lock.
 */
#include "sim/world_state.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <set>
#include <utility>

#include "bounded.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"

namespace sim {

namespace {

constexpr size_t kKeptCalls = 4096;
// Its count is in milliseconds, like the start and end times, so Create can add 3,600,000 to the
// start directly.
constexpr milliseconds kUsualLength = std::chrono::hours(1);

constexpr uint32_t kAudioMedia = 17;
constexpr uint32_t kVideoMedia = 19;
constexpr int32_t kStateCalled = 1;
constexpr int32_t kStateLeft = 3;
// A value of record.removeState. It equals kStateLeft only by number, which is a value of
// record.state.
constexpr uint32_t kRemoved = 3;
// The numbers of languages. The conference's own one is 1.
constexpr uint32_t kEnglish = 2;
constexpr uint32_t kFirstNamedLanguage = 17;

// The mutex guards all other fields. Each Meeting owns its members; the handle map here has plain
// pointers to them, so an entry must go before its Member is destroyed.
struct State {
    std::mutex mutex;
    std::map<std::string, std::unique_ptr<Meeting>, std::less<>> meetings;
    std::unordered_map<uint32_t, Member*> members;
    std::vector<PastMeeting> past;
    std::vector<View*> views;
    Network network;
    MediaEngine engineOfNewMeetings = MediaEngine::Nmx;
    std::string account = "+99100001";
    std::set<std::string> unreachable;
    // Both counters only grow, so ids made from them do not return when a conference is opened
    // again under the same id.
    uint32_t lastParticipantNumber = 0;
    uint32_t lastMeetingNumber = 0;
};

// The object is never deleted, so threads and static destructors that still run at exit can use
// it.
State& GetState() {
    static auto* state = new State;
    return *state;
}

// Has a mutex of its own, so a call can be noted by a thread that already holds the world's lock.
struct Calls {
    std::mutex mutex;
    std::deque<Call> calls;
    std::vector<std::pair<std::string, Fate>> planned;
};

Calls& GetCalls() {
    static auto* calls = new Calls;
    return *calls;
}

/// Forgets the member's handle, unless the user already uses it in another conference.
void ForgetHandle(const Member& member) {
    auto& members = GetState().members;
    const auto found = members.find(member.handle);
    if (found != members.end() && found->second == &member) members.erase(found);
}

// The size comes from the array's type, so the limit fits the field. A text that is too long is
// not cut off: strcpy_s treats it as an error.
template <size_t size>
void Fill(char (&field)[size], const std::string& text) {
    strcpy_s(field, size, text.c_str());
}

}  // namespace

// For someone who is gone, the answer depends on removeState: with 0 they stay on the members'
// list as absent, with kRemoved they are on no list, and ~Access then destroys the record.
Listing Member::ListedIn() const {
    switch (place) {
        case Place::Waiting:
            return Listing::Waiting;
        case Place::Early:
            return Listing::None;
        case Place::Called:
            return Listing::Members;
        case Place::Inside:
            return IsAudience() ? Listing::Audience : Listing::Members;
        case Place::Gone:
            break;
    }
    return record.removeState == kRemoved ? Listing::None : Listing::Members;
}

// Looking at the first entry is enough, because the map is ordered by handle and the user's
// handles (from 101) are below those of simulated participants (from 0x10000).
Member* Meeting::User() {
    const auto first = members.begin();
    return first != members.end() && first->second->isUser ? first->second.get() : nullptr;
}

// Skips hosts who are called, waiting or gone, so a conference can have a member with the host's
// role and still give null here.
Member* Meeting::Host() {
    for (const auto& [handle, member] : members) {
        if (member->place == Place::Inside && member->IsHost()) return member.get();
    }
    return nullptr;
}

Member* Meeting::Sharer() {
    for (const auto& [handle, member] : members) {
        if (member->record.isSharing) return member.get();
    }
    return nullptr;
}

// Both kinds of id share one map, so the second comparison checks the kind. The text r100001 given
// as a participant id finds an entry, but its participantId is p100001, and the result is null.
Member* Meeting::FindById(const ParticipantId& id) {
    const auto found = m_byId.find(id);
    return found != m_byId.end() && id == found->second->record.participantId ? found->second : nullptr;
}
Member* Meeting::FindById(const EngineId& id) {
    const auto found = m_byId.find(id);
    return found != m_byId.end() && id == found->second->record.rtcUserId ? found->second : nullptr;
}

Member* Meeting::FindByNumber(std::string_view number) {
    // Many participants have an empty third account, which must not match.
    if (number.empty()) return nullptr;
    for (const auto& [handle, member] : members) {
        if (number == member->record.number || number == member->record.thirdAccount) return member.get();
    }
    return nullptr;
}

// Counts either the audience or everyone else, never both. The default leaves out the audience.
uint32_t Meeting::CountInside(bool isAudience) const {
    return std::count_if(members.begin(), members.end(), [=](const auto& entry) {
        return entry.second->place == Place::Inside && entry.second->IsAudience() == isAudience;
    });
}

// Built only from the room and the participant, so the same text can be computed again for a
// comparison, for example signed:room-900000001_floor:r100001.
std::string MediaSignature(const Member& member) {
    return "signed:" + member.meeting->roomId + ":" + member.record.rtcUserId;
}

void AddView(View& view) {
    State& state = GetState();
    std::lock_guard lock(state.mutex);
    state.views.push_back(&view);
}

// ~Access and SetNetwork call the views under this same mutex, so getting it means that no such
// call is running. For the same reason a view that removes itself while being called would block
// forever.
void RemoveView(View& view) {
    State& state = GetState();
    std::lock_guard lock(state.mutex);
    std::erase(state.views, &view);
}

// The mutex is not recursive, and it is released only at the end of the destructor.
Access::Access() {
    GetState().mutex.lock();
}

Access::~Access() {
    State& state = GetState();
    // All views must be told before the next loop runs, because they compare shownIn with
    // ListedIn, and that loop makes the two equal and destroys members.
    for (const Change& change : m_changes) {
        for (View* view : state.views) view->OnChange(change);
    }
    for (const Change& change : m_changes) {
        for (Member* member : change.members) {
            member->m_isTouched = false;
            member->shownIn = member->ListedIn();
            // Only ever turned on, so it stays true after the audience has left.
            change.meeting.hasAudience |= member->shownIn == Listing::Audience;
            member->wasInside = member->place == Place::Inside;
            // This must come last for a member, since Forget destroys it.
            if (member->place == Place::Gone && member->shownIn == Listing::None) Forget(*member);
        }
        if (!change.isOver) continue;
        for (const auto& [handle, member] : change.meeting.members) ForgetHandle(*member);
        // Taking the node out of the map frees the id but keeps the conference alive until the end
        // of this pass. If it were still in the map, Create would return the ended conference to
        // OpenAgain. Create adds no Change, so the vector that this loop walks does not grow.
        const auto ended = state.meetings.extract(change.meeting.info.id);
        if (ended.mapped()->isReusable) OpenAgain(*ended.mapped());
    }
    state.mutex.unlock();
}

Meeting* Access::FindMeeting(std::string_view confId) {
    const auto found = GetState().meetings.find(confId);
    return found == GetState().meetings.end() ? nullptr : found->second.get();
}

Meeting* Access::FindRoom(std::string_view roomId) {
    for (const auto& [id, meeting] : GetState().meetings) {
        if (meeting->roomId == roomId) return meeting.get();
    }
    return nullptr;
}

Member* Access::FindMember(uint32_t handle) {
    const auto found = GetState().members.find(handle);
    return found == GetState().members.end() ? nullptr : found->second;
}

// A conference with the user inside wins over any other. Without one, the last in the order of ids
// that has the user as a member is returned, or null.
Meeting* Access::UsersMeeting() {
    Meeting* waitedFor = nullptr;
    for (const auto& [id, meeting] : GetState().meetings) {
        const Member* user = meeting->User();
        if (user && user->place == Place::Inside) return meeting.get();
        if (user) waitedFor = meeting.get();
    }
    return waitedFor;
}

// The pointers hold only as long as this Access exists, because an ended conference is destroyed
// with the lock's release.
std::vector<Meeting*> Access::Meetings() {
    std::vector<Meeting*> all;
    for (const auto& [id, meeting] : GetState().meetings) all.push_back(meeting.get());
    return all;
}

std::vector<PastMeeting>& Access::PastMeetings() {
    return GetState().past;
}

Network& Access::GetNetwork() {
    return GetState().network;
}

MediaEngine& Access::EngineOfNewMeetings() {
    return GetState().engineOfNewMeetings;
}

std::string& Access::Account() {
    return GetState().account;
}

// An address is reachable unless it was put into the set. An empty address never is.
bool Access::IsReachable(const std::string& address) {
    return !address.empty() && !GetState().unreachable.contains(address);
}

// Keeps one Change for each conference. A new one may move the vector's storage, so do not keep
// the returned reference over another call. Even without setting a flag, a call here makes the
// views hear of the conference.
Change& Access::ChangeOf(Meeting& meeting) {
    const auto found = std::find_if(m_changes.begin(), m_changes.end(),
                                    [&](const Change& change) { return &change.meeting == &meeting; });
    return found != m_changes.end() ? *found : m_changes.emplace_back(meeting);
}

// The flag keeps a member from being listed twice in a Change, however often it is touched.
// ~Access clears it for the next round.
void Access::Touch(Member& member) {
    if (std::exchange(member.m_isTouched, true)) return;
    ChangeOf(*member.meeting).members.push_back(&member);
}

void Access::Touch(Meeting& meeting) {
    ChangeOf(meeting).isStatusChanged = true;
}

// Create gives the next meeting the same id but a new uuid and a fresh status, so what was
// switched during the ended meeting does not carry over unless it is in info.
void Access::OpenAgain(const Meeting& ended) {
    Meeting& next = Create(ended.info);
    next.isReusable = true;
    next.roomId = "room-" + next.uuid + "_floor";  // the media servers make a new room for each conference
    next.booking = ended.booking;
    if (ended.booking) {  // a meeting room has no booking, and can be used at any time
        next.startTime = ended.startTime;
        // Takes the extension off again: a meeting planned for 60 minutes and extended by 15 ends
        // after 75, and the next one has 60.
        next.endTime = ended.endTime - ended.extendedBy;
        Fill(next.status.startTime, std::to_string(next.startTime));
        Fill(next.status.endTime, std::to_string(next.endTime));
    }
    next.cycle = ended.cycle;
    next.cyclePoints = ended.cyclePoints;
    next.occurrences = ended.occurrences;
}

/// Sets what all participants are told about the conference.
static void ShowInfo(tagCONFCTRL_S_CONF_STATUS& status, const ConferenceInfo& info) {
    Fill(status.confSubject, info.subject);
    Fill(status.scheduserName, info.organizer);
    Fill(status.chairmanPwd, info.hostPassword);
    // The members of a webinar have another password than its audience.
    Fill(status.generalPwd, info.isWebinar ? "member-" + info.id : info.password);
    // Outside a webinar both passwords are the same. In a webinar with the id 900000001, members
    // use member-900000001 and the audience uses info.password.
    Fill(status.audiencePwd, info.password);
    status.mediaType = info.isVideo ? kVideoMedia : kAudioMedia;
}

// Interpretation languages are numbered 2, 3, 4 in the order of the list. Named languages count
// from 17, except that English is always 2 and uses up no number: French, English, German become
// 17, 2, 18.
static void AddLanguages(Meeting& meeting, const ConferenceInfo& info) {
    const auto add = [&](const std::string& name, uint32_t language) {
        tagCONFCTRL_S_LANGUAGE& channel = meeting.channels.emplace_back();
        // The new entry is already counted, so the first channel is 1.
        channel.channel = meeting.channels.size();  // the channel's number is not the language's number
        channel.language = language;
        Fill(channel.name, name);
        Fill(channel.roomId, "room-" + info.id + "-" + std::to_string(language));
    };
    uint32_t next = kEnglish;
    for (const std::string& name : info.interpretation) add(name, next++);
    next = kFirstNamedLanguage;
    for (const std::string& name : info.languages) add(name, name == "English" ? kEnglish : next++);
}

void Access::ChangeInfo(Meeting& meeting, ConferenceInfo info) {
    // Only a changed setting overwrites the status, so a waiting room that was switched during the
    // conference stays as it is when, say, just the subject changes. This must come before Open,
    // whose calls of Enter read the status.
    if (info.hasWaitingRoom != meeting.info.hasWaitingRoom)
        meeting.status.isOpenWaitingRoom = info.hasWaitingRoom;
    ShowInfo(meeting.status, info);
    if (info.waitsForHost) {
        // An open conference stays open while someone other than the audience is inside. Otherwise
        // newcomers wait for the host again.
        meeting.isOpen &= meeting.CountInside() != 0;
    } else if (!meeting.isOpen) {
        Open(meeting);
    }
    // Moved last, since the steps above compare with the old info and read the new one.
    meeting.info = std::move(info);
    Touch(meeting);
}

Meeting& Access::Create(ConferenceInfo info) {
    State& state = GetState();
    const uint32_t number = ++state.lastMeetingNumber;
    // The first conference without an id of its own gets 900000001.
    if (info.id.empty()) info.id = std::to_string(900000000 + number);
    // Sharing over the engine is kept only with Nmx, whatever the caller asks for.
    info.sharesOverEngine &= info.engine == MediaEngine::Nmx;
    // Adds an empty entry if the id is new. It is filled below under the same lock, so no other
    // thread sees the null pointer.
    auto& meeting = state.meetings[info.id];
    if (meeting) return *meeting;  // a test may add the same conference twice

    meeting = std::make_unique<Meeting>();
    // The number makes the uuid differ between meetings that follow each other under one id.
    meeting->uuid = "uuid-" + info.id + "-" + std::to_string(number);
    meeting->roomId = "room-" + info.id + "_floor";
    meeting->startTime = VESK_GetSystemTime();
    meeting->endTime = meeting->startTime + kUsualLength.count();
    meeting->isOpen = !info.waitsForHost;
    meeting->isCall = info.isCallOfTwo;

    tagCONFCTRL_S_CONF_STATUS& status = meeting->status;
    Fill(status.confId, info.id);
    Fill(status.confUuid, meeting->uuid);
    Fill(status.startTime, std::to_string(meeting->startTime));
    Fill(status.endTime, std::to_string(meeting->endTime));
    const std::string end = info.id + "/random-" + meeting->uuid;
    Fill(status.guestJoinUri, "https://meeting.qvo.example/j/" + end);
    Fill(status.audienceJoinUri, "https://meeting.qvo.example/a/" + end);
    ShowInfo(status, info);
    status.isOpenWaitingRoom = info.hasWaitingRoom;
    status.showAudienceMode = info.isWebinar;
    status.audienceListLimit = info.limit;
    // These fields have one type, so a list of member pointers can set them all. Fields that
    // depend on info are set separately above.
    for (const auto field :
         {&tagCONFCTRL_S_CONF_STATUS::isSupportAiRecord, &tagCONFCTRL_S_CONF_STATUS::isSupportSubtitle,
          &tagCONFCTRL_S_CONF_STATUS::isSupportWatermark, &tagCONFCTRL_S_CONF_STATUS::isSupportSimuInterpret,
          &tagCONFCTRL_S_CONF_STATUS::nmxIsSupportSimuInterpret, &tagCONFCTRL_S_CONF_STATUS::isSupportCohost,
          &tagCONFCTRL_S_CONF_STATUS::supportLocalRecord, &tagCONFCTRL_S_CONF_STATUS::isSupportWaitingRoom,
          &tagCONFCTRL_S_CONF_STATUS::isSupportInviteShare, &tagCONFCTRL_S_CONF_STATUS::isSupportInviteMic,
          &tagCONFCTRL_S_CONF_STATUS::isSupportInviteCamera,
          &tagCONFCTRL_S_CONF_STATUS::supportAnnotationPermission,
          &tagCONFCTRL_S_CONF_STATUS::supportBreakoutConf, &tagCONFCTRL_S_CONF_STATUS::supportSummary,
          &tagCONFCTRL_S_CONF_STATUS::supportMultiShare, &tagCONFCTRL_S_CONF_STATUS::supportWebinarGallery,
          &tagCONFCTRL_S_CONF_STATUS::supportIntelligentVoiceAssistant,
          // What participants may do until the host forbids it.
          &tagCONFCTRL_S_CONF_STATUS::commercialStatus, &tagCONFCTRL_S_CONF_STATUS::isAllowUnmute,
          &tagCONFCTRL_S_CONF_STATUS::isAllowRename, &tagCONFCTRL_S_CONF_STATUS::enableAllowOpenCamera,
          &tagCONFCTRL_S_CONF_STATUS::isAllowOpenCamera, &tagCONFCTRL_S_CONF_STATUS::isAllowAudienceJoin,
          &tagCONFCTRL_S_CONF_STATUS::interruptSharePermission, &tagCONFCTRL_S_CONF_STATUS::chatPermission}) {
        status.*field = 1;
    }
    AddLanguages(*meeting, info);
    // Must follow AddLanguages, because the channels decide whether interpretation is on.
    status.isSimuInterpretOpened = status.nmxIsSimuInterpretOpened = !meeting->channels.empty();
    meeting->info = std::move(info);
    return *meeting;
}

// Only marks the conference as over and records it among the past ones. It stays in the map with
// its members until ~Access has told the views.
void Access::End(Meeting& meeting, uint32_t result, const std::string& reason) {
    // The mark is set before the breakout conferences are ended, so a second call, also one from
    // that recursion, adds no second past meeting.
    if (std::exchange(ChangeOf(meeting).isOver, true)) return;
    for (const tagCONFCTRL_S_BREAKOUT_SUBCONF& subConf : meeting.breakout.subConfs) {
        if (Meeting* conf = FindMeeting(subConf.breakoutConfId)) End(*conf, result, reason);
    }
    meeting.endResult = result;
    meeting.endReason = reason;
    PastMeeting past{.info = meeting.info,
                     .uuid = meeting.uuid,
                     .startTime = meeting.startTime,
                     .endTime = VESK_GetSystemTime(),
                     .people = {},
                     .isRecorded = meeting.status.cloudRecordOccurred != 0,
                     .mediaType = meeting.status.mediaType};
    // Includes absent participants whose records are still kept, but not those whom an earlier
    // Access has forgotten.
    for (const auto& [handle, member] : meeting.members) {
        past.people.push_back({.name = member->record.name, .number = member->record.number});
    }
    GetState().past.push_back(std::move(past));
}

// The counter is atomic, so this needs no Access. The first handle is 101, and handles must stay
// below kFirstParticipantHandle for Meeting::User to work.
uint32_t Access::NewUserHandle() {
    static std::atomic<uint32_t> last = 100;
    return ++last;
}

// The new member has the place Gone and is not touched, so the views hear nothing until Enter or
// Invite. The returned reference is owned by the meeting.
Member& Access::Arrive(Meeting& meeting, const Person& person, uint32_t userHandle) {
    State& state = GetState();
    const auto hasNotLeft = [](const auto& other) { return other.second->place != Place::Gone; };
    // With a third participant, it is not a call between two any more.
    if (std::ranges::count_if(meeting.members, hasNotLeft) >= 2) meeting.isCall = false;
    const uint32_t number = ++state.lastParticipantNumber;
    // The first participant gets the suffix 100001, hence the ids p100001 and r100001. A simulated
    // one gets the handle 65537, which is 0x10000 + 1.
    const std::string suffix = std::to_string(100000 + number);
    const uint32_t handle = userHandle ? userHandle : kFirstParticipantHandle + number;

    auto& place = meeting.members[handle];
    place = std::make_unique<Member>();
    Member& member = *place;
    member.meeting = &meeting;
    member.handle = handle;
    member.isUser = userHandle != 0;
    member.isHostByRight = person.role == Role::Host;
    // Above the range of 32 bits, so it must be kept in 64.
    member.userNo = 7000000000 + number;

    tagCONFCTRL_S_PARTICIPANT& record = member.record;
    Fill(record.participantId, "p" + suffix);
    Fill(record.rtcUserId, "r" + suffix);
    Fill(record.name, person.name);
    Fill(record.number, person.number.empty() ? "+98" + suffix : person.number);
    Fill(record.addTime, std::to_string(VESK_GetSystemTime()));
    Fill(record.clientCapabilities, person.capabilities);
    // For guests these three fields stay empty.
    if (!person.isGuest) {
        Fill(record.userUuid, "user" + suffix);
        Fill(record.accountId,
             "account" + std::string(record.number));  // a user has the same id on each computer
        Fill(record.orgId, "org1");
    }
    record.isSelf = member.isUser;
    record.isAnonymous = person.isGuest;
    record.role = static_cast<int32_t>(person.role);
    record.isMute = person.isMuted;
    record.cameraState = person.hasCameraOpen;
    record.clientDeviceType = person.deviceType;
    record.mediaType = meeting.status.mediaType;
    record.canBeSetAsAudience = meeting.info.isWebinar;

    // If the user's handle was in use in another conference, it now leads to this member.
    // ForgetHandle compares pointers so that the end of the older conference does not remove this
    // entry.
    state.members[handle] = &member;
    meeting.m_byId[record.participantId] = &member;
    meeting.m_byId[record.rtcUserId] = &member;
    return member;
}

Member& Access::Invite(Meeting& meeting, const Person& person) {
    Member& member = Arrive(meeting, person);
    // Whoever was called goes past the waiting room on Enter, but still waits while the conference
    // is not open.
    member.isAdmitted = true;
    member.place = Place::Called;
    member.record.state = kStateCalled;
    member.record.isRinging = 1;
    Touch(member);
    return member;
}

// Decides the place anew at each call. Being closed counts before the waiting room, so a
// participant may first be Early and, once Open calls this again, Waiting. To let someone in from
// the waiting room, set isAdmitted first; otherwise they stay there.
void Access::Enter(Member& member) {
    Meeting& meeting = *member.meeting;
    // A participant who was sent to the waiting room stays there until the host lets them in, even a host.
    const bool mustWait =
        member.place == Place::Waiting || (!member.isHostByRight && meeting.status.isOpenWaitingRoom);
    const bool isClosed = !meeting.isOpen || (member.IsAudience() && !meeting.status.isAllowAudienceJoin);
    if (!member.isHostByRight && isClosed) {
        member.place = Place::Early;
    } else if (!member.isAdmitted && mustWait) {
        member.place = Place::Waiting;
    } else {
        member.place = Place::Inside;
    }
    // Clears what an earlier call, departure or removal has left in the record.
    member.record.state = 0;
    member.record.removeState = 0;
    member.record.isRinging = 0;
    Touch(member);
    // A host by right opens the conference by arriving. Open sets isOpen first, so the calls of
    // Enter that it makes do not come back here.
    if (member.isHostByRight && !meeting.isOpen) Open(meeting);
}

void Access::Open(Meeting& meeting) {
    meeting.isOpen = true;
    ChangeOf(meeting).hasOpened = true;
    for (const auto& [handle, other] : meeting.members) {
        // The user is not moved along, but learns from hasOpened that joining is possible now. A
        // member of the audience stays Early if the audience may not join.
        if (other->place == Place::Early && !other->isUser) Enter(*other);
    }
}

void Access::Leave(Member& member, bool isRemoved) {
    LeaveToRejoin(member, isRemoved);
    // When either side hangs up, the call ends for both. The one who left is still in the members
    // here, so the past meeting names both.
    if (member.meeting->isCall) End(*member.meeting, 0, "hung up");
}

void Access::LeaveToRejoin(Member& member, bool isRemoved) {
    if (member.record.isSharing) StopShare(member);
    member.sharesSound = false;
    StopWhiteBoard(member);
    SetAnnotating(member, false);
    SetLocalRecording(member, 0);
    if (member.volume) SetSpeaking(member, 0);
    // Must be read before the place becomes Gone, which changes the answer.
    const bool isListed = member.ListedIn() == Listing::Members;
    // An attendee with an account who leaves from inside stays listed as absent. The user, guests,
    // the audience and people in the waiting room disappear.
    const bool staysListed = isListed && !isRemoved && !member.isUser && !member.record.isAnonymous;
    // A second call for a user who is already gone must not turn the permission to rejoin off
    // again.
    if (member.isUser && member.place != Place::Gone)
        member.meeting->mayUserRejoin = member.place == Place::Inside && !isRemoved;
    member.place = Place::Gone;
    if (member.isUser) {
        // Copied before the fields below are cleared, so a raised hand or the role of cohost is
        // still in the record for a rejoin.
        member.meeting->lastUser = member.record;
        member.meeting->wasUserSpeakable = member.isSpeakable;
    }
    member.isInRoom = false;
    member.record.isRinging = 0;
    member.record.state = kStateLeft;
    member.record.removeState = staysListed ? 0 : kRemoved;
    member.record.isHandup = member.record.isCohost = member.record.isBroadcasted = member.record.isRollCall =
        0;
    Touch(member);
}

// Other hosts who are inside become attendees but keep isHostByRight. The role of someone who is
// not inside stays as it was.
void Access::MakeHost(Member& member) {
    for (const auto& [handle, other] : member.meeting->members) {
        if (other.get() == &member || other->place != Place::Inside || !other->IsHost()) continue;
        other->record.role = static_cast<int32_t>(Role::Attendee);
        Touch(*other);
    }
    member.record.role = static_cast<int32_t>(Role::Host);
    member.record.isCohost = 0;
    member.isHostByRight = true;
    Touch(member);
}

// From 0 to 30 the handle goes to the front of the list, from 30 to 50 only the volume changes,
// and at 0 the handle is taken out. So a handle is in the list at most once.
void Access::SetSpeaking(Member& member, uint32_t volume) {
    if (member.volume == volume) return;
    auto& speaking = member.meeting->speaking;
    if (!member.volume) speaking.insert(speaking.begin(), member.handle);
    if (!volume) std::erase(speaking, member.handle);
    member.volume = volume;
    ChangeOf(*member.meeting).isSpeakerChanged = true;
}

void Access::MoveToWaitingRoom(Member& member) {
    if (member.record.isSharing) StopShare(member);
    member.sharesSound = false;
    StopWhiteBoard(member);
    SetAnnotating(member, false);
    SetLocalRecording(member, 0);
    SetSpeaking(member, 0);
    member.record.isBroadcasted = member.record.isBroadcastedAuxPic = member.record.isRollCall = 0;
    member.place = Place::Waiting;
    // Otherwise the next Enter would let the participant straight back in.
    member.isAdmitted = false;
    member.topics = 0;  // after the host has let the participant in, the client subscribes again
    Touch(member);
}

// Checks everything that can refuse before it stops the other share, so a refusal changes nothing.
// Someone who already shares gets true and keeps the share.
bool Access::PrepareShare(Member& member) {
    Meeting& meeting = *member.meeting;
    const bool isPrivileged = member.IsHost() || member.record.isCohost;
    if (member.place != Place::Inside || member.IsAudience()) return false;
    if (meeting.status.isShareLocked && !isPrivileged && !member.record.isInviteShare) return false;
    constexpr uint32_t kSeveralMayShare = 2;
    // Null when several may share, so nobody is interrupted then.
    Member* sharer = meeting.status.multiShareType == kSeveralMayShare ? nullptr : meeting.Sharer();
    if (sharer && sharer != &member) {
        if (!meeting.status.interruptSharePermission && !isPrivileged) return false;
        StopShare(*sharer);
    }
    return true;
}

bool Access::StartShare(Member& member) {
    if (!PrepareShare(member)) return false;
    member.record.isSharing = 1;
    Touch(member);
    return true;
}

/// Ends the share. A simulated participant also stops annotating. The user's library does that by itself.
void Access::StopShare(Member& member) {
    if (!member.isUser) SetAnnotating(member, false);
    member.record.isSharing = 0;
    Touch(member);
}

void Access::ShowWhiteBoard(Member& owner, uint32_t docId, uint32_t pageId) {
    WhiteBoard& board = owner.meeting->papers.board;
    // A new owner starts with a fresh board and a new start time. The same owner turning a page
    // keeps the start time.
    if (board.owner != owner.handle) board = {.owner = owner.handle, .startTime = VESK_GetSystemTime()};
    board.docId = docId;
    board.pageId = pageId;
    ChangeOf(*owner.meeting);
}

void Access::StopWhiteBoard(Member& owner) {
    if (owner.meeting->papers.board.owner != owner.handle) return;
    owner.meeting->papers.board = {};
    ChangeOf(*owner.meeting);
}

void Access::SetAnnotating(Member& member, bool isOn) {
    auto& annotators = member.meeting->papers.annotators;
    // Returns when nothing changes: insert reports false for a handle that is already there, and
    // erase gives 0 for one that is not.
    if (isOn ? !annotators.insert(member.handle).second : !annotators.erase(member.handle)) return;
    ChangeOf(*member.meeting);
}

void Access::SetLocalRecording(Member& member, uint32_t state) {
    Touch(member);
    if (std::exchange(member.record.localRecordState, state) == state) return;
    Meeting& meeting = *member.meeting;
    // Looks at all members again, as another may still record: when one of two stops, the
    // conference's flag stays on and its status is not touched.
    const bool isRecording = std::ranges::any_of(
        meeting.members, [](const auto& other) { return other.second->record.localRecordState != 0; });
    if (std::exchange(meeting.status.isLocalRecording, isRecording) != isRecording) Touch(meeting);
}

// The ids and the handle are read from the member, so the entry that owns it goes last. The
// reference must not be used after this.
void Access::Forget(Member& member) {
    Meeting& meeting = *member.meeting;
    meeting.m_byId.erase(member.record.participantId);
    meeting.m_byId.erase(member.record.rtcUserId);
    ForgetHandle(member);
    meeting.members.erase(member.handle);
}

// A plan may name an operation alone or with its first arguments. The added spaces make only whole
// words match: a plan for "Call 12" fits "Call 12 5" but not "Call 123". The earliest plan that
// fits is used once; without one, the default Fate means one prompt answer.
Fate NoteCall(Call&& call) {
    Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    Fate fate;
    std::string text = call.operation + ' ';
    for (const std::string& arg : call.args) text += arg + ' ';
    const auto planned = std::find_if(calls.planned.begin(), calls.planned.end(),
                                      [&](const auto& entry) { return text.starts_with(entry.first + ' '); });
    if (planned != calls.planned.end()) {
        fate = planned->second;
        calls.planned.erase(planned);
    }
    calls.calls.push_back(std::move(call));
    if (calls.calls.size() > kKeptCalls) calls.calls.pop_front();
    return fate;
}

void After(milliseconds delay, std::function<void()> work) {
    // Runs in the caller's thread, so work that makes an Access would block forever if the caller
    // still has one.
    if (delay <= milliseconds::zero()) return work();
    const VESK_TIMER timer = VESK_CreateRelTimerM(
        [](void* data) {
            // Takes over the function allocated below and frees it once it has run.
            const std::unique_ptr<std::function<void()>> held(static_cast<std::function<void()>*>(data));
            (*held)();
        },
        VESK_TIMER_SELF_FREE, "sim::After");
    VESK_StartRelTimer(timer, delay.count(), new std::function<void()>(std::move(work)));
}

// ---- What tests plan and read ----

namespace {

struct SharedManners {
    std::mutex mutex;
    Manners value;
};
SharedManners& TheManners() {
    static auto& manners = *new SharedManners;
    return manners;
}

}  // namespace

void World::SetManners(const Manners& manners) {
    SharedManners& shared = TheManners();
    std::lock_guard lock(shared.mutex);
    shared.value = manners;
}

// Returns a copy, so the lock is not held while the caller uses it.
Manners GetManners() {
    SharedManners& shared = TheManners();
    std::lock_guard lock(shared.mutex);
    return shared.value;
}

// Plans for the same operation add up and are used in the order in which they were made.
static void Plan(const std::string& operation, const Fate& fate) {
    Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    calls.planned.emplace_back(operation, fate);
}

void World::RefuseNext(const std::string& operation, int code) {
    Plan(operation, {.refusal = code});
}
void World::FailNext(const std::string& operation, uint32_t code) {
    Plan(operation, {.failure = code});
}
// The call itself goes through as usual; only its answer never comes.
void World::LoseNext(const std::string& operation) {
    Plan(operation, {.answers = 0});
}
void World::DelayNext(const std::string& operation, milliseconds delay) {
    Plan(operation, {.delay = delay});
}
void World::RepeatNext(const std::string& operation, milliseconds pause) {
    Plan(operation, {.answers = 2, .pause = pause});
}

void World::ForgetPlans() {
    // The word struct is needed because World::Calls hides the type's name in members of World.
    struct Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    calls.planned.clear();
}

// Gives copies, oldest first, of at most the last 4096 calls. An empty operation selects all of
// them.
std::vector<Call> World::Calls(std::string_view operation) const {
    struct Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    std::vector<Call> wanted;
    for (const Call& call : calls.calls) {
        if (operation.empty() || call.operation == operation) wanted.push_back(call);
    }
    return wanted;
}

// Searches from the newest call back. An empty operation is not a wildcard here, unlike in Calls.
std::optional<Call> World::LastCall(std::string_view operation) const {
    struct Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    const auto last = std::find_if(calls.calls.rbegin(), calls.calls.rend(),
                                   [&](const Call& call) { return call.operation == operation; });
    return last == calls.calls.rend() ? std::nullopt : std::optional(*last);
}

void World::ClearCalls() {
    struct Calls& calls = GetCalls();
    std::lock_guard lock(calls.mutex);
    // Plans that were not used yet stay; ForgetPlans removes those.
    calls.calls.clear();
}

void World::SetNetwork(const Network& network) {
    State& state = GetState();
    std::lock_guard lock(state.mutex);
    state.network = network;
    // The views are called at once under the lock, not through a Change, so they must not make an
    // Access here either.
    for (View* view : state.views) view->OnNetwork(network);
}

void World::SetReachable(const std::string& address, bool isReachable) {
    State& state = GetState();
    std::lock_guard lock(state.mutex);
    if (isReachable) {
        state.unreachable.erase(address);
    } else {
        state.unreachable.insert(address);
    }
}

// Takes the lock itself, so a thread that has an Access must use Access::GetNetwork instead.
Network World::GetNetwork() const {
    State& state = GetState();
    std::lock_guard lock(state.mutex);
    return state.network;
}

}  // namespace sim
