#include "oko_commonlib/zip.h"
#include "qvo/capi/init.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/Watchdog.h"

int qvo_set_init_param(const tagQvoConfInitParam* initParam) {
    QVO_REFUSE_IF(!initParam, "param is null");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetInitParam(initParam); });
}

int qvo_conf_uninit() {
    // Its ticks post to the logic thread, which is about to end.
    StopWatchdog();
    return RunApi([] { return ConfSDKInterfaceImpl::Uninit(); });
}

int qvo_set_platform_type(const tagQvoConfInitParam* initParam) {
    QVO_REFUSE_IF(!initParam, "param is null");
    LOG(Info) << " platform is " << initParam->terminal_type;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetPlatformType(initParam); });
}

int qvo_compress_zip_file(const char* source, const char* target) {
    return ZipCompressFile(source, target);
}

int qvo_decompress_zip_file(const char* source, const char* target) {
    return ZipDecompressFile(source, target);
}
