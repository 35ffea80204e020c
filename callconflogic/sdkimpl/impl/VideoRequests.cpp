// Which videos are watched, where they are drawn, and their quality.

#include "confctrl/CallConfController.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/SsrcManager.h"
#include "confctrl/VideoWatchPolicy.h"
#include "devicemgr/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/capi/display_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

namespace {

DeviceManager& Devices() {
    return DeviceManager::GetInstance();
}

/// Checks the list for a conference that is not joined yet, because a later refusal would not be reported.
tagSDKERR CheckVideos(std::vector<QVOSDK::tagGeneralWatchItemParam> watches) {
    std::erase_if(watches, [](const auto& item) {
        return item.watchType == QVOSDK::WATCH_AUX_SHARE || item.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
    });
    return VideoWatchPolicy::CheckGeneralWatchParam(watches);
}

}  // namespace

// ---- Watching ----

int ConfSDKInterfaceImpl::GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& watches) {
    // In a pause of a webinar, the audience's list is kept for later. An empty list takes effect at once.
    if (CallConfController::IsConfExpected() || (IsAudienceInPause() && !watches.empty())) {
        if (const tagSDKERR refusal = CheckVideos(watches)) return static_cast<int>(refusal);
        CurrentWishes().videos = watches;
        return SDKERR_SUCCESS;
    }
    return WithConf([&](IConference& conf) -> int {
        IConfPolicy* policy = conf.GetConfPolicy();
        if (!policy || !GetConfFactory()->IsConfJoined()) {
            LOG(Error) << (policy ? "fail, not in conf" : "fail, conf not exist");
            return SDKERR_CONF_NOT_EXIST;
        }
        return policy->GeneralWatch(watches);
    });
}

int ConfSDKInterfaceImpl::RemoveSvcVideoWindow() {
    return WithConf({"remove_svc_video_window fail, conf not exist"}, [](IConference& conf) {
        LOG(Info) << "start";
        if (IConfPolicy* policy = conf.GetConfPolicy()) policy->RemoveSvcVideoWin();
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::SetMobileRemoteViewHandle(const tagQvoMobileRemoteViewHandleInfo& info) {
    SsrcManager::SetMobileSsrcConfig(info);
    return WithConf({"InitSsrcCurl fail, conf not exist"}, [](IConference&) {
        LOG(Info) << "start";
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::SetWindowResolution(const tagWindowResolutionParam& param) {
    LOG(Info) << "in";
    NMXAdaptor::SetWindowResolution(param);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SupportMaxStream(uint32_t isSupport) {
    LOG(Info) << "support: " << isSupport;
    Devices().SupportMaxStream(isSupport != 0);
    return SDKERR_SUCCESS;
}

// ---- Windows and how they are drawn ----

int ConfSDKInterfaceImpl::SetVideoWindow(uint32_t count, const tagQvoVideoWndBasicInfo* windows) {
    return Devices().CreateRender(count, windows);
}

int ConfSDKInterfaceImpl::SetVideoRender(const tagQvoVideoRenderInfo* info) {
    LOG_VALUES(Info, info->renderType, info->displayType, info->mirrorType, info->devideOrientation);
    Devices().SetDisplayType(info->renderType, info->displayType);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetVideoRenderExt(const tagQvoVideoRenderInfo* info) {
    if (!info) return SDKERR_SUCCESS;
    LOG(Info) << "renderType:" << info->renderType << ", displayType:" << info->displayType
              << ", mirrorType:" << info->mirrorType << ", devideOrientation:" << info->devideOrientation;
    Devices().SetVideoRenderExt(info->mirrorType);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetVideoRenderMode(uint32_t& renderMode) {
    renderMode = Devices().GetVideoRenderMode();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo& info) {
    Devices().SetDisplayType(info.renderType, info.displayType);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetVideoPreview(QvoWindowHandle view) {
    LOG(Info) << "set video preview, view: " << view;
    Devices().SetVideoPreview(view);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex) {
    return Devices().SetCameraSharePreview(render, cameraIndex);
}

int ConfSDKInterfaceImpl::SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo& info) {
    LOG(Info) << "render: " << info.render << " devideOrientation:" << info.orientation;
    return Devices().SetRemoteVideoRender(info);
}

int ConfSDKInterfaceImpl::MediaSetRenderMirrorPolicy(tagQvoCameraPosition position, uint32_t mirrorType) {
    LOG(Info) << "pos: " << position << " mirrorType: " << mirrorType;
    Devices().SetRenderMirrorPolicy(position, static_cast<int32_t>(mirrorType));
    return SDKERR_SUCCESS;
}

/// Does nothing, because the device functions control the cameras.
int ConfSDKInterfaceImpl::MediaVideoControl(const tagQvoVideoControlParam*) {
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetScreenMode(tagQvoScreenModeType mode) {
    LOG(Info) << "setscreenmode: " << mode;
    NMXAdaptor::SetUIScreenMode(mode);
    return SDKERR_SUCCESS;
}

// ---- Resolution ----

int ConfSDKInterfaceImpl::SetVideoQualityMode(tagQvoVideoQualityMode mode) {
    LOG(Info) << "mode: " << mode;
    NMXAdaptor::RtcSetVideoQualityMode(mode);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetVideoResolutionMode(tagQvoVideoResolutionMode mode) {
    LOG(Info) << "mode: " << mode;
    PublicUtil::SetVideoResolutionMode(mode);
    Devices().SetVideoResolutionMode(mode);
    if (mode == QVO_VIDEO_RESOLUTION_720P) CpuDetect::GetInstance().EnableHighResolution();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetHighResolution(uint32_t enable) {
    LOG(Info) << "enableHighResolution: " << enable;
    PublicUtil::SetEnableHighResolution(enable);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetHighResolutionPriority(uint32_t enable) {
    LOG(Info) << "enableHighResolutionPriority: " << enable;
    PublicUtil::SetEnableHighResolutionPriority(enable);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetHighResolutionSvcMode(uint32_t enable) {
    LOG(Info) << "enableHighResolutionSvcMode: " << enable;
    PublicUtil::SetEnableHighResolutionSvcMode(enable);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::EnableConfHighResolution(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    PublicUtil::SetEnableConfHighResolution(enable);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::EnableSuperResolution(uint32_t enable, uint32_t mediaType) {
    const tagSDKERR result =
        Devices().EnableSuperResolutionModel(enable != 0, static_cast<int32_t>(mediaType));
    if (result == SDKERR_SUCCESS || !enable) {
        qvoconflogic::CallbackToQvosdkHelper::OnSuperResolutionEnabled(enable, mediaType);
    }
    return result;
}

uint32_t ConfSDKInterfaceImpl::MediaGetEnableSuperResolution() {
    LOG(Info) << "in";
    return Devices().GetEnableSuperResolution();
}

// ---- Backgrounds and effects ----

int ConfSDKInterfaceImpl::SetVirtualBackground(int32_t mode, const char* fileName) {
    return Devices().SetVirtualBackground(mode, fileName);
}

int ConfSDKInterfaceImpl::SetVirtualBackgroundMemory(int32_t mode, unsigned char* data, uint32_t width,
                                                     uint32_t height) {
    return Devices().SetVirtualBackgroundMemory(mode, data, width, height);
}

int ConfSDKInterfaceImpl::GetBackgroudProcessResult(tagQvoBgTypeErr* result) {
    *result = Devices().GetBackgroudProcessResult();
    return *result;
}

int ConfSDKInterfaceImpl::EnableCloudVirtualBackground(uint32_t enable) {
    const ConfInfoRecord* conf = CurrentConf();
    if (enable && conf && conf->m_confServerType == QVOSDK::CONF_SERVER_RTC) return SDKERR_FAILED;
    return static_cast<int>(
        NMXAdaptor::RtcMediaCapControl(enable, sorvik::nmx::SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND));
}

int ConfSDKInterfaceImpl::SetFaceBeauty(uint32_t enable) {
    return Devices().SetFaceBeauty(enable != 0);
}
int ConfSDKInterfaceImpl::SetBrighten(uint32_t enable) {
    return Devices().SetBrighten(enable != 0);
}

// ---- Codecs ----

int ConfSDKInterfaceImpl::SetMediaCapbility(const tagQvoMediaCapbilityParam* param) {
    NMXAdaptor::SetMediaCapbility(*param);
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::SetH265Disabled(uint32_t disabled) {
    PublicUtil::SetH265Disabled(static_cast<int32_t>(disabled));
}

void ConfSDKInterfaceImpl::SetHardCodecForced(uint32_t forced) {
    PublicUtil::SetHardCodecForced(static_cast<int32_t>(forced));
}

int ConfSDKInterfaceImpl::SetServerCodecType(QVOSDK::tagServerCodecType type) {
    return GetConfFactory()->SetServerCodecType(type);
}

int ConfSDKInterfaceImpl::SetServerMultiPicType(QVOSDK::tagServerMultiPicType type) {
    return GetConfFactory()->SetServerMultiPicType(type);
}
