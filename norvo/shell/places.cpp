#include "norvo/shell/places.h"

#include "kt4/base/memory.h"
#include "kt4/platform/desktop.h"
#include "norvo/session/session.h"
#include "norvo/shell/settings.h"

#include <map>

namespace norvo {

static std::map<int, Rect> places;

// ---- The stored table: a head that counts the entries, then each member with its window's edges

static constexpr std::size_t entry_length = 12;
static constexpr std::int16_t format = 378;

void restore_preferred_window_rects()
{
    places.clear();
    const std::vector<std::byte> table = window_places_setting();
    if (table.size() < entry_length || load_little<std::int16_t>(&table[4]) != format)
        return;
    const auto count = static_cast<std::size_t>(std::max(0, load_little<std::int32_t>(table.data())));
    for (std::size_t i = 1; i <= count && (i + 1) * entry_length <= table.size(); ++i) {
        const std::byte* entry = &table[i * entry_length];
        const auto edge = [entry](int n) { return int {load_little<std::int16_t>(entry + 4 + 2 * n)}; };
        const Rect place {edge(0), edge(1), edge(2), edge(3)};
        if (place.width() > 0 && place.height() > 0)
            places[load_little<std::int32_t>(entry)] = place;
    }
}

void save_preferred_window_rects()
{
    std::vector<std::byte> table((places.size() + 1) * entry_length);
    store_little<std::int32_t>(table.data(), static_cast<std::int32_t>(places.size()));
    store_little<std::int16_t>(&table[4], format);
    std::byte* entry = table.data();
    for (const auto& [member, place] : places) {
        entry += entry_length;
        store_little<std::int32_t>(entry, member);
        int edge = 2;
        for (const int value : {place.top, place.left, place.bottom, place.right})
            store_little<std::int16_t>(entry + 2 * edge++, static_cast<std::int16_t>(value));
    }
    keep_window_places(table);
}

// ---- Windows

// A smaller desk than last time must still show where to take hold of the window.
static bool can_be_reached(const Rect& place)
{
    constexpr int grip = 4;
    const Size desk = platform::desk_size();
    return place.left + grip >= 0 && place.top + grip >= 0 && place.left + grip < desk.width
        && place.top + grip < desk.height;
}

std::int32_t keep_place(
    MBProc procedure, int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const bool concerned
        = (message == MBMessage::open || message == MBMessage::close) && archive_of_member(member);
    Window* const before = concerned ? member_window(member) : nullptr;
    const Rect left_at = before ? before->content() : Rect {};
    const std::int32_t answer = procedure(member, message, parameter, data);
    Window* const after = concerned ? member_window(member) : nullptr;
    if (before && !after) {
        places[member] = left_at;
    } else if (after && !before) {
        if (const auto kept = places.find(member); kept != places.end() && can_be_reached(kept->second))
            MBExec(member, MBMessage::move, 0, reinterpret_cast<std::intptr_t>(&kept->second));
    }
    return answer;
}

}
