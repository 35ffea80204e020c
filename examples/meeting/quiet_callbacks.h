#pragma once

#include <qvo/sdk/mgr_callbacks.h>
#include <qvo/sdk/state_callbacks.h>
#include <qvo/service/conf_mgr.h>
#include <qvo/service/conf_state.h>
#include <qvo/service/service.h>

// Takes every report about joining and about the conference, and does nothing with it. Derive from this and
// override what you care for.

class QuietCallbacks : public QVOSDK::IQvoConfMgrResultCallback,
                       public QVOSDK::IQvoConfMgrNotifyCallback,
                       public QVOSDK::IQvoPrivateConfMgrResultCallback,
                       public QVOSDK::IQvoPrivateConfMgrNotifyCallback,
                       public QVOSDK::IQvoConfStateNotifyCallback {
public:
    /// All five interfaces are needed: without one of them, the end of a conference is not reported.
    void Register() {
        qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
        service.GetConfMgr()->SetConfMgrResultCallback(this);
        service.GetConfMgr()->SetConfMgrNotifyCallback(this);
        service.GetConfMgr()->SetPrivateConfMgrResultCallback(this);
        service.GetConfMgr()->SetPrivateConfMgrNotifyCallback(this);
        service.GetConfState()->SetConfStateNotifyCallback(this);
    }

    void OnGetVmrListResult(tagSDKERR, const char*, const QVOSDK::tagVmrInfo*,
                            const QVOSDK::tagVmrInfoList*) override {}
    void OnQueryConfInfoResult(tagSDKERR, const char*, const QVOSDK::tagConfDetailInfo*) override {}
    void OnCreateConfResult(tagSDKERR, const char*, const QVOSDK::tagCreateConfResult*) override {}
    void OnBookConfResult(tagSDKERR, const char*, const QVOSDK::tagCreateConfResult*) override {}
    void OnModifyConfResult(tagSDKERR, const char*) override {}
    void OnModifyVmrInfoResult(tagSDKERR, const char*) override {}
    void OnCancelConfResult(tagSDKERR, const char*) override {}
    void OnRejectConfResult(tagSDKERR, const char*) override {}
    void OnAcceptConfResult(tagSDKERR, const char*, const QVOSDK::tagAcceptConfResultInfo*) override {}
    void OnJoinConfSuccess(const QVOSDK::tagJoinConfResultInfo*) override {}
    void OnJoinConfFailed(tagSDKERR, const char*, const QVOSDK::tagJoinConfFailedInfo*) override {}

    void OnConfConnectedNotify(const QVOSDK::tagConfConnectedInfo*) override {}
    void OnConfEndedNotify(tagSDKERR, const char*, const QVOSDK::tagConfEndInfo*) override {}
    void OnConfIncommingNotify(const QVOSDK::tagConfIncommingInfo*) override {}
    void OnConfIncommingFailed(tagSDKERR, const char*) override {}
    void OnConfListInfoChanged(const QVOSDK::tagConfListInfo*) override {}
    void OnWaitingRoomInfoNotify(const QVOSDK::tagWaitingRoomInfo*) override {}

    void OnBookCtdConfResult(tagSDKERR, const char*, const QVOSDK::tagCreateConfResult*) override {}
    void OnRequestVerifycodeResult(tagSDKERR, const char*) override {}
    void OnCheckNeedSliderAuthResult(tagSDKERR, const char*, const QVOSDK::tagSliderInfo*) override {}
    void OnCheckNeedSliderAuthResultForAnonymous(tagSDKERR, const char*,
                                                 const QVOSDK::tagSliderInfo*) override {}
    void OnStartQrCodePairResult(tagSDKERR, const char*) override {}
    void OnStartQrCodePairForceResult(tagSDKERR, const char*) override {}
    void OnEndQrCodePairResult(tagSDKERR, const char*) override {}
    void OnJoinPairConfResult(tagSDKERR, const char*) override {}
    void OnQueryHistoryConflistResult(tagSDKERR, const char*,
                                      const QVOSDK::tagHistoryConfListInfo*) override {}
    void OnQueryHistoryConfAttendeeResult(tagSDKERR, const char*,
                                          const QVOSDK::tagHistoryConfAttendeeResult*) override {}
    void OnQueryHistoryConfRecordFileResult(tagSDKERR, const char*, const char*) override {}
    void OnQueryLocalHistoryConflistResult(tagSDKERR, const char*,
                                           const QVOSDK::tagHistoryConfListInfo*) override {}

    void OnJoinShareConfParamNotify(const QVOSDK::tagJoinShareConfParamInfo*) override {}
    void OnPairUniversalInfoNotify(const QVOSDK::tagPairUniversalInfo*) override {}
    void OnPairedOrCanceledNotify(const QVOSDK::tagPairedInfo*) override {}
    void OnUploadKeyLogNotify(const QVOSDK::tagUploadKeyLogInfo*) override {}
    void OnAnonyJoinConfLogoutNotify(tagSDKERR, const char*) override {}
    void OnPairRequestNotify(const QVOSDK::tagPairReqInfo*) override {}

    void OnMeetingInfoChanged(const QVOSDK::tagMeetingInfo*) override {}
    void OnSelfHandupChanged(unsigned int) override {}
    void OnSelfNameChanged(const QVOSDK::tagNameInfo*) override {}
    void OnSelfRoleChanged(unsigned int) override {}
    void OnSelfHasCloudRecordPermissionChanged(unsigned int) override {}
    void OnSelfHasLocalRecordPermissionChanged(unsigned int, unsigned int) override {}
    void OnSelfLocalRecordStateChanged(unsigned int) override {}
    void OnSelfShareStateChanged(unsigned int) override {}
    void OnSelfIsInviteShareChanged(unsigned int) override {}
    void OnConfModeTypeChanged(unsigned int) override {}
    void OnConfHasHostChanged(unsigned int) override {}
    void OnConfHostChanged(unsigned int) override {}
    void OnConfBroadcastInfoChanged(const QVOSDK::tagBroadcastInfo*) override {}
    void OnConfRollCallInfoChanged(const QVOSDK::tagRollCallInfo*) override {}
    void OnConfIsAllMutedChanged(unsigned int) override {}
    void OnConfIsSupportSubtitleChanged(unsigned int) override {}
    void OnConfIsAllowUnmuteChanged(unsigned int) override {}
    void OnConfIsLockedChanged(unsigned int) override {}
    void OnConfIsShareLockedChanged(unsigned int) override {}
    void OnConfIsPausedChanged(unsigned int) override {}
    void OnConfSupportWatermarkChanged(unsigned int) override {}
    void OnConfVmrMaxDurationChanged(unsigned int) override {}
    void OnConfSupportCohostChanged(unsigned int) override {}
    void OnConfAttendeeSizeChanged(const QVOSDK::tagAttendeeSizeInfo*) override {}
    void OnConfHandupInfoChanged(const QVOSDK::tagConfHandupInfo*) override {}
    void OnConfLocalRecordChanged(const QVOSDK::tagLocalRecordInfo*) override {}
    void OnConfCloudRecordChanged(const QVOSDK::tagCloudRecordInfo*) override {}
    void OnConfNoStreamNotify(unsigned int) override {}
    void OnAttendeeListChanged(const QVOSDK::tagAttendeeList*) override {}
    void OnVideoAttendeeListChanged(const QVOSDK::tagAttendeeList*) override {}
    void OnSpeakerListChanged(const QVOSDK::tagSpeakerList*) override {}
    void OnConfAllowJoinTypeChanged(unsigned int) override {}
    void OnSupportInviteShareChanged(unsigned int) override {}
    void OnCustomMultiPicChanged(const QVOSDK::CustomMultiPicInfo*) override {}
    void OnCommercialStatusChanged(unsigned int) override {}
    void OnMajorVideoUserChanged(unsigned int) override {}
    void OnInviteOpenMicNotify(unsigned int, unsigned int, unsigned int) override {}
    void OnRefuseOpenMicNotify(unsigned int) override {}
    void OnInviteOpenCameraNotify(unsigned int, unsigned int, unsigned int) override {}
    void OnRefuseOpenCameraNotify(unsigned int) override {}
    void OnIsInviteOpenMicChanged(unsigned int) override {}
    void OnEnableForceCloseCameraChanged(unsigned int) override {}
    void OnEnableAllowOpenCameraChanged(unsigned int) override {}
    void OnConfSupportWaitingRoomChanged(unsigned int) override {}
    void OnConfIsOpenWaitingRoomChanged(unsigned int) override {}
    void OnWaitingListChanged(const QVOSDK::tagAttendeeList*) override {}
    void OnSelfAllowSpeakChanged(unsigned int) override {}
    void OnSelfCanSwitchToAudienceChanged(unsigned int) override {}
    void OnConfAudienceSizeChanged(unsigned int) override {}
    void OnConfAudienceVideoLayoutChanged(unsigned int) override {}
    void OnConfIsAllowAudienceJoinChanged(unsigned int) override {}
    void OnAudienceListChanged(const QVOSDK::tagAttendeeList*) override {}
    void OnAudienceInfoSizeChanged(const QVOSDK::tagShowAudienceSizeInfo*) override {}
    void OnConfSimuInterpretChanged(const QVOSDK::tagSimuInterpretInfo*) override {}
    void OnConfIsSimuInterpretOpenedChanged(unsigned int) override {}
    void OnSelfInterpretationChanged(const QVOSDK::tagInterpreterInfo*) override {}

protected:
    ~QuietCallbacks() = default;
};
