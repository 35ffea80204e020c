// What happens to shares without an action of the user. Tests start it.

#include "sim/share.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "confsdk/conference.h"
#include "nmx/nmx_engine.h"
#include "nmx_sdk/aux_messages.h"
#include "sim/data_conf.h"

namespace sim {

namespace {

using nmx::Engine;
using sorvik::nmx::AuxNativeSdkMsgType;

/// Which part of a message carries the values.
enum class Form : uint8_t {
    Params,  ///< both parameters
    Second,  ///< the first value is in the second parameter
    Word,    ///< the record has the first value
    Words,   ///< the record has both values
    Text     ///< the record has the text, and the first parameter the first value
};

constexpr uint32_t kNoMessage = 0;

// One event in the two ways it can be reported. HappenToShare uses the data columns while a
// conference of the data library is joined and the aux columns otherwise. The form beside a
// kNoMessage is not used, so its value does not matter there.
struct Row {
    ShareEvent event;
    uint32_t dataMessage;  ///< the message of the data conference; kNoMessage if it has none
    Form dataForm;
    uint32_t auxMessage;  ///< the message of the media engine
    Form auxForm;
};

using enum ShareEvent;
using enum Form;
using enum AuxNativeSdkMsgType;

// clang-format off
constexpr Row kRows[] = {
    {StartFailed, COMPT_MSG_AS_START_SHARE_FAILED, Second, AUX_NATIVE_SDK_MSG_START_SHARE_FAILED, Second},
    {StartAbandoned, kNoMessage, Second, AUX_NATIVE_SDK_MSG_START_SHARE_FAILED_DOTDATA, Second},
    {CaptureFailed, COMPT_MSG_AS_ON_SHARE_INIT_FAIL, Params, AUX_NATIVE_SDK_MSG_SHARE_INIT_FAIL, Params},
    {OutOfMemory, COMPT_MSG_AS_ON_OUT_OF_MEMORY, Word, AUX_NATIVE_SDK_MSG_OUT_OF_MEMORY, Params},
    {MonitorRemoved, COMPT_MSG_AS_ON_MONITOR_REMOVED, Params, AUX_NATIVE_SDK_MSG_MONITOR_REMOVED, Params},
    {SecondMonitorGone, COMPT_MSG_AS_ON_SECOND_MONITOR_DISCONNECT, Params, AUX_NATIVE_SDK_MSG_SECOND_MONITOR_DISCONNECT, Params},
    {ScreenLocked, COMPT_MSG_SCREEN_LOCK, Word, AUX_NATIVE_SDK_MSG_SHARE_SCREEN_LOCK, Params},
    {WindowInBackground, COMPT_MSG_AS_ON_SHARINGAPP_NOT_FOREGROUND, Params, AUX_NATIVE_SDK_MSG_SHARINGAPP_NOT_FOREGROUND, Params},
    {WindowState, COMPT_MSG_AS_ON_APPSHARINGSTATE, Word, AUX_NATIVE_SDK_MSG_APP_SHARING_STATE, Word},
    {CaptureFellBack, COMPT_MSG_AS_ON_CAPTURE_FALLBACK, Params, AUX_NATIVE_SDK_MSG_CAPTURE_FALLBACK, Params},
    {CaptureNeedsSwitch, COMPT_MSG_AS_ON_SWITCH_CAPTURE_TYPE, Word, AUX_NATIVE_SDK_MSG_SHARE_CAPTURE_TYPE_SWITCH, Params},
    {BackgroundAbility, COMPT_MSG_ANNO_DYNAMIC_BG_CAP, Params, AUX_NATIVE_SDK_MSG_ANNO_DYNAMIC_BG_CAP, Params},
    {DataNeeded, kNoMessage, Params, AUX_NMX_SDK_MSG_UPDATE_SHARE_DATA, Params},
    {EngineStopped, kNoMessage, Params, AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY, Params},
    {EngineRestarted, kNoMessage, Params, AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY, Params},
    {ControlTakenAway, kNoMessage, Params, AUX_NATIVE_SDK_MSG_REMOTE_CONTROL_DELETE_NOTIFY, Params},

    {RenderFailed, COMPT_MSG_AS_ON_SCREEN_RENDER_FAIL, Word, AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL, Params},
    {PictureChanged, COMPT_MSG_AS_ON_SCREEN_DATA, Params, AUX_NATIVE_SDK_MSG_SCREEN_DATA, Words},
    {Codec, COMPT_MSG_AS_ON_SHARE_CODEC_TYPE, Second, AUX_NATIVE_SDK_MSG_SHARE_CODEC_TYPE, Second},
    {PacketsLost, COMPT_SHCBK_MEDIA_HIGH_LOSS_RATE_MSG, Params, AUX_NATIVE_SDK_MSG_HIGH_LOSS_RATE, Params},
    {NoRecordingMemory, COMPT_MSG_AS_LOCAL_RECORD_STATE, Params, AUX_NATIVE_SDK_MSG_LOCAL_RECORD_STATE, Params},
    {WindowLoaded, kNoMessage, Params, AUX_NATIVE_SDK_MSG_LOAD_WINDOW, Params},

    {PutOut, CONF_MSG_ON_CONFERENCE_LEAVE, Params, kNoMessage, Params},
    {Lost, CONF_MSG_ON_CONFERENCE_JOIN_RESULT, Params, kNoMessage, Params},
    {Unreadable, CONF_MSG_DECRYPE_FAILED_COUNT, Params, kNoMessage, Params},
    {ServerBack, CONF_MSG_ON_MSP_CONNECT, Params, kNoMessage, Params},

    {TrackLog, COMPT_TRACK_LOG_MSG, Text, AUX_NATIVE_SDK_MSG_TRACK_LOG, Text},
    {ApiTrace, COMPT_TRACK_API_INFO_MSG, Text, kNoMessage, Text},
    {ThreadBlocked, kNoMessage, Text, AUX_NATIVE_SDK_MSG_MAIN_THREAD_BLOCK_NOTIFY, Text},
};
// clang-format on

struct Message {
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    std::string record = {};
};
// Puts the values where the form wants them. With the values 7 and 9, Params gives the parameters
// 7 and 9, Second gives 0 and 7 and drops the 9, and Words leaves both parameters 0 and puts 7 and
// 9 into the record.
Message MessageOf(Form form, uint32_t value, uint32_t secondValue, const std::string& text) {
    switch (form) {
        case Params:
            return {value, secondValue};
        case Second:
            return {0, value};
        case Word:
            return {0, 0, confsdk::Bytes(value)};
        case Words:
            return {0, 0, confsdk::Bytes(std::array{value, secondValue})};
        case Text:
            // One byte more than the text, so that the record includes the terminating zero.
            return {value, 0, {text.c_str(), text.size() + 1}};
    }
    // Reached only with a number that is none of the named forms.
    return {};
}

/// Runs `f` with the participant, if the user is in the media room of the same conference.
template <class F>
void WithMember(const Participant& who, F f) {
    // `world` lives until `f` has returned, so the member found through it is used only within
    // that time.
    Access world;
    Member* member = world.FindMember(who.Handle());
    // A participant who is gone gives no member and so no user either, which lets the one test
    // below cover both cases. The user is looked up in the participant's own meeting, not in
    // whichever meeting the user may be in.
    const Member* user = member ? member->meeting->User() : nullptr;
    if (user && user->isInRoom) f(*member);
}

}  // namespace

// Returns whether a message was raised. The data conference goes first: once one is joined, the
// media engine is not tried, even if the event has no data message. Without it, the user's meeting
// must share over the engine and the event must have an aux message.
bool HappenToShare(ShareEvent event, uint32_t value, uint32_t secondValue, const std::string& text) {
    // The result of the search is used without a test for the end, so each ShareEvent that can be
    // passed needs a row in kRows. A new event has to get its row together with its enumerator.
    const Row& row = *std::ranges::find(kRows, event, &Row::event);
    Access world;
    if (const confsdk::Conference* conf = confsdk::JoinedConference()) {
        // DataNeeded, for example, ends here with false, although the table has an aux message for
        // it.
        if (row.dataMessage == kNoMessage) return false;
        const Message message = MessageOf(row.dataForm, value, secondValue, text);
        conf->Raise({row.dataMessage, message.param1, message.param2, message.record});
        return true;
    }
    const Meeting* meeting = world.UsersMeeting();
    const bool isOverEngine = meeting && meeting->info.sharesOverEngine;
    // PutOut, for example, gives false here, because it has a message of the data conference only.
    if (!isOverEngine || row.auxMessage == kNoMessage) return false;
    const Message message = MessageOf(row.auxForm, value, secondValue, text);
    Engine::Get().RaiseAux(row.auxMessage, message.param1, message.param2, message.record);
    return true;
}

// Raises the notice that a watched user shares, with the participant's userNo. It does not itself
// start a share in the world, so it suits a participant whose share is already there.
void ResumeShare(const Participant& who) {
    constexpr uint32_t kShare = 1;
    WithMember(who, [](const Member& member) {
        Engine::Get().RaiseAux(AUX_NATIVE_SDK_MSG_WATCH_USER_START_SHARE,
                               sorvik::nmx::AuxWatchedUser{member.userNo, kShare});
    });
}

// Sends only the notice with the participant's userNo. The strokes kept in the meeting's papers
// are not touched here; Page::Erase is what removes those.
void WipeAnnotation(const Participant& who) {
    WithMember(who, [](const Member& member) {
        Engine::Get().RaiseAux(AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY,
                               sorvik::nmx::AuxAnnoStop{{}, member.userNo});
    });
}

void DrawOnWhiteBoard(const Participant& who) {
    WithMember(who, [](Member& member) {
        Papers& papers = member.meeting->papers;
        Page* page = papers.Shown();
        // While the whiteboard shows no existing page, nothing is drawn and no notice goes out.
        if (!page) return;
        // One diagonal from (100, 100) to (200, 200). The user id 0 marks it as drawn through the
        // media engine, so `who` decides only which meeting's whiteboard gets the stroke. Its id
        // comes from the same counter as the page numbers.
        page->strokes.push_back({papers.NewNumber(), 0, {{100, 100}, {200, 200}}});
        // The notice carries no data, so the stroke has to be on the page before it is raised.
        Engine::Get().RaiseAux(AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY, 0, 0, {});
    });
}

/// The library frees the copied measurement.
void MeasureShare(uint32_t kind, const void* measurement, size_t length) {
    // The message gets a copy of its own, so the caller keeps `measurement` and may discard it
    // after the return. `length` serves only for copying and is not put into the track.
    sorvik::nmx::AuxCommonTrack track{static_cast<sorvik::nmx::AuxCommonTrack::Kind>(kind),
                                      std::malloc(length)};
    std::memcpy(track.data, measurement, length);
    Engine::Get().RaiseAux(AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK, track);
}

}  // namespace sim
