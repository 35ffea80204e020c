#!/bin/sh
# run.sh BUILD-FOLDER SOURCE-FOLDER: installs the build to a fresh place, then builds and runs the outside program,
# once by CMake's package and once by pkg-config.
set -eu
place=$(mktemp -d)
trap 'rm -rf "$place"' EXIT
cmake --install "$1" --prefix "$place/installed" >/dev/null
cmake -S "$2" -B "$place/build" -G Ninja -DCMAKE_PREFIX_PATH="$place/installed" >/dev/null
cmake --build "$place/build"
"$place/build/outside"

config=$(find "$place/installed" -name qvo_conf.pc)
export PKG_CONFIG_PATH="${config%/*}"
c++ -std=c++20 "$2/main.cpp" -o "$place/outside" $(pkg-config --cflags --libs qvo_conf) -Wl,-rpath-link,"${PKG_CONFIG_PATH%/*}"
LD_LIBRARY_PATH="${PKG_CONFIG_PATH%/*}" "$place/outside"
