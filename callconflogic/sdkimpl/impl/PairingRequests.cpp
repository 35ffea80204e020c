// Room devices, displays, projections.

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/ConfFactory.h"
#include "msgcenter/MsgCenter.h"
#include "qvo/capi/pairing.h"
#include "qvo/login_events.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "util/Log.h"

namespace {

// The place is taken at the call, so the log entry points to the refusing method. All refusals
// return SDKERR_SUCCESS, and the application sees no error.
int RefuseSilently(std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "not support call.";
    return SDKERR_SUCCESS;
}

}  // namespace

// ---- A device that shows a QR code ----

int ConfSDKInterfaceImpl::StartQrCodePair(const tagStartPairParam* param) {
    LOG(Info) << "start";
    // The record is taken apart here: the factory gets the code, the file path and the device's ID
    // one by one. StartQrCodePairForce passes the same three values to the factory's forced
    // variant.
    return GetConfFactory()->StartQRCodePair(param->pairCode, param->filePath, param->deviceUuid);
}

int ConfSDKInterfaceImpl::StartQrCodePairForce(const tagStartPairParam* param) {
    LOG(Info) << "start";
    return GetConfFactory()->StartQRCodePairForce(param->pairCode, param->filePath, param->deviceUuid);
}

int ConfSDKInterfaceImpl::EndQrCodePair() {
    LOG(Info) << "start";
    // Ending delivers no result to return, so the application gets SDKERR_SUCCESS.
    GetConfFactory()->EndPairWithPeripherals();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SendMsgToController(const char* message) {
    LOG(Info) << "in";
    return GetConfFactory()->SendMsgToController(message);
}

// ---- Projections and AR assistance ----

int ConfSDKInterfaceImpl::StartProjection(const QVOSDK::tagStartProjectionParam* param) {
    return GetConfFactory()->StartProjection(param);
}

// Needs a conference, unlike StartProjection, which goes to the factory without such a check here.
// The text is for the case that there is none.
int ConfSDKInterfaceImpl::SwitchProjectionToConf() {
    return WithConf({"SwitchProjectionToConf fail, conf not exist"},
                    [](ConfCtrlManager& control) { return control.SwitchProjectionToConf(); });
}

int ConfSDKInterfaceImpl::QvoConfStartArAssist(uint32_t arAssistType) {
    // The type is logged inside the request, so the entry appears only if the request is run.
    return WithConf({"conf not exist"}, [&](ConfCtrlManager& control) {
        LOG(Info) << "start: arAssistType: " << arAssistType;
        return control.StartArAssist(arAssistType);
    });
}

// ---- Interactive displays ----
// The client's login runs the pair server. The library cannot send anything to a display.

int ConfSDKInterfaceImpl::InitPairServer(tagQvoPairRoleType, uint32_t detail) {
    // The 0 is a constant and not the result of a call.
    LOG(Info) << "oko_call_pair_feature ret:" << 0;
    // The value 1 asks for the start, and detail goes along with it. UninitPairServer sends the
    // same event with 0. The role has no name because it is not used.
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_PAIR_SERVER, 1, static_cast<int>(detail));
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::UninitPairServer() {
    LOG(Info) << "UninitPairServer";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_PAIR_SERVER, 0, 0);
    return SDKERR_SUCCESS;
}

// The parameter is not read, so its contents do not matter.
int ConfSDKInterfaceImpl::AcceptPairRequest(const tagQvoCallPairAcceptInfo*) {
    return RefuseSilently();
}

int ConfSDKInterfaceImpl::CancelPair(uint32_t, tagQvoCallPairReasonType) {
    return RefuseSilently();
}

int ConfSDKInterfaceImpl::PairSendJoinConfInfo(uint32_t, const std::string& message) {
    // The message is written to the log and goes nowhere else.
    LOG(Info) << "start: " << message;
    return RefuseSilently();
}
