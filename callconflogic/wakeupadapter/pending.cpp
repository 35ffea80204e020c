#include "wakeupadapter/WakeupAdaptor.h"
#include "util/Pending.h"

// Without an engine nothing can be asked of it.

namespace {
constexpr tagSDKERR kNotBuilt = SDKERR_MEDIA_NOT_READY;
}

// clang-format off
QVO_PENDING tagSDKERR WakeupAdaptor::WakeupInit(const std::string&, const std::string&) { return kNotBuilt; }
QVO_PENDING int WakeupAdaptor::WakeupUnInit() { return 1; }
QVO_PENDING void WakeupAdaptor::WriteAudio(const sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING tagSDKERR WakeupAdaptor::WriteAudio(const WAKEUPSDK::WakeUpAudioBlock&) { return kNotBuilt; }
