// The caret in a table: along the row and on into the next, up and down its column; rows come and go.
#include "kt4/forms/form_table.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::Key;

static constexpr FormKeyAnswer key_used {true, false, false, false};
static constexpr FormKeyAnswer key_changed {true, false, false, true};

int forms::current_row(const FMDesc& form)
{
    return form.source ? form.source->current_number() : 1;
}

int forms::last_row(const FMDesc& form)
{
    if (!form.source)
        return 1;
    const bool has_new_row = form.source->can_grow() && !form.lock && !is_only_read(form);
    return std::max(current_row(form), form.source->count() + has_new_row);
}

static int columns(const FMDesc& form)
{
    return static_cast<int>(form.definition.fields.size());
}

// An amount or price that nothing has proposed for the quantity that is left.
static bool is_missing(FMDesc& form, Cell cell)
{
    return form.items[static_cast<std::size_t>(cell.item)].type == item_type::raw && form.active >= 0
        && cell.row == current_row(form) && shown_text(form, cell.item).empty()
        && !shown_text(form, form.active).empty();
}

static bool stops_at(FMDesc& form, Cell cell, Stops stops)
{
    const FormField& field = *field_at(form, cell.item);
    const Code id = form.items[static_cast<std::size_t>(cell.item)].id;
    if (field.flags & (field_flag::not_editable | field_flag::hidden)
        || !form.source->takes_caret(cell.row, id))
        return false;
    return stops == Stops::all
        || (!form.source->lock_of(cell.row, id)
            && (!(field.flags & field_flag::passed) || is_missing(form, cell)
                || form.source->lacks(cell.row, id)));
}

// The nearest at the right, else at the left, where Return would stop, if there is any; -1 in a row that
// takes no caret.
static int stop_near(FMDesc& form, Cell cell)
{
    if (stops_at(form, cell, Stops::all))
        return cell.item;
    for (const Stops stops : {Stops::usual, Stops::all})
        for (const int step : {1, -1})
            for (int item = cell.item; item >= 0 && item < columns(form); item += step)
                if (stops_at(form, {cell.row, item}, stops))
                    return item;
    return -1;
}

static void enter_cell(FMDesc& form, Cell cell)
{
    form.next_row = cell.row;
    const int item = stop_near(form, cell);
    enter_field(form, item >= 0 ? item : cell.item, EDFField::Caret::selects_all);
}

// Who leaves the empty row empty, up to the last column that a row may begin with, has ended his rows.
static bool ends_rows(const FMDesc& form, Cell cell)
{
    const auto& fields = form.definition.fields;
    return cell.row > form.source->count()
        && std::none_of(fields.begin() + cell.item + 1, fields.end(),
            [](const FormField& field) { return field.required && !(field.flags & field_flag::follows); });
}

// A row may ask to be passed by Return: it takes no caret in field 0, which stands for the row.
static bool is_passed(const FMDesc& form, int row)
{
    constexpr Code whole_row = 0;
    return row != current_row(form) && !form.source->takes_caret(row, whole_row);
}

static Cell next_stop(FMDesc& form, Cell cell, int step, Stops stops)
{
    for (;;) {
        cell.item += step;
        if (cell.item >= columns(form))
            cell = {cell.row + 1, 0};
        else if (cell.item < 0)
            cell = {cell.row - 1, columns(form) - 1};
        if (cell.row < 1 || cell.row > last_row(form))
            return {};
        if (stops_at(form, cell, stops) && (stops == Stops::all || !is_passed(form, cell.row)))
            return cell;
    }
}

bool forms::move_in_table(FMDesc& form, int step, Stops stops)
{
    Cell cell {current_row(form), form.active};
    if (step > 0 && ends_rows(form, cell)) {
        const bool holds = stops == Stops::usual && form.source->count() == 0;
        if (holds) {  // a Return too many doesn't go on to save a card without rows
            enter_cell(form, cell);
            flash(form);
        }
        return holds;
    }
    for (int left = std::abs(step); left > 0 && cell.row; --left)
        cell = next_stop(form, cell, step < 0 ? -1 : 1, stops);
    if (cell.row)
        enter_cell(form, cell);
    return cell.row;
}

bool forms::accept_in_table(FMDesc& form, int field)
{
    constexpr int first = -1;
    if (!form.source)
        return false;
    Cell cell {current_row(form), std::clamp(field, 0, columns(form) - 1)};
    if (field == first)
        cell = next_stop(
            form, {1, std::max(0, find_item(form, form.source->typed_first())) - 1}, 1, Stops::all);
    else if (field < first)
        cell = {last_row(form), last_row(form) > form.source->count() ? 0 : columns(form) - 1};
    if (!cell.row || stop_near(form, cell) < 0)
        return false;
    enter_cell(form, cell);
    return true;
}

// Where the row stands once the field is left, whose rules may add rows before it or take some away. Behind
// all of them lies the last one. 0: the caret stays, or they have taken it to another form.
static int leave_for_row(FMDesc& form, int row)
{
    const bool had_caret = form.active >= 0;
    const bool is_behind = row > last_row(form);
    const std::byte* const wanted = is_behind ? nullptr : form.source->record(std::max(1, row)).data();
    if (leave_field(form) > 0 || form.closed || (had_caret && form.active < 0))
        return 0;
    const int last = last_row(form);
    for (int now = last; now > 0 && !is_behind; --now)
        if (form.source->record(now).data() == wanted)
            return now;
    return is_behind ? last : std::clamp(row, 1, last);
}

bool forms::move_to_row(FMDesc& form, int row)
{
    const int from = current_row(form);
    const int now = leave_for_row(form, row);
    if (now != 0)
        enter_cell(form, {now, form.active});
    return now != 0 && current_row(form) != from;
}

std::int32_t FMGoToCell(FMDesc& form, int row, Code field)
{
    if (!form.source)
        return bad_argument;
    const int item = std::max(0, field ? find_item(form, field) : 0);
    if (const std::int32_t refused = leave_field(form); refused > 0 || form.closed)
        return refused;
    const Cell cell {std::clamp(row, 1, last_row(form)), std::min(item, columns(form) - 1)};
    if (form.leaving) {
        form.next_row = cell.row;
        form.next = std::max(0, stop_near(form, cell));
    } else if (form.active >= 0) {
        enter_cell(form, cell);
    } else {
        form.source->enter(cell.row);
        bring_to_view(form, cell.item);
    }
    return 0;
}

// ---- Rows come and go

static FormKeyAnswer after_rows_changed(FMDesc& form, int row, std::int32_t refusal)
{
    if (form.closed)
        return key_used;
    if (refusal) {
        refuse(form, refusal, form.active);
        return key_used;
    }
    form.modified = true;
    form.refusal = {};
    enter_cell(form, {std::min(row, last_row(form)), 0});
    redraw_all(form);
    return key_changed;
}

static FormKeyAnswer insert_row(FMDesc& form)
{
    if (show_lock(form, form.active) || leave_field(form) > 0 || form.closed)
        return key_used;
    const int row = current_row(form);
    return after_rows_changed(form, row, form.source->insert_before(row));
}

// What is being typed goes with its row, unchecked.
static FormKeyAnswer remove_row(FMDesc& form)
{
    if (show_lock(form, form.active))
        return key_used;
    const int row = current_row(form);
    if (row <= form.source->count())
        return after_rows_changed(form, row, form.source->take_out(row));
    form.refusal = {};
    enter_cell(form, {row, 0});
    redraw_all(form);
    return key_used;
}

bool forms::bring_row_back(FMDesc& form)
{
    const int row = is_table(form) && form.source && !form.lock ? form.source->bring_back() : 0;
    return row != 0 && after_rows_changed(form, row, 0).changed;
}

FormKeyAnswer forms::table_key(FMDesc& form, const Event& event)
{
    const int row = current_row(form);
    const auto moved = [&](int to) { return move_to_row(form, to) ? key_changed : key_used; };
    if (event.modifiers == platform::modifier::command) {
        if (event.key == Key::character && event.letter == inserts_row)
            return insert_row(form);
        if (event.key == Key::character && event.letter == removes_row)
            return remove_row(form);
        if (event.key == Key::home || event.key == Key::end)
            return moved(event.key == Key::home ? 1 : last_row(form));
    }
    if (event.modifiers)
        return {};
    switch (event.key) {
    case Key::up:
        return moved(row - 1);
    case Key::down:
        return moved(row + 1);
    case Key::page_up:
        return moved(row - form.scroll.shown());
    case Key::page_down:
        return moved(row + form.scroll.shown());
    default:
        return {};
    }
}

// ---- The mouse

// A click in the current row is one in a field; this brings the caret into that row.
bool forms::click_cell(FMDesc& form, const Event& event)
{
    Cell cell = cell_at(form, event.at);
    if (!cell.row || !form.source)
        return false;
    if (cell.row == current_row(form) && cell.item == form.active)
        return true;
    cell.row = leave_for_row(form, cell.row);
    if (!cell.row || stop_near(form, cell) < 0)
        return false;
    enter_cell(form, cell);
    return true;
}

bool forms::is_only_read(const FMDesc& form)
{
    constexpr int passed = field_flag::not_editable | field_flag::hidden;
    return is_table(form) && std::ranges::all_of(form.definition.fields, [](const FormField& field) {
        return (field.flags & passed) != 0;
    });
}

bool forms::choose_row(FMDesc& form, Point at)
{
    const int row = cell_at(form, at).row;
    if (!form.source || row < 1 || row > form.source->count())
        return false;
    form.source->enter(row);
    redraw_all(form);
    return true;
}
