#pragma once

#include <random>
#include <string>

#include "sim/world.h"

/// What may happen to an answer.
enum class Spoilt : uint32_t { Refused, Failed, Lost, Late, Repeated };
inline constexpr uint32_t kSpoiltKinds = 5;

/// Spoils the next answer to an operation. A late answer comes after 64 seconds at most.
inline void SpoilNext(const std::string& operation, Spoilt how, std::mt19937& random) {
    sim::World& world = sim::World::Get();
    switch (how) {
        case Spoilt::Refused:
            return world.RefuseNext(operation, 7);
        case Spoilt::Failed:
            return world.FailNext(operation, 7);
        case Spoilt::Lost:
            return world.LoseNext(operation);
        case Spoilt::Late:
            return world.DelayNext(operation, std::chrono::seconds(1 << random() % 7));
        case Spoilt::Repeated:
            return world.RepeatNext(operation);
    }
}
