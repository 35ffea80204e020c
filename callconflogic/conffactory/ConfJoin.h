#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

struct tagQvoSignatureInfo;

/// What a join was asked with, and what came of it.
struct ConfJoinContext {
    uint32_t confHandle = 0;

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
        int32_t joinStatus = -1;  ///< a QVOSDK::tagJoinStatusType
        std::string confId;
        std::string selfUserId;
        uint32_t hasVideo = 0;
        uint32_t role = 0;
        uint32_t audienceEnterPending = 0;  ///< the audience is let in, and the server has not answered yet
    } joinResult;

    /// How the devices shall be in the conference with this id, whatever they are when the server answers.
    struct JoinAdvSet {
        std::string confId;
        tagQvoConfAdvanceSet advanceSet{};
    } m_joinAdvSet;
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

    /// Sends the request; the answer comes as an event. A refusal is reported and returned.
    virtual tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) = 0;
    /// Join once more: the audience is let in, or the host may have come.
    tagSDKERR AllowAudienceEnterConf();
    tagSDKERR GuestWaitingEnterConf();
    /// Makes a full participant of somebody who watches a webinar as a live stream.
    virtual tagSDKERR RejoinRtcConfFromLiveWebinar() { return SDKERR_SUCCESS; }
    /// Goes on with a join that the server has accepted.
    tagSDKERR HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle);

    // While there is no conference object. Both return what conference control says.
    virtual tagSDKERR LeaveConfEx(uint32_t leaveReason, uint32_t reason);
    virtual tagSDKERR EndConf() { return SDKERR_SUCCESS; }

    ConfJoinContext& GetConfJoinContext() { return m_confJoinContext; }
    virtual uint32_t IsLiveWebinarAudience() const { return 0; }
    /// When the last join was accepted, in milliseconds since 1970.
    uint64_t GetJoinResultTime() const { return m_joinResultTime; }
    void SetJoinResultTime(uint64_t time) { m_joinResultTime = time; }

protected:
    ConfJoin(int32_t confServerType, const std::string& corpId);

    const int32_t m_confServerType;  ///< a QVOSDK::tagConfServerType
    const std::string m_corpId;
    ConfJoinContext m_confJoinContext;
    uint64_t m_joinResultTime = 0;
};
