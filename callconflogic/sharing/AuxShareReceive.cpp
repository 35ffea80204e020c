// AuxSharePolicy: the shares of participants, and which of them the user watches.

#include <iterator>

#include "dataconf/DataLogicManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmx_sdk/aux_messages.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/display_qos.h"
#include "qvo/notifications.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_callbacks.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "sharing/WhoShares.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/LogValues.h"
#include "util/Settings.h"

using namespace sorvik::nmx;
using qvoconflogic::CallbackToQvosdkHelper;

namespace {

constexpr uint32_t kMinSuperResolutionSize = 720;  // pixels in width or height

// Maps the engine's flag to the number used in usage events: a shareMode of 0 gives 1, any other
// value gives 3.
int32_t UtShareType(const AuxNotifyRecord& record) {
    constexpr int32_t kScreen = 1;
    constexpr int32_t kWindow = 3;
    return record.shareMode ? kWindow : kScreen;
}
UtReceivedShare ToUtReceivedShare(const AuxNotifyRecord& record) {
    return {.width = record.width,
            .height = record.height,
            .userId = record.userId,
            .timeStamp = record.timeStamp,
            .pid = record.pid,
            .isAppShare = record.shareMode != 0};
}

}  // namespace

// ---- Who shares ----

bool AuxSharePolicy::IsOwn(uint32_t userId, const EngineId& pid) const {
    // While the user's userId is still 0, the engine's local ID decides. Once the userId is known,
    // pid no longer counts, so a record with userId 0 is then taken as another participant's.
    return m_selfUserId != 0 ? userId == m_selfUserId : pid == EngineId(NMXAdaptor::RtcGetLocalUserId());
}

// Applies a notice of the engine to m_auxNotifyMap in a fixed order: first the shares that a
// complete list leaves out, then the stopped ones, then the started ones. What is derived from the
// map follows after that: the watched sharers, the report to the application, the state of the
// user's own share and the check for moved shares. With isAll set, started is the complete list,
// and a known share that it lacks counts as ended.
void AuxSharePolicy::HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& started,
                                                 const std::vector<AuxNotifyRecord>& stopped,
                                                 uint32_t isAll) {
    LOG(Info) << "startList.size() = " << started.size() << ", stopList.size() = " << stopped.size()
              << ", isAll = " << isAll;
    bool isOwnShareMissing = false;  // the complete list of shares does not have the user's own
    if (isAll) {
        const auto isStarted = [&](const EngineId& pid) {
            return std::ranges::find(started, pid, &AuxNotifyRecord::pid) != started.end();
        };
        const auto known = m_auxNotifyMap;  // HandleStopped changes the original
        for (const auto& [pid, record] : known) {
            if (isStarted(pid)) continue;
            // Both values are 0 while neither the user nor the sharer has a userId, so equality
            // does not prove that the share is the user's own. IsOwn then compares pid with the
            // engine's local ID. The entry is erased directly here, without the events and notices
            // of HandleStopped.
            if (record.userId == m_selfUserId) {
                isOwnShareMissing = isOwnShareMissing || IsOwn(record.userId, pid);
                m_auxNotifyMap.erase(pid);
                continue;
            }
            HandleStopped(record);
            m_remoteControl.OnShareStopped(pid);
        }
    }
    // Differs from IsOwn in that it is false while the user has no userId, so OnScreenListed waits
    // for a notice that names the user.
    const auto isOwnShare = [this](const AuxNotifyRecord& record) {
        return m_selfUserId != 0 && record.userId == m_selfUserId;
    };
    // HandleStopped compares with the first watched sharer, so it must run before UpdateSharers
    // replaces that set. Stops come before starts so that a pid in both lists ends up in the map.
    for (const AuxNotifyRecord& record : stopped) HandleStopped(record);
    for (const AuxNotifyRecord& record : started) HandleStarted(record);
    // Remote control is told after the starts are applied. If a pid is in both lists, the map has
    // it again by now, and remote control does not hear of an end.
    for (const AuxNotifyRecord& record : stopped) {
        if (!m_auxNotifyMap.contains(record.pid)) m_remoteControl.OnShareStopped(record.pid);
    }
    UpdateSharers();

    // The application is told of new shares when the lists of participants have all sharers.
    bool isComplete = m_selfUserId != 0;
    for (const auto& [pid, record] : m_auxNotifyMap) {
        if (record.userId != 0) continue;
        LOG(Info) << "pid=" << pid << " has not get a cms user id";
        isComplete = false;
    }
    // Without new shares, a stop or a complete list is enough for a report. With new ones, the
    // report waits until the user and every share in the map have a userId. For example, a start
    // with userId 0 sends nothing, and the later start notice that fills in the last missing
    // userId sends the whole list.
    const bool needNotify = started.empty() ? isAll || !stopped.empty() : isComplete;
    LOG_VALUES(Info, m_selfUserId, m_auxNotifyMap.size(), needNotify);
    if (needNotify) NotifyUiRecvDataShareInfo();

    constexpr bool kIsWhiteBoard = false;
    // The end of the user's share counts even before the user has a userId.
    const auto isEndOfOwnShare = [this](const AuxNotifyRecord& record) {
        return IsOwn(record.userId, record.pid);
    };
    // The user's share can end in two ways: it is in the stopped list, or a complete list lacks
    // it. Both lead to a single call of OnEnded, made before OnScreenListed so that a restart in
    // the same notice is told last.
    if (isOwnShareMissing || std::ranges::any_of(stopped, isEndOfOwnShare)) m_own.OnEnded(kIsWhiteBoard);
    if (std::ranges::any_of(started, isOwnShare)) m_own.OnScreenListed();

    // The share that the user watches may go on from another computer of the participant.
    const auto isElsewhere = [this](const auto& watched) {
        // The watch map leads from an engine ID to a userId. If user 5 was watched on connection A
        // and now shares from connection B, SharerIdOf(5) gives B and the entry is outdated.
        // Entries with userId 0 name no participant and are skipped.
        return watched.second != 0 && SharerIdOf(watched.second) != watched.first;
    };
    if (std::ranges::any_of(m_auxWatchMap, isElsewhere)) CurrentRejoin().RestoreVideos();
}

/// Updates whose shares the user watches: those of participants on the application's list, as long as they
/// share.
void AuxSharePolicy::UpdateSharers() {
    // The set is built anew from the shares and the watch map, so this must run after a change to
    // either. A watched share with userId 0 is left out until a later notice names its sharer.
    std::set<uint32_t> sharers;
    for (const auto& [rtcUserId, share] : m_auxNotifyMap) {
        if (share.userId != 0 && IsWatching(rtcUserId)) sharers.insert(share.userId);
    }
    m_shareUserSet.Set(std::move(sharers));
}

/// An application may watch a share without a userId. If several participants share, only the engine knows
/// whose share it shows then.
bool AuxSharePolicy::IsWatching(const EngineId& rtcUserId) const {
    // A direct entry decides at once. Otherwise an entry under the default EngineId counts, but
    // just for a sole sharer. The user's own share is not counted: next to it, one other share
    // gives true, while two others give false for both.
    if (m_auxWatchMap.contains(rtcUserId)) return true;
    const auto isOfParticipant = [this](const auto& share) { return share.second.userId != m_selfUserId; };
    const auto share = m_auxNotifyMap.find(rtcUserId);
    return share != m_auxNotifyMap.end() && isOfParticipant(*share) && m_auxWatchMap.contains(EngineId()) &&
           std::ranges::count_if(m_auxNotifyMap, isOfParticipant) == 1;
}

uint32_t AuxSharePolicy::GetRecordedSharer(uint32_t preferred) {
    const AuxShareWbService& board = GetWbService();
    // The preferred sharer wins if the user watches that participant's board or share. After that
    // come the user's own share if it is shown, the first watched sharer, and last the owner of
    // the board.
    const bool isBoard = preferred != 0 && board.IsWatchingWb() && board.ShareOwnerId() == preferred;
    if (isBoard || std::ranges::count(m_shareUserSet, preferred) > 0) return preferred;
    if (m_own.IsShown()) return m_selfUserId;
    return m_shareUserSet.IsEmpty() ? GetWbService().ShareOwnerId() : m_shareUserSet.First();
}

/// The list may name a second computer of the participant, which shares nothing.
EngineId AuxSharePolicy::SharerIdOf(uint32_t userId) const {
    const EngineId listed = SharePolicy::SharerIdOf(userId);
    // The listed connection is kept if it has a share, and also for userId 0 and for the user.
    // Otherwise the userId is searched among the shares and then compared with the owners in
    // m_wbService and m_wbQuorba. The listed connection remains the last resort.
    if (userId == 0 || userId == m_selfUserId || m_auxNotifyMap.contains(listed)) return listed;
    const auto share = std::ranges::find_if(m_auxNotifyMap,
                                            [=](const auto& entry) { return entry.second.userId == userId; });
    if (share != m_auxNotifyMap.end()) return share->first;
    if (m_wbService.ShareOwnerId() == userId) return m_wbService.SharerId();
    return m_wbQuorba.ShareOwnerId() == userId ? m_wbQuorba.SharerId() : listed;
}

// Shares, annotation, boards and remote control are tracked separately, so one match is enough to
// keep a connection in use.
bool AuxSharePolicy::IsInUse(const EngineId& connection) const {
    return m_auxNotifyMap.contains(connection) || m_annoNotifyMap.contains(connection) ||
           m_wbService.SharerId() == connection || m_wbQuorba.SharerId() == connection ||
           m_remoteControl.IsWith(connection);
}

// Takes the share out of the map with extract, so a repeated stop of the same pid gets an empty
// handle and sends no second usage event. TellShareEnded does not depend on the map and follows
// for a repeated stop too.
void AuxSharePolicy::HandleStopped(const AuxNotifyRecord& record) {
    if (record.userId == m_shareUserSet.First()) StopRecvTimer();
    LOG(Info) << "pid=" << record.pid << " stop aux";
    // After a rejoin of the media room, the engine may report an end that the library knows already.
    if (const auto share = m_auxNotifyMap.extract(record.pid); share && !IsOwn(record.userId, record.pid)) {
        const AuxNotifyRecord& known = share.mapped();
        // Matches ReportShareStarted, which sends nothing for userId 0, so that the events of
        // start and end pair up.
        if (known.userId != 0) {
            UtEventNotify::AddUtEventStopRecvDataShare(m_confId, ToUtReceivedShare(known),
                                                       UtShareType(known));
        }
        if (known.superResolution) CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(0);
    }
    if (record.userId != 0) TellShareEnded(record.userId);
}

void AuxSharePolicy::HandleStarted(const AuxNotifyRecord& record) {
    const auto [share, isNew] = m_auxNotifyMap.try_emplace(record.pid);
    // The assignment below would overwrite this flag, which SwitchSuperResolution keeps in the
    // stored record, so it is saved here and put back.
    const uint32_t superResolution = share->second.superResolution;
    // For example, a first notice with userId 0 sends no event, a second with userId 5 sends it,
    // and a third finds 5 stored and sends nothing.
    const bool isReported = share->second.userId != 0;
    share->second = record;
    share->second.superResolution = superResolution;
    LOG(Info) << "pid=" << record.pid << (isNew ? " start" : " update") << " aux, userId=" << record.userId
              << ", userNo=" << record.userNo;
    if (!isReported) ReportShareStarted(record);
    ParticipantUserHelper::GetInstance().SetUserIdByUserNo(record.userNo, record.userId);
}

/// Sends a usage event, once the sharer is known.
void AuxSharePolicy::ReportShareStarted(const AuxNotifyRecord& record) const {
    if (record.userId == 0 || IsOwn(record.userId, record.pid)) return;
    UtEventNotify::AddUtEventStartRecvAuxDataShare(m_confId, ToUtReceivedShare(record), UtShareType(record));
}

// Sends the whole list and not the change, so an empty list tells the application that no share
// with a known sharer is left. The count covers the entries sent, not the size of the map.
void AuxSharePolicy::NotifyUiRecvDataShareInfo() {
    std::vector<tagQvoScreenShareInfo> shares;
    for (const auto& [pid, record] : m_auxNotifyMap) {
        if (record.userId == 0) continue;  // reported when the participant is in the lists
        shares.push_back(ShareInfo(record));
        DealShareState(record.userId, true, true);
        LOG_VALUES(Info, m_selfUserId, record.userId, record.userNo);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE>(static_cast<int>(shares.size()), 0, shares);
}

/// The engine does not say whose share it is. So the report names a sharer only if the user watches a single
/// one.
void AuxSharePolicy::NotifyLoadWindow() {
    // With no sharer or with several, the record goes out zeroed and its shareUserId is 0.
    const bool isSingleSharer = std::distance(m_shareUserSet.begin(), m_shareUserSet.end()) == 1;
    tagQvoScreenShareInfo info{};
    for (const auto& [pid, record] : m_auxNotifyMap) {
        if (isSingleSharer && record.userId == m_shareUserSet.First()) info = ShareInfo(record);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_LOAD_WINDOW>(0, 0, &info);
}

// This is more than a conversion: for the user's own share it also stores the timeStamp in
// m_settings. Annotators are kept under the same pid as shares, which is how hasAnnotation is
// found.
tagQvoScreenShareInfo AuxSharePolicy::ShareInfo(const AuxNotifyRecord& record) {
    tagQvoScreenShareInfo info{};
    COPY_FIELDS(info, record, timeStamp, width, height, shareType);
    info.confHandle = m_confHandle;
    info.selfUserId = m_selfUserId;
    info.isAppShare = record.shareMode;
    info.isSupportShareStrategy = 1;
    info.shareUserId = record.userId;
    info.shareUserNo = record.userNo;
    info.hasAnnotation = m_annoNotifyMap.contains(record.pid);
    DescribeSharer(record.userId, info);
    if (record.userId == m_selfUserId) {
        LOG(Info) << "update self share info. timeStamp: " << record.timeStamp;
        m_settings.timeStamp = record.timeStamp;
    }
    return info;
}

void AuxSharePolicy::DescribeSharer(uint32_t userId, tagQvoScreenShareInfo& info) {
    tagQvoMemberInfo member{};
    // If the sharer is not found, name, number and device type stay empty, and the share is still
    // reported with its userId.
    if (!GetMemberOrAudienceInfo(userId, &member)) {
        return LOG(Error) << "cannot find user. userId: " << userId;
    }
    COPY_FIELDS(info, member, name, number);
    info.clientDeviceType = ShareDeviceType(member.clientDeviceType);
}

void AuxSharePolicy::ResetShareState() {
    SwitchShareSound(false);
    DataLogicManager::GetInstance().SetIsRecordData(false);
    for (const auto& [pid, annotator] : m_annoNotifyMap) {
        Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnUserAnnoStatusNotify, annotator.qvoUserId, 0u);
    }
    constexpr uint32_t kAll = 1;
    // Two empty lists with isAll set mean that nobody shares any more. The ordinary path then
    // empties the map and sends an empty list to the application.
    HandleAuxStatusChangeNotify({}, {}, kAll);
    // StopRecvTimer does nothing in conferences with several shares, so the timer is stopped
    // directly here.
    m_dataShareTimeOutManager.StopShareTimer();
}

// ---- What is watched ----

void AuxSharePolicy::UpdateAuxWatchList(const std::vector<QVOSDK::tagGeneralWatchItemParam>& shares) {
    // The first sharer watched so far, read before UpdateSharers changes the set. If it is 5 and
    // the new list names 7, who shares, the wait for a first picture starts. If the list names 5
    // again, the timer is left alone.
    const uint32_t firstSharer = m_shareUserSet.First();
    m_auxWatchMap.clear();
    if (shares.empty()) LOG(Info) << "Clear wathch list";
    for (const QVOSDK::tagGeneralWatchItemParam& share : shares) {
        if (share.watchType != QVOSDK::WATCH_AUX_SHARE) continue;
        const EngineId rtcUserId = RtcUserIdOf(share.userId);
        LOG_VALUES(Info, share.userId, rtcUserId);
        // If two items lead to the same engine ID, emplace keeps the userId of the first.
        m_auxWatchMap.emplace(rtcUserId, share.userId);
        const bool isPictureDue = m_auxNotifyMap.contains(rtcUserId) && share.userId != firstSharer;
        if (IsAuxMultiShare() || share.userId == 0 || !isPictureDue) continue;
        LOG(Info) << "StartRecvAndStopDataShareTimer for userid: " << share.userId;
        m_dataShareTimeOutManager.StartShareTimer();
    }
    UpdateSharers();
    if (m_auxWatchMap.empty()) StopRecvTimer();
}

/// Ends the wait for a share's first picture. Only conferences with one share at a time have this wait.
void AuxSharePolicy::StopRecvTimer(std::source_location where) {
    if (IsAuxMultiShare() || !m_dataShareTimeOutManager.IsShareTimerRunning()) return;
    LOG_AT(where, Info) << "StopRecvDataShareTimer for userid: " << m_shareUserSet.First();
    m_dataShareTimeOutManager.StopShareTimer();
}

// Shares are stored by pid and the engine reports a userNo here, so the map is searched. If no
// share matches, userId stays 0 and the application still gets the notice, with 0.
void AuxSharePolicy::NotifyUIRecvShare(uint64_t userNo) {
    if (!CurrentConf()) return LOG(Info) << "of a conference that was left";
    uint32_t userId = 0;
    for (auto& [pid, share] : m_auxNotifyMap) {
        if (share.userNo != userNo) continue;
        userId = share.userId;
        // Must come before the next test, because SwitchSuperResolution sets the flag tested
        // there. The call is needed for shares that started after SetSuperResolution, which
        // reaches just the shares known at that moment.
        if (m_hasSuperResolution) SwitchSuperResolution(share, true);
        if (share.superResolution) CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(1);
        UtEventNotify::AddUtEventRecvKeyFrame(m_confId, userId, pid, true, share.width);
    }
    StopRecvTimer();
    DataLogicManager::GetInstance().SetIsRecordData(true);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_RECV_KEY_FRAME>(0, 0, &userId);
}

void AuxSharePolicy::HandleRecvShareTimerOutNotify() {
    // The timeout names no share, so the first entry of the map stands for it, or a default ID if
    // the map is empty.
    const EngineId sharer = m_auxNotifyMap.empty() ? EngineId() : m_auxNotifyMap.begin()->first;
    UtEventNotify::AddUtEventRecvShareTimeout(m_confId, IsInDataConf(), sharer, GetSettings().localIp);
}

void AuxSharePolicy::HandleWatchingUserStartShare(const AuxWatchedUser& user) {
    constexpr uint32_t kShare = 1;
    if (user.watchType != kShare) return LOG(Error) << "invalid param";
    LOG_VALUES(Info, user.userNo, user.watchType);
    // The notice identifies the sharer by userNo. That leads to the engine ID and from there to
    // the userId, and the handling ends if either step finds nothing.
    const EngineId rtcUserId = NMXAdaptor::GetUserIdByUserNo(user.userNo);
    if (rtcUserId.empty()) return LOG(Error) << "can not get rtcUserId, userNo=" << user.userNo;
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    if (userId == 0) return LOG(Error) << "can not get userId, rtcUserId=" << rtcUserId;
    LOG_VALUES(Info, userId, rtcUserId);

    // Runs before the test of the watch list, so it applies also to a share that the list does not
    // name.
    CheckDeviceTypeByWatch(userId, user.userNo);
    if (!IsWatching(rtcUserId)) return;
    ShowAnnotationOf(userId, rtcUserId);
    m_remoteControl.OnShareWatched(rtcUserId);
}

/// The engine's check of frames would reject the pictures of some devices, so it is switched off for them.
void AuxSharePolicy::CheckDeviceTypeByWatch(uint32_t userId, uint64_t userNo) const {
    tagQvoMemberInfo member{};
    const bool result = GetMemberOrAudienceInfo(userId, &member);
    const int32_t type = member.clientDeviceType;
    LOG_VALUES(Info, result, type, userNo, member.userAgent);
    if (!result || !(type == 6 || type == 7 || type == 8 || type == 11)) return;
    const std::string_view userAgent = member.userAgent;
    // The product is the text before the first '|', or the whole text if there is none. "ABC|1.2"
    // gives "ABC" and is searched as "ABC|", so the bar keeps it from matching an entry "ABCD|".
    const std::string product(userAgent.substr(0, userAgent.find('|')));
    // An empty product would become a search for a bare '|', which matches any list that contains
    // one.
    if (product.empty() || GetSettings().noNeedFrameCheckList.find(product + "|") == std::string::npos)
        return;
    LOG(Info) << "no need frame check";
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SKIP_FRAME_CHECK, userNo);
}

void AuxSharePolicy::HandleCancelWatchAux(const AuxWatchedUser& user) {
    constexpr uint32_t kShare = 1;
    if (user.watchType != kShare) return LOG(Error) << "invalid param";
    const bool isWatchingWb = GetWbService().IsWatchingWb();
    LOG_VALUES(Info, user.userNo, user.watchType, isWatchingWb);
    if (isWatchingWb) GetWbService().NotifyWbRenderMessage();
}

// ---- Display and quality ----

tagSDKERR AuxSharePolicy::AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) {
    // A window handle of 0 skips this check, so such a call still reaches the engine after the
    // share has ended and left the map.
    if (hwnd != 0 && !m_auxNotifyMap.contains(RtcUserIdOf(userId))) {
        LOG(Warn) << "shares nothing: " << userId;
        return SDKERR_NOT_FOUND;
    }
    return AuxShareRequests::AttachHwnd(userId, hwnd, renderMode);
}

void AuxSharePolicy::SetSuperResolution(bool enable) {
    // Kept for shares that start later. NotifyUIRecvShare applies it to them.
    m_hasSuperResolution = enable;
    for (auto& [pid, share] : m_auxNotifyMap) SwitchSuperResolution(share, enable);
}

/// Only for shares of participants that are large enough.
void AuxSharePolicy::SwitchSuperResolution(AuxNotifyRecord& share, bool enable) const {
    // One side is enough: 1280x600 passes by its width, 640x480 fails by both. A share that fails
    // loses its flag, and the engine is not called for it.
    const bool isLarge = share.width >= kMinSuperResolutionSize || share.height >= kMinSuperResolutionSize;
    const bool isPossible = isLarge && share.userId != m_selfUserId;
    share.superResolution = isPossible && enable;
    if (!isPossible) return;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SUPER_RESOLUTION, share.userNo, {.param1 = enable});
}

void AuxSharePolicy::SetDataDotFeq(uint32_t feq) {
    LOG_VALUES(Info, feq);
    // The frequency is set per sharer, so the engine gets one call for each watched sharer and one
    // for the user if the user's screen is shown. The set rules out a double call.
    std::set<uint32_t> sharers(m_shareUserSet.begin(), m_shareUserSet.end());
    if (m_own.IsScreenShown()) sharers.insert(m_selfUserId);
    for (const uint32_t userId : sharers) {
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_DATA_DOT_FREQUENCY, UserNoOf(userId), {.param1 = feq});
    }
}

// On the way in, count is the room in entries, on the way out the number of entries filled. It
// must point to a value, because it is read even to report an error. Entries beyond the returned
// number stay zeroed.
tagSDKERR AuxSharePolicy::GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) {
    if (!entries || *count == 0) {
        LOG(Error) << "streamInfo is null or streamInfoCount is 0, streamInfoCount: " << *count;
        return SDKERR_INVALID_ARGUMENT;
    }
    std::fill_n(entries, *count, tagQvoShareStreamInfo{});
    std::vector<SRTCAuxStreamStats> streams(*count);
    // The engine writes records of its own type, so they go to a buffer as long as entries first.
    // The returned number is then capped to that length, which keeps the loop inside both arrays:
    // with room for 4 and an answer of 6, 4 are read.
    NMXAdaptor::AuxGetStreamStats(streams.data(), count);
    *count = std::min(*count, static_cast<uint32_t>(streams.size()));

    constexpr uint32_t kLogEvery = 10;
    // Lasts across calls, so that regular polling is logged on calls 1, 11, 21 and so on.
    static uint32_t calls = 0;
    const bool isLogged = calls++ % kLogEvery == 0;
    for (uint32_t i = 0; i < *count; ++i) {
        const SRTCAuxStreamStats& stream = streams[i];
        tagQvoShareStreamInfo& entry = entries[i];
        COPY_FIELDS(entry, stream, isRecvShare, width, height, frameRate, byteRate, codecVersion, packetLoss,
                    delay, jitter);
        // Streams carry a userNo, but the member lookup needs a userId, hence the two
        // translations. If no member is found, the names stay empty and the numbers of the stream
        // are still returned.
        entry.userId = ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(
            NMXAdaptor::GetUserIdByUserNo(stream.userNo));
        if (tagQvoMemberInfo member{}; GetMemberOrAudienceInfo(entry.userId, &member)) {
            COPY_FIELDS(entry, member, name, aliasCN, aliasEN);
        }
        if (!isLogged) continue;
        LOG(Info) << "isRecvShare: " << entry.isRecvShare << ", w: " << entry.width << ", h: " << entry.height
                  << ", frameRate: " << entry.frameRate << ", rtt: " << entry.delay
                  << ", pktLoss: " << entry.packetLoss << ", codecVersion: " << entry.codecVersion
                  << ", userId: " << entry.userId << ", userName: " << LogStream::FilterWord(entry.name);
    }
    return SDKERR_SUCCESS;
}
