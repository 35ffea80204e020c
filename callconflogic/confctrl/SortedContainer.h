#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "qvo/capi/member_records.h"

// The lists of people, by userId and in the orders in which the application sees them. Records stay in place
// until they are changed or removed. Logic thread only.

/// Participants. Order A is that of the attendee list, order B that of the videos.
class SortMemberMap {
public:
    /// Takes the place of an earlier record, which makes it return true.
    bool Add(const tagQvoMemberInfo& member);
    void Delete(uint32_t userId);
    void Clear();

    size_t Size() const;
    bool IsExistMem(uint32_t userId) const { return Find(userId) != nullptr; }
    const tagQvoMemberInfo* Find(uint32_t userId) const;  ///< null when there is nobody
    std::vector<const tagQvoMemberInfo*> InOrderA() const;
    std::vector<const tagQvoMemberInfo*> InOrderB() const;
};

/// The audience of a webinar.
class SortAudienceMap {
public:
    const tagQvoAudienceInfo* Find(uint32_t userId) const;
    std::vector<const tagQvoAudienceInfo*> InOrder() const;
};

/// The waiting room.
class SortWaitingMap {
public:
    std::vector<const tagQvoWaitingInfo*> InOrder() const;
};

/// The lists of the process. Who is in the conference stands in `audio` or in `video`.
struct MemberLists {
    static MemberLists& Get();

    SortMemberMap all;  ///< as the application knows them
    SortMemberMap audio;
    SortMemberMap video;
    SortMemberMap offline;
    SortMemberMap handsUp;
    SortMemberMap realAudio;  ///< shown among the videos although they have none
    SortAudienceMap audience;
    SortWaitingMap waiting;
};
