// NMXAdaptor: sharing over the engine's auxiliary stream.

#include <vector>

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "qvo/capi/data_records.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/CopyBeginning.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

// ---- Whether sharing runs over this stream at all ----

namespace {

bool IsShareAllowed() {
    return Cfg(CFG_COLLABORATE_SHARE, 1) == 1;
}
bool IsCollaborationAllowed() {
    return IsShareAllowed() || Cfg(CFG_COLLABORATE) == 1;
}

}  // namespace

void NMXAdaptor::RtcSetEnableCollaborate(uint32_t enable) {
    LOG(Info) << " enable: " << enable;
    NmxSettings::Get().isCollaborating = (enable & 1) != 0;
    qvoconflogic::CallbackToQvosdkHelper::SetEnableCollaborate(RtcGetEnableCollaborateShare());
    const auto engine = Nmx();
    if (!engine) return;
    engine->setCollaborate(RtcGetEnableCollaborate());
    OkoSetGlobalInt32Cfg(CFG_COLLABORATE_SWITCH, static_cast<int32_t>(enable));
    EngineFollower::Get().OnCollaborationChanged(RtcGetEnableCollaborateShare());
}
bool NMXAdaptor::RtcGetEnableCollaborate() {
    return NmxSettings::Get().isCollaborating && IsCollaborationAllowed();
}
bool NMXAdaptor::RtcGetEnableCollaborateShare() {
    return NmxSettings::Get().isCollaborating && IsShareAllowed();
}

// ---- The stream ----

void NMXAdaptor::AuxSetInitParam(const tagQvoMobileDataConfParams* params) {
    if (!params) return;
    SRTCAuxInitParam initParam{};
    COPY_FIELDS(initParam, *params, clientDeviceType, xdpi, ydpi, reserved2, path2, quorbaAnnotationMethod,
                reserved3, reserved4);
    Nmx().Call(&ISRTCEngine::setAuxInitParam, &initParam);
}

void NMXAdaptor::ConfigAuxSdpParams(const SRTCAuxSdpParam& param) {
    LOG(Info) << "sdpParams.codecNum = " << param.codecNum;
    const SRTCAuxSdpParam known = WithKnownCodecs(param);
    Nmx().Call(&ISRTCEngine::setAuxSdpParams, &known);
}

void NMXAdaptor::SetAuxConfRunningMode(uint32_t mode) {
    Nmx().Call(&ISRTCEngine::setAuxConfRunningMode, mode);
}

uint32_t NMXAdaptor::AuxSendAnnotationData(const AuxNativeSdkCallRecord& call) {
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::sendAuxData, &call).Raw();
}

void NMXAdaptor::AuxGetStreamStats(SRTCAuxStreamStats* stats, uint32_t* count) {
    const tagSDKERR result = Nmx().Call(&ISRTCEngine::getAuxStreamStats, stats, count);
    if (result != SDKERR_SUCCESS && stats->userNo == 0) *count = 0;  // nothing has been measured
}

// ---- The user's own shares ----

namespace {

SRTCDisplayInfo DisplayInfoConvert(const tagQvoDisplayInfo& info) {
    constexpr int32_t kLastFoldState = 3;
    SRTCDisplayInfo display{};
    COPY_FIELDS(display, info, id, name, rotation, width, height, densityDPI, foldState);
    if (display.foldState < 1 || display.foldState > kLastFoldState) display.foldState = 0;
    return display;
}

}  // namespace

uint32_t NMXAdaptor::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    SRTCPrepareDataShareParam param{};
    COPY_FIELDS(param, info, bShareAudio, bQualityFirst, pickerStyle, bSelectDisplay, windowId,
                bUseSurfaceMode);
    CopyBeginning(param.windowName, info.windowName);
    param.displayInfo = DisplayInfoConvert(info.displayInfo);
    if (info.values && info.valueCount > 0) {
        param.values = info.values;
        param.valueCount = info.valueCount;
    }
    return Nmx(1).Call(&ISRTCEngine::prepareDataShare, &param).Raw();
}
tagSDKERR NMXAdaptor::ReleasePrepareDataShare() {
    return Nmx(1).Call(&ISRTCEngine::releasePrepareDataShare);
}

tagSDKERR NMXAdaptor::StartScreenShare(const SRTCScreenShareParam& param) {
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::startScreenShareAux, &param);
}
tagSDKERR NMXAdaptor::StopScreenShare() {
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::stopScreenShareAux).Trace("StopScreenShareAux.");
}

tagSDKERR NMXAdaptor::StartCameraShare(const std::string& cameraName, const std::string& cameraPath,
                                       uint32_t shareAudio, uint32_t shareStrategy) {
    SRTCCameraShareParam param{.shareStrategy = shareStrategy, .shareAudio = shareAudio};
    CopyText(param.cameraName, cameraName);
    CopyText(param.cameraPath, cameraPath);
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::startCameraShareAux, &param);
}

tagSDKERR NMXAdaptor::StartWhiteBoardShare(const SRTCWbShareParam& param) {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::startWbShareAux, &param)
        .Trace("StartWbShareAux. width: %u, height: %u", param.width, param.height);
}
tagSDKERR NMXAdaptor::StopWhiteBoardShare() {
    return Nmx(SDKERR_INVALID_ARGUMENT).Call(&ISRTCEngine::stopWbShareAux).Trace("StopWbShareAux");
}

tagSDKERR NMXAdaptor::SetCastShareParam(const tagQvoCastShareConfig* config) {
    if (!config) return SDKERR_SUCCESS;
    SRTCCastShareParam param{};
    COPY_FIELDS(param, *config, text, cameraCastType, shareAudio, width, height, frameRate, captureType,
                cameraDeviceType);
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::StartCastShareParam, &param)
        .ReportFailure("rtc StartCastShareParam")
        .LogFailure("StartCastShareParam rtcRet :");
}

uint32_t NMXAdaptor::AuxUpdateShare(uint64_t timeStamp) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::AuxUpdateShare, timeStamp)
        .Trace("AuxUpdateShare called.")
        .Raw();
}
void NMXAdaptor::ChangeShareResolution(uint32_t width, uint32_t height) {
    Nmx().Call(&ISRTCEngine::changeShareResolution, width, height);
}
void NMXAdaptor::SetSharePreview(uint32_t preview) {
    Nmx().Call(&ISRTCEngine::setSharePreview, preview);
}
tagSDKERR NMXAdaptor::SetSkipPrivacyWindowInfo(const std::vector<int32_t>& windows) {
    return Nmx(1).Call(&ISRTCEngine::setSkipPrivacyWindowInfo, windows.data(),
                       static_cast<uint32_t>(windows.size()));
}
tagSDKERR NMXAdaptor::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    const SRTCDisplayInfo display = DisplayInfoConvert(info);
    return Nmx(1).Call(&ISRTCEngine::updateDisplayInfo, &display);
}

uint32_t NMXAdaptor::RemoteControlAction(const std::string& userId, SRTCRemoteControlAction action) {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::remoteControlAction, userId.c_str(), action).Raw();
}

// ---- Shares of others ----

void NMXAdaptor::SetAuxRenderViewSize(uint64_t userNo, uint32_t width, uint32_t height) {
    Nmx().Call(&ISRTCEngine::setAuxRenderViewSize, userNo, width, height);
}
void NMXAdaptor::GetAuxShareRenderScaleOffset(uint64_t userNo, float* scaleX, float* scaleY, int32_t* offsetX,
                                              int32_t* offsetY) {
    Nmx().Call(&ISRTCEngine::getAuxShareRenderScaleOffset, userNo, scaleX, scaleY, offsetX, offsetY);
}
uint32_t NMXAdaptor::GetAuxShareMonitorPPI(uint64_t userNo, float* ppiX, float* ppiY) {
    return Nmx(ENGINE_MISSING).Call(&ISRTCEngine::getAuxShareMonitorPPI, userNo, ppiX, ppiY).Raw();
}
void NMXAdaptor::GetAuxSharePaintprop(uint64_t userNo, float* scale, int32_t* offsetX, int32_t* offsetY) {
    Nmx().Call(&ISRTCEngine::getAuxSharePaintprop, userNo, scale, offsetX, offsetY);
}
void NMXAdaptor::SetAuxSharePaintprop(uint64_t userNo, uint32_t isDrawOrigin, int32_t offsetX,
                                      int32_t offsetY) {
    Nmx().Call(&ISRTCEngine::setAuxSharePaintprop, userNo, isDrawOrigin != 0, offsetX, offsetY);
}
void NMXAdaptor::UpdateAuxViewDataInfo(const tagQvoViewDataInfo* info) {
    if (!info) return;
    SRTCViewDataInfo view{.values = {info->userId}};
    std::copy(std::begin(info->values), std::end(info->values), view.values + 1);
    Nmx().Call(&ISRTCEngine::updateAuxViewDataInfo, &view);
}
void NMXAdaptor::UpdateAuxShareRenderFrameMode(uint32_t mode) {
    Nmx().Call(&ISRTCEngine::updateAuxShareRenderFrameMode, mode);
}
void NMXAdaptor::GetAuxScreenData(tagAUXScreenData* data) {
    Nmx().Call(&ISRTCEngine::getAuxScreenData, data);
}

// ---- Annotation ----

uint32_t NMXAdaptor::RtcStartIndAnno(const SRTCIndAnnoParam& param) {
    LOG(Info) << "startAnnoInfo->userId = " << copying::TextOf(param.userId);
    return Nmx(1).Call(&ISRTCEngine::startIndependentAnnotation, &param).Raw();
}
uint32_t NMXAdaptor::RtcStopIndAnno(const std::string& userId) {
    LOG(Info) << "userId = " << userId;
    SRTCIndAnnoParam param{};
    CopyText(param.userId, userId);
    return Nmx(1).Call(&ISRTCEngine::stopIndependentAnnotation, &param).Raw();
}
void NMXAdaptor::SetAnnoName(const SRTCAnnoName& name) {
    Nmx().Call(&ISRTCEngine::setAnnotationName, &name);
}
void NMXAdaptor::DrawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) {
    Nmx().Call(&ISRTCEngine::drawAnnotationStart, userNo, x, y);
}
void NMXAdaptor::DrawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) {
    Nmx().Call(&ISRTCEngine::drawAnnotationUpdate, userNo, x, y);
}
void NMXAdaptor::DrawAnnotationDone(uint64_t userNo, uint32_t done) {
    Nmx().Call(&ISRTCEngine::drawAnnotationDone, userNo, done != 0);
}
void NMXAdaptor::SetAnnoPen(uint32_t value1, uint32_t value2, uint32_t value3, uint32_t value4) {
    Nmx().Call(&ISRTCEngine::setAnnotationPen, value1, value2, value3, value4);
}
void NMXAdaptor::SetAuxAnnoBrush(uint32_t value1, uint32_t value2) {
    Nmx().Call(&ISRTCEngine::setAuxAnnoBrush, value1, value2);
}
void NMXAdaptor::SetForegroundAnnoWindow() {
    Nmx().Call(&ISRTCEngine::setForegroundAnnoWindow);
}
