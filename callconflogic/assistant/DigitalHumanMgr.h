#pragma once

#include <set>
#include <source_location>
#include <string>
#include <vector>

#include "assistant/DigitalHumanTTS.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/member_records.h"

struct ConfInfoRecord;

/// Lets a digital human speak for an interpreter: in the language that the user interprets into, it says what
/// the user's main speaker says. Finds the room for that, and the texts. Logic thread only.
class DigitalHumanMgr {
public:
    static DigitalHumanMgr& GetInstance();

    void EndTask();  ///< the user no longer interprets
    void LeaveConf();
    /// Called when the user begins to interpret or changes the language, and when the conference begins or
    /// stops using digital humans.
    void HandleInterpreterBindAvaTrixRoom();
    void HandleMicOrSpkMuteChanged();
    /// Takes the subtitle of what a participant has said.
    void SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx& subtitle);

    // The sound that the conference plays, and that of the user's microphone. Called on the media engine's
    // threads.
    static void PlaybackAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame);
    static void RecordAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame);

private:
    /// The user as an interpreter. If `isBound`, a digital human may speak for the user.
    struct SelfInterpreterInfo {
        bool isBound = false;
        std::string drivenAccount;  ///< of the user's main speaker
        std::string aiDigitalInfo;  ///< which digital human
        int32_t type = 0;
    };

    bool IsOfThisConf(const OkoMsgData& msg) const;
    /// The current conference, or null. Null is logged with the caller's place in the code.
    static const ConfInfoRecord* CurrentConf(std::source_location where = std::source_location::current());
    static int32_t SpeakChannel();
    bool IsLocalSpeaker() const { return m_selfInterpreter.type == kLocalSpeaker; }
    DigitalHumanVoice::Place VoicePlace() const {
        return IsLocalSpeaker() ? DigitalHumanVoice::LOUDSPEAKER : DigitalHumanVoice::MICROPHONE;
    }

    // ---- Interpreters and rooms ----
    void HandleAvaTrixRoomInfoNotify(const OkoMsgData& msg);
    void HandleInterpreterGroupNotify(const OkoMsgData& msg);
    using Group = std::vector<tagCONFCTRL_S_INTERPRETER_INFO>;
    void SearchGroups(std::string_view selfAccount);
    void BindSelfInterpreterInfo(const Group& group, std::string_view selfAccount);
    void AddPrivateInterpreterToSet(const Group& group);
    const DigitalHumanTaskInfo* FindAvaTrixRoomInfo() const;

    // ---- The task ----
    DigitalHumanServer* GenerateAvaTrixServerObj(int32_t driveType);
    void DigitalHumanStartTask(const ConfInfoRecord& conf);
    void StopTask();
    void HandleNoService();
    void CloseMicOfVoice();
    void EndServerTask();
    void HandleResetZavoDriveNotify(const OkoMsgData&);
    void HandleModifyZavoInfoNotify(const OkoMsgData& msg);

    // ---- What the digital human says ----
    /// Whether the servers send what the main speaker says. Then the digital human says nothing else.
    bool IsSpeechRecognised(const ConfInfoRecord& conf) const;
    void HandleSpeakerSpeechContentNotify(const OkoMsgData& msg);
    bool IsFindBindedMainSpeaker(const tagQvoMemberInfo& speaker) const;
    void HandleRecvHisTextNotify(const OkoMsgData& msg);
    bool SetHisText(const ConfInfoRecord& conf, std::string_view text);
    void SetDigitalHumanText(std::string_view text);

    std::vector<Group> m_groups;  // those with digital humans
    bool m_areGroupsNew = false;  // not searched yet, because the user's account is not known
    SelfInterpreterInfo m_selfInterpreter;
    DigitalHumanTaskInfo m_curTaskInfo;  // the room in use
    DigitalHumanTTS m_tts{[this] { HandleNoService(); }};
    DigitalHumanServer* m_server = nullptr;  // the running task, if any
    // Speakers who have an interpreter of their own.
    std::set<std::string, std::less<>> m_privateInterpreters;
    std::vector<DigitalHumanTaskInfo> m_avaTrixRoomInfos;
    uint32_t m_hisTextSeq = 0;

    static constexpr MsgRow<DigitalHumanMgr> kMessages[] = {
        {CONFCTRL_E_EVT_AVA_TRIX_ROOMINFO_LIST, &DigitalHumanMgr::HandleAvaTrixRoomInfoNotify},
        {CONFCTRL_E_EVT_INTERPRETER_GROUP_NOTIFY, &DigitalHumanMgr::HandleInterpreterGroupNotify},
        {CONFCTRL_E_EVT_SPEAKER_SPEECH_CONTENT_RESULT, &DigitalHumanMgr::HandleSpeakerSpeechContentNotify},
        {CONFCTRL_E_EVT_RECV_HIS_TEXT_NOTIFY, &DigitalHumanMgr::HandleRecvHisTextNotify},
        {CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY, &DigitalHumanMgr::HandleResetZavoDriveNotify},
        {CONFCTRL_E_EVT_MODIFY_ZAVO_INFO_NOTIFY, &DigitalHumanMgr::HandleModifyZavoInfoNotify}};
    MsgTable<DigitalHumanMgr> m_messages{*this, kMessages, CK_MSG_MODULE_OKO, &DigitalHumanMgr::IsOfThisConf};
};
