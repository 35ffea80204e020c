#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "qvo/capi/data_records.h"
#include "qvo/capi/interpret.h"
#include "qvo/capi/join_records.h"
#include "qvo/private_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/quality_records.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_NMX_JOIN_INFO;
struct tagQvoAuxDataJoinInfo;
struct tagQvoMediaSiteInfo;
struct tagQvoMrcNegoInfo;

// The user's stay in a conference, as the folders below the conference factory see it.

/// Why the conference is joined again.
enum RejoinType : int32_t {
    REJOIN_ROOM_FAILED = 0,  ///< the media room alone could not be joined again
    REJOIN_NO_STREAM = 1,
    REJOIN_CONF_ENDED = 2,  ///< the conference ended without a reason, soon after a break
    REJOIN_MEDIA_LOST = 3,
    REJOIN_MEDIA_ROOM = 5,  ///< the media room alone is joined again
    REJOIN_HEARTBEAT = 7,
    REJOIN_RUNNING_MODE = 9,
};

/// Why a connection is taken for broken, for usage events.
enum tagQvoConfNetBreakReason : uint32_t {
    BREAK_NO_STREAM = 1,
    BREAK_MEDIA_LOST = 3,
    BREAK_WEBSOCKET = 4,
    BREAK_TOLD_BY_APP = 5,
    BREAK_MEDIA_ROOM = 6,
};

/// What the user shares. The fields have the same names as in the requests that start a share.
struct DataShareParam {
    enum Type : uint32_t { kWindow = 1, kScreen = 2, kWhiteBoard = 3, kCamera = 4 };
    Type shareType = kScreen;
    QvoWindowHandle shareHwnd = 0;
    uint32_t isPrimaryMonitor = 0;
    uint32_t index = 0;
    uint32_t shareAudio = 0;
    uint32_t shareStrategy = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    // For a camera, whose index may change when devices come and go.
    std::string cameraName = {};
    std::string cameraPath = {};
    bool isAwaited = true;  ///< the application was not told that the share has ended
    bool isNew = false;     ///< asked for during the break, so it replaces the share of a participant
};

/// The user's raised hand: what the user wants, and how far the library is with restoring it after a break.
struct RaisedHand {
    enum class Restore : uint8_t {
        None,  ///< the hand is down, or the new connection's first list has come
        Due,   ///< raised before the break, or since; to be raised on the next connection
        Done,  ///< raised again on the new connection, whose first list has not come yet
    };
    /// Whether the user wants the hand raised or lowered. Empty once the lists show it.
    std::optional<bool> wanted;
    Restore restore = Restore::None;
    /// The library has restored the hand. The answer is not reported.
    bool isAnswerForLibrary = false;

    bool IsKeptRaised() const { return restore != Restore::None; }
    void RestoreLater(bool isRaised) { restore = isRaised ? Restore::Due : Restore::None; }
};

/// What the user has asked for in a conference. These wishes outlast breaks, and the user may change them
/// during a break. Two wishes are kept elsewhere: the device manager knows which devices are to be open, and
/// the recorder keeps the recording.
struct StayWishes {
    /// The user has joined with an open microphone or has opened it since, and has not closed it. Only then
    /// may a host open the microphone. A host or a phone call may have closed it meanwhile.
    bool isMicOpenedByUser = false;
    /// The user has accepted the task of an interpreter here. It is not enough that the servers say so.
    bool isTaskAcceptedByUser = false;
    /// The speech service of the digital human could not be reached, so the user interprets without one until
    /// the task ends.
    bool isSpeechServiceMissing = false;
    std::vector<QVOSDK::tagGeneralWatchItemParam> videos;
    /// A share that is to start on the next connection.
    std::optional<DataShareParam> share;
    /// The user does not let participants draw on the current share. Further requests are refused unasked.
    bool isDrawingRefused = false;
    std::map<uint32_t, uint32_t> shareParams;    ///< by the ids of the data conference
    uint32_t shareFrameRate = 0;                 ///< 0: the default
    uint32_t sharePreview = 0;                   ///< shows the user what is shared
    std::optional<uint32_t> areAnnotatorsNamed;  ///< show participants' names beside their drawings
    uint32_t audioRecordState = 0;               ///< the application has said that it records the sound
    uint32_t hasSubtitles = 0;
    /// The user has opened or closed the subtitles, and has not been told the result yet.
    bool isSubtitleResultDue = false;
    /// The user has closed the subtitles in the waiting room or during a break. The servers may have kept
    /// them, so they are closed again after the join.
    bool areSubtitlesToClose = false;
    /// The languages that the user hears and interprets into.
    std::optional<tagQvoLanguageChannelParam> languages;
    uint32_t subtitleLanguage = 0;  ///< of the subtitles; 0: as it is spoken
    /// The language that the user speaks, for the participants' subtitles.
    std::optional<tagQvoConfSupportLanguageType> spokenLanguage;
    std::optional<bool> isDigitalManShown;  ///< a digital human speaks for the user
    std::optional<uint32_t> musicMode;
    /// What the application has subscribed to, or unsubscribed from, by IConfCtrl::SubscribeConfNotifys.
    std::map<uint32_t, uint32_t> notifys;
    std::optional<tagQvoPenInfo> pen;  ///< for the user's annotations
    std::optional<tagQvoBrushInfo> brush;
    /// The user has connected or disconnected the computer's sound in this conference or its waiting room.
    bool isSoundChosen = false;
    /// The user has changed the name while there was no connection. The result is reported after the join.
    bool isNameResultDue = false;
    /// The library has restored the name after a rejoin. The answer is not reported.
    bool isNameAnswerForLibrary = false;
    /// The user has asked for another name, and has not been told the result yet.
    bool isNameAsked = false;
    std::string name;  ///< the user's new name, until the lists show it
    /// The user's own name, while the servers show another one that the user has not asked for. It is used
    /// again in the next conference.
    std::optional<std::string> ownName;
    RaisedHand hand;
    /// Media were encrypted from end to end when the media room was last joined.
    bool isConfEncrypted = false;
    /// See ConfOwner::TellOnceJoined. Kept after a failed attempt, because a later one may succeed.
    std::function<void()> tellOnceJoined;
    /// Requests from participants that came before the first list of participants. They are reported with
    /// that list, which tells who has asked.
    std::vector<std::function<void()>> tellOnceListed;

    /// The wishes that the application may express before there is a conference.
    StayWishes ForAnyConf() const {
        return {.shareParams = shareParams,
                .sharePreview = sharePreview,
                .areAnnotatorsNamed = areAnnotatorsNamed};
    }
    /// Forgets what the user has asked for during a join that was refused.
    void ForgetJoinWishes() {
        hasSubtitles = isSubtitleResultDue = areSubtitlesToClose = isNameResultDue = false;
        name.clear();
        tellOnceJoined = nullptr;
        tellOnceListed.clear();
    }
    /// Called when the user may not share any more.
    void ForgetShare() { share.reset(); }
    /// Called when the user has stopped a share of this kind.
    void ForgetShare(bool isWhiteBoard);
};

/// What is known of a break, and of the conference that is to be joined again.
struct ReconnectInfo {
    tagQvoReconnectStatusType reconnectedStatus{};
    uint64_t reconnectChangeTime = 0;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> rejoinParam;
    std::string vmrConfId;
    uint32_t isReconnectJoin = 0;  ///< the current or last join is a rejoin
    uint32_t isBreakoutSubConf = 0;
    uint32_t hasLocalRecordPrivildge = 0;
    bool wasAudience = true;  ///< in the media room, before the break. Also true if that is unknown
    /// Whether a host had muted all participants before the break. Also true if that is unknown.
    bool wereAllMuted = true;
};

/// Rejoining the conference, as the folders below the conference factory see it. Base class with empty
/// defaults, in use until the conference factory registers the real object.
class RejoinState {
public:
    bool m_isRejoinConf = false;
    /// No media have arrived for a while. True until they do, or until the user leaves.
    bool areMediaMissing = false;
    bool isNetworkPoor = false;  ///< as the application was last told
    /// The participants who were last shown to all. After a break, this tells whether all see the roll call
    /// or the broadcast, if there are both.
    struct {
        uint32_t rollCallUserId = 0;
        uint32_t broadCastUserId = 0;
        bool isRollCallNewer = false;
    } shownToAll;
    RejoinType m_rejoinType = REJOIN_ROOM_FAILED;
    uint32_t noStreamCount = 0;  ///< how often media were missing long enough for a rejoin
    bool IsRejoiningMediaRoom() const { return m_isRejoinConf && m_rejoinType == REJOIN_MEDIA_ROOM; }
    /// The whole conference is joined again. Events about the earlier connection are ignored meanwhile, even
    /// if they have the current handle: a breakout conference keeps its handle.
    bool IsRejoiningConf() const { return m_isRejoinConf && !IsRejoiningMediaRoom(); }
    /// The connection has ended, and the library is rejoining. What the user asks for meanwhile is kept for
    /// the next connection.
    bool IsBetweenConnections() const;
    const ReconnectInfo& GetReconnectInfo() const { return m_reconnectInfo; }

    /// The uuid of each conference of this stay by its id: of the main conference, and of breakout
    /// conferences. An id only stands for a room. The next conference there has the same id and another uuid.
    /// Empty if the servers name none.
    std::map<std::string, std::string> confUuids;
    bool hasListCome = false;      ///< a list of participants has come during this stay
    bool isEntryOfRejoin = false;  ///< the last time that the user entered was a rejoin
    /// Whether a rejoin has led the user inside, and not only to a wait from which a host has let the user
    /// in.
    bool IsInsideByRejoin() const { return m_reconnectInfo.isReconnectJoin && isEntryOfRejoin; }
    /// The user has come back after a break, or from elsewhere in the same stay. The next conference may have
    /// begun meanwhile. Holds until a list of participants names a uuid.
    bool isConfDoubtful = false;
    /// The user is back in a conference of this stay, but no list of participants has shown yet whether it is
    /// still the same one. Until then, the user sends no sound, no picture and no share.
    bool IsConfUnconfirmed() const;
    /// Returns false if the user has come back, and a list of participants names another conference than the
    /// one that the user was in. At any other time, the servers may change the uuid of a conference.
    bool ConfirmConf(const std::string& confId, const std::string& confUuid);
    /// A list has confirmed the conference. Opens the devices that the user wants open.
    virtual void HandleConfirmed() {}

    /// Whether the computer has slept for long, and CheckSleep has not closed the devices yet.
    virtual bool HasSlept() { return false; }
    /// Closes microphone and camera, and ends the user's share, if the computer has slept for long.
    virtual void CheckSleep() {}

    /// Status 1 when the connection breaks, 2 when it is back, 0 to forget the break. Keeps what a rejoin
    /// needs; does not begin one.
    virtual void NotifyReconnectStatusForConf(tagQvoReconnectStatusType /*status*/,
                                              tagQvoConfNetBreakReason /*reason*/) {}
    /// Whether there is a break, or was one a moment ago. If the conference ends now, the break is taken for
    /// the cause.
    virtual bool IsEndOfBreak() const { return false; }
    /// Begins a rejoin. If media were lost, it begins after a random delay, so that not all participants
    /// rejoin at once.
    virtual void RejoinConfByReconnect(RejoinType /*type*/) {}
    /// Begins a rejoin as soon as it can succeed. For a conference that works, and that the user would
    /// otherwise lose.
    virtual void RejoinWhenPossible(RejoinType /*type*/) {}
    /// Called when a rejoin has failed. If `retry` is true and attempts are left, the next one begins.
    /// Otherwise the user's stay ends.
    virtual void ReJoinFailedByReconnect(bool /*retry*/) {}
    /// The media room has refused the user. Returns true if the library deals with it, by another attempt or
    /// by ending the stay. For an ordinary first join it returns false.
    virtual bool HandleRoomRefused(int /*result*/) { return false; }
    /// The connection was lost again after a rejoin, before the first list of participants. Returns true if
    /// another attempt begins.
    virtual bool RejoinAgain() { return false; }
    /// Called when the user is moved to another conference. Ends a rejoin of the media room, and forgets the
    /// share that was to follow.
    virtual void GiveUpMediaRoom() {}

    // ---- Rejoining only the media room, on the NMX engine. These fail without a conference ----
    virtual tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& /*room*/) { return SDKERR_FAILED; }
    /// Called when the engine has left the room.
    virtual tagSDKERR NMXMediaOneKeyJoin() { return SDKERR_FAILED; }
    virtual tagSDKERR NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& /*nego*/,
                                            const tagQvoMediaSiteInfo& /*site*/,
                                            const tagQvoAuxDataJoinInfo& /*auxJoin*/,
                                            uint32_t /*cloudVrbkType*/) {
        return SDKERR_FAILED;
    }
    virtual tagSDKERR NMXMediaRejoinFailed() { return SDKERR_FAILED; }

    /// Called as soon as the join has succeeded, so that the first list of participants already shows the
    /// hand.
    virtual void RestoreHand() {}
    // The other wishes are restored on each new connection, with the first list of participants that comes
    // after the media room was joined. (A list may come before that if the user was in the waiting room.)
    bool isRestoreDue = false;
    virtual void RestoreWishes() {}
    virtual void RestoreVideos() {}  ///< also called when a paused webinar goes on
    /// Called as soon as shares can be started. Returns true if there was a share to restore.
    virtual bool ReStartShareAfterReconnect() { return false; }
    /// Forgets the share that was to be restored, and tells the application that it will not start.
    virtual void GiveUpShare() {}

    virtual ~RejoinState() = default;

protected:
    ReconnectInfo m_reconnectInfo;
};

/// These belong to the user's stay in a conference, or to the next stay if there is none. Do not keep a
/// reference over a call that may end the stay. Logic thread only.
StayWishes& CurrentWishes();
RejoinState& CurrentRejoin();

/// The servers show the user with this name, which a host may have given. A rejoin uses it as well.
void TakeNameFromServers(const std::string& name);

/// Called by the conference factory.
void SetCurrentStay(StayWishes& wishes, RejoinState& rejoinState);
