# What the commands share. They read it with `source`, and call:
#     install_packages play serve   the lists in tools/packages/ that they need
#     set_up CONFIGURE_PRESET BUILD_PRESET [PROGRAM]   which other users may start, too, once it is built
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

say() { echo "== $*" >&2; }

# Keeps a folder for the rest of this shell and of what it starts: two commands at once would take each other's files away.
hold() {
    mkdir -p "$1" || return
    exec 9<"$1"
    # Any other status: no folder can be held there, as on some network drives.
    flock --timeout 2 --conflict-exit-code 75 9 2>/dev/null || (($? != 75)) || {
        say "Waiting for another command, which is at work in $1."
        flock 9
    }
}

missing_packages() {
    local installed
    installed=$(dpkg-query --show --showformat='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p')
    grep -vxFf <(echo "$installed") <(cd "$root/tools/packages"; sort -u "${@/%/.txt}") || true
    # Debian's npm conflicts with a Node.js from elsewhere, so these two are taken only where there is none.
    command -v node >/dev/null || echo nodejs
    command -v npm >/dev/null || echo npm
}

install_packages() (
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian: going on, in the hope that what tools/packages/ lists is installed."
        return
    fi
    hold "$root/tools/packages"
    local missing as_root=() install=(install --no-install-recommends)
    mapfile -t missing < <(missing_packages "$@")
    ((${#missing[@]})) || return 0

    say "Missing packages: ${missing[*]}"
    if ((EUID != 0)); then
        as_root=(sudo)
        if ! sudo true 2>/dev/null; then
            say "Run this as root, then try again:"
            echo "apt-get update && apt-get ${install[*]} ${missing[*]}" >&2
            exit 1
        fi
    fi
    # Nothing of the player's is removed unasked: apt stops instead, and says what is in the way.
    install+=(--yes --no-remove)
    local apt=(apt-get -qq -o DPkg::Lock::Timeout=300 -o Dpkg::Use-Pty=0) megabytes
    as_root+=(env DEBIAN_FRONTEND=noninteractive)
    # Without our hold on the folder, which a service that gets installed would keep for as long as it runs.
    load() { "${as_root[@]}" bash -s -- "${apt[@]}" "$@" <"$root/tools/unless_silent" >/dev/null 9<&-; }

    load update || say "Some package lists could not be fetched: trying with those at hand."
    if [ -z "$(apt-get indextargets)" ]; then
        say "There are no package lists at all. Try again once the network reaches the package server."
        exit 1
    fi
    megabytes=$("${as_root[@]}" "${apt[@]}" --print-uris "${install[@]}" "${missing[@]}" |
        awk '{ sum += $3 } END { printf "%d", (sum + 999999) / 1e6 }')
    say "Installing them: $megabytes MB to download."
    load -o Debug::NoLocking=1 --download-only "${install[@]}" "${missing[@]}"
    "${as_root[@]}" "${apt[@]}" "${install[@]}" "${missing[@]}" >/dev/null 9<&-
)

# Whether one of our packages came in after a file was made, whoever installed it: libraries are then looked for anew. One that a
# wrong clock has dated in the future would be newer at each start.
packages_since() {
    find /var/lib/dpkg/info -name '*.list' -newer "$1" ! -newermt now -printf '%f\n' 2>/dev/null |
        sed -E 's/(:[^:]*)?\.list$//' | grep -xFf <(cat tools/packages/*.txt) >/dev/null
}

# What root makes in a user's folder is that user's. Some drives know no owners.
hand_over() { ((EUID)) || [ -O "$root" ] || chown --recursive --reference="$root" "$root/build" "$root/tools" 2>/dev/null || true; }

build() (
    trap hand_over EXIT
    hold "build/$1"
    # What a wrong clock has dated in the future, ninja would build, or be configured for, again and again.
    find . \( -path ./.git -o -path ./build \) -prune -o -newermt now -exec touch -c {} + 2>/dev/null || true
    # What was built at that time would pass for newer than all that is changed or fetched from now on.
    [ -z "$(find "build/$1"/{build.ninja,.ninja_log} -newermt now 2>/dev/null)" ] || rm -f "build/$1"/{build.ninja,.ninja_log}
    # Newer than none, too. An old cache would keep what the presets no longer say.
    if [ CMakePresets.json -nt "build/$1/build.ninja" ] || packages_since "build/$1/build.ninja"; then
        say "Building in build/$1; the first time takes a few minutes."
        (hold tools/packages; cmake --fresh --preset "$1" --log-level=WARNING >/dev/null)  # while no library comes in
    fi
    # A compiler takes up to a gigabyte.
    local cores gigabytes
    cores=$(nproc)
    gigabytes=$(awk '/^MemTotal/ { print int($2 / 1e6) + 1 }' /proc/meminfo 2>/dev/null || echo "$cores")
    cmake --build --preset "$2" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$((cores < gigabytes ? cores : gigabytes))}" >&2
)

set_up() (
    cd "$root"
    mkdir -p "build/$1" build/made 2>/dev/null || true
    if [ ! -w "build/$1" ] || [ ! -w build/made ]; then
        local owner
        owner=$(stat --format=%U build 2>/dev/null || stat --format=%U .)
        if (($# < 3)); then
            say "Only $owner can run $0 in this folder."
            exit 1
        elif [ ! -x "build/$1/$3" ]; then
            say "Only $owner can build in this folder, and has to run $0 once, then: chmod -R a+rX build"
            exit 1
        fi
        say "Only $owner can build in this folder: starting what is there."
        return
    fi
    # A service's user has no home folder, where ccache and npm would keep their files.
    [ -w "${HOME:-}" ] || export HOME=$root/build/home
    build "$1" "$2"
    trap hand_over EXIT
    [ -d build/made/pictures ] || say "Making the pictures and the sounds."
    tools/make >&2
)
