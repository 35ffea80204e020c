#!/bin/sh
# reporters.sh ROOT-FOLDER: checks that the library calls each method of the application's callback objects, unless the
# comment at the method says "never called".
set -eu
cd "$1"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

names() { grep -ohE 'On[A-Z][A-Za-z0-9]*' | sort -u; }

awk 'tolower($0) ~ /never called/ && !/virtual/ { getline; while (/^ *\/\/\//) getline; next }
     tolower($0) !~ /never called/' include/qvo/sdk/*_callbacks.h | grep -oE 'virtual [^(]*\(' | names >"$work/methods"
grep -rhoE --include='*.cpp' --include='*.h' 'I[A-Z][A-Za-z0-9]*::On[A-Z][A-Za-z0-9]*' callconflogic |
    names >"$work/called"
[ "$(wc -l <"$work/methods")" -gt 400 ]
silent=$(comm -23 "$work/methods" "$work/called")
[ -z "$silent" ] || { echo "no code calls: $silent"; exit 1; }
