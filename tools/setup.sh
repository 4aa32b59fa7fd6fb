# Sourced by run, serve, test and bench: what they share.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# Installs the packages of packages.txt that are missing. Needs root and the network only when some are.
install_packages() {
    local wanted installed missing=() package
    mapfile -t wanted < <(sed 's/ *#.*//; /^$/d' packages.txt)
    installed=$(dpkg-query -W -f='<${Package} ${db:Status-Status}>' "${wanted[@]}" 2>/dev/null) || true
    for package in "${wanted[@]}"; do
        [[ $installed == *"<$package installed>"* ]] || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing: ${missing[*]}"
    local sudo=''
    [ "$(id -u)" -eq 0 ] || sudo=sudo
    $sudo apt-get update -qq
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build PRESET [TARGET...]: configures where that is due and builds; prints the steps only when something fails.
build() {
    local preset=$1 log
    shift
    log=$(mktemp)
    echo "Building ($preset)"
    mkdir -p "build/$preset"
    # Two builds at once would write the same files.
    if ! { flock 9 && cmake --preset "$preset" && cmake --build "build/$preset" ${1:+--target "$@"}; } \
        9<"build/$preset" >"$log" 2>&1; then
        grep -v '^\[[0-9]*/[0-9]*\] ' "$log" | tail -n 200
        rm -f "$log"
        return 1
    fi
    rm -f "$log"
}

# What the servers and those who play with them keep.
kept=${XDG_DATA_HOME:-$HOME/.local/share}

# ask_servers checkout: where they have their content from; all of them use the same ports. ask_servers input: the file
# that they read. Fails while no servers answer, also when a foreign program does. This port opens after the others.
ask_servers() {
    curl --silent --fail --noproxy '*' --max-time 5 "http://127.0.0.1:8090/$1"
}

# Plays the servers for clients of this machine, until its input ends. Packed content has the time of its packing as its
# version, so that a client with an older copy updates.
serve_content() {
    local packages=build/dev/packaged/DataAndroid
    mkdir -p "$kept"
    exec build/dev/dev_server content/server/world.txt 30000 content/startup "$packages" \
        "$(stat -c %Y "$packages/newfilelist")" "$kept/ombrin-players.txt"
}
