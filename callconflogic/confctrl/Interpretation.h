#pragma once

#include <cstdint>
#include <list>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/interpret.h"
#include "util/MediaRecords.h"

struct tagCONFCTRL_S_LANGUAGE_ROOM_INFO;
struct tagCONFCTRL_S_RTC_JOIN_INFO;

constexpr uint32_t kNoLanguageChannel = 4;  ///< in the result of a choice: he hears what he heard before

/// Simultaneous interpretation: each language has a media room beside the conference's. Somebody who listens
/// is in one; an interpreter hears one, speaks into another and keeps a third joined, to change over to
/// without a gap. Logic thread only.
class Interpretation {
public:
    Interpretation();
    static Interpretation& Current();  ///< that of the user's stay. There is one once there is a ConfOwner
    void Close() {                     ///< observes nothing from now on
        m_messages.Close();
        m_joinTimer.Stop();
        m_rolesAgain.Stop();
        m_reportAgain.Stop();
    }

    /// Refused while the change before is under way.
    int SetLanguageChannel(const tagQvoLanguageChannelParam& param);
    void HandleRefusal();  ///< of a change, before it is told
    void JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms);
    static InterpretRole RoleIn(const std::string& roomId);  ///< one of the user's rooms
    /// How the engine took what he is to do there. Refused for good, he would be heard in the wrong language.
    void NoteRoles(tagSDKERR result) {
        if (result) m_rolesAgain.After(result);  // else another one may still be due
    }
    /// For whoever interprets already. A room without an id stays as it is.
    void ChangeInterpreterRooms(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& rooms);
    /// The user has confirmed the languages that he interprets.
    bool GetIsConfirmedByClient() const { return m_isConfirmedByClient; }
    /// The library has done that, and the application knows why: it waits for no answer.
    bool isTaskGivenBack = false;
    struct Confirm {
        uint32_t confHandle;  ///< on which connection
        bool isAccepted;
    };
    std::optional<Confirm> unansweredConfirm;  ///< his word to a task, of which he has heard nothing yet
    std::optional<tagQvoLanguageChannelParam> languagesBeforeTask;  ///< until the servers agree to it
    bool isTurningRound = false;  ///< an interpreter, until the servers have noted that
    bool TurnBack();              ///< they have not. False when he has not turned round
    void HandleTaskDeclined();    ///< by the user. Until then he speaks as the one before wants it
    bool isTaskDeclined = false;  ///< that was his last word, though the servers may still answer one before
    void HandleLanguagesTaken();  ///< from the user, by the host
    /// Where he is by now. After what was refused, taken or declined the servers may think otherwise.
    void ReportOwnRooms();
    /// The engine has lost its connection on the way into them, and come there all the same.
    void HandleRoomsJoinedAgain() {
        if (m_reported.second.empty()) ReportOwnRooms();
    }
    bool isCorrecting = false;  ///< what they think, and nobody waits for their answer
    void HandleInterpreterRoomChanged();
    /// The servers are told of the rooms that the user is in now. Refused for good, he would be looked for in
    /// the languages of before.
    void NoteReport(const std::string& listenRoom, const std::string& speakRoom, tagSDKERR result) {
        m_reported = {listenRoom, speakRoom};
        m_reportAgain.After(result);
    }
    void HandleReportAnswered() {
        if (m_joinedRooms.empty()) m_joinTimer.Stop();
    }
    /// Until the servers have noted where he has gone, what they say of his rooms may be older.
    bool IsChanging() const { return m_joinTimer.IsRunning(); }
    /// He is on his way into another one: no answer of the servers is about that.
    void NoteJoin(const std::string& roomId);
    void HandleJoinAnswered(const std::string& roomId);  ///< by the engine
    void HandleRoomsLeft();                              ///< those of all languages
    /// Whether the rooms in an answer are still his. The servers may name the main room where he hears none.
    bool IsReported(const std::string& listenRoom, const std::string& speakRoom) const;

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void HandleNoJoinAnswer();
    void SetRolesAgain();
    void ReportAgain();
    void LeaveTask();
    void BeginToInterpret(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& rooms);
    void ListenToLanguage(const tagCONFCTRL_S_RTC_JOIN_INFO& room, uint32_t channel);
    void HandleNMXMediaInterpretRoleChanged(const std::string& roomId);
    void HandleVirtualHumanDriveStateChange();

    void HandleNmxJoinChannelResult(const OkoMsgData& msg);
    void HandleNMXMediaInterpretRejoin(const OkoMsgData& msg);
    void OnNmxDynamicLanChannelNotify(const OkoMsgData& msg);
    void HandleVirtualHumanDriveInfoNotify(const OkoMsgData& msg);

    /// An interpreter whom a digital human stands in for.
    struct DrivenInterpreter {
        std::string interpreterPID;
        std::string driveKey;
        std::string driveText;
        uint32_t state = 0;
        uint32_t driveValue = 0;
        uint32_t language = 0;
    };

    bool m_isConfirmedByClient = false;
    std::pair<std::string, std::string> m_reported;  ///< the rooms that the servers know, or will
    std::optional<tagQvoLanguageChannelParam> m_languagesBefore;  ///< the change that was asked for last
    std::list<DrivenInterpreter> m_drivenInterpreters;
    std::set<std::string> m_joinedRooms;  ///< until the engine answers
    LogicTimer m_joinTimer;               ///< until the servers have noted him there, too
    Again m_rolesAgain{"Interpretation::SetRolesAgain", [this] { SetRolesAgain(); }};
    Again m_reportAgain{"Interpretation::ReportAgain", [this] { ReportAgain(); }};
    static const MsgRow<Interpretation> kRows[];
    MsgTable<Interpretation> m_messages;
};
