#pragma once

#include "conffactory/ConfJoin.h"

/// A join whose media run on the RTC engine.
class RTCConfJoin final : public ConfJoin {
public:
    /// With the id of the account's corporation.
    explicit RTCConfJoin(const std::string& corpId = {});

    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) override;
};
