#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct tagQvoConfIncomingInfo;

/// The conferences that the user has left, and the calls that the user has refused, in the last ten minutes.
/// If an invitation leads to one of these conferences or comes from one of these callers, the library does
/// not accept it by itself, but asks the user. Logic thread only.
class LeftConfs {
public:
    /// `caller` is the number of the participant who had called or invited the user there, or empty.
    void Add(const std::string& confId, const std::string& caller);
    bool IsAboutThisConf(const tagQvoConfIncomingInfo& invitation) const;

private:
    struct LeftConf {
        std::string confId;
        std::string caller;
        uint64_t time;  ///< in milliseconds
        bool IsForgotten() const;
    };
    std::vector<LeftConf> m_confs;
};
