// Places the cells of a layout's bands, and refuses what has no room.
#pragma once

#include "tools/compiler/prints/cells.h"

#include <map>
#include <set>

namespace compiler::prints {

enum class Role { other, header, body, footer };

struct Rule {
    Rect place;  // from its top left to its bottom right corner
    bool thin = false;
    bool frame = false;
};

struct Band {
    Node at;
    Code id = 0;
    Role role = Role::other;
    bool has_head = false;
    bool closes = false;  // a total
    bool heads_group = false;
    bool is_title = false;  // of a group, and under no columns
    std::vector<Cell> cells;
    std::vector<Cell> columns;  // those of the cells that others can stand under
    std::vector<Rule> rules;
    int width = 0;
    int height = 0;
    std::optional<int> top;  // of one with a fixed place; below 0 from the page's bottom
};

class Bands {
public:
    // `head` is the source of the page head; `width` that of the page.
    Bands(const Node& sources, const Node& head, Values& values, int width, double base);

    std::vector<Band> place();  // in the order of the source
    // What the bands name themselves; the values behind these are the head's.
    std::size_t own_values = 0;

private:
    struct Block;
    const Band& band(const Node& name);
    Band place_band(const Node& name, const Node& source);
    void add_head(Band& band);
    int place_block(Band& band, const Node& source, Block block);
    void read_look(const Node& source, Block& block);
    void place_blocks(Band& band, const Node& sources, Block& outer);
    void place_line(Band& band, const Node& source, Block& block, bool is_columns);
    void place_headings(Band& band, const Node& names, Block& block);
    void add_headings(Band& band, std::span<const Cell> cells, Block& block);

    const Node sources;
    const Node head;
    Values& values;
    const int width;
    const double base;
    std::map<std::string, Band> placed;
    std::set<std::string> begun;
};

}
