# Sourced by phone. Makes the compiler for browsers and the game's libraries, in a folder that all checkouts share. They come
# from Debian 13, as Debian 12's compiler lacks parts of C++20. Nothing is installed: its packages are only unpacked there.
cache=${BITSPRINT_CACHE:-${XDG_CACHE_HOME:-~/.cache}/bitsprint}

# COMMAND...: runs it in the unpacked Debian, where /game is this checkout.
inside() {
    local user=--map-root-user
    unshare $user --mount true 2>/dev/null || user=""     # root can do without
    unshare $user --mount bash -ec '
        for folder in proc dev sys; do mount --rbind "/$folder" "$1/$folder"; done
        mount --rbind "$2" "$1/game"
        mount -t tmpfs tmpfs "$1/tmp"
        exec /usr/sbin/chroot "$1" /usr/bin/env -i --chdir=/game PATH=/usr/bin:/usr/share/emscripten HOME=/tmp TERM="$TERM" \
            EM_COMPILER_WRAPPER=/usr/bin/ccache CCACHE_DIR=/ccache CCACHE_MAXSIZE=1G CCACHE_BASEDIR=/game \
            CFLAGS="-w -fwasm-exceptions" CXXFLAGS="-w -fwasm-exceptions" "${@:3}"' - "$toolchain" "$root" "$@"   # everything must agree on exceptions
}

make_toolchain() {
    local sysroot=/usr/share/emscripten/cache/sysroot
    rm -rf "$toolchain"
    apt-config dump | grep "^Acquire::.*Proxy" >"$cache/apt.conf" || true
    # Packages come from where this machine gets its own.
    mmdebstrap --mode=chrootless --variant=extract --aptopt="$cache/apt.conf" \
        --include=emscripten,cmake,ninja-build,ccache,bash,coreutils,dash,libfast-float-dev,nlohmann-json3-dev,libstb-dev,libdeflate-tools,iproute2,qrencode \
        --extract-hook='
            mkdir "$1/src"; cd "$1/src"; export APT_CONFIG=$MMDEBSTRAP_APT_CONFIG
            sed -i "p; s/^deb /deb-src /" ../etc/apt/sources.list; apt-get update
            apt-get source --download-only --tar-only freetype libsdl2 box2d lz4
            apt-get download libfreetype-dev libsdl2-dev libbox2d-dev liblz4-dev   # only for their copyright files' \
        trixie "$toolchain" $(apt-get indextargets --format '$(REPO_URI)' 'Label: Debian' | head -n 1)
    cd "$toolchain"
    mkdir -p proc dev sys tmp game ccache
    for package in src/*.deb; do dpkg-deb --fsys-tarfile "$package" | tar x --no-same-owner ./usr/share/doc; done
    find usr/share/doc -type f ! -name copyright -delete                       # pack.py publishes some of these
    # Two thirds of it are variants of the compiler's libraries that the game doesn't use.
    rm -rf usr/share/{man,locale,emscripten/test} ".$sysroot"/lib/wasm32-emscripten/{lto,pic,lto-pic,*-mt*,*-ww*,*san*}

    cp -r usr/include/{fast_float,nlohmann,stb} ".$sysroot/include/"           # nothing to compile
    cp -r usr/share/cmake/nlohmann_json ".$sysroot/lib/cmake/"
    for source in src/*.tar.*; do tar xf "$source" -C src --no-same-owner; done
    find src -xtype l -delete                                                  # broken links, which stop the next step
    inside bash -euc '
        cd /src
        # SDL makes very many checks before it compiles, so the list of sources that comes with the compiler is used instead.
        EM_FROZEN_CACHE= EM_CACHE=/usr/share/emscripten/cache EMCC_LOCAL_PORTS=sdl2=$(echo $PWD/SDL2-*) embuilder build sdl2
        build() {
            emcmake cmake -S "$1" -B "build-${1%%-*}" -G Ninja -DCMAKE_BUILD_TYPE=Release -DCMAKE_POLICY_VERSION_MINIMUM=3.5 -DCMAKE_INSTALL_LIBDIR=lib/wasm32-emscripten "${@:2}"
            ninja -C "build-${1%%-*}" install
        }
        build lz4-*/build/cmake -DLZ4_BUILD_CLI=OFF -DLZ4_BUILD_LEGACY_LZ4C=OFF -DBUILD_SHARED_LIBS=OFF
        build freetype-* -DFT_DISABLE_{ZLIB,BZIP2,PNG,HARFBUZZ,BROTLI}=ON
        build box2d-* -DBOX2D_BUILD_UNIT_TESTS=OFF -DBOX2D_BUILD_TESTBED=OFF'
    sed -i "/COMPILE_OPTIONS/d; s|-sUSE_SDL=2|$sysroot/lib/wasm32-emscripten/libSDL2.a|" ".$sysroot/lib/cmake/SDL2/sdl2-config.cmake"
    rm -rf src ".$sysroot"/../ports*
    touch whole
}
recipe=$(declare -f inside make_toolchain)
toolchain=$cache/toolchain-$(sha256sum <<<"$recipe" | cut -c 1-12)             # a changed recipe makes a new one

fail() { echo "$1" >&2; exit 1; }

ready_toolchain() {
    [ ! -e "$toolchain/whole" ] || { touch "$toolchain"; return; }
    mkdir -p "$cache"
    local lock log=$cache/toolchain.log
    exec {lock}>"$cache/lock"
    flock --nonblock "$lock" || { echo "Another checkout is making the toolchain: waiting for it"; flock "$lock"; }
    if [ ! -e "$toolchain/whole" ]; then
        find "$cache" -maxdepth 1 -name "toolchain-*" -mtime +30 -exec rm -rf {} +    # last used a month ago
        [ "$(df --output=avail "$cache" | tail -n 1)" -gt 4000000 ] || fail "The toolchain needs 4 GB in $cache: make room, or set BITSPRINT_CACHE to another folder."
        unshare --map-root-user --mount true 2>/dev/null || unshare --mount true 2>/dev/null || fail "The toolchain needs mounts of its own, which this machine allows only to root."
        packages="mmdebstrap xz-utils" install_packages
        echo "Making the compiler for browsers, once for all checkouts. It takes about 5 minutes."
        export root cache toolchain
        bash -euo pipefail -c "$recipe; make_toolchain" >"$log" 2>&1 </dev/null ||
            fail "The compiler for browsers could not be made. Is there a connection to Debian's packages? The end of $log says more."
    fi
    exec {lock}>&-
}
