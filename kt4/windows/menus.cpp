#include "kt4/windows/menus.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

static std::vector<platform::MenuItem> bar;
static std::vector<MenuChoice> choices;  // command 1 is the first
static bool displayed = false;
static std::function<bool(Code)> is_shown;

MenuChoice windows::menu_choice(int command)
{
    const auto place = static_cast<std::size_t>(command) - 1;
    return command > 0 && place < choices.size() ? choices[place] : MenuChoice {};
}

bool windows::stays_in_dialogs(Code item)
{
    constexpr std::array commands {id("UNDO"), id("CUT_"), id("COPY"), id("PAST"), id("CANC"), id("COSA")};
    return std::ranges::find(commands, item) != commands.end();
}

// Without its lines nothing is left of a submenu, nor of what divided them.
static void drop_gaps(std::vector<platform::MenuItem>& items)
{
    const auto is_divider = [](const platform::MenuItem& item) { return item.title.empty(); };
    const auto first = std::ranges::find_if_not(items, is_divider);
    items.erase(items.begin(), first);
    const auto doubled
        = std::ranges::unique(items, [&](const platform::MenuItem& a, const platform::MenuItem& b) {
              return is_divider(a) && is_divider(b);
          });
    items.erase(doubled.begin(), doubled.end());
    if (!items.empty() && is_divider(items.back()))
        items.pop_back();
}

static Result load_menu(std::int32_t number, int level, platform::MenuItem& out)
{
    constexpr int deepest = 4;
    if (level > deepest)
        return outside_range;
    forms::StoredMenu stored;
    if (const Result loaded = forms::load(id("MENU"), number, forms::read_menu, stored); loaded < 0)
        return loaded;
    out.title = stored.title;
    for (const auto& item : stored.items) {
        if (item.code && !item.submenu && is_shown && !is_shown(item.code))
            continue;
        platform::MenuItem& added = out.items.emplace_back();
        if (item.submenu) {
            if (const Result loaded = load_menu(item.submenu, level + 1, added); loaded < 0)
                return loaded;
            if (added.items.empty()) {
                out.items.pop_back();
                continue;
            }
        }
        if (!item.title.empty())
            added.title = item.title;
        if (item.title.empty())
            continue;
        choices.push_back({stored.code, item.code});
        added.command = static_cast<int>(choices.size());
        added.shortcut = item.shortcut;
    }
    drop_gaps(out.items);
    return 0;
}

void DMShowItems(std::function<bool(Code)> shows)
{
    is_shown = std::move(shows);
}

Result DMNewMBar(std::span<const std::int32_t> menus)
{
    bar.clear();
    choices.clear();
    displayed = false;
    for (const std::int32_t number : menus) {
        if (const Result loaded = load_menu(number, 1, bar.emplace_back()); loaded < 0) {
            bar.pop_back();
            return loaded;
        }
    }
    return 0;
}

void DMDisplayMenuBar()
{
    displayed = true;
    platform::build_menus(bar);
}

// Calls `change` for the items with these codes, and for all items of menus that have one.
template <class Change>
static void for_items(
    std::vector<platform::MenuItem>& items, std::initializer_list<Code> codes, Change change)
{
    for (platform::MenuItem& item : items) {
        const MenuChoice choice = windows::menu_choice(item.command);
        if (item.command && std::ranges::any_of(codes, [&](Code code) {
                return code && (choice.item == code || choice.menu == code);
            }))
            change(item);
        for_items(item.items, codes, change);
    }
}

static void enable(platform::MenuItem& item, bool enabled)
{
    if (std::exchange(item.enabled, enabled) != enabled && displayed)
        platform::enable_menu(item.command, enabled);
}

// A submenu whose lines are all grey is grey itself.
static void follow_lines(platform::MenuItem& menu)
{
    for (platform::MenuItem& item : menu.items) {
        if (item.items.empty())
            continue;
        follow_lines(item);
        enable(item, std::ranges::any_of(item.items, [](const platform::MenuItem& line) {
            return line.enabled && !line.title.empty();
        }));
    }
}

void DMItemEnable(bool enabled, std::initializer_list<Code> items)
{
    for_items(bar, items, [enabled](platform::MenuItem& item) { enable(item, enabled); });
    std::ranges::for_each(bar, follow_lines);
}

static void enable_all(
    std::vector<platform::MenuItem>& items, const std::function<std::optional<bool>(Code item)>& enabled)
{
    for (platform::MenuItem& item : items) {
        if (const auto wanted
            = item.command ? enabled(windows::menu_choice(item.command).item) : std::nullopt)
            enable(item, *wanted);
        enable_all(item.items, enabled);
    }
}

void DMEnableItems(const std::function<std::optional<bool>(Code item)>& enabled)
{
    enable_all(bar, enabled);
    std::ranges::for_each(bar, follow_lines);
}

void DMItemCheck(bool checked, std::initializer_list<Code> items)
{
    for_items(bar, items, [checked](platform::MenuItem& item) {
        if (std::exchange(item.checked, checked) != checked && displayed)
            platform::check_menu(item.command, checked);
    });
}

// The access letter stays the same where the new title has it too: it is free in this menu.
static std::string with_letter_of(std::string_view before, std::string title)
{
    const std::size_t mark = before.find('&') + 1;
    if (mark == 0 || mark == before.size() || title.find('&') != title.npos)
        return title;
    const auto letter = std::ranges::find(title, kt2toupper(before[mark]), kt2toupper);
    if (letter != title.end())
        title.insert(letter, '&');
    return title;
}

std::string DMItemString(Code code)
{
    std::string title;
    for_items(bar, {code}, [&](const platform::MenuItem& item) {
        if (windows::menu_choice(item.command).item == code)
            title = item.title;
    });
    std::erase(title, '&');
    return title.substr(0, title.find("…"));
}

void DMSetItemString(Code code, std::string_view title)
{
    for_items(bar, {code}, [title](platform::MenuItem& item) {
        item.title = with_letter_of(item.title, std::string(title));
        if (displayed)
            platform::set_menu_title(item.command, item.title);
    });
}
