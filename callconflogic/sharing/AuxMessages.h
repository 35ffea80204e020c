#pragma once

namespace sorvik::nmx {
struct AuxNativeSdkMsg;
}

/// Handles a message of the NMX engine about shares. Takes over the memory that the message points to. Any
/// thread may call it.
void HandleAuxNativeSDKMsg(sorvik::nmx::AuxNativeSdkMsg* msg);
