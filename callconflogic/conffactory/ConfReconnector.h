#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "confctrl/CurrentStay.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "nmxadaptor/MediaRecords.h"
#include "oko_confctrl/join_payloads.h"

class IConference;
struct ConfInfoRecord;
struct tagQvoConfEndInfo;
struct tagQvoSignatureInfo;

/// Joins the conference again after a break, up to three times, and gives the user back what he had: videos,
/// recording, shares, subtitles, rooms of languages. Meanwhile the application hears of the reconnection
/// only. Belongs to the user's stay, and ends with it. Logic thread only.
class ConfReconnector final : public WayBack {
public:
    explicit ConfReconnector(StayWishes& wishes);
    /// That of the user's stay, or of one that has not begun.
    static ConfReconnector& GetInst();
    void Close();

    void NotifyReconnectStatusForConf(uint32_t status, tagQvoConfNetBreakReason reason) override;
    void RejoinConfByReconnect(int32_t type) override;
    void ReJoinFailedByReconnect(bool retry) override;
    bool HandleRoomRefused(int result) override;
    bool RejoinOnceMore() override;
    void GiveUpMediaRoom() override;
    void RejoinSuccessByReconnect();
    /// Whether the conference that has ended did so because of a break. Then the caller asks for the rejoin.
    bool NeedRejoinByReconnect(const tagQvoConfEndInfo& endInfo);
    void ClearReconnectInfo();
    void SetIsReconnectJoin(uint32_t isReconnectJoin) { m_reconnectInfo.isReconnectJoin = isReconnectJoin; }

    // ---- What the user wants: kept while the old connection still stands and between two, … ----
    static void SetTelCallStatus(uint32_t status) { s_telCallStatus = status; }
    static uint32_t GetTelCallStatus() { return s_telCallStatus; }
    void ForgetShare() { m_wishes.ForgetShare(); }
    void SaveDataShareForReconnect(const DataShareParam& param) { m_wishes.share = param; }
    void SaveReconnectAudioRecordState(uint32_t state) { m_wishes.audioRecordState = state; }

    // ---- … and started again on the new one ----
    void ReportAudioRecordStateByReconnect() const;
    static void ReportTelCallStateByReconnect();
    void RestoreWishes() override;
    void WatchVideosAgain() override;
    bool ReStartShareAfterReconnect() override;

    // ---- The media room alone, on the NMX engine. Results: 0, or a failure without a conference ----
    void NMXMediaSaveJoinRoomInfo(const tagQvoSignatureInfo& joinResult);
    tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room);
    static void NMXMediaRegisterCallBack();
    tagSDKERR NMXMediaOneKeyJoin();
    tagSDKERR NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site,
                                    const tagQvoAuxDataJoinInfo& auxJoin, uint32_t cloudVrbkType);
    tagSDKERR NMXMediaRejoinFailed();

    // ---- The rooms of interpreted languages ----
    void NMXMediaInterpretLeaveRoomForReJoin();
    /// Asks for a new signature of a room that the user had to leave.
    tagSDKERR NMXMediaInterpretRefreshSignature(const std::string& roomId);
    void NMXMediaInterpretReJoinRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& result);
    void NMXMediaInterpretReJoinSuccess(const std::string& roomId);
    void NMXMediaInterpretReJoinFailed(const std::string& roomId);
    bool IsRejoiningInterpretRoom() const;
    void NMXMediaInterpretWorkStateRecord(const std::string& roomId, uint32_t state);
    void NMXMediaInterpretSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType);
    struct OriginalChannel {
        uint32_t isInclude = 0;
        uint32_t subType = 0;
    };
    OriginalChannel GetOriginalChannelRecord() const { return m_originalChannel; }
    /// While a new signature is awaited, the user's languages cannot be changed.
    void AwaitInterpretSignature() { m_signatureTimer.Start(kSignatureTimeout); }
    void ClearInterpretSignatureRefresh() { m_signatureTimer.Stop(); }
    void ClearInterpretRejoin();  ///< the user has left these rooms for good
    bool IsInterpretSignatureRefreshing() const { return m_signatureTimer.IsRunning(); }
    void HandleNoInterpretSignature();  ///< the user hears the original sound from now on

private:
    /// The media room to join again.
    struct RejoinRoom {
        std::string appId;
        std::string rtcUrl;
        MainRoomInfo info;
        uint32_t isSupportE2E = 0;
    };
    /// A room of a language that had to be left.
    struct LeftRoom {
        InterpretRoomInfo info;
        bool isRejoining = false;  ///< the engine has been asked
    };

    void OnRejoinMsg(const OkoMsgData& msg);
    void OnHeartHangup(const OkoMsgData& msg);

    // One attempt
    void RejoinConfByReconnectAsync(int32_t type);
    bool HasRejoinParam();
    void RejoinBreakoutConf(int32_t type);
    static void LeaveByRejoin();
    tagSDKERR JoinAgain();
    tagSDKERR JoinMediaRoom(IConference& conf);
    void HandleRefusal(tagSDKERR result);
    void EndRejoin();

    void SaveRejoinConfParam();
    void SaveLocalRecordInfo();
    void ReStartAfterReconnetForMedia();
    void ReStartAfterReconnetConfCtrl();
    static void ReportRoomRejoined(const ConfInfoRecord& detail);
    static void RestoreMediaSite(ConfInfoRecord& detail, const tagQvoMrcNegoInfo& nego,
                                 const tagQvoMediaSiteInfo& site);
    static void RestoreCloudBackground(ConfInfoRecord& detail, uint32_t cloudVrbkType);

    LeftRoom* FindLeftRoom(const std::string& roomId);
    bool HasLeftRoom() const;
    void LeaveRoomForRejoin(uint32_t index, InterpretRole role);
    void RestoreWorkState(const std::string& roomId) const;

    static const MsgRow<ConfReconnector> kRows[];

    static constexpr uint32_t kSignatureTimeout = 30000;  // ms
    static inline uint32_t s_telCallStatus = 0;           // of the user's phone, whatever the conference

    StayWishes& m_wishes;
    uint32_t m_lastRejoinCount = 0;  // of the series that has brought the user back
    bool m_isRejoinAsked = false;    // an attempt is about to begin
    LogicTimer m_rejoinDelayTimer;
    int32_t m_delayedType = 0;

    RejoinRoom m_room;
    LogicTimer m_roomRejoinTimer;
    std::array<LeftRoom, 3> m_interpretRooms;               // by NMXAdaptor::RoomIndex
    std::map<std::string, uint32_t> m_interpretWorkStates;  // by room
    OriginalChannel m_originalChannel;
    LogicTimer m_signatureTimer;  // runs while a new signature is awaited

    MsgTable<ConfReconnector> m_messages;
};
