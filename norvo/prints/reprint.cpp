/*
 * Takes the recorded pages of a finished spool to a printer or into a PDF. Both ways ask the
 * person first, then set up sheets and run the same copying loop, which goes on only while each
 * step succeeds. The answer is empty alike for a refusal, a cancelled copy and a failure.
 */
#include "norvo/prints/reprint.h"

#include "norvo/prints/print_dialogs.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/printers.h"
#include "norvo/session/session.h"
#include "norvo/session/waiting.h"

namespace norvo {

using printing::Spool;

static Result copy_pages(Spool& spool, platform::Sheets& sheets, Waits waits, const PaperOrder& order = {})
{
    Open_Please_Wait(MGetString(id("PRco")), spool.pages(), waits);
    Result result;
    for (int page = 1; page <= spool.pages() && result.ok(); ++page) {
        Spool::ReadPage read;
        result = Get_Please_Wait_Status() ? Result(printing::cancelled) : spool.read_page(page, read);
        // A first_page of 0 lets all pages through. Otherwise the range is compared with the
        // number recorded in the page, which need not be its place in the spool.
        if (result.ok()
            && (!order.first_page || (read.number >= order.first_page && read.number <= order.last_page)))
            result = sheets.add(read.marks);
        Adjust_Please_Wait(page);
    }
    if (result.ok())
        result = sheets.finish();
    Close_Please_Wait();
    return result;
}

// Its own, unless it was made larger to be scaled down to the one that is set.
static Size paper_for(const Spool& spool, Medium medium)
{
    const Size own = spool.paper();
    const Size set = page_style(medium, own.width > own.height).paper;
    // Own paper of 1190 by 1684 against a set one of 595 by 842: 1190 * 842 / 1684 = 595, so the
    // shape is the same and the set one is taken.
    const bool same_shape = std::abs(own.width * set.height / own.height - set.width) <= 2;
    return same_shape && own.width > set.width ? set : own;
}

static bool succeeded(Result result, std::string_view failure)
{
    // A cancelled copy answers false too, but without a message.
    if (!result.ok() && result != printing::cancelled)
        tell_printer_failure(result, failure);
    return result.ok();
}

std::string print_from_wndprnt(Spool& spool)
{
    const auto order = ask_for_paper(paper_for(spool, Medium::paper), spool.title());
    if (!order)
        return {};
    std::unique_ptr<platform::Sheets> sheets;
    const Result found = platform::printer_sheets(order->job, sheets);
    const Result sent = found.ok() ? copy_pages(spool, *sheets, Waits::to_the_end, *order) : found;
    return succeeded(sent, MGetString(id("PRfa"))) ? order->job.printer : "";
}

std::string save_as_pdf(Spool& spool)
{
    const std::string path = ask_print_file(DiskFormat::pdf, spool.title());
    if (path.empty())
        return {};
    const auto sheets = platform::pdf_sheets(paper_for(spool, Medium::pdf), spool.title(), path);
    const Result saved = copy_pages(spool, *sheets, Waits::can_be_stopped);
    return succeeded(saved, MGetString(id("PRff"), {path})) ? path.substr(path.rfind('/') + 1) : "";
}

}
