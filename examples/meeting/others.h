#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <thread>

// What a real client does not have: the people at the other end, and a network that breaks when it is told
// to. All of it is simulated (sim/world.h).

/// A conference that exists already, with Anna as its host. New ones run on the same media engine.
void AddConference(const std::string& id, const std::string& password, uint32_t mediaEngine);

/// Ben and Carla, who come to a conference, speak, write and go again within this time.
class Others {
public:
    Others(const std::string& confId, std::chrono::duration<double> time);
    ~Others() { m_thread.join(); }

private:
    std::thread m_thread;
};

/// The connection is gone for this long.
void BreakNetwork(std::chrono::duration<double> time);
