#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <typeinfo>

/// A report to the application, so that the log can name it: a method of a callback object, or a numbered
/// notification of the C API.
struct ReportId {
    template <class T, class... Params>
    ReportId(void (T::*method)(Params...)) : interface(&typeid(T)) {  // NOLINT: a method is a report
        std::memcpy(&number, &method, sizeof number);  // of virtual methods, this part says which it is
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

/// Calls the application, on the logic thread. An exception that the application lets out ends here, and is
/// logged with the report's name.
void CallApplication(ReportId report, void (*call)(void* context), void* context);
template <class Call>
void CallApplication(ReportId report, Call call) {
    CallApplication(
        report, [](void* context) { (*static_cast<Call*>(context))(); }, &call);
}

/// For one thread that calls this from time to time: names the report from which the application has not
/// returned since the call before. Empty if there is none, and when that report has been named already.
std::string FindReportThatHangs();
