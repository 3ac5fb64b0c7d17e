/*
 * Prints the VAT amounts kept on the cards of customers or suppliers, each card's own amounts and
 * its other ones added together. list_dati_iva walks the cards, filters them with is_wanted and
 * prints each at once or, in order of region, gathers them first and then prints region by region.
 * The two totals are bands of the report that keep their figures from card to card, so they grow
 * as the rows are worked out.
 */
#include "norvo/accounting/prints/vat_data.h"

#include "common/year-books.h"
#include "layouts/LIDI.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/cards/common_lists.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "rules/vat_lists.h"

namespace norvo {

namespace page = layouts::LIDI;
using DataReport = Report<page::Stored>;
using Party = Record<DBCF::Stored>;

static bool is_wanted(const Party& party, const LIDI::Options& wanted)
{
    const bool customers = wanted.parties == LIDI::Parties::customers;
    // CFPV picks which of two options decides: a card with it needs private_persons, one without
    // it needs vat_subjects. With both off nothing passes.
    return party[DBCF::CFCD].starts_with(customers ? 'C' : 'F') && wanted.conditions.pass(party)
        && (party[DBCF::CFPV] ? wanted.private_persons : wanted.vat_subjects)
        && !(customers && wanted.without_intra_eu
            && party[DBCF::CFCD] == fixed_codes()[TBXF::intra_eu_customer])
        && !rules::test_if_dati_iva_empty(party[DBCF::vat_block[0]]);
}

static void print_row_dati_iva(DataReport& report, const Party& party, const LIDI::Options& wanted)
{
    using namespace page;
    namespace kept = DBCF::VatData;
    const auto data = party[DBCF::vat_block[0]];
    auto row = report.band(RODX);
    // The total reads back the four amounts just set in the row, so it has to come after them: 100
    // taxable, 20 exempt, 0 not taxable and 22 VAT give 142.
    row.fill(party)
        .set(taxable, data[kept::other_taxable] + data[kept::taxable])
        .set(exempt, data[kept::other_exempt] + data[kept::exempt])
        .set(not_taxable, data[kept::other_not_taxable] + data[kept::not_taxable])
        .set(vat, data[kept::other_vat] + data[kept::vat])
        .set(total, row[taxable] + row[exempt] + row[not_taxable] + row[vat])
        .set(documents, data[kept::other_documents] + data[kept::documents]);
    // With totals_only the row is still filled, since both totals below are fed from it.
    if (!wanted.totals_only)
        report.print(row);
    for (const auto& name : {FOSX, FODX}) {
        auto sum = report.band(name);
        sum.add_up(row, taxable, exempt, not_taxable, vat, total)
            .set(documents, sum[documents] + row[documents]);
    }
}

static void print_region(
    DataReport& report, int region, std::vector<Party>& parties, const LIDI::Options& wanted)
{
    const std::string name = region == 0 ? "Non specificata" : list_entry(id("lreg"), region);
    if (!wanted.totals_only)
        report.print_heading(report.band(page::RORX).set(page::region, name), page::RODX);
    // The band still holds the region before; uncleared, its sums would run on into this one.
    report.band(page::FOSX).clear();
    for (const Party& party : parties)
        print_row_dati_iva(report, party, wanted);
    report.print(report.band(page::FOSX).set(page::region, name));
}

// That the cards have amounts of.
static int year_of_amounts(RecordView<SYST::Stored> status)
{
    const int listed = status[SYST::vat_lists_year];
    return listed != 0 ? listed : status[SYST::vat_year];
}

void list_dati_iva(const LIDI::Options& wanted)
{
    DataReport report(page::layout, {.steps = get_num_in_file(DBCF::code)});
    if (!report)
        return;
    // Title, year and days below come from the company status, so it is read again first.
    report.fail(refresh_company());
    const DayNumber analysed = company_status()[SYST::vat_lists_analysed];
    report.set_title(wanted.parties == LIDI::Parties::customers ? "Dati IVA Clienti" : "Dati IVA Fornitori");
    report.set_selection(Selection()
                             .add("Anno " + std::to_string(year_of_amounts(company_status())))
                             .add("Registrazioni", Range<DayNumber> {0, analysed})
                             .add(wanted.conditions));
    if (company_status()[SYST::vat_lists_year] == 0)
        report.say_when_empty(MGetString(text_id::ELNV));
    // Region 0 comes first, as the map goes by number. Within a region the cards stay in order of
    // code, the order they are scanned in.
    std::map<int, std::vector<Party>> regions;
    bool found = false;
    auto parties = scan(wanted.order == LIDI::Order::name ? DBCF::by_name() : DBCF::by_code());
    for (const auto& party : report.walk(parties)) {
        if (!is_wanted(party, wanted))
            continue;
        // Set with totals_only too, when no row is printed but the final total is still due.
        found = true;
        if (wanted.order == LIDI::Order::region)
            regions[party[DBCF::CFRE]].push_back(party);
        else
            print_row_dati_iva(report, party, wanted);
    }
    for (auto& [region, members] : regions)
        print_region(report, region, members, wanted);
    if (found)
        report.print(page::FODX);
    report.finish();
}

void VatDataPanel::start()
{
    options.year = year_of_amounts(fresh_status());
}

void VatDataPanel::rules()
{
    enable(options.without_intra_eu, options.parties == LIDI::Parties::customers);
}

}
