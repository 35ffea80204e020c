/*
 * Turns the engine's messages about shares into calls on the logic thread. HandleAuxNativeSDKMsg
 * takes over the memory on the engine's thread and posts the message; HandleAuxMessage then looks
 * for its type in kRows and runs the handler of that row. Handlers pass the event to the current
 * share policy, to the share notices or to the user interface. They only borrow the data, which is
 * freed when the posted task is destroyed. A new kind of message needs a row in the table, and a
 * handler if none of the templates fits.
 */
#include "sharing/AuxMessages.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareNotices.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "nmx_sdk/aux_messages.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_track.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/Settings.h"

using namespace sorvik::nmx;
using QVOSDK::IQvoPrivateConfShareNotifyCallback;

namespace {

/// Frees memory that the engine has handed over.
struct FreeMemory {
    // The memory has to come from malloc or a related function, since delete would not match it.
    void operator()(void* data) const { std::free(data); }
};
using EngineMemory = std::unique_ptr<void, FreeMemory>;

// Two codes for the same condition. OnStartFailed accepts both, OnStartAbandoned only this one.
constexpr uint32_t kOutOfMemory = 0xF00005;
constexpr uint32_t kCaptureOutOfMemory = 1002;

// With a dot, a call goes to the facade's own function; with an arrow, it goes straight to the
// current policy. StartScreenShareNotify exists in both, and only the facade's version checks the
// mode and sends the kept data frequency.
AuxDataConfMang& Facade() {
    return AuxDataConfMang::GetInstance();
}

// Owns the memory of one message. It can be moved but not copied, so each block is freed exactly
// once.
class AuxMessage {
public:
    // The engine's record loses its pointer here, so that nobody can take the same memory twice.
    // Members are initialized in the order of their declaration, so m_data must stay declared
    // before m_length, which reads it. Without data, the length is 0 whatever the engine has
    // written.
    explicit AuxMessage(AuxNativeSdkMsg& msg)
        : type(msg.type),
          param1(msg.param1),
          param2(msg.param2),
          m_data(std::exchange(msg.data, nullptr)),
          m_length(m_data ? msg.dataLength : 0) {
        // This record points to a second block of memory, which has to be freed too. As() can be
        // used here because m_data and m_length are already set.
        const auto* track = type == AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK ? As<AuxCommonTrack>() : nullptr;
        if (track) m_trackData.reset(track->data);
    }

    /// Null if the message has no data, or less than a Record.
    template <class Record>
    Record* As() const {
        // Longer data is accepted, and the rest is ignored. An empty message gives null for every
        // Record, because no type has a size of 0.
        return m_length >= sizeof(Record) ? static_cast<Record*>(m_data.get()) : nullptr;
    }
    std::string Text() const {
        const auto* text = static_cast<const char*>(m_data.get());
        // The text may lack its final zero, so the search for it ends at the length of the data.
        return text ? std::string(text, strnlen(text, m_length)) : std::string();
    }
    MsgPayload CopyData() const { return MsgPayload::CopyBytes(m_data.get(), m_length); }

    uint32_t type;
    uint32_t param1;
    uint32_t param2;

private:
    EngineMemory m_data;
    EngineMemory m_trackData;
    uint32_t m_length;
};

// ---- Messages that need more than one call ----

void OnJoined(const AuxJoinInfo& join) {
    LOG(Info) << "onAuxJoinConfNotify. confHanlde: " << join.confHandle;
    // The policy gets the handle before the user interface hears of the joining, so that a
    // reaction to the notice finds it set.
    Facade()->SetDataConfParam(join.confHandle);
    const tagQvoDataConfJoinResult result{join.confHandle, join.isSupportShareStrategy, 1};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_JOINRESULT>(0, 0, &result);
}

void OnScreenSize(const AuxScreenSize& sizeParam) {
    LOG_VALUES(Info, sizeParam.width, sizeParam.height);
    tagQvoAuxScreenSize size{};
    COPY_FIELDS(size, sizeParam, width, height, userNo);
    auto& people = ParticipantUserHelper::GetInstance();
    // Goes from the engine's number to its id, and from that to the userId. The pair is stored
    // before the notice is sent, so that whoever receives the notice can look up the sharer by
    // number.
    people.SetUserIdByUserNo(size.userNo,
                             people.GetUserIdByRtcUserId(NMXAdaptor::GetUserIdByUserNo(size.userNo)));
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO>(sizeParam.width, size.height, &size);
}

/// The engine cannot capture what the user shares. This ends the share like a refused start.
void OnCaptureFailed(uint32_t errorCode) {
    // A code of 0 would be taken for a successful start and the share would run, so it is replaced
    // by a general failure.
    Facade().StartScreenShareNotify(errorCode != 0 ? tagSDKERR{errorCode} : tagSDKERR{SDKERR_FAILED});
}

void OnStartFailed(uint32_t errorCode) {
    constexpr bool kIsTold = true;  // the share itself reports the failure to the application
    share::OnStartFailed(errorCode, kIsTold);
    OnCaptureFailed(errorCode);
    // Lack of memory is told in addition to the failed start, as a message of its own.
    if (errorCode == kCaptureOutOfMemory || errorCode == kOutOfMemory) {
        share::OnMessage(QVOSDK::DATA_CONF_OUT_OF_MEMORY);
    }
}

/// The engine gives up a start. If a share runs, that one goes on, and only a usage event is sent.
void OnStartAbandoned(uint32_t errorCode) {
    constexpr bool kIsTold = true;
    if (!Facade()->IsInSendShare()) return OnStartFailed(errorCode);
    share::OnStartFailed(errorCode, kIsTold);
    // OnCaptureFailed is left out here, because a failure reported to the policy would end the
    // share that runs.
    if (errorCode == kOutOfMemory) share::OnMessage(QVOSDK::DATA_CONF_OUT_OF_MEMORY);
}

void OnAnnotationStopped(const AuxAnnoStop& stop) {
    LOG(Info) << "userNo:" << stop.userNo;
    const uint32_t userId =
        ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(NMXAdaptor::GetUserIdByUserNo(stop.userNo));
    if (userId == 0) return;  // with an empty id, the engine would end the user's own annotation
    // The layer is closed before the application hears of it.
    Facade()->StopShareAnnotation(userId);
    Tell(&IQvoPrivateConfShareNotifyCallback::OnUserAnnoStatusNotify, userId, 0u);
}

/// Also gives up a share that was to go on after a break.
void OnScreenLocked() {
    const std::optional<DataShareParam>& kept = CurrentWishes().share;
    // This comes before the check below, because during a break nothing is being sent and the
    // function would return without giving up the kept share. A whiteboard is kept, since it does
    // not show the screen.
    if (kept && kept->shareType != DataShareParam::kWhiteBoard) CurrentRejoin().GiveUpShare();
    if (!Facade()->IsInSendScreenShare()) return;
    // Set before StopShare, which can report the end at once. A flag set afterwards would come too
    // late for that report.
    Facade()->SetShareStopFlag();
    Facade()->StopShare();
    LOG(Info) << "stop current sharescreen by screen lock";
}

std::string CurrentConfId() {
    ConfInfoRecord* conf = CurrentConf();
    return conf ? conf->confStatus.confId : "";
}

/// Sends each kind of measurement as a usage event.
void NmxCommonTrack(const AuxCommonTrack& track) {
    LOG(Info) << "kind: " << track.kind;
    // The data belongs to the AuxMessage and is freed with it, so the cases below read it at once
    // and must not free it.
    if (!track.data) return;
    // The pointer has no type, and `kind` alone tells which record it points to. A kind without a
    // case is logged above and otherwise ignored.
    switch (track.kind) {
        case AuxCommonTrack::kIdrRequest: {
            const auto& request = *static_cast<const AuxIdrRequest*>(track.data);
            UtEventNotify::AddUtEventSendKeyFrameRequst(request.mediaType, request.reason, request.count,
                                                        request.ssrc);
            break;
        }
        case AuxCommonTrack::kJitterBufferReinit: {
            const auto& reinit = *static_cast<const AuxJitterBufferReinit*>(track.data);
            UtEventNotify::AddUtEventReInitJb(reinit.mediaType, static_cast<int32_t>(reinit.reason),
                                              reinit.ssrc);
            break;
        }
        case AuxCommonTrack::kTmmbr: {
            UtTmmbrInfo info;
            // Fields are copied by name, so a new one reaches the usage event only if it is added
            // to this list.
            COPY_FIELDS(info, *static_cast<const AuxTmmbr*>(track.data), mediaType, tmmbr, state, stateType,
                        lostRate, curRecBitrate, curSendBitrate, jitter, delay, maxTmmbr);
            UtEventNotify::AddUtEventTmmbrInfoTrack(info);
            break;
        }
        case AuxCommonTrack::kCpuControl: {
            const auto& control = *static_cast<const AuxCpuControl*>(track.data);
            UtEventNotify::AddUtEventCpuAutoControlResult(static_cast<int32_t>(control.operateResult),
                                                          control.level, control.height);
            break;
        }
    }
}

/// The engine asks which name to show beside a participant's strokes.
void UpdateAnnoName(const AuxMessage& msg) {
    // Points into the message's own memory. The name is written there, and the same record goes
    // back as the answer.
    auto* name = msg.As<SRTCAnnoName>();
    if (!name) return;
    if (const auto annotator = DataLogicManager::FindAnnotator(name->userNo)) {
        CopyText(name->name,
                 GetSettings().TextInLocalLanguage(annotator->name, annotator->aliasCN, annotator->aliasEN));
    }
    // The engine gets an answer even if the annotator is not found. The record then goes back as
    // it came.
    NMXAdaptor::SetAnnoName(*name);
}

// ---- Records that are only passed on ----

void OnWindowState(const uint32_t& state) {
    // This and the next functions give each record a handler with one typed parameter, from which
    // WithRecord learns what to expect.
    share::OnAppSharingState(state);
}
void OnScreenData(const AuxScreenDataChange& change) {
    share::OnScreenData(change.value1, change.value2);
}
void OnShareWatched(const AuxWatchedUser& sharer) {
    // The policy is looked up for each message, because it may have been replaced since the last
    // one.
    Facade()->HandleWatchingUserStartShare(sharer);
}
void OnShareNotWatched(const AuxWatchedUser& sharer) {
    Facade()->HandleCancelWatchAux(sharer);
}
void OnWhiteBoardStarted(const WbBoardInfo& board) {
    Facade()->StartWhiteBoardMediaSuccess(board);
}

// ---- All messages ----

const char* MessageName(uint32_t type) {
    switch (type) {
// The engine's list of messages is expanded into one case for each, with the name as text. A
// message added to the list thus gets its name in the log without a change here.
#define NMX_AUX_MESSAGE_NAME(id, name) \
    case id:                           \
        return #name;
        NMX_AUX_MESSAGES(NMX_AUX_MESSAGE_NAME)
#undef NMX_AUX_MESSAGE_NAME
        default:
            return "unknown";
    }
}

struct MessageRow {
    uint32_t type;
    // A plain function pointer, so a lambda in the table must not capture anything.
    void (*handle)(const AuxMessage& msg);
};

// Record is deduced from the parameter of `handle`, so a row names only the function.
// WithRecord<&OnJoined> looks for an AuxJoinInfo and warns, without calling OnJoined, if the data
// is shorter than that.
template <class Record>
void CallWithRecord(const AuxMessage& msg, void (*handle)(const Record&)) {
    const auto* record = msg.As<Record>();
    record ? handle(*record) : LOG(Warn) << "params is null";
}
/// For a message with a record, which `handle` takes.
template <auto handle>
void WithRecord(const AuxMessage& msg) {
    CallWithRecord(msg, handle);
}
/// For a message that is passed on to the share without anything else.
template <void (SharePolicy::*method)()>
void CallPolicy(const AuxMessage& /*msg*/) {
    // This copy keeps the policy alive until the call returns, even if the call leads to its
    // replacement.
    const std::shared_ptr<SharePolicy> policy = Facade().operator->();
    ((*policy).*method)();
}
// The message is a template argument, not a captured value, so that each use is a plain function
// that fits into a row.
template <QVOSDK::tagDataConfNotifyMessageType message>
void TellApplication(const AuxMessage& /*msg*/) {
    share::OnMessage(message);
}

// The order of rows does not matter as long as each type occurs once; of two rows with the same
// type, only the first would be used. Messages differ in which parameter holds the value: the
// capture type comes in param1, the error of a failed start in param2. Check this for each new
// row.
constexpr MessageRow kRows[] = {
    {AUX_NATIVE_SDK_MSG_JOIN, WithRecord<&OnJoined>},
    {AUX_NATIVE_SDK_MSG_TRACK_LOG,
     [](const AuxMessage& msg) { share::OnTrackLog(CurrentConfId(), msg.param1, msg.Text().c_str()); }},
    {AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK, WithRecord<&NmxCommonTrack>},
    {AUX_NATIVE_SDK_MSG_MAIN_THREAD_BLOCK_NOTIFY,
     [](const AuxMessage& msg) { Track_TimeTakenDotData(msg.Text().c_str()); }},

    // The user's own share
    {AUX_NATIVE_SDK_MSG_START_SHARE_RESULT, CallPolicy<&SharePolicy::StartScreenShareTrack>},
    {AUX_NATIVE_SDK_MSG_START_SHARE_FAILED, [](const AuxMessage& msg) { OnStartFailed(msg.param2); }},
    {AUX_NATIVE_SDK_MSG_START_SHARE_FAILED_DOTDATA,
     [](const AuxMessage& msg) { OnStartAbandoned(msg.param2); }},
    {AUX_NATIVE_SDK_MSG_SHARE_INIT_FAIL,
     [](const AuxMessage& msg) {
         share::OnInitFailed(msg.param1, msg.param2);
         // Besides the report, the share has to end, or it would wait for a start until its time
         // limit.
         OnCaptureFailed(msg.param2);
     }},
    {AUX_NMX_SDK_MSG_UPDATE_SHARE_DATA, CallPolicy<&SharePolicy::UpdateShare>},
    {AUX_NATIVE_SDK_MSG_SHARE_SCREEN_LOCK, [](const AuxMessage&) { OnScreenLocked(); }},
    {AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY, CallPolicy<&SharePolicy::StopShareByReconnect>},
    {AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY, CallPolicy<&SharePolicy::ReStartShareAfterReconnect>},
    {AUX_NATIVE_SDK_MSG_SECOND_MONITOR_DISCONNECT,
     [](const AuxMessage&) { share::OnSecondMonitorGone(Facade()->IsInSendShare()); }},
    {AUX_NATIVE_SDK_MSG_CAPTURE_TYPE,
     [](const AuxMessage& msg) { DataLogicManager::GetInstance().OnCapTypeChange(msg.param1); }},
    {AUX_NATIVE_SDK_MSG_SHARE_CAPTURE_TYPE_SWITCH,
     [](const AuxMessage&) { share::OnCaptureTypeNeedsSwitch(); }},
    {AUX_NATIVE_SDK_MSG_CAPTURE_FALLBACK, [](const AuxMessage&) { share::OnCaptureFallback(); }},
    {AUX_NATIVE_SDK_MSG_OUT_OF_MEMORY, TellApplication<QVOSDK::DATA_CONF_OUT_OF_MEMORY>},
    {AUX_NATIVE_SDK_MSG_MONITOR_REMOVED, TellApplication<QVOSDK::DATA_CONF_MONITOR_REMOVED>},
    {AUX_NATIVE_SDK_MSG_SHARINGAPP_NOT_FOREGROUND,
     TellApplication<QVOSDK::DATA_CONF_SHARED_APP_NOT_FOREGROUND>},
    {AUX_NATIVE_SDK_MSG_APP_SHARING_STATE, WithRecord<&OnWindowState>},
    {AUX_NATIVE_SDK_MSG_REMOTE_CONTROL_DELETE_NOTIFY, CallPolicy<&SharePolicy::RemoteCtrlLost>},

    // Shares of others
    {AUX_NATIVE_SDK_MSG_WATCH_USER_START_SHARE, WithRecord<&OnShareWatched>},
    {AUX_NATIVE_SDK_MSG_WATCH_USER_RECEIVE_SHARE, WithRecord<&OnShareWatched>},
    {AUX_NATIVE_SDK_MSG_CALCEL_WATCH_USER_RECEIVE_SHARE, WithRecord<&OnShareNotWatched>},
    {AUX_NATIVE_SDK_MSG_LOAD_WINDOW, CallPolicy<&SharePolicy::NotifyLoadWindow>},
    {AUX_NATIVE_SDK_MSG_RECV_FIRST_KEY_FRAME_NOTIFY,
     [](const AuxMessage& msg) {
         // The posted message outlives this one, whose data is freed after the handler, so it gets
         // a copy.
         MsgCenter::Post(DATA_CONF_RECV_READY, msg.param1, msg.param2, msg.CopyData());
     }},
    {AUX_NATIVE_SDK_MSG_SCREEN_SIZE, WithRecord<&OnScreenSize>},
    {AUX_NATIVE_SDK_MSG_SCREEN_DATA, WithRecord<&OnScreenData>},
    {AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL, [](const AuxMessage& msg) { share::OnRenderFailed(msg.param1); }},
    {AUX_NATIVE_SDK_MSG_SHARE_CODEC_TYPE, [](const AuxMessage& msg) { share::OnCodecType(msg.param2); }},
    {AUX_NATIVE_SDK_MSG_ENABLE_SR_RESULT,
     [](const AuxMessage& msg) { CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(msg.param1); }},
    {AUX_NATIVE_SDK_MSG_HIGH_LOSS_RATE,
     [](const AuxMessage&) { ShareFollower::Get().HandleDataHighLoseRate(); }},
    {AUX_NATIVE_SDK_MSG_LOCAL_RECORD_STATE, [](const AuxMessage& msg) { share::OnRecordState(msg.param1); }},

    // Annotation and whiteboard
    {AUX_NATIVE_SDK_MSG_ANNO_DYNAMIC_BG_CAP,
     [](const AuxMessage& msg) {
         DataLogicManager::GetInstance().SetAnnoDynamicBackgroundAbility(msg.param1);
     }},
    {AUX_NATIVE_SDK_MSG_ANNO_ADD_NAME_DISPLAY, UpdateAnnoName},
    {AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY, WithRecord<&OnAnnotationStopped>},
    {AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY, WithRecord<&OnWhiteBoardStarted>},
    {AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY, CallPolicy<&SharePolicy::RecvWhiteBoardDrawDataNotify>},
};

/// A message without a row is only logged.
void HandleAuxMessage(const AuxMessage& msg) {
    // Logged before the search, so that messages without a row leave a trace too.
    LOG(Info) << MessageName(msg.type) << ". param1: " << msg.param1 << ", param2: " << msg.param2;
    const MessageRow* row = std::ranges::find(kRows, msg.type, &MessageRow::type);
    if (row != std::end(kRows)) row->handle(msg);
}

}  // namespace

void HandleAuxNativeSDKMsg(AuxNativeSdkMsg* msg) {
    if (!msg) return LOG(Error) << "params is empty";
    // The message is taken over before this function returns, so the task never reads the engine's
    // record, which may be gone by then. As AuxMessage cannot be copied, neither can the task.
    // Destroying the task frees the memory, whether or not it has run.
    PostToLogic("HandleAuxNativeSDKMsg", [owned = AuxMessage(*msg)] { HandleAuxMessage(owned); });
}
