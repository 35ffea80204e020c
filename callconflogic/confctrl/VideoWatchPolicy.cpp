/*
 * Turns the application's list of videos into the list that the engine receives, and keeps the
 * views held by CallbackToQvosdkHelper in step with it. CheckGeneralWatchParam must accept a list
 * first. WatchVideos then builds the views, hands them to the engine and gives the large one to
 * ShowInLargeWindow; if nothing is left to show, WatchNothing takes over. Refused engine calls are
 * repeated by m_watchAgain and m_hideAgain, and starting one kind stops the other. Between
 * watches, HandleRtcFloorAttendeeInfo moves the speaker's window to the new speaker.
 */
#include "confctrl/VideoWatchPolicy.h"

#include <algorithm>

#include "nmxadaptor/WatchLevels.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/control_records.h"
#include "qvo/private_records.h"
#include "qvo/sdk/quality_records.h"
#include "sipreg/LoginInfo.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

using QVOSDK::tagGeneralWatchItemParam;

namespace {

constexpr uint32_t kLargeView = 1;

/// Whether the video belongs in the large window: that of the speaker, or of one chosen participant.
bool IsSpecial(const tagGeneralWatchItemParam& item) {
    return item.watchType == QVOSDK::WATCH_SPEAKER || item.watchType == QVOSDK::WATCH_CHOSEN;
}

void PrintGeneralWatchParam(const std::vector<tagGeneralWatchItemParam>& items) {
    std::string text;
    for (const tagGeneralWatchItemParam& item : items) {
        text += ",userId:" + std::to_string(item.userId) + ",render:" + std::to_string(item.render) +
                ",watchType:" + std::to_string(item.watchType) +
                ",resolutionLevel:" + std::to_string(item.resolutionLevel) +
                ",displayMode:" + std::to_string(item.displayMode);
    }
    LOG(Info) << "generalWatch rtc start:" << text;
}

std::string Summary(const SvcBindDecoderInfo& view) {
    std::string text = "[" + std::to_string(view.userId) + ", " + std::to_string(view.ssrc) + ", " +
                       std::to_string(view.render) + ", " + std::to_string(view.width) + ", " +
                       std::to_string(view.height) + ", " + std::to_string(view.decFrameRate) +
                       ", combine coordinator: " + std::to_string(view.isCombined);
    for (const uint32_t coordinate : view.combineCoordinates) text += " " + std::to_string(coordinate);
    return text + ", decode width: " + std::to_string(view.decWidth) + "]";
}

/// A company can forbid pictures of the lowest level.
void RaiseLowestLevel(std::vector<tagGeneralWatchItemParam>& items) {
    // Changes the caller's list in place. Items at exactly 90P become 180P; all other levels stay
    // as they are.
    if (GetLoginInfo().corpResource.noLowestWatchLevel != 1) return;
    for (tagGeneralWatchItemParam& item : items) {
        if (item.resolutionLevel == QVO_WATCH_90P) item.resolutionLevel = QVO_WATCH_180P;
    }
}

SvcVideoViewInfo ViewOf(const tagGeneralWatchItemParam& item, const Resolution& maxSize) {
    SvcVideoViewInfo view;
    COPY_FIELDS(view, item, userId, render, watchType, renderView, decFrameRate, isCombined,
                combineCoordinates, decWidth, reserved1, displayMode);
    // Empty when the participant's camera is not known. WatchVideos relies on this to leave such
    // items out.
    view.pid = CameraIdOf(item.userId);
    Resolution size = GetRtcResolutionByLevel(item.resolutionLevel);
    PickSmallerResolution(maxSize, size);
    COPY_FIELDS(view, size, width, height);
    tagQvoMemberInfo member{};
    // A participant who is not found counts as having a closed camera, because && stops before the
    // zeroed record is read.
    view.isCameraOpen = GetMemberOrAudienceInfo(item.userId, &member) && member.cameraState == 1;
    return view;
}

/// The picture that the server composes. Its size is not limited, and the local recording shows it too.
SvcBindDecoderInfo ServerPicture(const tagGeneralWatchItemParam& item, uint32_t firstUserId) {
    SvcVideoViewInfo view;
    COPY_FIELDS(view, GetRtcResolutionByLevel(item.resolutionLevel), width, height);
    COPY_FIELDS(view, item, render, decFrameRate, displayMode);
    view.pid = CallbackToQvosdkHelper::GetServerMultiPicStreamId();
    view.isMultiPicture = 1;
    LOG(Info) << "add avc watch,pid " << view.pid << " width: " << view.width << " height: " << view.height
              << " userId: " << firstUserId;

    // The user id goes into the copy for the recording; the view returned for the engine is
    // identified by its pid and keeps the default user id.
    SvcVideoViewInfo recorded = view;
    recorded.userId = firstUserId;
    CallbackToQvosdkHelper::SetServerMultiPicVideoInfo(recorded);
    return view;
}

}  // namespace

// ---- What may be watched together ----

tagSDKERR VideoWatchPolicy::CheckGeneralWatchParam(const WatchItems& items) {
    PrintGeneralWatchParam(items);
    const auto check = [&]() -> tagSDKERR {
        if (items.size() > QVO_MAX_REMOTE_VIDEOS) return SDKERR_WATCH_TOO_MANY;
        bool hasSpecial = false;
        for (auto item = items.begin(); item != items.end(); ++item) {
            const auto hasSameWindow = [&](const WatchItem& other) { return other.render == item->render; };
            // Compares with earlier items only: windows 5, 6, 5 fail at the third item. A combined
            // item may share a window with those before it, but an uncombined one may not follow
            // in a window already used.
            if (!item->isCombined && std::any_of(items.begin(), item, hasSameWindow))
                return SDKERR_WATCH_REPEATED;
            if (IsSpecial(*item)) {
                // The speaker and a chosen participant count together, so one of each is refused
                // too.
                if (hasSpecial) return SDKERR_WATCH_MAIN_STREAM_TWICE;
                hasSpecial = true;
            } else if (item->userId == 0) {
                // An id of 0 is accepted for the large video, where it means the speaker. All
                // other items need one, including the composed picture of the server.
                return SDKERR_WATCH_MISSING_VALUE;
            }
        }
        return SDKERR_SUCCESS;
    };
    const tagSDKERR result = check();
    if (result != SDKERR_SUCCESS) LOG(Error) << "generalWatch param check result:" << result;
    return result;
}

// ---- Watching ----

tagSDKERR VideoWatchPolicy::WatchVideos(WatchItems& items) {
    CallbackToQvosdkHelper::SetServerMultiPicVideoInfo({});  // unless this list has it again
    if (items.empty()) return WatchNothing();
    const Resolution maxSize = GetMaxLookRatioByDeviceInfo(m_engine.isNmx);
    RaiseLowestLevel(items);

    std::vector<SvcBindDecoderInfo> views;  // the large video first, the others in the application's order
    std::map<uint32_t, SvcVideoViewInfo> normalViews;
    std::optional<SvcVideoViewInfo> special;
    std::string summary;
    uint32_t chosenUserId = 0;
    for (WatchItem& item : items) {
        // The speaker, not a certain participant.
        if (item.watchType == QVOSDK::WATCH_SPEAKER) item.userId = 0;
        if (item.watchType == QVOSDK::WATCH_CHOSEN) chosenUserId = item.userId;
        if (IsSpecial(item)) {
            // The check allows one special item at most, so this cannot replace an earlier one.
            special = ViewOf(item, maxSize);
            special->viewType = kLargeView;
        } else if (m_engine.isNmx && item.watchType == QVOSDK::WATCH_SERVER_MULTI_PIC) {
            views.push_back(ServerPicture(item, items.front().userId));
        } else {
            const SvcVideoViewInfo view = ViewOf(item, maxSize);
            // Without an id the engine would show the speaker.
            if (view.pid.empty()) {
                LOG(Warn) << "unknown participant, userId: " << item.userId;
                continue;
            }
            summary += Summary(view);
            views.push_back(view);
            // Keyed by user id: if a user appears twice, the map holds the later view while the
            // engine gets both.
            normalViews[item.userId] = view;
        }
    }
    CallbackToQvosdkHelper::SetSpecifiedAttendee(chosenUserId);
    // A chosen id other than 0 means that a special item was seen, so the optional has a value
    // here. The chosen participant is dropped if the camera is unknown. For the speaker an empty
    // pid is intended, and a chosen item with id 0 is handled as the speaker as well.
    if (chosenUserId != 0 && special->pid.empty()) special.reset();
    // Reached with a list that was not empty but whose participants were all unknown.
    if (views.empty() && !special) return WatchNothing();
    LOG(Info) << "watch rtc normal, [userId, ssrc, render, width, height]:" << summary;
    if (special) {
        LOG(Info) << "add rtc special watch, " << Summary(*special)
                  << ", dispalyMode: " << special->displayMode;
        // The large video goes first wherever the application listed it: 3, 5 and the large 7
        // become 7, 3, 5.
        views.insert(views.begin(), *special);
    }

    // A pending retry of hiding must end before the new list is set, or it would mute the videos
    // just asked for.
    m_hideAgain.Stop();
    m_watchAgain.After(m_engine.setAllSvcVideo(views));
    CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap(normalViews);
    ShowInLargeWindow(special);
    return SDKERR_SUCCESS;  // also after a refusal, because the videos are shown as soon as the engine
                            // accepts
}

tagSDKERR VideoWatchPolicy::WatchNothing() {
    LOG(Info) << "cancel rtc watch all";
    CallbackToQvosdkHelper::SetSpecifiedAttendee(0);
    // Stopped before hiding, because a late retry would bring the cancelled videos back.
    m_watchAgain.Stop();
    HideVideos();
    CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap({});
    ShowInLargeWindow({});
    return SDKERR_SUCCESS;
}

/// Retried until the engine accepts it; otherwise it would go on drawing into windows that may have been
/// closed.
void VideoWatchPolicy::HideVideos() {
    m_hideAgain.After(m_engine.muteAllRemoteVideo(true));
}

/// The last speaker is shown at once, until another participant speaks.
void VideoWatchPolicy::ShowInLargeWindow(const std::optional<SvcVideoViewInfo>& special) {
    // User id 0 marks the speaker's picture. Both fields are set on every call, so a window from
    // an earlier watch cannot be drawn into by the next change of speaker.
    m_isSpeakerWatched = special && special->userId == 0;
    m_speakerWindow = m_isSpeakerWatched ? special->render : 0;
    // Sent without a large video too, as an empty view with false, which replaces the one before.
    CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfo(special.value_or(SvcVideoViewInfo()),
                                                        special.has_value());
    if (!special) return;
    // m_zeroUserId is 0 until a first speaker has been reported; then there is nobody to show yet.
    if (special->userId == 0 && m_zeroUserId != 0) {
        LOG(Info) << "last m_zeroUserId: " << m_zeroUserId;
        CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfoByUserid(m_zeroUserId, special->render);
    }
    CallbackToQvosdkHelper::TellIfMajorViewIsEmpty();
}

void VideoWatchPolicy::HandleRtcFloorAttendeeInfo(uint32_t userId) {
    LOG(Info) << "userId = " << userId;
    // Stored before the test below, so that a later switch to the speaker's picture can start with
    // the last speaker.
    m_zeroUserId = userId;
    // In another room no video is watched until the user has chosen anew.
    if (!m_isSpeakerWatched || CurrentWishes().videos.empty()) return;
    CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfoByUserid(userId, m_speakerWindow);
}

/// Does nothing: the next general watch replaces the windows.
void VideoWatchPolicy::RemoveSvcVideoWin() {
    LOG(Info) << "start";
}
