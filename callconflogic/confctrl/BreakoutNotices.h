#pragma once

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

class IConference;

/// Handles what the servers tell of breakout conferences: stores it in BreakoutConfs and reports it to the
/// application. Each conference has one object. Logic thread only.
class BreakoutNotices {
public:
    explicit BreakoutNotices(IConference& conf);
    void Close();  ///< handles no more events

    void Clear();  ///< the conference is joined anew
    /// Whether the servers have sent the settings of breakout conferences.
    bool HasSetting() const { return m_hasSetting; }

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void HandleBreakoutConfSettingInfoUpdate(const OkoMsgData& msg);
    void HandleAllBreakoutConfAttendeesUpdate(const OkoMsgData& msg);
    void HandleDynamicBreakoutConfSubconfUpdate(const OkoMsgData& msg);
    void HandleDynamicBreakoutConfAttendeesUpdate(const OkoMsgData& msg);
    void ReportParticipants();
    static const MsgRow<BreakoutNotices> kMessages[];

    IConference& m_conf;
    bool m_hasSetting = false;
    bool m_isListToReport = false;
    bool m_isPresentListToReport = false;
    LogicTimer m_participantsTimer;
    MsgTable<BreakoutNotices> m_messages;
};
