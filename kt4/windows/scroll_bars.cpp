// Scroll bars that stand alone, each with a value of its own.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/forms/scroll.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
using platform::Key;

// A value between two bounds. It isn't stored as such: the scroll holds its distance from the
// minimum, and value() adds the two. What the person does goes through change, which tells the
// program; what the program does goes through set, which doesn't.
class Bar final : public Object {
public:
    Bar(WMRecord& record, const forms::WindowObject& definition, const forms::ControlData& data)
        : Object(record, definition)
        , data(data)
        , minimum(data.minimum)
        , maximum(data.maximum)
        , active(data.active)
    {
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;

private:
    // The step of the page keys, and also how many units the scroll takes as shown at once.
    static constexpr int page = 10;

    Rect inside() const { return AdjustRect(data.place, place); }
    // A square bar counts as standing.
    bool lies() const { return inside().width() > inside().height(); }
    Rect arrow(int direction) const;
    int value() const { return minimum + scroll.first(); }
    void lay_out();
    bool move_to(int value)
    {
        // The inner max keeps the bounds of clamp in order: with a maximum below the minimum the
        // value rests on the minimum. With bounds of 20 and 50, 60 becomes 50 and the scroll moves
        // to 30.
        return scroll.move_to(std::clamp(value, minimum, std::max(minimum, maximum)) - minimum);
    }
    void set(int value, int new_minimum, int new_maximum);
    void keep();
    void notify(WMMessage message, std::intptr_t value, std::intptr_t detail);
    WMResult change(int value);  // by the person
    void tell_value();
    WMResult click(const Event& event);
    WMResult key(const Event& event);

    // A reference: the definition must outlive the bar.
    const forms::ControlData& data;
    int minimum;
    int maximum;
    bool active;
    forms::Scroll scroll;
    int told = 0;  // the value that the program knows
    // -1 or 1 while an arrow is held, which idle repeats; 0 while the rest of the bar is.
    int stepping = 0;
    forms::Held held;
};

// At the bar's ends.
Rect Bar::arrow(int direction) const
{
    const Rect bar = inside();
    // Arrows are squares as wide as the bar is thick: on a lying bar of 100 by 16 the second one
    // takes the last 16 on the right.
    const int side = std::min(bar.width(), bar.height());
    if (lies())
        return direction < 0 ? Rect {bar.top, bar.left, bar.bottom, bar.left + side}
                             : Rect {bar.top, bar.right - side, bar.bottom, bar.right};
    return direction < 0 ? Rect {bar.top, bar.left, bar.top + side, bar.right}
                         : Rect {bar.bottom - side, bar.left, bar.bottom, bar.right};
}

// Builds the scroll anew for the present place and bounds. That loses its position, so the value
// is read first and moved to again at the end.
void Bar::lay_out()
{
    const int now = value();
    const int side = arrow(-1).width();
    const int breadth = arrow(-1).height();
    scroll = forms::Scroll(lies() ? forms::Axis::horizontal : forms::Axis::vertical);
    // The arrows' room is taken off both ends. The total is the range plus one page: bounds of 0
    // and 100 give 110, of which 10 are shown, so the farthest first unit is 100, the maximum.
    scroll.set(lies() ? inside().inset(side, 0) : inside().inset(0, breadth), page,
        std::max(0, maximum - minimum) + page);
    move_to(now);
}

void Bar::set(int value, int new_minimum, int new_maximum)
{
    minimum = new_minimum;
    maximum = new_maximum;
    lay_out();
    // Needed although lay_out moves too: that one worked from the old distance and the new
    // minimum.
    move_to(value);
    // The program knows what it set; otherwise the next tell_value would report it as a change.
    told = this->value();
    keep();
}

void Bar::keep()
{
    // A place outside the window's data is skipped by write_value; the bar works without it.
    write_value<std::int32_t>(record, data.user_data, value());
    redraw();
}

// Commands get the value alone, without message or detail. An action that is neither of these two
// stays silent.
void Bar::notify(WMMessage message, std::intptr_t value, std::intptr_t detail)
{
    if (data.action == forms::Action::commands)
        WMXCmdHandle(record.window.get(), &record, data.commands, static_cast<int>(value));
    else if (data.action == forms::Action::tell)
        tell(message, value, detail);
}

void Bar::tell_value()
{
    keep();
    // From 5 to 7 this sends changed with 7 and the former 5. A step against a bound leaves told
    // as it was and sends nothing.
    if (const int before = std::exchange(told, value()); before != told)
        notify(WMMessage::changed, told, before);
}

WMResult Bar::change(int value)
{
    move_to(value);
    tell_value();
    return used;
}

WMResult Bar::click(const Event& event)
{
    constexpr std::intptr_t starts = 0x80000000, ends = 0x7FFFFFFF;
    if (event.kind == EventKind::mouse_down) {
        // Arrows are looked at first; the scroll gets the press only when neither holds it.
        stepping = arrow(-1).holds(event.at) ? -1 : arrow(1).holds(event.at) ? 1 : 0;
        if (!active || !(stepping || scroll.click(event)))
            return unused;
        if (has(forms::object_flag::takes_keys) && !has_focus() && !WM_Focus(nullptr, &record, id))
            return used;
        notify(WMMessage::tracking_starts, starts, stepping);
        held.start();
        // The first step comes at once and the others from idle. With the thumb or the track
        // stepping is 0, so this only tells where the scroll already went.
        return change(value() + stepping);
    }
    scroll.click(event);
    // A drag only repaints here. The release tells the value once, against the one from before the
    // drag, unless an idle step has told it meanwhile.
    if (event.kind != EventKind::mouse_up) {
        redraw();
        return used;
    }
    // The exchange also stops the repeating in idle. The end of tracking is told before the last
    // change.
    notify(WMMessage::tracking_ends, ends, std::exchange(stepping, 0));
    tell_value();
    return used;
}

// With a modifier other than shift the key is left to others. The steps needn't mind the bounds,
// as move_to clamps: from 95 a page down with a maximum of 100 ends at 100.
WMResult Bar::key(const Event& event)
{
    if (!has_focus() || event.modifiers & ~platform::modifier::shift)
        return unused;
    switch (event.key) {
    case Key::up:
    case Key::left:
        return change(value() - 1);
    case Key::down:
    case Key::right:
        return change(value() + 1);
    case Key::page_up:
        return change(value() - page);
    case Key::page_down:
        return change(value() + page);
    case Key::home:
        return change(minimum);
    case Key::end:
        return change(maximum);
    default:
        return unused;
    }
}

WMResult Bar::receive(const Message& message)
{
    const int given = static_cast<int>(message.data);
    switch (message.kind) {
    // The procedure hears open before its objects do, so it can put the first value into the
    // window's data. The definition's value serves only if the place lies outside that data.
    case WMMessage::open:
        set(read_value<std::int32_t>(record, data.user_data, data.value), minimum, maximum);
        return unused;
    case WMMessage::resize:
        lay_out();
        return unused;
    case WMMessage::click:
        return click(message.event());
    case WMMessage::wheel:
        return active ? change(value() - message.event().value) : unused;
    case WMMessage::key:
    case WMMessage::auto_key:
        return active ? key(message.event()) : unused;
    case WMMessage::idle:
        if (stepping ? held.due() : scroll.idle())
            change(value() + stepping);
        return unused;
    case WMMessage::accept:
        return active ? takes_focus : unused;
    case WMMessage::hilite:
        active = given != 0;
        redraw();
        return unused;
    case WMMessage::select:
    case WMMessage::value: {
        // Read before set, which replaces it. Bit 0 of the parameter asks for changed to be sent;
        // it then goes out even if the value is the same, as notify doesn't compare.
        const int before = value();
        set(given, minimum, maximum);
        if (message.parameter & 1)
            notify(WMMessage::changed, value(), before);
        return unused;
    }
    // The present value is kept as far as the new maximum allows: 80 becomes 50 when the maximum
    // falls to 50.
    case WMMessage::set:
    case WMMessage::maximum:
        set(value(), minimum, given);
        return unused;
    case WMMessage::extra_set:
    case WMMessage::minimum:
        set(value(), given, maximum);
        return unused;
    // The parameter is both value and minimum, the data is the maximum: 5 and 20 give a bar from 5
    // to 20 that stands at 5.
    case WMMessage::preset:
        set(static_cast<int>(message.parameter), static_cast<int>(message.parameter), given);
        return unused;
    default:
        return unused;
    }
}

void Bar::paint(platform::Painter& painter)
{
    // Also drawn as disabled when the minimum isn't below the maximum, since there is nowhere to
    // go.
    forms::paint_bar(painter, inside(), scroll.thumb(), arrow(-1), arrow(1),
        {.label = data.title,
            .value = std::to_string(value()),
            .focused = shows_focus(),
            .enabled = enabled() && active && minimum < maximum});
}

}

std::unique_ptr<Object> make_control(
    WMRecord& record, const forms::WindowObject& definition, const forms::ControlData& data)
{
    return std::make_unique<Bar>(record, definition, data);
}

}
