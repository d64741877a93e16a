# What the commands share. They read it with `source`, and call:
#     install_packages play serve   the lists in tools/packages/ that they need
#     set_up CONFIGURE_PRESET BUILD_PRESET
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

say() { echo "== $*" >&2; }

missing_packages() {
    local installed
    installed=$(dpkg-query --show --showformat='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p')
    grep -vxFf <(echo "$installed") <(cd "$root/tools/packages"; sort -u "${@/%/.txt}") || true
    # Debian's npm conflicts with a Node.js from elsewhere, so these two are taken only where there is none.
    command -v node >/dev/null || echo nodejs
    command -v npm >/dev/null || echo npm
}

install_packages() {
    if ! command -v dpkg-query >/dev/null; then
        say "This is no Debian: going on, in the hope that what tools/packages/ lists is installed."
        return
    fi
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
    local apt=("${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=300 -o Dpkg::Use-Pty=0)
    "${apt[@]}" -qq update || say "Some package lists could not be fetched: trying with those at hand."
    local megabytes
    megabytes=$("${apt[@]}" -qq --print-uris "${install[@]}" "${missing[@]}" |
        awk '{ sum += $3 } END { printf "%d", (sum + 999999) / 1e6 }')
    say "Installing them: $megabytes MB to download."
    # Nothing of the player's is removed unasked: apt stops instead, and says what is in the way.
    "${apt[@]}" -qq --yes --no-remove "${install[@]}" "${missing[@]}" >/dev/null
    rm -f "$root"/build/*/build.ninja  # so that the next build looks for libraries anew
}

build() {
    # Newer than none, too. An old cache would keep what the presets no longer say.
    if [ CMakePresets.json -nt "build/$1/build.ninja" ]; then
        say "Building in build/$1; the first time takes a few minutes."
        cmake --fresh --preset "$1" --log-level=WARNING >/dev/null
    fi
    # A compiler takes up to a gigabyte.
    local cores gigabytes
    cores=$(nproc)
    gigabytes=$(awk '/^MemTotal/ { print int($2 / 1e6) + 1 }' /proc/meminfo 2>/dev/null || echo "$cores")
    cmake --build --preset "$2" --parallel "${CMAKE_BUILD_PARALLEL_LEVEL:-$((cores < gigabytes ? cores : gigabytes))}" >&2
}

set_up() {
    (cd "$root"; build "$1" "$2")
    [ -d "$root/build/made" ] || say "Making the pictures and the sounds."
    "$root/tools/make" >&2
}
