# Leaves Norvo in its user's desktop: an entry in the menu, its icon, and the type of its archives, which open by a double
# click. Only what isn't there yet is written. Wants the folder of the sources in $top and the program in $1.
leave_in_desktop() {
    local data=${XDG_DATA_HOME:-$HOME/.local/share} entry changed=
    entry=$(<"$top/tools/desktop/norvo.desktop")
    place "$data/applications/norvo.desktop" <<<"${entry//@PROGRAM@/$1}"
    place "$data/icons/hicolor/scalable/apps/norvo.svg" <"$top/tools/desktop/norvo.svg"
    place "$data/mime/packages/norvo.xml" <"$top/tools/desktop/norvo.xml"
    [ -n "$changed" ] || return 0
    ! command -v update-mime-database || update-mime-database "$data/mime"
    ! command -v update-desktop-database || update-desktop-database "$data/applications"
    ! command -v gio || gio mime application/x-norvo-archive norvo.desktop
}

# Standard input into the file, unless it says that already.
place() {
    local text
    text=$(cat)
    [ "$text" != "$(cat "$1" 2>/dev/null)" ] || return 0
    mkdir -p "$(dirname "$1")" && printf '%s\n' "$text" >"$1"
    changed=yes
}
