/*
 * Turns each measurement of the user's streams into counts of bad and good samples and decides
 * from them what the application, the signal level display and the other participants are told.
 * HandlePoorNetworkQualityCheck runs one check: Sample updates the counts in `m_told`, the two
 * ReasonTo methods choose a reason, the reports go out, and TrimCounts prepares the counts for the
 * next check. The counts in `m_told` are thus always current, while its qualities and statistics
 * stay as the application was last told. Reports to participants take a second path: they wait in
 * `m_prepared` until a timer fires, and `m_sent` holds what the server really received.
 */
#include "confctrl/media/OwnQuality.h"

#include <algorithm>

#include "confctrl/IConference.h"
#include "confctrl/media/QualityReport.h"
#include "confctrl/media/QualitySettings.h"
#include "confctrl/media/SpeakerWatch.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "people/SortedContainer.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

// Starts no timer here; it only converts seconds into samples in RepeatCount, so it has to match
// the pace at which the checks are really called. A value below 1000 would make the division there
// one by zero.
constexpr uint32_t kCheckInterval = 2000;  // milliseconds
constexpr uint32_t kNoStreamSeconds = 5;

/// Why the user's network is reported. The numbers are for the log.
enum Reason : uint32_t {
    // Has to stay 0, because HandlePoorNetworkQualityCheck takes any other value as an order to
    // report.
    kNoReason = 0,
    // To the other participants
    kBroadcastBad = 1,
    kBroadcastHeldBack = 2,  ///< the sound was bad already, but the user did not speak
    // The one broadcast reason that changes how the report is made: it is sent even if the levels
    // are the same as before.
    kBroadcastStillBad = 3,
    kBroadcastGood = 4,
    kBroadcastShareEnded = 5,
    // To the application
    kReportBad = 11,
    kReportSendingStillBad = 12,
    kReportReceivingStillBad = 13,
    kReportGood = 14,
    kReportNothingReceived = 15,
    kReportReceivingAgain = 16,
};

/// How many bad or good samples it takes until a network counts as bad, or as good again.
uint32_t RequiredSamples() {
    return QualitySettings::Get().reportOfQosCount;
}

bool IsMicrophoneOpen() {
    return DeviceManager::GetInstance().m_micDetail.IsOpen();
}

/// After how many bad samples a report is repeated.
uint32_t RepeatCount() {
    QualitySettings& settings = QualitySettings::Get();
    // Seconds become samples. With 120 seconds this is 120 / 2 = 60; a setting of 0 or 1 gives 0
    // and is replaced below, in the settings themselves, so the warning is not logged again at
    // each call.
    uint32_t period = settings.repeatReportOfDuration / (kCheckInterval / 1000);
    if (period == 0) {
        LOG(Warn) << "m_repeatReportOfDuration: " << settings.repeatReportOfDuration;
        settings.repeatReportOfDuration = 120;
        period = 60;
    }
    // The required samples are added because TrimCounts sets the count back to them, not to 0,
    // after a repetition. With 60 and 3, the first repetition comes at 63 bad samples; the count
    // then returns to 3 and needs another 60, or two minutes.
    return period + settings.reportOfQosCount;
}

template <class Stats>
UtStreamStats StatsOf(const Stats& stats) {
    return {stats.packetLoss, stats.delay, stats.jitter};
}

}  // namespace

// The report is picked up when the timer fires, not when it is started, so the newest `m_prepared`
// is sent. `m_sent` changes only here during normal reporting.
OwnQuality::OwnQuality(IConference& conf, const SpeakerWatch& speakers)
    : m_conf(conf),
      m_speakers(speakers),
      m_broadcastTimer("NMXConfMediaManager::StartTimerBroadQualityToCMS", [this] {
          m_sent = m_prepared;
          BroadQualityToCMS(m_sent);
      }) {}

void OwnQuality::Stop() {
    // Without a running timer nothing is waiting, and the recorded qualities must stay: they may
    // differ from `m_sent` on purpose, when bad sound was held back.
    if (!m_broadcastTimer.IsRunning()) return;
    m_broadcastTimer.Stop();
    m_prepared = m_sent;
    // ReasonToBroadcast compares with these two. If they kept the values of the dropped report,
    // the participants would count as told and the bad network would not be reported as new.
    m_broadcastAudio = m_sent.audio.status;
    m_broadcastShare = m_sent.share.status;
}

// Hands over `m_sent`, not `m_prepared`. While a report is waiting, the broadcast qualities
// already belong to that report and do not fit `m_sent`; Stop brings them into line.
OwnQuality::Told OwnQuality::GetTold() const {
    return {m_told, m_broadcastAudio, m_broadcastShare, m_isNoStreamTold, m_sent};
}

void OwnQuality::ContinueFrom(const Told& told) {
    m_told = told.network;
    m_broadcastAudio = told.broadcastAudio;
    m_broadcastShare = told.broadcastShare;
    m_isNoStreamTold = told.isNoStreamTold;
    m_prepared = m_sent = told.sent;
    // The flag is not handed over but derived: the sound was recorded as bad, yet the report sent
    // called it good, so it was held back.
    m_isBadAudioUnreported = m_broadcastAudio >= kBadQuality && m_sent.audio.status < kBadQuality;
}

// `m_told` stays, since the user's own network and what the application knows of it do not depend
// on the other participants.
void OwnQuality::ForgetOthers() {
    m_prepared = m_sent = {};
    m_broadcastAudio = m_broadcastShare = 0;
    m_isBadAudioUnreported = false;
    m_isFirstCheck = true;  // the level beside the user's own picture begins anew as well
}

void OwnQuality::HandlePoorNetworkQualityCheck(const Measured& measured) {
    const bool isSelfProving = IsSelfProvingEnabled();
    const Network now = Sample(measured, isSelfProving);
    // Both reasons are determined before `m_told` is overwritten, because they compare the sample
    // with what was told last, and before TrimCounts, because a repetition is recognised by the
    // untrimmed count.
    const uint32_t upStepCnt = ReasonToBroadcast(now);
    const uint32_t stepCnt = ReasonToReport(now, isSelfProving, measured.noStreamSeconds);
    LOG(Info) << "upStepCnt = " << upStepCnt << ", stepCnt = " << stepCnt
              << ", bReportQualityBadToUI = " << (stepCnt != 0)
              << ", bBroadQualityToParticipants = " << (upStepCnt != 0)
              << ", m_noStreamBadNet = " << m_isNoStreamTold
              << ", m_audioBadButNoBroadCast = " << m_isBadAudioUnreported;
    LOG(Info) << "IsLocalNetWorkQualityBad() = " << IsLocalNetWorkQualityBad()
              << ", IsOneSendStreamContinueBad(enableSelfProving) = "
              << IsOneStreamContinueBad(&Medium::send, isSelfProving)
              << ", IsOneRecvStreamContinueBad() = " << IsOneStreamContinueBad(&Medium::recv, false)
              << ", IsOneSendStreamBad(enableSelfProving) = " << IsOneStreamBad(&Medium::send, isSelfProving)
              << ", IsOneRecvStreamBad() = " << IsOneStreamBad(&Medium::recv, false)
              << ", IsAllStreamContineNormal(enableSelfProving) = "
              << IsAllStreamContineNormal(isSelfProving);
    ShowSignalLevel(now);

    if (stepCnt) {
        // Only a report replaces the qualities in `m_told`. The counts survive the assignment
        // because Count has copied them into `now`.
        m_told = now;
        ReportToUI();
    }
    if (upStepCnt) ReportToParticipants(now, upStepCnt == kBroadcastStillBad);
    // Has to come last: it lowers the very counts by which the steps above recognise a repetition
    // or a lack of processor time.
    TrimCounts(isSelfProving);
}

// ---- One sample ----

OwnQuality::Network OwnQuality::Sample(const Measured& measured, bool isSelfProving) {
    const QualitySettings& settings = QualitySettings::Get();
    Network now;
    const auto takeWorst = [&](Stream& worst, std::span<const tagQvoAudioStreamInfo> streams) {
        for (const tagQvoAudioStreamInfo& stream : streams) {
            const uint32_t quality = FindQualityEntryIndex(settings.audio, stream);
            // With `>=`, even a stream of quality 0 is taken over and sets `exists`; with `>` a
            // perfect stream would look like none. Higher numbers are worse, and of equal streams
            // the last one supplies the statistics.
            if (quality >= worst.quality) worst = {true, quality, StatsOf(stream)};
        }
    };
    for (const auto& [roomId, room] : measured.rooms) {
        takeWorst(now.audio.send, room.Sent());
        takeWorst(now.audio.recv, room.Received());
    }
    // Only the quality is set, not `exists`. Silence therefore raises the bad count, but without a
    // received stream it cannot lead to kReportBad; ReasonToReport has a reason of its own for it.
    if (measured.noStreamSeconds >= kNoStreamSeconds) now.audio.recv.quality = kWorstQuality;
    Count(m_told.audio, now.audio);

    if (isSelfProving) {
        const MediaQualityReport& proven = measured.serverMeasuredVideo;
        Stream& send = now.video.send;
        // A status above the known range is treated as good, so that it is not counted as a bad
        // sample.
        send.quality = proven.status <= kWorstQuality ? proven.status : 0;
        send.stats = StatsOf(proven);
        // The server's record does not say whether video is sent. An entirely empty one is taken
        // as no stream.
        send.exists = send.quality >= kBadQuality || proven.packetLoss || proven.delay || proven.jitter;
        Count(m_told.video, now.video);
    }

    for (const tagQvoShareStreamInfo& share : measured.shares) {
        const bool isEmpty = share.width == 0 && share.packetLoss == 0 && share.delay == 0;
        if (isEmpty) continue;  // in a data conference, nothing is shared
        Stream& stream = share.isRecvShare ? now.share.recv : now.share.send;
        stream = {true, FindQualityEntryIndex(settings.share, share), StatsOf(share)};
    }
    Count(m_told.share, now.share);
    return now;
}

// Runs once for each medium and check. A missing stream has quality 0 and so counts as a good
// sample, which lets the counts recover after a stream has ended.
void OwnQuality::Count(Medium& told, Medium& now) {
    for (const Direction direction : {&Medium::send, &Medium::recv}) {
        Stream& kept = told.*direction;
        Stream& sample = now.*direction;
        if (sample.quality >= kBadQuality) {
            ++kept.badCount;
            kept.goodCount = 0;
        } else if (++kept.goodCount >= RequiredSamples()) {
            kept.badCount = 0;
        }
        sample.badCount = kept.badCount;
        sample.goodCount = kept.goodCount;
    }
}

// ---- Whether to report, and why ----

uint32_t OwnQuality::ReasonToBroadcast(const Network& now) const {
    // These are the measured qualities at the last report, even where the participants were sent a
    // better level. A network whose report was held back is therefore not "told good", and
    // kBroadcastHeldBack can follow.
    const bool isToldGood = m_broadcastAudio < kBadQuality && m_broadcastShare < kBadQuality;
    const bool isBad = (now.audio.send.exists || now.share.send.exists) &&
                       IsOneStreamBad(&Medium::send, false) && !IsOneStreamBadByPerformance(&Medium::send);
    const bool isHeardOrSeen =
        IsMicrophoneOpen() || NMXAdaptor::RtcGetShareComputerSound() || now.share.send.exists;
    const auto isGood = [](const Medium& medium) { return medium.send.goodCount >= RequiredSamples(); };

    if (isToldGood && isBad && isHeardOrSeen) return kBroadcastBad;
    // Does not wait for good samples: once the share is gone, its bad level has no meaning for the
    // others.
    if (m_broadcastShare >= kBadQuality && !now.share.send.exists) return kBroadcastShareEnded;
    // Applies at each check while the microphone is open and the sound stays bad, so the report
    // follows soon after the user begins to speak. ReportToParticipants decides whether that is
    // the case.
    if (!isToldGood && isBad && IsMicrophoneOpen() && m_isBadAudioUnreported) return kBroadcastHeldBack;
    if (IsOneStreamContinueBad(&Medium::send, false)) return kBroadcastStillBad;
    if (!isToldGood && isGood(m_told.audio) && isGood(m_told.share)) return kBroadcastGood;
    return kNoReason;
}

uint32_t OwnQuality::ReasonToReport(const Network& now, bool isSelfProving, uint32_t noStreamSeconds) {
    const bool isSending =
        now.audio.send.exists || now.share.send.exists || (isSelfProving && now.video.send.exists);
    const bool isReceiving = now.audio.recv.exists || now.share.recv.exists;
    const bool isBad = (isSending && IsOneStreamBad(&Medium::send, isSelfProving)) ||
                       (isReceiving && IsOneStreamBad(&Medium::recv, false));

    // Only the change from good to bad gets this reason. Once bad qualities are in `m_told`,
    // further reports come from the repetitions below.
    if (isBad && !IsLocalNetWorkQualityBad() && !IsOneStreamBadByPerformance(&Medium::send) &&
        !IsOneStreamBadByPerformance(&Medium::recv)) {
        return kReportBad;
    }
    if (IsOneStreamContinueBad(&Medium::send, isSelfProving)) return kReportSendingStillBad;
    if (IsOneStreamContinueBad(&Medium::recv, false)) return kReportReceivingStillBad;
    // `isNetworkPoor` may have been set before the user was moved to the waiting room.
    const bool isToldBad = IsLocalNetWorkQualityBad() || CurrentRejoin().isNetworkPoor;
    if (isToldBad && IsAllStreamContineNormal(isSelfProving)) return kReportGood;
    // Below 5 seconds nothing is reported, and the all-clear needs exactly 0. Values of 1 to 4
    // leave the state as it is, so short gaps do not make it flip.
    if (noStreamSeconds >= kNoStreamSeconds) {
        m_isNoStreamTold = true;
        return kReportNothingReceived;
    }
    // Reported at once, without waiting for a series of good samples. The report carries the
    // current sample, which replaces the worst quality told before.
    if (m_isNoStreamTold && noStreamSeconds == 0) {
        m_isNoStreamTold = false;
        return kReportReceivingAgain;
    }
    return kNoReason;
}

template <class Test>
bool OwnQuality::AnyOf(bool withVideo, Test test) const {
    return test(m_told.audio) || test(m_told.share) || (withVideo && test(m_told.video));
}

// Looks at the qualities, which are those of the last report, so the answer is what the
// application believes and not what was just measured. The other tests below look at the counts,
// which are current.
bool OwnQuality::IsLocalNetWorkQualityBad() const {
    return AnyOf(true, [](const Medium& medium) {
        return medium.send.quality >= kBadQuality || medium.recv.quality >= kBadQuality;
    });
}

bool OwnQuality::IsOneStreamBad(Direction direction, bool withVideo) const {
    return AnyOf(withVideo,
                 [&](const Medium& medium) { return (medium.*direction).badCount >= RequiredSamples(); });
}

bool OwnQuality::IsOneStreamContinueBad(Direction direction, bool withVideo) const {
    const uint32_t repeatCount = RepeatCount();
    return repeatCount != 0 && AnyOf(withVideo, [&](const Medium& medium) {
               const uint32_t count = (medium.*direction).badCount;
               // Without the test for 0, a stream with no bad samples would count as due for
               // repetition, since 0 is divisible by everything.
               return count != 0 && count % repeatCount == 0;
           });
}

/// If a stream turns bad while the logic thread gets too little processor time, that says nothing about the
/// network.
bool OwnQuality::IsOneStreamBadByPerformance(Direction direction) const {
    const uint32_t audio = (m_told.audio.*direction).badCount;
    const uint32_t video = (m_told.video.*direction).badCount;
    const uint32_t share = (m_told.share.*direction).badCount;
    const uint32_t most = std::max({audio, video, share});
    // Only the first two checks at which a stream counts as bad can be excused, with 3 required
    // samples those with 3 or 4. A network that has been bad for longer is reported in spite of
    // the delay.
    if (most < RequiredSamples() || most > RequiredSamples() + 1 || !Track_IsMainThreadDelay()) return false;
    LOG(Info) << "audio.badCnt=" << audio << " video.badCnt=" << video << " share.badCnt=" << share;
    return true;
}

bool OwnQuality::IsAllStreamContineNormal(bool withVideo) const {
    return !AnyOf(withVideo, [](const Medium& medium) {
        return medium.send.goodCount < RequiredSamples() || medium.recv.goodCount < RequiredSamples();
    });
}

/// After a repeated report, the bad samples are counted for the next repetition. After a lack of processor
/// time, the count begins at 0.
void OwnQuality::TrimCounts(bool isSelfProving) {
    for (const Direction direction : {&Medium::send, &Medium::recv}) {
        // Determined before any count is changed. Video is included for sending only, just as in
        // ReasonToReport, so the same repetition is recognised.
        const bool isRepeated =
            IsOneStreamContinueBad(direction, isSelfProving && direction == &Medium::send);
        const auto limit = [&](uint32_t most) {
            for (Medium* medium : {&m_told.audio, &m_told.video, &m_told.share}) {
                uint32_t& count = (medium->*direction).badCount;
                count = std::min(count, most);
            }
        };
        if (isRepeated) limit(RequiredSamples());
        if (IsOneStreamBadByPerformance(direction)) limit(0);
    }
}

// ---- The level beside the user's own picture ----

void OwnQuality::ShowSignalLevel(const Network& now) {
    if (SelfUserId() == 0) return;  // the user has no userId before the first list
    // Video is left out, so ReportToUI has to leave it out of `m_shownQuality` as well.
    const uint32_t quality = std::max(
        {now.audio.send.quality, now.audio.recv.quality, now.share.send.quality, now.share.recv.quality});
    if (quality >= kBadQuality &&
        (IsOneStreamBadByPerformance(&Medium::send) || IsOneStreamBadByPerformance(&Medium::recv))) {
        return;
    }
    // The stability test stands first so that the sample is recorded even at the first check,
    // which shows its level at once instead of waiting for a full window.
    if (!IsQualityLevelChangeStable(quality) && !m_isFirstCheck) return;
    if (std::exchange(m_isFirstCheck, false)) m_shownQuality = quality;
    LOG(Info) << "curAudioQualityInfo.sendQuality = " << now.audio.send.quality
              << ", curAudioQualityInfo.recvQuality = " << now.audio.recv.quality
              << ", curVideoQualityInfo.sendQuality = " << now.video.send.quality
              << ", curShareQualityInfo.sendQuality = " << now.share.send.quality
              << ", curShareQualityInfo.recvQuality = " << now.share.recv.quality;
    CallbackToQvosdkHelper::OnVideoNetQualityChanged(SelfUserId(), SignalLevelOf(quality));
    ReportSignalLevel(SignalLevelOf(quality), now);
}

/// True if the last samples were all better than the shown quality, or all worse.
bool OwnQuality::IsQualityLevelChangeStable(uint32_t quality) {
    // At least three samples, even if fewer are required elsewhere. With 0 shown, the samples 1,
    // 2, 1 are all worse and change the shown quality to 1, the latest; 1, 0, 2 change nothing,
    // because 0 is among them.
    const size_t window = std::max(RequiredSamples(), 3u);
    m_recentQualities.push_back(quality);
    while (m_recentQualities.size() > window) m_recentQualities.pop_front();
    if (m_recentQualities.size() < window) return false;
    const auto [best, worst] = std::ranges::minmax(m_recentQualities);
    if (best <= m_shownQuality && worst >= m_shownQuality) return false;
    // The next change needs a full window of new samples, so the level cannot change at each
    // check.
    m_recentQualities.clear();
    m_shownQuality = quality;
    return true;
}

/// Sends a usage event, but not too often for the same level.
void OwnQuality::ReportSignalLevel(uint32_t signalLevel, const Network& network) {
    constexpr uint64_t kMinInterval = 6000;  // milliseconds
    const uint64_t now = VESK_GetSysRunTimeEx();
    // A different level is sent at once; only the same one has to wait six seconds.
    if (signalLevel == m_reportedSignalLevel && now - m_signalLevelTime < kMinInterval) return;
    m_reportedSignalLevel = signalLevel;
    m_signalLevelTime = now;
    const auto stats = [](const Medium& medium) {
        return UtMediaStats{medium.send.stats, medium.recv.stats};
    };
    UtEventNotify::AddUtEventLocalNetworkSignalLevel(static_cast<int32_t>(signalLevel), stats(network.audio),
                                                     stats(network.video), stats(network.share));
}

// ---- Telling the application ----

void OwnQuality::ReportToUI() {
    const auto worse = [](const Medium& medium) -> MediaQualityReport {
        // The report has one entry for each medium, so the worse direction stands for both. If
        // they are equal, sending is taken.
        const Stream& stream = medium.send.quality >= medium.recv.quality ? medium.send : medium.recv;
        return {stream.stats.packetLoss, stream.stats.delay, stream.stats.jitter, stream.quality};
    };
    const CmsQualityReport report{worse(m_told.audio), worse(m_told.video), worse(m_told.share)};
    // ShowSignalLevel compares with this.
    m_shownQuality = std::max(report.audio.status, report.share.status);
    const uint32_t signalLevel = SignalLevelOf(WorstStatus(report));
    CallbackToQvosdkHelper::OnVideoNetQualityChanged(SelfUserId(), signalLevel);
    TellPoorNetwork(SelfUserId(), true, report);
    // Kept outside this object so that ReasonToReport can still give the all-clear when a new
    // object, whose `m_told` starts as good, takes over.
    CurrentRejoin().isNetworkPoor = WorstStatus(report) >= kBadQuality;
    ReportSignalLevel(signalLevel, m_told);
}

uint32_t OwnQuality::SelfUserId() const {
    return m_conf.GetConfDetail().m_selfInfo.userId;
}

// ---- Telling the other participants ----

void OwnQuality::ReportToParticipants(const Network& now, bool isRepeated) {
    // Returns before the broadcast qualities are recorded, so the participants do not count as
    // told, and a bad network is still new once reports are allowed.
    if (IsSelfProvingEnabled() || !IsBroadcastOn()) {
        LOG(Info) << "enableSelfProving = " << IsSelfProvingEnabled()
                  << ", m_broadToCMSSwitchForZimtel = " << m_mediaStatusSwitch
                  << ", m_broadToCMSSwitchForMeeting = " << QualitySettings::Get().qualityBroadcastToCMS
                  << ", m_enableQosBroadcast = " << QualitySettings::Get().enableQosBroadcast;
        return;
    }
    // Recorded as measured, before the levels are softened below. Otherwise a held-back report
    // would look like a good network and kBroadcastBad would return at each check.
    m_broadcastAudio = now.audio.send.quality;
    m_broadcastShare = now.share.send.quality;
    // The server has no level for "not good".
    const auto levelOf = [](const Medium& medium) {
        return medium.send.quality >= kBadQuality ? medium.send.quality : 0;
    };
    uint32_t audioLevel = levelOf(now.audio);
    uint32_t shareLevel = levelOf(now.share);

    // Bad sound does not matter while the user does not speak.
    if (audioLevel != 0 && shareLevel == 0) {
        const int32_t isVad = Cfg(CFG_IS_VOICE_SENT, 1);
        const bool isNeedNotify = m_speakers.IsMainSpeaker(SelfUserId());
        // Sound is held back only if the last prepared report did not already call it bad. A user
        // who merely stops speaking thus does not make the others believe that the network has
        // recovered.
        m_isBadAudioUnreported = !(isNeedNotify && isVad) && m_prepared.audio.status < kBadQuality;
        if (m_isBadAudioUnreported) {
            LOG(Info) << "change audio to good. audioStatus: " << audioLevel
                      << ", max speaker: " << m_speakers.GetMaxSpeakerUserId() << ", isVad: " << isVad
                      << ", isNeedNotify: " << isNeedNotify;
            audioLevel = 0;
        }
    }
    const size_t curSize = MemberLists::Get().video.Size();
    const uint32_t maxParticipantNums = QualitySettings::Get().maxParticipantNums;
    if (curSize > maxParticipantNums) {
        LOG(Info) << "participants exceeds. change to good! curSize=" << curSize
                  << " m_maxParticipantNums:" << maxParticipantNums;
        // If a bad level was reported while there were fewer participants, this differs from it
        // and takes it back; after that, the comparison below stops further reports, except
        // repetitions.
        audioLevel = shareLevel = 0;
    }
    // Compared with `m_prepared` rather than `m_sent`, so a report still waiting for the timer
    // also counts as made.
    if (!isRepeated && m_prepared.audio.status == audioLevel && m_prepared.share.status == shareLevel) {
        LOG(Info) << "no change. return. tempAudioLevel: " << audioLevel
                  << ", tempShareLevel: " << shareLevel;
        return;
    }
    const auto report = [](const Medium& medium, uint32_t level) -> MediaQualityReport {
        const UtStreamStats& stats = medium.send.stats;
        return {stats.packetLoss, stats.delay, stats.jitter, level};
    };
    // Video keeps its statistics but always has level 0, since its quality plays no part in the
    // reports to participants.
    m_prepared = {report(now.audio, audioLevel), report(now.video, 0), report(now.share, shareLevel)};

    // If the network is bad for many participants, their reports are spread over some time.
    constexpr uint32_t kLongestDelay = 2000;  // milliseconds
    m_broadcastTimer.Start(VESK_Random() % kLongestDelay);
}

void OwnQuality::BroadQualityToCMS(const CmsQualityReport& report) const {
    LOG(Info) << "broad to cms, audio status: " << report.audio.status
              << ", video status: " << report.video.status << ", share status: " << report.share.status;
    oko_confctrl_report_poor_network_quality(m_conf.GetConfDetail().confHandle, report);
    UtEventNotify::AddUtEventReportPoorNetwordQuality("up", report);
}

bool OwnQuality::IsBroadcastOn() const {
    const QualitySettings& settings = QualitySettings::Get();
    return m_mediaStatusSwitch || settings.qualityBroadcastToCMS || settings.enableQosBroadcast;
}

bool OwnQuality::SetMediaStatusSwitch(uint32_t enable) {
    LOG(Info) << "m_broadToCMSSwitchForZimtel: " << enable;
    // True for a change from 0 to 1, but not for 1 to 1 or 1 to 0. Taking back an earlier report
    // after switching off is left to HandleBroadcastSwitchChange.
    return std::exchange(m_mediaStatusSwitch, enable) != enable && enable != 0;
}

void OwnQuality::HandleBroadcastSwitchChange() {
    if (IsBroadcastOn()) return;
    // Stopped first, so that a waiting report of a bad network does not follow the all-clear.
    m_broadcastTimer.Stop();
    m_prepared = {};
    m_broadcastAudio = m_broadcastShare = 0;
    // Only what was really sent has to be taken back. If the last report was good, or there was
    // none, the server hears nothing.
    if (WorstStatus(std::exchange(m_sent, {})) < kBadQuality) return;
    LOG(Info) << "broad to cms, all status normal";
    BroadQualityToCMS(m_prepared);
}
