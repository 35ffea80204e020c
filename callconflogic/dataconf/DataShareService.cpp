#include "dataconf/DataShareService.h"

#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfReconnector.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/DataMemManager.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/UIDispatcher.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

// Shares in the data conference: the conference itself, its members, its messages, and the settings.

using This = DataShareService;
using QVOSDK::IQvoPrivateConfShareNotifyCallback;
using QVOSDK::IQvoPrivateConfShareResultCallback;

const MsgRow<This> This::kMessages[] = {
    {CONF_MSG_ON_COMPONENT_LOAD, &This::HandleComponentLoad},
    {COMPT_MSG_AS_ON_SHARING_SESSION, &This::HandleSharingSession},
    {COMPT_MSG_AS_ON_SHARING_STATE, &This::HandleSharingState},
    {COMPT_MSG_AS_VIEW_SHARE_STATE, &This::HandleShareState},
    {COMPT_MSG_AS_ON_SCREEN_KEYFRAME, &This::NotifyUIShareInfo},
    {COMPT_MSG_AS_ON_SCREEN_SIZE, &This::HandleScreenSize},
    {COMPT_MSG_AS_ON_PRIVILEGE, &This::HandlePriviledgeState},
    {COMPT_MSG_AS_ON_CAPTURETYPE, &This::HandleCaptureType},
    {COMPT_MSG_AS_START_SHARE_FAILED, &This::HandleStartFailed},
    {COMPT_MSG_AS_ON_SHARE_INIT_FAIL, &This::HandleInitFailed},
    {COMPT_MSG_AS_ON_SECOND_MONITOR_DISCONNECT, &This::HandleSecondMonitorGone},
    {COMPT_MSG_ANNO_DYNAMIC_BG_CAP, &This::HandleAnnoDynamicBackground},
    {COMPT_MSG_SCREEN_LOCK, &This::HandleScreenLock},

    {COMPT_MSG_AS_ON_SCREEN_DATA,
     &This::Tell<[](const OkoMsgData& msg) { share::OnScreenData(msg.param1, msg.param2); }>},
    {COMPT_MSG_AS_ON_SCREEN_RENDER_FAIL, &This::Tell<[](const OkoMsgData& msg) {
         const auto* reason = Payload<uint32_t>(msg);
         reason ? share::OnRenderFailed(*reason) : LOG(Info) << "Invalid parameter.";
     }>},
    {COMPT_MSG_AS_ON_APPSHARINGSTATE, &This::Tell<[](const OkoMsgData& msg) {
         if (const auto* state = Payload<uint32_t>(msg)) share::OnAppSharingState(*state);
     }>},
    {COMPT_MSG_AS_ON_SWITCH_CAPTURE_TYPE,
     &This::Tell<[](const OkoMsgData&) { share::OnCaptureTypeNeedsSwitch(); }>},
    {COMPT_MSG_AS_ON_CAPTURE_FALLBACK, &This::Tell<[](const OkoMsgData&) { share::OnCaptureFallback(); }>},
    {COMPT_MSG_AS_ON_SHARINGAPP_NOT_FOREGROUND,
     &This::Tell<[](const OkoMsgData&) { share::OnMessage(QVOSDK::DATA_CONF_SHARED_APP_NOT_FOREGROUND); }>},
    {COMPT_MSG_AS_ON_OUT_OF_MEMORY,
     &This::Tell<[](const OkoMsgData&) { share::OnMessage(QVOSDK::DATA_CONF_OUT_OF_MEMORY); }>},
    {COMPT_MSG_AS_ON_MONITOR_REMOVED,
     &This::Tell<[](const OkoMsgData&) { share::OnMessage(QVOSDK::DATA_CONF_MONITOR_REMOVED); }>},
    {COMPT_MSG_AS_LOCAL_RECORD_STATE,
     &This::Tell<[](const OkoMsgData& msg) { share::OnRecordState(msg.param1); }>},
    {COMPT_MSG_AS_ON_SHARE_CODEC_TYPE,
     &This::Tell<[](const OkoMsgData& msg) { share::OnCodecType(msg.param2); }>},
};

This::DataShareService(DataLogicManager& front)
    : m_front(front), m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &This::IsOfThisConf) {}

// ---- The data conference ----

void This::SetDataConfInfo(uint32_t confHandle, const DataConfInfo& info) {
    m_confHandle = confHandle;
    m_confInfo = info;
}

bool This::IsOfThisConf(const OkoMsgData& msg) const {
    if (msg.param3 == m_confHandle) return true;
    LOG(Info) << "conf handle not match! msgData->msgId: " << msg.msgId << " msgData->param3: " << msg.param3
              << " m_confHandle: " << m_confHandle;
    return false;
}

void This::HandleComponentLoad(const OkoMsgData& msg) {
    constexpr uint32_t kStrategySupported = 2;
    constexpr uint32_t kWhite = 0xFFFFFFFF;
    const uint32_t component = msg.param2;
    if (component == CONF_COMPONENT_AS) {
        const auto* support = Payload<uint32_t>(msg);
        m_inDataConf = true;
        m_isSupportShareStrategy = support && *support == kStrategySupported;
        LOG_VALUES(Info, m_isSupportShareStrategy);
        const tagQvoDataConfJoinResult result{m_confHandle, m_isSupportShareStrategy, 0};
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_JOINRESULT, 0, 0, &result);
        DataConfSdkWrapper::SetDynaicAnnoBackGroundParam(m_confHandle);
        m_front.JoinDataConfSuccess();
    } else if (component == CONF_COMPONENT_WB) {
        LOG(Info) << "load component WB success,";
        tagQvoSize screen{};
        PublicUtil::GetScreenSize(screen.width, screen.height);
        DataConfSdkWrapper::SetWBBgColor(m_confHandle, kWhite);
        DataConfSdkWrapper::SetWBCanvasSize(m_confHandle, screen, 1);
        DataConfSdkWrapper::DsSetDispMode(m_confHandle, CONF_COMPONENT_WB, 0);
        DataConfSdkWrapper::RegCustomType(m_confHandle, CONF_COMPONENT_AS);
    } else if (component == CONF_COMPONENT_BASE) {
        LOG(Info) << "load component DS success,";
    }
}

void This::LeaveDataConf() {
    LOG(Info) << "start";
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0, IsSelfSharing());
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV);
    m_shareSuccessNotified = false;
    if (IsOwner()) {
        LOG(Info) << "stop my sharing";
        const uint32_t kind = m_shareType == DATA_SHARE_CAMERA ? 4 : m_shareType == DATA_SHARE_WINDOW ? 1 : 2;
        ConfReconnector::GetInst().SaveDataShareForReconnect(
            {kind, m_appShareHwnd, 0, m_index, m_shareAudio, m_shareStrategy, 0, 0}, false);
        StopShareScreen();
        share::ReturnToVideos();
    }
    QuitRemoteControl();
    DataConfSdkWrapper::ReleaseHandle(m_confHandle);
    m_confHandle = 0;
    ClearShareStatus();
    ClearJoinInfo();
    m_recvShareType = 0;
    m_isSupportShareStrategy = false;
}

void This::ClearJoinInfo() {
    m_selfUserID = 0;
    m_inDataConf = false;
    m_appShareHwnd = 0;
    LOG(Info) << "clear success ";
}

// ---- Members ----

/// How the data conference calls a device like this one.
static uint32_t SelfDeviceType() {
    switch (PublicUtil::GetPlatformType()) {
        case 0:
        case 1:
        case 9:
        case 10:
            return 1;
        case 12:
            return 4;
        default:
            return 3;
    }
}

void This::HandleUserEnterCallback(const OkoMsgData& msg) {
    constexpr std::string_view kServersOwnAgent = "phnagt";
    const auto* user = Payload<tagCONF_USER_INFO>(msg);
    if (!user) return LOG(Error) << " userrecord is null";
    DataMemberInfo member{.dataUserId = user->userId, .deviceType = user->deviceType};
    COPY_FIELDS(member, *user, capability, name, number);
    if (member.name == kServersOwnAgent) return;

    const bool isUsersNumber = !member.number.empty() && (member.number == m_confInfo.confText8 ||
                                                          member.number == m_confInfo.selfBindNumber);
    member.isSelf = isUsersNumber && member.deviceType == SelfDeviceType();
    if (member.isSelf) m_selfUserID = member.dataUserId;
    LOG_FREQUENT(Info) << "dataMem.device_type = " << member.deviceType
                       << ", selfDeviceType = " << SelfDeviceType() << ", dataMem.isSelf = " << member.isSelf;
    DataMemManager::AddMember(std::move(member));
}

void This::HandleUserLeaveCallback(const OkoMsgData& msg) {
    if (const auto* user = Payload<tagCONF_USER_INFO>(msg)) DataMemManager::RemoveMember(user->userId);
}

// ---- Messages about the share that is there ----

void This::HandleScreenSize(const OkoMsgData& msg) {
    const auto* size = Payload<tagCOMPT_SCREEN_SIZE>(msg);
    if (!size) return;
    m_originalSize = {size->width, size->height};
    LOG_VALUES(Info, m_originalSize.width, m_originalSize.height);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SCREEN_SIZE_INFO, size->width,
                        static_cast<uint32_t>(size->height));
}

void This::HandleCaptureType(const OkoMsgData& msg) {
    m_captureType = msg.param2;
    m_front.OnCapTypeChange(m_captureType);
}

void This::HandleStartFailed(const OkoMsgData& msg) {
    LOG(Info) << "COMPT_MSG_AS_START_SHARE_FAILED";
    m_front.StopDataShareTimer();
    share::OnStartFailed(msg.param2);
}

void This::HandleInitFailed(const OkoMsgData& msg) {
    m_front.StopDataShareTimer();
    share::OnInitFailed(msg.param1, msg.param2);
}

void This::HandleSecondMonitorGone(const OkoMsgData&) {
    share::OnSecondMonitorGone(IsSelfSharing());
}

void This::HandleAnnoDynamicBackground(const OkoMsgData& msg) {
    m_front.SetAnnoDynamicBackgroundAbility(msg.param1);
}

void This::HandleScreenLock(const OkoMsgData&) {
    StopShareScreen();
}

// ---- Settings ----

void This::SetDataDotFeq(uint32_t frequency) {
    LOG(Info) << "Set Data Dot Feq to " << frequency;
    m_dataDotFeq = frequency;
}

void This::DeployDataDotFeq() {
    LOG(Info) << "Deploy Data Dot Feq: " << m_dataDotFeq;
    DataConfSdkWrapper::SetDataDotFeq(m_confHandle, m_dataDotFeq);
}

int This::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    return DataConfSdkWrapper::PrepareDataShare(m_confHandle, info);
}

tagSDKERR This::ReleasePreparedDataShare() {
    TellResult(&IQvoPrivateConfShareResultCallback::OnPrepareDataShareResult, SDKERR_RELEASE_PREPARED_SHARE,
               "Share failed");
    return DataConfSdkWrapper::ReleasePreparedDataShare(m_confHandle) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR This::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    return DataConfSdkWrapper::UpdateDisplayInfo(m_confHandle, info) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR This::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    return DataConfSdkWrapper::SetSkipPrivacyWindow(m_confHandle, windowIds) == 0 ? SDKERR_SUCCESS
                                                                                  : SDKERR_FAILED;
}

// ---- Annotation on a layer of its own ----

int This::StartIndAnno(const tagQvoIndStartAnnoInfo& info) {
    const int result = AuxDataConfMang::GetInstance().IsAuxShareMode()
                           ? DataConfSdkWrapper::StartAuxAnno(m_confHandle, info)
                           : DataConfSdkWrapper::StartIndAnno(m_confHandle, info);
    if (result != 0) return result;
    m_isSharing = m_hasAnnotation = true;
    m_inDataConf = true;
    m_appShareHwnd = info.hwnd;
    return 0;
}

void This::StopIndAnno() {
    DataConfSdkWrapper::StopIndAnno(m_confHandle);
    m_isSharing = m_hasAnnotation = false;
    m_inDataConf = false;
    m_appShareHwnd = 0;
}
