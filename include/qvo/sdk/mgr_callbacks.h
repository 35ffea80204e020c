#pragma once

// What becomes of creating, booking, joining and asking about conferences. Implement the interfaces and
// register the objects with IConfMgr.
//
// All calls come on the library's logic thread, one at a time, after the library has finished what caused
// them: the application may call the library from within, also to leave or to join again. Records and texts
// last until the call returns. A tagSDKERR of 0 is success, and a record that belongs to a failure is null.
// The library reports joins and conferences only while both public objects and IQvoConfStateNotifyCallback
// are registered.

#include "qvo/result_codes.h"
#include "qvo/sdk/conf_info.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/mgr_records.h"

namespace QVOSDK {

class IQvoConfMgrResultCallback {
public:
    virtual void OnGetVmrListResult(tagSDKERR result, const char* message, const tagVmrInfo* ownVmr,
                                    const tagVmrInfoList* vmrList) = 0;
    virtual void OnQueryConfInfoResult(tagSDKERR result, const char* message,
                                       const tagConfDetailInfo* info) = 0;
    virtual void OnCreateConfResult(tagSDKERR result, const char* message,
                                    const tagCreateConfResult* conf) = 0;
    virtual void OnBookConfResult(tagSDKERR result, const char* message, const tagCreateConfResult* conf) = 0;
    virtual void OnModifyConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnModifyVmrInfoResult(tagSDKERR result, const char* message) = 0;
    virtual void OnCancelConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnRejectConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnAcceptConfResult(tagSDKERR result, const char* message,
                                    const tagAcceptConfResultInfo* info) = 0;
    /// One of these two answers every join. The user may still have to wait: `joinStatus` tells.
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo* info) = 0;
    virtual void OnJoinConfFailed(tagSDKERR result, const char* message,
                                  const tagJoinConfFailedInfo* info) = 0;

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
    virtual void OnConfConnectedNotify(const tagConfConnectedInfo* info) = 0;
    virtual void OnConfEndedNotify(tagSDKERR reason, const char* message, const tagConfEndInfo* info) = 0;
    virtual void OnConfIncommingNotify(const tagConfIncommingInfo* info) = 0;
    virtual void OnConfIncommingFailed(tagSDKERR reason, const char* message) = 0;
    /// All planned conferences of the user, the next one first.
    virtual void OnConfListInfoChanged(const tagConfListInfo* list) = 0;
    virtual void OnReserved5() {}
    /// The connection broke, and the library is joining again: 9, or 25 after a change of the running mode.
    virtual void OnStartReconnectNotify(unsigned int /*reason*/) {}
    virtual void OnReserved7() {}
    /// The library is back in the conference: always 8.
    virtual void OnReconnectSuccessNotify(unsigned int /*reason*/) {}
    virtual void OnReserved9() {}
    virtual void OnWaitingRoomInfoNotify(const tagWaitingRoomInfo* info) = 0;
    virtual void OnReserved11() {}

    virtual void OnWaitingRoomDynamicInfoNotify(const tagWaitingRoomDynamicInfo*) {}
    virtual void OnWaitingRoomManagerListChangedNotify(const tagWaitingRoomManagerList*) {}
    virtual void OnJoinBreakoutConfFailedNotify(tagSDKERR, const char* /*message*/,
                                                const tagJoinConfFailedInfo*) {}
    virtual void OnWebsocketAuthFail() {}  ///< never called
    virtual void OnTmpUserInfoNotify(const tagTmpUserInfo*) {}
    virtual void OnAuditTaskNotify(const tagConfServiceAuditTaskResult*) {}

protected:
    ~IQvoConfMgrNotifyCallback() = default;
};

/// For joins without an account or by one key, pairing, history and documents. The library uses the two
/// private objects only while both are registered.
class IQvoPrivateConfMgrResultCallback {
public:
    virtual void OnBookCtdConfResult(tagSDKERR result, const char* message,
                                     const tagCreateConfResult* conf) = 0;
    virtual void OnRequestVerifycodeResult(tagSDKERR result, const char* message) = 0;
    /// With a record, the slider has to be solved first.
    virtual void OnCheckNeedSliderAuthResult(tagSDKERR result, const char* message,
                                             const tagSliderInfo* slider) = 0;
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo* info) = 0;
    virtual void OnJoinConfFailed(tagSDKERR result, const char* message,
                                  const tagJoinConfFailedInfo* info) = 0;
    virtual void OnCheckNeedSliderAuthResultForAnonymous(tagSDKERR result, const char* message,
                                                         const tagSliderInfo* slider) = 0;
    virtual void OnStartQrCodePairResult(tagSDKERR result, const char* message) = 0;
    virtual void OnStartQrCodePairForceResult(tagSDKERR result, const char* message) = 0;
    virtual void OnEndQrCodePairResult(tagSDKERR result, const char* message) = 0;
    virtual void OnJoinPairConfResult(tagSDKERR result, const char* message) = 0;
    virtual void OnQueryHistoryConflistResult(tagSDKERR result, const char* message,
                                              const tagHistoryConfListInfo* list) = 0;
    virtual void OnQueryHistoryConfAttendeeResult(tagSDKERR result, const char* confId,
                                                  const tagHistoryConfAttendeeResult* attendees) = 0;
    virtual void OnQueryHistoryConfRecordFileResult(tagSDKERR result, const char* message,
                                                    const char* fileUrl) = 0;
    virtual void OnQueryLocalHistoryConflistResult(tagSDKERR result, const char* message,
                                                   const tagHistoryConfListInfo* list) = 0;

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
    virtual void OnJoinShareConfParamNotify(const tagJoinShareConfParamInfo* param) = 0;
    virtual void OnPairUniversalInfoNotify(const tagPairUniversalInfo* info) = 0;
    virtual void OnDataConfLeaveNotify() {}
    virtual void OnDataConfJoinNotify() {}
    virtual void OnPairedOrCanceledNotify(const tagPairedInfo* info) = 0;
    virtual void OnUploadKeyLogNotify(const tagUploadKeyLogInfo* info) = 0;
    virtual void OnAnonyJoinConfLogoutNotify(tagSDKERR result, const char* message) = 0;
    virtual void OnPairRequestNotify(const tagPairReqInfo* info) = 0;
    /// The service has moved to another address.
    virtual void OnSiteInfoNotify(tagSDKERR, const char* /*message*/, const char* /*site*/) {}
    virtual void OnMediaTransModeNotify(unsigned int /*mediaTransMode*/) {}
    /// A call of two is over.
    virtual void OnP2PConfRecordNotify(tagSDKERR, const char* /*message*/, tagP2PConfRecordInfo*) {}
    virtual void OnAbnormalLeaveMeetingNotify(const tagAbnormalLeaveMeetingInfo*) {}

protected:
    ~IQvoPrivateConfMgrNotifyCallback() = default;
};

}  // namespace QVOSDK
