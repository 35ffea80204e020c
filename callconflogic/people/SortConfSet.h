#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "qvo/capi/query_records.h"

/// The user's planned conferences, the next one first, one for each conference id. Never changes: an update
/// makes a new one, so whoever holds one may read it for as long as he likes.
class SortConfSet {
public:
    const std::vector<tagQvoConfListInfo>& Confs() const { return m_confs; }

    enum UpdateType : int32_t { kWholeList = 0, kAddedOrChanged = 1, kRemoved = 2 };
    /// The set after an update of the server's. An unknown kind of update changes nothing.
    std::shared_ptr<const SortConfSet> Updated(int32_t updateType,
                                               std::span<const tagQvoConfListInfo> confs) const;

private:
    struct Arrays {
        std::vector<uint32_t> points;
        std::vector<tagQvoSubCycleConfInfo> subConfs;
    };
    struct Entry {
        const tagQvoConfListInfo* conf;
        std::shared_ptr<const Arrays> arrays;
    };
    static std::shared_ptr<const Arrays> ArraysOf(const tagQvoConfListInfo& conf);

    std::vector<tagQvoConfListInfo> m_confs;
    std::vector<std::shared_ptr<const Arrays>>
        m_arrays;  // what the conferences' pointers lead to, in their order
};
