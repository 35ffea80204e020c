#pragma once

#include <string>
#include <vector>

namespace sim {

/// Says a word. The wake-word library hears it in the next sound that it is given. Any thread.
void SayWakeWord(std::string word);
/// For that library: what was said since it last asked.
std::vector<std::string> TakeSpokenWords();

}  // namespace sim
