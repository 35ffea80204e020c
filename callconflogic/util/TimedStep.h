#pragma once

#include "oko_commonlib/measure.h"

/// Measures one step of an operation (oko_commonlib/measure.h), from the construction of this object to its
/// destruction.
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
