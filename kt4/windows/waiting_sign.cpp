/*
 * Shows a modal sign with two lines and a stop button while a call waits. The constructor draws it
 * once; the caller then keeps asking is_given_up, which takes the sign's events and lays plain
 * typing aside. The destructor restores cursor and menus and, unless the user gave up, queues that
 * typing again in its order.
 */
#include "kt4/windows/waiting_sign.h"

#include "kt4/forms/look.h"
#include "kt4/platform/events.h"

namespace windows {

namespace measure = forms::measure;

static constexpr int width = 380;
static constexpr int height = 128;
static constexpr const char* stop = "Annulla";

static Rect middle_of_desk()
{
    const Size desk = platform::desk_size();
    const int left = (desk.width - width) / 2;
    // Only a third of the spare height goes above: on a desk of 1024 by 768 the sign stands at
    // left 322, top 213.
    const int top = (desk.height - height) / 3;
    return {top, left, top + height, left + width};
}

static Rect stop_button()
{
    // Centred in the foot. Painting and the test for clicks both use this place, so they can't
    // differ.
    const int top = height - (measure::button_foot + measure::button) / 2;
    const int right = width - measure::wide_margin;
    return {top, right - forms::button_width(stop), top + measure::button, right};
}

static void paint(platform::Painter& painter, std::string_view text, std::string_view note)
{
    constexpr int foot = height - measure::button_foot;
    constexpr int left = measure::wide_margin;
    constexpr int right = width - measure::wide_margin;
    forms::paint_window_ground(painter, {0, 0, height, width});
    forms::paint_text(painter, {14, left, 14 + measure::line, right}, text, forms::TextRole::value);
    forms::paint_text(painter, {38, left, 38 + measure::line, right}, note, forms::TextRole::muted);
    forms::paint_foot_ground(painter, {foot, 0, height, width});
    forms::paint_button(painter, stop_button(), stop, forms::ButtonLook::plain, {});
}

WaitingSign::WaitingSign(std::string_view text, std::string_view note)
    : window(platform::Window::open("Norvo", middle_of_desk(), platform::Layer::modal, 0))
{
    window->draw({0, 0, height, width}, [&](platform::Painter& painter) { paint(painter, text, note); });
    window->show(true);
    platform::let_menus_rest(true);
    platform::set_busy(true);
}

WaitingSign::~WaitingSign()
{
    // The sign goes first, so that the keys queued below can't come back to it.
    window.reset();
    platform::set_cursor(cursor);
    platform::let_menus_rest(false);
    if (given_up)
        return;
    for (platform::Event& event : typed) {
        event.window = nullptr;  // whichever has the keyboard then
        platform::enqueue(std::move(event));
    }
}

bool WaitingSign::is_given_up()
{
    constexpr unsigned commands = platform::modifier::command | platform::modifier::option;
    // Takes all that waits, even after Escape, and the answer stays true from then on. The button
    // counts when the mouse is released over it; other clicks, and keys with command or option,
    // are dropped.
    for (platform::Event event; platform::take_event_of(*window, event);) {
        if (event.key == platform::Key::escape
            || (event.kind == platform::EventKind::mouse_up && stop_button().holds(event.at)))
            given_up = true;
        else if (event.kind == platform::EventKind::key && (event.modifiers & commands) == 0)
            typed.push_back(event);
    }
    return given_up;
}

}
