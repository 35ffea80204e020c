#pragma once

#include <functional>
#include <string>

namespace sim {

/// For stand-ins: somebody above has used one in a way that a real library would not stand. Say what was
/// called, and what was wrong with it. Any thread, also with locks held.
void ReportMisuse(const std::string& what);

using MisuseListener = std::function<void(const std::string& what)>;
/// Hears of all misuse from now on, on the thread that it happens on, and calls no stand-in. Returns the one
/// before. Without one, misuse is written to stderr.
MisuseListener SetMisuseListener(MisuseListener listener);

}  // namespace sim
