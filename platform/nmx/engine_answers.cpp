/*
 * Maps the name of an occasion to the events that the engine's handler then receives. FindAnswer
 * searches the table kAnswers, and the caller runs the `tell` function of the row with the
 * recorded call and a failure code. Arguments are recorded as text and turned back into the types
 * that the event takes. Events that just repeat the call's arguments share one template, while the
 * others have a lambda of their own.
 */
#include "nmx/engine_answers.h"

#include <algorithm>
#include <cstdlib>
#include <type_traits>
#include <utility>

#include "media/note.h"

namespace nmx {
namespace {

using namespace sorvik::nmx;
using Handler = ISRTCEngineEventHandler;
using sim::Call;

// Reads decimal text. Text without a leading number gives 0, "-1" wraps to 4294967295, and a
// missing argument throws std::out_of_range.
uint32_t Number(const Call& call, size_t arg) {
    return static_cast<uint32_t>(std::strtoul(call.args.at(arg).c_str(), nullptr, 10));
}
// The pointer belongs to the call, so it is only good while the call exists.
const char* Text(const Call& call, size_t arg) {
    return call.args.at(arg).c_str();
}

// The event's parameter type picks the conversion: const char* gets the text itself, and other
// types are cast from the number. "-1" for an int32_t passes through 4294967295 and comes out as
// -1 again.
template <class Param>
Param ArgOf(const Call& call, size_t arg) {
    if constexpr (std::is_same_v<Param, const char*>) {
        return Text(call, arg);
    } else {
        return static_cast<Param>(Number(call, arg));
    }
}
// Pairs the parameters with the arguments by position. For an event that takes a text and a
// number, the arguments "room" and "3" become event("room", 3). An event without parameters leaves
// `call` unused, hence the attribute.
template <class... Params, size_t... args>
void Pass(void (Handler::*event)(Params...), Handler& handler, [[maybe_unused]] const Call& call,
          std::index_sequence<args...>) {
    (handler.*event)(ArgOf<Params>(call, args)...);
}
// Deduces the parameter types from the event and numbers them from 0, so the call must have at
// least as many arguments as the event has parameters.
template <class... Params>
void Pass(void (Handler::*event)(Params...), Handler& handler, const Call& call) {
    Pass(event, handler, call, std::index_sequence_for<Params...>());
}
/// Reports the event with the arguments of the call.
template <auto event>
void ReportWithCallArgs(Handler& handler, const Call& call, uint32_t) {
    // The event is a template argument, not a captured value, so each instance is a plain function
    // that fits the `tell` pointer of a row. The failure code is ignored.
    Pass(event, handler, call);
}

SRTCLocalVideoStreamState StateOf(uint32_t failure) {
    return failure ? SRTC_LOCAL_VIDEO_FAILED : SRTC_LOCAL_VIDEO_CAPTURING;
}

// The lambdas capture nothing, since only then do they convert to function pointers. Text(call, 1)
// in a row means the second argument that was noted, so a change to the order of a method's noted
// arguments must be repeated here.
constexpr AnswerRow kAnswers[] = {
    // ---- The connection to the media servers ----
    {"setMrcDetectResult",
     [](Handler& handler, const Call& call, uint32_t) { handler.onMrcDetectJoinRoomFailed(Text(call, 1)); }},
    {"onMediaNetwrokInfoNotify",
     [](Handler& handler, const Call& call, uint32_t) {
         // A local copy; the handler gets a pointer that is only valid during the event.
         const auto info = call.As<MediaNetworkInfo>();
         handler.onMediaNetwrokInfoNotify(Text(call, 0), &info);
     }},
    {"onPacketParseErrorNotify", ReportWithCallArgs<&Handler::onPacketParseErrorNotify>},
    {"onMrcNetStatusNotify", ReportWithCallArgs<&Handler::onMrcNetStatusNotify>},
    {"onMrcDeviceStatusNotify", ReportWithCallArgs<&Handler::onMrcDeviceStatusNotify>},

    // ---- The user's pictures. If a test plans a failure, its code is also the reason ----
    {"startPreview",
     [](Handler& handler, const Call& call, uint32_t failure) {
         // The state is told for success and failure alike, with the code 0 as the reason on
         // success. The first frame is reported only afterwards and only on success.
         handler.onLocalVideoStateChanged(StateOf(failure), SRTCLocalVideoStreamStateReason(failure),
                                          Text(call, 1));
         if (!failure) handler.onFirstVideoFrameNotify(true);
     }},
    {"muteLocalVideo",
     [](Handler& handler, const Call& call, uint32_t failure) {
         handler.onLocalVideoStateChanged(StateOf(failure), SRTCLocalVideoStreamStateReason(failure),
                                          Text(call, 1));
         if (!failure) handler.onFirstLocalVideoFrame(0);
     }},
    {"onCameraStatus",
     [](Handler& handler, const Call& call, uint32_t) {
         const tagNmxCameraStatusInfo info{
             .isPreview = Number(call, 0), .cameraIndex = 0, .errorCode = Number(call, 1)};
         handler.onCameraStatus(&info);
     }},
    {"loadBackgroundProcessModel",
     [](Handler& handler, const Call& call, uint32_t failure) {
         constexpr uint32_t kReady = 5;
         // The ability is told before the result, even when the result is a failure.
         handler.onBackGroundProcessAbilityNotify(Number(call, 5));
         handler.onBackGroundProcessResultNotify(failure ? failure : kReady);
     }},
    {"enableSuperResolution",
     [](Handler& handler, const Call& call, uint32_t failure) {
         // A failure reports 0, whatever was asked for; success repeats the first argument.
         handler.onSuperResolutionStateChangedNotify(failure ? 0 : Number(call, 0));
     }},
    {"mediaCapControl",
     [](Handler& handler, const Call& call, uint32_t failure) {
         // The three events share one signature, so the requested type can pick one by index.
         constexpr decltype(&Handler::onCloudVirtualBackgroundErrorNotify) kEvents[] = {
             &Handler::onCloudVirtualBackgroundErrorNotify, &Handler::onCloudAINoiseReductionErrorNotify,
             &Handler::onCloudPNRNoiseReductionErrorNotify};
         // Stops the build if the last type and the table no longer agree, as a missing event
         // would make the index below run past the end.
         static_assert(std::size(kEvents) == SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION + 1,
                       "one event for each SRTCMediaCapType, in its order");
         const auto asked = call.As<SRTCMediaCapControl>();
         tagSRTCMediaCapControlResult result{};
         // The type is also the index of the entry to fill; the other entries stay zero. It must
         // be one of the types covered by kEvents.
         auto& entry = result.entries[asked.type];
         entry.operate = asked.operate;
         entry.result = failure;
         if (failure) media::Put(entry.message, "refused by the server");
         (handler.*kEvents[asked.type])(&result);
     }},

    // ---- Sounds that are played or shared ----
    {"StartAudioFile",
     [](Handler& handler, const Call&, uint32_t failure) { handler.onAudioStartPlayResultNotify(failure); }},
    {"enableAudioShare",
     [](Handler& handler, const Call& call, uint32_t failure) {
         // The first argument counts as true unless it is 0. The failure code goes along as a
         // signed number.
         handler.onRecvAudioShare(Number(call, 0) != 0, static_cast<int32_t>(failure));
     }},
    {"onRecvShareSound", ReportWithCallArgs<&Handler::onRecvShareSound>},

    // ---- The user's own sound ----
    {"onVoiceprintRecordResultNotify",
     [](Handler& handler, const Call& call, uint32_t failure) {
         const SRTCVoiceprintRecordResult result{Text(call, 0), {Number(call, 1), failure, 0, 0}};
         handler.onVoiceprintRecordResultNotify(&result);
     }},
    {"onAudioPacketVadNotify", ReportWithCallArgs<&Handler::onAudioPacketVadNotify>},
    {"onBGMDetectResult", ReportWithCallArgs<&Handler::onBGMDetectResult>},
    {"onHowlingUpDetected", ReportWithCallArgs<&Handler::onHowlingUpDetected>},
    {"onHowlingDownDetected", ReportWithCallArgs<&Handler::onHowlingDownDetected>},
    {"onEchoDetectionNotify",
     [](Handler& handler, const Call& call, uint32_t) {
         // The designated initializer zeroes the fields that it does not name, and the user id is
         // then copied in from the call.
         SRTCAudioEchoDetectInfo echo{.userId = "", .acceptability = 1};
         media::Put(echo.userId, call.args.at(0));
         handler.onEchoDetectionNotify(&echo);
     }},
    {"onVoicePnrDetectNotify",
     [](Handler& handler, const Call& call, uint32_t) {
         const tagSRTCPnrDamageInfo damage{{1, Number(call, 0)}};
         handler.onVoicePnrDetectNotify(&damage);
         // This occasion raises two events. The second has a fixed text that does not depend on
         // the argument.
         handler.onPnrDamageVqmNotify(R"({"damaged":1})");
     }},
    {"onAudioInterruptNotify",
     [](Handler& handler, const Call& call, uint32_t) {
         const tagAudioInterruptSTRU interrupt{.sourceType = 1, .forceType = 0, .hintType = Number(call, 0)};
         handler.onAudioInterruptNotify(&interrupt);
     }},
    {"onLocalAudioSysApiErrNotify",
     [](Handler& handler, const Call& call, uint32_t) {
         constexpr uint32_t kRecordingFailed = 8;
         const SRTCAudioDeviceErrInfo error{
             .iAudioDevice = Number(call, 0), .iErrCode = Number(call, 1), .values = {}, .text = ""};
         handler.onLocalAudioSysApiErrNotify(error);
         // The general error is told for any device; this second report, with the same error code,
         // follows only for the microphone.
         const SRTCMicRecordErrInfo recording{kRecordingFailed, error.iErrCode};
         if (error.iAudioDevice == SRTC_DEVICE_MICROPHONE) handler.onMicRecordErrNotify(&recording);
     }},
    {"onAppVolumeChanged", ReportWithCallArgs<&Handler::onAppVolumeChanged>},

    // ---- What the engine measures of itself ----
    {"onAddMeetingUserTrack", ReportWithCallArgs<&Handler::onAddMeetingUserTrack>},
    {"onAddNmxTrack", ReportWithCallArgs<&Handler::onAddNmxTrack>},
    {"onWssLogReport", ReportWithCallArgs<&Handler::onWssLogReport>},
};

}  // namespace

// The name must match exactly, including unusual spellings such as "onMediaNetwrokInfoNotify". The
// result points into a constant table, so it stays valid and must not be freed.
const AnswerRow* FindAnswer(std::string_view occasion) {
    const auto* found = std::ranges::find(kAnswers, occasion, &AnswerRow::occasion);
    return found == std::end(kAnswers) ? nullptr : found;
}

}  // namespace nmx
