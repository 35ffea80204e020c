#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/join_payloads.h"
#include "people/CurrentStay.h"
#include "qvo/capi/control_records.h"
#include "util/MediaRecords.h"

class IConference;
struct ConfInfoRecord;
struct tagQvoConfEndInfo;

/// Joins the conference again after a break, up to three times, and gives the user back what he had: videos,
/// recording, shares, subtitles, rooms of languages. Meanwhile the application hears of the reconnection
/// only. Belongs to the user's stay, and ends with it. Logic thread only.
class ConfReconnector final : public WayBack {
public:
    explicit ConfReconnector(StayWishes& wishes);
    /// That of the user's stay, or of one that has not begun.
    static ConfReconnector& GetInst();
    void Close();

    void NotifyReconnectStatusForConf(tagQvoReconnectStatusType status,
                                      tagQvoConfNetBreakReason reason) override;
    void RejoinConfByReconnect(RejoinType type) override;
    void ReJoinFailedByReconnect(bool retry) override;
    bool IsEndOfBreak() const override;
    bool HandleRoomRefused(int result) override;
    bool RejoinOnceMore() override;
    void GiveUpMediaRoom() override;
    /// Nobody answers who was let in from the door or returns from a group, or his media room does not, or he
    /// cannot even ask. The conference goes on: he joins it again. False for a first join, and for who is on
    /// his way back.
    bool RejoinAfterFailedMove();
    /// To telemetry, while there is no conference object that could.
    void ReportLeave(int32_t leaveMode, int32_t result) const;
    void NoteRefusal(int result) { m_isConfOver = result == SDKERR_SERVER_NO_SUCH_CONF; }
    /// Whether he has left this connection last, or was refused its media room, on a way that goes on.
    bool WasLastIn(uint32_t confHandle) const { return confHandle && confHandle == m_lastConf; }
    void RejoinSuccessByReconnect();
    void NoteInside();                                    ///< the user is in, or at the door, or there again
    void NoteHeardAtTheDoor() { m_lastRejoinCount = 0; }  ///< the next break has attempts of its own
    /// The breakout conference closes, or is gone: the next attempts lead to the main one.
    void TurnToMainConf();
    /// The user is on his way back, and another attempt follows if this one fails.
    bool IsToTryAgain() const;
    /// Whether the conference that has ended did so because of a break. Then the caller asks for the rejoin.
    bool NeedRejoinByReconnect(const tagQvoConfEndInfo& endInfo);
    void ClearReconnectInfo();
    void SetIsReconnectJoin(uint32_t isReconnectJoin) { m_reconnectInfo.isReconnectJoin = isReconnectJoin; }

    // ---- What the user wants: kept while the old connection still stands and between two, … ----
    void SaveDataShareForReconnect(const DataShareParam& param) { m_wishes.share = param; }

    // ---- … and started again on the new one ----
    void ReportAudioRecordStateByReconnect();
    static void ReportTelCallStateByReconnect();
    void RaiseHandAgain() override;
    void RestoreWishes() override;
    void HandleLineBack();
    /// When he has taken another name than is known there since the join was sent.
    void RenameAsWished(const std::string& known, tagQvoRenameType type);
    void WatchVideosAgain() override;
    bool ReStartShareAfterReconnect() override;
    void GiveUpShare() override;

    // ---- The media room alone, on the NMX engine. Results: 0, or a failure without a conference ----
    void NMXMediaSaveJoinRoomInfo(const MainRoomInfo& room, uint32_t isSupportE2E);
    tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room) override;
    tagSDKERR NMXMediaOneKeyJoin() override;
    tagSDKERR NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site,
                                    const tagQvoAuxDataJoinInfo& auxJoin, uint32_t cloudVrbkType) override;
    tagSDKERR NMXMediaRejoinFailed() override;

private:
    /// The media room to join again.
    struct RejoinRoom {
        std::string appId;
        std::string rtcUrl;
        MainRoomInfo info;
        uint32_t isSupportE2E = 0;
    };

    void OnRejoinMsg(const OkoMsgData& msg);
    void OnHeartHangup(const OkoMsgData& msg);

    // One attempt
    void RejoinConfByReconnectAsync(RejoinType type);
    void UpdateRejoinParam();
    bool HasSleptLong() const;
    void RejoinBreakoutConf();
    static void LeaveByRejoin();
    tagSDKERR JoinAgain();
    tagSDKERR JoinMediaRoom(IConference& conf);
    void HandleRefusal(tagSDKERR result);
    void EndRejoin();

    void NoteBreak();
    void SaveRejoinConfParam();
    void SaveLocalRecordInfo();
    void ReStartAfterReconnetForMedia();
    void ReStartAfterReconnetConfCtrl();
    void TellUnanswered(IConference& conf);
    static void NoteCloudBackground(ConfInfoRecord& detail, uint32_t cloudVrbkType);

    static const MsgRow<ConfReconnector> kRows[];

    StayWishes& m_wishes;
    uint32_t m_lastRejoinCount = 0;       // of the series that has brought the user back
    bool m_isRejoinAsked = false;         // an attempt is about to begin
    std::optional<int64_t> m_timeAsleep;  // the computer's, when the user came in last
    bool m_isHandSeenTo = false;          // on this connection
    bool m_isConfOver = false;            // as the servers have answered the last attempt
    uint32_t m_lastConf = 0;              // a handle, until he is in
    LogicTimer m_rejoinDelayTimer;
    int32_t m_delayedType = 0;

    RejoinRoom m_room;
    bool m_isLeavingRoom = false;  // the engine has still to say that it has left
    LogicTimer m_roomRejoinTimer;

    MsgTable<ConfReconnector> m_messages;
};
