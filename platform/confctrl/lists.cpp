// Everything that the user is told because something has changed in the conference, whether the user or
// another participant has changed it.

#include "confctrl/lists.h"

#include <algorithm>

#include "confctrl/breakouts.h"
#include "confctrl/composed_pictures.h"
#include "confctrl/conferences.h"
#include "confctrl/events.h"
#include "confctrl/languages.h"
#include "confctrl/links.h"
#include "confctrl/people.h"
#include "confctrl/request.h"

namespace confctrl {

namespace {

using sim::Listing;
using Members = std::vector<Member*>;

constexpr int32_t kStateLeft = 3;
constexpr uint32_t kRemoved = 3;

tagCONFCTRL_S_PARTICIPANT AsParticipant(const Member& member) {
    tagCONFCTRL_S_PARTICIPANT record = member.record;
    if (member.ListedIn() != Listing::Members) {
        record.state = kStateLeft;
        record.removeState = kRemoved;
    }
    return record;
}

template <class Record>
void PutNames(Record& to, const tagCONFCTRL_S_PARTICIPANT& from) {
    Put(to.participantId, from.participantId);
    Put(to.name, from.name);
    Put(to.number, from.number);
    Put(to.aliasCN, from.aliasCN);
    Put(to.aliasEN, from.aliasEN);
    Put(to.addTime, from.addTime);
    Put(to.orgId, from.orgId);
    Put(to.accountId, from.accountId);
    Put(to.userUuid, from.userUuid);
    Put(to.thirdAccount, from.thirdAccount);
    Put(to.realNameAccount, from.realNameAccount);
    Put(to.clientCapabilities, from.clientCapabilities);
    Put(to.userAgent, from.userAgent);
    Put(to.extendedField, from.extendedField);
    to.isAnonymous = from.isAnonymous;
    to.isHandup = from.isHandup;
    to.clientDeviceType = from.clientDeviceType;
}

/// The whole record, or only what has changed since the user was last told. Texts are always included.
tagCONFCTRL_S_AUDIENCE AsAudience(Member& member, bool isWhole) {
    const tagCONFCTRL_S_PARTICIPANT& from = member.record;
    tagCONFCTRL_S_AUDIENCE record{};
    PutNames(record, from);
    Put(record.orderKey, from.addTime);
    Put(record.rtcUserId, from.rtcUserId);
    record.mode = member.ListedIn() != Listing::Audience;
    record.isSelf = from.isSelf;
    record.role = from.role;
    record.state = from.state;
    record.mediaType = from.mediaType;
    Put(record.allowSpeakTime, member.isSpeakable ? from.addTime : "");

    const Member::AudienceState now{from.isMute,           from.audioState,      from.isHandup,
                                    from.clientDeviceType, member.isSpeakable,   from.listenChannel,
                                    from.speakChannel,     from.originalLanguage};
    const std::optional<Member::AudienceState> before = isWhole ? std::nullopt : member.told;
    const auto putIfChanged = [&](auto& value, auto Member::AudienceState::*field, uint32_t& isChanged) {
        isChanged = !before || now.*field != (*before).*field;
        value = isChanged ? now.*field : 0;
    };
    putIfChanged(record.isMute, &Member::AudienceState::isMute, record.isMuteChanged);
    putIfChanged(record.audioState, &Member::AudienceState::audioState, record.audioStateChanged);
    putIfChanged(record.isHandup, &Member::AudienceState::isHandup, record.isHandupChanged);
    putIfChanged(record.clientDeviceType, &Member::AudienceState::clientDeviceType,
                 record.clientDeviceTypeChanged);
    putIfChanged(record.speakable, &Member::AudienceState::isSpeakable, record.speakableChanged);
    record.orderKeyChanged = !before;
    record.allowSpeakTimeChanged = record.speakableChanged;
    const auto channelIfChanged = [&](uint32_t Member::AudienceState::*field) {
        constexpr uint32_t kSameAsBefore = 37;
        return before && now.*field == (*before).*field ? kSameAsBefore : now.*field;
    };
    record.listenChannel = channelIfChanged(&Member::AudienceState::listenChannel);
    record.speakChannel = channelIfChanged(&Member::AudienceState::speakChannel);
    record.originalLanguage = channelIfChanged(&Member::AudienceState::originalLanguage);
    member.told = record.mode ? std::nullopt : std::optional(now);
    return record;
}

tagCONFCTRL_S_WAITING AsWaiting(const Member& member) {
    tagCONFCTRL_S_WAITING record{};
    PutNames(record, member.record);
    record.mode = member.ListedIn() != Listing::Waiting;
    return record;
}

tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE AsManager(const Member& member) {
    const tagCONFCTRL_S_PARTICIPANT& from = member.record;
    tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE update{};
    Put(update.participantId, from.participantId);
    tagCONFCTRL_S_WAITING_ROOM_MANAGER& manager = update.manager;
    Put(manager.participantId, from.participantId);
    Put(manager.name, from.name);
    Put(manager.number, from.number);
    Put(manager.clientCapabilities, from.clientCapabilities);
    Put(manager.accountId, from.accountId);
    Put(manager.userUuid, from.userUuid);
    Put(manager.thirdAccount, from.thirdAccount);
    Put(manager.orgId, from.orgId);
    Put(manager.aliasCN, from.aliasCN);
    Put(manager.aliasEN, from.aliasEN);
    manager.clientDeviceType = from.clientDeviceType;
    manager.role = !member.IsHost();
    return update;
}

/// The records of these members, as the list of an event.
template <class Convert, class Record = std::invoke_result_t<Convert, Member&>>
Record* NewList(const Members& members, Convert convert) {
    if (members.empty()) return nullptr;
    Record* list = sim::NewInner<Record>(members.size());
    std::transform(members.begin(), members.end(), list, [=](Member* member) { return convert(*member); });
    return list;
}

void TellMembers(Member& user, const Members& members, bool isWhole) {
    Tell<CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND>(user, StatusFor(user, members, isWhole));
}

void TellAudience(Member& user, const Members& members, bool isWhole) {
    for (const auto& [handle, member] : user.meeting->members) {
        // A participant who has left the audience during a break counts as new when joining it again.
        if (isWhole && member->ListedIn() != Listing::Audience) member->told.reset();
    }
    Tell<CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND>(
        user, {!isWhole, static_cast<uint32_t>(members.size()),
               NewList(members, [=](Member& member) { return AsAudience(member, isWhole); })});
}

void TellWaiting(Member& user, const Members& members, bool isWhole) {
    if (!user.IsHost() && !user.record.isCohost) return;
    Tell<CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND>(
        user, {!isWhole, static_cast<uint32_t>(members.size()), NewList(members, AsWaiting)});
}

void TellSpeakers(Member& user) {
    tagCONFCTRL_S_SPEAKER_LIST list{};
    for (const uint32_t handle : user.meeting->speaking) {
        if (list.speakerSize == kMaxSpeakers) break;
        const Member& member = *user.meeting->members.at(handle);
        tagCONFCTRL_S_SPEAKER& speaker = list.speakers[list.speakerSize++];
        Put(speaker.number, member.record.number);
        Put(speaker.participantId, member.record.participantId);
        speaker.clientDeviceType = member.record.clientDeviceType;
        speaker.volume = member.volume;
    }
    Tell<CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND>(user, list);
}

void TellConfEnded(Member& user) {
    const bool isCancelled = user.place == sim::Place::Early && user.meeting->endResult == 0;
    if (isCancelled) {
        return Tell<CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY>(user, {kConferenceCancelled, 0});
    }
    const Meeting& meeting = *user.meeting;
    TellEnd(user, meeting.endResult, meeting.endReason, meeting.endType);
}

/// Tells a user who waits about the waiting room, and about the hosts who can let the user in.
void TellWaitingRoom(Member& user, uint32_t topics) {
    const Meeting& meeting = *user.meeting;
    if (topics & kWaitingRoomInfo) {
        tagCONFCTRL_S_WAITING_ROOM_INFO info{};
        Put(info.confId, meeting.info.id);
        Put(info.confSubject, meeting.info.subject);
        Put(info.waitingRoomNotice, "The host will let you in soon.");
        Tell<CONFCTRL_E_EVT_WAITING_ROOM_INFO_IND>(user, info);
    }
    if (!(topics & kWaitingRoomManagers)) return;
    Members managers;
    ForHosts(meeting, [&](Member& host) { managers.push_back(&host); });
    Tell<CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_MANGER_LIST>(
        user, {static_cast<uint32_t>(managers.size()), NewList(managers, AsManager), 0});
}

void TellStart(Member& user) {
    const Meeting& meeting = *user.meeting;
    const bool isOpen = meeting.isOpen && (!user.IsAudience() || meeting.status.isAllowAudienceJoin);
    if ((user.topics & kStart) && isOpen) {
        Tell<CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY>(user, {kConferenceRuns, 1});
    }
}

/// Those of the changed members who are on a list or have just left it.
Members ChangedIn(const Members& members, Listing listing) {
    Members changed;
    std::copy_if(members.begin(), members.end(), std::back_inserter(changed), [=](const Member* member) {
        return member->ListedIn() == listing || member->shownIn == listing;
    });
    return changed;
}

/// Members who have just left a list.
Members Gone(Members members, Listing listing) {
    std::erase_if(members, [=](const Member* member) {
        return member->ListedIn() == listing || member->shownIn != listing;
    });
    return members;
}

Members ListedOn(const Meeting& meeting, Listing listing) {
    Members listed;
    for (const auto& [handle, member] : meeting.members) {
        if (member->ListedIn() == listing) listed.push_back(member.get());
    }
    return listed;
}

class Lists : public sim::View {
public:
    void OnChange(const sim::Change& change) override {
        TellBreakoutChanges(change);
        const Meeting& meeting = change.meeting;
        if (change.isOver && meeting.info.isInUsersList && !meeting.isReusable)
            TellConferenceList(meeting, ListUpdate::Removed);
        Member* user = change.meeting.User();
        const bool isOut = user && (change.isOver || user->place == sim::Place::Gone);
        if (!m_isSignallingUp && isOut && user->wasInside) m_lostConf = user->handle;
        if (!user || user->place == sim::Place::Gone) return;
        if (change.isOver) return TellConfEnded(*user);
        if (!m_isSignallingUp) return TellMembersWhoLeft(*user, change);
        if (change.hasOpened && user->place == sim::Place::Early) TellStart(*user);
        if (user->place != sim::Place::Inside) return;

        if (user->topics & (kMembers | kAudience)) {
            const Members members = ChangedIn(change.members, Listing::Members);
            if (!members.empty() || change.isStatusChanged) TellMembers(*user, members, false);
            const Members audience = ChangedIn(change.members, Listing::Audience);
            if (!audience.empty()) TellAudience(*user, audience, false);
            if (change.isSpeakerChanged) TellSpeakers(*user);
        }
        if (user->topics & kWaitingRoom) {
            const Members waiting = ChangedIn(change.members, Listing::Waiting);
            if (!waiting.empty()) TellWaiting(*user, waiting, false);
        }
    }

    /// After signalling was broken, the user gets whole lists instead of the changes.
    void OnNetwork(const sim::Network& network) override {
        if (std::exchange(m_isSignallingUp, network.isSignallingUp) || !m_isSignallingUp) return;
        Post([lostConf = std::exchange(m_lostConf, 0)] {
            TellMissed();
            Access world;
            const bool isUnsentForgotten = sim::GetManners().isUnsentForgotten;
            if (lostConf && isUnsentForgotten) TellSubscription(lostConf, sim::kNoSuchConference);
            const Meeting* meeting = world.UsersMeeting();
            if (!meeting) return;
            Member& user = *meeting->members.begin()->second;
            const bool isSubscribed =
                user.place == sim::Place::Inside && (user.topics & (kMembers | kAudience));
            if (isUnsentForgotten) {
                if (!isSubscribed) return;
                TellSubscription(user.handle, 0);
            }
            TellWholeLists(world, user, ~0u);
            // TellWholeLists leaves out an empty list of speakers, but the user may know earlier speakers.
            if (isSubscribed && meeting->speaking.empty()) TellSpeakers(user);
        });
    }

private:
    /// For a user who was inside, conference control subscribes again by itself. So the user gets the present
    /// state, or hears that the conference is over, also from servers that forget what they could not send.
    static void TellSubscription(uint32_t confHandle, uint32_t result) {
        TellUser(MakeEvent<CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT>({confHandle, result}, {}));
    }

    /// Signalling is broken, but members who leave still have to be reported later: the whole lists that
    /// follow do not name them.
    static void TellMembersWhoLeft(Member& user, const sim::Change& change) {
        if (user.place != sim::Place::Inside) return;
        const Members members = Gone(change.members, Listing::Members);
        if ((user.topics & (kMembers | kAudience)) && !members.empty()) TellMembers(user, members, false);
    }

    // Both are guarded by the world's lock.
    bool m_isSignallingUp = true;
    uint32_t m_lostConf =
        0;  // the handle of the conference that the user has lost while signalling was broken
};

}  // namespace

tagCONFCTRL_S_CONF_STATUS StatusFor(const Member& user, const Members& participants, bool isWhole) {
    const Meeting& meeting = *user.meeting;
    tagCONFCTRL_S_CONF_STATUS status = meeting.status;
    status.updateType = !isWhole;
    if (!user.IsHost()) Put(status.chairmanPwd, "");
    ForAll(meeting, [&](const Member& member) {
        if (member.record.arAssistState) status.arAssistState = member.record.arAssistState;
    });
    PutLanguages(status, meeting);
    status.participantCount = participants.size();
    status.participants = NewList(participants, AsParticipant);
    return status;
}

void TellWholeLists(Access& world, Member& user, uint32_t topics) {
    Meeting& meeting = *user.meeting;
    topics &= user.topics;
    if (user.place == sim::Place::Early) {
        if (topics & kStart) TellStart(user);
        return;
    }
    if (user.place == sim::Place::Waiting) return TellWaitingRoom(user, topics);
    if (user.place != sim::Place::Inside) return;
    if (topics & (kMembers | kAudience)) {
        TellMembers(user, ListedOn(meeting, Listing::Members), true);
        if (meeting.info.isWebinar || meeting.hasAudience)
            TellAudience(user, ListedOn(meeting, Listing::Audience), true);
        if (!meeting.speaking.empty()) TellSpeakers(user);
        TellPictures(user);
        TellSensitiveWords(user);
        TellAssistant(user);
        TellPoorNetworks(user);
        TellBreakouts(world, user);
    }
    if (topics & kWaitingRoom) TellWaiting(user, ListedOn(meeting, Listing::Waiting), true);
}

void ConnectToWorld() {
    static const bool isConnected = [] {
        // The library is told in this order that the network works again.
        ConnectLinks();
        sim::AddView(*new Lists);
        ConnectRequests();
        return true;
    }();
    static_cast<void>(isConnected);
}

}  // namespace confctrl
