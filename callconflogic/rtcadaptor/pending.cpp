/*
 * Gives the RTCAdaptor methods below fixed answers that need no RTC engine. No body calls the SDK,
 * reads an argument or keeps anything, so the answers depend neither on the order of calls nor on
 * earlier ones. Operations with a result code mostly return one shared error, queries return an
 * empty or zero value, and void setters drop what they are given. A caller must therefore check
 * the result code before it uses anything that a call was meant to fill in.
 */
#include "rtcadaptor/RTCAdaptor.h"
#include "util/Pending.h"

// Without an engine nothing can be asked of it.

namespace {
// The one error for an operation that needs the engine. It differs by name from
// SDKERR_INVALID_ARGUMENT and SDKERR_NO_RTC_ENGINE, which the accessors in RTCEngine.h use when
// the engine pointer is null. Changing it here changes the answer of every method that returns it,
// also those that return it as uint32_t.
constexpr tagSDKERR kNotBuilt = SDKERR_MEDIA_NOT_READY;
}

// clang-format off
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetLogParam(const std::string&, const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RTCUpdateLogPath(const std::string&) { return kNotBuilt; }
// Fails on each call, so a repeated attempt gets the same answer, and IsInitFinish stays false to
// match.
QVO_PENDING tagSDKERR RTCAdaptor::RTCInit() { return kNotBuilt; }
// A caller that polls this after RTCInit never sees true; the error from RTCInit is what has to
// end the wait.
QVO_PENDING bool RTCAdaptor::IsInitFinish() { return false; }
// Succeeds because RTCInit started nothing that would have to be undone. It may be called without
// RTCInit before it, and more than once.
QVO_PENDING tagSDKERR RTCAdaptor::RTCUnInit() { return SDKERR_SUCCESS; }
// Callers have to test the pointer for null before they use it.
QVO_PENDING sorvik::rtc::ISRTCEngine* RTCAdaptor::GetRtcEngine() { return nullptr; }
QVO_PENDING void RTCAdaptor::RtcSetAppId(const std::string&) {}
// Empty even after RtcSetAppId, because that setter keeps nothing. The same holds for RtcSetRtcUrl
// and RtcGetRtcUrl.
QVO_PENDING std::string RTCAdaptor::RtcGetAppId() { return {}; }
QVO_PENDING void RTCAdaptor::RtcSetRtcUrl(const std::string&) {}
QVO_PENDING std::string RTCAdaptor::RtcGetRtcUrl() { return {}; }
QVO_PENDING void RTCAdaptor::RtcSetUserId(const std::string&) {}
QVO_PENDING void RTCAdaptor::RtcSetAppInfo(const std::string&) {}
QVO_PENDING void RTCAdaptor::RtcSetDefPicPath(const std::string&) {}
QVO_PENDING void RTCAdaptor::RtcSetCorpId(const std::string&) {}
QVO_PENDING void RTCAdaptor::RtcSetConfCorpId(const std::string&) {}
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetAndroidObjects(void*, void*) { return SDKERR_SUCCESS; }
QVO_PENDING void RTCAdaptor::RtcSetNetworkMode(int32_t) {}
QVO_PENDING void RTCAdaptor::RtcSetHasSorvikProxy(bool) {}
// The proxy is taken by reference and not copied, so the caller may change or destroy it right
// after the call.
QVO_PENDING void RTCAdaptor::RtcSetNetworkProxy(const NetworkProxy&) {}
QVO_PENDING void RTCAdaptor::RtcSetBackupIp(const std::string&, const std::string&) {}
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetCaVerify() { return kNotBuilt; }
// The uint32_t behind the pointer is not written, so it holds whatever the caller had put there.
// Only the returned error tells that no conference was joined.
QVO_PENDING tagSDKERR RTCAdaptor::RtcOnekeyJoinConf(uint32_t, uint32_t*, const RoomUserInfo&, const MainRoomInfo&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcLeaveConf() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetUserRole(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcChangeSelfName(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::EnableE2EE() { return SDKERR_SUCCESS; }
QVO_PENDING uint32_t RTCAdaptor::RtcGetConfHandle() { return 0; }
// Not linked to the setter that follows: after SetCurrentRoomHandle(5) this still returns 0.
QVO_PENDING uint32_t RTCAdaptor::GetCurrentRoomHandle() { return 0; }
QVO_PENDING void RTCAdaptor::SetCurrentRoomHandle(uint32_t) {}
QVO_PENDING std::string RTCAdaptor::RtcGetLocalUserId() { return {}; }
QVO_PENDING std::string RTCAdaptor::RtcGetJoinString1() { return {}; }
QVO_PENDING std::string RTCAdaptor::RtcGetJoinString2() { return {}; }
// The vector is neither cleared nor filled. Entries from an earlier use remain in it, so its size
// says nothing about the devices.
QVO_PENDING tagSDKERR RTCAdaptor::RtcGetMediaDevice(std::vector<DeviceBaseInfo>&, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetMicIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetSpkIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetCamIndex(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcFilpCamera(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcMicPermission() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcStartMicDeviceTest(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcFinishMicDeviceTest() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcPlaybackDeviceTest(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcFinishPlaybackDeviceTest() { return kNotBuilt; }
// The volume behind the pointer is left as it was, here and in RtcGetSpkVolume; an uninitialised
// variable of the caller stays uninitialised.
QVO_PENDING tagSDKERR RTCAdaptor::RtcGetMicVolume(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetMicVolume(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcGetSpkVolume(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetSpkVolume(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcMuteMic(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcMuteSpk(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetMuteAllAudio(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcGetSysSpkMuteState(uint32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetSysSpkMuteState(bool) { return kNotBuilt; }
// The return type is a plain number, so the enumerator converts implicitly to its numeric value.
// Callers should compare it with SDKERR_SUCCESS and not read it as a count or a flag.
QVO_PENDING uint32_t RTCAdaptor::EnableAudioUpstream(bool) { return kNotBuilt; }
QVO_PENDING uint32_t RTCAdaptor::EnableAudioDownstream(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetShareComputerSound(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::ConfigAudioVqeAvc(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcStartAudioTNR(bool) { return kNotBuilt; }
// Both overloads, with and without the switch, give the same error, as do the two of
// RtcStartVideoBeauty.
QVO_PENDING tagSDKERR RTCAdaptor::RtcStartAudioTNR() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetEnableOriginalVoice(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::EnableAudioModel(const std::string&, int32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetAIModelPath(uint32_t, uint32_t, const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcEnableHowlingDetect(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcEnableHowlingControl(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcEnableVoiceBasedDenoising(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetAudioOptimize(bool) { return kNotBuilt; }
// The int32_t behind the last pointer is not written, so it must not be taken for the result of a
// playback that began.
QVO_PENDING tagSDKERR RTCAdaptor::RtcMediaStartPlay(int32_t, const std::string&, int32_t*) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcMediaStopPlay() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetBypassSystemAPOS() { return kNotBuilt; }
// The samples are dropped without being read, so neither the pointer nor the length matters, and
// the buffer is free again on return.
QVO_PENDING void RTCAdaptor::PushAudioData(const int16_t*, uint32_t) {}
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetVideoWindow(QvoWindowHandle, QvoWindowHandle) { return kNotBuilt; }
QVO_PENDING void RTCAdaptor::SetVideoPreview(QvoWindowHandle) {}
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetVideoRender(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSaveDevideOrientation(uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetCaptureRotation(uint32_t, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetDisplayRotation() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetVideoMuteImage(const std::string&, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetDefaultVideoMuteImage(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcStartVideoBeauty(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcStartVideoBeauty() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetVideoEncParam() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetVideoResolutionMode(int32_t, const MaxBandWidthConfig&, int32_t) { return kNotBuilt; }
// Returns 0 and not the error code, since a caller would take a code for a bandwidth.
QVO_PENDING uint32_t RTCAdaptor::GetMaxBandWidth() { return 0; }
QVO_PENDING uint32_t RTCAdaptor::SetExtCaptureInput(const ExtVideoFrameInfo&) { return kNotBuilt; }
// The span is not read or stored, so the array behind it need not outlive the call.
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo>) { return kNotBuilt; }
// The handle is 0, for whatever user is named.
QVO_PENDING QvoWindowHandle RTCAdaptor::RtcGetViewByUserId(const std::string&, uint32_t, uint32_t) { return 0; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcMuteAllRemoteVideo(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::EnableRtcAudioRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::EnableRtcVideoRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::DisableRtcAudioRawCallback() { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::DisableRtcVideoRawCallback() { return kNotBuilt; }
// Neither the function nor its context pointer is kept, so the function is not called later
// through this registration.
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetGetSampleRateFun(SampleRateFunc, void*) { return kNotBuilt; }
QVO_PENDING void RTCAdaptor::RtcResetAudioMixFlag(bool) {}
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetConfigFilePath(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetTerminalParam(const char*, uint32_t, const char*, uint32_t) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcGetCapture(uint32_t, uint32_t*) { return kNotBuilt; }
QVO_PENDING uint32_t RTCAdaptor::SetExternalVideoCapture(bool) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::SetEnableH265(const H265Config&) { return kNotBuilt; }
// Agrees with its neighbours: switching super resolution on is refused, and
// RtcGetEnableSuperResolution reports 0.
QVO_PENDING bool RTCAdaptor::RtcIsSupportSuperResolution() { return false; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetSuperResolution(bool, int32_t) { return kNotBuilt; }
QVO_PENDING uint32_t RTCAdaptor::RtcGetEnableSuperResolution() { return 0; }
QVO_PENDING tagSDKERR RTCAdaptor::RtcSetLocalRecordPath(const std::string&) { return kNotBuilt; }
QVO_PENDING tagSDKERR RTCAdaptor::LocalRecordNoOp(bool, int32_t) { return kNotBuilt; }
