/*
 * Fills the start parameters of a service link from an address, a token and the user agent of the
 * conference.
 */
#include "assistant/ServiceLink.h"

#include "people/ConfInfoRecord.h"
#include "util/Copy.h"

WipedRecord<tagCONFCTRL_S_START_WSS_PARAM> LinkToService(const std::string& host, uint16_t port,
                                                         const SecretText& token,
                                                         const ConfInfoRecord& conf) {
    constexpr uint16_t kUsualPort = 443;
    WipedRecord<tagCONFCTRL_S_START_WSS_PARAM> link;
    COPY_FIELDS(*link, conf.m_selfInfo, userAgent);
    tagCONFCTRL_S_SERVER_INFO& server = link->serverParam.confMngServer;
    CopyText(server.server_addr, host);
    CopyText(server.domain, host);
    // Port 0 becomes 443, while a port such as 8443 stays as it is.
    server.server_port = port != 0 ? port : kUsualPort;
    // The record gets its own copy of the token to hand over; the caller's token is const here.
    link->accessToken = token.ToGiveAway();
    return link;
}
