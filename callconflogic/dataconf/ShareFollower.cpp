/*
 * Keeps the process's current follower, whose default does nothing until Set replaces it.
 */
#include "dataconf/ShareFollower.h"

namespace {

ShareFollower*& TheFollower() {
    // Never deleted, so calls during static destruction still find it.
    static auto& defaultFollower = *new ShareFollower;
    static ShareFollower* follower = &defaultFollower;
    return follower;
}

}  // namespace

ShareFollower& ShareFollower::Get() {
    return *TheFollower();
}
void ShareFollower::Set(ShareFollower& follower) {
    TheFollower() = &follower;
}
