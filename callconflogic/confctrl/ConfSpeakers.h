#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "msgcenter/MsgTable.h"
#include "qvo/capi/member_records.h"

struct ConfInfoRecord;
struct tagCONFCTRL_S_SUBTITLE;
class IConference;

/// The speakers of a conference, and the subtitles of what they say. Logic thread only.
class ConfSpeakers {
public:
    explicit ConfSpeakers(IConference& conf);
    void Close() { m_messages.Close(); }  ///< handles no more events
    void Clear();                         ///< the conference is joined anew, or another one is joined

    const tagQvoSpeakerInfoList& GetSpeakerList() const { return m_speakerList; }
    /// Reports the speakers to the application. Both the media engine and the server call this, and the first
    /// to tell a change is reported.
    void TellSpeakers(int result, uint32_t param, const tagQvoSpeakerInfoList& speakers);
    bool HasToldSpeakers() const { return m_hasTold; }  ///< since the conference was joined

    /// While the computer saves resources there is no picture of the speaker. Then the library chooses the
    /// participant whom the application's window names.
    void NameSpeakerInWindow(bool isWanted) { m_isNamedInWindow = isWanted; }
    /// Chooses the last speaker if still present, else `userId`. If that participant is already shown,
    /// chooses the first other participant.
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
    tagQvoSpeakerInfo m_lastSpeaker{};     // the last main speaker
    bool m_hasTold = false;
    bool m_isNamedInWindow = false;
    MsgTable<ConfSpeakers> m_messages;
};
