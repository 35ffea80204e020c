#pragma once

// Conference management, for what the C API does not cover. IConfService::GetConfMgr returns this interface.

#include "qvo/sdk/list.h"
#include "qvo/sdk/mgr_callbacks.h"

namespace qvoconflogic {

/// Any thread may call these methods. They wait for the library's own thread unless a comment says otherwise.
/// An int is a code of qvo/result_codes.h. A null pointer returns SDKERR_INVALID_ARGUMENT; GetConfListInfo,
/// GetConfBaseInfo and UpdateHistoryConfInfo return 1 for it. Methods that take a list append to it.
class IConfMgr {
public:
    /// The library does not delete these objects; null removes one. When a setter has returned, the old
    /// object is not called any more.
    virtual void SetConfMgrResultCallback(QVOSDK::IQvoConfMgrResultCallback* callback) = 0;
    virtual void SetConfMgrNotifyCallback(QVOSDK::IQvoConfMgrNotifyCallback* callback) = 0;
    virtual void SetPrivateConfMgrResultCallback(QVOSDK::IQvoPrivateConfMgrResultCallback* callback) = 0;
    virtual void SetPrivateConfMgrNotifyCallback(QVOSDK::IQvoPrivateConfMgrNotifyCallback* callback) = 0;

    /// Appends the conferences of the last OnConfListInfoChanged. Use `subConfInfo` only if the list is a
    /// QvoListImpl that was empty before the call, and only as long as the list exists: in other lists and in
    /// copies its memory is not valid.
    virtual int GetConfListInfo(QVOSDK::QvoList<QVOSDK::tagConfListItem>* confList) = 0;
    /// Returns one of these conferences, without its dates if it repeats. Returns 1 if there is none with
    /// this id.
    virtual int GetConfBaseInfo(const char* confId, QVOSDK::tagConfBaseInfo* confBaseInfo) = 0;
    /// Does not wait.
    virtual void ClearConfListInfo() = 0;
    virtual QVOSDK::tagConfPairState GetConfPairState() = 0;
    /// `extraParam` is the `random` of an invitation, or null. Answered by OnQueryBasicConfInfoResult.
    virtual int QueryBasicConfInfo(const char* confId, const char* extraParam) = 0;
    /// Answered by OnQueryNonceByTypeResult.
    virtual int QueryNonceByType(QVOSDK::tagNonceType nonceType) = 0;

    /// Answered by OnModifySubCycleConfResult.
    virtual int ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) = 0;
    /// Answered by OnCancelCycleConfResult.
    virtual int CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) = 0;
    /// Answered by OnCancelSubCycleConfResult.
    virtual int CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) = 0;

    virtual QVOSDK::tagLatestConfNoticeInfo GetLatestConfNoticeInfo() = 0;
    /// Marks the notice as read. Returns 1.
    virtual int SetLatestConfNoticeChecked() = 0;

    /// Replaces the list of recordings that this computer keeps for a past conference.
    virtual int UpdateHistoryConfInfo(QVOSDK::tagHistoryConfInfoParam* param) = 0;

    virtual void GetWaitingRoomDynamicInfo(QVOSDK::tagWaitingRoomDynamicInfo* info) = 0;
    /// Adds nothing to the list in conferences on the second media engine.
    virtual void GetWaitingRoomManagerList(
        QVOSDK::QvoList<QVOSDK::tagWaitingRoomManagerInfo>* managerList) = 0;

    virtual int SetServerCodecType(QVOSDK::tagServerCodecType type) = 0;
    virtual int SetServerMultiPicType(QVOSDK::tagServerMultiPicType type) = 0;
    /// Shows the user's screen on a room device; the record has the code that the device shows. Answered by
    /// OnStartProjectionSuccess or OnStartProjectionFailed.
    virtual int StartProjection(const QVOSDK::tagStartProjectionParam* param) = 0;

    virtual unsigned int GetDisconnectAudioConfig() = 0;
    /// Sets whether microphone and speaker open when the computer's sound is connected again. Call it while
    /// the sound is disconnected: disconnecting stores which of them were open, and replaces this choice.
    virtual int SetStatusWhenDisconnectAudio(unsigned int micOn, unsigned int spkOn) = 0;
    /// Does the same as IDeviceMgr::SetAudioState: it does not close microphone and speaker, so the others
    /// may still hear the user.
    virtual int SetAudioStateOnly(QVOSDK::tagAudioState audioState) = 0;
    /// Sets the running mode. If it changes in a conference, the library rejoins as soon as that can succeed.
    virtual int SetConfRunningMode(QVOSDK::tagConfRunningMode mode) = 0;

    /// Returns the conference that the user was in when the application crashed, if that was less than four
    /// minutes ago. During a conference, returns that one.
    virtual int QueryAbnormalLeaveMeetingInfo(const char* thirdUserId,
                                              QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) = 0;
    /// Asks the server whether the user still counts as a participant of that conference.
    /// OnAbnormalLeaveMeetingNotify comes if so.
    virtual int CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo* checkInfo) = 0;

protected:
    ~IConfMgr() = default;
};

}  // namespace qvoconflogic
