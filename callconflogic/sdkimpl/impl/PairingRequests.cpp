// Room devices, displays, projections.

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/IConfFactory.h"
#include "qvo/capi/pairing.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"

// ---- A device that shows a QR code ----

int ConfSDKInterfaceImpl::StartQrCodePair(const tagStartPairParam* param) {
    LOG(Info) << "start";
    return GetConfFactory()->StartQRCodePair(param->pairCode, param->filePath, param->deviceUuid);
}

int ConfSDKInterfaceImpl::StartQrCodePairForce(const tagStartPairParam* param) {
    LOG(Info) << "start";
    return GetConfFactory()->StartQRCodePairForce(param->pairCode, param->filePath, param->deviceUuid);
}

int ConfSDKInterfaceImpl::EndQrCodePair() {
    LOG(Info) << "start";
    GetConfFactory()->EndPairWithPeripherals();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SendMsgToController(const char* message) {
    LOG(Info) << "in";
    return GetConfFactory()->SendMsgToController(message);
}

// ---- Projections, and help with pictures ----

int ConfSDKInterfaceImpl::StartProjection(const QVOSDK::tagStartProjectionParam* param) {
    return GetConfFactory()->StartProjection(param);
}

int ConfSDKInterfaceImpl::SwitchProjectionToConf() {
    return WithConf({"SwitchProjectionToConf fail, conf not exist"},
                    [](ConfCtrlManager& control) { return control.SwitchProjectionToConf(); });
}

int ConfSDKInterfaceImpl::QvoConfStartArAssist(uint32_t arAssistType) {
    return WithConf({"conf not exist"}, [&](ConfCtrlManager& control) {
        LOG(Info) << "start: arAssistType: " << arAssistType;
        return control.StartArAssist(arAssistType);
    });
}
