#include "conffactory/JoinOutcome.h"

#include "conffactory/ConfFactory.h"

JoinOutcome& JoinOutcome::GetInstance() {
    static auto& instance = *new JoinOutcome({[] { GetConfFactory()->StartCheckConfTimerOut(); },
                                              [] { GetConfFactory()->StopCheckConfTimerOut(); },
                                              [] { ConfFactory::GetInstance().EndWaits(); }});
    return instance;
}

void JoinOutcome::Begin() {
    m_state = State::Owed;
}

void JoinOutcome::AwaitAnswer() {
    Begin();
    m_timeout.start();
}

void JoinOutcome::AnswerCame() {
    m_timeout.stop();
}

bool JoinOutcome::TakeSuccess() {
    if (m_state != State::Owed) return false;
    m_timeout.stop();
    m_state = State::Joined;
    return true;
}

bool JoinOutcome::TakeFailure() {
    if (m_state == State::Idle) return false;
    Reset();
    return true;
}

void JoinOutcome::Reset() {
    m_timeout.stop();
    m_state = State::Idle;
    m_timeout.end();
}
