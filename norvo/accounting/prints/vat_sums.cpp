/*
 * Adds up VAT register entries by VAT code. sum_register scans the entry heads of a register,
 * reads the whole card of those that belong to the period and hands it to RegisterSums::add, which
 * picks the VAT lines and has treat_riepil sort them into kinds. The results gather in the
 * caller's RegisterSums, which isn't cleared here, so several registers can share one. A failed
 * read or a stop by the user comes back as the Result, and the sums then hold what was read so
 * far.
 */
#include "norvo/accounting/prints/vat_sums.h"

#include "common/lists.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/vat_terms.h"
#include "norvo/session/company_records.h"

namespace norvo {

using rules::Dec;

// A split payment takes away its taxable alone, because `all` never took in its VAT: with 1000 and
// 180 in `all` and a split line of 200 and 40, what remains is 800 and 180.
TaxedAmount VatSums::ordinary() const
{
    TaxedAmount rest {all.taxable - split_payment.taxable, all.vat};
    for (const auto& part : {reverse_charge, reverse_charge_by_reason, self_invoice, self_invoice_by_reason})
        rest.add({-part.taxable, -part.vat});
    return rest;
}

void treat_riepil(database::EntryHead head, RecordView<DBRN::Stored> row, VatSums& sums)
{
    const VatTerms terms = vat_terms(row);
    const int handling = head[DBPN::vat_handling];
    // The side opposite the party holds the taxable plus the VAT that can't be deducted. A
    // purchase of 100 with VAT 22, half deductible, has a debit of 111: 11 is undeductible, and
    // `line` keeps the other 11 as its VAT.
    const Dec undeductible = row[row[DBRN::sale] ? DBRN::credit : DBRN::debit] - row[DBRN::taxable];
    const TaxedAmount line {row[DBRN::taxable], row[DBRN::vat] - undeductible};
    const bool integrates = head[DBPN::is_intra_eu]
        && has_fixed_reason(head, DBPN::intra_eu_reason, TBXF::intra_eu_reason)
        && !head.blank(DBPN::foreign_supplier);
    const bool reversed = has_fixed_reason(head, DBPN::reverse_charge_reason, TBXF::reverse_charge_reason);
    const bool self_invoiced = has_fixed_reason(head, DBPN::self_invoice_reason, TBXF::self_invoice_reason);
    const bool split = handling == lcai::split_payment;

    sums.all.add({integrates ? Dec() : line.taxable, split ? Dec() : line.vat});
    sums.undeductible = sums.undeductible + undeductible;
    if (integrates)
        sums.integrated = sums.integrated + line.taxable;
    if (terms.out_of_scope)
        sums.out_of_scope = sums.out_of_scope + line.taxable;
    if (split)
        sums.split_payment.add(line);
    if (handling == lcai::deferred)
        sums.deferred = sums.deferred + line.vat;
    if (handling == lcai::cash_basis)
        sums.cash_basis = sums.cash_basis + line.vat;
    // A single test, so that a line both out of scope and reversed counts once. Integrations stay
    // out because `all` doesn't hold their taxable.
    if (!integrates && (terms.out_of_scope || reversed || self_invoiced))
        sums.undeclared = sums.undeclared + line.taxable;
    if (reversed)
        sums.reverse_charge_by_reason.add(line);
    if (self_invoiced)
        sums.self_invoice_by_reason.add(line);
    if (handling == lcai::reverse_charge
        || (handling == lcai::reverse_charge_by_code && terms.reverse_charge))
        sums.reverse_charge.add(line);
    if (handling == lcai::self_invoice)
        sums.self_invoice.add(line);
}

// One of the fixed accounts of goods for resale.
static bool daventilare(std::string_view account)
{
    return !account.empty()
        && std::ranges::any_of(TBXF::COM, [&](const auto& fixed) { return fixed_codes()[fixed] == account; });
}

std::vector<Record<DBRN::Stored>> vat_lines(const VatRegister& book, const database::StoredEntry& entry)
{
    // The first row is otherwise skipped by its place: the party's row may lack the mark of no VAT
    // line. In these two cases it can be a VAT line itself, and the mark decides.
    const bool first_counts = entry.head[DBPN::vat_handling] == lcai::split_payment
        || (entry.head[DBPN::is_intra_eu] && book[TBRV::kind] == lrvt::purchases);
    std::vector<Record<DBRN::Stored>> lines;
    for (std::size_t i = first_counts ? 0 : 1; i < entry.rows.size(); ++i)
        if (!entry.rows[i][DBRN::no_vat_line])
            lines.push_back(entry.rows[i]);
    return lines;
}

Dec taken_in(const database::StoredEntry& entry)
{
    return entry.rows.empty() ? Dec() : entry.rows.front()[DBRN::taxable] + entry.rows.front()[DBRN::vat];
}

void RegisterSums::add(const VatRegister& book, const database::StoredEntry& entry)
{
    ++entries;
    // Overwritten at each entry, so it ends as the protocol of the one added last, whatever order
    // the caller uses.
    last_protocol = entry.head[DBPN::protocol];
    if (book[TBRV::kind] == lrvt::apportioned_takings) {
        takings_to_apportion = takings_to_apportion + taken_in(entry);
        return;
    }
    auto& summary = entry.head[DBPN::is_intra_eu] ? intra_eu : ordinary;
    for (const auto& row : vat_lines(book, entry)) {
        const std::string code = row[DBRN::vat_code];
        treat_riepil(entry.head, row, summary[code]);
        // The account opposite the party's, which for a purchase is the one that bears the cost.
        const std::string account = row[entry.head[DBPN::sale] ? DBRN::credit_account : DBRN::debit_account];
        if (book[TBRV::kind] == lrvt::purchases && daventilare(account))
            for_resale[code] = for_resale[code] + row[DBRN::taxable];
    }
}

Scan<DBPN::Stored> entries_of(std::string_view vat_register, const Period& period)
{
    return scan_between(
        DBPN::by_register(vat_register, period.from), DBPN::by_register(vat_register, period.to));
}

// What belongs to a month is entered in it or in the next one.
static Period days_of_entries(const Period& period, SummedBy by)
{
    // January by VAT date is read to the end of February: the day after 31 January lies in that
    // month.
    return {period.from, by == SummedBy::entry_date ? period.to : EndOfMonth(period.to + 1)};
}

Result sum_register(
    const VatRegister& book, const Period& period, RegisterSums& sums, PleaseWait& wait, SummedBy by)
{
    if (period.to < period.from)
        return 0;
    auto heads = entries_of(book[TBRV::RVCD], days_of_entries(period, by));
    for (const auto& head : heads) {
        // The scan may reach into the following month, so the head is tested before its rows are
        // read.
        if (by == SummedBy::vat_date && !period.holds(database::vat_date_of(head)))
            continue;
        database::StoredEntry entry;
        if (const Result read = read_card(head.id, entry); !read.ok())
            return read;
        sums.add(book, entry);
        wait.step();
        if (wait.stopped())
            return database::code::cancelled;
    }
    return heads.result();
}

Dec vat_entered_after(DayNumber last_day, std::string_view activity)
{
    // For 31 January this scans the entries of February, and an invoice entered on 5 February with
    // a VAT date of 28 January counts.
    const auto next = static_cast<DayNumber>(last_day + 1);
    Dec vat;
    for (const auto& book : scan(TBRV::by_code())) {
        if (!activity.empty() && book[TBRV::RVCA] != activity)
            continue;
        for (const auto& entry : entries_of(book[TBRV::RVCD], {next, EndOfMonth(next)}))
            if (database::vat_date_of(entry) <= last_day && !entry[DBPN::split_payment])
                vat = vat + entry[DBPN::vat];
    }
    return vat;
}

Result each_collection(const Period& period, const CollectionVisitor& visit)
{
    auto collections = scan_between(DBRD::by_date(period.from), DBRD::by_date(period.to));
    for (const auto& collection : collections) {
        const auto document = find_record(DBFD::by_number(collection[DBRD::deferred_document]));
        if (document.failed())
            return document.result;
        // A collection whose document isn't found is passed over, while a failed read ends the
        // run.
        if (document)
            visit(document, collection);
    }
    return collections.result();
}

}
