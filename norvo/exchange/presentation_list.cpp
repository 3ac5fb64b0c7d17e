// The list that goes to the bank with the bills.
#include "common/bills.h"
#include "database/records.h"
#include "layouts/DIST.h"
#include "norvo/accounting/credit.h"
#include "norvo/cards/common_lists.h"
#include "norvo/exchange/presentation.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "rules/due_dates.h"

namespace norvo {

static bool awaits_list(BillView bill)
{
    return bill[DBEF::definitive] && !bill[DBEF::in_list] && still_asks(bill);
}

static bool is_wanted(BillView bill, const DIST::Options& wanted)
{
    // Without a bank of ours chosen, the bills of each one are taken.
    return bill[DBEF::due] <= wanted.last_due && awaits_list(bill) && is_of_kinds(bill, wanted.kinds.checked)
        && (wanted.our_bank.empty() || bill[DBEF::our_bank] == wanted.our_bank);
}

PrintedBills print_presentation_list(const DIST::Options& wanted)
{
    using namespace layouts::DIST;
    Report report(layout, {.steps = get_num_in_file(DBEF::code)});
    if (!report)
        return {};
    report.set_selection(list_entry(id("lbzp"), wanted.presentation));
    report.band(HDDP)
        .set(addressee, wanted.bank_name)
        .set(bank_town, wanted.bank_town)
        .set(issued, wanted.issued);
    auto row = report.band(RODP);
    auto total = report.band(FOD2);
    PrintedBills listed;
    Ceiling ceiling(wanted.ceiling);
    auto bills = scan(DBEF::by_number());
    for (const auto& bill : report.walk(bills)) {
        // The ceiling is asked last, and only about bills that are wanted, so that no other counts
        // against it.
        if (!is_wanted(bill, wanted) || !ceiling.takes(bill[DBEF::amount]))
            continue;
        const auto customer = find_record(DBCF::by_code(bill[DBEF::party]));
        // The customer's own CFDE goes over the one that addressed_by_banks gave.
        row.fill(addressed_by_banks(customer).set(DBCF::CFDE, customer[DBCF::CFDE]))
            .fill(find_record(DBBA::by_code(bank_of(bill))))
            .fill(bill)
            .set(letters, letters_of_kind(bill, "RI"))
            .set(line_number, listed.size() + 1);
        // A row that wasn't printed ends the list before its bill enters the total or the answer,
        // so only bills on the paper can be marked later.
        if (!report.print(row))
            break;
        total.add_up(row, EFIM);
        listed.push_back(bill);
    }
    if (!listed.empty())
        report.print(total.set(account, find_record(DBBZ::by_code(wanted.our_bank))[DBBZ::BZCC]));
    // If the report can't be finished the answer is empty, and the caller has no bill to offer for
    // marking.
    return report.finish() ? listed : PrintedBills();
}

Result distinta_di_presentazione(const DIST::Options& wanted)
{
    offer_to_mark(print_presentation_list(wanted), BillMark::in_list, MGetString(text_id::DPDF));
    return 0;
}

void PresentationList::start()
{
    constexpr std::size_t room = 40;
    options.issued = here_and_now(room);
    options.presentation = 1;
    options.last_due = EndOfMonth(addmonths(today(), 3));
    // The scan begins at the first proposal and goes on by due date, so the last bill that waits
    // decides. In January the proposal is the end of April; a bill due on 15 June moves it to 30
    // June.
    for (const auto& bill : scan_from(DBEF::by_due_date(options.last_due)))
        if (awaits_list(bill))
            options.last_due = EndOfMonth(bill[DBEF::due]);
    options.our_bank = company_record()[TBUT::UTBZ];
    // rules calls it only on a change of the bank, so the first one is filled in here.
    address_to_bank();
}

void PresentationList::rules()
{
    if (changed(options.our_bank))
        address_to_bank();
}

void PresentationList::address_to_bank()
{
    const auto account = find_record(DBBZ::by_code(options.our_bank));
    // An unknown bank leaves the fields as they stand.
    if (!account)
        return;
    options.bank_name = account[DBBZ::BZde];
    // With BZmo blank the presentation stays as it was, at first the 1 from start.
    if (!account.blank(DBBZ::BZmo))
        options.presentation = account[DBBZ::BZmo];
    if (const auto branch = find_record(DBBA::by_code(account[DBBZ::BZBA])))
        options.bank_town = branch[DBBA::BAlo];
}

}
