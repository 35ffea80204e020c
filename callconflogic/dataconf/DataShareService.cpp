// DataShareService: the data conference's messages about shares, and settings.

#include "dataconf/DataShareService.h"

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "told/UIDispatcher.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

using QVOSDK::IQvoPrivateConfShareNotifyCallback;
using QVOSDK::IQvoPrivateConfShareResultCallback;

// Pairs each message with its handler. The first group changes the state of this service. The rows
// with Tell only pass values on to the share notices; their lambdas are template arguments, so
// they capture nothing and cannot reach the service's members.
const MsgRow<DataShareService> DataShareService::kMessages[] = {
    {CONF_MSG_ON_COMPONENT_LOAD, &DataShareService::HandleComponentLoad},
    {COMPT_MSG_AS_ON_SHARING_SESSION, &DataShareService::HandleSharingSession},
    {COMPT_MSG_AS_ON_SHARING_STATE, &DataShareService::HandleSharingState},
    {COMPT_MSG_AS_VIEW_SHARE_STATE, &DataShareService::HandleShareState},
    {COMPT_MSG_AS_ON_SCREEN_KEYFRAME, &DataShareService::NotifyUIShareInfo},
    {COMPT_MSG_AS_ON_SCREEN_SIZE, &DataShareService::HandleScreenSize},
    {COMPT_MSG_AS_ON_PRIVILEGE, &DataShareService::HandlePriviledgeState},
    {COMPT_MSG_AS_ON_CAPTURETYPE, &DataShareService::HandleCaptureType},
    {COMPT_MSG_AS_START_SHARE_FAILED, &DataShareService::HandleStartFailed},
    {COMPT_MSG_AS_ON_SHARE_INIT_FAIL, &DataShareService::HandleInitFailed},
    {COMPT_MSG_AS_ON_SECOND_MONITOR_DISCONNECT, &DataShareService::HandleSecondMonitorGone},
    {COMPT_MSG_ANNO_DYNAMIC_BG_CAP, &DataShareService::HandleAnnoDynamicBackground},
    {COMPT_MSG_SCREEN_LOCK, &DataShareService::HandleScreenLock},

    {COMPT_MSG_AS_ON_SCREEN_DATA,
     &DataShareService::Tell<[](const OkoMsgData& msg) { share::OnScreenData(msg.param1, msg.param2); }>},
    {COMPT_MSG_AS_ON_SCREEN_RENDER_FAIL, &DataShareService::Tell<[](const OkoMsgData& msg) {
         // The payload is a pointer that may be null, so it is tested before the reason is read.
         const auto* reason = Payload<uint32_t>(msg);
         reason ? share::OnRenderFailed(*reason) : LOG(Info) << "Invalid parameter.";
     }>},
    {COMPT_MSG_AS_ON_APPSHARINGSTATE, &DataShareService::Tell<[](const OkoMsgData& msg) {
         if (const auto* state = Payload<uint32_t>(msg)) share::OnAppSharingState(*state);
     }>},
    {COMPT_MSG_AS_ON_SWITCH_CAPTURE_TYPE,
     &DataShareService::Tell<[](const OkoMsgData&) { share::OnCaptureTypeNeedsSwitch(); }>},
    {COMPT_MSG_AS_ON_CAPTURE_FALLBACK,
     &DataShareService::Tell<[](const OkoMsgData&) { share::OnCaptureFallback(); }>},
    {COMPT_MSG_AS_ON_SHARINGAPP_NOT_FOREGROUND, &DataShareService::Tell<[](const OkoMsgData&) {
         share::OnMessage(QVOSDK::DATA_CONF_SHARED_APP_NOT_FOREGROUND);
     }>},
    {COMPT_MSG_AS_ON_OUT_OF_MEMORY,
     &DataShareService::Tell<[](const OkoMsgData&) { share::OnMessage(QVOSDK::DATA_CONF_OUT_OF_MEMORY); }>},
    {COMPT_MSG_AS_ON_MONITOR_REMOVED,
     &DataShareService::Tell<[](const OkoMsgData&) { share::OnMessage(QVOSDK::DATA_CONF_MONITOR_REMOVED); }>},
    {COMPT_MSG_AS_LOCAL_RECORD_STATE,
     &DataShareService::Tell<[](const OkoMsgData& msg) { share::OnRecordState(msg.param1); }>},
    {COMPT_MSG_AS_ON_SHARE_CODEC_TYPE,
     &DataShareService::Tell<[](const OkoMsgData& msg) { share::OnCodecType(msg.param2); }>},
};

// The conference is kept by reference and must outlive the service. IsOfThisConf is handed over
// with the table as the check for whether a message belongs here.
DataShareService::DataShareService(DataConference& conf)
    : m_conf(conf), m_messages(*this, kMessages, CK_MSG_MODULE_DATA, &DataShareService::IsOfThisConf) {}

// ---- The data conference ----

bool DataShareService::IsOfThisConf(const OkoMsgData& msg) const {
    // These messages carry the handle of their conference in param3. A handle of 0 means that
    // there is no conference; without the first test, a message with 0 in param3 would then match.
    if (m_conf.handle != 0 && msg.param3 == m_conf.handle) return true;
    LOG(Info) << "conf handle not match! msgData->msgId: " << msg.msgId << " msgData->param3: " << msg.param3
              << " m_confHandle: " << m_conf.handle;
    return false;
}

// The components load one by one, each with its own message and its number in param2. Loading
// CONF_COMPONENT_AS is what counts as having joined.
void DataShareService::HandleComponentLoad(const OkoMsgData& msg) {
    constexpr uint32_t kStrategySupported = 2;
    constexpr uint32_t kWhite = 0xFFFFFFFF;
    const uint32_t component = msg.param2;
    if (component == CONF_COMPONENT_AS) {
        // While isIn stays true, a repeated load ends here, so the application gets one result for
        // joining and the steps below run once.
        if (m_conf.isIn.exchange(true)) return;
        const auto* support = Payload<uint32_t>(msg);
        // A missing payload counts as no support. ShareInfo later passes the same value on with
        // each share.
        m_isSupportShareStrategy = support && *support == kStrategySupported;
        LOG_VALUES(Info, m_isSupportShareStrategy);
        const tagQvoDataConfJoinResult result{m_conf.handle, m_isSupportShareStrategy, 0};
        MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_JOINRESULT>(0, 0, &result);
        DataConfSdkWrapper::SetDynaicAnnoBackGroundParam(m_conf.handle);
        // Pens are repeated for each of the two components as it loads, because the call is made
        // per component.
        m_conf.front.RepeatPens(component);
        m_conf.front.JoinDataConfSuccess();
    } else if (component == CONF_COMPONENT_WB) {
        LOG(Info) << "load component WB success,";
        tagQvoSize screen{};
        PublicUtil::GetScreenSize(screen.width, screen.height);
        DataConfSdkWrapper::SetWBBgColor(m_conf.handle, kWhite);
        DataConfSdkWrapper::SetWBCanvasSize(m_conf.handle, screen, 1);
        DataConfSdkWrapper::DsSetDispMode(m_conf.handle, CONF_COMPONENT_WB, 0);
        DataConfSdkWrapper::RegCustomType(m_conf.handle, CONF_COMPONENT_AS);
        m_conf.front.RepeatPens(component);
        // Comes last, when the background, the canvas size and the display mode have been set, so
        // that the user's own share finds the boards ready.
        m_conf.own.HandleBoardsLoaded();
    } else if (component == CONF_COMPONENT_BASE) {
        LOG(Info) << "load component DS success,";
    }
}

// Ends whatever is still going on when the conference is left. The application hears of the end of
// the view, the annotation and the control before the messages are closed.
void DataShareService::Leave() {
    LOG(Info) << "start";
    // Asked before m_isSharing is cleared below. Only a received share whose first picture was
    // announced has something to take back.
    if (IsRecvScreenSharing() && m_hasRecvKeyFrame) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV);
    ReportReceived(false, m_recvShareType == DATA_SHARE_WINDOW);
    m_isSharing = false;
    EndAnnotation();
    QuitRemoteControl();
    // Otherwise taking back the control could go on after the conference has been left.
    m_takeBackAgain.Stop();
    // Only if a preparation succeeded: ReleasePreparedDataShare calls the library in any case.
    if (m_isPrepared) ReleasePreparedDataShare();
    m_messages.Close();
}

// ---- Messages about the current share ----

void DataShareService::HandleScreenSize(const OkoMsgData& msg) {
    const auto* size = Payload<tagCOMPT_SCREEN_SIZE>(msg);
    if (!size) return;
    // Kept for BuildQvoScreenShareInfoData, which puts it into the record sent with the first
    // picture. A size that arrives later reaches the application through the notice below.
    m_originalSize = {size->width, size->height};
    LOG_VALUES(Info, m_originalSize.width, m_originalSize.height);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SCREEN_SIZE_INFO, size->width,
                        static_cast<uint32_t>(size->height));
}

void DataShareService::HandleCaptureType(const OkoMsgData& msg) {
    // Also kept for the usage events that ReportReceived sends.
    m_captureType = msg.param2;
    m_conf.front.OnCapTypeChange(m_captureType);
}

void DataShareService::HandleStartFailed(const OkoMsgData& msg) {
    LOG(Info) << "COMPT_MSG_AS_START_SHARE_FAILED";
    // Must be read before HandleFailure, which deals with the failed share. After HandleInitFailed
    // has told of a failed start, the message that follows finds no share under way and is marked
    // as already told.
    const bool isTold = !m_conf.own.IsUnderWay();  // an earlier message has told the reason
    share::OnStartFailed(msg.param2, isTold);
    m_conf.own.HandleFailure();
}

void DataShareService::HandleInitFailed(const OkoMsgData& msg) {
    share::OnInitFailed(msg.param1, msg.param2);
    // If the share had not begun to run, the failure also means that the start has failed, and an
    // application waiting for the start has to hear that. A running share gets only the first
    // notice.
    if (m_conf.own.IsUnderWay() && !m_conf.own.IsRunning()) share::OnStartFailed(msg.param2);
    m_conf.own.HandleFailure();
}

void DataShareService::HandleSecondMonitorGone(const OkoMsgData&) {
    share::OnSecondMonitorGone(IsSelfSharing());
}

void DataShareService::HandleAnnoDynamicBackground(const OkoMsgData& msg) {
    m_conf.front.SetAnnoDynamicBackgroundAbility(msg.param1);
}

void DataShareService::HandleScreenLock(const OkoMsgData&) {
    const auto& wish = m_conf.stay->wish;
    // Also tells an application that waits for the share to begin.
    if (wish && !wish->IsWhiteBoard()) m_conf.own.GiveUp();
}

// ---- Settings ----

void DataShareService::DeployDataDotFeq() {
    // Read from the settings each time a received view starts, so a changed frequency takes effect
    // with the next one.
    const uint32_t frequency = m_conf.settings.dataDotFeq;
    LOG(Info) << "Deploy Data Dot Feq: " << frequency;
    DataConfSdkWrapper::SetDataDotFeq(m_conf.handle, frequency);
}

int DataShareService::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    const int result = DataConfSdkWrapper::PrepareDataShare(m_conf.handle, info);
    // Once set, the mark survives a later failure: if the first call succeeds and the second
    // fails, there is still a prepared share to release.
    m_isPrepared = m_isPrepared || result == 0;
    return result;
}

tagSDKERR DataShareService::ReleasePreparedDataShare() {
    // The exchange clears the mark, so the application is told once that its preparation is over.
    // Further calls tell nothing until another share has been prepared.
    if (std::exchange(m_isPrepared, false)) {
        TellResult(&IQvoPrivateConfShareResultCallback::OnPrepareDataShareResult,
                   SDKERR_RELEASE_PREPARED_SHARE, "Share failed");
    }
    // The library is called even when nothing was marked as prepared. Any result other than 0
    // becomes SDKERR_FAILED, so the library's own number does not reach the caller.
    return DataConfSdkWrapper::ReleasePreparedDataShare(m_conf.handle) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}
