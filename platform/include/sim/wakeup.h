#pragma once

#include <string>
#include <vector>

namespace sim {

/// The user says a wake word. The wake-word library recognises it in the next sound that it is given. Any
/// thread.
void SayWakeWord(std::string word);
/// For the wake-word library: returns the words that were said since the last call.
std::vector<std::string> TakeSpokenWords();

}  // namespace sim
