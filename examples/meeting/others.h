#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <thread>

// A real client does not have this file. It adds simulated participants, and breaks the network on request.
// See sim/world.h.

/// Adds a conference, with Anna as its host. Conferences that the user creates later use the same media
/// engine.
void AddConference(const std::string& id, const std::string& password, uint32_t mediaEngine);

/// Ben and Carla, who join a conference, speak, write and leave again within this time.
class Others {
public:
    Others(const std::string& confId, std::chrono::duration<double> time);
    ~Others() { m_thread.join(); }

private:
    std::thread m_thread;
};

/// The host allows the user to record.
void LetUserRecord(const std::string& confId);

/// Breaks the connection for this long.
void BreakNetwork(std::chrono::duration<double> time);
