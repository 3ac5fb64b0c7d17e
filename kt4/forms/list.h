// List boxes: rows of cells under a header, any number of them, read as they are drawn.
#pragma once

#include "kt4/base/dds.h"
#include "kt4/base/geometry.h"
#include "kt4/platform/desktop.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct ListColumn {
    std::string title;
    int width = 10;  // characters
    bool right = false;
    bool sorted = false;
    bool sortable = false;
    bool ticks = false;  // its cells say "sì", "no" or nothing, and show it as a check box
    int behind = -1;     // the column that it stands behind; none: the one before it
};

enum class RowTone { plain, greyed, alarming, good };

struct ListRow {
    std::vector<std::string> cells;
    RowTone tone = RowTone::plain;
};

struct ListSource {
    std::vector<ListColumn> columns;
    std::function<ListRow(int row)> row;            // from 1; an unreadable one has no cells
    std::function<void(int column)> title_clicked;  // from 0
    std::function<void(int row, int column)> tick_clicked;
    // Letters typed one after the other, to find a row by; a pause or another key begins anew.
    std::function<void(const std::string& letters)> letters_typed;
    std::string empty;  // said in the middle when there are no rows
};

enum class ListAnswer { unused, moved, chosen };  // chosen: Return or a double click

struct ListBox;
using ListHandle = std::shared_ptr<ListBox>;

ListHandle LBOpen(platform::Window& window, Rect place, int row_height, int header_height);
ListSource LBSetDisplayProc(ListBox& list, ListSource source);  // answers the old one
// Who draws what has changed: a list never draws by itself.
void LBSetRedraw(ListBox& list, std::function<void(const Rect& place)> redraw);
void LBPaint(ListBox& list, platform::Painter& painter, bool focused);
void LBSize(ListBox& list, Rect place);
// The columns take at least this width. What is wider than the list scrolls sideways, by Left and Right too.
void LBNewWidth(ListBox& list, int width);
void LBNewMax(ListBox& list, int rows);  // and reads the rows anew
void LBHaschanged(ListBox& list);        // the same, with as many rows
void LBSelect(ListBox& list, int row);   // 0 = none; brings the row into view
// What others change moves nobody: who has scrolled away from the chosen row goes on reading there.
void LBStay(ListBox& list, const std::function<void()>& change);
int LBWhich(const ListBox& list);
std::string LBString(ListBox& list, int row);  // as it is shown, a blank between the cells

// The rows are records of one size in a buffer, which the caller keeps: each is a text, cut at its end or at
// the first zero. A length that is no multiple of the size changes nothing and is refused.
Result LBSetDDS(ListBox& list, const DDS& rows, std::int32_t row_size);
ListAnswer LBKey(ListBox& list, const platform::Event& event);
ListAnswer LBClick(ListBox& list, const platform::Event& event);
bool LBScroll(ListBox& list, int rows);  // false: it was at its end already
void LBIdle(ListBox& list);              // while the mouse is held
