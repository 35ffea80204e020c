# Writes every_callback.h for application.h: a class with all methods of the application's callback interfaces,
# each of which calls Hear("its name", its arguments). The methods are read from the headers, so that none is missing.

file(GLOB headers CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/include/qvo/sdk/*_callbacks.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers})
set(interfaces "")
set(methods "")
foreach(header IN LISTS headers)
    file(READ ${header} text)
    string(REGEX REPLACE "//[^\n]*|/\\*[^*]*\\*/|;" "" text "${text}")
    string(REGEX REPLACE "[ \n]+" " " text "${text}")
    string(REGEX MATCHALL "IQvo[A-Za-z0-9]+Callback {" found "${text}")
    list(APPEND interfaces ${found})
    string(REGEX MATCHALL "virtual void [A-Za-z0-9]+\\([^)]*\\)" found "${text}")
    foreach(method IN LISTS found)
        string(REGEX MATCH "void (.+)\\((.*)\\)" method "${method}")
        set(name ${CMAKE_MATCH_1})
        qvo_read_parameters("${CMAKE_MATCH_2}" declared passed)
        list(PREPEND passed "\"${name}\"")
        list(JOIN declared ", " declared)
        list(JOIN passed ", " passed)
        set(line "    void ${name}(${declared}) override { self().Hear(${passed}); }\n")
        string(FIND "${methods}" "${line}" at)
        if(at EQUAL -1)  # some interfaces share a method
            string(APPEND methods "${line}")
        endif()
    endforeach()
endforeach()
list(TRANSFORM interfaces REPLACE " {" "")
list(JOIN interfaces ", " interfaces)
file(CONFIGURE OUTPUT generated/every_callback.h @ONLY CONTENT "#pragma once

#include <tuple>

#include \"qvo/sdk/callbacks.h\"

using namespace QVOSDK;

template <class... Interfaces>
struct CallbackList : Interfaces... {
    using All = std::tuple<Interfaces*...>;
};

template <class Application>
class EveryCallback : public CallbackList<@interfaces@> {
private:
    Application& self() { return static_cast<Application&>(*this); }

@methods@};
")
target_include_directories(test_support PUBLIC ${CMAKE_CURRENT_BINARY_DIR}/generated)
