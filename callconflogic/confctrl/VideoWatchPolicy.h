#pragma once

#include <optional>
#include <span>

#include "confctrl/IConfPolicy.h"
#include "msgcenter/Again.h"
#include "people/CurrentStay.h"
#include "told/VideoViewInfo.h"

class IConference;

/// What the watch policies of both media engines have in common: remote videos. Each general watch names all
/// videos anew, at most one of them large, and the engine always gets the whole list.
class VideoWatchPolicy : public IConfPolicy {
public:
    void RemoveSvcVideoWin() override;
    void HandleRtcFloorAttendeeInfo(uint32_t userId) override;
    uint32_t GetZeroUserId() override { return m_zeroUserId; }

    using WatchItem = QVOSDK::tagGeneralWatchItemParam;
    using WatchItems = std::vector<WatchItem>;
    /// Whether these videos may be watched together. That does not depend on the conference.
    static tagSDKERR CheckGeneralWatchParam(const WatchItems& items);

protected:
    struct Engine {
        bool isNmx;  ///< the server also sends one composed picture
        tagSDKERR (*setAllSvcVideo)(std::span<const SvcBindDecoderInfo> views);
        tagSDKERR (*muteAllRemoteVideo)(bool isMute);
    };

    VideoWatchPolicy(IConference& conf, const Engine& engine) : m_conf(conf), m_engine(engine) {}

    /// `items` must have been checked. Returns 0 also if the engine refuses them, because this is repeated.
    tagSDKERR WatchVideos(WatchItems& items);

    IConference& m_conf;

private:
    tagSDKERR WatchNothing();
    void HideVideos();
    void ShowInLargeWindow(const std::optional<SvcVideoViewInfo>& special);

    const Engine& m_engine;
    Again m_watchAgain{"VideoWatchPolicy::WatchVideos", [] { CurrentRejoin().RestoreVideos(); }};
    Again m_hideAgain{"VideoWatchPolicy::HideVideos", [this] { HideVideos(); }};
    uint32_t m_zeroUserId = 0;  // the participant in the picture of the speaker
    bool m_isSpeakerWatched = false;
    QvoWindowHandle m_speakerWindow = 0;  // the window of that picture
};
