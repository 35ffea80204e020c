#pragma once

// Control of the current conference, for what the C API does not cover: breakout conferences, chat, the
// videos that the user watches, protection, and the assistant.
//
// Any thread may call these methods. They wait for the library's own thread and return a code of
// qvo/result_codes.h. 0 means that the request was sent; its result comes to a callback object.

#include "qvo/result_codes.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/breakout.h"
#include "qvo/sdk/chat.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/permissions.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/recording.h"
#include "qvo/sdk/share_records.h"
#include "qvo/sdk/subtitle.h"
#include "qvo/sdk/views.h"

namespace QVOSDK {

class IQvoConfCtrlNotifyCallback;
class IQvoConfCtrlResultCallback;
class IQvoPrivateConfCtrlNotifyCallback;
class IQvoPrivateConfCtrlResultCallback;

}  // namespace QVOSDK

namespace qvoconflogic {

class IConfCtrl {
public:
    // Callbacks
    virtual void SetConfCtrlResultCallback(QVOSDK::IQvoConfCtrlResultCallback* callback) = 0;
    virtual void SetConfCtrlNotifyCallback(QVOSDK::IQvoConfCtrlNotifyCallback* callback) = 0;
    virtual void SetPrivateConfCtrlResultCallback(QVOSDK::IQvoPrivateConfCtrlResultCallback* callback) = 0;
    virtual void SetPrivateConfCtrlNotifyCallback(QVOSDK::IQvoPrivateConfCtrlNotifyCallback* callback) = 0;

    // Participants, and what the user sees of them
    /// Renames the user or another participant, as qvo_conf_attendee_change_name and qvo_conf_chairman_rename
    /// do.
    virtual int Rename(const QVOSDK::tagRenameParam* param) = 0;
    /// Answered by OnAllowAttendeeRenameResult.
    virtual int AllowAttendeeRename(unsigned int isAllow) = 0;
    /// Shows videos of other participants in windows. The list replaces the last one: a video that is not in
    /// it is not shown any more. IQvoVideoInfoNotifyCallback tells what the windows show.
    ///
    /// The list may have up to 26 videos, and at most one of them may be WATCH_SPEAKER or WATCH_CHOSEN. Each
    /// video needs a window of its own, unless `isCombined` is 1. An empty list takes all videos away.
    ///
    /// If the media engine refuses the videos, the result is 0 all the same, because the library repeats the
    /// request for about a minute.
    virtual tagSDKERR GeneralWatch(QVOSDK::QvoList<QVOSDK::tagGeneralWatchItemParam>* paramList) = 0;
    /// Sets what a local recording shows. A change between one picture and several takes effect in the next
    /// recording. The conference's end removes these settings. Outside of a conference this has no effect,
    /// but returns 0.
    virtual tagSDKERR LocalRecordLayout(QVOSDK::tagRecordLayoutInfo* layoutInfo,
                                        QVOSDK::QvoList<QVOSDK::tagRecordWndInfo>* wndList) = 0;

    /// Chooses the language of the subtitles that the user reads. Call it again in each conference.
    virtual tagSDKERR SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType dstLanType) = 0;
    /// Extends the conference by `duration` minutes. Answered by OnSetExtendConfDurationResult.
    virtual tagSDKERR SetExtendConfDuration(unsigned int duration) = 0;
    /// Answered by OnSetAnnotationPermissionResult.
    virtual tagSDKERR SetAnnotationPermission(QVOSDK::AnnotationPermission permissionType,
                                              unsigned int isConfLevel) = 0;
    /// Tells which devices the operating system allows the application to use. Until this call the first
    /// media engine is told that there is no microphone, and may send no sound.
    virtual tagSDKERR SetDevicePermission(QVOSDK::DevicePermission permissionType) = 0;

    // Breakout conferences
    /// Answered by OnCreateBreakoutConfResult.
    virtual int CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* createBreakoutConfParam) = 0;
    /// Answered by OnSetBreakoutConfBasicSettingResult.
    virtual int SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting) = 0;
    /// Answered by OnControlBreakoutConfResult.
    virtual int ControlBreakoutConf(QVOSDK::ControlBreakoutType type) = 0;
    /// Sets which participant joins which breakout conference when they start. Answered by
    /// OnMoveAttendeeBeforeBreakoutConfResult.
    virtual int MoveAttendeeBeforeBreakoutConf(const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list) = 0;
    /// Answered by OnAddBreakoutSubConfResult.
    virtual int AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param) = 0;
    /// Answered by OnModifyBreakoutSubConfResult.
    virtual int ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param) = 0;
    /// Answered by OnDeleteBreakoutSubConfResult.
    virtual int DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param) = 0;
    /// Answered by OnAskHelpResult.
    virtual int AskHelp(const QVOSDK::tagAskHelpParam* param) = 0;
    /// Answered by OnAnswerHelpResult.
    virtual int AnswerHelp(const QVOSDK::tagAnswerHelpParam* param) = 0;
    /// Answered by OnMoveAttendeeInBreakoutConfResult.
    virtual int MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info) = 0;

    /// Answered by OnSubscribeConfNotifysResult. When the library has rejoined the conference after a break,
    /// it subscribes again, which is answered as well.
    virtual int SubscribeConfNotifys(int subscribeCollection, unsigned int isOpen) = 0;
    /// Moves the user to a breakout conference. Answered by OnJoinBreakoutConfSuccess, or by OnJoinConfFailed
    /// if the user may not leave the current one. If joining fails later, OnJoinBreakoutConfFailedNotify
    /// comes, and the library brings the user back to the main conference.
    ///
    /// Returns SDKERR_CONF_EXIST if the user is there already, and that code or
    /// SDKERR_BREAKOUT_CONF_NOT_EXIST while the user is on the way there.
    virtual int JoinBreakoutConfById(const QVOSDK::tagJoinBreakoutConfByIdParam* param) = 0;
    /// Moves the user back to the main conference. Answered like JoinBreakoutConfById.
    virtual int ReturnMainconf(const QVOSDK::tagReturnConfParam* param) = 0;
    /// Tells the first media engine whether something is shared, despite the name.
    virtual int SupportMaxStream(unsigned int isDataShare) = 0;
    /// Asks another participant for the permission to draw on that participant's share. The answer comes as
    /// for qvo_conf_data_start_annotation.
    virtual int RequestAnnotation(int userId) = 0;

    virtual int SetShareQosInfo(const QVOSDK::tagShareQosInfo* info) = 0;

    /// Answered by OnSendChatMessageResult.
    virtual int SendChatMessage(const QVOSDK::tagSendChatMessageInfo* info) = 0;
    /// Answered by OnQueryChatMessageResult.
    virtual int QueryChatMessage(const QVOSDK::tagQueryChatMessageInfo* info) = 0;
    /// Answered by OnSwitchProjectionToConfResult.
    virtual int SwitchProjectionToConf() = 0;

    /// Answered by OnSetAutoMuteResult.
    virtual int SetAutoMute(QVOSDK::tagTerminalType type, unsigned int isMute) = 0;
    virtual int SetSpeakingState(QVOSDK::tagSpeakingStatus status) = 0;
    virtual int SetShowDigitalMan(QVOSDK::tagDigitalManState state) = 0;

    /// Answered by OnSetMultiShareTypeResult.
    virtual int SetMultiShareType(QVOSDK::tagMultiShareType type) = 0;

    // Protection of sound and pictures
    /// Answered by OnSetForbiddenScreenShotsEnableResult.
    virtual int SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType type) = 0;
    /// Answered by OnSetWaterMarkEnableResult.
    virtual int SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType type) = 0;
    /// Answered by OnSetDataGuardAudioEnableResult.
    virtual int SetDataGuardAudioEnable(unsigned int isEnabled) = 0;
    /// Answered by OnSetDataGuardVideoEnableResult.
    virtual int SetDataGuardVideoEnable(unsigned int isEnabled) = 0;

    /// Answered by OnSetCustomInfoResult.
    virtual int SetCustomInfo(const char* customInfo) = 0;

    // The assistant
    /// Answered by OnInviteIntelligentAssistantResult.
    virtual int InviteIntelligentAssistant() = 0;
    /// Answered by OnOperateIntelligentAssistantResult.
    virtual int OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation operation) = 0;
    /// Answered by OnSetQuestionAnswerModeResult.
    virtual int SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode mode) = 0;

    /// Tells the other participants whether the user records. IDeviceMgr::SetAudioRawDataOutputConfig does
    /// this by itself.
    virtual int SetAudioRecordState(QVOSDK::tagAudioRecordState state) = 0;
    /// Answered by OnRequestInviteIntelligentAssistantResult.
    virtual int RequestInviteIntelligentAssistant() = 0;
    /// Answers a participant who has asked for the assistant. That participant is told; no report comes to
    /// the user.
    virtual int AnswerInviteIntelligentAssistantRequest(QVOSDK::tagAnswerParam* param) = 0;

    /// Deletes the tracking data of the last conference.
    virtual int ResetConfData() = 0;
    /// Calls a participant's name in a roll call. OnConfRollCallInfoChanged reports it; a refusal is not
    /// reported. In the simulated world a second call for the same participant ends it.
    virtual int RollCallAttendee(unsigned int userId) = 0;
    /// Shows a composed picture to all participants. OnCustomMultiPicChanged reports it; a refusal is not
    /// reported.
    virtual int BroadcastMultiPicture(QVOSDK::tagBroadcastMultiPictureInfo* info) = 0;
    /// Mutes the microphone while the user is on the telephone. Afterwards the microphone opens again if it
    /// was open. The status holds until it is changed, also outside of conferences: if the user joins one
    /// meanwhile, the microphone is muted.
    virtual int SetTelCallStatus(QVOSDK::tagTelCallStatusType status) = 0;
    /// Answered by OnCallSecondaryDialingResult.
    virtual int CallSecondaryDialing(QVOSDK::tagSecondaryDialingInfo* info) = 0;

    /// Answered by OnRequestPermissionResult.
    virtual int RequestPermission(QVOSDK::tagPermissionPoint permissionPoint) = 0;
    /// Answered by OnAnswerPermissionRequestResult.
    virtual int AnswerPermissionRequest(QVOSDK::tagPermissionAnswerParam* param) = 0;
    /// Answered by OnSetConfRecordPictureLayoutConfigResult.
    virtual int SetConfRecordPictureLayoutConfig(QVOSDK::tagPictureLayoutConfig* config) = 0;
    /// Tells whether the meeting window is folded; then shares are drawn less often. It works only after
    /// CONF_RUNNING_SAVING was chosen, and only in a data conference.
    virtual int SetIsInWindowFolded(unsigned int isFolded) = 0;

protected:
    ~IConfCtrl() = default;
};

}  // namespace qvoconflogic
