#!/usr/bin/env bash
# What the folders may know of each other. Prints each breach, then "N passed, N failed".
cd "$(dirname "$0")/.." || exit 1
passed=0 failed=0
never() {   # WHY PATTERN FILES...
    local why=$1 pattern=$2
    shift 2
    if grep -rnP "$pattern" "$@"; then echo "    $why"; failed=$((failed + 1)); else passed=$((passed + 1)); fi
}
never "engine/ knows nothing of the game" '#include "(game|tests)/' engine
never "game/ reaches libraries only through the engine" '#include <(SDL|GLES|GL/|EGL|box2d|ft2build|freetype|nlohmann|stb)' game
never "headers in game/ forward-declare managers (their interfaces are fine); only .cpp files include them" \
    '#include "game/.*/(IAPManager|(?!I[A-Z])\w*Manager)\.h"' game --include='*.h'
echo "$passed passed, $failed failed"
[ "$failed" = 0 ]
