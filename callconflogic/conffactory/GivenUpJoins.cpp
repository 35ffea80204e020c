#include "conffactory/GivenUpJoins.h"

#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "util/Log.h"

const MsgRow<GivenUpJoins> GivenUpJoins::kRows[] = {
    {CONFCTRL_E_EVT_JOIN_CONF_RESULT, &GivenUpJoins::OnAnswer}};

GivenUpJoins& GivenUpJoins::GetInstance() {
    static auto& instance = *new GivenUpJoins;
    return instance;
}

void GivenUpJoins::StartListening() {
    if (!m_confIds.empty()) m_messages.emplace(*this, kRows);
}

void GivenUpJoins::OnAnswer(const OkoMsgData& msg) {
    if (msg.param2 == 0) TakeAnswer(Payload<tagCONFCTRL_S_SIGNATURE_INFO>(msg), msg.param1, "");
}

bool GivenUpJoins::TakeAnswer(const tagCONFCTRL_S_SIGNATURE_INFO* answer, uint32_t confHandle,
                              const std::string& confId) {
    if (!answer) return false;
    for (const std::string& answered : {std::string(answer->confId), std::string(answer->vmrId)}) {
        if (answered.empty() || answered == confId || !m_confIds.erase(answered)) continue;
        LOG(Warn) << "the join was given up, leave conf: " << answered;
        oko_confctrl_leave_conf(
            {.confHandle = confHandle, .isAnonymous = 0, .isRejoin = 0, .isUseTempToken = 0});
        return true;
    }
    return false;
}
