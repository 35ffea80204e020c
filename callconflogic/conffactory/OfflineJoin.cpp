// The settings of the offline join, whether it may help, and the four ways to start it.

#include "conffactory/OfflineJoin.h"

#include <algorithm>

#include "conffactory/ConfFactory.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "util/ConstTables.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

namespace {

// An empty text means that the caller has nothing new, so the stored value stays.
void Replace(std::string& stored, const std::string& text) {
    if (!text.empty()) stored = text;
}

std::string HostOf(const std::string& siteUrl) {
    constexpr std::string_view kSeparator = "://";
    const size_t scheme = siteUrl.find(kSeparator);
    // An address without a scheme gives an empty host.
    if (scheme == std::string::npos) return {};
    const size_t host = scheme + kSeparator.size();
    // With a scheme of 5 letters, the separator is found at 5 and the host begins at 8; a slash at
    // 12 gives a length of 4. Without a slash, the length is huge and substr stops at the end of
    // the text. A port stays part of the result.
    return siteUrl.substr(host, siteUrl.find('/', host) - host);
}

}  // namespace

const MsgRow<OfflineJoin> OfflineJoin::kRows[] = {
    {CONFCTRL_E_EVT_QUERY_CONF_INFO_FOR_JOIN_RESULT, &OfflineJoin::HandleQueryConfInfoForJoinResult},
    {CONFCTRL_E_EVT_QUERY_USER_TOKEN_RESULT, &OfflineJoin::HandleQueryUserTokenResult},
    {CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_LINK_STATUS_NOTIFY, &OfflineJoin::HandleConfctrlWssStatusNotify},
    {CONFCTRL_E_EVT_CONF_MNG_DETECT_RESULT, &OfflineJoin::HandleConfMgrDetectResult},
    {OFFLINE_JOIN_E_EVT_SIGNAL_PROXY_DETECT, &OfflineJoin::HandleSignalProxyDetectResult},
    {CONFCTRL_E_EVT_LINK_JOIN_AUTH_CONF_RESULT, &OfflineJoin::HandleLinkJoinAuthConfResult},
};

OfflineJoin& OfflineJoin::GetInstance() {
    // Never deleted, so the timers and the message table are not destroyed at the end of the
    // program while other code may still refer to them.
    static auto& instance = *new OfflineJoin;
    return instance;
}

OfflineJoin::OfflineJoin()
    : m_confMngDetectTimer("OfflineJoin::ConfMngDetectTimerProc",
                           [this] { HandleConfMgrFaultTimerTimeOut(); }),
      m_reconnectWsStatusTimer("OfflineJoin::ConfReconnectWsStatusProc",
                               [this] { HandleConfReconnectWsStatus(); }),
      m_messages(*this, kRows) {}

// ---- Settings from the login ----

void OfflineJoin::SetBasicInfo(const tagOfflineJoinBasicInfo& info) {
    const std::string& stored = m_basicInfo.originYelAddr;
    // What was found out about one server says nothing about another, so the detection starts
    // afresh. This must precede Replace, because `stored` refers to the field that is replaced.
    // The first address ever set resets nothing.
    if (!info.originYelAddr.empty() && !stored.empty() && info.originYelAddr != stored) {
        m_couldJoinUseOfflineJoinProcess = false;
        m_confMngProcessStatus = PROCESS_IDLE;
        m_confMngDetectOk = false;
    }
    Replace(m_basicInfo.originYelAddr, info.originYelAddr);
    Replace(m_basicInfo.userAgent, info.userAgent);
    Replace(m_basicInfo.deviceId, info.deviceId);
    Replace(m_basicInfo.userName, info.userName);
    LOG(Info) << "basic info " << m_basicInfo.originYelAddr << " " << m_basicInfo.userAgent << " "
              << PublicUtil::MaskString(m_basicInfo.deviceId, PublicUtil::MASK_MIDDLE) << " "
              << PublicUtil::MaskString(m_basicInfo.userName, PublicUtil::MASK_MIDDLE);
    // The length includes the terminating zero: an address of 10 characters is passed with 11.
    oko_confctrl_set_yel_server(info.originYelAddr.c_str(),
                                static_cast<uint32_t>(info.originYelAddr.size() + 1));
}

void OfflineJoin::SetCfgInfo(const OfflineJoinCfgInfo& info) {
    // Only the lengths are logged, so the tokens do not get into the log.
    LOG(Info) << "info.jwtToken.length() = " << info.jwtToken.view().size()
              << ", info.yelToken.length() = " << info.yelToken.view().size();
    if (!info.jwtToken.empty()) m_jwtToken = info.jwtToken;
    if (!info.yelToken.empty()) m_yelToken = info.yelToken;
}

void OfflineJoin::SetConfctrlServerParam(const tagOfflineJoinServerParam& param) {
    m_confctrlServerParam = param;
    LOG(Info) << "m_confctrlServerParam.confctrlServer.port = " << param.port
              << ", m_confctrlServerParam.confctrlServer.serverAddr = " << param.serverAddr
              << ", m_confctrlServerParam.useConfCtrlSignalProxy = " << param.useConfCtrlSignalProxy;
}

void OfflineJoin::SetLocalIp(const std::string& localIp) {
    m_localIp = localIp;
    LOG(Info) << "localIp = " << PublicUtil::MaskString(localIp, PublicUtil::MASK_AFTER_LAST_DOT);
}

// With m_confId empty, IsRunningConf returns false until another join stores an id. The basic info
// and the local address are kept.
void OfflineJoin::ClearCfgInfo() {
    LOG(Info) << "ClearCfgInfo in";
    m_jwtToken = {};
    m_yelToken = {};
    m_reconnectJwtToken = {};
    m_confId.clear();
    m_randomJoinInfo = {};
    m_confctrlServerParam = {};
}

// ---- Whether it may help ----

bool OfflineJoin::CheckNeedOfflineJoin(uint32_t errCode) const {
    constexpr uint32_t kServerCodes = 100000000;  // codes with which a server has refused
    constexpr uint32_t kServerCodesEnd = 200000000;
    LOG(Info) << "errCode = " << errCode
              << ", localIp = " << PublicUtil::MaskString(m_localIp, PublicUtil::MASK_AFTER_LAST_DOT);
    // Codes from 100000000 to 199999999 come from a server that was reached and said no, so going
    // round the management server would not help.
    if (errCode >= kServerCodes && errCode < kServerCodesEnd) return false;
    const auto& excluded = tables::kNoOfflineJoinAfter;
    if (std::find(std::begin(excluded), std::end(excluded), errCode) != std::end(excluded)) return false;
    // Without a local address, no offline join is tried, whatever the code.
    return !m_localIp.empty();
}

bool OfflineJoin::IsUnderWay() const {
    const Join* join = GetConfFactory()->GetJoin();
    // The second condition also holds without a Join, so callers must not conclude from true that
    // there is one.
    return (join && join->isOfflineUnderWay) || m_confMngProcessStatus == PROCESS_OFFLINE_BESIDE_AUTH;
}

bool OfflineJoin::GetIsOfflineJoinConf(const std::string& confId, const std::string& vmrConfId) const {
    LOG(Info) << "m_joinParam.confId = " << m_confId << ", confId = " << confId
              << ", vmrConfId = " << vmrConfId;
    // BeginJoin sets the step to None, so a join that has only begun does not count yet, even if
    // the ids match.
    return m_joinType != Step::None && IsRunningConf(confId, vmrConfId);
}

bool OfflineJoin::IsRunningConf(const std::string& confId, const std::string& vmrConfId) const {
    // Without the check for an empty id, a caller without a VMR id would match when no conference
    // is stored.
    return !m_confId.empty() && (m_confId == confId || m_confId == vmrConfId);
}

// ---- Starting ----

void OfflineJoin::ReportStart(Variant variant, const std::string& confId) const {
    UtEventNotify::AddUtEventStartOfflineJoin(confId, static_cast<int32_t>(variant),
                                              m_couldJoinUseOfflineJoinProcess);
    LOG(Info) << "joinParam.confId = " << confId
              << ", m_couldJoinUseOfflineJoinProcess = " << m_couldJoinUseOfflineJoinProcess;
}

/// Stores the request in the Join, which the normal join may have begun already.
void OfflineJoin::TakeRequest(const JoinConfParam& joinParam, const tagQvoConfAdvanceSet& advanceSet) {
    JoinOutcome::GetInstance().Begin();
    Join& join = Request();
    join.param = joinParam;
    COPY_FIELDS(join.advanceSet, advanceSet, isOpenCam, isOpenMic, isOpenSpk, projectionRole);
    // Otherwise the join type of `advanceSet` is not taken over.
    if (joinParam.isReconnectJoin) join.advanceSet.joinType = advanceSet.joinType;
    // Begun takes this back if the start is refused.
    join.isOfflineUnderWay = true;
    m_confId = joinParam.confId;
}

/// After a refusal, the outcome of the offline join is not awaited.
tagSDKERR OfflineJoin::Begun(tagSDKERR refusal) {
    // Zero means that the join has begun. The flag and the guest's name then stay until the join
    // is over.
    if (refusal) {
        Request().isOfflineUnderWay = false;
        GetConfFactory()->DropGuestName();
    }
    return refusal;
}

Join& OfflineJoin::Request() {
    // The factory must already hold a Join, since the pointer is not checked.
    return *GetConfFactory()->GetJoin();
}

void OfflineJoin::BeginJoin(Variant variant, const JoinConfParam& joinParam,
                            const tagQvoConfAdvanceSet& advanceSet) {
    ReportStart(variant, joinParam.confId);
    TakeRequest(joinParam, advanceSet);
    m_joinConfType = variant;
    // The step, the reconnection mark, the request id and the timer may be left from an earlier
    // attempt, and would otherwise be taken for those of this one.
    m_joinType = Step::None;
    m_isReconnect = false;
    m_wssRequestId.clear();
    m_reconnectWsStatusTimer.Stop();
}

tagSDKERR OfflineJoin::StartNormalOfflineJoin(const JoinConfParam& joinParam,
                                              const tagQvoConfAdvanceSet& advanceSet) {
    // A reconnection does not pass through BeginJoin, which would erase the step and the id by
    // which the running conference is recognised.
    if (joinParam.isReconnectJoin) {
        ReportStart(Variant::Normal, joinParam.confId);
        // The conference was not joined offline. Begun is not called, so the Join and the guest's
        // name stay untouched for the caller.
        if (!GetIsOfflineJoinConf(joinParam.confId, joinParam.vmrConfId)) return 1;
        return Begun(DealConfReconnect(joinParam, advanceSet));
    }
    BeginJoin(Variant::Normal, joinParam, advanceSet);
    // If the servers have already been found fit for an offline join, it starts at once. Otherwise
    // they are detected first.
    return Begun(m_couldJoinUseOfflineJoinProcess ? StartOfflineJoinProc(Variant::Normal)
                                                  : DetectServers(ConfMngDetectReq::Join));
}

tagSDKERR OfflineJoin::StartAnnoymousOfflineJoin(const JoinConfParam& joinParam,
                                                 const tagQvoConfAdvanceSet& advanceSet) {
    // Checked before BeginJoin, so a call without an id leaves an earlier join as it was.
    if (joinParam.confId.empty()) return SDKERR_MISSING_PARAMETERS;
    BeginJoin(Variant::Anonymous, joinParam, advanceSet);
    return Begun(DetectServers(ConfMngDetectReq::Join));
}

tagSDKERR OfflineJoin::StartLinkOfflineJoin(const tagQvoLinkJoinConfInfo& param) {
    JoinConfParam joinParam;
    joinParam.confId = param.confId;
    joinParam.random = param.random;
    tagQvoConfAdvanceSet advanceSet{};
    COPY_FIELDS(advanceSet, param, isOpenCam, isOpenMic, isOpenSpk);
    BeginJoin(Variant::Link, joinParam, advanceSet);
    m_linkSiteHost = HostOf(param.siteUrl);
    // Begun drops this name again if the start is refused.
    GetConfFactory()->TakeGuestName(param.nickName);

    // Success means here only that the join is under way, as the steps below are not taken in this
    // call.
    if (IsLinkServerProbed()) return SDKERR_SUCCESS;
    SetLinkServerInfo();
    return Begun(StartOfflineJoinProc(Variant::Link));
}

tagSDKERR OfflineJoin::StartRandomOfflineJoin(const LinkRandomJoinInfo& info) {
    JoinConfParam joinParam;
    joinParam.confId = info.confId;
    // The empty set leaves the devices and the projection role at zero.
    BeginJoin(Variant::Random, joinParam, {});
    m_randomJoinInfo = info;
    return Begun(DetectServers(ConfMngDetectReq::Join));
}

// ---- The management server has been out of reach ----

void OfflineJoin::HandleConfMgrFaultTimerTimeOut() {
    LOG(Info) << "HandleConfMgrFaultTimerTimeOut. status: " << m_confMngProcessStatus
              << ", detectResult: " << m_confMngDetectOk;
    // Forgets the result of the detection, so the next normal offline join detects the servers
    // again instead of starting at once.
    m_couldJoinUseOfflineJoinProcess = false;
    m_confMngProcessStatus = PROCESS_IDLE;
    m_confMngDetectOk = false;
}
