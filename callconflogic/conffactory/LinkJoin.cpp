// Joins through a link. The link contains a random number, or a password value for which the servers give a
// random number.

#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/SipRegister.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/server_operations.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

using qvoconflogic::CallbackToQvosdkHelper;

// Success only means that the login was asked for. OnGetLinkConfRandomInfoNotify comes here if
// linkJoinRoute is 0, and otherwise calls JoinConfByLink.
int AnonymousJoinConf::LoginLinkConf(const tagQvoLinkConfInfo& info) {
    GetAnonymousLinkInfoToLocal(info);
    AskLogin(LOGIC_EVENT_LINK_JOIN, info);
    AwaitLogin(info.confId);
    return SDKERR_SUCCESS;
}

int AnonymousJoinConf::JoinConfByLink(const tagQvoLinkConfInfo& info) {
    GetAnonymousLinkInfoToLocal(info);
    // With recallIntent, the join takes the same way as LoginLinkConf, and neither the offline
    // join nor the direct request below is tried.
    if (SipRegister::GetInstance().GetSiteList().recallIntent) {
        AskLogin(LOGIC_EVENT_LINK_JOIN, info);
        AwaitLogin(info.confId);
        return SDKERR_SUCCESS;
    }
    // Reads m_request, so GetAnonymousLinkInfoToLocal has to run first.
    SetServerParams(*m_request);
    if (info.isOfflineJoin) {
        WipedRecord<tagQvoLinkJoinConfInfo> joinInfo;
        COPY_FIELDS(*joinInfo, info, siteUrl, random, isOpenCam, isOpenMic, isOpenSpk, nickName, confIdPrefix,
                    isOfflineJoin, confId);
        return static_cast<int>(OfflineJoin::GetInstance().StartLinkOfflineJoin(*joinInfo));
    }
    m_clientType = ClientTypeText(info.clientType);
    m_isVerifyCodeRoute = false;
    return RequestAnonymousConfInfo("", GetUuidByKey(), 0);
}

/// If the link names a server, that one is used.
void AnonymousJoinConf::GetAnonymousLinkInfoToLocal(const tagQvoLinkConfInfo& link) {
    std::string host, path;
    int32_t port = 0;
    PublicUtil::GetAnonymousLinkInfo(link.siteUrl, host, path, port);
    m_searches.BeginJoin();
    m_phoneNumber.clear();
    m_autoRegMode = 0;
    m_random = SecretText(copying::TextOf(link.random));
    // Emptied before copying, so that fields the link does not supply keep nothing from an earlier
    // join.
    m_request = {};
    // The serverUrl copied here is only a fallback: a host found in siteUrl replaces it below.
    COPY_FIELDS(*m_request, link, confId, serverUrl, serverPort, proxyAccount, proxyPassword, proxyServerUrl,
                proxyServerPort, nickName, localIp, isOpenCam, isOpenMic, isOpenSpk, clientType, isZimtel);
    if (!host.empty()) CopyText(m_request->serverUrl, host);
}

// ---- A link with a password value ----

int AnonymousJoinConf::JoinConfByLinkWithPasswordValue(const tagQvoRandomConfInfo& info) {
    // The password value, the nickname and the proxy's account and password are left out of the
    // log, and must stay out.
    LOG(Info) << "serverUrl: " << info.serverUrl << ", serverPort: " << info.serverPort
              << ", clientType: " << info.clientType << ", proxyServerUrl: " << info.proxyServerUrl
              << ", proxyServerPort: " << info.proxyServerPort << ", isOpenCam: " << info.isOpenCam
              << ", isOpenMic: " << info.isOpenMic << ", isOpenSpk: " << info.isOpenSpk
              << ", hasLogined: " << info.hasLogined << ", linkJoinRoute: " << info.linkJoinRoute
              << ", confId: " << info.confId;
    m_clientType = ClientTypeText(info.clientType);
    WipedRecord<tagQvoAnonymousConfInfo> servers;
    COPY_FIELDS(*servers, info, serverUrl, serverPort, proxyServerUrl, proxyServerPort, proxyAccount,
                proxyPassword);
    SetServerParams(*servers);
    // Has to be stored before the offline join is started, because StartRandomOfflineJoin reads
    // it. The answer handler later builds the link from it.
    m_randomLinkRequest = WipedRecord(info);

    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::Link;
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    // The order matters, since the last operand starts the offline join. It is reached only with
    // guaranteed addresses and while the detection has not succeeded. The request below is sent in
    // either case, so both may run side by side.
    const bool isOfflineJoinBegun = HasGuaranteedAddresses() && !offlineJoin.GetConfMngDetectOk() &&
                                    StartRandomOfflineJoin() == SDKERR_SUCCESS;

    WipedRecord<tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM> request;
    COPY_FIELDS(*request, info, confId, passwordValue, hasLogined);
    // The request is captured by value, because LateAnswers may send it after this method has
    // returned, or send it again.
    const int result = LateAnswers::GetInstance().Ask(
        Join::Wait::LinkRandom, [request] { return oko_confctrl_get_link_conf_random(*request); },
        info.confId);
    if (result && isOfflineJoinBegun) {  // the offline join goes on, and reports for both
        offlineJoin.SetLastErrorCode(static_cast<uint32_t>(result));
        offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
        return SDKERR_SUCCESS;
    }
    // A result of 0 also covers a request that is parked behind an earlier join's answer, so the
    // wait begins in that case too.
    if (result == SDKERR_SUCCESS) Await(Join::Wait::LinkRandom);
    return result;
}

// Called before the random number is requested, and again as a fallback when that request fails.
// Both times it needs m_randomLinkRequest, which therefore is cleared only after a successful
// answer.
int AnonymousJoinConf::StartRandomOfflineJoin() const {
    LinkRandomJoinInfo joinInfo;
    COPY_FIELDS(joinInfo, *m_randomLinkRequest, isOpenCam, isOpenMic, isOpenSpk, confId, domain);
    GetConfFactory()->TakeGuestName(m_randomLinkRequest->nickName);
    joinInfo.passwordValue = SecretText(copying::TextOf(m_randomLinkRequest->passwordValue));
    return static_cast<int>(OfflineJoin::GetInstance().StartRandomOfflineJoin(joinInfo));
}

void AnonymousJoinConf::OnGetLinkConfRandomInfoNotify(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT>(msg);
    // A message without a payload and with param1 0 becomes SDKERR_FAILED. So a result of 0
    // guarantees that `answer` is not null, and the code for the success relies on that.
    const uint32_t result = answer || msg.param1 ? msg.param1 : uint32_t{SDKERR_FAILED};
    if (!TakeAnswer(Join::Wait::LinkRandom, result ? "" : answer->confId)) return;
    if (result) {
        const char* description = answer ? answer->returnDesc : nullptr;
        // If the offline join takes over, nothing is reported here. Otherwise the join fails with
        // the server's result, not with that of the refused offline join.
        switch (HandOver(result, [this] { return StartRandomOfflineJoin(); })) {
            case Successor::OfflineJoin:
                return;
            case Successor::RefusedOfflineJoin:
                return OnLinkJoinFailed(result, "StartRandomOfflineJoin failed");
            case Successor::Nobody:
                return OnLinkJoinFailed(result,
                                        description ? description : "OnGetLinkConfRandomInfoNotify failed");
        }
    }
    WipedRecord<tagQvoLinkConfInfo> link;
    // The servers, the devices and the nickname come from the user's request; the address of the
    // link and its random number come from the answer.
    COPY_FIELDS(*link, *m_randomLinkRequest, serverUrl, serverPort, clientType, isZimtel, proxyServerUrl,
                proxyServerPort, proxyAccount, proxyPassword, localIp, isOpenCam, isOpenMic, isOpenSpk,
                nickName, confId);
    COPY_FIELDS(*link, *answer, siteUrl, random, confIdPrefix, isLiveWebinarAudience);
    // Read before the request is cleared in the next line.
    const bool isByLink = m_randomLinkRequest->linkJoinRoute != 0;
    m_randomLinkRequest = {};
    // Captures copies, since the offline join may keep it and run it after this handler has
    // returned. By then no caller is left to receive a refusal, so it is reported as a failed
    // join.
    const auto goOn = [=, this] {
        const int refusal = isByLink ? JoinConfByLink(*link) : LoginLinkConf(*link);
        if (refusal) OnLinkJoinFailed(static_cast<uint32_t>(refusal), "OnGetLinkConfRandomInfoNotify failed");
    };
    // If the offline join does not take `goOn` over, it runs here at once.
    if (!YieldToOfflineJoin(OfflineJoin::PROCESS_AUTH_DONE, goOn)) goOn();
}

void AnonymousJoinConf::OnLinkJoinFailed(uint32_t result, const char* reason) {
    // The link's own result is sent even if no join is pending; Fail then only logs a warning.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_LINK_JOIN_CONF_RESULT, static_cast<int>(result));
    JoinOutcome::GetInstance().Fail(static_cast<int>(result), reason);
}
