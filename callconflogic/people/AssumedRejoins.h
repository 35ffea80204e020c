#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

/// Participants who seem to have rejoined: a new connection has the same name, number, kind of device and
/// account, and the server has not said that the earlier one has ended. The new connection takes the earlier
/// one's place in the list. This class keeps the earlier record until it is clear whether there are two
/// connections. Logic thread only.
template <class Record>
class AssumedRejoins {
public:
    using Ptr = std::shared_ptr<const Record>;

    /// Begins to wait for the server to say that the earlier connection has ended.
    void Begin(Ptr earlier) {
        constexpr uint32_t kSeconds = 10;
        const uint32_t userId = earlier->userId;
        m_rejoins[userId] = {std::move(earlier), kSeconds};
    }
    /// The earlier record, or null if this userId has only one connection.
    Ptr Find(uint32_t userId) const {
        const auto found = m_rejoins.find(userId);
        return found == m_rejoins.end() ? nullptr : found->second.earlier;
    }
    void Update(Ptr earlier) { m_rejoins.at(earlier->userId).earlier = std::move(earlier); }
    /// The same, and forgets the rejoin.
    Ptr Take(uint32_t userId) {
        const Ptr earlier = Find(userId);
        m_rejoins.erase(userId);
        return earlier;
    }
    /// Called every second. Takes the earlier records for which the server has not reported an end in time.
    std::vector<Ptr> TakeOverdue() {
        std::vector<Ptr> overdue;
        for (auto entry = m_rejoins.begin(); entry != m_rejoins.end();) {
            if (--entry->second.secondsLeft != 0) {
                ++entry;
                continue;
            }
            overdue.push_back(entry->second.earlier);
            entry = m_rejoins.erase(entry);
        }
        return overdue;
    }
    /// Called after a whole list has replaced the rejoins `before`. They keep the time that was left.
    void KeepTimes(const AssumedRejoins& before) {
        for (auto& [userId, rejoin] : m_rejoins) {
            const auto found = before.m_rejoins.find(userId);
            if (found != before.m_rejoins.end()) rejoin.secondsLeft = found->second.secondsLeft;
        }
    }
    bool IsEmpty() const { return m_rejoins.empty(); }

private:
    struct Rejoin {
        Ptr earlier;
        uint32_t secondsLeft;
    };
    std::map<uint32_t, Rejoin> m_rejoins;  // by userId
};
