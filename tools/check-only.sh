#!/usr/bin/env bash
# Stands before a compiler call: looks for errors, and makes no code. The object file stays empty.
"$@" -fsyntax-only || exit
while [ "$1" != -o ]; do shift; done
: >"$2"
