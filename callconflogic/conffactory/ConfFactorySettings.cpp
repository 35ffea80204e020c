// Settings of the application and of the account, and the parts of the library that get them.

#include "confctrl/HistoryAccount.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_track.h"
#include "qvo/notifications.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/Settings.h"

// ---- The account, its network and its servers ----

void ConfFactory::SetSelfAccountInfo(const tagQvoAccountInfo& info) {
    m_login.self = info;
    // The test reads the first character of uuid, so an empty uuid makes the history go under the
    // account instead.
    SetHistoryAccount(*info.uuid ? info.uuid : info.account);
}

tagSDKERR ConfFactory::SetUserUuid(const std::string& userUuid) {
    // Both this text and the corporation ids below pass through FilterWord before they are logged;
    // keep that for new log lines with such values.
    LOG(Info) << "SetUserUuid: " << LogStream::FilterWord(userUuid);
    NMXAdaptor::RtcSetUserId(userUuid);
    // The caller gets the result of this step alone. The user id has gone to NMXAdaptor by then,
    // so a failure here does not take it back.
    return ConfigPublicConfParamCache();
}

void ConfFactory::SetAccountCorpID(const std::string& corpId) {
    LOG(Info) << "SetAccountCorpID: " << LogStream::FilterWord(corpId);
    // Telemetry keeps the account's corporation and the conference's in two fields, and they may
    // differ. Only the account's id also goes to the two media adaptors; SetConfCorpID leaves them
    // alone.
    UtEventNotify::State().accountCorpId = corpId;
    NMXAdaptor::RtcSetDotServerTime();
    NMXAdaptor::RtcSetCorpId(corpId);
    RTCAdaptor::RtcSetCorpId(corpId);
}

void ConfFactory::SetConfCorpID(const std::string& corpId) {
    LOG(Info) << "SetConfCorpID: " << LogStream::FilterWord(corpId);
    m_servers.corpId = corpId;
    UtEventNotify::State().confCorpId = corpId;
}

void ConfFactory::SetConfRegionName(const std::string& regionName) {
    // Logged before the assignment, because the old name is lost after it.
    LOG(Info) << "SetConfRegionName: " << regionName << ", old regionName: " << m_servers.regionName;
    m_servers.regionName = regionName;
}

void ConfFactory::SetAccessType(uint32_t accessType) {
    LOG(Info) << "accessType: " << accessType;
    UtEventNotify::State().accessType = accessType;
}

void ConfFactory::SetNetConnectType(tagQvoNetConnectType type) {
    LOG(Info) << "netConnectType: " << type;
    GetSettings().netConnectType = type;
}

tagSDKERR ConfFactory::SetServerCodecType(uint32_t type) {
    LOG(Info) << "ServerCodecType: " << type;
    // The value is held twice: the getter reads m_settings, while the library takes the global
    // setting. Change both together, or GetServerCodecType reports something that is not in force.
    // SetServerMultiPicType follows the same pattern.
    m_settings.serverCodecType = type;
    OkoSetGlobalInt32Cfg(CFG_SERVER_CODEC_TYPE, static_cast<int32_t>(type));
    return SDKERR_SUCCESS;
}
uint32_t ConfFactory::GetServerCodecType() {
    return m_settings.serverCodecType;
}

tagSDKERR ConfFactory::SetServerMultiPicType(uint32_t type) {
    LOG(Info) << "ServerMultiPicType: " << type;
    m_settings.serverMultiPicType = type;
    OkoSetGlobalInt32Cfg(CFG_SERVER_MULTI_PIC_TYPE, static_cast<int32_t>(type));
    return SDKERR_SUCCESS;
}
uint32_t ConfFactory::GetServerMultiPicType() {
    return m_settings.serverMultiPicType;
}

// ---- The conference and the join ----

void ConfFactory::SetIsOfflineJoinConf(bool isOfflineJoin) {
    LOG(Info) << "isOffLineJoin: " << isOfflineJoin;
    // m_stay is used without a test, unlike m_conf or m_confJoin, so it has to exist before this
    // call and the three after it.
    m_stay->isOfflineJoin = isOfflineJoin;
}
bool ConfFactory::GetIsOfflineJoinConf() {
    return m_stay->isOfflineJoin;
}
bool ConfFactory::SetIsUseTempToken(bool isUseTempToken) {
    // The result is the new value, not a sign of success: passing false returns false.
    return m_stay->isUseTempToken = isUseTempToken;
}
bool ConfFactory::GetIsUseTempToken() {
    return m_stay->isUseTempToken;
}

void ConfFactory::SetMeetingConfigParams(const tagCONFCTRL_S_APP_CONF_CTRL_PARA* param) {
    // A null param leaves the stored number and the data conference's switch as they were.
    if (!param) {
        LOG(Error) << "param is null";
        return;
    }
    const uint32_t enable = param->enableAnnotatorDynamicBackground;
    LOG(Info) << "enableAnnotatorDynamicBackground: " << enable;
    // The number is kept as it came for GetMeetingConfigParams, while DataLogicManager gets only
    // on or off. A 2 is read back as 2 but passed on as true.
    m_login.enableAnnotatorDynamicBackground = enable;
    DataLogicManager::GetInstance().SetEnableAnnonatorDynamicBackground(enable != 0);
}
uint32_t ConfFactory::GetMeetingConfigParams() {
    return m_login.enableAnnotatorDynamicBackground;
}

tagSDKERR ConfFactory::SetConfFrameRate(uint32_t frameRate) {
    // The rate goes to AuxDataConfMang, not to the conference object, yet a conference must exist.
    // A rate refused here is not remembered, so the caller has to set it again after the join.
    if (!m_conf) {
        LOG(Error) << "m_pConf is nullptr:";
        return SDKERR_CONF_NOT_EXIST;
    }
    LOG(Info) << "frameRate:" << frameRate;
    AuxDataConfMang::GetInstance()->SetConfFrameRate(frameRate);
    return SDKERR_SUCCESS;
}

tagSDKERR ConfFactory::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info) {
    return DataLogicManager::GetInstance().SetDataConfThreadInfo(info);
}

// ---- The computer and the application's own state ----

int ConfFactory::SetWaitingJoinFlag() {
    // The waiting flag is the isInBackground setting itself, so whoever reads or writes that
    // setting shares it with these three methods.
    m_settings.isInBackground = true;
    return 0;
}
int ConfFactory::ClearWaitingJoinFlag() {
    m_settings.isInBackground = false;
    return 0;
}
bool ConfFactory::GetWaitingJoinFlag() {
    return m_settings.isInBackground;
}

void ConfFactory::SetCpuUsage(uint32_t isDetected) {
    // Without a conference the value is dropped, not saved for the next one.
    if (m_conf) m_conf->SetCpuDetectEnable(isDetected);
}
void ConfFactory::SetCpuThreshold(uint8_t above, uint8_t belowSlow, uint8_t belowQuick) {
    // The three limits are stored as given, with no check of their range or of their order among
    // each other.
    m_settings.cpuThreshold.above = above;
    m_settings.cpuThreshold.belowSlow = belowSlow;
    m_settings.cpuThreshold.belowQuick = belowQuick;
}

// ---- Media ----

void ConfFactory::SetRecordQuailty(const tagQvoRecordQualityParam& param) {
    LocalRecorder::SetRecordQuailty(param);
}
uint32_t ConfFactory::SetLocalRecordParam(uint32_t isWin7UseH264) {
    // Nothing is stored or switched here. The caller gets its own argument back, so a returned 1
    // says nothing about the recorder.
    return isWin7UseH264;
}  // for another system
void ConfFactory::SetEnableH264Hardware(uint32_t enable) {
    // DeviceManager takes bool, so here and in the next two methods every number except 0 means
    // on. For SetDisableVrbk that means disabled.
    DeviceManager::GetInstance().SetEnableH264Hardware(enable != 0);
}
void ConfFactory::SetEnableMagCapture(uint32_t enable) {
    DeviceManager::GetInstance().SetEnableMagCapture(enable != 0);
}
void ConfFactory::SetDisableVrbk(uint32_t disableUlxVrbk, uint32_t disable360Vrbk) {
    DeviceManager::GetInstance().SetDisableVrbk(disableUlxVrbk != 0, disable360Vrbk != 0);
}
uint32_t ConfFactory::SetEnableSuperResolution(uint32_t capability) {
    return NMXAdaptor::RtcSetEnableSuperResolution(capability);
}
void ConfFactory::SetDisableAudioForceForwording(uint32_t disable) {
    // The NMXAdaptor calls from here on get the number unchanged, without the conversion to bool
    // that the DeviceManager calls have.
    NMXAdaptor::SetDisableAudioForceForwording(disable);
}
void ConfFactory::SetDisableReconnectWhenParsePacketError(uint32_t disable) {
    NMXAdaptor::SetDisableReconnectWhenParsePacketError(disable);
}
void ConfFactory::SetNmxJoinRoomParam(uint32_t disablePortAttackDefense) {
    NMXAdaptor::SetDisablePortAttackDefense(disablePortAttackDefense);
}

/// The kinds of clients whose shared pictures are not checked. Each entry ends with "|".
void ConfFactory::SetNoNeedFrameCheckListConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    // The new string replaces the whole list and is not added to it, so the caller has to pass all
    // entries each time.
    GetSettings().noNeedFrameCheckList = config;
}

// ---- Telemetry ----

int ConfFactory::ConfigDotSwitch(uint32_t enable) {
    // The result comes straight from the tracking library, here and in the next method.
    return Track_ConfigDotSwitch(enable);
}
int ConfFactory::SetMeetingSDKDotSwitch(uint32_t enable) {
    return Track_SetMeetingSDKDotSwitch(enable);
}
void ConfFactory::SetDataDotFeq(uint32_t frequency) {
    AuxDataConfMang::GetInstance().SetDataDotFeq(frequency);
}
void ConfFactory::SetNmxEngineOption(uint32_t value1, uint32_t value2, uint32_t value3) {
    NMXAdaptor::SetMediaDotConfig(value1, value2, value3);
}
int ConfFactory::SetLocalTakeoverModeChange(uint32_t mode) {
    LOG(Info) << "mode: " << mode;
    // Only this call decides the result; the mode is not kept in ConfFactory.
    return UtEventNotify::AddUtEventSwitchGlobalRegion(mode);
}

// ---- Passed on to the application ----

void ConfFactory::notifyUploadKeyLog(const tagQvoUploadKeyLogInfo* info) {
    LOG(Info) << "notifyUploadKeyLog";
    MsgCenter::NotifyUI<UIMSG_NOTIFY_UPLOAD_KEY_LOG_NOTIFY>(SDKERR_SUCCESS, 0, info);
}

void ConfFactory::ReservedNoOp() {}
