// Interactive displays. The client's login runs the pair server; nothing can be said to a display.

#include "msgcenter/MsgCenter.h"
#include "qvo/login_events.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Log.h"

namespace {

// The default argument is evaluated where the function is called, so the log entry carries the
// place of the calling method. The caller gets SDKERR_SUCCESS and cannot tell the refusal from a
// completed request.
int RefuseSilently(std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "not support call.";
    return SDKERR_SUCCESS;
}

}  // namespace

int ConfSDKInterfaceImpl::InitPairServer(tagQvoPairRoleType, uint32_t detail) {
    LOG(Info) << "oko_call_pair_feature ret:" << 0;
    // The same event starts and stops the server: 1 with the detail here, 0 with 0 in
    // UninitPairServer. The pair role is not passed on.
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_PAIR_SERVER, 1, static_cast<int>(detail));
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::UninitPairServer() {
    LOG(Info) << "UninitPairServer";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_PAIR_SERVER, 0, 0);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::AcceptPairRequest(const tagQvoCallPairAcceptInfo*) {
    return RefuseSilently();
}

int ConfSDKInterfaceImpl::CancelPair(uint32_t, tagQvoCallPairReasonType) {
    return RefuseSilently();
}

// The message goes to the log only.
int ConfSDKInterfaceImpl::PairSendJoinConfInfo(uint32_t, const std::string& message) {
    LOG(Info) << "start: " << message;
    return RefuseSilently();
}
