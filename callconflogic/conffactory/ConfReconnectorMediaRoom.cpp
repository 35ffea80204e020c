// Rejoining only the media room of the NMX engine, while conference control stays connected.

#include "confctrl/IConference.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXConferenceImpl.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/WakeupAdaptor.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "sharing/AuxDataConfMang.h"
#include "sharing/SoundMark.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kAnswerTimeout = 30000;  // ms
constexpr int32_t kTryCount = 1;

IConference* RunningConf(std::source_location where = std::source_location::current()) {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) LOG_AT(where, Error) << "pConf is null";
    return conf;
}

bool IsVideo(const ConfInfoRecord& detail) {
    return PublicUtil::IsVideoMediaType(static_cast<uint8_t>(detail.confStatus.mediaType));
}

void ReportUtEvent(const ConfInfoRecord& detail, bool isSuccess) {
    UtEventNotify::AddUtEventRejoinConfByReconnect(detail.confStatus.confId, isSuccess, REJOIN_MEDIA_ROOM,
                                                   kTryCount);
}

/// Ends all shares for the user, because the end of a share is not reported while the user is outside. The
/// next room names the shares that still go on.
void LeaveShares() {
    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    if (share.IsAuxShareMode()) share.LeaveConfByReconnect(0);
    CallbackToQvosdkHelper::EndSharedSounds();
}

}  // namespace

void ConfReconnector::NMXMediaSaveJoinRoomInfo(const MainRoomInfo& room, uint32_t isSupportE2E) {
    m_room = {NMXAdaptor::RtcGetAppId(), NMXAdaptor::RtcGetRtcUrl(), room, isSupportE2E};
}

// ---- Leaving the room, … ----

tagSDKERR ConfReconnector::NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room) {
    IConference* conf = RunningConf();
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    const bool isJoining = JoinOutcome::GetInstance().IsOutcomeDue();
    const ConfInfoRecord& detail = conf->GetConfDetail();
    // The answer to the join will name a room.
    const bool isUnanswered = GetConfFactory()->IsJoinUnanswered();
    if (!conf->GetNMXConference() || isUnanswered || (!isJoining && !detail.m_isRoomJoined)) {
        LOG(Info) << "there is no room to leave";
        return SDKERR_SUCCESS;
    }
    m_room = {room.appId, room.mrcDomain, {}, room.enableE2EE};
    FillRoomInfo(m_room.info, room);
    if (isJoining) {
        LOG(Info) << "the join goes on in another room";
        GetConfFactory()->StopAskingForRoom();
        NMXAdaptor::RtcLeaveRoom(0);
        JoinOutcome::GetInstance().AwaitAnswer();
        return JoinMediaRoom(*conf);
    }
    m_isRejoinConf = true;
    m_rejoinType = REJOIN_MEDIA_ROOM;
    UtEventNotify::AddUtEventRecallByNetworkChange(detail.confStatus.confId, 0, BREAK_MEDIA_ROOM);

    LeaveShares();
    SaveLocalRecordInfo();
    LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
    LOG(Info) << "start to leave room";
    m_roomRejoinTimer.Start(kAnswerTimeout);
    if (NMXAdaptor::RtcLeaveRoom(1) == SDKERR_SUCCESS) m_isLeavingRoom = true;
    if (m_isLeavingRoom) return SDKERR_SUCCESS;
    // The engine was still joining the room before, so it will not report that it has left.
    return NMXMediaOneKeyJoin();
}

// ---- … and joining again when the engine has left ----

tagSDKERR ConfReconnector::NMXMediaOneKeyJoin() {
    IConference* conf = RunningConf();
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "start to onekey join room";
    m_isLeavingRoom = false;
    m_isRejoinConf = true;
    m_rejoinType = REJOIN_MEDIA_ROOM;
    LeaveShares();  // also the shares that were reported while the user was leaving the last room
    m_roomRejoinTimer.Start(kAnswerTimeout);
    return JoinMediaRoom(*conf);
}

tagSDKERR ConfReconnector::JoinMediaRoom(IConference& conf) {
    const MrcAddresses& servers = m_room.info.mrc;
    NMXAdaptor::RtcSetAppId(m_room.appId);
    NMXAdaptor::RtcSetRtcUrl(m_room.rtcUrl);
    NMXAdaptor::RtcSetNetConnectType(static_cast<int32_t>(GetSettings().netConnectType));
    if (!servers.mrcExternalIp.empty() || !servers.mrcInternalIp.empty()) {
        NMXAdaptor::RtcSetBackupIp(servers.mrcExternalIp, servers.mrcInternalIp, servers.extraMrcAddr1);
    }

    ConfInfoRecord& detail = conf.GetConfDetail();
    m_room.info.role = conf.RoleInRoom();
    // If the user is inside already, the devices stay as they are.
    m_room.info.joinMicMode = JoinOutcome::GetInstance().IsOutcomeDue() ? detail.joinMicMode : 0;
    const RoomUserInfo user{.confId = detail.confStatus.confId,
                            .joinText = detail.joinText,
                            .confPwd = detail.m_confSecretText,
                            .inviteMode = 0};
    // An encrypted conference stays encrypted, whatever the order to change the room says.
    tagSDKERR result = E2EEUtil::PrepareConf(m_room.isSupportE2E || detail.isChipEncrypt);
    if (result == SDKERR_SUCCESS) {
        uint32_t joinId = 0;  // set by the call, and not needed here
        result =
            NMXAdaptor::RtcOnekeyJoinConf(detail.confHandle, &joinId, IsVideo(detail), user, m_room.info);
    }
    if (GetConfFactory()->GetConfObject() != &conf) {
        LOG(Error) << "join conf failed destroyed pconf.";
        return SDKERR_FAILED;
    }
    if (result) {
        if (HandleRoomRefused(static_cast<int>(result))) return result;
        JoinOutcome::GetInstance().Fail(static_cast<int>(result));
        GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_ROOM_JOIN_FAILED, 0);
        return result;
    }
    return SDKERR_SUCCESS;
}

tagSDKERR ConfReconnector::NMXMediaRejoinFailed() {
    IConference* conf = RunningConf();
    m_roomRejoinTimer.Stop();
    m_isLeavingRoom = false;
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    LOG(Error) << "NMXMediaRejoinFailed";
    ReportUtEvent(conf->GetConfDetail(), false);
    m_rejoinType = REJOIN_ROOM_FAILED;
    m_attempts = {};
    RejoinConfByReconnect(REJOIN_ROOM_FAILED);
    return SDKERR_SUCCESS;
}

// ---- The conference goes on ----

tagSDKERR ConfReconnector::NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& nego,
                                                 const tagQvoMediaSiteInfo& site,
                                                 const tagQvoAuxDataJoinInfo& auxJoin,
                                                 uint32_t cloudVrbkType) {
    constexpr uint32_t kReasonRoomRejoined = 24;
    IConference* conf = RunningConf();
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    ConfInfoRecord& detail = conf->GetConfDetail();
    ReportUtEvent(detail, true);
    Tell(&QVOSDK::IQvoConfMgrNotifyCallback::OnReconnectSuccessNotify, kReasonRoomRejoined);
    conf->GetNMXConference()->HandleRoomRejoined(nego, site);
    NoteCloudBackground(detail, cloudVrbkType);
    CallbackToQvosdkHelper::ReportMeetingInfo(detail);

    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    conf->GetNMXConference()->OpenRemoteSound();
    MarkSoundAgain();
    ReStartAfterReconnetForMedia();
    if (detail.confStatus.intelligentVoiceAssistantState) {  // the engine may have forgotten the observer
        WakeupAdaptor::ListenToConf(false);
        WakeupAdaptor::ListenToConf(true);
    }
    if (share.IsAuxShareMode()) ReStartShareAfterReconnect();
    ClearReconnectInfo();
    DeviceManager::GetInstance().ReConfig();

    share->JoinDataConfSuccess();
    const tagQvoAuxDataConfInfo& room = auxJoin.confInfo;
    if (room.cid || room.sid || room.userNo) conf->GetNMXConference()->MoveDataConfToRoom(room);
    if (NMXConfMediaManager* mediaMgr = conf->GetNMXConfMediaMgr()) mediaMgr->StartAudioQualityCheckTimer();
    return SDKERR_SUCCESS;
}

/// Notes whether the media server supports virtual backgrounds. It may be another server now.
void ConfReconnector::NoteCloudBackground(ConfInfoRecord& detail, uint32_t cloudVrbkType) {
    const uint32_t isSupported = cloudVrbkType == sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_ON;
    LOG(Info) << "isSupportCloudVirtualBackground = " << isSupported;
    detail.m_cloudVrbkType = cloudVrbkType;
    qvoconflogic::TellCloudBackground(cloudVrbkType);
    if (!isSupported) DeviceManager::GetInstance().SwitchDevicePolicy();
}
