# Sourced by ./play and ./check: installs what the machine lacks and builds.

prepare_machine() {
    local wanted missing=() package as_root=()
    mapfile -t wanted < packages.txt
    for package in "${wanted[@]}"; do
        [ -e "/var/lib/dpkg/info/$package.list" ] || [ -e "/var/lib/dpkg/info/$package:amd64.list" ] ||
            [ -e "/var/lib/dpkg/info/$package:arm64.list" ] || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    if [ "$(id -u)" -ne 0 ]; then
        if sudo -n true 2>/dev/null; then
            as_root=(sudo)
        else
            echo "Please install these packages first: ${missing[*]}" >&2
            exit 1
        fi
    fi
    echo "Installing ${missing[*]}"
    "${as_root[@]}" apt-get update -qq
    DEBIAN_FRONTEND=noninteractive "${as_root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build PRESET [TARGET...]
build() {
    local preset=$1 target targets=()
    shift
    for target in "$@"; do targets+=(--target "$target"); done
    # Lets the compiler cache find what another checkout has compiled.
    export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
    [ -e "build/$preset/build.ninja" ] || cmake --preset "$preset" >/dev/null
    cmake --build --preset "$preset" "${targets[@]}"
}
