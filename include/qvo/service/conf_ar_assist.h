#pragma once

// AR assistance in the current conference. IConfService::GetConfArAssist returns this interface;
// qvo_start_ar_assist starts the assistance.

#include "qvo/sdk/assist_callbacks.h"

namespace QVOSDK {
struct tagAttendeeInfo;
}

namespace qvoconflogic {

class IConfArAssist {
public:
    /// The library does not delete these objects; null removes one. When a setter has returned, the old
    /// object is not called any more.
    virtual void SetPrivateConfArAssistResultCallback(
        QVOSDK::IQvoPrivateConfArAssistResultCallback* callback) = 0;
    virtual void SetPrivateConfArAssistNotifyCallback(
        QVOSDK::IQvoPrivateConfArAssistNotifyCallback* callback) = 0;

    virtual unsigned int GetSelfArAssistState() = 0;
    /// Returns the participant who was assisted last in this conference. All fields are 0 if there was none.
    virtual QVOSDK::tagAttendeeInfo GetArAssistAttendee() = 0;
    virtual unsigned int GetConfArAssistState() = 0;

protected:
    ~IConfArAssist() = default;
};

}  // namespace qvoconflogic
