// The menu bar: the commands that its source names, and a line for every archive, panel and command that asks
// for one in its own file.
#pragma once

#include "kt4/forms/definitions.h"
#include "tools/compiler/archive.h"

#include <span>
#include <vector>

namespace compiler {

// {in: Contabilità > Stampe, order: 30}. Lines stand by their order, then by their titles; a new hundred
// begins under a dividing line.
struct MenuLine {
    Node at;
    Code code = 0;
    std::string title;
    std::vector<std::string> path;
    int order = 50;
    bool is_table = false;  // it goes into the submenu of tables, where its menu has one
};
MenuLine read_menu_line(const Node& place, Code code, std::string title);
std::vector<MenuLine> read_commands(const Node& section);  // CODE: {title: …, in: …, order: …, help: …}
std::vector<MenuLine> archive_lines(std::span<const Archive> archives);

struct BuiltMenu {
    int number = 0;
    forms::StoredMenu menu;
};

// The bar comes first: its items are the menus that have a line.
std::vector<BuiltMenu> read_menus(const Node& source, std::vector<MenuLine> lines);

}
