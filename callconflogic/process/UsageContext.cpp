/*
 * Answers the questions of usage events about the conference, the login, the devices, sharing and
 * the network. Each answer is read from the owning singletons at the moment of the question and
 * returned by value, so UsageContext has no state of its own that could go stale. Without a
 * conference, CurrentConf gives no value and Sharing an empty record. SetConfId runs the other way
 * and hands conference ids down to NMXAdaptor. ConnectUsageEvents must run before UtContext can
 * reach these answers.
 */
#include "process/UsageContext.h"

#include "confctrl/DetectUtils.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "sharing/AuxDataConfMang.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtContext.h"
#include "util/Copy.h"

namespace {

class UsageContext : public UtContext {
    std::optional<Conf> CurrentConf() const override {
        // The leading :: is needed, because the method of the same name hides the global function
        // here.
        const ConfInfoRecord* conf = ::CurrentConf();
        if (conf == nullptr) return {};
        const ConfStatus& status = conf->confStatus;
        // Only a breakout conference gets a mainConfId; in an ordinary one it stays empty, even if
        // BreakoutConfs still holds an id.
        return Conf{.confId = status.confId,
                    .breakoutId = status.confText16,
                    .mainConfId = conf->IsBreakoutSubConf() ? MainConfId() : std::string()};
    }

    std::string MainConfId() const override { return BreakoutConfs::GetMainConfId(); }

    Account Login() const override {
        const SipRegister& login = SipRegister::GetInstance();
        return {.appUserId = login.GetAppUserId(), .appId = login.GetAppId()};
    }

    Devices MediaDevices() const override {
        const DeviceManager& devices = DeviceManager::GetInstance();
        return {.isMicOpen = devices.m_micDetail.IsOpen(),
                .isCameraOpen = devices.m_camDetail.IsOpen(),
                .isCamera2Enabled = NMXAdaptor::GetEnableCamera2(),
                .audioVqeMode = devices.m_userDeviceConfig.audioVqeModel,
                .upAudioTnr = devices.m_userDeviceConfig.audioTnr};
    }

    Share Sharing() const override {
        if (::CurrentConf() == nullptr) return {};  // the values would be those of the last conference
        AuxDataConfMang& share = AuxDataConfMang::GetInstance();
        return {.isAux = share.IsAuxShareMode(), .isAuxMultiShare = share->IsAuxMultiShare()};
    }

    Network MediaNetwork() const override {
        const DetectUtils& detect = DetectUtils::GetInstance();
        Network network{.currentMode = static_cast<int32_t>(detect.GetMediaFireWallMode()),
                        .mediaIp = detect.GetMediaIp(),
                        .msAddr = detect.GetMsAddr(),
                        .sbcAddress = GetLoginInfo().sbcAddress};
        // A further field is carried over only if it is named in this list.
        COPY_FIELDS(network, detect.GetConf(), confId, attendeeNum, pid, joinRoomTime, isLinkUnestablish);
        return network;
    }

    sorvik::nmx::tagGlobalSysInfo SystemInfo() const override {
        sorvik::nmx::tagGlobalSysInfo info{};
        NMXAdaptor::GetSystemInfo(&info);
        return info;
    }

    int32_t RecvCheckErrDataNum() const override { return NMXAdaptor::GetRecvCheckErrDataNum(); }

    void SetConfId(const std::string& confId, const std::string& subConfId) const override {
        NMXAdaptor::RtcSetConfId(confId, subConfId);
    }
};

}  // namespace

void ConnectUsageEvents() {
    // Never deleted, so the registered reference stays valid even while static objects are
    // destroyed at exit. A second call registers the same object again.
    static const auto& context = *new UsageContext;
    UtContext::Set(context);
}
