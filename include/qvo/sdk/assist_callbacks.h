#pragma once

// AR assistance, and messages from the controller of a meeting room. Register the objects with IConfArAssist
// and IConfYel; the rules are those of the device callbacks.

#include "qvo/result_codes.h"

namespace QVOSDK {

class IQvoPrivateConfArAssistResultCallback {
public:
    virtual void OnStartArAssistResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoPrivateConfArAssistResultCallback() = default;
};

class IQvoPrivateConfArAssistNotifyCallback {
public:
    virtual void OnSelfArAssistStateChanged(unsigned int /*state*/) {}
    virtual void OnArAssistStateChanged(int /*state*/) {}

protected:
    ~IQvoPrivateConfArAssistNotifyCallback() = default;
};

class IQvoConfYelResultCallback {
protected:
    ~IQvoConfYelResultCallback() = default;
};

class IQvoConfYelNotifyCallback {
public:
    /// Called only while both room callbacks are registered.
    virtual void OnRecvMsgFromControllerNotify(const char* /*message*/) {}

protected:
    ~IQvoConfYelNotifyCallback() = default;
};

}  // namespace QVOSDK
