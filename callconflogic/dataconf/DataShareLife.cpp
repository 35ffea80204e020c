// The life of a share. The user's own: the token is asked for (RequestToken), granted (HandleTokenMsg), the
// session is there (HandleSharingSession), the share runs (HandleSharingState), and ends with the token's
// release. Somebody else's: session, state, view (HandleShareState), first picture (NotifyUIShareInfo), end.

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/AuxDataConfMang.h"
#include "conffactory/IConfFactory.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/DataMemManager.h"
#include "dataconf/DataShareService.h"
#include "dataconf/ShareNotices.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/notifications.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/UtEventNotify.h"

using This = DataShareService;

namespace {

constexpr uint32_t kShareToken = 1;
constexpr uint8_t kRequest = 1;
constexpr uint8_t kRelease = 0;

bool IsInWaitingRoom() {
    IConference* conf = GetConfFactory()->GetConfObject();
    return conf && conf->GetConfDetail().m_isEnterWaitingRoom;
}

}  // namespace

// ---- Starting the user's own ----

void This::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, bool shareAudio,
                                 uint32_t shareStrategy) {
    LOG_VALUES(Info, m_selfUserID, shareHwnd, shareAudio, shareStrategy);
    const QvoWindowHandle oldHwnd = std::exchange(m_appShareHwnd, shareHwnd);
    const uint32_t oldShareStrategy = std::exchange(m_shareStrategy, shareStrategy);
    m_shareType = shareHwnd != 0 ? DATA_SHARE_WINDOW : DATA_SHARE_SCREEN;
    m_index = index;
    m_shareAudio = shareAudio;
    const bool isSwitch = IsSelfSharing() && oldHwnd != 0 && shareHwnd != 0;
    isSwitch ? SwitchWindow(oldHwnd, oldShareStrategy) : RequestToken();
}

void This::StartCameraShare(const tagOkoShareCamera& camera, uint32_t index, bool shareAudio,
                            uint32_t shareStrategy) {
    LOG_VALUES(Info, m_selfUserID, shareAudio, shareStrategy);
    m_cameraInfo = camera;
    m_shareType = DATA_SHARE_CAMERA;
    m_appShareHwnd = 0;
    m_index = index;
    m_shareAudio = shareAudio;
    m_shareStrategy = shareStrategy;
    RequestToken();
}

void This::RequestToken() {
    UtEventNotify::StartUtEvent("ut_index_data_share");
    m_isWanted = true;
    DataConfSdkWrapper::SetDataConfCodec(m_confHandle, m_confInfo.dataCodecVer);
    DeployDataDotFeq();
    const int result = DataConfSdkWrapper::SetOperateToken(m_confHandle, m_selfUserID, kRequest, kShareToken);
    if (result == 0) return LOG(Info) << "request token success";
    ReportStart(result, "request oko_conf_operate_token", true);
    LOG(Error) << "request token fail";
}

/// The share goes on with another window.
void This::SwitchWindow(QvoWindowHandle oldHwnd, uint32_t oldShareStrategy) {
    LOG(Info) << "is change app handle,m_shareType = " << m_shareType << ",oldAppShareHwnd = " << oldHwnd;
    if (m_hasAnnotation) DataConfSdkWrapper::endAnnotation(m_confHandle);
    DataConfSdkWrapper::SetSharingAppHwnd(m_confHandle, oldHwnd, false);
    DataConfSdkWrapper::SetSharingAppHwnd(m_confHandle, m_appShareHwnd, true);
    SetSharingDisplay();
    m_front.StopDataShareTimer();
    ShowScreenShareControl();
    SwitchComputerSound(m_shareAudio);
    if (m_shareStrategy != oldShareStrategy) {
        DataConfSdkWrapper::SetShareStrategy(m_confHandle, m_shareStrategy);
    }
}

void This::HandleTokenMsg(const OkoMsgData& msg) {
    enum Operation : uint32_t { kAnswer = 1, kReleased = 3 };
    constexpr uint8_t kRefused = 1;
    const auto* token = Payload<tagCOMPT_TOKEN_INFO>(msg);
    if (!token) return LOG(Error) << "token msg is null";
    if (token->tokenType != kShareToken) return;

    if (token->operation == kAnswer && token->result == 0) {
        LOG(Info) << "request screen share token success";
    } else if (token->operation == kAnswer) {
        LOG(Error) << "request screen share token fail";
        const uint32_t error =
            token->result == kRefused ? uint32_t{SDKERR_ONLY_CHAIRMAN_SHARES} : IsSelfSharing();
        m_isWanted = false;
        m_appShareHwnd = 0;
        m_front.StopDataShareTimer();
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, error);
    } else if (token->operation == kReleased && token->userId == m_selfUserID) {
        LOG(Info) << "release screen share token success. m_appShareHwnd: " << m_appShareHwnd;
        m_isWanted = false;
        if (std::exchange(m_shareSuccessNotified, false)) {
            MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0, 1);
        }
        m_front.StartShareAfterStop();
    }
}

void This::HandleSharingSession(const OkoMsgData& msg) {
    const auto* sharerUserId = Payload<uint32_t>(msg);
    if (!sharerUserId) return LOG(Error) << "pObjParam is null";
    if (*sharerUserId == 0) return LOG(Error) << "userId is 0";
    LOG_VALUES(Info, *sharerUserId, m_selfUserID);
    if (DataMemManager::IsMember(*sharerUserId)) m_shareOwnerID = *sharerUserId;

    if (*sharerUserId != m_selfUserID) {
        LOG(Info) << "share owner change,shareUserId : " << *sharerUserId;
    } else {
        LOG(Info) << " self as owner start share, shareUserId : " << *sharerUserId;
        StartOwnShare();
    }
}

void This::StartOwnShare() {
    if (!m_isWanted) return LOG(Warn) << "stopped before it began";
    DataConfSdkWrapper::SetShareType(m_confHandle, m_shareType);
    if (m_shareType == DATA_SHARE_WINDOW) {
        DataConfSdkWrapper::GetApplist(m_confHandle);  // the library shares windows of its last list only
        DataConfSdkWrapper::setAppShareBgColor(m_confHandle);
        DataConfSdkWrapper::SetSharingAppHwnd(m_confHandle, m_appShareHwnd, true);
    }
    if (m_shareType == DATA_SHARE_CAMERA) {
        DataConfSdkWrapper::SetCameraInfo(m_confHandle, m_cameraInfo);
    } else {
        SetSharingDisplay();
    }
    LOG_VALUES(Info, m_shareAudio, m_shareStrategy);
    DataConfSdkWrapper::SetShareStrategy(m_confHandle, m_shareStrategy);
    UtEventNotify::State().shareStrategy = m_shareStrategy;

    const int result = DataConfSdkWrapper::StartASShare(m_confHandle);
    if (result == 0) return LOG(Info) << "DataConfSdkWrapper::StartASShare success ";
    LOG(Error) << "DataConfSdkWrapper::StartASShare fail! ";
    m_front.StopDataShareTimer();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_START_SHARE_RESULT_NOTIFY, SDKERR_START_DATA_SHARE,
                        SDKERR_START_DATA_SHARE);
    ReportStart(result, "oko_conf_as_start", false);
    StopShareScreen();  // or others would wait for it
}

void This::SetSharingDisplay() {
    LOG(Info) << "finally selected display index: " << m_index;
    DataConfSdkWrapper::SetSharingDisplay(m_confHandle, m_index);
}

// ---- It runs, whosever it is, and ends ----

void This::HandleSharingState(const OkoMsgData& msg) {
    enum State : uint32_t { kEnded = 0, kReceived = 1, kSent = 2, kChannelCreated = 5 };
    LOG(Info) << "cbkData->param3 = " << msg.param3 << ", cbkData->param1 = " << msg.param1
              << ", cbkData->param2 = " << msg.param2;
    if (IsInWaitingRoom()) return LOG(Info) << " isEnterWaitingRoom, return.";

    uint32_t value = 0;
    if (const auto* state = Payload<tagCOMPT_SHARING_STATE>(msg)) {
        value = state->value;
        m_sharingStateFlag2 = state->flag1 != 0;
        m_sharingStateFlag1 = state->flag2 != 0;
    }
    switch (msg.param2) {
        case kReceived:
            m_recvShareType = msg.param1;
            if (m_recvShareType == DATA_SHARE_SCREEN) {
                LOG(Info) << " receive screen share or camera";
                UtEventNotify::StartUtEvent("ut_index_key_frame");
            }
            if (m_isSharing) return HandleAnnotation(value);
            m_isSharing = true;
            m_front.SetIsRecordData(true);
            break;
        case kSent:
            m_front.SetShareStartStage(SHARE_START_SUCCESS);
            HandleSharingSuccess(value);
            break;
        case kChannelCreated:
            m_front.SetShareStartStage(SHARE_START_CHANNEL_CREATED);
            break;
        case kEnded:
            m_front.SetShareStartStage(SHARE_START_NONE);
            DealStopSharingState();
            break;
        default:
            break;
    }
}

void This::HandleSharingSuccess(uint32_t value) {
    LOG(Info) << " start screen share success";
    if (m_isSharing) return HandleAnnotation(value);
    ReportStart(0, "", true);
    UtEventNotify::AddUtEventIsShareAudio(m_shareAudio);
    m_isSharing = true;
    m_shareSuccessNotified = true;
    SwitchComputerSound(m_shareAudio);
    ShowScreenShareControl();
    m_front.StopDataShareTimer();
    m_front.SetIsRecordData(true);
}

void This::HandleAnnotation(uint32_t value) {
    constexpr uint32_t kAnnotation = 512;
    m_hasAnnotation = value == kAnnotation;
    LOG(Info) << (m_hasAnnotation ? "receive annotation" : "annotation stop");
    CallbackToQvosdkHelper::OnSharingStateNotify(m_hasAnnotation);
}

void This::DealStopSharingState() {
    if (!IsInScreenSharing()) return LOG(Info) << "invalid state, not in screen sharing";
    LOG(Info) << "screen sharing stoped";
    LOG_VALUES(Info, m_shareOwnerID, m_selfUserID, m_shareAudio);
    if (IsOwner()) {
        share::ReturnToVideos();
        ReportClose(0, "");
        UtEventNotify::AddUtEventIsShareAudio(m_shareAudio);
    } else {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV);
        GetConfFactory()->HandleDataConfModeSwith(false);
    }
    m_front.SetIsRecordData(false);
    SwitchComputerSound(false);
    m_isSharing = false;
    m_hasAnnotation = false;
    m_hasRecvKeyFrame = false;
}

// ---- Stopping the user's own ----

void This::StopShareScreen() {
    m_isWanted = false;
    if (m_appShareHwnd != 0) DataConfSdkWrapper::SetSharingAppHwnd(m_confHandle, m_appShareHwnd, false);
    if (const int result = DataConfSdkWrapper::StopASShare(m_confHandle); result != 0) {
        LOG(Error) << "DataConfSdkWrapper::StopASShare fail! ";
        ReportClose(result, "oko_conf_as_stop");
    }
    SwitchComputerSound(false);
    const int result = DataConfSdkWrapper::SetOperateToken(m_confHandle, m_selfUserID, kRelease, kShareToken);
    if (result != 0) {
        LOG(Error) << "release token fail";
        ReportClose(result, "oko_conf_operate_token");
    }
    m_appShareHwnd = 0;
    if (result == 0) return LOG(Info) << "release token success";

    // Nothing else will tell of the end.
    if (std::exchange(m_shareSuccessNotified, false)) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0, IsSelfSharing());
    }
    share::ReturnToVideos();
    if (IsOwner()) ClearShareStatus();
    m_front.StartShareAfterStop();
}

void This::ClearShareStatus() {
    LOG(Info) << "start";
    m_isSharing = false;
    m_shareType = DATA_SHARE_SCREEN;
    m_shareOwnerID = 0;
    m_hasRecvKeyFrame = false;
    m_appShareHwnd = 0;
}

// ---- Receiving ----

void This::HandleShareState(const OkoMsgData& msg) {
    enum View : uint32_t { kEnded = 0, kStarted = 1 };
    LOG(Info) << "HandleShareState param1: " << msg.param1;
    if (msg.param1 > kStarted) return LOG(Error) << "illegal state";
    const bool isStarted = msg.param1 == kStarted;
    if (isStarted) DeployDataDotFeq();
    const bool isWindow = isStarted ? msg.param2 != 0 : m_recvShareType == DATA_SHARE_WINDOW;
    UtEventNotify::AddUtEventDataShare(
        {.eventName = isStarted ? "ut_event_sdk_start_recv_data_share" : "ut_event_sdk_stop_recv_data_share",
         .confId = m_confInfo.confId,
         .isSuccess = true,
         .shareType = isWindow ? 3 : 1,
         .captureType = static_cast<int32_t>(m_captureType)});
}

void This::NotifyUIShareInfo(const OkoMsgData&) {
    if (AuxDataConfMang::GetInstance().IsAuxShareMode()) return;
    LOG(Info) << "start";
    const DataMemberInfo* sharer = DataMemManager::FindMember(m_shareOwnerID);
    const uint32_t userId = sharer ? sharer->GetUserId() : 0;
    const std::string pid =
        userId ? ParticipantUserHelper::GetInstance().GetPidByUserId(userId) : std::string();
    UtEventNotify::FinishUtEventRecvKeyFrame(m_confInfo.confId, m_shareOwnerID, pid);

    m_hasRecvKeyFrame = true;
    GetConfFactory()->HandleDataConfModeSwith(true);
    m_front.StopShareTimer();
    m_front.SetIsRecordData(true);
    const tagQvoScreenShareInfo info = BuildQvoScreenShareInfoData();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_RECV, 0, 0, &info);
}

// ---- What the application is told ----

tagQvoScreenShareInfo This::ShareInfo(const DataMemberInfo* sharer) const {
    tagQvoScreenShareInfo info{};
    info.confHandle = m_confHandle;
    info.selfUserId = m_selfUserID;
    info.sharingStateFlag1 = m_sharingStateFlag1;
    info.sharingStateFlag2 = m_sharingStateFlag2;
    info.isSupportShareStrategy = m_isSupportShareStrategy;
    if (sharer) {
        const tagQvoDataMemberInfo member = sharer->ToRecord();
        COPY_FIELDS(info, member, name, clientDeviceType, number, isRemoteControlUnsupported);
        info.shareUserId = member.dataUserId;
    }
    return info;
}

tagQvoScreenShareInfo This::BuildQvoScreenShareInfoData() {
    const DataMemberInfo* sharer = DataMemManager::FindMember(m_shareOwnerID);
    tagQvoScreenShareInfo info = ShareInfo(sharer);
    info.isAppShare = m_recvShareType == DATA_SHARE_WINDOW;
    info.width = m_originalSize.width;
    info.height = m_originalSize.height;
    info.hasAnnotation = m_hasAnnotation;
    info.shareType = m_recvShareType;
    LOG(Info) << "shareUserId: " << info.shareUserId;
    if (!sharer) {
        LOG(Error) << "shareUserId not find";
        CallbackToQvosdkHelper::AnnounceSharer();  // with the next list of attendees
    }
    return info;
}

void This::ShowScreenShareControl() {
    tagQvoScreenShareInfo info = ShareInfo(DataMemManager::FindMember(m_shareOwnerID));
    info.isAppShare = m_appShareHwnd != 0;
    info.shareHwnd = m_appShareHwnd;
    info.shareType = m_shareType;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, IsSelfSharing(), &info);
    share::MakeRoom();
}

uint32_t This::GetSharingType() const {
    return IsRecvScreenSharing() ? m_recvShareType : m_shareType;
}

void This::SwitchComputerSound(bool isOn) const {
    share::SwitchComputerSound(m_confInfo.confServerType, m_confHandle, isOn);
}

// To telemetry. A reason of 0 is a success.

void This::ReportStart(int32_t reason, const char* reasonDesc, bool isTimed) const {
    const int32_t shareType = m_shareType == DATA_SHARE_CAMERA ? 4 : m_appShareHwnd != 0 ? 3 : 1;
    ReportShare("ut_event_sdk_start_data_share", shareType, reason, reasonDesc, isTimed);
}

void This::ReportClose(int32_t reason, const char* reasonDesc) const {
    ReportShare("ut_event_sdk_close_data_share", m_appShareHwnd != 0 ? 3 : 1, reason, reasonDesc, false);
}

void This::ReportShare(const char* eventName, int32_t shareType, int32_t reason, const char* reasonDesc,
                       bool isTimed) const {
    UtEventNotify::AddUtEventDataShare({.eventName = eventName,
                                        .confId = m_confInfo.confId,
                                        .isSuccess = reason == 0,
                                        .shareType = shareType,
                                        .reason = reason,
                                        .reasonDesc = reasonDesc,
                                        .isTimed = isTimed,
                                        .isSender = IsOwner(),
                                        .captureType = static_cast<int32_t>(m_captureType)});
}
