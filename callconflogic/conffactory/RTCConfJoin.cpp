#include "conffactory/RTCConfJoin.h"

#include <utility>

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ClosingClick.h"
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/join_payloads.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/capi/media_records.h"
#include "qvo/sdk/attendee.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

RTCConfJoin::RTCConfJoin(const std::string& corpId) : ConfJoin(QVOSDK::CONF_SERVER_RTC, corpId) {
    LOG(Info) << "RTCConfJoin(corpId), corpId: " << corpId;
}

void RTCConfJoin::Close() {
    ConfJoin::Close();
    RTCAdaptor::Exit().ForgetJoin();
    LOG(Info) << " rtcConfJoin destructor";
}

// ---- The request ----

tagSDKERR RTCConfJoin::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    TakeParam(param, confHandle);
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    LOG(Info) << "start JoinRtcConf confId " << joinParam.confId << "joinType: " << joinParam.joinType;
    jointiming::Begin(jointiming::kSignature);
    if (!RTCAdaptor::GetRtcEngine()) {
        LOG(Error) << "fail, rtcEngine not created";
        return SDKERR_NO_RTC_ENGINE;
    }
    return SendFirstRequest(param.skipJoinRequest != 0);
}

void RTCConfJoin::FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const {
    if (occasion == Occasion::FirstRequest) {
        request.joinOption = m_confJoinContext.confJoinParam.joinOption;
        request.joinType = m_confJoinContext.confJoinParam.joinType;
    } else if (occasion != Occasion::GuestRetry) {
        request.isOpenMic = 0;
    }
}

// ---- The answer ----

void RTCConfJoin::PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    // A user who was called may need the conference's password for a rejoin.
    if (m_confJoinContext.confJoinParam.confPwd.empty()) QueryConfInfo(answer.confId);
    NMXAdaptor::RtcSetEnableCollaborate(0);  // only the other engine can share by itself
    AuxDataConfMang::GetInstance().ConfigShareMode(0);
    RTCAdaptor::RtcSetAppId(answer.appId);
    RTCAdaptor::RtcSetRtcUrl(answer.mrcDomain);
    RTCAdaptor::RtcSetCaVerify();
    LOG(Info) << "tempPrivateAppId = " << answer.joinText2 << ", tempDomainUrl = " << answer.mrcDomain
              << ", RTCAdaptor::RtcGetAppId() = " << RTCAdaptor::RtcGetAppId()
              << ", RTCAdaptor::RtcGetRtcUrl() = " << RTCAdaptor::RtcGetRtcUrl()
              << ", tlsParam.verifyMode = " << SipRegister::GetInstance().IsCaVerifyOn();
    if (RTCAdaptor::RTCInit() == SDKERR_SUCCESS) DeviceManager::GetInstance().ListSoundDevices();
    RTCAdaptor::RtcSetBackupIp(answer.mrcExternalIp, answer.mrcInternalIp);
}

void RTCConfJoin::HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) {
    EnterWaitingRoom(joinResult);
}

const char* RTCConfJoin::WaitingRoomTopics() const {
    return "WaitingRoomInfoNotify,LocalControl,WaitingListForUserNotify";
}

void RTCConfJoin::OnLetIn(IConference* conf) {
    if (conf) conf->GetConfDetail().joinStatus = QVOSDK::JOIN_STATUS_IN_CONF;
    m_confJoinContext.joinResult.joinStatus = QVOSDK::JOIN_STATUS_IN_CONF;
    CallbackToQvosdkHelper::OnJoinStatusChanged(QVOSDK::JOIN_STATUS_IN_CONF);
}

// ---- Into the conference ----

tagSDKERR RTCConfJoin::EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) {
    ConfInfoRecord& detail = conf.GetConfDetail();
    FillConfDetail(detail, joinResult);
    if (HasMoved(joinResult.joinStatus)) conf.RegisterRawDataCallback();
    DeviceManager::GetInstance().SwitchDevicePolicy();
    RTCAdaptor::RtcSetConfCorpId(m_corpId);

    // If the application does not encrypt, the join goes on without encryption. The other participants do not
    // rely on it, because they use this engine as well.
    const bool isChipWanted = joinResult.isSupportE2E && AudioChipEncryptUtil::IsEnabled();
    if (isChipWanted || E2EEUtil::IsRequired()) {
        return FailRoomJoin(SDKERR_E2EE_SELF_TEST, "this engine encrypts nothing from end to end");
    }
    m_room = joinResult;
    return JoinRoom(conf);
}

tagSDKERR RTCConfJoin::JoinRoom(IConference& conf) {
    if (RTCAdaptor::Exit().IsLeaving()) {
        RTCAdaptor::Exit().JoinLater([this, &conf] {
            if (GetConfFactory()->GetConfObject() == &conf) JoinRoom(conf);
        });
        return SDKERR_SUCCESS;
    }
    if (ClosingClick::IsWaiting(Closes::Conf)) {
        LOG(Info) << "the user is about to leave";
        return SDKERR_SUCCESS;
    }
    ConfInfoRecord& detail = conf.GetConfDetail();
    uint32_t roomHandle = 0;
    const tagSDKERR result =
        RTCAdaptor::RtcOnekeyJoinConf(m_confJoinContext.confHandle, &roomHandle, GetRoomUserInfo(), *m_room);
    RTCAdaptor::EnableE2EE();
    CallbackToQvosdkHelper::OnSelfRoleChanged(detail);
    CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(detail);
    if (result) return FailRoomJoin(result, "RTCAdaptor::RtcOnekeyJoinConf fail");

    detail.callId = roomHandle;
    detail.m_isRoomJoined = 1;
    RTCAdaptor::SetCurrentRoomHandle(roomHandle);
    DeviceManager::GetInstance().OpenForRoom(m_room->role == QVOSDK::CONF_ROLE_AUDIENCE, m_room->joinMicMode);
    return SDKERR_SUCCESS;
}

/// The engine may believe that it is still in the room, so it leaves first.
void RTCConfJoin::JoinRoomAgain(IConference& conf) {
    if (std::exchange(conf.GetConfDetail().m_isRoomJoined, 0)) RTCAdaptor::RtcLeaveConf();
    JoinRoom(conf);
}

void RTCConfJoin::HandleInside() {
    ConfJoin::HandleInside();
    m_room.reset();
}
