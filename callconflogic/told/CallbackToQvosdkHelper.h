#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "qvo/capi/document_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/capi/media_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/capi/query_records.h"
#include "told/ConfStateValues.h"
#include "told/PlainReports.h"
#include "told/VideoViewInfo.h"

class SecretText;
struct ConfInfoRecord;
struct tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY;
struct tagCONFCTRL_S_EXTEND_CONF_NOTIFY;
struct tagCONFCTRL_S_IMAGE_AUDIT_RESULT;
struct tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT;
struct tagEnvCheckNotifyConfig;
struct tagQvoSignatureInfo;
struct tagQvoUploadKeyLogInfo;
namespace sorvik::nmx {
struct SRTCAudioDeviceErrInfo;
struct tagGlobalSysInfo;
}  // namespace sorvik::nmx

/// How a join or a conference was begun, which decides which callback object gets the result.
enum class JoinOrigin : uint32_t {
    None = 0,
    Create = 1,
    AnonymousById = 2,
    OneKey = 3,  ///< this and the following are answered to the private callback objects
    Link = 4,
    AnonymousByCode = 5,
    Nonce = 6,
};

/// What the application has asked for, as far as it decides how the library answers. Logic thread only.
struct Asked {
    JoinOrigin origin = JoinOrigin::None;
    bool isAcceptedAsAudio = false;
    bool isAnonymousSliderCheck = false;
    bool isQrCodePairStarted = false;
    bool isQrCodePairForced = false;
};

/// The quality of the network for a video window, and whether its picture is still to come.
struct tagQvoWndNetQuality {
    uint32_t reserved1;
    uint32_t netQualityLevel;
    QvoWindowHandle render;
    bool operator==(const tagQvoWndNetQuality&) const = default;
};
struct tagQvoProcessCircle {
    QvoWindowHandle render;
    uint32_t processCircle;
};
/// What a video window shows. A capture type of 0 means no video.
struct tagQvoCaptureTypeInfo {
    QvoWindowHandle handle;
    uint32_t reserved1;
    uint32_t captureType;
};

namespace qvoconflogic {

/// Makes the reports to the application, and knows what it has been told: a state is reported only if it has
/// changed. Logic thread only, except where a comment says otherwise. A report reaches the application when
/// the running task has returned. If its callback object is not registered, the report is dropped.
class CallbackToQvosdkHelper : public PlainReports {
public:
    // ---- What the application has been told. The getters have the names of those in IConfState ----
#define QVO_DECLARE_GETTER(type, name, otherwise, value) static type name();
    QVO_CONF_STATE_VALUES(QVO_DECLARE_GETTER)
#undef QVO_DECLARE_GETTER
    // Any thread
#define QVO_DECLARE_GETTER(name, value) static uint32_t name();
    QVO_CONF_STATE_VALUES_AT_ONCE(QVO_DECLARE_GETTER)
#undef QVO_DECLARE_GETTER
    static uint32_t GetSelfArAssistState();
    static uint32_t GetConfArAssistState();

    template <class Item>
    using List = std::shared_ptr<const std::vector<Item>>;  ///< never null; shared, not copied

    static List<QVOSDK::tagAttendeeInfo> GetAttendeeList();
    static List<QVOSDK::tagAttendeeInfo> GetVideoAttendeeList();
    static List<QVOSDK::tagAttendeeInfo> GetAudienceList();
    static List<QVOSDK::tagAttendeeInfo> GetWaitingList();
    static List<QVOSDK::tagConfSpeaker> GetSpeakerList();
    /// The attendees, and those in breakout conferences who are not among them.
    static List<QVOSDK::tagAttendeeInfo> GetAllAttendeeList();
    static List<QVOSDK::tagConfLanguageChannelInfo> GetConfSimuInterpret();
    static List<QVOSDK::tagConfLanguageChannelInfo> GetConfSubtitleLanguageSrc();
    static List<QVOSDK::tagConfLanguageChannelInfo> GetConfSubtitleLanguageDst();
    static List<QVOSDK::tagConfPermissionMode> GetConfPermissionMode();
    static List<QVOSDK::tagLiveAddrTypeInfo> GetLiveAddrTypeList();
    static List<QVOSDK::tagSensitiveWordInfo> GetSensitiveWordInfo();
    static List<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListBeforeBreakoutConf();
    static List<QVOSDK::tagBreakoutSubConfInfo> GetSubConfListInBreakoutConf();
    static List<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeesListBeforeBreakoutConf();
    static List<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeeListSupportBreakoutConf();
    static List<QVOSDK::tagBreakoutConfAttendeeInfo> GetAttendeeListInBreakoutConf();

    static int GetAttendeeByUserId(uint32_t userId, QVOSDK::tagAttendeeInfo* attendee);
    static void GetCustomMultiInfo(QVOSDK::CustomMultiPicInfo* info);
    static void GetServerMultiPictureInfo(QVOSDK::tagServerMultiPicInfo* info);
    static int GetWaitingRoomInfo(QVOSDK::tagWaitingRoomInfo* info);
    static QVOSDK::AnnotationPermission GetAnnotationPermission(uint32_t isConfLevel);
    /// Calls `measure` if the media engine has not measured for a while.
    static QVOSDK::tagResourceUsageInfo GetResourceUsage(QVOSDK::tagResourceUsageInfoType type,
                                                         uint32_t (*measure)(sorvik::nmx::tagGlobalSysInfo*));

    // The video windows, also for IConfState
    static QVOSDK::tagNameInfo GetVideoNameByUserId(uint32_t userId, uint32_t isMajorView);
    static uint32_t GetVideoIsMuteByUserId(uint32_t userId, uint32_t isMajorView);
    static QVOSDK::tagAudioState GetVideoAudioStateByUserId(uint32_t userId, uint32_t isMajorView);
    static uint32_t GetVideoIsHandupByUserId(uint32_t userId, uint32_t isMajorView);
    static uint32_t GetVideoIsHighLightByUserId(uint32_t userId);
    static uint32_t GetVideoIsProcessCircle(uint32_t userId, uint32_t isMajorView);
    static QVOSDK::StreamType GetVideoStreamType(uint32_t userId, uint32_t isMajorView);
    static uint32_t GetVideoNetQuality(uint32_t userId, uint32_t isMajorView);
    static QVOSDK::tagTelCallStatusType GetVideoCallStatusByUserId(uint32_t userId);

    // For the other interface objects
    static List<QVOSDK::tagConfListItem> GetConfListInfo();
    static int GetConfBaseInfo(const char* confId, QVOSDK::tagConfBaseInfo* out);  ///< 1: not found
    static void ClearConfListInfo();
    static QVOSDK::tagConfPairState GetConfPairState();
    static void SetConfPairState(uint32_t state);
    static QVOSDK::tagWaitingRoomDynamicInfo GetWaitingRoomDynamicInfo();
    static List<QVOSDK::tagWaitingRoomManagerInfo> GetWaitingRoomManagerList();
    static QVOSDK::tagScreenShareInfo GetRecvDataSharingInfo();
    static List<QVOSDK::tagScreenShareInfo> GetRecvAuxSharingInfoList();
    static QVOSDK::tagWhiteBoardInfo GetRecvWhiteBoardInfo();
    static QVOSDK::tagAttendeeInfo GetArAssistAttendee();  ///< the last participant with AR assistance
    static QVOSDK::tagAlgoAbility GetAlgoAbility();        ///< any thread

    // For the library itself
    static QVOSDK::tagConfServerType GetConfServerType();  ///< any thread
    static uint32_t GetMaxSpeakerUserId();
    static uint32_t GetShareEnableNmx();  ///< whether the user may share
    static bool IsP2PConf();
    static bool HasMicFailed();
    static bool HasSpeakerFailed();
    /// True for hosts and interpreters, even if attendees may not unmute themselves.
    static bool MayAlwaysUnmute();
    /// In a conference: whether the user may not open the microphone without a host.
    static bool IsForbiddenToUnmute();

    // ---- Joins, connections and ends ----
    static Asked& GetAsked();
    static void OnPreLeaveConfResult(int result, const char* message = "");
    static void OnJoinStatusChanged(QVOSDK::tagJoinStatusType status);
    static void OnConfConnectNotify(const ConfInfoRecord& record);
    /// With `isAskedFor`, the application has ended the conference itself, and the C notification function is
    /// not called.
    static void OnConfEndedNotify(int result, const char* message, const tagQvoConfEndInfo* info,
                                  bool isAskedFor = false);
    /// An end type of -1 means that the conference was no projection.
    static void OnEndConfResult(int result, const char* message, const char* confId, int endType = -1);
    static void OnLeaveConfResult(int result, const char* message = "");
    static void OnAbnormalLeaveMeetingNotify(const SecretText& password,
                                             const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT* info);
    static void OnJoinShareConfParamNotify(const QVOSDK::tagJoinShareConfParamInfo* param);
    static void OnConfNoStreamNotify(const tagQvoNoStreamInfo* info);
    static void OnMediaTransModeNotify(uint32_t mode);
    static void OnDataConfJoinNotify();
    static void OnDataConfLeaveNotify();
    static void OnTmpUserInfoNotify(const QVOSDK::tagTmpUserInfo* info);
    /// Resets ToldMeeting.
    static void ClearConfCache();
    /// Resets ToldStay.
    static void ClearVideoViewInfo(bool withServerMultiPic);
    /// Called after the first attendee list. Reports what has ended since the last conference or connection.
    static void OnFirstAttendeeListDone(const ConfInfoRecord& record);
    static void ResetCachedTime();  ///< for the reports about the computer's performance

    // ---- Creating, booking, calls and lists ----
    static void OnCreateConfResult(int result, const char* message, const tagQvoCreateConfResult* conf);
    static void OnBookConfResult(int result, const char* message, const tagQvoCreateConfResult* conf,
                                 bool isCtd);
    static void OnBookCycleConfResult(int result, const char* message, const tagQvoCreateConfResult* conf);
    static void OnModifyConfResult(int result, const char* message = "");
    static void OnModifyCycleConfResult(int result, const char* message = "");
    static void OnModifySubCycleConfResult(int result, const char* message = "");
    static void OnCancelConfResult(int result, const char* message = "");
    static void OnCancelCycleConfResult(int result, const char* message = "");
    static void OnCancelSubCycleConfResult(int result, const char* message = "");
    static void OnAcceptConfResult(int result, const char* message, uint32_t withVideo);
    static void HandleRejectConf(int result, const char* message, uint32_t isP2P);
    static void HandleAutoRejectConf(const tagQvoConfIncomingInfo& call, const char* message = "");
    static void OnConfIncommingNotify(int result, const char* message,
                                      const QVOSDK::tagConfIncommingInfo* info);
    static void SaveConfIncommingInfo(const QVOSDK::tagConfIncommingInfo& info);
    static void OnConfListInfoChanged(const tagQvoConfList* list);
    static void OnStartProjectionSuccess(const QVOSDK::tagStartProjectionResult* info);
    static void OnStartProjectionResult(int result, const char* message,
                                        const QVOSDK::tagStartProjectionFailedInfo* info);

    // ---- Queries and checks ----
    static void OnQueryBasicConfInfoResult(int result, const char* message, const tagQvoBasicConfInfo* info);
    static void OnQueryNonceByTypeResult(int result, QVOSDK::tagNonceType type, const char* nonce,
                                         const char* extra);
    static void OnQueryHistoryConflistResult(int result, const char* message,
                                             const tagQvoHistoryConfList* list);
    static void OnQueryLocalHistoryConflistResult(int result, const char* message,
                                                  const tagQvoHistoryConfList* list);
    static void OnQueryHistoryConfRecordFileResult(int result, const char* message, const char* fileUrl);
    static void OnQueryHistoryConfAttendeeResult(int result, const char* confId,
                                                 const tagQvoHistoryConfAttendeeList* list);
    static void OnRequestVerifycodeResult(int result, const char* message = "");
    static void OnCheckNeedSliderAuthResult(int result, const char* message, const tagQvoSliderInfo* slider);

    // ---- The conference's state ----
    /// Reports each value of the conference's state that has changed.
    static void OnConfStateInfoChanged(const ConfInfoRecord& record);
    /// Reports the meeting's information as a whole when some of it has changed, or when forced.
    static void ReportMeetingInfo(const ConfInfoRecord& record, bool force = false);
    static void ReportMeetingInfo(const tagQvoSignatureInfo& joinResult);
    /// Adds to the meeting's information whether shares run over the media engine.
    static void SetEnableCollaborate(bool isEnabled);
    /// Keep the meeting's information without a report. Return whether something has changed.
    static bool IsNeedSaveMeetingInfo(const ConfInfoRecord& record);
    static bool IsNeedSaveMeetingInfo(const tagQvoSignatureInfo& joinResult);
    static bool IsNeedSaveMeetingInfo(const tagQvoCreateConfResult& createResult, bool isCallOfTwo);
    // Report single values before the next report of the whole state. Return whether the value has changed.
    static void HandleIsPause(uint32_t isPaused);
    static bool HandleViewShareState(const ConfInfoRecord& record, bool reportToUI);
    static bool HandleForbiddenMobileViewShareState(const ConfInfoRecord& record);
    static bool HandleSupportForbiddenMobileViewShare(const ConfInfoRecord& record);
    static bool HandleSupportForbiddenScreenShots(const ConfInfoRecord& record);
    static bool HandleForbiddenScreenShotsEnable(const ConfInfoRecord& record);
    static bool HandleIsOnlyOpenCamera(const ConfInfoRecord& record);

    static void OnBroadcastInfoChanged(uint32_t isBroadcasting, uint32_t userId, uint32_t watchUserId);
    static void OnBroadcastAuxPicInfoChanged(uint32_t isBroadcastingAuxPic, uint32_t userId,
                                             uint32_t watchUserId);
    static void OnRollCallInfoChanged(uint32_t isRollCalling, uint32_t userId, uint32_t watchUserId);
    static void OnCommercialStatusChanged(int status);
    static void OnCustomMultiPicChanged(const tagQvoCustomMultiPicInfo* info, uint32_t isMultiPicMode);
    static void OnConfModeTypeChanged(QVOSDK::tagConfModeType mode);
    /// Keeps the mode without a report, because the composed picture has a report of its own.
    static void SetConfModeType(uint32_t mode);
    static bool NeedUpdateCustomMultiPic();  ///< members have changed since the last report
    static void OnServerMultiPicChanged(const QVOSDK::tagServerMultiPicInfo* info);
    static void OnSensitiveWordChanged(std::vector<QVOSDK::tagSensitiveWordInfo> words);
    static void OnExtendConfNotify(const tagCONFCTRL_S_EXTEND_CONF_NOTIFY* info);
    static void OnVoteInfoNotify(const tagQvoVoteInfo* info);
    /// Reports the end of a vote when the user leaves, because the servers do not report it then.
    static void EndVote();
    static void OnRecordWhenEndConfNotify(const tagQvoRecordWhenEndInfo* info);
    static void OnRecvMsgFromControllerNotify(const std::string& message);
    static void OnConfCtrlStateNotify(uint32_t state);
    static void OnSupportSecondaryDialingNotify(uint32_t isSupport);
    static void OnEnableAnnotatorDynamicBackground(uint32_t enable);
    static void OnRequestAnnotationPermissionChange(uint32_t enable);
    static void OnIntelligentAssistantStateChanged(QVOSDK::tagIntelligentAssistantState state);
    static void OnQuestionAnswerModeChanged(QVOSDK::tagQuestionAnswerMode mode);
    static void OnVirtualHumanDriveStateChanged(uint32_t isDrive);
    static void OnSubConfListInBreakoutConfNotify(
        std::shared_ptr<const QVOSDK::tagConfInfoInBreakoutConf> info);
    static void OnMoveBreakoutConfAttendeeNotify(const tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY* info);
    static void OnReQueryChatMessageNotify();
    static void OnWebsocketAuthFail(uint32_t wsType);
    static void OnConfCloudRecordErrorNotify(uint32_t error);
    static void OnOperateCloudRecordResult(int result, uint32_t cloudRecordType);
    static void OnOperateCloudLiveResult(int result, uint32_t type);
    static void OnImageAuditResultNotify(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT* info);
    static void OnUploadKeyLogNotify(const tagQvoUploadKeyLogInfo* info);

    // ---- The user ----
    /// Reports everything about the user that has changed.
    static void OnSelfStateInfoChanged(const ConfInfoRecord& record);
    /// Sets the permission that the user had before a rejoin, so that it is not reported as a change.
    static void RestoreSelfLocalRecordPermission(uint32_t hasPermission);
    static void OnSelfRoleChanged(const ConfInfoRecord& record);
    static void OnSelfShareModeChanged(const ConfInfoRecord& record);
    static void OnInviteOpenCameraNotify(uint32_t isOpen, uint32_t inviterUserId, uint32_t inviteReason);
    static void OnSwitchRoleByChairmanResult(int result, const tagQvoSwitchRoleResult& info,
                                             uint32_t isCohost);
    static void SetIsSettingLanguageChannel(uint32_t value);
    static uint32_t GetIsSettingLanguageChannel();
    static void OnSetLanguageChannelResult(int result, uint32_t channel);

    // ---- Participants ----
    /// Takes over members that came, changed or went. OnAttendeeListChanged reports them.
    static void NotifyAttendeeListChanged(
        const std::vector<std::shared_ptr<const tagQvoMemberInfo>>& members);
    /// Reports the list at once, or a little later if it is long. With `force`, it is reported even if
    /// nothing seems to have changed.
    static void OnAttendeeListChanged(bool force = false);
    /// The next report of the attendees also names the participant who shares.
    static void AnnounceSharer();
    /// Sets the participant whom the application watches, or 0. The application is told when that participant
    /// leaves.
    static void SetSpecifiedAttendee(uint32_t userId);
    static void AttendeeRingingStateChange();
    static void OnSpeakerListChanged(const tagQvoSpeakerInfoList& speakers);
    static void NotifyMaxSpeakerToViews(uint32_t userId);
    static void OnAudienceListChanged();  ///< like OnAttendeeListChanged, also to an application in C
    /// A camera may have opened or closed. Does nothing if the participant is not in the audience.
    static void OnCameraInAudienceChanged(uint32_t userId);
    static void OnAudienceInfoSizeChanged(const tagQvoAudienceSizeInfo* sizes);
    static bool IsCachedTripleChanged(const tagQvoAudienceSizeInfo& sizes);
    static void OnAudienceListLimitChanged(uint32_t limit);
    static void OnWaitingListChanged();  ///< the same for the waiting room

    // ---- Waiting rooms and webinars ----
    static void OnWaitingRoomInfoNotify(const tagQvoWaitingRoomInfo* info);
    static void OnWaitingRoomDynamicInfoNotify(const QVOSDK::tagWaitingRoomDynamicInfo* info);
    static void OnWaitingRoomManagerList(std::vector<QVOSDK::tagWaitingRoomManagerInfo> managers);
    static void OnWaitingRoomSelfUpdate(uint32_t isHandup);
    static void OnWaitingRoomSelfNameChanged(const std::string& name, const std::string& aliasCN,
                                             const std::string& aliasEN, uint32_t isChangedByOther);
    static void OnGuestWaitingBeforeConfInfoChanged(const tagQvoSignatureInfo& joinResult);
    static void OnGuestWaitingBeforeConfInfoChanged(tagSDKERR result);
    static void OnLiveWebinarAudienceInfo(const QVOSDK::tagLiveWebinarInfo* info);
    static void OnShareStateForLiveWebinarAudience(const QVOSDK::tagLiveWebinarShareInfo* info);

    // ---- Video windows ----
    static void InitLocalRender(QvoWindowHandle render);
    static void UpdateRtcMajorVideoViewInfo(const SvcVideoViewInfo& info, bool isAdd);
    static void UpdateRtcMajorVideoViewInfoByUserid(uint32_t userId, QvoWindowHandle render);
    static void UpdateRtcNormalVideoViewInfoMap(const std::map<uint32_t, SvcVideoViewInfo>& views);
    static void SetServerMultiPicVideoInfo(const SvcVideoViewInfo& info);
    static void NotifyUIChangeStreamType(uint32_t userId);
    /// The pictures of a watched participant have begun to arrive, or have ended.
    static void OnPicturesChanged(uint32_t userId);
    /// Reports that no participant is in the large window, if the application was told of one.
    static void TellIfMajorViewIsEmpty();
    static void NotifyUILocalStreamType();
    static void NotifyUISuperResolutionStateChanged(uint32_t isEnabled);
    static void OnSuperResolutionEnabled(uint32_t enable, uint32_t mode);
    static void SetSuperResolutionEnable(uint32_t enable);
    /// Reports the name of the participant in the large window, when there is no picture.
    static void OnMajorVideoUserNamed(uint32_t userId, const std::string& name);

    static SvcVideoViewInfo GetVideoViewInfoByUserid(uint32_t userId);
    static const SvcVideoViewInfo& GetMajorVideoInfo();
    static std::string GetServerMultiPicStreamId();

    /// An unchanging copy of the video windows, for the local recorder.
    struct Views {
        SvcVideoViewInfo major;
        SvcVideoViewInfo local;
        SvcVideoViewInfo maxSpeaker;
        SvcVideoViewInfo serverMultiPic;
        std::map<uint32_t, SvcVideoViewInfo> normal;  ///< by userId
        /// The participant in the large window, also while it follows the speaker.
        uint32_t majorUserId = 0;
    };
    static std::shared_ptr<const Views> GetViews();  ///< any thread

    // ---- Quality ----
    /// The sizes of the videos that are received and sent.
    static void OnVideoResolutionChanged(std::vector<QVOSDK::tagVideoResolutionItem> streams);
    static void OnNetQualityChanged(const std::vector<tagQvoWndNetQuality>& windows);
    static void OnVideoNetQualityChanged(uint32_t userId, uint32_t netQualityLevel);
    static void OnLocalNetQualityChanged(uint32_t level);
    static void OnPoorNetworkQualityNotify(const QVOSDK::tagPoorNetWorkQualityInfo& info);
    static void RepeatPoorNetwork();  ///< for a new callback object, while the user's own network is poor
    static void RefrashVideoNetQualityInfo();
    static void ClearVideoQualityLevels();
    static void OnVideoProcessCircleChanged(const tagQvoProcessCircle* info);
    static void OnMcuCaptureTypeChanged(const tagQvoCaptureTypeInfo* info);
    static void SetEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>& configs);
    static void OnSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo& info);

    // ---- Devices ----
    /// 1 is open, 0 is closed, -1 means that there is no camera.
    static void OnDeviceStateChangeNotify(tagQvoDeviceType deviceType, int status);
    static void OnDevicesInfoChangedNotify(uint32_t deviceType, const std::vector<DeviceBaseInfo>& devices,
                                           uint32_t usedIndex, bool onlyAttributes);
    static void OnDeviceSizeChanged(uint32_t deviceType);
    static void OnMicInputLevelChanged(uint32_t level);
    static void OnSpkOutputLevelChanged(uint32_t level);
    static void OnBackgroundProcessNotify(QVOSDK::tagAlgoAbility ability);
    static void OnConfigChanged();
    static void OnFirstVideoFrameNotify(uint32_t isPreview);
    static void OnCameraStartErrorNotify(QVOSDK::tagCameraStartErrorType errorType,
                                         const std::string& message, bool isCheck);
    static void OnAudioDeviceSysApiErrorNotify(const sorvik::nmx::SRTCAudioDeviceErrInfo& error);
    static void OnVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult* result);
    static void OnAudioRecvShareSoundNotify(const std::string& rtcUserId, uint32_t isSharing);
    /// Reports that no participant shares sound any more. The next media room names those who still do.
    static void EndSharedSounds();
    /// Participants who share sound but are in no list yet. After the next list, the function above is called
    /// for them again.
    static std::set<std::string> GetPendingSoundSharers();
    static void SetEchoDetectNotifyInterval(uint32_t seconds);
    static bool IsNeedReportAudioEchoDetected(const QVOSDK::tagAudioEchoDetectedInfo& echo);
    /// Called by the configuration store on any thread.
    static void OnNetworkProxyErrorNotify(uint32_t configId, const void* value, uint32_t size);

    // ---- Sharing, annotation, documents and pairing ----
    static void SetDataSharingInfo(const QVOSDK::tagScreenShareInfo& info);
    static void SetAuxSharingInfoList(std::vector<QVOSDK::tagScreenShareInfo> shares);
    static void SetRecvWhiteBoardInfo(const QVOSDK::tagWhiteBoardInfo& info);
    static void OnSharingStateNotify(uint32_t isAnnotating);
    static void OnRecvRequestAnnotationNotify();
    static void OnRequestAnnotationResult(uint32_t userId, int result, int errorCode);  ///< never called
    static void OnApplyDocOperateRightResult(int result, const char* surveyInfo);
    static void OnDeleteDocumentResult(int result);
    static void OnQueryDocAccessUrlResult(int result, const char* url, const char* folderGuid);
    static void OnQueryDocFileListsResult(int result, const tagQvoDocFileList* files);
    static void OnCreateFolderResult(int result, const char* folderGuid);
    static void OnStartQrCodePairResult(int result, const char* message, int errorCode);
    static void OnEndQrCodePairResult(int result, const char* message = "");
};

}  // namespace qvoconflogic

using qvoconflogic::CallbackToQvosdkHelper;
