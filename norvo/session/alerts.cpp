/*
 * Shows messages in modal windows and turns the button taken into an answer. Questions, refusals
 * and failures each put together an Alert and hand it to `ask`, which opens the window and waits,
 * or answers at once when an Unattended desk is there. Failures get their words from the code
 * first, and some are also written to the archive's log. OpenMessageAlert is the exception: its
 * window stays open while the caller works and polls it. install_alerts makes report_error the
 * receiver of errors raised elsewhere.
 */
#include "norvo/session/alerts.h"

#include "common/errors.h"
#include "common/fields.h"
#include "database/client.h"
#include "database/network/codes.h"
#include "database/network/door_codes.h"
#include "kt4/base/check.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/trace_log.h"
#include "kt4/forms/look.h"
#include "kt4/windows/window.h"
#include "norvo/session/connection.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/quiet_errors.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"

#include <algorithm>
#include <optional>
#include <ranges>

namespace norvo {

static constexpr int alert_window = 1002;
static constexpr int error_window = 666;
static constexpr Code message_object = id("MESG");
static constexpr int alert_width = 480;
// The picture at the left, the edges, and the bar beside a text that is taller than the desk
static constexpr int text_margins = 100 + forms::measure::scroll_bar;
static constexpr int around_text = 96;  // edges and the row of buttons
static constexpr int small_line = 24;
// No set has -1 among its answers, so it can mark an alert that nobody has answered yet.
static constexpr std::int32_t no_answer = -1;

namespace {

// What each button of a set answers, and what leaving by Escape or the close box does.
struct ButtonSet {
    Code name;
    // By place: the first button gives answers[0]. A set with fewer than three buttons leaves
    // zeros at the end, and `ask` takes a third answer other than 0 as the sign of a set with two
    // verbs.
    std::int32_t answers[3];
    std::int32_t left;
};

// In "pnce" the buttons answer 2, 3 and 1, and Escape gives 1 like the third. In "nosi" the first
// button answers 1 and the second 0, so there 0 is the yes.
constexpr ButtonSet button_sets[] = {
    {id("fmbt"), {0}, 0},
    {id("fmwa"), {0, 1}, 1},
    {id("nosi"), {1, 0}, 1},
    {id("offr"), {1, 0}, 1},
    {id("eser"), {3, 2}, 2},
    {id("pnce"), {2, 3, 1}, 1},
    {id("pncv"), {3, 2, 1}, 1},
    {id("pnp2"), {2, 3, 1}, 1},
    {id("pnpr"), {2, 3, 1}, 1},
    {id("pnpe"), {2, 1}, 1},
    {id("focl"), {1, 2, 3}, 1},
    {id("dest"), {1, 2, 3}, 1},
    {id("refe"), {1, 2, 3}, 1},
    {id("sagi"), {1, 2, 3}, 1},
    {id("cont"), {0, 1}, 0},
    {id("ERRW"), {0, 1}, 0},
    {id("SHUT"), {0, 1}, 0},
};

// For a set that isn't in the table: two buttons, and leaving counts as the second.
constexpr ButtonSet any_other_set {0, {0, 1}, 1};

struct Alert {
    int descriptor = alert_window;
    Code buttons = 0;
    std::string text;
    std::string small_print;
    std::vector<std::string> titles;  // in place of the set's own
    std::function<bool()> is_over;    // then it closes by itself
    std::int32_t answer = no_answer;
    WMRecord* window = nullptr;

    const ButtonSet& set() const
    {
        const auto* found = std::ranges::find(button_sets, buttons, &ButtonSet::name);
        return found != std::end(button_sets) ? *found : any_other_set;
    }
};

}

// ---- The window

static std::int32_t gen_alrt_proc(
    Window*, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // The window's owner is the address that open_alert passed to WMNew. The Alert must therefore
    // stay where it is for as long as its window is open.
    Alert& alert = *reinterpret_cast<Alert*>(record_owner(record));
    if (message == WMMessage::open_layout) {
        WMSetText(record, message_object, alert.text);
    } else if (message == WMMessage::set) {
        WM_Show(record, alert.buttons);
    } else if (message == WMMessage::action && object == alert.buttons && data >= 1 && data <= 3) {
        // The button's number, counted from 1, becomes the set's answer: button 2 of "eser" stores
        // 2, button 1 stores 3. The window is then asked to close, and the answer is kept when
        // `closed` arrives.
        alert.answer = alert.set().answers[data - 1];
        set_close_request(record, static_cast<std::int32_t>(data));
    } else if (message == WMMessage::idle && alert.is_over && alert.is_over()) {
        // No answer is stored here, so `closed` fills in the one for leaving, as if by Escape.
        set_close_request(record, -1);
    } else if (message == WMMessage::closed) {
        // Cleared so that nobody who still holds the Alert uses a window that is gone:
        // Listen2MessageAlert and the destructor of MessageAlert both read this pointer.
        alert.window = nullptr;
        if (alert.answer == no_answer)
            alert.answer = alert.set().left;
    }
    return 0;
}

static forms::WindowObject& object_of(forms::WindowDescriptor& window, Code object)
{
    // The object must be in the window, as there is no answer for one that is missing.
    return *std::ranges::find(window.objects, object, &forms::WindowObject::id);
}

static void give_titles(forms::WindowObject& set, const std::vector<std::string>& titles)
{
    // The object must hold buttons, and at least as many as there are titles. They are placed from
    // the right edge leftwards, each as wide as its own title, so the first title ends up furthest
    // right.
    auto& buttons = std::get<forms::ButtonsData>(set.data).buttons;
    int right = -forms::measure::wide_margin;
    for (std::size_t i = 0; i < titles.size(); ++i) {
        buttons[i].title = titles[i];
        buttons[i].place.right = right;
        buttons[i].place.left = right - forms::button_width(titles[i]);
        right = buttons[i].place.left - forms::measure::gap;
    }
}

static void add_small_print(forms::WindowDescriptor& window, const std::string& text)
{
    forms::WindowObject& message = object_of(window, message_object);
    // Copied before the message is shortened, so the line keeps the old lower edge. With a bottom
    // of 200 the message ends at 176, and the line fills the space from there, less the gap, down
    // to 200.
    forms::WindowObject line = message;
    message.place.bottom -= small_line;
    line.id = 0;
    line.place.top = line.place.bottom - small_line + forms::measure::gap;
    line.data = forms::TextData {text, forms::TextRole::muted};
    // Last, because adding an object may move the others and leave `message` pointing nowhere.
    window.objects.push_back(std::move(line));
}

static void open_alert(Alert& alert, int beeps, Point top_left = {})
{
    // Without its layout no window opens, and alert.window stays null.
    auto window = WMLoad(alert.descriptor);
    if (!window)
        return;
    // A text 60 high makes a window of 156, one of 20 still a window of 140, since 44 is the
    // least. The small print adds its 24 below, so that the message loses nothing to it.
    int height = around_text
        + std::max(44, forms::text_height(alert.text, forms::TextRole::value, alert_width - text_margins));
    if (!alert.titles.empty())
        give_titles(object_of(*window, alert.buttons), alert.titles);
    if (!alert.small_print.empty()) {
        add_small_print(*window, alert.small_print);
        height += small_line;
    }
    window->smallest = {alert_width, height};  // as its text needs, or it would scroll
    for (int i = 0; i < beeps; ++i)
        platform::beep();
    const forms::WindowData data {
        .place = {top_left.y, top_left.x, top_left.y + height, top_left.x + alert_width},
        .flags = window_data_flag::modal,
        .descriptor = alert.descriptor,
        .title = "Norvo"};
    alert.window = WMNew(*window, data, gen_alrt_proc, reinterpret_cast<std::intptr_t>(&alert));
}

// The Alert is taken by value and lives here until run_modal has returned, as its window needs.
static std::int32_t ask(Alert alert, int beeps)
{
    if (Unattended* const desk = unattended()) {
        const ButtonSet& set = alert.set();
        const bool has_two_verbs = set.answers[2] != 0;  // 2 and 3, and one that leaves
        desk->said.push_back(alert.text);
        // Unattended, a set with two verbs is put to `decides`, which gives 2 or 3. Any other set,
        // or a desk that decides nothing, gets the answer for leaving.
        return has_two_verbs && desk->decides ? (desk->decides(alert.text) ? 2 : 3) : set.left;
    }
    open_alert(alert, beeps);
    run_modal(alert.window);
    // Still without an answer if the window couldn't be opened; that counts as leaving.
    return alert.answer == no_answer ? alert.set().left : alert.answer;
}

// ---- Questions

std::int32_t GenericAlert(std::string_view text, int beeps, Code buttons)
{
    return ask({.buttons = buttons, .text = std::string(text)}, beeps);
}

void tell_until(std::string_view text, const std::function<bool()>& is_over)
{
    ask({.buttons = id("fmbt"), .text = std::string(text), .is_over = is_over}, 1);
}

static std::optional<bool> decided_unattended(std::string_view question)
{
    Unattended* const desk = unattended();
    // Empty means that nothing was decided here. The caller then goes on to `ask`, which for a
    // desk without `decides` notes the text and takes the way out.
    if (!desk || !desk->decides)
        return {};
    desk->said.emplace_back(question);
    return desk->decides(question);
}

bool agreed(std::string_view question, std::string_view doing, std::string_view leaving,
    const std::function<bool()>& is_over)
{
    if (const auto decision = decided_unattended(question))
        return *decision;
    // The way out is the first button and the deed the second, and both sets answer 0 for the
    // second. Leaving gives 1, hence false. The sets differ by whether the text holds a question
    // mark.
    return ask({.buttons = question.find('?') == question.npos ? id("offr") : id("nosi"),
                   .text = std::string(question),
                   .titles = {std::string(leaving), std::string(doing)},
                   .is_over = is_over},
               1)
        == 0;
}

bool confirmed(std::string_view question, std::string_view doing, const std::function<bool()>& is_over,
    std::string_view leaving)
{
    if (const auto decision = decided_unattended(question))
        return *decision;
    // In "pnpe" the first button answers 2, while the second and Escape answer 1. The deed comes
    // first here, the other way round than in `agreed`.
    constexpr std::int32_t first_button = 2;
    return ask({.buttons = id("pnpe"),
                   .text = std::string(question),
                   .titles = {std::string(doing), std::string(leaving)},
                   .is_over = is_over},
               0)
        == first_button;
}

// The window goes with the last handle. If it was closed before, the pointer is null by then.
struct MessageAlert : Alert {
    ~MessageAlert() { WMDisposeWindow(nullptr, window); }
};

MessageAlertHandle OpenMessageAlert(std::string_view text, int beeps, Code buttons, Point top_left)
{
    // On the heap, since the window keeps the address of the alert after this function has
    // returned.
    auto alert = std::make_shared<MessageAlert>();
    alert->buttons = buttons;
    alert->text = text;
    // No window is opened, so the answer stays at -1 however often it is listened to.
    if (Unattended* const desk = unattended()) {
        desk->said.emplace_back(text);
        return alert;
    }
    open_alert(*alert, beeps, top_left);
    WM_Focus(nullptr, alert->window, 0);  // a hasty Return ends no waiting
    MDFlushMessages(flush_kind::updates);
    return alert;
}

std::int32_t Listen2MessageAlert(const MessageAlertHandle& alert)
{
    // Clicks and keys that wait are handled first, so that an answer given during the last step of
    // the work is seen now.
    if (alert && alert->window)
        MDFlushMessages(flush_kind::mouse | flush_kind::keys);
    return alert ? alert->answer : no_answer;
}

void CloseMessageAlert(MessageAlertHandle& alert)
{
    // Only this handle is given up; the window stays while another copy of it exists.
    alert.reset();
}

// ---- Refusals and warnings

std::int32_t formalert(std::int32_t code)
{
    constexpr std::int32_t no_date = -5;
    // Either sign is accepted: 12 is looked up as -12. The test for the date comes after this, so
    // 5 and -5 both mean a missing date.
    code = code > 0 ? -code : code;
    code = code == no_date ? refusal::date_missing : code;
    // Neither a refusal nor a warning, so it is told as a failure, with its small print, and 1 is
    // returned.
    if (!refuses(code) && !warns(code)) {
        ignore(tell_failure(code, {}), "it has been told");
        return 1;
    }
    std::string text = form_error_text(code);
    if (text.empty())
        text = MGetString(id("UNKN")) + ' ' + std::to_string(code);
    // The first button of "fmwa" answers 0 and gives -1; the second or Escape gives 1. A caller
    // thus gets -1 only for a warning that was passed over, and 1 for everything else.
    if (warns(code))
        return GenericAlert(text, 1, id("fmwa")) ? 1 : -1;
    GenericAlert(text, 1, id("fmbt"));
    return 1;
}

// A text that its field can't read is told like any other refusal.
static std::int32_t as_refusal(std::int32_t code)
{
    static constexpr std::pair<std::int32_t, std::int32_t> unreadable[] = {
        {error_code(Package::check, -field_check::integer), refusal::whole_number_needed},
        {error_code(Package::check, -field_check::unsigned_integer), refusal::count_needed},
        {error_code(Package::check, -field_check::decimal), refusal::amount_needed},
        {error_code(Package::check, -field_check::unsigned_decimal), refusal::unsigned_amount_needed},
        {field_check::bad_date, refusal::no_such_date},
        {field_check::bad_time, refusal::no_such_hour},
        {field_check::too_large, refusal::number_too_large},
    };
    // Codes that aren't in the table pass unchanged, so any code may be given.
    const auto* known = std::ranges::find(unreadable, code, &std::pair<std::int32_t, std::int32_t>::first);
    return known == std::end(unreadable) ? code : known->second;
}

std::string refusal_in_words(std::int32_t code)
{
    // Empty for warnings and failures too: only refusals have words here.
    return refuses(as_refusal(code)) ? form_error_text(as_refusal(code)) : std::string();
}

// ---- Failures

static std::string paragraphs(std::initializer_list<std::string_view> texts)
{
    std::string all;
    for (const std::string_view text : texts)
        if (!text.empty())
            add_to_list(all, text, "\n\n");
    return all;
}

// Several codes may share a text. One that isn't listed falls back to form_error_text, and an
// empty result tells the callers that nobody foresaw the code.
std::string failure_in_words(std::int32_t code)
{
    static constexpr std::pair<std::int32_t, Code> reasons[] = {
        {file_error::disk_full, id("?ful")},
        {file_error::input_output, id("?dsk")},
        {file_error::bad_name, id("?nam")},
        {file_error::end_of_file, id("?eof")},
        {file_error::too_many_open, id("?mny")},
        {file_error::not_found, id("?mis")},
        {file_error::write_protected, id("?pro")},
        {file_error::busy, id("?use")},
        {file_error::open_for_writing, id("?use")},
        {file_error::exists, id("?exi")},
        {out_of_memory, id("?mem")},
        {database::code::request_too_large, id("?mem")},
        {database::code::key_not_found, id("?gon")},
        {database::code::held_elsewhere, id("?hld")},
        {database::code::no_company, id("?noc")},
        {database::code::login_refused, id("?log")},
        {database::code::archive_damaged, id("?dam")},
        {database::code::connection_lost, id("?los")},
        {database::code::answer_lost, id("?ans")},
        {database::code::stored_already, id("?sto")},
        {database::code::session_ended, id("?end")},
        {database::code::server_silent, id("?sil")},
        {database::code::no_free_connection, id("?cli")},
        {database::code::other_server_key, id("?key")},
        {database::code::other_version, id("?ver")},
        {database::code::port_in_use, id("?por")},
        {database::code::no_encryption, id("?tls")},
        {database::code::archive_busy, id("?bus")},
        {database::code::closed_to_others, id("?clo")},
        {database::code::server_disk_full, id("?sfu")},
        {database::code::server_disk_fails, id("?sdk")},
    };
    if (code == database::code::answer_lost)
        note_loss_as_told(code);  // the words promise to tell what became of it
    const auto* known = std::ranges::find(reasons, code, &std::pair<std::int32_t, Code>::first);
    return known == std::end(reasons) ? form_error_text(code) : MGetString(known->second);
}

static std::string code_in_small_print(std::int32_t code, Code context)
{
    std::string package;
    // The code is split into its package and its number there. With the number -7, the context
    // CKIE and a package P this reads "Errore: -7 / CKIE (P)"; a context of 0 is left out with its
    // slash.
    const std::int32_t local = Kt2NormalizeError(code, nullptr, nullptr, &package);
    return "Errore: " + std::to_string(local) + (context ? " / " + code_text(context) : "") + " (" + package
        + ')';
}

static void log_error(std::int32_t code, Code context, std::string_view text)
{
    // The log belongs to the open company, so without one nothing is written.
    if (company_is_open())
        ignore(ZRTAdd_Internal_Err(context, code, 0, text), "the user is told all the same");
}

// Counts what tell_failure and report_error handle, errors kept quiet included. It is never set
// back, so only the difference between two readings says something.
static int told_failures = 0;

int failures_told()
{
    return told_failures;
}

Result tell_failure(Result code, std::string_view what)
{
    if (code.ok() || code == database::code::cancelled)
        return code;
    ++told_failures;
    note_loss_as_told(code);
    if (code == database::code::answer_lost || code == database::code::stored_already)
        what = {};  // it may well have happened
    Alert alert {.buttons = id("fmbt"), .text = failure_in_words(code)};
    const bool is_damage = code == database::code::archive_damaged || code == file_error::input_output;
    // This must come before the general words are filled in below: the empty text is what shows
    // that the code was unforeseen.
    if (alert.text.empty() || is_damage)  // whoever looks after the archive finds it in its log
        log_error(code, id("none"), what);
    if (alert.text.empty())
        alert.text = paragraphs({what.empty() ? MGetString(id("?any")) : "", MGetString(id("ERRW"))});
    // Refusals and warnings explain themselves, so they carry no number.
    if (!refuses(code) && !warns(code))
        alert.small_print = code_in_small_print(code, 0);
    alert.text = paragraphs({what, alert.text});
    ask(std::move(alert), 1);
    return code;
}

// An error raised while one is shown is only written down.
static void report_error(std::int32_t code, Code context, std::string_view text, int flags)
{
    Kt4MemLog(trace::errors, context, {code, flags});
    // This way out comes before the log and the count, so neither of them sees such a loss here.
    if (is_loss_of_connection(code) && (context == id("FINF") || context == id("UPDS")))
        return tell_loss_of_connection(code);  // nobody asked for these reads
    note_loss_as_told(code);
    log_error(code, context, text);
    ++told_failures;
    if (QuietErrors::are_quiet)
        return;
    // Keeps errors quiet until this function ends. One that is raised while the alert is open gets
    // as far as the test above and returns, so no second alert opens over the first.
    const QuietErrors meanwhile;
    const Code buttons = flags & 1 ? id("SHUT") : id("ERRW");
    std::string what = dictionary_text(id("CTXT"), context);
    // A text that ends like a sentence can stand alone. An unfinished or empty one gets the
    // general sentence in front, unless the context has words of its own.
    if (what.empty() && !text.ends_with('.') && !text.ends_with('!'))
        what = MGetString(id("?any"));
    const std::string why = failure_in_words(code);
    // The general advice appears where no cause is known, or where bit 0 of the flags is set,
    // which also chooses the "SHUT" buttons.
    const std::string advice = why.empty() || flags & 1 ? MGetString(buttons) : std::string();
    const Alert alert {
        error_window, buttons, paragraphs({what, text, why, advice}), code_in_small_print(code, context)};
    // Both sets answer 1 for the second button alone, and that ends the program. Escape answers 0,
    // so a hasty key doesn't end it.
    if (ask(alert, 1) == 1)
        Kt2FatalExit(code, static_cast<std::int32_t>(context));
}

void install_alerts()
{
    Kt2ErrInit();
    install_error_reporter(report_error);
}

// ---- Who else is at work

static Result refuse_unless(bool is_allowed, std::int32_t refusal)
{
    // The refusal's code goes back to the caller too, so anything but 0 means that the work must
    // not begin.
    if (is_allowed)
        return 0;
    formalert(refusal);
    return refusal;
}

Result server_and_noclients()
{
    // One client is still accepted, two are not.
    return refuse_unless(holds_the_archive() && ZRTClientNum() <= 1, refusal::others_connected);
}

Result more_than_one_client()
{
    return refuse_unless(ZRTClientNum() <= 1, refusal::must_be_alone);
}

void local_check4ierr()
{
    ArchiveStatus errors;
    // A log that can't be read is itself raised as an error. An empty one says nothing.
    if (const Result read = read_archive_status(id("IERR"), errors); read < 0)
        Kt2Err(read, id("CKIE"), {}, 0);
    else if (errors.records != 0)
        GenericAlert(MGetString(id("IERS"), {std::to_string(errors.records)}), 0, id("cont"));
}

}
