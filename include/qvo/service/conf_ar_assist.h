#pragma once

// AR assistance in the current conference. IConfService::GetConfArAssist hands it out; qvo_start_ar_assist
// starts it.

#include "qvo/sdk/assist_callbacks.h"

namespace QVOSDK {
struct tagAttendeeInfo;
}

namespace qvoconflogic {

class IConfArAssist {
public:
    /// The objects stay the application's; null removes one. When a setter returns, the old object is no
    /// longer called.
    virtual void SetPrivateConfArAssistResultCallback(
        QVOSDK::IQvoPrivateConfArAssistResultCallback* callback) = 0;
    virtual void SetPrivateConfArAssistNotifyCallback(
        QVOSDK::IQvoPrivateConfArAssistNotifyCallback* callback) = 0;

    virtual unsigned int GetSelfArAssistState() = 0;
    /// Who was assisted last in this conference, also when that is over; all zero for nobody yet.
    virtual QVOSDK::tagAttendeeInfo GetArAssistAttendee() = 0;
    virtual unsigned int GetConfArAssistState() = 0;

protected:
    ~IConfArAssist() = default;
};

}  // namespace qvoconflogic
