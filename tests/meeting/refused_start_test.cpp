#include "meeting/user.h"

namespace {

/// Otherwise the user could join no conference on this engine until the process ends.
TEST(RefusedStart, OfTheEngineIsRepeatedWhenItIsNeeded) {
    sim::World::Get().RefuseNext("initialize", 7);
    User user;
    user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
}

}  // namespace
