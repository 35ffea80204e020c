#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "qvo/capi/query_records.h"

/// The user's planned conferences, one for each conference id, sorted by their start. A set never changes: an
/// update makes a new one, and the old one can still be read.
class SortConfSet {
public:
    const std::vector<tagQvoConfListInfo>& Confs() const { return m_confs; }

    enum UpdateType : int32_t { kWholeList = 0, kAddedOrChanged = 1, kRemoved = 2 };
    /// Returns the set after an update from the server. An unknown kind of update changes nothing.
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
        // The arrays to which the records in `m_confs` point, in the same order.
        m_arrays;
};
