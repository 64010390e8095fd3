# Sourced by the commands at the root. Brings this machine and the build up to date; when both are, it takes no time.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
packages="libsdl2-dev libbox2d-dev libfreetype-dev liblz4-dev nlohmann-json3-dev libfast-float-dev libstb-dev libvorbis-dev ninja-build ccache librsvg2-bin"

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

# help ARGUMENT... <TEXT: shows the text and ends, if one of them asks for it
help() { [[ " $* " != *" --help "* ]] || { cat; exit; }; }

# Two builds at once would break each other's files. This one has the folder until the shell ends that called it.
wait_for_other_builds() {
    mkdir -p "$root/build"
    local lock
    exec {lock}>"$root/build/lock"
    flock --nonblock "$lock" || { echo "Another build is running here: waiting for it"; flock "$lock"; }
}

# build TARGET...
build() (
    cd "$root"   # CMake would take over the name of a link that leads here
    if [[ $root == *[\;\#\[\]\|\"\\\*\?\<\>\$]* ]]; then
        echo "The game can't be built in $root: rename the folder, so that its path has none of ; # [ ] | \" \\ * ? < > \$" >&2
        exit 1
    fi
    install_packages
    wait_for_other_builds
    # Clones share what is compiled. But what was compiled in a folder with a space names that folder for ever, and other clones
    # would miss their own changes: such a folder shares nothing.
    export CCACHE_BASEDIR=$root CCACHE_NAMESPACE=bitsprint
    [[ $root != *[![:alnum:]/._-]* ]] || CCACHE_NAMESPACE=$root
    [ -w "${HOME:-/}" ] || export HOME=$root/build   # ccache needs one, and a container's user often has none
    # A build that was moved or copied still names the old folder's sources.
    grep -qsFx "CMAKE_HOME_DIRECTORY:INTERNAL=$root" build/CMakeCache.txt || rm -f build/build.ninja
    [ -f build/build.ninja ] || cmake --fresh -S . -B build -G Ninja >/dev/null
    if [ -t 1 ]; then ninja -C build "$@"; else ninja -C build --quiet "$@" | sed '/no work to do/d'; fi
)
