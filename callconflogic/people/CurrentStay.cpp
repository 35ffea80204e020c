/*
 * Hands out the registered wishes and rejoin state through two global pointers, or shared fallback
 * objects until SetCurrentStay is called. The rejoin checks combine that state with the current
 * conference record.
 */
#include "people/CurrentStay.h"

#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "util/Config.h"
#include "util/EngineCommon.h"

namespace {

StayWishes* g_wishes = nullptr;
RejoinState* g_rejoinState = nullptr;

}  // namespace

StayWishes& CurrentWishes() {
    // Never destroyed, so references stay valid. Wishes written here are not carried over when
    // SetCurrentStay registers another object.
    static auto& none = *new StayWishes;
    return g_wishes ? *g_wishes : none;
}
RejoinState& CurrentRejoin() {
    static auto& none = *new RejoinState;
    return g_rejoinState ? *g_rejoinState : none;
}
void TakeNameFromServers(const std::string& name) {
    StayWishes& wishes = CurrentWishes();
    const std::string present = OwnNameInConf();
    if (name == wishes.name || name == wishes.ownName) {
        wishes.ownName.reset();
    } else if (!wishes.ownName && !present.empty() && present != name) {
        // If the user appears as Ann and the servers send Guest, Ann is kept. A later Host leaves
        // Ann in place, and Ann coming back clears it.
        wishes.ownName = present;
    }
    SetCfgText(CFG_SELF_NAME, name.c_str());
}
void SetCurrentStay(StayWishes& wishes, RejoinState& rejoinState) {
    g_wishes = &wishes;
    g_rejoinState = &rejoinState;
}

void StayWishes::ForgetShare(bool isWhiteBoard) {
    if (share && (share->shareType == DataShareParam::kWhiteBoard) == isWhiteBoard) ForgetShare();
}

bool RejoinState::IsConfUnconfirmed() const {
    return CurrentConf() && isConfDoubtful && !confUuids.empty();
}

bool RejoinState::ConfirmConf(const std::string& confId, const std::string& confUuid) {
    const auto known = confUuids.find(confId);
    // An unknown id or an empty uuid proves nothing, so only a different uuid for a known id is
    // refused.
    return !isConfDoubtful || known == confUuids.end() || confUuid.empty() || known->second == confUuid;
}

/// During the rejoin of a breakout conference, the record of the lost connection stays until the join is
/// answered.
bool RejoinState::IsBetweenConnections() const {
    const ConfInfoRecord* conf = CurrentConf();
    return m_isRejoinConf && (!conf || (m_reconnectInfo.isBreakoutSubConf && !conf->m_isRoomJoined));
}
