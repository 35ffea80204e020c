#include "dataconf/ShareFollower.h"

namespace {

ShareFollower*& TheFollower() {
    static ShareFollower* follower = new ShareFollower;  // does nothing
    return follower;
}

}  // namespace

ShareFollower& ShareFollower::Get() {
    return *TheFollower();
}
void ShareFollower::Set(ShareFollower& follower) {
    TheFollower() = &follower;
}
