/*
 * Answers DeviceManager's calls with fixed results that report no usable device. These bodies read
 * no argument, keep no state and call no other method, so the order of calls does not matter.
 * Operations with a result code are refused, while handlers and setters without one return
 * silently.
 */
#include "devicemgr/DeviceManager.h"
#include "util/Pending.h"

// Without a media engine there are no devices.

namespace {
// Shared by all methods here that return tagSDKERR, so a change of this value reaches every one of
// them.
constexpr tagSDKERR kNotBuilt = SDKERR_MEDIA_NOT_READY;
}

// clang-format off
QVO_PENDING tagSDKERR DeviceManager::Init() { return kNotBuilt; }
// The return type has to name some policy. The value does not mean that one is in use: HasPolicy
// returns false.
QVO_PENDING DeviceManager::PolicyType DeviceManager::GetNewDevicePolicy() { return POLICY_NMX; }
QVO_PENDING void DeviceManager::SwitchDevicePolicy() {}
QVO_PENDING void DeviceManager::ReapplyUserDeviceConfig() {}
// Refused just like Init, so configuring again does not help after a failed start.
QVO_PENDING tagSDKERR DeviceManager::ReConfig() { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetDeviceInfoFromUlx(uint32_t) { return kNotBuilt; }
QVO_PENDING void DeviceManager::UpdateDeviceInfoFromUlx() {}
// The caller's record is not written. It keeps its earlier content, so the result has to be
// checked before the list is read.
QVO_PENDING tagSDKERR DeviceManager::GetMicDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetSpeakerDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::GetCameraDeviceList(tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING std::string DeviceManager::PrintDeviceList(const tagQvoDeviceInfoNotify&, uint32_t) { return {}; }
// The index is refused and not remembered, so a later call cannot bring it into effect.
QVO_PENDING tagSDKERR DeviceManager::SetMicIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetSpkIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCamIndex(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR DeviceManager::SetCamIndexForPreview(uint32_t) { return kNotBuilt; }
// Without a result code, the caller gets no sign that the camera was dropped.
QVO_PENDING void DeviceManager::SetShareCameraId(uint32_t) {}
// False for any index, even for 1, which RTCDevicePolicy takes for the front camera.
QVO_PENDING bool DeviceManager::IsFrontCamera(uint32_t) { return false; }
QVO_PENDING void DeviceManager::AddUtEventDeviceList() {}
// The result is 0 whatever names are passed, so it cannot tell two devices apart.
QVO_PENDING int32_t DeviceManager::CheckSoundDeviceType(const std::string&, const std::string&, uint32_t) { return 0; }
QVO_PENDING int32_t DeviceManager::CheckUlxSoundDeviceType(const std::string&, const std::string&, uint32_t) { return 0; }
// This filter and the six below are dropped, which agrees with IsModelFiltered returning false.
QVO_PENDING void DeviceManager::SetAudioDeviceFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicEarphoneFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicBlueToothFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetMicExternalFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerEarphoneFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerBlueToothFilterList(const std::string&) {}
QVO_PENDING void DeviceManager::SetSpeakerExternalFilterList(const std::string&) {}
// Device and camera events end here without updating a list or informing anyone.
QVO_PENDING void DeviceManager::HandleDeviceStateChange(const std::string&, int32_t, int32_t) {}
QVO_PENDING void DeviceManager::OnRecvNmxCameraStatus(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING void DeviceManager::OnRecvNmxCameraStatusEx(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING void DeviceManager::HandleStopPlayAudioFileNotify(int32_t) {}
QVO_PENDING void DeviceManager::HandlePnrDetectNotify(const QVOSDK::tagPnrDamageInfo&) {}
QVO_PENDING void DeviceManager::HandleVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult&) {}
// Callers have to check for null before they use the conference. CurrentConfId gives the matching
// empty id.
QVO_PENDING ConfInfoRecord* DeviceManager::CurrentConf() { return nullptr; }
QVO_PENDING std::string DeviceManager::CurrentConfId() { return {}; }
QVO_PENDING bool DeviceManager::IsSavingMode() { return false; }
QVO_PENDING bool DeviceManager::HasPolicy(std::source_location) const { return false; }
QVO_PENDING void DeviceManager::ClearDeviceDetails() {}
QVO_PENDING void DeviceManager::StopRunning() {}
QVO_PENDING void DeviceManager::ResumeRunning() {}
QVO_PENDING void DeviceManager::SetUserDeviceConfig() {}
// Null for every device type, so a caller must not dereference the result unchecked.
QVO_PENDING DeviceBaseDetail* DeviceManager::Detail(uint32_t) { return nullptr; }
// The getters for microphones, speakers and cameras return their refusal themselves. A change here
// does not reach them.
QVO_PENDING tagSDKERR DeviceManager::GetDeviceList(uint32_t, tagQvoDeviceInfoNotify*) { return kNotBuilt; }
QVO_PENDING void DeviceManager::PrintDetail(uint32_t, const char*) {}
QVO_PENDING void DeviceManager::ReportDeviceList(uint32_t) {}
QVO_PENDING void DeviceManager::UseCamera(uint32_t) {}
// There is no separate error value: a caller cannot tell this 0 from a number that was found.
QVO_PENDING uint32_t DeviceManager::GetValidCamDevSerNum(const std::string&) const { return 0; }
QVO_PENDING uint32_t DeviceManager::GetValidSpkDevNum(uint32_t) const { return 0; }
QVO_PENDING std::string DeviceManager::GetCamDevicePathById(const std::string&) const { return {}; }
QVO_PENDING bool DeviceManager::IsMainCameraGUID(const std::string&) const { return false; }
QVO_PENDING bool DeviceManager::IsModelFiltered() const { return false; }
QVO_PENDING void DeviceManager::UpdateUlxDeviceTypeQueryAbility() {}
QVO_PENDING void DeviceManager::ReportSoundDeviceAttributes() {}
QVO_PENDING void DeviceManager::HandleCamDeviceChange() {}
QVO_PENDING void DeviceManager::HandleMicDeviceChange() {}
QVO_PENDING void DeviceManager::HandleSpkDeviceChange() {}
// The function passed in is not called, and the caller's SizeChangeTimes stays as it was.
QVO_PENDING void DeviceManager::HandleSoundDeviceChange(uint32_t, SizeChangeTimes&, const std::function<void(uint32_t, bool isSame)>&) {}
QVO_PENDING void DeviceManager::HandleDeviceSizeChange(uint32_t, SizeChangeTimes&) {}
QVO_PENDING void DeviceManager::StopShareOfCamera(const std::string&) {}
