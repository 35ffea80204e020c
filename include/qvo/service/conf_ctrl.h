#pragma once

// Control of the running conference, for what the C API does not cover: breakout conferences, chat, the
// videos one watches, protection and the assistant.
//
// Any thread may call these methods; they wait for the logic thread and return a code of qvo/result_codes.h,
// 0 for a request that is on its way. Its outcome comes to the result callback.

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

    // People, and what the user sees of them
    /// Like qvo_conf_attendee_change_name, or for others qvo_conf_chairman_rename.
    virtual int Rename(const QVOSDK::tagRenameParam* param) = 0;
    /// Answered by OnAllowAttendeeRenameResult.
    virtual int AllowAttendeeRename(unsigned int isAllow) = 0;
    /// All the videos that the application wants, in place of those wanted before.
    /// IQvoVideoInfoNotifyCallback tells what the windows show.
    virtual tagSDKERR GeneralWatch(QVOSDK::QvoList<QVOSDK::tagGeneralWatchItemParam>* paramList) = 0;
    /// What a local recording shows. Whether that is one picture or several counts from the next one on.
    /// Forgotten with the conference, and without effect outside of one, where it returns 0 as well.
    virtual tagSDKERR LocalRecordLayout(QVOSDK::tagRecordLayoutInfo* layoutInfo,
                                        QVOSDK::QvoList<QVOSDK::tagRecordWndInfo>* wndList) = 0;

    /// The language of the subtitles that the user gets. To be chosen anew in each conference.
    virtual tagSDKERR SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType dstLanType) = 0;
    /// Lets the conference last so many minutes longer. Answered by OnSetExtendConfDurationResult.
    virtual tagSDKERR SetExtendConfDuration(unsigned int duration) = 0;
    /// Answered by OnSetAnnotationPermissionResult.
    virtual tagSDKERR SetAnnotationPermission(QVOSDK::AnnotationPermission permissionType,
                                              unsigned int isConfLevel) = 0;
    /// Tells what the system lets the application use. Before, the media engine counts on no microphone.
    virtual tagSDKERR SetDevicePermission(QVOSDK::DevicePermission permissionType) = 0;

    // Breakout conferences
    /// Answered by OnCreateBreakoutConfResult.
    virtual int CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* createBreakoutConfParam) = 0;
    /// Answered by OnSetBreakoutConfBasicSettingResult.
    virtual int SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting) = 0;
    /// Answered by OnControlBreakoutConfResult.
    virtual int ControlBreakoutConf(QVOSDK::ControlBreakoutType type) = 0;
    /// Who is to go where once they start. Answered by OnMoveAttendeeBeforeBreakoutConfResult.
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

    /// Answered by OnSubscribeConfNotifysResult.
    virtual int SubscribeConfNotifys(int subscribeCollection, unsigned int isOpen) = 0;
    /// Answered by OnJoinBreakoutConfSuccess, or by OnJoinConfFailed when the user may not leave. After
    /// OnJoinBreakoutConfFailedNotify he goes back to the main conference by himself. SDKERR_CONF_EXIST for
    /// who is there already; for who is on his way that or SDKERR_BREAKOUT_CONF_NOT_EXIST.
    virtual int JoinBreakoutConfById(const QVOSDK::tagJoinBreakoutConfByIdParam* param) = 0;
    /// Answered like JoinBreakoutConfById.
    virtual int ReturnMainconf(const QVOSDK::tagReturnConfParam* param) = 0;
    /// Tells the first media engine whether data are shared, in spite of the name.
    virtual int SupportMaxStream(unsigned int isDataShare) = 0;
    /// Asks to draw on what somebody shares. Answered like qvo_conf_data_start_annotation, when the other one
    /// has answered.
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

    // Protection of what is shown and said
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

    /// Whether the others see the user record. IDeviceMgr::SetAudioRawDataOutputConfig says it by itself.
    virtual int SetAudioRecordState(QVOSDK::tagAudioRecordState state) = 0;
    /// Answered by OnRequestInviteIntelligentAssistantResult.
    virtual int RequestInviteIntelligentAssistant() = 0;
    /// Who asked hears of it.
    virtual int AnswerInviteIntelligentAssistantRequest(QVOSDK::tagAnswerParam* param) = 0;

    /// Forgets the tracking data of the last conference.
    virtual int ResetConfData() = 0;
    /// OnConfRollCallInfoChanged tells of it, and nothing of a refusal. So it is with the next one. In the
    /// simulated world the second call for somebody ends it.
    virtual int RollCallAttendee(unsigned int userId) = 0;
    /// OnCustomMultiPicChanged tells of it.
    virtual int BroadcastMultiPicture(QVOSDK::tagBroadcastMultiPictureInfo* info) = 0;
    /// Closes the microphone while the user is on the telephone, and opens it afterwards if it was open.
    /// Counts until it is told otherwise, also outside of conferences: whoever joins meanwhile comes with a
    /// closed one.
    virtual int SetTelCallStatus(QVOSDK::tagTelCallStatusType status) = 0;
    /// Answered by OnCallSecondaryDialingResult.
    virtual int CallSecondaryDialing(QVOSDK::tagSecondaryDialingInfo* info) = 0;

    /// Answered by OnRequestPermissionResult.
    virtual int RequestPermission(QVOSDK::tagPermissionPoint permissionPoint) = 0;
    /// Answered by OnAnswerPermissionRequestResult.
    virtual int AnswerPermissionRequest(QVOSDK::tagPermissionAnswerParam* param) = 0;
    /// Answered by OnSetConfRecordPictureLayoutConfigResult.
    virtual int SetConfRecordPictureLayoutConfig(QVOSDK::tagPictureLayoutConfig* config) = 0;
    /// Whether the meeting window is folded: shares are drawn less often then. Without an effect
    /// unless CONF_RUNNING_SAVING was chosen before, and where the media engine carries the shares.
    virtual int SetIsInWindowFolded(unsigned int isFolded) = 0;

protected:
    ~IConfCtrl() = default;
};

}  // namespace qvoconflogic
