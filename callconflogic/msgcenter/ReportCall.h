#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <typeinfo>

/// Identifies a report to the application, so that the log can name it: a method of a callback object, or a
/// notification of the C API.
struct ReportId {
    template <class T, class... Params>
    ReportId(void (T::*method)(Params...)) : interface(&typeid(T)) {  // NOLINT: a method is a report
        // For a virtual method, these bytes say which one it is.
        std::memcpy(&number, &method, sizeof number);
    }
    explicit ReportId(uint32_t notification) : number(notification) {}

    const std::type_info* interface = nullptr;  ///< null for a notification
    uintptr_t number = 0;
};

struct NamedReport {
    ReportId report;
    const char* name;
};
/// All methods of the application's callback interfaces. Written by cmake/ReportNames.cmake from their
/// headers.
extern const NamedReport kNamedReports[];
extern const size_t kNamedReportCount;

/// Calls the application, on the logic thread. If the application throws an exception, it is caught here and
/// logged with the report's name.
void CallApplication(ReportId report, void (*call)(void* context), void* context);
template <class Call>
void CallApplication(ReportId report, Call call) {
    CallApplication(
        report, [](void* context) { (*static_cast<Call*>(context))(); }, &call);
}

/// Returns the name of the report from which the application has not returned since the last call of this
/// function. Returns an empty text if there is none, or if the last call has already named it. Only one
/// thread may call this, from time to time.
std::string FindReportThatHangs();
