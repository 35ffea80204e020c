/*
 * Keeps a list with the time of each entry; old entries are removed only in Add, so the lookup
 * checks the age as well.
 */
#include "conffactory/LeftConfs.h"

#include <algorithm>

#include "oko_os_adapter/vesk.h"
#include "qvo/capi/join_notify_records.h"

bool LeftConfs::LeftConf::IsForgotten() const {
    constexpr uint64_t kLongestMemory = 600000;  // ms
    return VESK_GetSysRunTimeEx() - time >= kLongestMemory;
}

void LeftConfs::Add(const std::string& confId, const std::string& caller) {
    // Removing an equal pair first renews its time instead of storing it twice.
    std::erase_if(m_confs, [&](const LeftConf& conf) {
        return conf.IsForgotten() || (conf.confId == confId && conf.caller == caller);
    });
    m_confs.push_back({confId, caller, VESK_GetSysRunTimeEx()});
}

bool LeftConfs::IsAboutThisConf(const tagQvoConfIncomingInfo& invitation) const {
    return std::ranges::any_of(m_confs, [&](const LeftConf& conf) {
        // Empty texts are excluded, or an entry without an id would match an invitation without
        // one.
        const bool isSameConf =
            !conf.confId.empty() && (conf.confId == invitation.confId || conf.confId == invitation.vmrConfId);
        const bool isSameCaller = !conf.caller.empty() && conf.caller == invitation.number;
        return (isSameConf || isSameCaller) && !conf.IsForgotten();
    });
}
