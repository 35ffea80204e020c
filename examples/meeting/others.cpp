#include "meeting/others.h"

#include <sim/world.h>

void AddConference(const std::string& id, const std::string& password, uint32_t mediaEngine) {
    const auto engine = static_cast<sim::MediaEngine>(mediaEngine);
    sim::World::Get().SetEngineOfNew(engine);
    sim::Conference conference =
        sim::World::Get().AddConference({.id = id, .password = password, .engine = engine});
    conference.Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true});
}

static void Meet(sim::Conference conference, std::chrono::duration<double> time) {
    const auto pause = [=] { std::this_thread::sleep_for(time / 5); };
    sim::Participant ben =
        conference.Join(sim::Person{.name = "Ben", .isMuted = false, .hasCameraOpen = true});
    pause();
    sim::Participant carla = conference.Join("Carla");
    ben.Speak();
    pause();
    carla.RaiseHand();
    carla.Write("I cannot hear Ben very well");
    pause();
    ben.StopSpeaking();
    ben.Leave();
    pause();
}

Others::Others(const std::string& confId, std::chrono::duration<double> time)
    : m_thread(Meet, sim::World::Get().Find(confId), time) {}

void BreakNetwork(std::chrono::duration<double> time) {
    sim::World& world = sim::World::Get();
    world.BreakSignalling();
    world.BreakMedia();
    std::this_thread::sleep_for(time);
    world.HealMedia();
    world.HealSignalling();
}
