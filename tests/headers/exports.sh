#!/bin/sh
# exports.sh LIBRARY INCLUDE-FOLDER: checks that the library exports what the public headers declare, and nothing else.
set -eu
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

names_before() { # PATTERN FILES...: the names of the functions whose declarations begin with PATTERN
    pattern=$1
    shift
    cat "$@" | sed 's,//.*,,' | tr '\n' ' ' | grep -oE "$pattern [^(;]*\(" | sed -E 's/.*[ *&]([A-Za-z0-9_]+)\($/\1/'
}
{
    names_before QVO_API "$2"/qvo/capi/*.h
    names_before static "$2/qvo/private.h" | sed 's/^/SdkPrivateCallConfManager::/'
    echo qvoconflogic::ConfServiceMgr::GetConfService
} | sort -u >"$work/declared"
nm -DC --defined-only "$1" | sed -E 's/^[0-9a-f]* . //; s/\(.*//; s/\[abi.*//' | sort -u >"$work/exported"
[ "$(wc -l <"$work/declared")" -gt 400 ]
diff "$work/declared" "$work/exported"
