/*
 * Caches which user stands behind each of the engine's sender numbers, so that the threads that
 * bring shared pictures get an answer at once while the logic thread looks up new numbers.
 */
#include "confctrl/record/ShareSenders.h"

#include "confctrl/record/RecordContext.h"
#include "msgcenter/MsgMainThreadMgr.h"

void ShareSenders::SetRecorded(std::optional<uint32_t> userId) {
    const std::lock_guard lock(m_mutex);
    m_recorded = userId;
}

bool ShareSenders::IsNeedRecordShareUser(uint64_t userNo) {
    const std::lock_guard lock(m_mutex);
    if (!m_recorded) return true;
    if (*m_recorded == 0) return false;
    const auto [sender, isNew] = m_userIds.try_emplace(userNo, 0);
    // Only a new entry posts a lookup, however many pictures follow. The shared pointer keeps this
    // object alive until then.
    if (isNew) PostToLogic("ShareSenders", [self = shared_from_this(), userNo] { self->LookUp(userNo); });
    return sender->second == *m_recorded;
}

void ShareSenders::LookUp(uint64_t userNo) {
    const uint32_t userId = RecordContext::Get().FindSharer(userNo);
    {
        const std::lock_guard lock(m_mutex);
        if (userId == 0) return void(m_userIds.erase(userNo));  // the next picture asks again
        m_userIds[userNo] = userId;
    }
    // The page is asked for again, because there may be no next picture.
    RecordContext::Get().UpdateShareLayout();
}
