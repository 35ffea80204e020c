#pragma once

#include "sim/telemetry.h"

// Where usage events, traces and errors are kept. Any thread.
namespace telemetry {

void AddTrack(sim::UserTrack track);

/// Timed events, paired by their index name. Steps are kept even when the start was missed.
void StartEvent(std::string_view indexName);
void AddStep(std::string_view indexName, sim::UserTrack::Step step);
void FinishEvent(std::string_view indexName, sim::UserTrack track);

void AddCall(std::string_view function, std::vector<std::string> arguments);

}  // namespace telemetry
