#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "oko_confctrl/participant_records.h"
#include "people/AssumedRejoins.h"
#include "qvo/capi/member_records.h"

// The lists of participants, by userId and in the orders in which the application sees them. A record never
// changes: a new one replaces it, and the old one lives as long as a caller holds it. Logic thread only.

template <class Record, size_t orders>
class SortedContainer {
public:
    using Ptr = std::shared_ptr<const Record>;
    using Order = std::vector<const Record*>;  ///< valid until the container changes

    /// Replaces an earlier record with the same userId. Returns whether there was one.
    bool Add(Ptr record) {
        Ptr& place = m_records[record->userId];
        const bool isKnown = place != nullptr;
        if (isKnown) Unlist(place.get());
        for (View& view : m_views) List(record.get(), view);
        place = std::move(record);
        return isKnown;
    }
    bool Add(const Record& record) { return Add(std::make_shared<const Record>(record)); }
    void Delete(uint32_t userId) {
        const auto found = m_records.find(userId);
        if (found == m_records.end()) return;
        Unlist(found->second.get());
        m_records.erase(found);
    }
    void Clear() {
        m_records.clear();
        m_views = {};
    }

    size_t Size() const { return m_records.size(); }
    const Record* Find(uint32_t userId) const { return Share(userId).get(); }  ///< null if unknown
    Ptr Share(uint32_t userId) const {
        const auto found = m_records.find(userId);
        return found == m_records.end() ? nullptr : found->second;
    }

protected:
    using Before = bool (*)(const Record&, const Record&);

    /// Sorts in the records that were added since the last call for this order.
    const Order& Sorted(size_t index, Before isBefore) const {
        auto& [sorted, unsorted, isOutdated] = m_views[index];
        const auto before = [isBefore](const Record* a, const Record* b) { return isBefore(*a, *b); };
        if (isOutdated) {
            sorted.clear();
            for (const auto& [userId, record] : m_records) sorted.push_back(record.get());
            std::sort(sorted.begin(), sorted.end(), before);
        } else {
            for (const Record* record : unsorted) {
                sorted.insert(std::upper_bound(sorted.begin(), sorted.end(), record, before), record);
            }
        }
        isOutdated = false;
        unsorted.clear();
        return sorted;
    }

private:
    struct View {
        Order sorted;
        Order unsorted;
        /// Many records were added since the last sort. It is quicker to sort all records anew than to sort
        /// these in.
        bool isOutdated = false;
    };

    static void List(const Record* record, View& view) {
        constexpr size_t kWorthSortingAll = 8;
        view.isOutdated |= view.unsorted.size() >= view.sorted.size() / kWorthSortingAll;
        if (!view.isOutdated) view.unsorted.push_back(record);
    }

    /// Comparing pointers one by one is quicker than a binary search, which compares texts.
    void Unlist(const Record* record) {
        for (View& view : m_views) {
            if (view.isOutdated) continue;
            for (Order* order : {&view.unsorted, &view.sorted}) {
                const auto found = std::find(order->begin(), order->end(), record);
                if (found == order->end()) continue;
                order->erase(found);
                break;
            }
        }
    }

    std::unordered_map<uint32_t, Ptr> m_records;
    mutable std::array<View, orders> m_views;
};

/// Participants. Order A is that of the attendee list, order B that of the videos.
class SortMemberMap : public SortedContainer<tagQvoMemberInfo, 2> {
public:
    bool IsExistMem(uint32_t userId) const { return Find(userId) != nullptr; }
    const Order& InOrderA() const;
    const Order& InOrderB() const;
};

/// The audience of a webinar.
class SortAudienceMap : public SortedContainer<tagQvoAudienceInfo, 1> {
public:
    const Order& InOrder() const;
    /// Applies the changes in `entry`. An unknown participant is added with `record`.
    void Update(const tagCONFCTRL_S_AUDIENCE& entry, const tagQvoAudienceInfo& record);
    /// Returns `record` with the changes in `entry`.
    static tagQvoAudienceInfo Renewed(const tagQvoAudienceInfo& record, const tagCONFCTRL_S_AUDIENCE& entry);
    uint32_t FindUserIdByRtcUserId(std::string_view rtcUserId) const;  ///< 0 if unknown
    void PrintSortList() const;  ///< writes the list to the log, unless it is long
};

/// The waiting room.
class SortWaitingMap : public SortedContainer<tagQvoWaitingInfo, 1> {
public:
    const Order& InOrder() const;
    /// Like SortAudienceMap::Update.
    void Update(const tagCONFCTRL_S_WAITING& entry, const tagQvoWaitingInfo& record);
};

/// The participant who shares. If there are several, the last one to begin.
struct SharingParticipant {
    std::string participantId;  ///< empty if nothing is shared
    uint32_t isSharing = 0;
    uint32_t hasRequestAnnotationCapability = 0;
    uint32_t isSelf = 0;
};

/// The host, and the participants that the host shows to all others, by userId. 0 if there is none.
/// They stay until the servers report a change.
struct SpecialMembers {
    uint32_t host = 0;
    uint32_t broadcast = 0;
    uint32_t broadcastAuxPic = 0;
    uint32_t rollCall = 0;

    // Reported about the user
    uint32_t isCreator = 0;
    uint32_t viewType = 0;
    /// The participant whom the user watches while being broadcast or called by name.
    uint32_t viewUserId = 0;
};

/// All lists. A participant who is in the conference is in `audio` or in `video`.
struct MemberLists {
    static MemberLists& Get();
    /// Removes the participant from all lists.
    void Delete(uint32_t userId);
    /// The same, but not from the lists of the audience and the waiting room.
    void DeleteMember(uint32_t userId);

    SortMemberMap all;  ///< all that the application was told of
    SortMemberMap audio;
    SortMemberMap video;
    /// Participants who have left or have not joined yet, and can be called.
    SortMemberMap offline;
    SortMemberMap handsUp;
    SortMemberMap realAudio;  ///< without video, but shown among the videos
    SortAudienceMap audience;
    SortAudienceMap audienceHandsUp;
    SortWaitingMap waiting;

    AssumedRejoins<tagQvoMemberInfo> rejoins;
    AssumedRejoins<tagQvoAudienceInfo> audienceRejoins;

    /// The userIds in `offline`. The last one to leave is the last entry.
    std::deque<uint32_t> leftInOrder;
    SpecialMembers special;
    SharingParticipant sharer;
};
