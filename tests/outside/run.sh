#!/bin/sh
# run.sh BUILD-FOLDER SOURCE-FOLDER: installs the build into a new folder, and then uses only what is there. It builds
# and runs the outside programs with CMake's package and with pkg-config, and the installed examples.
set -eu
place=$(mktemp -d)
trap 'rm -rf "$place"' EXIT
cmake --install "$1" --prefix "$place/installed" >/dev/null

build() { # NAME SOURCE-FOLDER
    cmake -S "$2" -B "$place/$1" -G Ninja -DCMAKE_PREFIX_PATH="$place/installed" \
        -DCMAKE_CXX_FLAGS="-Wall -Wextra -Werror" >/dev/null
    cmake --build "$place/$1"
}
build outside "$2"
"$place/outside/outside"
"$place/outside/plain_c"
"$place/outside/world"
build examples "$place/installed/share/qvo_conf/examples"
# The program may have loaded the library's FFmpeg under another name.
LD_PRELOAD=$(cc -print-file-name=libavcodec.so) \
    "$place/examples/meeting/meeting" --seconds 2 --break 1 --folder "$place/meeting" >"$place/told" || {
    cat "$place/told"
    exit 1
}
test -s "$(sed -n 's/^The recording: //p' "$place/told")"
"$place/examples/meeting/meeting" --seconds 2 --break 0 --folder "$place/meeting" --create --engine 5
# Nothing is reported about a call that is refused, so the example must not wait for it.
timeout 15 "$place/examples/meeting/meeting" --conf "" --folder "$place/meeting" |
    grep 'Joining is refused: SDKERR_INVALID_ARGUMENT'

config=$(find "$place/installed" -name qvo_conf.pc)
export PKG_CONFIG_PATH="${config%/*}"
libraries=$(pkg-config --variable=libdir qvo_conf)
c++ -std=c++17 "$2/main.cpp" -o "$place/by_pkg_config" $(pkg-config --cflags --libs qvo_conf) -Wl,-rpath,"$libraries"
"$place/by_pkg_config"
c++ -std=c++20 "$2/world.cpp" -o "$place/world" $(pkg-config --cflags --libs qvo_simulation)
LD_LIBRARY_PATH="$libraries" "$place/world"

# A browser brings another FFmpeg along. If it takes the place of the right one, a recording would crash the program.
echo 'void* avcodec_find_encoder(int id) { return id ? 0 : &id; }' | cc -w -shared -fPIC -x c - -o "$place/libffmpeg.so"
LD_PRELOAD="$place/libffmpeg.so" "$place/examples/meeting/meeting" --seconds 8 --break 0 --folder "$place/browser" |
    grep 'The recording has ended by itself'
grep 'Another FFmpeg' "$place/browser/native_sdk.log"

# The lower libraries of a client may lack the optional functions. Here that is done by changing the functions' names.
export LC_ALL=C
lower=$libraries/libqvo_platform.so
optional=$(nm -D "$libraries/libqvo_conf.so" | sed -n 's/^ *w \(_Z\)/\1/p')
test -n "$optional"
for name in $optional; do
    sed -i "s/$name/_Y${name#_Z}/g" "$lower"
done
"$place/examples/meeting/meeting" --seconds 2 --break 1 --folder "$place/earlier" >"$place/told" || {
    cat "$place/told"
    exit 1
}
