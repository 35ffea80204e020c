#pragma once

namespace sorvik::nmx {
struct AuxNativeSdkMsg;
}

/// What the NMX engine tells of the shares that run over it. The message's memory is taken over. Any thread.
void HandleAuxNativeSDKMsg(sorvik::nmx::AuxNativeSdkMsg* msg);
