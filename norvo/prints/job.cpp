/*
 * Runs long work behind one window with a bar and a button to stop it. `job` holds the state that
 * the Job class and the Elab functions share, so one piece of work runs at a time. A press of the
 * button only changes that state: the work has to ask through step() or stopped(), and ends by
 * itself. Closing notes the end in the journal and removes the window. Unattended work has no
 * window, and its answers and stops come from the Unattended object.
 */
#include "norvo/prints/job.h"

#include "database/client.h"
#include "kt4/windows/menus.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/window.h"
#include "norvo/cards/help.h"
#include "norvo/prints/progress.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/waiting.h"
#include "panels/ELAB.h"

#include <optional>
#include <utility>

namespace norvo {

static constexpr Code buttons_object = id("butt");
static constexpr int start_button = 1;
static constexpr int stop_button = 2;

void say_outcome(std::string_view outcome)
{
    GenericAlert(outcome, 0, id("cont"));
}

static bool is_answered(std::string_view question, const std::function<bool()>& ask)
{
    // Unattended, the question is kept in `said` and `agrees` gives the answer; where that isn't
    // set, the answer is yes.
    Unattended* const desk = unattended();
    if (!desk)
        return ask();
    desk->said.emplace_back(question);
    return !desk->agrees || desk->agrees(question);
}

bool work_is_agreed(std::string_view question, std::string_view verb)
{
    return is_answered(question, [&] { return agreed(question, verb); });
}

bool work_is_confirmed(std::string_view question, std::string_view verb)
{
    return is_answered(question, [&] { return confirmed(question, verb); });
}

void say_nothing_found()
{
    say_outcome(MGetString(id("PNNO")));
}

// ---- The window

namespace {

struct JobWindow {
    enum class State { waiting, running, stopped };

    Code code = 0;  // F1 says what it does
    State state = State::waiting;
    WMRecord* record = nullptr;  // none while unattended
    Progress progress;
    // The function holds the address of this JobWindow, so the object must not be moved or copied:
    // it is built in place within `job`.
    RunningWork work {[this] { state = State::stopped; }};
};

using State = JobWindow::State;

std::optional<JobWindow> job;

void begin_running(WMRecord* record)
{
    job->state = State::running;
    const std::string title = MGetString(id("PNST"));
    // One bit for each button, from the lowest: 1 << 1 leaves only the second enabled, so the work
    // can't be started twice.
    WMEnableButtons(record, buttons_object, 1 << (stop_button - 1));
    WMSetButtonTitle(record, buttons_object, stop_button, title.c_str());
}

// The window closes when the job says so, never by itself.
std::int32_t job_procedure(
    Window*, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    const bool pressed = message == WMMessage::action && object == buttons_object;
    // Start counts only while waiting. Stop and the close box count before the start as well, and
    // then open_window gives up.
    if (pressed && data == start_button && job->state == State::waiting)
        begin_running(record);
    else if ((pressed && data == stop_button) || message == WMMessage::close_box)
        job->state = State::stopped;
    return message == WMMessage::close_box;
}

void set_line(Code object, std::string_view text)
{
    if (job && job->record)
        WMSetText(job->record, object, text);
}

void show_line(Code object, std::string_view text)
{
    set_line(object, text);
    // Draws at once, since the work that called may not return to the main loop for long.
    if (job && job->record)
        MDFlushMessages(flush_kind::updates);
}

bool open_window(Code code, std::string_view title, std::string_view message, std::int32_t total)
{
    // The work that is already running keeps its window; the newcomer gets false and must not
    // begin.
    if (job) {
        platform::beep();
        return false;
    }
    job.emplace();
    job->code = code;
    // Nobody could press the start button, so the work runs at once; without a record the
    // functions for the window's texts do nothing.
    if (unattended()) {
        job->state = State::running;
        return true;
    }
    job->record = open_modal({.descriptor = ELAB::window, .title = std::string(title)}, job_procedure, 0);
    job->progress = Progress(job->record);
    job->progress.reset(total);
    set_line(id("MESS"), message);
    checosa_help_id = code;
    // Waits here until the person starts or stops it. If the window couldn't be opened the state
    // is still waiting, and the work is called off below.
    if (job->record)
        WProcMainLoop([] { return job->state != State::waiting; });
    if (job->state != State::running)
        CloseElabWindow();
    return job.has_value();
}

}

std::int32_t OpenElabWindow(Code message, std::int32_t total)
{
    return open_window(0, MGetString(id("PNEL")), MGetString(message), total) ? -1 : 0;
}

void CloseElabWindow()
{
    // Compares before the reset, while the code is still known. A help id that something else has
    // set meanwhile stays.
    if (job && checosa_help_id == job->code)
        checosa_help_id = 0;  // the window behind it says its own
    if (job && job->record)
        WMDisposeWindow(nullptr, job->record);
    job.reset();
}

std::int32_t ElabListen2User()
{
    return job && job->state == State::stopped ? -1 : 0;
}

void AdjustElabWindow(std::int32_t position)
{
    if (job && job->record)
        job->progress.advance(position);
    else if (Unattended* const desk = unattended(); job && desk && desk->stop_after >= 0)
        job->state = desk->stop_after-- == 0 ? State::stopped : job->state;
}

void Adj2EndElabWindow(std::int32_t position)
{
    if (job && job->record)
        job->progress.run_to_end(position);
}

void ResetElabWindow(std::int32_t total)
{
    if (job)
        job->progress.reset(total);
}

void SetElabMessage(Code message)
{
    show_line(id("MESS"), MGetString(message));
}

void SetElabAction(Code action)
{
    show_line(id("MES2"), MGetString(action));
}

// It is drawn with the bar's next turn: nobody reads a thousand codes a second.
void SetElabCode(std::string_view item)
{
    set_line(id("CODE"), item);
}

// ---- Job

static constexpr std::int32_t start_mark = 0x10000000;
static constexpr std::int32_t end_mark = 0x20000000;

std::string name_of_work(Code work)
{
    const std::string name = action_name(work);
    // Cuts the name at the dots that a menu item may end with; a name without them stays whole.
    return name.empty() ? DMItemString(work) : name.substr(0, name.find("…"));
}

// Work without a name is called as the menu item that began it.
static std::string title_of(Code code)
{
    std::string name = name_of_work(code);
    // The help id is still that of the menu item here, because the title is made before
    // open_window puts the work's own code there.
    if (name.empty() && checosa_help_id != 0)
        name = DMItemString(checosa_help_id);
    return name.empty() ? MGetString(id("PNEL")) : name;
}

PleaseWait::PleaseWait(std::string_view message, std::int32_t total, Waits waits)
    : shown(!unattended())
{
    // `shown` is settled once, so that the destructor closes exactly what was opened here.
    if (shown)
        Open_Please_Wait(message, total, waits);
}

PleaseWait::~PleaseWait()
{
    if (shown)
        Close_Please_Wait();
}

void PleaseWait::begin_phase(std::string_view message, std::int32_t total)
{
    position = 0;
    if (!shown)
        return;
    SetMsg_Please_Wait(message);
    Reset_Please_Wait(total);
}

void PleaseWait::step()
{
    if (shown)
        Adjust_Please_Wait(++position);
}

bool PleaseWait::stopped() const
{
    // Unattended, there is no notice to stop, and the answer is no.
    return shown && Get_Please_Wait_Status();
}

void mark_start(Code work, std::int32_t subject)
{
    ignore(ZRTAdd2Journal(work, start_mark, subject, 0, 0, {}), "the work counts, not its mark");
}

void mark_end(Code work, std::int32_t subject, std::int32_t failure)
{
    ignore(ZRTAdd2Journal(work, end_mark, subject, 0, failure, {}), "the work counts, not its mark");
}

Job::Job(Code code, std::string_view message, std::int32_t total, std::int32_t subject)
    : code(code)
    , subject(subject)
    , started(open_window(code, title_of(code), message, total))
{
    // Work that was refused or called off in the window leaves no mark in the journal.
    if (started)
        mark_start(code, subject);
}

Job::~Job()
{
    close();
}

void Job::phase(std::string_view action, std::int32_t total)
{
    if (!open)
        return;
    position = 0;
    // The last item belongs to the phase before. It is only cleared here; show_line at the end
    // draws both lines together.
    set_line(id("CODE"), {});
    ResetElabWindow(total);
    show_line(id("MES2"), action);
}

bool Job::step(std::string_view item)
{
    if (!open || stopped())
        return false;
    SetElabCode(item);
    // Passes the number of items done before this one, so the first step shows 0. The turn itself
    // can bring the stop, hence the second question below; the caller may treat the item only on
    // true.
    AdjustElabWindow(position++);
    return !stopped();
}

bool Job::stopped() const
{
    // Once closed, the window's state is gone, and the answer is what close() kept. Work that
    // didn't start counts as stopped, so loops over it end at once.
    return open ? ElabListen2User() != 0 : was_stopped || !started;
}

void Job::close()
{
    if (!open)
        return;
    // Must be asked while `open` still holds and before the window closes, because CloseElabWindow
    // clears the state that it reads. Later calls return above, so the end is marked once.
    was_stopped = stopped();
    open = false;
    mark_end(code, subject, failure);
    CloseElabWindow();
}

void Job::finish(std::string_view outcome)
{
    // The window goes first, so that the message doesn't appear over work that has ended.
    // `failure` must be set before this, as close() writes it to the journal.
    close();
    say_outcome(outcome);
}

}
