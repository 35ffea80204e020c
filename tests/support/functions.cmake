# Writes every_function.h, with all functions that an application or an engine may call, so that tests can try each:
#     QVO_EVERY_FUNCTION(X)          X(its name) for the C API
#     QVO_EVERY_METHOD(X)            X(IConfCtrl, Rename) for the interface objects
#     QVO_EVERY_PRIVATE_FUNCTION(X)  X(its name) for the private interface
#     QVO_EVERY_ENGINE_EVENT(X)      X(nmx, onLeaveRoom) for the handlers of both media engines

set(folder ${PROJECT_SOURCE_DIR}/include/qvo)
file(GLOB headers CONFIGURE_DEPENDS ${folder}/capi/*.h ${folder}/service/*.h ${folder}/private.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers})
set(includes "")
set(functions "")
set(methods "")
set(private_functions "")
foreach(header IN LISTS headers)
    file(READ ${header} text)
    string(REGEX REPLACE ".*/include/" "" include ${header})
    string(APPEND includes "#include \"${include}\"\n")
    string(REGEX MATCH "\nclass ([A-Za-z]+) {" class "${text}")
    set(class ${CMAKE_MATCH_1})
    string(REGEX MATCHALL "\n(QVO_API|    virtual|    static) [A-Za-z_:<> ]+[A-Za-z_0-9]+\\(" found "${text}")
    foreach(function IN LISTS found)
        string(REGEX MATCH "([A-Za-z_0-9]+)\\($" name "${function}")
        set(name ${CMAKE_MATCH_1})
        if(function MATCHES "    virtual ")
            string(APPEND methods " \\\n    X(${class}, ${name})")
        elseif(function MATCHES "    static ")
            string(APPEND private_functions " \\\n    X(${class}::${name})")
        else()
            string(APPEND functions " \\\n    X(${name})")
        endif()
    endforeach()
endforeach()
set(engine_events "")
foreach(engine nmx rtc)
    set(header ${PROJECT_SOURCE_DIR}/platform/include/${engine}_sdk/event_handler.h)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
    string(APPEND includes "#include \"${engine}_sdk/event_handler.h\"\n")
    file(READ ${header} text)
    string(REGEX REPLACE "\n};.*" "" text "${text}")  # the first class
    string(REGEX MATCHALL "virtual void on[A-Za-z0-9]+\\(" found "${text}")
    foreach(event IN LISTS found)
        string(REGEX MATCH "on[A-Za-z0-9]+" name "${event}")
        string(APPEND engine_events " \\\n    X(${engine}, ${name})")
    endforeach()
endforeach()
file(CONFIGURE OUTPUT generated/every_function.h @ONLY CONTENT "#pragma once

@includes@
#define QVO_EVERY_FUNCTION(X)@functions@

#define QVO_EVERY_METHOD(X)@methods@

#define QVO_EVERY_PRIVATE_FUNCTION(X)@private_functions@

#define QVO_EVERY_ENGINE_EVENT(X)@engine_events@
")
