# Shared by the commands of the top folder: installs what is missing and builds.

packages="g++ cmake ninja-build ccache pkg-config qt6-base-dev libsqlite3-dev libsodium-dev zlib1g-dev
    libyaml-cpp-dev libgtest-dev libqt6widgets6 libqt6printsupport6 fonts-roboto-unhinted poppler-utils"

install_missing() {
    local missing=() package
    for package in $packages; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Norvo needs these packages: ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || { echo "Install them as the administrator, then try again." >&2; exit 1; }
        echo "Installing them asks for the administrator's password."
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get update -q
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}"
}

# build KIND [cmake options] [--target NAME]: builds into build/KIND and is silent while all goes well.
build() {
    install_missing
    local kind=$1 options=() target=()
    shift
    while [ $# -gt 0 ]; do
        case "$1" in
            --target) target=(--target "$2"); shift 2 ;;
            *) options+=("$1"); shift ;;
        esac
    done
    mkdir -p "build/$kind"
    local log="build/$kind/build.log"
    if ! { cmake -G Ninja -S . -B "build/$kind" "${options[@]}" && cmake --build "build/$kind" "${target[@]}"; } >"$log" 2>&1; then
        grep -nE 'error|Error|FAILED' "$log" | head -n 40 >&2
        echo "The build failed; all of it stands in $log." >&2
        exit 1
    fi
}
