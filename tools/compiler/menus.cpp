#include "tools/compiler/menus.h"

#include "tools/compiler/objects.h"

#include <algorithm>
#include <set>

namespace compiler {

using Item = forms::StoredMenu::Item;

static constexpr std::size_t most_items = 32;

// [CODE, title, shortcut], or '-' for a line
static Item read_item(const Node& at)
{
    Item item;
    if (at.is_text()) {
        if (at.text() != "-")
            at.refuse("an item is [code, title] or [code, title, shortcut]; '-' draws a line");
        return item;
    }
    const auto parts = at.list();
    if (parts.size() < 2 || parts.size() > 3)
        at.refuse("an item is [code, title] or [code, title, shortcut]; '-' draws a line");
    item.code = parts[0].code();
    item.title = parts[1].text();
    if (parts.size() == 3)
        item.shortcut = parts[2].text();
    return item;
}

// Cards first, tables behind a line, each by their names.
static void add_archives(std::vector<Item>& items, const std::string& menu, std::span<const Archive> archives)
{
    for (const bool tables : {false, true}) {
        std::vector<const Archive*> own;
        for (const Archive& archive : archives)
            if (archive.menu && archive.menu_in == menu && archive.is_table() == tables)
                own.push_back(&archive);
        std::ranges::stable_sort(own, {}, [](const Archive* archive) { return archive->name; });
        if (!own.empty() && !items.empty() && !items.back().title.empty())
            items.emplace_back();
        for (const Archive* archive : own)
            items.push_back({archive->menu, archive->name, {}, 0});
    }
}

std::vector<BuiltMenu> read_menus(const Node& source, std::span<const Archive> archives)
{
    std::vector<BuiltMenu> menus;
    std::set<std::string> titles;
    std::set<Code> codes;
    std::set<char> bar_letters;
    for (const Node& at : source.list()) {
        at.allow({"menu", "code", "title", "items", "last"});
        BuiltMenu built;
        built.number = at["menu"].number();
        built.menu.code = at["code"].code();
        built.menu.title = at["title"].text();
        titles.insert(built.menu.title);
        std::vector<Item>& items = built.menu.items;
        if (const Node list = at.find("items"))
            for (const Node& item : list.list())
                items.push_back(read_item(item));
        add_archives(items, built.menu.title, archives);
        if (const Node last = at.find("last")) {
            if (!items.empty())
                items.emplace_back();
            for (const Node& item : last.list())
                items.push_back(read_item(item));
        }
        if (items.size() > most_items)
            at.refuse("a menu has at most 32 items; move some to another one");
        for (const Item& item : items)
            if (item.code && !codes.insert(item.code).second)
                at.refuse("the command " + code_text(item.code) + " stands in the menus twice; remove one");
        std::set<char> taken;
        for (Item& item : items)
            give_access_letter(item.title, taken);
        give_access_letter(built.menu.title, bar_letters);
        menus.push_back(std::move(built));
    }
    for (const Archive& archive : archives)
        if (archive.menu && !titles.contains(archive.menu_in))
            archive.at["menu"].refuse(
                "there is no menu '" + archive.menu_in + "'; see data/common/menus.yaml");
    return menus;
}

}
