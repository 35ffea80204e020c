#pragma once

// What becomes of creating, booking, joining and asking about conferences. Implement the interfaces and
// register the objects with IConfMgr.
//
// All calls come on the library's logic thread, one at a time, after the library has finished what caused
// them: the application may call the library from within, also to leave or to join again. Records and texts
// last until the call returns. A tagSDKERR of 0 is success; after a failure what follows the message may be
// null or empty. The library reports joins and conferences only while both public objects and
// IQvoConfStateNotifyCallback are registered, and the end of a conference, the result of ending it and that
// of refusing a call only while the two private objects are as well.

#include "qvo/result_codes.h"
#include "qvo/sdk/conf_info.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/mgr_records.h"

namespace QVOSDK {

class IQvoConfMgrResultCallback {
public:
    virtual void OnGetVmrListResult(tagSDKERR, const char* /*message*/, const tagVmrInfo* /*own*/,
                                    const tagVmrInfoList*) {}
    virtual void OnQueryConfInfoResult(tagSDKERR, const char* /*message*/, const tagConfDetailInfo*) {}
    virtual void OnCreateConfResult(tagSDKERR, const char* /*message*/, const tagCreateConfResult*) {}
    virtual void OnBookConfResult(tagSDKERR, const char* /*message*/, const tagCreateConfResult*) {}
    virtual void OnModifyConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnModifyVmrInfoResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnCancelConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnRejectConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnAcceptConfResult(tagSDKERR, const char* /*message*/, const tagAcceptConfResultInfo*) {}
    /// One of these two answers every join. The user may still have to wait: `joinStatus` tells. Who does not
    /// get into a conference that he has created, or was called into, hears of its end instead of a failure.
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo*) {}
    virtual void OnJoinConfFailed(tagSDKERR, const char* /*message*/, const tagJoinConfFailedInfo*) {}

    virtual void OnBookCycleConfResult(tagSDKERR, const char* /*message*/, const tagCreateConfResult*) {}
    virtual void OnModifyCycleConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnModifySubCycleConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnCancelCycleConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnCancelSubCycleConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnStartProjectionSuccess(const tagStartProjectionResult*) {}
    virtual void OnStartProjectionFailed(tagSDKERR, const char* /*message*/,
                                         const tagStartProjectionFailedInfo*) {}

protected:
    ~IQvoConfMgrResultCallback() = default;
};

class IQvoConfMgrNotifyCallback {
public:
    /// Sound and pictures flow from now on.
    virtual void OnConfConnectedNotify(const tagConfConnectedInfo*) {}
    virtual void OnConfEndedNotify(tagSDKERR, const char* /*message*/, const tagConfEndInfo*) {}
    /// Until the user has answered the call, joining and creating return SDKERR_CONF_EXIST. When the caller
    /// gives up, OnConfEndedNotify comes. Who is in a conference hears of no call: the library refuses it.
    /// When somebody in a conference asks the user to come, it accepts by itself, and OnAcceptConfResult
    /// comes at once.
    virtual void OnConfIncommingNotify(const tagConfIncommingInfo*) {}
    virtual void OnConfIncommingFailed(tagSDKERR, const char* /*message*/) {}
    /// All planned conferences of the user, the next one first.
    virtual void OnConfListInfoChanged(const tagConfListInfo*) {}
    /// Never called.
    virtual void OnReserved5() {}
    /// The connection broke, and the library is joining again: 9, or 25 after a change of the running mode.
    virtual void OnStartReconnectNotify(unsigned int /*reason*/) {}
    /// Never called.
    virtual void OnReserved7() {}
    /// The library is back in the conference or at its door (8), or in its media room alone (24).
    virtual void OnReconnectSuccessNotify(unsigned int /*reason*/) {}
    /// Never called.
    virtual void OnReserved9() {}
    virtual void OnWaitingRoomInfoNotify(const tagWaitingRoomInfo*) {}
    /// Never called.
    virtual void OnReserved11() {}

    virtual void OnWaitingRoomDynamicInfoNotify(const tagWaitingRoomDynamicInfo*) {}
    /// Not on the second media engine.
    virtual void OnWaitingRoomManagerListChangedNotify(const tagWaitingRoomManagerList*) {}
    virtual void OnJoinBreakoutConfFailedNotify(tagSDKERR, const char* /*message*/,
                                                const tagJoinConfFailedInfo*) {}
    /// Never called.
    virtual void OnWebsocketAuthFail() {}
    virtual void OnTmpUserInfoNotify(const tagTmpUserInfo*) {}
    virtual void OnAuditTaskNotify(const tagConfServiceAuditTaskResult*) {}

protected:
    ~IQvoConfMgrNotifyCallback() = default;
};

/// For joins without an account or by one key, pairing, history and documents. The library uses the two
/// private objects only while both are registered.
class IQvoPrivateConfMgrResultCallback {
public:
    virtual void OnBookCtdConfResult(tagSDKERR, const char* /*message*/, const tagCreateConfResult*) {}
    virtual void OnRequestVerifycodeResult(tagSDKERR, const char* /*message*/) {}
    /// With a record, the slider has to be solved first.
    virtual void OnCheckNeedSliderAuthResult(tagSDKERR, const char* /*message*/, const tagSliderInfo*) {}
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo*) {}
    virtual void OnJoinConfFailed(tagSDKERR, const char* /*message*/, const tagJoinConfFailedInfo*) {}
    virtual void OnCheckNeedSliderAuthResultForAnonymous(tagSDKERR, const char* /*message*/,
                                                         const tagSliderInfo*) {}
    virtual void OnStartQrCodePairResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnStartQrCodePairForceResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnEndQrCodePairResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnJoinPairConfResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnQueryHistoryConflistResult(tagSDKERR, const char* /*message*/,
                                              const tagHistoryConfListInfo*) {}
    virtual void OnQueryHistoryConfAttendeeResult(tagSDKERR, const char* /*message*/,
                                                  const tagHistoryConfAttendeeResult*) {}
    virtual void OnQueryHistoryConfRecordFileResult(tagSDKERR, const char* /*message*/,
                                                    const char* /*fileUrl*/) {}
    virtual void OnQueryLocalHistoryConflistResult(tagSDKERR, const char* /*message*/,
                                                   const tagHistoryConfListInfo*) {}

    virtual void OnQueryBasicConfInfoResult(tagSDKERR, const char* /*message*/, const tagBasicConfInfo*) {}
    virtual void OnQueryNonceByTypeResult(tagSDKERR, tagNonceType, const char* /*nonce*/,
                                          const char* /*extra*/) {}
    virtual void OnQueryDocFileListsResult(tagSDKERR, const char* /*message*/,
                                           const tagQueryFileListsResult*) {}
    virtual void OnDeleteDocumentResult(tagSDKERR, const char* /*message*/) {}
    virtual void OnApplyDocOperateRightResult(tagSDKERR, const char* /*message*/,
                                              const tagApplyDocOperRightResult*) {}
    virtual void OnCreateFolderResult(tagSDKERR, const char* /*message*/, const char* /*folderGuid*/) {}
    virtual void OnQueryDocAccessUrlResult(tagSDKERR, const char* /*message*/, const char* /*url*/,
                                           const char* /*folderGuid*/) {}

protected:
    ~IQvoPrivateConfMgrResultCallback() = default;
};

class IQvoPrivateConfMgrNotifyCallback {
public:
    virtual void OnJoinShareConfParamNotify(const tagJoinShareConfParamInfo*) {}
    /// Never called.
    virtual void OnPairUniversalInfoNotify(const tagPairUniversalInfo*) {}
    virtual void OnDataConfLeaveNotify() {}
    virtual void OnDataConfJoinNotify() {}
    /// Never called.
    virtual void OnPairedOrCanceledNotify(const tagPairedInfo*) {}
    virtual void OnUploadKeyLogNotify(const tagUploadKeyLogInfo*) {}
    virtual void OnAnonyJoinConfLogoutNotify(tagSDKERR, const char* /*message*/) {}
    /// Never called.
    virtual void OnPairRequestNotify(const tagPairReqInfo*) {}
    /// The service has moved to another address.
    virtual void OnSiteInfoNotify(tagSDKERR, const char* /*message*/, const char* /*site*/) {}
    virtual void OnMediaTransModeNotify(unsigned int /*mediaTransMode*/) {}
    /// A call of two is over. Not on the second media engine, unless the user could not be reached.
    virtual void OnP2PConfRecordNotify(tagSDKERR, const char* /*message*/, tagP2PConfRecordInfo*) {}
    virtual void OnAbnormalLeaveMeetingNotify(const tagAbnormalLeaveMeetingInfo*) {}

protected:
    ~IQvoPrivateConfMgrNotifyCallback() = default;
};

}  // namespace QVOSDK
