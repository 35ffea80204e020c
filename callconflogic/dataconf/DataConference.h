#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "dataconf/DataJoinService.h"
#include "dataconf/DataMemManager.h"
#include "dataconf/DataShareService.h"
#include "dataconf/DataStay.h"
#include "dataconf/DataWBService.h"
#include "dataconf/OwnShare.h"

class DataLogicManager;

/// One conference of the data-conference library, from the search for its server until it is left or joined
/// anew. One that has not begun stands for none: its handle is 0. Logic thread only, but for IsInSharing.
class DataConference {
public:
    DataConference(DataLogicManager& front, std::shared_ptr<DataStay> stay, DataConfSettings& settings);

    /// Ends what is shared, and leaves. Nothing is heard of this conference any more.
    void Leave();

    bool IsShared() const { return share.IsInScreenSharing() || board.IsWhiteboardActive(); }
    bool IsInSharing() const { return isIn && IsShared(); }
    /// The user was in, and will be again.
    bool IsComingBack() const { return !isIn && stay->hasBeenIn && join.HasBegun(); }
    /// Recordings have pictures of what is shared, or soon will be.
    void UpdateIsRecordData() const;

    DataLogicManager& front;
    const std::shared_ptr<DataStay> stay;
    DataConfSettings& settings;

    std::atomic<uint32_t> handle = 0;
    uint32_t askedUserId = 0;        ///< that it was made with
    uint32_t selfUserId = 0;         ///< the user's, among the members
    std::atomic<bool> isIn = false;  ///< joined, and ready for sharing
    bool canBeControlled = false;    ///< the user's screen, by others: as the library was told

    DataMemManager members;
    DataJoinService join{*this};
    DataShareService share{*this};
    DataWBService board{*this};
    OwnShare own{*this};
};
