// What the digital human says: the main speaker's speech as the servers recognise it or, if they do not, the
// main speaker's subtitles.

#include <algorithm>
#include <span>

#include "assistant/DigitalHumanMgr.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/server_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "util/Copy.h"
#include "util/DataConvert.h"
#include "util/LanguageChannels.h"
#include "util/Log.h"

using copying::TextOf;

// Recognised speech, subtitles and interpreter texts all end up here. A text that comes while the
// microphone is closed is dropped, not kept for later. An interpreter whom only the user hears is
// exempt, because that voice does not depend on the microphone. Without a running task nothing
// happens.
void DigitalHumanMgr::SetDigitalHumanText(std::string_view text) {
    if (!IsLocalSpeaker() && !DeviceManager::GetInstance().m_micDetail.IsOpen()) {
        LOG(Info) << "mic close and local speaker";
        return;
    }
    if (m_server) m_server->SetText(std::string(text));
}

// ---- Recognised speech ----

bool DigitalHumanMgr::IsSpeechRecognised(const ConfInfoRecord& conf) const {
    const uint32_t mode = conf.confStatus.speakerSpeechRecognitionMode;
    // The list is searched only while the user is bound, and a speaker matches by either of two
    // accounts.
    const bool isSpeaking =
        m_selfInterpreter.isBound && std::ranges::any_of(conf.speakerAccounts, [&](const auto& speaker) {
            return TextOf(speaker.account) == m_selfInterpreter.drivenAccount ||
                   TextOf(speaker.realNameAccount) == m_selfInterpreter.drivenAccount;
        });
    LOG(Info) << "speakerSpeechRecognitionMode: " << mode << ", bFind = " << isSpeaking;
    // Either sign is enough: mode 0 with the main speaker in the list gives true, and so does mode
    // 1 with nobody found. Subtitles and interpreter texts are then not spoken, so that the same
    // words are not said twice.
    return mode || isSpeaking;
}

void DigitalHumanMgr::HandleSpeakerSpeechContentNotify(const OkoMsgData& msg) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    const auto* speech = Payload<tagCONFCTRL_S_SPEAKER_SPEECH_LIST>(msg);
    if (!speech) {
        LOG(Error) << "params is null";
        return;
    }
    // A null list becomes an empty span whatever its count says, so the search finds nobody
    // instead of reading through null. The contents are guarded in the same way below.
    const std::span speakers(speech->speakers, speech->speakers ? speech->count : 0);
    const auto mainSpeaker = std::ranges::find_if(speakers, [&](const tagCONFCTRL_S_SPEAKER_SPEECH& speaker) {
        // The second account stands in only if the first one is empty.
        return TextOf(*speaker.account ? speaker.account : speaker.secondAccount) ==
               m_selfInterpreter.drivenAccount;
    });
    // The test for the end must stay ahead of the loop, which dereferences mainSpeaker.
    if (mainSpeaker == speakers.end() || !IsSpeechRecognised(*conf)) return;

    // If only the user hears the voice, the room's language selects the text. Otherwise it is the
    // channel that the user interprets into.
    const int32_t channel = IsLocalSpeaker() ? m_curTaskInfo.language : SpeakChannel();
    for (const tagCONFCTRL_S_SPEECH_CONTENT& content :
         std::span(mainSpeaker->contents, mainSpeaker->contents ? mainSpeaker->count : 0)) {
        if (content.channel == channel) SetDigitalHumanText(TextOf(content.text));
    }
}

// ---- Subtitles ----

void DigitalHumanMgr::SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx& subtitle) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    // Texts for this type come through HandleRecvHisTextNotify instead.
    if (IsLocalSpeaker()) {
        LOG(Info) << "is local speaker";
        return;
    }
    tagQvoMemberInfo speaker{};
    // GetMemberOrAudienceInfo has to succeed before IsFindBindedMainSpeaker runs, because it fills
    // in the speaker that is compared there.
    if (m_server && !IsSpeechRecognised(*conf) && GetMemberOrAudienceInfo(subtitle.userId, &speaker) &&
        IsFindBindedMainSpeaker(speaker)) {
        SetDigitalHumanText(TextOf(subtitle.msg));
    }
}

/// Whether the user interprets for this speaker, who speaks another language.
bool DigitalHumanMgr::IsFindBindedMainSpeaker(const tagQvoMemberInfo& speaker) const {
    constexpr int32_t kForEverybody = 1;
    const auto speakChannel = static_cast<uint32_t>(SpeakChannel());
    if (speaker.speakChannel == speakChannel) return false;
    // A speaker on the original sound has no channel of a language, so the original language
    // decides. If the user interprets into 5 and the speaker's original language is 5, there is
    // nothing to interpret.
    if (speaker.speakChannel == kOriginalSound && speaker.originalLanguage == speakChannel) return false;

    const auto hasAccount = [&](const auto& isWanted) {
        return isWanted(TextOf(speaker.accountId)) || isWanted(TextOf(speaker.realNameAccount));
    };
    if (m_selfInterpreter.type != kForEverybody) {
        return hasAccount(
            [&](std::string_view account) { return account == m_selfInterpreter.drivenAccount; });
    }
    // This type serves all speakers but those with an interpreter of their own. One of the two
    // accounts in the set is enough to leave a speaker out.
    return !hasAccount([&](std::string_view account) { return m_privateInterpreters.contains(account); });
}

// ---- Texts of an interpreter whom only the user hears. They are the user's subtitles as well ----

void DigitalHumanMgr::HandleRecvHisTextNotify(const OkoMsgData& msg) {
    constexpr int32_t kFinal = 2;
    const auto* text = Payload<tagCONFCTRL_S_HIS_TEXT_INFO>(msg);
    if (!text) {
        LOG(Error) << "pstConfCtrlHisTextInfo is null";
        return;
    }
    if (!IsLocalSpeaker()) {
        LOG(Info) << "not local speaker";
        return;
    }
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    bool isDriven = false;
    // Texts that are not final are reported below but neither shown nor spoken. With room language
    // 2, a first text in 2 is passed on and a second text in 1 is not.
    if (text->textType == kFinal) {
        if (m_curTaskInfo.language == text->firstLanguage)
            isDriven = SetHisText(*conf, TextOf(text->firstText));
        if (m_curTaskInfo.language == text->secondLanguage) SetHisText(*conf, TextOf(text->secondText));
    }

    tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM report{};
    CopyText(report.drivenAccount, m_selfInterpreter.drivenAccount);
    CopyText(report.text, text->secondText);
    report.language = text->secondLanguage;
    report.isFinalText = text->textType == kFinal;
    report.isDriven = isDriven;
    oko_confctrl_report_local_subtitle(conf->confHandle, report);
}

/// Shows the text as a subtitle. The digital human also says it, unless the servers recognise the main
/// speaker's speech. Returns whether the digital human says it.
bool DigitalHumanMgr::SetHisText(const ConfInfoRecord& conf, std::string_view text) {
    tagQvoSubtitleInfo subtitle{};
    CopyText(subtitle.name, m_selfInterpreter.drivenAccount);
    CopyText(subtitle.msg, text);
    subtitle.isFinal = 1;
    subtitle.language = DataConvert::ConvertSubtitleLanguage(static_cast<uint32_t>(m_curTaskInfo.language));
    tagQvoSubtitleInfoEx final{};
    COPY_FIELDS(final, subtitle, name, msg, isFinal, language);
    // The number grows before use, so the first text gets "1" and later ones differ from it.
    CopyText(final.sequence, std::to_string(++m_hisTextSeq));
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SUBTITLE_MSG_IND>(0, 0, &subtitle);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND>(0, 0, &final);

    // The subtitle has gone out by now, so it appears even when no task runs or the speech is
    // recognised.
    if (!m_server || IsSpeechRecognised(conf)) return false;
    SetDigitalHumanText(text);
    return true;
}
