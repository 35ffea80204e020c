#include "msgcenter/EngineFollower.h"

namespace {

EngineFollower*& TheFollower() {
    static auto& nobody = *new EngineFollower;
    static EngineFollower* follower = &nobody;
    return follower;
}

}  // namespace

EngineFollower& EngineFollower::Get() {
    return *TheFollower();
}
void EngineFollower::Set(EngineFollower& follower) {
    TheFollower() = &follower;
}
