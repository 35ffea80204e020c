#pragma once

#include <cstdint>
#include <string>

#include "qvo/private_records.h"

struct tagQvoAddAttendeeWithPwdParam;
struct tagQvoChangeVmrInfo;

/// Passes the settings of the login, the company and the server on to the libraries below, and keeps those
/// that other parts of the library need. Logic thread only.
class CallOkoWrapper {
public:
    // ---- The login ----
    static int SetOkoCfgFromLogin(const tagQvoLoginParam& previous, const tagQvoLoginParam& login);
    static void SetProxy(const tagQvoLoginProxy& proxy);  ///< of conference control
    /// The servers that the login named.
    struct Servers {
        tagQvoServerAddr server;
        tagQvoServerAddr backupServer;
    };
    static const Servers& GetServers();

    // ---- Company and server ----
    static void SetCorpResourceInfo(const tagQvoCorpResourceParam& corpResource);
    static void SetUserResourceInfo(const tagQvoUserResourceParam& userResource);
    /// Refused while earlier settings still wait for a conference to end.
    static int SetCfgFromServer(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config);
    static void ClearAllParam();
    static uint32_t GetBarrageSwitch();
    static uint32_t GetEnableOnlineDocsApplication();
    static void SetEnableRequestAnnotation(uint32_t value);
    static uint32_t GetEnableRequestAnnotation();
    static void SetOnlineDocHost(const std::string& host);
    static const std::string& GetOnlineDocHost();

    // ---- Volumes, of the NMX engine ----
    static int GetMicVolume(uint32_t* volume);
    static int GetSpkVolume(uint32_t* volume);
    static int SetMicVolume(uint32_t volume);
    static int SetSpkVolume(uint32_t volume);

    // ---- Requests to conference control, which are answered by events ----
    static int ChangeVmrInfo(const tagQvoChangeVmrInfo& info);
    static int DeleteConf(const char* confId, uint32_t endOnlineConf);
    static int GetVmrList(const tagQvoServerAddr& server);
    static int AddAttendeeWithPwd(const tagQvoAddAttendeeWithPwdParam& param);
};
