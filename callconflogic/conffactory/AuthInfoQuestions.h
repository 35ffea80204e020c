#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "conffactory/MixedAnswers.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_CONF_AUTHINFO;

/// Asks for the authentication information of conferences. Logic thread only.
class AuthInfoQuestions {
public:
    static AuthInfoQuestions& GetInstance();

    /// With a result other than 0 there is no information. The record lives as long as the call.
    using Handler = std::function<void(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info)>;
    /// If the question is refused at once, the refusal is returned and `handler` is not called.
    tagSDKERR Ask(const std::string& confId, const SecretText& confPwd, Handler handler);
    void GiveUp();  ///< the answer is not needed any more

private:
    AuthInfoQuestions();
    tagSDKERR Send();
    void AskAgain();
    void OnRecvAuthInfoResult(const OkoMsgData& msg);

    static const MsgRow<AuthInfoQuestions> kRows[];

    struct Query {
        char confId[32];
        char confPwd[64];
    };
    WipedRecord<Query> m_query;
    Handler m_handler;       // empty while no answer is awaited
    MixedAnswers m_answers;  // answers do not name their question
    MsgTable<AuthInfoQuestions> m_messages;
};
