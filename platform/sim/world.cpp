// What simulated participants do. If conference control has a request for it, they use that request, like a
// real client.

#include "sim/world.h"

#include <algorithm>
#include <cstdlib>

#include "confctrl/composed_pictures.h"
#include "confctrl/media_rooms.h"
#include "confctrl/notices.h"
#include "confctrl/people.h"
#include "confctrl/settings.h"
#include "media/pictures.h"
#include "media/sound.h"
#include "oko_confctrl/operations.h"
#include "sim/world_state.h"

namespace sim {

namespace {

/// Runs `f` with the participant, if the participant is still there.
template <class F>
auto With(uint32_t handle, F f) {
    Access world;
    Member* member = world.FindMember(handle);
    using Result = decltype(f(world, *member));
    // The decltype above does not evaluate the call, so a null `member` is not dereferenced there.
    // A void `f` needs a branch of its own, because there is no value to return for a participant
    // who is gone.
    if constexpr (std::is_void_v<Result>) {
        if (member) f(world, *member);
    } else {
        // A participant who is gone gives a value-initialised result: 0, false, or an empty list
        // or record. The getters below rely on this instead of testing for it themselves.
        return member ? f(world, *member) : Result{};
    }
}

// Does the same as With for a meeting that is found by its id. If the meeting is gone, `f` does
// not run.
template <class F>
auto WithMeeting(const std::string& id, F f) {
    Access world;
    Meeting* meeting = world.FindMeeting(id);
    using Result = decltype(f(world, *meeting));
    if constexpr (std::is_void_v<Result>) {
        if (meeting) f(world, *meeting);
    } else {
        return meeting ? f(world, *meeting) : Result{};
    }
}

}  // namespace

// ---- Participant ----

tagCONFCTRL_S_PARTICIPANT Participant::Record() const {
    // Returns a copy. Changes to it reach the stored record only through SetRecord or Change.
    return With(m_handle, [](Access&, Member& member) { return member.record; });
}

void Participant::SetRecord(const tagCONFCTRL_S_PARTICIPANT& record) {
    Change([&](tagCONFCTRL_S_PARTICIPANT& stored) { stored = record; });
}

// Touch comes after `change`, so it sees the new values. For a participant who is gone, `change`
// is not called at all.
void Participant::Change(const std::function<void(tagCONFCTRL_S_PARTICIPANT&)>& change) {
    With(m_handle, [&](Access& world, Member& member) {
        change(member.record);
        world.Touch(member);
    });
}

ParticipantId Participant::Id() const {
    return ParticipantId(Record().participantId);
}
EngineId Participant::RtcUserId() const {
    return EngineId(Record().rtcUserId);
}
std::string Participant::Name() const {
    return Record().name;
}
// The colour follows from userNo alone, as the pitch of the voice does below. A participant who is
// gone is treated as number 0.
Colour Participant::PictureColour() const {
    return media::ColourOf(With(m_handle, [](Access&, Member& member) { return member.userNo; }));
}
uint32_t Participant::VoicePitch() const {
    return media::PitchOf(With(m_handle, [](Access&, Member& member) { return member.userNo; }));
}
// False for a participant who is waiting, called or gone, so the opposite of IsPresent is not
// IsWaiting.
bool Participant::IsPresent() const {
    return With(m_handle, [](Access&, Member& member) { return member.place == Place::Inside; });
}
bool Participant::IsWaiting() const {
    return With(m_handle, [](Access&, Member& member) { return member.place == Place::Waiting; });
}
uint32_t Participant::Received(uint32_t event) const {
    return With(m_handle, [=](Access&, Member& member) {
        // Counts repeated events each time: with 5, 7 and 5 received, the result for 5 is 2.
        return static_cast<uint32_t>(std::count(member.received.begin(), member.received.end(), event));
    });
}

std::vector<uint32_t> Participant::PressedKeys() const {
    return With(m_handle, [](Access&, Member& member) { return member.pressedKeys; });
}

// Takes the step that Join takes at once: it lets a member enter who has arrived but is not inside
// yet.
void Participant::PickUp() {
    With(m_handle, [](Access& world, Member& member) { world.Enter(member); });
}
void Participant::Leave() {
    With(m_handle, [](Access& world, Member& member) { world.Leave(member); });
}
void Participant::Rename(const std::string& name) {
    Set(&tagCONFCTRL_S_PARTICIPANT::name, name);
}
void Participant::RaiseHand() {
    // The handle says who makes the request, the id whose hand is meant. Here both belong to the
    // same participant.
    oko_confctrl_handup(m_handle, 1, Id().c_str());
}
void Participant::LowerHand() {
    oko_confctrl_handup(m_handle, 0, Id().c_str());
}
void Participant::Mute() {
    oko_confctrl_ind_dev_status(m_handle, 1, 1);
}
void Participant::Unmute() {
    oko_confctrl_ind_dev_status(m_handle, 0, 1);
}
void Participant::OpenCamera() {
    oko_confctrl_notice_camera_state(m_handle, 1, 1);
}
void Participant::CloseCamera() {
    oko_confctrl_notice_camera_state(m_handle, 0, 0);
}
void Participant::Speak(uint32_t volume) {
    With(m_handle, [=](Access& world, Member& member) { world.SetSpeaking(member, volume); });
}
void Participant::StopSpeaking() {
    // Volume 0 stands for silence, so Speak(0) has the same effect as this method.
    Speak(0);
}
void Participant::StartShare() {
    With(m_handle, [](Access& world, Member& member) { world.StartShare(member); });
}
void Participant::StopShare() {
    With(m_handle, [](Access& world, Member& member) { world.StopShare(member); });
}

void Participant::Write(const std::string& text) {
    using Message = tagCONFCTRL_S_CHAT_MESSAGE;
    // Zeroed memory, so that the fields not filled below are zero.
    auto* message = static_cast<Message*>(std::calloc(1, sizeof(Message)));
    confctrl::Put(message->content, text);
    confctrl::Put(message->senderUuid, Record().userUuid);
    confctrl::Put(message->senderName, Record().name);
    oko_confctrl_send_chat_message(m_handle, message);
}

void Participant::Subtitle(const std::string& text) {
    tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM subtitle{};
    confctrl::Put(subtitle.text, text);
    // The text is sent as final at once, without interim versions before it.
    subtitle.isFinalText = 1;
    oko_confctrl_report_local_subtitle(m_handle, subtitle);
}

// Asks conference control to mute somebody else: this participant makes the request and `other` is
// only named by id. Mute() without an argument instead reports the state of the participant's own
// device.
void Participant::Mute(const Participant& other) {
    oko_confctrl_mute_attendee(m_handle, other.Id().c_str(), 1);
}
void Participant::Unmute(const Participant& other) {
    oko_confctrl_mute_attendee(m_handle, other.Id().c_str(), 0);
}
void Participant::Remove(const Participant& other) {
    oko_confctrl_remove_attendee(m_handle, "", other.Id().c_str());
}
void Participant::LetIn(const Participant& other) {
    oko_confctrl_allow_waiting_attendee_enter(m_handle, other.Id().c_str(), 0, 1);
}
void Participant::MoveToWaitingRoom(const Participant& other) {
    oko_confctrl_move_to_waiting_room(m_handle, other.Id().c_str());
}
void Participant::MakeHost(const Participant& other) {
    oko_confctrl_transfer_chairman(m_handle, other.Id().c_str());
}
void Participant::SwitchRole(const Participant& other, Role role) {
    tagCONFCTRL_S_SWITCH_ROLE_PARAM param{};
    confctrl::Put(param.participantId, other.Id());
    // The number of the enumerator is passed on unchanged, so the values of Role have to agree
    // with those that conference control uses.
    param.confRole = static_cast<uint32_t>(role);
    oko_confctrl_switch_role_by_chairman(m_handle, param);
}

// ---- Conference ----

bool Conference::IsRunning() const {
    Access world;
    // A Conference has only the id and looks up the meeting each time, so it can outlive the
    // meeting and then answers false here.
    return world.FindMeeting(m_id) != nullptr;
}

// Arrive makes the member and Enter brings it inside. They are separate steps because CallUser
// needs the first without the second.
static uint32_t AddParticipant(Access& world, Meeting& meeting, const Person& person) {
    Member& member = world.Arrive(meeting, person);
    world.Enter(member);
    return member.handle;
}

Participant Conference::Join(const Person& person) {
    // If the conference is over, nobody joins and the returned participant has the handle 0.
    return Participant(WithMeeting(
        m_id, [&](Access& world, Meeting& meeting) { return AddParticipant(world, meeting, person); }));
}

std::vector<Participant> Conference::JoinMany(uint32_t count, const std::string& name) {
    std::vector<Participant> participants;
    WithMeeting(m_id, [&](Access& world, Meeting& meeting) {
        // Counts from 1: three participants named "Guest" become Guest1, Guest2 and Guest3. All of
        // them join within a single Access.
        for (uint32_t i = 1; i <= count; ++i) {
            participants.push_back(
                Participant(AddParticipant(world, meeting, {.name = name + std::to_string(i)})));
        }
    });
    return participants;
}

// The handle 0 means nobody. It results both when the meeting is gone and when the user is not in
// it.
Participant Conference::User() const {
    return Participant(WithMeeting(m_id, [](Access&, Meeting& meeting) {
        const Member* user = meeting.User();
        return user ? user->handle : 0;
    }));
}

std::vector<Participant> Conference::Participants() const {
    std::vector<Participant> participants;
    WithMeeting(m_id, [&](Access&, Meeting& meeting) {
        // Takes the members without looking at their place, so somebody in the list need not be
        // present. IsPresent tells them apart.
        for (const auto& [handle, member] : meeting.members) participants.push_back(Participant(handle));
    });
    return participants;
}

void Conference::End(uint32_t result, const std::string& reason) {
    WithMeeting(m_id, [&](Access& world, Meeting& meeting) { world.End(meeting, result, reason); });
}

void Conference::DropUser(uint32_t result, const std::string& reason) {
    WithMeeting(m_id, [&](Access& world, Meeting& meeting) {
        Member* user = meeting.User();
        if (!user) return;
        // The notice goes first, while the user has not left yet.
        confctrl::TellEnd(*user, result, reason);
        // Only the result kRemovedByHost passes true, which lets Leave tell a removal by the host
        // from any other end.
        world.Leave(*user, result == kRemovedByHost);
    });
}

void Conference::RejoinMedia(uint32_t rejoinKind) {
    WithMeeting(m_id, [&](Access&, Meeting& meeting) {
        if (Member* user = meeting.User()) confctrl::OrderRejoin(*user, rejoinKind);
    });
}

void Conference::SetEncrypted(bool isEncrypted) {
    WithMeeting(m_id, [=](Access&, Meeting& meeting) { meeting.info.isEncrypted = isEncrypted; });
}

void Conference::PutOutOfMediaRoom(uint32_t reason) {
    WithMeeting(m_id, [=](Access& world, Meeting& meeting) {
        Member* user = meeting.User();
        // Clears the flag and tests its old value in one step. A user who is not in the room stops
        // here, so a second call neither replaces the first reason nor touches the member again.
        if (!user || !std::exchange(user->isInRoom, false)) return;
        user->roomLossReason = reason;
        world.Touch(*user);
    });
}

void Conference::FailMediaConnection() {
    WithMeeting(m_id, [](Access& world, Meeting& meeting) {
        Member* user = meeting.User();
        // Unlike PutOutOfMediaRoom, this leaves isInRoom set: the user stays in the room, but with
        // a failed connection. Outside the room there is no connection to fail.
        if (!user || !user->isInRoom) return;
        user->isConnectionFailed = true;
        world.Touch(*user);
    });
}

void Conference::CallUser(const std::string& callerName) {
    WithMeeting(m_id, [&](Access& world, Meeting& meeting) {
        const std::string name = confctrl::LocalConfName();
        // The user arrives under the local name, or as "User" if that is empty, and with a handle
        // from NewUserHandle, whereas AddParticipant passes none.
        Member& user =
            world.Arrive(meeting, {.name = name.empty() ? "User" : name, .number = world.Account()},
                         Access::NewUserHandle());
        // Set after Arrive and before the notice, so that whoever reacts to the call finds the
        // user called and already admitted. Enter is not run here; the user is not inside until
        // the call is taken.
        user.place = Place::Called;
        user.isAdmitted = true;
        confctrl::Tell<CONFCTRL_E_EVT_CONF_INCOMING_IND>(user, confctrl::CallTo(meeting, callerName),
                                                         user.handle);
    });
}

// The three methods for the view differ only in what they pass to ShowView: null with true locks
// it without naming anybody, a member with true locks it on that member, and null with false
// unlocks it.
void Conference::LockView() {
    WithMeeting(m_id, [](Access&, Meeting& meeting) { confctrl::ShowView(meeting, nullptr, true); });
}
void Conference::LockView(const Participant& watched) {
    // The meeting is the one that the watched participant is in. If that participant is gone, the
    // view stays as it is.
    With(watched.Handle(),
         [](Access&, Member& member) { confctrl::ShowView(*member.meeting, &member, true); });
}
void Conference::UnlockView() {
    WithMeeting(m_id, [](Access&, Meeting& meeting) { confctrl::ShowView(meeting, nullptr, false); });
}
// A member starts the composed picture with that participant as the large one; StopComposing
// passes null instead. As in LockView, the meeting is found through the participant.
void Conference::ComposePicture(const Participant& large) {
    With(large.Handle(),
         [](Access&, Member& member) { confctrl::ShowServerPicture(*member.meeting, &member); });
}
void Conference::StopComposing() {
    WithMeeting(m_id, [](Access&, Meeting& meeting) { confctrl::ShowServerPicture(meeting, nullptr); });
}
void Conference::SetSensitiveWords(const std::vector<std::string>& words) {
    WithMeeting(m_id, [&](Access&, Meeting& meeting) {
        // Stored first, because TellSensitiveWords gets only the member and not the words.
        meeting.sensitiveWords = words;
        confctrl::ForAll(meeting, [](Member& member) { confctrl::TellSensitiveWords(member); });
    });
}

// The pointer to a member lets one method read any uint32_t field of the status. The result 0 can
// also mean that the conference is gone; IsRunning tells the difference.
uint32_t Conference::Get(uint32_t tagCONFCTRL_S_CONF_STATUS::*field) const {
    return WithMeeting(m_id, [=](Access&, Meeting& meeting) { return meeting.status.*field; });
}

void Conference::SetNumber(uint32_t tagCONFCTRL_S_CONF_STATUS::*field, uint32_t value) {
    WithMeeting(m_id, [=](Access& world, Meeting& meeting) {
        // Assigned before Touch, so that Touch sees the new value.
        meeting.status.*field = value;
        world.Touch(meeting);
    });
}

// ---- World ----

World& World::Get() {
    static World world;
    return world;
}

Conference World::AddConference(ConferenceInfo info) {
    Access world;
    // Only the id is kept from the meeting that Create returns, so the result does not depend on
    // how long that meeting lives.
    return Conference(world.Create(std::move(info)).info.id);
}

std::vector<Conference> World::Conferences() const {
    Access world;
    std::vector<Conference> all;
    for (const Meeting* meeting : world.Meetings()) all.push_back(Conference(meeting->info.id));
    return all;
}

void World::SetEngineOfNew(MediaEngine engine) {
    Access world;
    world.EngineOfNewMeetings() = engine;
}

void World::BreakSignalling() {
    // Works on a copy and writes the whole network back, so the media flag and the other settings
    // keep their values. The methods below do the same for their flags.
    Network network = GetNetwork();
    network.isSignallingUp = false;
    SetNetwork(network);
}
void World::HealSignalling() {
    Network network = GetNetwork();
    network.isSignallingUp = true;
    SetNetwork(network);
}
void World::BreakMedia() {
    Network network = GetNetwork();
    network.isMediaUp = false;
    SetNetwork(network);
}
void World::HealMedia() {
    Network network = GetNetwork();
    network.isMediaUp = true;
    SetNetwork(network);
}
void World::Heal() {
    Network network = GetNetwork();
    // Both flags change in a single SetNetwork, so there is no moment with only one of them
    // restored, as there would be with HealSignalling followed by HealMedia.
    network.isSignallingUp = network.isMediaUp = true;
    SetNetwork(network);
}

}  // namespace sim
