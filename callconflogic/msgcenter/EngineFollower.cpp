/*
 * Keeps one pointer to the current follower. Until Set replaces it, Get returns a do-nothing
 * object that is never destroyed.
 */
#include "msgcenter/EngineFollower.h"

namespace {

EngineFollower*& TheFollower() {
    static auto& none = *new EngineFollower;
    static EngineFollower* follower = &none;
    return follower;
}

}  // namespace

EngineFollower& EngineFollower::Get() {
    return *TheFollower();
}
void EngineFollower::Set(EngineFollower& follower) {
    TheFollower() = &follower;
}
