// C functions that pair the client with a room device.

#include "qvo/capi/pairing.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"
// Starts, forces and ends pairing by QR code and joins a paired conference by its id; pointers are
// tested first, then RunApi calls the implementation.
int qvo_conf_start_qr_code_pair(const tagStartPairParam* pairParam) {
    LOG(Info) << "start";
    QVO_REQUIRE(pairParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::StartQrCodePair(Bounded(pairParam)); });
}

int qvo_conf_start_qr_code_pair_force(const tagStartPairParam* pairParam) {
    LOG(Info) << "start";
    QVO_REQUIRE(pairParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::StartQrCodePairForce(Bounded(pairParam)); });
}

int qvo_conf_end_qr_code_pair() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::EndQrCodePair(); });
}

int qvo_conf_join_pair_conf(const char* confId) {
    // Tested before the log line, which would otherwise stream a null string. An empty confId
    // passes and is left to JoinPairConf.
    QVO_REFUSE_IF(!confId, "failed,confId is null");
    LOG(Info) << "confId: " << confId;
    return RunApi([&] { return ConfSDKInterfaceImpl::JoinPairConf(confId); });
}
