#include "conffactory/GivenUpJoins.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "msgcenter/ConfOfEvent.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/TextStream.h"

namespace {
// The longest wait, in milliseconds, if both joins are for the same conference. Their answers look the same,
// so the wait is longer than usual.
constexpr uint32_t kLongestWaitForSame = 10000;
}  // namespace

const MsgRow<GivenUpJoins> GivenUpJoins::kRows[] = {
    {CONFCTRL_E_EVT_JOIN_CONF_RESULT, &GivenUpJoins::OnAnswer}};
const MsgRow<GivenUpJoins> GivenUpJoins::kLeaveRows[] = {
    {CONFCTRL_E_EVT_LEAVE_CONF_RESULT, &GivenUpJoins::OnLeaveResult}};

GivenUpJoins::GivenUpJoins()
    : m_lateAnswer("GivenUpJoins::SendHeldBack", [this] { SendHeldBack(); }),
      m_nextTry("GivenUpJoins::LeaveAgain", [this] { LeaveAgain(); }),
      m_leaves(*this, kLeaveRows) {}

GivenUpJoins& GivenUpJoins::GetInstance() {
    static auto& instance = *new GivenUpJoins;
    return instance;
}

void GivenUpJoins::Add(uint32_t confHandle, const std::string& confId, uint64_t age) {
    constexpr uint64_t kAnswerLostAfter = 20000;  // ms
    m_joins.push_back({confHandle, confId, VESK_GetSysRunTimeEx()});
    if (!confHandle && age < kAnswerLostAfter) m_lateAnswer.Start(kLongestWaitForSame);
}

/// The wait counts from when the earlier join was given up, however often the user tries again meanwhile.
bool GivenUpJoins::HoldBack(std::function<void()> send, const std::string& confId) {
    constexpr uint32_t kLongestWait = 5000;  // ms
    if (!m_lateAnswer.IsRunning()) return false;
    const auto last = std::ranges::find(m_joins.rbegin(), m_joins.rend(), 0u, &GivenUpJoin::confHandle);
    // The join was forgotten, because the logic thread did not run for long.
    if (last == m_joins.rend()) return false;
    const uint64_t waited = VESK_GetSysRunTimeEx() - last->time;
    const uint32_t longestWait = last->confId == confId ? kLongestWaitForSame : kLongestWait;
    if (waited >= longestWait) return false;
    LOG(Info) << "waits for the answer to an earlier join";
    m_lateAnswer.Start(static_cast<uint32_t>(longestWait - waited));
    m_heldBack = std::move(send);
    return true;
}

/// The awaited answer may still come, and could be taken for the answer to another join.
void GivenUpJoins::ForgetHeldBack() {
    if (std::exchange(m_heldBack, nullptr)) m_lateAnswer.Start(kLongestWaitForSame);
}

void GivenUpJoins::SendHeldBack() {
    m_lateAnswer.Stop();
    if (const auto send = std::exchange(m_heldBack, nullptr)) send();
}

void GivenUpJoins::StartListening() {
    if (!m_joins.empty()) m_messages.emplace(*this, kRows);
}

void GivenUpJoins::OnAnswer(const OkoMsgData& msg) {
    NoteConf(msg.param1);
    if (IsRepeated(msg)) return;
    TakeAnswer(msg, Payload<tagCONFCTRL_S_SIGNATURE_INFO>(msg), std::nullopt);
}

bool GivenUpJoins::IsRepeated(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_SIGNATURE_INFO>(msg);
    if (msg.param2 || !answer) return false;
    const size_t signature = std::hash<std::string_view>{}(copying::TextOf(answer->joinText1));
    TextStream success;
    success << msg.param1 << ' ' << copying::TextOf(answer->serverTime) << ' ' << signature;
    const uint64_t now = VESK_GetSysRunTimeEx();
    std::erase_if(m_successes, [=](const auto& known) { return now - known.second >= kRepeatedWithin; });
    return !m_successes.emplace(success.str(), now).second;
}

void GivenUpJoins::BeginJoin(uint32_t confHandle) {
    std::erase_if(m_joins, [=, now = VESK_GetSysRunTimeEx()](const GivenUpJoin& join) {
        return (confHandle && join.confHandle == confHandle) || now - join.time > kLongestWait;
    });
    if (confHandle) NoteJoin(confHandle);
    if (!confHandle) m_changingPlace = 0;
    const bool isUnconfirmed = HasLeftUnanswered() || m_isLeaveLost;
    if (!confHandle && isUnconfirmed) m_toLeave.insert(0);
    LeaveAgain();
    m_isLeaveLost = isUnconfirmed || m_toLeave.contains(0);
    NoteJoin(0);
}

bool GivenUpJoins::NamesConf(const tagCONFCTRL_S_SIGNATURE_INFO& answer, const std::string& id) {
    return id == answer.confId || id == answer.vmrId || id == answer.vmrConferenceId;
}

/// A given-up join without a handle is found by its conference's id, or because no other join waits for an
/// answer. A handle may belong to another conference by now, which is the one that is being joined.
bool GivenUpJoins::TakeAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                              const std::optional<std::string>& confId) {
    const uint32_t confHandle = msg.param1;
    const auto namesConf = [answer](const std::string& id) { return answer && NamesConf(*answer, id); };
    const bool namesPresentJoin = confId && !confId->empty() && namesConf(*confId);
    const auto mayBeAnswerTo = [&](const GivenUpJoin& join) {
        if (join.confHandle)
            return join.confHandle == confHandle && (!namesPresentJoin || namesConf(join.confId));
        const bool isSuccess = msg.param2 == 0;
        if (!confId) return !isSuccess || answer;
        return isSuccess && !namesPresentJoin && join.confId != *confId && namesConf(join.confId);
    };
    const auto isSurelyAnswerTo = [&](const GivenUpJoin& join) {
        return mayBeAnswerTo(join) && (join.confHandle || namesConf(join.confId));
    };
    auto join = std::ranges::find_if(m_joins, isSurelyAnswerTo);
    if (join == m_joins.end()) join = std::ranges::find_if(m_joins, mayBeAnswerTo);
    if (join == m_joins.end()) return false;
    const GivenUpJoin givenUp = *join;
    const auto later = m_joins.erase(join);
    const bool isLastWithoutHandle =
        std::ranges::count(later, m_joins.end(), 0u, &GivenUpJoin::confHandle) == 0;
    if (msg.param2 == 0) {
        LOG(Warn) << "the join was given up, leave conf: " << givenUp.confId;
        NoteLeave(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
    }
    if (!givenUp.confHandle && isLastWithoutHandle) SendHeldBack();
    return true;
}

void GivenUpJoins::NoteJoin(uint32_t confHandle) {
    m_toEnd.erase(confHandle);
    m_toLeave.erase(confHandle);
    m_leftToRejoin.erase(confHandle);
    m_tries.erase(confHandle);
}

void GivenUpJoins::RepeatIfLost(uint32_t confHandle, int result) {
    NoteConf(confHandle);  // events that still come from there must not count for the next conference
    if (oko_confctrl_get_confctrl_status() != kLinkConnected) m_toLeave.insert(confHandle);
    ++m_tries[confHandle];
    if (result) HandleRefusal(confHandle);
}

void GivenUpJoins::NoteLeaveToRejoin(uint32_t confHandle) {
    m_leftToRejoin.insert(confHandle);
}

/// The requests are also sent while the connection is broken, because the application may be quitting. If one
/// is refused while the connection stands, it is not repeated: the handle is not valid any more, and may soon
/// belong to another conference.
void GivenUpJoins::GiveUpRejoin() {
    for (const uint32_t confHandle : std::exchange(m_leftToRejoin, {})) {
        const int result = oko_confctrl_leave_conf({confHandle, 0, 0, 0});
        const bool mayRepeat = result == 0 || oko_confctrl_get_confctrl_status() != kLinkConnected;
        if (mayRepeat) RepeatIfLost(confHandle, result);
    }
}

bool GivenUpJoins::End(uint32_t confHandle) {
    if (oko_confctrl_end_conf(confHandle, -1)) return false;
    if (oko_confctrl_get_confctrl_status() != kLinkConnected) m_toEnd.insert(confHandle);
    return true;
}

void GivenUpJoins::EndLater(uint32_t confHandle) {
    m_toEnd.insert(confHandle);
    m_toLeave.insert(confHandle);
    m_endTime = VESK_GetSystemTime();
}

void GivenUpJoins::LeaveInsteadOfEnding() {
    std::erase_if(m_toEnd, [this](uint32_t confHandle) { return m_toLeave.contains(confHandle); });
}

/// If the user has left only to rejoin, a refusal does not matter.
void GivenUpJoins::OnLeaveResult(const OkoMsgData& msg) {
    const uint32_t confHandle = msg.param1;
    const uint32_t result = msg.param2;
    if (result == 0 || result == SDKERR_SERVER_NO_SUCH_CONF || result == SDKERR_SERVER_NO_SUCH_PARTICIPANT) {
        if (IsChangingPlace(confHandle)) m_changingPlace = 0;
        m_tries.erase(confHandle);
    } else if (m_tries.contains(confHandle)) {
        HandleRefusal(confHandle);
    }
}

/// Tries again later. Otherwise the other participants would still see the user there, and the user could
/// join no other conference. After a few attempts, the next one follows with the next join or connection.
void GivenUpJoins::HandleRefusal(uint32_t confHandle) {
    constexpr uint32_t kMaxTries = 3;
    constexpr uint32_t kPause = 5000;  // ms
    m_toLeave.insert(confHandle);
    if (m_tries[confHandle] < kMaxTries) m_nextTry.Start(kPause);
}

void GivenUpJoins::LeaveAgain() {
    constexpr uint64_t kLongestWait = 300000;  // ms, also while the computer sleeps
    if (VESK_GetSystemTime() > m_endTime + kLongestWait) LeaveInsteadOfEnding();  // clocks may be set back
    for (const uint32_t confHandle : std::exchange(m_toEnd, {})) {
        if (!End(confHandle)) m_toLeave.insert(confHandle);
    }
    for (const uint32_t confHandle : std::exchange(m_toLeave, {})) {
        LOG(Info) << "leave again: " << confHandle;
        m_toEnd.erase(confHandle);  // the handle is not valid after this
        RepeatIfLost(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
    }
}
