#include "people/CurrentConf.h"

#include "people/ParticipantUserHelper.h"

namespace {

ConfInfoRecord* g_current = nullptr;

}  // namespace

ConfInfoRecord* CurrentConf() {
    return g_current;
}
bool IsAudienceInBreak() {
    constexpr int32_t kAudience = 2;
    return g_current && g_current->confStatus.isPaused && g_current->confStatus.confRole == kAudience;
}
std::string SelfPid() {
    if (!g_current) return {};
    return ParticipantUserHelper::GetInstance().GetPidByUserId(g_current->m_selfInfo.userId);
}
void SetCurrentConf(ConfInfoRecord* conf) {
    g_current = conf;
}
