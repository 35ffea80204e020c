/*
 * Connects the recorder to the conference, the sharing, the engine's raw frames and the user
 * interface, mostly by forwarding a call to the object in charge. The class keeps no data: a
 * method looks up the present state when it is called, so two calls in a row may give different
 * answers. Callers come in through Get, which hands out the replacement while one is set.
 */
#include "confctrl/record/RecordContext.h"

#include <algorithm>

#include "confctrl/ConfHistory.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "qvo/sdk/quality_records.h"
#include "sharing/AuxDataConfMang.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

// The recorder's numbers among the consumers of raw frames.
constexpr uint32_t kSoundConsumer = 1;
// Sound and video have separate numbers and separate switches, so a recording can take the one
// without the other.
constexpr uint32_t kVideoConsumer = 2;

constexpr int32_t kInConf = 0;

RecordContext* g_replacement = nullptr;

NmxRawDataCallback& RawFrames() {
    return RawDataCallbackManager::GetInstance().GetNmxRawDataCallback();
}

// The values are matched to the members by position, so a change in the order of RecordView's
// members must be repeated here.
RecordView Convert(const SvcVideoViewInfo& view) {
    return {view.userId, view.pid, view.width, view.height, view.render != 0};
}
/// The engine's pictures come with ids of its own, so the view gets that id.
RecordView ConvertRemote(const SvcVideoViewInfo& view) {
    // Without a user id there is nothing to look up, and the view keeps the id it came with.
    RecordView remote = Convert(view);
    if (view.userId) remote.pid = CameraIdOf(view.userId);
    return remote;
}

bool HasOpenCamera(const tagQvoMemberInfo& member) {
    return member.cameraState == 1 || member.cameraState == 2;
}

}  // namespace

RecordContext& RecordContext::Get() {
    // Created at the first call and never destroyed, so it can still be used while static objects
    // are destroyed at exit.
    static auto& library = *new RecordContext;
    return g_replacement ? *g_replacement : library;
}

// The replacement is not owned. It must live until another one, or null, is set.
void RecordContext::Replace(RecordContext* context) {
    g_replacement = context;
}

// Also true in the gap of a rejoin, when the old connection is gone and the new one is not there
// yet, so the gap does not look like the end of the conference.
bool RecordContext::IsInConf() {
    return CurrentConf() || CurrentRejoin().IsBetweenConnections();
}

// Without a current conference the answer is true.
bool RecordContext::IsSvcConf() {
    ConfInfoRecord* conf = CurrentConf();
    return !conf || conf->m_isSvc != 0;
}

// Without a conference object the recorder is stopped directly, so the request is not lost.
void RecordContext::StopLocalRecord(RecordStopReason reason) {
    IConference* conf = CurrentConference();
    conf ? conf->StopLocalRecord(reason) : LocalRecorder::StopLocalRecord(reason);
}

void RecordContext::UpdateLocalConfRecordFile(const std::string& confId, const std::string& files,
                                              const std::string& before) {
    ConfHistory::AddLocalConfRecordFiles(confId, files, before);
}

// An unknown size must stay distinct from 0 bytes, which would mean a full disk.
std::optional<uint64_t> RecordContext::GetDiskFreeSpace(const std::string& path) {
    uint64_t bytes = 0;
    return VESK_GetDiskFreeSpace(path, &bytes) == 0 ? std::optional(bytes) : std::nullopt;
}

bool RecordContext::IsRejoining() {
    return CurrentRejoin().m_isRejoinConf;
}

bool RecordContext::IsJoining() {
    return ConfOwner::Get().IsJoinOutcomePending() || IsRejoining();
}

// ---- Who is shown ----

RecordViews RecordContext::GetViews() {
    // Only the major view and the normal ones get the engine's camera ids. The other three keep
    // the ids they came with. The normal views are added last, under their user ids.
    const auto shown = CallbackToQvosdkHelper::GetViews();
    RecordViews views{ConvertRemote(shown->major),
                      Convert(shown->local),
                      Convert(shown->maxSpeaker),
                      Convert(shown->serverMultiPic),
                      {},
                      shown->majorUserId};
    // The video of the speaker does not come with the speaker's own id.
    if (shown->major.watchType == QVOSDK::WATCH_SPEAKER) views.major.pid = RtcRecorderPolicy::kActiveSpeaker;
    for (const auto& [userId, view] : shown->normal) views.normal[userId] = ConvertRemote(view);
    return views;
}

// Finds members and audience alike. Someone who is found but whose state is not kInConf is still
// returned, with isPresent false, so callers must check that too.
std::optional<RecordContext::Member> RecordContext::FindMember(uint32_t userId) {
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(userId, &member)) return std::nullopt;
    return Member{member.displayName, HasOpenCamera(member), member.state == kInConf};
}

// The user's own camera does not count, nor does that of a member who is not in the conference at
// the moment.
bool RecordContext::IsAnyCameraOpen() {
    return std::ranges::any_of(GetMembersInConf(), [](const tagQvoMemberInfo* member) {
        return !member->isSelf && member->state == kInConf && HasOpenCamera(*member);
    });
}

// ---- Shared content ----

bool RecordContext::IsSharing() {
    return AuxDataConfMang::GetInstance()->IsInSharing();
}

bool RecordContext::CanSeveralShare() {
    return NMXAdaptor::RtcGetEnableCollaborateShare();
}

uint32_t RecordContext::GetRecordedSharer(uint32_t preferred) {
    return AuxDataConfMang::GetInstance()->GetRecordedSharer(preferred);
}

// Tries the known numbers first. Otherwise the way leads from the engine's number to the engine's
// user id, and from there to the user id.
uint32_t RecordContext::FindSharer(uint64_t userNo) {
    auto& participants = ParticipantUserHelper::GetInstance();
    if (const uint32_t userId = participants.GetUserIdByUserNo(userNo)) return userId;
    const EngineId rtcUserId = NMXAdaptor::GetUserIdByUserNo(userNo);
    const uint32_t userId = rtcUserId.empty() ? 0 : participants.GetUserIdByRtcUserId(rtcUserId);
    // Remembers the answer for the next call. A 0 is stored too, but it fails the test at the top,
    // so it does not keep a later call from asking the engine.
    participants.SetUserIdByUserNo(userNo, userId);
    return userId;
}

void RecordContext::EnableSharedContent(bool enable) {
    auto& sharing = AuxDataConfMang::GetInstance();
    enable ? sharing->EnableRecordCallback() : sharing->DisableRecordCallback();
}

void RecordContext::UpdateShareLayout() {
    AuxDataConfMang::GetInstance()->UpdateLocalRecordLayout();
}

// ---- Raw frames ----

void RecordContext::EnableMixedAudio(bool enable) {
    RawFrames().SetNMXRawDataMixedAudioFrameOutputCallback(
        kSoundConsumer, enable ? &LocalRecorder::NMXRawDataMixedAudioFrameOutputCallback : nullptr);
}

// Pictures captured here and rendered pictures of others have separate receivers. Both are
// switched together, so that neither keeps arriving after the other has been turned off.
void RecordContext::EnableVideo(bool enable) {
    RawFrames().SetNMXRawDataCaptureVideoFrameOutputCallback(
        kVideoConsumer, enable ? &LocalRecorder::NMXRawDataCaptureVideoFrameOutputCallback : nullptr);
    RawFrames().SetNMXRawDataRenderVideoFrameOutputCallback(
        kVideoConsumer, enable ? &LocalRecorder::NMXRawDataRenderVideoFrameOutputCallback : nullptr);
}

// ---- The application ----

void RecordContext::NotifyState(const QVOSDK::tagLocalRecordPathInfo& info) {
    // The state travels twice, as the message's parameter and within `info`.
    MsgCenter::NotifyUI<UIMSG_NOTIFY_LOCAL_RECORD_STATE_NOTIFY>(0, info.state, &info);
}

void RecordContext::NotifyStop(QVOSDK::tagLocalRecordStopReason reason) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_STOP_LOCAL_RECORD_REASON, 0, reason);
}

// Errors go through the SDK callback helper, not through MsgCenter like the two notices above.
void RecordContext::NotifyError(QVOSDK::tagLocalRecordingErrorType error) {
    CallbackToQvosdkHelper::OnLocalRecordingError(error);
}
