// C functions for how media are drawn, encoded and enhanced.

#include "qvo/capi/display.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Bounded.h"
#include "util/LogValues.h"
#include "util/Path.h"

// ---- Drawing ----

int qvo_conf_set_video_render(const tagQvoVideoRenderInfo* videoWndInfo) {
    QVO_REQUIRE(videoWndInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoRender(videoWndInfo); });
}

int qvo_conf_set_video_render_ext(const tagQvoVideoRenderInfo* videoRenderInfo) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoRenderExt(videoRenderInfo); });
}

int qvo_conf_set_video_window(unsigned int count, const tagQvoVideoWndBasicInfo* videoWndInfo) {
    LOG(Info) << "called";
    QVO_REFUSE_IF(!videoWndInfo && count != 0, "videoWndInfo is null");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoWindow(count, videoWndInfo); });
}

int qvo_conf_get_video_render_mode(unsigned int* renderMode) {
    QVO_REQUIRE(renderMode);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetVideoRenderMode(*renderMode); });
}

int qvo_conf_set_screen_mode(tagQvoScreenModeType screenMode) {
    return PostApi([=] { ConfSDKInterfaceImpl::SetScreenMode(screenMode); });
}

int qvo_conf_set_mobile_remote_view_handle(const tagQvoMobileRemoteViewHandleInfo* handleInfo) {
    LOG(Info) << "start";
    QVO_REQUIRE(handleInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetMobileRemoteViewHandle(*handleInfo); });
}

int qvo_conf_update_share_render_frame_mode(unsigned int mode) {
    return PostApi([=] { AuxDataConfMang::GetInstance()->UpdateShareRenderFrameMode(mode); });
}

int qvo_conf_update_annot_cursor_capture_status(unsigned int bPauseCursorCapture) {
    return PostApi(
        [=] { AuxDataConfMang::GetInstance()->UpdateAnnotCursorCaptureStatus(bPauseCursorCapture); });
}

// ---- Quality and resolution of video ----

int qvo_conf_set_video_quality(tagQvoVideoQualityMode mode) {
    LOG(Info) << "mode: " << mode;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoQualityMode(mode); });
}

int qvo_conf_switch_resolution(tagQvoVideoResolutionMode mode) {
    LOG(Info) << "mode: " << mode;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVideoResolutionMode(mode); });
}

int qvo_conf_set_high_resolution(unsigned int enableHighResolution) {
    LOG(Info) << "enableHighResolution: " << enableHighResolution;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetHighResolution(enableHighResolution); });
}

int qvo_conf_set_high_resolution_priority(unsigned int enableHighResolutionPriority) {
    LOG(Info) << "enableHighResolutionPriority: " << enableHighResolutionPriority;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::SetHighResolutionPriority(enableHighResolutionPriority); });
}

int qvo_conf_enable_conf_high_resolution(unsigned int enable) {
    LOG(Info) << "enable: " << enable;
    return RunApi([&] { return ConfSDKInterfaceImpl::EnableConfHighResolution(enable); });
}

int qvo_conf_enable_high_resolution_svc_mode(unsigned int enableHighResolutionSvcMode) {
    LOG(Info) << "enableHighResolutionSvcMode: " << enableHighResolutionSvcMode;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::SetHighResolutionSvcMode(enableHighResolutionSvcMode); });
}

int qvo_conf_get_camera_index_in_used() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::GetCameraIndexInUsed(); }, 0);
}

// ---- Processing of pictures ----

int qvo_conf_set_virtual_background(int mode, const char* fileName) {
    if (fileName) {
        const std::string_view name = path::LoggedName(fileName);
        LOG(Info) << "mode: " << mode << (name.empty() ? "" : ", fileName: ") << name;
    }
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVirtualBackground(mode, fileName); });
}

int qvo_conf_set_virtual_background_memory(int mode, unsigned char* data, unsigned int width,
                                           unsigned int height) {
    LOG(Info) << "mode: " << mode;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::SetVirtualBackgroundMemory(mode, data, width, height); });
}

int qvo_conf_enable_cloud_virtual_background(unsigned int enable) {
    return RunApi([&] { return ConfSDKInterfaceImpl::EnableCloudVirtualBackground(enable); });
}

int qvo_conf_get_backgroud_process_result(tagQvoBgTypeErr* result) {
    LOG(Info) << "in";
    QVO_REQUIRE(result);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetBackgroudProcessResult(result); });
}

int qvo_conf_set_face_beauty(unsigned int enable) {
    LOG(Info) << "enable: " << enable;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetFaceBeauty(enable); });
}

int qvo_conf_set_brighten(unsigned int enable) {
    LOG(Info) << "enable: " << enable;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetBrighten(enable); });
}

int qvo_conf_set_media_capbility(const tagQvoMediaCapbilityParam* capbilityParam) {
    QVO_REFUSE_IF(!capbilityParam, "capbilityParam is nullptr");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetMediaCapbility(Bounded(capbilityParam)); });
}

// ---- Processing of sound ----

int qvo_conf_enable_audio_model(const char* modelName, tagQvoAudioModelCfgType cfgType) {
    QVO_REQUIRE(modelName);
    return RunApi([&] { return ConfSDKInterfaceImpl::EnableAudioModel(modelName, cfgType); });
}

int qvo_conf_set_up_audio_tnr(tagQvoUpAudioTnrLevel level) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetUpAudioTnr(level); });
}

int qvo_conf_set_up_disable_vqe(unsigned int enable) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetActiveOriginSound(enable); });
}

int qvo_conf_set_original_sound_param(unsigned int enableMusicMode, unsigned int aec) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetOriginalSoundParams(enableMusicMode, aec); });
}

int qvo_conf_set_win_board_audio_optimize(unsigned int enable) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetWinBoardAudioOptimize(enable); });
}

int qvo_conf_set_audio_mix(unsigned int enable) {
    return PostApi([=] { ConfSDKInterfaceImpl::SetAudioMix(enable); });
}

// ---- A mobile network's modem ----

int qvo_conf_get_modem_threshold(int* high, int* low) {
    QVO_REQUIRE(high && low);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetModemThreshold(*high, *low); });
}

int qvo_conf_get_pri_dscp(int* dscp) {
    QVO_REQUIRE(dscp);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetPriorityDscp(*dscp); });
}

int qvo_conf_modem_threshold_event(int rate, int lowBufferTime, int highBufferTime) {
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::ModemThresholdEvent(rate, lowBufferTime, highBufferTime); });
}

int qvo_conf_notify_get_modem_buf() {
    return RunApi([] { return ConfSDKInterfaceImpl::NotifyGetModemBuf(); });
}

int qvo_conf_response_modem_buf(int rate, int lowBufferTime, int highBufferTime) {
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::ResponseModemBuf(rate, lowBufferTime, highBufferTime); });
}

// ---- Statistics of the media ----

int qvo_conf_get_nmx_qos_data(tagQvoRtcDialogStreamInfo* streamInfo) {
    QVO_REQUIRE(streamInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetNmxQosData(streamInfo); });
}

int qvo_conf_get_rtc_qos_data(tagQvoRtcDialogStreamInfo* streamInfo) {
    QVO_REQUIRE(streamInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetRtcQosData(streamInfo); });
}

// ---- The computer and its user ----

int qvo_conf_get_cpu_level_from_config(tagQvoDeviceInfoForGetCpu* deviceInfo, tagCPU_LEVEL* cpuLevel) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!deviceInfo || !cpuLevel, "fail, param is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::GetCpuLevelFromConfig(deviceInfo, cpuLevel); });
}

int qvo_conf_get_special_device_cpu_level(tagQvoSpecialDeviceBusinessTypeMask type, tagCPU_LEVEL* cpuLevel,
                                          unsigned int* support) {
    LOG(Info) << "type: " << type;
    QVO_REQUIRE(cpuLevel && support);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetSpecialDeviceCpuLevel(type, *cpuLevel, *support); });
}

int qvo_conf_set_cpu_and_pc_info(const tagQvoCpuAndPcParam* cpuAndPcInfo) {
    QVO_REQUIRE(cpuAndPcInfo);
    return PostApi([info = *Bounded(cpuAndPcInfo)] { ConfSDKInterfaceImpl::SetCpuAndPcInfo(info); });
}

void qvo_conf_set_device_extension_info(const tagQvoDeviceExtensionInfo* deviceExtensionInfo) {
    if (!deviceExtensionInfo) {
        LOG(Info) << "deviceExtensionInfo is nullptr";
        return;
    }
    LOG(Info) << "accessPointBSSID: " << deviceExtensionInfo->accessPointBSSID;
    PostApi([info = *Bounded(deviceExtensionInfo)] { ConfSDKInterfaceImpl::SetDeviceExtensionInfo(info); });
}

void qvo_conf_set_performance_indicator_info(const tagGlobalPerformanceIndicatorInfo* indicatorInfo) {
    if (indicatorInfo)
        PostApi(
            [info = *Bounded(indicatorInfo)] { ConfSDKInterfaceImpl::SetPerformanceIndicatorInfo(info); });
}

int qvo_conf_set_selfinfo(const tagQvoNameInfo* nameInfo) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetSelfInfo(Bounded(nameInfo)); });
}

int qvo_conf_get_barrage_switch(unsigned int* barrageSwitch) {
    QVO_REQUIRE(barrageSwitch);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetBarrageSwitch(barrageSwitch); });
}
