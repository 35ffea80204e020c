#include "dataconf/DataConference.h"

#include "dataconf/ShareFollower.h"

DataConference::DataConference(DataLogicManager& manager, std::shared_ptr<DataStay> theStay,
                               DataConfSettings& theSettings)
    : front(manager), stay(std::move(theStay)), settings(theSettings) {}

void DataConference::Leave() {
    const bool wasShared = IsShared();
    own.Leave();
    share.Leave();
    board.Leave();
    join.Leave();
    isIn = false;
    handle = 0;
    if (wasShared) UpdateIsRecordData();
}

void DataConference::UpdateIsRecordData() const {
    ShareFollower::Get().SetIsRecordData(IsShared() || own.IsUnderWay());
}
