#!/usr/bin/env bash
# Put before a compiler call: only checks for errors. The object file stays empty.
"$@" -fsyntax-only || exit
while [ "$1" != -o ]; do shift; done
: >"$2"
