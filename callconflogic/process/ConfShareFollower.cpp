/*
 * Connects the code for data shares with the conference, the share manager and the local recorder,
 * by passing each call on to the object that handles it. It keeps no state of its own.
 * ConnectShareFollower registers the one instance, which is never deleted, so the reference stays
 * valid until the process ends.
 */
#include "process/ConfShareFollower.h"

#include "confctrl/IConference.h"
#include "confctrl/NoStream.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "dataconf/ShareFollower.h"
#include "sharing/AuxDataConfMang.h"

namespace {

class ConfShareFollower : public ShareFollower {
    void OpenSvcWatchSwitch(uint32_t isClose) override { GetConfFactory()->OpenSvcWatchSwitch(isClose, 0); }
    void ReturnToLastLevitateMode() override {
        IConfFactory& factory = *GetConfFactory();
        factory.HandleModeSwith(factory.GetLastLevitateMode());
    }
    void SwitchDataSendingToVideo() override { GetConfFactory()->SwitchDataSendingToVideo(); }
    void HandleDataConfModeSwith(bool isOpen) override { GetConfFactory()->HandleDataConfModeSwith(isOpen); }

    void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params,
                              uint32_t netSwitchType) override {
        // Without a conference the notification is dropped. Otherwise `params` is passed on
        // unread, even if it is null.
        if (IConference* conf = CurrentConference())
            conf->HandleBigParamNotify(result, params, netSwitchType);
    }
    void HandleDataHighLoseRate() override {
        // The conference is only a condition here; the call itself goes to NoStream.
        if (CurrentConference()) NoStream::Current().HandleDataHighLoseRate();
    }

    void SetDataConfParam(uint32_t confHandle) override {
        AuxDataConfMang::GetInstance()->SetDataConfParam(confHandle);
    }
    void HandleStartShareTimerOutNotify() override {
        AuxDataConfMang::GetInstance()->HandleStartShareTimerOutNotify();
    }
    void HandleRecvShareTimerOutNotify() override {
        AuxDataConfMang::GetInstance()->HandleRecvShareTimerOutNotify();
    }

    void SetIsRecordData(bool isRecordData) override { LocalRecorder::SetIsRecordData(isRecordData); }
    void SetWebShareUserNo(uint64_t userNo) override { LocalRecorder::SetWebShareUserNo(userNo); }
    // A static function, so the callback needs no object and stays valid after this call.
    OkoConfRecordCallback GetRecordCallback() override { return &LocalRecorder::DataRecordCallback; }
};

}  // namespace

void ConnectShareFollower() {
    static auto& follower = *new ConfShareFollower;
    ShareFollower::Set(follower);
}
