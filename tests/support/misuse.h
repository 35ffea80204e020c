#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "sim/misuse.h"

/// For tests that misuse a stand-in on purpose. Misuse makes a test fail, but while this object lives, it is
/// only collected.
class ProvokedMisuse {
public:
    ProvokedMisuse()
        : m_before(sim::SetMisuseListener([this](const std::string& what) {
              std::lock_guard lock(m_mutex);
              m_reports.push_back(what);
          })) {}
    ~ProvokedMisuse() { sim::SetMisuseListener(m_before); }
    ProvokedMisuse(const ProvokedMisuse&) = delete;
    ProvokedMisuse& operator=(const ProvokedMisuse&) = delete;

    std::vector<std::string> Reports() const {
        std::lock_guard lock(m_mutex);
        return m_reports;
    }

private:
    mutable std::mutex m_mutex;
    std::vector<std::string> m_reports;
    const sim::MisuseListener m_before;
};
