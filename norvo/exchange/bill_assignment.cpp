// Bills without a bank of the company get one.
#include "common/bills.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/ASEF.h"
#include "norvo/cards/common_lists.h"
#include "norvo/exchange/presentation.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"

namespace norvo {

// An assigned bill has a bank of ours and so drops out of the next selection.
static bool is_free(BillView bill)
{
    return bill.blank(DBEF::our_bank) && !bill[DBEF::in_list] && !bill[DBEF::definitive];
}

static auto aesort1(BillView bill)
{
    // The number comes last and settles the order of bills with the same kind and due date.
    return std::tuple(bill[DBEF::kind], bill[DBEF::due], bill[DBEF::number]);
}

static PrintedBills select_bills(BasicReport& report, const ASEF::Options& wanted)
{
    PrintedBills selected;
    Ceiling ceiling(wanted.ceiling);
    auto bills = scan_from(DBEF::by_due_date(wanted.due.from));
    for (const auto& bill : report.walk(bills)) {
        // The scan runs by due date, so the first bill past the range ends it.
        if (wanted.due.ends_before(bill[DBEF::due]))
            break;
        // The ceiling must be asked last, because takes() also adds the amount; earlier in the
        // chain, bills refused by a later test would use up room. Bills arrive by due date, so the
        // earliest get the room first, before the sort below.
        if (wanted.customers.holds(bill[DBEF::party]) && wanted.numbers.holds(bill[DBEF::number])
            && is_of_kinds(bill, wanted.kinds.checked) && is_free(bill) && wanted.conditions.pass(bill)
            && ceiling.takes(bill[DBEF::amount]))
            selected.push_back(bill);
    }
    std::ranges::sort(selected, {}, aesort1);
    // A stopped scan gives no bills at all rather than a part of them.
    return report.stopped() ? PrintedBills() : selected;
}

PrintedBills list_bills_to_assign(const ASEF::Options& wanted)
{
    using namespace layouts::ASEF;
    Report report(layout, {.steps = get_num_in_file(DBEF::code)});
    if (!report)
        return {};
    const auto account = find_record(DBBZ::by_code(wanted.our_bank));
    report.band(HDAE).fill(account).fill(find_record(DBBA::by_code(account[DBBZ::BZBA])));
    report.set_selection(Selection()
                             .add(list_entry(id("lbzp"), wanted.presentation))
                             .add("Scadenze", wanted.due)
                             .add("Effetti", wanted.numbers)
                             .add("Clienti", wanted.customers)
                             .add(wanted.conditions));

    PrintedBills bills = select_bills(report, wanted);
    report.phase(static_cast<std::int32_t>(bills.size()));
    auto row = report.band(ROAE);
    auto total = report.band(FOAE);
    for (const auto& bill : report.walk(bills)) {
        row.fill(find_record(DBCF::by_code(bill[DBEF::party])))
            .fill(find_record(DBBA::by_code(bank_of(bill))));
        report.print(row.fill(bill).set(letters, letters_of_kind(bill, "RD")));
        total.add_up(row, EFIM);
    }
    if (!bills.empty())
        report.print(total);
    // After a print that wasn't finished the list is empty, so assegna_effetti() assigns nothing
    // that the person couldn't read.
    return report.finish() ? bills : PrintedBills();
}

// On success the code of the result is the number of bills left out. A failed read or write
// returns before the commit, so that no bill is assigned.
Result assign_bills(const PrintedBills& bills, const ASEF::Options& wanted)
{
    Transaction transaction;
    std::int32_t left_out = 0;
    for (const auto& printed : bills) {
        auto bill = find_record(DBEF::by_number(printed[DBEF::number]));
        if (bill.failed())
            return bill.result;
        // A bill that was changed or deleted since the print is skipped and the others go on,
        // whereas mark_all() would then keep none of its marks.
        if (bill.missing() || bill != printed) {
            ++left_out;
            continue;
        }
        bill.set(DBEF::our_bank, wanted.our_bank)
            .set(DBEF::list_date, today())
            .set(DBEF::presentation, wanted.presentation);
        if (const Result written = store_record(bill, bill.id); !written.ok())
            return written;
    }
    const Result committed = transaction.commit();
    return committed.ok() ? Result(left_out) : committed;
}

Result assegna_effetti(const ASEF::Options& wanted)
{
    const PrintedBills bills = list_bills_to_assign(wanted);
    const std::string bank = find_record(DBBZ::by_code(wanted.our_bank))[DBBZ::BZde];
    // The question comes only after the print, and only if an assignment was asked for and there
    // are bills.
    if (!wanted.assigns || bills.empty()
        || !agreed_after_reading(
            MGetString(text_id::AEDF, {std::to_string(bills.size()), bank}), "A&ssegna", "&Lascia così"))
        return 0;
    const Result left_out = assign_bills(bills, wanted);
    if (!left_out.ok())
        return left_out;
    // With 10 bills on the list and 3 left out, the person reads 7 as assigned and 3 in a second
    // sentence, which is missing when none was left out.
    say_outcome(MGetString(text_id::AEOK, {std::to_string(std::ssize(bills) - left_out)})
        + (left_out == 0 ? "" : " " + MGetString(text_id::AEOU, {std::to_string(left_out.code)})));
    return 0;
}

void BillAssignment::start()
{
    // The company's usual bank is only a preset; the account is looked up by whatever code the
    // options hold when the panel runs.
    options.our_bank = company_record()[TBUT::UTBZ];
    options.presentation = 1;
}

}
