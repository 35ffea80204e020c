#include "util/Pending.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"

// clang-format off
QVO_PENDING int ConfSDKInterfaceImpl::SwitchAudioChipEncrypt(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfSDKInterfaceImpl::EnableE2EE(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfSDKInterfaceImpl::SetE2EEConfig(const QVOSDK::tagE2EEConfig*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetVoipEncDecrFunc(QvoAudioCryptFunc, QvoAudioCryptFunc) { return SDKERR_FAILED; }
