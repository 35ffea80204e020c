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
    std::string filesInHistory;  // as last told to the history

    QVOSDK::tagRecordLayoutInfo layout{};
    std::vector<QVOSDK::tagRecordWndInfo> windows;
    /// The participant whose shared content is recorded if several share.
    uint32_t needRecordUserId = 0;
    bool isRecordData = false;  ///< shared content is expected

    /// Sends a usage event, and adds what all events about recordings contain.
    void Report(UtLocalRecord record) const;
};

/// A recording while it runs. Tells the recording what the conference looks like, and checks whether sound
/// and pictures arrive and the disk has room. Logic thread only.
class RunningRecord {
public:
    RunningRecord(const RecordConf& conf, const std::string& recordPath, RecordSession::Params params,
                  RecordSession::EventHandler onEvent);

    RecordSession& GetSession() { return *m_session; }
    const std::string& GetFolder() const { return m_folder; }

    /// To be called when the layout has changed. Other changes are noticed within a tenth of a second.
    void RefreshScene();
    void UpdateLayoutFromMembers() const;
    void SetIsRecordData(bool isRecordData);
    void ExpectSound();  ///< sound is expected from now on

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
    uint32_t m_recordedSharer = 0;  // 0 while no shared content is recorded
    uint32_t m_preAudioRecvCount = 0;
    bool m_wasJoining = false;  // at the last check
    uint32_t m_dataFrameRecvPreCount = 0;
    uint32_t m_preVideoRecordCount = 0;

    LogicTimer m_sceneTimer;
    LogicTimer m_checkDiskTimer;
    LogicTimer m_audioFrameCountTimer;
    LogicTimer m_dataFrameCountTimer;
    LogicTimer m_mainFrameCountTimer;
};
