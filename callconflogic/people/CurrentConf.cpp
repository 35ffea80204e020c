#include "people/CurrentConf.h"

#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/attendee.h"

namespace {

ConfInfoRecord* g_current = nullptr;

}  // namespace

ConfInfoRecord* CurrentConf() {
    return g_current;
}
bool IsAudienceInBreak() {
    return g_current && g_current->confStatus.isPaused &&
           g_current->confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
}
std::string SelfPid() {
    if (!g_current) return {};
    return ParticipantUserHelper::GetInstance().GetPidByUserId(g_current->m_selfInfo.userId);
}
void SetCurrentConf(ConfInfoRecord* conf) {
    g_current = conf;
}
