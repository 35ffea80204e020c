// Reports about shares, annotations and documents, and about pairing with the device of a meeting room.

#include "oko_os_adapter/vesk.h"
#include "people/CurrentConf.h"
#include "told/ConflogicDataConvert.h"
#include "told/JoinReports.h"
#include "told/Told.h"
#include "util/LogValues.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
// ---- Shares that the user sees ----

void CallbackToQvosdkHelper::SetDataSharingInfo(const tagScreenShareInfo& info) {
    GetTold().dataShare = info;
}
void CallbackToQvosdkHelper::SetAuxSharingInfoList(std::vector<tagScreenShareInfo> shares) {
    for (const tagScreenShareInfo& share : shares) TellListWith(share.shareUserId);
    GetTold().auxShares.Replace(std::move(shares));
}
void CallbackToQvosdkHelper::SetRecvWhiteBoardInfo(const tagWhiteBoardInfo& info) {
    GetTold().whiteBoard = info;
}

tagScreenShareInfo CallbackToQvosdkHelper::GetRecvDataSharingInfo() {
    return GetTold().dataShare;
}
CallbackToQvosdkHelper::List<tagScreenShareInfo> CallbackToQvosdkHelper::GetRecvAuxSharingInfoList() {
    return GetTold().auxShares.Share();
}
tagWhiteBoardInfo CallbackToQvosdkHelper::GetRecvWhiteBoardInfo() {
    return GetTold().whiteBoard;
}

uint32_t CallbackToQvosdkHelper::GetShareEnableNmx() {
    if (ConfInfoRecord* conf = CurrentConf()) {
        const ConfInfoRecord& detail = *conf;
        const SelfInfo& self = detail.m_selfInfo;
        if (detail.confStatus.confRole == CONF_ROLE_CHAIRMAN || self.isCohost || self.isInviteShare) {
            LOG(Info) << "confStatus.confRole = " << detail.confStatus.confRole
                      << " self isCohost: " << self.isCohost << " isInviteShare: " << self.isInviteShare;
            return 1;
        }
    }
    return GetTold().Status().isShareLocked == 0;
}

bool RepeatShares() {
    const Told& told = GetTold();
    const bool isHeard = Callback<IQvoPrivateConfShareResultCallback>().Get() &&
                         Callback<IQvoPrivateConfShareNotifyCallback>().Get();
    if (!told.shareConf || !isHeard) return false;
    Tell(&IQvoPrivateConfShareNotifyCallback::OnShareConfJoinNotify, SDKERR_SUCCESS, " ",
         told.shareConf->confHandle, told.shareConf->isSupportShareStrategy, told.shareConf->isAuxShare);
    const auto auxShares = told.auxShares.Share();
    if (!auxShares->empty()) {
        Tell(&IQvoPrivateConfShareNotifyCallback::OnAuxDataSharingListNotify,
             SharedList<tagScreenShareInfoList>(auxShares));
    } else if (told.dataShare.isReceived) {
        Tell(&IQvoPrivateConfShareNotifyCallback::OnDataSharingNotify, &told.dataShare);
    }
    if (told.whiteBoard.isReceived)
        Tell(&IQvoPrivateConfShareNotifyCallback::OnReceiveWhiteBoardNotify, &told.whiteBoard);
    if (told.ownShare) {
        Tell(&IQvoPrivateConfShareNotifyCallback::OnStartDataShareNotify, SDKERR_SUCCESS, "",
             &*told.ownShare);
    }
    if (told.ownWhiteBoard) {
        Tell(&IQvoPrivateConfShareNotifyCallback::OnStartWhiteBoardNotify, SDKERR_SUCCESS, "",
             &*told.ownWhiteBoard);
    }
    return true;
}

// ---- Annotations ----

void CallbackToQvosdkHelper::OnEnableAnnotatorDynamicBackground(uint32_t enable) {
    LOG(Info) << "OnEnableAnnotatorDynamicBackground start, enable:" << enable;
    GetTold().enableAnnotatorDynamicBackground = enable;
    if (HasConfCallbacks())
        Tell(&IQvoConfStateNotifyCallback::OnEnableAnnotatorDynamicBackgroundNotify, enable);
}

void CallbackToQvosdkHelper::OnRequestAnnotationPermissionChange(uint32_t enable) {
    LOG(Info) << "OnRequestAnnotationPermissionChange start, enable:" << enable;
    GetTold().enableRequestAnnotation = enable;
    if (HasConfCallbacks()) Tell(&IQvoConfStateNotifyCallback::OnEnableRequestAnnotationNotify, enable);
}

void CallbackToQvosdkHelper::OnSharingStateNotify(uint32_t isAnnotating) {
    if (isAnnotating == 1) GetTold().lastRequestAnnotation = 0;
    Tell(&IQvoPrivateConfShareNotifyCallback::OnSharingStateNotify, isAnnotating);
}

/// Repeated requests are reported only once in ten seconds.
void CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify() {
    constexpr uint64_t kPause = 10000;  // milliseconds
    if (!Callback<IQvoConfCtrlNotifyCallback>().Get()) return;
    uint64_t& last = GetTold().lastRequestAnnotation;
    const uint64_t now = VESK_GetSysRunTimeEx();
    if (last != 0 && now - last <= kPause) return;
    LOG(Info) << "in";
    last = now;
    Tell(&IQvoConfCtrlNotifyCallback::OnRecvRequestAnnotationNotify);
}

void CallbackToQvosdkHelper::OnRequestAnnotationResult(uint32_t userId, int result, int errorCode) {
    constexpr int kBusy = 8;
    constexpr int kRefused = 9;
    LOG_VALUES(Info, userId, result, errorCode);
    if (!Callback<IQvoConfCtrlResultCallback>().Get()) return;
    if (errorCode == kBusy) errorCode = SDKERR_START_WHITEBOARD_BUSY;
    if (errorCode == kRefused) errorCode = SDKERR_ANNOTATION_REFUSED;
    TellResult(&IQvoConfCtrlNotifyCallback::OnRequestAnnotationResult, errorCode, "", userId);
}

// ---- Documents ----

void CallbackToQvosdkHelper::OnApplyDocOperateRightResult(int result, const char* surveyInfo) {
    if (!HasPrivateConfMgrCallbacks()) return;
    if (result == 0 && !surveyInfo) return LOG(Warn) << "invalid result ";
    const OwnedRecord<tagApplyDocOperRightResult> right;
    if (result == 0) CopyText(right->surveyInfo, surveyInfo);
    Tell(&IQvoPrivateConfMgrResultCallback::OnApplyDocOperateRightResult, result, "", right.Share());
}

void CallbackToQvosdkHelper::OnDeleteDocumentResult(int result) {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnDeleteDocumentResult in";
    TellResult(&IQvoPrivateConfMgrResultCallback::OnDeleteDocumentResult, result, "");
}

void CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(int result, const char* url, const char* folderGuid) {
    if (!HasPrivateConfMgrCallbacks()) return;
    const bool isValid = result == 0 && url;
    if (!isValid) LOG(Error) << "OnQueryDocAccessUrlResult invalid result : " << result;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryDocAccessUrlResult, result, "",
               isValid ? url : nullptr, isValid ? folderGuid : nullptr);
}

void CallbackToQvosdkHelper::OnQueryDocFileListsResult(int result, const tagQvoDocFileList* files) {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnQueryDocFileListsResult in result:" << result;
    if (result != 0 || !files) {
        return TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryDocFileListsResult, result, " ",
                          std::shared_ptr<const tagQueryFileListsResult>());
    }
    struct Content {
        QvoListImpl<tagDocFileInfo> list;
        tagQueryFileListsResult result{&list};
    };
    const auto content = std::make_shared<Content>();
    ConflogicDataConvert::ConfLogicToQvoSDKDocFileListInfo(*files, content->list);
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryDocFileListsResult, result, "",
               std::shared_ptr<const tagQueryFileListsResult>(content, &content->result));
}

void CallbackToQvosdkHelper::OnCreateFolderResult(int result, const char* folderGuid) {
    if (!HasPrivateConfMgrCallbacks()) return;
    const bool isValid = result == 0 && folderGuid;
    if (!isValid) LOG(Error) << "invalid result ,result" << result;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnCreateFolderResult, result, " ",
               isValid ? folderGuid : nullptr);
}

// ---- Pairing ----

/// Reports the result of starting to pair. A forced start has a report of its own.
static void TellPairingStarted(tagSDKERR code, const char* message) {
    Asked& asked = CallbackToQvosdkHelper::GetAsked();
    asked.isQrCodePairStarted = false;
    Tell(std::exchange(asked.isQrCodePairForced, false)
             ? &IQvoPrivateConfMgrResultCallback::OnStartQrCodePairForceResult
             : &IQvoPrivateConfMgrResultCallback::OnStartQrCodePairResult,
         code, message);
}

void CallbackToQvosdkHelper::OnStartQrCodePairResult(int result, const char* message, int errorCode) {
    LOG(Info) << "OnStartQrCodePairForceResult m_isForceStartQrCodePair:" << GetAsked().isQrCodePairForced;
    if (!HasPrivateConfMgrCallbacks()) return;
    TellPairingStarted(commonutil::CommonUtil::GetGlobalErrorCode(result != 0 ? errorCode : 0), message);
}

void CallbackToQvosdkHelper::OnEndQrCodePairResult(int result, const char* message) {
    const bool isStarting = GetAsked().isQrCodePairStarted;
    LOG(Info) << "OnEndQrCodePairResult m_isStartQrCodePairGoing:" << isStarting;
    if (!HasPrivateConfMgrCallbacks()) return;
    if (isStarting) return TellPairingStarted(SDKERR_PAIRING_ENDED, message);
    TellResult(&IQvoPrivateConfMgrResultCallback::OnEndQrCodePairResult, result, message);
}

void CallbackToQvosdkHelper::SetConfPairState(uint32_t state) {
    GetTold().pairState = state;
}
tagConfPairState CallbackToQvosdkHelper::GetConfPairState() {
    const uint32_t state = GetTold().pairState;
    return state <= CONF_PAIR_STATE_4 ? static_cast<tagConfPairState>(state) : CONF_PAIR_IDLE;
}

}  // namespace qvoconflogic
