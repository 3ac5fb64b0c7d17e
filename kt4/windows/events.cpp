// What a person does to a window: keys, clicks, the close box.
#include "kt4/windows/record.h"

#include <algorithm>
#include <cwctype>

using namespace windows;
using platform::Event;
using platform::EventKind;
using platform::Key;

static Message with_event(WMMessage message, const Event& event)
{
    return {message, 0, reinterpret_cast<std::intptr_t>(&event)};
}

// ---- Edit commands

static WMResult edit(WMRecord& record, WMMessage command)
{
    if (tell(record, 0, command))
        return used;
    return record.focus >= 0 ? send(record, record.focus, {command}) : send_all(record, {command});
}

// While the menus are off, as in the log-in, their keys come here.
static WMMessage edit_command(const Event& event)
{
    if (event.modifiers != platform::modifier::command)
        return WMMessage::key;
    switch (event.letter) {
    case U'Z':
        return WMMessage::undo;
    case U'X':
        return WMMessage::cut;
    case U'C':
        return WMMessage::copy;
    case U'V':
        return WMMessage::paste;
    default:
        return WMMessage::key;
    }
}

// ---- The mouse

static WMResult press(WMRecord& record, int at, const Event& event)
{
    record.pressed = at;
    const WMResult answer = send(record, at, with_event(WMMessage::click, event));
    if (!answer.used())
        record.pressed = -1;
    return answer;
}

// The ground of a pane, where nothing takes clicks, moves it.
static WMResult take_hold(WMRecord& record, Point at)
{
    for (int i = static_cast<int>(record.objects.size()) - 1; i >= 0; --i) {
        SCSubPane* pane = record.objects[static_cast<std::size_t>(i)]->pane();
        if (!pane || !is_under(record, i, at) || !pane->take_hold(at))
            continue;
        record.pressed = i;
        return used;
    }
    return record.body.take_hold(at) ? used : unused;
}

void windows::end_letters(WMRecord& record)
{
    const Running running(record);
    if (record.focus >= 0)
        record.objects[static_cast<std::size_t>(record.focus)]->end_letters();
}

static WMResult press_first(WMRecord& record, const Event& event)
{
    end_letters(record);
    const int owner = owner_of_open_list(record);
    WMResult answer = owner >= 0 ? press(record, owner, event) : unused;
    for (std::size_t i = 0; i < record.objects.size() && !answer.used(); ++i) {
        const int at = static_cast<int>(i);
        if (is_under(record, at, event.at))
            answer = press(record, at, event);
    }
    if (record.pressed >= 0 && record.pressed == record.focus)
        show_focus(record);
    return answer.used() ? answer : take_hold(record, event.at);
}

// The body's bars, or its ground.
static bool scroll_body(WMRecord& record, const Event& event)
{
    const Point before = record.body.position();
    const bool taken = record.body.click(event);
    if (record.body.position() != before)
        follow_body(record);
    return taken;
}

static WMResult click(WMRecord& record, const Event& event)
{
    if (owner_of_open_list(record) < 0 && scroll_body(record, event))
        return used;
    if (event.kind == EventKind::mouse_down)
        return press_first(record, event);
    const int holder = record.pressed >= 0 ? record.pressed : owner_of_open_list(record);
    if (event.kind == EventKind::mouse_up)
        record.pressed = -1;
    return holder >= 0 && can_be_used(record, holder)
        ? send(record, holder, with_event(WMMessage::click, event))
        : unused;
}

// The innermost thing under the mouse that can still scroll.
static WMResult turn_wheel(WMRecord& record, const Event& event)
{
    if (const int owner = owner_of_open_list(record); owner >= 0)
        return send(record, owner, with_event(WMMessage::wheel, event));
    WMResult answer;
    for (int at = static_cast<int>(record.objects.size()) - 1; at >= 0 && !answer.used(); --at) {
        if (is_under(record, at, event.at))
            answer = send(record, at, with_event(WMMessage::wheel, event));
    }
    if (!answer.used() && record.body.turn_wheel(-event.value)) {
        follow_body(record);
        return used;
    }
    return answer;
}

// ---- Keys

// Half under the foot, or beyond the body's other edges
static bool is_cut_by_body(const WMRecord& record, const Rect& place)
{
    const Rect seen = place.common(record.body.view());
    return body_scrolls(record) && !seen.empty() && seen != place;
}

// Alt and a letter do what a click on the thing that shows this letter does.
static WMResult press_letter(WMRecord& record, const Event& key)
{
    end_letters(record);
    paint_now(record);  // letters are found where they are seen
    const auto& shown = record.window->shown();
    const Rect inside = whole_content(record);
    const auto found = std::ranges::find_if(shown, [&](const platform::Shown& thing) {
        return thing.enabled && thing.access && thing.place.touches(inside)
            && !is_cut_by_body(record, thing.place)
            && std::towupper(static_cast<std::wint_t>(thing.access)) == static_cast<std::wint_t>(key.letter);
    });
    if (found == shown.end())
        return unused;
    Event press = key;
    press.kind = EventKind::mouse_down;
    press.modifiers = 0;
    press.clicks = 1;
    press.at = {(found->place.left + found->place.right) / 2, (found->place.top + found->place.bottom) / 2};
    Event release = press;
    release.kind = EventKind::mouse_up;
    const WMResult pressed = click(record, press);
    const WMResult released = click(record, release);
    return released.used() ? released : pressed;
}

// A letter of what the body has scrolled away: it comes into view, and is pressed there.
static bool press_beyond_view(WMRecord& record, const Event& key)
{
    const Point before = record.body.position();
    const Point last = record.body.limit();
    const int step_down = record.body.view().height() / 2 + 1;
    const int step_across = record.body.view().width() / 2 + 1;
    for (int y = 0; y < last.y + step_down; y += step_down) {
        for (int x = 0; x < last.x + step_across; x += step_across) {
            if (record.body.move_to({x, y}))
                follow_body(record);
            if (!press_letter(record, key).used())
                continue;
            show_focus(record);
            return true;
        }
    }
    record.body.move_to(before);
    follow_body(record);
    return false;
}

// The object with the keyboard first; then the others, for the keys that press their buttons.
static WMResult key_to_objects(WMRecord& record, const Message& message)
{
    const int owner = owner_of_open_list(record);
    const int first = owner >= 0 ? owner : record.focus;
    WMResult answer = first >= 0 ? send(record, first, message) : unused;
    for (std::size_t i = 0; i < record.objects.size() && !answer.used(); ++i) {
        const int at = static_cast<int>(i);
        if (at != first && can_be_used(record, at))
            answer = send(record, at, message);
    }
    return answer;
}

// What stands above the buttons of a tall message is read by these keys.
static bool turn_page(WMRecord& record, const Event& event)
{
    if ((event.key != Key::page_up && event.key != Key::page_down) || !record.body.key(event))
        return false;
    follow_body(record);
    return true;
}

static void ask_to_close(WMRecord& record)
{
    if (!tell(record, 0, WMMessage::close_box, 0, 0))
        set_close_request(&record, -1);
}

// False: nothing in the window wanted it.
static bool key(WMRecord& record, WMMessage kind, const Event& event)
{
    if (event.kind == EventKind::access_key && press_letter(record, event).used())
        return true;
    if (event.modifiers == platform::modifier::option && body_scrolls(record)
        && press_beyond_view(record, event))
        return true;
    if (event.kind == EventKind::access_key)
        return false;
    if (const WMMessage command = edit_command(event); command != WMMessage::key)
        return edit(record, command).used();
    const WMResult answer = key_to_objects(record, with_event(kind, event));
    if (answer.used())
        show_focus(record);
    if (answer.next())
        move_focus(record, answer.value() ? Direction::backwards : Direction::forwards);
    if (answer.used() || record.closed || tell(record, 0, kind, 0, reinterpret_cast<std::intptr_t>(&event)))
        return true;
    if (event.key == Key::tab || event.key == Key::back_tab) {
        move_focus(record, event.key == Key::tab ? Direction::forwards : Direction::backwards);
        return record.focus >= 0;
    }
    if (!event.modifiers && turn_page(record, event))
        return true;
    if (event.key != Key::escape || record.layer != platform::Layer::modal)
        return false;
    ask_to_close(record);
    return true;
}

// ---- All of them

std::int32_t windows::deliver(
    WMRecord& record, WProcMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const auto event = [data]() -> const Event& { return *reinterpret_cast<const Event*>(data); };
    switch (message) {
    case WProcMessage::update:
        paint_now(record);
        return 0;
    case WProcMessage::click:
        return click(record, event()).used();
    case WProcMessage::wheel:
        return turn_wheel(record, event()).used();
    case WProcMessage::key:
    case WProcMessage::auto_key:
        return key(record, message == WProcMessage::key ? WMMessage::key : WMMessage::auto_key, event());
    case WProcMessage::resize:
        arrange_again(record);
        return 0;
    case WProcMessage::close_box:
        ask_to_close(record);
        return 0;
    case WProcMessage::undo:
    case WProcMessage::cut:
    case WProcMessage::copy:
    case WProcMessage::paste:
    case WProcMessage::clear:
    case WProcMessage::duplicate:
        return edit(record, static_cast<WMMessage>(message)).used();
    case WProcMessage::activate:
        if (record.focus >= 0)
            repaint(record, *record.objects[static_cast<std::size_t>(record.focus)]);
        if (parameter)
            show_focus(record);  // without the refusal that a lookup has mended
        else
            end_letters(record);
        [[fallthrough]];
    case WProcMessage::idle:
        if (message == WProcMessage::idle && record.body.idle())
            follow_body(record);
        send_all(record, {static_cast<WMMessage>(message), parameter, data});
        return tell(record, 0, static_cast<WMMessage>(message), parameter, data);
    case WProcMessage::moved:
    case WProcMessage::timer:
        return tell(record, 0, static_cast<WMMessage>(message), parameter, data);
    case WProcMessage::registered:
        return 0;
    }
    return 0;
}

std::int32_t WProcCall(Window* window, WProcMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const RecordHandle record = find(window ? window : platform::front_window());
    if (!record || record->closed)
        return 0;
    const Running running(*record);
    return deliver(*record, message, parameter, data);
}
