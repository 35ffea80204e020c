#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

/// Tells whether somebody's shared content is recorded. Users have numbers in the engine and ids here; who is
/// not known yet is looked up on the logic thread, while his pictures are left out. Any thread.
class ShareSenders : public std::enable_shared_from_this<ShareSenders> {
public:
    /// Only this user's is; 0 for nobody's. Everybody's without a value.
    void SetRecorded(std::optional<uint32_t> userId);
    bool IsNeedRecordShareUser(uint64_t userNo);

private:
    void LookUp(uint64_t userNo);

    std::mutex m_mutex;
    std::optional<uint32_t> m_recorded;
    std::map<uint64_t, uint32_t> m_userIds;  // 0 while they are looked up
};
