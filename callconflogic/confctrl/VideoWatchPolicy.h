#pragma once

#include <optional>
#include <span>

#include "confctrl/IConfPolicy.h"
#include "msgcenter/Again.h"
#include "people/CurrentStay.h"
#include "told/VideoViewInfo.h"

class IConference;

/// What the watch policies of both media engines have in common: remote videos. Each general watch names all
/// of them anew, at most one of them large, and the engine always gets the whole list.
class VideoWatchPolicy : public IConfPolicy {
public:
    void RemoveSvcVideoWin() override;
    void HandleRtcFloorAttendeeInfo(uint32_t userId) override;
    uint32_t GetZeroUserId() override { return m_zeroUserId; }

    using WatchItem = QVOSDK::tagGeneralWatchItemParam;
    using WatchItems = std::vector<WatchItem>;
    /// Whether these videos may be watched together, in whatever conference.
    static tagSDKERR CheckGeneralWatchParam(const WatchItems& items);

protected:
    struct Engine {
        bool isNmx;  ///< has one picture composed by the server beside those of users
        tagSDKERR (*setAllSvcVideo)(std::span<const SvcBindDecoderInfo> views);
        tagSDKERR (*muteAllRemoteVideo)(bool isMute);
    };

    VideoWatchPolicy(IConference& conf, const Engine& engine) : m_conf(conf), m_engine(engine) {}

    /// For a list that has been checked. Returns what the engine says; 0 for an empty list.
    tagSDKERR WatchVideos(WatchItems& items);

    IConference& m_conf;

private:
    tagSDKERR WatchNothing();
    void HideVideos();
    void ShowInLargeWindow(const std::optional<SvcVideoViewInfo>& special);

    const Engine& m_engine;
    Again m_watchAgain{"VideoWatchPolicy::WatchVideos", [] { CurrentWayBack().WatchVideosAgain(); }};
    Again m_hideAgain{"VideoWatchPolicy::HideVideos", [this] { HideVideos(); }};
    uint32_t m_zeroUserId = 0;  // whom the picture of the speaker shows
    bool m_isSpeakerWatched = false;
    QvoWindowHandle m_speakerWindow = 0;  // where that picture is
};
