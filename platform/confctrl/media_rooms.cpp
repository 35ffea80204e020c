// What it takes to join media rooms and the data conference.

#include "confctrl/media_rooms.h"

#include "confctrl/languages.h"
#include "media/servers.h"
#include "oko_confctrl/conf_operations.h"

namespace confctrl {

namespace {

using media::kRelayPort;

constexpr char kAppId[] = "qvo-media";

}  // namespace

void PutRoom(tagCONFCTRL_S_RTC_JOIN_INFO& info, const Member& member, const std::string& roomId,
             bool isSecondServer) {
    const media::Server& server = media::kServers[isSecondServer];
    const media::Server& backup = media::kServers[!isSecondServer];
    Put(info.joinText1, sim::MediaSignature(member));
    Put(info.signature, sim::MediaSignature(member));
    Put(info.joinText2, kAppId);
    Put(info.roomId, roomId);
    Put(info.joinText3, member.record.rtcUserId);
    Put(info.joinNumber, std::to_string(member.userNo));
    Put(info.appId, kAppId);
    Put(info.mrcDomain, server.relay);
    Put(info.mrcExternalIp, server.externalIp);
    Put(info.mrcInternalIp, server.internalIp);
    Put(info.mrcIp, server.externalIp);
    info.mrcPort = kRelayPort;
    Put(info.backupMrcIp, backup.externalIp);
    Put(info.backupMrcDomain, backup.relay);
    Put(info.backupMrcExternalIp, backup.externalIp);
    Put(info.backupMrcInternalIp, backup.internalIp);
}

void PutMainRoom(tagCONFCTRL_S_NMX_JOIN_INFO& info, const Member& member, bool isSecondServer) {
    const Meeting& conf = *member.meeting;
    PutRoom(info, member, conf.roomId, isSecondServer);
    Put(info.subject, conf.info.subject);
    info.mediaType = conf.status.mediaType;
    Put(info.confId, conf.info.id);
    if (!conf.info.isWebinar) Put(info.vmrConferenceId, conf.info.id);
    Put(info.mediaNodeName, "node1");
    Put(info.mediaNodeRegion, "region1");
    info.enableE2EE = conf.info.isEncrypted;
}

void OrderRejoin(Member& member, uint32_t rejoinKind) {
    tagCONFCTRL_S_NMX_MEDIA_REJOIN order{};
    Put(order.confId, member.meeting->info.id);
    order.rejoinKind = rejoinKind;
    PutMainRoom(order.mediaParams, member, true);
    order.dataConfParams = DataConfParams(member);
    Tell<CONFCTRL_E_EVT_NMX_MEDIA_REJOIN>(member, order);
}

tagCONFCTRL_S_DATACONF_PARAMS DataConfParams(const Member& member) {
    const Meeting& conf = *member.meeting;
    tagCONFCTRL_S_DATACONF_PARAMS params{};
    Put(params.confId, conf.info.id);
    Put(params.confText2, std::to_string(member.userNo % 100000000));
    Put(params.userid, std::to_string(member.userNo % 1000000));
    Put(params.confText7, member.record.number);
    Put(params.confText8, member.record.number);
    Put(params.confText10, sim::MediaSignature(member));
    Put(params.msAddress, "data.qvo.example");
    Put(params.server_address, "192.0.2.41");
    Put(params.sbcdomian, "sbc.qvo.example");
    Put(params.sbcAddress, "192.0.2.42");
    Put(params.dataCodecVer, "3.0");
    for (const auto port :
         {&tagCONFCTRL_S_DATACONF_PARAMS::server_port_1, &tagCONFCTRL_S_DATACONF_PARAMS::server_port_2,
          &tagCONFCTRL_S_DATACONF_PARAMS::server_udp_port, &tagCONFCTRL_S_DATACONF_PARAMS::server_tcp_port,
          &tagCONFCTRL_S_DATACONF_PARAMS::sbc_port_1, &tagCONFCTRL_S_DATACONF_PARAMS::sbc_port_2,
          &tagCONFCTRL_S_DATACONF_PARAMS::sbc_udp_port, &tagCONFCTRL_S_DATACONF_PARAMS::sbc_tcp_port}) {
        Put(params.*port, std::to_string(kRelayPort));
    }
    if (conf.info.hasSecondNetwork) {
        params.enableAdn = 1;
        Put(params.adnDomain, "data.fast.qvo.example");
        for (const auto port :
             {&tagCONFCTRL_S_DATACONF_PARAMS::adn_port_1, &tagCONFCTRL_S_DATACONF_PARAMS::adn_udp_port,
              &tagCONFCTRL_S_DATACONF_PARAMS::adn_tcp_port}) {
            Put(params.*port, std::to_string(kRelayPort + 1));
        }
    }
    return params;
}

}  // namespace confctrl

using namespace confctrl;

/// Works once in each conference, because there are no further servers after the second ones.
int oko_confctrl_Apply_Refresh_Nmx(uint32_t confHandle, int32_t errorCode) {
    return Request("Apply_Refresh_Nmx", confHandle, errorCode)
        .AnswerWith<CONFCTRL_E_EVT_APP_REFRESH_NMX_RESULT>([=](Scene& at, auto& answer) {
            answer.sdkErrorCode = static_cast<uint32_t>(errorCode);
            if (std::exchange(at.me.hasBackupServers, true)) {
                answer.result = sim::kNoSuchEntry;
                Put(answer.returnDesc, "no more media servers");
            } else {
                PutMainRoom(answer.joinInfo, at.me, true);
            }
            return 0u;
        });
}

/// For joining rooms again. For the main room, the servers tell the client to rejoin. For a room of
/// interpretation, they answer with the room.
int oko_confctrl_refresh_rtc_signature(uint32_t confHandle, uint32_t kind, uint32_t channel) {
    constexpr uint32_t kRejoin = 0;
    constexpr uint32_t kOriginalSound = 1;  // it comes with the main room
    return Request("refresh_rtc_signature", confHandle, kind, channel)
        .Send([=](Scene* at, const Request::Outcome& outcome) {
            if (!at) return outcome.Give<CONFCTRL_E_EVT_REFRESH_RTC_SIGNATURE_RESULT>(kind);
            if (kind == kRejoin && channel == kOriginalSound) return OrderRejoin(at->me, kMediaRoom);
            outcome.Give<CONFCTRL_E_EVT_REFRESH_RTC_SIGNATURE_RESULT>(LanguageRoom(at->me, channel), kind);
        });
}

int oko_confctrl_get_data_conf_param(uint32_t confHandle, const void*) {
    return Request("get_data_conf_param", confHandle)
        .AnswerWith<CONFCTRL_E_EVT_DATACONF_PARAMS_RESULT>([](Scene& at, auto& params) {
            params = DataConfParams(at.me);
            return 0u;
        });
}

int oko_confctrl_report_start_share_failed(uint32_t confHandle) {
    return Request("report_start_share_failed", confHandle).Accept();
}

/// The user has joined the media room again.
int oko_confctrl_report_join_nmxmedia(uint32_t confHandle,
                                      const tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM& param) {
    return Request("report_join_nmxmedia", confHandle, param)
        .Do([=](Scene& at) {
            at.me.record.isMute = param.is_mute;
            at.me.record.cameraState = static_cast<int32_t>(param.camera_state);
            at.world.Touch(at.me);
        })
        .Accept();
}
