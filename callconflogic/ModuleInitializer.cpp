/*
 * Starts and stops the oko_confctrl library through one object that is never destroyed.
 * SetInitParam passes the platform type and flags to PublicUtil, sets up logging, initialises the
 * library and last registers the handler that takes its events to MsgCenter.
 */
#include "ModuleInitializer.h"

#include <algorithm>

#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/confctrl.h"
#include "qvo/result_codes.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

ModuleInitializer& ModuleInitializer::GetInstance() {
    static auto& instance = *new ModuleInitializer;
    return instance;
}

int ModuleInitializer::SetInitParam(const tagQvoConfInitParam* initParam) {
    LOG(Info) << "terminal type:" << initParam->terminal_type;
    PublicUtil::SetPlatformType(0);
    PublicUtil::InitParamFlags flags{};
    // The length comes from flags.values, so init_flags must hold at least that many 32-bit words.
    std::copy_n(reinterpret_cast<const uint32_t*>(initParam->init_flags), flags.values.size(), flags.values.begin());
    PublicUtil::SetInitParamFlags(flags);

    m_logPath = initParam->log_path;
    // An empty path ends the start before oko_confctrl is called, but the flags are already set.
    if (m_logPath.empty()) {
        LOG(Error) << "param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!LogStream::SetFolder(m_logPath)) LOG(Error) << "log folder cannot be written to";
    constexpr int kLogFileKb = 5120;
    oko_confctrl_log_config(initParam->log_level, kLogFileKb, 1, m_logPath.c_str());

    // A nonzero result goes to the caller unchanged, and no handler is registered.
    if (const int result = oko_confctrl_init(); result != 0) {
        LOG(Error) << "oko_confctrl_init failed";
        return result;
    }
    oko_confctrl_register_process_notifiy(&MsgCenter::OnOkoConfctrlNotify);
    return SDKERR_SUCCESS;
}

int ModuleInitializer::UnInit() {
    oko_confctrl_uninit();
    LOG(Info) << "oko_confctrl_uninit ok";
    return SDKERR_SUCCESS;
}

int ModuleInitializer::SetPlatformType(const tagQvoConfInitParam*) {
    PublicUtil::SetPlatformType(0);
    return SDKERR_SUCCESS;
}
