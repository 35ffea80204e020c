/*
 * Runs the retry cycle of a task with two timers: m_timer delays the next start, and m_answerLimit
 * bounds the wait for a service that has been asked. Failures lead to ReConnect, which stops the
 * task and starts it again later. A link that comes up ends both waits, but restores the retries
 * only if no service error is outstanding.
 */
#include "assistant/TaskReconnector.h"

#include "msgcenter/OkoMsgData.h"
#include "util/Log.h"

TaskReconnector::TaskReconnector(TaskType taskType, bool isInfiniteRetry, Task task)
    : m_taskType(taskType),
      m_isInfiniteRetry(isInfiniteRetry),
      m_task(std::move(task)),
      m_timer("TaskReconnector::TaskReconnector",
              [this] {
                  LOG(Info) << "delayed create task, m_taskType = " << m_taskType;
                  m_task.start();
              }),
      m_answerLimit("TaskReconnector::AwaitService", [this] {
          LOG(Error) << "no answer, reconnect, m_taskType = " << m_taskType;
          ReConnect(kUsualDelay);
      }) {}

void TaskReconnector::ReConnect(uint32_t retryDelaySeconds) {
    if (m_timer.IsRunning()) {
        LOG(Info) << "m_isInRetry true, so return, m_taskType = " << m_taskType;
        return;
    }
    // From m_maxCnt = 2, the first failure leaves 1 and the second leaves 0, each with a retry;
    // the third gives up. Only tasks with limited retries get here, so only they must supply
    // giveUp.
    if (m_maxCnt == 0 && !m_isInfiniteRetry) {
        LOG(Error) << "m_maxCnt is 0, give up, m_taskType = " << m_taskType;
        return m_task.giveUp();
    }
    LOG(Info) << "stop task first, m_maxCnt = " << m_maxCnt << ", retryDelaySeconds = " << retryDelaySeconds
              << ", m_taskType = " << m_taskType;
    if (!m_isInfiniteRetry) --m_maxCnt;
    m_isReconnected = true;
    m_answerLimit.Stop();
    // The timer runs before the task is stopped, so a failure reported during the stop finds a
    // retry pending and returns at once.
    m_timer.Start(retryDelaySeconds * 1000);
    m_task.stop();
}

void TaskReconnector::HandleServiceError(uint32_t retryDelaySeconds) {
    m_hasServiceError = true;
    ReConnect(retryDelaySeconds);
}

void TaskReconnector::HandleServiceSuccess() {
    m_hasServiceError = false;
    m_maxCnt = kRetries;
}

void TaskReconnector::StopReconnect() {
    LOG(Info) << "start, m_taskType = " << m_taskType;
    HandleServiceSuccess();
    StopWaiting();
}

void TaskReconnector::StopWaiting() {
    m_isReconnected = false;
    m_timer.Stop();
    m_answerLimit.Stop();
}

void TaskReconnector::AwaitService(int refusal) {
    constexpr uint32_t kLongestWait = 30000;  // milliseconds
    if (refusal) {
        ReConnect(kUsualDelay);
    } else {
        m_timer.Stop();  // the answer to an earlier request came late, and the task goes on with it
        m_answerLimit.Start(kLongestWait);
    }
}

const char* TaskReconnector::HandleSocketStatus(const OkoMsgData& msg) {
    constexpr uint32_t kAuthFail = 1;
    const bool isAuthFail = msg.param2 == kAuthFail;
    // The task was already stopped for the pending retry, so this link must not cancel the timer.
    if (msg.param1 == 0 && m_timer.IsRunning()) {
        LOG(Info) << "the link was given up before it came, m_taskType = " << m_taskType;
    } else if (msg.param1 == 0) {
        LOG(Info) << "socket success, stop reconnect";
        if (!m_hasServiceError) HandleServiceSuccess();
        StopWaiting();
    } else if (isAuthFail) {
        LOG(Error) << "socket auth fail, reconnect immediately";
        ReConnect(kAuthFailDelay);
    } else if (!m_timer.IsRunning() && !m_answerLimit.IsRunning()) {
        // Begins a limited wait for the link to come back. Further failures during it do not
        // extend the 30 seconds.
        AwaitService(0);
    }
    return isAuthFail ? "auth fail" : "";
}
