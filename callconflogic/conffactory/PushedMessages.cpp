#include "conffactory/PushedMessages.h"

#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "dataconf/MediaTransMode.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentConf.h"
#include "qvo/login_events.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

/// Hands a numbered event to the client's login.
void TellLogin(LogicEvent event, const OkoMsgData& msg, const void* data = nullptr, int length = 0) {
    MsgCenter::GetInstance().NotifyLogicEvent(event, static_cast<int>(msg.param1),
                                              static_cast<int>(msg.param2), data, length);
}

}  // namespace

const MsgRow<PushedMessages> PushedMessages::kRows[] = {
    {CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, &PushedMessages::OnPushUserMsgResult},
    {CONFCTRL_E_EVT_PUSH_USER_MSG_INVITATION_SETTING, &PushedMessages::OnPushUserMsgInvitationSetting},
    {CONFCTRL_E_EVT_PUSH_USER_MSG_CORP_PARA_CHANGE, &PushedMessages::OnCorpResourceParamChanged},
    {CONFCTRL_E_EVT_PUSH_CORP_PARA_REAL_TIME_NOTIFY, &PushedMessages::OnCorpResourceRealTimeParamChanged},
    {CONFCTRL_E_EVT_PUSH_USER_MSG_SERVER_DOMAIN_STRATEGY_CHANGE,
     &PushedMessages::OnServerDomainNameStrategyChanged},
    {CONFCTRL_E_EVT_CORP_EVENT_UPDATE_CORP_TYPE, &PushedMessages::OnCorpEventUpdateCorpType},
    {CONFCTRL_E_EVT_SHARE_VMR_EVENT, &PushedMessages::OnShareVmrInfoNotify},
    {CONFCTRL_E_EVT_SWITCH_DEPLOY_MODE_NOTIFY, &PushedMessages::OnSwitchDeployModeNotify},
    {CONFCTRL_E_EVT_APP_CONF_CTRL_PARA, &PushedMessages::OnRecvAppConfCrtlPara},
};

PushedMessages::PushedMessages() : m_messages(*this, kRows) {}

// ---- Messages to the user ----

void PushedMessages::OnPushUserMsgResult(const OkoMsgData& msg) {
    constexpr uint32_t kNotice = 4;
    LOG(Info) << "send notify to user";
    if (msg.param1 == SDKERR_PUSHED_RESULT) return TellLogin(LOGIC_EVENT_PUSHED_RESULT, msg);
    if (msg.param2 == kNotice) {
        if (msg.param1 == 0) return OnXAQEventConfNotice(msg);
        LOG(Warn) << "unknown Xaq Event: " << msg.param1;
        return;
    }
    // The login hears of this after the task, but before it hears of the conference's end. Otherwise it would
    // log the account in again, in place of the login that the conference has needed.
    const uint32_t* value = Payload<uint32_t>(msg);
    TellLogin(LOGIC_EVENT_PUSHED_MSG, msg, value, value ? sizeof *value : 0);
    if (msg.param2 == 0) GetConfFactory()->LeaveForPushedMsg(QVO_LEAVE_CONF_PUSHED_0);
    if (msg.param2 == 3) GetConfFactory()->LeaveForPushedMsg(QVO_LEAVE_CONF_PUSHED_3);
}

/// A notice about conferences is kept for the application, and gets a receipt.
void PushedMessages::OnXAQEventConfNotice(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_CONF_NOTICE>(msg);
    if (!notice) return;
    m_latestNotice = {};
    COPY_FIELDS(m_latestNotice, *notice, taskUuid, createTime, noticeType, noticeText);
    TellLogin(LOGIC_EVENT_PUSHED_MSG, msg, notice, sizeof *notice);

    const Settings& settings = GetSettings();
    LOG(Info) << "appveersion " << settings.appVersion << "OsName" << settings.osName;
    tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM receipt{};
    COPY_FIELDS(receipt, *notice, taskUuid, createTime, noticeType);
    CopyText(receipt.appVersion, settings.appVersion);
    CopyText(receipt.osName, settings.osName);
    SubmitConfNotice(&receipt);
}

tagSDKERR PushedMessages::SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice) {
    if (!notice) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "confId: " << notice->confId;
    tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM receipt = *notice;
    if (const ConfInfoRecord* conf = CurrentConf()) {
        CopyText(receipt.participantId, SelfPid());
        CopyText(receipt.confId, conf->confStatus.confId);
        receipt.confValue = conf->m_isWebinar;
    }
    return static_cast<tagSDKERR>(oko_confctrl_submit_conf_notice_info(receipt));
}

const QVOSDK::tagLatestConfNoticeInfo& PushedMessages::GetLatestConfNoticeInfo() const {
    LOG(Info) << "has read: " << m_latestNotice.hasRead << "task uuid:" << m_latestNotice.taskUuid;
    return m_latestNotice;
}

uint32_t PushedMessages::SetLatestConfNoticeChecked() {
    LOG(Info) << "IN";
    return m_latestNotice.hasRead = 1;
}

// ---- Settings of the company and the service, for the login ----

void PushedMessages::OnPushUserMsgInvitationSetting(const OkoMsgData& msg) {
    LOG(Info) << "send notify to user invitation setting";
    TellLogin(LOGIC_EVENT_INVITATION_SETTING, msg);
}
void PushedMessages::OnCorpResourceParamChanged(const OkoMsgData& msg) {
    LOG(Info) << "corp resource param changed";
    TellLogin(LOGIC_EVENT_CORP_PARAM_CHANGED, msg);
}
void PushedMessages::OnCorpResourceRealTimeParamChanged(const OkoMsgData& msg) {
    LOG(Info) << "corp resource real time param changed";
    if (const auto* param = Payload<tagCONFCTRL_S_CORP_PARA_NOTIFY>(msg)) {
        TellLogin(LOGIC_EVENT_CORP_REAL_TIME_PARAM, msg, param, sizeof *param);
    } else {
        LOG(Error) << "OnCorpResourceRealTimeParamChanged has nullptr arg";
    }
}
void PushedMessages::OnServerDomainNameStrategyChanged(const OkoMsgData& msg) {
    LOG(Info) << "server domain name strategy changed";
    TellLogin(LOGIC_EVENT_SERVER_DOMAIN_CHANGED, msg);
}
void PushedMessages::OnCorpEventUpdateCorpType(const OkoMsgData& msg) {
    LOG(Info) << "corp event update corp type";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CORP_TYPE_CHANGED, static_cast<int>(msg.param1));
}
void PushedMessages::OnShareVmrInfoNotify(const OkoMsgData& msg) {
    LOG(Info) << "start";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SHARE_VMR, static_cast<int>(msg.param1));
}
void PushedMessages::OnSwitchDeployModeNotify(const OkoMsgData& msg) {
    LOG(Info) << "mode: " << msg.param1 << "reason: " << msg.param2;
    const tagQvoDeployMode mode{static_cast<int32_t>(msg.param1), 0, static_cast<int32_t>(msg.param2)};
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_DEPLOY_MODE, 0, 0, &mode, sizeof mode);
}

// ---- Settings of the conference service, for the library ----

void PushedMessages::OnRecvAppConfCrtlPara(const OkoMsgData& msg) {
    const auto* param = Payload<tagCONFCTRL_S_APP_CONF_CTRL_PARA>(msg);
    if (!param) {
        LOG(Error) << "msgData->pObjParam is null";
        return;
    }
    MediaTransMode::Set(param->mediaTransMode, MediaTransMode::kEnterprise);
    MediaTransMode::Set(std::to_string(param->tcp2UdpVersionCfg), MediaTransMode::kVersion);
    MediaTransMode::Set("", MediaTransMode::kDetectSetting);
    GetConfFactory()->SetMediaAvailabilityDetectInterval(param->mediaAvailabilityDetectInterval);
    CallOkoWrapper::SetEnableRequestAnnotation(param->enableRequestAnnotation);
    GetConfFactory()->SetMeetingConfigParams(param);
    CallbackToQvosdkHelper::OnRequestAnnotationPermissionChange(param->enableRequestAnnotation);
    CallbackToQvosdkHelper::OnEnableAnnotatorDynamicBackground(param->enableAnnotatorDynamicBackground);
}
