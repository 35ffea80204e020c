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

// The lists of people, by userId and in the orders in which the application sees them. A record never
// changes: a new one takes its place, and the old one lives as long as somebody holds it. Logic thread only.

template <class Record, size_t orders>
class SortedContainer {
public:
    using Ptr = std::shared_ptr<const Record>;
    using Order = std::vector<const Record*>;  ///< valid until the container changes

    /// Takes the place of an earlier record, which makes it return true.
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
    const Record* Find(uint32_t userId) const { return Share(userId).get(); }  ///< null when there is nobody
    Ptr Share(uint32_t userId) const {
        const auto found = m_records.find(userId);
        return found == m_records.end() ? nullptr : found->second;
    }

protected:
    using Before = bool (*)(const Record&, const Record&);

    /// Sorts in who has come since somebody last looked at this order.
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
        bool isOutdated = false;  ///< so many have come or changed that all are sorted anew
    };

    static void List(const Record* record, View& view) {
        constexpr size_t kWorthSortingAll = 8;
        view.isOutdated |= view.unsorted.size() >= view.sorted.size() / kWorthSortingAll;
        if (!view.isOutdated) view.unsorted.push_back(record);
    }

    /// Looking through the pointers is quicker than finding the record's place by its texts.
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
    /// Takes over what the server says is new; somebody unknown comes in with `record`.
    void Update(const tagCONFCTRL_S_AUDIENCE& entry, const tagQvoAudienceInfo& record);
    /// The record with what is new in the entry.
    static tagQvoAudienceInfo Renewed(const tagQvoAudienceInfo& record, const tagCONFCTRL_S_AUDIENCE& entry);
    uint32_t FindUserIdByRtcUserId(std::string_view rtcUserId) const;  ///< 0 for nobody
    void PrintSortList() const;                                        ///< to the log, unless it is long
};

/// The waiting room.
class SortWaitingMap : public SortedContainer<tagQvoWaitingInfo, 1> {
public:
    const Order& InOrder() const;
    /// As the audience's.
    void Update(const tagCONFCTRL_S_WAITING& entry, const tagQvoWaitingInfo& record);
};

/// Who shares: the one who began last, when there are several.
struct SharingParticipant {
    std::string participantId;  ///< empty: nobody
    uint32_t isSharing = 0;
    uint32_t hasRequestAnnotationCapability = 0;
    uint32_t isSelf = 0;
};

/// Whom the host has put before everybody, by userId; 0 for nobody. They stay until the server says
/// otherwise.
struct SpecialMembers {
    uint32_t host = 0;
    uint32_t broadcast = 0;
    uint32_t broadcastAuxPic = 0;
    uint32_t rollCall = 0;

    // The user's own part in it
    uint32_t isCreator = 0;
    uint32_t viewType = 0;
    uint32_t viewUserId = 0;  ///< whom he looks at while he is broadcast or called
};

/// The lists of the process. Who is in the conference stands in `audio` or in `video`.
struct MemberLists {
    static MemberLists& Get();
    void Delete(uint32_t userId);        ///< out of all of them
    void DeleteMember(uint32_t userId);  ///< out of those of participants

    SortMemberMap all;  ///< as the application knows them
    SortMemberMap audio;
    SortMemberMap video;
    SortMemberMap offline;  ///< who has left, or has not come, and may be called
    SortMemberMap handsUp;
    SortMemberMap realAudio;  ///< shown among the videos although they have none
    SortAudienceMap audience;
    SortAudienceMap audienceHandsUp;
    SortWaitingMap waiting;

    AssumedRejoins<tagQvoMemberInfo> rejoins;
    AssumedRejoins<tagQvoAudienceInfo> audienceRejoins;

    std::deque<uint32_t> leftInOrder;  ///< userIds of those offline; the one who left last is the last
    SpecialMembers special;
    SharingParticipant sharer;
};
