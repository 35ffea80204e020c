// Texts to and from a room's controller, as the service object offers them.

#include "qvo/service/conf_yel.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/UIDispatcher.h"

namespace qvoconflogic {

// Registers the callbacks for texts from a room's controller with UIDispatcher and sends texts to
// it through RunApi. A null text is turned away before the call.
class ConfYelImpl final : public IConfYel {
public:
    void SetConfYelResultCallback(QVOSDK::IQvoConfYelResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetConfYelNotifyCallback(QVOSDK::IQvoConfYelNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    int SendMsgToController(const char* message) override {
        QVO_REQUIRE(message);
        // The lambda uses the caller's pointer without copying it, which needs RunApi to finish
        // before this method returns.
        return RunApi([&] { return ConfSDKInterfaceImpl::SendMsgToController(message); });
    }
};

IConfYel& ConfYelObject() {
    static ConfYelImpl object;
    return object;
}

}  // namespace qvoconflogic
