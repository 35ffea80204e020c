#include "dataconf/ShareFollower.h"

namespace {

ShareFollower*& TheFollower() {
    static auto& nobody = *new ShareFollower;
    static ShareFollower* follower = &nobody;
    return follower;
}

}  // namespace

ShareFollower& ShareFollower::Get() {
    return *TheFollower();
}
void ShareFollower::Set(ShareFollower& follower) {
    TheFollower() = &follower;
}
