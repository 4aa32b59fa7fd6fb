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
    if ! { cmake --preset "$preset" && cmake --build "build/$preset" ${1:+--target "$@"}; } >"$log" 2>&1; then
        grep -v '^\[[0-9]*/[0-9]*\] ' "$log" | tail -n 200
        rm -f "$log"
        return 1
    fi
    rm -f "$log"
}

game_port=30000
# Says which checkout the servers have their content from: all of them use the same ports.
served=${XDG_DATA_HOME:-$HOME/.local/share}/ombrin-served.txt

are_servers_on() {
    (: <"/dev/tcp/127.0.0.1/$game_port") 2>/dev/null
}

# Plays the servers for clients of this machine, until its input ends. Packed content has the time of its packing as its
# version, so that a client with an older copy updates.
serve_content() {
    local packages=build/dev/packaged/DataAndroid
    if ! are_servers_on; then
        mkdir -p "${served%/*}"
        echo "$PWD" >"$served"
    fi
    exec build/dev/dev_server content/server/world.txt "$game_port" content/startup "$packages" \
        "$(stat -c %Y "$packages/newfilelist")" "${XDG_DATA_HOME:-$HOME/.local/share}/ombrin-players.txt"
}
