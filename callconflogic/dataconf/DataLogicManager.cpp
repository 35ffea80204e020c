// DataLogicManager: how the data conference begins, breaks, moves and ends, its members and its messages.

#include "dataconf/DataLogicManager.h"

#include <algorithm>
#include <iterator>

#include "dataconf/ShareFollower.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_conf_sdk/messages.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

constexpr uint64_t kDisconnectPause = 15000;  // milliseconds in which another break is not reported
constexpr uint32_t kDisconnected = 0;
constexpr uint32_t kReconnected = 1;

}  // namespace

const MsgRow<DataLogicManager> DataLogicManager::kMessages[] = {
    {CONF_MSG_ON_CONFERENCE_JOIN, &DataLogicManager::HandleJoin},
    {CONF_MSG_ON_CONFERENCE_TERMINATE, &DataLogicManager::HandleTerminate},
    {CONF_MSG_ON_CONFERENCE_LEAVE, &DataLogicManager::HandleReJoinData},
    {CONF_MSG_DECRYPE_FAILED_COUNT, &DataLogicManager::HandleReJoinData},
    {CONF_MSG_ON_CONFERENCE_JOIN_RESULT, &DataLogicManager::HandleConferenceRejoin},
    {CONF_MSG_ON_DISCONNECT, &DataLogicManager::HandleDisConnectData},
    {CONF_MSG_ON_RECONNECT, &DataLogicManager::HandleReConnectData},
    {CONF_MSG_ON_MSP_CONNECT, &DataLogicManager::HandleMspConnect},
    {CONF_MSG_ON_JOIN_CONF_CONNECT_STATUS, &DataLogicManager::HandleConnectStatus},
    {CONF_MSG_USER_ON_ENTER_IND, &DataLogicManager::HandleUserEnter},
    {CONF_MSG_USER_ON_LEAVE_IND, &DataLogicManager::HandleUserLeave},
    {COMPT_TOKEN_MSG, &DataLogicManager::HandleTokenMsg},
    {COMPT_TRACK_LOG_MSG, &DataLogicManager::HandleTrackLog},
    {COMPT_TRACK_API_INFO_MSG, &DataLogicManager::HandleTrackApiInfo},
    {COMPT_MSG_ANNO_ADD_NAME_DISPLAY, &DataLogicManager::HandleAnnoNameRequset},
    {COMPT_SHCBK_MEDIA_HIGH_LOSS_RATE_MSG, &DataLogicManager::OnHighLoseRateNotify},
};

DataLogicManager::DataLogicManager()
    : m_stay(std::make_shared<DataStay>()),
      m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &DataLogicManager::IsOfThisConf) {
    MakeConf();
}

DataLogicManager& DataLogicManager::GetInstance() {
    static auto& instance = *new DataLogicManager;
    return instance;
}

/// Messages of an earlier conference are dropped. The message about a failed join may have no handle.
bool DataLogicManager::IsOfThisConf(const OkoMsgData& msg) const {
    const bool isFailure = msg.msgId == CONF_MSG_ON_CONFERENCE_JOIN && msg.param1 != 0;
    return Handle() != 0 && (msg.param3 == Handle() || (isFailure && msg.param3 == 0));
}

// ---- Joining ----

/// Replaces the object of the last conference, which has been left. The old object is freed later, because it
/// may still be handling a message.
void DataLogicManager::MakeConf() {
    m_conf.Set({new DataConference(*this, m_stay, m_settings),
                [](DataConference* old) { Retire(std::unique_ptr<DataConference>(old)); }});
}

void DataLogicManager::JoinConf(const DataConfInfo& info) {
    m_stay->way = {.info = info};
    if (const auto isNameShown = CurrentWishes().areAnnotatorsNamed)
        m_stay->way.info.boolShowAnnotatorName = *isNameShown;
    JoinAnew();
}

void DataLogicManager::JoinAnew() {
    const bool isPauseDue = DataConfSdkWrapper::IsInitialised() || Conf().join.HasBegun();
    DropConf();
    if (DataConfSdkWrapper::IsInitialised()) DataConfSdkWrapper::UnInit();
    Conf().join.Begin(isPauseDue);
}

void DataLogicManager::DropConf() {
    // The reason with which the end of the user's share is reported. The share goes on in the next
    // conference.
    if (m_stay->wish && Conf().share.IsSelfSharing()) OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 1);
    Conf().Leave();
    MakeConf();
}

/// Another data conference may be offered later. The user's share does not wait for that, because the user
/// would not expect it to begin then.
void DataLogicManager::GiveUpConf() {
    DropConf();
    CurrentRejoin().ReStartShareAfterReconnect();  // reports that a share cannot be restored
    Conf().own.GiveUp();
}

uint32_t DataLogicManager::PauseBeforeRetry() {
    constexpr uint32_t kPauses[] = {15000, 30000, 60000};
    const uint32_t pause = kPauses[std::min<size_t>(m_stay->retries++, std::size(kPauses) - 1)];
    return pause + VESK_Random() % (pause / 3);
}

void DataLogicManager::HandleJoin(const OkoMsgData& msg) {
    Conf().join.HandleJoinDataResult(msg);
}

void DataLogicManager::JoinDataConfSuccess() {
    DataConference& conf = Conf();
    m_stay->hasBeenIn = true;
    conf.join.HandleReady();
    RepeatSettings();
    // Otherwise the share is restored with the first list, which tells whether a participant shares by now.
    const ConfInfoRecord* info = CurrentConf();
    if (!info || info->m_hasRecvPartInfo) CurrentRejoin().ReStartShareAfterReconnect();
    conf.own.Resume();
}

/// Sets again what the user has set, because the library forgets it with each conference.
void DataLogicManager::RepeatSettings() {
    const uint32_t handle = Handle();
    if (m_settings.display) DataConfSdkWrapper::UpdateDisplayInfo(handle, *m_settings.display);
    if (!m_settings.hiddenWindows.empty())
        DataConfSdkWrapper::SetSkipPrivacyWindow(handle, m_settings.hiddenWindows);
    if (m_settings.recvMaxBandwidth != 0)
        DataConfSdkWrapper::SetRecvMaxBandwidth(handle, m_settings.recvMaxBandwidth);
    const StayWishes& wishes = CurrentWishes();
    for (const auto& [id, value] : wishes.shareParams) DataConfSdkWrapper::SetParam(handle, id, value);
    if (wishes.shareFrameRate != 0) Conf().join.SetConfFrameRate(wishes.shareFrameRate);
    if (wishes.sharePreview != 0) Conf().join.SetSharePreview(wishes.sharePreview);
}

/// The value is kept over breaks, until the user has left the conference.
void DataLogicManager::SetParam(uint32_t id, uint32_t value) {
    CurrentWishes().shareParams[id] = value;
    DataConfSdkWrapper::SetParam(Handle(), id, value);
}

void DataLogicManager::SetConfInitSession(const tagQvoAuxDataConfInfo& session) {
    m_stay->way.session = session;
    Conf().join.InitSession();
}

void DataLogicManager::HeartBeat() {
    if (Handle() == 0) return LOG(Info) << " not in dataconf";
    DataConfSdkWrapper::Heart(Handle());
}

// ---- Leaving ----

/// Whether the application still expects the user's share: it has not begun yet, or its end is reported as
/// one that a rejoin will undo. Only then the application has to be told if the share cannot be restored.
/// Called before the data conference is left.
static bool IsShareAwaited(const DataStay& stay) {
    return stay.timeOuts.IsDataShareTimerRunning() || Cfg(CFG_IS_REJOINING) != 0;
}

/// The share as it is kept while the whole conference is joined again.
static DataShareParam KeptShare(const ShareRequest& share, bool isAwaited) {
    return {.shareType = share.IsWhiteBoard()                  ? DataShareParam::kWhiteBoard
                         : share.kind == ShareRequest::kCamera ? DataShareParam::kCamera
                         : share.hwnd != 0                     ? DataShareParam::kWindow
                                                               : DataShareParam::kScreen,
            .shareHwnd = share.hwnd,
            .index = share.index,
            .shareAudio = share.shareAudio,
            .shareStrategy = share.shareStrategy,
            .width = share.width,
            .height = share.height,
            .cameraName = share.camera.name,
            .cameraPath = share.camera.path,
            .isAwaited = isAwaited,
            .isNew = share.isNew};
}

void DataLogicManager::LeaveDataConf() {
    LOG(Info) << "start";
    const bool isStartPending = m_stay->timeOuts.IsDataShareTimerRunning();
    const bool isAwaited = IsShareAwaited(*m_stay);
    Conf().Leave();
    if (m_stay->wish && CurrentRejoin().m_isRejoinConf) {
        CurrentWishes().share = KeptShare(*m_stay->wish, isAwaited);
    } else if (isStartPending) {
        Conf().own.GiveUp();
    }
    if (DataConfSdkWrapper::IsInitialised()) DataConfSdkWrapper::UnInit();
    m_stay = std::make_shared<DataStay>();
    MakeConf();
    m_indAnnoHwnd = 0;
}

/// After a break, the whole conference may end as well and be rejoined. The share is kept for that, but only
/// for a short time, because the user would not expect it to begin later.
void DataLogicManager::HandleTerminate(const OkoMsgData&) {
    const auto stay = m_stay;
    const bool isAwaited = IsShareAwaited(*stay);
    LeaveDataConf();
    if (stay->wish && CurrentRejoin().IsEndOfBreak()) {
        CurrentWishes().share = KeptShare(*stay->wish, isAwaited);
    }
    LimitWaitingShare();
}

// ---- The connection breaks and comes back ----

/// The servers have removed the library from the conference, or it cannot decrypt what it receives: joins
/// again.
void DataLogicManager::HandleReJoinData(const OkoMsgData& msg) {
    LOG(Info) << "nValue1 = " << msg.param1;
    if (!IsInDataConf()) return Conf().join.HandleLost();
    JoinAnew();
}

/// The library has lost its conference, or (param1 is 0) has joined it again by itself.
void DataLogicManager::HandleConferenceRejoin(const OkoMsgData& msg) {
    constexpr uint32_t kMaxRestarts = 3;
    constexpr uint64_t kStable = 60000;  // milliseconds after which a restart has been successful
    uint32_t& restarts = m_stay->way.restarts;
    const uint64_t now = VESK_GetSysRunTimeEx();
    if (now - std::exchange(m_stay->way.lastRestart, now) > kStable) restarts = 0;
    LOG(Info) << "rejoin count: " << restarts << " ,param1: " << msg.param1;
    if (msg.param1 == 0 || restarts == kMaxRestarts) {
        restarts = 0;
        return;
    }
    ++restarts;
    HandleReJoinData(msg);
}

void DataLogicManager::HandleDisConnectData(const OkoMsgData& msg) {
    const uint32_t portType = msg.param1;
    const uint64_t now = VESK_GetSystemTime();
    const uint64_t previousBreak = std::exchange(m_stay->lastBreak, now);
    if (now - previousBreak <= kDisconnectPause) return;
    const DataConference& conf = Conf();
    if (!conf.share.IsInScreenSharing() && !(conf.board.IsWhiteboardActive() && portType == 0)) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kDisconnected, portType);
    DataShareTimeOutManager::AddShareReconnectEvent(kDisconnected, portType);
}

void DataLogicManager::HandleReConnectData(const OkoMsgData& msg) {
    const uint32_t portType = msg.param1;
    const uint32_t isReported = msg.param2;
    if (!IsInSharing()) return;
    LOG(Info) << "HandleReConnectData nState: " << kReconnected << ",needTrack: " << isReported;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kReconnected, portType);
    if (isReported == 0) DataShareTimeOutManager::AddShareReconnectEvent(kReconnected, portType);
}

void DataLogicManager::HandleMspConnect(const OkoMsgData&) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kReconnected);
    if (const ConfInfoRecord* conf = CurrentConf()) {
        UtEventNotify::AddUtEventJoinDataConfMspConnected(conf->confStatus.confId);
    }
}

void DataLogicManager::HandleConnectStatus(const OkoMsgData& msg) {
    const auto* status = Payload<tagCONF_CONNECT_STATUS>(msg);
    const ConfInfoRecord* conf = CurrentConf();
    if (!status || !conf) return;
    UtEventNotify::AddUtEventJoinDataConfCtrlConnectStatus(
        {conf->confStatus.confId, status->nodeId, copying::TextOf(status->serverIp),
         copying::TextOf(status->sbcIp), status->connectPort, status->connectResult});
}

void DataLogicManager::OnHighLoseRateNotify(const OkoMsgData&) {
    if (!CurrentConf()) return;
    LOG(Info) << "High lose rate";
    ShareFollower::Get().HandleDataHighLoseRate();
}

// ---- Members ----

/// The library may give the user another number than the one with which the conference was made. Then the
/// user is the first member with the user's phone number and a computer.
bool DataLogicManager::IsUser(const DataMemberInfo& member) const {
    const DataConference& conf = Conf();
    if (member.dataUserId == conf.askedUserId || member.dataUserId == conf.selfUserId) return true;
    const DataConfInfo& info = m_stay->way.info;
    const bool hasUsersNumber =
        !member.number.empty() && (member.number == info.confText8 || member.number == info.selfBindNumber);
    constexpr uint32_t kComputer = DataMemManager::ConvertDeviceType(0);
    return hasUsersNumber && member.deviceType == kComputer && !conf.members.FindMember(conf.selfUserId);
}

void DataLogicManager::HandleUserEnter(const OkoMsgData& msg) {
    constexpr std::string_view kServerAgentName = "phnagt";
    const auto* user = Payload<tagCONF_USER_INFO>(msg);
    if (!user) return LOG(Error) << " userrecord is null";
    DataMemberInfo member{.dataUserId = user->userId, .deviceType = user->deviceType};
    COPY_FIELDS(member, *user, capability, name, number);
    if (member.name == kServerAgentName) return;
    member.isSelf = IsUser(member);
    if (member.isSelf) Conf().selfUserId = member.dataUserId;
    LOG_FREQUENT(Info) << "dataMem.device_type = " << member.deviceType
                       << ", dataMem.isSelf = " << member.isSelf;
    Conf().members.AddMember(std::move(member));
}

void DataLogicManager::HandleUserLeave(const OkoMsgData& msg) {
    const auto* user = Payload<tagCONF_USER_INFO>(msg);
    if (!user) return;
    Conf().share.HandleUserLeave(user->userId);
    Conf().members.RemoveMember(user->userId);
}

uint32_t DataLogicManager::GetMemberCount() {
    return Conf().members.GetMemberCount();
}

void DataLogicManager::GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) {
    Conf().members.GetMemList(members, count);
}

void DataLogicManager::UpdateMemberName(const std::string& number, const std::string& name,
                                        uint32_t isSharing, int32_t clientDeviceType,
                                        const std::string& oldName) {
    const uint32_t deviceType = DataMemManager::ConvertDeviceType(clientDeviceType);
    const DataMemberInfo* member = Conf().members.UpdateName(number, deviceType, name, oldName);
    if (!member || !Conf().IsShared() || isSharing == 0) return;
    tagQvoDataMemberInfo record = member->ToRecord();
    CopyText(record.name, name);  // the lists still have the old name
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_NAME_CHANGE>(0, 0, &record);
}

// ---- Messages of the library for telemetry ----

void DataLogicManager::HandleTrackLog(const OkoMsgData& msg) {
    Conf().join.HandleDataTrackMsg(msg);
}

void DataLogicManager::HandleTrackApiInfo(const OkoMsgData& msg) {
    struct Direction {
        uint32_t kind;
        int32_t from;
        int32_t to;
    };
    static constexpr Direction kDirections[] = {{1, 9, 8}, {2, 8, 9}, {5, 9, 2}, {6, 2, 9}};
    for (const Direction& row : kDirections) {
        if (row.kind == msg.param1) Track_AddTraceApiLogStr(row.from, row.to, PayloadText(msg));
    }
}

// ---- Recording ----

void DataLogicManager::EnableRecordCallback() {
    Conf().join.EnableRecordCallback(true);
}

void DataLogicManager::DisableRecordCallback() {
    Conf().join.EnableRecordCallback(false);
}

uint32_t DataLogicManager::GetRecordCallbackState() const {
    return m_settings.isRecordCallbackEnabled;
}

void DataLogicManager::SetIsRecordData(bool isRecordData) {
    ShareFollower::Get().SetIsRecordData(isRecordData);
}

int DataLogicManager::EnableHookFrames(bool enable) {
    Conf().join.EnableHookFrames(enable);
    return 0;
}

// ---- Settings that are passed on with the join ----

void DataLogicManager::SetLogPath(const std::string& path, uint32_t level) {
    Conf().join.SetLogPath(path, level);
    m_stay->way.info.logPath = path;  // the library is restarted after a break
}

int DataLogicManager::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info) {
    if (info) Conf().join.SetDataConfThreadInfo(*info);
    return SDKERR_SUCCESS;
}

void DataLogicManager::SetMediaTransMode(uint32_t mode, uint32_t setType) {
    Conf().join.SetMediaTransMode(mode, setType);
}

void DataLogicManager::SetHasProxy(uint32_t hasProxy) {
    Conf().join.SetHasProxy(hasProxy);
}

void DataLogicManager::SetPingWaitMode(uint32_t mode) {
    Conf().join.SetPingWaitMode(mode);
}

void DataLogicManager::SetRemoteControlCapacity(uint32_t hasCapacity) {
    Conf().join.SetRemoteControlCapacity(hasCapacity);
}
