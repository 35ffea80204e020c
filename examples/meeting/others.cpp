/*
 * Plays the other people of a simulated meeting, and its network faults. Each function reaches the
 * conference through sim::World::Get(), mostly by its id, and acts on the participants there. Only
 * the visit of Ben and Carla runs on a thread of its own; the other functions work on the caller's
 * thread.
 */
#include "meeting/others.h"

#include <oko_confctrl/operations.h>
#include <oko_confctrl/request_records.h>
#include <sim/world.h>

#include <algorithm>

void AddConference(const std::string& id, const std::string& password, uint32_t mediaEngine) {
    const auto engine = static_cast<sim::MediaEngine>(mediaEngine);
    sim::World::Get().SetEngineOfNew(engine);
    sim::Conference conference =
        sim::World::Get().AddConference({.id = id, .password = password, .engine = engine});
    conference.Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true});
}

void LetUserRecord(const std::string& confId) {
    const sim::Conference conference = sim::World::Get().Find(confId);
    tagCONFCTRL_S_ANSWER_REQUEST_PARAM answer{};
    answer.isAccept = 1;
    // One byte less than the field is copied, so the last zero of `answer{}` stays and ends even
    // an id that is cut.
    conference.User().Id().copy(answer.participantId, sizeof answer.participantId - 1);
    for (const sim::Participant& participant : conference.Participants()) {
        const bool isHost =
            participant.Get(&tagCONFCTRL_S_PARTICIPANT::role) == static_cast<int32_t>(sim::Role::Host);
        if (isHost) (void)oko_confctrl_answer_local_record_permission_request(participant.Handle(), answer);
    }
}

static void Meet(sim::Conference conference, std::chrono::duration<double> time) {
    // Four pauses of a fifth each: of 10 seconds, 8 are slept, and 2 remain for the calls between
    // them.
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

// Find runs on the caller's thread, before the new one starts.
Others::Others(const std::string& confId, std::chrono::duration<double> time)
    : m_thread(Meet, sim::World::Get().Find(confId), time) {}

void BreakNetwork(std::chrono::duration<double> time) {
    sim::World& world = sim::World::Get();
    world.BreakSignalling();
    world.BreakMedia();
    std::this_thread::sleep_for(time);
    // Healed in reverse order, after blocking the caller for the whole time.
    world.HealMedia();
    world.HealSignalling();
}
