#pragma once

// Conference management beyond the C API. IConfService::GetConfMgr hands it out.

#include "qvo/sdk/list.h"
#include "qvo/sdk/mgr_callbacks.h"

namespace qvoconflogic {

/// Any thread may call it. Operations wait for the logic thread unless a comment says otherwise; an int is a
/// code of qvo/result_codes.h; a null pointer is refused. Lists are appended to.
class IConfMgr {
public:
    /// The objects stay the application's; null removes one. When a setter returns, the old object is no
    /// longer called.
    virtual void SetConfMgrResultCallback(QVOSDK::IQvoConfMgrResultCallback* callback) = 0;
    virtual void SetConfMgrNotifyCallback(QVOSDK::IQvoConfMgrNotifyCallback* callback) = 0;
    virtual void SetPrivateConfMgrResultCallback(QVOSDK::IQvoPrivateConfMgrResultCallback* callback) = 0;
    virtual void SetPrivateConfMgrNotifyCallback(QVOSDK::IQvoPrivateConfMgrNotifyCallback* callback) = 0;

    /// The conferences of the last OnConfListInfoChanged. What `subConfInfo` points to lasts as long as the
    /// list when that is a QvoListImpl that was empty before; in other lists, and in copies, do not follow
    /// it.
    virtual int GetConfListInfo(QVOSDK::QvoList<QVOSDK::tagConfListItem>* confList) = 0;
    /// One of them, without its occurrences; 1 when there is none with this id.
    virtual int GetConfBaseInfo(const char* confId, QVOSDK::tagConfBaseInfo* confBaseInfo) = 0;
    /// Does not wait.
    virtual void ClearConfListInfo() = 0;
    virtual QVOSDK::tagConfPairState GetConfPairState() = 0;
    /// `extraParam` is the random number of an invitation, or null. Answered by OnQueryBasicConfInfoResult.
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
    /// Marks it as read; returns 1.
    virtual int SetLatestConfNoticeChecked() = 0;

    /// Names the recordings of a conference in the local history, in place of those that it names.
    virtual int UpdateHistoryConfInfo(QVOSDK::tagHistoryConfInfoParam* param) = 0;

    virtual void GetWaitingRoomDynamicInfo(QVOSDK::tagWaitingRoomDynamicInfo* info) = 0;
    /// Empty in conferences on the second media engine.
    virtual void GetWaitingRoomManagerList(
        QVOSDK::QvoList<QVOSDK::tagWaitingRoomManagerInfo>* managerList) = 0;

    virtual int SetServerCodecType(QVOSDK::tagServerCodecType type) = 0;
    virtual int SetServerMultiPicType(QVOSDK::tagServerMultiPicType type) = 0;
    /// Shows the own screen on the room device whose code the record holds.
    /// Answered by OnStartProjectionSuccess or OnStartProjectionFailed.
    virtual int StartProjection(const QVOSDK::tagStartProjectionParam* param) = 0;

    virtual unsigned int GetDisconnectAudioConfig() = 0;
    /// How microphone and speaker shall be when the computer's sound is connected again. Call it while that
    /// is disconnected: disconnecting notes which of them were open.
    virtual int SetStatusWhenDisconnectAudio(unsigned int micOn, unsigned int spkOn) = 0;
    /// The same as IDeviceMgr::SetAudioState: microphone and speaker stay as they are, and the user may be
    /// heard.
    virtual int SetAudioStateOnly(QVOSDK::tagAudioState audioState) = 0;
    /// In a conference, a change joins it again.
    virtual int SetConfRunningMode(QVOSDK::tagConfRunningMode mode) = 0;

    /// The conference that this user was in when the application crashed, if that was in the last four
    /// minutes; during a conference, that one.
    virtual int QueryAbnormalLeaveMeetingInfo(const char* thirdUserId,
                                              QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) = 0;
    /// Has the server tell whether the user still counts as being in it.
    /// OnAbnormalLeaveMeetingNotify tells when he does.
    virtual int CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo* checkInfo) = 0;

protected:
    ~IConfMgr() = default;
};

}  // namespace qvoconflogic
