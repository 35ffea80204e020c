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
/// again. If there is none, this is a conference that has not begun: its handle is 0. Logic thread only,
/// except IsInSharing.
class DataConference {
public:
    DataConference(DataLogicManager& front, std::shared_ptr<DataStay> stay, DataConfSettings& settings);

    /// Ends the shares and leaves the conference. Later messages of this conference are dropped.
    void Leave();

    bool IsShared() const { return share.IsInScreenSharing() || board.IsWhiteboardActive(); }
    bool IsInSharing() const { return isIn && IsShared(); }
    /// Whether the user was in the data conference and is joining it again.
    bool IsComingBack() const { return !isIn && stay->hasBeenIn && join.HasBegun(); }
    /// Tells the recording whether a share is shown or will begin soon.
    void UpdateIsRecordData() const;

    DataLogicManager& front;
    const std::shared_ptr<DataStay> stay;
    DataConfSettings& settings;

    std::atomic<uint32_t> handle = 0;
    uint32_t askedUserId = 0;        ///< the user's number with which the conference was made
    uint32_t selfUserId = 0;         ///< the user's number among the members
    std::atomic<bool> isIn = false;  ///< joined, and ready for sharing
    /// Participants may control the user's screen; the library has been told so.
    bool canBeControlled = false;

    DataMemManager members;
    DataJoinService join{*this};
    DataShareService share{*this};
    DataWBService board{*this};
    OwnShare own{*this};
};
