#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "conffactory/Invitation.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/waiting_room.h"
#include "util/MediaRecords.h"
#include "util/Secret.h"

struct ConfInfoRecord;
struct tagQvoSignatureInfo;
class IConference;

/// What a join was asked with, and what came of it.
struct ConfJoinContext {
    uint32_t confHandle = 0;  ///< conference control gives it, with its first answer or before

    struct JoinParam {
        std::string confId;
        SecretText confPwd;
        SecretText generalPwd;  ///< for who comes from the waiting room without a password of his own
        std::string joinText;   ///< the access number
        uint32_t isVideoConf = 0;
        uint32_t joinOption = 0;
        uint32_t inviteMode = 0;
        int32_t confServerType = 0;
        uint32_t isReconnectJoin = 0;
        uint32_t joinType = 0;
        uint32_t isOfflineJoin = 0;
        uint32_t isUseTempToken = 0;
        uint32_t projectionRole = 0;
        uint32_t isLiveWebinarAudience = 0;
        uint32_t joinExtra1 = 0;
        uint32_t joinExtra2 = 0;
        uint32_t joinExtra3 = 0;
    } confJoinParam;

    /// As the server last answered.
    struct JoinResult {
        QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_NONE;
        std::string confId;
        std::string selfUserId;
        uint32_t hasVideo = 0;
        uint32_t role = 0;
        uint32_t audienceEnterPending = 0;  ///< the audience is let in, and the server has not answered yet
    } joinResult;
};

/// One attempt to join a conference: from the request, over all that the user may have to wait for, until
/// there is a conference object whose media room is being joined. The conference factory owns the one that
/// counts.
///
/// It takes the events of conference control at once, so the one before has to be closed by then. It may be
/// dropped inside its own methods: Close, then Retire. Logic thread only.
class ConfJoin {
public:
    virtual ~ConfJoin() = default;

    /// Hears nothing from now on, and forgets what the application was told about the conference.
    virtual void Close();

    /// Sends the request; the answer comes as an event. A refusal is returned, and nothing more comes of it.
    virtual tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) = 0;
    /// The first request is to accept it.
    void SetInvitation(std::unique_ptr<Invitation> invitation) { m_invitation = std::move(invitation); }
    /// Join once more: the audience is let in, or the host may have come.
    tagSDKERR AllowAudienceEnterConf();
    tagSDKERR GuestWaitingEnterConf();
    /// Makes a full participant of somebody who watches a webinar as a live stream.
    virtual tagSDKERR RejoinRtcConfFromLiveWebinar() { return SDKERR_SUCCESS; }
    /// He was refused, and goes on watching. False when he did not come from there to raise his hand.
    virtual bool ReturnToLiveWebinar(int /*result*/) { return false; }
    /// Who watches it as a live stream hears who is there and what they do.
    virtual void FollowLiveWebinar() {}
    /// Whoever waits there, from the start or again, hears who can let him in, or when it begins.
    void SubscribeAtTheDoor();
    void SubscribeLater();  ///< that was refused, or had no answer
    bool IsAnswerDue() const { return m_isAnswerDue; }
    void HandleSentToWaitingRoom(const OkoMsgData& msg);  ///< while it is
    /// Whether an event may come from the conference that is being joined. Before the answer, whose handle it
    /// has is not known.
    bool MayBeAt(const OkoMsgData& msg) const;
    /// He waits: for the host, for a webinar to begin, or to be let in.
    static bool IsAtTheDoor(QVOSDK::tagJoinStatusType joinStatus);
    /// Who has left a live stream for his hand, and is not in yet, has it up at the door as well.
    static void TakeHandToTheDoor();

    // While there is no conference object. Both return what conference control says.
    tagSDKERR LeaveConfEx(uint32_t leaveMode, uint32_t result);
    tagSDKERR EndConf();

    ConfJoinContext& GetConfJoinContext() { return m_confJoinContext; }
    virtual uint32_t IsLiveWebinarAudience() const { return 0; }
    /// At the door, for a host who is not there or without the password that is needed.
    bool IsWaitingInVain() const { return m_isWaitingInVain; }
    /// When the last join was accepted, in milliseconds since 1970.
    uint64_t GetJoinResultTime() const { return m_joinResultTime; }
    void SetJoinResultTime(uint64_t time) { m_joinResultTime = time; }

protected:
    /// Why a request to join goes out.
    enum class Occasion { FirstRequest, GuestRetry, AudienceLetIn, WaitingRoomLetIn };

    ConfJoin(QVOSDK::tagConfServerType confServerType, const std::string& corpId);

    // ---- What the engines do in their own way ----
    /// Adds what this engine's requests say beyond who joins where, and with which devices.
    virtual void FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const = 0;
    virtual void OnAnswer(uint32_t /*result*/) {}
    virtual void PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) = 0;
    virtual void OnAccepted(const tagQvoSignatureInfo& /*joinResult*/) {}
    virtual void OnWaiting() {}  ///< for the conference to start, or in the waiting room
    virtual void HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) = 0;
    virtual const char* WaitingRoomTopics() const = 0;
    virtual void OnLettingIn() {}
    virtual void OnLetIn(IConference* /*conf*/) {}
    virtual tagSDKERR EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) = 0;
    virtual void OnFailure(uint32_t /*result*/) {}

    // ---- Steps for them ----
    static void QueryConfInfo(const char* confId);  ///< its password, for one
    void TakeParam(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle);
    tagSDKERR SendFirstRequest(bool isAnswerComing = false);
    void EnterWaitingRoom(const tagQvoSignatureInfo& joinResult);
    void FillConfDetail(ConfInfoRecord& detail, const tagQvoSignatureInfo& joinResult) const;
    static bool IsNeedJoinRoom(QVOSDK::tagJoinStatusType joinStatus);
    RoomUserInfo GetRoomUserInfo() const;
    /// Reports that the media room could not even be tried, and leaves.
    tagSDKERR FailRoomJoin(tagSDKERR result, const char* reason);
    tagCONFCTRL_S_LEAVE_CONF_PARAM LeaveRequest(uint32_t confHandle) const;

    const QVOSDK::tagConfServerType m_confServerType;
    const std::string m_corpId;
    ConfJoinContext m_confJoinContext;
    bool m_clearCacheOnNextResult = false;  ///< the user comes back as somebody else

private:
    // Events
    void OnRecvJoinConfResult(const OkoMsgData& msg);
    bool IsOwnAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer);
    void HandleWaitingJoinConfResult(const OkoMsgData& msg);
    void HandleConfctrlWebsocketFail(const OkoMsgData& msg);
    void LetIn(const tagCONFCTRL_S_WAITING_JOIN_CONF& letIn);

    int SendJoinRequest(Occasion occasion);
    int AskToJoin(Occasion occasion) const;
    void WatchDoor();
    tagSDKERR JoinAgain(Occasion occasion);
    void DealJoinConfSuccess(const tagCONFCTRL_S_SIGNATURE_INFO& answer, uint32_t confHandle);
    void DealJoinConfFailed(uint32_t result, const tagCONFCTRL_S_SIGNATURE_INFO* answer, uint32_t confHandle);
    void ReportConflict(uint32_t result, const tagCONFCTRL_S_SIGNATURE_INFO* answer) const;
    void SettleCamera(const tagCONFCTRL_S_SIGNATURE_INFO& answer) const;
    tagSDKERR HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle);
    void UpdateJoinContext(const tagQvoSignatureInfo& joinResult);
    void WaitForConf(const tagQvoSignatureInfo& joinResult);
    void HandleGuestWaitingBeforeConf(const tagQvoSignatureInfo& joinResult);
    IConference* ProvideConf() const;
    void RetryIfCalled();
    static void EndWaiting(uint32_t result);

    static const MsgRow<ConfJoin> kRows[];

    std::unique_ptr<Invitation> m_invitation;  // if it is by one
    bool m_isAnswerDue = false;
    uint64_t m_requestTime = 0;  // of the last one
    bool m_isWaitingInVain = false;
    bool m_isRetryWanted = false;      // the host may have come while the last retry was not answered
    bool m_isDoorWatched = false;      // for a host who is faster than the answer
    uint32_t m_sentToWaitingRoom = 0;  // the same: by the conference with this handle
    std::optional<tagCONFCTRL_S_WAITING_JOIN_CONF> m_earlyLetIn;  // the same
    bool m_isGuestWaitingRetryJoinRtcConf = false;
    uint64_t m_joinResultTime = 0;
    LogicTimer m_subscribeAgain{"ConfJoin::SubscribeAtTheDoor", [this] { SubscribeAtTheDoor(); }};
    std::optional<MsgTable<ConfJoin>> m_messages;
};
