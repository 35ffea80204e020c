/*
 * Declares a receiver whose handlers are reached through a table of message ids and not by direct
 * calls. That is why everything except the constructor is private: other code only has to create
 * the object. Each message passes the filter IsWanted and then goes to the handler in its row.
 */
#pragma once

#include "msgcenter/MsgTable.h"

/// Passes results and notices on to the application, and reports usage events about them. Has no state. Logic
/// thread only.
class ConfNotices {
public:
    ConfNotices();

private:
    // Given to the table as its filter, so its signature has to stay what the table expects.
    bool IsWanted(const OkoMsgData& msg) const;
    // The handlers from here on all have the same signature, because kRows keeps pointers to them
    // in rows of one type. A handler that ignores its message still has to take it.
    void HandleAddAttendeeWithPwdResult(const OkoMsgData& msg);
    void OnUploadPstnMissCallInfoResult(const OkoMsgData& msg);
    void HandleRenameSiteResult(const OkoMsgData& msg);
    void OnPauseConfResult(const OkoMsgData& msg);
    void OnExtendConfNotify(const OkoMsgData& msg);
    void OnConfCloudRecordErrorNotify(const OkoMsgData& msg);
    void OnRecvNmxLiveResult(const OkoMsgData& msg);
    void OnVoteInfoNotify(const OkoMsgData& msg);
    void HandleRecvFromControllerNotify(const OkoMsgData& msg);
    void HandleImageAuditResultNotify(const OkoMsgData& msg);
    void HandleAppNotify(const OkoMsgData& msg);
    void HandleEchoDetection(const OkoMsgData& msg);
    void OnReportSpeakerChangeNotify(const OkoMsgData& msg);
    void OnConfInfoInd(const OkoMsgData& msg);
    void OnCreateCallIdResult(const OkoMsgData& msg);
    void OnReportDeviceIndNotify(const OkoMsgData& msg);
    void HandleReportSimCallStatusConfReconnect(const OkoMsgData& msg);
    void HandleSetAutoMuteResult(const OkoMsgData& msg);
    void HandleSetQAModeResult(const OkoMsgData& msg);
    void HandleSetRecPictureResult(const OkoMsgData& msg);
    void HandleCallSecondaryDialingResult(const OkoMsgData& msg);
    void HandleSetCustomInfoResult(const OkoMsgData& msg);
    void HandleSetForbiddenScreenShotsEnableResult(const OkoMsgData& msg);
    void HandleSetWaterMarkEnableResult(const OkoMsgData& msg);
    void HandleSetDataGuardAudioEnableResult(const OkoMsgData& msg);
    void HandleSetDataGuardVideoEnableResult(const OkoMsgData& msg);
    void OnConfCtrlStatusChange(const OkoMsgData& msg);
    void OnConfCtrlEstablishSuccess(const OkoMsgData& msg);
    void HandleHeartbeatNotify(const OkoMsgData& msg);
    void HandlePublicMediaResultNotify(const OkoMsgData& msg);
    void HandleVideoMaxRecvBandwidthNotify(const OkoMsgData& msg);
    void HandleDataMaxRecvBandwidthNotify(const OkoMsgData& msg);
    void HandleOperateNetworkErrNotify(const OkoMsgData& msg);
    void HandleNetWorkProxyErrorDotData(const OkoMsgData& msg);
    void HandleDataRecvReadyResult(const OkoMsgData& msg);
    void HandleDataConfStartShareFail(const OkoMsgData& msg);
    void HandleDataConfShareInitFail(const OkoMsgData& msg);
    void HandleDataClearAndSmoothChangeNotify(const OkoMsgData& msg);
    void HandleUtEventAddArgsNotify(const OkoMsgData& msg);
    void HandleConfIMNotify(const OkoMsgData& msg);
    // This one and the next only forward to HandleConfIMNotify.
    void HandleBroadcastImNotify(const OkoMsgData& msg);
    void HandleWaitingRoomImNofity(const OkoMsgData& msg);
    void HandleSendChatMessageResult(const OkoMsgData& msg);
    void HandleQueryChatMessageResult(const OkoMsgData& msg);
    void ReQueryChatMessageNotify(const OkoMsgData& msg);
    void HandleWakeupSDKNotify(const OkoMsgData& msg);

    // The size is not known from this declaration. Code that needs it, such as the constructor,
    // has to stand after the definition in the source file.
    static const MsgRow<ConfNotices> kRows[];
    // Being a member, it ends together with the object whose handlers it calls.
    MsgTable<ConfNotices> m_messages;
};
