#!/usr/bin/env bash
# Compiles by itself each file that has changed in the last day: in the batches of a build, a missing include goes unseen.
# Prints the errors, then "N passed, N failed".
. "$(dirname "$(readlink -f "$0")")/setup.sh"
cd "$root"
[ -e .git ] || { echo "0 passed, 0 failed"; exit; }   # in a downloaded archive, there is no git to ask
wait_for_other_builds
last=$(git rev-list -1 --before="1 day ago" HEAD)
[ -n "$last" ] || last=$(git hash-object -t tree /dev/null)    # a clone without history doesn't tell what has changed: all files count
# A header that a source file includes first is checked with that file.
changed=$(git diff --name-only --diff-filter=d "$last" -- "*.cpp" "*.h" | sed "p; s/\.h$/.cpp/" | sed "s|.*|CMakeFiles/alone.dir/&.o|" | sort -u)
files=$(ninja -C build -t targets all | sed -n "s/^\(CMakeFiles\/alone\.dir\/.*\): .*/\1/p" | sort | comm -12 - <(echo "$changed"))
count=$(wc -w <<<"$files") errors=""
[ "$count" = 0 ] || errors=$(ninja -C build -k 0 --quiet $files) || echo "$errors"
failed=$(grep -c "^FAILED:" <<<"$errors") || true
echo "$((count - failed)) passed, $failed failed"
[ "$failed" = 0 ]
