#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "conffactory/ShareRecords.h"
#include "qvo/result_codes.h"
#include "qvo/types.h"

namespace QVOSDK {
struct tagGeneralWatchItemParam;
}
namespace sorvik::nmx {
struct SRTCAuxSdpParam;
}
struct OkoMsgData;
struct tagCONFCTRL_S_DATACONF_PARAMS;
struct tagOkoShareCamera;
struct tagQvoAuxDataConfInfo;
struct tagQvoSignatureInfo;
class IConference;

/// The door to sharing, whiteboard, annotation and remote control, whether they run over the data conference
/// or over the engine's auxiliary stream. Logic thread only, but for IsInSharing.
class AuxDataConfMang {
public:
    static AuxDataConfMang& GetInstance();

    bool IsAuxShareMode();  ///< over the auxiliary stream

    // ---- The conference begins, changes its network and ends ----
    void HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle);
    /// Asks the server for the data conference's parameters. They come as an event, for OnBigParamNotify.
    tagSDKERR GetDataConfParam(uint32_t confHandle);
    void OnBigParamNotify(const OkoMsgData& msg, IConference* conf);
    void JoinDataConfSuccess(const sorvik::nmx::SRTCAuxSdpParam& auxSdp);
    void SetConfInfo(const tagQvoAuxDataConfInfo& info);
    void ReJoinDataConf(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params);
    void SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS* params, uint32_t mode);
    void LeaveConfByReconnect(uint32_t isLeaveConf);
    void LeaveConfProc();
    void CheckSwitchRoleState(bool isToAudience);
    void UpdateForbiddenScreenShot(bool isForbidden);

    // ---- Sharing ----
    tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                    uint32_t shareStrategy, uint32_t isRestart);
    tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy);
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy, uint32_t isRestart);
    void StopShare();
    void StopWhiteBoard();
    tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared);  ///< fills in the shared camera
    tagSDKERR SetConfFrameRate(uint32_t frameRate);
    tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean);
    void EnableRecordCallback();
    uint32_t GetRecordCallbackState();

    bool IsInSharing();  ///< any thread
    bool IsInSendShare();
    bool IsInSendScreenShare();
    bool IsInWbSharing();
    bool IsInSharingCamera();
    bool IsInRecvSharing(uint32_t userId);

    // ---- What others share ----
    /// Sorts what the application wants to see into remote videos and shares.
    void HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& shares);
    void HandleDataRecvReady(uint32_t value1, uint32_t value2);
    void NotifyUiRecvDataShareInfo();
    void GetWbNotifyInfo();        ///< reports the whiteboard again
    uint32_t GetWbShareOwnerId();  ///< 0 while nobody shares one

    // ---- Annotation ----
    tagSDKERR ViewerStartAnno(uint32_t userId);
    void StartShareAnnotation(uint32_t userId);
    void NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t param);
    void SetShareSessionId(const std::string& participantId);  ///< who has asked to annotate
    bool IsUserInAnnotation(uint32_t userId);
    bool IsAnnoStatus(uint32_t userId);

    // ---- Events of the auxiliary stream ----
    void HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& started,
                                     const std::vector<AuxNotifyRecord>& stopped, uint32_t isAll);
    void StartScreenShareNotify(tagSDKERR result);
    void OnShareAudioResult(bool isSharing, int32_t result);
    void HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>& started,
                                      const std::vector<AuxAnnoInfo>& stopped);
    void OnIndependentAnnoResult(uint32_t status, const AuxAnnoInfo& info);
    void HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& board);
    void RemoteCtrlNotify(const RemoteControlRecord& record, const std::string& rtcUserId);
    void RemoteCtrlResult(const RemoteControlRecord& record);
};

/// Runs a function of the NMX engine's auxiliary stream, by its number.
uint32_t CallAuxNativeSdkFunc(uint32_t id, uint64_t param1 = 0, uint64_t param2 = 0, uint64_t param3 = 0,
                              uint64_t param4 = 0, uint64_t param5 = 0, uint64_t param6 = 0);
