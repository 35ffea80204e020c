#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "nmxadaptor/MediaRecords.h"
#include "oko_confctrl/join_payloads.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/quality_records.h"
#include "util/Secret.h"

class IConference;
struct ConfInfoRecord;
struct tagQvoConfEndInfo;
struct tagQvoSignatureInfo;

/// Why the conference is joined again.
enum RejoinType : int32_t {
    REJOIN_ROOM_FAILED = 0,  ///< the media room alone could not be joined again
    REJOIN_NO_STREAM = 1,
    REJOIN_CONF_ENDED = 2,  ///< without a reason, soon after a break
    REJOIN_MEDIA_LOST = 3,
    REJOIN_MEDIA_ROOM = 5,  ///< the media room alone is joined again
    REJOIN_HEARTBEAT = 7,
    REJOIN_RUNNING_MODE = 9,
};

/// Why a link is thought to be broken, for usage events.
enum tagQvoConfNetBreakReason : uint32_t {
    BREAK_NO_STREAM = 1,
    BREAK_MEDIA_LOST = 3,
    BREAK_WEBSOCKET = 4,
    BREAK_TOLD_BY_APP = 5,
    BREAK_MEDIA_ROOM = 6,
};

/// What the user shares, with the names that starting a share has for it.
struct DataShareParam {
    uint32_t shareType = 0;  ///< 1, 2 the screen, 3 a whiteboard, 4 a camera; 0 nothing
    QvoWindowHandle shareHwnd = 0;
    uint32_t isPrimaryMonitor = 0;
    uint32_t index = 0;
    uint32_t shareAudio = 0;
    uint32_t shareStrategy = 0;
    uint32_t width = 0;
    uint32_t height = 0;
};
/// What a mobile device shares, as its share policy numbers it. Kept, and read by nobody.
using MobileDataShareParam = std::array<uint32_t, 23>;

/// What is known of a break, and of the conference that is joined again after it.
struct ReconnectInfo {
    uint32_t reconnectedStatus = 0;  ///< a tagQvoReconnectStatusType
    uint64_t reconnectChangeTime = 0;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> rejoinParam;
    std::string vmrConfId;
    uint32_t isReconnectJoin = 0;  ///< the join that runs, or has just ended, is such a rejoin
    uint32_t isBreakoutSubConf = 0;
    uint32_t hasLocalRecordPrivildge = 0;
    uint32_t selfIsShare = 0;
};

/// What the user wants of a conference, however often the connection breaks. He may change it meanwhile. That
/// his devices are open is a wish as well, which the device manager keeps, and so does the recorder with his
/// recording.
struct StayWishes {
    std::vector<QVOSDK::tagGeneralWatchItemParam> videos;
    DataShareParam share;  ///< while it cannot run
    MobileDataShareParam mobileShare{};
    uint32_t needsRecordCallback = 0;
    uint32_t audioRecordState = 0;  ///< the application takes the sound, by its own word
    uint32_t hasSubtitles = 0;
    bool isHandRaised = false;
};

/// Joins the conference again after a break, up to three times, and gives the user back what he had: videos,
/// recording, shares, subtitles, rooms of languages. Meanwhile the application hears of the reconnection
/// only. Logic thread only, but for m_isRejoinConf.
class ConfReconnector {
public:
    static ConfReconnector& GetInst();

    // ---- The state of the rejoin ----
    std::atomic<bool> m_isRejoinConf{false};  ///< any thread may read it
    uint32_t m_rejoinCount = 0;
    int32_t m_rejoinType = 0;    ///< a RejoinType
    uint32_t noStreamCount = 0;  ///< how often media stayed away; whoever sees to that counts
    bool IsRejoiningMediaRoom() const { return m_isRejoinConf && m_rejoinType == REJOIN_MEDIA_ROOM; }
    /// There is no conference just now, but there will be: what the user wants meanwhile is kept for it.
    bool IsBetweenConnections() const;

    /// Status 1 when the connection breaks, 2 when it is back, 0 to forget the break. Keeps what a rejoin
    /// needs; does not begin one.
    void NotifyReconnectStatusForConf(uint32_t status, tagQvoConfNetBreakReason reason);
    /// Whether the conference that has ended did so because of a break. Then the caller asks for the rejoin.
    bool NeedRejoinByReconnect(const tagQvoConfEndInfo& endInfo);
    /// Types 1 and 3 begin after a random delay, so that not everybody comes back at once.
    void RejoinConfByReconnect(int32_t type);
    /// For whoever hears what became of the join.
    void ReJoinFailedByReconnect(bool retry);
    void RejoinSuccessByReconnect();
    /// The media room has refused the user. True when he was on his way back: then the next attempt follows,
    /// or the end.
    bool HandleRoomRefused(int result);
    /// The conference was lost again before it had told who is there. True when there are attempts left.
    bool RejoinOnceMore();

    void StopRejoinDelayTimer();
    void ClearReconnectInfo();
    /// The user is sent elsewhere while his media room is joined again, and shares nothing there.
    void GiveUpMediaRoom();
    void ClearReconnectInfoAfterConf();
    ReconnectInfo& GetReconnectInfo() { return m_reconnectInfo; }
    void SetIsReconnectJoin(uint32_t isReconnectJoin) { m_reconnectInfo.isReconnectJoin = isReconnectJoin; }

    // ---- What the user wants: kept while the old connection still stands and between two, … ----
    void SetTelCallStatus(uint32_t status) { m_telCallStatus = status; }
    uint32_t GetTelCallStatus() const { return m_telCallStatus; }
    void KeepSubtitles(bool isOpen) { m_wishes.hasSubtitles = isOpen; }
    void ForgetShare();                   ///< he may not share any more
    void ForgetShare(bool isWhiteBoard);  ///< he has stopped what he shared of this kind
    const DataShareParam& WantedShare() const { return m_wishes.share; }
    void SaveLocalRecordInfo();
    void SaveDataShareForReconnect(const DataShareParam& param,
                                   bool isForce);  ///< outside a rejoin: if forced
    void SaveDataShareForReconnectMobile(const MobileDataShareParam& param, bool isForce);
    void SaveGeneralWatchForReconnect(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items);
    void SaveReconnectAudioRecordState(uint32_t state) { m_wishes.audioRecordState = state; }

    // ---- … and started again on the new one ----
    void ReportAudioRecordStateByReconnect();
    void ReportTelCallStateByReconnect();
    void ReStartAfterReconnetForMedia();
    void ReStartAfterReconnetConfCtrl();
    void WatchVideosAgain();            ///< also after the break of a webinar
    bool ReStartShareAfterReconnect();  ///< true when there was something to share

    // ---- The media room alone, on the NMX engine. Results: 0, or a failure without a conference ----
    void NMXMediaSaveJoinRoomInfo(const tagQvoSignatureInfo& joinResult);
    tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& room);
    void NMXMediaRegisterCallBack();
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

    ConfReconnector();
    void OnRejoinMsg(const OkoMsgData& msg);
    void OnHeartHangup(const OkoMsgData& msg);

    // One attempt
    void RejoinConfByReconnectAsync(int32_t type);
    bool HasRejoinParam();
    void RejoinBreakoutConf(int32_t type);
    void LeaveByRejoin();
    tagSDKERR JoinAgain();
    tagSDKERR JoinMediaRoom(IConference& conf);
    void HandleRefusal(tagSDKERR result);
    void EndRejoin();

    void SaveRejoinConfParam();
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

    ReconnectInfo m_reconnectInfo;
    StayWishes m_wishes;
    uint32_t m_telCallStatus = 0;    // of the user's phone, whatever the conference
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
