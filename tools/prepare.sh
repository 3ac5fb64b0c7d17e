# Shared by the commands of the top folder, which name it in $top: installs what is missing and builds.

packages="g++ lld clang-format cmake ninja-build ccache pkg-config qt6-base-dev libsqlite3-dev libsodium-dev zlib1g-dev
    libyaml-cpp-dev libgtest-dev libqt6widgets6 libqt6printsupport6 qt6-translations-l10n
    libasio-dev libssl-dev libcurl4-openssl-dev libftp-dev libxml2-dev libxml2-utils fonts-roboto-unhinted poppler-utils"

jobs=${JOBS:-$(nproc)}

install_missing() {
    local missing=() package
    for package in $packages; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local as_root=()
    if [ "$(id -u)" -ne 0 ]; then
        if ! command -v sudo >/dev/null; then
            echo "Norvo needs packages that are missing here. As the administrator, run:" >&2
            echo "  apt-get install --no-install-recommends ${missing[*]}" >&2
            exit 1
        fi
        echo "Norvo needs these packages; installing them asks for your password: ${missing[*]}" >&2
        as_root=(sudo)
    else
        echo "Installing what Norvo needs: ${missing[*]}" >&2
    fi
    "${as_root[@]}" apt-get update -q
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}"
}

# What the compilers, the linker or CMake complained of, without their command lines.
show_complaints() {
    local lines
    lines=$(grep -E -A 5 '(error|Error)( at .*)?:|undefined reference|Killed|\.yaml:[0-9]+: ' "$1" \
        | grep -vE '^--$|^\[[0-9]+/|^FAILED|^ninja: build stopped|-o .* -c ' | cut -c 1-300) || lines=$(tail -n 20 "$1")
    head -n 40 <<<"$lines"
}

# build KIND [cmake options] [--target NAME]: builds into build/KIND and is silent while all goes well.
build() {
    install_missing
    local folder="$top/build/$1" options=() target=()
    shift
    while [ $# -gt 0 ]; do
        case "$1" in
            --target) target+=(--target "$2"); shift 2 ;;
            *) options+=("$1"); shift ;;
        esac
    done
    mkdir -p "$folder"
    [ -e "$folder/build.ninja" ] || echo "Building Norvo for the first time takes some minutes." >&2
    local log="$folder/build.log"
    if ! { { [ -e "$folder/build.ninja" ] || cmake -G Ninja -S "$top" -B "$folder" "${options[@]}"; } \
        && cmake --build "$folder" -j "$jobs" "${target[@]}"; } >"$log" 2>&1; then
        show_complaints "$log" >&2
        echo "The build failed; all of it stands in $log." >&2
        exit 1
    fi
}
