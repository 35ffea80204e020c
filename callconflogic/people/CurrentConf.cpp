#include "people/CurrentConf.h"

#include "qvo/sdk/attendee.h"

namespace {

ConfInfoRecord* g_current = nullptr;

}  // namespace

ConfInfoRecord* CurrentConf() {
    return g_current;
}
bool MaySpeak() {
    return g_current &&
           (g_current->confStatus.confRole != QVOSDK::CONF_ROLE_AUDIENCE || g_current->m_selfInfo.speakable);
}
bool IsAudienceInPause() {
    return g_current && g_current->confStatus.isPaused &&
           g_current->confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
}
std::string SelfPid() {
    // Not looked up by userId, because the user has none before the first list of participants.
    return g_current ? std::string(g_current->m_selfInfo.participantId) : std::string();
}
void SetCurrentConf(ConfInfoRecord* conf) {
    g_current = conf;
}
