#pragma once

// The C++ door into the library.
//
//     qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
//     service->GetConfMgr()->SetConfMgrNotifyCallback(&callbacks);
//     service->InitParam(&param);
//
// Each interface that it hands out has a header of its own beside this one: IConfMgr has conf_mgr.h, for
// example.
//
// The service object and the seven objects it hands out live as long as the library and are never yours to
// delete. Any thread may call them; a call waits until the logic thread has done the work, and one made from
// inside a callback runs at once. So never hold a lock during a call that a callback takes as well, and never
// wait inside a callback for a thread that calls the library: both would wait for ever.
//
// First the callbacks, then InitParam, then the login (qvo/private.h), then everything else.

#include "qvo/capi/init_records.h"

namespace QVOSDK {

/// For IConfService::InitParam. Only `log_path` is required.
struct tagConfInitParam {
    const char* log_path = "";  ///< folder of the log files; old ones in it may be deleted
    tagLoggerLevel log_level = QVO_LOG_INFO;
    const char* ring_path = "";     ///< folder of the ring tones
    const char* picture_path = "";  ///< the picture shown while a camera sends none
    const char* terminal_type = "";
    const char* app_version = "";
    const char* os_name = "";
    const char* app_info = "";  ///< what the media servers see as the application; empty: `app_version`
    const char* config_file_path = "";  ///< folder of configuration and cache files
    const char* device_guid = "";
    const char* rtc_log_path = "";  ///< used when `rtc_engine_enabled` is 1
    uint32_t rtc_engine_enabled =
        0;  ///< 1 also brings up the second media engine, which some conferences need
    uint32_t server_multi_pic_type = 0;
    const char* nmx_init_text = "";
    uint32_t nmx_init_flag = 0;
    uint64_t init_flags[7] = {};
    const char* reserved3 = "";
    const char* reserved5 = "";
    const char* reserved6 = "";
};

}  // namespace QVOSDK

namespace qvoconflogic {

class IConfArAssist;
class IConfCtrl;
class IConfMgr;
class IConfShare;
class IConfState;
class IConfYel;
class IDeviceMgr;

class IConfService {
public:
    /// Comes before everything but the registration of callbacks and what says so. Returns 0, or why the
    /// library did not start; it may be tried again then.
    virtual int InitParam(const QVOSDK::tagConfInitParam* param) = 0;
    /// Ends the library for this process.
    virtual int UnInit() = 0;

    /// Kept, without effect; returns 0 when all were taken. A virtual background needs
    /// qvo_set_virtual_background_model_path.
    virtual int SetModulesPath(const char* srModulesPath, const char* bsModulesPath,
                               const char* bsModulesCpuPath, const char* segProcPath,
                               const char* segCoordPath) = 0;
    virtual int UpdateLogPath(const char* logPath, tagLoggerLevel level) = 0;
    virtual int EnableExternalCapture(unsigned int enable) = 0;
    virtual int EnableExternalAudioCapture(unsigned int enable) = 0;

    virtual IConfMgr* GetConfMgr() = 0;
    virtual IDeviceMgr* GetDeviceMgr() = 0;
    virtual IConfCtrl* GetConfCtrl() = 0;
    virtual IConfState* GetConfState() = 0;
    virtual IConfShare* GetConfShare() = 0;
    virtual IConfYel* GetConfYel() = 0;
    virtual IConfArAssist* GetConfArAssist() = 0;

    virtual int SetIsZimtelApp(unsigned int isZimtel) = 0;
    /// These two come before InitParam: the media engine asks for them when it starts.
    virtual void SetHardCodecForced(unsigned int forced) = 0;
    virtual void SetH265Disabled(unsigned int disabled) = 0;

protected:
    ~IConfService() = default;
};

class ConfServiceMgr {
public:
    static IConfService* GetConfService();
};

}  // namespace qvoconflogic
