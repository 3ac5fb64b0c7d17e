// Forms as they are seen: what lies where, what scrolls, and how all of it is painted.

#include "kt4/base/text.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_state.h"
#include "kt4/forms/look.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Painter;
using platform::Shown;

static bool has_rows(const FMDesc& form)
{
    return form.definition.flags & form_flag::rows;
}

// ---- Places

static Rect head_of(const FMDesc& form)
{
    Rect head = form.place;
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
    area.bottom = area.top + line_top((area.height() + measure::ring) / measure::step);
    return area;
}

void forms::turn_to_line(FMDesc& form, int line)
{
    const auto sections = sections_of(form.definition);
    const int all = lines_height(form.definition);
    const bool fits = all <= lines_area(form).height();
    form.section = fits ? Section {"", 0, all / measure::step} : sections[section_at(sections, line)];
    form.scrolled = line_top(form.section.first);
}

// Where the first column begins.
static int left_of(const FMDesc& form)
{
    return form.place.left - form.shifted;
}

static bool is_line_seen(const FMDesc& form, int line)
{
    return has_rows(form) || (line >= form.section.first && line < form.section.end);
}

Rect forms::item_place(const FMDesc& form, int item)
{
    const int width = fields_of_row(form);
    const int row = item / width - form.top_row;
    const Rect place = text_place(form.definition, static_cast<std::size_t>(item % width), row);
    return place.moved(left_of(form), lines_area(form).top - form.scrolled);
}

bool forms::is_seen(const FMDesc& form, int item)
{
    if (!field_at(form, item))
        return false;
    const int row = item / fields_of_row(form) - form.top_row;
    const Rect place = item_place(form, item);
    const Rect area = lines_area(form);
    const int middle = (place.top + place.bottom) / 2;
    return row >= 0 && row < form.definition.visible_rows && middle >= area.top && middle <= area.bottom
        && is_line_seen(form, field_at(form, item)->line);
}

// The first item of the rows that are seen, and the one after the last.
static std::pair<int, int> rows_seen(const FMDesc& form)
{
    const int width = fields_of_row(form);
    return {form.top_row * width, (form.top_row + form.definition.visible_rows) * width};
}

int forms::item_at(const FMDesc& form, Point at)
{
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item)
        if (is_seen(form, item) && field_box(item_place(form, item)).holds(at))
            return item;
    return -1;
}

// From the label's first letter to the field's box.
static Rect label_place(const FMDesc& form, int item)
{
    Rect place = field_box(item_place(form, item));
    place.right = place.left;
    place.left = left_of(form) + field_at(form, item)->label_column * measure::cell;
    return place;
}

int forms::labelled_item_at(const FMDesc& form, Point at)
{
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item) {
        const bool labelled
            = is_seen(form, item) && can_be_edited(form, item) && !field_at(form, item)->label.empty();
        if (labelled && label_place(form, item).holds(at))
            return item;
    }
    return -1;
}

bool FMHasLabelAt(const FMDesc& form, Point at)
{
    return labelled_item_at(form, at) >= 0;
}

// ---- Drawing anew

static void redraw(FMDesc& form, const Rect& place)
{
    if (form.closed || place.empty())
        return;
    if (form.redraw)
        form.redraw(place);
    else if (form.window->visible())
        form.window->draw(place, [&](Painter& painter) { FMPaint(form, painter); });
}

void forms::redraw_item(FMDesc& form, int item)
{
    if (is_seen(form, item))
        redraw(form, field_reach(item_place(form, item)));
}

void forms::redraw_all(FMDesc& form)
{
    redraw(form, form.place.inset(-measure::ring, -measure::ring));
}

void FMMove(FMDesc& form, Rect place)
{
    form.place = place;
    form.list.reset();
    turn_to_line(form, form.section.first);
    if (form.active >= 0)
        bring_to_view(form, form.active);
}

// ---- Scrolling

// Through the rows of a form that has them, else through the lines of a section.
struct Scroll {
    Rect bar;
    int first;
    int shown;
    int all;
    Rect thumb() const { return scroll_thumb(bar, first, shown, all); }
};

static Scroll scroll_of(const FMDesc& form)
{
    const Rect area = lines_area(form);
    const Rect bar {area.top, area.right - measure::scroll_bar, area.bottom, area.right};
    if (has_rows(form))
        return {bar, form.top_row, form.definition.visible_rows, form.definition.rows};
    const int first = form.scrolled / measure::step - form.section.first;
    return {bar, first, area.height() / measure::step, form.section.end - form.section.first};
}

static bool scroll_to(FMDesc& form, int first)
{
    const Scroll now = scroll_of(form);
    first = std::clamp(first, 0, std::max(0, now.all - now.shown));
    if (first == now.first)
        return false;
    if (has_rows(form))
        form.top_row = first;
    else
        form.scrolled = line_top(form.section.first + first);
    redraw_all(form);
    return true;
}

bool forms::scroll_form(FMDesc& form, int lines)
{
    if (form.list) {
        const int count = static_cast<int>(choices(form, *field_at(form, form.active)).size());
        form.list->top = std::clamp(form.list->top + lines, 0, count - form.list->shown);
        redraw(form, form.list->place);
        return true;
    }
    return scroll_to(form, scroll_of(form).first + lines);
}

// With its label where there is room for both.
static void shift_to(FMDesc& form, int item)
{
    const Rect box = field_reach(item_place(form, item)).moved(-left_of(form), 0);
    const int label = field_at(form, item)->label_column * measure::cell;
    const int least = box.right - (form.place.width() - measure::scroll_bar);
    const int shifted
        = least <= 0 ? 0 : std::min(box.left, std::clamp(form.shifted, least, std::max(least, label)));
    if (std::exchange(form.shifted, shifted) != shifted)
        redraw_all(form);
}

void forms::bring_to_view(FMDesc& form, int item)
{
    shift_to(form, item);
    int place = item / fields_of_row(form);
    if (!has_rows(form)) {
        const int line = field_at(form, item)->line;
        if (!is_line_seen(form, line)) {
            turn_to_line(form, line);
            redraw_all(form);
        }
        place = line - form.section.first;
    }
    const Scroll now = scroll_of(form);
    if (now.shown > 0)
        scroll_to(form, std::clamp(now.first, place - now.shown + 1, place));
}

// ---- The jump bar

static std::vector<std::string> tab_titles(const FMDesc& form)
{
    std::vector<std::string> titles;
    for (const Section& section : sections_of(form.definition))
        titles.push_back(section.title);
    return titles;
}

static void jump(FMDesc& form, const Section& section)
{
    int first = -1;
    for (int item = 0; item < std::ssize(form.definition.fields) && first < 0; ++item)
        if (can_be_edited(form, item)
            && form.definition.fields[static_cast<std::size_t>(item)].line >= section.first)
            first = item;
    if (form.active >= 0 && leave_field(form) > 0)
        return;
    if (form.closed)
        return;
    turn_to_line(form, section.first);
    if (first >= 0)
        enter_field(form, first, EDFField::Caret::selects_all);
    redraw_all(form);
}

bool forms::click_view(FMDesc& form, const Event& event)
{
    const Scroll scroll = scroll_of(form);
    if (event.kind == EventKind::mouse_up)
        return std::exchange(form.dragged_thumb, std::nullopt).has_value();
    if (event.kind == EventKind::mouse_move) {
        if (form.dragged_thumb)
            scroll_to(
                form, scroll_target(scroll.bar, event.at.y - *form.dragged_thumb, scroll.shown, scroll.all));
        return form.dragged_thumb.has_value();
    }
    if (const Rect thumb = scroll.thumb(); !thumb.empty() && scroll.bar.holds(event.at)) {
        if (thumb.holds(event.at))
            form.dragged_thumb = event.at.y - thumb.top;
        else
            scroll_to(form, scroll.first + (event.at.y < thumb.top ? -scroll.shown : scroll.shown));
        return true;
    }
    if (!has_tabs(form.definition) || !head_of(form).holds(event.at))
        return false;
    const auto sections = sections_of(form.definition);
    const auto tabs = place_tabs(head_of(form), tab_titles(form));
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i].place.holds(event.at))
            jump(form, sections[i]);
    return true;
}

// ---- How a field looks

static platform::Align align_of(const FMDesc& form, int item)
{
    const auto place = static_cast<std::size_t>(item % fields_of_row(form));
    const bool right = (form.definition.display[place] & display::alignment_mask) == display::right;
    return right ? platform::Align::right : platform::Align::left;
}

// A field with a short text has no room for the glass; F4 looks up there too.
static FieldButton button_of(const FMDesc& form, int item)
{
    constexpr int room_for_glass = 10;
    const FormField& field = *field_at(form, item);
    if (field.flags & field_flag::combo)
        return FieldButton::choose;
    const bool looks_up = field.lookup && item == form.active && field.width >= room_for_glass;
    return looks_up ? FieldButton::look_up : FieldButton::none;
}

static void add_typed_text(const FMDesc& form, FieldLook& look)
{
    const EDFField& editor = form.editor;
    const bool hidden = field_at(form, form.active)->flags & field_flag::masked;
    const auto shown = [&](std::size_t length) {
        return hidden ? masked(length) : to_utf8(std::string_view(editor.text()).substr(0, length));
    };
    look.text = shown(editor.text().size());
    look.edited = true;
    look.caret = shown(editor.caret()).size();
    look.selected_from = shown(editor.selected_from()).size();
    look.selected_to = shown(editor.selected_to()).size();
    look.scrolled = form.text_scrolled;
    // Who only looks at a card sees no text chosen but what he chose himself.
    if (form.lock && editor.selected_to() - editor.selected_from() == editor.text().size())
        look.selected_to = look.selected_from;
}

static FieldLook look_of(FMDesc& form, int item)
{
    const FormField& field = *field_at(form, item);
    FieldLook look;
    look.place = item_place(form, item);
    look.align = align_of(form, item);
    look.button = button_of(form, item);
    look.focused = item == form.active;
    look.locked = form.lock || field.flags & field_flag::not_editable;
    look.refused = item == form.refusal.item;
    look.label = field.label;
    look.section = section_of(form.definition, static_cast<std::size_t>(item % fields_of_row(form)));
    if (!look.focused || field.flags & field_flag::mark) {
        look.text = shown_text(form, item);
    } else if (field.flags & field_flag::combo) {
        look.text = choice_text(form, field, form.choice);
    } else {
        add_typed_text(form, look);
    }
    return look;
}

void forms::scroll_text(FMDesc& form)
{
    form.text_scrolled = scroll_to_caret(look_of(form, form.active));
}

std::size_t forms::letter_at(FMDesc& form, Point at)
{
    const FieldLook look = look_of(form, form.active);
    const std::string before = look.text.substr(0, text_place_at(look, at.x));
    return static_cast<std::size_t>(
        std::ranges::count_if(before, [](char c) { return (c & 0xC0) != 0x80; }));  // letters, not bytes
}

bool forms::is_on_button(const FMDesc& form, Point at)
{
    return form.active >= 0 && button_of(form, form.active) != FieldButton::none
        && field_button(item_place(form, form.active)).holds(at);
}

// ---- The list of a field

static constexpr int most_lines = 8;

// Under the field, or above it where there is more room; always inside the form, which gets the clicks.
static FMDesc::OpenList place_list(const FMDesc& form, int count)
{
    const Rect field = field_box(item_place(form, form.active));
    const int wanted = std::min(count, most_lines);
    const int below = (form.place.bottom - field.bottom - 4) / measure::row;
    const int above = (field.top - form.place.top - 4) / measure::row;
    const bool under = below >= wanted || below >= above;
    FMDesc::OpenList list;
    list.shown = std::min(wanted, under ? below : above);
    const int height = list.shown * measure::row + 2;
    const int top = under ? field.bottom + 2 : field.top - 2 - height;
    list.place = {top, field.left, top + height, field.right};
    return list;
}

void forms::open_list(FMDesc& form)
{
    constexpr int too_few = 3;
    const auto& texts = choices(form, *field_at(form, form.active));
    const int count = static_cast<int>(texts.size());
    if (count == 0)
        return;
    FMDesc::OpenList list = place_list(form, count);
    if (list.shown < std::min(count, too_few)) {
        std::vector<platform::MenuItem> items;
        for (int i = 0; i < count; ++i) {
            platform::MenuItem& item = items.emplace_back();
            item.title = texts[static_cast<std::size_t>(i)];
            item.command = i + 1;
            item.checked = i + 1 == form.choice;
        }
        const Rect field = field_box(item_place(form, form.active));
        const int chosen = platform::popup_menu(*form.window, {field.left, field.bottom}, items);
        if (chosen && !form.closed)
            choose(form, chosen);
        return;
    }
    form.sought.clear();
    form.list = list;
    mark_in_list(form, std::max(1, form.choice));
}

void forms::close_list(FMDesc& form)
{
    if (const auto list = std::exchange(form.list, std::nullopt))
        redraw(form, list->place.inset(-4, -4));
}

void forms::mark_in_list(FMDesc& form, int choice)
{
    FMDesc::OpenList& list = *form.list;
    list.marked = choice;
    list.top = std::clamp(list.top, std::max(0, choice - list.shown), choice - 1);
    redraw(form, list.place.inset(-4, -4));
}

int forms::list_line_at(const FMDesc& form, Point at)
{
    const Rect lines = form.list->place.inset(1, 1);
    return lines.holds(at) ? form.list->top + (at.y - lines.top) / measure::row + 1 : 0;
}

static void paint_list(FMDesc& form, Painter& painter)
{
    const FMDesc::OpenList& list = *form.list;
    const auto& texts = choices(form, *field_at(form, form.active));
    paint_menu_ground(painter, list.place);
    for (int i = 0; i < list.shown; ++i) {
        const int number = list.top + i + 1;
        const int top = list.place.top + 1 + i * measure::row;
        const Rect line {top, list.place.left + 1, top + measure::row, list.place.right - 1};
        const RowState state = number == list.marked ? RowState::selected : RowState::plain;
        const std::string& text = texts[static_cast<std::size_t>(number) - 1];
        if (state == RowState::selected)
            paint_row_ground(painter, line, state);
        paint_cell(painter, line, text, platform::Align::left, CellTone::plain, state);
        painter.tell({.kind = Shown::Kind::row,
            .value = text,
            .place = line,
            .row = number,
            .rows = static_cast<int>(texts.size()),
            .pressed = number == list.marked});
    }
    Rect bar = list.place.inset(1, 1);
    bar.left = bar.right - measure::scroll_bar;
    paint_scroll_bar(painter, scroll_thumb(bar, list.top, list.shown, static_cast<int>(texts.size())));
}

// ---- Painting

static void paint_head(const FMDesc& form, Painter& painter)
{
    const Rect head = head_of(form);
    if (has_tabs(form.definition)) {
        const bool caret_seen = form.active >= 0 && is_seen(form, form.active);
        const int line = caret_seen ? field_at(form, form.active)->line : form.section.first;
        paint_tabs(painter, head, place_tabs(head, tab_titles(form)),
            section_at(sections_of(form.definition), line));
    } else if (!head.empty()) {
        const Rect header {head.top, head.left, head.top + measure::header, head.right};
        paint_header_ground(painter, header);
        for (std::size_t i = 0; i < form.definition.fields.size(); ++i) {
            const FormField& field = form.definition.fields[i];
            if (field.line > 0 || field.label.empty())
                continue;
            const Rect box = field_box(text_place(form.definition, i, 0)).moved(left_of(form), 0);
            paint_header_cell(painter, {header.top, box.left - 3, header.bottom, box.right + 3}, field.label,
                align_of(form, static_cast<int>(i)), SortMark::none);
        }
    }
}

static void paint_label_of(const FMDesc& form, Painter& painter, int item)
{
    constexpr int gap = 4;
    const FormField& field = *field_at(form, item);
    if (field.label.empty() || (has_rows(form) && field.line == 0))
        return;
    const Rect place = label_place(form, item);
    const LabelState state
        = form.refusal.item == item && !form.refusal.reason.empty() ? LabelState::refused : LabelState::plain;
    paint_label(painter, place.left, place, field.label, place.width() - gap, state, field.required);
}

static void paint_item(FMDesc& form, Painter& painter, int item)
{
    const FormField& field = *field_at(form, item);
    const FieldLook look = look_of(form, item);
    if (!(field.flags & field_flag::mark))
        return paint_field(painter, look);
    TickLook tick;
    tick.place = field_box(look.place);
    tick.on = is_marked(value_at(form, item));
    tick.focused = look.focused;
    tick.locked = look.locked;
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
    for (int other = item - item % width; other < item - item % width + width; ++other) {
        const FormField* field = field_at(form, other);
        if (!field || field->line != line || other == item)
            continue;
        const Rect label = label_place(form, other);
        const int left = field->label.empty() ? label.right : label.left;
        if (left >= right)
            end = std::min(end, left);
    }
    for (const FormGroup& group : form.definition.groups)
        if (const int left = left_of(form) + group.column * measure::cell; left >= right)
            end = std::min(end, left);
    return end - right;
}

void FMPaint(FMDesc& form, Painter& painter)
{
    const Rect whole = form.place.inset(-measure::ring, -measure::ring);
    const Rect clip = painter.clip().common(whole);
    if (clip.empty() || form.closed)
        return;
    painter.push_clip(whole);
    paint_window_ground(painter, clip);
    if (head_of(form).touches(clip))
        paint_head(form, painter);

    painter.push_clip(lines_area(form).inset(-measure::ring, -measure::ring));
    const Point corner {left_of(form), lines_area(form).top - form.scrolled};
    for (const FormGroup& group : form.definition.groups)
        if (const Rect place = group_place(group).moved(corner.x, corner.y);
            place.touches(clip) && is_line_seen(form, group.line))
            paint_group_title(painter, place, caption(group.title).text);
    const auto [first, end] = rows_seen(form);
    for (int item = first; item < end; ++item) {
        if (!is_seen(form, item))
            continue;
        if (label_place(form, item).touches(clip))
            paint_label_of(form, painter, item);
        const Rect place = item_place(form, item);
        const Rect reach = item == form.active ? field_reach(place) : field_box(place);  // one has the ring
        if (reach.touches(clip))
            paint_item(form, painter, item);
    }
    painter.pop_clip();

    if (const Scroll scroll = scroll_of(form); scroll.bar.touches(clip))
        paint_scroll_bar(painter, scroll.thumb());
    if (!form.refusal.reason.empty() && is_seen(form, form.refusal.item))
        paint_refusal(painter, look_of(form, form.refusal.item), form.refusal.reason,
            room_beside(form, form.refusal.item), form.place);
    if (form.list)
        paint_list(form, painter);
    painter.pop_clip();
    if (form.active >= 0 && !form.list)
        form.window->set_caret(item_place(form, form.active));
}
