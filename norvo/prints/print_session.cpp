/*
 * Carries one print from its opening to its end. open_print_session claims the single place, a
 * layout is loaded, start_printing ties the session to a destination, and local_pmdestroy either
 * closes or abandons it; close_print_session then frees the place. What the person chose is read
 * from theprnwdesc, and stopping goes through its state, so a failure here is also seen by whoever
 * asks aborted().
 */
#include "norvo/prints/print_session.h"

#include "common/errors.h"
#include "database/client.h"
#include "kt4/platform/desktop.h"
#include "kt4/printing/characters.h"
#include "kt4/printing/destinations.h"
#include "kt4/printing/spool.h"
#include "norvo/prints/band.h"
#include "norvo/prints/bar_codes.h"
#include "norvo/prints/own_layouts.h"
#include "norvo/prints/page_styles.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/printers.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/company_records.h"

#include <optional>

namespace norvo {

using namespace printing;

static Code print_status = 0;
static std::optional<RunningWork> running;
static const PrintRedirection* redirection = nullptr;

Result open_print_session(Code code)
{
    if (running) {
        formalert(refusal::job_running);
        return -1;
    }
    print_status = code;
    running.emplace(stop_print);
    ZRTDeclareClientState(static_cast<std::int32_t>(code));
    return 0;
}

void close_print_session()
{
    xxclose_plindex();
    print_status = 0;
    running.reset();
    ZRTDeclareClientState(0);
}

bool abort_print_session(Code code)
{
    if (!running || code != print_status)
        return false;
    // This only marks the print as stopped. The place stays taken until the print has noticed and
    // close_print_session is called.
    stop_print();
    return true;
}

Result load_layout(Code id, PageLayout& layout, Code model)
{
    const Result loaded = PMLoadPageLayout(veltosrb, id, layout);
    if (!loaded.ok() && model != 0)
        ignore(PMLoadPageLayout(veltosrb, model, layout), "without it the firm's own stands alone");
    // The order matters: the firm's own layout is tried even when the program's was loaded. A
    // model alone isn't enough, so without either of them the first failure is told and returned.
    if (take_own_layout(id, layout, loaded.ok()) || loaded.ok())
        return 0;
    GenericAlert(MGetString(::id("PRnl"), {code_text(id)}), 1, ::id("cont"));
    return loaded;
}

// ---- Destinations

static std::unique_ptr<Destination> disk_destination(Size paper)
{
    const std::string& path = theprnwdesc.output_file;
    switch (theprnwdesc.disk_format) {
    case DiskFormat::saved_print:
        return spool_destination(path);
    case DiskFormat::text:
        return text_destination(path);
    case DiskFormat::tabs:
        return export_destination(path);
    default:
        return pdf_destination(path, paper);
    }
}

static Result local_PMOPSession(PrintSession& session, int options, const PageLayout& layout, int form_length)
{
    constexpr int wide_paper = 132;
    const PrinterEntry entry = printer_entry(theprnwdesc.printer);
    // The caller's length goes before the printer's own: 72 is taken as it is, while 0 falls back
    // to the entry. If that gives nothing above 0, the session keeps the lines it had.
    if (const int lines = form_length ? form_length : decode_hmon(entry.form_length); lines > 0)
        session.lines_per_page = lines;
    if (entry.is_wide)
        session.characters_per_line = wide_paper;
    const bool is_pdf = options == destination::disk && theprnwdesc.disk_format == DiskFormat::pdf;
    const Size paper
        = set_page(session, page_style(is_pdf ? Medium::pdf : Medium::paper, layout.landscape()), layout);

    std::unique_ptr<Destination> chosen;
    Result found;
    // A redirection goes before the person's choice. Destinations that are simply made leave
    // `found` as it began; the viewer and the printer can fail and say so through it.
    if (redirection)
        chosen = redirection->make();
    else if (options == destination::disk)
        chosen = disk_destination(paper);
    else if (options == destination::screen)
        found = viewer_destination(chosen);
    else
        found = printer_destination(entry, paper, session, chosen);
    return found.ok() ? PMOpenPrintSession(session, std::move(chosen)) : found;
}

static void tell_print_failure(Result why)
{
    const std::string& file = theprnwdesc.output_file;
    if (why != cancelled)
        tell_printer_failure(why, file.empty() ? MGetString(id("PRfa")) : MGetString(id("PRff"), {file}));
}

Result start_printing(int options, int form_length, PageLayout& layout, PrintSession& session)
{
    // Filled in before PMInitPrintSession, which is given the title.
    if (theprnwdesc.title.empty())
        theprnwdesc.title = layout.name.empty() ? MGetString(id("PRti")) : layout.name;
    PMSetDrawProc(BarCodeProc);
    PMInitPrintSession(session, theprnwdesc.title);
    Result result = local_PMOPSession(session, options, layout, form_length);
    if (result.ok())
        result = PMUseLayout(session, layout);
    if (!result.ok()) {
        abandon_print_session(session);
        // Leaves the print marked as stopped, so that later calls of aborted() agree with the
        // result.
        stop_print();
        tell_print_failure(result);
    }
    return result;
}

Result local_pmloadinit(Code id, int options, int form_length, PageLayout& layout, PrintSession& session)
{
    const Result loaded = load_layout(id, layout);
    return loaded.ok() ? start_printing(options, form_length, layout, session) : loaded;
}

bool local_pmdestroy(PrintSession& session)
{
    // A page still open means that the print broke off, so it is abandoned even if nobody stopped
    // it.
    const bool ended = !aborted() && !session.page_open;
    if (ended)
        ignore(PMClosePrintSession(session), "it is the print error now");
    else
        abandon_print_session(session);
    // Read after closing, so that an error raised by the closing itself is included. A print that
    // was stopped without an error returns false and tells nothing.
    const Result failure = PMGetPrintError(true);
    if (ended && failure.ok())
        return true;
    stop_print();
    if (!failure.ok())
        tell_print_failure(failure);
    return false;
}

Result safePMKmPrint(PrintSession& session, Code module, int options)
{
    // Listening before each module is what lets a stop or a pause take effect in the middle of a
    // print.
    return PWListen2User() != 0 ? Result(print_stopped) : PMKmPrint(session, module, options);
}

void get_az_stuff(const Kt2Image& image)
{
    fill_band(image, TBUT::code, company_record().bytes());
}

PrintRedirection::PrintRedirection(std::function<std::unique_ptr<Destination>()> make)
    : make(std::move(make))
    , counts_as(destination::screen)
{
    // Looked at twice in a print: _OpenPrintWindow skips its window for it, and local_PMOPSession
    // calls its `make`. The object must live through both.
    redirection = this;
}

PrintRedirection::~PrintRedirection()
{
    redirection = nullptr;
}

const PrintRedirection* PrintRedirection::current()
{
    return redirection;
}

}
