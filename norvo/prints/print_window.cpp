/*
 * Lets the person choose where a print goes, then shows its progress and listens for a stop or a
 * pause. Everything is shared through theprnwdesc: the window procedure only writes choices and a
 * state into it, and nested event loops and the running print look there for a change. Opening
 * returns the destination, or 0 when the person has stopped it. While it runs, the print must keep
 * calling PWListen2User, since a stop is only a mark until somebody asks. ClosePrintWindow ends
 * the display but leaves the state readable.
 */
#include "norvo/prints/print_window.h"

#include "database/client.h"
#include "kt4/base/timer.h"
#include "kt4/printing/spool.h"
#include "kt4/windows/file_box.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/window.h"
#include "norvo/prints/print_session.h"
#include "norvo/prints/printers.h"
#include "norvo/prints/selection.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/session.h"
#include "panels/PRNW.h"
#include "rules/settings.h"

#include <algorithm>

namespace norvo {

PrintDescription theprnwdesc;
bool force_bollati_anyway = false;

using State = PrintDescription::State;

static constexpr Code destination_object = id("DEST");
static constexpr Code printer_object = id("PRNR");
static constexpr Code format_object = id("DIMO");
static constexpr Code currency_object = id("VALU");
static constexpr Code buttons_object = id("butt");
// The numbers count from 1 and also give the bits in show_state: start and stop make 1 + 2 = 3,
// stop and suspend 2 + 4 = 6. An empty list disables all three.
enum Button { start_button = 1, stop_button, suspend_button };

// In the order of the window.
static constexpr int destinations[] = {destination::screen, destination::printer, destination::disk};
static constexpr DiskFormat formats[]
    = {DiskFormat::pdf, DiskFormat::saved_print, DiskFormat::text, DiskFormat::tabs};

bool printid_is_euroready(Code print)
{
    constexpr Code fixed[] = {0, id("ALLE"), id("BCSK"), id("BILV"), id("CALP"), id("GIOR"), id("JOUR"),
        id("LIAN"), id("LIBJ"), id("LIDI"), id("LILG"), id("LIPE"), id("LIPN"), id("PACR"), id("PART"),
        id("REGV"), id("RICC"), id("STLP")};
    return std::ranges::count(fixed, print) == 0;
}

void InitPrintGlobals(std::int32_t total, Code print)
{
    // The whole description is replaced, so members not named here go back to their defaults, the
    // window pointer included. A window of an earlier print must be closed before this.
    theprnwdesc = {.total = std::max(total, 1),
        .fixed_currency = !printid_is_euroready(print),
        .in_euro = get_valuta_di_conto() == rules::Currency::euro,
        .title = print ? action_name(print) : ""};
    force_bollati_anyway = false;
}

// ---- Patience

static PrintPatience* patience = nullptr;

PrintPatience::PrintPatience(IsOver is_over)
    : is_over(std::move(is_over))
    , outer(std::exchange(patience, this))
{
}

PrintPatience::~PrintPatience()
{
    patience = outer;
}

std::function<bool()> PrintPatience::from_now()
{
    // Each wait has its own start, but `ended` belongs to the patience: once one wait has run out,
    // later ones under it are over at once. The patience is looked up at each call, and without
    // one the wait has no limit.
    return [since = tick_count()] {
        return patience && (patience->ended = patience->ended || patience->is_over(since));
    };
}

// ---- The window

// By 0 it has its own title again.
static void title_button(Button button, Code text)
{
    const std::string title = text ? MGetString(text) : "";
    WMSetButtonTitle(theprnwdesc.window, buttons_object, button, text ? title.c_str() : nullptr);
}

static void show_state(Code message, std::initializer_list<Button> buttons)
{
    WMSetText(theprnwdesc.window, id("MESS"), MGetString(message));
    std::intptr_t bits = 0;
    for (const Button button : buttons)
        bits |= 1 << (button - 1);
    WMEnableButtons(theprnwdesc.window, buttons_object, bits);
}

static void show_destination()
{
    const int chosen = theprnwdesc.options;
    WMEnable(theprnwdesc.window, printer_object, chosen == destination::printer);
    WMEnable(theprnwdesc.window, format_object, chosen == destination::disk);
    // The first match wins, so a definitive print shows its own message for both disk and screen,
    // but not for the printer.
    show_state(chosen == destination::printer ? id("PRpa")
            : theprnwdesc.definitive          ? id("PRpr")
            : chosen == destination::disk     ? id("PRdi")
                                              : id("PRvi"),
        {start_button, stop_button});
}

static void offer(Code object, const std::vector<std::string>& texts, int chosen)
{
    WMSetPopup(theprnwdesc.window, object, texts);
    WMSetValue(theprnwdesc.window, object, chosen);
}

static void offer_choices()
{
    WMEnable(theprnwdesc.window, destination_object, true);
    WMEnable(theprnwdesc.window, currency_object, !theprnwdesc.fixed_currency);
    show_destination();
    WM_Focus(nullptr, theprnwdesc.window, destination_object);
}

static void fill_window()
{
    std::vector<std::string> printers;
    for (int choice = 1; choice <= printer_entries; ++choice)
        printers.push_back(std::to_string(choice) + " · " + def_desc_prntrtype(printer_entry(choice)));
    offer(printer_object, printers, theprnwdesc.printer);
    offer(format_object, common_list(id("lprf")), 1);
    offer(currency_object, common_list(id("lprv")), theprnwdesc.in_euro ? 1 : 2);
    if (theprnwdesc.in_euro)  // lire can still be had, by Ctrl+L
        WM_Hide(theprnwdesc.window, currency_object);
    offer_choices();
}

static void switch_currency()
{
    // The choice can change only before the start, because begin_running hands the currency on
    // once.
    if (theprnwdesc.fixed_currency || theprnwdesc.state != State::waiting)
        return;
    theprnwdesc.in_euro = !theprnwdesc.in_euro;
    WM_Show(theprnwdesc.window, currency_object);
    WMSetValue(theprnwdesc.window, currency_object, theprnwdesc.in_euro ? 1 : 2);
}

static void press(std::intptr_t button)
{
    // A stop is final here: a start pressed after it changes nothing. From suspended, start leads
    // back to running.
    if (theprnwdesc.state == State::stopped)
        return;
    theprnwdesc.state = button == start_button ? State::running
        : button == stop_button                ? State::stopped
                                               : State::suspended;
}

static void used(Code object, std::intptr_t choice)
{
    if (object == buttons_object)
        return press(choice);
    if (object == destination_object) {
        // Choices count from 1 and the tables from 0: choice 2 is destinations[1], the printer.
        theprnwdesc.options = destinations[choice - 1];
        show_destination();
    } else if (object == printer_object) {
        theprnwdesc.printer = static_cast<int>(choice);
    } else if (object == format_object) {
        theprnwdesc.disk_format = formats[choice - 1];
    } else if (object == currency_object) {
        theprnwdesc.in_euro = choice == 1;
    }
}

static bool forces(unsigned modifiers)
{
    constexpr unsigned both = platform::modifier::shift | platform::modifier::command;
    return (modifiers & both) == both;
}

// The window closes when the print says so, never by itself.
static std::int32_t prntw_proc(
    Window*, WMRecord*, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    if (message == WMMessage::action) {
        used(object, data);
    } else if (message == WMMessage::close_box) {
        stop_print();
    } else if (message == WMMessage::key) {
        // For a key, `data` is the address of the event; for an action it is the number of the
        // choice.
        const auto& key = *reinterpret_cast<const platform::Event*>(data);
        if (key.key == platform::Key::enter && forces(key.modifiers) && theprnwdesc.state == State::waiting) {
            force_bollati_anyway = true;
            press(start_button);
        }
        if (key.letter == U'L' && key.modifiers & platform::modifier::command)
            switch_currency();
    }
    return message == WMMessage::close_box;
}

static void prnw_wait_userevent()
{
    const State before = theprnwdesc.state;
    const auto is_over = PrintPatience::from_now();
    // Any change of state ends the loop, also one made outside the window, as when
    // abort_print_session calls stop_print.
    WProcMainLoop([&] { return theprnwdesc.state != before || is_over(); });
    if (theprnwdesc.state == before)  // somebody else waits, or the program ends
        stop_print();
}

static void tell_of_forcing()
{
    GenericAlert(MGetString(id("FRBO")), 1, id("cont"));
    if (company_is_open())
        ignore(ZRTAdd2Journal(id("FRBO"), 0, 0, 0, 0, {}), "the print counts, not its mark");
}

std::string ask_print_file(DiskFormat format, std::string title)
{
    const FileType type = format == DiskFormat::pdf ? FileType {id("PDF "), "PDF File", "pdf"}
        : format == DiskFormat::saved_print         ? FileType {printing::spool_type, "Spool File", "pmsp"}
                                                    : FileType {id("TEXT"), "Text File", "txt"};
    // A slash would be read as part of a path: 3/2024 is offered as 3-2024 with the extension
    // added.
    std::ranges::replace(title, '/', '-');
    return WPU_PutFileBox({type}, MGetString(id("PRno")),
        (title.empty() ? MGetString(id("PRsd")) : title) + "." + type.extension, PrintPatience::from_now());
}

// False: the person has stopped it. A file dialog that is cancelled leads back to the window.
static bool wait_for_start()
{
    PrintDescription& print = theprnwdesc;
    do {
        print.state = State::waiting;
        force_bollati_anyway = false;
        prnw_wait_userevent();
        if (aborted())
            return false;
        // Added to what the key has already set, so that holding both modifiers while clicking the
        // button forces too.
        force_bollati_anyway |= forces(platform::held_modifiers());
        if (force_bollati_anyway)
            tell_of_forcing();
        // Without a file the loop goes back to waiting. If patience ran out in the dialog, its
        // `ended` mark makes the next wait end as well, and the print stops instead of asking for
        // ever.
        if (print.options == destination::disk)
            print.output_file = ask_print_file(print.disk_format, print.title);
    } while (print.options == destination::disk && print.output_file.empty());
    return true;
}

static int begin_running()
{
    theprnwdesc.state = State::running;
    // Beware of the two numberings: here euro is 2, while in the window's list it is 1.
    Kt2SetDollarVar('E', theprnwdesc.in_euro ? 2 : 1);
    return theprnwdesc.options;
}

static int start_from_window()
{
    // A window that couldn't be opened counts like a stop: nothing is started and the caller gets
    // 0.
    if (!theprnwdesc.window || !wait_for_start()) {
        ClosePrintWindow();
        return 0;
    }
    // The choices are frozen now, since the session is set up from them.
    for (const Code object : {destination_object, printer_object, format_object, currency_object})
        WMEnable(theprnwdesc.window, object, false);
    title_button(stop_button, id("PNST"));
    show_state(id("PRco"), {stop_button, suspend_button});
    theprnwdesc.progress = Progress(theprnwdesc.window);
    theprnwdesc.progress.reset(theprnwdesc.total);
    return begin_running();
}

int _OpenPrintWindow(std::int32_t total, Code print, int printer, const PrintSubject& subject)
{
    InitPrintGlobals(total, print);
    PrintDescription& description = theprnwdesc;
    description.printer = printer >= 1 && printer <= printer_entries ? printer : 1;
    description.fixed_currency |= subject.amounts == Amounts::none;
    description.definitive = subject.definitive;
    description.options = destination::screen;
    if (!subject.title.empty())
        description.title = subject.title;
    // Returns before a window is made, so progress and pauses have nothing to show themselves in.
    if (const PrintRedirection* redirection = PrintRedirection::current()) {
        description.options = redirection->counts_as;
        return begin_running();
    }
    // Only the window's title gets the prefix, and not twice. The description keeps the plain
    // title, which also serves for the file name.
    const std::string title = description.title.starts_with("Stampa ")
        ? description.title
        : joined_words({"Stampa", description.title});
    description.window = open_modal({.descriptor = PRNW::window, .title = title}, prntw_proc, 0);
    if (description.window)
        fill_window();
    return start_from_window();
}

int return_to_print_window()
{
    if (!theprnwdesc.window)
        return 0;
    // Otherwise a failure on the printer, chosen after one on disk, would be told with the name of
    // the old file.
    theprnwdesc.output_file.clear();
    title_button(stop_button, 0);
    offer_choices();
    return start_from_window();
}

int print_at_once(std::int32_t total, Code print, const std::string& file, DiskFormat format)
{
    InitPrintGlobals(total, print);
    theprnwdesc.options = file.empty() ? destination::screen : destination::disk;
    theprnwdesc.output_file = file;
    theprnwdesc.disk_format = format;
    return begin_running();
}

static void dispose_window()
{
    // The progress lets go of the window before it is disposed of. The pointer is emptied before
    // the call, so code that runs during the disposal finds no window.
    theprnwdesc.progress = Progress();
    if (theprnwdesc.window)
        WMDisposeWindow(nullptr, std::exchange(theprnwdesc.window, nullptr));
}

void hand_over_to_viewer(WMRecord* viewer)
{
    dispose_window();
    theprnwdesc.viewer = viewer;
    // The bar starts again in the viewer, on the same total. From here the print can't be
    // suspended, as PWListen2User pauses only with a print window.
    theprnwdesc.progress = Progress(viewer);
    theprnwdesc.progress.reset(theprnwdesc.total);
}

void ClosePrintWindow()
{
    dispose_window();
    // The viewer isn't disposed of here; the description just forgets it, so that is_watched
    // becomes false.
    update_video_window(std::exchange(theprnwdesc.viewer, nullptr));
}

// ---- While it runs

void stop_print()
{
    theprnwdesc.state = State::stopped;
}

bool aborted()
{
    return theprnwdesc.state == State::stopped;
}

// Without a window of its own in front, keys would reach the one that began the print.
static bool is_watched()
{
    return theprnwdesc.window || theprnwdesc.viewer;
}

int PWListen2User()
{
    // Checked first, so that a print that has failed while suspended goes on to its end instead of
    // waiting for a button.
    if (!PMGetPrintError(false).ok())
        stop_print();
    if (theprnwdesc.state == State::suspended && theprnwdesc.window) {
        title_button(start_button, id("PRri"));
        show_state(id("PRso"), {start_button, stop_button});
        prnw_wait_userevent();
        show_state(id("PRco"), {stop_button, suspend_button});
    }
    // Events handled here may stop the print, so the state is read only afterwards.
    if (is_watched())
        theprnwdesc.progress.attend();
    return aborted() ? -1 : 0;
}

void AdjustPrintWindow(std::int32_t position)
{
    if (is_watched())
        theprnwdesc.progress.advance(position);
}

void Adj2EndPrintWindow(std::int32_t position)
{
    if (theprnwdesc.window && theprnwdesc.options != destination::screen)
        theprnwdesc.progress.run_to_end(position);
}

void show_sending(int page, int pages)
{
    if (!theprnwdesc.window)
        return;
    // Pages must be counted from 1, as the first one changes the scale: with 8 pages the bar runs
    // to 8 instead of to the total. The buttons are off from then on.
    if (page == 1) {
        show_state(id("PRco"), {});
        theprnwdesc.progress.reset(pages);
    }
    theprnwdesc.progress.advance(page);
}

void ResetPrintWindow(std::int32_t total)
{
    // Kept as well as shown, because hand_over_to_viewer and a return to the window start the bar
    // again from it.
    theprnwdesc.total = std::max(total, 1);
    theprnwdesc.progress.reset(total);
}

}
