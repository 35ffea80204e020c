#pragma once

#include "conffactory/ConfJoin.h"

/// A join whose media run on the RTC engine.
class RTCConfJoin final : public ConfJoin {
public:
    /// `corpId` is the id of the account's corporation.
    explicit RTCConfJoin(const std::string& corpId = {});

    void Close() override;
    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) override;

private:
    // ConfJoin
    void FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const override;
    void PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) override;
    void HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) override;
    const char* WaitingRoomTopics() const override;
    void OnLetIn(IConference* conf) override;
    tagSDKERR EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) override;
};
