#pragma once

#include "sim/telemetry.h"

// Where usage events, traces and errors are kept. Any thread.
namespace telemetry {

void AddTrack(sim::UserTrack track);

/// Timed events. The index name connects the calls for one event. Steps are kept even if there was no start.
void StartEvent(std::string_view indexName);
void AddStep(std::string_view indexName, sim::UserTrack::Step step);
void FinishEvent(std::string_view indexName, sim::UserTrack track);

void AddCall(std::string_view function, std::vector<std::string> arguments);

}  // namespace telemetry
