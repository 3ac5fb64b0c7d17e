/*
 * Turns the menu source and the lines that ask for a place into numbered menus with access
 * letters. The lines are sorted first, then hung into a tree of branches by their paths, and at
 * last the tree is walked to make the menus, the deepest first. Branches hold pointers to the
 * sorted lines, so these must stay where they are until the menus are built. Mistakes are refused
 * at the node of the source that caused them.
 */
#include "tools/compiler/menus.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"
#include "tools/compiler/letters.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <utility>

namespace compiler {

using Item = forms::StoredMenu::Item;

// Dividing lines count too. The refusal in keep() spells this number out, so change both together.
static constexpr std::size_t most_items = 24;
static constexpr int bar_number = 1;
static constexpr std::string_view tables_title = "Tabelle";
static constexpr Code tables_code = id("TABE");  // the program finds them by it

// Splits 'in' at each ' > ', so 'Contabilità > Stampe' gives two titles. A text without the
// separator gives one, and an empty text gives one empty title. Without 'order' the line keeps the
// default of 50.
MenuLine read_menu_line(const Node& place, Code code, std::string title)
{
    MenuLine line {.at = place, .code = code, .title = std::move(title)};
    constexpr std::string_view between = " > ";
    const std::string path = place["in"].text();
    for (std::size_t from = 0; from <= path.size();) {
        const std::size_t end = std::min(path.find(between, from), path.size());
        line.path.push_back(path.substr(from, end - from));
        from = end + between.size();
    }
    if (const Node order = place.find("order"))
        line.order = order.number();
    return line;
}

std::vector<MenuLine> read_commands(const Node& section)
{
    std::vector<MenuLine> lines;
    for (const auto& [name, place] : section.pairs()) {
        place.allow({"title", "in", "order", "help"});
        lines.push_back(read_menu_line(place, name.code(), place["title"].text()));
    }
    return lines;
}

// An archive whose menu code is zero asks for no line and is passed over.
std::vector<MenuLine> archive_lines(std::span<const Archive> archives)
{
    std::vector<MenuLine> lines;
    for (const Archive& archive : archives) {
        if (!archive.menu)
            continue;
        lines.push_back(read_menu_line(archive.at["menu"], archive.menu, archive.name));
        lines.back().is_table = archive.is_table();
    }
    return lines;
}

// [CODE, title, shortcut], or '-' for a line
static Item read_item(const Node& at)
{
    // An item without a title is the dividing line; begin_group() knows it by that.
    if (at.is_text() && at.text() == "-")
        return {};
    const auto parts = at.is_list() ? at.list() : std::vector<Node>();
    if (parts.size() < 2 || parts.size() > 3)
        at.refuse("an item is [code, title] or [code, title, shortcut]; '-' draws a line");
    return {parts[0].code(), parts[1].text(), parts.size() == 3 ? parts[2].text() : "", 0};
}

static std::vector<Item> read_items(const Node& list)
{
    std::vector<Item> items;
    if (list)
        for (const Node& item : list.list())
            items.push_back(read_item(item));
    return items;
}

// Adds a dividing line only below an item with a title, so that none opens a menu and no two
// follow each other.
static void begin_group(std::vector<Item>& items)
{
    if (!items.empty() && !items.back().title.empty())
        items.emplace_back();
}

namespace {

// A menu while lines are put into it.
struct Branch {
    std::string title;
    std::vector<const MenuLine*> lines;
    std::vector<Branch> submenus;

    // The answer points into the vector of submenus and is lost once another submenu is added
    // beside it.
    Branch* find(std::string_view wanted)
    {
        const auto found = std::ranges::find(submenus, wanted, &Branch::title);
        return found == submenus.end() ? nullptr : &*found;
    }
};

// Collects the lines with add() and makes the menus with build(), which gives its result away and
// so can be called once. The source is held by reference and must outlive the bar.
class Bar {
public:
    explicit Bar(const Node& source)
        : source(source)
    {
        for (const Node& at : source.list()) {
            at.allow({"menu", "code", "title", "items", "submenus", "last"});
            Branch& menu = root.submenus.emplace_back(forms::caption(at["title"].text()).text);
            if (const Node submenus = at.find("submenus"))
                for (const Node& title : submenus.list())
                    menu.submenus.emplace_back(title.text());
        }
    }

    // The bar's source names the menus and their submenus; those below are made by their first line.
    void add(const MenuLine& line)
    {
        // Goes down one branch for each title of the path. The first two levels must be in the
        // source, so a misspelt menu is refused; a title at the third level or deeper makes its
        // branch when it is missing.
        Branch* branch = &root;
        for (std::size_t depth = 0; depth < line.path.size(); ++depth) {
            Branch* next = branch->find(line.path[depth]);
            if (!next && depth < 2)
                line.at.refuse("there is no menu '" + line.path[depth] + "'; see data/common/menus.yaml");
            branch = next ? next : &branch->submenus.emplace_back(line.path[depth]);
        }
        if (Branch* tables = line.is_table ? branch->find(tables_title) : nullptr)
            branch = tables;
        branch->lines.push_back(&line);
    }

    std::vector<BuiltMenu> build()
    {
        // The bar takes the first place now, while its items are still unknown, because keep()
        // appends every other menu behind it.
        menus.push_back({bar_number, {}});
        std::vector<Item> bar;
        for (const Node& at : source.list()) {
            code = at["code"].code();
            // Submenus count on from their menu's number: below menu 10 they become 11, 12 and so
            // on. The numbers in the source have to leave room for them.
            last_number = at["menu"].number();
            // The constructor made a branch from this same title, so one is found.
            const Branch& menu = *root.find(forms::caption(at["title"].text()).text);
            std::vector<Item> items = read_items(at.find("items"));
            add_items(items, menu, at);
            if (const Node last = at.find("last")) {
                begin_group(items);
                std::ranges::copy(read_items(last), std::back_inserter(items));
            }
            if (!items.empty())
                bar.push_back(keep(at["menu"].number(), at["title"].text(), std::move(items), at));
        }
        menus.front().menu.items = std::move(bar);
        return std::move(menus);
    }

private:
    // Appends the lines of a branch and then its submenus, calling itself for what lies below. A
    // submenu without items is left out and uses up no number. Since the call comes before keep(),
    // inner submenus get lower numbers than the one that holds them.
    void add_items(std::vector<Item>& items, const Branch& branch, const Node& at)
    {
        constexpr int group = 100;
        const MenuLine* before = nullptr;
        for (const MenuLine* line : branch.lines) {
            // Whole hundreds make the groups: orders 120 and 180 stand together, 210 begins the
            // next. The first line also asks for a divider, which parts it from the items of the
            // source.
            if (!before || before->order / group != line->order / group)
                begin_group(items);
            items.push_back({line->code, line->title, {}, 0});
            before = line;
        }
        std::vector<Item> submenus;
        for (const Branch& submenu : branch.submenus) {
            std::vector<Item> below;
            add_items(below, submenu, at);
            if (below.empty())
                continue;
            submenus.push_back(keep(++last_number, submenu.title, std::move(below), at));
            if (submenu.title == tables_title)
                submenus.back().code = tables_code;
        }
        if (!submenus.empty())
            begin_group(items);
        items.insert(items.end(), submenus.begin(), submenus.end());
    }

    // These submenus have the same letter in every menu.
    static bool is_everywhere(const std::string& title)
    {
        const std::string text = forms::caption(title).text;
        return text == "Stampe" || text == "Elaborazioni" || text == tables_title;
    }

    // Hands out letters in steps: marks from the source are noted first, then the titles common to
    // all menus choose, so that they find the same letters free, then the rest. Lines still
    // without a letter go through take_letter().
    static void give_letters(std::vector<Item>& items)
    {
        std::set<char> taken;
        for (const Item& item : items)  // those that the source has marked
            if (const auto letter = static_cast<char>(forms::caption(item.title).access))
                taken.insert(letter);
        for (const bool is_first : {true, false})
            for (Item& item : items)
                if (is_everywhere(item.title) == is_first)
                    give_access_letter(item.title, taken);
        for (Item& item : items)
            if (std::set<char> tried; !forms::caption(item.title).access)
                take_letter(item, items, tried);
    }

    // Where all letters of a line are taken, another line may have a second one to choose.
    static bool take_letter(Item& line, std::vector<Item>& items, std::set<char>& tried)
    {
        const std::string text = forms::caption(line.title).text;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const auto letter = static_cast<char>(std::toupper(static_cast<unsigned char>(text[i])));
            if (letter < 'A' || letter > 'Z' || !tried.insert(letter).second)
                continue;
            const auto owner = std::ranges::find_if(items, [letter](const Item& item) {
                return static_cast<char>(forms::caption(item.title).access) == letter;
            });
            if (owner != items.end() && (is_everywhere(owner->title) || !take_letter(*owner, items, tried)))
                continue;
            line.title = text;
            // The index counts bytes, but only the letters A to Z get here, so the mark can't
            // split a longer character.
            line.title.insert(i, "&");
            return true;
        }
        return false;
    }

    // Answers the item that opens the menu.
    Item keep(int number, const std::string& title, std::vector<Item> items, const Node& at)
    {
        if (items.size() > most_items)
            at.refuse("'" + title + "' has more than 24 lines; move some into a submenu");
        // The set lasts for the whole bar, so a command can stand in one menu only. Items that
        // open a submenu are exempt, as they all carry the code of their menu.
        for (const Item& item : items)
            if (item.code && !item.submenu && !commands.insert(item.code).second)
                at.refuse("the command " + code_text(item.code)
                    + " stands in the menus twice; give the newer line another code");
        give_letters(items);
        // A title without a mark gets one before its first letter, but only in the stored menu;
        // the item answered below keeps the plain title and gets its letter with its neighbours.
        const bool has_letter = title.find('&') != std::string::npos;
        menus.push_back({number, {code, has_letter ? title : '&' + title, std::move(items)}});  // for the bar
        return {code, title, {}, number};
    }

    const Node& source;
    Branch root;
    std::vector<BuiltMenu> menus;
    std::set<Code> commands;
    Code code = 0;  // of the menu in hand, and of all below it
    int last_number = 0;
};

}

std::vector<BuiltMenu> read_menus(const Node& source, std::vector<MenuLine> lines)
{
    // Branches keep the order in which lines are added, so sorting here orders every menu. Lines
    // with equal order and title stay as they came.
    std::ranges::stable_sort(
        lines, {}, [](const MenuLine& line) { return std::pair(line.order, folded(from_utf8(line.title))); });
    Bar bar(source);
    for (const MenuLine& line : lines)
        bar.add(line);
    return bar.build();
}

}
