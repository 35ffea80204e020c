#include "conffactory/JoinOutcome.h"

#include <utility>

#include "conffactory/ConfFactory.h"
#include "conffactory/Join.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgMainThreadMgr.h"

JoinOutcome& JoinOutcome::GetInstance() {
    return ConfFactory::GetInstance().GetJoinOutcome();
}

void JoinOutcome::Begin() {
    m_isJoined = false;
    if (!m_join) m_join = std::make_unique<Join>();
}

void JoinOutcome::AwaitAnswer() {
    Begin();
    m_join->answerLimit.StartTimer();
}

void JoinOutcome::AnswerCame() {
    if (m_join) m_join->answerLimit.StopTimer();
}

bool JoinOutcome::IsOwed() const {
    return m_join && !m_join->IsCreating();
}

bool JoinOutcome::TakeSuccess() {
    if (!IsOwed()) return false;
    Drop();
    m_isJoined = true;
    return true;
}

bool JoinOutcome::TakeFailure() {
    if (!IsOwed() && !m_isJoined) return false;
    Reset();
    return true;
}

tagSDKERR JoinOutcome::EndIfRefused(tagSDKERR result, bool isAccepted) {
    if (result == SDKERR_SUCCESS) return result;
    if (isAccepted && IsOwed()) {
        CallbackToQvosdkHelper::OnJoinConfFailed(static_cast<int>(result));
    }
    Reset();
    return result;
}

void JoinOutcome::Reset() {
    m_isJoined = false;
    Drop();
}

/// One of its own methods may be running.
void JoinOutcome::Drop() {
    std::unique_ptr<Join> old = std::move(m_join);
    if (!old) return;
    old->Close();
    Retire(std::move(old));
}
