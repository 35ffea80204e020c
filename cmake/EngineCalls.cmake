# Writes what each call of the media engines needs. The calls are read from the engines' headers, so that none is missing.
#     EngineCalls.h    QVO_EVERY_ENGINE_CALL(X): X(nmx::ISRTCEngine, muteLocalVideo), ...
#     with_manners.h   WithManners<ISRTCEngine>: passes all calls to a stand-in, and takes the time and answers as a test wants (sim::Manners)

set(calls "")
set(classes "")
foreach(engine nmx rtc)
    file(GLOB headers CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/platform/include/${engine}_sdk/*.h)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers})
    string(APPEND classes "namespace sorvik::${engine} {\n\ntemplate <class Interface>\nclass WithManners;\n")
    foreach(header IN LISTS headers)
        file(READ ${header} text)
        string(REGEX REPLACE "//[^\n]*|;" "" text "${text}")
        string(REGEX REPLACE "[ \n]+" " " text "${text}")
        string(REGEX MATCHALL "class ISRTC[A-Za-z]+ {[^{}]*}" interfaces "${text}")  # observers have braces in them
        foreach(interface IN LISTS interfaces)
            string(REGEX MATCH "ISRTC[A-Za-z]+" class "${interface}")
            string(APPEND classes "
template <>
class WithManners<${class}> final : public ${class} {
public:
    explicit WithManners(${class}& standIn) : m_standIn(standIn) {}\n")
            string(REGEX MATCHALL "virtual [^()]+\\([^)]*\\)" methods "${interface}")
            foreach(method IN LISTS methods)
                string(REGEX MATCH "virtual (.+) ([A-Za-z0-9]+)\\((.*)\\)" method "${method}")
                set(result ${CMAKE_MATCH_1})
                set(name ${CMAKE_MATCH_2})
                qvo_read_parameters("${CMAKE_MATCH_3}" declared passed)
                list(JOIN declared ", " declared)
                list(JOIN passed ", " arguments)
                list(PREPEND passed "\"${name}\"")
                list(JOIN passed ", " named)
                set(call "m_standIn.${name}(${arguments})")
                if(result STREQUAL "uint32_t")
                    set(call "m_manners.Answer(${call}, ${named})")
                    string(APPEND calls " \\\n    X(${engine}::${class}, ${name})")
                endif()
                string(APPEND classes "    ${result} ${name}(${declared}) override {
        m_manners.TakeTime(${named});
        return ${call};\n    }\n")
            endforeach()
            string(APPEND classes "\nprivate:\n    ${class}& m_standIn;\n    sim::EngineManners m_manners;\n};\n")
        endforeach()
    endforeach()
    string(APPEND classes "\n}  // namespace sorvik::${engine}\n")
endforeach()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/EngineCalls.h @ONLY CONTENT "#pragma once

#include \"nmx_sdk/engine.h\"
#include \"rtc_sdk/engine.h\"

#define QVO_EVERY_ENGINE_CALL(X)@calls@
")
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/with_manners.h @ONLY CONTENT "#pragma once

#include \"nmx_sdk/engine.h\"
#include \"rtc_sdk/engine.h\"
#include \"sim/engine_manners.h\"

@classes@")
