#!/bin/sh
# raised.sh ROOT-FOLDER: checks that each event that the library handles can happen: a stand-in raises it, the
# simulated world has a function for it, or the library posts it to itself.
set -eu
cd "$1"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

names() { sort -u >"$work/$1"; }
in_sources() { grep -rhowE --include='*.cpp' --include='*.h' "$@"; }

headers=platform/include
grep -hoE 'X\([0-9]+, [A-Z0-9_a-z]+' $headers/oko_confctrl/events.h $headers/oko_conf_sdk/events.h \
    $headers/nmx_sdk/aux_messages.h | sed 's/.* //' | names events
grep -hoE 'virtual void on[A-Z][A-Za-z0-9]*\(' $headers/nmx_sdk/event_handler.h $headers/rtc_sdk/event_handler.h |
    sed 's/.* //; s/($//' | names methods
cat "$work/events" "$work/methods" | names known

in_sources -f "$work/known" callconflogic | names handled
{
    find platform -path $headers -prune -o \( -name '*.cpp' -o -name '*.h' \) -print
    find $headers/sim -name '*.h'
} | xargs grep -howE -f "$work/known" | names raised
in_sources '[A-Za-z]*(Post|Notify)\([A-Z0-9_]+' callconflogic | sed 's/.*(//' | names posted
cat "$work/raised" "$work/posted" | names happening

[ "$(wc -l <"$work/handled")" -gt 300 ]
silent=$(comm -23 "$work/handled" "$work/happening")
[ -z "$silent" ] || { echo "nothing raises: $silent"; exit 1; }
