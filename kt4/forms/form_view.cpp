// Forms as they are seen: what lies where, what scrolls, and how all of it is painted.

#include "kt4/base/text.h"
#include "kt4/forms/form_fit.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_notes.h"
#include "kt4/forms/form_table.h"
#include "kt4/forms/look.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Painter;
using platform::Shown;

// Places, scrolls and paints a form, and tells which field a point belongs to. A table is handed
// on to its own functions; a form with rows repeats its fields and scrolls by rows; any other
// scrolls by lines within one section. FMMove and turn_to_line set the place, the section and the
// scroll range, item_place derives each field's place from them, and hit tests, redrawing and
// painting build on that. An item number runs through the fields row by row, so dividing by the
// fields of a row gives the row, and the remainder the field.
static bool has_rows(const FMDesc& form)
{
    return form.definition.flags & form_flag::rows;
}

// ---- Places

static Rect head_of(const FMDesc& form)
{
    Rect head = form.place;
    // The tabs end with the form's own width, even if its place is wider.
    if (has_tabs(form.definition))
        head.right = std::min(head.right, head.left + form_size(form.definition).width);
    head.bottom = head.top + (has_tabs(form.definition) ? measure::tabs : head_height(form.definition));
    return head;
}

// Whole lines only.
static Rect lines_area(const FMDesc& form)
{
    Rect area = form.place;
    area.top += head_height(form.definition);
    // The ring is added before rounding down, so a last line that lacks no more than this still
    // counts. With steps of 30 and a ring of 3, a height of 88 makes three lines.
    area.bottom = area.top + line_top((area.height() + measure::ring) / measure::step);
    return area;
}

// Squeezes the layout into the place. The layout as defined is kept in laid_out from the first
// time it doesn't fit, and each later fitting starts from this copy, so repeated changes of size
// don't add up.
static void fit_to_place(FMDesc& form)
{
    if (is_table(form) || has_rows(form))
        return;
    const Size room {form.place.width(), form.place.height()};
    const auto fits_into_room = [room](const Form& laid_out) {
        return full_width(laid_out) <= room.width && form_size(laid_out).height <= room.height;
    };
    // Never squeezed and still fitting: the definition stands as it is.
    if (!form.laid_out && fits_into_room(form.definition))
        return;
    if (!form.laid_out)
        form.laid_out = form.definition;
    // Asks about the kept layout, as the present one may already be squeezed and would fit too
    // easily.
    const bool fits = fits_into_room(*form.laid_out);
    const Form now = fitted(*form.laid_out, room);
    for (std::size_t i = 0; i < now.fields.size(); ++i) {
        // Just the members that place a field are taken over; flags and the rest keep their
        // present values, which may have changed since the copy was made.
        FormField& field = form.definition.fields[i];
        field.label_column = now.fields[i].label_column;
        field.column = now.fields[i].column;
        field.line = now.fields[i].line;
        field.width = now.fields[i].width;
    }
    form.definition.groups = now.groups;
    // The copy has served once there is room again; the next squeeze makes a new one.
    if (fits)
        form.laid_out.reset();
}

// Chooses the section that holds the line and sets the scroll range to it.
void forms::turn_to_line(FMDesc& form, int line)
{
    if (is_table(form))
        return fit_table(form);
    const auto sections = sections_of(form.definition);
    const int all = lines_height(form.definition);
    const Rect area = lines_area(form);
    const Rect bar {area.top, area.right - measure::scroll_bar, area.bottom, area.right};
    const bool fits = all <= area.height();
    form.section = fits ? Section {"", 0, all / measure::step} : sections[section_at(sections, line)];
    // Here the bar counts rows instead of lines. Returning now also skips the move to the top
    // below.
    if (has_rows(form))
        return form.scroll.set(bar, form.definition.visible_rows, form.definition.rows);
    form.scroll.set(bar, area.height() / measure::step, form.section.end - form.section.first);
    // A section opens at its top. Who wants to keep the old position, as FMMove does, has to move
    // back afterwards.
    form.scroll.move_to(0);
}

static int top_row(const FMDesc& form)
{
    // Forms with rows scroll through this, others through scrolled(). One of the two is 0 in any
    // form, so item_place can subtract both.
    return has_rows(form) ? form.scroll.first() : 0;
}

// How far the first line of all lies above those that are seen.
static int scrolled(const FMDesc& form)
{
    return has_rows(form) ? 0 : line_top(form.section.first + form.scroll.first());
}

static bool is_line_seen(const FMDesc& form, int line)
{
    // The end belongs to the next section. Forms with rows aren't divided up, so their lines all
    // count.
    return has_rows(form) || (line >= form.section.first && line < form.section.end);
}

Rect forms::item_place(const FMDesc& form, int item)
{
    // In a table an item is a column, and its place is in the current row.
    if (is_table(form))
        return cell_text_place(form, {current_row(form), item});
    const int width = fields_of_row(form);
    // With four fields in a row and row 1 on top, item 9 is field 1 in the second row seen: 9 / 4
    // - 1 = 1 and 9 % 4 = 1. Rows scrolled off at the top come out negative.
    const int row = item / width - top_row(form);
    const Rect place = text_place(form.definition, static_cast<std::size_t>(item % width), row);
    return place.moved(form.place.left, lines_area(form).top - scrolled(form));
}

bool forms::is_seen(const FMDesc& form, int item)
{
    // Comes first, as the line of the field is read further down.
    if (!field_at(form, item) || field_at(form, item)->flags & field_flag::hidden)
        return false;
    // The columns of a table don't scroll, so the row alone decides.
    if (is_table(form))
        return is_row_seen(form, current_row(form));
    const int row = item / fields_of_row(form) - top_row(form);
    const Rect place = item_place(form, item);
    const Rect area = lines_area(form);
    // A field counts as seen as long as its middle is, even if an edge is cut off.
    const int middle = (place.top + place.bottom) / 2;
    return row >= 0 && row < form.definition.visible_rows && middle >= area.top && middle <= area.bottom
        && is_line_seen(form, field_at(form, item)->line);
}

// The first item of the rows that are seen, and the one after the last.
static std::pair<int, int> rows_seen(const FMDesc& form)
{
    const int width = fields_of_row(form);
    // The end may lie beyond the last item; is_seen says no where there is no field, so the loops
    // can run through.
    return {top_row(form) * width, (top_row(form) + form.definition.visible_rows) * width};
}

int forms::item_at(const FMDesc& form, Point at)
{
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item)
        if (is_seen(form, item) && field_box(item_place(form, item)).holds(at))
            return item;
    return -1;
}

bool FMTakesTextAt(const FMDesc& form, Point at)
{
    // These show no free text: they are read, chosen from a list or ticked.
    constexpr std::uint16_t others = field_flag::not_editable | field_flag::combo | field_flag::mark;
    const int item = item_at(form, at);
    return item >= 0 && !form.lock && !(field_at(form, item)->flags & others);
}

// A check box whose label has no room before it carries it as its title.
static bool has_title(const FormField& field)
{
    return field.flags & field_flag::mark && field.label_column == field.column;
}

// From the label's first letter to the field's box.
static Rect label_place(const FMDesc& form, int item)
{
    Rect place = field_box(item_place(form, item));
    // The right side takes the left edge of the box before that edge is overwritten in the next
    // line.
    place.right = place.left;
    place.left = form.place.left + field_at(form, item)->label_column * measure::cell;
    return place;
}

int forms::labelled_item_at(const FMDesc& form, Point at)
{
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item) {
        // A label stands for its field in a click, but not where the caret couldn't go.
        const bool labelled
            = is_seen(form, item) && can_be_edited(form, item) && !field_at(form, item)->label.empty();
        if (labelled && label_place(form, item).holds(at))
            return item;
    }
    return -1;
}

// Answers with the item's number plus 1, which leaves 0 for "nothing there"; a negative number is
// a field that was hit but can't be edited. So item 2 gives 3, or -3.
int FMWhoClick(const FMDesc& form, Point at)
{
    // A table that is only read has no field to name, so any of its rows gives -1.
    if (is_only_read(form))
        return cell_at(form, at).row ? -1 : 0;
    // Whichever cell was hit, the answer names the first column that can be edited, or 0 if there
    // is none.
    if (is_table(form))
        return cell_at(form, at).row ? std::max(0, next_editable(form, -1, 1) + 1) : 0;
    const int item = item_at(form, at);
    if (item < 0)
        return labelled_item_at(form, at) + 1;
    // A field under a key lock counts as one that can be clicked, although it may not be edited.
    return can_be_edited(form, item) || key_lock_of(form, item) ? item + 1 : -(item + 1);
}

// ---- Drawing anew

void forms::redraw_place(FMDesc& form, const Rect& place)
{
    // A form without a redraw callback leaves this without effect.
    if (form.redraw && !place.empty())
        form.redraw(place);
}

void forms::redraw_item(FMDesc& form, int item)
{
    if (is_seen(form, item))
        redraw_place(form, field_reach(item_place(form, item)));
}

void forms::redraw_all(FMDesc& form)
{
    // The ring of a field at the border lies outside the form's place. FMPaint clips to the same,
    // larger place.
    redraw_place(form, form.place.inset(-measure::ring, -measure::ring));
}

void FMRedraw(FMDesc& form)
{
    redraw_all(form);
}

void FMMove(FMDesc& form, Rect place)
{
    // Has to be compared before the new place is set, and the scroll position saved before
    // turn_to_line moves it to 0.
    const bool only_moved = place.width() == form.place.width() && place.height() == form.place.height();
    const int first = form.scroll.first();
    form.place = place;
    fit_to_place(form);
    // The open list was placed by the old position of its field.
    form.combo.close();
    turn_to_line(form, form.section.first);
    form.scroll.move_to(first);
    // With a new size the caret's field may have left the view. A mere move keeps what the user
    // had scrolled to, even if the caret isn't in it.
    if (form.active >= 0 && !only_moved)
        bring_to_view(form, form.active);
}

void FMActivate(FMDesc& form, bool active)
{
    form.combo.close();
    form.in_front = active;
    // The focus and the chosen text are shown only in front, so the active field looks different
    // now.
    redraw_item(form, form.active);
}

void FMIdle(FMDesc& form)
{
    CMBIdle(form.combo);
    if (form.scroll.idle())
        redraw_all(form);
    // A refusal whose time is 0 doesn't run out by itself. When one does, the field with the caret
    // gets its reading told again; without a caret the refusal is just forgotten.
    if (form.refusal.until && platform::ticks() >= form.refusal.until)
        form.active >= 0 ? tell_reading(form) : forget_refusal(form);
}

// ---- Scrolling

void FMVScroll(FMDesc& form, int rows)
{
    // The number of rows may have changed, and the move is limited by the range set here.
    if (is_table(form))
        fit_table(form);
    // Forms that scroll by lines are left alone here. Without an actual move nothing is drawn
    // anew.
    if ((is_table(form) || has_rows(form)) && form.scroll.move_by(rows))
        redraw_all(form);
}

void forms::bring_to_view(FMDesc& form, int item)
{
    if (is_table(form)) {
        fit_table(form);
        // Rows count from 1, scroll positions from 0.
        if (form.scroll.show(current_row(form) - 1))
            redraw_all(form);
        return;
    }
    int place = item / fields_of_row(form);
    if (!has_rows(form)) {
        const int line = field_at(form, item)->line;
        if (!is_line_seen(form, line)) {
            turn_to_line(form, line);
            redraw_all(form);
        }
        place = line - form.section.first;
    }
    if (form.scroll.show(place))
        redraw_all(form);
}

// ---- The jump bar

// A section whose fields are all hidden stays away with them.
static std::vector<Section> shown_sections(const FMDesc& form)
{
    std::vector<Section> sections = sections_of(form.definition);
    const auto is_empty = [&form](const Section& section) {
        return std::ranges::none_of(form.definition.fields, [&](const FormField& field) {
            return !(field.flags & field_flag::hidden) && field.line >= section.first
                && field.line < section.end;
        });
    };
    // If no section has a shown field, they all stay: turn_section divides by their number, which
    // must not become 0.
    if (!std::ranges::all_of(sections, is_empty))
        std::erase_if(sections, is_empty);
    return sections;
}

static std::vector<std::string> tab_titles(const FMDesc& form)
{
    std::vector<std::string> titles;
    for (const Section& section : shown_sections(form))
        titles.push_back(section.title);
    return titles;
}

// Leaves the active field, turns to the section and puts the caret into a field there; both a
// click on a tab and turn_section end up here.
static void jump(FMDesc& form, const Section& section)
{
    int first = -1;
    for (int item = 0; item < std::ssize(form.definition.fields) && first < 0; ++item)
        if (can_be_edited(form, item)
            && form.definition.fields[static_cast<std::size_t>(item)].line >= section.first)
            first = item;
    // A positive answer means that the field keeps the caret, and then the view must stay with it.
    if (form.active >= 0 && leave_field(form) > 0)
        return;
    // Leaving a field can close the form, after which there is nothing to turn or enter.
    if (form.closed)
        return;
    // The section is turned even if no field can take the caret; this is how a form that is only
    // read is leafed through.
    turn_to_line(form, section.first);
    if (first >= 0)
        enter_field(form, first, EDFField::Caret::selects_all);
    redraw_all(form);
}

bool forms::turn_section(FMDesc& form, int step)
{
    if (!has_tabs(form.definition))
        return false;
    const auto sections = shown_sections(form);
    // Needs an active field, as its number is used as an index.
    const int line = form.definition.fields[static_cast<std::size_t>(form.active)].line;
    // Adding the number of sections keeps the sum from going negative. With three sections, a step
    // of -1 from the first gives 0 + 3 - 1 = 2, the last; a step of 1 from the last comes round to
    // 0.
    const auto next = static_cast<int>(section_at(sections, line) + sections.size()) + step;
    jump(form, sections[static_cast<std::size_t>(next) % sections.size()]);
    return true;
}

bool forms::click_view(FMDesc& form, const Event& event)
{
    const int before = form.scroll.first();
    // The wheel's value runs against the scroll position, so its sign is turned.
    const bool scrolls
        = event.kind == EventKind::wheel ? form.scroll.move_by(-event.value) : form.scroll.click(event);
    // The bar can take a click without moving, so the position decides about redrawing, not the
    // answer.
    if (form.scroll.first() != before)
        redraw_all(form);
    if (scrolls || event.kind != EventKind::mouse_down)
        return scrolls;
    if (!has_tabs(form.definition) || !head_of(form).holds(event.at))
        return false;
    // Tabs and sections come from the same list in the same order, so one index serves both.
    const auto sections = shown_sections(form);
    const auto tabs = place_tabs(head_of(form), tab_titles(form));
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i].place.holds(event.at))
            jump(form, sections[i]);
    // A click between the tabs also belongs to the bar and goes no further.
    return true;
}

bool FMScrollClick(FMDesc& form, const Event& event)
{
    return click_view(form, event);
}

void FMShowCaret(FMDesc& form)
{
    if (form.active >= 0)
        bring_to_view(form, form.active);
}

// ---- How a field looks

static platform::Align align_of(const FMDesc& form, int item)
{
    const bool right = (display_of(form, item) & display::alignment_mask) == display::right;
    return right ? platform::Align::right : platform::Align::left;
}

// In a table only the cell with the caret shows its glass.
static FieldButton button_of(const FMDesc& form, int item)
{
    const FormField& field = *field_at(form, item);
    if (field.flags & field_flag::combo)
        return FieldButton::choose;
    const Code id = form.items[static_cast<std::size_t>(item)].id;
    // A list can come with the field's definition or be registered for its id in the form.
    const bool has_list = field.lookup || form.looked_up.contains(id);
    const bool looks_up = has_list && (item == form.active || (!is_table(form) && can_be_edited(form, item)));
    return looks_up ? FieldButton::look_up : FieldButton::none;
}

static void add_typed_text(const FMDesc& form, FieldLook& look)
{
    const EDFField& editor = form.editor;
    // Fills in the text, the caret and the chosen part from the editor; what follows changes some
    // of them, so it has to come after.
    show_editor(look, editor);
    look.scrolled = form.text_scrolled;
    // Who only looks at a card sees no text chosen but what he chose himself.
    const bool all = editor.selected_to() - editor.selected_from() == editor.text().size();
    if (!form.in_front || (form.lock && all))
        look.selected_to = look.selected_from;
    // Shows one sign instead of the full cell, as in the other rows, while the editor keeps its
    // text. The chosen part is fitted to this single letter. Once the user has changed the choice
    // in a cell he may type in, he sees the real signs.
    if (is_table(form) && is_full_of_signs(look.text) && (all || look.locked)) {
        const bool is_chosen = look.selected_to > look.selected_from;
        look.text = "#";
        look.selected_from = 0;
        look.caret = look.selected_to = is_chosen ? 1 : 0;
    }
}

static FieldFrame frame_of(const FMDesc& form, int item)
{
    const std::uint16_t flags = form.definition.flags;
    // Boxes are left out only for the read fields of a form of figures.
    if (!(flags & form_flag::figures) || !(field_at(form, item)->flags & field_flag::not_editable))
        return FieldFrame::box;
    // With totals, the last field of the definition is taken for the sum.
    const bool last = item + 1 == std::ssize(form.definition.fields);
    return last && flags & form_flag::totals ? FieldFrame::total : FieldFrame::none;
}

// Gathers what painting needs to know of a field. The caret, clicks on letters and the scrolling
// of text use the same look, so they agree with what is painted. In a table it describes the
// current row.
FieldLook forms::look_of(FMDesc& form, int item)
{
    const FormField& field = *field_at(form, item);
    FieldLook look;
    look.place = item_place(form, item);
    look.align = align_of(form, item);
    look.button = button_of(form, item);
    look.focused = item == form.active && form.in_front;
    look.locked = form.lock || field.flags & field_flag::not_editable || key_lock_of(form, item);
    // Tells a field that only the form's lock closes from one that is never typed in.
    look.viewed = form.lock && !(field.flags & field_flag::not_editable);
    look.frame = frame_of(form, item);
    look.row = is_table(form) ? current_row(form) : 0;
    look.refused = item == form.refusal.item && !form.refusal.stands_until;
    look.label = field.label;
    if (const FormGroup* const group = group_over(form.definition, field))
        look.section = caption(group->title).text;
    // The active field shows what is being typed, from the list or the editor, rather than the
    // stored value. A check box has no text to type, so it shows its value even with the caret.
    if (item != form.active || field.flags & field_flag::mark) {
        look.text = shown_text(form, item);
    } else if (field.flags & field_flag::combo) {
        look.text = CMBGet(form.combo);
    } else {
        add_typed_text(form, look);
    }
    return look;
}

void forms::scroll_text(FMDesc& form)
{
    // The look carries the present offset of the text, from which the new one is worked out.
    form.text_scrolled = scroll_to_caret(look_of(form, form.active));
}

std::size_t forms::letter_at(FMDesc& form, Point at)
{
    return forms::letter_at(look_of(form, form.active), at.x);
}

bool forms::is_on_button(const FMDesc& form, Point at)
{
    // Other fields may show a button as well, but this answers only for the one with the caret.
    return form.active >= 0 && button_of(form, form.active) != FieldButton::none
        && field_button(item_place(form, form.active)).holds(at);
}

// ---- The list of a field

void forms::open_list(FMDesc& form)
{
    const Rect content = form.window->content();
    // The list is given the whole content of the window as its bounds, not just the form's place.
    // There must be an active field, as it opens at its box.
    form.combo.open(field_box(item_place(form, form.active)), {0, 0, content.height(), content.width()});
}

CMBState* FMOpenList(FMDesc& form)
{
    return form.combo.is_open() ? &form.combo : nullptr;
}

// ---- Painting

static void paint_head(const FMDesc& form, Painter& painter)
{
    const Rect head = head_of(form);
    if (has_tabs(form.definition)) {
        const bool caret_seen = form.active >= 0 && is_seen(form, form.active);
        const int line = caret_seen ? field_at(form, form.active)->line : form.section.first;
        paint_tabs(painter, head, place_tabs(head, tab_titles(form)), section_at(shown_sections(form), line));
    } else if (!head.empty()) {
        const Rect header {head.top, head.left, head.top + measure::header, head.right};
        paint_header_ground(painter, header);
        for (std::size_t i = 0; i < form.definition.fields.size(); ++i) {
            const FormField& field = form.definition.fields[i];
            // The titles over the columns are the labels of the first line; paint_label_of leaves
            // these out in a form with rows.
            if (field.line > 0 || field.label.empty())
                continue;
            // Taken for row 0 and moved sideways only: the titles stay in place while the rows
            // scroll, and their height comes from the header.
            const Rect box = field_box(text_place(form.definition, i, 0)).moved(form.place.left, 0);
            const bool is_tick = field.flags & field_flag::mark;  // too narrow for its title
            const int left = is_tick ? form.place.left + field.label_column * measure::cell : box.left - 3;
            paint_header_cell(painter, {header.top, left, header.bottom, box.right + 3}, field.label,
                is_tick ? platform::Align::right : align_of(form, static_cast<int>(i)), SortMark::none);
        }
    }
}

static void paint_label_of(const FMDesc& form, Painter& painter, int item)
{
    constexpr int gap = 4;
    const FormField& field = *field_at(form, item);
    // These labels are missing or drawn elsewhere: by the check box itself, or once for all rows
    // in the header.
    if (field.label.empty() || has_title(field) || (has_rows(form) && field.line == 0))
        return;
    const Rect place = label_place(form, item);
    const LabelState state
        = form.refusal.item == item && !form.refusal.reason.empty() ? LabelState::refused : LabelState::plain;
    // A required field that can't be edited doesn't ask for anything.
    const bool asks = field.required && can_be_edited(form, item);
    paint_label(painter, place.left, place, field.label, place.width() - gap, state, asks);
}

void forms::paint_item(FMDesc& form, Painter& painter, int item)
{
    const FormField& field = *field_at(form, item);
    const FieldLook look = look_of(form, item);
    if (!(field.flags & field_flag::mark))
        return paint_field(painter, look);
    TickLook tick;
    tick.place = field_box(look.place);
    tick.on = is_marked(value_at(form, item));
    tick.focused = look.focused;
    // There is no room for a label before the box, so the tick paints the title itself.
    if (has_title(field)) {
        tick.title = field.label;
        tick.enabled = !(field.flags & field_flag::not_editable);
    }
    tick.locked = look.locked;
    tick.viewed = look.viewed;
    tick.label = look.label;
    tick.section = look.section;
    paint_tick(painter, tick);
}

// Free room at the right of a field, up to the next thing in its line.
static int room_beside(const FMDesc& form, int item)
{
    const int width = fields_of_row(form);
    const int line = field_at(form, item)->line;
    const int right = field_box(item_place(form, item)).right;
    int end = form.place.right;
    // Goes through the fields of the same row: for item 9 with four in a row, items 8 to 11.
    for (int other = item - item % width; other < item - item % width + width; ++other) {
        const FormField* field = field_at(form, other);
        if (!field || field->line != line || other == item)
            continue;
        const Rect label = label_place(form, other);
        // A label starts further left than its box. Without one, the box itself is what comes
        // next, and label_place ends at its left edge.
        const int left = field->label.empty() ? label.right : label.left;
        if (left >= right)
            end = std::min(end, left);
    }
    // A group that starts further right limits the room too, whichever line its title is in.
    for (const FormGroup& group : form.definition.groups)
        if (const int left = form.place.left + group.column * measure::cell; left >= right)
            end = std::min(end, left);
    return end - right;
}

// A form may go on beyond its window.
static Rect part_in_window(const FMDesc& form)
{
    const Rect content = form.window->content();
    // The width of a scroll bar is left free at the right, even when none is shown.
    return form.place.common({0, 0, content.height(), content.width() - measure::scroll_bar});
}

// It keeps clear of the next label.
static int room_for_reason(const FMDesc& form, int item)
{
    return room_beside(form, item) - 12;
}

// Why it was refused, in words beside the field or under it
static Rect reason_place(const FMDesc& form, int item)
{
    const Rect box = field_box(item_place(form, item));
    const int width = text_width(form.refusal.reason, TextRole::error);
    // The text needs 12 before it, and room_for_reason keeps another 12 clear behind it, so a
    // reason 100 wide goes beside the field from 124 of free room on. Otherwise it goes under the
    // field, which makes the place one step and 6 higher.
    const bool beside = width + 12 <= room_for_reason(form, item);
    const int right = beside ? box.right + width + 12 : box.left + width + 40;
    // Starts at the corner of the field's box, so the result covers the field as well as the
    // reason.
    return {box.top, box.left, box.bottom + (beside ? 0 : measure::step + 6),
        std::min(right, part_in_window(form).right)};
}

Rect FMFieldRect(const FMDesc& form, Code field)
{
    const int item = find_item(form, field);
    // An empty place tells the caller that the field is hidden, scrolled away or in another
    // section.
    if (!is_seen(form, item))
        return {};
    Rect place = field_reach(item_place(form, item));
    if (is_table(form))
        return with_rows_around(form, place);
    if (!field_at(form, item)->label.empty())
        place = place.both(label_place(form, item));
    // The reason belongs to the field's place only while this very field is the refused one.
    const bool explains = item == form.refusal.item && !form.refusal.reason.empty();
    return explains ? place.both(reason_place(form, item)) : place;
}

static void paint_note_of(FMDesc& form, Painter& painter, int item)
{
    const auto note = form.notes.find(item);
    // Note and reason would share the room beside the field, so the note waits until the reason is
    // gone.
    const bool gives_way = form.refusal.item == item && !form.refusal.reason.empty();
    if (note != form.notes.end() && !note->second.empty() && !gives_way)
        paint_note(painter, look_of(form, item), note->second, room_beside(form, item));
}

std::string FMCutNote(const FMDesc& form, Code field)
{
    const int item = find_item(form, field);
    const auto note = form.notes.find(item);
    if (note == form.notes.end() || !is_seen(form, item))
        return {};
    // Measures with the same room that paint_note is given. The text comes back only if it doesn't
    // fit; an empty answer means that there is nothing more to show than what is seen.
    const bool fits = text_width(note->second, TextRole::muted) <= note_room(room_beside(form, item));
    return fits ? std::string() : note->second;
}

bool FMTakesKeys(const FMDesc& form, Code field)
{
    const int item = find_item(form, field);
    // A code that belongs to no field takes no keys.
    return item >= 0 && key_lock_of(form, item) == 0;
}

// A title over hidden fields alone stays away with them.
static bool has_shown_fields(const FMDesc& form, const FormGroup& group)
{
    return std::ranges::any_of(form.definition.fields, [&](const FormField& field) {
        // Compares addresses, so the group passed in must be the one in the definition, not a
        // copy.
        return !(field.flags & field_flag::hidden) && group_over(form.definition, field) == &group;
    });
}

static void paint_lines(FMDesc& form, Painter& painter, const Rect& clip)
{
    // The head lies outside the lines, so it is painted before they are clipped.
    if (head_of(form).touches(clip))
        paint_head(form, painter);

    // Keeps half-scrolled fields off the head, but leaves room for the ring around a field in the
    // first or last line.
    painter.push_clip(lines_area(form).inset(-measure::ring, -measure::ring));
    // The same shift as in item_place, so titles and fields move together.
    const Point corner {form.place.left, lines_area(form).top - scrolled(form)};
    constexpr int least_margin = 8;  // of a window on a small desk
    const int margin = form.window->content().width() - least_margin;
    for (const FormGroup& group : form.definition.groups) {
        Rect place = group_place(group).moved(corner.x, corner.y);
        place.right = std::min(place.right, margin);
        // The title of a tab group stands in the bar above already.
        if (!group.tab && group.columns > 0 && place.touches(clip) && is_line_seen(form, group.line)
            && has_shown_fields(form, group))
            paint_group_title(painter, place, caption(group.title).text);
    }
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item) {
        if (!is_seen(form, item))
            continue;
        if (label_place(form, item).touches(clip))
            paint_label_of(form, painter, item);
        const Rect place = item_place(form, item);
        // The ring reaches beyond the box, so the active field may need painting where another one
        // wouldn't.
        const Rect reach = item == form.active ? field_reach(place) : field_box(place);  // one has the ring
        if (reach.touches(clip))
            paint_item(form, painter, item);
        // A note lies outside the field's box, so the test of that box says nothing about it.
        paint_note_of(form, painter, item);
    }
    painter.pop_clip();
}

// Of a notice the caret may be in the next line or row already, which stays free.
static void paint_reason(FMDesc& form, Painter& painter)
{
    const int item = form.refusal.item;
    const int row = form.refusal.row;
    // A row other than 0 belongs to a table and may differ from the current one, so that row has
    // to be in view, not the item in the current row.
    if (row ? !is_row_seen(form, row) : !is_seen(form, item))
        return;
    FieldLook look = look_of(form, item);
    if (row)
        look.place = cell_text_place(form, {row, item});
    Rect bounds = part_in_window(form);
    // If the caret stands further down, the reason has to end above its field. A caret above or in
    // the same line sets no limit.
    if (form.active >= 0 && item_place(form, form.active).top >= look.place.bottom)
        bounds.bottom = std::min(bounds.bottom, item_place(form, form.active).top);
    // A table gives no room beside the cell, where the next column begins.
    paint_refusal(
        painter, look, form.refusal.reason, is_table(form) ? 0 : room_for_reason(form, item), bounds);
}

void FMPaint(FMDesc& form, Painter& painter)
{
    const Rect whole = form.place.inset(-measure::ring, -measure::ring);
    // Nothing to do if the part to be painted lies outside the form; a closed form isn't painted
    // at all.
    const Rect clip = painter.clip().common(whole);
    if (clip.empty() || form.closed)
        return;
    painter.push_clip(whole);
    paint_window_ground(painter, clip);
    is_table(form) ? paint_table(form, painter) : paint_lines(form, painter, clip);
    // After the fields, as painting a table sets the scroll range anew.
    paint_scroll_bar(painter, form.scroll.thumb());
    // Comes last because the reason may lie over neighbouring fields.
    if (!form.refusal.reason.empty())
        paint_reason(form, painter);
    painter.pop_clip();
    // With an open list the window isn't told of the field's place. Otherwise it is, after
    // painting, when a table has its final edges.
    if (form.active >= 0 && !form.combo.is_open())
        form.window->set_caret(item_place(form, form.active));
}
