#pragma once

#include <random>
#include <string>

#include "sim/world.h"

/// What may happen to an answer.
enum class AnswerFault : uint32_t { Refused, Failed, Lost, Late, Repeated };
inline constexpr uint32_t kAnswerFaults = 5;

/// Spoils the next answer to an operation. A late answer comes after 64 seconds at most.
inline void SpoilNextAnswer(const std::string& operation, AnswerFault how, std::mt19937& random) {
    sim::World& world = sim::World::Get();
    switch (how) {
        case AnswerFault::Refused:
            return world.RefuseNext(operation, 7);
        case AnswerFault::Failed:
            return world.FailNext(operation, 7);
        case AnswerFault::Lost:
            return world.LoseNext(operation);
        case AnswerFault::Late:
            return world.DelayNext(operation, std::chrono::seconds(1 << random() % 7));
        case AnswerFault::Repeated:
            return world.RepeatNext(operation);
    }
}
