#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

/// A view of the application, with the participant whose video it shows. Without a participant id it shows
/// none.
struct RecordView {
    uint32_t userId = 0;
    std::string pid;
    uint32_t width = 0;
    uint32_t height = 0;
    bool isShown = false;  ///< in a window
};

/// All views at one moment.
struct RecordViews {
    RecordView major;
    RecordView local;
    RecordView maxSpeaker;
    RecordView serverMultiPicture;
    std::map<uint32_t, RecordView> normal;  ///< by user id
    /// The participant in the large window, also while that follows the speaker.
    uint32_t majorUserId = 0;
};

struct RecordedView {
    RecordView view;
    bool isLocal = true;
};

/// Picks the pictures for one place in the recording by their size. A participant may send two sizes, for two
/// windows. But if the network is poor, only another size than the one asked for may arrive. So other sizes
/// are taken when none of the right one has come for half a second. Any thread.
class SizeFilter {
public:
    SizeFilter();
    bool Takes(bool isRightSize);

private:
    std::atomic<uint64_t> m_lastRightTime;  // run time, in ms
};

/// Picks the one video that a recording with a single picture shows.
class RtcRecorderPolicy {
public:
    /// The engine's user id of a video that follows the speaker.
    static constexpr char kActiveSpeaker[] = "0";

    /// `isInConf` tells whether a participant is in the conference.
    static RecordedView GetRecordViewInfo(const RecordViews& views, uint32_t selfUserId,
                                          const std::function<bool(uint32_t userId)>& isInConf);
    /// Whether a remote picture is the one to record.
    static bool NeedRecordRtcSvcFrame(const RecordedView& recorded, const std::string& rtcUserId,
                                      uint32_t streamWidth, uint32_t streamHeight, SizeFilter& sizes);
};
