# Writes ReportNames.cpp: the names of all methods through which the application gets reports, for the log. They are
# read from the headers, so that none is missing.

file(GLOB headers CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/include/qvo/sdk/*_callbacks.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers})
set(rows "")
foreach(header IN LISTS headers)
    file(READ ${header} text)
    string(REGEX MATCHALL "class IQvo[A-Za-z0-9]+ {|virtual void [A-Za-z0-9]+" found "${text}")
    foreach(line IN LISTS found)
        if(line MATCHES "class ([A-Za-z0-9]+)")
            set(interface ${CMAKE_MATCH_1})
        elseif(line MATCHES "void ([A-Za-z0-9]+)")
            string(APPEND rows "    {&${interface}::${CMAKE_MATCH_1}, \"${CMAKE_MATCH_1}\"},\n")
        endif()
    endforeach()
endforeach()
set(report_names ${PROJECT_BINARY_DIR}/generated/ReportNames.cpp)
file(CONFIGURE OUTPUT ${report_names} @ONLY CONTENT "#include \"msgcenter/ReportCall.h\"
#include \"qvo/sdk/callbacks.h\"

using namespace QVOSDK;

const NamedReport kNamedReports[] = {
@rows@};
const size_t kNamedReportCount = std::size(kNamedReports);
")
