# How everything here is compiled: language, warnings, build types, sanitizers, ccache.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_C_STANDARD 11)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_LINK_DEPENDS_NO_SHARED ON)  # a program is linked anew when a header changes, not each time a library does

# "Dev" is the everyday build: fast enough for time-sensitive tests, with lines in stack traces.
set(CMAKE_CXX_FLAGS_DEV "-O1 -g1")
set(CMAKE_C_FLAGS_DEV "-O1 -g1")

add_compile_options(
    -Wall -Wextra -Werror -Wno-missing-field-initializers
    $<$<COMPILE_LANGUAGE:CXX>:-Woverloaded-virtual>
    -fno-semantic-interposition
    -ffile-prefix-map=${PROJECT_SOURCE_DIR}/=)

if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    # These versions take 'a' + text for a copy onto itself, and text = "a" for an endless copy, when they optimise.
    add_compile_options("$<$<COMPILE_LANGUAGE:CXX>:-Wno-restrict;-Wno-stringop-overflow;-Wno-array-bounds>")
endif()

if(NOT QVO_SANITIZE)
    # After an overflow, the process has to end instead of continuing with damaged memory.
    add_compile_options(-fstack-protector-strong -fstack-clash-protection)
    if(CMAKE_SYSTEM_PROCESSOR MATCHES "x86_64|AMD64")
        add_compile_options(-fcf-protection)
    endif()
    add_compile_definitions($<$<CONFIG:Release>:_FORTIFY_SOURCE=2>)
    add_link_options(-Wl,-z,relro,-z,now)
else()
    add_compile_options(-fsanitize=${QVO_SANITIZE} -fno-omit-frame-pointer -fno-sanitize-recover=all)
    add_link_options(-fsanitize=${QVO_SANITIZE})
    # The sanitizers' own code gives false "maybe uninitialized" reports at -O1.
    add_compile_options(-Wno-maybe-uninitialized)
endif()

# Build folders share one cache. So paths below the source tree count as relative, and precompiled headers are
# compared by their content. The inode cache avoids reading that content again for each source.
find_program(QVO_CCACHE ccache)
if(QVO_CCACHE)
    set(launcher ${CMAKE_COMMAND} -E env
        CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${QVO_CCACHE})
    set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
endif()
