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

/// One way into a conference, from the request until its one outcome, which JoinOutcome drops it with. It
/// finds out on which servers the conference lives and waits until they can be asked. From then on ConfJoin
/// carries the join out; this stands for its outcome, and its limit for answers that never come. A creation
/// is a join that makes its conference first.
///
/// It may be dropped inside its own methods: Close, then Retire. Logic thread only.
class Join {
public:
    Join();
    /// Ends whatever it waits for. A conference that was created for it alone is left, or ended.
    void Close();

    // ---- What is joined, and how ----
    JoinConfParam param;
    tagQvoConfAdvanceSet advanceSet{};
    bool isOfflineUnderWay = false;     ///< OfflineJoin looks for a way past the management server
    bool isRunningModeChanged = false;  ///< since the servers have answered: the user joins once more for it
    std::function<void()> normalWay;    ///< goes on with the join if that fails; empty while it need not

    // ---- On its way to the conference's servers. Results other than 0 refuse it ----
    tagSDKERR Start(const tagQvoConfAdvanceSet& wanted);
    tagSDKERR GetConfAuthInfo();
    tagSDKERR GetConfAuthInfoWhenLinked();  ///< a login may still be connecting
    void HandleYelMngLinkStatusChange();
    bool ReturnToNormalWay();  ///< the offline join has failed; false when there is no other

    // ---- What it waits for by itself: one thing at a time ----
    enum class Wait : uint8_t {
        Nothing,
        Login,    ///< of the account
        Nonce,    ///< the login that its nonce leads to
        MngLink,  ///< to the management server, which knows where the conference lives
        Servers,  ///< the link to the conference's servers
        // Of somebody without an account, or through a link
        Authorisation,
        GuestConf,
        LinkRandom,
        GuestLogin,
        // Of somebody whom another conference sends on
        Cascade,
        // Of an offline join, which waits for them by itself
        UserToken,
        ConfInfo,
        LinkAuth,
    };
    bool IsWaitingFor(Wait wait) const { return m_wait == wait; }
    /// While the account is still logging in it goes on without that in the end.
    void AwaitLogin(Wait login, bool isUnderWay);
    bool IsLoginUnderWay() const { return m_isLoginUnderWay; }
    /// The client's login, or conference control, owes it this answer.
    void AwaitAnswer(Wait answer);
    void AwaitServers(const tagQvoOneKeyEnterConfParamEx& param);
    /// What is to be sent to them.
    const std::optional<WipedRecord<tagQvoOneKeyEnterConfParamEx>>& PendingJoin() const {
        return m_pendingJoin;
    }
    void GoOn();  ///< it has come
    void StartConfOperateTimer();
    void StopConfOperateTimer() { m_limit.Stop(); }

    // ---- An answer that ConfJoin, a media engine or a login owes it ----
    ConfConnectTimerOutManager answerLimit;

    // ---- Making the conference ----
    void AwaitLoginToCreate(const tagQvoCreateConfInfo& info);
    const std::optional<ConfCreater::CreateConfParam>& PendingCreation() const { return m_pendingCreation; }
    std::unique_ptr<ConfCreater> creater;  ///< until the conference is being joined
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
