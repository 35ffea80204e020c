/*
 * Sends the user's answer to an invitation through conference control, with 1 for acceptance and 0
 * for refusal.
 */
#include "conffactory/Invitation.h"

#include "conffactory/ConfFactory.h"
#include "oko_confctrl/operations.h"
#include "util/Log.h"

Invitation::~Invitation() {
    if (m_isAccepted) return;
    LOG(Info) << "the user is busy, or cannot join it";
    ConfFactory::AutoRejectConf(m_confHandle);
    if (oko_confctrl_answer_invite_join_conf(m_info, 0, m_callId))
        LOG(Error) << "the refusal could not be sent";
}

int Invitation::Accept() {
    const int result = oko_confctrl_answer_invite_join_conf(m_info, 1, m_callId);
    // Stays false after a failed Accept, so that the destructor still sends the refusal.
    m_isAccepted = result == 0;
    return result;
}
