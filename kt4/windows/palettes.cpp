// Palettes of tools: a press or a key runs one, and some go on while they are held.
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/forms/scroll.h"
#include "kt4/windows/cramped.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
using platform::Key;

// Keeps three tools apart: the one that ran last, the one the arrow keys have reached, and the one
// the mouse holds down. Each is an index into the definition's tools.
class Palette final : public Object {
public:
    Palette(WMRecord& record, const forms::WindowObject& definition, const forms::PaletteData& data)
        : Object(record, definition)
        , data(data)
    {
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;

private:
    static constexpr int none = -1;

    int count() const { return static_cast<int>(data.tools.size()); }
    const forms::Tool& at(int tool) const { return data.tools[static_cast<std::size_t>(tool)]; }
    Rect place_of(int tool) const;
    WMResult run(int tool);
    WMResult click(const Event& event);
    WMResult key(const Event& event);

    const forms::PaletteData& data;
    // Painted as pressed, and stays so after the mouse is released, until another tool runs.
    int current = none;
    int focused = 0;
    int pressed = none;  // and runs again while it is held
    Point mouse;
    forms::Held held;
};

// Clicks, repeats and painting all get a tool's rectangle here, so that what is drawn and what can
// be hit agree. The rectangle around all tools goes along to drawn_together, which needs the group
// as well as the single tool.
Rect Palette::place_of(int tool) const
{
    const Rect found = AdjustRect(at(tool).place, place);
    Rect all = found;
    for (const forms::Tool& other : data.tools)
        all = all.both(AdjustRect(other.place, place));
    return drawn_together(found, all, place);
}

WMResult Palette::run(int tool)
{
    // The index counts from 0 but the action gets numbers from 1: the third tool has index 2 and
    // sends 3. A palette that closes only leaves a request on the record.
    constexpr int asked_to_close = 1;
    current = focused = tool;
    redraw();
    if (data.action == forms::Action::close)
        set_close_request(&record, asked_to_close);
    else
        act(data.action, data.commands, tool + 1, 0);
    return used;
}

WMResult Palette::click(const Event& event)
{
    // Kept from each mouse event, because idle messages bring no position and a repeat must know
    // where the mouse is.
    mouse = event.at;
    if (event.kind == EventKind::mouse_up)
        pressed = none;
    if (event.kind != EventKind::mouse_down)
        return used;
    for (int tool = 0; tool < count(); ++tool) {
        if (!place_of(tool).holds(event.at))
            continue;
        // Set before the tool runs, with the clock started, so that the first repeat is measured
        // from the press and not from the end of the tool's work.
        pressed = at(tool).repeats ? tool : none;
        held.start();
        return run(tool);
    }
    return unused;
}

WMResult Palette::key(const Event& event)
{
    // Key equivalents come before the test for the focus, so they work while another object has
    // it. Zero means that no button can have this key, and the search is skipped.
    const std::uint16_t wanted = key_equivalent(event);
    for (int tool = 0; wanted && tool < count(); ++tool) {
        if (std::ranges::find(at(tool).keys, wanted) != at(tool).keys.end())
            return run(tool);
    }
    if (!has_focus() || event.modifiers & ~platform::modifier::shift)
        return unused;
    const auto move = [this](int to) {
        // Movement stops at the ends: with five tools, going right from index 4 stays at 4.
        focused = std::clamp(to, 0, count() - 1);
        redraw();
        return used;
    };
    switch (event.key) {
    case Key::up:
    case Key::left:
        return move(focused - 1);
    case Key::down:
    case Key::right:
        return move(focused + 1);
    case Key::enter:
    case Key::keypad_enter:
        return run(focused);
    default:
        return event.text == " " ? run(focused) : unused;
    }
}

WMResult Palette::receive(const Message& message)
{
    switch (message.kind) {
    case WMMessage::click:
        return click(message.event());
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::idle:
        // Off the tool the repeats pause, but the tool stays pressed, so they go on when the mouse
        // returns. Only releasing the mouse or pressing elsewhere ends them.
        if (pressed != none && place_of(pressed).holds(mouse) && held.due())
            run(pressed);
        return unused;
    case WMMessage::accept:
        // Without tools there is nothing to move to or run, so the focus is refused.
        return count() ? takes_focus : unused;
    default:
        return unused;
    }
}

void Palette::paint(platform::Painter& painter)
{
    const bool usable = enabled();
    for (int tool = 0; tool < count(); ++tool)
        forms::paint_button(painter, place_of(tool), at(tool).title, forms::ButtonLook::plain,
            {.enabled = usable, .focused = shows_focus() && focused == tool, .pressed = tool == current});
}

}

std::unique_ptr<Object> make_palette(
    WMRecord& record, const forms::WindowObject& definition, const forms::PaletteData& data)
{
    return std::make_unique<Palette>(record, definition, data);
}

}
