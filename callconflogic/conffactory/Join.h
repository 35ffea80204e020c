#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "conffactory/ConfConnectTimerOutManager.h"
#include "conffactory/ConfCreater.h"
#include "conffactory/JoinConfParam.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_CONF_AUTHINFO;

/// One join, from the request until its outcome. It finds out which servers host the conference, and waits
/// until they can be reached. Then ConfJoin carries the join out, and this object waits for the outcome.
/// Answers that never come have a time limit. A creation is a join that creates its conference first.
///
/// JoinOutcome makes and drops this object. It may be dropped inside its own methods: call Close, then
/// Retire. Logic thread only.
class Join {
public:
    Join();
    /// Ends all waits. A conference that was created for this join is left or ended.
    void Close();

    // ---- The request ----
    JoinConfParam param;
    tagQvoConfAdvanceSet advanceSet{};
    bool isOfflineUnderWay = false;  ///< OfflineJoin tries to join without the management server
    /// The running mode with which the servers let the user in, if the application has changed it since. If
    /// it is still another one at the success, the user joins once more.
    std::optional<int32_t> runningModeAtAnswer;
    /// Goes on with the normal join if the offline join fails. Empty if the normal join goes on anyway.
    std::function<void()> continueNormalJoin;

    // ---- Reaching the conference's servers. A result other than 0 refuses the join ----
    tagSDKERR Start(const tagQvoConfAdvanceSet& wanted);
    tagSDKERR GetConfAuthInfo();
    /// The same, after waiting for the link to the management server if that is still being made.
    tagSDKERR GetConfAuthInfoWhenLinked();
    void HandleYelMngLinkStatusChange();
    /// The offline join has failed. Returns false if there is no normal join to go on with.
    bool ContinueNormalJoin();

    // ---- What it waits for, one thing at a time ----
    enum class Wait : uint8_t {
        Nothing,
        Login,      ///< the login of the account
        Nonce,      ///< the login by the join's nonce
        MngLink,    ///< the link to the management server, which knows the conference's servers
        MngAnswer,  ///< the answer of that server to a rejoin
        Servers,    ///< the link to the conference's servers
        // For a guest, or a join through a link
        Authorisation,
        GuestConf,
        LinkRandom,
        GuestLogin,
        // For a cascading conference
        Cascade,
        // For an offline join. OfflineJoin handles these waits itself
        UserToken,
        ConfInfo,
        LinkAuth,
    };
    bool IsWaitingFor(Wait wait) const { return m_wait == wait; }
    /// With `isUnderWay`, the account is still logging in. If that takes too long, the join goes on without
    /// it.
    void AwaitLogin(Wait login, bool isUnderWay);
    bool IsLoginUnderWay() const { return m_isLoginUnderWay; }
    /// Waits for an answer of the client's login or of conference control.
    void AwaitAnswer(Wait answer);
    void AwaitServers(const tagQvoOneKeyEnterConfParamEx& param);
    /// The request that waits for the servers.
    const std::optional<WipedRecord<tagQvoOneKeyEnterConfParamEx>>& PendingJoin() const {
        return m_pendingJoin;
    }
    void GoOn();  ///< ends the wait
    void StartConfOperateTimer();
    void StopConfOperateTimer() { m_limit.Stop(); }

    // ---- The time limit for answers of ConfJoin, the media engine and the login ----
    ConfConnectTimerOutManager answerLimit;

    // ---- Creating the conference ----
    void AwaitLoginToCreate(const tagQvoCreateConfInfo& info);
    const std::optional<ConfCreater::CreateConfParam>& PendingCreation() const { return m_pendingCreation; }
    std::unique_ptr<ConfCreater> creater;  ///< null when the conference is being joined
    bool IsCreating() const { return m_pendingCreation || (creater && creater->IsAnswerDue()); }

private:
    void Await(Wait wait, uint32_t limit);
    void HandleLimit();

    static bool NeedBuildMngWss();
    bool NeedWaitYelMngLinkEstablished();
    bool AwaitMngLink();
    tagSDKERR JoinSinkConf();
    void HandleAuthAnswer(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* authInfo);
    void HandleAuthFailure(uint32_t result, const std::string& returnDesc);
    void EnterConfOfBreak();
    void HandleAuthInfo(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo);
    void EnterAuthorisedConf(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo, const char* accessNum,
                             int32_t confServerType);
    static bool CheckSwitchTemplateJoinConf(const std::string& corpId, const std::string& regionName,
                                            int32_t confServerType);

    // Events
    void OnConfOperateTimeOut(const OkoMsgData& msg);
    void HandleJoinConfYelMngLinkTimerTimeout(const OkoMsgData& msg);

    static const MsgRow<Join> kRows[];

    Wait m_wait = Wait::Nothing;
    bool m_isLoginUnderWay = false;
    std::optional<WipedRecord<tagQvoOneKeyEnterConfParamEx>> m_pendingJoin;
    std::optional<ConfCreater::CreateConfParam> m_pendingCreation;
    LogicTimer m_limit;
    MsgTable<Join> m_messages;
};
