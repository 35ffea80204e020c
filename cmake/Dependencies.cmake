# Installed libraries. scripts/setup installs the packages that contain them.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)

pkg_check_modules(jsoncpp REQUIRED IMPORTED_TARGET jsoncpp)
pkg_check_modules(libzip REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(libpsl REQUIRED IMPORTED_TARGET libpsl)
pkg_check_modules(spdlog REQUIRED IMPORTED_TARGET spdlog)
pkg_check_modules(ffmpeg REQUIRED IMPORTED_TARGET libavformat libavcodec libavutil libswresample)
pkg_check_modules(pangocairo REQUIRED IMPORTED_TARGET pangocairo)

# The FFmpeg of libqvo_record.so.
set(QVO_STATIC_FFMPEG "" CACHE PATH "Folder with a static FFmpeg for recordings, as its \"make install\" fills it")
add_library(recording_ffmpeg INTERFACE)
if(QVO_STATIC_FFMPEG)
    set(ENV{PKG_CONFIG_PATH} "${QVO_STATIC_FFMPEG}/lib/pkgconfig:$ENV{PKG_CONFIG_PATH}")
    unset(__pkg_config_checked_static_ffmpeg CACHE)  # the folder may be another one than last time
    pkg_check_modules(static_ffmpeg REQUIRED libavformat libavcodec libavutil libswresample)
    list(TRANSFORM static_ffmpeg_STATIC_LDFLAGS REPLACE "^-l(av.*|swresample)$" "-l:lib\\1.a")
    target_include_directories(recording_ffmpeg INTERFACE ${QVO_STATIC_FFMPEG}/include)
    target_link_libraries(recording_ffmpeg INTERFACE ${static_ffmpeg_STATIC_LDFLAGS})
    # Otherwise the linker could replace the functions by those of another FFmpeg in the process.
    target_link_options(recording_ffmpeg INTERFACE -Wl,--exclude-libs,ALL -Wl,-Bsymbolic)
else()
    target_link_libraries(recording_ffmpeg INTERFACE PkgConfig::ffmpeg)
endif()

# Debian's libyuv has no pkg-config file.
find_library(QVO_LIBYUV yuv REQUIRED)
find_path(QVO_LIBYUV_HEADERS libyuv.h REQUIRED)
add_library(libyuv UNKNOWN IMPORTED)
set_target_properties(libyuv PROPERTIES
    IMPORTED_LOCATION ${QVO_LIBYUV} INTERFACE_INCLUDE_DIRECTORIES ${QVO_LIBYUV_HEADERS})
