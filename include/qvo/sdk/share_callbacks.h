#pragma once

// What the application learns about shares, whiteboards, annotation and remote control. Register the objects
// with IConfShare; the rules are those of the device callbacks. The library reports shares only while both
// private objects are registered.

#include "qvo/result_codes.h"
#include "qvo/sdk/share_records.h"

namespace QVOSDK {

struct tagAttendeeInfo;

class IQvoConfShareResultCallback {
public:
    /// Never called.
    virtual void OnStartShareScreenResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoConfShareResultCallback() = default;
};

class IQvoConfShareNotifyCallback {
public:
    /// Never called.
    virtual void OnShareConnectStatusChanged(tagShareConnectStatus) {}
    /// Never called.
    virtual void OnSharingStoppedNotify(tagSharingStopReason) {}
    /// Never called.
    virtual void OnWatchingShareTypeChanged(tagShareType) {}
    /// Never called.
    virtual void OnWatchingShareStatusChanged(tagShareWatchingStatus) {}
    /// Never called.
    virtual void OnSharingUserInfoChanged(const tagAttendeeInfo&) {}

protected:
    ~IQvoConfShareNotifyCallback() = default;
};

class IQvoPrivateConfShareResultCallback {
public:
    virtual void OnPrepareDataShareResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoPrivateConfShareResultCallback() = default;
};

class IQvoPrivateConfShareNotifyCallback {
public:
    /// The own share or the one received ended. Where the media engine carries the shares, only the own one:
    /// OnAuxDataSharingListNotify tells of the others.
    virtual void OnDataShareStopNotify(const tagDataShareStopInfo*) {}
    virtual void OnDataShareErrorNotify(unsigned int /*type*/, tagSDKERR) {}
    /// Whether what is shared is being annotated, whoever shares it. Not where the media engine carries the
    /// shares.
    virtual void OnSharingStateNotify(unsigned int /*isAnnotating*/) {}
    virtual void OnUserAnnoStatusNotify(unsigned int /*userId*/, unsigned int /*isAnnotating*/) {}

    /// Somebody's share can be shown: give it a window. Not where the media engine carries the shares.
    virtual void OnDataSharingNotify(const tagScreenShareInfo*) {}
    virtual void OnReceiveWhiteBoardNotify(const tagWhiteBoardInfo*) {}
    /// All shares there are, the own one too, where the media engine carries them: watch one with
    /// IConfCtrl::GeneralWatch.
    virtual void OnAuxDataSharingListNotify(const tagScreenShareInfoList*) {}
    virtual void OnStopWhiteBoardNotify(unsigned int /*isSender*/) {}
    /// The whiteboard has a new picture.
    virtual void OnWhiteBoardRenderNotify() {}
    virtual void OnRecvDataShareFailed() {}
    virtual void OnShareRemoteControlStatusNotify(const tagRemoteControlStatus*) {}
    virtual void OnShareMemberNameChangeNotify(const tagDataMemberInfo*) {}

    /// Never called.
    virtual void OnShareConfLeaveNotify(int /*result*/) {}
    virtual void OnShareConfAppSharingStateNotify(unsigned int /*state*/) {}
    /// Never called.
    virtual void OnShareOutOfMemoryNotify() {}
    /// The data conference, which carries shares, was joined or joined again after a break: shares can be
    /// seen.
    virtual void OnShareConfJoinNotify(int /*result*/, const char* /*message*/, unsigned int /*confHandle*/,
                                       unsigned int /*isSupportShareStrategy*/, unsigned int /*isAux*/) {}
    /// Not a result code: 0 when the connection that carries a share is lost, 1 when it is there again or the
    /// user's share begins anew.
    virtual void OnShareReconnectResult(int /*isConnected*/) {}

    /// Never called.
    virtual void OnShareCaptureStateNotify(tagShareCaptureState, unsigned int /*value*/) {}
    /// Never called.
    virtual void OnShareCaptureUserSelectDisplayNotify(unsigned int /*displayId*/) {}
    /// Never called.
    virtual void OnSharePrivacyProtectStateNotify(unsigned int /*state*/) {}
    /// Never called.
    virtual void OnShareProgramsNotify(unsigned int /*value*/) {}

    /// How starting the own share or whiteboard went; the record is empty after a failure.
    virtual void OnStartDataShareNotify(tagSDKERR, const char* /*message*/, const tagScreenShareInfo*) {}
    /// In a data conference also tells when the user turns to another page.
    virtual void OnStartWhiteBoardNotify(tagSDKERR, const char* /*message*/, const tagWhiteBoardInfo*) {}
    virtual void OnShareMessageNotify(tagDataConfNotifyMessageType) {}
    virtual void OnAnnoDynamicBackgroundNotify(unsigned int /*ability*/) {}
    virtual void OnShareRenderScreenFailedNotify(tagSDKERR) {}

    virtual void OnStartAnnotationNotify(tagStartAnnotationResult, tagStartAnnotationResultRole) {}
    virtual void OnAuxStartAnnotationNotify(tagStartAnnotationResult, unsigned int /*userId*/) {}
    /// Never called.
    virtual void OnIndependentAnnoNotify(tagIndependentAnnoStatus, const tagIndependentAnnoInfo*) {}

    virtual void OnScreenDataChangedNotify(unsigned int /*value1*/, unsigned int /*value2*/) {}
    virtual void OnScreenSizeChangedNotify(const tagSizeInfo*) {}
    virtual void OnAuxScreenSizeChangedNotify(const tagAuxSizeInfo*) {}
    virtual void OnSharingCodecTypeNotify(tagSharingCodecType) {}
    virtual void OnShareCaptureTypeChange(tagShareCaptureType) {}
    /// The share's first picture is on its way: a window can be opened for it.
    virtual void OnDataShareLoadWindowNotify(const tagScreenShareInfo*) {}
    virtual void OnShareCaptureTypeNeedSwitchNotify() {}
    virtual void OnShareClearAndSmoothModeChangeNotify(unsigned int /*isClearAndSmoothMode*/) {}
    virtual void OnShareAudioNotify(tagSDKERR, tagShareAudioState) {}
    virtual void OnRecvKeyFrameNotify(unsigned int /*userId*/) {}
    virtual void OnShareCaptureFallbackNotify() {}

protected:
    ~IQvoPrivateConfShareNotifyCallback() = default;
};

}  // namespace QVOSDK
