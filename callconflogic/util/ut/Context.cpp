/*
 * Answers the questions of `UtContext` from the objects that hold the state: the current
 * conference's record, the SIP registration, the device manager, the data sharing and the network
 * detection. Each call reads them afresh and returns a filled struct, and nothing is cached here.
 */
#include "confctrl/CurrentConf.h"
#include "util/UtContext.h"

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/DetectUtils.h"
#include "conffactory/AuxDataConfMang.h"
#include "devicemgr/DeviceManager.h"
#include "sipreg/SipRegister.h"
#include "util/Copy.h"

std::optional<UtContext::Conf> UtContext::CurrentConf() {
    // The `::` is needed: without it, the name would mean this member function itself.
    const ConfInfoRecord* conf = ::CurrentConf();
    // An empty optional lets the caller tell a missing conference from one whose id is still
    // empty.
    if (conf == nullptr) return {};
    const ConfInfoRecord& info = *conf;
    return Conf{.confId = info.confStatus.confId,
                .breakoutId = info.confStatus.confText16,
                .mainConfId = info.confStatus.isBreakoutSubConf ? MainConfId() : std::string()};
}

UtContext::Account UtContext::Login() {
    const SipRegister& login = SipRegister::GetInstance();
    return {.appUserId = login.GetAppUserId(), .appId = login.GetAppId()};
}

UtContext::Devices UtContext::MediaDevices() {
    const DeviceManager& devices = DeviceManager::GetInstance();
    return {.isMicOpen = devices.m_micDetail.IsOpen(),
            .isCameraOpen = devices.m_camDetail.IsOpen(),
            .audioVqeMode = devices.m_userDeviceConfig.audioVqeModel,
            .upAudioTnr = devices.m_userDeviceConfig.audioTnr};
}

UtContext::Share UtContext::Sharing() {
    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    return {.isAux = share.IsAuxShareMode(), .isAuxMultiShare = share.IsAuxMultiShare()};
}

UtContext::Network UtContext::MediaNetwork() {
    const DetectUtils& detect = DetectUtils::GetInstance();
    // The SBC address comes from the SIP registration, the other values from the detection.
    Network network{.currentMode = static_cast<int32_t>(detect.GetMediaFireWallMode()),
                    .mediaIp = detect.GetMediaIp(),
                    .msAddr = detect.GetMsAddr(),
                    .sbcAddress = SipRegister::GetInstance().GetSbcInfo()};
    COPY_FIELDS(network, detect.GetConf(), confId, attendeeNum, pid, joinRoomTime, isLinkUnestablish);
    return network;
}
