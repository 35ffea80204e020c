#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

/// Tells whether a participant's shared content is recorded. The engine names participants by numbers. A
/// number that is not known yet is looked up on the logic thread, and until then the content is left out. Any
/// thread.
class ShareSenders : public std::enable_shared_from_this<ShareSenders> {
public:
    /// Only this participant's content is recorded, or none if `userId` is 0. Without a value all of it is
    /// recorded.
    void SetRecorded(std::optional<uint32_t> userId);
    bool IsNeedRecordShareUser(uint64_t userNo);

private:
    void LookUp(uint64_t userNo);

    std::mutex m_mutex;
    std::optional<uint32_t> m_recorded;
    std::map<uint64_t, uint32_t> m_userIds;  // 0 while they are looked up
};
