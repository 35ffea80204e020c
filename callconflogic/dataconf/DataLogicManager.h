#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

struct DataConfInfo;
struct tagQvoAuxDataConfInfo;
struct tagQvoDataConfThreadInfo;

/// The data conference: screens, windows, cameras, whiteboards and annotation for everybody. Others reach it
/// through AuxDataConfMang, but for what concerns the data conference alone. Logic thread only.
class DataLogicManager {
public:
    static DataLogicManager& GetInstance();

    void SetLogPath(const std::string& path, uint32_t level);
    void JoinConf(const DataConfInfo& info);
    void ClearBeforeMigration();  ///< leaves it, to join another one at once
    /// Shares again in the new one.
    void SetShareTypeAfterMigration(uint32_t shareType);
    void SetConfInitSession(const tagQvoAuxDataConfInfo& session);  ///< the media engine's room

    uint32_t GetCurrentShareType();  ///< 2 a screen, 3 a whiteboard, 0 nothing
    bool IsSendSharing();
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy);
    uint32_t AssignBandWidthForData(bool isVideoConf);  ///< in kbit/s, beside the NMX engine's video
    int SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info);
    void SetMediaTransMode(uint32_t mode, uint32_t setType);  ///< see ConfSDKInterfaceImpl
    void SetHasProxy(uint32_t hasProxy);
    int EnableHookFrames(bool enable);
    void SetSharingAppHwnd(uint32_t confHandle, QvoWindowHandle shareHwnd, uint32_t action);
    int AttachIndWindow(QvoWindowHandle hwnd);
    int StartIndAnno(const tagQvoIndStartAnnoInfo* info);
    int StopIndAnno();
    int GetAnnoDynamicBackground(uint32_t* ability);
    void SetRemoteControlCapacity(uint32_t hasCapacity);
    void HeartBeat();
    void SetEnableAnnonatorDynamicBackground(bool enable);
    void SetPingWaitMode(uint32_t mode);
};
