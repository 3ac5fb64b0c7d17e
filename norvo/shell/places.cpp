#include "norvo/shell/places.h"

#include "kt4/base/memory.h"
#include "kt4/files/preferences.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/member_calls.h"
#include "norvo/cards/list_window.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <vector>

namespace norvo {

static std::map<int, Rect> places;

// ---- The stored table: a head that counts the entries, then each member with its window's edges

static constexpr Code table_type = id("PRCT");
static constexpr std::size_t entry_length = 12;
static constexpr std::int16_t present_format = 378;

// Their windows have grown since the table had this format.
static bool has_changed_since(std::int16_t format, int member)
{
    static constexpr int since_first[] = {138, 141, 142, 153, 165, 176, 179, 245};
    if (format == present_format)
        return false;
    return member == 154 || member == 155
        || (format == 0 && std::ranges::find(since_first, member) != std::end(since_first));
}

void restore_preferred_window_rects(const SRResFile& settings)
{
    places.clear();
    std::span<const std::byte> table;
    if (SRLoadResource(settings, table_type, 1, table) < 0 || table.size() < entry_length)
        return;
    const auto count = load_little<std::int32_t>(table.data());
    const auto format = load_little<std::int16_t>(&table[4]);
    if (count < 0 || static_cast<std::size_t>(count) >= table.size() / entry_length)
        return;
    for (auto rest = table.subspan(entry_length, static_cast<std::size_t>(count) * entry_length);
         !rest.empty(); rest = rest.subspan(entry_length)) {
        const auto member = load_little<std::int32_t>(rest.data());
        const auto edge = [&](std::size_t n) { return int {load_little<std::int16_t>(&rest[4 + 2 * n])}; };
        const Rect place {edge(0), edge(1), edge(2), edge(3)};
        if (place.width() > 0 && place.height() > 0 && !has_changed_since(format, member))
            places[member] = place;
    }
}

Result save_preferred_window_rects(SRResFile& settings)
{
    std::vector<std::byte> table((places.size() + 1) * entry_length);
    store_little<std::int32_t>(table.data(), static_cast<std::int32_t>(places.size()));
    store_little<std::int16_t>(&table[4], present_format);
    std::byte* entry = table.data();
    for (const auto& [member, place] : places) {
        entry += entry_length;
        store_little<std::int32_t>(entry, member);
        std::byte* edge = entry + 4;
        for (const int value : {place.top, place.left, place.bottom, place.right}) {
            store_little<std::int16_t>(edge, static_cast<std::int16_t>(value));
            edge += sizeof(std::int16_t);
        }
    }
    return SR_write_res_in_generic_prefs(settings, table_type, 1, table);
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

// Where the window opens again, if the settings and a smaller desk let it.
static const Rect* kept_place(int member)
{
    const auto kept = places.find(member);
    if (kept == places.end() || is_on(program_option::forget_places) || !can_be_reached(kept->second))
        return nullptr;
    return &kept->second;
}

static bool buries_another(const Window& window, const Rect& place)
{
    constexpr int near = 12;
    return std::ranges::any_of(platform::windows(), [&](const Window* other) {
        const Rect there = other->content();
        return other != &window && std::abs(there.top - place.top) < near
            && std::abs(there.left - place.left) < near;
    });
}

static constexpr int edge = 8;  // that windows keep from the desk's

// Each list leaves the titles of those behind it in sight; the last ones grow shorter for that.
static Rect cascaded(const Window& window, Rect place)
{
    constexpr int step = 30, shortest = 300;
    const Size desk = platform::desk_size();
    while (buries_another(window, place) && place.top + step + shortest < desk.height)
        place = place.moved(step, step);
    place.bottom = std::min(place.bottom, desk.height - edge);
    return place;
}

struct Opening {
    Rect place;
    Size desk;
};
static std::map<int, Opening> openings;

static void note_opening(int member)
{
    openings[member] = {MBMemberPtr(member)->window->content(), platform::desk_size()};
}

// A desk that has got another size since has moved its windows itself.
static bool was_moved_by_hand(int member, const Rect& now)
{
    const Opening& opening = openings[member];
    return now != opening.place && platform::desk_size() == opening.desk;
}

// A small desk or the cascade may have chosen a place, not the person.
static bool was_moved(int member)
{
    const Window* const window = MBMemberPtr(member)->window;
    return kept_place(member) || (window && was_moved_by_hand(member, window->content()));
}

static void move(int member, const Rect& place)
{
    MBMoveWindow(member, place);
    note_opening(member);
}

static std::map<int, Rect> gave_room;  // lists, as they were before a card came beside them

// On a wide desk a card stands at the right, and its list keeps the rest: a click there shows another card.
// The card gives room for whole names there, one with rows only a little. Rows take what height there is on
// any desk.
static Rect card_place(const archinfo& archive, Rect card)
{
    constexpr int least_list = 600, fair_list = 710;
    const Size desk = platform::desk_size();
    const int list = archive.definition->list_member;
    const Window* const list_window = MBMemberPtr(list)->window;
    const bool has_rows = archive.definition->flags & archive_flag::rows;
    if (list_window && !archive.is_table() && desk.width >= least_list + card.width() + 3 * edge) {
        if (card.right != desk.width - edge) {  // else it stands there since another list was closed
            card = card.moved(desk.width - edge - card.right, list_window->content().top - card.top);
            const int wanted = std::max(fair_list, fair_list_width(archive));
            card.left += std::clamp(wanted + 2 * edge - card.left, 0, card.width() / (has_rows ? 16 : 8));
        }
        card.bottom = desk.height - edge;
        const Rect before = list_window->content();
        Rect beside = before.moved(edge - before.left, 0);
        beside.right = std::min(beside.right, card.left - edge);
        if (!was_moved(list) && before.right > card.left - edge) {
            gave_room[list] = before;
            move(list, beside);
        }
    } else if (has_rows) {
        card.bottom = std::max(card.bottom, desk.height - edge);
    }
    return card;
}

// A delivery opens its document without the list; that may come while the card is open.
static void move_card_beside_list(const archinfo& archive)
{
    const int card = archive.definition->card_member;
    const Window* const window = MBMemberPtr(card)->window;
    if (!window || was_moved(card))
        return;
    if (const Rect place = card_place(archive, window->content()); place != window->content())
        move(card, place);
}

static void take_room_back(int list)
{
    const auto before = gave_room.find(list);
    if (before == gave_room.end())
        return;
    if (MBMemberPtr(list)->window && !was_moved(list))
        move(list, before->second);
    gave_room.erase(before);
}

// Windows of archives keep their size too; the others are as large as their contents.
static Rect opening_place(int member, const Window& window)
{
    constexpr Point first_list {20, 46};
    constexpr Size edges {2, 31};  // with the title
    const archinfo* archive = archive_of_member(member);
    const bool is_list = archive && archive->definition->list_member == member;
    const auto moved_to
        = [now = window.content()](Point to) { return now.moved(to.x - now.left, to.y - now.top); };
    Rect place = is_list ? moved_to(first_list) : window.content();
    if (const Rect* const kept = kept_place(member))
        place = archive ? *kept : moved_to({kept->left, kept->top});
    else if (archive && !is_list)
        place = card_place(*archive, place);
    else if (archive && !archive->is_table())
        place.bottom = std::max(place.bottom, platform::desk_size().height - edge);
    if (archive) {
        const Size desk = platform::desk_size();
        place.right = std::min(place.right, place.left + desk.width - edges.width);
        place.bottom = std::min(place.bottom, place.top + desk.height - edges.height);
    }
    return is_list ? cascaded(window, place) : place;
}

static void remember(int member, const Rect& left_at)
{
    if (was_moved_by_hand(member, left_at))
        places[member] = left_at;
}

void remember_open_windows()
{
    for (const auto& [member, opening] : openings)
        if (const Window* window = MBMemberPtr(member)->window)
            remember(member, window->content());
}

std::int32_t keep_place(
    MBProc procedure, int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    if ((message != MBMessage::open && message != MBMessage::close)
        || MBGetFlags(member, member_flag::leaves_with_window))
        return procedure(member, message, parameter, data);
    Window* const before = MBMemberPtr(member)->window;
    const Rect left_at = before ? before->content() : Rect {};
    const std::int32_t answer = procedure(member, message, parameter, data);
    Window* const after = MBMemberPtr(member)->window;
    if (before && !after) {
        remember(member, left_at);
        if (const archinfo* archive = archive_of_member(member))
            take_room_back(archive->definition->list_member);
    } else if (after && !before) {
        if (const Rect place = opening_place(member, *after); place != after->content())
            MBMoveWindow(member, place);
        note_opening(member);
        if (const archinfo* archive = archive_of_member(member);
            archive && archive->definition->list_member == member)
            move_card_beside_list(*archive);
    }
    return answer;
}

}
