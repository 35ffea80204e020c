#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_CONF_AUTHINFO;

/// Asks for the authentication information of conferences. The answers do not say which question they belong
/// to. So when the join before was given up without its answer, the next one's question is repeated until the
/// same answer has come more often than the ones that are still due could. Logic thread only.
class AuthInfoQuestions {
public:
    static AuthInfoQuestions& GetInstance();

    /// With a result other than 0 there is no information. The record lives as long as the call.
    using Handler = std::function<void(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info)>;
    /// A refusal is returned, and nothing more comes of it.
    tagSDKERR Ask(const std::string& confId, const SecretText& confPwd, Handler handler);
    void GiveUp();  ///< nobody wants the answer any more
    void Close();   ///< the library ends: no answer will come

private:
    AuthInfoQuestions();
    tagSDKERR Send();
    void AskAgain();
    void HandleLostAnswers();
    void OnRecvAuthInfoResult(const OkoMsgData& msg);
    uint32_t CountSame(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info);

    static const MsgRow<AuthInfoQuestions> kRows[];

    struct Query {
        char confId[32];
        char confPwd[64];
    };
    WipedRecord<Query> m_query;
    Handler m_handler;  // empty when nobody waits
    uint32_t m_due = 0;
    bool m_isMixed = false;  // the next answer may also be one to somebody else
    std::string m_lastAnswer;
    uint32_t m_sameAnswers = 0;
    LogicTimer m_limit;
    MsgTable<AuthInfoQuestions> m_messages;
};
