#pragma once

// The entrance to the library from C++.
//
//     qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
//     service->GetConfMgr()->SetConfMgrNotifyCallback(&callbacks);
//     service->InitParam(&param);
//
// Register the callback objects first, then call InitParam, then log in (qvo/private.h), and then do
// everything else.
//
// The service object returns seven interfaces. Each has a header in this folder: IConfMgr has conf_mgr.h, for
// example. The library owns these objects, and they live as long as the process.
//
// Any thread may call them. A call waits until the library's own thread has done the work; inside a callback
// the work is done at once. So never hold a lock during a call if a callback takes the same lock, and never
// wait inside a callback for another thread that calls the library: both threads would wait for ever.

#include "qvo/capi/init_records.h"

namespace QVOSDK {

/// For IConfService::InitParam. Only `log_path` is required.
struct tagConfInitParam {
    const char* log_path = "";  ///< the folder for log files; refused if other accounts can write to it
    tagLoggerLevel log_level = QVO_LOG_INFO;
    const char* ring_path = "";     ///< the folder of the ring tones
    const char* picture_path = "";  ///< the picture that is sent while the camera sends none
    const char* terminal_type = "";
    const char* app_version = "";
    const char* os_name = "";
    const char* app_info = "";  ///< the application's name for the media servers; if empty, `app_version`
    const char* config_file_path = "";  ///< the folder for the user's settings; if empty, in the home folder
    const char* device_guid = "";  ///< names this computer; if empty, the library makes an id and keeps it
    /// No log path, in spite of the name: the folder of librtc_sdk.so, if it is not beside this library.
    const char* rtc_log_path = "";
    uint32_t rtc_engine_enabled = 0;  ///< 1: also starts the second media engine, which some conferences need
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
    /// Starts the library. Call it before everything else, except the registration of callbacks and the
    /// functions whose comment says so. Returns 0, or the reason for a failure; the application may then try
    /// again.
    virtual int InitParam(const QVOSDK::tagConfInitParam* param) = 0;
    /// Ends the library for this process; it cannot be started again.
    virtual int UnInit() = 0;

    /// Has no effect; returns 0 if all paths were accepted. For a virtual background call
    /// qvo_set_virtual_background_model_path.
    virtual int SetModulesPath(const char* srModulesPath, const char* bsModulesPath,
                               const char* bsModulesCpuPath, const char* segProcPath,
                               const char* segCoordPath) = 0;
    virtual int UpdateLogPath(const char* logPath, tagLoggerLevel level) = 0;
    virtual int EnableExternalCapture(unsigned int enable) = 0;
    /// Does the same as qvo_media_set_external_audio_capture, with the format that was set there last.
    virtual int EnableExternalAudioCapture(unsigned int enable) = 0;

    virtual IConfMgr* GetConfMgr() = 0;
    virtual IDeviceMgr* GetDeviceMgr() = 0;
    virtual IConfCtrl* GetConfCtrl() = 0;
    virtual IConfState* GetConfState() = 0;
    virtual IConfShare* GetConfShare() = 0;
    virtual IConfYel* GetConfYel() = 0;
    virtual IConfArAssist* GetConfArAssist() = 0;

    virtual int SetIsZimtelApp(unsigned int isZimtel) = 0;
    /// Call this function and the next before InitParam: the media engine reads them when it starts.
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
