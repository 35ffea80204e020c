/*
 * Chooses what a recording with one picture shows and which incoming pictures fit that choice.
 * GetRecordViewInfo turns the current views into one view and a flag for the user's own camera;
 * NeedRecordRtcSvcFrame then tests a remote stream against that result. The SizeFilter passed in
 * remembers when the wanted size last came.
 */
#include "confctrl/record/RecordPolicy.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

namespace {

// Without a match the result is an empty view, whose isShown is false, so the caller goes on to
// its next choice.
RecordView FindUser(const RecordViews& views, uint32_t userId) {
    if (views.major.userId == userId) return views.major;
    if (views.local.userId == userId) return views.local;
    const auto normal = views.normal.find(userId);
    return normal == views.normal.end() ? RecordView() : normal->second;
}

}  // namespace

// Starting from now gives the right size half a second to arrive first.
SizeFilter::SizeFilter() : m_lastRightTime(VESK_GetSysRunTimeEx()) {}

bool SizeFilter::Takes(bool isRightSize) {
    constexpr uint64_t kPatienceMs = 500;
    const uint64_t now = VESK_GetSysRunTimeEx();
    if (isRightSize) m_lastRightTime = now;
    // With the right size last seen at 1000 ms, another size is refused at 1499 and taken from
    // 1500 on. Taking it leaves the time alone, so others keep passing until the right size
    // returns.
    return isRightSize || now >= m_lastRightTime + kPatienceMs;
}

RecordedView RtcRecorderPolicy::GetRecordViewInfo(const RecordViews& views, uint32_t selfUserId,
                                                  const std::function<bool(uint32_t userId)>& isInConf) {
    // The user may be in the large window as the speaker, but the user's own pictures do not come from the
    // conference.
    if (views.major.isShown && views.major.userId == selfUserId) return {views.local, true};
    const bool isSpeakersWindow = views.major.pid == kActiveSpeaker;
    if (views.major.isShown && (isSpeakersWindow || isInConf(views.major.userId)))
        return {views.major, false};
    if (!views.serverMultiPicture.pid.empty()) return {views.serverMultiPicture, false};
    if (views.maxSpeaker.pid.empty()) return {views.local, views.local.isShown || views.local.pid.empty()};

    const uint32_t speaker = views.maxSpeaker.userId;
    if (speaker == selfUserId) return {views.local, true};
    if (!isInConf(speaker)) return {views.local, true};
    if (RecordView view = FindUser(views, speaker); view.isShown) return {std::move(view), false};
    // The map is sorted by user id, so this is the lowest id in the conference, whether or not it
    // is in a window.
    const auto other =
        std::ranges::find_if(views.normal, isInConf, [](const auto& view) { return view.first; });
    if (other == views.normal.end()) {  // no video is watched, so the speaker's name is recorded
        RecordView nameOnly = views.maxSpeaker;
        nameOnly.isShown = false;  // the value is from the time when the speaker began
        return {std::move(nameOnly), false};
    }
    return {other->second, false};
}

bool RtcRecorderPolicy::NeedRecordRtcSvcFrame(const RecordedView& recorded, const std::string& rtcUserId,
                                              uint32_t streamWidth, uint32_t streamHeight,
                                              SizeFilter& sizes) {
    if (recorded.isLocal) return false;
    if (rtcUserId == kActiveSpeaker) return true;
    const RecordView& view = recorded.view;
    if (view.pid != rtcUserId) return false;

    const bool isRightSize = view.width == streamWidth && view.height == streamHeight;
    constexpr uint32_t kLogEvery = 300;
    static std::atomic<uint32_t> mismatches{0};
    // The counter is shared by all recordings and moves on mismatches alone: the first is logged,
    // then the 301st.
    if (!isRightSize && mismatches++ % kLogEvery == 0) {
        LOG(Warn) << "userId same,but frame ration, userId: " << rtcUserId
                  << "svcVideoViewInfo.width:" << view.width << "originWidth:" << streamWidth
                  << "svcVideoViewInfo.height:" << view.height << "originHeight:" << streamHeight;
    }
    return sizes.Takes(isRightSize);
}
