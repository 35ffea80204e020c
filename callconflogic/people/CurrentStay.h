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

// The user's stay in a conference, as everybody below the conference factory sees it.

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
    enum Type : uint32_t { kWindow = 1, kScreen = 2, kWhiteBoard = 3, kCamera = 4 };
    Type shareType = kScreen;
    QvoWindowHandle shareHwnd = 0;
    uint32_t isPrimaryMonitor = 0;
    uint32_t index = 0;
    uint32_t shareAudio = 0;
    uint32_t shareStrategy = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    // A camera's, whose index changes when others come and go.
    std::string cameraName = {};
    std::string cameraPath = {};
    bool isAwaited = true;  ///< he was not told that it has ended for good
};

/// What the user wants of a conference, however often the connection breaks. He may change it meanwhile. That
/// his devices are open is a wish as well, which the device manager keeps, and so does the recorder with his
/// recording.
struct StayWishes {
    /// The user has joined with an open microphone, or has opened it since, and has not closed it. Hosts may
    /// open no other microphone. A host or a phone call may have closed this one meanwhile.
    bool isMicOpenedByUser = false;
    bool isTaskAcceptedByUser = false;  ///< the user has agreed to interpret, and the servers only say so
    std::vector<QVOSDK::tagGeneralWatchItemParam> videos;
    std::optional<DataShareParam> share;         ///< while it cannot run
    std::map<uint32_t, uint32_t> shareParams;    ///< by the data conference's numbers
    uint32_t shareFrameRate = 0;                 ///< 0 as usual
    uint32_t sharePreview = 0;                   ///< the window in which he sees what he shares
    std::optional<uint32_t> areAnnotatorsNamed;  ///< beside what they draw
    uint32_t audioRecordState = 0;               ///< the application takes the sound, by its own word
    uint32_t hasSubtitles = 0;
    bool isSubtitleAnswerDue = false;  ///< he has asked for them, or for their end, and has heard nothing yet
    bool areSubtitlesToEnd = false;    ///< he has closed them at the door, and the servers may have kept them
    std::optional<tagQvoLanguageChannelParam> languages;          ///< that he hears, and interprets into
    uint32_t subtitleLanguage = 0;                                ///< that he reads; 0: as it is spoken
    std::optional<tagQvoConfSupportLanguageType> spokenLanguage;  ///< by himself, for others' subtitles
    std::optional<bool> isDigitalManShown;                        ///< one speaks for him
    std::optional<uint32_t> musicMode;
    std::optional<tagQvoPenInfo> pen;  ///< that he draws with
    std::optional<tagQvoBrushInfo> brush;
    bool isSoundChosen = false;        ///< the computer's, connected or not, at the door or inside
    bool isNameAnswerDue = false;      ///< he has taken one where there was nobody to answer
    bool isRenamedAgain = false;       ///< the library has done that, and nobody waits for the answer
    bool isNameAsked = false;          ///< he has asked for one, and has heard nothing yet
    std::string name;                  ///< that he has taken, until the lists show it
    std::optional<bool> isHandWanted;  ///< by himself, as he said last, until the lists show it
    bool isHandRaised = false;
    bool isHandRaisedAgain = false;  ///< the library has done that, and nobody waits for the answer
    bool isConfEncrypted = false;    ///< from end to end, when its media room was joined last
    /// Where a host wants him. A later attempt may bring him in.
    std::function<void()> tellOnceJoined;
    /// What others have asked him before the first list has told who they are.
    std::vector<std::function<void()>> tellOnceListed;

    /// What the application may set before there is a conference.
    StayWishes ForAnyConf() const {
        return {.shareParams = shareParams,
                .sharePreview = sharePreview,
                .areAnnotatorsNamed = areAnnotatorsNamed};
    }
    void ForgetWayIn() {  ///< what he has asked for on the way into a conference that refuses him
        hasSubtitles = isSubtitleAnswerDue = areSubtitlesToEnd = isNameAnswerDue = false;
        name.clear();
        tellOnceJoined = nullptr;
        tellOnceListed.clear();
    }
    void ForgetShare() { share.reset(); }  ///< he may not share any more
    void ForgetShare(bool isWhiteBoard);   ///< he has stopped what he shared of this kind
};

/// What is known of a break, and of the conference that is joined again after it.
struct ReconnectInfo {
    tagQvoReconnectStatusType reconnectedStatus{};
    uint64_t reconnectChangeTime = 0;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> rejoinParam;
    std::string vmrConfId;
    uint32_t isReconnectJoin = 0;  ///< the join that runs, or has just ended, is such a rejoin
    uint32_t isBreakoutSubConf = 0;
    uint32_t hasLocalRecordPrivildge = 0;
    bool wereAllMuted = true;  ///< by a host; also while that is not known
};

/// The way back into the conference, for whoever notices that it is needed, or has to know of it. This one
/// leads nowhere: it stands for all before there is a conference factory.
class WayBack {
public:
    bool m_isRejoinConf = false;
    bool areMediaMissed = false;  ///< until they are back, or he leaves
    bool isNetworkPoor = false;   ///< as the application has heard last
    uint32_t m_rejoinCount = 0;
    RejoinType m_rejoinType = REJOIN_ROOM_FAILED;
    uint32_t noStreamCount = 0;  ///< how often media stayed away; whoever sees to that counts
    bool IsRejoiningMediaRoom() const { return m_isRejoinConf && m_rejoinType == REJOIN_MEDIA_ROOM; }
    /// What is still said of the connection before does not count: a group keeps its handle.
    bool IsRejoiningConf() const { return m_isRejoinConf && !IsRejoiningMediaRoom(); }
    /// There is no conference just now, but there will be: what the user wants meanwhile is kept for it.
    bool IsBetweenConnections() const;
    const ReconnectInfo& GetReconnectInfo() const { return m_reconnectInfo; }

    /// Status 1 when the connection breaks, 2 when it is back, 0 to forget the break. Keeps what a rejoin
    /// needs; does not begin one.
    virtual void NotifyReconnectStatusForConf(tagQvoReconnectStatusType /*status*/,
                                              tagQvoConfNetBreakReason /*reason*/) {}
    /// Whether what ends now does so because of a break.
    virtual bool IsEndOfBreak() const { return false; }
    /// When media are lost or stay away, it begins after a random delay, so that not everybody comes back at
    /// once.
    virtual void RejoinConfByReconnect(RejoinType /*type*/) {}
    /// For whoever hears what became of the join.
    virtual void ReJoinFailedByReconnect(bool /*retry*/) {}
    /// The media room has refused the user. True when he was on his way back: then the next attempt follows,
    /// or the end.
    virtual bool HandleRoomRefused(int /*result*/) { return false; }
    /// The conference was lost again before it had told who is there. True when there are attempts left.
    virtual bool RejoinOnceMore() { return false; }
    /// The user is sent elsewhere while his media room is joined again, and shares nothing there.
    virtual void GiveUpMediaRoom() {}

    // ---- The media room alone, on the NMX engine. Results: 0, or a failure without a conference ----
    virtual tagSDKERR NMXMediaLeaveRoom(const tagCONFCTRL_S_NMX_JOIN_INFO& /*room*/) { return SDKERR_FAILED; }
    virtual tagSDKERR NMXMediaOneKeyJoin() { return SDKERR_FAILED; }  ///< when the engine has left it
    virtual tagSDKERR NMXMediaRejoinSuccess(const tagQvoMrcNegoInfo& /*nego*/,
                                            const tagQvoMediaSiteInfo& /*site*/,
                                            const tagQvoAuxDataJoinInfo& /*auxJoin*/,
                                            uint32_t /*cloudVrbkType*/) {
        return SDKERR_FAILED;
    }
    virtual tagSDKERR NMXMediaRejoinFailed() { return SDKERR_FAILED; }

    /// As soon as the join is through: the first list of people already shows it.
    virtual void RaiseHandAgain() {}
    // What else the user wants is started on each new connection: with the first list of people after its
    // media room was joined, since one comes from the door before, …
    bool isRestoreDue = false;
    virtual void RestoreWishes() {}
    virtual void WatchVideosAgain() {}  ///< … also after the break of a webinar
    /// … and as soon as shares can be started. True when there was something to share.
    virtual bool ReStartShareAfterReconnect() { return false; }
    virtual void GiveUpShare() {}  ///< he may not share any more, and hears that it will not come

    virtual ~WayBack() = default;

protected:
    ReconnectInfo m_reconnectInfo;
};

/// Those of the user's stay in a conference, or of one that has not begun. Ask again after whatever may end
/// it. Logic thread only.
StayWishes& CurrentWishes();
WayBack& CurrentWayBack();

/// For their owner, the conference factory.
void SetCurrentStay(StayWishes& wishes, WayBack& wayBack);
