#include "dataconf/DataJoinService.h"

#include "confctrl/LocalRecorder.h"
#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataLogicManager.h"
#include "oko_cfg.h"
#include "qvo/sdk/meeting_info.h"
#include "sipreg/SipRegister.h"
#include "util/LogValues.h"
#include "util/UtEventNotify.h"

using This = DataJoinService;

namespace {

constexpr uint32_t kInitPause = 1000;  // milliseconds that the library needs between its end and a new start
constexpr uint32_t kMaxRejoins = 3;
constexpr uint32_t kCfgConfRunningMode = 144;

uint32_t ConfRunningMode() {
    return static_cast<uint32_t>(OkoGetGlobalInt32CfgWithDefVal(kCfgConfRunningMode, 0));
}

/// On the library's thread.
void OnDataConfEvent(uint32_t confHandle, uint32_t msgId, uint32_t param1, uint32_t param2, void* data,
                     uint32_t) {
    MsgCenter::OnDataConfNotify(msgId, param1, param2, confHandle, data);
}

}  // namespace

const MsgRow<This> This::kMessages[] = {
    {CONF_MSG_ON_DATA_PING, &This::HandlePingCallback},
    {CONF_MSG_ON_CONFERENCE_JOIN_RESULT, &This::HandleConferenceRejoin},
};

This::DataJoinService(DataLogicManager& front)
    : m_front(front),
      m_initTimer("DataJoinService::Reinitialise",
                  [this] {
                      InitDataConf();
                      ContinueJoin();
                  }),
      m_pingTimer("DataJoinService::JoinConfBySBC", [this] { JoinConfBySBC(); }),
      m_messages(*this, kMessages, CK_MSG_MODULE_DATA) {}

// ---- Joining ----

void This::JoinConf(DataConfInfo info) {
    LOG(Info) << "start.";
    UtEventNotify::StartUtEvent("ut_index_join_data_conf");
    m_joinParams = std::move(info);
    ResetMembers();
    m_front.ClearDataConf();
    if (DataConfSdkWrapper::IsInitialised()) return Reinitialise();
    InitDataConf();
    ContinueJoin();
}

void This::ResetMembers() {
    LOG(Info) << " start";
    m_pingId = 0;
    m_pingTimer.Stop();
    m_confHandle = 0;
    m_bScreenShareExOption = false;
    m_bHookFrames = false;
}

void This::InitDataConf() {
    LOG(Info) << "init dataconf.";
    DataConfSdkWrapper::Init(m_joinParams.logPath, m_logLevel);
}

void This::Reinitialise() {
    LOG(Info) << "reinit dataconf, need sleep 1s";
    DataConfSdkWrapper::UnInit();
    if (m_initTimer.Start(kInitPause)) return;
    LOG(Error) << "create timer failed. reinit dataconf direct.";
    InitDataConf();
    ContinueJoin();
}

void This::ContinueJoin() {
    constexpr uint32_t kExtendedScreenShare = 1 << 7;
    if (m_joinParams.option & kExtendedScreenShare) m_bScreenShareExOption = true;
    if (!m_joinParams.sbcAddress.empty()) {
        JoinConfBySBC();
    } else if (m_joinParams.collaborateShare == 1) {
        JoinMultiMediaConf();
    } else if (m_joinParams.confServerType == QVOSDK::CONF_SERVER_MCU) {
        StartPingMS();
    }
}

void This::JoinMultiMediaConf() {
    LOG(Info) << "DataConfLog: JoinMultiMediaConfWithConfInfo start ";
    if (m_joinParams.collaborateShare == 1) m_addrSource = Source::Sbc;
    if (!NewMultMediaConf(&OnDataConfEvent)) return LOG(Error) << "DataConfLog: oko_conf_new failed ";

    const DataConfInfo& join = m_joinParams;
    uint32_t codec[] = {join.ulDecodeVerType,           join.ulMaxEncodeBitRate,
                        join.ulMaxDecodeBitRate,        join.ulEnableDetectHigh,
                        join.ulDetectHighEncodeBitRate, join.ulDetectHighDecodeBitRate};
    oko_conf_as_setparam(m_confHandle, {AS_PARAM_CODEC_PARAM, sizeof codec, codec});
    LOG_VALUES(Info, m_joinParams.shareProgrameType);
    oko_conf_as_setparam(m_confHandle, {AS_PARAM_SHARE_PROGRAM_TYPE, sizeof m_joinParams.shareProgrameType,
                                        &m_joinParams.shareProgrameType});
    DataConfSdkWrapper::UpdateConfRunningMode(m_confHandle, ConfRunningMode());
    if (join.collaborateShare != 0) return;  // the media engine carries the shares

    const int result = oko_conf_join(m_confHandle);
    if (result == 0) return LOG(Info) << "oko_conf_join success! ";
    LOG(Error) << "oko_conf_join fail! ";
    UtEventNotify::AddUtEventJoinDataConf(
        {.confId = join.confId, .reason = result, .reasonDesc = "oko_conf_join", .isTimed = true});
}

void This::HandleJoinDataResult(const OkoMsgData& msg) {
    enum Result : uint32_t { kJoined = 0, kServerGone = 102, kServerUnreachable = 131 };
    if (!DataConfSdkWrapper::IsInitialised()) return LOG(Error) << "dataconf has not been initialized";
    const uint32_t result = msg.param1;
    const uint32_t confHandle = msg.param3;
    if (result == kJoined && confHandle != 0) return HandleJoined();
    if (result == kServerGone || result == kServerUnreachable) {
        LOG(Error) << "join conf fail, err : " << result;
        if (m_joinParams.sbcReselect == 1) UpdateSBCAddr();
        return JoinConf(m_joinParams);
    }
    LOG(Error) << " joindataconf fail, error :" << result << ",confHandle:" << confHandle;
    UtEventNotify::AddUtEventJoinDataConf({.confId = m_joinParams.confId,
                                           .reason = static_cast<int32_t>(result),
                                           .reasonDesc = "joindataconf fail",
                                           .isTimed = true,
                                           .sbcAddress = m_joinParams.sbcAddress,
                                           .msAddress = m_joinParams.serverIP,
                                           .firewallMode = "SBC_MODE"});
    if (confHandle == 0 || m_confHandle == 0) return;
    DataConfSdkWrapper::ReleaseHandle(m_confHandle);
    ResetMembers();
}

void This::HandleJoined() {
    LOG(Info) << "joindataconf success, confHandle:" << m_confHandle
              << ", m_bEnableRecordCallback: " << m_bEnableRecordCallback;
    UtEventNotify::AddUtEventJoinDataConf({.confId = m_joinParams.confId, .isTimed = true});
    DataConfSdkWrapper::LoadComponent(m_confHandle);
    DataConfSdkWrapper::RegComponentCallback(m_confHandle, &OnDataConfEvent);
    if (m_joinParams.confServerType != QVOSDK::CONF_SERVER_MCU) {
        const bool isNmx = m_joinParams.confServerType == QVOSDK::CONF_SERVER_NMX;
        DataConfSdkWrapper::SetEnableReportShareContent(
            m_confHandle, isNmx ? SipRegister::GetInstance().GetEnableReportShareContent() : 0);
        DataConfSdkWrapper::SetEnableFilterMsKeyFrameReq(m_confHandle, m_joinParams.dataConfParam4 != 0);
    }
    m_front.StopDataShareTimer();
    DataConfSdkWrapper::AsSetCaptureTrace(m_confHandle, m_bHookFrames);
    if (m_bEnableRecordCallback) {
        DataConfSdkWrapper::RegRecordCallback(m_confHandle, &LocalRecorder::DataRecordCallback);
    }
    DataConfSdkWrapper::UpdateConfRunningMode(m_confHandle, ConfRunningMode());
}

/// The library has lost its conference, or has it again.
void This::HandleConferenceRejoin(const OkoMsgData& msg) {
    LOG(Info) << "rejoin count: " << m_rejoinCount << " ,param1: " << msg.param1;
    if (msg.param1 == 0 || m_rejoinCount == kMaxRejoins) {
        m_rejoinCount = 0;
        return;
    }
    ++m_rejoinCount;
    m_front.ClearDataConf();
    LeaveAndReleaseDataConf();
    Reinitialise();
}

// ---- Leaving ----

void This::LeaveAndReleaseDataConf() {
    if (m_confHandle == 0) return;
    LOG(Info) << " start";
    DataConfSdkWrapper::ReleasePreparedDataShare(m_confHandle);
    oko_conf_leave(m_confHandle);
    oko_conf_release(m_confHandle);
    ResetMembers();
}
