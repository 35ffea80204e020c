// Usage events about devices, pictures and sound, and their settings.

#include "qvo/capi/data_records.h"
#include "telemetry/UtSend.h"
#include "util/MediaRecords.h"
#include "util/Settings.h"

using namespace ut;

namespace {

int SendDeviceOperation(const char* event, int32_t errorCode, int32_t deviceCount,
                        const DeviceBaseInfo& device, UtText name, uint32_t isOpen) {
    return UtSend(Instant(event, errorCode), {ConfId(),
                                              {"deviceCount", deviceCount},
                                              {"deviceIndex", static_cast<uint32_t>(device.index)},
                                              {"currDevName", name},
                                              {"deviceState", isOpen ? "open" : "close"},
                                              IsSuccess(errorCode),
                                              Role(),
                                              IsWebinar(),
                                              ConfServerType(),
                                              {"errorCode", errorCode}});
}

int SendPrompt(const char* event, UtText playId) {
    return UtSend(Instant(event), {ConfId(), {"language", GetSettings().localLanguage}, {"playId", playId}});
}

}  // namespace

int UtEventNotify::AddUtEventOpenCamera(int32_t errorCode, int32_t deviceCount, const DeviceBaseInfo& camera,
                                        uint32_t isOpen) {
    return SendDeviceOperation("ut_event_sdk_conf_camera_operate", errorCode, deviceCount, camera,
                               camera.name, isOpen);
}

int UtEventNotify::AddUtEventOpenSpeaker(int32_t errorCode, int32_t deviceCount,
                                         const DeviceBaseInfo& speaker, uint32_t isOpen) {
    return SendDeviceOperation("ut_event_sdk_conf_speaker_operate", errorCode, deviceCount, speaker,
                               IsMobilePlatform() ? UtText("mobile") : UtText(speaker.name), isOpen);
}

int UtEventNotify::AddUtEventCameraDeviceChange(int32_t deviceType, int32_t deviceCount, UtText deviceNames,
                                                UtText currDevName, int32_t soundDeviceType) {
    constexpr int32_t kCamera = 2;
    const Event event = Instant("ut_event_sdk_device_list");
    const int sent = UtSend(event, {{"deviceType", deviceType},
                                    {"deviceCount", deviceCount},
                                    {"deviceName", deviceNames},
                                    {"currDevName", currDevName},
                                    {"isCurrentDeviceChanged", CheckDeviceChange(deviceType, currDevName)},
                                    When(deviceType != kCamera, {"soundDeviceType", soundDeviceType})});
    // If the list is too long, the event is sent without it.
    return sent == SDKERR_INVALID_ARGUMENT ? UtSendText(event, "") : sent;
}

int UtEventNotify::AddUtEventCameraStart(uint32_t errorCode) {
    return UtSend(Instant("ut_event_sdk_camera_start"), {ConfId(), {"errorCode", errorCode}});
}

int UtEventNotify::AddUtEventMediaSetDeviceFailed(int32_t deviceType, uint32_t deviceIndex,
                                                  int32_t errorCode) {
    return UtSend(Instant("ut_event_sdk_media_set_device_failed"),
                  {{"deviceType", deviceType}, {"deviceIndex", deviceIndex}, {"errorCode", errorCode}});
}

int UtEventNotify::AddUtEventEnableLocalAudio(int32_t audioIOType, uint32_t enable) {
    return UtSend(Direct("ut_event_sdk_enable_local_audio"),
                  {ConfId(), {"audioIOType", audioIOType}, {"enable", enable}});
}

int UtEventNotify::AddUtEventSysAudioDeviceState(UtText deviceType, uint32_t isMute) {
    return UtSend(Instant("ut_event_sdk_sys_audio_device_state"),
                  {{"deviceType", deviceType}, {"isMute", isMute}, ConfId()});
}

int UtEventNotify::AddUtEventDeviceExtensionInfo(UtText confId, UtText accessPointBSSID) {
    State().accessPointBSSID = accessPointBSSID;
    return UtSend(Instant("ut_event_sdk_device_extension_info"),
                  {{"confId", confId}, {"accessPointBSSID", accessPointBSSID}, ConfMode()});
}

// ---- Pictures ----

int UtEventNotify::AddUtEventMirrorOrRotationParam(UtText type, uint32_t mirrorType, uint32_t rotationIndex) {
    return UtSend(Instant("ut_event_sdk_mirror_or_rotation_param"),
                  {{"type", type}, {"mirrorType", mirrorType}, {"rotation", rotationIndex * 90}});
}

int UtEventNotify::AddUtEventDisplayInfo(const tagQvoDisplayInfo& display) {
    return UtSend(Instant("ut_event_sdk_display_info"), {ConfId(),
                                                         {"id", display.id},
                                                         {"width", display.width},
                                                         {"height", display.height},
                                                         {"rotation", display.rotation},
                                                         {"densityDPI", display.densityDPI},
                                                         {"foldState", display.foldState}});
}

int UtEventNotify::AddUtEventFoldState(int32_t foldState) {
    return UtSend(Instant("ut_event_sdk_fold_state"), {ConfId(), {"foldState", foldState}});
}

int UtEventNotify::AddUtEventPreviewParam(UtText confId, UtText confServerType, bool previewIsOpen) {
    return UtSend(Instant("ut_event_sdk_preview_param"),
                  {{"confId", confId}, {"confServerType", confServerType}, {"previewIsOpen", previewIsOpen}});
}

int UtEventNotify::AddUtEventVideoBigwinFirstFrame(UtText confId, UtText recordConfId) {
    Event event =
        Timed("ut_index_video_bigwin_first_frame", "ut_event_sdk_video_bigwin_first_frame", 0, recordConfId);
    event.addsConfKeys = true;
    return UtSend(event, {{"confId", confId}});
}

int UtEventNotify::AddUtEventMediaSetSuperResolution(uint32_t enabled, uint32_t mediaType,
                                                     int32_t serverType) {
    const bool isKnown = serverType == 0 || serverType == 1 || serverType == 5;
    return UtSend(Instant("ut_event_sdk_media_set_super_resolution"),
                  {{"enabled", enabled},
                   {"mediaType", mediaType},
                   {"confServerType", GetConfServerTypeStr(isKnown ? serverType : 0)}});
}

int UtEventNotify::AddUtEventSetSuperResolutionModelPath(UtText modelPath) {
    return UtSend(Instant("ut_event_sdk_set_super_resolution_model_path"), {{"modelPath", modelPath}});
}

int UtEventNotify::AddUtEventPluginInfo(UtText confId, int32_t serverType, const UtPluginInfo& plugin) {
    constexpr int32_t kSetMode = 2;
    return UtSend(Instant("ut_event_sdk_plugin_info"), {{"confId", confId},
                                                        {"confServerType", GetConfServerTypeStr(serverType)},
                                                        {"isSelfResearch", 1},
                                                        {"abilityMask", plugin.abilityMask},
                                                        {"operateType", kSetMode},
                                                        {"mode", plugin.mode},
                                                        {"result", plugin.result},
                                                        {"picPath", Masked(plugin.picPath)},
                                                        {"version", plugin.version}});
}

int UtEventNotify::AddUtEventPluginInfoUsingTime() {
    Event event = Timed("ut_index_sdk_plugin_info_using_time", "ut_event_sdk_plugin_info_using_time");
    event.addsConfKeys = true;
    return UtSend(event, {ConfId()});
}

int UtEventNotify::AddUtEventCloudVrbkTypeResult(int32_t type, UtText confId, UtText pid) {
    return UtSend(Instant("ut_event_sdk_cloud_vrbk_type_result"),
                  {{"type", type}, {"confId", confId}, {"pid", pid}});
}

int UtEventNotify::AddUtEventMediaCapControlResult(const tagQvoMediaCapControlResult& result, int32_t type) {
    constexpr uint32_t kNothingToReport = 2;
    if (result.vbgOperate == kNothingToReport) return SDKERR_SUCCESS;
    return UtSend(Instant("ut_event_sdk_media_cap_control_result"),
                  {ConfId(),
                   {"type", type},
                   {"operate", static_cast<int32_t>(result.vbgOperate)},
                   {"result", result.vbgResult}});
}

// ---- Sound ----

int UtEventNotify::AddUtEventConfigVqeParam(UtText param, int32_t source) {
    return UtSend(Instant("ut_event_sdk_config_vqe_param"), {{"param", param}, {"source", source}});
}

int UtEventNotify::AddUtEventOriginalVoiceParam(UtText confId, bool enableOriginalVoice,
                                                bool enableHiFiMusicMode, bool enableAec) {
    return UtSend(Instant("ut_event_sdk_original_voice_param"), {{"confId", confId},
                                                                 {"enableOriginalVoice", enableOriginalVoice},
                                                                 {"enableHiFiMusicMode", enableHiFiMusicMode},
                                                                 {"enableAec", enableAec}});
}

int UtEventNotify::AddUtEventAudioSampleRate(int32_t sample, int32_t realSample, int32_t codecSample,
                                             int32_t realCodecSample) {
    return UtSend(Instant("ut_event_sdk_audio_sample_rate"), {ConfId(),
                                                              {"sample", sample},
                                                              {"realSample", realSample},
                                                              {"codecSample", codecSample},
                                                              {"realCodecSample", realCodecSample}});
}

int UtEventNotify::AddUtEventReInitJb(uint32_t mediaType, int32_t reason, uint32_t ssrc) {
    return UtSend(Instant("ut_event_sdk_re_init_jb"),
                  {ConfId(), {"mediaType", mediaType}, {"reason", reason}, {"ssrc", ssrc}});
}

int UtEventNotify::AddUtEventCpuAutoControlResult(int32_t operateResult, uint16_t level, uint32_t height) {
    return UtSend(
        Instant("ut_event_sdk_cpu_auto_control_result"),
        {ConfId(), {"operateResult", operateResult}, {"level", int32_t{level}}, {"height", height}});
}

int UtEventNotify::AddUtEventEchoNotifyUi(UtText pid, uint32_t isSelf) {
    return UtSend(Instant("ut_event_sdk_echo_notify_ui", 0, pid),
                  {ConfId(), {"pid", pid}, {"isSelf", isSelf}});
}

int UtEventNotify::AddUtEventSetAutoMute(int32_t terminalType, bool mute) {
    return UtSend(Instant("ut_event_sdk_set_auto_mute"),
                  {ConfId(), {"terminalType", terminalType}, {"mute", mute}});
}

int UtEventNotify::AddUtEventAudioRecordStatus(uint32_t status) {
    return UtSend(Instant("ut_event_sdk_audio_record_status"), {{"status", uint32_t{status != 0}}});
}

int UtEventNotify::AddUtEventIvrPlay(UtText playId) {
    return SendPrompt("ut_event_sdk_ivr_play", playId);
}

int UtEventNotify::AddUtEventStartRingPlayNoFile(UtText playId) {
    return SendPrompt("ut_event_sdk_start_ring_play_no_file", playId);
}
