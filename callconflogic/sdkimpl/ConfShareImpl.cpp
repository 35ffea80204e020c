// The shares of participants, as the service object offers them.

#include "qvo/service/conf_share.h"

#include "sdkimpl/AppendToList.h"
#include "sdkimpl/ServiceObjects.h"
#include "sdkimpl/TellNewObject.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"

namespace qvoconflogic {

// Registers the application's share callbacks and answers its questions about received shares.
// Callbacks go to UIDispatcher, and for the two private ones the shares may be repeated, so that
// an object registered late learns of them. The getters fetch their data through RunApi and write
// to memory of the caller.
class ConfShareImpl final : public IConfShare {
public:
    void SetConfShareResultCallback(QVOSDK::IQvoConfShareResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetConfShareNotifyCallback(QVOSDK::IQvoConfShareNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfShareResultCallback(QVOSDK::IQvoPrivateConfShareResultCallback* callback) override {
        // While this object was missing, no shares were reported to the other one.
        const bool wasMissing = !Callback<QVOSDK::IQvoPrivateConfShareResultCallback>().Get();
        // The check above has to come before this line, because afterwards the slot holds the new
        // object. Replacing one object by another, or setting null, therefore repeats nothing.
        UIDispatcher::GetInstance().Set(callback);
        if (callback && wasMissing) TellNewObject<&RepeatShares>();
    }
    void SetPrivateConfShareNotifyCallback(QVOSDK::IQvoPrivateConfShareNotifyCallback* callback) override {
        SetAndTell<&RepeatShares>(callback);
    }

    // The whole record is replaced, so nothing the caller had put into it survives. On null the
    // helper is not asked at all.
    void GetRecvDataSharingInfo(QVOSDK::tagScreenShareInfo* shareInfo) override {
        if (!shareInfo) {
            LOG(Error) << "shareInfo is null!";
            return;
        }
        *shareInfo = RunApi(&CallbackToQvosdkHelper::GetRecvDataSharingInfo);
    }
    void GetRecvAuxSharingInfoList(QVOSDK::QvoList<QVOSDK::tagScreenShareInfo>* shareList) override {
        if (!shareList) LOG(Error) << "shareList is null!";
        AppendToList(shareList, &CallbackToQvosdkHelper::GetRecvAuxSharingInfoList, "auxShareList size:");
    }
    void GetRecvWhiteBoardInfo(QVOSDK::tagWhiteBoardInfo* whiteBoardInfo) override {
        if (!whiteBoardInfo) {
            LOG(Error) << "whiteBoardInfo is null!";
            return;
        }
        *whiteBoardInfo = RunApi(&CallbackToQvosdkHelper::GetRecvWhiteBoardInfo);
    }
};

// Built at the first request and shared by all callers.
IConfShare& ConfShareObject() {
    static ConfShareImpl object;
    return object;
}

}  // namespace qvoconflogic
