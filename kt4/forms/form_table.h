// What a form does differently when it is a table; form_table.cpp has the keys, form_table_view.cpp the look.
#pragma once

#include "kt4/forms/form_state.h"
#include "kt4/forms/look.h"

namespace forms {

inline bool is_table(const FMDesc& form)
{
    return form.definition.flags & form_flag::table;
}
int current_row(const FMDesc& form);
int last_row(const FMDesc& form);  // that the caret can stand in

// ---- Keys and clicks

// After a cell was left. False: the caret has passed an end of the table.
bool move_in_table(FMDesc& form, int step, Stops stops);
bool accept_in_table(FMDesc& form, int field);  // as FMAccept names it
bool move_to_row(FMDesc& form, int row);        // in the same column; false: it stayed
bool bring_row_back(FMDesc& form);
FormKeyAnswer table_key(FMDesc& form, const platform::Event& event);  // those that come before the field's
bool click_cell(FMDesc& form, const platform::Event& event);
bool is_only_read(const FMDesc& form);    // a table without a cell to type in
bool choose_row(FMDesc& form, Point at);  // of such a table; false: none is there

// ---- View

struct Cell {
    int row = 0;  // 0 = none
    int item = 0;
};
void fit_table(FMDesc& form);  // to its place and its rows
Rect cell_text_place(const FMDesc& form, Cell cell);
Rect with_rows_around(const FMDesc& form, Rect cell);  // and with the titles, from a row near them
bool is_row_seen(const FMDesc& form, int row);
Cell cell_at(const FMDesc& form, Point at);  // the nearest one, anywhere among the rows
void paint_table(FMDesc& form, platform::Painter& painter);
// One of them is shown: a cell full of "#" would read as a value that doesn't fit.
bool is_full_of_signs(std::string_view text);

// Of form_view.cpp: a field as it stands in the current row, and any look of it.
FieldLook look_of(FMDesc& form, int item);
void paint_item(FMDesc& form, platform::Painter& painter, int item);

}
