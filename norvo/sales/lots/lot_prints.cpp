/*
 * Prints lots as a list, as the lots of one article, as the history of one lot and as the outcome
 * of a verification. Each print opens a Report, gives up at once if there is none, fills bands
 * while it walks the records and closes with finish. The list can feed a text file in the same
 * pass. The verification does no sums here: the functions of lot_verification call back for each
 * difference, and the callbacks print it and keep the counts for the closing lines.
 */
#include "norvo/sales/lots/lot_prints.h"

#include "common/quotes.h"
#include "database/records.h"
#include "layouts/LILO.h"
#include "layouts/SCLO.h"
#include "layouts/VERL.h"
#include "norvo/cards/common_lists.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/lots/lot_files.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/lots.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "rules/evasion.h"

namespace norvo {

static auto article_of(RecordView<DBLO::Stored> lot)
{
    return find_record(DBMG::by_code(lot[DBLO::article]));
}

// ---- Lists

// True when the list is whole.
static bool lista_lotti(const LILO::Options& wanted, LotsFile& file)
{
    namespace page = layouts::LILO;
    // The steps are all the lots in the archive, though a list by article may end long before it
    // has walked them.
    Report report(page::layout, {.steps = get_num_in_file(DBLO::code)});
    if (!report)
        return false;
    report.set_selection(Selection()
                             .add(MGetString(wanted.all_lots ? text_id::LOtu : text_id::LOgi))
                             .add(range_in_words("Articoli", wanted.articles)));
    const bool by_article = wanted.order == LILO::Order::article;
    // By article the scan can begin at the first one wanted. By number the articles come mixed, so
    // it begins at the start.
    auto lots = scan_from(by_article ? DBLO::by_article(wanted.articles.from) : DBLO::by_number());
    for (const auto& lot : report.walk(lots)) {
        // In article order the first lot beyond the range ends the walk. With a range from A10 to
        // A20, a lot of A21 stops the list by article, but is merely passed over by the test below
        // when the order is by number.
        if (by_article && wanted.articles.ends_before(lot[DBLO::article]))
            break;
        if (!wanted.articles.holds(lot[DBLO::article]) || (!wanted.all_lots && lot.blank(DBLO::on_hand)))
            continue;
        report.print(report.band(page::ROLT).fill(article_of(lot)).fill(lot));
        // Added right after its line is printed, so the file has the same lots in the same order
        // as the paper.
        if (wanted.writes_file)
            report.fail(file.add(lot));
    }
    return report.finish();
}

Result LotListPanel::run(const Options& wanted)
{
    LotsFile file;
    // The list runs in any case, as it stands first in the condition. The file is written only
    // after a whole list, so a stopped one leaves no partial file.
    if (lista_lotti(wanted, file) && wanted.writes_file)
        file.write();
    return 0;
}

void lista_lotti_from_form(std::string_view code)
{
    using namespace layouts::LILO;
    Report report(layout, {.layout = id("LILF"), .to_viewer = true});
    if (!report)
        return;
    const auto article = find_record(DBMG::by_code(code));
    report.set_selection(Selection().add(code).add(article[DBMG::description]));
    // Made before the walk because it gathers the three quantities of each line as it is printed.
    auto total = report.band(FOLT);
    auto lots = scan(DBLO::by_production(code));
    for (const auto& lot : report.walk(lots)) {
        const auto line = report.band(ROLT).fill(article).fill(lot);
        report.print(line);
        total.add_up(line, LOCA, LOSC, LOGI);
    }
    // An article without lots gets no line of totals.
    if (report.has_printed())
        report.print(total);
    report.finish();
}

// ---- The history of one

static std::string document_of(RecordView<DBML::Stored> head, RecordView<DBRT::Stored> row)
{
    // What stays on hand has no document, so that is settled first, with the deposit if the stock
    // movement is found. Otherwise the delivery note goes before the invoice, even when the head
    // has both.
    const auto moved = find_record(DBMV::by_number(row[DBRT::movement]));
    if (stays_on_hand(row))
        return "Resta in giacenza" + (moved ? ", dep. " + moved[DBMV::to_deposit] : "");
    // Without a number there is no text at all, and without a date just the number: note 12 with
    // no date gives "DdT 12".
    const auto named = [](std::string kind, const std::string& number, DayNumber day) {
        return number.empty() ? "" : kind + number + (day ? " del " + day_in_words(day) : "");
    };
    if (!head.blank(DBML::note_number))
        return named("DdT ", head[DBML::note_number], head[DBML::note_date]);
    return named(sale_in_brief(moved, "Fattura "), head[DBML::invoice_number], head[DBML::invoice_date]);
}

void loscheda_from_form(std::int32_t number)
{
    using namespace layouts::SCLO;
    Report report(layout, {.to_viewer = true});
    if (!report)
        return;
    const auto lot = find_record(DBLO::by_number(number));
    report.set_selection(
        Selection()
            .add("Lotto " + lot[DBLO::lot])
            .add(lot[DBLO::article])
            .add(article_of(lot)[DBMG::description])
            .add("prodotto il " + day_in_words(lot[DBLO::produced]), !lot.blank(DBLO::produced))
            .add("scade il " + day_in_words(lot[DBLO::expires]), !lot.blank(DBLO::expires)));
    // Both bands live through the whole walk: the line is filled anew for each row, the total
    // keeps adding.
    auto line = report.band(RSLC);
    auto total = report.band(FSCL);
    report.fail(each_row_of_lot(number, [&](RecordView<DBML::Stored> head, RecordView<DBRT::Stored> row) {
        // A row fills either loaded or unloaded. Without the clearing, the quantity of an earlier
        // row would stay in the other column and be added again.
        line.clear();
        line.set(movement, head[DBML::number]).set(date, head[DBML::date]);
        line.set(document, document_of(head, row));
        line.set(party,
            joined_words({head[DBML::party], find_record(DBCF::by_code(head[DBML::party]))[DBCF::CFDE]}));
        line.set(head[DBML::kind] == DBML::load ? loaded : unloaded, row[DBRT::quantity]);
        // The line is added up before the balance is taken, so the balance includes the row
        // itself. A load of 10 and then an unload of 4 print balances of 10 and 6.
        total.add_up(line, loaded, unloaded).set(balance, total[loaded] - total[unloaded]);
        report.print(line.set(balance, total[balance]));
    }));
    report.print(total);
    report.finish();
}

// ---- The verification

static std::string in_words(const RowDifference& found)
{
    const auto& [movement, row, of_lots] = found;
    return MGetString(text_id::VLrm,
        {list_entry(id("lmvk"), movement[DBMV::kind]), std::to_string(movement[DBMV::number]),
            day_in_words(movement[DBMV::date]), row[DBRM::article], figure_in_words(rules::pieces_of(row)),
            figure_in_words(of_lots)});
}

Result LotVerificationPanel::run(const Options& wanted)
{
    using namespace layouts::VERL;
    Report report(layout, {.steps = get_num_in_file(DBLO::code)});
    if (!report)
        return database::code::cancelled;
    report.set_selection(MGetString(wanted.corrects ? text_id::VLsi : text_id::VLno));
    int corrected = 0;
    // Called for each lot that differs, after any correction. The kept quantities fill the band
    // and the found ones go beside them. A lot counts as corrected only if correction was asked
    // for and its writing went well; without correction the failure isn't even looked at.
    const auto print = [&](const LotDifference& lot, Result written) {
        auto line = report.band(VLRO).fill(article_of(lot.kept)).fill(lot.kept);
        line.set(found_loaded, lot.found[DBLO::loaded]).set(found_unloaded, lot.found[DBLO::unloaded]);
        report.print(line.set(found_on_hand, lot.found[DBLO::on_hand]));
        corrected += wanted.corrects
            && tell_failure(written, MGetString(text_id::VLer, {lot.kept[DBLO::lot]})).ok();
    };
    const Result differing = verifica_lotti({wanted.corrects, [&] { return report.step(); }, print});
    int rows = 0;
    const auto print_row = [&](const RowDifference& found) {
        ++rows;
        report.print(report.band(VLRM).set(of_row, in_words(found)));
    };
    const auto conclude
        = [&](const std::string& words) { report.print(report.band(VLFO).set(outcome, words)); };
    // The second check walks the rows of lots, so the steps are counted on that file from here on.
    report.phase(get_num_in_file(DBRT::code));
    // A count of differing lots is a good result too, so differences don't hold back the second
    // check. A failure or a stop does, and is passed on as the outcome of both.
    const Result compared
        = differing.ok() ? compare_lots_with_rows([&] { return report.step(); }, print_row) : differing;
    // A stop by the person isn't shown as a failure.
    if (!compared.ok() && !report.stopped())
        report.fail(compared);
    // All is well only if both checks found nothing. Otherwise one or two lines follow: with 3
    // lots differing, 2 of them corrected, and 1 row, the first tells 3 and 2, the second 1.
    if (compared.ok() && differing == 0 && rows == 0)
        conclude(MGetString(text_id::VLok));
    if (compared.ok() && differing != 0)
        conclude(MGetString(text_id::VLdi, {std::to_string(differing.code), std::to_string(corrected)}));
    if (compared.ok() && rows != 0)
        conclude(MGetString(text_id::VLri, {std::to_string(rows)}));
    report.finish();
    return 0;
}

}
