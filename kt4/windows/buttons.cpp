// Push buttons, check boxes and radio buttons: one object holds a group of them.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/button_menu.h"
#include "kt4/windows/cramped.h"
#include "kt4/windows/record.h"

#include <algorithm>
#include <bit>

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
using platform::Key;

// Buttons count from 0 inside this class, so -1 is free to mean no button.
constexpr int none = -1;

// One group of buttons, with its state in two words that have a bit for each button: `values` for
// those that are on, `able` for those that can be pressed. Messages come in through receive; mouse
// and keys both end in press, which changes the values and then runs the action. The setters write
// the words to the window's data too, so that other code finds them there.
class Buttons final : public Object {
public:
    Buttons(WMRecord& record, const forms::WindowObject& definition, const forms::ButtonsData& data)
        : Object(record, definition)
        , data(data)
        , buttons(data.buttons)
    {
        // Shifting 1u by 32 or more is undefined, so further buttons are dropped.
        buttons.resize(std::min<std::size_t>(buttons.size(), 32));  // a bit for each in the words below
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    void replace(const std::vector<std::string>& titles);
    void change(int button, std::string_view title, forms::ButtonLook look);
    void change_look(int button, forms::ButtonLook look)
    {
        // Checked here too, because at(button).title is read before change gets to its own check.
        if (button >= 0 && button < count())
            change(button, at(button).title, look);
    }
    Rect place_of(int button) const;

private:
    int count() const { return static_cast<int>(buttons.size()); }
    static std::uint32_t bit(int button) { return 1u << button; }
    forms::Button& at(int button) { return buttons[static_cast<std::size_t>(button)]; }
    bool can_press(int button) const { return able & bit(button); }

    void start();
    void paint_as_tabs(platform::Painter& painter);
    WMResult click(const Event& event);
    WMResult key(const Event& event);
    WMResult key_with_focus(const Event& event);
    bool has_default() const;
    int nth(int place);  // the button that Tab reaches as number `place`
    WMResult step(int direction);
    int beside(int direction) const;
    WMResult take_focus(std::intptr_t from);
    void press(int button);
    void set_values(std::uint32_t bits);
    void set_able(std::uint32_t bits);

    // Only referred to, so the definition must outlive the object. The copy in `buttons` may
    // change, while this one still has the first titles.
    const forms::ButtonsData& data;
    std::vector<forms::Button> buttons;
    std::uint32_t values = 0;
    std::uint32_t able = 0;
    // The button that the keys act on; it keeps its place while the focus is elsewhere.
    int focused = 0;
    int held = none;  // by the mouse
    // Whether the mouse is still over the held button; only then is it drawn pressed, and only
    // there does letting go press it.
    bool under_mouse = false;
};

// Those at one end of a row draw together where they have no room; those at its right go first.
Rect Buttons::place_of(int button) const
{
    const forms::LayoutRect& layout = buttons[static_cast<std::size_t>(button)].place;
    Rect found = AdjustRect(layout, place);
    // Check boxes, radio buttons and tabs stay just where their layout puts them.
    if (data.kind != forms::ButtonKind::push)
        return found;
    // A layout with a negative left is measured from the right end, as replace does it.
    const bool at_left = layout.left >= 0;
    Rect group = found;
    Rect room = place;
    for (const forms::Button& other : buttons) {
        const Rect its = AdjustRect(other.place, place);
        // Only buttons with the same top share a row and compete for its width.
        if (its.top != found.top)
            continue;
        if ((other.place.left >= 0) == at_left)
            group = group.both(its);
        else if (at_left)
            room.right = std::min(room.right, its.left - forms::measure::gap);
    }
    return drawn_together(found, group, room);
}

void Buttons::start()
{
    values = 0;
    for (int i = 0; i < count(); ++i)
        values |= at(i).on ? bit(i) : 0;
    const auto given = read_value<std::uint32_t>(record, data.values, 0);
    // Stored bits replace a radio group's own choice, since only one may be on; for check boxes
    // they are added. With bit 0 on by definition and 4 stored, a radio group starts with 4 and
    // check boxes with 5. A stored 0 leaves the definition's.
    values = given && data.kind == forms::ButtonKind::radio ? given : values | given;
    write_value(record, data.values, values);
    // A window's fresh data say nothing yet about what can be pressed.
    const auto stored = read_value<std::uint32_t>(record, data.enabled, 0);
    // A stored 0 therefore means that all can be pressed, not none.
    able = stored ? stored : ~0u;
}

void Buttons::set_values(std::uint32_t bits)
{
    write_value(record, data.values, bits);
    // The data are written in any case, but only a real change is drawn again.
    if (std::exchange(values, bits) != bits)
        redraw();
}

void Buttons::set_able(std::uint32_t bits)
{
    write_value(record, data.enabled, bits);
    if (std::exchange(able, bits) != bits)
        redraw();
}

void Buttons::replace(const std::vector<std::string>& titles)
{
    buttons.assign(std::min<std::size_t>(titles.size(), 32), {});
    // Laid out from the right end leftwards, beginning with the last title. With widths of 80 and
    // 60 the last spans -60 to 0, and the first ends a gap left of -60 and is 80 wide.
    int right = 0;
    for (int i = count() - 1; i >= 0; --i) {
        at(i).title = titles[static_cast<std::size_t>(i)];
        at(i).place = {0, right - forms::button_width(at(i).title), 0, right};
        right = at(i).place.left - forms::measure::gap;
    }
    // Both are numbers in the old list and could lie behind the end of a shorter new one.
    focused = 0;
    held = none;
    redraw();
}

void Buttons::change(int button, std::string_view title, forms::ButtonLook look)
{
    if (button < 0 || button >= count() || (at(button).title == title && at(button).look == look))
        return;
    at(button).title = title;
    at(button).look = look;
    redraw();
}

void Buttons::press(int button)
{
    if (data.kind != forms::ButtonKind::push) {
        focused = button;  // the keys go on from there
        // A check box flips its own bit, the others leave just the pressed one on. With values 5,
        // pressing button 2 gives 1 for check boxes and 4 for radio buttons.
        set_values(data.kind != forms::ButtonKind::check ? bit(button) : values ^ bit(button));
        if (!has(forms::object_flag::not_modifying))
            record.modified |= 1;
    }
    // Runs last, so that the action finds the new values in the window's data. It gets the
    // button's number from 1.
    act(data.action, data.commands, button + 1, static_cast<std::intptr_t>(values), data.base);
}

WMResult Buttons::click(const Event& event)
{
    if (event.kind == EventKind::mouse_down) {
        // Only takes hold of the button; it is pressed when the mouse goes up. Where places
        // overlap, the first one wins.
        for (int i = 0; i < count() && held == none; ++i) {
            if (can_press(i) && place_of(i).holds(event.at))
                held = i;
        }
        under_mouse = held != none;
        if (under_mouse)
            redraw();
        return under_mouse ? used : unused;
    }
    if (held == none)
        return unused;
    const bool inside = place_of(held).holds(event.at);
    // Drawn again only when the mouse crosses the button's edge, not at each move.
    if (std::exchange(under_mouse, inside) != inside)
        redraw();
    if (event.kind != EventKind::mouse_up)
        return used;
    redraw();
    // Let go before press, so that nothing is held any more while the action runs.
    const int button = std::exchange(held, none);
    // Asked again, since a message may have disabled the button while it was held.
    if (inside && can_press(button))
        press(button);
    return used;
}

bool Buttons::has_default() const
{
    return std::ranges::any_of(
        buttons, [](const forms::Button& button) { return button.key == forms::button_key::enter; });
}

// The default button comes first, then the others in a round.
int Buttons::nth(int place)
{
    int first = 0;
    // Without a default that can be pressed, `first` ends at count() and the remainder below gives
    // the plain order. With button 2 of three as the default, the order is 2, 0, 1. There must be
    // at least one button.
    while (first < count() && !(can_press(first) && at(first).key == forms::button_key::enter))
        ++first;
    return (first + place) % count();
}

WMResult Buttons::step(int direction)
{
    int place = 0;
    // Finds where the focused button stands in the Tab order, to go on from there.
    while (place < count() && nth(place) != focused)
        ++place;
    // A radio group is a single stop for Tab; the arrow keys move within it.
    const bool leaves_group = data.kind == forms::ButtonKind::radio;
    for (place += direction; !leaves_group && place >= 0 && place < count(); place += direction) {
        if (can_press(nth(place))) {
            focused = nth(place);
            redraw();
            return used;
        }
    }
    // No button is left that way, so the focus goes on to the neighbouring object.
    return direction > 0 ? to_next_object : to_previous_object;
}

// The next one that can be pressed, as the eye sees them: the first of a dialog's stands at its right end.
int Buttons::beside(int direction) const
{
    // How far a button lies in that direction; 0 or less means it isn't on that side. With left
    // edges at 300, 200 and 100 and the focus at 300, going left gives 100 and 200, so the one at
    // 200 is next. Tops aren't compared.
    const auto distance
        = [&](int button) { return direction * (place_of(button).left - place_of(focused).left); };
    int nearest = none;
    for (int i = 0; i < count(); ++i)
        if (can_press(i) && distance(i) > 0 && (nearest == none || distance(i) < distance(nearest)))
            nearest = i;
    return nearest;
}

WMResult Buttons::key_with_focus(const Event& event)
{
    switch (event.key) {
    case Key::tab:
        return step(1);
    case Key::back_tab:
        return step(-1);
    case Key::down:
    case Key::right:
    case Key::up:
    case Key::left: {
        const int direction = event.key == Key::down || event.key == Key::right ? 1 : -1;
        const bool is_sideways = event.key == Key::left || event.key == Key::right;
        int next = focused + direction;
        // Push buttons go left and right by their places, as their numbers may run the other way.
        // Up and down, and the other kinds, go by number.
        if (is_sideways && data.kind == forms::ButtonKind::push)
            next = beside(direction);
        while (next >= 0 && next < count() && !can_press(next))
            next += direction;
        // At the end the key is used up without effect: the focus neither goes round nor leaves
        // the group. This also catches `none` from beside.
        if (next < 0 || next >= count())
            return used;
        focused = next;
        redraw();
        // In a radio group moving is choosing, so the arrow also sets the value and runs the
        // action.
        if (data.kind == forms::ButtonKind::radio)
            press(next);
        return used;
    }
    case Key::enter:
    case Key::keypad_enter:
        // Left unused for the other kinds, so that key can go on to a button that has Return as
        // its key.
        if (data.kind != forms::ButtonKind::push)
            return unused;
        break;
    case Key::character:
        if (event.text != " " || event.modifiers & ~platform::modifier::shift)
            return unused;
        break;
    default:
        return unused;
    }
    // A repeated key counts as used but doesn't press again; otherwise a held space bar would keep
    // flipping a check box.
    if (!event.repeated && can_press(focused))
        press(focused);
    return used;
}

WMResult Buttons::key(const Event& event)
{
    if (has_focus()) {
        if (const WMResult answer = key_with_focus(event); answer.used())
            return answer;
    }
    // Reached also when the focused button had no use for the key. 0 means that the event stands
    // for no key of a button, and the loop doesn't run.
    const std::uint16_t wanted = key_equivalent(event);
    for (int i = 0; wanted && i < count(); ++i) {
        // A disabled button doesn't block its key: a later one with the same key can still answer.
        if (at(i).key != wanted || !can_press(i))
            continue;
        if (!event.repeated)  // a key held too long saves once
            press(i);
        return used;
    }
    return unused;
}

WMResult Buttons::take_focus(std::intptr_t from)
{
    const bool backwards = from == last_field;
    int first = none;
    for (int place = 0; place < count(); ++place) {
        const int i = nth(place);
        // Going forwards the first that can be pressed stays; backwards each later one replaces
        // it, so that the last remains.
        if (can_press(i) && (first == none || backwards))
            first = i;
        // The chosen radio button takes the focus from either direction, provided it can be
        // pressed.
        if (can_press(i) && data.kind == forms::ButtonKind::radio && values & bit(i)) {
            first = i;
            break;
        }
    }
    // A group in which nothing can be pressed refuses the focus.
    if (first == none)
        return unused;
    focused = first;
    redraw();
    return takes_focus;
}

WMResult Buttons::receive(const Message& message)
{
    // The data are a word of bits for some messages and the address of a text for button_title,
    // which doesn't use this.
    const auto bits = static_cast<std::uint32_t>(message.data);
    switch (message.kind) {
    case WMMessage::open:
        start();
        return unused;
    case WMMessage::click:
        return click(message.event());
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::accept:
        return take_focus(message.parameter);
    case WMMessage::hilite:
        // A flagged message takes the word from the window's data instead of the one it carries.
        set_able(message.flagged ? read_value(record, data.enabled, bits) : bits);
        return unused;
    case WMMessage::set:
        set_values(message.flagged ? read_value(record, data.values, bits) : bits);
        if (message.flagged)
            set_able(read_value(record, data.enabled, able));
        return unused;
    case WMMessage::get:
        write_value(record, data.values, values);
        return unused;
    case WMMessage::buttons_enable:
        // Touches only the buttons named in the message: with 7 able, disabling 2 leaves 5.
        set_able(able | bits);
        return unused;
    case WMMessage::buttons_disable:
        set_able(able & ~bits);
        return unused;
    case WMMessage::activate:
        redraw();
        return unused;
    case WMMessage::button_title:
        if (message.parameter >= 1 && message.parameter <= count()) {
            const int button = static_cast<int>(message.parameter) - 1;
            // Text is added to the definition's title, not to the current one, so repeating the
            // message doesn't pile it up: "Save" with " as" stays "Save as". Without any text the
            // definition's title comes back.
            std::string title = !message.data || message.flagged  // then the text is added to its own
                ? data.buttons[static_cast<std::size_t>(button)].title
                : "";
            title += message.data ? reinterpret_cast<const char*>(message.data) : "";
            if (std::exchange(at(button).title, title) != title)
                redraw();
        }
        return unused;
    default:
        return unused;
    }
}

void Buttons::paint_as_tabs(platform::Painter& painter)
{
    std::vector<forms::Tab> tabs;
    for (int i = 0; i < count(); ++i)
        tabs.push_back({at(i).title, place_of(i)});
    // The lowest bit that is on names the front tab: values 4 give tab 2. With no bit on this is
    // 32, which is behind the last possible tab.
    forms::paint_tabs(painter, place, tabs, static_cast<std::size_t>(std::countr_zero(values)));
}

void Buttons::paint(platform::Painter& painter)
{
    if (data.kind == forms::ButtonKind::tab)
        return paint_as_tabs(painter);
    const bool usable = enabled();
    const bool fills_focused = shows_focus() && has_default();  // Return presses it, so it is the filled one
    for (int i = 0; i < count(); ++i) {
        const forms::Button& button = at(i);
        const bool has_keyboard = shows_focus() && focused == i;
        if (data.kind == forms::ButtonKind::push) {
            forms::ButtonLook look = button.look;
            // Just one button should look filled while the keyboard is here: with the focus on
            // Cancel, Cancel is filled and a primary OK turns plain.
            if (fills_focused && (has_keyboard || look == forms::ButtonLook::primary))
                look = has_keyboard ? forms::ButtonLook::primary : forms::ButtonLook::plain;
            // In a window that isn't active no button is filled, not even the focused one.
            if (look == forms::ButtonLook::primary && !record.window->active())
                look = forms::ButtonLook::plain;
            forms::paint_button(painter, place_of(i), button.title, look,
                {.enabled = usable && can_press(i),
                    .focused = has_keyboard,
                    .pressed = held == i && under_mouse,
                    .is_default = button.key == forms::button_key::enter});
        } else {
            forms::TickLook tick;
            tick.place = place_of(i);
            tick.title = button.title;
            tick.kind = data.kind;
            tick.on = values & bit(i);
            tick.focused = has_keyboard;
            tick.enabled = usable && can_press(i);
            forms::paint_tick(painter, tick);
        }
    }
}

}

std::unique_ptr<Object> make_buttons(
    WMRecord& record, const forms::WindowObject& definition, const forms::ButtonsData& data)
{
    // The object keeps `data` by reference, so the definition has to stay until the window's
    // objects are gone.
    return std::make_unique<Buttons>(record, definition, data);
}

}

void WMSetButtons(WMRecord* record, Code object, const std::vector<std::string>& titles)
{
    if (auto* buttons = windows::find_object<windows::Buttons>(record, object))
        buttons->replace(titles);
}

void WMSetButton(WMRecord* record, Code object, int number, std::string_view title, forms::ButtonLook look)
{
    // Callers count buttons from 1. A number outside the group changes nothing.
    if (auto* buttons = windows::find_object<windows::Buttons>(record, object))
        buttons->change(number - 1, title, look);
}

void WMSetButtonLook(WMRecord* record, Code object, int number, forms::ButtonLook look)
{
    if (auto* buttons = windows::find_object<windows::Buttons>(record, object))
        buttons->change_look(number - 1, look);
}

int WMButtonMenu(WMRecord* record, Code object, int number, const std::vector<platform::MenuItem>& items)
{
    auto* buttons = windows::find_object<windows::Buttons>(record, object);
    if (!buttons)
        return 0;
    // place_of doesn't check its index, so the number must be that of an existing button.
    const Rect button = buttons->place_of(number - 1);
    return platform::popup_menu(*record->window, {.x = button.left, .y = button.bottom + 2}, items);
}
