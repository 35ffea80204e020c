#include <filesystem>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NMXEngine.h"
#include "util/Log.h"

using namespace sorvik::nmx;

tagSDKERR NMXAdaptor::RtcSetLogParam(const std::string& logPath, int32_t level) {
    if (logPath.empty()) return SDKERR_INVALID_ARGUMENT;
    if (!NmxEngine::Get().Create()) return SDKERR_CREATE_ENGINE;
    const std::string folder = std::filesystem::path(logPath) / "nmx";
    const SRTCLogParam param{level, folder.c_str()};
    return Nmx()
        .Call(&ISRTCEngine::setLogParam, true, &param)
        .Trace("RtcSetLogParam called. logPath: %s", LogStream::FilterWord(logPath).c_str());
}
