/*
 * Holds one replaceable follower for the whole process, starting with a default that is never
 * deleted, so `Get` always has an object.
 */
#include "nmxadaptor/EngineFollower.h"

namespace {

EngineFollower*& TheFollower() {
    static EngineFollower* follower = new EngineFollower;  // does nothing
    return follower;
}

}  // namespace

EngineFollower& EngineFollower::Get() {
    return *TheFollower();
}
void EngineFollower::Set(EngineFollower& follower) {
    TheFollower() = &follower;
}
