// The service object, which gives out the interface objects.

#include "qvo/capi/client.h"
#include "qvo/capi/init.h"
#include "qvo/capi/media.h"
#include "qvo/service/service.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "util/Copy.h"
#include "util/TimedStep.h"

namespace qvoconflogic {
namespace {

// Gives the application one service object and passes its calls on to the engine's C functions.
// InitParam starts two timers, copies the caller's parameters into the engine's own structure,
// registers a callback for the end of initialization and then hands the structure over. The
// getters give out the objects behind the other interfaces, which this object neither creates nor
// owns. The two codec switches are posted instead of called directly.
constexpr uint32_t kBlockPeriodMs = 20000;
constexpr uint32_t kDelayPeriodMs = 5000;

constexpr char kOperation[] = "InitPublicLogic";

// Only the second argument is used, for the log; nothing waits for this report or takes a result
// from it.
void OnUlxInitFinishMsg(unsigned int, int result, unsigned int, const void*, unsigned int) {
    LOG(Info) << "ulx init finish, ret=" << result;
}

}  // namespace

class ConfServiceImpl final : public IConfService {
public:
    int InitParam(const QVOSDK::tagConfInitParam* param) override {
        LOG(Info) << "start";
        QVO_REQUIRE(param);
        qvo_start_block_timer(kBlockPeriodMs);
        qvo_start_delay_timer(kDelayPeriodMs);

        // Zeroed first, so that a field not named in the copy below reaches the engine as zero and
        // not as leftover stack memory. A new parameter has to be added to that list to be passed
        // on.
        tagQvoConfInitParam init{};
        COPY_FIELDS(init, *param, log_path, log_level, ring_path, picture_path, terminal_type, app_version,
                    os_name, app_info, config_file_path, device_guid, rtc_log_path, rtc_engine_enabled,
                    server_multi_pic_type, nmx_init_text, nmx_init_flag, init_flags, reserved3, reserved5,
                    reserved6);
        {
            // The inner block destroys this step before the next one is made, so that each covers
            // its own engine call.
            const TimedStep step(kOperation, "qvo_set_ulx_init_callback");
            // Registered before the parameters are set, so that a report made during that call
            // already finds the callback.
            qvo_set_ulx_init_callback(&OnUlxInitFinishMsg);
        }
        const TimedStep step(kOperation, "qvo_set_init_param");
        const int result = qvo_set_init_param(&init);
        LOG(Info) << "not support call, do not wait for ulx init finish";
        LOG(Info) << "ulx init finish, result:" << result;
        return result;
    }
    int UnInit() override {
        LOG(Info) << "start";
        return qvo_conf_uninit();
    }

    int SetModulesPath(const char* srModulesPath, const char* bsModulesPath, const char* bsModulesCpuPath,
                       const char* segProcPath, const char* segCoordPath) override {
        LOG(Info) << "start";
        // A null or empty first path is skipped and counts as 0, while the other four paths are
        // passed on as they come. The results are added up and no failure stops the later calls,
        // so the sum does not tell which call failed: two calls that return 1 give 2.
        int result = srModulesPath && *srModulesPath ? qvo_set_srmodules_path(srModulesPath) : 0;
        result += qvo_set_bsmodules_path(bsModulesPath);
        result += qvo_set_bsmodules_cpu_path(bsModulesCpuPath);
        result += qvo_set_segproc_path(segProcPath);
        result += qvo_set_segcoord_path(segCoordPath);
        LOG(Info) << "end";
        return result;
    }
    int UpdateLogPath(const char* logPath, tagLoggerLevel level) override {
        LOG(Info) << "UpdateLogPath start";
        return qvo_set_log_path(logPath, level);
    }
    int EnableExternalCapture(unsigned int enable) override {
        LOG(Info) << "start";
        const int result = qvo_media_set_external_capture(enable);
        LOG(Info) << "end";
        return result;
    }
    int EnableExternalAudioCapture(unsigned int enable) override {
        LOG(Info) << "start";
        const int result = qvo_media_set_external_audio_capture(enable, 0, 0);
        LOG(Info) << "end";
        return result;
    }

    // These turn references into pointers, so a caller never gets null from them and must not
    // delete what it gets.
    IConfMgr* GetConfMgr() override { return &ConfMgrObject(); }
    IDeviceMgr* GetDeviceMgr() override { return &DeviceMgrObject(); }
    IConfCtrl* GetConfCtrl() override { return &ConfCtrlObject(); }
    IConfState* GetConfState() override { return &ConfStateObject(); }
    IConfShare* GetConfShare() override { return &ConfShareObject(); }
    IConfYel* GetConfYel() override { return &ConfYelObject(); }
    IConfArAssist* GetConfArAssist() override { return &ConfArAssistObject(); }

    int SetIsZimtelApp(unsigned int isZimtel) override {
        LOG(Info) << "start, isZimtel: " << isZimtel;
        const int result = qvo_conf_set_zimtel_app(isZimtel);
        LOG(Info) << "end";
        return result;
    }
    void SetHardCodecForced(unsigned int forced) override {
        // The flag is captured by value, because a posted call may run after this method has
        // returned.
        PostApi([=] { ConfSDKInterfaceImpl::SetHardCodecForced(forced); });
    }
    void SetH265Disabled(unsigned int disabled) override {
        PostApi([=] { ConfSDKInterfaceImpl::SetH265Disabled(disabled); });
    }
};

IConfService* ConfServiceMgr::GetConfService() {
    // Built on the first call and kept until the program ends; every caller gets the same address.
    static ConfServiceImpl service;
    return &service;
}

}  // namespace qvoconflogic
