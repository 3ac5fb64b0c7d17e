// Long prints: into a PDF, and until their first page is seen.
#include "kt4/base/text.h"
#include "kt4/printing/destinations.h"
#include "kt4/windows/window.h"
#include "norvo/cards/conversions.h"
#include "norvo/prints/print_session.h"
#include "norvo/prints/report.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "records/TBAI.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/bench/plain_qt.h"
#include "tests/drive/session.h"
#include "tests/files/scratch.h"

namespace bench {

using namespace norvo;

// Rows until the print has so many pages. `row_done` hears of each.
static void print_rates(
    int pages, PrintOrder order, const std::function<void()>& row_done = [] {})
{
    // Only an estimate for order.steps; the loop below goes by the report's own page number.
    constexpr int rows_of_a_page = 30;
    order.steps = pages * rows_of_a_page;
    PlainReport report(TBAI::code, order);
    Record<TBAI::Stored> rate;
    rate.set(TBAI::AIDE, "Non soggetto artt. 7-7-septies")
        .set(TBAI::AIrn, "Operazione non soggetta, DPR 633/72");
    // Ends at the wanted page number or as soon as step() refuses, whichever comes first.
    for (int row = 0; report.page_number() < pages && report.step(); ++row) {
        // Codes start again after 10,000 rows and amounts after 2200: row 2200 gets the amount of
        // row 0.
        rate.set(TBAI::AICD, std::to_string(row % 10000)).set(TBAI::AIal, rules::Dec(1 + row % 2200, 2));
        report.print(TBAI::code, rate);
        row_done();
    }
    if (!report.finish())
        throw drive::StepFailed {"the print has failed"};
}

static std::vector<std::vector<plain::Text>> texts_of(int pages)
{
    std::vector<std::vector<plain::Text>> all;
    // Has to live while print_rates runs. Each page handed over becomes one more vector in `all`,
    // so the pages keep their order.
    const PrintRedirection redirection([&] {
        return printing::page_destination([&](platform::Page&& page) -> Result {
            auto& texts = all.emplace_back();
            // drawText takes y as the baseline, hence the bottom of the box and not its top.
            for (const platform::PageText& text : page.texts)
                texts.push_back({text.box.left, text.box.bottom, to_utf8(text.text)});
            return 0;
        });
    });
    print_rates(pages, {});
    return all;
}

static double until_first_page(int pages)
{
    const auto start = std::chrono::steady_clock::now();
    double taken = 0;
    print_rates(pages, {.to_viewer = true}, [&] {
        // `taken` is also the flag: while it is 0 each row looks for a viewer, afterwards the rows
        // return at once. The print still runs to its end, but that is no longer counted. If no
        // viewer turns up the result stays 0.
        if (taken > 0 || !newest_viewed_print())
            return;
        // The clock is read after the pending updates are flushed, so that painting the page is
        // included.
        MDFlushMessages(flush_kind::updates);
        taken = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    });
    close_viewers();
    return taken;
}

void measure_prints(Table& table)
{
    const Toolkit toolkit;
    SRResFile resources;
    need(SROpenResFile(resources, resource_file("norvo.res"), store_flag::read), "the resource file");
    need(LoadProgDict(), "the dictionary");
    forms::install_resources(&resources);
    install_conversions();

    const Scratch scratch;
    // Gathered once and outside the timing, so that the plain side has only the writing to do.
    const auto texts = texts_of(300);
    table.compare(
        "300 pages into a PDF", [&] { print_rates(300, {.pdf = scratch / "ours.pdf"}); },
        "QPdfWriter, drawText", [&] { plain::write_pdf(scratch / "plain.pdf", texts); }, 1.2);

    Figures of_long;
    Figures of_short;
    // The result is dropped; otherwise the first long figure would bear that cost.
    until_first_page(3);  // fonts are made once
    // Long and short prints take turns, so a machine that slows down midway touches both sets of
    // figures.
    for (std::size_t i = 0; i < of_long.size(); ++i) {
        of_long[i] = until_first_page(3000);
        of_short[i] = until_first_page(3);
    }
    table.line("first of 3000 pages in the viewer", of_long, "first of 3", of_short, 1.5);

    // `resources` is a local, so the pointer handed over above has to be withdrawn before it goes.
    forms::install_resources(nullptr);
}

}
