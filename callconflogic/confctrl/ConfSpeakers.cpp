/*
 * Turns the server's speaker lists and subtitle events into reports for the application. A speaker
 * list replaces m_speakerList, is compared with the server's previous one, and then goes to
 * TellSpeakers, which outside callers use too and which compares again with what was told last.
 * TellSpeakers also remembers the main speaker, from whom ChooseForWindow picks a participant.
 * Subtitles depend on the same m_speakerList: its first entry decides whose subtitles may take
 * over.
 */
#include "confctrl/ConfSpeakers.h"

#include <algorithm>
#include <span>
#include <utility>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/IConference.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/MemberRecords.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/DataConvert.h"
#include "util/Log.h"

const MsgRow<ConfSpeakers> ConfSpeakers::kMessages[] = {
    {CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND, &ConfSpeakers::HandleSpeakerListUpdate},
    {CONFCTRL_E_EVT_REALTIME_SUBTITLE_IND, &ConfSpeakers::HandleSubtitleMsgInd},
};

ConfSpeakers::ConfSpeakers(IConference& conf)
    : m_conf(conf), m_messages(*this, kMessages, CK_MSG_MODULE_OKO, &ConfSpeakers::IsOfThisConf) {}

void ConfSpeakers::Clear() {
    m_speakerList = {};
    m_lastSpeakers.clear();
    // The list is emptied first because it is also the empty list told here. TellSpeakers sets
    // m_hasTold, so the flag can only be reset after this call.
    if (!m_toldSpeakers.empty()) TellSpeakers(0, 0, m_speakerList);
    m_hasTold = false;
}

bool ConfSpeakers::IsOfThisConf(const OkoMsgData& msg) const {
    return m_conf.IsAboutThisConf(msg);
}

ConfInfoRecord& ConfSpeakers::Detail() const {
    return m_conf.GetConfDetail();
}

void ConfSpeakers::HandleSpeakerListUpdate(const OkoMsgData& msg) {
    if (Detail().m_isEnterWaitingRoom) {
        LOG(Error) << "isEnterWaitingRoom,return";
        return;
    }
    const auto* reported = Payload<tagCONFCTRL_S_SPEAKER_LIST>(msg);
    if (!reported) {
        LOG(Error) << "speaker list is missing";
        return;
    }
    m_speakerList = ToLocal(*reported);
    for (uint32_t i = 0; i < m_speakerList.speakerSize; ++i) {
        tagQvoSpeakerInfo& speaker = m_speakerList.speakers[i];
        tagQvoMemberInfo member{};
        if (!GetMemberOrAudienceInfo(speaker.userId, &member)) LOG(Error) << "not found this member";
        COPY_FIELDS(speaker, member, name, aliasCN, aliasEN);
    }
    // Only userIds count in this comparison. A list with the same userIds in the same order stops
    // here, even if a name has changed.
    if (!IsNeedMaxSpeakerNotify()) return;

    // A participant who is in no list yet has no name, and is left out.
    tagQvoSpeakerInfoList named = m_speakerList;
    const std::span speakers(named.speakers, named.speakerSize);
    // The entries to keep move to the front and the size shrinks by the rest: userIds {5, 0, 7}
    // become {5, 7} with size 2. This happens in a copy, so m_speakerList keeps the entry with 0.
    named.speakerSize -= std::ranges::remove(speakers, 0u, &tagQvoSpeakerInfo::userId).size();
    TellSpeakers(static_cast<int>(msg.param1), msg.param2, named);
}

static std::vector<uint32_t> UserIdsOf(const tagQvoSpeakerInfoList& list) {
    std::vector<uint32_t> userIds;
    for (uint32_t i = 0; i < list.speakerSize; ++i) userIds.push_back(list.speakers[i].userId);
    return userIds;
}

void ConfSpeakers::TellSpeakers(int result, uint32_t param, const tagQvoSpeakerInfoList& speakers) {
    m_hasTold = true;
    std::vector<uint32_t> userIds = UserIdsOf(speakers);
    const bool isChanged = userIds != m_toldSpeakers;
    // The notices to the UI go out only on a change of userIds or their order, while
    // OnSpeakerListChanged below runs on every call.
    if (isChanged) {
        m_toldSpeakers = std::move(userIds);
        if (m_toldSpeakers.empty()) {
            const tagQvoRefreshWindowCell refreshed{1, {}};
            MsgCenter::NotifyUI<UIMSG_NOTIFY_REFRESH_WINDOW_CELL>(0, 0, &refreshed);
        }
        MsgCenter::NotifyUI<UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY>(result, param, &speakers);
    }
    CallbackToQvosdkHelper::OnSpeakerListChanged(speakers);
    const tagQvoSpeakerInfo speaker = speakers.speakerSize ? speakers.speakers[0] : tagQvoSpeakerInfo{};
    // An empty list leaves m_lastSpeaker as it was. This must come before ChooseForWindow, which
    // reads it.
    if (speaker.userId != 0) m_lastSpeaker = speaker;
    if (isChanged && m_isNamedInWindow && IsSavingMode()) {
        ChooseForWindow(speaker.userId, speaker.name);
    }
}

void ConfSpeakers::ChooseForWindow(uint32_t userId, const std::string& name) {
    const uint32_t shown = CallbackToQvosdkHelper::GetRemoteBigVideoUserId();
    if (shown == userId) return;
    tagQvoMemberInfo speaker{};
    const bool isLastSpeakerPresent =
        GetMemberOrAudienceInfo(m_lastSpeaker.userId, &speaker) && speaker.state == 0;
    std::pair<uint32_t, std::string> chosen{userId, name};
    if (isLastSpeakerPresent) chosen = {m_lastSpeaker.userId, m_lastSpeaker.name};
    // Suppose 5 spoke last, is still present and is already shown, and the list becomes empty.
    // Then userId is 0, chosen is 5 and equals shown, so the first other participant with state 0
    // is taken. If there is none, chosen stays 0 and nothing is reported.
    if (chosen.first == shown) {
        chosen = {};
        for (const tagQvoMemberInfo* member : MemberLists::Get().all.InOrderA()) {
            if (member->isSelf || member->state != 0) continue;
            chosen = {member->userId, member->name};
            break;
        }
    }
    if (chosen.first != 0) CallbackToQvosdkHelper::OnMajorVideoUserNamed(chosen.first, chosen.second);
}

/// Whether the speakers, or their order, differ from the server's last list.
bool ConfSpeakers::IsNeedMaxSpeakerNotify() {
    std::vector<uint32_t> speakers = UserIdsOf(m_speakerList);
    if (speakers == m_lastSpeakers) return false;
    LOG_FREQUENT(Info) << "NeedMaxSpeakerNotify: pre != now";
    // The check also stores the list, so a second call with the same list returns false.
    m_lastSpeakers = std::move(speakers);
    return true;
}

// ---- Subtitles ----

void ConfSpeakers::HandleSubtitleMsgInd(const OkoMsgData& msg) {
    const auto* subtitle = Payload<tagCONFCTRL_S_SUBTITLE>(msg);
    if (!subtitle) {
        LOG(Error) << "subtitle is nullptr";
        return;
    }
    if (IsAudienceInPause()) return;
    tagQvoSubtitleInfo info = ToLocal(*subtitle);
    tagQvoMemberInfo speaker{};
    if (GetMemberOrAudienceInfo(info.userId, &speaker)) {
        // A name that came with the subtitle wins over the one in the member record.
        if (!subtitle->hasName) COPY_FIELDS(info, speaker, name);
        COPY_FIELDS(info, speaker, aliasCN, aliasEN);
    } else {
        LOG(Error) << "not found this member";
    }
    COPY_FIELDS(info, *subtitle, text, msg, isFinal);
    info.language = DataConvert::ConvertSubtitleLanguage(subtitle->language);

    // This call may change the stored subtitle speaker, so it is made once per subtitle. A refusal
    // stops only this notice; a final subtitle still goes on to the steps below.
    if (IsSubtitleSpeakerAccepted(*subtitle, info.userId)) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_SUBTITLE_MSG_IND>(0, 0, &info);
    } else {
        LOG(Info) << "subtitle userid is not in speaklist, so ignore it";
    }
    if (!subtitle->isFinal) return;
    tagQvoSubtitleInfoEx final{};
    COPY_FIELDS(final, info, userId, text, msg, name, aliasCN, aliasEN, values1, values2, extraValue,
                extraTexts, hasExtra, isFinal, language);
    CopyText(final.sequence, subtitle->sequence);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND>(0, 0, &final);
    LOG(Info) << "subtitleInfoEx.msg length: " << strlen(final.msg);
    DigitalHumanMgr::GetInstance().SetFinalSubtitleMsg(final);
}

/// The subtitles of one speaker are shown until those of the main speaker begin.
bool ConfSpeakers::IsSubtitleSpeakerAccepted(const tagCONFCTRL_S_SUBTITLE& subtitle, uint32_t userId) {
    // A reference, so the assignment at the end updates the conference record.
    std::string& shown = Detail().subtitleSpeakerPid;
    const std::string_view speaker = copying::TextOf(subtitle.participantId);
    if (shown == speaker) return true;
    // With 7 as the first speaker, a subtitle of 9 is refused unless noSpeakerCheck is set or 9 is
    // already the one shown, while one of 7 takes over. With an empty list, whoever comes takes
    // over.
    const bool hasOtherMainSpeaker =
        m_speakerList.speakerSize != 0 && m_speakerList.speakers[0].userId != userId;
    if (hasOtherMainSpeaker && !subtitle.noSpeakerCheck) return false;
    shown = speaker;
    return true;
}
