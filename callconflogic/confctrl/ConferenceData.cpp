// The data conference that belongs to the conference. The server sends its parameters after the join, and
// again when the network of the media has changed.

#include <algorithm>

#include "confctrl/ConferenceBase.h"
#include "dataconf/DataConfInfo.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/MediaTransMode.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/join_payloads.h"
#include "people/ConfOwner.h"
#include "people/CurrentStay.h"
#include "qvo/capi/client_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/private_manager.h"
#include "sharing/AuxDataConfMang.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

// An accepted request that gets no answer within this time is sent again. A refused one waits for
// PauseBeforeRetry() instead.
constexpr uint32_t kAnswerLimit = 30000;  // milliseconds
// The only version that counts as old. SetCodec() takes each other non-empty name for the newer
// codec.
constexpr std::string_view kOldCodec = "1.0";

/// Whether this platform uses the newer codec, if the server names none.
bool HasNewCodec() {
    // The option bits depend on this list too, even when the server has named a codec.
    constexpr int32_t kDesktopPlatforms[] = {0, 1, 9, 10};
    return std::ranges::count(kDesktopPlatforms, PublicUtil::GetPlatformType()) > 0;
}

// With the newer codec both bits are set, 0x800000 | 0x80 = 0x800080; otherwise the result is
// 0x800000.
uint32_t OptionFor(bool isNewCodec) {
    constexpr uint32_t kExtended = 0x800000;
    constexpr uint32_t kScreenShareExtended = 0x80;
    return isNewCodec ? kExtended | kScreenShareExtended : kExtended;
}

/// Fills in the codec. If the server or the platform names one, the bit rates are filled in as well.
template <class Record>
void SetCodec(Record& record, std::string_view codec, const ConfEngine& engine, bool isVideoConf) {
    constexpr uint32_t kNewCodec = 5;
    constexpr uint32_t kDecoder = 30;
    // A codec named by the server wins over the platform: "1.0" gives 0 and "2.0" gives 5 on each
    // platform. Only an empty name leaves the choice to HasNewCodec().
    record.dataCodecVer = (codec.empty() ? HasNewCodec() : codec != kOldCodec) ? kNewCodec : 0;
    // The decoder and bit rate fields are not touched here, so they keep what the caller's record
    // already held.
    if (codec.empty() && !HasNewCodec()) return;
    record.ulDecodeVerType = kDecoder;
    record.ulMaxDecodeBitRate = record.ulMaxEncodeBitRate = engine.dataBandwidth(isVideoConf);
}

// The address is taken as an array, not a pointer, so that N is the real size of the buffer that
// the helper works on. Without a relay address the buffer stays as the server sent it.
template <size_t N>
void ChooseByMediaRelay(char (&addresses)[N], const std::string& mrcIp) {
    if (mrcIp.empty()) return;
    commonutil::CommonUtilPrivateManager::getInst().CheckSbcAddressByMrcIp(addresses, mrcIp.c_str(), N);
    LOG(Info) << "choose sbc addr by mrc ip: " << addresses << ", mrcIp: " << mrcIp;
}

// The rule depends on how the answer came about. With netSwitchType 0, the server's flag and the
// local CMS setting must both agree. After a switch to the internet only the result of the
// negotiation counts, and enableAdn is ignored. Any other switch gives false, which leads
// ChooseServer() to the SBC address.
bool UsesAdn(const tagCONFCTRL_S_DATACONF_PARAMS& params, const ConfInfoRecord& conf,
             uint32_t netSwitchType) {
    constexpr uint32_t kToInternet = 2;
    if (!params.adnDomain[0]) return false;
    if (netSwitchType == 0) return params.enableAdn && NMXAdaptor::GetCMSEnableAdn();
    return netSwitchType == kToInternet && conf.m_mrcNegoInfo.isSupportAdn;
}

/// Chooses the server for the network in use, with its ports, in place of the one that was named first.
void ChooseServer(tagCONFCTRL_S_DATACONF_PARAMS& params, const ConfInfoRecord& conf, uint32_t netSwitchType) {
    // This choice lasts only if netSwitchType is 0 and ADN is not used. In the other cases the
    // address is overwritten below.
    ChooseByMediaRelay(params.server_address, conf.m_mrcIp);
    const bool isAdnFinal = UsesAdn(params, conf, netSwitchType);
    if (isAdnFinal) {
        // ServerDomain() later compares these two fields to find out that the address is a domain
        // already, so they have to stay equal. server_port_2 keeps the value that the server sent.
        CopyText(params.server_address, params.adnDomain);
        CopyText(params.server_port_1, params.adn_port_1);
        CopyText(params.server_udp_port, params.adn_udp_port);
        CopyText(params.server_tcp_port, params.adn_tcp_port);
    } else if (netSwitchType != 0) {
        // The SBC address has to be chosen before it is copied; otherwise server_address would get
        // the text from before the choice.
        ChooseByMediaRelay(params.sbcAddress, conf.m_mrcIp);
        CopyText(params.server_address, params.sbcAddress);
        CopyText(params.server_port_1, params.sbc_port_1);
        CopyText(params.server_port_2, params.sbc_port_2);
        CopyText(params.server_udp_port, params.sbc_udp_port);
        CopyText(params.server_tcp_port, params.sbc_tcp_port);
    }
    LOG(Info) << "isAdnFinal = " << isAdnFinal << ", bigParam.enableAdn = " << params.enableAdn
              << ", NMXAdaptor::GetCMSEnableAdn() = " << NMXAdaptor::GetCMSEnableAdn()
              << ", notifyParam.sbcAddress = " << params.server_address
              << ", bigParam.adnDomain = " << params.adnDomain
              << ", bigParam.server_udp_port = " << params.server_udp_port
              << ", bigParam.server_tcp_port = " << params.server_tcp_port;
}

/// The domain of the server. Empty if the server's address is a domain already.
const char* ServerDomain(const tagCONFCTRL_S_DATACONF_PARAMS& params) {
    // The result points into params or to a literal, so it must be copied while params still
    // exists.
    return std::string_view(params.server_address) == params.adnDomain ? "" : params.sbcdomian;
}

}  // namespace

// ---- Asking for the parameters ----

void ConferenceBase::GetDataConfParam() {
    auto& share = AuxDataConfMang::GetInstance();
    // A result other than 0 means that the request was refused, and no answer is to be waited for.
    const tagSDKERR refusal = share->GetDataConfParam(m_confInfo.confHandle);
    // In this mode neither the retry timer nor the limit for a waiting share is started.
    if (share.IsAuxShareMode()) return;
    auto& dataConf = DataLogicManager::GetInstance();
    // One timer serves both cases. After a refusal it sets the pause before the next request;
    // after an accepted request it guards against an answer that never comes. Either way it ends
    // in RetryDataConfParam(), which calls this method again.
    m_bigParamTimer.Start(refusal ? dataConf.PauseBeforeRetry() : kAnswerLimit);
    dataConf.LimitWaitingShare();
}

void ConferenceBase::RetryDataConfParam() {
    LOG(Info) << "HandleBigParamRetryNotify";
    if (IsPausedForAudience()) {
        LOG(Info) << "conf is pause, not need to get data conf param";
        // Nothing is lost by not asking: when the pause ends, FollowPause() requests the
        // parameters, unless the engine is collaborating.
        return;
    }
    if (DataLogicManager::GetInstance().IsInDataConf()) return;  // an earlier answer has come
    GetDataConfParam();
}

// Both conditions are needed, because panelists keep their data conference during a pause. The
// role comes from confStatus, which SwitchRoleEnd() updates before it calls FollowPause().
bool ConferenceBase::IsPausedForAudience() const {
    return m_confInfo.confStatus.isPaused && m_confInfo.confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
}

void ConferenceBase::HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* bigParam,
                                          uint32_t netSwitchType) {
    LOG(Info) << " HandleBigParamNotify";
    // The answer ends the wait, whatever it says. If the timer ran on, it could send a second
    // request; the failure branch below starts it anew with its own pause.
    m_bigParamTimer.Stop();
    // The answer may belong to a request sent before the pause began. It is dropped completely: no
    // join, no retry and no notice to the application.
    if (IsPausedForAudience()) return LOG(Info) << "conf is pause, no data conf for the audience";
    // Zeroed, because after a failure it goes to the application as it is, next to the result.
    QVOSDK::tagJoinShareConfParamInfo shareParam{};
    // A result of 0 without parameters is handled like a failure and leads to a retry.
    if (result == 0 && bigParam) {
        // Changes bigParam in place, so it must come before the next two calls. Both read the
        // address and ports from it, and so the application and the library's own data conference
        // get the same server.
        if (IsNmx()) ChooseServer(*bigParam, m_confInfo, netSwitchType);
        shareParam = ShareConfParam(*bigParam);
        MoveDataConf(*bigParam);
        UtEventNotify::AddUtEventGetConfBigParam(m_confInfo.confStatus.confId, 0, 1, shareParam.sbcAddress,
                                                 shareParam.msAddress, shareParam.firewallMode);
    } else {
        // The pause is in milliseconds and is logged in whole seconds, so 5000 appears as 5s.
        const uint32_t pause = DataLogicManager::GetInstance().PauseBeforeRetry();
        LOG(Error) << "retry after " << pause / 1000 << "s";
        m_bigParamTimer.Start(pause);
    }
    CallbackToQvosdkHelper::OnJoinShareConfParamNotify(&shareParam);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY>(result, 0, &shareParam);
}

/// For applications that join the data conference by themselves.
QVOSDK::tagJoinShareConfParamInfo ConferenceBase::ShareConfParam(
    const tagCONFCTRL_S_DATACONF_PARAMS& bigParam) const {
    constexpr uint32_t kDetected = 2;
    // Zeroed, so that on the other engine the backup address, the ports and the transport mode
    // below stay empty.
    QVOSDK::tagJoinShareConfParamInfo param{};
    param.callId = m_confInfo.callId;
    CopyText(param.shareText1, bigParam.confId);
    CopyText(param.shareText2, bigParam.confText2);
    CopyText(param.shareText3, bigParam.confText3);
    CopyText(param.shareText4, bigParam.confText4);
    CopyText(param.shareText5, bigParam.confText5);
    CopyText(param.shareText6, bigParam.userid);
    CopyText(param.shareText7, bigParam.confText7);
    CopyText(param.shareText8, bigParam.confText8);
    CopyText(param.selfNumber, GetLoginInfo().selfBindNumber);
    // From here on the numbers are shifted by one: shareText9 takes confText10, and shareText11
    // takes confText12.
    CopyText(param.shareText9, bigParam.confText10);
    CopyText(param.shareText10, bigParam.confText11);
    CopyText(param.shareText11, bigParam.confText12);
    param.shareValue1 = bigParam.siteTypeChar;
    param.shareValue2 = bigParam.cascadeIdHigh;
    param.shareValue3 = bigParam.cascadeIdLow;

    CopyText(param.stgAddress, GetLoginInfo().stgAddress);
    CopyText(param.sbcAddress, bigParam.server_address);
    CopyText(param.msAddress, bigParam.msAddress);
    param.firewallMode = kDetected;
    const std::string_view codec = bigParam.dataCodecVer;
    SetCodec(param, codec, m_engine, IsVideoConf());
    // Here the extra bit needs a codec named by the server. On a platform with the newer codec an
    // empty name gives 0x800000, while StartJoinData() gives 0x800080 for it.
    param.option = OptionFor(HasNewCodec() && !codec.empty() && codec != kOldCodec);

    if (IsNmx()) {
        CopyText(param.backupAddress, ServerDomain(bigParam));
        CopyText(param.ports[0], bigParam.server_port_1);
        CopyText(param.ports[1], bigParam.server_port_2);
        CopyText(param.ports[2], bigParam.server_udp_port);
        CopyText(param.ports[3], bigParam.server_tcp_port);
        param.mediaTransMode = MediaTransMode::Get();
    }
    return param;
}

// ---- Joining ----

/// Leaves the data conference that still runs, and joins the new one. The user's share goes on there.
void ConferenceBase::MoveDataConf(const tagCONFCTRL_S_DATACONF_PARAMS& bigParam) {
    auto& dataConf = DataLogicManager::GetInstance();
    // Type and direction of the share are read first, since DropConf() below ends the conference
    // that they describe.
    const uint32_t shareType = dataConf.GetCurrentShareType();
    const bool isSelfSharing = dataConf.IsSendSharing();
    // Before the first list the user's permission is not known here, and the servers decide.
    const bool maySend = !m_confInfo.m_hasRecvPartInfo || CallbackToQvosdkHelper::GetShareEnableNmx();
    if (!maySend) CurrentRejoin().ReStartShareAfterReconnect();  // reports that the share cannot go on
    if (!maySend) dataConf.GiveUpShare();
    // With type 0 there is nothing to drop, and the application hears neither of the two notices.
    // This is the usual path for the first answer after the join.
    if (shareType != 0) {
        LOG(Info) << m_engine.name << " meditation start,current currentType" << shareType;
        dataConf.DropConf();
        CallbackToQvosdkHelper::OnDataConfLeaveNotify();
    }
    StartJoinData(bigParam);
    // The application hears of the new join only if the user was the one sharing and may still
    // send. A user who only watched gets the notice of leaving above, but not this one.
    if (shareType != 0 && isSelfSharing && maySend) {
        LOG(Info) << m_engine.name << " meditation restart share";
        CallbackToQvosdkHelper::OnDataConfJoinNotify();
    }
    // While userNo is 0 the session is not known yet, so it is not handed over here.
    if (m_auxDataConfInfo.userNo) dataConf.SetConfInitSession(m_auxDataConfInfo);
}

void ConferenceBase::StartJoinData(const tagCONFCTRL_S_DATACONF_PARAMS& bigParam) {
    const LoginInfo& login = GetLoginInfo();

    DataConfInfo info;
    info.confCtrlHandle = m_confInfo.callId;
    COPY_FIELDS(info, bigParam, confId, confText2, confText3, confText4, confText5, userid, confText7,
                confText8, confText10, confText11, confText12, cascadeIdHigh, cascadeIdLow);
    info.selfBindNumber = login.selfBindNumber;
    // A value of 0 leaves the default of DataConfInfo in place.
    if (bigParam.siteTypeChar) info.siteTypeChar = static_cast<char>(bigParam.siteTypeChar);
    info.userInfoXml = "<UserInfo><UserType>2</UserType></UserInfo>";
    info.confServerType = m_engine.serverType;
    // Must be set before SetCodec() below, which derives the bit rates from it.
    info.isVideoConf = IsVideoConf();

    info.stgAddress = login.stgAddress;
    // On the NMX engine this is the server that ChooseServer() has picked, no longer necessarily
    // the one named first.
    info.sbcAddress = info.sbcAddressList = bigParam.server_address;
    info.sbcdomian = ServerDomain(bigParam);
    info.serverIP = bigParam.msAddress;

    const std::string_view codec = bigParam.dataCodecVer;
    SetCodec(info, codec, m_engine, info.isVideoConf);
    // An empty codec name differs from "1.0", so here the platform alone decides about the extra
    // bit.
    info.option = OptionFor(HasNewCodec() && codec != kOldCodec);

    info.logPath = path::Join(commonutil::LogBusiness::GetLogPath(), "dataconf");
    info.shareProgrameType = login.corpResource.shareProgrameType;
    info.limitThreadSwitch = login.corpResource.dataConfFlag2;
    // The numbered login parameters get their meaning only through these assignments: 5 turns off
    // D3D9 rendering and 6 the higher frame rate. Numbers 1 and 2 are used further down, on the
    // other engine only.
    info.dataConfParam4 = login.param->dataConfParam4;
    info.dataConfParam3 = login.param->dataConfParam3;
    info.disable_D3D9_render = login.param->dataConfParam5;
    info.disable_increase_share_frame_rate = login.param->dataConfParam6;

    // The limits for bandwidth detection come from the application's settings on the NMX engine,
    // and from the login on the other one. Ports are passed on for NMX only.
    if (IsNmx()) {
        const tagQvoConfExtendConfig& config = GetSettings().extendConfig;
        info.ulEnableDetectHigh = config.enableDetectMaxBWE;
        info.ulDetectHighEncodeBitRate = config.maxBitrateValue;
        info.boolShowAnnotatorName = Cfg(CFG_SHOW_ANNOTATOR_NAME);
        info.boolAnnotatorDynamicBackground = ConfOwner::Get().GetMeetingConfigParams();
        info.netConnectType = GetSettings().netConnectType;
        info.collaborateShare = m_engine.isCollaborating();
        COPY_FIELDS(info, bigParam, server_port_1, server_port_2, server_udp_port, server_tcp_port);
    } else {
        info.ulEnableDetectHigh = login.param->dataConfParam1;
        info.ulDetectHighEncodeBitRate = login.param->dataConfParam2;
    }
    // Stands after both branches because each sets the encoding rate; decoding gets the same
    // limit.
    info.ulDetectHighDecodeBitRate = info.ulDetectHighEncodeBitRate;

    LOG(Info) << "ulDecodeVerType: " << info.ulDecodeVerType
              << ", ulMaxDecodeBitRate: " << info.ulMaxDecodeBitRate
              << ", ulMaxEncodeBitRate: " << info.ulMaxEncodeBitRate
              << ", dataCodecVer: " << info.dataCodecVer << ", option: " << info.option
              << ", sbcAddress: " << info.sbcAddress << ", serverIP: " << info.serverIP
              << ", sbcdomian: " << info.sbcdomian << ", stgAddress: " << info.stgAddress
              << ", boolShowAnnotatorName: " << info.boolShowAnnotatorName
              << ", ulEnableDetectHigh: " << info.ulEnableDetectHigh
              << " ,ulDetectHighEncodeBitRate: " << info.ulDetectHighEncodeBitRate
              << ", boolAnnotatorDynamicBackground: " << info.boolAnnotatorDynamicBackground;
    DataLogicManager::GetInstance().JoinConf(info);
}
