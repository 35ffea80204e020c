// Reports about the quality of the videos, for each window.

#include <algorithm>

#include "people/CurrentStay.h"
#include "people/P2PConfRecord.h"
#include "people/SortedContainer.h"
#include "telemetry/UtEventNotify.h"
#include "told/Told.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// Stands for a window that has no rating: one that the engine left out, or whose user has no
// remembered level.
constexpr uint32_t kUnknownNetQuality = 4;

/// The large window and the small ones, with the callback that each belongs to.
template <class F>
void ForEachRemoteView(F visit) {
    // The visitor gets the stored records themselves, so what it writes stays. It must not add or
    // remove small windows, because the loop is running over normalViews. The user's own window is
    // not visited.
    Told& told = GetTold();
    visit(VideoView::Major, told.majorView);
    for (auto& [userId, view] : told.normalViews) visit(VideoView::Normal, view);
}

// Ties a field of the window's record to the callback method that reports it, so that Change can
// serve several values with the same code. Both must mean the same value, or the application would
// hear of the wrong one.
struct WindowValue {
    uint32_t SvcVideoViewInfo::*field;
    void (IQvoVideoInfoNotifyCallback::*method)(uint32_t, uint32_t);
    const char* label;
};
constexpr WindowValue kNetQuality{&SvcVideoViewInfo::netQualityLevel,
                                  &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged,
                                  ", netQualityLevel:"};
constexpr WindowValue kProcessCircle{&SvcVideoViewInfo::processCircle,
                                     &IQvoVideoInfoNotifyCallback::OnVideoProcessCircleChanged,
                                     ", processCircle:"};
constexpr WindowValue kStreamType{&SvcVideoViewInfo::streamType,
                                  &IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, ", streamType:"};

/// Keeps a changed value and reports it.
void Change(VideoView which, SvcVideoViewInfo& view, const WindowValue& windowValue, uint32_t value) {
    // The exchange stores the value and returns the old one. With 2 stored, a 3 is kept and
    // reported; a second 3 finds 3 and ends here.
    if (std::exchange(view.*windowValue.field, value) == value) return;
    LOG(Info) << "Update remote" << (which == VideoView::Major ? "Big" : "Small")
              << " video view info, userId:" << view.userId << windowValue.label << value;
    TellView(which, windowValue.method, view.userId, value);
}

/// Changes the value of each remote window with this handle.
void ChangeAt(QvoWindowHandle render, const WindowValue& windowValue, uint32_t value) {
    // The loop does not stop at the first match, so several windows with one handle all get the
    // value.
    ForEachRemoteView([&](VideoView which, SvcVideoViewInfo& view) {
        if (view.render == render) Change(which, view, windowValue, value);
    });
}

// Callers return before they store anything if one of the two callbacks is missing. The next value
// is then still compared with the last one that was reported.
bool HasRemoteCallbacks() {
    return Callback(VideoView::Major).Get() && Callback(VideoView::Normal).Get();
}

}  // namespace

/// The sizes are measured all the time, so only changes are reported.
void CallbackToQvosdkHelper::OnVideoResolutionChanged(std::vector<tagVideoResolutionItem> streams) {
    // Returning before the list is kept lets a callback that is set later receive the next list,
    // even if the sizes are the same as now.
    if (!Callback<IQvoConfStateNotifyCallback>().Get()) return;
    const auto isSame = [](const tagVideoResolutionItem& a, const tagVideoResolutionItem& b) {
        return a.userId == b.userId && a.isLocalData == b.isLocalData && a.width == b.width &&
               a.height == b.height;
    };
    auto& told = GetTold().videoResolutions;
    // Before the first report there is no list to compare with, so even an empty first list is
    // reported. The comparison includes the order: the same streams in another order count as a
    // change.
    if (told && std::ranges::equal(*told, streams, isSame)) return;
    // The copy must be made before the list is moved into the report below.
    told = streams;
    Tell(&IQvoConfStateNotifyCallback::OnConfVideoResolutionChanged,
         SharedList<tagVideoResolutionList>(std::move(streams)));
}

void CallbackToQvosdkHelper::OnNetQualityChanged(const std::vector<tagQvoWndNetQuality>& windows) {
    if (!HasRemoteCallbacks()) return;
    Told& told = GetTold();
    std::map<QvoWindowHandle, uint32_t> levelOfWindow;  // the last one, if a window is named several times
    for (const tagQvoWndNetQuality& window : windows) {
        levelOfWindow[window.render] = window.netQualityLevel;
        // The large window is handled inside the loop, so it gets each entry in turn, while the
        // small ones get the last entry. With entries 1 and 3 for one handle and 2 kept before,
        // the large window reports 1 and then 3, a small one only 3.
        if (window.render == told.majorView.render) {
            Change(VideoView::Major, told.majorView, kNetQuality, window.netQualityLevel);
        }
    }
    for (auto& [userId, view] : told.normalViews) {
        const auto level = levelOfWindow.find(view.render);
        if (level != levelOfWindow.end()) Change(VideoView::Normal, view, kNetQuality, level->second);
    }
    // The engine does not rate windows without pictures.
    ForEachRemoteView([&](VideoView which, SvcVideoViewInfo& view) {
        // A window counts as rated if the engine named it or if it shows video. One that shows
        // video but was not named keeps its level; the others with a user fall back to the unknown
        // level. User id 0 marks a window without a user.
        const bool isRated = levelOfWindow.contains(view.render) || view.streamType == STREAM_TYPE_VIDEO;
        if (view.userId != 0 && !isRated) Change(which, view, kNetQuality, kUnknownNetQuality);
    });
}

/// The value is also kept for windows that open later, because it is reported only when it changes.
void CallbackToQvosdkHelper::OnVideoNetQualityChanged(uint32_t userId, uint32_t netQualityLevel) {
    Told& told = GetTold();
    const bool isSelf = userId == told.Self().userId;
    const auto tell = [&](VideoView which) {
        TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, userId, netQualityLevel);
    };
    LOG(Info) << "userId:" << userId << ", netQualityLevel:" << netQualityLevel;

    bool isTold = false;
    // The user's own level also reaches the local window while its record does not carry the
    // user's id yet.
    if (isSelf || userId == told.localView.userId) {
        told.localView.netQualityLevel = netQualityLevel;
        tell(VideoView::Local);
        isTold = true;
    }
    // Here the level is reported without a comparison, unlike in Change. One user may have both a
    // large and a small window, and both are told.
    ForEachRemoteView([&](VideoView which, SvcVideoViewInfo& view) {
        if (view.userId != userId) return;
        view.netQualityLevel = netQualityLevel;
        tell(which);
        isTold = true;
    });

    tagAttendeeInfo attendee{};
    // A sharing user gets a report for the share view in addition to those for the windows.
    if (GetAttendeeByUserId(userId, &attendee) == SDKERR_SUCCESS && attendee.isSharing) {
        LOG(Info) << "Update recv share view info, userId:" << userId;
        tell(VideoView::Share);
    } else if (!isTold && P2PConfRecord::GetInstance().IsValid() && MemberLists::Get().all.Size() == 2) {
        LOG(Info) << "p2p conf, userId:" << userId;
        tell(isSelf ? VideoView::Local : VideoView::Major);
    }
    // RefrashVideoNetQualityInfo reads this map when windows have changed.
    told.netQualityLevels[userId] = netQualityLevel;
}

void CallbackToQvosdkHelper::RefrashVideoNetQualityInfo() {
    Told& told = GetTold();
    // Users who cannot be found or whose state is not 0 are removed first, so the loop below gives
    // their windows the unknown level instead of an old one.
    std::erase_if(told.netQualityLevels, [](const auto& entry) {
        tagAttendeeInfo attendee{};
        return GetAttendeeByUserId(entry.first, &attendee) != SDKERR_SUCCESS || attendee.state != 0;
    });
    ForEachRemoteView([&](VideoView which, SvcVideoViewInfo& view) {
        const auto known = told.netQualityLevels.find(view.userId);
        const uint32_t level = known != told.netQualityLevels.end() ? known->second : kUnknownNetQuality;
        // The check for user id 0 comes first, so a window without a user keeps its level
        // untouched. For the others the exchange stores the level even when no report follows.
        if (view.userId == 0 || std::exchange(view.netQualityLevel, level) == level) return;
        LOG(Info) << "Update remote" << (which == VideoView::Major ? "Big" : "Small")
                  << " video view quality level, userId:" << view.userId << ", netQualityLevel:" << level;
        // A small window's new level is kept and logged, but the callback hears only of the large
        // one.
        if (which == VideoView::Major)
            TellView(which, &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, view.userId, level);
    });
}

void CallbackToQvosdkHelper::ClearVideoQualityLevels() {
    LOG(Info) << "ClearVideoQualityLevels start";
    // The windows keep their levels for now. Unless new levels arrive before, the next
    // RefrashVideoNetQualityInfo finds no entries and sets them to unknown.
    GetTold().netQualityLevels.clear();
}

void CallbackToQvosdkHelper::OnLocalNetQualityChanged(uint32_t level) {
    Told& told = GetTold();
    const uint32_t userId = told.selfConstant.userId;
    // Without an id or a callback the level is not kept, so the same level is reported once both
    // are there. The comparison uses localNetQuality and not the window's level, because
    // OnVideoNetQualityChanged writes the latter as well.
    if (userId == 0 || !Callback(VideoView::Local).Get() || level == told.localNetQuality) return;
    told.localNetQuality = told.localView.netQualityLevel = level;
    TellView(VideoView::Local, &IQvoVideoInfoNotifyCallback::OnVideoNetQualityChanged, userId, level);
    UtEventNotify::AddUtEventLocalNetworkSignalLevel(level, {}, {}, {});
}

void CallbackToQvosdkHelper::OnPoorNetworkQualityNotify(const tagPoorNetWorkQualityInfo& info) {
    // Only the user's own state is kept, for RepeatPoorNetwork; that of others is just passed on.
    if (info.isSelf) GetTold().ownNetwork = info;
    Tell(&IQvoConfDeviceNotifyCallback::OnPoorNetworkQualityInfoNotify, &info);
}

void CallbackToQvosdkHelper::RepeatPoorNetwork() {
    if (!CurrentRejoin().isNetworkPoor) return;
    Tell(&IQvoConfDeviceNotifyCallback::OnPoorNetworkQualityInfoNotify, &GetTold().ownNetwork);
}

void CallbackToQvosdkHelper::OnVideoProcessCircleChanged(const tagQvoProcessCircle* info) {
    if (!HasRemoteCallbacks() || !info) return;
    ChangeAt(info->render, kProcessCircle, info->processCircle);
}

void CallbackToQvosdkHelper::OnMcuCaptureTypeChanged(const tagQvoCaptureTypeInfo* info) {
    if (!HasRemoteCallbacks() || !Callback(VideoView::Local).Get()) return;
    if (!info) return LOG(Warn) << "param null";
    // The many capture types shrink to two stream types: 0 means no stream, everything else video.
    const uint32_t streamType = info->captureType != 0 ? STREAM_TYPE_VIDEO : STREAM_TYPE_NONE;
    ChangeAt(info->handle, kStreamType, streamType);
    SvcVideoViewInfo& local = GetTold().localView;
    // The handle is compared first. If the exchange ran for another window's handle, it would
    // overwrite the local stream type.
    if (local.render != info->handle || std::exchange(local.streamType, streamType) == streamType) return;
    LOG(Info) << "Update local video view info, userId:" << local.userId << ", newStreamType:" << streamType;
    TellView(VideoView::Local, &IQvoVideoInfoNotifyCallback::OnVideoStreamTypeChanged, local.userId,
             streamType);
}

}  // namespace qvoconflogic
