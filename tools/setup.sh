# Sourced by the commands at the root. Brings this machine and the build up to date; when both are, it takes no time.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
packages="libsdl2-dev libbox2d-dev libfreetype-dev liblz4-dev nlohmann-json3-dev libstb-dev libvorbis-dev ninja-build mold ccache librsvg2-bin"

install_packages() {
    local installed missing="" package
    installed=$(dpkg-query -W -f '${Package}/${db:Status-Status} ' $packages 2>/dev/null || true)
    for package in $packages; do
        [[ " $installed" == *" $package/installed "* ]] || missing+=" $package"
    done
    [ -n "$missing" ] || return 0

    echo "Installing$missing"
    local sudo="" get="apt-get install -y --no-install-recommends $missing"
    [ "$(id -u)" = 0 ] || sudo=sudo
    # The package lists may be missing or old: only then are they fetched.
    $sudo env DEBIAN_FRONTEND=noninteractive $get >/dev/null 2>&1 || {
        $sudo apt-get update >/dev/null && $sudo env DEBIAN_FRONTEND=noninteractive $get >/dev/null
    } || {
        echo "These packages are missing and could not be installed here:$missing" >&2
        echo "Install them and try again:  apt-get install$missing" >&2
        exit 1
    }
}

# build TARGET...
build() {
    install_packages
    export CCACHE_BASEDIR=$root
    [ -f "$root/build/build.ninja" ] || cmake -S "$root" -B "$root/build" -G Ninja >/dev/null
    if [ -t 1 ]; then ninja -C "$root/build" "$@"; else ninja -C "$root/build" --quiet "$@" | sed '/no work to do/d'; fi
}
