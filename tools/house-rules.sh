#!/usr/bin/env bash
# Checks which folders include from which. Prints each breach, then "N passed, N failed".
cd "$(dirname "$0")/.." || exit 1
passed=0 failed=0
never() {   # WHY PATTERN FILES...
    local why=$1 pattern=$2
    shift 2
    if grep -rnP "$pattern" "$@"; then echo "    $why"; failed=$((failed + 1)); else passed=$((passed + 1)); fi
}
never "engine/ knows nothing of the game" '#include "(game|tests)/' engine
never "game/ reaches libraries only through the engine" '#include <(SDL|GLES|GL/|EGL|box2d|ft2build|freetype|nlohmann|stb|lz4)' game
never "headers in game/ forward-declare managers (their interfaces are fine); only .cpp files include them" \
    '#include "game/.*/(IAPManager|(?!I[A-Z])\w*Manager)\.h"' game --include='*.h'

# The folders of a layer stand on floors: each folder may include from its own floor and from those below.
keep_floors() {   # LAYER FLOOR..., from the lowest one up
    local layer=$1 folder above folders
    shift
    for folder in "$layer"/*/; do
        [[ " $* " == *" $(basename "$folder") "* ]] && continue
        echo "$folder has no floor in tools/house-rules.sh"
        failed=$((failed + 1))
    done
    while [ $# -gt 1 ]; do
        read -ra folders <<<"$1"
        above=${*:2}
        never "the folders on this floor know nothing of those above: $1" "#include \"$layer/(${above// /|})/" "${folders[@]/#/$layer/}"
        shift
    done
}
keep_floors engine \
    "base" \
    "scene input storage" \
    "sound physics" \
    "platform" \
    "draw" \
    "text" \
    "ui" \
    "skeleton"
keep_floors game \
    "core" \
    "modifiers analytics" \
    "economy" \
    "exploits" \
    "profile" \
    "ui uifx worldfx ads achievements" \
    "level" \
    "camera" \
    "player pet pickups hazards platforms placeables enemies decorations" \
    "powerups" \
    "run" \
    "editmode tutorial" \
    "cards store" \
    "hud menus microgames" \
    "customise" \
    "boot" \
    "debug"
echo "$passed passed, $failed failed"
[ "$failed" = 0 ]
