#pragma once

#include <cstdint>
#include <functional>

#include "msgcenter/LogicTimer.h"

struct OkoMsgData;

/// Stops a task of the assistant that has failed, and starts it again some time later. Logic thread only.
class TaskReconnector {
public:
    enum TaskType : uint32_t { TASK_DIGITAL_HUMAN = 0, TASK_TRANSLATION = 1 };
    struct Task {
        std::function<void()> stop;
        std::function<void()> start;
        std::function<void()> giveUp = nullptr;
    };
    /// Unless the number of retries is infinite, the task is given up when the second retry in a row has
    /// failed. Until then no participant hears the translation, so there are no more.
    TaskReconnector(TaskType taskType, bool isInfiniteRetry, Task task);

    static constexpr uint32_t kAuthFailDelay = 1;  // seconds
    static constexpr uint32_t kUsualDelay = 60;
    /// Does nothing while a retry is pending.
    void ReConnect(uint32_t retryDelaySeconds);
    /// The service can be reached, but answers with an error. Until it has done its work, a new link does not
    /// count as a success.
    void HandleServiceError(uint32_t retryDelaySeconds);
    /// The service has done its work. The next failure counts as the first again.
    void HandleServiceSuccess();
    /// The task has ended.
    void StopReconnect();
    /// Whether the task is started again and has no link to its service yet.
    bool IsReconnected() const { return m_isReconnected; }

    /// The task has sent a request to its service; `refusal` is the result of that call. If no answer comes,
    /// the task is started again.
    void AwaitService(int refusal);
    /// Handles the state of the link that the task has opened. Returns the failure in the words of usage
    /// events. A lost link may come back by itself, but the wait for it is limited.
    const char* HandleSocketStatus(const OkoMsgData& msg);

private:
    void StopWaiting();

    static constexpr uint32_t kRetries = 2;

    const TaskType m_taskType;
    const bool m_isInfiniteRetry;
    const Task m_task;
    uint32_t m_maxCnt = kRetries;
    bool m_isReconnected = false;
    bool m_hasServiceError = false;  // since its last success
    LogicTimer m_timer;
    LogicTimer m_answerLimit;
};
