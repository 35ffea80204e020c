#include "dataconf/DataLogicManager.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/LocalRecorder.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "dataconf/DataMemManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_cfg.h"
#include "oko_conf_sdk/messages.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "qvo/notifications.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/UtEventNotify.h"

// The data conference begins, breaks, moves and ends; its members, and what it tells.

using This = DataLogicManager;

namespace {

constexpr uint64_t kDisconnectPause = 15000;  // milliseconds without another report
constexpr uint32_t kDisconnected = 0;
constexpr uint32_t kReconnected = 1;

IConference* CurrentConf() {
    return GetConfFactory()->GetConfObject();
}

}  // namespace

const MsgRow<This> This::kMessages[] = {
    {CONF_MSG_ON_CONFERENCE_JOIN, &This::HandleJoin},
    {CONF_MSG_ON_CONFERENCE_TERMINATE, &This::HandleTerminate},
    {CONF_MSG_ON_CONFERENCE_LEAVE, &This::HandleReJoinData},
    {CONF_MSG_DECRYPE_FAILED_COUNT, &This::HandleReJoinData},
    {CONF_MSG_ON_DISCONNECT, &This::HandleDisConnectData},
    {CONF_MSG_ON_RECONNECT, &This::HandleReConnectData},
    {CONF_MSG_ON_MSP_CONNECT, &This::HandleMspConnect},
    {CONF_MSG_ON_JOIN_CONF_CONNECT_STATUS, &This::HandleConnectStatus},
    {CONF_MSG_USER_ON_ENTER_IND, &This::HandleUserEnter},
    {CONF_MSG_USER_ON_LEAVE_IND, &This::HandleUserLeave},
    {COMPT_TOKEN_MSG, &This::HandleTokenMsg},
    {COMPT_TRACK_LOG_MSG, &This::HandleTrackLog},
    {COMPT_TRACK_API_INFO_MSG, &This::HandleTrackApiInfo},
    {COMPT_MSG_ANNO_ADD_NAME_DISPLAY, &This::HandleAnnoNameRequset},
    {COMPT_SHCBK_MEDIA_HIGH_LOSS_RATE_MSG, &This::OnHighLoseRateNotify},
};

This::DataLogicManager() : m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &This::IsOfThisConf) {}

This& This::GetInstance() {
    static auto& instance = *new DataLogicManager;
    return instance;
}

/// What a conference has sent that is gone since means nothing any more.
bool This::IsOfThisConf(const OkoMsgData& msg) const {
    return msg.param3 == 0 || msg.param3 == Handle();
}

// ---- Joining ----

void This::JoinConf(const DataConfInfo& info) {
    m_joinService.JoinConf(info);
}

void This::HandleJoin(const OkoMsgData& msg) {
    const uint32_t confHandle = msg.param3;
    if (msg.param1 == 0 && confHandle != 0) {
        const DataConfInfo& info = m_joinService.GetJoinParams();
        m_shareService.SetDataConfInfo(confHandle, info);
        m_wbService.SetConfInfo(confHandle, info);
        m_shareTimeOutManager.SetConfId(info.confId);
    }
    m_joinService.HandleJoinDataResult(msg);
}

void This::JoinDataConfSuccess() {
    if (!IsInDataConf()) return LOG(Info) << "not in data conf";
    if (!ConfReconnector::GetInst().ReStartShareAfterReconnect()) StartShareAfterMigration();
    if (m_recvMaxBandwidthFromOps != 0) {
        DataConfSdkWrapper::SetRecvMaxBandwidth(Handle(), m_recvMaxBandwidthFromOps);
    }
}

void This::SetConfInitSession(const tagQvoAuxDataConfInfo& session) {
    m_joinService.SetConfInitSession(session);
    m_shareService.SetDataConfInfo(Handle(), m_joinService.GetJoinParams());
}

void This::HeartBeat() {
    if (!m_joinService.HasConfHandle()) return LOG(Info) << " not in dataconf";
    DataConfSdkWrapper::Heart(Handle());
}

// ---- Leaving ----

void This::LeaveDataConf() {
    LOG(Info) << "start";
    m_shareAfterStop.reset();
    if (NMXAdaptor::RtcGetEnableCollaborate() && m_shareService.IsInScreenSharing() && IsAnnoStatus()) {
        m_shareService.StopIndAnno();
        m_shareService.LeaveDataConf();
    }
    ClearDataConf();
    m_indAnnoHwnd = 0;
    if (m_joinService.HasConfHandle()) m_shareService.ReleasePreparedDataShare();
    m_joinService.StopInitDataTimer();
    DataConfSdkWrapper::UnInit();
    m_joinService.ResetMembers();
    m_shareService.ClearJoinInfo();
    DataMemManager::ClearMembers();
    SetIsRecordData(false);
    StopDataShareTimer();
    StopShareTimer();
}

void This::HandleTerminate(const OkoMsgData&) {
    LeaveDataConf();
}

void This::ClearDataConf() {
    if (m_shareAfterStop) m_latestShare = std::exchange(m_shareAfterStop, std::nullopt);
    if (m_shareService.IsInScreenSharing()) {
        m_shareService.LeaveDataConf();
    } else if (m_wbService.IsWhiteboardActive()) {
        m_wbService.LeaveWhiteboard();
    }
}

void This::ClearDataInfo() {
    LOG(Info) << "in";
    DataMemManager::ClearMembers();
}

void This::ClearBeforeMigration() {
    m_joinService.LeaveAndReleaseDataConf();
    LOG(Info) << "ClearBeforeMigration: ";
}

// ---- The connection breaks and comes back ----

/// The library has been put out of the conference, or cannot read what it gets: joins it again.
void This::HandleReJoinData(const OkoMsgData& msg) {
    constexpr uint32_t kCfgIsShareReconnecting = 56;
    LOG(Info) << "nValue1 = " << msg.param1;
    if (!IsInDataConf()) return;
    const uint32_t shareType = IsSendSharing() ? GetCurrentShareType() : 0;
    if (shareType != 0) {
        LOG(Info) << "set rejoin conf true: " << shareType;
        OkoSetGlobalInt32Cfg(kCfgIsShareReconnecting, 1);
    }
    m_joinService.JoinConf(m_joinService.GetJoinParams());
    if (shareType != 0) SetShareTypeAfterMigration(shareType);
}

void This::HandleDisConnectData(const OkoMsgData& msg) {
    const uint32_t portType = msg.param1;
    const uint64_t now = VESK_GetSystemTime();
    const uint64_t last = std::exchange(m_lastDisconnectTime, now);
    if (now - last <= kDisconnectPause) return;
    if (!m_shareService.IsInScreenSharing() && !(m_wbService.IsWhiteboardActive() && portType == 0)) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kDisconnected, portType);
    m_shareTimeOutManager.AddShareReconnectEvent(kDisconnected, portType);
}

void This::HandleReConnectData(const OkoMsgData& msg) {
    const uint32_t portType = msg.param1;
    const uint32_t isReported = msg.param2;
    if (!IsInSharing()) return;
    LOG(Info) << "HandleReConnectData nState: " << kReconnected << ",needTrack: " << isReported;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kReconnected, portType);
    if (isReported == 0) m_shareTimeOutManager.AddShareReconnectEvent(kReconnected, portType);
}

void This::HandleMspConnect(const OkoMsgData&) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT, kReconnected);
    if (IConference* conf = CurrentConf()) {
        UtEventNotify::AddUtEventJoinDataConfMspConnected(conf->GetConfDetail().confStatus.confId);
    }
}

void This::HandleConnectStatus(const OkoMsgData& msg) {
    const auto* status = Payload<tagCONF_CONNECT_STATUS>(msg);
    IConference* conf = CurrentConf();
    if (!status || !conf) return;
    UtEventNotify::AddUtEventJoinDataConfCtrlConnectStatus(
        {conf->GetConfDetail().confStatus.confId, status->nodeId, copying::TextOf(status->serverIp),
         copying::TextOf(status->sbcIp), status->connectPort, status->connectResult});
}

void This::OnHighLoseRateNotify(const OkoMsgData&) {
    if (!CurrentConf()) return;
    LOG(Info) << "High lose rate";
    GetConfFactory()->HandleDataHighLoseRate();
}

// ---- Members ----

void This::HandleUserEnter(const OkoMsgData& msg) {
    const bool wasInDataConf = IsInDataConf();
    m_shareService.HandleUserEnterCallback(msg);
    m_wbService.SetSelfUserID(m_shareService.GetSelfUserID());
    if (!wasInDataConf && IsInDataConf()) JoinDataConfSuccess();
}

void This::HandleUserLeave(const OkoMsgData& msg) {
    m_shareService.HandleUserLeaveCallback(msg);
}

uint32_t This::GetMemberCount() {
    return DataMemManager::GetMemberCount();
}

void This::GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) {
    DataMemManager::GetMemList(members, count);
}

void This::UpdateMemberName(const std::string& number, const std::string& name, uint32_t isSharing,
                            int32_t clientDeviceType) {
    if (!IsInDataConf()) return;
    const uint32_t deviceType = DataMemManager::ConvertDeviceType(clientDeviceType);
    const DataMemberInfo* member = DataMemManager::UpdateName(number, deviceType, name);
    if (!member || !IsShared() || isSharing == 0) return;
    const tagQvoDataMemberInfo record = member->ToRecord();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_NAME_CHANGE, 0, 0, &record);
}

// ---- What the library tells for telemetry ----

void This::HandleTrackLog(const OkoMsgData& msg) {
    m_joinService.HandleDataTrackMsg(msg);
}

void This::HandleTrackApiInfo(const OkoMsgData& msg) {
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

void This::EnableRecordCallback() {
    m_joinService.EnableRecordCallback(true);
    m_recordCallbackEnabled = true;
}

void This::DisableRecordCallback() {
    m_joinService.EnableRecordCallback(false);
    m_recordCallbackEnabled = false;
}

uint32_t This::GetRecordCallbackState() const {
    return m_recordCallbackEnabled;
}

void This::SetIsRecordData(bool isRecordData) {
    LocalRecorder::SetIsRecordData(isRecordData);
}

int This::EnableHookFrames(bool enable) {
    m_joinService.EnableHookFrames(enable);
    return 0;
}

// ---- Settings that the join takes along ----

void This::SetLogPath(const std::string& path, uint32_t level) {
    m_joinService.SetLogPath(path, level);
}

int This::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info) {
    if (info) m_joinService.SetDataConfThreadInfo(*info);
    return SDKERR_SUCCESS;
}

void This::SetMediaTransMode(uint32_t mode, uint32_t setType) {
    m_joinService.SetMediaTransMode(mode, setType);
}

void This::SetHasProxy(uint32_t hasProxy) {
    m_joinService.SetHasProxy(hasProxy);
}

void This::SetPingWaitMode(uint32_t mode) {
    m_joinService.SetPingWaitMode(mode);
}

void This::SetRemoteControlCapacity(uint32_t hasCapacity) {
    m_joinService.SetRemoteControlCapacity(hasCapacity);
}
