/*
 * Passes set-up and shutdown on to ModuleInitializer, and at shutdown also stops the main message
 * thread.
 */
#include "sdkimpl/ConfSDKInterfaceImpl.h"

#include "ModuleInitializer.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

int ConfSDKInterfaceImpl::SetInitParam(const tagQvoConfInitParam* initParam) {
    return ModuleInitializer::GetInstance().SetInitParam(initParam);
}

// The modules are shut down first, while the message thread still runs; only then is that thread
// stopped.
int ConfSDKInterfaceImpl::Uninit() {
    LOG(Info) << "start";
    ModuleInitializer::GetInstance().UnInit();
    MsgMainThreadMgr::GetInstance().Stop();
    return SDKERR_SUCCESS;
}

// initParam must not be null, since the log line reads terminal_type before anything else happens.
int ConfSDKInterfaceImpl::SetPlatformType(const tagQvoConfInitParam* initParam) {
    LOG(Info) << "platform is " << initParam->terminal_type;
    return ModuleInitializer::GetInstance().SetPlatformType(initParam);
}
