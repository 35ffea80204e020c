/*
 * Lets a simulated participant join a conference in the simulated world and succeeds if she is
 * present and the conference service exists.
 */
#include <qvo/service/service.h>
#include <sim/world.h>

#include <cstdio>

int main() {
    sim::Conference conference = sim::World::Get().AddConference({.id = "123456", .languages = {"French"}});
    const sim::Participant anna = conference.Join({.name = "Anna"});
    std::printf("%s is in %s\n", anna.Name().c_str(), conference.Id().c_str());
    return anna.IsPresent() && qvoconflogic::ConfServiceMgr::GetConfService() ? 0 : 1;
}
