#pragma once

#include "conffactory/ConfJoin.h"

/// A join whose media run on the NMX engine.
class NMXConfJoin final : public ConfJoin {
public:
    /// With the id of the account's corporation.
    explicit NMXConfJoin(const std::string& corpId = {});

    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) override;
    tagSDKERR RejoinRtcConfFromLiveWebinar() override;
    tagSDKERR LeaveConfEx(uint32_t leaveReason, uint32_t reason) override;
    tagSDKERR EndConf() override;
    uint32_t IsLiveWebinarAudience() const override {
        return m_confJoinContext.confJoinParam.isLiveWebinarAudience;
    }
};
