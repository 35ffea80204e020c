#!/bin/sh
# callers.sh LIBRARY-FOLDER: checks that each usage event has a caller, unless its header says why not.
set -eu
cd "$1"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

event='(Add|Finish)UtEvent[A-Z][A-Za-z0-9]*'
awk '/Never called/ { getline; next } { print }' telemetry/UtEventNotify.h | grep -ohE "static int $event" |
    sed 's/.* //' | sort -u >"$work/declared"
grep -rhE --include='*.cpp' --include='*.h' --exclude=UtEventNotify.h "$event" . |
    grep -vE '^int UtEventNotify::' | grep -ohE "$event" | sort -u >"$work/called"
[ "$(wc -l <"$work/declared")" -gt 200 ]
uncalled=$(comm -23 "$work/declared" "$work/called")
[ -z "$uncalled" ] || { echo "usage events without a caller: $uncalled"; exit 1; }
