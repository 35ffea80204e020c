/*
 * Passes the application's encryption settings on to two helpers, one for the audio chip and one
 * for E2EE. No state is kept here. The E2EE results are returned unchanged, while the chip's
 * result is reduced to success or failure.
 */
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/E2EEUtil.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Log.h"

int ConfSDKInterfaceImpl::SetVoipEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    LOG(Info) << "start";
    AudioChipEncryptUtil::SetEncDecrFunc(encrypt, decrypt);
    return SDKERR_SUCCESS;
}

// EnableChipEncrypt reports success with 0; any other value becomes SDKERR_FAILED.
int ConfSDKInterfaceImpl::SwitchAudioChipEncrypt(uint32_t isOpen) {
    LOG(Info) << "start , isOpen : " << isOpen;
    LOG(Info) << "not support call, no matter";
    // The application asked for encryption: it has to know when there is none.
    return AudioChipEncryptUtil::EnableChipEncrypt(isOpen != 0) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR ConfSDKInterfaceImpl::EnableE2EE(uint32_t enable) {
    return E2EEUtil::EnableE2EE(enable);
}

tagSDKERR ConfSDKInterfaceImpl::SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) {
    return E2EEUtil::SetE2EEConfig(config);
}
