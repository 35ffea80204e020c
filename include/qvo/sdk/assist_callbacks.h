#pragma once

// Reports about AR assistance, and messages from the controller of a meeting room. Register the objects with
// IConfArAssist and IConfYel; the rules are those of device_callbacks.h.

#include "qvo/result_codes.h"

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

class IQvoPrivateConfArAssistResultCallback {
public:
    virtual void OnStartArAssistResult(tagSDKERR result, const char* message) {}

protected:
    ~IQvoPrivateConfArAssistResultCallback() = default;
};

class IQvoPrivateConfArAssistNotifyCallback {
public:
    virtual void OnSelfArAssistStateChanged(unsigned int state) {}
    virtual void OnArAssistStateChanged(int state) {}

protected:
    ~IQvoPrivateConfArAssistNotifyCallback() = default;
};

class IQvoConfYelResultCallback {
protected:
    ~IQvoConfYelResultCallback() = default;
};

class IQvoConfYelNotifyCallback {
public:
    /// Called only while both objects of IConfYel are registered.
    virtual void OnRecvMsgFromControllerNotify(const char* message) {}

protected:
    ~IQvoConfYelNotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
