// Reports about the waiting room, and about webinars that are watched as a live stream.

#include <cstring>
#include <utility>

#include "telemetry/UtEventNotify.h"
#include "told/Told.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

tagWaitingRoomInfo ForApplication(const tagQvoWaitingRoomInfo& room) {
    tagWaitingRoomInfo info{};
    // Fields that are not named here stay zero. imType is not taken from the room and is 1 in each
    // record given out.
    COPY_FIELDS(info, room, confId, confSubject, waitingRoomNotice, confText24, confText32, confText188);
    info.imType = 1;
    return info;
}

}  // namespace

void CallbackToQvosdkHelper::OnWaitingRoomInfoNotify(const tagQvoWaitingRoomInfo* info) {
    LOG(Info) << "OnWaitingRoomInfoNotify ";
    if (!info) return;
    tagQvoWaitingRoomInfo& told = GetTold().waitingRoom;
    // The former record is needed after the overwriting, to compare the rooms and to bring back
    // the subject.
    const tagQvoWaitingRoomInfo before = std::exchange(told, *info);
    // A subject is carried over within one room only. If room A had a subject and the next notice
    // for A has none, the old one stays; a notice for room B without a subject leaves it empty.
    const bool isSameRoom = strcmp(told.confId, before.confId) == 0;
    // the subject comes only with the answer to the join
    if (isSameRoom && !*told.confSubject) COPY_FIELDS(told, before, confSubject);
    // Made from the merged record and not from *info, which may lack the subject.
    // GetWaitingRoomInfo gives the same answer.
    const tagWaitingRoomInfo room = ForApplication(told);
    Tell(&IQvoConfMgrNotifyCallback::OnWaitingRoomInfoNotify, &room);
}

int CallbackToQvosdkHelper::GetWaitingRoomInfo(tagWaitingRoomInfo* info) {
    *info = ForApplication(GetTold().waitingRoom);
    // Succeeds even if no room has been reported yet. The caller must pass a valid pointer, as it
    // is written to without a test.
    return SDKERR_SUCCESS;
}

void CallbackToQvosdkHelper::OnWaitingRoomDynamicInfoNotify(const tagWaitingRoomDynamicInfo* info) {
    LOG(Info) << "OnWaitingRoomDynamicInfoNotify ";
    if (!info) return;
    tagWaitingRoomDynamicInfo& told = GetTold().waitingRoomDynamic;
    // Must come before the assignment, because it needs the former imType beside the new one.
    UtEventNotify::AddUtEventImTypeChange(told.imType, info->imType, "waitingRoomDynamicInfo");
    told = *info;
    Tell(&IQvoConfMgrNotifyCallback::OnWaitingRoomDynamicInfoNotify, info);
}

tagWaitingRoomDynamicInfo CallbackToQvosdkHelper::GetWaitingRoomDynamicInfo() {
    return GetTold().waitingRoomDynamic;
}

void CallbackToQvosdkHelper::OnWaitingRoomManagerList(std::vector<tagWaitingRoomManagerInfo> managers) {
    LOG(Info) << "OnWaitingRoomManagerList ";
    // Replaced before the report, which takes its list from GetWaitingRoomManagerList and so shows
    // the new managers.
    GetTold().waitingRoomManagers.Replace(std::move(managers));
    Tell(&IQvoConfMgrNotifyCallback::OnWaitingRoomManagerListChangedNotify,
         SharedList<tagWaitingRoomManagerList>(GetWaitingRoomManagerList()));
}

CallbackToQvosdkHelper::List<tagWaitingRoomManagerInfo> CallbackToQvosdkHelper::GetWaitingRoomManagerList() {
    return GetTold().waitingRoomManagers.Share();
}

void CallbackToQvosdkHelper::OnLiveWebinarAudienceInfo(const tagLiveWebinarInfo* info) {
    if (!info) return;
    LOG(Info) << "OnLiveWebinarAudienceInfo, isLiveWebinarAudience: " << info->isLiveWebinarAudience;
    // Kept and told at each call, even if nothing differs, unlike the share's state below.
    GetTold().liveWebinar = *info;
    Tell(&IQvoConfStateNotifyCallback::OnLiveWebinarAudienceInfo, info);
}

void CallbackToQvosdkHelper::OnShareStateForLiveWebinarAudience(const tagLiveWebinarShareInfo* info) {
    if (!info) return;
    LOG(Info) << "audienceShareInfo.userId: " << info->userId;
    tagLiveWebinarShareInfo& told = GetTold().liveWebinarShare;
    // Only these three fields decide whether the share has changed. If another field differs, the
    // new record is neither stored nor told.
    const auto key = [](const tagLiveWebinarShareInfo& share) {
        return std::tuple(share.userId, share.isInSharing, copying::TextOf(share.name));
    };
    if (key(told) == key(*info)) return LOG(Info) << "no change, return";
    told = *info;
    Tell(&IQvoConfStateNotifyCallback::OnShareStateForLiveWebinarAudience, info);
}

}  // namespace qvoconflogic
