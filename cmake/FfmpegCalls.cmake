# Writes FfmpegCalls.h: QVO_EVERY_FFMPEG_CALL(X) is X(avio_open) X(...) for each function of FFmpeg that recordings call. The
# functions are read from the sources, so that none is missing.

set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${record_sources})
set(found "")
foreach(source IN LISTS record_sources)
    file(READ ${source} text)
    string(REGEX MATCHALL "[^a-zA-Z0-9_](av[a-z]*|swr)_[a-z0-9_]+\\(" calls "${text}")
    list(APPEND found ${calls})
endforeach()
list(TRANSFORM found REPLACE "^.(.*)\\($" "X(\\1)")
list(REMOVE_DUPLICATES found)
list(JOIN found " \\\n    " calls)
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/FfmpegCalls.h @ONLY CONTENT "#pragma once

#define QVO_EVERY_FFMPEG_CALL(X) \\
    @calls@
")
