#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "confctrl/record/RecordFolder.h"
#include "confctrl/record/RecordSession.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/sdk/recording.h"

/// What the recorder knows of the conference.
struct RecordConf {
    uint32_t confServiceType = 0;
    uint32_t confHandle = 0;
    uint32_t selfUserId = 0;
    RecordFolder folder;
    std::vector<std::string> recordFileList;
    std::string filesInHistory;  // as they were named there last

    QVOSDK::tagRecordLayoutInfo layout{};
    std::vector<QVOSDK::tagRecordWndInfo> windows;
    uint32_t needRecordUserId = 0;  ///< whose shared content is recorded when several share
    bool isRecordData = false;      ///< shared content is expected

    /// Sends a usage event, with what all events about recordings tell.
    void Report(UtLocalRecord record) const;
};

/// A recording while it runs: tells it what the conference looks like, and watches whether everything arrives
/// and the disk has room. Logic thread only.
class RunningRecord {
public:
    RunningRecord(const RecordConf& conf, const std::string& recordPath, RecordSession::Params params,
                  RecordSession::EventHandler onEvent);

    RecordSession& GetSession() { return *m_session; }
    const std::string& GetFolder() const { return m_folder; }

    /// To be called when the layout has changed; the rest it notices by itself.
    void RefreshScene();
    void UpdateLayoutFromMembers() const;
    void SetIsRecordData(bool isRecordData);
    void ExpectSound();  ///< from now on

private:
    void HandleCheckDiskSpace();
    void HandleAudioFrameRecvCount();
    void HandleDataFrameTimeout();
    void HandleMainFrameTimeout();
    void ReportMissing(const char* reason) const;

    const RecordConf& m_conf;
    const std::string m_recordPath;
    const std::string m_folder;
    const std::shared_ptr<IRecordTypePolicy> m_typePolicy;
    const std::shared_ptr<RecordSession> m_session;

    uint32_t m_checkDiskCount = 0;
    uint32_t m_recordedSharer = 0;  // 0 while nothing shared is recorded
    uint32_t m_preAudioRecvCount = 0;
    bool m_wasJoining = false;  // at the last look
    uint32_t m_dataFrameRecvPreCount = 0;
    uint32_t m_preVideoRecordCount = 0;

    LogicTimer m_sceneTimer;
    LogicTimer m_checkDiskTimer;
    LogicTimer m_audioFrameCountTimer;
    LogicTimer m_dataFrameCountTimer;
    LogicTimer m_mainFrameCountTimer;
};
