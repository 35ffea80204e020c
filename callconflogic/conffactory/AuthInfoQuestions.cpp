#include "conffactory/AuthInfoQuestions.h"

#include <sstream>
#include <utility>

#include "conffactory/JoinOutcome.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {
constexpr uint32_t kAnswerTimeout = 29000;  // ms, a little less than the join waits
}

const MsgRow<AuthInfoQuestions> AuthInfoQuestions::kRows[] = {
    {CONFCTRL_E_EVT_CONF_AUTHINFO, &AuthInfoQuestions::OnRecvAuthInfoResult, true}};

AuthInfoQuestions& AuthInfoQuestions::GetInstance() {
    static auto& instance = *new AuthInfoQuestions;
    return instance;
}

AuthInfoQuestions::AuthInfoQuestions()
    : m_limit("AuthInfoQuestions::HandleLostAnswers", [this] { HandleLostAnswers(); }),
      m_messages(*this, kRows) {}

// ---- The question ----

tagSDKERR AuthInfoQuestions::Ask(const std::string& confId, const SecretText& confPwd, Handler handler) {
    m_query = {};
    CopyText(m_query->confId, confId);
    CopyText(m_query->confPwd, confPwd.view());
    m_lastAnswer.clear();
    m_sameAnswers = 0;
    if (const tagSDKERR result = Send()) return result;
    JoinOutcome::GetInstance().AwaitAnswer();
    m_handler = std::move(handler);
    return SDKERR_SUCCESS;
}

tagSDKERR AuthInfoQuestions::Send() {
    UtEventNotify::StartUtEvent("ut_index_get_conf_auth_info");
    m_messages.Register(CONFCTRL_E_EVT_CONF_AUTHINFO);
    const tagSDKERR result = oko_confctrl_get_conf_authinfo(m_query->confId, sizeof m_query->confId,
                                                            m_query->confPwd, sizeof m_query->confPwd);
    if (result) {
        if (m_due == 0) m_messages.Unregister(CONFCTRL_E_EVT_CONF_AUTHINFO);
        UtEventNotify::AddUtEventJoinConf(result, "oko_confctrl_get_conf_authinfo fail");
        LOG(Error) << "fail, oko ret:" << result;
        return result;
    }
    m_isMixed = m_due++ > 0;
    m_limit.Start(kAnswerTimeout);
    LOG(Info) << "success, oko ret:" << result;
    return result;
}

void AuthInfoQuestions::AskAgain() {
    if (const tagSDKERR result = Send()) std::exchange(m_handler, nullptr)(result, nullptr);
}

void AuthInfoQuestions::GiveUp() {
    m_handler = nullptr;
    m_query = {};
}

void AuthInfoQuestions::Close() {
    GiveUp();
    m_due = 0;
    m_limit.Stop();
    m_messages.Unregister(CONFCTRL_E_EVT_CONF_AUTHINFO);
}

// ---- The answer ----

/// Those that are still due by now will not come.
void AuthInfoQuestions::HandleLostAnswers() {
    m_due = 0;
    if (m_handler && m_isMixed) AskAgain();
}

void AuthInfoQuestions::OnRecvAuthInfoResult(const OkoMsgData& msg) {
    if (m_due > 0) --m_due;
    if (m_due == 0) m_messages.Unregister(CONFCTRL_E_EVT_CONF_AUTHINFO);
    if (!m_handler) {
        LOG(Warn) << "the join has failed already";
        return;
    }
    const auto* info = Payload<tagCONFCTRL_S_CONF_AUTHINFO>(msg);
    const auto result = static_cast<uint32_t>(ResultOf(msg, info));
    // It counts when it has come more often than the answers to others could.
    if (m_isMixed && CountSame(result, info) <= m_due) {
        JoinOutcome::GetInstance().AwaitAnswer();  // slow servers, but they do answer
        return AskAgain();
    }
    if (m_due == 0) m_limit.Stop();
    JoinOutcome::GetInstance().AnswerCame();
    std::exchange(m_handler, nullptr)(result, info);
}

/// How often the same answer has come in a row. What stands behind its texts says nothing, and a description
/// may be another one each time.
uint32_t AuthInfoQuestions::CountSame(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info) {
    using copying::TextOf;
    std::ostringstream answer;
    answer << result;
    if (info) {
        answer << ' ' << info->confServerType << ' ' << info->needPwd << ' ' << info->isVideoConf << ' '
               << info->isLiveWebinarAudience << ' ' << info->hasNoAccessNum << ' ' << TextOf(info->accessNum)
               << ' ' << TextOf(info->corpId) << ' ' << TextOf(info->regionName);
    }
    if (answer.str() != m_lastAnswer) m_sameAnswers = 0;
    m_lastAnswer = answer.str();
    return ++m_sameAnswers;
}
