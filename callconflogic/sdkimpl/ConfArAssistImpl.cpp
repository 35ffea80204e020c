// AR assistance, as the service object offers it.

#include "qvo/service/conf_ar_assist.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"

namespace qvoconflogic {

// Passes callbacks to UIDispatcher and state queries to CallbackToQvosdkHelper; it has no data of
// its own.
class ConfArAssistImpl final : public IConfArAssist {
public:
    void SetPrivateConfArAssistResultCallback(
        QVOSDK::IQvoPrivateConfArAssistResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfArAssistNotifyCallback(
        QVOSDK::IQvoPrivateConfArAssistNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }

    // Read directly on the caller's thread, as is the conference's state below, without waiting
    // for the logic thread.
    unsigned int GetSelfArAssistState() override { return CallbackToQvosdkHelper::GetSelfArAssistState(); }
    QVOSDK::tagAttendeeInfo GetArAssistAttendee() override {
        // The attendee is fetched on the logic thread while the caller waits. After shutdown the
        // result is LogicFailure's value for this type.
        return RunApi(&CallbackToQvosdkHelper::GetArAssistAttendee);
    }
    unsigned int GetConfArAssistState() override { return CallbackToQvosdkHelper::GetConfArAssistState(); }
};

// Built on the first call, then shared by all callers.
IConfArAssist& ConfArAssistObject() {
    static ConfArAssistImpl object;
    return object;
}

}  // namespace qvoconflogic
