#include "devicemgr/DeviceManager.h"
#include "util/Pending.h"

// Without a media engine there are no devices.

namespace {
constexpr tagSDKERR kNotBuilt = SDKERR_MEDIA_NOT_READY;
}

// clang-format off
QVO_PENDING tagSDKERR DeviceManager::Init() { return kNotBuilt; }
QVO_PENDING DeviceManager::PolicyType DeviceManager::GetNewDevicePolicy() { return POLICY_NMX; }
QVO_PENDING void DeviceManager::SwitchDevicePolicy() {}
QVO_PENDING void DeviceManager::ReapplyUserDeviceConfig() {}
QVO_PENDING tagSDKERR DeviceManager::ReConfig() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetDeviceInfoFromUlx(uint32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::UpdateDeviceInfoFromUlx() {}
QVO_PENDING tagSDKERR DeviceManager::GetMicDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetSpeakerDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetCameraDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING std::string DeviceManager::PrintDeviceList(const tagQvoDeviceInfoNotify&, uint32_t) { return {}; }
QVO_PENDING tagSDKERR DeviceManager::SetMicIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetSpkIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCamIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCamIndexForPreview(uint32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SetShareCameraId(uint32_t) {}
QVO_PENDING bool DeviceManager::IsFrontCamera(uint32_t) { return false; }
QVO_PENDING void DeviceManager::AddUtEventDeviceList() {}
QVO_PENDING int32_t DeviceManager::CheckSoundDeviceType(const std::string&, const std::string&, uint32_t) { return 0; }
QVO_PENDING int32_t DeviceManager::CheckUlxSoundDeviceType(const std::string&, const std::string&, uint32_t) { return 0; }
QVO_PENDING void DeviceManager::SetAudioDeviceFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicEarphoneFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicBlueToothFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicExternalFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerEarphoneFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerBlueToothFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerExternalFilterList(const std::string&) {}
QVO_PENDING tagSDKERR DeviceManager::OpenCamera(int32_t, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::OpenMic(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::OpenSpeaker(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::OpenSystemMic(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::PreSetCameraParams(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::NoticeCameraState(int32_t) { return kNotBuilt; }
QVO_PENDING int32_t DeviceManager::GetCameraState(int32_t) { return 0; }
QVO_PENDING tagSDKERR DeviceManager::EnableLocalAudio(QVOSDK::tagAudioIOType, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetMicPermission(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetSysMicMute(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetSysSpkMute(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetSysSpkMute(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetAppVolumeInfo(tagVeskDeviceVolumeInfo*) { return kNotBuilt; }
QVO_PENDING void DeviceManager::DealSimCall(int32_t) {}
QVO_PENDING void DeviceManager::DealBeforeSimCall() {}
QVO_PENDING void DeviceManager::DealAfterSimCall() {}
QVO_PENDING tagSDKERR DeviceManager::SetAudioState(QVOSDK::tagAudioState) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SaveAudioOpenState(bool, bool) {}
QVO_PENDING tagSDKERR DeviceManager::SetCamOrient(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCamRotation(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SwitchCamera(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::MediaSetFoldState(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::CreateRender(uint32_t, const tagQvoVideoWndBasicInfo*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::CreateRenderWithSavedSetting(int32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::ResetPreViewRender() {}
QVO_PENDING void DeviceManager::SetDisplayType(int32_t, int32_t) {}
QVO_PENDING void DeviceManager::ResetDisplayType() {}
QVO_PENDING void DeviceManager::SetRenderMirrorPolicy(int32_t, int32_t) {}
QVO_PENDING void DeviceManager::SetLocalMirrorType(int32_t) {}
QVO_PENDING tagSDKERR DeviceManager::SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo&) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SetVideoRenderExt(int32_t) {}
QVO_PENDING void DeviceManager::ResetVideoRenderExt() {}
QVO_PENDING int32_t DeviceManager::GetVideoRenderMode() { return 0; }
QVO_PENDING void DeviceManager::SetVideoPreview(QvoWindowHandle) {}
QVO_PENDING tagSDKERR DeviceManager::SetCameraSharePreview(QvoWindowHandle, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetDefPicPath(const char*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetExternalVideoCapture(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetExtCaptureInput(const ExtVideoFrameInfo&) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetCapture(uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SupportMaxStream(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetVideoResolutionMode(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCorpResourceInfo(const MaxBandWidthConfig&, const H265Config&, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetFaceBeauty(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetBrighten(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetVirtualBackground(int32_t, const char*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetVirtualBackgroundMemory(int32_t, const uint8_t*, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING uint32_t DeviceManager::GetBackgroudProcessResult() { return 0; }
QVO_PENDING int DeviceManager::QueryVirtualBackgroundProcessAbilityFromDB(int32_t*) { return -1; }
QVO_PENDING int DeviceManager::SaveVirtualBackgroundProcessAbilityToDB(uint32_t) { return -1; }
QVO_PENDING tagSDKERR DeviceManager::GetAICapability(tagQvoAICapability*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnableSuperResolutionModel(bool, int32_t) { return kNotBuilt; }
QVO_PENDING uint32_t DeviceManager::GetEnableSuperResolution() { return 0; }
QVO_PENDING void DeviceManager::SetSuperResolutionModelPath(const char*) {}
QVO_PENDING void DeviceManager::StartPluginTiming() {}
QVO_PENDING void DeviceManager::FinishPluginTiming() {}
QVO_PENDING tagSDKERR DeviceManager::SetHowlingCheck(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetHowlingControl(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetAudioTnr(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetAudioVqeModel(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetMicAutoVolume(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetVoiceBasedDenoising(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetBoardAudioOptimize(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetBypassSystemAPOS() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnableAudioModel(const char*, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetActiveOriginSound(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::CloseDownOriginSoundAgc(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetOriginalSoundParams(bool, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetOriginalSoundParams(int*, int*) const { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetAudioMix(bool, SampleRateFunc, void*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnableSendShareAudioMixData(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetAudioFrameOutputFormat(const int16_t*, uint32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SetAudioRouteMode(QVOSDK::tagAudioRouteType) {}
QVO_PENDING void DeviceManager::EnableSaveTempAudioRecordFile(bool, int32_t) {}
QVO_PENDING tagSDKERR DeviceManager::SetBGMDetectSensitivity(int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StartBGMDetect() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StopBGMDetect() { return kNotBuilt; }
QVO_PENDING void DeviceManager::TransMediaConfigToULX(const std::string&) {}
QVO_PENDING tagSDKERR DeviceManager::ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SaveVoiceprintRecordFile(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetVoiceprintFilePath(const char*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnablePnr(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnablePnrDetect(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::EnablePnrCluster(bool, const QVOSDK::tagPnrClusterInfo*) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SetUlxVoiceDamageDetectSim(int32_t) {}
QVO_PENDING tagSDKERR DeviceManager::SetRingPath(const char*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StartRing(const std::string&, int32_t, bool, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StartRingByName(const std::string&, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StopRingAndIvr() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::OpenAudioPreview(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StopAudioPreview(uint32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::SetIsAudioPreview(uint32_t, bool) {}
QVO_PENDING tagSDKERR DeviceManager::StartCameraCheck() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StopCameraCheck() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StartPlayFile(int32_t, const char*, int32_t*, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::StopPlayFile(int32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::StartCollectionMicLevel(bool) {}
QVO_PENDING void DeviceManager::StopCollectionMicLevel(bool) {}
QVO_PENDING void DeviceManager::StartCollectionSpkLevel() {}
QVO_PENDING void DeviceManager::StopCollectionSpkLevel() {}
QVO_PENDING void DeviceManager::HandleDeviceStateChange(const std::string&, int32_t, int32_t) {}
QVO_PENDING void DeviceManager::OnRecvNmxCameraStatus(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING void DeviceManager::OnRecvNmxCameraStatusEx(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING void DeviceManager::HandleStopPlayAudioFileNotify(int32_t) {}
QVO_PENDING void DeviceManager::HandlePnrDetectNotify(const QVOSDK::tagPnrDamageInfo&) {}
QVO_PENDING void DeviceManager::HandleVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult&) {}
QVO_PENDING void DeviceManager::SetSpecialCapbilityConfig(const std::string&) {}
QVO_PENDING void DeviceManager::EnableCamera2OfCfg() {}
QVO_PENDING bool DeviceManager::JudgeSpecialDevice(uint32_t, tagCPU_LEVEL*) { return false; }
QVO_PENDING int32_t DeviceManager::GetWinClientType() { return 0; }
QVO_PENDING void DeviceManager::SetWinClientType(int32_t) {}
QVO_PENDING void DeviceManager::SetDisableVrbk(bool, bool) {}
QVO_PENDING void DeviceManager::SetEnableH264Hardware(bool) {}
QVO_PENDING void DeviceManager::SetEnableMagCapture(bool) {}
QVO_PENDING tagSDKERR DeviceManager::SetLocalLanguage(const char*) { return kNotBuilt; }
QVO_PENDING bool DeviceManager::IsLocalLanguageEnglish() const { return false; }
QVO_PENDING std::string DeviceManager::GetTextByLocalLanguage(const std::string&, const std::string&, const std::string&) const { return {}; }
