# Installed libraries. scripts/setup installs the packages that contain them.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)

pkg_check_modules(jsoncpp REQUIRED IMPORTED_TARGET jsoncpp)
pkg_check_modules(libzip REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(spdlog REQUIRED IMPORTED_TARGET spdlog)
pkg_check_modules(ffmpeg REQUIRED IMPORTED_TARGET libavformat libavcodec libavutil libswresample)
pkg_check_modules(pangocairo REQUIRED IMPORTED_TARGET pangocairo)

# Debian's libyuv has no pkg-config file.
find_library(QVO_LIBYUV yuv REQUIRED)
find_path(QVO_LIBYUV_HEADERS libyuv.h REQUIRED)
add_library(libyuv UNKNOWN IMPORTED)
set_target_properties(libyuv PROPERTIES
    IMPORTED_LOCATION ${QVO_LIBYUV} INTERFACE_INCLUDE_DIRECTORIES ${QVO_LIBYUV_HEADERS})
