#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <source_location>
#include <string>
#include <vector>

#include "conffactory/JoinConfParam.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

class Join;
struct tagCONFCTRL_S_CONF_MNG_DETECT_PARAM;
struct tagCONFCTRL_S_SERVER_INFO;
struct tagQvoLinkJoinConfInfo;

/// The user and the gateway. An empty text leaves the earlier value.
struct tagOfflineJoinBasicInfo {
    std::string originYelAddr;  ///< the gateway's address; also the key of the access template
    std::string localAddr;      ///< never read
    std::string userAgent;
    std::string deviceId;
    std::string userName;
};

/// The tokens of the login. An empty one leaves the earlier value.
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

/// Names a detection: a batch of requests, one to each server and each backup address.
struct ConfMngDetectReq {
    enum Type : uint32_t { Join = 0, Login = 1, Link = 2 };
    uint32_t reqType = Join;
    uint32_t reqSno = 0;
    auto operator<=>(const ConfMngDetectReq&) const = default;
};

/// Joins conferences while the management server cannot be reached. It finds an access server that answers,
/// gets from it what the management server would have given, and hands the join to the factory.
///
/// The functions that start a join return 0 if it has begun. A failure after that is reported to the
/// application. Logic thread only.
class OfflineJoin {
public:
    static OfflineJoin& GetInstance();

    // ---- Settings ----
    void SetBasicInfo(const tagOfflineJoinBasicInfo& info);
    void SetCfgInfo(const OfflineJoinCfgInfo& info);
    void SetConfctrlServerParam(const tagOfflineJoinServerParam& param);
    void SetLocalIp(const std::string& localIp);
    void SetNetworkMode(uint32_t networkMode) { m_networkMode = networkMode; }
    void ClearCfgInfo();

    // ---- Starting ----
    tagSDKERR StartNormalOfflineJoin(const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet);
    tagSDKERR StartAnnoymousOfflineJoin(const JoinConfParam& joinParam,
                                        const tagQvoConfAdvanceSet& advanceSet);
    tagSDKERR StartLinkOfflineJoin(const tagQvoLinkJoinConfInfo& param);
    tagSDKERR StartRandomOfflineJoin(const LinkRandomJoinInfo& info);
    /// Whether this conference was joined without the management server.
    bool GetIsOfflineJoinConf(const std::string& confId, const std::string& vmrConfId) const;
    /// Whether the running join, or the last one, is that of a guest.
    bool IsOfGuest() const { return m_joinConfType == Variant::Anonymous; }
    /// Whether its link to the servers has replaced that of the login.
    bool HasOwnLink() const { return m_joinType == Step::WssWithOwnTokens || m_joinType == Step::UserToken; }

    // ---- Beside the normal join, which asks the management server ----
    /// The state of the two joins. The join that ends first finds out here whether it has to report the
    /// outcome.
    enum ProcessStatus : int32_t {
        PROCESS_IDLE = 0,
        PROCESS_OFFLINE_AFTER_AUTH = 1,   ///< the offline join goes on after the normal one has failed
        PROCESS_OFFLINE_BESIDE_AUTH = 2,  ///< the offline join goes on while the normal one still waits
        PROCESS_AUTH_DONE = 3,            ///< the normal join goes on
        PROCESS_NEEDS_PASSWORD = 4,       ///< the normal join needs a password
        PROCESS_UNWANTED = 5,             ///< the result of the offline join does not matter any more
        PROCESS_AUTH_YIELDS = 6,          ///< the normal join leaves the outcome to the offline join
    };
    int32_t GetConfMngProcessStatus() const { return m_confMngProcessStatus; }
    void SetConfMngProcessStatus(int32_t status) { m_confMngProcessStatus = status; }
    /// Whether its outcome is still to come. False if it was refused at once or has failed.
    bool IsUnderWay() const;
    /// Whether a join that failed with this code may go on without the management server.
    bool CheckNeedOfflineJoin(uint32_t errCode) const;
    /// The code to report if the offline join fails as well.
    void SetLastErrorCode(uint32_t errCode) { m_lastErrorCode = errCode; }
    /// Whether the management server was out of reach a moment ago. Then joins do not try it.
    bool GetCouldJoinUseOfflineJoinProcess() const { return m_couldJoinUseOfflineJoinProcess; }
    bool GetConfMngDetectOk() const { return m_confMngDetectOk; }

    // ---- Detection ----
    /// Tells the login, with this serial number, whether the management server can be reached.
    int StartConfMngDetect(uint32_t sno);
    void ClearDetectReqQueue();  ///< drops the detections of joins, because the join has ended

private:
    enum class Variant : int32_t { Normal = 0, Anonymous = 1, Link = 2, Random = 3 };
    /// What the running join has asked its server for.
    enum class Step { None, ConfInfo, WssWithOwnTokens, UserToken };

    struct DetectResult {
        ConfctrlServerInfo server;
        bool isServerOk = false;
        bool isConfMngOk = false;
    };
    struct DetectBatch {
        std::map<std::string, ConfctrlServerInfo> pending;  // by request id
        std::vector<DetectResult> results;
    };

    OfflineJoin();
    static Join& Request();  ///< only while IsAwaited returns true
    static bool IsAwaited(std::source_location where = std::source_location::current());
    void ReportStart(Variant variant, const std::string& confId) const;
    void TakeRequest(const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet);
    static tagSDKERR Begun(tagSDKERR refusal);
    void BeginJoin(Variant variant, const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet);
    bool IsRunningConf(const std::string& confId, const std::string& vmrConfId) const;

    // Finding a server: OfflineJoinDetect.cpp
    tagSDKERR DetectServers(uint32_t reqType);
    bool IsLinkServerProbed();
    bool GetConfctrlServer(const ConfMngDetectReq& req, bool& isProbing);
    std::vector<ConfctrlServerInfo>& ServersOf(const ConfMngDetectReq& req);
    tagSDKERR CheckConfMgrBreakDown(const ConfMngDetectReq& req);
    static void SendConfMngDetectReq(DetectBatch& batch, const ConfctrlServerInfo& server,
                                     const tagCONFCTRL_S_CONF_MNG_DETECT_PARAM& param);
    void HandleSignalProxyDetectResult(const OkoMsgData& msg);
    void JoinLinkThroughProxy(bool useSignalProxy);
    void HandleConfMgrDetectResult(const OkoMsgData& msg);
    void DealLoginConfMgrDetectResult(const ConfMngDetectReq& req, const DetectBatch& batch, uint32_t result);
    void EndLoginDetection(uint32_t sno, bool isReachable, const uint32_t* result);
    void DealJoinConfMgrDetectResult(const DetectBatch& batch);
    void DealConfMngReachable();
    bool IsOfflineJoinWanted();
    void JoinThrough(const ConfctrlServerInfo& server);

    // Joining through it: OfflineJoinSequence.cpp
    tagSDKERR StartOfflineJoinProc(Variant variant);
    tagSDKERR DealConfReconnect(const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet);
    int QueryConfInfo();
    int QueryUserToken();
    int QueryConfRandom();
    int StartConfctrlWss(const SecretText& token, bool withOwnTokens);
    void StartJoinConf(bool isUseTempToken);
    std::string GetUsedConfctrlUrl() const;
    void FillServer(tagCONFCTRL_S_SERVER_INFO& target) const;
    void SetLinkServerInfo();
    bool IsOwnServer() const;
    void HandleQueryConfInfoForJoinResult(const OkoMsgData& msg);
    void HandleQueryUserTokenResult(const OkoMsgData& msg);
    void HandleConfctrlWssStatusNotify(const OkoMsgData& msg);
    void HandleLinkJoinAuthConfResult(const OkoMsgData& msg);
    void HandleConfReconnectWsStatus();
    void HandleConfMgrFaultTimerTimeOut();
    void TakeConfPassword(const char* confPassword);
    void DealQueryFailure(uint32_t result);
    void FailOrHold(uint32_t result);
    void GiveUp();
    void OnJoinConfFailed(uint32_t result);

    static const MsgRow<OfflineJoin> kRows[];

    // Reported by the login
    SecretText m_jwtToken;
    SecretText m_yelToken;
    tagOfflineJoinBasicInfo m_basicInfo;
    tagOfflineJoinServerParam m_confctrlServerParam;
    std::string m_localIp;
    uint32_t m_networkMode = 0;

    // The running join, or the last one
    Variant m_joinConfType = Variant::Normal;
    Step m_joinType = Step::None;
    std::string m_confId;
    LinkRandomJoinInfo m_randomJoinInfo;
    std::string m_linkSiteHost;
    ConfctrlServerInfo m_currentServer;
    std::vector<ConfctrlServerInfo> m_serverList;
    std::string m_wssRequestId;
    bool m_startWssWithJwtToken = false;
    bool m_isReconnect = false;
    std::string m_reconnectConfId;
    SecretText m_reconnectJwtToken;

    // Beside the normal join
    int32_t m_confMngProcessStatus = PROCESS_IDLE;
    uint32_t m_lastErrorCode = SDKERR_FAILED;
    bool m_couldJoinUseOfflineJoinProcess = false;
    bool m_confMngDetectOk = false;

    std::map<ConfMngDetectReq, DetectBatch> m_detections;
    std::map<uint32_t, std::vector<ConfctrlServerInfo>> m_loginDetectServers;  // by serial number
    std::map<uint32_t, LogicTimer> m_loginDetectLimits;                        // by serial number

    LogicTimer m_confMngDetectTimer;
    LogicTimer m_reconnectWsStatusTimer;
    MsgTable<OfflineJoin> m_messages;
};
