#include "conffactory/Invitation.h"

#include "conffactory/GivenUpJoins.h"
#include "oko_confctrl/operations.h"
#include "util/Log.h"

Invitation::~Invitation() {
    if (m_isAccepted) return;
    LOG(Info) << "the user is busy, or cannot join it: reject " << m_confHandle;
    const int result = oko_confctrl_reject_conf(m_confHandle, 0);
    GivenUpJoins::GetInstance().NoteLeave(m_confHandle, result);
    if (oko_confctrl_answer_invite_join_conf(m_info, 0, m_callId)) LOG(Error) << "nobody hears of it";
}

int Invitation::Accept() {
    const int result = oko_confctrl_answer_invite_join_conf(m_info, 1, m_callId);
    m_isAccepted = result == 0;
    return result;
}
