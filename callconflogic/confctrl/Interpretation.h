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

/// In the result of a choice: the user hears the same language as before.
constexpr uint32_t kNoLanguageChannel = 4;

/// Simultaneous interpretation: each language has a media room beside that of the conference. A user who
/// listens to a language is in its room. An interpreter listens in one room, speaks into another, and keeps a
/// third one joined in silence, so that the direction can change without a gap. Logic thread only.
class Interpretation {
public:
    Interpretation();
    /// That of the user's stay. There is one as soon as there is a ConfOwner.
    static Interpretation& Current();
    void Close() {  ///< handles no more events
        m_messages.Close();
        m_joinTimer.Stop();
        m_rolesAgain.Stop();
        m_reportAgain.Stop();
    }

    /// Refused while an earlier change is under way.
    int SetLanguageChannel(const tagQvoLanguageChannelParam& param);
    void HandleRefusal();  ///< a change was refused; called before that is reported
    void JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms);
    static InterpretRole RoleIn(const std::string& roomId);  ///< one of the user's rooms
    /// `result` is the engine's answer to a change of the user's roles in the rooms. Retried until the engine
    /// accepts it; otherwise the user would be heard in the wrong language.
    void NoteRoles(tagSDKERR result) {
        // After a success another refused change may still be due.
        if (result) m_rolesAgain.After(result);
    }
    /// For a user who interprets already. A room without an id stays as it is.
    void ChangeInterpreterRooms(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& rooms);
    /// The user has confirmed the languages to interpret.
    bool GetIsConfirmedByClient() const { return m_isConfirmedByClient; }
    /// The library has given the task back. The application knows why, so the servers' answer is not
    /// reported.
    bool isTaskGivenBack = false;
    /// The user is not in the rooms of the task. The servers then list the user as not having accepted it.
    void GiveTaskBack();
    struct Confirm {
        uint32_t confHandle;  ///< the connection on which it was sent
        bool isAccepted;
    };
    std::optional<Confirm> unansweredConfirm;  ///< the user's answer to a task, until the servers confirm it
    /// The languages that the user wanted before a task. Kept until the servers have confirmed the user's
    /// answer.
    std::optional<tagQvoLanguageChannelParam> languagesBeforeTask;
    /// The interpreter speaks the other language by now, but the servers have not confirmed it.
    bool isDirectionUnconfirmed = false;
    bool UndoDirectionChange();  ///< takes that change back; false if there was none
    void HandleTaskDeclined();  ///< the user has declined a task, and also leaves the rooms of an earlier one
    bool isTaskDeclined = false;  ///< the user's last answer; the servers may still reply to an earlier one
    void HandleLanguagesTaken();  ///< a host has taken the languages from the user
    /// Tells the servers which rooms the user is in. After something was refused, taken or declined, they may
    /// assume other rooms.
    void ReportOwnRooms();
    /// The engine lost its connection while the user was joining the rooms, and has joined them nevertheless.
    void HandleRoomsJoinedAgain() {
        if (m_reported.second.empty()) ReportOwnRooms();
    }
    /// The library itself has sent the last report of the rooms, so its answer is not reported.
    bool isReportByLibrary = false;
    void HandleInterpreterRoomChanged();
    /// Called when the servers were told which rooms the user is in now. Retried until they accept it;
    /// otherwise they would assume the earlier languages.
    void NoteReport(const std::string& listenRoom, const std::string& speakRoom, tagSDKERR result) {
        m_reported = {listenRoom, speakRoom};
        m_reportAgain.After(result);
    }
    void HandleReportAnswered() {
        if (m_joinedRooms.empty()) m_joinTimer.Stop();
    }
    /// True until the servers have confirmed the rooms that the user has joined. Until then their events may
    /// be about the earlier rooms.
    bool IsChanging() const { return m_joinTimer.IsRunning(); }
    /// Called when the user joins another room. Answers that the servers still send are about the earlier
    /// rooms.
    void NoteJoin(const std::string& roomId);
    void HandleJoinAnswered(const std::string& roomId);  ///< the engine has answered the join
    void HandleRoomsLeft();                              ///< the user has left the rooms of all languages
    /// Whether the rooms in an answer are still the user's. If the user listens to no language, the servers
    /// may name the main room.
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

    /// An interpreter for whom a digital human speaks.
    struct DrivenInterpreter {
        std::string interpreterPID;
        std::string driveKey;
        std::string driveText;
        uint32_t state = 0;
        uint32_t driveValue = 0;
        uint32_t language = 0;
    };

    bool m_isConfirmedByClient = false;
    std::pair<std::string, std::string> m_reported;  ///< the rooms that the servers know, or are being told
    /// The languages that the user wants again if the last change is refused.
    std::optional<tagQvoLanguageChannelParam> m_languagesBefore;
    std::list<DrivenInterpreter> m_drivenInterpreters;
    std::set<std::string> m_joinedRooms;  ///< until the engine answers the join
    LogicTimer m_joinTimer;               ///< runs until the servers have confirmed the rooms as well
    Again m_rolesAgain{"Interpretation::SetRolesAgain", [this] { SetRolesAgain(); }};
    Again m_reportAgain{"Interpretation::ReportAgain", [this] { ReportAgain(); }};
    static const MsgRow<Interpretation> kRows[];
    MsgTable<Interpretation> m_messages;
};
