// Wake words that a test says.

#include "sim/wakeup.h"

#include <mutex>
#include <utility>

namespace sim {

namespace {

struct Speech {
    std::mutex mutex;
    std::vector<std::string> words;
};

// Created at the first use and never destroyed, so it can still be used while other static objects
// are being destroyed.
Speech& GetSpeech() {
    static auto& speech = *new Speech;
    return speech;
}

}  // namespace

void SayWakeWord(std::string word) {
    std::lock_guard lock(GetSpeech().mutex);
    GetSpeech().words.push_back(std::move(word));
}

std::vector<std::string> TakeSpokenWords() {
    std::lock_guard lock(GetSpeech().mutex);
    // Swaps in an empty list under the lock, so each word is handed out once.
    return std::exchange(GetSpeech().words, {});
}

}  // namespace sim
