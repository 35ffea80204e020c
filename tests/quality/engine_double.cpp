/*
 * Defines methods of NMXAdaptor, and one of AuxDataConfMang, so that the tests run without a real
 * engine. Calls of interest go through Note, which adds a line of text to the one EngineDouble and
 * returns the result that a test has set there. Joining a room instead posts a success notice to
 * the logic thread, which drives the conference on as an engine would.
 */
#include "quality/engine_double.h"

#include "confctrl/IConference.h"
#include "confctrl/NMXConferenceImpl.h"
#include "conffactory/ConfFactory.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/sdk/quality_records.h"
#include "sharing/AuxDataConfMang.h"

EngineDouble& EngineDouble::Get() {
    // The object is created at the first use and not deleted, so it still exists for code that
    // runs while the program ends.
    static auto& engine = *new EngineDouble;
    return engine;
}

// Joins the name and the numbers with spaces, so a result of 1 becomes "CpuAutoControlResult 1"
// and true is written as 1. Without arguments the name stands alone.
template <class... Args>
static tagSDKERR Note(const std::string& call, Args... args) {
    std::string text = call;
    ((text += ' ' + std::to_string(args)), ...);
    EngineDouble::Get().calls.push_back(text);
    return EngineDouble::Get().result;
}

// ---- Rooms ----

static std::atomic<uint32_t> g_confHandle;

tagSDKERR NMXAdaptor::RtcOnekeyJoinConf(uint32_t confHandle, uint32_t* joinId, uint32_t, const RoomUserInfo&,
                                        const MainRoomInfo&) {
    g_confHandle = confHandle;
    *joinId = 1;
    // The notice is posted, so it comes as a separate job and not from inside the join call.
    PostToLogic("room", [] {
        IConference* conf = GetConfFactory()->GetConfObject();
        // The user may have left before the job runs, and then there is no conference to tell.
        if (conf) {
            conf->GetNMXConference()->HandleRtcNotifyJoinRoomSuccess(
                {}, {}, {}, sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF, {});
        }
    });
    return 0;
}
uint32_t NMXAdaptor::RtcGetConfHandle() {
    return g_confHandle;
}
uint32_t NMXAdaptor::GetCurrentRoomHandle() {
    // This is the same number that a join hands out as its id.
    return 1;
}
tagSDKERR NMXAdaptor::RtcLeaveRoom(uint32_t) {
    return 0;
}

// ---- Watching ----

tagSDKERR NMXAdaptor::RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo> views, bool) {
    // The span belongs to the caller, so the views are copied for a test to read later.
    EngineDouble::Get().views.assign(views.begin(), views.end());
    return Note("RtcSetAllSvcVideo", views.size());
}
tagSDKERR NMXAdaptor::RtcMuteAllRemoteVideo(bool isMute) {
    return Note("RtcMuteAllRemoteVideo", isMute);
}
tagSDKERR NMXAdaptor::RtcSetAllSvcAux(std::span<SvcBindDecoderInfo> views) {
    return Note("RtcSetAllSvcAux", views.size());
}
tagSDKERR NMXAdaptor::RtcMuteAllRemoteAux() {
    return Note("RtcMuteAllRemoteAux");
}
void AuxDataConfMang::HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                                            std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                                            std::vector<QVOSDK::tagGeneralWatchItemParam>& shares) {
    // Each item goes to the end of one of the two lists in its old order. Whatever is neither a
    // share nor a whiteboard counts as video.
    for (const auto& item : items) {
        const bool isShare =
            item.watchType == QVOSDK::WATCH_AUX_SHARE || item.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
        (isShare ? shares : videos).push_back(item);
    }
}

// ---- The computer ----

void NMXAdaptor::CpuAutoControlResult(int32_t result) {
    Note("CpuAutoControlResult", result);
}
tagSDKERR NMXAdaptor::ReportDeviceStatus(const sorvik::nmx::SRTCDeviceStatus& status) {
    // The text of the status serves as the name of the call, as in "system freezed 1".
    return Note(status.desc, status.value);
}

// ---- Frames ----

tagSDKERR NMXAdaptor::EnableRtcAudioMixAllRawCallback() {
    return Note("EnableRtcAudioMixAllRawCallback");
}
tagSDKERR NMXAdaptor::EnableRtcVideoRawCallback() {
    return Note("EnableRtcVideoRawCallback");
}
tagSDKERR NMXAdaptor::EnableSpecifyNodesVQECallback(bool enable) {
    return Note("EnableSpecifyNodesVQECallback", enable);
}
