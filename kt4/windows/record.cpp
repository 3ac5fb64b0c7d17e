// How windows open and close, and what the program reads and changes in them.
#include "kt4/windows/record.h"

#include "kt4/forms/layout.h"
#include "kt4/windows/timers.h"

#include <algorithm>
#include <string>

using namespace windows;

// ---- The windows that are open

static std::vector<RecordHandle> records;

// By reference: opening or closing a window changes this list, so a walk that sends messages needs
// a copy of it, as serve_close_requests makes.
const std::vector<RecordHandle>& windows::open_windows()
{
    return records;
}

// The pointer is only compared, never followed, so one that belongs to no record here simply gives
// null.
RecordHandle windows::find(const Window* window)
{
    const auto found
        = std::ranges::find_if(records, [=](const auto& record) { return record->window.get() == window; });
    return found == records.end() ? nullptr : *found;
}

RecordHandle windows::find(const WMRecord* record)
{
    const auto found = std::ranges::find(records, record, &RecordHandle::get);
    return found == records.end() ? nullptr : *found;
}

// A record that is given but no longer listed gives null; the window isn't tried as a second
// choice.
RecordHandle windows::find(const Window* window, const WMRecord* record)
{
    return record ? find(record) : find(window);
}

// The first match in the platform's order of windows wins. Windows that have no record here are
// passed over.
static RecordHandle front_of(platform::Layer layer)
{
    for (Window* window : platform::windows()) {
        if (RecordHandle record = find(window); record && record->layer == layer)
            return record;
    }
    return nullptr;
}

RecordHandle windows::front_modal()
{
    return front_of(platform::Layer::modal);
}

Window* TopDocument()
{
    const RecordHandle record = front_of(platform::Layer::document);
    return record ? record->window.get() : nullptr;
}

// ---- Places

// What the objects need, with the margin that lies before the first one also after the last.
static Size size_of_objects(const forms::WindowDescriptor& descriptor)
{
    constexpr int far_away = 32000;  // from there on the numbers of a layout mean other things
    Point first {far_away, far_away};
    Size last;
    for (const forms::WindowObject& object : descriptor.objects) {
        // Sons are left out: only objects that lie directly in the window decide its size.
        if (object.father >= 0)
            continue;
        // Each axis is judged alone. An object with a negative left, or a right of 32000 or more,
        // adds nothing to the width but may still count for the height.
        if (object.place.left >= 0 && object.place.right < far_away) {
            first.x = std::min(first.x, object.place.left);
            last.width = std::max(last.width, object.place.right);
        }
        if (object.place.top >= 0 && object.place.bottom < far_away) {
            first.y = std::min(first.y, object.place.top);
            last.height = std::max(last.height, object.place.bottom);
        }
    }
    // Objects from 10 to 200 and from 20 to 300 give first.x = 10 and last.width = 300, so the
    // width is 310. An axis on which nothing counted gives 0, and the 32000 that first began with
    // stays out of it.
    return {last.width + (last.width ? first.x : 0), last.height + (last.height ? first.y : 0)};
}

// A place that was given decides alone, even if it is smaller than the descriptor's smallest size.
// Otherwise the larger of the objects' need and that smallest size is taken, for each axis.
static Size wanted_size(const Rect& place, const forms::WindowDescriptor& descriptor)
{
    if (!place.empty())
        return {place.width(), place.height()};
    const Size objects = size_of_objects(descriptor);
    return {std::max(objects.width, descriptor.smallest.width),
        std::max(objects.height, descriptor.smallest.height)};
}

// A window whose place begins at 0, 0 is put there by us: questions and dialogs in the middle,
// documents so that the title of the one before stays visible.
static Rect free_place(WMRecord& record, Size size, Size room, Point corner)
{
    if (record.layer == platform::Layer::modal || record.keeps_size) {
        // Half of the spare width goes to the left and a third of the spare height above: 400 by
        // 400 in a room of 1000 by 700 moves 300 right and 100 down.
        const int left = (room.width - size.width) / 2;
        const int top = (room.height - size.height) / 3;
        return Rect {0, 0, size.height, size.width}.moved(corner.x + left, corner.y + top);
    }
    // open_window lists a record before it is placed, so a document counts itself. With corner.y =
    // 30 the first lies 30 in, the fifth 150, and the sixth, as 6 % 6 = 0, is back at the corner.
    const auto documents = std::ranges::count(
        records, platform::Layer::document, [](const auto& other) { return other->layer; });
    const int step = corner.y * (static_cast<int>(documents) % 6);
    return Rect {0, 0, size.height, size.width}.moved(corner.x + step, corner.y + step);
}

// Starts from wanted_place each time and not from where the window is now, so it can run again
// whenever the desk has changed. A window that was cut down for a small desk gets its size back on
// a larger one.
void windows::fit_to_desk(WMRecord& record)
{
    const Size desk = platform::desk_size();
    const Rect whole {0, 0, desk.height, desk.width};
    Window& window = *record.window;
    if (record.part_of_desk) {
        window.set_content(AdjustRect(record.wanted_place, whole));
        return;
    }
    // At the desk's corner the content lies as far in as the frame is thick.
    const Size size = wanted_size(record.wanted_place, record.descriptor);
    window.set_content({0, 0, size.height, size.width});
    const Point corner {window.content().left, window.content().top};
    // The frame below is taken to be as thick as the one at the side: a corner of 4, 28 on a desk
    // of 1000 by 700 leaves 992 by 668.
    const Size room {desk.width - 2 * corner.x, desk.height - corner.y - corner.x};
    const Size fitted {std::min(size.width, room.width), std::min(size.height, room.height)};
    Rect& wanted = record.wanted_place;
    if (wanted.left == 0 && wanted.top == 0) {
        const Rect free = free_place(record, fitted, room, corner);
        // Written back, so that the next fitting finds a place other than 0, 0 and doesn't choose
        // anew. Only the corner moves; the size stays as it was wanted, not as it was fitted.
        wanted = wanted.moved(free.left, free.top);
    }
    window.set_content(Rect {0, 0, fitted.height, fitted.width}.moved(wanted.left, wanted.top));
}

// The place is taken as it is, without fitting it to the desk, and becomes the one from which
// later fittings start. The objects follow through the resize message.
void windows::move_window(WMRecord& record, const Rect& place)
{
    record.wanted_place = place;
    record.window->set_content(place);
    WProcCall(record.window.get(), WProcMessage::resize, 0, 0);
}

// ---- Opening and closing

static void create_window(WMRecord& record, const forms::WindowData& data)
{
    // Only the low eight bits of the flags go on to the platform's window.
    constexpr std::uint32_t platform_flags = 0xFF;
    record.wanted_place = data.place;
    record.part_of_desk = data.flags & platform::window_flag::no_title;
    // Must be known before fit_to_desk, as free_place goes by it. A window without objects doesn't
    // count as a dialog, even if it can't be resized.
    record.keeps_size
        = !record.descriptor.objects.empty() && !(data.flags & platform::window_flag::resizable);
    record.window = Window::open(data.title, data.place, record.layer, data.flags & platform_flags);
    // The member gets the record while it has neither user data nor objects yet.
    tell_member(record.member, &record);
    fit_to_desk(record);
    // A negative length counts as 0. The new bytes are zero, so values read from them before
    // anyone writes are 0.
    record.user_data.resize(static_cast<std::size_t>(std::max(0, record.descriptor.user_data_length)));
    for (const forms::WindowObject& object : record.descriptor.objects)
        record.objects.push_back(make_object(record, object));
}

static void set_size_limits(WMRecord& record)
{
    WMSizeLimits limits {record.descriptor.smallest, {}};
    // The procedure may change the limits through the pointer, which is good only during this
    // call.
    tell(record, 0, WMMessage::size_limits, 0, reinterpret_cast<std::intptr_t>(&limits));
    constexpr int any = 32000;
    // A largest size still at zero means that nobody set one.
    if (limits.largest == Size {})
        limits.largest = {any, any};
    record.window->set_size_limits(limits.smallest, limits.largest);
}

// The procedure hears open_layout before the objects are placed, open before the objects hear it,
// and set once the window is visible. Each of these calls may close the window, so closed is
// looked at before it is shown and before the focus moves.
static void open_objects(WMRecord& record)
{
    // Holds the count above 0 for the whole opening, so a close request made meanwhile waits in
    // serve_close_requests until this has returned.
    const Running running(record);
    tell(record, 0, WMMessage::open_layout);
    arrange(record);
    tell(record, 0, WMMessage::open);
    send_all(record, {WMMessage::open});
    if (is_cramped(record))
        arrange_again(record);  // now that its forms tell what they need
    set_size_limits(record);
    // Whatever raised it while the window was being filled doesn't count as a change.
    record.modified = 0;
    record.open = true;
    if (record.closed)
        return;
    record.window->show(true);
    repaint(record, whole_content(record));
    tell(record, 0, WMMessage::set);
    // Only if nothing took the focus during the calls above.
    if (record.focus < 0 && !record.closed)
        move_focus(record, Direction::forwards);
}

static platform::Layer layer_of(const forms::WindowData& data)
{
    // With both flags set, modal wins over palette.
    return data.flags & window_data_flag::modal  ? platform::Layer::modal
        : data.flags & window_data_flag::palette ? platform::Layer::palette
                                                 : platform::Layer::document;
}

// A failure is reported here with the window's number, so callers only have to deal with the empty
// answer.
std::optional<forms::WindowDescriptor> WMLoad(std::int32_t number)
{
    forms::WindowDescriptor objects;
    const Result loaded = forms::load(id("WMDE"), number, forms::read_descriptor, objects);
    if (loaded >= 0)
        return objects;
    Kt2Err(loaded, id("WMDE"), "finestra " + std::to_string(number), 0);
    return {};
}

RecordHandle windows::open_window(const forms::WindowDescriptor& objects, const forms::WindowData& data,
    WMExecProc procedure, std::intptr_t owner, int member)
{
    const auto record = std::make_shared<WMRecord>();
    record->descriptor = objects;
    record->layer = layer_of(data);
    record->procedure = procedure;
    record->owner = owner;
    record->member = member;
    // Listed before the window exists, so that find knows the record during the calls that opening
    // makes. The handle that comes back may belong to a window that closed meanwhile; callers look
    // at closed.
    records.push_back(record);
    create_window(*record, data);
    open_objects(*record);
    return record;
}

void windows::close_window(WMRecord& closing)
{
    // Keeps the record alive to the end of this function: the list's own handle goes in Removal,
    // and the caller may have only a reference.
    const RecordHandle record = closing.shared_from_this();
    if (record->closed)
        return;
    // Set before the messages go out, so a procedure that closes its window again while it hears
    // close returns at once above.
    record->closed = true;
    tell_member(record->member, nullptr);
    // Whatever its procedure does, the window goes; its objects live on until the last call has returned.
    struct Removal {
        WMRecord& record;
        ~Removal()
        {
            record.open = false;
            record.window->show(false);
            end_timers(record.window.get());
            std::erase_if(records, [this](const auto& other) { return other.get() == &record; });
        }
    } const removal {*record};
    // Declared after removal and so destroyed before it: the count is down again when the window
    // leaves the list. Removal also runs when one of the calls throws.
    const Running running(*record);
    tell(*record, 0, WMMessage::close);
    tell(*record, 0, WMMessage::closed);
}

void WMDisposeWindow(Window* window, WMRecord* record)
{
    if (const RecordHandle found = find(window, record))
        close_window(*found);
}

void windows::serve_close_requests()
{
    // A copy, as closing takes windows out of the list during the walk. The handles also keep each
    // record alive until its turn has passed.
    const std::vector<RecordHandle> now = records;
    for (const RecordHandle& record : now) {
        // A window with a call still running keeps its request and is served on a later round.
        if (!record->close_wanted || record->calls || record->closed)
            continue;
        record->close_wanted = false;
        // Saved because close_wanted is now false: the first Running that starts from here on, as
        // in close_window, sets close_request to 0.
        const std::int32_t request = record->close_request;
        // A window with a member isn't closed here; the member gets the request and decides.
        if (record->member)
            MBExec(record->member, MBMessage::close, request, request);
        else
            close_window(*record);
        record->close_request = request;  // after a refusal it can be read until the next message
    }
}

WMRecord* WMNew(const forms::WindowDescriptor& objects, const forms::WindowData& window, WMExecProc procedure,
    std::intptr_t owner)
{
    const RecordHandle record = open_window(objects, window, procedure, owner, 0);
    // The list holds the record, and the caller gets a bare pointer that is good until the window
    // closes. A window that closed while it opened gives null.
    return record->closed ? nullptr : record.get();
}

WMRecord* WPU_NewWindow(const forms::WindowData& window, WMExecProc procedure, std::intptr_t owner)
{
    // Descriptor 0 means a window without objects, which isn't an error. One that can't be loaded
    // gives null.
    const auto objects = window.descriptor ? WMLoad(window.descriptor) : forms::WindowDescriptor();
    return objects ? WMNew(*objects, window, procedure, owner) : nullptr;
}

namespace {

// Long work that asks waits for the person, and its pointer mustn't tell him to wait.
class PersonsTurn {
public:
    PersonsTurn()
    {
        if (interrupts_work)
            platform::set_busy(false);
    }
    ~PersonsTurn()
    {
        if (interrupts_work)
            platform::set_busy(true);
    }
    PersonsTurn(const PersonsTurn&) = delete;
    PersonsTurn& operator=(const PersonsTurn&) = delete;

private:
    // Read once, before the constructor's body changes the pointer. The destructor goes by it, so
    // a pointer that wasn't busy at the start isn't made busy at the end.
    const bool interrupts_work = platform::shown_cursor() == platform::Cursor::busy;
};

}

// Runs a main loop of its own until the window has closed and answers the request it closed with.
// An unknown record, or a loop that ended with the window still open, gives -1. The handle keeps
// the request readable after the record has left the list.
std::int32_t run_modal(WMRecord* waiting)
{
    const RecordHandle record = find(waiting);
    if (!record)
        return -1;
    const PersonsTurn turn;
    try {
        WProcMainLoop([&record] { return record->closed; });
    } catch (...) {
        close_window(*record);  // deep work leaves through here; its question must not stay behind
        throw;
    }
    const std::int32_t request = record->closed ? record->close_request : -1;
    // Does nothing if the window has closed already.
    close_window(*record);
    return request;
}

// ---- What the program reads and changes

std::span<std::byte> user_data(WMRecord* record)
{
    // The bytes belong to the record: the span is good only while the window lives.
    return record ? std::span(record->user_data) : std::span<std::byte>();
}

std::intptr_t record_owner(const WMRecord* record)
{
    return record ? record->owner : 0;
}

// Only notes the request; serve_close_requests acts on it once no call of the window is running. A
// request of 0 withdraws one that still waits.
void set_close_request(WMRecord* record, std::int32_t request)
{
    if (!record)
        return;
    record->close_request = request;
    record->close_wanted = request != 0;
}

std::uint32_t WMGetModified(const WMRecord* record)
{
    return record ? record->modified : 0;
}

std::uint32_t WMSetModified(WMRecord* record, std::uint32_t value)
{
    if (!record)
        return 0;
    const std::uint32_t before = record->modified;
    if (!value)  // or its forms would say it again
        WMSendMsg(nullptr, record, 0, WMMessage::clear_modified);
    // After the message, so that whatever the forms set while they heard it gives way to the value
    // asked for.
    record->modified = value;
    return before;
}
