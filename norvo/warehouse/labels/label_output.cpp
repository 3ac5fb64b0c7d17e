/*
 * Carries a run of labels to its destination behind one interface: a page report that fills
 * sheets, or a label printer at its port. The functions at the end build an output and hand it
 * over only if it opened. The caller then steps the progress, passes one job per article until an
 * answer is false, and calls finish with the result of its walk. On sheets, the place of the next
 * label is the session's column together with the remembered top of the current row. At the
 * printer, a progress job runs beside the device, which is let go before the closing message.
 */
#include "norvo/warehouse/labels/label_output.h"

#include "database/records.h"
#include "kt4/printing/session.h"
#include "layouts/ETI5.h"
#include "layouts/ETIC.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "records/TBCT.h"
#include "rules/money.h"

namespace norvo {

namespace {

namespace sheet = layouts::ETIC;

// They run across the sheet, so that a begun one can be used up. The session knows a single column: what
// doesn't fit under it begins a page.
class SheetLabels final : public LabelOutput {
public:
    SheetLabels(int steps, int first)
        : report(sheet::layout,
            {.steps = steps,
                .action = sheet::Stored::code,
                .layout = settings.columns > most_wide_columns ? layouts::ETI5::Stored::code : 0})
    {
        if (settings.columns == narrow_label_columns)
            report.set_columns(most_columns, narrow_width);
        else
            report.set_columns(std::min(settings.columns, most_columns));
        // The column count moves from the session into across, and the session is left with one.
        // From here print_beside does the moving from column to column.
        across = std::exchange(report.session().columns, 1);
        if (report)
            begin_at(std::max(1, first) - 1);
    }

    bool is_open() const { return static_cast<bool>(report); }
    bool step() override { return report.step(); }

    // The band is filled once per job and printed as often as there are copies, so the look-ups
    // below aren't repeated for each copy. A stopped report ends the copies early.
    bool stampa_n_etichette(const LabelJob& job) override
    {
        auto label = report.band(set_formato());
        label.fill(job.article);
        if (job.movement)
            label.fill(*job.movement);
        label.set(sheet::price_with_vat, rules::readable_price(job.article[DBMG::price_with_vat]));
        label.set(sheet::label_code, settings.scegli_codice(job.article));
        label.set(sheet::per_unit, unit_of_price(job.article));
        label.set(sheet::department, find_record(TBCT::by_code(job.article[DBMG::category]))[TBCT::CTRP]);
        for (int copy = 0; copy < job.copies && !report.stopped(); ++copy)
            print_beside(label);
        return !report.stopped();
    }

    void finish(Result walked) override
    {
        report.fail(walked);
        report.finish();
    }

private:
    static constexpr int most_wide_columns = 3;
    static constexpr int most_columns = 5;
    static constexpr int narrow_width = 109;

    // Measures a band by placing it at position 0 of the page. A band that the layout lacks has
    // height 0 and so takes no room in the sum of begin_at.
    int height_of(BandName<sheet::Stored> band)
    {
        const printing::PrintSession& session = report.session();
        const printing::Module* const module = pm_find_id(*session.layout, band.id);
        return module
            ? printing::place_band(*module, session.page, 0, printing::print_option::at_position).height()
            : 0;
    }

    // Skips the places already used on a begun sheet. With three across and a first place of 8,
    // passed is 7: two whole rows are skipped and printing begins in column 2. Within the first
    // row no position is set, and row_top stays empty as at the head of any page.
    void begin_at(int passed)
    {
        printing::PrintSession& session = report.session();
        const int rows = passed / across;
        session.column = 1 + passed % across;
        if (rows > 0)
            row_top = session.position = PMProvvDrelLeftRoom(session).top
                + rows * (height_of(set_formato()) + height_of(sheet::SEPA));
    }

    void print_beside(const Band<sheet::Stored>& label)
    {
        printing::PrintSession& session = report.session();
        // Further labels of a row go back up to where its first one began, since printing has
        // moved the position below that one.
        if (session.column > 1) {
            session.position = row_top;
        } else {
            // The separator goes between rows, so not before the first label, and not where it no
            // longer fits.
            if (report.has_printed() && report.fits(sheet::SEPA))
                report.print(sheet::SEPA);
            row_top = session.position;
        }
        // If this label went onto a new page, the remembered top belongs to the old one. Without
        // the reset the rest of the row would be placed at that old height.
        const int page = session.page_number;
        report.print(label);
        if (session.page_number != page)
            row_top.reset();
        // With three across the column goes 1, 2, 3 and back to 1.
        session.column = session.column % across + 1;
    }

    // A format of none prints the medium band.
    BandName<sheet::Stored> set_formato() const
    {
        return settings.format == LabelFormat::small ? sheet::RETP
            : settings.format == LabelFormat::large  ? sheet::RETG
                                                     : sheet::RETM;
    }

    // Must stay declared before report, whose initialiser reads the columns from it to choose the
    // layout.
    const LabelSettings settings = label_settings();
    Report<sheet::Stored> report;
    int across = 1;
    std::optional<int> row_top;  // none at the head of a page
};

class PrinterLabels final : public LabelOutput {
public:
    PrinterLabels(LabelPrinterSetup setup, int steps)
        : work(sheet::Stored::code, "Norvo manda le etichette alla loro stampante.", steps)
        , printer(std::in_place, std::move(setup))
    {
    }

    // The port is tried only once the progress job has begun.
    bool open() { return work && printer->open(); }
    bool step() override { return work.step(); }

    // has_failed keeps the outcome of the last job alone, so the caller has to stop at the first
    // false. The copies of a failed job are added too, but finish then returns before it shows the
    // sum.
    bool stampa_n_etichette(const LabelJob& job) override
    {
        has_failed = !printer->print(job);
        sent += job.copies;
        return !has_failed;
    }

    // A failed job was already told by the printer itself, so it ends here without a second
    // message.
    void finish(Result walked) override
    {
        if (!tell_failure(walked, "Non tutte le etichette sono state stampate.").ok() || has_failed)
            return;
        printer.reset();  // it waits for the device, here and not once the person has gone on
        work.finish("Etichette mandate alla stampante: " + std::to_string(sent) + ".");
    }

private:
    Job work;
    std::optional<LabelPrinter> printer;
    int sent = 0;
    bool has_failed = false;
};

}

std::unique_ptr<LabelOutput> labels_on_sheets(int steps, int first)
{
    auto output = std::make_unique<SheetLabels>(steps, first);
    return output->is_open() ? std::move(output) : nullptr;
}

std::unique_ptr<LabelOutput> labels_on_printer(LabelPrinterSetup setup, int steps)
{
    auto output = std::make_unique<PrinterLabels>(std::move(setup), steps);
    return output->open() ? std::move(output) : nullptr;
}

// A label printer has no begun sheet, so first matters for pages alone.
std::unique_ptr<LabelOutput> open_label_output(int steps, int first)
{
    if (label_printer_kind() == LabelPrinterKind::pages)
        return labels_on_sheets(steps, first);
    const std::optional<LabelPrinterSetup> setup = configured_label_printer();
    return setup ? labels_on_printer(*setup, steps) : nullptr;
}

}
