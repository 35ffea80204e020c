#pragma once

// Reports about shares, whiteboards, annotation and remote control. Register the objects with IConfShare; the
// rules are those of device_callbacks.h. Shares are reported only while both private objects are registered.
//
// If you register a new object during a conference, it is told that shares can be seen, and what is shared:
// OnShareConfJoinNotify, then the reports of a beginning share, also for the user's own.
//
// Shares run either in a data conference or over the media engine: `isAux` in OnShareConfJoinNotify tells
// which.

#include "qvo/result_codes.h"
#include "qvo/sdk/share_records.h"

// The parameters have names so that an editor can complete an override; the empty bodies do not use them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace QVOSDK {

struct tagAttendeeInfo;

class IQvoConfShareResultCallback {
public:
    /// Never called.
    virtual void OnStartShareScreenResult(tagSDKERR result, const char* message) {}

protected:
    ~IQvoConfShareResultCallback() = default;
};

class IQvoConfShareNotifyCallback {
public:
    /// Never called.
    virtual void OnShareConnectStatusChanged(tagShareConnectStatus status) {}
    /// Never called.
    virtual void OnSharingStoppedNotify(tagSharingStopReason reason) {}
    /// Never called.
    virtual void OnWatchingShareTypeChanged(tagShareType shareType) {}
    /// Never called.
    virtual void OnWatchingShareStatusChanged(tagShareWatchingStatus status) {}
    /// Never called.
    virtual void OnSharingUserInfoChanged(const tagAttendeeInfo& attendee) {}

protected:
    ~IQvoConfShareNotifyCallback() = default;
};

class IQvoPrivateConfShareResultCallback {
public:
    virtual void OnPrepareDataShareResult(tagSDKERR result, const char* message) {}

protected:
    ~IQvoPrivateConfShareResultCallback() = default;
};

class IQvoPrivateConfShareNotifyCallback {
public:
    /// The user's share or the share that the user sees has ended. Where the media engine carries the shares,
    /// it comes only for the user's share: OnAuxDataSharingListNotify reports the others.
    virtual void OnDataShareStopNotify(const tagDataShareStopInfo* info) {}
    virtual void OnDataShareErrorNotify(unsigned int type, tagSDKERR result) {}
    /// Whether a participant draws on the current share. It comes only in a data conference.
    virtual void OnSharingStateNotify(unsigned int isAnnotating) {}
    /// The share of this participant, or of the user, can be drawn on (1), or cannot any more (0). It comes
    /// only where the media engine carries the shares.
    virtual void OnUserAnnoStatusNotify(unsigned int userId, unsigned int isAnnotating) {}

    /// Another participant shares: give the share a window (qvo_conf_data_attach_hwnd). It comes only in a
    /// data conference.
    virtual void OnDataSharingNotify(const tagScreenShareInfo* info) {}
    virtual void OnReceiveWhiteBoardNotify(const tagWhiteBoardInfo* info) {}
    /// All current shares, the user's own included. It comes only where the media engine carries the shares.
    /// To see one, call IConfCtrl::GeneralWatch.
    virtual void OnAuxDataSharingListNotify(const tagScreenShareInfoList* list) {}
    virtual void OnStopWhiteBoardNotify(unsigned int isSender) {}
    /// The whiteboard has a new picture.
    virtual void OnWhiteBoardRenderNotify() {}
    virtual void OnRecvDataShareFailed() {}
    virtual void OnShareRemoteControlStatusNotify(const tagRemoteControlStatus* info) {}
    virtual void OnShareMemberNameChangeNotify(const tagDataMemberInfo* info) {}

    /// Never called.
    virtual void OnShareConfLeaveNotify(int result) {}
    virtual void OnShareConfAppSharingStateNotify(unsigned int state) {}
    /// Never called.
    virtual void OnShareOutOfMemoryNotify() {}
    /// The user can see shares and begin one. It comes after a join, and again after a break. `isAux` is 1
    /// where the media engine carries the shares, and 0 in a data conference.
    virtual void OnShareConfJoinNotify(int result, const char* message, unsigned int confHandle,
                                       unsigned int isSupportShareStrategy, unsigned int isAux) {}
    /// The connection that carries a share is broken (0), or it is restored or the user's share begins again
    /// (1). This is no result code.
    virtual void OnShareReconnectResult(int isConnected) {}

    /// Never called.
    virtual void OnShareCaptureStateNotify(tagShareCaptureState state, unsigned int value) {}
    /// Never called.
    virtual void OnShareCaptureUserSelectDisplayNotify(unsigned int displayId) {}
    /// Never called.
    virtual void OnSharePrivacyProtectStateNotify(unsigned int state) {}
    /// Never called.
    virtual void OnShareProgramsNotify(unsigned int value) {}

    /// The result of starting the user's share or whiteboard. After a failure the record is empty.
    virtual void OnStartDataShareNotify(tagSDKERR result, const char* message,
                                        const tagScreenShareInfo* info) {}
    /// In a data conference it also comes when the user turns to another page.
    virtual void OnStartWhiteBoardNotify(tagSDKERR result, const char* message,
                                         const tagWhiteBoardInfo* info) {}
    virtual void OnShareMessageNotify(tagDataConfNotifyMessageType messageType) {}
    virtual void OnAnnoDynamicBackgroundNotify(unsigned int ability) {}
    virtual void OnShareRenderScreenFailedNotify(tagSDKERR result) {}

    virtual void OnStartAnnotationNotify(tagStartAnnotationResult result, tagStartAnnotationResultRole role) {
    }
    virtual void OnAuxStartAnnotationNotify(tagStartAnnotationResult result, unsigned int userId) {}
    /// Never called.
    virtual void OnIndependentAnnoNotify(tagIndependentAnnoStatus status,
                                         const tagIndependentAnnoInfo* info) {}

    virtual void OnScreenDataChangedNotify(unsigned int value1, unsigned int value2) {}
    virtual void OnScreenSizeChangedNotify(const tagSizeInfo* info) {}
    virtual void OnAuxScreenSizeChangedNotify(const tagAuxSizeInfo* info) {}
    virtual void OnSharingCodecTypeNotify(tagSharingCodecType sharingCodecType) {}
    virtual void OnShareCaptureTypeChange(tagShareCaptureType shareCaptureType) {}
    /// The first picture of a share that the user watches arrives. This comes only where the media engine
    /// carries the shares, and only from engines that announce it: do not wait for it, but open the window
    /// with OnAuxDataSharingListNotify.
    virtual void OnDataShareLoadWindowNotify(const tagScreenShareInfo* info) {}
    virtual void OnShareCaptureTypeNeedSwitchNotify() {}
    virtual void OnShareClearAndSmoothModeChangeNotify(unsigned int isClearAndSmoothMode) {}
    virtual void OnShareAudioNotify(tagSDKERR result, tagShareAudioState state) {}
    virtual void OnRecvKeyFrameNotify(unsigned int userId) {}
    virtual void OnShareCaptureFallbackNotify() {}

protected:
    ~IQvoPrivateConfShareNotifyCallback() = default;
};

}  // namespace QVOSDK

#pragma GCC diagnostic pop
