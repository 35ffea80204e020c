#include "qvo/service/conf_yel.h"

#include "msgcenter/UIDispatcher.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"

namespace qvoconflogic {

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
        return RunApi([&] { return ConfSDKInterfaceImpl::SendMsgToController(message); });
    }
};

IConfYel& ConfYelObject() {
    static ConfYelImpl object;
    return object;
}

}  // namespace qvoconflogic
