// Requests of the application that need little more than the conference's handle.

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfPair.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/Again.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

// ---- The conference as a whole ----

tagSDKERR ConfFactory::SetExtendConfDuration(tagQvoExtendConfType type, uint32_t duration) {
    if (!m_conf || !m_conf->GetConfDetail().confHandle) {
        LOG(Error) << "m_pConf is nullptr:";
        return SDKERR_CONF_NOT_EXIST;
    }
    LOG(Info) << "SetExtendConfDuration type:" << type << " duration:" << duration;
    return static_cast<tagSDKERR>(
        oko_confctrl_set_extend_conf_duration(m_conf->GetConfDetail().confHandle, type, duration));
}

tagSDKERR ConfFactory::SetAnnotationPermission(tagQvoAnnotationPermission permission, uint32_t isConfLevel) {
    if (!m_conf || !m_conf->GetConfDetail().confHandle) {
        LOG(Error) << "m_pConf is nullptr:";
        return SDKERR_CONF_NOT_EXIST;
    }
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    const std::string pid = SelfPid();
    const bool isShare = info.m_selfInfo.isSharing != 0;
    UtEventNotify::AddUtEventSetAnnotationPermission({.confId = info.confStatus.confId,
                                                      .pid = pid,
                                                      .permission = static_cast<int32_t>(permission),
                                                      .isSharer = isShare,
                                                      .role = info.m_selfInfo.role,
                                                      .isConfLevel = isConfLevel});
    LOG(Info) << "permissionType: " << permission << " confid: " << info.confStatus.confId << " pid: " << pid
              << " isShare: " << isShare << " role: " << info.m_selfInfo.role
              << " isConfLevel: " << isConfLevel;
    return static_cast<tagSDKERR>(
        oko_confctrl_set_label_permission(info.confHandle, permission, isConfLevel));
}

tagSDKERR ConfFactory::SetDevicePermission(tagQvoDevicePermission permission) {
    LOG(Info) << "permissionType = " << permission;
    const auto value = static_cast<int32_t>(permission);
    if (m_conf) {
        const ConfInfoRecord& info = m_conf->GetConfDetail();
        UtEventNotify::AddUtEventSetDevicePermission(info.confStatus.confId, SelfPid(), value,
                                                     info.m_selfInfo.role, 0);
    } else {
        UtEventNotify::AddUtEventSetDevicePermission("", "", value, 0, 1);
    }
    const bool isForMic = value == 0 || value == 1;
    if (!isForMic) return SDKERR_SUCCESS;
    const tagSDKERR result = DeviceManager::GetInstance().SetMicPermission(value == 1);
    // Before the start there is no engine to refuse it. It gets the permission when it starts.
    return result == SDKERR_MEDIA_NOT_READY ? tagSDKERR{SDKERR_SUCCESS} : result;
}

tagSDKERR ConfFactory::SubscribeSubtitleLang(uint32_t language) {
    LOG(Info) << "SubscribeSubtitleLang:" << language;
    const int result = oko_confctrl_subscribe_subtitle_lang(language);
    const bool isKept = result == SDKERR_SUCCESS || CurrentRejoin().IsBetweenConnections();
    if (isKept) CurrentWishes().subtitleLanguage = language;
    // Retried after a refusal. Otherwise the next conference would have these subtitles as well.
    static auto& unsubscribeAgain = *new Again("ConfFactory::SubscribeSubtitleLang", [] {
        if (CurrentWishes().subtitleLanguage == 0) GetConfFactory()->SubscribeSubtitleLang(0);
    });
    unsubscribeAgain.After(language == 0 ? result : int{SDKERR_SUCCESS});
    if (m_conf) {
        ConfInfoRecord& info = m_conf->GetConfDetail();
        info.subtitleDstLang = language;
        UtEventNotify::AddUtEventOpenSubtitle(info.confStatus.confId, info.isSubtitleOpen != 0,
                                              static_cast<int32_t>(info.subtitleSrcLang),
                                              static_cast<int32_t>(language), result);
    }
    return isKept ? tagSDKERR{SDKERR_SUCCESS} : static_cast<tagSDKERR>(result);
}

/// Retried after a refusal. Otherwise a new host could not open a vote.
void ConfFactory::InitVoteAfterSwitchRole() {
    static auto& again = *new Again("ConfFactory::InitVoteAfterSwitchRole", [] {
        const ConfInfoRecord* conf = CurrentConf();
        if (conf && conf->confHandle) GetConfFactory()->InitVoteAfterSwitchRole();
    });
    if (m_conf) {
        again.After(oko_confctrl_init_vote_after_switch_role(m_conf->GetConfDetail().confHandle));
    } else {
        LOG(Error) << "m_pConf is null ptr";
    }
}

int ConfFactory::QueryRegionControlInfo(const tagQvoQueryRegionControlParam* param) {
    if (!m_conf) {
        LOG(Error) << "conf not exist";
        return SDKERR_CONF_NOT_EXIST;
    }
    ConfCtrlManager* ctrlMgr = m_conf->GetConfCtrlMgr();
    return ctrlMgr ? static_cast<int>(ctrlMgr->QueryRegionControl(*param)) : SDKERR_FAILED;
}

int ConfFactory::QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam* param) {
    if (!m_conf) {
        LOG(Error) << "conf not exist";
        return SDKERR_CONF_NOT_EXIST;
    }
    ConfCtrlManager* ctrlMgr = m_conf->GetConfCtrlMgr();
    return ctrlMgr ? static_cast<int>(ctrlMgr->QueryRegionControlEx(*param)) : SDKERR_FAILED;
}

// ---- Requests that also work without a conference ----

tagSDKERR ConfFactory::NotifyIpChanged() {
    LOG(Info) << "NotifyIpChanged called";
    return static_cast<tagSDKERR>(oko_confctrl_ip_changed(m_conf ? m_conf->GetConfDetail().confHandle : 0));
}

int ConfFactory::SendMsgToController(const char* message) {
    return oko_confctrl_send_msg_to_controller(message);
}

void ConfFactory::HandleDeviceHowlStatus(uint32_t status) {
    if (status != 1) return;
    if (!m_conf) {
        LOG(Error) << "m_pConf is null.";
        return;
    }
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    if (info.confHandle == 0) {
        LOG(Error) << "m_confInfo.confHandle: " << info.confHandle;
        return;
    }
    if (DeviceManager::GetInstance().m_micDetail.status == kDeviceClosed) {
        LOG(Info) << "conf mic mute already.";
        if (info.m_confServerType != QVOSDK::CONF_SERVER_MCU) {
            UtEventNotify::AddUtEventConfHowl(info.confStatus.confId, 1, "mic mute already");
        }
        return;
    }
    LOG(Info) << "howling attendee mute.";
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_HOWL_STATUS, 1);
    UtEventNotify::AddUtEventConfHowl(info.confStatus.confId, 0, "");
}

/// The microphone is muted during a phone call. Afterwards it opens again only if it was open before.
void ConfFactory::HandleMicMuteSelf(uint32_t telCallStatus) {
    CallConfController& controller = CallConfController::GetInstance();
    DeviceBaseDetail& mic = GetDevices().m_micDetail;
    DevicesToReopen& toReopen = GetDevices().m_devicesToReopen;
    const bool wasSwitched = mic.isSwitched;  // a phone call does not count as a switch by the user
    if (telCallStatus == QVOSDK::TEL_CALL_ACTIVE) {
        // The microphone may also be about to open, when the computer's sound is available again.
        if (!mic.IsToStayOpen() && !toReopen.mic) return;
        LOG(Info) << "a phone call mutes the microphone";
        controller.MuteSelf(1, 1);
        toReopen.micBeforePhoneCall = true;
    } else if (telCallStatus == QVOSDK::TEL_CALL_IDLE && std::exchange(toReopen.micBeforePhoneCall, false)) {
        LOG(Info) << "the phone call is over, the microphone opens again";
        toReopen.KeepMic(static_cast<tagSDKERR>(controller.MuteSelf(0, 1)));
    }
    mic.isSwitched = wasSwitched;
}

// ---- Pairing with a room device ----

tagSDKERR ConfFactory::StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                                       const std::string& deviceUuid) {
    return m_confPair->StartQRCodePair(pairCode, filePath, deviceUuid);
}

tagSDKERR ConfFactory::StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                            const std::string& deviceUuid) {
    return m_confPair->StartQRCodePairForce(pairCode, filePath, deviceUuid);
}

void ConfFactory::EndPairWithPeripherals() {
    m_confPair->EndPairWithPeripherals();
}
tagSDKERR ConfFactory::EnableCallPairFeature() {
    return m_confPair->EnableCallPairFeature();
}
tagSDKERR ConfFactory::JoinPairConf(const std::string& confId) {
    return m_confPair->JoinPairConf(confId, [this](const tagCONFCTRL_S_GET_CONF_INFO_PARAM& request) {
        return m_subjects.queries.GetConfInfoForPair(request);
    });
}
