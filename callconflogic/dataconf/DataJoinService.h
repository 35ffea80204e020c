#pragma once

#include <cstdint>
#include <source_location>
#include <string>
#include <vector>

#include "dataconf/DataStay.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/events.h"
#include "qvo/capi/data_records.h"

class DataConference;

/// Joins and leaves one data conference, in these steps: the library is initialised, a server is chosen, the
/// conference is made and joined, its components are loaded. Logic thread only.
class DataJoinService {
public:
    explicit DataJoinService(DataConference& conf);

    /// `isPauseDue`: the library has just ended, and needs a pause before it starts again.
    void Begin(bool isPauseDue);
    /// Has no effect until the library's conference exists and the media engine's room is known.
    void InitSession() const;
    void HandleJoinDataResult(const OkoMsgData& msg);
    void HandleReady();  ///< shares can begin
    void HandleLost();   ///< the conference was lost before shares could begin
    void Leave();
    bool HasBegun() const { return m_hasBegun; }

    // ---- Settings: DataJoinSettings.cpp ----
    void SetLogPath(const std::string& path, uint32_t level);
    void StartCastShare(const tagQvoCastShareConfig& config) const;
    int SetConfFrameRate(uint32_t frameRate) const;
    void SetSharePreview(uint32_t preview) const;
    void SetMediaTransMode(uint32_t mode, uint32_t setType);
    void SetHasProxy(uint32_t hasProxy);
    void SetPingWaitMode(uint32_t mode);
    void SetDataConfThreadInfo(const tagQvoDataConfThreadInfo& info);
    void SetEnableAnnonatorDynamicBackground(bool enable) const;
    void SetRemoteControlCapacity(uint32_t hasCapacity);
    void EnableHookFrames(bool enable);
    void EnableRecordCallback(bool enable);
    void FollowScreenShotBan();  ///< applies the host's current setting for screenshots
    void HandleDataTrackMsg(const OkoMsgData& msg) const;

private:
    /// Whether the library's conference exists. If not, this is logged with the caller's name.
    bool IsConfCreated(std::source_location where = std::source_location::current()) const;
    DataConfInfo& Info() const;
    void InitDataConf();
    void ContinueJoin();
    void JoinMultiMediaConf();
    void HandleJoined();
    void HandleJoinFailed(uint32_t result);
    static const MsgRow<DataJoinService> kMessages[];

    // ---- The server: DataJoinAddress.cpp ----
    using Source = DataStay::Source;
    void JoinConfBySBC();
    void StartPingMS();
    void Ping(const std::vector<std::string>& addresses, Source source);
    void HandlePingCallback(const OkoMsgData& msg);
    void DealPingSbcCallback(uint32_t type, const std::string& address);
    void DealPingMsCallback(uint32_t type, const std::string& address);
    void UseAddress(const std::string& address, Source source);
    bool ChooseNextServer();
    void getConfInfoAddr(DataConfNewInfo& conf) const;
    bool IsCascadeIdsEmpty() const;

    // ---- The library's conference: DataJoinConference.cpp ----
    bool NewMultMediaConf(DataConfDataCallback callback);
    DataConfNewInfo DescribeConf() const;
    uint32_t ConfMediaTransMode() const;
    std::string getConfInfoUserInfo() const;

    DataConference& m_conf;
    bool m_hasBegun = false;
    bool m_isJoined = false;
    LogicTimer m_initTimer;
    LogicTimer m_joinTimer;  // limits the time until shares can begin
    Again m_recordAgain;     // retries, so that a recording has the shares
    Again m_banAgain;        // retries, so that the user cannot take forbidden screenshots

    uint32_t m_pingId = 0;  // the last request; answers to earlier ones are ignored
    Source m_pingSource = Source::None;
    LogicTimer m_pingTimer;  // until the next request

    MsgTable<DataJoinService> m_messages;
};
