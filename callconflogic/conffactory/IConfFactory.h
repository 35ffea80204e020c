#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "people/ConfOwner.h"
#include "people/SortConfSet.h"
#include "qvo/capi/join_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/sdk/waiting_room.h"
#include "util/Secret.h"

namespace QVOSDK {
struct tagQvoCheckInfo;
struct tagQvoQueryAbnormalLeaveConfInfo;
}  // namespace QVOSDK
enum tagQvoAnnotationPermission : uint32_t;
enum tagQvoDevicePermission : uint32_t;
enum tagQvoEndConfMode : uint32_t;
enum tagQvoExtendConfType : uint32_t;
enum tagQvoNetConnectType : uint32_t;
struct QvoMrcDetectMrcList;
struct tagCONFCTRL_S_APP_CONF_CTRL_PARA;
struct tagCONFCTRL_S_LANGUAGE_ROOM_INFO;
struct tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM;
struct tagQvoAccountInfo;
struct tagQvoAnswerParam;
struct tagQvoBookConfInfo;
struct tagQvoBookCycleConfParam;
struct tagQvoCreateConfInfo;
struct tagQvoDataConfThreadInfo;
struct tagQvoGetConfInfoParam;
struct tagQvoJoinCascadingConfResult;
struct tagQvoModifyConfInfo;
struct tagQvoModifyCycleConfParam;
struct tagQvoQueryDocAccessUrlParam;
struct tagQvoQueryRegionControlExParam;
struct tagQvoQueryRegionControlParam;
struct tagQvoRecordQualityParam;
struct tagQvoUploadKeyLogInfo;

class IConference;

/// A move into a breakout conference or back. Kept until the old conference has been left.
struct BreakoutJoinParam {
    std::string breakoutId;  ///< "0": back to the main conference
    uint32_t isOpenCam = 0;
    uint32_t isOpenMic = 0;
    uint32_t isOpenSpk = 0;
    std::string confId;
    SecretText confPwd;
    uint32_t joinType = 0;        ///< 2 into a breakout conference, 3 back
    bool keepsMicClosed = false;  ///< the user has asked for that; a phone call does not count
};

/// What is stored about the current conference, so that the user can rejoin it after a crash.
struct PublicConfParam {
    std::string confUuid;
    std::string confId;
    std::string pid;
    SecretText confPwd;
    std::string time;  ///< milliseconds since 1970, in decimal
    std::string userUuid;
    std::string thirdUserId;
    std::string quickAnonymous;  ///< "T" or "F"
};

/// Creates, books, joins, leaves and ends conferences, and owns the current one. The API reaches the
/// conferences through this interface. Its only object is never destroyed. The folders below know it as
/// ConfOwner.
///
/// Logic thread only. Functions return 0, a code of this library, or the result of conference control. If a
/// request takes time, its outcome is reported later. Outside of a conference, a request that needs one
/// returns SDKERR_CONF_NOT_EXIST.
class IConfFactory : public ConfOwner {
public:
    virtual int Init() = 0;
    virtual void UnInit(bool isReconnect) = 0;  ///< ends the conference and its join, but not the factory

    virtual tagSDKERR CreateConf(const tagQvoCreateConfInfo* info) = 0;
    virtual tagSDKERR CreateP2PConf(const tagQvoCreateConfInfo* info) = 0;
    virtual tagSDKERR EnterConfOneKey(const tagQvoOneKeyEnterConfParamEx* param,
                                      uint32_t* reserved = nullptr) = 0;
    /// The second half of every join, when the conference's media engine is known.
    virtual tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx* param) = 0;
    virtual void SetBreakoutJoinParam(const BreakoutJoinParam* param) = 0;
    virtual tagSDKERR EnterBreakoutConfOneKey(const std::string& confId, const SecretText& confPwd,
                                              bool isReturn, bool isRejoin) = 0;
    virtual int ResetConfForRejoin() = 0;  ///< the conference keeps its handle
    virtual tagSDKERR EnterConfByConfId(const std::string& confId, const SecretText& confPwd,
                                        const tagQvoConfAdvanceSet* advanceSet) = 0;
    virtual void SetNonceConfParam(const tagQvoNonceConfInfo* info) = 0;
    virtual void HandleNonceLoginFailed(uint32_t errorCode) = 0;
    virtual tagSDKERR BookConf(const tagQvoBookConfInfo* info) = 0;
    virtual tagSDKERR BookCtdConf(const tagQvoBookConfInfo* info) = 0;
    virtual tagSDKERR ModifyConf(const tagQvoModifyConfInfo* info) = 0;
    virtual tagSDKERR AcceptConf(uint32_t confHandle, uint32_t isVideoConf, uint32_t projectionRole) = 0;
    virtual tagSDKERR RejectConf(uint32_t confHandle) = 0;
    virtual tagSDKERR EndConf(tagQvoEndConfMode endMode) = 0;
    virtual tagSDKERR PauseConf(uint32_t isPause) = 0;
    virtual tagSDKERR Handle3LWebinarPullStreamResult(uint32_t isSuccess) = 0;
    virtual tagSDKERR Handle3LWebinarAudienceHandsUp() = 0;
    virtual bool Get3LWebinar() = 0;

    /// Whether the user is busy, so that no other conference may be joined or created. Any thread.
    virtual bool IsInConfOrJoinProcess() = 0;

    virtual void notifyUploadKeyLog(const tagQvoUploadKeyLogInfo* info) = 0;

    /// An earlier conference object is freed after the running task.
    virtual IConference* SetConfObject(std::unique_ptr<IConference> conf) = 0;
    virtual IConference* GetConfObject() = 0;  ///< null outside a conference
    virtual tagSDKERR HandleModeSwith(uint32_t viewMode) = 0;
    virtual uint32_t GetLastLevitateMode() = 0;
    virtual void HandleDataConfModeSwith(bool isOpen) = 0;
    virtual tagSDKERR GetConfInfo(const tagQvoGetConfInfoParam* param) = 0;
    virtual tagSDKERR OpenSvcWatchSwitch(uint32_t isClose, uint32_t value) = 0;
    virtual void SwitchDataSendingToVideo() = 0;
    virtual tagSDKERR StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                                      const std::string& deviceUuid) = 0;
    virtual tagSDKERR StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                           const std::string& deviceUuid) = 0;
    virtual void EndPairWithPeripherals() = 0;
    virtual tagSDKERR EnableCallPairFeature() = 0;
    virtual tagSDKERR JoinPairConf(const std::string& confId) = 0;
    virtual void StartCheckConfTimerOut() = 0;
    virtual void StopCheckConfTimerOut() = 0;
    virtual void HandleDeviceHowlStatus(uint32_t status) = 0;

    // Times of history queries are milliseconds since 1970.
    virtual tagSDKERR QueryHistoryConflist(uint64_t beginTime, uint64_t endTime) = 0;
    virtual tagSDKERR QueryHistoryConfAttendee(const std::string& confUuid) = 0;
    virtual tagSDKERR QueryHistoryConfRecordFile(const std::string& confUuid) = 0;
    virtual tagSDKERR QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime) = 0;
    virtual tagSDKERR UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile) = 0;
    virtual tagSDKERR QueryLocalHistoryConfCount(const char* confId, uint32_t* count) = 0;
    virtual tagSDKERR DeleteLocalHistoryConfInfo(uint64_t olderThan) = 0;

    virtual void StartConfOperateTimer() = 0;
    virtual void StopConfOperateTimer() = 0;
    virtual void SetCpuUsage(uint32_t isDetected) = 0;
    /// From the next conference on.
    virtual void SetCpuThreshold(uint8_t above, uint8_t belowSlow, uint8_t belowQuick) = 0;
    virtual void HandleSwitchTemplateFailed() = 0;
    virtual void LogoutNonceConf() = 0;
    virtual void NotifyLeaveConf() = 0;
    virtual tagSDKERR QueryBasicConfInfo(const char* confId, const char* random) = 0;
    virtual tagSDKERR QueryNonceByType(QVOSDK::tagNonceType nonceType) = 0;
    virtual tagSDKERR BookCycleConf(const tagQvoBookCycleConfParam* param) = 0;
    virtual tagSDKERR ModifyCycleConf(const tagQvoModifyCycleConfParam* param) = 0;
    virtual tagSDKERR ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) = 0;
    virtual tagSDKERR CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) = 0;
    virtual tagSDKERR CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) = 0;
    virtual tagSDKERR SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice) = 0;
    virtual tagSDKERR SubscribeSubtitleLang(uint32_t language) = 0;
    virtual QVOSDK::tagLatestConfNoticeInfo GetLatestConfNoticeInfo() = 0;
    virtual uint32_t SetLatestConfNoticeChecked() = 0;  ///< returns 1
    virtual tagSDKERR SetExtendConfDuration(tagQvoExtendConfType type, uint32_t duration) = 0;
    virtual tagSDKERR SetAnnotationPermission(tagQvoAnnotationPermission permission,
                                              uint32_t isConfLevel) = 0;
    virtual tagSDKERR SetDevicePermission(tagQvoDevicePermission permission) = 0;
    virtual tagSDKERR SetConfFrameRate(uint32_t frameRate) = 0;
    virtual tagSDKERR SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info) = 0;
    virtual tagSDKERR HandleAccountLogout() = 0;
    virtual void InitVoteAfterSwitchRole() = 0;
    virtual void DestroyConfObject() = 0;
    virtual QVOSDK::tagJoinStatusType GetJoinStatus() = 0;
    virtual void OnLoginStatusChanged(uint32_t isSipStatus) = 0;
    virtual void SetConfCorpID(const std::string& corpId) = 0;
    virtual void SetAccountCorpID(const std::string& corpId) = 0;
    virtual void SetAccessType(uint32_t accessType) = 0;
    virtual tagSDKERR SetUserUuid(const std::string& userUuid) = 0;
    virtual uint32_t SetLocalRecordParam(uint32_t isWin7UseH264) = 0;
    virtual void SetRecordQuailty(const tagQvoRecordQualityParam& param) = 0;
    virtual void SetEnableH264Hardware(uint32_t enable) = 0;
    virtual void SetEnableMagCapture(uint32_t enable) = 0;
    virtual void SetDisableVrbk(uint32_t disableUlxVrbk, uint32_t disable360Vrbk) = 0;
    virtual void SetDisableAudioForceForwording(uint32_t disable) = 0;
    virtual void SetDisableReconnectWhenParsePacketError(uint32_t disable) = 0;
    virtual void SetNmxJoinRoomParam(uint32_t disablePortAttackDefense) = 0;
    virtual tagSDKERR StartShareAnnotation(uint32_t userId) = 0;
    virtual tagSDKERR RequestLocalRecordPermission() = 0;
    virtual tagSDKERR RequestStartCloudRecord() = 0;
    virtual tagSDKERR AnswerStartCloudRecordRequest(const tagQvoAnswerParam* answer) = 0;
    virtual tagSDKERR AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam* answer) = 0;
    virtual tagSDKERR AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* answer) = 0;
    virtual tagSDKERR QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) = 0;
    virtual tagSDKERR ClearQueryDocAccessUrlData() = 0;

    /// Called when the application goes to the background. If the user is then let in from the waiting room,
    /// the camera stays closed.
    virtual int SetWaitingJoinFlag() = 0;
    virtual int ClearWaitingJoinFlag() = 0;
    virtual bool GetWaitingJoinFlag() = 0;

    virtual void SetConfRegionName(const std::string& regionName) = 0;
    virtual void SetNetConnectType(tagQvoNetConnectType type) = 0;
    virtual void TranscodeInfoDotData() = 0;
    virtual void ReservedNoOp() = 0;
    virtual void SetMeetingConfigParams(const tagCONFCTRL_S_APP_CONF_CTRL_PARA* param) = 0;
    virtual tagSDKERR NotifyIpChanged() = 0;
    virtual tagSDKERR SetServerCodecType(uint32_t type) = 0;
    virtual uint32_t GetServerCodecType() = 0;
    virtual tagSDKERR SetServerMultiPicType(uint32_t type) = 0;
    virtual uint32_t GetServerMultiPicType() = 0;
    virtual void SetMediaAvailabilityDetectInterval(uint32_t seconds) = 0;
    virtual void SetIsOfflineJoinConf(bool isOfflineJoin) = 0;
    virtual bool GetIsOfflineJoinConf() = 0;
    virtual bool SetIsUseTempToken(bool isUseTempToken) = 0;
    virtual bool OfflineEnterConfByNonce() = 0;  ///< without the login; true when it failed at once
    virtual std::string GetSelfPid() = 0;
    virtual bool CheckConfDetailFlags() = 0;  ///< false while the conference has no management server
    virtual int QueryRegionControlInfo(const tagQvoQueryRegionControlParam* param) = 0;
    virtual int QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam* param) = 0;
    virtual int SendMsgToController(const char* message) = 0;
    virtual std::string GetKeyLogZipName() = 0;
    virtual void JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms) = 0;
    virtual void UpdateJoinConfAction(const std::string& action) = 0;
    virtual tagSDKERR StartProjection(const QVOSDK::tagStartProjectionParam* param) = 0;

    // These search for the media relay. The results go to the NMX adaptor, with the `sn` of the search.
    virtual void StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn) = 0;
    virtual int StartMrcAddressDetect(const QvoMrcDetectMrcList& list) = 0;

    // Rejoining a conference after a crash.
    virtual void SetRejoinAbnormityLeavedConf(bool isEnabled) = 0;
    virtual void SetDisableCheckAbnormalLeaveMeetingInfo(bool isDisabled) = 0;
    virtual void AutoStartRejoinAbnormityLeavedConf() = 0;
    virtual void CheckStartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) = 0;
    virtual tagSDKERR QueryAbnormalLeaveMeetingInfo(const std::string& thirdUserId,
                                                    QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) = 0;
    virtual void StartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) = 0;
    virtual int ClearPublicConfParamCache() = 0;
    virtual int QueryPublicConfParamCache(PublicConfParam* param) = 0;

    virtual void SetSelfAccountInfo(const tagQvoAccountInfo& info) = 0;
    virtual tagSDKERR EnterCascadingConf(const std::string& cascadeCode, const std::string& confId,
                                         const SecretText& confPwd,
                                         const tagQvoConfAdvanceSet* advanceSet) = 0;
    virtual int HandleEnterCascadingConfResult(const tagQvoJoinCascadingConfResult& result,
                                               uint32_t resultCode) = 0;
    virtual int ConfigDotSwitch(uint32_t enable) = 0;
    virtual void SetNmxEngineOption(uint32_t value1, uint32_t value2, uint32_t value3) = 0;
    virtual int SetMeetingSDKDotSwitch(uint32_t enable) = 0;
    virtual void SetDataDotFeq(uint32_t frequency) = 0;
    virtual uint32_t SetEnableSuperResolution(uint32_t capability) = 0;
    virtual int SetLocalTakeoverModeChange(uint32_t mode) = 0;
    virtual void HandleMicMuteSelf(uint32_t telCallStatus) = 0;
    virtual void SetNoNeedFrameCheckListConfig(const std::string& config) = 0;
    virtual void RejoinDataConf() = 0;
    virtual bool MatchUserUuid(const std::string& present, const std::string& stored) = 0;
};
