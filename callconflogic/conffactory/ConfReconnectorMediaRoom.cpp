// Joining the media room of the NMX engine again, while conference control stays connected.

#include "confctrl/IConference.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXConferenceImpl.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "sharing/AuxDataConfMang.h"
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

/// Nobody tells what others end until he is back. The next room names what still goes on.
void LeaveShares() {
    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    if (share.IsAuxShareMode()) share.LeaveConfByReconnect(0);
    CallbackToQvosdkHelper::EndSharedSounds();
}

}  // namespace

void ConfReconnector::NMXMediaSaveJoinRoomInfo(const MainRoomInfo& room, uint32_t isSupportE2E) {
    m_room = {NMXAdaptor::RtcGetAppId(), NMXAdaptor::RtcGetRtcUrl(), room, isSupportE2E};
}

// ---- Out, … ----

tagSDKERR ConfReconnector::NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room) {
    IConference* conf = RunningConf();
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    const bool isJoining = JoinOutcome::GetInstance().IsOwed();
    const ConfInfoRecord& detail = conf->GetConfDetail();
    const bool isUnanswered = ConfFactory::GetInstance().IsJoinUnanswered();  // the answer names a room
    if (!conf->GetNMXConference() || isUnanswered || (!isJoining && !detail.m_isRoomJoined)) {
        LOG(Info) << "there is no room to leave";
        return SDKERR_SUCCESS;
    }
    m_room = {room.appId, room.mrcDomain, {}, room.enableE2EE};
    FillRoomInfo(m_room.info, room);
    if (isJoining) {
        LOG(Info) << "the join goes on in another room";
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
    // It was on its way into the room named before: there is none that it could say to have left.
    return NMXMediaOneKeyJoin();
}

// ---- … and in again, when the engine has left ----

tagSDKERR ConfReconnector::NMXMediaOneKeyJoin() {
    IConference* conf = RunningConf();
    if (!conf) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "start to onekey join room";
    m_isLeavingRoom = false;
    m_isRejoinConf = true;
    m_rejoinType = REJOIN_MEDIA_ROOM;
    LeaveShares();  // also what was still told of the last room while he left it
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
    // The devices of who is in stay as they are.
    m_room.info.joinMicMode = JoinOutcome::GetInstance().IsOwed() ? detail.joinMicMode : 0;
    const RoomUserInfo user{.confId = detail.confStatus.confId,
                            .joinText = detail.joinText,
                            .confPwd = detail.m_confSecretText,
                            .inviteMode = 0};
    // A conference that is encrypted stays so, whatever an order to change the room says.
    tagSDKERR result = E2EEUtil::PrepareConf(m_room.isSupportE2E || detail.isChipEncrypt);
    if (result == SDKERR_SUCCESS) {
        uint32_t joinId = 0;  // the conference's when the engine is asked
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
    m_rejoinCount = 1;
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
    ReStartAfterReconnetForMedia();
    if (share.IsAuxShareMode()) ReStartShareAfterReconnect();
    ClearReconnectInfo();
    DeviceManager::GetInstance().ReConfig();

    share->JoinDataConfSuccess();
    const tagQvoAuxDataConfInfo& room = auxJoin.confInfo;
    if (room.cid || room.sid || room.userNo) conf->GetNMXConference()->TakeDataConfAlong(room);
    if (NMXConfMediaManager* mediaMgr = conf->GetNMXConfMediaMgr()) mediaMgr->StartAudioQualityCheckTimer();
    return SDKERR_SUCCESS;
}

/// Whether the media server can show one, which may be another server now.
void ConfReconnector::NoteCloudBackground(ConfInfoRecord& detail, uint32_t cloudVrbkType) {
    const uint32_t isSupported = cloudVrbkType == sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_ON;
    LOG(Info) << "isSupportCloudVirtualBackground = " << isSupported;
    detail.m_cloudVrbkType = cloudVrbkType;
    qvoconflogic::TellCloudBackground(cloudVrbkType);
    if (!isSupported) DeviceManager::GetInstance().SwitchDevicePolicy();
}
