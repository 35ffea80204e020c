// Subtitles, interpretation, and the assistant.

#include "confctrl/languages.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

#include "confctrl/media_rooms.h"
#include "confctrl/people.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/server_operations.h"

namespace confctrl {

namespace {

// Handles requests about subtitles, interpretation and the assistant, and raises the events that
// follow from them. The languages of an interpreter are kept in the participant record as heard
// and spoken channel, with the silent channel beside them as the one to switch to. Confirming the
// task sets them, a request can change them, and the client then reports the rooms it has joined,
// which are turned back into languages. Languages and rooms are matched through the channels of
// the conference, with the main room as fallback. The assistant's state belongs to the conference,
// and the requests here change it through SetAssistant, which tells the participants.
constexpr const char* kSubtitleLanguages[] = {"Chinese", "English"};
constexpr uint32_t kAssistantJoined = 1;
constexpr uint32_t kAssistantLeft = 7;

// Makes a new array on each call, so two fields of one event never share a list. An empty vector
// gives null, which goes with a count of 0.
tagCONFCTRL_S_LANGUAGE* NewLanguages(const std::vector<tagCONFCTRL_S_LANGUAGE>& languages) {
    if (languages.empty()) return nullptr;
    auto* list = sim::NewInner<tagCONFCTRL_S_LANGUAGE>(languages.size());
    std::copy(languages.begin(), languages.end(), list);
    return list;
}

std::vector<tagCONFCTRL_S_LANGUAGE> SubtitleLanguages() {
    std::vector<tagCONFCTRL_S_LANGUAGE> languages;
    for (const char* name : kSubtitleLanguages) {
        Put(languages.emplace_back().name, name);
        // The entry has already been added when the size is read, so numbering starts at 1:
        // Chinese becomes 1 and English 2.
        languages.back().language = languages.size();
    }
    return languages;
}

constexpr uint32_t kConferenceLanguage = 1;  // spoken in the main room

/// A member of the audience never interprets.
bool IsInterpreting(const Member& member) {
    // Being named interpreter is not enough. Until the task is confirmed, the member is treated
    // like any other listener.
    return member.record.isInterpreter && member.record.hasConfirm && !member.IsAudience();
}

/// Only the NMX engine has rooms for languages. Users of the other engine get mixed sound.
bool HasLanguageRooms(const Meeting& conf) {
    // Both conditions matter: an Nmx conference without interpretation channels has nothing but
    // its main room.
    return !conf.channels.empty() && conf.info.engine == sim::MediaEngine::Nmx;
}

/// The conference's own language is spoken in the main room.
std::string RoomOf(const Meeting& conf, uint32_t channel) {
    const auto found = std::find_if(conf.channels.begin(), conf.channels.end(),
                                    [=](const auto& language) { return language.language == channel; });
    // A channel that is not in the list, such as 0 or the conference's own language, leads to the
    // main room, so the caller gets a room in any case.
    return found == conf.channels.end() ? conf.roomId : found->roomId;
}

/// Returns the language of a room, or nothing for a room of another conference.
std::optional<uint32_t> ChannelOf(const Meeting& conf, std::string_view roomId) {
    // The main room is compared first because its language need not be among the channels.
    if (roomId == conf.roomId) return kConferenceLanguage;
    const auto found = std::find_if(conf.channels.begin(), conf.channels.end(),
                                    [=](const auto& language) { return roomId == language.roomId; });
    return found == conf.channels.end() ? std::nullopt : std::optional(found->language);
}

// The languages of a user before a change. They are compared with the record afterwards to find
// out what has changed.
struct Languages {
    uint32_t heard;
    uint32_t spoken;
};

/// The rooms to join after a change of languages. An interpreter is only told the rooms that change. Other
/// users find the room that they listen to in `speakRoom`.
tagCONFCTRL_S_LANGUAGE_ROOM_INFO ChangedRooms(Member& member, const Languages& before) {
    const tagCONFCTRL_S_PARTICIPANT& me = member.record;
    // For a listener, the room of the heard language goes into the speakRoom and speakChannel
    // fields, because LanguageRoom fills no others.
    if (!IsInterpreting(member)) return LanguageRoom(member, me.listenChannel);
    const bool isSpokenChanged = me.speakChannel != before.spoken;
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms{};
    if (isSpokenChanged) {
        rooms = LanguageRoom(member, me.speakChannel);
        // The language just left becomes the silent one, so the interpreter can switch back.
        // Someone who spoke 2 with 1 silent and now speaks 1 has 2 as silent channel.
        member.silentChannel = before.spoken;
    }
    // The listening room is also given when the spoken language stayed the same. So the answer
    // names at least one room, even if the request changed nothing.
    if (!isSpokenChanged || me.listenChannel != before.heard)
        PutRoom(rooms.listenRoom, member, RoomOf(*member.meeting, me.listenChannel));
    return rooms;
}

/// The user's client has reported which rooms it has joined. The rooms tell which languages the user hears
/// and speaks.
void ApplyReportedRooms(Scene& at, const tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM& param,
                        tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT& result) {
    Put(result.firstRoomId, param.listenRoomId);
    Put(result.secondRoomId, param.speakRoomId);
    tagCONFCTRL_S_PARTICIPANT& me = at.me.record;
    const Languages before{me.listenChannel, me.speakChannel};
    // A room that belongs to no language of this conference leaves the heard language as it was.
    me.listenChannel = ChannelOf(at.conf, param.listenRoomId).value_or(me.listenChannel);
    result.firstChannel = me.listenChannel;
    result.secondChannel = ChannelOf(at.conf, param.speakRoomId).value_or(me.speakChannel);
    // The spoken language is stored for interpreters alone. For others, the reported one goes into
    // the result and the record keeps its value.
    if (me.isInterpreter) {
        // This has to come before speakChannel is overwritten, since the old spoken language
        // becomes the silent one. With 2 spoken and 1 silent, a report of the room for 1 leaves 1
        // spoken and 2 silent. If ChangedRooms has already swapped them, the condition is false
        // and nothing is swapped twice.
        if (result.secondChannel == at.me.silentChannel) at.me.silentChannel = me.speakChannel;
        me.speakChannel = result.secondChannel;
    }
    // A report that merely confirms the known languages does not mark the member as changed.
    if (me.listenChannel != before.heard || me.speakChannel != before.spoken) at.world.Touch(at.me);
    // This repeats what the client said about itself and is not checked against the record.
    result.isWorking = param.isInterpreter;
    const bool isInterpreted = std::any_of(at.conf.channels.begin(), at.conf.channels.end(),
                                           [](const auto& language) { return language.isWorking != 0; });
    // The list of channels is sent to the reporting user, and just when at least one channel is
    // marked as working.
    if (isInterpreted) TellInterpreters(at.me);
}

void SetAssistant(Scene& at, uint32_t state) {
    // The state must be stored before the loop below, because TellAssistant reads it from the
    // conference and takes no state as argument.
    at.conf.assistantState = state;
    // Every state but 7 counts as an active assistant, including numbers that have no name here.
    at.conf.status.intelligentVoiceAssistantState = state != kAssistantLeft;
    at.world.Touch(at.conf);
    ForAll(at.conf, [](Member& member) { TellAssistant(member); });
}

}  // namespace

void PutLanguages(tagCONFCTRL_S_CONF_STATUS& status, const Meeting& conf) {
    const auto subtitles = SubtitleLanguages();
    status.subtitleSrcCount = status.subtitleDstCount = subtitles.size();
    // Source and destination offer the same two languages, but each field gets an array of its
    // own.
    status.subtitleSrcLanguages = NewLanguages(subtitles);
    status.subtitleDstLanguages = NewLanguages(subtitles);
    status.interpretChannelCount = conf.channels.size();
    status.interpretChannels = NewLanguages(conf.channels);
}

// Sends the full list of channels, not just the working ones. The receiver has to look at each
// entry to see which are interpreted.
void TellInterpreters(Member& member) {
    const std::vector<tagCONFCTRL_S_LANGUAGE>& channels = member.meeting->channels;
    Tell<CONFCTRL_E_EVT_CONFCTRL_NMX_DYNAMIC_LAN_CHANNEL>(member, [&] {
        return tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST{static_cast<uint32_t>(channels.size()),
                                                   NewLanguages(channels)};
    });
}

void TellAssistant(Member& member) {
    const Meeting& conf = *member.meeting;
    // This asks whether a state was ever set, not whether it is 0. In a conference that never had
    // an assistant, a participant is told nothing.
    if (!conf.assistantState) return;
    Tell<CONFCTRL_E_EVT_INTELLIGENT_ASSISTANT_STATE_NOTIFY>(
        member, {*conf.assistantState, conf.questionAnswerMode, 0});
}

// Inviting an assistant that is already there is no error: state 1 is set and announced to
// everyone again.
void InviteAssistant(Scene& at) {
    SetAssistant(at, kAssistantJoined);
}

// Fills the speaking room and channel and leaves the listening and silent rooms zeroed. Callers
// that need those add them afterwards.
tagCONFCTRL_S_LANGUAGE_ROOM_INFO LanguageRoom(const Member& member, uint32_t channel) {
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms{};
    PutRoom(rooms.speakRoom, member, RoomOf(*member.meeting, channel));
    rooms.speakChannel = channel;
    return rooms;
}

void TellInterpreterRooms(Member& member) {
    // A member who declined or has not answered yet leaves here, so the languages in the record
    // stay untouched.
    if (!IsInterpreting(member)) return;
    const Meeting& conf = *member.meeting;
    tagCONFCTRL_S_PARTICIPANT& me = member.record;
    // First the languages of the interpreter's task, then those of the conference.
    std::vector<uint32_t> languages{me.firstLanguage, me.secondLanguage};
    // A task language of 0 stands for none and must not become the spoken one.
    std::erase(languages, 0);
    for (const auto& language : conf.channels) languages.push_back(language.language);
    // Adding the conference's language last guarantees that front() below has an element, even
    // without task languages and channels.
    languages.push_back(kConferenceLanguage);
    me.listenChannel = kConferenceLanguage;
    // The first language of the list is spoken. With task languages 2 and 1 and a channel for 2,
    // the list is 2, 1, 2, 1, so 2 is spoken.
    me.speakChannel = languages.front();
    // All copies of the spoken language go, so the silent one always differs from it. In the
    // example 1, 1 remains and 1 becomes silent. If nothing remains, the silent channel is 0.
    std::erase(languages, me.speakChannel);
    member.silentChannel = languages.empty() ? 0 : languages.front();
    // The languages are set for both engines before this point. Just the message about rooms
    // depends on the engine.
    if (!HasLanguageRooms(conf)) return;

    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms = LanguageRoom(member, me.speakChannel);
    PutRoom(rooms.listenRoom, member, conf.roomId);
    PutRoom(rooms.silentRoom, member, RoomOf(conf, member.silentChannel));
    rooms.silentChannel = member.silentChannel;
    rooms.isConfirmedByClient = 1;
    Tell<CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY>(member, rooms);
}

}  // namespace confctrl

using namespace confctrl;

// ---- Subtitles ----

int oko_confctrl_open_subtitle(uint32_t confHandle, uint32_t isOpen) {
    return Request("open_subtitle", confHandle, isOpen)
        .Do([=](Scene& at) { at.me.hasSubtitles = isOpen; })
        .Answer<CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT>(isOpen);
}

int oko_confctrl_set_asr_language(uint32_t confHandle, uint32_t language) {
    return Request("set_asr_language", confHandle, language)
        .Do([=](Scene& at) {
            at.me.record.originalLanguage = language;
            at.world.Touch(at.me);
        })
        .Accept();
}

int oko_confctrl_subscribe_subtitle_lang(uint32_t language) {
    return Request::OfUser("subscribe_subtitle_lang", language).AcceptUser([=](Access& world) {
        Meeting* conf = world.UsersMeeting();
        // The choice is stored with the user's member of the present conference. Outside a
        // conference there is nowhere to keep it, and it is dropped without an error.
        if (conf) conf->User()->subtitleLanguage = language;
    });
}

/// What a participant's device has recognised as speech is sent to all others who want subtitles.
int oko_confctrl_report_local_subtitle(uint32_t confHandle, const tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM& param) {
    return Request("report_local_subtitle", confHandle, param)
        .Do([=](Scene& at) {
            tagCONFCTRL_S_SUBTITLE subtitle{};
            Put(subtitle.participantId, at.me.record.participantId);
            Put(subtitle.msg, param.text);
            subtitle.isFinal = static_cast<uint32_t>(param.isFinalText);
            subtitle.language = static_cast<uint32_t>(param.language);
            ForAll(at.conf, [&](Member& member) {
                // Speakers do not get their own words back, even if they have turned subtitles on.
                if (&member == &at.me || !member.hasSubtitles) return;
                if (member.subtitleLanguage) subtitle.language = member.subtitleLanguage;
                Tell<CONFCTRL_E_EVT_REALTIME_SUBTITLE_IND>(member, subtitle);
            });
        })
        .Accept();
}

// ---- Interpretation ----

int oko_confctrl_set_language_channel(uint32_t confHandle,
                                      const tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM& param) {
    // Shared between the two steps below: the first writes the old languages and the second
    // compares with them. Each lambda holds a copy of the pointer, so both see the same object.
    const auto before = std::make_shared<Languages>();
    return Request("set_language_channel", confHandle, param)
        .Do([=](Scene& at) -> uint32_t {
            const bool isInterpretersLanguage =
                param.speakChannel == at.me.record.speakChannel || param.speakChannel == at.me.silentChannel;
            // An interpreter can only switch between the spoken and the silent language. With 2
            // spoken and 1 silent, a request to speak 3 is refused before anything is changed.
            // Other users are not restricted here.
            if (IsInterpreting(at.me) && !isInterpretersLanguage) return sim::kNoPermission;
            before->heard = std::exchange(at.me.record.listenChannel, param.listenChannel);
            before->spoken = std::exchange(at.me.record.speakChannel, param.speakChannel);
            at.me.record.isListenOriginalVoice = param.includeOriginalVoice;
            at.me.record.excludeOriginalVoiceSubType = param.originalVoiceSubType;
            at.world.Touch(at.me);
            return 0;
        })
        .Send([=](Scene* at, const Request::Outcome& outcome) {
            outcome.Give<CONFCTRL_E_EVT_SET_LANGUAGE_CHANNEL_RESULT>(param.listenChannel, 0);
            // The result goes out first, whatever the engine. The rooms follow only if there is a
            // scene and the conference has rooms for languages.
            if (!at || !HasLanguageRooms(at->conf)) return;
            Tell<CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY>(at->me, ChangedRooms(at->me, *before));
        });
}

int oko_confctrl_report_join_lan_channel_notify(uint32_t confHandle,
                                                const tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM& param) {
    return Request("report_join_lan_channel_notify", confHandle, param)
        .Send([=](Scene* at, const Request::Outcome& outcome) {
            tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT result{.result = outcome.result};
            // Without a scene the result still goes out, with the code of the outcome and
            // otherwise empty fields.
            if (at) ApplyReportedRooms(*at, param, result);
            outcome.Give<CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT>(result, param.mode);
        });
}

int oko_confctrl_interpreter_confirm(uint32_t confHandle, uint32_t isAccept) {
    return Request("interpreter_confirm", confHandle, isAccept)
        .Do([=](Scene& at) -> uint32_t {
            if (!at.me.record.isInterpreter || at.me.IsAudience()) return sim::kNoPermission;
            // Exactly 1 means acceptance; any other value withdraws an earlier one. The flag must
            // be set before the next call, which does nothing for an interpreter who has not
            // confirmed.
            at.me.record.hasConfirm = isAccept == 1;
            TellInterpreterRooms(at.me);
            at.world.Touch(at.me);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_INTERPRETER_CONFIRM_RESULT>();
}

// ---- The assistant ----

int oko_confctrl_invite_intelligent_assistant(uint32_t confHandle) {
    return Request("invite_intelligent_assistant", confHandle)
        .ByHost()
        .Do(InviteAssistant)
        .Answer<CONFCTRL_E_EVT_INVITE_INTELLIGENT_ASSISTANT_RESULT>();
}

int oko_confctrl_operate_intelligent_assistant(uint32_t confHandle, uint32_t operation) {
    return Request("operate_intelligent_assistant", confHandle, operation)
        .Do([=](Scene& at) -> uint32_t {
            // A conference that never had an assistant is treated like one whose assistant has
            // left: there is nothing to operate.
            if (at.conf.assistantState.value_or(kAssistantLeft) == kAssistantLeft) return sim::kNoSuchEntry;
            // Operation 0 brings the assistant back to state 1, while other numbers are stored as
            // the state unchanged. So 7 makes it leave, and the next operation is refused unless
            // it has joined again.
            SetAssistant(at, operation ? operation : kAssistantJoined);
            return 0;
        })
        .Answer<CONFCTRL_E_EVT_OPERATE_INTELLIGENT_ASSISTANT_RESULT>();
}

int oko_confctrl_set_qa_mode(uint32_t confHandle, uint32_t questionAnswerMode) {
    return Request("set_qa_mode", confHandle, questionAnswerMode)
        .ByHost()
        .Do([=](Scene& at) {
            at.conf.questionAnswerMode = questionAnswerMode;
            // Setting the present state again is what sends the new mode to everyone, so the mode
            // has to be stored first. If there was never an assistant, its state becomes 7 and
            // participants are told that.
            SetAssistant(at, at.conf.assistantState.value_or(kAssistantLeft));
        })
        .Answer<CONFCTRL_E_EVT_SET_QA_MODE_RESULT>();
}

int oko_confctrl_start_ar_assist(uint32_t confHandle, uint32_t arAssistType) {
    return Request("start_ar_assist", confHandle, arAssistType)
        .Do([=](Scene& at) {
            at.me.record.arAssistState = arAssistType;
            // The state is stored in the member's record, yet the conference is marked as changed
            // as well as the member.
            at.world.Touch(at.conf);
            at.world.Touch(at.me);
        })
        .Answer<CONFCTRL_E_EVT_START_AR_ASSIST_RESULT>();
}

/// What a digital human does while speaking for the user.
int oko_confctrl_report_zavo_job_state(uint32_t confHandle, const tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM& param) {
    // No step is attached to the request, so the report changes nothing in the conference.
    return Request("report_zavo_job_state", confHandle, param).Accept();
}
