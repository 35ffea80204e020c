#pragma once

// Texts to and from the controller of a meeting room. IConfService::GetConfYel hands it out.

#include "qvo/sdk/assist_callbacks.h"

namespace qvoconflogic {

class IConfYel {
public:
    /// The objects stay the application's; null removes one. When a setter returns, the old object is no
    /// longer called.
    virtual void SetConfYelResultCallback(QVOSDK::IQvoConfYelResultCallback* callback) = 0;
    virtual void SetConfYelNotifyCallback(QVOSDK::IQvoConfYelNotifyCallback* callback) = 0;

    virtual int SendMsgToController(const char* message) = 0;

protected:
    ~IConfYel() = default;
};

}  // namespace qvoconflogic
