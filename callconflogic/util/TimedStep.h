#pragma once

#include "oko_commonlib/measure.h"

/// Measures a part of the operation that is being measured, for as long as it lives.
class TimedStep {
public:
    static constexpr uint32_t kCategory = 1;

    TimedStep(const char* operation, const char* step) : m_operation(operation), m_step(step) {
        StartTimeTakenStep(kCategory, m_operation, m_step);
    }
    ~TimedStep() { FinishTimeTakenStep(kCategory, m_operation, m_step); }
    TimedStep(const TimedStep&) = delete;
    TimedStep& operator=(const TimedStep&) = delete;

private:
    const char* m_operation;
    const char* m_step;
};
