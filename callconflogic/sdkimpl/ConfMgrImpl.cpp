// Conference management, as the service object offers it.

#include "conffactory/ConfFactory.h"
#include "qvo/service/conf_mgr.h"

#include "sdkimpl/AppendToList.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/ServiceObjects.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"
#include "util/Bounded.h"
#include "util/Copy.h"

namespace qvoconflogic {
// Gives the application conference queries, cycle conference changes and a set of audio and server
// settings. Most methods handle pointers first, then call CallbackToQvosdkHelper, the conference
// factory or ConfSDKInterfaceImpl inside RunApi, because the functions of ConfSDKInterfaceImpl
// belong to the logic thread unless marked otherwise. Lambdas capture by reference, which works
// only because RunApi hands back their result and so has run them by the time it returns. The
// object has no fields of its own; callbacks are kept by UIDispatcher.
class ConfMgrImpl final : public IConfMgr {
public:
    // The callback is stored before TellWhatWasMissed is posted, so that the posted task finds it
    // in place. In the opposite order the task could run with no receiver. Passing null stores
    // null and posts nothing.
    void SetConfMgrResultCallback(QVOSDK::IQvoConfMgrResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
        if (callback) PostToLogic("TellWhatWasMissed", &TellWhatWasMissed);
    }
    void SetConfMgrNotifyCallback(QVOSDK::IQvoConfMgrNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
        if (callback) PostToLogic("TellWhatWasMissed", &TellWhatWasMissed);
    }
    // Unlike the two setters above, this one posts no TellWhatWasMissed, so setting a private
    // callback does not start a catch-up.
    void SetPrivateConfMgrResultCallback(QVOSDK::IQvoPrivateConfMgrResultCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }
    void SetPrivateConfMgrNotifyCallback(QVOSDK::IQvoPrivateConfMgrNotifyCallback* callback) override {
        UIDispatcher::GetInstance().Set(callback);
    }

    // A null list gives 1 at once and AppendToList is not called. Otherwise the code comes from
    // AppendToList, which gets the helper function that supplies the entries.
    int GetConfListInfo(QVOSDK::QvoList<QVOSDK::tagConfListItem>* confList) override {
        LOG(Info) << "GetConfListInfo start";
        return confList
                   ? AppendToList(confList, &CallbackToQvosdkHelper::GetConfListInfo, "getConfList size:")
                   : kNullPointer;
    }
    // Both pointers are tested before the lambda uses them. The helper writes straight into the
    // caller's structure, so that structure must stay alive until this method returns.
    int GetConfBaseInfo(const char* confId, QVOSDK::tagConfBaseInfo* confBaseInfo) override {
        if (!confId || !confBaseInfo) {
            LOG(Error) << "confId is null or confInfo is null!";
            return kNullPointer;
        }
        const int result =
            RunApi([&] { return CallbackToQvosdkHelper::GetConfBaseInfo(confId, confBaseInfo); });
        LOG(Info) << "confId:" << confId << " result:" << result;
        return result;
    }
    // Uses PostApi, not RunApi: there is no result to return and the lambda captures nothing, so
    // no local variable has to outlive the call.
    void ClearConfListInfo() override {
        PostApi([] { CallbackToQvosdkHelper::ClearConfListInfo(); });
    }
    QVOSDK::tagConfPairState GetConfPairState() override {
        LOG(Info) << "GetConfPairState start";
        const QVOSDK::tagConfPairState state = RunApi(&CallbackToQvosdkHelper::GetConfPairState);
        LOG(Info) << "GetConfPairState end,confPairState:" << state;
        return state;
    }
    int QueryBasicConfInfo(const char* confId, const char* extraParam) override {
        return RunApi([&] { return GetConfFactory()->QueryBasicConfInfo(confId, extraParam); });
    }
    int QueryNonceByType(QVOSDK::tagNonceType nonceType) override {
        LOG(Info) << "nonceType:" << nonceType;
        return RunApi([&] { return GetConfFactory()->QueryNonceByType(nonceType); });
    }

    int ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) override {
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::ModifySubCycleConf(Bounded(param)); });
    }
    // QVO_REQUIRE stands outside the lambda because Bounded(param) is built only when the lambda
    // runs, and it needs a real structure to work from.
    int CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) override {
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::CancelCycleConf(Bounded(param)); });
    }
    int CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) override {
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::CancelSubCycleConf(Bounded(param)); });
    }
    QVOSDK::tagLatestConfNoticeInfo GetLatestConfNoticeInfo() override {
        return RunApi([] { return GetConfFactory()->GetLatestConfNoticeInfo(); });
    }
    // The cast makes the lambda return int, so RunApi yields the type that this method declares.
    int SetLatestConfNoticeChecked() override {
        return RunApi([] { return static_cast<int>(GetConfFactory()->SetLatestConfNoticeChecked()); });
    }
    int UpdateHistoryConfInfo(QVOSDK::tagHistoryConfInfoParam* param) override {
        if (!param) return kNullPointer;
        // The inner function takes a different structure type, so the fields are carried over by
        // name. Only confId and localRecordFile are copied; whatever else the structure has keeps
        // its zero value from the braces.
        tagQvoHistoryConfInfoParam copy{};
        COPY_FIELDS(copy, *param, confId, localRecordFile);
        return RunApi([&] { return ConfSDKInterfaceImpl::UpdateHistoryConfInfo(&copy); });
    }

    void GetWaitingRoomDynamicInfo(QVOSDK::tagWaitingRoomDynamicInfo* info) override {
        if (!info) {
            LOG(Error) << "waitingroomDynamicInfo is null!";
            return;
        }
        *info = RunApi(&CallbackToQvosdkHelper::GetWaitingRoomDynamicInfo);
    }
    // Returns void, so the code from AppendToList is dropped and the caller learns of a failure
    // only from a list that has not grown.
    void GetWaitingRoomManagerList(QVOSDK::QvoList<QVOSDK::tagWaitingRoomManagerInfo>* managerList) override {
        LOG(Info) << "GetWaitingRoomManagerList start";
        AppendToList(managerList, &CallbackToQvosdkHelper::GetWaitingRoomManagerList,
                     "GetWaitingRoomManagerList size:");
    }

    int SetServerCodecType(QVOSDK::tagServerCodecType type) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetServerCodecType(type); });
    }
    int SetServerMultiPicType(QVOSDK::tagServerMultiPicType type) override {
        LOG(Info) << "ServerMultiPicType: " << type;
        return RunApi([&] { return ConfSDKInterfaceImpl::SetServerMultiPicType(type); });
    }
    int StartProjection(const QVOSDK::tagStartProjectionParam* param) override {
        QVO_REQUIRE(param);
        return RunApi([&] { return ConfSDKInterfaceImpl::StartProjection(Bounded(param)); });
    }
    unsigned int GetDisconnectAudioConfig() override {
        // The code of the call is ignored, so this start value is the answer when the function
        // leaves value untouched. The application cannot tell that 0 from a configured 0.
        unsigned int value = 0;
        RunApi([&] { return ConfSDKInterfaceImpl::GetDisconnectAudioConfig(value); });
        return value;
    }
    int SetStatusWhenDisconnectAudio(unsigned int micOn, unsigned int spkOn) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetStatusWhenDisconnectAudio(micOn, spkOn); });
    }
    // Changes the state without closing or opening the devices, which SetAudioState of
    // ConfSDKInterfaceImpl does as well.
    int SetAudioStateOnly(QVOSDK::tagAudioState audioState) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioStateOnly(audioState); });
    }
    int SetConfRunningMode(QVOSDK::tagConfRunningMode mode) override {
        return RunApi([&] { return ConfSDKInterfaceImpl::SetConfRunningMode(mode); });
    }
    int QueryAbnormalLeaveMeetingInfo(const char* thirdUserId,
                                      QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) override {
        QVO_REFUSE_IF(!thirdUserId || !info, "param is null");
        return RunApi([&] { return ConfSDKInterfaceImpl::QueryAbnormalLeaveMeetingInfo(thirdUserId, info); });
    }
    int CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo* checkInfo) override {
        QVO_REFUSE_IF(!checkInfo, "param is null");
        return RunApi(
            [&] { return ConfSDKInterfaceImpl::CheckAbnormalLeaveMeetingInfo(Bounded(checkInfo)); });
    }

private:
    // Returned where this class tests a pointer with its own if. The QVO_REQUIRE and QVO_REFUSE_IF
    // checks do not use it.
    static constexpr int kNullPointer = 1;
};

// The object is built on the first call, and C++ makes that happen once even if two threads arrive
// together. Callers share it and must not delete it.
IConfMgr& ConfMgrObject() {
    static ConfMgrImpl object;
    return object;
}

}  // namespace qvoconflogic
