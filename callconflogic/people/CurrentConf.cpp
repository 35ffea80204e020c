#include "people/CurrentConf.h"

#include "people/ParticipantUserHelper.h"

namespace {

ConfInfoRecord* g_current = nullptr;

}  // namespace

ConfInfoRecord* CurrentConf() {
    return g_current;
}
std::string SelfPid() {
    if (!g_current) return {};
    return ParticipantUserHelper::GetInstance().GetPidByUserId(g_current->m_selfInfo.userId);
}
void SetCurrentConf(ConfInfoRecord* conf) {
    g_current = conf;
}
