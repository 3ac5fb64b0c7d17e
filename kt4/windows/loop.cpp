// The main loop: what happens on the desktop reaches windows, menus and the program.
#include "kt4/base/task.h"
#include "kt4/windows/input.h"
#include "kt4/windows/menus.h"
#include "kt4/windows/program_record.h"
#include "kt4/windows/record.h"
#include "kt4/windows/timers.h"

#include <algorithm>
#include <cstdlib>

using namespace windows;
using platform::Event;
using platform::EventKind;

ProgramRecord AppPars;

static ProgramHook program = nullptr;
// Set once the program has agreed to end. Every nested loop sees it and returns, and the outermost
// one clears it.
static bool ending = false;
// True while the program is being asked, so that quitting again meanwhile doesn't ask a second
// time.
static bool asked_to_end = false;
// How many main loops run inside each other, as when a question runs its own.
static int depth = 0;
// The window that the present click only brought forward. It is compared and not followed, so it
// may outlive its window.
static Window* selected_by_click = nullptr;

void install_program(ProgramHook hook)
{
    program = hook;
}

static std::int32_t tell_program(ProgramMessage message, const void* data = nullptr)
{
    // Without a program the answer is 1, which lets quitting succeed.
    return program ? program(message, reinterpret_cast<std::intptr_t>(data)) : 1;
}

// ---- The end

static void bring_forward(WMRecord& modal)
{
    platform::beep();
    modal.window->to_front();
}

void Prog_QuitApplication()
{
    if (ending || asked_to_end)
        return;
    if (const RecordHandle modal = front_modal()) {
        bring_forward(*modal);
        return;
    }
    // Cleared by the destructor, so that an exception thrown while the program is asked can't
    // block quitting from then on.
    struct Asking {
        Asking() { asked_to_end = true; }
        ~Asking() { asked_to_end = false; }
    } const asking;
    ending = tell_program(ProgramMessage::close) != 0;
}

void Prog_AbortApplication(int code)
{
    // The answer doesn't matter here: the process ends even if the program would refuse. `exit`
    // doesn't destroy the objects of the calls still running.
    tell_program(ProgramMessage::close);
    std::exit(code);
}

// ---- Who is active: a modal window alone, else the front document with all palettes

static bool should_be_active(const WMRecord& record, const RecordHandle& modal, const Window* document)
{
    if (modal)
        return modal.get() == &record;
    return record.window->visible()
        && (record.layer == platform::Layer::palette || record.window.get() == document);
}

static void tell_activation()
{
    const RecordHandle modal = front_modal();
    const Window* document = TopDocument();
    // A list of its own, since a message may open or close windows. Those closed meanwhile are
    // skipped by the test below.
    const std::vector<RecordHandle> now = open_windows();
    // Two passes, so that the document left behind has heard of it before another becomes active.
    for (const bool active : {false, true}) {  // the old ones first
        for (const RecordHandle& record : now) {
            if (record->active == active || record->closed
                || should_be_active(*record, modal, document) != active)
                continue;
            // Changed before the call, so that a nested round finds it done and doesn't tell the
            // window twice.
            record->active = active;
            WProcCall(record->window.get(), WProcMessage::activate, active, active);
        }
    }
}

// ---- Events

static bool is_palette(const Window* window)
{
    const RecordHandle record = find(window);
    return record && record->layer == platform::Layer::palette;
}

// The event travels as a number and lives only as long as the call, so a receiver must not keep
// the address.
static std::intptr_t address(const Event& event)
{
    return reinterpret_cast<std::intptr_t>(&event);
}

// It came when the question wasn't open yet.
static bool is_behind_question(const Event& event)
{
    const RecordHandle modal = front_modal();
    if (!modal || modal->window.get() == event.window)
        return false;
    bring_forward(*modal);
    return true;
}

// The click that brings a document forward does nothing else in it, unless palettes lay above.
static void click(const Event& event)
{
    // Only the press is held back. A release still gets through, so that what was pressed before
    // can come to its end.
    if (event.kind == EventKind::mouse_down && is_behind_question(event))
        return;
    // Swallows moves as well until the button is released. With nothing selected, an event without
    // a window ends here too, as both are null.
    if (event.window == selected_by_click) {
        if (event.kind == EventKind::mouse_up)
            selected_by_click = nullptr;
        return;
    }
    // An event for another window ends the waiting, even if the release never came.
    selected_by_click = nullptr;
    WProcCall(event.window, WProcMessage::click, 0, address(event));
}

// On a row of a list beside its card: there the click chooses, and changes nothing.
static bool is_on_list(const Event& click)
{
    const RecordHandle record = find(click.window);
    for (std::size_t i = 0; record && i < record->objects.size(); ++i)
        if (record->objects[i]->type == forms::ObjectType::list
            && is_under(*record, static_cast<int>(i), click.at))
            return true;
    return false;
}

// A card beside the list that was in front: who chose a row there goes on here at once.
static bool is_beside_list(const Window* window)
{
    const std::vector<Window*> windows = platform::windows();
    // The window has just come to the front, so the first other one is what was in front before.
    const auto before = std::ranges::find_if(windows, [=](const Window* other) { return other != window; });
    const RecordHandle record = before == windows.end() ? nullptr : find(*before);
    // They must lie side by side: a window that covers part of the list is no card beside it.
    return record && !(*before)->content().touches(window->content())
        && std::ranges::any_of(
            record->objects, [](const auto& object) { return object->type == forms::ObjectType::list; });
}

// A click on its title bar is none in the window.
static void brought_forward(Window* window)
{
    Event click;
    // The click is only looked at here. It is dispatched later, and `click` then drops it if the
    // window was marked.
    const bool inside
        = platform::peek_event(click, static_cast<unsigned>(EventKind::mouse_down)) && click.window == window;
    // Marks the window only if the press lies inside it, on no list, not beside one, and no
    // palette is open.
    if (inside && !is_on_list(click) && !is_beside_list(window) && !is_palette(window)
        && std::ranges::none_of(platform::windows(), is_palette))
        selected_by_click = window;
}

static void hover(WMRecord& record, const Event& event)
{
    bool text = false;
    // Goes through all objects even after a hit: a pane that the pointer has just left must hear
    // of it too, to be drawn without its mark.
    for (int i = 0; i < static_cast<int>(record.objects.size()); ++i) {
        Object& object = *record.objects[static_cast<std::size_t>(i)];
        text |= is_under(record, i, event.at) && object.takes_text_at(event.at);
        if (is_under(record, i, event.at))
            object.hover(event);
        if (object.pane() && object.pane()->follow(event.at))
            repaint(record, object);
    }
    record.window->set_cursor(text);
}

static void move(const Event& event)
{
    const RecordHandle record = find(event.window);
    // While something is pressed or held, or a list is open, moving belongs to that action and
    // goes the way of a click. Otherwise it only changes the pointer and the marks under it.
    if (record && (record->pressed >= 0 || record->body.is_held() || owner_of_open_list(*record) >= 0))
        click(event);
    else if (record)
        hover(*record, event);
}

static void key(const Event& event)
{
    // A key that names no window goes to the front one, and with no window at all to the program.
    Window* window = event.window ? event.window : platform::front_window();
    if (!window) {
        tell_program(ProgramMessage::event, &event);
        return;
    }
    const WProcMessage message = event.repeated ? WProcMessage::auto_key : WProcMessage::key;
    // Asked before the call, because the key may close the window and it couldn't be found
    // afterwards.
    const bool from_palette = is_palette(window);
    const bool taken = WProcCall(window, message, 0, address(event));
    // What a palette doesn't use is meant for the document below.
    if (from_palette && !taken && TopDocument() && !front_modal())
        WProcCall(TopDocument(), message, 0, address(event));
}

static std::weak_ptr<const WMRecord> input_keeper;  // another window may get its address

static void menu(const Event& event)
{
    const std::vector<RecordHandle> now = open_windows();
    for (const RecordHandle& record : now)
        if (record->active && !record->closed)
            end_letters(*record);
    // Stored before the program hears of it, so that it can look the choice up there as well.
    const MenuChoice choice = AppPars.menuChoice = menu_choice(event.value);
    const RecordHandle modal = front_modal();
    // A modal window comes first, then the one that keeps the input. Either lets through only
    // choices that may be made in dialogs.
    const RecordHandle asking = modal ? modal : find(input_keeper.lock().get());
    if (asking && !stays_in_dialogs(choice.item))
        bring_forward(*asking);
    else
        tell_program(ProgramMessage::menu, &choice);
}

static void fit_all_to_desk()
{
    const std::vector<RecordHandle> now = open_windows();
    for (const RecordHandle& record : now) {
        fit_to_desk(*record);
        WProcCall(record->window.get(), WProcMessage::resize, 0, 0);
    }
}

static void user_resized(const Event& event)
{
    const RecordHandle record = find(event.window);
    if (!record)
        return;
    // What the user chose becomes the wanted place, not just the present one.
    record->wanted_place = record->window->content();
    WProcCall(event.window, WProcMessage::resize, 0, 0);
}

static void user_moved(const Event& event)
{
    if (const RecordHandle record = find(event.window)) {
        const Rect now = event.window->content();
        Rect& wanted = record->wanted_place;
        // Only shifted, so the wanted size survives in a window that is smaller for now. Wanted at
        // 100, 50 and now found at 120, 40, it moves by 20 and -10 and stays as wide as it was.
        wanted = wanted.moved(now.left - wanted.left, now.top - wanted.top);
    }
    WProcCall(event.window, WProcMessage::moved, 0, 0);
}

void keep_input_in(const WMRecord* record)
{
    input_keeper = find(record);
}

bool input_is_kept()
{
    // That the record still lives isn't enough, since somebody may hold it longer: it must also be
    // found among the windows.
    return find(input_keeper.lock().get()) != nullptr;
}

static bool is_kept_away(const Event& event)
{
    // A modal window suspends the keeping, or a question asked during the work could not be
    // answered.
    const RecordHandle keeper = front_modal() ? nullptr : find(input_keeper.lock().get());
    // Events without a window, such as tasks, pass.
    if (!keeper || !event.window || event.window == keeper->window.get())
        return false;
    keeper->window->to_front();
    // Resizing and moving have already happened on the desktop, so the window must still hear of
    // them.
    return event.kind != EventKind::window_resized && event.kind != EventKind::window_moved;
}

// What was typed ahead is meant for the window that has opened since.
static void turn_to_keyboard(Event& key)
{
    const std::vector<Window*> windows = platform::windows();
    const auto active = std::ranges::find_if(windows, &Window::active);
    Window* window = active == windows.end() ? nullptr : *active;
    // Option with a character becomes an access key only if the window has changed since it was
    // typed. Any further modifier rules it out.
    if (std::exchange(key.window, window) != window && key.key == platform::Key::character
        && key.modifiers == platform::modifier::option)
        key.kind = EventKind::access_key;
}

static void dispatch(Event event)
{
    // A second Ctrl+W closes the next window, but no question.
    const bool closes_next = event.kind == EventKind::close_window && !event.window && !front_modal();
    // Before the test below, which judges by the event's window. The event is this function's own
    // copy, so it may be changed.
    if (event.kind == EventKind::key || event.kind == EventKind::access_key || closes_next)
        turn_to_keyboard(event);
    if (is_kept_away(event))
        return;
    switch (event.kind) {
    case EventKind::key:
    case EventKind::access_key:
        AppPars.lastKeyTicks = platform::ticks();
        key(event);
        break;
    case EventKind::mouse_down:
    case EventKind::mouse_up:
        click(event);
        break;
    case EventKind::mouse_move:
        move(event);
        break;
    case EventKind::wheel:
        // Behind a question the wheel is dropped without a beep, unlike a click.
        if (const RecordHandle modal = front_modal(); !modal || modal->window.get() == event.window)
            WProcCall(event.window, WProcMessage::wheel, 0, address(event));
        break;
    case EventKind::window_to_front:
        brought_forward(event.window);
        break;
    case EventKind::close_window:
        if (!is_behind_question(event))
            WProcCall(event.window, WProcMessage::close_box, 0, 0);
        break;
    case EventKind::window_resized:
        user_resized(event);
        break;
    case EventKind::window_moved:
        user_moved(event);
        break;
    case EventKind::desk_resized:
        fit_all_to_desk();
        tell_program(ProgramMessage::event, &event);
        break;
    case EventKind::menu:
        menu(event);
        break;
    case EventKind::quit:
        Prog_QuitApplication();
        break;
    case EventKind::task:
        event.task();
        break;
    case EventKind::open_file:
        if (const RecordHandle modal = front_modal())
            bring_forward(*modal);
        else
            tell_program(ProgramMessage::open_file, &event.text);
        break;
    case EventKind::activate:
        AppPars.stateFlags = event.value ? 0 : program_state::in_background;
        tell_program(ProgramMessage::event, &event);
        break;
    }
}

// ---- The loop

// Nobody looks at a program in the background: it may take longer turns.
static int longest_wait()
{
    constexpr int in_background = 30;
    return WPU_IsSuspended() ? in_background : AppPars.sleepTicks;
}

// Such as one that polls a line: it doesn't wait until something happens on the desktop.
static void let_hurried_tasks_run()
{
    constexpr int every_ms = 4;
    // Waiting for an event would hold these tasks up, so the platform runs them every 4 ms
    // meanwhile. Null takes that back once none is in a hurry.
    platform::set_idle(tasks_hurry() ? run_tasks_in_loop : nullptr, every_ms);
}

// The order matters: closing may change who is active, and both may change what has to be painted.
static void settle()
{
    serve_close_requests();
    tell_activation();
    paint_windows();
}

static void turn(const std::function<bool()>& until)
{
    settle();
    tell_program(ProgramMessage::idle);
    // The front window is looked up again below, since its idle work may close it. If it is a
    // palette, the document below gets its idle turn as well.
    if (Window* front = platform::front_window())
        WProcCall(front, WProcMessage::idle, 0, 0);
    if (const RecordHandle front = find(platform::front_window());
        front && front->layer == platform::Layer::palette && TopDocument())
        WProcCall(TopDocument(), WProcMessage::idle, 0, 0);
    run_timers();
    run_tasks_in_loop();
    // Timers and tasks may have changed windows, and that must be on the screen before the wait.
    settle();
    // Asked once more, or a loop whose condition has just come true would still wait for an event.
    if (ending || (until && until()))
        return;
    // Set last, because the timers and tasks above may have started new timers.
    platform::set_next_deadline(next_timer());
    let_hurried_tasks_run();
    Event event;
    if (platform::next_event(event, longest_wait()))
        dispatch(event);
}

void WProcMainLoop(const std::function<bool()>& until)
{
    // Leaves its level by exceptions too, so `depth` stays right when work is given up through
    // several loops.
    struct Level {
        Level() { ++depth; }
        ~Level()
        {
            if (!--depth)
                ending = false;
        }
    } const level;
    // Asked before the first turn: a condition that already holds lets nothing run.
    while (!ending && !(until && until())) {
        try {
            turn(until);
        } catch (const LeaveException& left) {
            // Work that nobody else gives up ends here, in the outermost loop, and the program goes on.
            if (depth > 1)
                throw;
            // The work given up may have left the busy sign on.
            platform::set_busy(false);
            Kt2Err(left.code, static_cast<Code>(left.id), {}, 0);
        }
    }
}

static constexpr unsigned kinds_of(std::initializer_list<EventKind> kinds)
{
    unsigned all = 0;
    // Each kind is a bit of its own, so kinds can be joined in one number.
    for (const EventKind kind : kinds)
        all |= static_cast<unsigned>(kind);
    return all;
}

static unsigned served_kinds(unsigned asked)
{
    using enum EventKind;
    // Without a wish all kinds are served but those that would start new work inside the running
    // one. Otherwise the groups add up: mouse and keys together give five kinds.
    if (!asked)
        return ~kinds_of({menu, quit, open_file, task});
    return (asked & flush_kind::mouse ? kinds_of({mouse_down, mouse_up, close_window}) : 0)
        | (asked & flush_kind::keys ? kinds_of({key, access_key}) : 0)
        | (asked & flush_kind::activates ? kinds_of({activate, window_to_front}) : 0);
}

// The events are dispatched and not thrown away. Called with 0 it serves at most one, otherwise
// all that are waiting of the kinds asked for.
void MDFlushMessages(unsigned asked)
{
    settle();
    const unsigned kinds = served_kinds(asked);
    Event event;
    // The wait is 0, so only what has already come is taken. If no known group is asked for,
    // `kinds` is 0 and no event is fetched.
    while (kinds && !ending && platform::next_event(event, 0, kinds)) {
        dispatch(event);
        // After each event, so that the next one meets windows that are closed, activated and
        // painted as the last one left them.
        settle();
        if (!asked)
            break;
    }
    platform::peek_event(event, 0);  // puts what was drawn on the screen
}
