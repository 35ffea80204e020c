#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "conffactory/SleepWatch.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/join_payloads.h"
#include "people/CurrentStay.h"
#include "qvo/capi/control_records.h"
#include "util/Attempts.h"
#include "util/MediaRecords.h"

class IConference;
struct ConfInfoRecord;
struct tagQvoConfEndInfo;

/// Joins the conference again after a break, and restores what the user had: videos, recording, shares,
/// subtitles, language rooms. Meanwhile the application is told only of the reconnection.
/// Belongs to the user's Stay, and ends with it. Logic thread only.
class ConfReconnector final : public RejoinState {
public:
    explicit ConfReconnector(StayWishes& wishes);
    /// Returns the object of the current Stay.
    static ConfReconnector& GetInst();
    void Close();

    void NotifyReconnectStatusForConf(tagQvoReconnectStatusType status,
                                      tagQvoConfNetBreakReason reason) override;
    void RejoinConfByReconnect(RejoinType type) override;
    void RejoinWhenPossible(RejoinType type) override;
    /// Returns why the user could not come back after leaving the conference now, or 0. Whatever leaves a
    /// conference that works, in order to join it again, asks this first. A rejoin because of missing media
    /// does not, because nothing else may bring them back.
    static tagSDKERR ObstacleToRejoin();
    /// Whether RejoinWhenPossible would wait.
    bool MustWait(RejoinType type) const;
    void ReJoinFailedByReconnect(bool retry) override;
    bool IsEndOfBreak() const override;
    bool HandleRoomRefused(int result) override;
    bool RejoinAgain() override;
    void GiveUpMediaRoom() override;
    /// Joins the conference again if the user could not enter it from the waiting room or from a breakout
    /// conference, because the servers or the media room refused or did not answer. Returns false for a first
    /// join, and if a rejoin runs already.
    bool RejoinAfterFailedMove();
    /// Reports the usage event, while there is no conference object that would do so.
    void ReportLeave(int32_t leaveMode, int32_t result) const;
    /// The servers have refused a rejoin, or a viewer of a live webinar who has raised a hand.
    void NoteRefusal(int result);
    /// Whether this connection is the last one that the rejoin has left, or that has refused the media room.
    bool WasLastConnection(uint32_t confHandle) const { return confHandle && confHandle == m_lastConfHandle; }
    /// What tells a conference from the next one with the same id, in the answers to joins.
    struct ConfMarks {
        std::string startTime;  ///< all conferences of a series may have the same
        std::string roomId;     ///< of the media room; may be empty while the user waits
    };
    /// The servers have let the user into the waiting room of this conference, or a host has sent the user
    /// there.
    void NoteWaiting(const ConfMarks& conf) {
        if (!m_awaitedConf) m_awaitedConf = conf;
    }
    /// The servers have let the user into this conference, not only to wait.
    void HandleEntry(const ConfMarks& conf);
    void HandleConfirmed() override;
    void RejoinSuccessByReconnect();
    /// The user has asked to join, or the join goes on. From now on, the devices are closed if the computer
    /// sleeps for long.
    void LookForSleep();
    void StopLooking();  ///< the join has failed, and the user is in no conference
    void NoteInside();   ///< the user has joined or rejoined, or waits to be let in
    void AwaitList();    ///< from now on, a list of participants may confirm the conference
    void NoteSubscribedWhileWaiting() { m_lastAttempts = {}; }  ///< the attempts of the next break begin anew
    bool HasSlept() override { return m_everySecond.IsRunning() && m_sleep.IsSleepNew(); }
    void CheckSleep() override;
    /// Whether the computer has just woken from long sleep. Then the library does not join by itself: another
    /// conference may have the same id by now, and the user does not expect to be seen and heard there.
    bool HasSleptLong() { return m_sleep.HasSleptLong(); }
    /// The breakout conference closes, or does not exist any more: the next attempts join the main
    /// conference.
    void TurnToMainConf();
    /// Whether a rejoin runs, and another attempt follows if this one fails with this result.
    bool WillTryAgain(int result) const;
    /// Whether the conference has ended because of a break, or during a rejoin. Then the caller asks for the
    /// next attempt.
    bool NeedRejoinByReconnect(const tagQvoConfEndInfo& endInfo);
    void ClearReconnectInfo();
    void SetIsReconnectJoin(uint32_t isReconnectJoin) { m_reconnectInfo.isReconnectJoin = isReconnectJoin; }

    // ---- The user's wishes: kept over a break, … ----
    void SaveDataShareForReconnect(const DataShareParam& param) { m_wishes.share = param; }

    // ---- … and restored on the new connection ----
    void ReportAudioRecordStateByReconnect();
    static void ReportTelCallStateByReconnect();
    void RestoreHand() override;
    void RestoreWishes() override;
    void HandleReconnected();
    /// Renames the user, if the user has taken a name other than `known` since the join was sent.
    void RenameAsWished(const std::string& known, tagQvoRenameType type);
    void RestoreVideos() override;
    bool ReStartShareAfterReconnect() override;
    void GiveUpShare() override;

    // ---- Rejoining only the media room, on the NMX engine. Without a conference, these fail ----
    void NMXMediaSaveJoinRoomInfo(const MainRoomInfo& room, uint32_t isSupportE2E);
    tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room) override;
    tagSDKERR NMXMediaOneKeyJoin() override;
    tagSDKERR NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site,
                                    const tagQvoAuxDataJoinInfo& auxJoin, uint32_t cloudVrbkType) override;
    tagSDKERR NMXMediaRejoinFailed() override;
    /// Asks the engine to join the room that the servers have named last.
    tagSDKERR JoinMediaRoom(IConference& conf);

private:
    /// The media room to rejoin.
    struct RejoinRoom {
        std::string appId;
        std::string rtcUrl;
        MainRoomInfo info;
        uint32_t isSupportE2E = 0;
    };

    void OnRejoinMsg(const OkoMsgData& msg);
    void OnHeartHangup(const OkoMsgData& msg);

    bool IsBreakoutOver(int result) const;

    // One attempt
    void BeginAttempt(RejoinType type, uint32_t delay);
    void RejoinConfByReconnectAsync(RejoinType type);
    void UpdateRejoinParam();
    void GoOffAir() const;
    void EverySecond();
    void HandleLongSilence();
    static void KeepSpeakerClosed();
    void RejoinBreakoutConf();
    static void LeaveByRejoin();
    tagSDKERR JoinAgain();
    void HandleRefusal(tagSDKERR result);
    void EndRejoin();

    void NoteBreak();
    void SaveRejoinConfParam();
    void SaveLocalRecordInfo();
    void ReStartAfterReconnetForMedia();
    void ReStartAfterReconnetConfCtrl();
    void TellUnanswered(IConference& conf);
    static void NoteCloudBackground(ConfInfoRecord& detail, uint32_t cloudVrbkType);

    /// The servers have kept the user out of a locked conference although the user was inside before. Holds
    /// while the process runs, or until they let the user in.
    static inline bool s_areLocksFinal = false;
    bool m_isLockFinal = false;  // the same, but for this conference, also if the user was only a viewer
    static const MsgRow<ConfReconnector> kRows[];

    StayWishes& m_wishes;
    Attempts m_attempts;           // of this rejoin
    Attempts m_lastAttempts;       // of the last successful rejoin
    uint32_t m_keptOutSince = 0;   // the attempt from which on the servers have named a reason, or 0
    bool m_isRejoinAsked = false;  // an attempt is about to begin
    bool m_isTimeOver = false;     // it comes too late
    SleepWatch m_sleep;
    std::optional<RejoinType> m_dueRejoin;  // begins as soon as it can succeed
    uint64_t m_dueSince = 0;                // run time in milliseconds
    LogicTimer m_everySecond;               // from the request to join to the end of the stay
    int m_refusal = 0;                      // why the servers have refused the last attempt, or 0
    bool m_isFromWaitingRoom = false;       // the user waited to be let in when the rejoin began
    uint32_t m_lastConfHandle = 0;          // see WasLastConnection; 0 when the user has joined
    /// The conference in whose waiting room the user is.
    std::optional<ConfMarks> m_awaitedConf;
    /// The start of the conference that the user has entered last.
    std::optional<std::string> m_enteredStart;
    /// Ends the time in which the devices of a speaker in the audience may open again after a join.
    LogicTimer m_timeToReopen;
    LogicTimer m_silence;  // see IsConfUnconfirmed
    LogicTimer m_rejoinDelayTimer;
    int32_t m_delayedType = 0;

    RejoinRoom m_room;
    bool m_isLeavingRoom = false;  // the engine has not confirmed yet that it has left
    LogicTimer m_roomRejoinTimer;

    MsgTable<ConfReconnector> m_messages;
};
