/*
 * Declares the join that uses the NMX engine. ConfJoin drives it through the overridden hooks as
 * answers arrive, while the message table brings in later events, such as the naming of other
 * media servers. The public methods add the change from a live stream to the conference and back.
 */
#pragma once

#include "conffactory/ConfJoin.h"
#include "msgcenter/Again.h"

struct tagCONFCTRL_S_REFRESH_NMX_RESULT;

/// A join whose media run on the NMX engine.
class NMXConfJoin final : public ConfJoin {
public:
    /// `corpId` is the id of the account's corporation.
    explicit NMXConfJoin(const std::string& corpId = {});

    void Close() override;
    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) override;
    tagSDKERR RejoinRtcConfFromLiveWebinar() override;
    bool ReturnToLiveWebinar(int result) override;
    void FollowLiveWebinar() override;
    uint32_t IsLiveWebinarAudience() const override {
        return m_confJoinContext.confJoinParam.isLiveWebinarAudience;
    }

private:
    tagSDKERR JoinRtcConf(bool skipJoinRequest);

    // ConfJoin
    void FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const override;
    void OnAnswer(uint32_t result) override;
    // Has to run before EnterConf, because it notes the time of the answer that goes into the
    // conference's record.
    void PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) override;
    void OnAccepted(const tagQvoSignatureInfo& joinResult) override;
    void OnWaiting() override;
    void HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) override;
    const char* WaitingRoomTopics() const override;
    void OnLettingIn() override;
    tagSDKERR EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) override;
    void JoinRoomAgain(IConference& conf) override;
    void OnFailure(uint32_t result) override;

    void FillNmxConfDetail(ConfInfoRecord& detail, const tagQvoSignatureInfo& joinResult) const;
    tagSDKERR JoinRoom(IConference& conf, const tagQvoSignatureInfo& joinResult);
    void ReportJoinedConf(const ConfInfoRecord& detail) const;

    // Events
    void HandleRejoinConfFail(const OkoMsgData& msg);
    void HandleAppRefreshNmxResult(const OkoMsgData& msg);
    // Asks the engine to join again with the servers named in `refresh`. The conference and its
    // record stay the same.
    void JoinRefreshedRoom(IConference& conf, const tagCONFCTRL_S_REFRESH_NMX_RESULT& refresh);

    // Shared by all joins of this type; m_messages ties the rows to one object.
    static const MsgRow<NMXConfJoin> kRows[];

    MsgTable<NMXConfJoin> m_messages;
    // Calls FollowLiveWebinar again after a refusal. That method returns at once if the user is no
    // longer a viewer.
    Again m_followAgain{"NMXConfJoin::FollowLiveWebinar", [this] { FollowLiveWebinar(); }};
    /// The application has asked to leave the live stream before the join was answered.
    bool m_isStreamUnwanted = false;
};
