#pragma once

#include <string>

#include "msgcenter/AnswerTable.h"

class ConfPair;
namespace QVOSDK {
enum tagNonceType : uint32_t;
}
struct tagCONFCTRL_S_GET_CONF_INFO_PARAM;
struct tagQvoGetConfInfoParam;

/// Asks the servers about conferences, most of which the user has not joined. Logic thread only.
class ConfQueries {
public:
    explicit ConfQueries(ConfPair& pair);

    tagSDKERR GetConfInfo(const tagQvoGetConfInfoParam* param);
    /// The same for the pairing. The answer goes to ConfPair.
    tagSDKERR GetConfInfoForPair(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& request);
    tagSDKERR QueryBasicConfInfo(const char* confId, const char* random);
    /// Asks for the nonce of a service that belongs to the current conference. The vote is the only such
    /// service.
    tagSDKERR QueryNonceByType(QVOSDK::tagNonceType nonceType);
    /// Fails the questions that are not answered yet, because the answers would be about the account that has
    /// logged out.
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
