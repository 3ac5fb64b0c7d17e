#include "kt4/forms/combo.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Key;
using enum CMBAnswer;

// ---- Items and lines

static bool has_item(const CMBState& box, int item)
{
    return item >= 1 && item <= std::ssize(box.items);
}

static const PUItem& item_at(const CMBState& box, int item)
{
    return box.items[static_cast<std::size_t>(item) - 1];
}

static int count(const CMBState& box)
{
    return static_cast<int>(box.lines.size());
}

static int item_of(const CMBState& box, int line)  // 0 = there is no such line
{
    return line >= 1 && line <= count(box) ? box.lines[static_cast<std::size_t>(line) - 1] : 0;
}

static int line_of(const CMBState& box, int item)  // 0 = it isn't seen
{
    const auto found = std::ranges::find(box.lines, item);
    return found == box.lines.end() ? 0 : static_cast<int>(found - box.lines.begin()) + 1;
}

static bool can_take(const CMBState& box, int line)
{
    const int item = item_of(box, line);
    return item && item_at(box, item).enabled;
}

static int next(const CMBState& box, int from, int direction)
{
    int line = from + direction;
    while (item_of(box, line) && !can_take(box, line))
        line += direction;
    return item_of(box, line) ? line : from;
}

static bool is_unfolded(const CMBState& box, int item)
{
    int inner = box.unfolded;
    while (inner && inner != item)
        inner = item_at(box, inner).father;
    return inner != 0;
}

static int depth(const CMBState& box, int item)
{
    const int father = item_at(box, item).father;
    return father ? depth(box, father) + 1 : 0;
}

static void add_lines(CMBState& box, int father)
{
    for (int item = father + 1; item <= std::ssize(box.items); ++item) {
        if (item_at(box, item).father != father)
            continue;
        box.lines.push_back(item);
        if (is_unfolded(box, item))
            add_lines(box, item);
    }
}

static void list_all(CMBState& box)
{
    box.lines.clear();
    for (int item = 1; item <= std::ssize(box.items); ++item)
        if (!item_at(box, item).submenu)
            box.lines.push_back(item);
}

void CMBSet(CMBState& box, std::vector<PUItem> items)
{
    box.close();
    box.items = std::move(items);
    list_all(box);
}

void CMBSet(CMBState& box, const std::vector<std::string>& texts)
{
    std::vector<PUItem> items;
    for (const std::string& text : texts)
        items.push_back({.text = text});
    CMBSet(box, std::move(items));
}

static std::string text_of_choice(const CMBState& box)
{
    return has_item(box, box.choice) ? item_at(box, box.choice).text : std::string();
}

void CMBSet(CMBState& box, int choice)
{
    box.choice = choice;
    box.letters.clear();
    if (box.editable)
        box.editor.set(from_utf8(text_of_choice(box)), EDFField::Caret::selects_all);
}

void CMBSet(CMBState& box, std::string_view text)
{
    box.editor.set(from_utf8(text), EDFField::Caret::selects_all);
    box.changed({});
}

std::string CMBGet(const CMBState& box)
{
    return box.editable ? to_utf8(box.editor.text()) : text_of_choice(box);
}

// By the person. False: it can't be chosen, or is chosen already.
static bool choose(CMBState& box, int item)
{
    if (!has_item(box, item) || !item_at(box, item).enabled || item_at(box, item).submenu)
        return false;
    const int before = box.choice;
    if (box.editable) {
        CMBSet(box, item);
        box.editor.set_modified(true);
    }
    box.choice = item;
    return item != before;
}

bool CMBState::step(int by)
{
    letters.clear();
    return choose(*this, item_of(*this, next(*this, line_of(*this, choice), by)));
}

// ---- While the program runs

static void redraw_list(CMBState& box)
{
    constexpr int shadow = 4;
    if (box.is_open())
        box.changed(box.list.inset(-shadow, -shadow));
}

void PUAddItems(CMBState& popup, int after, const std::vector<std::string>& texts)
{
    if (after && !has_item(popup, after))
        return;
    popup.close();
    const int added = static_cast<int>(texts.size());
    const int father = after ? item_at(popup, after).father : 0;
    for (PUItem& item : popup.items)
        item.father += item.father > after ? added : 0;
    for (int i = 0; i < added; ++i)
        popup.items.insert(
            popup.items.begin() + after + i, {.text = texts[static_cast<std::size_t>(i)], .father = father});
    list_all(popup);
    if (popup.choice > after) {
        popup.choice += added;
        popup.changed({});
    }
}

void PUHilite(CMBState& popup, int item, bool enabled)
{
    if (has_item(popup, item))
        popup.items[static_cast<std::size_t>(item) - 1].enabled = enabled;
    redraw_list(popup);
}

void PUCheckItem(CMBState& popup, int item, bool checked)
{
    if (has_item(popup, item))
        popup.items[static_cast<std::size_t>(item) - 1].checked = checked;
    redraw_list(popup);
}

int PUGetOrSearch(const CMBState& popup, std::string_view text)
{
    const std::string sought = folded(from_utf8(text));
    const auto found = std::ranges::find_if(
        popup.items, [&](const PUItem& item) { return folded(from_utf8(item.text)) == sought; });
    return found == popup.items.end() ? 0 : static_cast<int>(found - popup.items.begin()) + 1;
}

// ---- The list

static void mark(CMBState& box, int line)
{
    box.marked = line;
    box.scroll.show(line - 1);
    redraw_list(box);
}

// Signs before the texts: checks, and the arrows of submenus.
static int sign_room(const CMBState& box)
{
    const bool any
        = std::ranges::any_of(box.items, [](const PUItem& item) { return item.checked || item.submenu; });
    return any ? measure::menu_sign : 0;
}

static void lay_out(CMBState& state)
{
    constexpr int most_lines = 8;
    constexpr int gap = 2;
    constexpr int border = 1;
    const Rect& box = state.box;
    const Rect& bounds = state.bounds;
    int width = box.width();
    for (const int item : state.lines)
        width = std::max(width,
            text_width(item_at(state, item).text, TextRole::value) + 20 + measure::scroll_bar
                + sign_room(state) + depth(state, item) * measure::menu_sign);
    width = std::min(width, bounds.width());
    const int left = std::clamp(box.left, bounds.left, bounds.right - width);

    const int lines = std::min(count(state), most_lines);
    const int below = (bounds.bottom - box.bottom - gap - 2 * border) / measure::row;
    const int above = (box.top - bounds.top - gap - 2 * border) / measure::row;
    const int least = std::min(lines, 3);
    const bool under = below >= lines || below >= above;
    const bool over_box = std::max(below, above) < least;  // a very low window
    const int room = over_box ? (bounds.height() - 2 * border) / measure::row : under ? below : above;
    const int height = std::clamp(room, 1, lines) * measure::row + 2 * border;
    const int top = over_box ? std::max(bounds.top, std::min(box.top, bounds.bottom - height))
        : under              ? box.bottom + gap
                             : box.top - gap - height;
    state.list = {top, left, top + height, left + width};

    const Rect lines_area = state.list.inset(border, border);
    state.scroll.set(
        {lines_area.top, lines_area.right - measure::scroll_bar, lines_area.bottom, lines_area.right},
        lines_area.height() / measure::row, count(state));
}

static void unfold(CMBState& box, int item)
{
    redraw_list(box);
    box.unfolded = item;
    box.lines.clear();
    add_lines(box, 0);
    lay_out(box);
}

void CMBState::open(const Rect& owner, const Rect& inside)
{
    if (items.empty() || is_open())
        return;
    box = owner;
    bounds = inside;
    scroll = Scroll();
    letters.clear();
    unfold(*this, has_item(*this, choice) ? item_at(*this, choice).father : 0);
    const int chosen = line_of(*this, choice);
    const int first = can_take(*this, chosen) ? chosen : next(*this, 0, 1);
    scroll.move_to(first - 1 - scroll.shown() / 2);
    mark(*this, first);
}

void CMBState::close()
{
    if (!is_open())
        return;
    letters.clear();
    redraw_list(*this);
    list = {};
    list_all(*this);
}

// Of a submenu: its items are shown, or hidden again.
static void toggle(CMBState& box, int item)
{
    unfold(box, is_unfolded(box, item) ? item_at(box, item).father : item);
    mark(box, line_of(box, item));
}

static Rect place_of(const CMBState& box, int line)
{
    const int top = box.list.top + 1 + (line - 1 - box.scroll.first()) * measure::row;
    return {top, box.list.left + 1, top + measure::row, box.list.right - 1};
}

static int line_at(const CMBState& box, Point at)  // 0 = none
{
    if (!box.list.inset(1, 1).holds(at))
        return 0;
    const int line = box.scroll.first() + (at.y - box.list.top - 1) / measure::row + 1;
    return can_take(box, line) ? line : 0;
}

static void paint_line(const CMBState& box, platform::Painter& painter, int line)
{
    const int number = item_of(box, line);
    const PUItem& item = item_at(box, number);
    const RowState state = line == box.marked ? RowState::selected : RowState::plain;
    if (state == RowState::selected)
        paint_row_ground(painter, place_of(box, line), state);
    Rect text = place_of(box, line);
    text.left += depth(box, number) * measure::menu_sign;
    text.right -= box.scroll.needed() ? measure::scroll_bar : 0;
    if (item.submenu)
        paint_menu_sign(painter, text, is_unfolded(box, number) ? MenuSign::unfolded : MenuSign::folded);
    else if (item.checked)
        paint_menu_sign(painter, text, MenuSign::check);
    text.left += sign_room(box);
    paint_cell(painter, text, item.text, platform::Align::left,
        item.enabled ? CellTone::plain : CellTone::muted, state);
    painter.tell({.kind = platform::Shown::Kind::row,
        .value = item.text,
        .place = place_of(box, line),
        .row = line,
        .rows = count(box),
        .enabled = item.enabled,
        .pressed = line == box.marked});
    if (item.checked)
        painter.tell({.kind = platform::Shown::Kind::check,
            .label = item.text,
            .place = place_of(box, line),
            .enabled = item.enabled,
            .pressed = true});
}

void CMBUpdate(const CMBState& box, platform::Painter& painter)
{
    if (!box.is_open())
        return;
    paint_menu_ground(painter, box.list);
    const int last = std::min(count(box), box.scroll.first() + box.scroll.shown());
    for (int line = box.scroll.first() + 1; line <= last; ++line)
        paint_line(box, painter, line);
    paint_scroll_bar(painter, box.scroll.thumb());
}

// ---- Keys and the mouse

// The first one from there on, and round, that begins so; 0 = none.
static int line_beginning(const CMBState& box, const std::string& letters, int from)
{
    const std::string start = folded(from_utf8(letters));
    for (int i = 0; i < count(box); ++i) {
        const int line = (std::max(1, from) - 1 + i) % count(box) + 1;
        if (can_take(box, line)
            && folded(from_utf8(item_at(box, item_of(box, line)).text)).starts_with(start))
            return line;
    }
    return 0;
}

// What is called so goes before what begins so: "ES" is Spain, not Estonia. Letters that find nothing leave
// the choice as it was before the first of them.
static CMBAnswer follow_letters(CMBState& box)
{
    const std::string& letters = box.letters.text();
    const int before = line_of(box, box.before_letters);
    const bool is_first = from_utf8(letters).size() == 1;
    int line = box.other_name ? line_of(box, box.other_name(letters)) : 0;
    if (line == 0 && !letters.empty())
        line = line_beginning(box, letters, before + is_first);
    if (box.is_open())
        mark(box, line ? line : before);
    else if (line)
        return choose(box, item_of(box, line)) ? chosen : used;
    else
        box.choice = box.before_letters;
    if (line || letters.empty())
        return used;
    box.letters.refuse();
    return missed;
}

// The same letter again goes on to the next text that has it.
static CMBAnswer seek(CMBState& box, const std::string& typed)
{
    if (typed.empty())  // Alt with the letter of no button
        return unused;
    const int now = box.is_open() ? item_of(box, box.marked) : box.choice;
    if (box.letters.empty())
        box.before_letters = now;
    const std::string all = box.letters.add(typed);
    const bool is_repeated = all != typed && all.find_first_not_of(typed) == all.npos;
    if (is_repeated && !line_beginning(box, all, 1)) {
        box.letters.clear();
        box.letters.add(typed);
        box.before_letters = now;
    }
    return follow_letters(box);
}

// To the right into a submenu, to the left out of it.
static void cross(CMBState& box, Key key)
{
    const int item = item_of(box, box.marked);
    if (!item)
        return;
    if (item_at(box, item).submenu && is_unfolded(box, item) == (key == Key::left))
        toggle(box, item);
    else if (key == Key::left && item_at(box, item).father)
        mark(box, line_of(box, item_at(box, item).father));
}

static CMBAnswer key_in_list(CMBState& box, const Event& event)
{
    const int item = item_of(box, box.marked);
    switch (event.key) {
    case Key::up:
        mark(box, next(box, box.marked, -1));
        break;
    case Key::down:
        mark(box, next(box, box.marked, 1));
        break;
    case Key::left:
    case Key::right:
        cross(box, event.key);
        break;
    case Key::page_up:
        mark(box, next(box, std::max(1, box.marked - box.scroll.shown()) - 1, 1));
        break;
    case Key::page_down:
        mark(box, next(box, std::min(count(box), box.marked + box.scroll.shown()) + 1, -1));
        break;
    case Key::home:
        mark(box, next(box, 0, 1));
        break;
    case Key::end:
        mark(box, next(box, count(box) + 1, -1));
        break;
    case Key::escape:
        box.close();
        break;
    case Key::enter:
    case Key::keypad_enter:
        if (item && item_at(box, item).submenu) {
            toggle(box, item);
            break;
        }
        [[fallthrough]];
    case Key::tab:
    case Key::back_tab:
        box.close();
        choose(box, item);
        return taken;
    case Key::character:
        return event.modifiers & platform::modifier::command ? used : seek(box, event.text);
    case Key::backspace:
        return box.letters.take_back() ? follow_letters(box) : used;
    default:
        break;
    }
    box.letters.clear();
    return used;
}

CMBAnswer CMBKey(CMBState& box, const Event& event)
{
    if (box.is_open())
        return key_in_list(box, event);
    if (event.key == Key::backspace && box.letters.take_back())
        return follow_letters(box);
    const bool seeks = event.key == Key::character && (event.text != " " || !box.letters.empty());
    return seeks ? seek(box, event.text) : unused;
}

// Chosen where the mouse is let go, so that one press can open the list and choose.
CMBAnswer CMBClick(CMBState& box, const Event& event)
{
    if (box.scroll.click(event)) {
        redraw_list(box);
        return used;
    }
    const int line = line_at(box, event.at);
    const int item = item_of(box, line);
    if (event.kind == EventKind::mouse_up && item) {
        if (item_at(box, item).submenu) {
            toggle(box, item);
            return used;
        }
        box.close();
        return choose(box, item) ? chosen : used;
    }
    if (event.kind != EventKind::mouse_down) {
        if (line && line != box.marked)
            mark(box, line);
        return used;
    }
    if (box.list.holds(event.at)) {
        if (line)
            mark(box, line);
        return used;
    }
    box.close();
    return box.box.holds(event.at) ? used : unused;
}

bool CMBState::turn_wheel(const Event& event)
{
    if (!is_open())
        return false;
    scroll.move_by(-event.value);
    if (const int under_mouse = line_at(*this, event.at))
        marked = under_mouse;
    redraw_list(*this);
    return true;
}

void CMBIdle(CMBState& box)
{
    if (box.is_open() && box.scroll.idle())
        redraw_list(box);
}
