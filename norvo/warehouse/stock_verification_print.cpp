/*
 * Runs the stock verification for a person and prints a line for each article that differs. The
 * full run works in two passes: the first prints and changes nothing; then, if correcting was
 * wanted and something differs, a question is put and a second verification corrects. That second
 * pass looks at everything anew, so it may meet other articles than the page shows. The run for a
 * single article corrects and prints in one pass instead. Both reach the verification through
 * callbacks for progress and differences.
 */
#include "norvo/warehouse/stock_verification_print.h"

#include "layouts/LIVG.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/TBMA.h"

#include <algorithm>

namespace norvo {

using namespace layouts::LIVG;
using enum rules::StockYear;

// What the archive's journal says of a run.
namespace journal_mark {
// Bits to be joined: a correcting run begins with 0x10000000 | 0x08000000 = 0x18000000.
constexpr std::int32_t begins = 0x10000000;
constexpr std::int32_t ends = 0x20000000;
constexpr std::int32_t corrects = 0x08000000;
}

static std::string outcome_in_words(std::int32_t differing)
{
    return differing == 0 ? "Nessuna differenza: le giacenze corrispondono ai movimenti."
                          : "Articoli con differenze: " + std::to_string(differing) + ".";
}

static bool is_corrected(const StockDifference& difference, const Result& written)
{
    return tell_failure(written, "L'articolo " + difference.article[DBMG::MGCD] + " non è stato corretto.")
        .ok();
}

// Answers how many articles differ, or why the run ended early, which has been told.
static Result print_differences(std::int32_t steps, StockVerification verification,
    const std::function<Result(const StockVerification&)>& verify)
{
    Report report(layout, {.steps = steps, .action = VERG::Options::code});
    if (!report)
        return database::code::cancelled;
    std::int32_t corrected = 0;
    auto line = report.band(ROVG);
    verification.goes_on = [&] { return report.step(); };
    verification.differs = [&](const StockDifference& difference, Result written) {
        line.fill(difference.article).set(warehouse, difference.warehouse);
        line.set(kept, giacenza(difference.kept(current))).set(found, giacenza(difference.found(current)));
        line.set(kept_before, giacenza(difference.kept(previous)))
            .set(found_before, giacenza(difference.found(previous)));
        // Compares the two cells just filled, so the mark speaks of this year's stock alone: a
        // difference that lies only in last year's figures prints without it.
        line.set(stock_differs, line[kept] == line[found] ? "" : "<DIFFGIAC>");
        line.set(what_differs, difference.in_deposits() ? MGetString(id("WGTE")) : "Valori o date diversi");
        report.print(line);
        // `corrects` is tested first because is_corrected also tells the person of a failure,
        // which has no place in a run that wrote nothing.
        corrected += verification.corrects && is_corrected(difference, written);
    };
    const Result differing = verify(verification);
    std::string end = outcome_in_words(differing.code);
    if (verification.corrects && differing.code > 0)
        end += " Corretti: " + std::to_string(corrected) + ".";
    report.band(FOVG).set(outcome, end);
    // The closing band is for runs that reached their end. One that the person stopped gets
    // neither the band nor a failure message.
    if (differing.ok())
        report.print(FOVG);
    else if (!report.stopped())
        report.fail(differing);
    report.finish();
    return differing;
}

// Stock that had come without its movements differs as an error does: who has read the page knows.
static Result correct_what_was_printed(std::int32_t steps, std::int32_t differing)
{
    const std::string question = outcome_in_words(differing)
        + " Vuoi dare alle schede le giacenze ricalcolate? Quelle arrivate senza movimenti si perdono.";
    if (!work_is_agreed_under_print(question, "&Correggi"))
        return 0;
    std::int32_t corrected = 0;
    StockVerification verification {.corrects = true};
    verification.differs = [&](const StockDifference& difference, const Result& written) {
        corrected += is_corrected(difference, written);
    };
    Result verified;
    {
        PleaseWait wait("Correzione delle giacenze", steps);
        // Answers true whatever the step does, so a correction once begun is not cut short from
        // the window.
        verification.goes_on = [&] { return wait.step(), true; };
        verified = tell_failure(verifica_giacenze(verification), "La correzione non è finita.");
    }
    say_outcome("Articoli corretti: " + std::to_string(corrected) + ".");
    return verified;
}

static Result elab_verif_giacenze(const VERG::Options& wanted)
{
    // One step for each call of goes_on: movements are read once, rows and articles again in each
    // warehouse. With 100 movements, 400 rows, 50 articles and 2 warehouses that makes 100 + 450 *
    // 2 = 1000.
    const std::int32_t steps = get_num_in_file(DBMV::code)
        + (get_num_in_file(DBRM::code) + get_num_in_file(DBMG::code)) * get_num_in_file(TBMA::code);
    const std::int32_t how = wanted.corrects ? journal_mark::corrects : 0;
    ignore(ZRTAdd2Journal(VERG::Options::code, journal_mark::begins | how, -1, 0, 0, {}),
        "the run goes on without it");
    const Result differing = print_differences(steps, {}, verifica_giacenze);
    const Result corrected
        = wanted.corrects && differing.code > 0 ? correct_what_was_printed(steps, differing.code) : Result(0);
    // Count and failure are written apart: 3 differing articles and a correction that ended with
    // -5 give 3 and -5. When the first pass itself fails with -4, they are 0 and -4.
    ignore(ZRTAdd2Journal(VERG::Options::code, journal_mark::ends | how, -1, std::max(differing.code, 0),
               std::min({differing.code, corrected.code, 0}), {}),
        "the run is over");
    return differing.ok() && corrected.ok() ? 0 : database::code::cancelled;
}

Result StockVerificationPanel::run(const Options& wanted)
{
    return elab_verif_giacenze(wanted);
}

void verif_giacenza_singolo(std::string_view article)
{
    const auto verify = [article](const StockVerification& verification) {
        return verify_stock_of(article, warehouse_code(zrt_udp.warehouse), verification);
    };
    ignore(print_differences(1, {.corrects = true}, verify), "it has been told");
}

}
