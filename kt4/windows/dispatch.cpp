// How a message finds its objects: what they ignore, the walk from one to the next, and the call itself.
#include "kt4/windows/record.h"

#include <algorithm>

using namespace windows;

std::int32_t windows::tell(
    WMRecord& record, Code object, WMMessage message, std::intptr_t parameter, std::intptr_t data)
{
    if (!record.procedure)
        return 0;
    const Running running(record);
    struct Hearing {
        WMRecord& record;
        int before;
        // Puts back the object heard before, so when the procedure causes another message and that
        // one is done, WMGetActiveSubPane() again answers for the outer one.
        ~Hearing() { record.heard = before; }
    } const hearing {record, std::exchange(record.heard, object ? place_of(record, object) : -1)};
    return record.procedure(record.window.get(), &record, object, message, parameter, data);
}

SCSubPane* WMGetActiveSubPane(const WMRecord* record)
{
    // Starts at the object whose message the procedure is hearing and goes up its fathers to the
    // nearest one with a pane. Without a record, or for a message of the window itself, the answer
    // is null.
    for (int at = record ? record->heard : -1; at >= 0;) {
        Object& object = *record->objects[static_cast<std::size_t>(at)];
        if (SCSubPane* pane = object.pane())
            return pane;
        at = object.father;
    }
    return nullptr;
}

int windows::place_of(const WMRecord& record, Code object)
{
    const int count = static_cast<int>(record.objects.size());
    constexpr Code first_name = 0x1000000;
    // Small codes are numbers that count from 1, so 3 gives index 2, and 0 or one past the count
    // gives -1. From first_name on a code is an id; if several objects share it, the first counts.
    if (object < first_name)
        return static_cast<int>(object) <= count ? static_cast<int>(object) - 1 : -1;
    const auto found = std::ranges::find_if(record.objects, [=](const auto& o) { return o->id == object; });
    return found == record.objects.end() ? -1 : static_cast<int>(found - record.objects.begin());
}

int WMSearchID(const WMRecord* record, Code object)
{
    // Counts from 1, so that 0 can mean not found: place_of() answers -1 for that.
    return record && object ? place_of(*record, object) + 1 : 0;
}

static bool or_a_father_has(const WMRecord& record, int object, std::uint16_t flag)
{
    // The object itself is looked at first, then each father up to -1. An index below 0 therefore
    // has no flag, and is_hidden() may be asked about it.
    for (; object >= 0; object = record.objects[static_cast<std::size_t>(object)]->father) {
        if (record.objects[static_cast<std::size_t>(object)]->has(flag))
            return true;
    }
    return false;
}

bool windows::is_hidden(const WMRecord& record, int object)
{
    return or_a_father_has(record, object, forms::object_flag::hidden);
}

bool windows::can_be_used(const WMRecord& record, int object)
{
    // Needs a real index, as `open` is read at once. `open` is asked of the object alone, the two
    // flags of its fathers as well.
    return record.objects[static_cast<std::size_t>(object)]->open
        && !or_a_father_has(record, object, forms::object_flag::hidden | forms::object_flag::disabled);
}

int windows::owner_of_open_list(const WMRecord& record)
{
    const auto owner = std::ranges::find_if(record.objects, [](const auto& o) { return o->open_list(); });
    return owner == record.objects.end() ? -1 : static_cast<int>(owner - record.objects.begin());
}

// Of its place, inside the scroll panes it lies in.
static Rect seen_part(const WMRecord& record, int object)
{
    const auto at = [&record](int i) -> Object& { return *record.objects[static_cast<std::size_t>(i)]; };
    Rect part = at(object).place;
    if (scrolls_with_body(record, object))
        part = part.common(record.body.view());
    // Panes can lie in one another, so each on the way up cuts off more. A part scrolled out of
    // view is thus not under the mouse, though its place would hold the point.
    for (int father = at(object).father; father >= 0; father = at(father).father) {
        if (const SCSubPane* pane = at(father).pane())
            part = part.common(pane->view());
    }
    return part;
}

bool windows::is_under(const WMRecord& record, int object, Point mouse)
{
    return can_be_used(record, object) && seen_part(record, object).holds(mouse);
}

// ---- What an object ignores

static bool hidden_ignores(WMMessage message)
{
    // Whatever isn't listed still arrives, such as open, set or resize, so the object has its
    // present value and place when it is shown.
    switch (message) {
    case WMMessage::update:
    case WMMessage::click:
    case WMMessage::key:
    case WMMessage::auto_key:
    case WMMessage::activate:
    case WMMessage::idle:
    case WMMessage::wheel:
    case WMMessage::hide:
    case WMMessage::accept:
    case WMMessage::redraw:
        return true;
    default:
        return false;
    }
}

// Its place changes all the same, or it would stand where it was once it is enabled.
static bool disabled_ignores(WMMessage message)
{
    switch (message) {
    case WMMessage::update:
    case WMMessage::resize:
    case WMMessage::new_place:
    case WMMessage::open_layout:
    case WMMessage::open:
    case WMMessage::close:
    case WMMessage::set:
    case WMMessage::enable:
        return false;
    default:
        // Numbers from form_descriptor on get through. Of those below, the ones listed above do,
        // and `enable` has to be there, or a disabled object could not be enabled again.
        return message < WMMessage::form_descriptor;
    }
}

static bool ignores(Object& object, WMMessage message)
{
    using namespace forms::object_flag;
    // A visible object ignores `show` and a hidden one `hide`, so repeating either has no effect.
    if (object.has(hidden) ? hidden_ignores(message) : message == WMMessage::show)
        return true;
    if (object.has(disabled) && disabled_ignores(message))
        return true;
    if (object.has(ignores_clicks) && message == WMMessage::click)
        return true;
    if (object.has(ignores_keys) && (message == WMMessage::key || message == WMMessage::auto_key))
        return true;
    // The first `open` is swallowed and clears the flag, the next one gets through. Asking this
    // function thus changes the object, so it must be asked just once for each message.
    if (object.has(opens_later) && message == WMMessage::open) {
        object.set(opens_later, false);
        return true;
    }
    return false;
}

// ---- The call

static void show_or_hide(WMRecord& record, int at, bool hide)
{
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    object.set(forms::object_flag::hidden, hide);
    repaint(record, object);
    // In a cramped window the places depend on which objects are shown, so the others may have to
    // move.
    if (record.open && is_cramped(record))
        arrange_again(record);
    // The focus may lie in a son of the object, which is_hidden() finds through the fathers. It is
    // dropped without asking, as a refused field can't hold the caret once it is hidden;
    // move_focus() then starts from the first object.
    if (record.focus < 0 || !is_hidden(record, record.focus))
        return;
    drop_focus(record);
    move_focus(record, Direction::forwards);
}

static WMResult call(WMRecord& record, int at, const Message& message)
{
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    switch (message.kind) {
    case WMMessage::open:
        if (object.open)
            return unused;
        // Set before the object hears of it, so that messages it causes while opening aren't
        // turned away by the check for closed objects below. The answer is `unused`, which lets
        // send() pass the message on to its sons.
        object.open = true;
        object.receive(message);
        repaint(record, object);
        if (record.open && is_cramped(record))
            arrange_again(record);
        return unused;
    case WMMessage::show:
        show_or_hide(record, at, false);
        return object.open ? object.receive(message) : unused;
    case WMMessage::hide:
        // Heard while the object is still visible; with `show` the flag changes first.
        if (object.open)
            object.receive(message);
        show_or_hide(record, at, true);
        return unused;
    case WMMessage::enable:
        // Data of 0 disables, anything else enables. A closed object keeps the flag too, though it
        // doesn't hear the message.
        object.set(forms::object_flag::disabled, !message.data);
        repaint(record, object);
        return object.open ? object.receive(message) : unused;
    default:
        break;
    }
    // A closed object gets nothing further, but send() still goes on to its sons.
    if (!object.open)
        return unused;
    if (message.kind == WMMessage::redraw) {
        object.receive(message);
        repaint(record, object);
        if (message.parameter)
            paint_now(record);
        return unused;
    }
    const WMResult answer = object.receive(message);
    // The object hears of it while still open. The focus is then dropped without end_accept, so a
    // refusal can't stop the closing.
    if (message.kind == WMMessage::close) {
        object.open = false;
        repaint(record, object);
        if (record.focus == at)
            drop_focus(record);
    }
    return answer;
}

// ---- The walk

static void set_focus(WMRecord& record, int at);

WMResult windows::send_to_sons(WMRecord& record, int father, const Message& message)
{
    WMResult answer;
    // The first son that uses the message ends the walk. A father of -1 means the outermost
    // objects.
    for (std::size_t i = 0; i < record.objects.size() && !answer.used(); ++i) {
        if (record.objects[i]->father == father)
            answer = send(record, static_cast<int>(i), message);
    }
    return answer;
}

static bool has_sons(const WMRecord& record, int object)
{
    return std::ranges::any_of(record.objects, [=](const auto& other) { return other->father == object; });
}

// The sons don't hear of it, or from whoever sends it to each object by itself.
static bool is_for_one(WMMessage message)
{
    switch (message) {
    case WMMessage::show:
    case WMMessage::hide:
    case WMMessage::enable:
    case WMMessage::click:
    case WMMessage::wheel:
    case WMMessage::key:
    case WMMessage::auto_key:
        return true;
    default:
        return false;
    }
}

WMResult windows::send(WMRecord& record, int at, const Message& message)
{
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    // An object that ignores a message keeps it from its sons as well.
    if (ignores(object, message.kind))
        return unused;
    // With data, this asks for the focus and the parameter names the field. give_focus() calls
    // receive() directly, so its own accept message doesn't come back here. A refusal answers
    // `used`.
    if (message.kind == WMMessage::accept && message.data)
        return give_focus(record, at, message.parameter) ? takes_focus : used;
    // The data point to the new place. Objects don't get this message themselves: the place is set
    // for them and they hear `resize` instead.
    if (message.kind == WMMessage::new_place) {
        move_object(record, at, message.data_as<const Rect>());
        return send(record, at, {WMMessage::resize});
    }
    const WMResult answer = call(record, at, message);
    // The message may have closed the object, which then must not get the focus.
    if (answer.takes() && object.open)
        set_focus(record, at);
    if (answer.used() || is_for_one(message.kind) || !has_sons(record, at))
        return answer;
    return send_to_sons(record, at, message);
}

WMResult windows::send_all(WMRecord& record, const Message& message)
{
    // The record forgets its changes before the objects are told to forget theirs.
    if (message.kind == WMMessage::clear_modified)
        record.modified = 0;
    return send_to_sons(record, -1, message);
}

static Message without_flag(WMMessage message, std::intptr_t parameter, std::intptr_t data)
{
    const auto number = static_cast<std::int32_t>(message);
    // One bit of the message number is a flag of its own. It is taken out here, so the switches
    // further on compare plain numbers and read Message::flagged where it matters.
    return {static_cast<WMMessage>(number & ~message_flag), parameter, data, (number & message_flag) != 0};
}

WMResult WMSendMsg(Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t parameter,
    std::intptr_t data)
{
    const RecordHandle found = find(window, record);
    if (!found)
        return unused;
    const Running running(*found);
    const Message sent = without_flag(message, parameter, data);
    // Object 0 means all of them. A code that no object has is ignored.
    if (!object)
        return send_all(*found, sent);
    const int at = place_of(*found, object);
    return at < 0 ? unused : send(*found, at, sent);
}

int WMNewFrameRectSize(WMRecord* record, Code object, int width, int height)
{
    const int number = WMSearchID(record, object);
    if (!number)
        return 0;
    Rect place = record->objects[static_cast<std::size_t>(number) - 1]->place;
    // A negative width or height keeps that side: -1 and 40 change the height alone. The upper
    // left corner stays.
    place.right = width < 0 ? place.right : place.left + width;
    place.bottom = height < 0 ? place.bottom : place.top + height;
    // Hands over the address of a local, which is enough because the place is read before
    // WMSendMsg() returns.
    WMSendMsg(nullptr, record, object, WMMessage::new_place, 0, reinterpret_cast<std::intptr_t>(&place));
    return number;
}

std::int32_t WMGetWindow(Window* window, WMRecord* record, WMRefusal* refusal)
{
    const RecordHandle found = find(window, record);
    if (!found)
        return 0;
    const Running running(*found);
    WMRefusal first;
    const auto code = reinterpret_cast<std::intptr_t>(&first.code);
    const auto data = reinterpret_cast<std::intptr_t>(&first);
    send_all(*found, {WMMessage::get, code, data});
    // The program's own check comes last and just when no object has refused, so the code of a
    // refusing object isn't replaced.
    if (first.code <= 0)
        tell(*found, 0, WMMessage::get, code, data);
    if (refusal)
        *refusal = first;
    return first.code;
}

// ---- The keyboard's place

void windows::drop_focus(WMRecord& record)
{
    if (record.focus < 0)
        return;
    // The focus is already -1 when the procedure hears of the loss, so code that asks for it or
    // moves it there doesn't find the old object.
    const Object& left = *record.objects[static_cast<std::size_t>(std::exchange(record.focus, -1))];
    repaint(record, left);
    tell(record, left.id, WMMessage::focus_lost);
}

// The object that has the keyboard may keep it: a refused field holds the caret.
static bool leave_focus(WMRecord& record)
{
    if (record.focus < 0)
        return true;
    Object& object = *record.objects[static_cast<std::size_t>(record.focus)];
    constexpr int field_alone = 1;  // the whole form is checked when its values are collected
    // A value above 0 refuses, and the focus stays. Otherwise the object has ended its input
    // before the program hears focus_lost.
    if (object.receive({WMMessage::end_accept, field_alone}).value() > 0)
        return false;
    drop_focus(record);
    return true;
}

static void set_focus(WMRecord& record, int at)
{
    // An object that had the focus already is only brought into view; the program hears
    // focus_gained for a real change.
    if (std::exchange(record.focus, at) == at)
        return show_focus(record);
    const Object& object = *record.objects[static_cast<std::size_t>(at)];
    repaint(record, object);
    show_focus(record);
    tell(record, object.id, WMMessage::focus_gained, 1);
}

bool windows::give_focus(WMRecord& record, int at, std::intptr_t field)
{
    // Checked before the old object is asked to let go, so a target that can't be used costs
    // nobody the focus. If the target turns `accept` down further on, the old object has already
    // lost it and no one has it.
    if (!can_be_used(record, at))
        return false;
    if (record.focus != at && !leave_focus(record))
        return false;
    Object& object = *record.objects[static_cast<std::size_t>(at)];
    if (!object.receive({WMMessage::accept, field, 1}).takes())
        return false;
    set_focus(record, at);
    return true;
}

void windows::move_focus(WMRecord& record, Direction direction)
{
    const int count = static_cast<int>(record.objects.size());
    const int step = direction == Direction::forwards ? 1 : -1;
    // Taken before leave_focus(), which sets the focus to -1. Without one, the walk starts just
    // outside the list: forwards at the first object, backwards at the last.
    const int from = record.focus >= 0 ? record.focus : step > 0 ? -1 : count;
    if (!leave_focus(record))
        return;
    for (int i = 1; i <= count; ++i) {
        // Wraps round at both ends: of 5 objects, 4 is followed by 0, and backwards 0 by 4, as -1
        // becomes 4. The object it started from comes last, so it gets the focus back if no other
        // takes it.
        const int at = ((from + step * i) % count + count) % count;
        if (record.objects[static_cast<std::size_t>(at)]->has(forms::object_flag::takes_keys)
            && give_focus(record, at, step > 0 ? 0 : last_field))
            return;
    }
}

bool WM_Focus(Window* window, WMRecord* record, Code object, int field)
{
    const RecordHandle found = find(window, record);
    if (!found)
        return false;
    const Running running(*found);
    // Object 0 only takes the focus away; false then means that the present field refuses to be
    // left.
    if (!object)
        return leave_focus(*found);
    const int at = place_of(*found, object);
    return at >= 0 && give_focus(*found, at, field);
}
