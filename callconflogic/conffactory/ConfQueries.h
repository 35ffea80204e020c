#pragma once

#include <string>

#include "msgcenter/AnswerTable.h"

class ConfPair;
namespace QVOSDK {
enum tagNonceType : uint32_t;
}
struct tagCONFCTRL_S_GET_CONF_INFO_PARAM;
struct tagQvoGetConfInfoParam;

/// Questions about conferences that the user is not in, or not yet. Logic thread only.
class ConfQueries {
public:
    explicit ConfQueries(ConfPair& pair);

    tagSDKERR GetConfInfo(const tagQvoGetConfInfoParam* param);
    /// The same for the pairing, which gets the answer.
    tagSDKERR GetConfInfoForPair(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& request);
    tagSDKERR QueryBasicConfInfo(const char* confId, const char* random);
    /// Nonces for services around the current conference: the vote is the only one.
    tagSDKERR QueryNonceByType(QVOSDK::tagNonceType nonceType);
    /// Answers that are due are about an account that has logged out: who waits for one has a failure.
    void HandleLogout();

private:
    enum class Asker : uint8_t { Application, Join, Pairing };
    struct Question {
        Asker asker;
        std::string confId;
    };

    void OnRecvGetConfInfoResult(const OkoMsgData& msg);
    void OnQueryBasicConfResult(const OkoMsgData& msg);
    void OnQueryNonceByTypeResult(const OkoMsgData& msg);

    static const MsgRow<ConfQueries> kRows[];
    ConfPair& m_pair;
    AnswerTable<ConfQueries, Question> m_answers;
};
