/*
 * Prints one movement read from the archive, either as its rows with an optional summary or as the
 * summary alone. Both entry points first read the whole card and stop if that fails, then open a
 * report, fill its head and finish it after the last band. In between, print_rows lists the goods
 * with their lots, and stampa_riepilogoMV sums the values by account and VAT code. Nothing is
 * written back to the archive.
 */
#include "norvo/warehouse/movement_prints.h"

#include "database/records.h"
#include "layouts/LIMV.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/program_options.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "norvo/warehouse/prints/movement_lines.h"
#include "norvo/warehouse/transport_paper.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/stock.h"

#include <map>

namespace norvo {

using namespace layouts::LIMV;
using rules::LireEuro;
using Whole = WholeCard<DBMV::Stored, DBRM::Stored>;
using Sheets = MovementSheets;

static bool read_movement(std::int32_t number, Whole& movement)
{
    // A failed read is told to the user here, so the callers just return on false.
    return tell_failure(read_card(number, movement), "Il movimento non è stato stampato.").ok();
}

static std::string document_in_words(const std::string& number, DayNumber date)
{
    // A date of 0 counts as no date and leaves the number alone. With number "12" and a date the
    // words are "12 del" and the day; with a date but no number they begin with "del". If both are
    // missing the result is empty, and say then skips the line.
    return date == 0 ? number : (number.empty() ? "" : number + " ") + "del " + day_in_words(date);
}

static void fill_head(Sheets& report, const Record<DBMV::Stored>& head, bool with_vat)
{
    report.set_selection(Selection()
                             .add("Movimento " + std::to_string(head[DBMV::number]))
                             .add(find_record(TBCM::by_code(head[DBMV::causal]))[TBCM::CMDE])
                             .add("Valori con IVA", with_vat));
    auto band = report.band(HDMV);
    // Counts the places filled so far, not the calls: an empty fact takes no place, so the next
    // one moves up and the head shows no gaps.
    std::size_t next = 0;
    const auto say = [&](std::string_view what, const std::string& words) {
        if (words.empty())
            return;
        band.set(caption[next], what).set(fact[next], words);
        ++next;
    };
    say("Data", day_in_words(head[DBMV::date]));
    say("Magazzino e deposito", route_of(head));
    say("Documento di trasporto", document_in_words(head[DBMV::note_number], head[DBMV::note_date]));
    say("Cliente o fornitore", find_record(DBCF::by_code(head[DBMV::party]))[DBCF::CFDE]);
    const rules::DocumentKind sale = kind_of_sale(head);
    say(sale == rules::DocumentKind::credit_note          ? "Nota di credito"
            : sale == rules::DocumentKind::fiscal_receipt ? "Ricevuta fiscale"
                                                          : "Fattura",
        document_in_words(head[DBMV::invoice_number], head[DBMV::invoice_date]));
}

static void print_rows(Sheets& report, const Whole& movement)
{
    report.print(ROMV);
    // The rows have a page header of their own. The movement's header is put back at the end, so
    // that whatever is printed next, such as the summary, does not run under the columns of the
    // rows.
    report.use_header(HDRM);
    std::map<int, Lots> lots;
    report.fail(lotti2dds(movement.head[DBMV::number], lots));
    print_movement_rows(report, movement, lots);
    report.use_header(HDMV);
}

// The VAT of each group is worked out once, on its sum. Transfers have no accounts.
static void stampa_riepilogoMV(Sheets& report, const Whole& movement)
{
    struct Group {
        rules::Dec rate;
        LireEuro value = {};
    };
    const int kind = movement.head[DBMV::kind];
    std::map<std::pair<std::string, std::string>, Group> groups;
    for (const auto& row : movement.rows) {
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        if (!article || (kind != DBMV::load && kind != DBMV::unload))
            continue;
        const std::string of = article[kind == DBMV::load ? DBMG::purchase_account : DBMG::sales_account];
        // The first row of a pair of account and VAT code makes the group and gives it its rate;
        // try_emplace leaves an existing group as it is. Rows of 10.00 and 5.00 with the same pair
        // thus become one line of 15.00, with VAT worked out on 15.00.
        Group& group
            = groups.try_emplace({of, row[DBRM::vat_code]}, Group {row[DBRM::vat_rate]}).first->second;
        group.value = sum(group.value, row[DBRM::quantity].at(row[DBRM::unit_value]));
    }
    if (groups.empty())
        return;

    report.keep_together(HPM2, ROPM, FOPM);
    report.print(HPM2);
    auto line = report.band(ROPM);
    auto total = report.band(FOPM);
    for (const auto& [key, group] : groups) {
        line.set(account, key.first)
            .set(account_name, find_record(DBSK::by_code(key.first))[DBSK::description]);
        line.set(vat_code, key.second).set(amount, group.value);
        line.set(vat,
            {vat_on(group.rate, group.value.lire, rules::Currency::lire),
                vat_on(group.rate, group.value.euro, rules::Currency::euro)});
        report.print(line);
        // Adds up the figures as the line holds them, so the total agrees with the printed lines
        // and is not a second VAT calculation on the grand sum.
        total.add(amount, line[amount]).add(vat, line[vat]);
    }
    report.print(total);
}

void print_one_mv(std::int32_t number, WithSummary summary)
{
    Whole movement;
    if (!read_movement(number, movement))
        return;
    // Needs the head, so it comes after the read, but before a report is opened, as the transport
    // paper replaces this print altogether.
    if (summary == WithSummary::no && needs_transport_paper(movement.head))
        return print_transport_paper(movement);
    Report report(layout);
    if (!report)
        return;
    fill_head(report, movement.head, is_on(program_option::statistics_with_vat));
    print_rows(report, movement);
    if (summary == WithSummary::yes)
        stampa_riepilogoMV(report, movement);
    report.finish();
}

void print_mv_part(std::int32_t number)
{
    Whole movement;
    if (!read_movement(number, movement))
        return;
    Report report(layout, {.session = id("PTMV")});
    if (!report)
        return;
    fill_head(report, movement.head, false);
    stampa_riepilogoMV(report, movement);
    report.finish();
}

}
