#include "dataconf/DataShareService.h"

#include "dataconf/DataLogicManager.h"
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

This::DataShareService(DataConference& conf)
    : m_conf(conf), m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &This::IsOfThisConf) {}

// ---- The data conference ----

bool This::IsOfThisConf(const OkoMsgData& msg) const {
    if (m_conf.handle != 0 && msg.param3 == m_conf.handle) return true;
    LOG(Info) << "conf handle not match! msgData->msgId: " << msg.msgId << " msgData->param3: " << msg.param3
              << " m_confHandle: " << m_conf.handle;
    return false;
}

void This::HandleComponentLoad(const OkoMsgData& msg) {
    constexpr uint32_t kStrategySupported = 2;
    constexpr uint32_t kWhite = 0xFFFFFFFF;
    const uint32_t component = msg.param2;
    if (component == CONF_COMPONENT_AS) {
        if (m_conf.isIn.exchange(true)) return;
        const auto* support = Payload<uint32_t>(msg);
        m_isSupportShareStrategy = support && *support == kStrategySupported;
        LOG_VALUES(Info, m_isSupportShareStrategy);
        const tagQvoDataConfJoinResult result{m_conf.handle, m_isSupportShareStrategy, 0};
        MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_JOINRESULT>(0, 0, &result);
        DataConfSdkWrapper::SetDynaicAnnoBackGroundParam(m_conf.handle);
        m_conf.front.JoinDataConfSuccess();
    } else if (component == CONF_COMPONENT_WB) {
        LOG(Info) << "load component WB success,";
        tagQvoSize screen{};
        PublicUtil::GetScreenSize(screen.width, screen.height);
        DataConfSdkWrapper::SetWBBgColor(m_conf.handle, kWhite);
        DataConfSdkWrapper::SetWBCanvasSize(m_conf.handle, screen, 1);
        DataConfSdkWrapper::DsSetDispMode(m_conf.handle, CONF_COMPONENT_WB, 0);
        DataConfSdkWrapper::RegCustomType(m_conf.handle, CONF_COMPONENT_AS);
    } else if (component == CONF_COMPONENT_BASE) {
        LOG(Info) << "load component DS success,";
    }
}

void This::Leave() {
    LOG(Info) << "start";
    if (IsRecvScreenSharing() && m_hasRecvKeyFrame) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV);
    m_isSharing = false;
    QuitRemoteControl();
    if (m_isPrepared) ReleasePreparedDataShare();
    m_messages.Close();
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
    m_conf.front.OnCapTypeChange(m_captureType);
}

void This::HandleStartFailed(const OkoMsgData& msg) {
    LOG(Info) << "COMPT_MSG_AS_START_SHARE_FAILED";
    share::OnStartFailed(msg.param2);
    m_conf.own.HandleFailure();
}

void This::HandleInitFailed(const OkoMsgData& msg) {
    share::OnInitFailed(msg.param1, msg.param2);
    if (m_conf.own.IsUnderWay() && !m_conf.own.IsRunning()) share::OnStartFailed(msg.param2);
    m_conf.own.HandleFailure();
}

void This::HandleSecondMonitorGone(const OkoMsgData&) {
    share::OnSecondMonitorGone(IsSelfSharing());
}

void This::HandleAnnoDynamicBackground(const OkoMsgData& msg) {
    m_conf.front.SetAnnoDynamicBackgroundAbility(msg.param1);
}

void This::HandleScreenLock(const OkoMsgData&) {
    m_conf.front.StopShare();
}

// ---- Settings ----

void This::DeployDataDotFeq() {
    const uint32_t frequency = m_conf.settings.dataDotFeq;
    LOG(Info) << "Deploy Data Dot Feq: " << frequency;
    DataConfSdkWrapper::SetDataDotFeq(m_conf.handle, frequency);
}

int This::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    const int result = DataConfSdkWrapper::PrepareDataShare(m_conf.handle, info);
    m_isPrepared = m_isPrepared || result == 0;
    return result;
}

tagSDKERR This::ReleasePreparedDataShare() {
    if (std::exchange(m_isPrepared, false)) {
        TellResult(&IQvoPrivateConfShareResultCallback::OnPrepareDataShareResult,
                   SDKERR_RELEASE_PREPARED_SHARE, "Share failed");
    }
    return DataConfSdkWrapper::ReleasePreparedDataShare(m_conf.handle) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR This::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    return DataConfSdkWrapper::SetSkipPrivacyWindow(m_conf.handle, windowIds) == 0 ? SDKERR_SUCCESS
                                                                                   : SDKERR_FAILED;
}
