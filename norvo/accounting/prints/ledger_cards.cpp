/*
 * Prints a card for each account, customer or supplier: the balance brought along, the rows of the
 * period with a running balance, and a line of totals. LedgerCards::print walks the chart of
 * accounts and then the parties, handing each code, name and previous year's balance to
 * print_card. That method folds the rows before the period into the opening balance, sorts the
 * rest and passes them one by one to print_row. The listing and the call from a form differ only
 * in their options and print order.
 */
#include "norvo/accounting/prints/ledger_cards.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "layouts/LIPT.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/openings.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "records/TBCC.h"
#include "rules/account_code.h"

namespace norvo {

namespace page = layouts::LIPT;

// The other side of the row; of an invoice's row its customer or supplier. What opens the accounts has none.
static std::string counterpart_of(const AccountRow& side)
{
    const auto& row = side.row;
    const std::string other
        = row[row[DBRN::debit_account] == side.account ? DBRN::credit_account : DBRN::debit_account];
    // Only a code that begins with other_rows needs a search through the entry. An opening entry
    // returns that code as it is, and print_row then leaves out the second line if it is no
    // account.
    if (!other.starts_with(database::other_rows)
        || find_record(DBPN::by_number(row[DBRN::entry]))[DBPN::reason]
            == fixed_codes()[TBXF::opening_reason])
        return other;
    // The party is sought in the one row found by the entry's number. If that row debits a
    // customer, the card of an account moved by a later row names this customer. The card's own
    // code is passed over, so that it never names itself.
    const auto first = find_record(DBRN::by_entry(row[DBRN::entry]));
    for (const std::string& code : {first[DBRN::debit_account], first[DBRN::credit_account]})
        if (database::is_party(code) && code != side.account)
            return code;
    return other;
}

namespace {

class LedgerCards {
public:
    LedgerCards(const PART::Options& wanted, const PrintOrder& order)
        : wanted(wanted)
        , report(page::layout, order)
    {
    }
    void print();

private:
    void print_card(const std::string& code, const std::string& name, const rules::Dec& of_previous_year);
    void print_row(std::string_view of, const AccountRow& side, const rules::Dec& balance);

    // Held by reference: the options must outlive the object, which both callers ensure by using
    // it within a single statement.
    const PART::Options& wanted;
    const CarriedAccounts carried_accounts;
    decltype(Report(page::layout)) report;
    AccountRows journal;
};

}

void LedgerCards::print_row(std::string_view of, const AccountRow& side, const rules::Dec& after)
{
    using namespace page;
    const auto entry = find_record(DBPN::by_number(side.row[DBRN::entry]));
    std::string words = side.row[DBRN::description];
    if (words.empty())
        words = find_record(TBCC::by_code(entry[DBPN::reason]))[TBCC::description];
    auto row = report.band(ROPT);
    row.fill(entry).set(text, words).set(debit, side.amount.debit).set(credit, side.amount.credit);
    // Asked for before the first of the two lines is printed, so that a page break does not part
    // them.
    if (!wanted.one_line)
        report.keep_together(ROPT, ROCP);
    report.print(row.set(running, after));
    if (wanted.one_line)
        return;
    // A row may come from an account other than the card's own; the second line then names that
    // account instead of the counterpart.
    const std::string other = side.account == of ? counterpart_of(side) : side.account;
    if (is_account(other))
        report.print(report.band(ROCP).set(account, other).set(account_name, account_state(other).name));
}

// A card without rows in the period is printed only for the balance that it brings along.
void LedgerCards::print_card(
    const std::string& code, const std::string& name, const rules::Dec& of_previous_year)
{
    using namespace page;
    // The previous year's balance is a single figure that no condition on entries can be tested
    // against. With such conditions the card starts from zero and counts only the entries that
    // pass.
    const bool chooses_entries = wanted.conditions.any(DBPN::code);
    rules::Dec balance = carried_accounts.holds(code) && !chooses_entries
        ? in_this_years_currency(of_previous_year)
        : rules::Dec();
    std::vector<AccountRow> sides;
    // Read from day 0 and not from the start of the period, because earlier rows make up the
    // opening balance. With 100.00 carried over, an earlier row of balance 50.00 and one in the
    // period of -30.00, the card opens at 150.00 and closes at 120.00.
    report.fail(journal.each(code, {0, wanted.dates.to}, [&](const AccountRow& side) {
        if (chooses_entries && !wanted.conditions.pass(find_record(DBPN::by_number(side.row[DBRN::entry]))))
            return;
        if (wanted.dates.begins_after(side.row[DBRN::date]))
            balance = balance + side.amount.balance();
        else
            sides.push_back(side);
    }));
    // Leaving before new_page keeps a skipped card from costing an empty page.
    if (sides.empty() && balance.sign() == 0)
        return;
    // The running balance depends on this order: by day, then by entry, then by row within the
    // entry.
    std::ranges::stable_sort(sides, {}, [](const AccountRow& side) {
        return std::tuple(side.row[DBRN::date], side.row[DBRN::entry], side.row[DBRN::row]);
    });
    if (wanted.own_pages)
        report.new_page();
    report.print_heading(report.band(RSPT).set(account, code).set(account_name, name), SPPT, ROPT, ROCP);
    auto carried = report.band(SPPT).set(running, balance);
    if (balance.sign() != 0)
        report.print(carried);
    // The opening band doubles as the line brought forward on later pages, also when it was not
    // printed at the start because the balance was zero.
    report.repeat_on_next_pages(SPPT);
    AccountTurnover all;
    for (const AccountRow& side : sides) {
        if (report.stopped())
            return;
        // Set before the row is added: if the page breaks at this row, the new page must open with
        // the balance before it. Opening at 150.00 with rows of -30.00 and 10.00, the second row
        // finds 120.00 here and prints 130.00.
        carried.set(running, balance + all.balance());
        all += side.amount;
        print_row(code, side, balance + all.balance());
    }
    // Debit and credit add up the period alone, while the balance also includes what was brought
    // along.
    report.print(report.band(TOPT)
                     .set(account, code)
                     .set(debit, all.debit)
                     .set(credit, all.credit)
                     .set(running, balance + all.balance()));
}

void LedgerCards::print()
{
    if (!report)
        return;
    const auto& [from, to] = wanted.accounts;
    report.set_selection(Selection()
                             .add_year()
                             .add("Conto", wanted.accounts)
                             .add("Movimenti", wanted.dates)
                             .add(wanted.conditions));
    const std::string last = to.empty() ? "" : to + '.';  // with the levels below it
    // The upper limit gets a dot so that 12.03 also takes in 12.03.001. The codes of parties have
    // no levels, so their scan uses the limit as given and tests each code against the range.
    auto accounts = scan_between(DBSK::by_code.beginning(from), DBSK::by_code.beginning(last));
    for (const auto& account : report.walk(accounts))
        if (is_subconto(account[DBSK::code_of_account]) == 0 && wanted.conditions.pass(account))
            print_card(account[DBSK::code_of_account], account[DBSK::description],
                account[DBSK::totals[database::previous_totals]][DBSK::Totals::balance]);
    auto parties = scan_between(DBCF::by_code.beginning(from), DBCF::by_code.beginning(to));
    for (const auto& party : report.walk(parties))
        if (wanted.accounts.holds(party[DBCF::CFCD]) && wanted.conditions.pass(party))
            print_card(party[DBCF::CFCD], party[DBCF::CFDE],
                party[DBCF::totals[database::previous_totals]][DBCF::Totals::balance]);
    report.finish();
}

void list_partitari(const PART::Options& wanted)
{
    // One report walks both archives, so its steps are the sum of their records.
    LedgerCards(wanted,
        {.steps = get_num_in_file(DBSK::code) + get_num_in_file(DBCF::code), .action = PART::Options::code})
        .print();
}

void partitari_from_form(std::string_view code)
{
    PART::Options wanted;
    // The same code bounds the scans of both archives, so the caller need not say whether it is an
    // account or a party.
    wanted.accounts.from = wanted.accounts.to = code;
    LedgerCards(wanted, {.action = PART::Options::code, .to_viewer = true}).print();
}

}
