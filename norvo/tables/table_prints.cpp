/*
 * Prints a table's entries in the order of a chosen key. printtab goes by the table's code: some
 * tables have a print_entry overload that spreads an entry over several bands, the VAT totals have
 * a print of their own, and the others get a plain report with one layout for the record. Both
 * kinds of report pass through print_all, which walks the records and hands each to the given
 * function. The bands are filled before they are tested for blanks, so what does not apply to an
 * entry is set to 0 first and then left out.
 */
#include "norvo/tables/table_prints.h"

#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "layouts/TBCC.h"
#include "layouts/TBCP.h"
#include "layouts/TBPG.h"
#include "layouts/TBPU.h"
#include "layouts/TBXE.h"
#include "norvo/cards/codes.h"
#include "norvo/prints/readable_records.h"
#include "norvo/session/records.h"
#include "norvo/tables/payment_terms.h"
#include "norvo/tables/user_rights.h"
#include "norvo/tables/vat_totals_print.h"
#include "records/TBCC.h"
#include "records/TBCP.h"
#include "records/TBPG.h"
#include "records/TBPU.h"
#include "records/TBTD.h"
#include "records/TBXE.h"
#include "rules/document_kind.h"
#include "rules/document_numbers.h"

namespace norvo {

// ---- Tables with more lines than one for each entry

static void print_entry(Report<layouts::TBPG::Stored>& report, RecordView<TBPG::Stored> terms)
{
    using namespace layouts::TBPG;
    // One stored number holds three choices. The sharing decides whether the VAT choices and the
    // percentages below mean anything for these terms.
    const Calculation calculation = tcpg_to_form(terms[TBPG::CPca]);
    const bool regular = terms[TBPG::CPTI] == lcpt::regular;
    const bool vat_apart = calculation.sharing == lcpc::vat_apart;
    const bool has_shares = calculation.sharing == lcpc::by_percentage;
    auto row = report.band(ROPG);
    row.fill(terms).set(sharing, calculation.sharing);
    // The day counts only for terms with a fixed day; for others the value that fill copied is
    // replaced.
    if (terms[TBPG::CPTG] != lcpg::fixed_day)
        row.set(CPGF, 0);
    auto details = report.band(R3PG);
    details.fill(terms);
    details.set(vat, vat_apart ? calculation.vat : 0).set(taxable, vat_apart ? calculation.taxable : 0);
    // CPI has two uses. For regular terms its first two places are the days to the first
    // instalment and those between instalments; for one_by_one each place holds the days of one
    // instalment.
    details.set(first_days, regular ? terms[TBPG::CPI[0]] : 0)
        .set(between_days, regular ? terms[TBPG::CPI[1]] : 0);
    // The choice "none" has a number of its own, which would make the details look filled in the
    // test below.
    for (const auto& month : {CPm1, CPm2})
        if (details[month] == lmes::none)
            details.set(month, 0);
    const auto says = [&](const auto&... fields) { return (!details.blank(fields) || ...); };
    const bool has_days = terms[TBPG::CPTI] == lcpt::one_by_one;
    // Only days given one by one or shares by percentage need a line for each instalment. The
    // clamp keeps the index inside CPI whatever number is stored.
    const auto count
        = has_days || has_shares ? std::clamp<std::size_t>(terms[TBPG::CPnr], 0, TBPG::CPI.size()) : 0;
    // Asked before the first band is printed, so that an entry is not parted from its details, nor
    // from the heading and first line of its instalments.
    if (count > 0)
        report.keep_together(ROPG, R3PG, H2PG, R2PG);
    else
        report.keep_together(ROPG, R3PG);
    report.print(row);
    if (says(first_days, between_days, CPm1, CPm2, CPSC, vat, taxable))
        report.print(details);
    for (std::size_t i = 0; i < count; ++i) {
        if (i == 0)
            report.print(H2PG);
        auto line = report.band(R2PG);
        line.set(instalment, i + 1).set(days, has_days ? terms[TBPG::CPI[i]] : 0);
        line.set(share, has_shares ? terms[TBPG::CPQ[i]] : rules::Dec());
        report.print(line);
    }
}

static std::string account_name(ConstBytes code)
{
    constexpr CodeSource sources[] = {{id("DBSK")}, {id("DBCF")}};
    std::string name;
    ignore(dbdecode(sources, code, name), "an unknown code is printed without a name");
    return name;
}

static void print_entry(Report<layouts::TBCC::Stored>& report, RecordView<TBCC::Stored> reason)
{
    using namespace layouts::TBCC;
    report.keep_together(ROCC, R2CC);
    report.print(report.band(ROCC).fill(reason));
    for (std::size_t i = 0; i < TBCC::CAD.size(); ++i) {
        auto pair = report.band(R2CC);
        // The first set is complete before the arguments of the second are evaluated, so the name
        // is looked up from the code just put in the band.
        pair.set(debit, reason[TBCC::CAD[i]]).set(debit_name, account_name(debit.in(pair.bytes())));
        pair.set(credit, reason[TBCC::CAA[i]]).set(credit_name, account_name(credit.in(pair.bytes())));
        // A pair with one side filled is printed. An empty pair is passed over without ending the
        // loop, so a gap does not hide the pairs after it.
        if (!pair.blank(debit) || !pair.blank(credit))
            report.print(pair);
    }
}

static void print_entry(Report<layouts::TBCP::Stored>& report, RecordView<TBCP::Stored> category)
{
    using namespace layouts::TBCP;
    report.print(report.band(ROCP).fill(category));
    for (std::size_t i = 0; i < TBCP::PVS.size(); ++i) {
        auto step = report.band(R2CP);
        step.set(discount, category[TBCP::PVS[i]]).set(commission, category[TBCP::PVP[i]]);
        // The discount alone decides: a step without one is left out, whatever its commission.
        if (!step.blank(discount))
            report.print(step);
    }
}

static void print_entry(Report<layouts::TBXE::Stored>& report, RecordView<TBXE::Stored> item)
{
    using namespace layouts::TBXE;
    report.print(report.band(ROXE).fill(item));
    // An empty formula makes no lines. Otherwise it is cut by width alone: 150 characters over a
    // field of 60 would give lines of 60, 60 and 30.
    const std::string_view formula = item[TBXE::XECA] ? item.characters(TBXE::XEFO) : "";
    for (std::size_t from = 0; from < formula.size(); from += XEDE.length) {
        report.band(R2XE).set(XEDE, to_utf8(formula.substr(from, XEDE.length)));
        report.print(R2XE);
    }
}

static std::string rights_in_words(const Operation& operation)
{
    // What is not an archive has no cards to open or change, so its create bit alone says whether
    // it is allowed. An empty answer makes the caller leave the line out.
    if (!getnamedarchinfo(operation.code))
        return operation.rights & right::create ? MGetString(id("PRab")) : "";
    if (operation.rights == right::any)
        return MGetString(id("PRtu"));
    std::string words;
    for (const auto& [bit, word] : {std::pair {right::create, "Aggiungere "}, {right::open, "Consultare "},
             {right::modify, "Modificare "}, {right::remove, "Cancellare"}})
        words += operation.rights & bit ? word : "";
    return words;
}

static void print_entry(Report<layouts::TBPU::Stored>& report, RecordView<TBPU::Stored> user)
{
    using namespace layouts::TBPU;
    report.print_heading(report.band(ROPU).fill(user), R2PU);
    UserRights rights = all_rights();
    read_operations(user, rights);
    const auto print_line = [&](const std::string& name, const std::string& words) {
        report.band(R2PU).set(operation, name).set(allowed, words);
        report.print(R2PU);
    };
    // When each operation has full rights, one line says so in place of the whole list.
    if (std::ranges::count(rights.operations, right::any, &Operation::rights)
        == std::ssize(rights.operations))
        return print_line(MGetString(id("PRtu")), {});
    for (const Operation& one : rights.operations)
        if (const std::string words = rights_in_words(one); !words.empty())
            print_line(action_name(one.code), words);
}

// A type that borrows its numbers has those of its lender, as its list says.
static Record<TBTD::Stored> with_its_numbers(RecordView<TBTD::Stored> entry)
{
    using namespace TBTD;
    // Works on a copy, so the stored entry keeps its mark of borrowing. Each of the two numberings
    // is tested on its own: a type may borrow one and keep the other.
    Record<TBTD::Stored> type(entry.bytes());
    const auto lender = find_record(by_code(get_indirect_tdcd(rules::kind_of(entry))));
    if (entry[TDu1] == rules::borrows_numbers)
        type.set(TDu1, lender[TDu1]).set(TDd1, lender[TDd1]);
    if (entry[TDu2] == rules::borrows_numbers)
        type.set(TDu2, lender[TDu2]).set(TDd2, lender[TDd2]);
    return type;
}

// ---- Any table

static void print_all(BasicReport& report, const archinfo& table, int key, const ReadableRecords::Take& print)
{
    // A report that did not start is left before any record is read.
    if (!report)
        return;
    ReadableRecords records(report);
    records.each(table, key, print);
    records.finish();
}

// Table gives the type of the record and Of that of the layout. Together they select the
// print_entry overload, so a new table of this kind needs an overload for both and a case in
// printtab.
template <class Table, class Of>
static void print_entries(LayoutName<Of> layout, const archinfo& table, int key)
{
    Report report(layout, {.steps = get_num_in_file(table.code)});
    print_all(report, table, key, [&](auto record) { print_entry(report, RecordView<Table>(record)); });
}

void printtab(const archinfo& table, int key)
{
    switch (table.code) {
    case TBPG::code:
        return print_entries<TBPG::Stored>(layouts::TBPG::layout, table, key);
    case TBCC::code:
        return print_entries<TBCC::Stored>(layouts::TBCC::layout, table, key);
    case TBCP::code:
        return print_entries<TBCP::Stored>(layouts::TBCP::layout, table, key);
    case TBXE::code:
        return print_entries<TBXE::Stored>(layouts::TBXE::layout, table, key);
    case TBPU::code:
        return print_entries<TBPU::Stored>(layouts::TBPU::layout, table, key);
    case id("TBPI"):
        return ask_and_print_vat_totals(key);
    default:
        // The table's code also names the layout here. Entries of TBTD pass through
        // with_its_numbers first; the others are printed as they were read.
        PlainReport report(table.code, {.steps = get_num_in_file(table.code)});
        print_all(report, table, key, [&](auto record) {
            if (table.code == TBTD::code)
                report.print(table.code, with_its_numbers(RecordView<TBTD::Stored>(record)).bytes());
            else
                report.print(table.code, record);
        });
    }
}

}
