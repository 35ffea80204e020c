#pragma once

#include <optional>
#include <string>

#include "conffactory/ConfJoin.h"
#include "util/MediaRecords.h"

/// A join whose media run on the RTC engine.
class RTCConfJoin final : public ConfJoin {
public:
    /// `corpId` is the id of the account's corporation.
    explicit RTCConfJoin(const std::string& corpId = {});

    void Close() override;
    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) override;
    void HandleInside() override;

private:
    // ConfJoin
    void FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const override;
    void PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) override;
    void HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) override;
    const char* WaitingRoomTopics() const override;
    void OnLetIn(IConference* conf) override;
    tagSDKERR EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) override;
    void JoinRoomAgain(IConference& conf) override;

    tagSDKERR JoinRoom(IConference& conf);

    std::optional<MainRoomInfo> m_room;  // until it is joined, because it has a signature
};
