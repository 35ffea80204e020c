#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

/// Participants who seem to have rejoined: a new connection has all their names, and the server has not said
/// that the earlier one has ended. The new one is listed in the earlier one's place. This keeps the earlier
/// record until it is clear whether there are two connections. Logic thread only.
template <class Record>
class AssumedRejoins {
public:
    using Ptr = std::shared_ptr<const Record>;

    /// The server has some seconds to say that the earlier connection has ended.
    void Begin(Ptr earlier) {
        constexpr uint32_t kSeconds = 10;
        const uint32_t userId = earlier->userId;
        m_rejoins[userId] = {std::move(earlier), kSeconds};
    }
    /// The earlier record, or null when this userId has one connection alone.
    Ptr Find(uint32_t userId) const {
        const auto found = m_rejoins.find(userId);
        return found == m_rejoins.end() ? nullptr : found->second.earlier;
    }
    void Update(Ptr earlier) { m_rejoins.at(earlier->userId).earlier = std::move(earlier); }
    /// Forgets it as well.
    Ptr Take(uint32_t userId) {
        const Ptr earlier = Find(userId);
        m_rejoins.erase(userId);
        return earlier;
    }
    /// A second has passed. Takes those whose earlier connection the server has not ended in time.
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
    /// A list that names everybody anew gives nobody more time.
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
