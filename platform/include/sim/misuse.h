#pragma once

#include <functional>
#include <string>

namespace sim {

/// For stand-ins: reports that the library has used a stand-in in a way that a real library would not
/// tolerate. `what` names the call and the mistake. May be called from any thread, also with locks held.
void ReportMisuse(const std::string& what);

using MisuseListener = std::function<void(const std::string& what)>;
/// From now on the listener is told of all misuse, on the thread where it happens. The listener must not call
/// a stand-in. Returns the previous listener. Without a listener, misuse is written to stderr.
MisuseListener SetMisuseListener(MisuseListener listener);

}  // namespace sim
