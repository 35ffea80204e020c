#pragma once

#include <random>
#include <span>
#include <string>

#include "sim/world.h"

// For tests that play random stories. Each function adds what it has chosen to the text of the story.

/// Gives a conference properties that every join has to cope with.
inline sim::ConferenceInfo VaryConference(sim::ConferenceInfo info, std::mt19937& random,
                                          std::string& story) {
    const bool mayShareOverEngine = info.engine == sim::MediaEngine::Nmx;
    const auto oneOf = [&](uint32_t number, const char* property) {
        const bool isChosen = random() % number == 0;
        if (isChosen) story += std::string(property) + ", ";
        return isChosen;
    };
    story += "conference " + info.id + ": ";
    info.isVideo = !oneOf(4, "audio only");
    info.isEncrypted = oneOf(4, "encrypted");
    info.hasSecondNetwork = oneOf(3, "second network");
    if (oneOf(3, "shares over the engine") && mayShareOverEngine) info.sharesOverEngine = true;
    if (oneOf(3, "interpreted")) info.interpretation = {"German"};
    if (oneOf(4, "of another corporation")) info.corpId = "corp-2";
    if (oneOf(4, "of another region")) info.region = "south";
    story += '\n';
    return info;
}

/// Delays the next answer to one of these operations by 20 ms to 9 s.
inline void DelayOneAnswer(std::span<const char* const> operations, std::mt19937& random,
                           std::string& story) {
    const char* operation = operations[random() % operations.size()];
    const sim::milliseconds delay(20 + random() % 8981);
    story += std::string(operation) + " is late by " + std::to_string(delay.count()) + " ms\n";
    sim::World::Get().DelayNext(operation, delay);
}
