/*
 * Turns the state of the simulated world into what one engine's user experiences in a media room.
 * Join leads after a delay to Enter, which sets up the stay and starts the pulses; Clear ends the
 * stay when the user leaves or is removed. In between, OnChange and OnNetwork compare the world
 * with what was last reported and tell the listener the differences, while the pulses report
 * snapshots from Look. The world's lock guards this shared state. Tell posts its calls to the
 * engine's thread, so the listener does not run under that lock.
 */
#include "media/room.h"

#include <algorithm>
#include <iterator>
#include <utility>

using sim::Access;
using sim::Meeting;
using sim::Member;

namespace media {
namespace {

using namespace std::chrono_literals;

// Error codes of the media servers.
constexpr uint32_t kNoSuchRoom = 90000012;
constexpr uint32_t kBadSignature = 90000013;
constexpr uint32_t kAlreadyInside = 90000051;

constexpr char kActiveSpeaker[] = "0";
constexpr uint32_t kShareLines = 1080;
constexpr uint32_t kShareFrameRate = 5;

Person PersonOf(const Member& member) {
    return {EngineId(member.record.rtcUserId), member.userNo};
}

bool IsParticipantInside(const Member& member) {
    return !member.isUser && member.place == sim::Place::Inside;
}

bool HasOpenCamera(const Member& member) {
    return IsParticipantInside(member) && member.record.cameraState != 0;
}

// For kActiveSpeaker this is the first speaker with an open camera, or else the first member with
// one, so there is a picture even in silence. Null if there is none. For other ids the camera is
// not checked here, but in Pictures.
const Member* Find(Meeting& meeting, const EngineId& userId) {
    if (userId != kActiveSpeaker) return meeting.FindById(userId);
    for (const uint32_t handle : meeting.speaking) {
        if (HasOpenCamera(*meeting.members.at(handle))) return meeting.members.at(handle).get();
    }
    const auto firstVisible =
        std::ranges::find_if(meeting.members, [](auto& entry) { return HasOpenCamera(*entry.second); });
    return firstVisible == meeting.members.end() ? nullptr : firstVisible->second.get();
}

/// If the streams need more than the network's bandwidth, each of them loses the same part.
NetworkQuality LimitToBandwidth(const sim::Network& network, std::vector<Stream>& pictures) {
    // Starting with the sound also keeps the divisor below above zero when there are no pictures.
    uint32_t needed = kSoundBitRate;
    for (const Stream& picture : pictures) needed += picture.BitRate();
    // A bandwidth of 0 means no limit. Example: a 1280x720 picture at 15 frames needs 987 + 64 =
    // 1051 kbit/s. If 500 are available, the excess is 551, the loss 52 per cent, and the frame
    // rate falls to 7.
    const uint32_t excess = network.bandwidth && needed > network.bandwidth ? needed - network.bandwidth : 0;
    // The larger of the two losses counts, not their sum.
    const uint32_t loss = std::min(100u, std::max(excess * 100 / needed, network.lossPercent));
    for (Stream& picture : pictures) picture.frameRate = picture.frameRate * (100 - loss) / 100;
    return {loss, static_cast<uint32_t>(network.delay.count()),
            static_cast<uint32_t>(network.jitter.count())};
}

}  // namespace

Meeting* FindRoom(Access& world, const std::string& roomId) {
    if (Meeting* meeting = world.FindRoom(roomId)) return meeting;
    // The id is not that of a conference's own room, but it may belong to one of the language
    // channels, which leads to the same meeting.
    for (Meeting* meeting : world.Meetings()) {
        const auto isRoom = [&](const auto& channel) { return channel.roomId == roomId; };
        if (std::ranges::any_of(meeting->channels, isRoom)) return meeting;
    }
    return nullptr;
}

uint32_t LinesOf(uint32_t level) {
    constexpr uint32_t kLines[] = {90, 180, 360, 720, 1080};
    // Levels above 4 are treated as 4.
    return kLines[std::min<size_t>(level, std::size(kLines) - 1)];
}

uint32_t Stream::BitRate() const {
    constexpr uint64_t kPixelsPerBit = 14;
    return static_cast<uint32_t>(uint64_t{width} * height * frameRate / kPixelsPerBit / 1000);
}

uint32_t NetworkQuality::Quality() const {
    constexpr NetworkQuality kQualityLimits[] = {
        {0, 100, 50}, {5, 300, 100}, {10, 500, 200}, {30, 1000, 400}};
    const auto isWorse = [this](const NetworkQuality& limit) {
        return packetLoss > limit.packetLoss || delay > limit.delay || jitter > limit.jitter;
    };
    // The limits rise in every column, so the number of exceeded rows gives the grade. A loss of
    // 7, a delay of 120 and a jitter of 20 exceed the first two rows and give 3. One bad value is
    // enough to exceed a row.
    return 1 + static_cast<uint32_t>(std::ranges::count_if(kQualityLimits, isWorse));
}

Room::Room(sim::MediaEngine engine, RoomListener& listener, sim::EventThread& thread)
    : m_engine(engine),
      m_listener(listener),
      m_thread(thread),
      m_volumes(thread, [this] { Report(&RoomListener::OnVolumes); }),
      m_measurements(thread, [this] { Report(&RoomListener::OnMeasured); }),
      m_packetCounts(thread, [this] {
          if (const RoomMedia flow = Look(); !flow.roomId.empty())
              m_listener.OnPackets(flow.roomId, CountPackets());
      }) {
    // Comes last, because OnChange and OnNetwork use the members built above.
    sim::AddView(*this);
}

Room::~Room() {
    sim::RemoveView(*this);
    const Access world;
    // Delayed tasks hold these two weakly and test them under the world's lock. Releasing them
    // under the same lock means that a task has either finished its work or finds its pointer
    // expired and leaves the room alone.
    m_attempts.reset();
    m_life.reset();
}

// ---- Joining and leaving ----

void Room::Join(const JoinRequest& request, const sim::Fate& fate) {
    std::weak_ptr<char> attempt;
    {
        Access world;
        if (!world.GetNetwork().isMediaUp) return;  // the request gets lost
        attempt = m_attempts;
    }
    for (uint32_t i = 0; i < fate.answers; ++i) {
        // Only the first answer can turn into kAlreadyInside. A repeated one would find the room
        // in m_inside just because the first succeeded, so it passes through Enter again instead.
        sim::After(fate.delay, [this, attempt, request, failure = fate.failure, isRepeated = i > 0] {
            Access world;
            // Clear has replaced m_attempts, so this join was given up. The test needs the lock
            // taken above.
            if (attempt.expired()) return;
            const bool isAlreadyInRoom = !isRepeated && m_inside.contains(request.roomId);
            Enter(world, request, failure ? failure : isAlreadyInRoom ? kAlreadyInside : 0);
        });
    }
}

void Room::Enter(Access& world, const JoinRequest& request, uint32_t failure) {
    Meeting* meeting = FindRoom(world, request.roomId);
    Member* user = meeting && meeting->info.engine == m_engine ? meeting->User() : nullptr;
    // The signature can only be computed once a user is known to exist, so that test comes later.
    // A conference of another engine counts as no room at all.
    const uint32_t error = failure                                           ? failure
                           : !user                                           ? kNoSuchRoom
                           : sim::MediaSignature(*user) != request.signature ? kBadSignature
                                                                             : 0;
    if (error) return Tell(&RoomListener::OnRefused, request, error);
    m_inside.insert(request.roomId);
    Tell(&RoomListener::OnJoined, request, PersonOf(*user));
    Tell(&RoomListener::OnConnection, request.roomId, true);
    // For the room of a language this is the end: it is noted in m_inside, but m_id, the pulses
    // and the reports below belong to the conference's own room.
    if (meeting->roomId != request.roomId) return;

    user->isInRoom = true;
    user->roomLossReason = 0;
    user->isConnectionFailed = false;
    m_id = request.roomId;
    m_mediaServer = request.mediaServer;
    m_isConnected = true;
    m_hasFailed = false;
    // From here on, IsOver is true for flows that Look returned earlier.
    ++m_stay;
    m_arrived.clear();
    m_volumes.Start(m_volumeInterval);
    m_measurements.Start(2s);
    m_packetCounts.Start(5s);
    // ReportParticipants covers only members in a change, so those who are already inside are
    // announced here.
    for (const auto& [handle, member] : meeting->members) {
        if (IsParticipantInside(*member)) Tell(&RoomListener::OnPerson, m_id, PersonOf(*member));
    }
    TellFloor(*meeting);
    TellOwnVoice(user);
    // Relies on m_isConnected, set above. Otherwise TellShares would return early and leave out
    // shared sound.
    TellAllShares(*meeting);
    TellFirstPictures(*meeting);
}

void Room::SwitchTo(const std::string& mediaServer) {
    const Access world;
    m_mediaServer = mediaServer;
}
std::string Room::MediaServer() {
    const Access world;
    return m_mediaServer;
}

bool Room::IsFlowing(Access& world) const {
    const sim::Network& network = world.GetNetwork();
    return network.isMediaUp && !m_hasFailed && (network.isUdpOpen || own.usesTcp) &&
           world.IsReachable(m_mediaServer);
}

std::string Room::Leave() {
    Access world;
    Meeting* meeting = m_id.empty() ? nullptr : world.FindRoom(m_id);
    if (Member* user = meeting ? meeting->User() : nullptr) user->isInRoom = false;
    // A call outside of a room must not start a new leaving time.
    if (!m_id.empty())
        m_leavesUntil = VESK_GetSysRunTimeEx() + static_cast<uint64_t>(sim::GetManners().leavingTime.count());
    return Clear();
}

void Room::AfterLeaving(std::function<void()> tell) {
    std::weak_ptr<char> life;
    {
        const Access world;
        // Not m_attempts, which Clear replaces: the call must survive leaving and be dropped only
        // with the room itself.
        life = m_life;
    }
    sim::After(sim::GetManners().leavingTime, [this, life, tell = std::move(tell)] {
        const Access world;
        if (!life.expired()) m_thread.Post(tell);
    });
}

bool Room::IsLeaving() const {
    return VESK_GetSysRunTimeEx() < m_leavesUntil;
}

void Room::LeaveLanguage(const std::string& roomId) {
    const Access world;
    // Otherwise a new join of this language would be refused with kAlreadyInside. The conference's
    // own room is not affected.
    m_inside.erase(roomId);
}

/// Leaves all rooms. The world must be locked. Returns the id of the conference's own room.
std::string Room::Clear() {
    ++m_stay;
    // A beat that is already due may still come. It then gets a flow without a room id from Look
    // and reports nothing.
    for (Pulse* pulse : {&m_volumes, &m_measurements, &m_packetCounts}) pulse->Stop();
    // Running joins hold the old pointer weakly, so replacing it cancels them.
    m_attempts = std::make_shared<char>();
    m_inside.clear();
    m_floor.clear();
    m_isHeard = false;
    m_sharers.clear();
    m_soundSharers.clear();
    for (auto& wishes : m_wishes) wishes.clear();
    return std::exchange(m_id, {});
}

// ---- What can be seen and heard ----

void Room::Watch(bool isShare, std::vector<Wish> wishes) {
    Access world;
    m_wishes[isShare] = std::move(wishes);
    Meeting* meeting = m_id.empty() ? nullptr : world.FindRoom(m_id);
    if (meeting) TellFirstPictures(*meeting);
}

std::vector<Stream> Room::Pictures(Meeting& meeting, bool isShare) const {
    std::vector<Stream> pictures;
    for (const Wish& wish : m_wishes[isShare]) {
        const Member* member =
            isShare && wish.userId == kActiveSpeaker ? meeting.Sharer() : Find(meeting, wish.userId);
        // A wish that can't be met now is skipped but kept, so the picture appears as soon as the
        // participant opens the camera or shares.
        if (!member || !(isShare ? member->record.isSharing : HasOpenCamera(*member))) continue;
        const uint32_t lines = isShare ? kShareLines : wish.lines;
        pictures.push_back({.person = PersonOf(*member),
                            .watchedAs = wish.userId,
                            .isShare = isShare,
                            .width = lines * 16 / 9,
                            .height = lines,
                            .frameRate = wish.frameRate ? wish.frameRate : kUsualFrameRate});
    }
    return pictures;
}

RoomMedia Room::Look() {
    Access world;
    RoomMedia flow{.stay = m_stay};
    Meeting* meeting = m_id.empty() ? nullptr : world.FindRoom(m_id);
    const Member* user = meeting ? meeting->User() : nullptr;
    const bool isInRoom = user && user->isInRoom;
    // Stands before the return below, because a preview also runs outside of a room. It then has
    // no person.
    if (own.isPreviewing || (isInRoom && own.hasCamera && !own.isPlayer)) {
        flow.sent.push_back({.person = isInRoom ? PersonOf(*user) : Person{},
                             .width = OwnSide::kWidth,
                             .height = OwnSide::kHeight,
                             .frameRate = own.frameRate});
    }
    if (!isInRoom) return flow;
    flow.roomId = m_id;
    flow.user = {EngineId(user->record.rtcUserId), user->userNo, user->volume};
    flow.isMuted = !own.IsHeard();
    const bool isCarriedByEngine = meeting->info.sharesOverEngine;
    // Taken from the last reported sharers and not from the members, so that the flow agrees with
    // the reports.
    for (const auto& [userNo, userId] : m_sharers) {
        flow.shared.push_back({.person = {userId, userNo},
                               .isShare = true,
                               .isOwn = userNo == user->userNo,
                               .isCarried = isCarriedByEngine,
                               .width = kShareLines * 16 / 9,
                               .height = kShareLines,
                               .frameRate = kShareFrameRate});
    }
    // The owner is a member's handle. If no member has it, there is no board to list.
    if (const auto owner = meeting->members.find(meeting->papers.board.owner);
        owner != meeting->members.end()) {
        flow.shared.push_back({.person = PersonOf(*owner->second),
                               .isShare = true,
                               .isBoard = true,
                               .isOwn = owner->second->isUser,
                               .isCarried = isCarriedByEngine,
                               .frameRate = kShareFrameRate});
    }
    if (!IsFlowing(world)) {
        // Voices and received pictures stay empty, while shares and the user's own picture remain
        // listed. A loss of 100 exceeds every limit, so Quality gives 5.
        flow.network.packetLoss = 100;
        return flow;
    }
    for (const uint32_t handle : meeting->speaking) {
        const Member& member = *meeting->members.at(handle);
        if (!member.isUser && own.hearsOthers)
            flow.voices.push_back({EngineId(member.record.rtcUserId), member.userNo, member.volume});
    }
    flow.received = Pictures(*meeting, false);
    std::ranges::move(Pictures(*meeting, true), std::back_inserter(flow.received));
    // Needs the complete list, since videos and shares compete for the same bandwidth.
    flow.network = LimitToBandwidth(world.GetNetwork(), flow.received);
    return flow;
}

void Room::Report(void (RoomListener::*event)(const RoomMedia& flow)) {
    // Look has released the lock when it returns, so the listener can be called directly.
    const RoomMedia flow = Look();
    if (!flow.roomId.empty()) (m_listener.*event)(flow);
}

uint64_t Room::CountPackets() {
    constexpr uint64_t kPacketsPerCall = 50;  // so many have arrived since the last call
    Access world;
    // The sum stands still while nothing flows. Leaving does not reset it.
    if (!m_id.empty() && IsFlowing(world)) m_packets += kPacketsPerCall;
    return m_packets;
}

// ---- Reports of what happens in the room ----

void Room::OnChange(const sim::Change& change) {
    if (m_id.empty() || change.meeting.roomId != m_id) return;
    const Member* user = change.meeting.User();
    // Handled before all else: Clear empties m_id, so the removal is told once and later changes
    // are ignored.
    if (user && user->roomLossReason && !user->isInRoom) {
        const uint32_t reason = user->roomLossReason;
        return Tell(&RoomListener::OnRemovedByServers, Clear(), reason);
    }
    // The exchange makes sure that a failure is told once per stay. Enter resets the flag.
    if (user && user->isConnectionFailed && !std::exchange(m_hasFailed, true)) {
        Tell(&RoomListener::OnConnectionFailed, m_id);
    }
    ReportParticipants(change);
    if (change.isSpeakerChanged) {
        TellFloor(change.meeting);
        TellOwnVoice(change.meeting.User());
    }
    TellShares(change.meeting);
    TellFirstPictures(change.meeting);
}

void Room::OnNetwork(const sim::Network& network) {
    // Only a change of the connection is told. After a failure nothing is, because the connection
    // does not come back.
    if (m_id.empty() || m_hasFailed || std::exchange(m_isConnected, network.isMediaUp) == network.isMediaUp)
        return;
    Tell(&RoomListener::OnConnection, m_id, bool{network.isMediaUp});
    if (!m_isConnected) return;
    // The task takes the lock itself and looks up m_id again, since the user may have left by the
    // time it runs.
    m_thread.Post([this] {
        Access world;
        if (const Meeting* meeting = m_id.empty() ? nullptr : world.FindRoom(m_id)) TellAllShares(*meeting);
    });
}

void Room::ReportParticipants(const sim::Change& change) {
    for (const Member* member : change.members) {
        if (member->shownIn == sim::Listing::None && IsParticipantInside(*member)) {
            Tell(&RoomListener::OnPerson, m_id, PersonOf(*member));
        }
    }
}

void Room::TellFloor(Meeting& meeting) {
    const Member* speaker =
        meeting.speaking.empty() ? nullptr : meeting.members.at(meeting.speaking.front()).get();
    const EngineId floor(speaker ? speaker->record.rtcUserId : "");
    // Silence is stored too, so a participant who pauses and speaks again is reported again, but
    // one who goes on speaking is not.
    if (std::exchange(m_floor, floor) == floor || !speaker) return;
    if (speaker->isUser && !own.IsHeard()) return Tell(&RoomListener::OnSpeakingWhileMuted);
    Tell(&RoomListener::OnActiveSpeaker, floor);
}

void Room::TellOwnVoice(const Member* user) {
    const bool isHeard = user && user->volume > 0 && own.IsHeard();
    if (std::exchange(m_isHeard, isHeard) != isHeard) Tell(&RoomListener::OnOwnVoice, bool{isHeard});
}

/// Reports the whole list of shares. So the library also learns what has begun or ended during a break.
void Room::TellAllShares(const Meeting& meeting) {
    std::vector<Person> allSharers;
    m_sharers.clear();
    for (const auto& [handle, member] : meeting.members) {
        if (!member->record.isSharing) continue;
        allSharers.push_back(PersonOf(*member));
        m_sharers.emplace(member->userNo, allSharers.back().userId);
    }
    Tell(&RoomListener::OnAllShares, allSharers);
    // m_sharers already equals the list just sent, so this adds no OnShare, only what has changed
    // in shared sound.
    TellShares(meeting);
}

/// Several participants may share at a time. Each share that begins or ends is reported.
void Room::TellShares(const Meeting& meeting) {
    // The last reported maps stay untouched during a break, so the next comparison also finds what
    // changed meanwhile.
    if (!m_isConnected) return;
    std::map<uint64_t, EngineId> sharers;
    std::map<uint64_t, EngineId> soundSharers;
    for (const auto& [handle, member] : meeting.members) {
        if (member->record.isSharing) sharers.emplace(member->userNo, EngineId(member->record.rtcUserId));
        if (member->sharesSound) soundSharers.emplace(member->userNo, EngineId(member->record.rtcUserId));
    }
    TellSharers(m_sharers, std::move(sharers), &RoomListener::OnShare);
    TellSharers(m_soundSharers, std::move(soundSharers), &RoomListener::OnSharedSound);
}

void Room::TellSharers(std::map<uint64_t, EngineId>& told, std::map<uint64_t, EngineId> now,
                       void (RoomListener::*event)(const Person&, bool)) {
    // With users 1 and 2 told before and 2 and 3 sharing now, 1 ends and then 3 begins. The old
    // map supplies the id of a sharer who may be gone from the meeting.
    const std::map<uint64_t, EngineId> before = std::exchange(told, std::move(now));
    for (const auto& [userNo, userId] : before) {
        if (!told.contains(userNo)) Tell(event, Person{userId, userNo}, false);
    }
    for (const auto& [userNo, userId] : told) {
        if (!before.contains(userNo)) Tell(event, Person{userId, userNo}, true);
    }
}

void Room::TellFirstPictures(Meeting& meeting) {
    std::set<uint64_t> arrived;
    for (const Stream& picture : Pictures(meeting, false)) {
        arrived.insert(picture.person.userNo);
        if (!m_arrived.contains(picture.person.userNo)) Tell(&RoomListener::OnFirstPicture, m_id, picture);
    }
    // Replaced rather than extended: whoever is no longer seen is forgotten, and the next picture
    // counts as a first one again.
    m_arrived = std::move(arrived);
}

}  // namespace media
