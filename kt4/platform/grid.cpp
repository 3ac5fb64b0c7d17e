/*
 * Draws a table of texts on the current port and tells how much room it takes. GetGridRect()
 * computes the outer rectangle from the grid alone. DrawGrid() starts from that same rectangle,
 * splits it into a header and a body, and draws the row texts, the lines, the titles and at last
 * the frame. It sets its own pen before the helpers run and puts the old one back at the end.
 */
#include "kt4/platform/grid.h"

#include "kt4/platform/shapes.h"
#include "kt4/platform/text_box.h"

#include <numeric>

using platform::line_to;
using platform::move_to;
using platform::port;

Rect GetGridRect(const Grid& grid)
{
    const int width = grid.unit * std::accumulate(grid.columns.begin(), grid.columns.end(), 0);
    // The last 1 is for the closing line: 3 rows of 20 under a header of 24 give 24 + 60 + 1 = 85.
    const int height = grid.header_height + grid.rows * grid.row_height + 1;
    const Point corner = grid.corner;
    return {corner.y, corner.x, corner.y + height + (grid.flags & grid_flag::one_higher ? 1 : 0),
        corner.x + width + (grid.flags & grid_flag::one_wider ? 1 : 0)};
}

static void draw_text(std::string_view text, const Rect& place)
{
    WPU_NeoTextBox(text, place, Justify::left, 0, Wrap::none);
}

static void draw_titles(const Grid& grid, const Rect& header)
{
    const bool highlighted = grid.flags & grid_flag::highlighted;
    // The same exchange at the end undoes this one, so no return may come between the two.
    if (highlighted)
        std::swap(port().ink, port().ground);
    platform::erase_rect(header.inset(1, 1));
    int left = header.left + 2;
    // The shorter list decides: a title without a column isn't drawn.
    for (std::size_t i = 0; i < grid.titles.size() && i < grid.columns.size(); ++i) {
        const int right = left + grid.columns[i] * grid.unit;
        draw_text(grid.titles[i], {header.top + 1, left, header.bottom, right - 2});
        left = right;
    }
    if (highlighted)
        std::swap(port().ink, port().ground);
}

// Between the rows, and between the columns.
static void draw_lines(const Grid& grid, const Rect& body, int rows, int row_height)
{
    // With 4 rows the lines lie below rows 1 to 3; line_below adds the one below row 4.
    const int last = grid.flags & grid_flag::line_below ? rows : rows - 1;
    for (int row = 1; row <= last; ++row) {
        move_to({body.left, body.top + row * row_height});
        line_to({body.right - 1, port().pen.at.y});
    }
    int x = body.left;
    // Written as i + 1 because size() - 1 would wrap round to a huge number for a grid without
    // columns.
    for (std::size_t i = 0; i + 1 < grid.columns.size(); ++i) {
        x += grid.columns[i] * grid.unit;
        move_to({x, body.top});
        line_to({x, body.bottom - 1});
    }
}

void DrawGrid(const Grid& grid)
{
    SavedPen before;
    WPU_OpenPen(before, {.size = 1, .mode = PenMode::copy, .pattern = platform::pattern::black});
    const Rect all = GetGridRect(grid);
    // One pixel more than the header's height: its last line of pixels is the first of the body,
    // where the separating line goes.
    const Rect header {all.top, all.left, all.top + grid.header_height + 1, all.right};
    const Rect body {all.top + grid.header_height, all.left, all.bottom, all.right};
    const int first_column = grid.columns.empty() ? 0 : grid.columns.front() * grid.unit;
    for (std::size_t row = 0; row < grid.row_texts.size() && static_cast<int>(row) < grid.rows; ++row) {
        const int top = body.top + static_cast<int>(row) * grid.row_height;
        draw_text(grid.row_texts[row], {top, body.left + 1, top + grid.row_height, body.left + first_column});
    }
    draw_lines(grid, body, grid.rows, grid.row_height);
    // The titles come first because they erase the inside of the header, and with it column lines
    // drawn earlier.
    if (grid.header_height) {
        draw_titles(grid, header);
        draw_lines(grid, header, 1, grid.header_height);
        platform::paint_rect({body.top, all.left, body.top + 1, all.right});
        if (grid.flags & grid_flag::double_line)
            platform::paint_rect({body.top - 2, all.left, body.top - 1, all.right});
    }
    if (grid.flags & grid_flag::framed)
        platform::frame_rect(all);
    WPU_ClosePen(before);
}
