#include "norvo/warehouse/stock_verification_print.h"

#include "layouts/LIVG.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/TBMA.h"

namespace norvo {

using namespace layouts::LIVG;
using enum rules::StockYear;

// What the archive's journal says of a run.
namespace journal_mark {
constexpr std::int32_t begins = 0x10000000;
constexpr std::int32_t ends = 0x20000000;
constexpr std::int32_t corrects = 0x08000000;
}

static std::string outcome_in_words(std::int32_t differing, std::int32_t corrected)
{
    if (differing == 0)
        return "Nessuna differenza: le giacenze corrispondono ai movimenti.";
    return "Articoli con differenze: " + std::to_string(differing)
        + ". Corretti: " + std::to_string(corrected) + ".";
}

// Answers how many articles differ, or why the run ended early, which has been told.
static Result print_differences(std::int32_t steps, StockVerification verification,
    const std::function<Result(const StockVerification&)>& verify)
{
    Report report(layout, {.steps = steps, .action = VERG::Options::code});
    if (!report)
        return database::code::cancelled;
    report.set_selection(
        verification.corrects ? "Con correzione delle schede" : "Senza correzione delle schede");
    std::int32_t corrected = 0;
    auto line = report.band(ROVG);
    verification.goes_on = [&] { return report.step(); };
    verification.differs = [&](const StockDifference& difference, Result written) {
        line.fill(difference.article).set(warehouse, difference.warehouse);
        line.set(kept, giacenza(difference.kept(current))).set(found, giacenza(difference.found(current)));
        line.set(kept_before, giacenza(difference.kept(previous)))
            .set(found_before, giacenza(difference.found(previous)));
        line.set(stock_differs, line[kept] == line[found] ? "" : "<DIFFGIAC>");
        line.set(what_differs, difference.in_deposits() ? MGetString(id("WGTE")) : "Valori o date diversi");
        report.print(line);
        const std::string lost = "L'articolo " + difference.article[DBMG::MGCD] + " non è stato corretto.";
        corrected += verification.corrects && tell_failure(written, lost).ok();
    };
    const Result differing = verify(verification);
    report.band(FOVG).set(outcome, outcome_in_words(differing.code, corrected));
    if (differing.ok())
        report.print(FOVG);
    else if (!report.stopped())
        report.fail(differing);
    report.finish();
    return differing;
}

static Result elab_verif_giacenze(const VERG::Options& wanted)
{
    const std::int32_t steps = get_num_in_file(DBMV::code)
        + (get_num_in_file(DBRM::code) + get_num_in_file(DBMG::code)) * get_num_in_file(TBMA::code);
    const std::int32_t how = wanted.corrects ? journal_mark::corrects : 0;
    ignore(ZRTAdd2Journal(VERG::Options::code, journal_mark::begins | how, -1, 0, 0, {}),
        "the run goes on without it");
    const Result differing = print_differences(steps, {.corrects = wanted.corrects}, verifica_giacenze);
    ignore(ZRTAdd2Journal(VERG::Options::code, journal_mark::ends | how, -1, std::max(differing.code, 0),
               std::min(differing.code, 0), {}),
        "the run is over");
    return differing.ok() ? 0 : database::code::cancelled;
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
