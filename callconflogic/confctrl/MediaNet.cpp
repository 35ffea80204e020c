/*
 * Moves the media and data of the current conference between the normal and the accelerated
 * network, and reconnects them when told to. A switch starts with a server event or with LeaveAdn.
 * Both report it to telemetry and then call SwitchMediaNetPrivate, which moves the media first and
 * the data conference after them. The data conference can only be moved or rejoined with its last
 * known parameters, so the handlers keep a copy together with the handle of its conference.
 */
#include "confctrl/MediaNet.h"

#include "confctrl/IConference.h"
#include "msgcenter/ConfOfEvent.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

namespace {

enum Network : uint32_t { kNormalNet = 1, kAdnNet = 2 };

// Called before the switch is tried, so a report does not mean that it succeeded. Any mode other
// than kAdnNet is reported with the normal (Eip) address and ports.
void ReportMediaNetSwitch(const ConfInfoRecord& info, uint32_t mode, bool isSwitchedByServer) {
    const bool isToAdn = mode == kAdnNet;
    UtEventNotify::AddUtEventSwitchMediaNet({
        .targetType = static_cast<int32_t>(mode),
        .currentAddr = info.m_mediaSrvAddr,
        .adnAddr = info.m_mediaSrvDomain,
        .isSwitchedByServer = isSwitchedByServer,
        .targetAddr = isToAdn ? info.m_mediaSrvDomain : info.m_mediaEipAddr,
        .targetUdpPort = static_cast<int32_t>(isToAdn ? info.m_mediaAdnPort : info.m_mediaEipPort),
        .targetTcpPort = static_cast<int32_t>(isToAdn ? info.m_mediaAdnTcpPort : info.m_mediaEipTcpPort),
    });
}

}  // namespace

const MsgRow<MediaNet> MediaNet::kRows[] = {
    {CONFCTRL_E_EVT_CONFCTRL_MEDIA_NET_NOTIFY, &MediaNet::HandleMediaNetNotify},
    {CONFCTRL_E_EVT_DATACONF_PARAMS_RESULT, &MediaNet::OnBigParamNotify},
    {CONFCTRL_E_EVT_NMX_MEDIA_REJOIN, &MediaNet::HandleNMXMediaReJoin},
};

MediaNet::MediaNet() : m_messages(*this, kRows, CK_MSG_MODULE_OKO, &MediaNet::IsOfThisConf) {}

bool MediaNet::IsOfThisConf(const OkoMsgData& msg) const {
    // The handle is read on each call rather than stored, so the test follows the user into
    // another conference.
    return MayBeAbout(msg, ConfOwner::Get().GetConfHandle());
}

// ---- The network of the media ----

void MediaNet::HandleMediaNetNotify(const OkoMsgData& msg) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "msgData or m_pConf is null";
        return;
    }
    const bool isAdnWanted = msg.param1 == 1;
    // The event counts from 0 and Network from 1: param1 0 gives kNormalNet, 1 gives kAdnNet, and
    // a greater value gives 0, which is neither.
    const uint32_t mode = msg.param1 <= 1 ? msg.param1 + 1 : 0;
    NMXAdaptor::SetCMSEnableAdn(isAdnWanted);
    LOG(Info) << "switch by server,mode: " << mode << " issupport: " << conf->m_mrcNegoInfo.isSupportAdn;
    ReportMediaNetSwitch(*conf, mode, true);
    if (isAdnWanted && !conf->m_mrcNegoInfo.isSupportAdn) {
        LOG(Warn) << "not support";
        return;
    }
    SwitchMediaNetPrivate(mode);
}

void MediaNet::LeaveAdn(const char* reason) {
    const ConfInfoRecord* conf = CurrentConf();
    // Media are on the accelerated network when their current address equals its domain. Otherwise
    // there is nothing to leave, and no switch is reported.
    if (!conf || !conf->m_mrcNegoInfo.isSupportAdn || conf->m_mediaSrvAddr != conf->m_mediaSrvDomain) return;
    LOG(Info) << reason;
    ReportMediaNetSwitch(*conf, kNormalNet, false);
    SwitchMediaNetPrivate(kNormalNet);
}

void MediaNet::SwitchMediaNetPrivate(uint32_t mode) {
    IConference* conf = CurrentConference();
    if (!conf || !conf->GetNMXConference()) {
        LOG(Error) << "not in conf";
        return;
    }
    if (const uint32_t result = NMXAdaptor::SwitchMediaNet(mode)) {
        LOG(Error) << "the media stay where they are, and the data conference with them: " << result;
        return;
    }
    NMXAdaptor::SetCMSEnableAdn(mode == kAdnNet);  // also for a later rejoin
    tagCONFCTRL_S_DATACONF_PARAMS& params = m_dataConfParams;
    // The string_view makes this a comparison of the texts, not of their addresses.
    const bool isDataOnAdn = std::string_view(params.server_address) == params.adnDomain;
    LOG(Info) << "original sbc addr: " << params.sbcAddress << " ,current sbc Addr: " << params.server_address
              << " ,sbc domain: " << params.adnDomain << " ,mode:" << mode;
    // After a change of conference, the kept parameters still describe the previous one. Its data
    // conference must not be moved, so then only the media switch.
    if (m_dataConfParamsHandle != ConfOwner::Get().GetConfHandle()) {
        LOG(Info) << "the data conference is not known yet";
    } else if ((mode == kNormalNet && isDataOnAdn) || (mode == kAdnNet && !isDataOnAdn)) {
        AuxDataConfMang::GetInstance()->SwitchMediaNet(&params, mode);
    } else {
        LOG(Info) << "is already in this mode, no needswitch";
    }
}

// ---- The server of the data conference ----

void MediaNet::OnBigParamNotify(const OkoMsgData& msg) {
    AuxDataConfMang::GetInstance().OnBigParamNotify(msg);
    const auto* params = Payload<tagCONFCTRL_S_DATACONF_PARAMS>(msg);
    // A notice with a nonzero param2 or without a payload leaves the earlier parameters in place.
    if (msg.param2 == 0 && params) Keep(*params);
}

void MediaNet::Keep(const tagCONFCTRL_S_DATACONF_PARAMS& params) {
    m_dataConfParams = params;
    m_dataConfParamsHandle = ConfOwner::Get().GetConfHandle();
}

void MediaNet::RejoinDataConf() {
    if (CurrentConf()) {
        AuxDataConfMang::GetInstance()->ReJoinDataConf(0, &m_dataConfParams);
    } else {
        LOG(Error) << "conf not exist";
    }
}

void MediaNet::HandleNMXMediaReJoin(const OkoMsgData& msg) {
    enum Kind : uint32_t { kMedia = 1, kData = 2, kMediaAndData = 3 };
    auto* rejoin = Payload<tagCONFCTRL_S_NMX_MEDIA_REJOIN>(msg);
    if (!rejoin) return;
    const uint32_t kind = rejoin->rejoinKind;
    LOG(Info) << "nmx media rejoin: " << kind;
    // Kind 3 takes both branches: the media leave their room first, then the data conference is
    // rejoined.
    if (kind == kMedia || kind == kMediaAndData) CurrentRejoin().NMXMediaLeaveRoom(rejoin->mediaParams);
    if (kind == kData || kind == kMediaAndData) {
        AuxDataConfMang::GetInstance()->ReJoinDataConf(0, &rejoin->dataConfParams);
        // From now on, a network switch or RejoinDataConf uses these parameters instead of the
        // earlier ones.
        Keep(rejoin->dataConfParams);
    }
}
