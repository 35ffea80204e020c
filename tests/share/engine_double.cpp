/*
 * Stands in for the engine by defining methods of NMXAdaptor that log each request as a line of
 * text and mostly report success. Tests collect the log with engine::Asked(), read the bytes of
 * auxiliary calls with LastData, and choose results with FailCalls. All of this lives in plain
 * globals without a lock, so the engine:: functions reach them through RunOnLogic. Joining a room
 * is answered later by a posted success event.
 */
#include "engine_double.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "confctrl/IConference.h"
#include "confctrl/NMXConferenceImpl.h"
#include "conffactory/IConfFactory.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmx_sdk/aux_calls.h"
#include "nmxadaptor/NMXAdaptor.h"

using namespace sorvik::nmx;

namespace {

uint32_t g_confHandle = 0;
uint32_t g_room = 0;
std::vector<std::string> g_asked;
// A person's number is the position here plus one, so entries may only be appended; removing one
// would renumber the rest.
std::vector<std::string> g_people;
std::map<uint32_t, std::string> g_data;
// Results by function id. One that is set stays for later tests in the same process until
// FailCalls sets it back to 0.
std::map<uint32_t, uint32_t> g_failures;

// Appends each number after a space, and a bool as 0 or 1: Note("EnableAudioShare", true) gives
// "EnableAudioShare 1". Tests compare these texts literally.
void Note(const std::string& operation, auto... values) {
    std::string text = operation;
    ((text += ' ' + std::to_string(values)), ...);
    g_asked.push_back(text);
}

}  // namespace

std::vector<std::string> engine::Asked() {
    return RunOnLogic("Asked", [] { return std::exchange(g_asked, {}); });
}
std::string engine::LastData(uint32_t function) {
    // Empty when the function has not been called.
    return RunOnLogic("LastData", [&] { return g_data[function]; });
}
void engine::FailCalls(uint32_t function, uint32_t result) {
    RunOnLogic("FailCalls", [&] { g_failures[function] = result; });
}
uint64_t engine::NumberOf(const std::string& rtcUserId) {
    return RunOnLogic("NumberOf", [&] { return NMXAdaptor::GetUserNoByUserId(rtcUserId); });
}

// ---- Rooms and people ----

tagSDKERR NMXAdaptor::RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* joinId, uint32_t, const RoomUserInfo&,
                                        const MainRoomInfo&) {
    g_confHandle = confHandle;
    *joinId = ++g_room;
    // Posted so that joinId is set before the success is handled. The conference is looked up only
    // then, as it may be gone.
    PostToLogic("room", [] {
        if (IConference* conf = GetConfFactory()->GetConfObject()) {
            conf->GetNMXConference()->HandleRtcNotifyJoinRoomSuccess({}, {}, {},
                                                                     SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF, {});
        }
    });
    return 0;
}
uint32_t NMXAdaptor::RtcGetConfHandle() {
    return g_confHandle;
}
uint32_t NMXAdaptor::GetCurrentRoomHandle() {
    return g_room;
}
tagSDKERR NMXAdaptor::RtcLeaveRoom(uint32_t) {
    return 0;
}
uint64_t NMXAdaptor::GetUserNoByUserId(const std::string& userId) {
    // 0 is kept for nobody, and GetUserIdByUserNo turns it back into an empty id.
    if (userId.empty()) return 0;
    const auto found = std::find(g_people.begin(), g_people.end(), userId);
    // Computed before push_back, which can invalidate the iterator. For a new id after two people,
    // found is the end, so the number is 2 + 1 = 3, the place it then takes.
    const auto number = found - g_people.begin() + 1;
    if (found == g_people.end()) g_people.push_back(userId);
    return static_cast<uint64_t>(number);
}
std::string NMXAdaptor::GetUserIdByUserNo(uint64_t userNo) {
    return userNo >= 1 && userNo <= g_people.size() ? g_people[userNo - 1] : std::string();
}

// ---- The auxiliary stream ----

uint32_t NMXAdaptor::AuxSendAnnotationData(const AuxNativeSdkCallRecord& call) {
    Note("call", call.functionId);
    // Copied by length, so zero bytes inside the record are kept and the caller's buffer may go.
    g_data[call.functionId].assign(static_cast<const char*>(call.data), call.dataLength);
    if (call.functionId == AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE) {
        // Static because the caller gets a pointer to the array and reads it after this call has
        // returned. Each hit test finds strokes 3 and 4.
        static constexpr uint32_t kStrokes[] = {3, 4};
        const auto& test = *static_cast<const AuxHitTest*>(call.data);
        *test.annoIds = kStrokes;
        *test.count = std::size(kStrokes);
    }
    // An id without a set result yields 0. A call that is made to fail has still been logged and
    // its data stored.
    return g_failures[call.functionId];
}
void NMXAdaptor::StartScreenShare(const SRTCScreenShareParam& param) {
    Note("StartScreenShare", param.shareHwnd, param.timeStamp);
}
void NMXAdaptor::StopScreenShare() {
    Note("StopScreenShare");
}
void NMXAdaptor::StartCameraShare(const std::string& cameraName, const std::string&, uint32_t, uint32_t) {
    // The name goes into the operation text because Note takes only numbers as values.
    Note("StartCameraShare " + cameraName);
}
void NMXAdaptor::StartWhiteBoardShare(const SRTCWbShareParam& param) {
    Note("StartWhiteBoardShare", param.width, param.height, param.timeStamp);
}
void NMXAdaptor::StopWhiteBoardShare() {
    Note("StopWhiteBoardShare");
}
tagSDKERR NMXAdaptor::RtcSetShareComputerSound(bool enable) {
    Note("ShareComputerSound", enable);
    return 0;
}
tagSDKERR NMXAdaptor::RtcEnableAudioShare(bool enable) {
    Note("EnableAudioShare", enable);
    return 0;
}
uint32_t NMXAdaptor::RemoteControlAction(const std::string& userId, SRTCRemoteControlAction action) {
    Note("RemoteControl " + userId, static_cast<uint32_t>(action));
    return 0;
}
void NMXAdaptor::RtcStartIndAnno(const SRTCIndAnnoParam& param) {
    Note(std::string("StartIndAnno ") + param.userId);
}
uint32_t NMXAdaptor::RtcStopIndAnno(const std::string& userId) {
    Note("StopIndAnno " + userId);
    return 0;
}
bool NMXAdaptor::RtcGetEnableCollaborateShare() {
    return true;
}
