/*
 * Builds changed copies of a sorted conference list, so a set that others hold stays as it is.
 * Updated starts from an empty set or a copy and applies each record through Insert or Erase. The
 * records and their arrays stand at equal positions in two vectors, which must change together.
 */
#include "conffactory/SortConfSet.h"

#include <algorithm>
#include <string_view>
#include <tuple>

#include "util/Copy.h"

namespace {

// Start times are compared as text; the id decides between equal ones.
bool IsEarlier(const tagQvoConfListInfo& one, const tagQvoConfListInfo& other) {
    const auto key = [](const tagQvoConfListInfo& conf) {
        return std::tuple(copying::TextOf(conf.startTime), copying::TextOf(conf.confId));
    };
    return key(one) < key(other);
}

}  // namespace

std::shared_ptr<const SortConfSet> SortConfSet::Updated(int32_t updateType,
                                                        std::span<const tagQvoConfListInfo> confs) const {
    auto updated =
        updateType == kWholeList ? std::make_shared<SortConfSet>() : std::make_shared<SortConfSet>(*this);
    for (const tagQvoConfListInfo& conf : confs) {
        if (updateType == kRemoved) updated->Erase(conf.confId);
        if (updateType == kWholeList || updateType == kAddedOrChanged) updated->Insert(conf);
    }
    return updated;
}

void SortConfSet::Insert(const tagQvoConfListInfo& conf) {
    // Replaces a conference already known, and must come before the search, whose position it
    // would invalidate.
    Erase(conf.confId);
    const auto position = std::ranges::upper_bound(m_confs, conf, IsEarlier);
    const auto arrays = std::make_shared<Arrays>();
    if (const auto& cycle = conf.cycleConfInfo; cycle.points) {
        arrays->points.assign(cycle.points, cycle.points + cycle.numOfPoint);
    }
    if (conf.subConfInfo) arrays->subConfs.assign(conf.subConfInfo, conf.subConfInfo + conf.numOfSubConf);

    // Goes first, since inserting into m_confs invalidates `position`.
    m_arrays.insert(m_arrays.begin() + (position - m_confs.begin()), arrays);
    const auto own = m_confs.insert(position, conf);
    // The copied record still points to the caller's arrays until this redirects it to its own.
    own->cycleConfInfo.points = arrays->points.data();
    own->cycleConfInfo.numOfPoint = static_cast<uint32_t>(arrays->points.size());
    own->subConfInfo = arrays->subConfs.data();
    own->numOfSubConf = static_cast<uint32_t>(arrays->subConfs.size());
}

void SortConfSet::Erase(const char* confId) {
    const auto conf = std::ranges::find(m_confs, std::string_view(confId), [](const tagQvoConfListInfo& one) {
        return copying::TextOf(one.confId);
    });
    if (conf == m_confs.end()) return;
    m_arrays.erase(m_arrays.begin() + (conf - m_confs.begin()));
    m_confs.erase(conf);
}
