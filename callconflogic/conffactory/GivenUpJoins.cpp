#include "conffactory/GivenUpJoins.h"

#include <utility>

#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "util/Log.h"

const MsgRow<GivenUpJoins> GivenUpJoins::kRows[] = {
    {CONFCTRL_E_EVT_JOIN_CONF_RESULT, &GivenUpJoins::OnAnswer}};

GivenUpJoins& GivenUpJoins::GetInstance() {
    static auto& instance = *new GivenUpJoins;
    return instance;
}

void GivenUpJoins::StartListening() {
    if (!m_joins.empty()) m_messages.emplace(*this, kRows);
}

void GivenUpJoins::OnAnswer(const OkoMsgData& msg) {
    TakeAnswer(msg, Payload<tagCONFCTRL_S_SIGNATURE_INFO>(msg), "");
}

bool GivenUpJoins::TakeAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                              const std::string& confId) {
    const uint32_t confHandle = msg.param1;
    auto join = m_joins.find(confHandle);
    if (join == m_joins.end() && answer) {
        join = m_joins.find(0);
        const bool isItsAnswer = join != m_joins.end() && join->second != confId &&
                                 (join->second == answer->confId || join->second == answer->vmrId);
        if (!isItsAnswer) join = m_joins.end();
    }
    if (join == m_joins.end()) return false;
    const std::string left = m_joins.extract(join).mapped();
    if (msg.param2 == 0) {
        LOG(Warn) << "the join was given up, leave conf: " << left;
        NoteLeave(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
    }
    return true;
}

void GivenUpJoins::NoteLeave(uint32_t confHandle, int result) {
    const bool isCertain = result == 0 && oko_confctrl_get_confctrl_status() == kLinkConnected;
    if (confHandle && !isCertain) m_toLeave.insert(confHandle);
}

void GivenUpJoins::LeaveAgain() {
    for (const uint32_t confHandle : std::exchange(m_toLeave, {})) {
        LOG(Info) << "leave again: " << confHandle;
        NoteLeave(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
    }
}
