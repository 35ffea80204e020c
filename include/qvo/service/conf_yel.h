#pragma once

// Messages to and from the controller of a meeting room. IConfService::GetConfYel returns this interface.

#include "qvo/sdk/assist_callbacks.h"

namespace qvoconflogic {

class IConfYel {
public:
    /// The library does not delete these objects; null removes one. When a setter has returned, the old
    /// object is not called any more.
    virtual void SetConfYelResultCallback(QVOSDK::IQvoConfYelResultCallback* callback) = 0;
    virtual void SetConfYelNotifyCallback(QVOSDK::IQvoConfYelNotifyCallback* callback) = 0;

    virtual int SendMsgToController(const char* message) = 0;

protected:
    ~IConfYel() = default;
};

}  // namespace qvoconflogic
