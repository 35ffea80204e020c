/*
 * Builds a new set of planned conferences for each update and leaves the old one untouched for its
 * readers. Updated gathers light entries that point to old or incoming records, sorts them, and
 * only then copies the records. The arrays behind a record are shared between sets if the
 * conference is unchanged, and copied by ArraysOf if it came with the update.
 */
#include "people/SortConfSet.h"

#include <algorithm>
#include <string_view>
#include <tuple>
#include <unordered_map>

#include "util/Copy.h"

namespace {

bool IsEarlier(const tagQvoConfListInfo& one, const tagQvoConfListInfo& other) {
    const auto key = [](const tagQvoConfListInfo& conf) {
        // The id decides between equal starts. Without it their order would depend on the hash map
        // that holds the changes.
        return std::tuple(copying::TextOf(conf.startTime), copying::TextOf(conf.confId));
    };
    return key(one) < key(other);
}

}  // namespace

std::shared_ptr<const SortConfSet> SortConfSet::Updated(int32_t updateType,
                                                        std::span<const tagQvoConfListInfo> confs) const {
    const auto updated = std::make_shared<SortConfSet>();
    const bool isKnownUpdate = updateType >= kWholeList && updateType <= kRemoved;
    // With no records and a kind other than kWholeList, the steps below keep every old entry.
    if (!isKnownUpdate) confs = {};

    // The records are large, so each is copied only once, to its final place.
    std::unordered_map<std::string_view, const tagQvoConfListInfo*> changes;
    // If an id occurs twice in the update, the last record wins.
    for (const tagQvoConfListInfo& conf : confs) changes[copying::TextOf(conf.confId)] = &conf;
    std::vector<Entry> entries;
    // A whole list drops all old entries. Otherwise those named in the update are left out, which
    // already completes a removal.
    for (size_t i = 0; i < m_confs.size() && updateType != kWholeList; ++i) {
        if (!changes.contains(copying::TextOf(m_confs[i].confId)))
            entries.push_back({&m_confs[i], m_arrays[i]});
    }
    for (const auto& [confId, conf] : changes) {
        if (updateType != kRemoved) entries.push_back({conf, ArraysOf(*conf)});
    }
    std::ranges::sort(
        entries, IsEarlier, [](const Entry& entry) -> const auto& { return *entry.conf; });

    // Without the reserve, growth of the vector would copy the large records again.
    updated->m_confs.reserve(entries.size());
    for (const Entry& entry : entries) {
        tagQvoConfListInfo& copied = updated->m_confs.emplace_back(*entry.conf);
        // The copied record still points to the arrays of its source, which may not outlive the
        // update. The arrays can belong to several sets, so nobody may write through these
        // pointers.
        copied.cycleConfInfo.points = const_cast<uint32_t*>(entry.arrays->points.data());
        copied.cycleConfInfo.numOfPoint = static_cast<uint32_t>(entry.arrays->points.size());
        copied.subConfInfo = const_cast<tagQvoSubCycleConfInfo*>(entry.arrays->subConfs.data());
        copied.numOfSubConf = static_cast<uint32_t>(entry.arrays->subConfs.size());
        // This keeps the arrays alive as long as the set, and at the same index as their record,
        // as the next update expects.
        updated->m_arrays.push_back(entry.arrays);
    }
    return updated;
}

std::shared_ptr<const SortConfSet::Arrays> SortConfSet::ArraysOf(const tagQvoConfListInfo& conf) {
    const auto arrays = std::make_shared<Arrays>();
    // A null pointer gives an empty array, so the stored count becomes 0 whatever the record said.
    if (const auto& cycle = conf.cycleConfInfo; cycle.points) {
        arrays->points.assign(cycle.points, cycle.points + cycle.numOfPoint);
    }
    if (conf.subConfInfo) arrays->subConfs.assign(conf.subConfInfo, conf.subConfInfo + conf.numOfSubConf);
    return arrays;
}
