#pragma once

#include <cstdint>
#include <string>

#include "conffactory/JoinConfParam.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "util/OfflineJoinTemplate.h"
#include "util/Secret.h"

struct tagQvoLinkJoinConfInfo;

/// Who joins, and through which gateway. Empty texts leave what is known.
struct tagOfflineJoinBasicInfo {
    std::string originYelAddr;  ///< the gateway's address; also the key of the access template
    std::string localAddr;
    std::string userAgent;
    std::string deviceId;
    std::string userName;
};

/// The tokens of the login. Empty ones leave what is known.
struct OfflineJoinCfgInfo {
    SecretText jwtToken;
    SecretText yelToken;
};

struct tagOfflineJoinServerParam {
    std::string serverAddr;
    uint16_t port = 0;
    bool useConfCtrlSignalProxy = false;
};

/// A join with a password value from a link.
struct LinkRandomJoinInfo {
    uint32_t isOpenCam = 0;
    uint32_t isOpenMic = 0;
    uint32_t isOpenSpk = 0;
    std::string confId;
    std::string domain;
    SecretText passwordValue;
};

/// Joins conferences while the management server cannot be reached: finds an access server that answers, gets
/// from it what the management server would have given, and hands the join to the factory.
///
/// Starting returns 0 when a join is under way; a failure after that is reported to the application. Logic
/// thread only.
class OfflineJoin {
public:
    static OfflineJoin& GetInstance();

    // ---- What it needs to know ----
    void SetBasicInfo(const tagOfflineJoinBasicInfo& info);
    void SetCfgInfo(const OfflineJoinCfgInfo& info);
    void SetConfctrlServerParam(const tagOfflineJoinServerParam& param);
    void SetLocalIp(const std::string& localIp);
    const std::string& GetLocalIp() const { return m_localIp; }
    void SetNetworkMode(uint32_t networkMode) { m_networkMode = networkMode; }
    void ClearCfgInfo();

    // ---- Starting ----
    tagSDKERR StartNormalOfflineJoin(const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet);
    tagSDKERR StartAnnoymousOfflineJoin(const JoinConfParam& joinParam,
                                        const tagQvoConfAdvanceSet& advanceSet);
    tagSDKERR StartLinkOfflineJoin(const tagQvoLinkJoinConfInfo& param);
    tagSDKERR StartRandomOfflineJoin(const LinkRandomJoinInfo& info);
    /// Whether the conference was joined this way.
    bool GetIsOfflineJoinConf(const std::string& confId, const std::string& vmrConfId) const;

    // ---- Beside the normal way, which asks the management server ----
    /// Where the two stand. Who comes to his end first looks here whether the outcome is his to report.
    enum ProcessStatus : int32_t {
        PROCESS_IDLE = 0,
        PROCESS_OFFLINE_AFTER_AUTH = 1,   ///< the offline join goes on after the normal one has failed
        PROCESS_OFFLINE_BESIDE_AUTH = 2,  ///< it goes on while the normal one still waits
        PROCESS_AUTH_DONE = 3,            ///< the normal join goes on
        PROCESS_NEEDS_PASSWORD = 4,       ///< it does, but for a password
        PROCESS_UNWANTED = 5,             ///< nobody wants to know what becomes of the offline join
        PROCESS_AUTH_YIELDS = 6,          ///< the normal join leaves it to the offline one
    };
    int32_t GetConfMngProcessStatus() const { return m_confMngProcessStatus; }
    void SetConfMngProcessStatus(int32_t status) { m_confMngProcessStatus = status; }
    /// Whether a join that failed with this code may go on without the management server.
    bool CheckNeedOfflineJoin(uint32_t errCode) const;
    /// What to report if that does not help.
    void SetLastErrorCode(uint32_t errCode) { m_lastErrorCode = errCode; }
    /// The management server has just been out of reach: joins need not try it.
    bool GetCouldJoinUseOfflineJoinProcess() const { return m_couldJoinUseOfflineJoinProcess; }
    bool GetConfMngDetectOk() const { return m_confMngDetectOk; }

    // ---- Detection ----
    /// Answers with LOGIC_EVENT_CONF_MNG_DETECT and this serial number.
    int StartConfMngDetect(uint32_t sno);
    void ClearDetectReqQueue();  ///< of joins

private:
    OfflineJoin();

    std::string m_localIp;
    uint32_t m_networkMode = 0;
    int32_t m_confMngProcessStatus = PROCESS_IDLE;
    uint32_t m_lastErrorCode = SDKERR_FAILED;
    bool m_couldJoinUseOfflineJoinProcess = false;
    bool m_confMngDetectOk = false;
};
