#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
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
#include "util/Attempts.h"
#include "util/MediaRecords.h"
#include "util/Secret.h"

struct ConfInfoRecord;
struct tagQvoSignatureInfo;
class IConference;

/// The parameters of a join, and its result.
struct ConfJoinContext {
    uint32_t confHandle = 0;  ///< given by conference control with its first answer, or before

    struct JoinParam {
        std::string confId;
        SecretText confPwd;
        /// Used if the user is let in from the waiting room and has no other password.
        SecretText generalPwd;
        std::string joinText;  ///< the access number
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

    /// The server's last answer.
    struct JoinResult {
        QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_NONE;
        std::string confId;
        std::string startTime;  ///< of the conference
        std::string roomId;     ///< of its media room
        std::string selfUserId;
        uint32_t hasVideo = 0;
        uint32_t role = 0;
        /// The user joins because the audience is let in, and the server has not answered yet.
        uint32_t audienceEnterPending = 0;
    } joinResult;
};

/// One attempt to join a conference. It sends the request, handles the time in which the user may have to
/// wait, and ends with a conference object that joins the media room. The conference factory owns the current
/// one.
///
/// It observes the events of conference control from its construction on, so the attempt before has to be
/// closed first. It may be dropped inside its own methods: call Close, then Retire. Logic thread only.
class ConfJoin {
public:
    virtual ~ConfJoin() = default;

    /// Observes nothing from now on. Unless the user rejoins, also forgets what the application was told
    /// about the conference.
    virtual void Close();

    /// Sends the request. The answer comes as an event. If the request is refused at once, the refusal is
    /// returned and no event follows.
    virtual tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) = 0;
    /// The first request then accepts this invitation.
    void SetInvitation(std::unique_ptr<Invitation> invitation) { m_invitation = std::move(invitation); }
    /// These ask to join once more, because the audience is let in or the host may have come.
    tagSDKERR AllowAudienceEnterConf();
    tagSDKERR GuestWaitingEnterConf();
    /// Brings a user who watches a webinar as a live stream into the conference itself.
    virtual tagSDKERR RejoinRtcConfFromLiveWebinar() { return SDKERR_SUCCESS; }
    /// Brings the user back to the live stream after a refusal. Returns false if the user did not leave the
    /// stream to raise a hand.
    virtual bool ReturnToLiveWebinar(int /*result*/) { return false; }
    /// Subscribes a user who watches the live stream to the list of participants and to their actions.
    virtual void FollowLiveWebinar() {}
    /// Subscribes a waiting user to the news of who can let the user in, or of when the conference begins.
    /// Does nothing if the user does not wait.
    void SubscribeWhileWaiting();
    void SubscribeLater();  ///< tries again after a pause, because that was refused or not answered
    /// The connection stands again. A user in the waiting room may have been let in during the break, and the
    /// servers may not tell that any more. So the user soon joins once more, as if let in.
    void TryToEnterLater();
    /// The servers have not answered for long. Returns true if a host has let the user in, and the library
    /// asks again. If it left and rejoined, the user would have to be let in once more.
    bool HandleNoAnswer();
    /// The engine has refused the media room of a rejoin, although the servers have let the user in. Returns
    /// true if the engine is asked again after a pause, and the servers are not.
    bool AskForRoomAgain();
    void StopAskingForRoom() { m_roomAgain.Stop(); }
    virtual void HandleInside() { StopAskingForRoom(); }  ///< the media room is joined
    bool IsAnswerDue() const { return m_isAnswerDue; }
    void HandleSentToWaitingRoom(const OkoMsgData& msg);  ///< while that answer is due
    /// Whether an event may come from the conference that is being joined. The handle of that conference is
    /// not known before the answer.
    bool MayBeAboutThisJoin(const OkoMsgData& msg) const;
    /// Whether the user waits: for the host, for a webinar to begin, or in the waiting room.
    static bool IsWaitingToEnter(QVOSDK::tagJoinStatusType joinStatus);
    /// Keeps the user's hand raised in the waiting room, if the user left a live stream to raise it and is
    /// not inside yet.
    static void KeepHandInWaitingRoom();

    // For the time without a conference object. Both return the result of conference control.
    tagSDKERR LeaveConfEx(uint32_t leaveMode, uint32_t result);
    tagSDKERR EndConf();

    ConfJoinContext& GetConfJoinContext() { return m_confJoinContext; }
    virtual uint32_t IsLiveWebinarAudience() const { return 0; }
    /// Whether the user waits for the host after an attempt to join was refused, because the host is not
    /// there or the password is wrong.
    bool IsWaitingForHost() const { return m_isHostAbsent; }
    /// When the last join was accepted, in milliseconds of run time. 0 if that is not known, or does not
    /// matter any more.
    uint64_t GetJoinResultTime() const { return m_joinResultTime; }
    void SetJoinResultTime(uint64_t time) { m_joinResultTime = time; }

protected:
    /// Why a request to join is sent.
    enum class Occasion { FirstRequest, GuestRetry, AudienceLetIn, WaitingRoomLetIn };

    ConfJoin(QVOSDK::tagConfServerType confServerType, const std::string& corpId);

    // ---- Steps that depend on the media engine ----
    /// Adds the values that only this engine's requests have.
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
    virtual void JoinRoomAgain(IConference& conf) = 0;
    virtual void OnFailure(uint32_t /*result*/) {}

    // ---- Steps for them ----
    static void QueryConfInfo(const char* confId);  ///< for its password, among other values
    void TakeParam(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle);
    tagSDKERR SendFirstRequest(bool isAnswerComing = false);
    void EnterWaitingRoom(const tagQvoSignatureInfo& joinResult);
    void FillConfDetail(ConfInfoRecord& detail, const tagQvoSignatureInfo& joinResult) const;
    RoomUserInfo GetRoomUserInfo() const;
    /// The media room cannot be joined. Brings the user back to where the user was before, or fails the join
    /// and leaves.
    tagSDKERR FailRoomJoin(tagSDKERR result, const char* reason);
    /// Whether the join goes on after that, because the engine is asked again soon.
    bool IsRoomAskedAgain() const { return m_roomAgain.IsRunning(); }
    tagCONFCTRL_S_LEAVE_CONF_PARAM LeaveRequest(uint32_t confHandle, bool isRejoin = false) const;

    const QVOSDK::tagConfServerType m_confServerType;
    const std::string m_corpId;
    ConfJoinContext m_confJoinContext;
    bool m_clearCacheOnNextResult = false;  ///< the user joins again in another role

private:
    // Events
    void OnRecvJoinConfResult(const OkoMsgData& msg);
    bool IsOwnAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer, bool isRepeated);
    void TakeLater(uint32_t confHandle, const tagCONFCTRL_S_SIGNATURE_INFO& answer);
    void HandleWaitingJoinConfResult(const OkoMsgData& msg);
    void HandleConfctrlWebsocketFail(const OkoMsgData& msg);
    void LetIn(const tagCONFCTRL_S_WAITING_JOIN_CONF& letIn);
    void Enter(bool isAnswered);
    bool HasWaited() const;
    bool IsConfKnownBeforeJoin() const;
    bool AskAgainLater(uint32_t result);
    void TryToEnter();
    void HandleRefusedTry(uint32_t result);
    bool TakeAnswerToTry(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer);

    int SendJoinRequest(Occasion occasion);
    int AskToJoin(Occasion occasion);
    void ObserveWaitingRoom();
    void StopObservingWaitingRoom();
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
    void RetryIfWanted();
    static void EndWaiting(uint32_t result);
    IConference* ConfWithoutRoom() const;

    static const MsgRow<ConfJoin> kRows[];

    std::unique_ptr<Invitation> m_invitation;  // null if the user was not invited, or after it was accepted
    bool m_isAnswerDue = false;
    uint64_t m_requestTime = 0;  // of the last request
    // How many requests have no answer yet. It may still come after the library has asked again.
    uint32_t m_missingAnswers = 0;
    bool m_isHostAbsent = false;
    // The host may have come while the last retry was not answered yet.
    bool m_isRetryWanted = false;
    // Whether events are observed by which a host sends the user to the waiting room before the join is
    // answered.
    bool m_isWaitingRoomObserved = false;
    uint32_t m_sentToWaitingRoom = 0;  // the handle of the conference that has done so
    // The user was let in from the waiting room before the join was answered.
    std::optional<tagCONFCTRL_S_WAITING_JOIN_CONF> m_earlyLetIn;
    // A host has let the user in from the waiting room, and the servers have not accepted the join that
    // follows.
    bool m_isLetIn = false;
    Attempts m_attempts;             // since the user may enter
    uint32_t m_unansweredTries = 0;  // see TryToEnter
    bool m_isKeptOut = false;        // by the last answer to it
    // Because of TryToEnter, the servers may list the waiting user once more, with another id. These are the
    // earlier ids, which a host may still let in.
    std::set<std::string> m_earlierUserIds;
    bool m_isGuestWaitingRetryJoinRtcConf = false;
    uint64_t m_joinResultTime = 0;
    std::function<void()> m_takeDoubtful;
    LogicTimer m_doubt{"ConfJoin::TakeLater", [this] { std::exchange(m_takeDoubtful, nullptr)(); }};
    LogicTimer m_subscribeAgain{"ConfJoin::SubscribeWhileWaiting", [this] { SubscribeWhileWaiting(); }};
    LogicTimer m_nextTry{"ConfJoin::TryToEnter", [this] { TryToEnter(); }};
    LogicTimer m_roomAgain{"ConfJoin::AskForRoomAgain", [this] {
                               if (IConference* conf = ConfWithoutRoom()) JoinRoomAgain(*conf);
                           }};
    std::optional<MsgTable<ConfJoin>> m_messages;
};
