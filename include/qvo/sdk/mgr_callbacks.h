#pragma once

// Results of creating, booking and joining conferences, and of questions about them. Derive from the
// interfaces, override what you need, and register the objects with IConfMgr.
//
// All methods are called on the library's own thread, one at a time, and not before the library has finished
// the work that caused the report. So the application may call the library inside a method, also to leave or
// to join again. Records and texts are valid only during the call. A tagSDKERR of 0 means success; after a
// failure the parameters behind `message` may be null or empty.
//
// IQvoConfMgrResultCallback alone receives OnJoinConfSuccess and OnJoinConfFailed. The other reports about
// joins and conferences come only while both public objects and IQvoConfStateNotifyCallback are registered.
// While a C notification function is set, a single public object receives them as well.
// The end of a conference, the result of ending it and the result of refusing a call are reported only while
// the two private objects are registered as well.

#include "qvo/result_codes.h"
#include "qvo/sdk/conf_info.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/mgr_records.h"

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

class IQvoConfMgrResultCallback {
public:
    virtual void OnGetVmrListResult(tagSDKERR result, const char* message, const tagVmrInfo* own,
                                    const tagVmrInfoList* list) {}
    virtual void OnQueryConfInfoResult(tagSDKERR result, const char* message, const tagConfDetailInfo* info) {
    }
    virtual void OnCreateConfResult(tagSDKERR result, const char* message, const tagCreateConfResult* info) {}
    virtual void OnBookConfResult(tagSDKERR result, const char* message, const tagCreateConfResult* info) {}
    virtual void OnModifyConfResult(tagSDKERR result, const char* message) {}
    virtual void OnModifyVmrInfoResult(tagSDKERR result, const char* message) {}
    virtual void OnCancelConfResult(tagSDKERR result, const char* message) {}
    virtual void OnRejectConfResult(tagSDKERR result, const char* message) {}
    virtual void OnAcceptConfResult(tagSDKERR result, const char* message,
                                    const tagAcceptConfResultInfo* info) {}
    /// Each join ends in one of these two reports. After OnJoinConfSuccess the user may still have to wait:
    /// look at `joinStatus`. If the user has created the conference or was called into it, and joining it
    /// fails, OnConfEndedNotify comes instead of OnJoinConfFailed.
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo* info) {}
    virtual void OnJoinConfFailed(tagSDKERR result, const char* message, const tagJoinConfFailedInfo* info) {}

    virtual void OnBookCycleConfResult(tagSDKERR result, const char* message,
                                       const tagCreateConfResult* info) {}
    virtual void OnModifyCycleConfResult(tagSDKERR result, const char* message) {}
    virtual void OnModifySubCycleConfResult(tagSDKERR result, const char* message) {}
    virtual void OnCancelCycleConfResult(tagSDKERR result, const char* message) {}
    virtual void OnCancelSubCycleConfResult(tagSDKERR result, const char* message) {}
    virtual void OnStartProjectionSuccess(const tagStartProjectionResult* info) {}
    virtual void OnStartProjectionFailed(tagSDKERR result, const char* message,
                                         const tagStartProjectionFailedInfo* info) {}

protected:
    ~IQvoConfMgrResultCallback() = default;
};

class IQvoConfMgrNotifyCallback {
public:
    /// From now on sound and pictures are sent and received.
    virtual void OnConfConnectedNotify(const tagConfConnectedInfo* info) {}
    /// Comes only while the two private objects are registered as well.
    virtual void OnConfEndedNotify(tagSDKERR result, const char* message, const tagConfEndInfo* info) {}
    /// Another person calls the user. If the caller gives up, or if the user joins another conference instead
    /// of answering, OnConfEndedNotify comes. During a conference the library refuses calls, and reports
    /// none.
    ///
    /// If a participant of a running conference calls the user into it while an account is logged in, the
    /// library accepts by itself, and OnAcceptConfResult comes at once. Only for ten minutes after the user
    /// has left that conference or refused that caller, such a call rings as well.
    virtual void OnConfIncommingNotify(const tagConfIncommingInfo* info) {}
    virtual void OnConfIncommingFailed(tagSDKERR result, const char* message) {}
    /// All planned conferences of the user; the next one comes first.
    virtual void OnConfListInfoChanged(const tagConfListInfo* list) {}
    /// Never called.
    virtual void OnReserved5() {}
    /// The library rejoins the conference. The reason is 9 after a break, and 25 after a change of the
    /// running mode.
    virtual void OnStartReconnectNotify(unsigned int reason) {}
    /// Never called.
    virtual void OnReserved7() {}
    /// The library has rejoined the conference or its waiting room (reason 8), or only its media room (24).
    virtual void OnReconnectSuccessNotify(unsigned int reason) {}
    /// Never called.
    virtual void OnReserved9() {}
    virtual void OnWaitingRoomInfoNotify(const tagWaitingRoomInfo* info) {}
    /// Never called.
    virtual void OnReserved11() {}

    virtual void OnWaitingRoomDynamicInfoNotify(const tagWaitingRoomDynamicInfo* info) {}
    /// Does not come on the second media engine.
    virtual void OnWaitingRoomManagerListChangedNotify(const tagWaitingRoomManagerList* list) {}
    virtual void OnJoinBreakoutConfFailedNotify(tagSDKERR result, const char* message,
                                                const tagJoinConfFailedInfo* info) {}
    /// Never called.
    virtual void OnWebsocketAuthFail() {}
    virtual void OnTmpUserInfoNotify(const tagTmpUserInfo* info) {}
    virtual void OnAuditTaskNotify(const tagConfServiceAuditTaskResult* info) {}

protected:
    ~IQvoConfMgrNotifyCallback() = default;
};

/// For joins without an account or by one key, pairing, history and documents. The two private objects are
/// called only while both are registered.
class IQvoPrivateConfMgrResultCallback {
public:
    virtual void OnBookCtdConfResult(tagSDKERR result, const char* message, const tagCreateConfResult* info) {
    }
    virtual void OnRequestVerifycodeResult(tagSDKERR result, const char* message) {}
    /// If there is a record, the user has to move the slider first.
    virtual void OnCheckNeedSliderAuthResult(tagSDKERR result, const char* message,
                                             const tagSliderInfo* info) {}
    virtual void OnJoinConfSuccess(const tagJoinConfResultInfo* info) {}
    virtual void OnJoinConfFailed(tagSDKERR result, const char* message, const tagJoinConfFailedInfo* info) {}
    virtual void OnCheckNeedSliderAuthResultForAnonymous(tagSDKERR result, const char* message,
                                                         const tagSliderInfo* info) {}
    virtual void OnStartQrCodePairResult(tagSDKERR result, const char* message) {}
    virtual void OnStartQrCodePairForceResult(tagSDKERR result, const char* message) {}
    virtual void OnEndQrCodePairResult(tagSDKERR result, const char* message) {}
    virtual void OnJoinPairConfResult(tagSDKERR result, const char* message) {}
    virtual void OnQueryHistoryConflistResult(tagSDKERR result, const char* message,
                                              const tagHistoryConfListInfo* list) {}
    virtual void OnQueryHistoryConfAttendeeResult(tagSDKERR result, const char* message,
                                                  const tagHistoryConfAttendeeResult* info) {}
    virtual void OnQueryHistoryConfRecordFileResult(tagSDKERR result, const char* message,
                                                    const char* fileUrl) {}
    virtual void OnQueryLocalHistoryConflistResult(tagSDKERR result, const char* message,
                                                   const tagHistoryConfListInfo* list) {}

    virtual void OnQueryBasicConfInfoResult(tagSDKERR result, const char* message,
                                            const tagBasicConfInfo* info) {}
    virtual void OnQueryNonceByTypeResult(tagSDKERR result, tagNonceType nonceType, const char* nonce,
                                          const char* extra) {}
    virtual void OnQueryDocFileListsResult(tagSDKERR result, const char* message,
                                           const tagQueryFileListsResult* list) {}
    virtual void OnDeleteDocumentResult(tagSDKERR result, const char* message) {}
    virtual void OnApplyDocOperateRightResult(tagSDKERR result, const char* message,
                                              const tagApplyDocOperRightResult* info) {}
    virtual void OnCreateFolderResult(tagSDKERR result, const char* message, const char* folderGuid) {}
    virtual void OnQueryDocAccessUrlResult(tagSDKERR result, const char* message, const char* url,
                                           const char* folderGuid) {}

protected:
    ~IQvoPrivateConfMgrResultCallback() = default;
};

class IQvoPrivateConfMgrNotifyCallback {
public:
    virtual void OnJoinShareConfParamNotify(const tagJoinShareConfParamInfo* info) {}
    /// Never called.
    virtual void OnPairUniversalInfoNotify(const tagPairUniversalInfo* info) {}
    virtual void OnDataConfLeaveNotify() {}
    virtual void OnDataConfJoinNotify() {}
    /// Never called.
    virtual void OnPairedOrCanceledNotify(const tagPairedInfo* info) {}
    virtual void OnUploadKeyLogNotify(const tagUploadKeyLogInfo* info) {}
    virtual void OnAnonyJoinConfLogoutNotify(tagSDKERR result, const char* message) {}
    /// Never called.
    virtual void OnPairRequestNotify(const tagPairReqInfo* info) {}
    /// The service has moved to another address.
    virtual void OnSiteInfoNotify(tagSDKERR result, const char* message, const char* site) {}
    virtual void OnMediaTransModeNotify(unsigned int mediaTransMode) {}
    /// A call of two people is over. On the second media engine it comes only if the user could not be
    /// reached.
    virtual void OnP2PConfRecordNotify(tagSDKERR result, const char* message, tagP2PConfRecordInfo* info) {}
    virtual void OnAbnormalLeaveMeetingNotify(const tagAbnormalLeaveMeetingInfo* info) {}

protected:
    ~IQvoPrivateConfMgrNotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
