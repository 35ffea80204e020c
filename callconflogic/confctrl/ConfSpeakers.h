#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "msgcenter/MsgTable.h"
#include "qvo/capi/member_records.h"

struct ConfInfoRecord;
struct tagCONFCTRL_S_SUBTITLE;
class IConference;

/// Who speaks, and what is said. Each conference has one. Logic thread only.
class ConfSpeakers {
public:
    explicit ConfSpeakers(IConference& conf);
    void Close() { m_messages.Close(); }  ///< takes no more events
    void Clear();                         ///< the conference is joined anew, or another one

    const tagQvoSpeakerInfoList& GetSpeakerList() const { return m_speakerList; }
    /// The media engine and the server both know who speaks: the application hears it from the first.
    void TellSpeakers(int result, uint32_t param, const tagQvoSpeakerInfoList& speakers);
    bool HasToldSpeakers() const { return m_hasTold; }  ///< since the conference was joined

    /// While the computer's resources are saved no picture of the speaker comes, and the library chooses whom
    /// his window names.
    void NameSpeakerInWindow(bool isWanted) { m_isNamedInWindow = isWanted; }
    /// Whoever speaks or has spoken last; otherwise this one, or somebody else who is there.
    void ChooseForWindow(uint32_t userId, const std::string& name);

private:
    void HandleSpeakerListUpdate(const OkoMsgData& msg);
    bool IsNeedMaxSpeakerNotify();
    void HandleSubtitleMsgInd(const OkoMsgData& msg);
    bool IsSubtitleSpeakerAccepted(const tagCONFCTRL_S_SUBTITLE& subtitle, uint32_t userId);

    ConfInfoRecord& Detail() const;
    bool IsOfThisConf(const OkoMsgData& msg) const;
    static const MsgRow<ConfSpeakers> kMessages[];

    IConference& m_conf;
    tagQvoSpeakerInfoList m_speakerList{};
    std::vector<uint32_t> m_lastSpeakers;  // userIds, as the server told last
    std::vector<uint32_t> m_toldSpeakers;  // userIds, as the application was told last
    tagQvoSpeakerInfo m_lastSpeaker{};     // the main one
    bool m_hasTold = false;
    bool m_isNamedInWindow = false;
    MsgTable<ConfSpeakers> m_messages;
};
