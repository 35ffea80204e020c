#pragma once

// What the application learns about shares, whiteboards, annotation and remote control. Register the objects
// with IConfShare; the rules are those of the device callbacks. The library reports shares only while both
// private objects are registered.

#include "qvo/result_codes.h"
#include "qvo/sdk/share_records.h"

namespace QVOSDK {

struct tagAttendeeInfo;

/// Never called.
class IQvoConfShareResultCallback {
public:
    virtual void OnStartShareScreenResult(tagSDKERR, const char* /*message*/) {}

protected:
    ~IQvoConfShareResultCallback() = default;
};

/// Never called.
class IQvoConfShareNotifyCallback {
public:
    virtual void OnShareConnectStatusChanged(tagShareConnectStatus) {}
    virtual void OnSharingStoppedNotify(tagSharingStopReason) {}
    virtual void OnWatchingShareTypeChanged(tagShareType) {}
    virtual void OnWatchingShareStatusChanged(tagShareWatchingStatus) {}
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
    /// The own share or the one received ended.
    virtual void OnDataShareStopNotify(const tagDataShareStopInfo* info) = 0;
    virtual void OnDataShareErrorNotify(unsigned int /*type*/, tagSDKERR) {}
    /// Whether the own share is being annotated.
    virtual void OnSharingStateNotify(unsigned int isAnnotating) = 0;
    virtual void OnUserAnnoStatusNotify(unsigned int userId, unsigned int isAnnotating) = 0;

    /// Somebody's share can be shown: give it a window.
    virtual void OnDataSharingNotify(const tagScreenShareInfo* info) = 0;
    virtual void OnReceiveWhiteBoardNotify(const tagWhiteBoardInfo* info) = 0;
    /// All shares there are, where several may share at a time.
    virtual void OnAuxDataSharingListNotify(const tagScreenShareInfoList* list) = 0;
    virtual void OnStopWhiteBoardNotify(unsigned int isSender) = 0;
    /// The whiteboard has a new picture.
    virtual void OnWhiteBoardRenderNotify() = 0;
    virtual void OnRecvDataShareFailed() = 0;
    virtual void OnShareRemoteControlStatusNotify(const tagRemoteControlStatus* status) = 0;
    virtual void OnShareMemberNameChangeNotify(const tagDataMemberInfo* member) = 0;

    /// The data conference that carries shares was left, joined, or joined again after a break.
    virtual void OnShareConfLeaveNotify(int result) = 0;
    virtual void OnShareConfAppSharingStateNotify(unsigned int state) = 0;
    virtual void OnShareOutOfMemoryNotify() = 0;
    virtual void OnShareConfJoinNotify(int result, const char* message, unsigned int value1,
                                       unsigned int value2, unsigned int value3) = 0;
    virtual void OnShareReconnectResult(int result) = 0;

    // Never called:
    virtual void OnShareCaptureStateNotify(tagShareCaptureState, unsigned int /*value*/) {}
    virtual void OnShareCaptureUserSelectDisplayNotify(unsigned int /*displayId*/) {}
    virtual void OnSharePrivacyProtectStateNotify(unsigned int /*state*/) {}
    virtual void OnShareProgramsNotify(unsigned int /*value*/) {}

    /// How starting the own share or whiteboard went; the record is empty after a failure.
    virtual void OnStartDataShareNotify(tagSDKERR, const char* /*message*/, const tagScreenShareInfo*) {}
    virtual void OnStartWhiteBoardNotify(tagSDKERR, const char* /*message*/, const tagWhiteBoardInfo*) {}
    virtual void OnShareMessageNotify(tagDataConfNotifyMessageType) {}
    virtual void OnAnnoDynamicBackgroundNotify(unsigned int /*ability*/) {}
    virtual void OnShareRenderScreenFailedNotify(tagSDKERR) {}

    virtual void OnStartAnnotationNotify(tagStartAnnotationResult, tagStartAnnotationResultRole) {}
    virtual void OnAuxStartAnnotationNotify(tagStartAnnotationResult, unsigned int /*userId*/) {}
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
