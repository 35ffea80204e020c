/*
 * Asks the conference-control library for a conference's authentication information and passes the
 * answer to the handler given to Ask. The query stays in m_query, so that Send can repeat it
 * without the caller; the answer arrives later as an event in OnRecvAuthInfoResult. There
 * m_answers compares the answer's text and decides whether it belongs to the current question; if
 * not, AskAgain sends the query once more. A filled m_handler means that somebody is waiting, and
 * AskAgain does nothing without it.
 */
#include "conffactory/AuthInfoQuestions.h"

#include <utility>

#include "conffactory/JoinOutcome.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/TextStream.h"

namespace {

/// A text by which answers can be compared. It leaves out the bytes behind the end of each field's text, and
/// the description, which may differ each time.
std::string ToText(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info) {
    using copying::TextOf;
    TextStream answer;
    answer << result;
    // Without a record the text is the result alone, so two failures with the same code compare as
    // equal.
    if (info) {
        answer << ' ' << info->confServerType << ' ' << info->needPwd << ' ' << info->isVideoConf << ' '
               << info->isLiveWebinarAudience << ' ' << info->hasNoAccessNum << ' ' << TextOf(info->accessNum)
               << ' ' << TextOf(info->corpId) << ' ' << TextOf(info->regionName);
    }
    return answer.str();
}

}  // namespace

const MsgRow<AuthInfoQuestions> AuthInfoQuestions::kRows[] = {
    {CONFCTRL_E_EVT_CONF_AUTHINFO, &AuthInfoQuestions::OnRecvAuthInfoResult}};

AuthInfoQuestions& AuthInfoQuestions::GetInstance() {
    static auto& instance = *new AuthInfoQuestions;
    return instance;
}

AuthInfoQuestions::AuthInfoQuestions() : m_answers([this] { AskAgain(); }), m_messages(*this, kRows) {}

tagSDKERR AuthInfoQuestions::Ask(const std::string& confId, const SecretText& confPwd, Handler handler) {
    // The whole record is cleared first, because Send passes both fields at full size, 32 and 64
    // bytes, and not just their text.
    m_query = {};
    CopyText(m_query->confId, confId);
    CopyText(m_query->confPwd, confPwd.view());
    m_answers.BeginJoin();
    if (const tagSDKERR result = Send()) return result;
    JoinOutcome::GetInstance().AwaitAnswer();
    m_handler = std::move(handler);
    return SDKERR_SUCCESS;
}

tagSDKERR AuthInfoQuestions::Send() {
    UtEventNotify::StartUtEvent("ut_index_get_conf_auth_info");
    const tagSDKERR result = oko_confctrl_get_conf_authinfo(m_query->confId, sizeof m_query->confId,
                                                            m_query->confPwd, sizeof m_query->confPwd);
    if (result) {
        UtEventNotify::AddUtEventJoinConf(result, "oko_confctrl_get_conf_authinfo fail");
        LOG(Error) << "fail, oko ret:" << result;
        return result;
    }
    m_answers.NoteQuestion();
    LOG(Info) << "success, oko ret:" << result;
    return result;
}

void AuthInfoQuestions::AskAgain() {
    if (!m_handler) return;
    // m_handler is emptied before the handler runs, so a handler that calls Ask again does not
    // have its new handler wiped afterwards.
    if (const tagSDKERR result = Send()) std::exchange(m_handler, nullptr)(result, nullptr);
}

void AuthInfoQuestions::GiveUp() {
    m_handler = nullptr;
    m_query = {};
}

void AuthInfoQuestions::OnRecvAuthInfoResult(const OkoMsgData& msg) {
    // Noted even if nobody waits any more: Send counted the question with NoteQuestion, and its
    // answer still arrives after GiveUp.
    m_answers.NoteAnswer();
    if (!m_handler) {
        LOG(Warn) << "the join has failed already";
        return;
    }
    const auto* info = Payload<tagCONFCTRL_S_CONF_AUTHINFO>(msg);
    const auto result = static_cast<uint32_t>(ResultOf(msg, info));
    if (!m_answers.IsOwn(ToText(result, info))) {
        JoinOutcome::GetInstance().AwaitAnswer();  // the servers are slow, but they answer
        return AskAgain();
    }
    JoinOutcome::GetInstance().AnswerCame();
    std::exchange(m_handler, nullptr)(result, info);
}
