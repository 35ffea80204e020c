/*
 * Defines NMXAdaptor methods as calls that finish at once, start no work and keep nothing of their
 * arguments. Methods with a status mostly return kNotBuilt, and getters return 0, false or an
 * empty value, so a caller can tell from a status code that nothing was done but learns nothing
 * from a void method. No state links the calls: a value passed to a setter does not appear in the
 * matching getter, and their order does not matter. Two answers stand out: NMXUnInit succeeds, and
 * CheckPacketCountUnchanged returns true.
 */
#include "nmxadaptor/NMXAdaptor.h"
#include "util/Pending.h"

// Without an engine nothing can be asked of it.

namespace {
// The single failure code of these methods. Those declared to return uint32_t give the same number
// through an implicit conversion, so both kinds of result can be compared with
// SDKERR_MEDIA_NOT_READY.
constexpr tagSDKERR kNotBuilt = SDKERR_MEDIA_NOT_READY;
}

// clang-format off
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetConfigFilePath(const std::string&) { return kNotBuilt; }
// The failure comes back as a plain uint32_t. Neither pointer is read, so null gives the same
// result as text.
QVO_PENDING uint32_t NMXAdaptor::RtcSetTerminalParam(const char*, uint32_t, const char*, uint32_t) { return kNotBuilt; }
// This setter and the next three drop the string without a result, so the caller cannot tell from
// the call whether it was taken.
QVO_PENDING void NMXAdaptor::RtcSetInitParamString(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetAppInfo(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetDefPicPath(const std::string&) {}
QVO_PENDING void NMXAdaptor::SetTerminalType(const std::string&) {}
QVO_PENDING tagSDKERR NMXAdaptor::NMXSetUlxConfig(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::NMXInit(const std::string&, uint32_t) { return kNotBuilt; }
// Returns at once instead of blocking, with the same failure as NMXInit, so a caller that starts
// and then waits sees one consistent result.
QVO_PENDING tagSDKERR NMXAdaptor::WaitNMXInit() { return kNotBuilt; }
// Agrees with the failing NMXInit. It does not turn true later, so code that polls it needs an end
// condition of its own.
QVO_PENDING bool NMXAdaptor::IsInitFinish() { return false; }
// Succeeds although NMXInit fails, because nothing was started that has to be taken down. A
// shutdown sequence that checks this result can therefore go on.
QVO_PENDING tagSDKERR NMXAdaptor::NMXUnInit() { return SDKERR_SUCCESS; }
QVO_PENDING void NMXAdaptor::RtcSetAppId(const std::string&) {}
// Empty whatever RtcSetAppId was given. The string is returned by value, so the caller owns it.
QVO_PENDING std::string NMXAdaptor::RtcGetAppId() { return {}; }
QVO_PENDING void NMXAdaptor::RtcSetUserId(const std::string&) {}
QVO_PENDING std::string NMXAdaptor::RtcGetUserId() { return {}; }
QVO_PENDING void NMXAdaptor::RtcSetRtcUrl(const std::string&) {}
// The address given to RtcSetRtcUrl is not kept, so an empty result cannot tell an address that
// was not set from one that was dropped.
QVO_PENDING std::string NMXAdaptor::RtcGetRtcUrl() { return {}; }
QVO_PENDING void NMXAdaptor::RtcSetYelAddr(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetConfId(const std::string&, const std::string&) {}
QVO_PENDING void NMXAdaptor::SetMainRoomId(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetCorpId(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetConfCorpId(const std::string&) {}
QVO_PENDING void NMXAdaptor::SetOriginServerAddr(const std::string&) {}
QVO_PENDING void NMXAdaptor::SetIsZimtelApp(uint32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetLocalIp(const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetNetConnectType(int32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetNetworkMode(int32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetHasSorvikProxy(bool) {}
// The proxy settings come by reference but are neither read nor kept, so the caller may release
// them straight after the call.
QVO_PENDING uint32_t NMXAdaptor::RtcSetNetworkProxy(const NetworkProxy&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcSetBackupIp(const std::string&, const std::string&, const std::string&) {}
QVO_PENDING void NMXAdaptor::RtcSetCaVerify(bool, const std::string&) {}
QVO_PENDING uint32_t NMXAdaptor::SetMediaTransMode(const std::string&, uint32_t) { return kNotBuilt; }
// Has no room for an error code and answers with an empty string; of this pair, SetMediaTransMode
// is the one that reports the failure.
QVO_PENDING std::string NMXAdaptor::RtcGetMediaTransMode(uint32_t) { return {}; }
QVO_PENDING uint32_t NMXAdaptor::SwitchMediaNet(uint32_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetPublicMedia(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetCMSEnableAdn(uint32_t) {}
// Stays 0 after SetCMSEnableAdn(1), since that setter stores nothing.
QVO_PENDING uint32_t NMXAdaptor::GetCMSEnableAdn() { return 0; }
QVO_PENDING void NMXAdaptor::SetDisableReconnectWhenParsePacketError(uint32_t) {}
QVO_PENDING uint32_t NMXAdaptor::GetDisableReconnectWhenParsePacketError() { return 0; }
QVO_PENDING void NMXAdaptor::SetDisablePortAttackDefense(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetBasicNetwork(const std::string&) {}
// Writes through neither pointer and has no result to say so. The caller must give both variables
// a value first, or it would read them uninitialized.
QVO_PENDING void NMXAdaptor::RtcGetModemThreshold(int32_t*, int32_t*) {}
// The same holds for this single output: what the caller put there is what it finds afterwards.
QVO_PENDING void NMXAdaptor::RtcGetPriorityDscp(int32_t*) {}
QVO_PENDING void NMXAdaptor::RtcModemThresholdEvent(int32_t, int32_t, int32_t) {}
QVO_PENDING void NMXAdaptor::RtcResponseModemBuf(int32_t, int32_t, int32_t) {}
QVO_PENDING void NMXAdaptor::RtcNotifyGetModemBuf() {}
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetUTPublicParam(const tagQvoUtilPublicParam&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcSetDotServerTime() {}
QVO_PENDING void NMXAdaptor::SetTrackInfo(const tagTrackInfo&) {}
QVO_PENDING void NMXAdaptor::SetDataDotFeq(uint32_t) {}
QVO_PENDING void NMXAdaptor::DeployDataDotFeq() {}
QVO_PENDING void NMXAdaptor::SetMediaDotConfig(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::SetEnableCHRParam(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetStoredOption(uint32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetCpuLevel(int32_t) {}
// CpuLevelInUse compares this result with CPU_LEVEL_NONE to decide whether to fall back on the
// measured level. RtcSetCpuLevel does not influence the answer, so that decision is the same on
// each call.
QVO_PENDING int32_t NMXAdaptor::RtcGetCpuLevel() { return 0; }
QVO_PENDING void NMXAdaptor::SetCpuAndPcInfo(const tagQvoCpuAndPcParam&) {}
QVO_PENDING void NMXAdaptor::CpuAutoControlResult(int32_t) {}
QVO_PENDING void NMXAdaptor::SetAuxCpuAutoControl(uint32_t) {}
// The structure is left as the caller prepared it, so the result has to be checked before any
// field is read.
QVO_PENDING uint32_t NMXAdaptor::GetSystemInfo(sorvik::nmx::tagGlobalSysInfo*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::ReportDeviceStatus(const sorvik::nmx::SRTCDeviceStatus&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcUpdateDevicdGuid(const tagVeskDeviceInfo&) {}
QVO_PENDING int32_t NMXAdaptor::GetRecvCheckErrDataNum() { return 0; }
// The `uint32_t*` is not written, so a caller that expects a value there must test the result
// first. No join is begun, and no later event follows from this call.
QVO_PENDING tagSDKERR NMXAdaptor::RtcOnekeyJoinConf(uint32_t, uint32_t*, uint32_t, const RoomUserInfo&, const MainRoomInfo&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcOnekeyJoinRoom(const std::string&) {}
QVO_PENDING void NMXAdaptor::HandleMrcDomainDnsSolve(bool, const std::string&, const std::string&, const std::string&) {}
QVO_PENDING void NMXAdaptor::SetMrcDetectResult(const std::string&, const std::string&) {}
QVO_PENDING void NMXAdaptor::SetMrcServerAddressAndBackupIp(const std::string&, const std::string&) {}
// Fails right away and does not call OnJoinRoomFailed, so the caller has to act on the returned
// code.
QVO_PENDING tagSDKERR NMXAdaptor::JoinRoom(const std::string&, const std::string&, bool) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::OnJoinRoomFailed(const std::string&) {}
// True because no packets are counted here, so the count cannot have changed. It is the one bool
// method in this group of definitions that answers true; to a caller the stream appears to stand
// still.
QVO_PENDING bool NMXAdaptor::CheckPacketCountUnchanged() { return true; }
// Reports failure where NMXUnInit reports success, so a cleanup that stops at the first error
// would end here.
QVO_PENDING tagSDKERR NMXAdaptor::RtcLeaveRoom(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetUserRole(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcChangeSelfName(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcEnableWaitingRoomMode(bool) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RestoreMediaSettings() {}
QVO_PENDING void NMXAdaptor::SetNextJoinOption(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetEncParamOption(uint32_t) {}
// 0 is the handle for the conference, as it is for the current room below. RtcSetCurrentRoomHandle
// changes neither.
QVO_PENDING uint32_t NMXAdaptor::RtcGetConfHandle() { return 0; }
QVO_PENDING uint32_t NMXAdaptor::GetCurrentRoomHandle() { return 0; }
QVO_PENDING void NMXAdaptor::RtcSetCurrentRoomHandle(uint32_t) {}
// Empty before and after ClearJoinRoomId, as no join leaves an id behind.
QVO_PENDING std::string NMXAdaptor::RtcGetJoinRoomId() { return {}; }
QVO_PENDING void NMXAdaptor::ClearJoinRoomId() {}
QVO_PENDING std::string NMXAdaptor::RtcGetLocalUserId() { return {}; }
QVO_PENDING std::string NMXAdaptor::RtcGetJoinString1() { return {}; }
QVO_PENDING std::string NMXAdaptor::RtcGetJoinString2() { return {}; }
// SaveNmxRefreshInfo does not feed this getter: text saved there is dropped, and a caller that
// reads it back gets an empty string.
QVO_PENDING std::string NMXAdaptor::GetNmxRefreshInfo() { return {}; }
QVO_PENDING void NMXAdaptor::SaveNmxRefreshInfo(const std::string&) {}
QVO_PENDING void NMXAdaptor::UpdateUserInfoCache(const std::string&, uint64_t) {}
// Both lookups miss: this one answers 0 and the reverse one an empty string, even for a pair just
// passed to UpdateUserInfoCache.
QVO_PENDING uint64_t NMXAdaptor::GetUserNoByUserId(const std::string&) { return 0; }
QVO_PENDING std::string NMXAdaptor::GetUserIdByUserNo(uint64_t) { return {}; }
// Returns a reference, so the object must outlive the call. A function-local static does: it is
// built once, on the first call, and lasts until the program ends. All arguments lead to the same
// object, so its address does not identify a room, and being const it cannot be filled in.
QVO_PENDING const InterpretRoomInfo& NMXAdaptor::GetRoomInfo(uint32_t) { static const InterpretRoomInfo none; return none; }
// Has no effect on GetRoomInfo, which goes on returning its shared default record.
QVO_PENDING void NMXAdaptor::UpdateRoomInfo(const std::string&, uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::CleanRoomInfo(uint32_t) {}
// False for any id, so callers take the path for a room that is not the floor room.
QVO_PENDING bool NMXAdaptor::IsFloorRoom(const std::string&) { return false; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcJoinRoomForInterpreter(const InterpretRoomInfo&, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcLeaveConf(const std::string&, uint32_t) { return kNotBuilt; }
// Overload of the method with one uint32_t argument above; a string and an InterpretRole select
// this one. Both fail alike.
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetUserRole(const std::string&, InterpretRole) { return kNotBuilt; }
// Switching and rolling back are both without effect, so calling them in either order, or one
// without the other, changes nothing.
QVO_PENDING void NMXAdaptor::InterpreterSwitchSpeakRoom() {}
QVO_PENDING void NMXAdaptor::InterpreterRollbackSpeakRoom() {}
QVO_PENDING void NMXAdaptor::SetInterpreterLocalConfirmed(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetInterpreterWorking(const std::string&, uint32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetEnableOriginalChannel(uint32_t, uint32_t) {}
QVO_PENDING tagSDKERR NMXAdaptor::ConfigE2EE(const E2EEEngineConfig&) { return kNotBuilt; }
// Stays 0, in agreement with EnableE2EE, which fails: encryption is neither accepted as switched
// on nor reported as on.
QVO_PENDING uint32_t NMXAdaptor::GetE2EEEnable() { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::EnableE2EE(uint32_t, bool) { return kNotBuilt; }
// The vector is neither filled nor cleared. One that is reused keeps its old entries, so a vector
// with content does not mean that devices were found; the result decides.
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetMediaDevice(std::vector<DeviceBaseInfo>&, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetMicIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetSpkIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetCamIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::SetPreviewDevice(const std::string&) { return kNotBuilt; }
// The output is not set, so initialize the variable or test the result before using it.
QVO_PENDING uint32_t NMXAdaptor::GetCapture(uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RtcGetMicSoundDeviceType(const std::string&, int32_t*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RtcGetSpkSoundDeviceType(const std::string&, int32_t*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RtcSetUlxDeviceTypeQueryEnable(bool) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RtcSetUlxMediaConfig(const std::string&) { return kNotBuilt; }
// The volume would come back through the pointer, which is not written. Without a test of the
// result, the caller would take whatever the variable held before for a volume.
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetMicVolume(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetMicVolume(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetSpkVolume(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetSpkVolume(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::GetAppVolumeInfo(tagVeskDeviceVolumeInfo*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMuteMic(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMuteSpk(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetMuteAllAudio(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMuteSystemMic(bool) { return kNotBuilt; }
// As with the two other getters of a mute state below, nothing is written: a variable preset to 0
// stays 0, which must not be read as a confirmed state.
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetSysMicMuteState(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetSysSpkMuteState(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetSysSpkMuteState(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetWaveOutMuteState(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcGetWaveOutMuteState(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMicPermission(bool) { return kNotBuilt; }
// Unlike RtcGetMicVolume, this returns the volume itself and has no room for an error code, so
// this 0 looks the same as a volume of 0.
QVO_PENDING uint32_t NMXAdaptor::RtcGetOriginAudioVolume() { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetOriginAudioVolume(uint32_t) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RtcSetOriginAudioVolumeRecover(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaOpenAudioPreview() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaStopAudioPreview() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaSetMicLevelTimer(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaSetSpkLevelTimer(bool) { return kNotBuilt; }
// Nothing is played and the `int32_t*` is not written; RtcMediaStopPlay afterwards fails with the
// same code.
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaStartPlay(int32_t, const std::string&, int32_t*, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMediaStopPlay() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcStartCameraCheck() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcStopCameraCheck() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetAudioSampleRate(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetAudioCodecSampleRate(uint32_t) { return kNotBuilt; }
// Matches SetAudioEncoding, which takes no argument and fails, so calling it does not turn this
// true.
QVO_PENDING bool NMXAdaptor::GetEnableAudioEncoding() { return false; }
QVO_PENDING uint32_t NMXAdaptor::SetAudioEncoding() { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::EnableAudioUpstream(bool) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::EnableAudioDownstream(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetAudioLowLatency(uint32_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetAudioRouteMode(uint32_t) {}
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetBypassSystemAPOS() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetShareComputerSound(bool) { return kNotBuilt; }
// After RtcSetShareComputerSound(true), which fails, the answer is still false.
QVO_PENDING bool NMXAdaptor::RtcGetShareComputerSound() { return false; }
QVO_PENDING void NMXAdaptor::SetAudioMixState(bool) {}
QVO_PENDING tagSDKERR NMXAdaptor::RtcEnableAudioShare(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetAudioForcedForwarding(bool) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetDisableAudioForceForwording(uint32_t) {}
QVO_PENDING void NMXAdaptor::ConfigAudioFrequencyParam(uint32_t, uint32_t, const std::string&) {}
QVO_PENDING tagSDKERR NMXAdaptor::ExtractAudioEMB(uint32_t, uint32_t) { return kNotBuilt; }
// The array and its length are not read, and the caller keeps ownership of the memory.
QVO_PENDING uint32_t NMXAdaptor::SetAudioFrameOutputFormat(const int16_t*, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::EnableAudioModel(const std::string&, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetAIModelPath(uint32_t, uint32_t, const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::ConfigAudioVqeAvc(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcDisableAudioVqeCfg(bool) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::SetAudioVqeModel(int32_t) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::SetULXAudioVqeParam(const std::string&, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetMusicMode(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetAudioOptimize(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcStartAudioTNR() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetAudioTnrLevel(int32_t) { return kNotBuilt; }
// A setter whose result is a bool, so failure shows as false and not as kNotBuilt. It must be
// tested as a bool, not compared with an error code.
QVO_PENDING bool NMXAdaptor::SetSupportMusicDetectLevel(const std::string&) { return false; }
QVO_PENDING void NMXAdaptor::RtcSetEchoDetectConfig(uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetAnomalySoundDetectConfig(uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::SetEchoAcceptabilityThreshold(float) {}
// The threshold given to the setter is not kept; the integer 0 converts to 0.0f.
QVO_PENDING float NMXAdaptor::GetEchoAcceptabilityThreshold() { return 0; }
QVO_PENDING void NMXAdaptor::SetEchoDetectNotifyInterval(int32_t) {}
// A caller that uses this as a period gets 0 even after the setter ran, so it must cope with an
// interval of zero.
QVO_PENDING int32_t NMXAdaptor::GetEchoDetectNotifyInterval() { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcEnableVoiceBasedDenoising(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcEnablePassHardWareParam(bool) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::EnablePnr(bool) { return kNotBuilt; }
// The structure is passed by pointer but not dereferenced, so the outcome is the same for true and
// false, and with or without cluster information.
QVO_PENDING uint32_t NMXAdaptor::EnablePnrCluster(bool, const QVOSDK::tagPnrClusterInfo*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::ControlVoiceprintRecord(uint32_t) { return kNotBuilt; }
// An empty path comes back, and SaveVoiceprintRecordFile fails for any path, so these two calls
// leave no recording behind.
QVO_PENDING std::string NMXAdaptor::RtcCreateVoiceprintRecordFilePath() { return {}; }
QVO_PENDING uint32_t NMXAdaptor::SaveVoiceprintRecordFile(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetEnableOriginalVoice(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetOriginalSoundParams(bool, bool, bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoWindow(QvoWindowHandle, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetCameraSharePreview(QvoWindowHandle, uint32_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetVideoPreview(QvoWindowHandle) {}
// SetVideoPreview has no result, so this false is what tells a caller that no preview is running.
QVO_PENDING bool NMXAdaptor::RtcGetVideoPreviewState() { return false; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcEnableLocalVideo(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoMuteImage(const std::string&, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetDefaultCapture(const std::string&) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::EnableVideoMuteForceImage(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcFilpCamera(uint32_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::EnableCamera2(bool) {}
// Remains false after EnableCamera2(true).
QVO_PENDING bool NMXAdaptor::GetEnableCamera2() { return false; }
QVO_PENDING uint32_t NMXAdaptor::SetExternalVideoCapture(bool) { return kNotBuilt; }
// The frame is neither copied nor kept, so the caller can reuse its memory as soon as the call
// returns.
QVO_PENDING uint32_t NMXAdaptor::SetExtCaptureInput(const ExtVideoFrameInfo&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoBeauty(bool) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcStartVideoBeauty() {}
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoBrighten(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcStartVideoBrighten() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoRender(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetLocalDisplayType(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSaveDevideDisplayType(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSaveDevideOrientation(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetCaptureRotation(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetDisplayRotation() { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcSetRenderMode(uint32_t) {}
// Not taken from RtcSetRenderMode: 0 is returned whichever mode was passed there.
QVO_PENDING int32_t NMXAdaptor::GetVideoRenderMode() { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoEncParam() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetVideoResolutionMode(int32_t, const MaxBandWidthConfig&, int32_t, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetConfVideoLimit(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::GetMaxBandWidth() { return 0; }
// Returns a default H265Config by value. Each call makes a new one, so changing the returned
// object affects nobody else, and a configuration passed to SetH265Config does not show up here.
QVO_PENDING H265Config NMXAdaptor::GetEnableH265() { return {}; }
QVO_PENDING tagSDKERR NMXAdaptor::SetH265Config(const H265Config&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::SetConfH265Enable(uint32_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetH264HWSwitch(uint32_t, uint32_t) {}
QVO_PENDING uint32_t NMXAdaptor::SetULXKeyFrameInterval(int32_t, uint32_t) { return kNotBuilt; }
// A span does not own its elements. They need to stay valid just for the duration of the call, as
// nothing holds on to them.
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo>, bool) { return kNotBuilt; }
// Takes mutable elements, unlike the call above, so the signature allows results to be written
// into them. None are written, and the caller's entries stay as they were.
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetAllSvcAux(std::span<SvcBindDecoderInfo>) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::AuxWatch(bool, const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMuteAllRemoteVideo(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcMuteAllRemoteAux() { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetVideoMaxRecvBandwidth(uint32_t) {}
QVO_PENDING void NMXAdaptor::SetMediaWatchMinBandWidth(int32_t, int32_t) {}
// The uint32_t is kNotBuilt, an error code, and must not be taken for a number of streams.
QVO_PENDING uint32_t NMXAdaptor::SupportMaxStream(bool) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetWindowResolution(const tagWindowResolutionParam&) {}
QVO_PENDING void NMXAdaptor::SetUIScreenMode(int32_t) {}
QVO_PENDING void NMXAdaptor::SetEnableNoMark(uint32_t) {}
QVO_PENDING void NMXAdaptor::RtcSetVideoQualityMode(int32_t) {}
QVO_PENDING void NMXAdaptor::SetVirtualBackGroundProcessModel(const tagQvoVirtualBackgroundModelPaths&) {}
QVO_PENDING void NMXAdaptor::LoadVideoBackgroundProcessModel() {}
QVO_PENDING void NMXAdaptor::UnloadVideoBackgroundProcessModel() {}
QVO_PENDING void NMXAdaptor::HandleRtcNotifyBackgroundProcessResult(uint32_t) {}
QVO_PENDING uint32_t NMXAdaptor::GetBackGroundProcessModel() { return 0; }
QVO_PENDING void NMXAdaptor::SetVituralBackGroundMode(const std::string&, uint32_t) {}
// False keeps callers that ask first from requesting background processing; the loading and
// unloading calls above give no result of their own.
QVO_PENDING bool NMXAdaptor::RtcIsSupportBackgroundProcess() { return false; }
QVO_PENDING bool NMXAdaptor::RtcIsSupportSuperResolution() { return false; }
// Returns 0, not kNotBuilt, and so the same value that RtcGetEnableSuperResolution reports.
// RtcSetSuperResolution, in contrast, returns the error code.
QVO_PENDING uint32_t NMXAdaptor::RtcSetEnableSuperResolution(uint32_t) { return 0; }
QVO_PENDING uint32_t NMXAdaptor::RtcGetEnableSuperResolution() { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetSuperResolution(bool, int32_t) { return kNotBuilt; }
// Here too the answer is 0 whatever is passed, so it does not echo the requested mode.
QVO_PENDING uint32_t NMXAdaptor::SetVqaMode(uint32_t) { return 0; }
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetVideoQualityAssessmentModelPath(const std::string&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcEnableVideoQualityAssessment() {}
// No bit is set, so testing the mask for a single ability with & gives false.
QVO_PENDING uint32_t NMXAdaptor::GetAbilityMask() { return 0; }
// Neither fills the structure nor reports that it did not, so the caller should clear it
// beforehand to have defined contents.
QVO_PENDING void NMXAdaptor::GetAlgoInfo(sorvik::nmx::SRTCAlgoInfo*) {}
QVO_PENDING void NMXAdaptor::SetMediaCapbility(const tagQvoMediaCapbilityParam&) {}
QVO_PENDING uint32_t NMXAdaptor::RtcMediaCapControl(uint32_t, sorvik::nmx::SRTCMediaCapType, const std::string&) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo*) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetCloudVrbkType(uint32_t) {}
QVO_PENDING uint32_t NMXAdaptor::GetCloudVrbkType() { return 0; }
// Fits the `tagSDKERR (*)()` parameter through which RawDataCallback.cpp passes the enable
// functions. The helper there ignores the result, so a consumer stays registered despite the
// failure, and RegisterNMXFrameObservers asks again.
QVO_PENDING tagSDKERR NMXAdaptor::EnableRtcAudioRecordRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::EnableRtcAudioPlaybackRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::EnableRtcAudioMixAllRawCallback() { return kNotBuilt; }
// Since enabling fails too, the failure of this and the next two calls leaves no frames switched
// on.
QVO_PENDING tagSDKERR NMXAdaptor::DisableRtcAudioRecordRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::DisableRtcAudioPlaybackRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::DisableRtcAudioMixAllRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::RegisterRtcAudioFrameObserver() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::UnregisterRtcAudioFrameObserver() { return kNotBuilt; }
// Serves captured and rendered pictures alike: both video setters in NmxRawDataCallback pass this
// function.
QVO_PENDING tagSDKERR NMXAdaptor::EnableRtcVideoRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::DisableMediaProcess() { return kNotBuilt; }
// NmxRawDataCallback passes true when a microphone consumer is set and false when it is removed.
// Both give the same failure, which it does not read.
QVO_PENDING tagSDKERR NMXAdaptor::EnableSpecifyNodesMicInCallback(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::EnableSpecifyNodesVQECallback(bool) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::EnableSpecifyNodesAudioCallback(bool, int32_t) { return kNotBuilt; }
// Neither the function nor its context pointer is kept, so the function is not called back and the
// context need not outlive the call.
QVO_PENDING tagSDKERR NMXAdaptor::RtcSetGetSampleRateFun(SampleRateFunc, void*) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::RtcResetAudioMixFlag(bool) {}
QVO_PENDING void NMXAdaptor::RtcRawDataRecordAudioFrameCallback(sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING uint32_t NMXAdaptor::StartLocalRecordEngine(const std::string&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetLocalRecordParam(const sorvik::nmx::SRTCLocalRecordParam&) {}
QVO_PENDING void NMXAdaptor::PushRecordVideoFrame(const ExtVideoFrameInfo&) {}
// The callback is dropped, and StartLocalRecordEngine fails, so no recording event reaches it.
QVO_PENDING void NMXAdaptor::SetRecordCallback(sorvik::nmx::SRTCRecordCallback) {}
QVO_PENDING void NMXAdaptor::RtcSetEnableCollaborate(uint32_t) {}
// RtcSetEnableCollaborate affects neither this answer nor the next one.
QVO_PENDING bool NMXAdaptor::RtcGetEnableCollaborate() { return false; }
QVO_PENDING bool NMXAdaptor::RtcGetEnableCollaborateShare() { return false; }
QVO_PENDING void NMXAdaptor::AuxSetInitParam(const tagQvoMobileDataConfParams*) {}
QVO_PENDING void NMXAdaptor::ConfigAuxSdpParams(const sorvik::nmx::SRTCAuxSdpParam&) {}
QVO_PENDING void NMXAdaptor::SetAuxConfRunningMode(uint32_t) {}
QVO_PENDING uint32_t NMXAdaptor::AuxSendAnnotationData(const sorvik::nmx::AuxNativeSdkCallRecord&) { return kNotBuilt; }
// Two outputs and no result: nothing is written through either pointer, and the caller is not
// told. Both variables need a defined value before the call.
QVO_PENDING void NMXAdaptor::AuxGetStreamStats(sorvik::nmx::SRTCAuxStreamStats*, uint32_t*) {}
QVO_PENDING uint32_t NMXAdaptor::PrepareDataShare(const tagQvoPrepareDataShareInfo&) { return kNotBuilt; }
// Fails like PrepareDataShare, so there is no prepared state that would stay behind.
QVO_PENDING tagSDKERR NMXAdaptor::ReleasePrepareDataShare() { return kNotBuilt; }
// No result tells the caller that sharing did not start. StopScreenShare may follow or be left out
// without any difference.
QVO_PENDING void NMXAdaptor::StartScreenShare(const sorvik::nmx::SRTCScreenShareParam&) {}
QVO_PENDING void NMXAdaptor::StopScreenShare() {}
QVO_PENDING void NMXAdaptor::StartCameraShare(const std::string&, const std::string&, uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::StartWhiteBoardShare(const sorvik::nmx::SRTCWbShareParam&) {}
QVO_PENDING void NMXAdaptor::StopWhiteBoardShare() {}
QVO_PENDING tagSDKERR NMXAdaptor::SetCastShareParam(const tagQvoCastShareConfig*) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::AuxUpdateShare(uint64_t) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::ChangeShareResolution(uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::SetSharePreview(uint32_t) {}
QVO_PENDING tagSDKERR NMXAdaptor::SetSkipPrivacyWindowInfo(const std::vector<int32_t>&) { return kNotBuilt; }
QVO_PENDING tagSDKERR NMXAdaptor::UpdateDisplayInfo(const tagQvoDisplayInfo&) { return kNotBuilt; }
QVO_PENDING uint32_t NMXAdaptor::RemoteControlAction(const std::string&, sorvik::nmx::SRTCRemoteControlAction) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetAuxRenderViewSize(uint64_t, uint32_t, uint32_t) {}
// Four outputs stay as the caller set them, and there is no result, so usable defaults must be in
// place before the call.
QVO_PENDING void NMXAdaptor::GetAuxShareRenderScaleOffset(uint64_t, float*, float*, int32_t*, int32_t*) {}
// In contrast to the call above, the result shows that the two floats were not written.
QVO_PENDING uint32_t NMXAdaptor::GetAuxShareMonitorPPI(uint64_t, float*, float*) { return kNotBuilt; }
// Values passed to SetAuxSharePaintprop cannot be read back here; the three outputs keep their
// earlier contents.
QVO_PENDING void NMXAdaptor::GetAuxSharePaintprop(uint64_t, float*, int32_t*, int32_t*) {}
QVO_PENDING void NMXAdaptor::SetAuxSharePaintprop(uint64_t, uint32_t, int32_t, int32_t) {}
QVO_PENDING void NMXAdaptor::UpdateAuxViewDataInfo(const tagQvoViewDataInfo*) {}
QVO_PENDING void NMXAdaptor::UpdateAuxShareRenderFrameMode(uint32_t) {}
// Leaves the structure as it is, so the caller must initialize it before reading any field.
QVO_PENDING void NMXAdaptor::GetAuxScreenData(tagAUXScreenData*) {}
QVO_PENDING void NMXAdaptor::RtcStartIndAnno(const sorvik::nmx::SRTCIndAnnoParam&) {}
// Starting has no result but stopping does, so a start and stop pair yields kNotBuilt at its end.
QVO_PENDING uint32_t NMXAdaptor::RtcStopIndAnno(const std::string&) { return kNotBuilt; }
QVO_PENDING void NMXAdaptor::SetAnnoName(const sorvik::nmx::SRTCAnnoName&) {}
// Start, update and done share no state, so an update without a start is accepted silently, and no
// point is stored.
QVO_PENDING void NMXAdaptor::DrawAnnotationStart(uint64_t, int32_t, int32_t) {}
QVO_PENDING void NMXAdaptor::DrawAnnotationUpdate(uint64_t, int32_t, int32_t) {}
QVO_PENDING void NMXAdaptor::DrawAnnotationDone(uint64_t, uint32_t) {}
// Pen and brush settings are not remembered, so it makes no difference whether they come before or
// after the drawing calls above.
QVO_PENDING void NMXAdaptor::SetAnnoPen(uint32_t, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::SetAuxAnnoBrush(uint32_t, uint32_t) {}
QVO_PENDING void NMXAdaptor::SetForegroundAnnoWindow() {}
