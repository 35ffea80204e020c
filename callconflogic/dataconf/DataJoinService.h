#pragma once

#include <atomic>
#include <cstdint>
#include <source_location>
#include <string>
#include <vector>

#include "dataconf/DataConfInfo.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/events.h"
#include "qvo/capi/data_records.h"

struct tagQvoAuxDataConfInfo;
class DataLogicManager;

/// Joins and leaves the data conference, in these steps: the library is initialised (anew, if it was), a
/// server is chosen, the conference is made and joined, its components are loaded. Keeps the settings until a
/// conference is there to take them. Logic thread only, but for HasConfHandle.
class DataJoinService {
public:
    explicit DataJoinService(DataLogicManager& front);

    void JoinConf(DataConfInfo info);
    void HandleJoinDataResult(const OkoMsgData& msg);
    void LeaveAndReleaseDataConf();
    void ResetMembers();
    void StopInitDataTimer() { m_initTimer.Stop(); }

    uint32_t GetConfHandle() const { return m_confHandle; }
    bool HasConfHandle() const { return m_confHandle != 0; }
    uint32_t GetConfServerType() const { return m_joinParams.confServerType; }
    const DataConfInfo& GetJoinParams() const { return m_joinParams; }

    // ---- Settings: DataJoinSettings.cpp ----
    void SetLogPath(const std::string& path, uint32_t level);
    void SetConfInitSession(const tagQvoAuxDataConfInfo& session) const;
    void StartCastShare(const tagQvoCastShareConfig& config) const;
    int SetConfFrameRate(uint32_t frameRate) const;
    void SetSharePreview(uint32_t preview) const;
    void SetMediaTransMode(uint32_t mode, uint32_t setType);
    void SetHasProxy(uint32_t hasProxy);
    void SetPingWaitMode(uint32_t mode);
    void SetDataConfThreadInfo(const tagQvoDataConfThreadInfo& info);
    void SetShowAnnotatorName(uint32_t isShow);
    uint32_t IsShowAnnotatorName() const;
    void SetEnableAnnonatorDynamicBackground(bool enable) const;
    void SetRemoteControlCapacity(uint32_t hasCapacity);
    void EnableHookFrames(bool enable);
    void EnableRecordCallback(bool enable);
    void HandleDataTrackMsg(const OkoMsgData& msg) const;

private:
    /// Logs in the caller's name when not.
    bool IsConfCreated(std::source_location where = std::source_location::current()) const;
    void InitDataConf();
    void ContinueJoin();
    void Reinitialise();
    void JoinMultiMediaConf();
    void HandleJoined();
    void HandleConferenceRejoin(const OkoMsgData& msg);
    static const MsgRow<DataJoinService> kMessages[];

    // ---- The server: DataJoinAddress.cpp ----
    enum class Source { None, Sbc, MediaServer };
    void JoinConfBySBC();
    void StartPingMS();
    void Ping(const std::vector<std::string>& addresses, Source source);
    void HandlePingCallback(const OkoMsgData& msg);
    void DealPingSbcCallback(uint32_t type, const std::string& address);
    void DealPingMsCallback(uint32_t type, const std::string& address);
    void UseAddress(const std::string& address, Source source);
    void UpdateSBCAddr();
    void getConfInfoAddr(DataConfNewInfo& conf) const;
    bool IsCascadeIdsEmpty() const;

    // ---- The library's conference: DataJoinConference.cpp ----
    bool NewMultMediaConf(DataConfDataCallback callback);
    uint32_t ConfMediaTransMode() const;
    std::string getConfInfoUserInfo() const;

    DataLogicManager& m_front;
    DataConfInfo m_joinParams;
    std::atomic<uint32_t> m_confHandle = 0;
    uint32_t m_rejoinCount = 0;
    LogicTimer m_initTimer;

    uint32_t m_pingId = 0;  // of the last request: older ones do not count
    Source m_pingSource = Source::None;
    LogicTimer m_pingTimer;
    std::string m_bestAddr;
    Source m_addrSource = Source::None;

    // Settings until the next join
    bool m_bScreenShareExOption = false;
    bool m_bHookFrames = false;

    // Settings for good
    uint8_t m_logLevel = 2;
    bool m_bRemoteControlCapacity = false;
    bool m_bEnableRecordCallback = false;
    uint32_t m_mediaTransMode = 0;
    uint32_t m_bHasProxy = 0;
    uint32_t m_bPingWaitMode = 0;
    uint32_t m_threadNum = 0;
    int32_t m_customThreadType = 0;

    MsgTable<DataJoinService> m_messages;
};
