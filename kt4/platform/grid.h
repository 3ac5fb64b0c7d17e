// A table of lines with titles over its columns, on the current port.
#pragma once

#include "kt4/platform/port.h"

#include <optional>
#include <string>
#include <vector>

namespace grid_flag {
inline constexpr unsigned framed = 4;
inline constexpr unsigned line_below = 8;      // the last row too
inline constexpr unsigned double_line = 0x10;  // below the titles
inline constexpr unsigned one_wider = 0x20;
inline constexpr unsigned one_higher = 0x40;
inline constexpr unsigned highlighted = 0x80;  // the titles: ink and ground are exchanged
}

struct Grid {
    Point corner;  // top left
    int rows = 0;
    int row_height = 0;
    int header_height = 0;  // 0 = no titles
    int unit = 1;           // the columns' widths count in these
    std::vector<int> columns = {};
    std::vector<std::string> titles = {};
    std::vector<std::string> row_texts = {};  // in the first column
    unsigned flags = 0;
};

Rect GetGridRect(const Grid& grid);
void DrawGrid(const Grid& grid);
