#include "kt4/forms/combo.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Key;
using Answer = CMBState::Answer;

// ---- Texts

void CMBState::set_texts(std::vector<std::string> changed)
{
    close();
    texts = std::move(changed);
}

void CMBState::set_choice(int choice)
{
    chosen = choice;
    letters.clear();
}

void CMBState::enable(std::uint32_t bits)
{
    able = bits;
}

bool CMBState::choose(int choice)
{
    return can_choose(choice) && std::exchange(chosen, choice) != choice;
}

int CMBState::next(int from, int direction) const
{
    int choice = from + direction;
    while (has_text(choice) && !can_choose(choice))
        choice += direction;
    return has_text(choice) ? choice : from;
}

bool CMBState::step(int by)
{
    return choose(next(chosen, by));
}

// What was typed so far finds a text; when none begins so, the last letter alone does. The same letter again
// goes on to the next text that has it.
Answer CMBState::seek(const std::string& typed)
{
    const std::string all = letters.add(typed);
    const int now = is_open() ? marked : chosen;
    for (const std::string& sought : {all, typed}) {
        const std::string start = folded(from_utf8(sought));
        const int first = sought == typed ? now + 1 : std::max(1, now);
        for (int i = 0; i < count(); ++i) {
            const int place = (first - 1 + i) % count() + 1;
            if (!can_choose(place) || !folded(from_utf8(text_of(place))).starts_with(start))
                continue;
            if (sought != all) {
                letters.clear();
                letters.add(typed);
            }
            if (!is_open())
                return choose(place) ? Answer::chosen : Answer::used;
            mark(place);
            return Answer::used;
        }
    }
    return Answer::missed;
}

// ---- The list

void CMBState::open(const Rect& owner, const Rect& bounds)
{
    constexpr int most_lines = 8;
    constexpr int gap = 2;
    constexpr int border = 1;
    if (texts.empty() || is_open())
        return;
    box = owner;
    int width = box.width();
    for (const std::string& text : texts)
        width = std::max(width, text_width(text, TextRole::value) + 20 + measure::scroll_bar);
    width = std::min(width, bounds.width());
    const int left = std::clamp(box.left, bounds.left, bounds.right - width);

    const int lines = std::min(count(), most_lines);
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
    list = {top, left, top + height, left + width};

    const Rect lines_area = list.inset(border, border);
    scroll = Scroll();
    scroll.set({lines_area.top, lines_area.right - measure::scroll_bar, lines_area.bottom, lines_area.right},
        lines_area.height() / measure::row, count());
    letters.clear();
    const int first = can_choose(chosen) ? chosen : next(0, 1);
    scroll.move_to(first - 1 - scroll.shown() / 2);
    mark(first);
}

void CMBState::close()
{
    constexpr int shadow = 4;
    letters.clear();
    if (is_open())
        redraw(std::exchange(list, {}).inset(-shadow, -shadow));
}

void CMBState::mark(int choice)
{
    marked = choice;
    scroll.show(marked - 1);
    redraw(list.inset(-4, -4));
}

Rect CMBState::line(int choice) const
{
    const int top = list.top + 1 + (choice - 1 - scroll.first()) * measure::row;
    return {top, list.left + 1, top + measure::row, list.right - 1};
}

int CMBState::line_at(Point at) const
{
    if (!list.inset(1, 1).holds(at))
        return 0;
    const int choice = scroll.first() + (at.y - list.top - 1) / measure::row + 1;
    return can_choose(choice) ? choice : 0;
}

void CMBState::paint(platform::Painter& painter) const
{
    if (!is_open())
        return;
    paint_menu_ground(painter, list);
    const int last = std::min(count(), scroll.first() + scroll.shown());
    for (int choice = scroll.first() + 1; choice <= last; ++choice) {
        const RowState state = choice == marked ? RowState::selected : RowState::plain;
        if (state == RowState::selected)
            paint_row_ground(painter, line(choice), state);
        Rect text = line(choice);
        text.right -= scroll.needed() ? measure::scroll_bar : 0;
        paint_cell(painter, text, text_of(choice), platform::Align::left,
            can_choose(choice) ? CellTone::plain : CellTone::muted, state);
        painter.tell({.kind = platform::Shown::Kind::row,
            .value = text_of(choice),
            .place = line(choice),
            .row = choice,
            .rows = count(),
            .enabled = can_choose(choice),
            .pressed = choice == marked});
    }
    paint_scroll_bar(painter, scroll.thumb());
}

// ---- Keys and the mouse

Answer CMBState::key_in_list(const Event& event)
{
    switch (event.key) {
    case Key::up:
        mark(next(marked, -1));
        break;
    case Key::down:
        mark(next(marked, 1));
        break;
    case Key::page_up:
        mark(next(std::max(1, marked - scroll.shown()) - 1, 1));
        break;
    case Key::page_down:
        mark(next(std::min(count(), marked + scroll.shown()) + 1, -1));
        break;
    case Key::home:
        mark(next(0, 1));
        break;
    case Key::end:
        mark(next(count() + 1, -1));
        break;
    case Key::escape:
        close();
        break;
    case Key::enter:
    case Key::keypad_enter:
    case Key::tab:
    case Key::back_tab:
        close();
        choose(marked);
        return Answer::taken;
    case Key::character:
        return event.modifiers & platform::modifier::command ? Answer::used : seek(event.text);
    default:
        break;
    }
    return Answer::used;
}

Answer CMBState::key(const Event& event)
{
    if (is_open())
        return key_in_list(event);
    const bool seeks = event.key == Key::character && (event.text != " " || !letters.empty());
    return seeks ? seek(event.text) : Answer::unused;
}

// Chosen where the mouse is let go, so that one press can open the list and choose.
Answer CMBState::click(const Event& event)
{
    if (scroll.click(event)) {
        redraw(list);
        return Answer::used;
    }
    const int at = line_at(event.at);
    if (event.kind == EventKind::mouse_up && at) {
        close();
        return choose(at) ? Answer::chosen : Answer::used;
    }
    if (event.kind != EventKind::mouse_down) {
        if (at && at != marked)
            mark(at);
        return Answer::used;
    }
    if (list.holds(event.at)) {
        if (at)
            mark(at);
        return Answer::used;
    }
    close();
    return box.holds(event.at) ? Answer::used : Answer::unused;
}

bool CMBState::turn_wheel(const Event& event)
{
    if (!is_open())
        return false;
    scroll.move_by(-event.value);
    if (const int under_mouse = line_at(event.at))
        marked = under_mouse;
    redraw(list);
    return true;
}

void CMBState::idle()
{
    if (is_open() && scroll.idle())
        redraw(list);
}
