/*
 * Prints a VAT register for a period onto the bands of a report and answers the sums gathered on
 * the way. print_register() drives one short-lived RegisterPrint through the headers, the entries,
 * the summary by VAT code and the collections of deferred VAT. The entries have to come before the
 * summary, which is made from the sums they leave. Footers grow inside the report's own bands
 * while lines are printed, and go out last. The register's kind decides the titles, the bands and
 * which parts appear.
 */
#include "norvo/accounting/prints/vat_register_print.h"

#include "common/lists.h"
#include "common/vat.h"
#include "norvo/accounting/vat_terms.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "rules/money.h"

#include <numeric>

namespace norvo {

using namespace layouts::SRGV;
using database::StoredEntry;
using rules::Dec;

namespace {

using EntryRow = Record<DBRN::Stored>;

constexpr std::string_view nothing_in_period = "Nessuna operazione nel periodo";

// Keeps references to the report and the register, so it mustn't outlive either. It serves one
// print: a second print_entries() would add to the sums of the first.
class RegisterPrint {
public:
    RegisterPrint(RegisterReport& report, const VatRegister& book)
        : report(report)
        , book(book)
    {
    }

    void fill_headers(DayNumber last_day);
    void print_entries(const Period& period);
    void print_summary();
    void print_collections(const Period& period);

    RegisterSums sums;

private:
    bool is(int kind) const { return book[TBRV::kind] == kind; }
    Band<Stored> first_line(RegisterReport::Name band, const StoredEntry& entry);
    Dec print_invoice(const StoredEntry& entry);
    Dec print_day(const StoredEntry& entry);
    void stampa_riga_cee(const StoredEntry& entry, Code words, const Dec& foreign, const Dec& own);
    void print_code(const std::string& code, const VatSums& of);
    void print_summary_line(const std::string& code, Code kind, const VatSums& shown);
    void begin_part(RegisterReport::Name header);

    RegisterReport& report;
    const VatRegister& book;
};

// Of a person the register has to say surname and name, which may stand in two lines on the card.
std::string name_of_account(const std::string& code)
{
    if (!database::is_party(code))
        return find_record(DBSK::by_code(code))[DBSK::description];
    const auto party = find_record(DBCF::by_code(code));
    const std::string first = party[DBCF::CFDE], second = party[DBCF::CFDX];
    // The second line is used only for a person whose two lines are exactly the two name fields;
    // any other second line is left out.
    const bool is_in_two_lines
        = party[DBCF::CFPF] && first == party[DBCF::CFCM] && second == party[DBCF::CFNM];
    return is_in_two_lines ? joined_words({first, second}, " ") : first;
}

std::string_view handling_in_words(int kind)
{
    const bool brief = is_on(program_option::upright_registers);
    switch (kind) {
    case lcai::deferred:
        return brief ? "Esig.Diff." : "Esig. Differita";
    case lcai::cash_basis:
        return brief ? "Esig.Per Cassa" : "Esig. Per Cassa";
    case lcai::reverse_charge:
        return brief ? "Invers.Cont." : "Invers. Contabile";
    case lcai::self_invoice:
        return "Auto Fattura";
    default:
        return {};
    }
}

// A handling in words wins over the date. Without one, an entry dated 3 February with a VAT date
// of 31 January shows "Comp." and 31 January, while equal dates leave the text empty.
std::string handling_in_words(database::EntryHead head)
{
    const std::string_view handling = handling_in_words(head[DBPN::vat_handling]);
    const DayNumber vat_date = database::vat_date_of(head);
    return !handling.empty() || vat_date == head[DBPN::date]
        ? std::string(handling)
        : "Comp. " + date_text(vat_date, date_form::separators);
}

// One line for each VAT code, in the order in which they first appear.
std::vector<EntryRow> grouped_by_code(const std::vector<EntryRow>& lines)
{
    // The first line of a code is copied whole, so its description stands for the group, and later
    // ones add just their three amounts: 100 at code A, 50 at B and 30 at A give A with 130, then
    // B with 50.
    std::vector<EntryRow> groups;
    for (const EntryRow& line : lines) {
        const auto group = std::ranges::find(
            groups, line[DBRN::vat_code], [](const EntryRow& row) { return row[DBRN::vat_code]; });
        if (group == groups.end())
            groups.push_back(line);
        else
            for (const auto& amount : {DBRN::taxable, DBRN::vat, DBRN::taxable_in_currency})
                group->add(amount, line[amount]);
    }
    return groups;
}

}

void RegisterPrint::fill_headers(DayNumber last_day)
{
    const std::string heading = fill_intestazione_fiscali(
        report, book[TBRV::description], book[TBRV::last_page], last_day, BookOf::vat_year);
    // Every header band gets the heading now, because begin_part() later does no more than switch
    // between them.
    for (const auto header : {H1RV, H3RV, HRPA, HRPL, HESI})
        report.band(header).set(fiscal_heading, heading);
    const bool takings = is(lrvt::takings);
    report.band(H1RV)
        .set(name_title, MGetString(takings ? text_id::CORS : text_id::RAGS))
        .set(document_title, takings ? "" : MGetString(text_id::NUMD))
        .set(total_title, MGetString(takings ? text_id::TOGN : text_id::TODC));
    report.use_header(is(lrvt::apportioned_takings) ? H3RV : H1RV);
}

void RegisterPrint::begin_part(RegisterReport::Name header)
{
    report.new_page();
    report.use_header(header);
}

// ---- Entries

Band<Stored> RegisterPrint::first_line(RegisterReport::Name band, const StoredEntry& entry)
{
    const auto& head = entry.head;
    // The party is the credit account of the first row for purchases and the debit account
    // otherwise. A foreign supplier named on an intra-EU entry replaces it, and the name follows
    // the account finally chosen.
    std::string party;
    if (!entry.rows.empty())
        party = entry.rows.front()[is(lrvt::purchases) ? DBRN::credit_account : DBRN::debit_account];
    if (head[DBPN::is_intra_eu] && !head.blank(DBPN::foreign_supplier))
        party = head[DBPN::foreign_supplier];
    auto line = report.band(band);
    // The band still holds the entry before, and not every caller sets all its fields.
    line.clear();
    line.set(protocol, head[DBPN::protocol]).set(date, head[DBPN::date]).set(reason, head[DBPN::reason]);
    line.set(document, head[DBPN::document]).set(document_date, head[DBPN::document_date]);
    return line.set(account, party).set(name, name_of_account(party));
}

// Serves both the line of one VAT code and the invoice's closing line. Only the closing one, told
// by TOTV, shows `own`; with other words it is ignored.
void RegisterPrint::stampa_riga_cee(const StoredEntry& entry, Code words, const Dec& foreign, const Dec& own)
{
    auto line = report.band(RIIV);
    line.clear();
    line.set(name, MGetString(words)).set(currency, entry.head[DBPN::currency]).set(in_currency, foreign);
    if (words == text_id::TOTV)
        line.set(handling, MGetString(text_id::TODC)).set(total, own);
    report.print(line);
}

// Prints a line for each VAT code and returns taxable plus VAT for the grand total. The sum stands
// on the last line: 100 + 22 and 50 + 5 show 177 on the second. An invoice in foreign currency, or
// one that adds up to zero, has it on a separate RIGT line instead.
Dec RegisterPrint::print_invoice(const StoredEntry& entry)
{
    const auto groups = grouped_by_code(vat_lines(book, entry));
    const bool in_foreign_currency = entry.head[DBPN::is_intra_eu]
        && std::ranges::any_of(
            groups, [](const EntryRow& group) { return !group.blank(DBRN::taxable_in_currency); });
    const auto first = first_line(RIG1, entry);
    const Dec whole = std::accumulate(groups.begin(), groups.end(), Dec(),
        [](const Dec& sum, const EntryRow& group) { return sum + group[DBRN::taxable] + group[DBRN::vat]; });
    const bool has_own_line = in_foreign_currency || whole.sign() == 0;
    Dec foreign;
    if (groups.size() > 1 || has_own_line)
        report.keep_together(RIG1, RIG2, RIGT);
    // Without groups the sum is zero as well, so the RIGT line at the end follows this one.
    if (groups.empty())
        report.print(first);  // its protocol mustn't be missing from the register
    for (const EntryRow& group : groups) {
        auto line = &group == &groups.front() ? first : report.band(RIG2);
        line.set(handling, handling_in_words(entry.head))
            .set(vat_code, group[DBRN::vat_code])
            .set(rate, vat_terms(group).rate)
            .set(taxable, group[DBRN::taxable])
            .set(vat, group[DBRN::vat])
            .set(total, has_own_line || &group != &groups.back() ? Dec() : whole);
        report.print(line);
        // RIXT gathers taxable and VAT over the whole register until print_entries() prints it.
        report.band(RIXT).add_up(line, taxable, vat);
        if (is(lrvt::takings) && !group.blank(DBRN::description))
            report.print(report.band(R2CO).set(name, group[DBRN::description]));
        if (in_foreign_currency)
            stampa_riga_cee(entry, text_id::IMPV, group[DBRN::taxable_in_currency], {});
        foreign = foreign + group[DBRN::taxable_in_currency];
    }
    if (in_foreign_currency)
        stampa_riga_cee(entry, text_id::TOTV, foreign, whole);
    if (has_own_line)
        report.print(report.band(RIGT).set(handling, first[handling]).set(total, whole));
    return whole;
}

// A day of apportioned takings shows a total but no VAT code or rate. It gets its line even
// without rows, and a description on the first row replaces the account's name.
Dec RegisterPrint::print_day(const StoredEntry& entry)
{
    const EntryRow row = entry.rows.empty() ? EntryRow() : entry.rows.front();
    auto line = first_line(RIGC, entry);
    if (!row.blank(DBRN::description))
        line.set(name, row[DBRN::description]);
    const Dec taken = taken_in(entry);
    report.print(line.set(total, taken));
    return taken;
}

void RegisterPrint::print_entries(const Period& period)
{
    auto grand_total = report.band(TOTC);
    auto heads = entries_of(book[TBRV::RVCD], period);
    for (const auto& head : report.walk(heads)) {
        StoredEntry entry;
        report.fail(read_card(head.id, entry));
        // Summed in the same walk that prints, so that the answer matches the pages.
        sums.add(book, entry);
        grand_total.add(total, is(lrvt::apportioned_takings) ? print_day(entry) : print_invoice(entry));
    }
    if (sums.entries == 0) {
        report.print(report.band(R2CO).set(name, nothing_in_period));
        report.print(RIGT);
    }
    auto totals = report.band(RIXT);
    // print_day() adds nothing to RIXT, so a register of apportioned takings has only the grand
    // total below.
    if (is_on(program_option::register_totals) && !is(lrvt::apportioned_takings))
        report.print(totals.set(total, totals[taxable] + totals[vat]));
    if (is(lrvt::takings) || is(lrvt::apportioned_takings))
        report.print(grand_total);
}

// ---- Summary

void RegisterPrint::print_summary_line(const std::string& code, Code kind, const VatSums& shown)
{
    auto line = report.band(is(lrvt::purchases) ? RIRA : RIGR);
    // A `kind` of 0 takes the name from the VAT code's own record; any other value is the text
    // that names the treatment.
    line.set(vat_code, code)
        .set(name, kind ? MGetString(kind) : find_record(TBAI::by_code(code))[TBAI::AIDE]);
    line.set(taxable, shown.all.taxable + shown.integrated).set(vat, shown.all.vat);
    line.set(undeductible, shown.undeductible)
        .set(deferred, shown.deferred)
        .set(cash_basis, shown.cash_basis);
    report.print(line);
    // The footer adds up what is printed, not the sums, so a summary line that bypassed this
    // method would be missing from it.
    auto footer = report.band(is(lrvt::purchases) ? FORA : FORV);
    footer.add_up(line, taxable, vat, undeductible, deferred);
    // Intra-EU lines show their cash-basis VAT, but the footer doesn't count it.
    if (kind != text_id::OPIC)
        footer.add_up(line, cash_basis);
}

// One code may take up to six lines: its ordinary amounts, then one for each special treatment
// that has an amount. Those carry just taxable and VAT, and a part that is zero throughout gets no
// line.
void RegisterPrint::print_code(const std::string& code, const VatSums& of)
{
    const VatSums main {.all = of.ordinary(),
        .undeductible = of.undeductible,
        .deferred = of.deferred,
        .cash_basis = of.cash_basis};
    if (main != VatSums())
        print_summary_line(code, 0, main);
    const std::pair<Code, TaxedAmount> kinds[] = {{text_id::OPIN, of.reverse_charge},
        {text_id::OPII, of.reverse_charge_by_reason}, {text_id::OPAU, of.self_invoice},
        {text_id::OPIA, of.self_invoice_by_reason}, {text_id::OPSP, of.split_payment}};
    for (const auto& [kind, amount] : kinds)
        if (amount != TaxedAmount())
            print_summary_line(code, kind, {.all = amount});
}

void RegisterPrint::print_summary()
{
    begin_part(is(lrvt::purchases) ? HRPA : HRPL);
    for (const auto& [code, of] : sums.ordinary)
        print_code(code, of);
    for (const auto& [code, of] : sums.intra_eu)
        print_summary_line(code, text_id::OPIC, of);
    if (sums.ordinary.empty() && sums.intra_eu.empty())
        report.print(report.band(is(lrvt::purchases) ? RIRA : RIGR).set(name, nothing_in_period));
    report.print(is(lrvt::purchases) ? FORA : FORV);
}

// ---- Deferred VAT

void RegisterPrint::print_collections(const Period& period)
{
    // The page and header of this part wait for the first collection that belongs to this
    // register, so without one there is no empty part.
    bool begun = false;
    // The band is reused without being emptied, so each field has to be set anew for every
    // collection.
    auto line = report.band(RESI);
    report.fail(each_collection(period, [&](const auto& invoice, const auto& collection) {
        if (invoice[DBFD::vat_register] != book[TBRV::RVCD])
            return;
        if (!std::exchange(begun, true))
            begin_part(HESI);
        line.set(collected_on, collection[DBRD::date]).set(reason, collection[DBRD::reason]);
        line.set(protocol, invoice[DBFD::protocol]).set(document, invoice[DBFD::document]);
        line.set(document_date, invoice[DBFD::document_date]).set(account, invoice[DBFD::party]);
        line.set(name, name_of_account(invoice[DBFD::party]));
        // This is the VAT of the whole invoice, and `collected` is what this payment set free: 220
        // and 110 for one half paid. Only the latter is added up, or an invoice paid in parts
        // would count several times.
        line.set(vat, rules::in_account_currency(invoice[DBFD::vat]));
        report.print(line.set(collected, rules::in_account_currency(collection[DBRD::vat])));
        report.band(FESI).add_up(line, collected);
    }));
    if (begun)
        report.print(FESI);
}

RegisterSums print_register(RegisterReport& report, const VatRegister& book, const Period& period)
{
    RegisterPrint print(report, book);
    print.fill_headers(period.to);
    print.print_entries(period);
    // Apportioned takings get their VAT codes only at the settlement, from the purchases for
    // resale, so there is nothing to sum up by code here.
    if (book[TBRV::kind] != lrvt::apportioned_takings) {
        print.print_summary();
        print.print_collections(period);
    }
    return print.sums;
}

}
