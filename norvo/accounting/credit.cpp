/*
 * Works out what a party's bills still have to collect and how much credit the party has left. The
 * constructor of PartysBills reads the bills, adds up their instalments by invoice, joins the open
 * items to them and splits each into what the portfolio has and what no bill covers. The other
 * methods start from these figures and hand out amounts bill by bill, so the order by due date
 * decides who gets them. still_due() and collected_beyond() go through due_by_invoices(), credit()
 * and settle(), in that order. remaining_credit() uses the same figures to count money once that
 * stands in two places, and RemainingCredit keeps its last answer.
 */
#include "norvo/accounting/credit.h"

#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/network/servers.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "records/DBRP.h"
#include "rules/bounds.h"

#include <algorithm>
#include <numeric>
#include <ranges>
#include <set>
#include <tuple>

namespace norvo {

using rules::Dec;
using BillView = RecordView<DBEF::Stored>;

static Dec sum_of(const std::vector<Dec>& amounts)
{
    return std::accumulate(amounts.begin(), amounts.end(), Dec());
}

bool still_asks(BillView bill)
{
    return !bill[DBEF::paid] && !bill[DBEF::unpaid];
}

// Or should be by now, and nobody has marked it.
static bool is_collected(BillView bill)
{
    return !bill[DBEF::unpaid]
        && (bill[DBEF::paid] || (bill[DBEF::definitive] && bill[DBEF::due] <= today()));
}

namespace {

// What has left an item.
struct TakenOff {
    Dec by_bills;  // less what came back with them; below 0 of a credit note
    // Each amount is kept apart, because still_to_enter() recognises a bill's money by its amount.
    std::vector<Dec> money;
};

}

static TakenOff taken_off(std::int32_t item)
{
    const auto fixed = fixed_codes();
    TakenOff taken;
    // A row that lowers the item by 100 raises it by -100, so it adds 100 here; a return of bills
    // for 100 takes that off again. Credit notes go into neither figure, as they are no money
    // received.
    for (const auto& row : scan(DBRP::by_item(item))) {
        const std::string reason = row[DBRP::reason];
        const bool came_back = !row[DBRP::lowers] && database::is_return_of_bills(reason, fixed);
        if (came_back || carries_bills(row))
            taken.by_bills = taken.by_bills - database::raised_by_row(row);
        else if (!is_credit_note(find_record(TBCC::by_code(reason))))
            taken.money.push_back(-database::raised_by_row(row));
    }
    return taken;
}

// Of bills that were collected, what no entry has brought yet. An amount tells whose money it is; other
// money pays first what has no bill.
static Dec still_to_enter(std::vector<Dec> collected, std::vector<Dec> money, const Dec& without_bill)
{
    // A matched amount is removed, so that one payment answers for one bill: two bills of 100 and
    // a single payment of 100 leave one bill open.
    const auto has_come = [&](const Dec& amount) {
        const auto own = std::ranges::find(money, amount);
        return own != money.end() && (money.erase(own), true);
    };
    std::erase_if(collected, has_come);
    Dec left;
    // Bills of 200 and 300 with one payment of 500 match at the second step, and the sum starts
    // again from 0. Only neighbours in the list can be found together, so its order counts.
    for (const Dec& bill : collected) {
        left = left + bill;
        if (has_come(left))  // one entry for several bills
            left = {};
    }
    // Money that matched nothing pays first what has no bill. With 200 left, 150 unmatched and 100
    // without a bill, 50 goes to the bills and 150 is still to enter.
    return not_negative(left - not_negative(sum_of(money) - without_bill));
}

PartysBills::PartysBills(const std::string& code)
    : party(code)
{
    std::map<std::string, Dec> marked;
    std::map<std::string, std::vector<Dec>> collected;
    for (const auto& bill : scan(DBEF::by_party(party))) {
        bills.push_back(bill);
        for (const auto& [reference, instalment] : instalments_in(bill)) {
            // A bill that isn't paid waits for its money, and with the unpaid mark it has also
            // come back. One that is paid alone is marked; one with both marks counts in neither
            // sum.
            if (!bill[DBEF::paid]) {
                // Every reference of a bill that isn't paid gets its entry here.
                // take_back_settlement() and owed_without_item() rely on that when they call at().
                Item& item = items[reference];
                item.waiting = item.waiting + instalment;
                if (bill[DBEF::unpaid])
                    item.came_back = item.came_back + instalment;
            } else if (!bill[DBEF::unpaid])
                marked[reference] = marked[reference] + instalment;
            // Bills marked as paid go before those merely past their date, so that
            // still_to_enter() tries them together first.
            if (auto& own = collected[reference]; is_collected(bill))
                own.insert(bill[DBEF::paid] ? own.begin() : own.end(), instalment);
        }
    }
    // take_share() and settle() give to whoever comes first, so this order decides the result; the
    // number settles equal dates.
    std::ranges::sort(
        bills, {}, [](BillView bill) { return std::tuple(bill[DBEF::due], bill[DBEF::number]); });
    for (const auto& [reference, billed] : items)  // a client waits once for all
        database::will_find(database::item_key(party, reference));
    for (auto& [reference, billed] : items)
        if (const auto item = find_record(database::item_key(party, reference))) {
            // Where no item is found the number stays 0, which the rest of the class reads as
            // having no open item.
            billed.open_item = item[DBPA::number];
            billed.balance = rules::in_account_currency(item[DBPA::balance]);
            database::will_scan(DBRP::by_item(billed.open_item));
        }
    for (auto& [reference, billed] : items)
        if (billed.open_item != 0) {
            // The money of a bill takes it from the portfolio, or off the item where none carried it over.
            TakenOff taken = taken_off(billed.open_item);
            const Dec paid = marked[reference];
            // Signs are turned for a credit note: with -50 waiting, -30 taken by bills and nothing
            // marked, 30 has been carried over and the portfolio has -30. Nothing of it is
            // unbilled.
            if (billed.waiting.sign() < 0) {  // bills ask for less with it
                billed.in_portfolio = -lesser(not_negative(paid - taken.by_bills), -billed.waiting);
                continue;
            }
            taken.by_bills = not_negative(taken.by_bills);
            // Marked bills have used up their part already: of 300 taken by bills, with 100 marked
            // and 250 waiting, 200 is in the portfolio.
            billed.in_portfolio = lesser(not_negative(taken.by_bills - paid), billed.waiting);
            // This rebuilds the invoice as it was before bills and money lowered it. Take 1000
            // with one bill of 600 not yet due: 600 is awaited and 400 unbilled. If the bill isn't
            // carried over, the balance is 1000 and loses 600; if it is, the balance is 400 and
            // by_bills cancels the 600. Both ways give 400.
            const Dec all = billed.balance + taken.by_bills + sum_of(taken.money);
            const Dec asked = billed.still_asked() + paid;
            const Dec awaited = asked - sum_of(collected[reference])
                + still_to_enter(collected[reference], taken.money, not_negative(all - asked));
            billed.unbilled = not_negative(billed.balance - not_negative(awaited - taken.by_bills));
        }
    // This has to wait until all items have their balance and portfolio, since it compares one
    // invoice with another.
    for (const BillView bill : bills)
        if (still_asks(bill))
            take_back_settlement(bill);
}

// An entry may have settled a credit note against the invoice before the bill does, which still names both in
// full.
void PartysBills::take_back_settlement(BillView bill)
{
    Item* invoice = nullptr;  // the one that lacks most
    Dec settled;
    for (const auto& [reference, instalment] : instalments_in(bill)) {
        Item& item = items.at(reference);
        if (item.open_item == 0)
            continue;
        // Say a bill of 800 names an invoice of 1000 and a credit note of 200, and an entry has
        // settled one against the other. The balances are 800 and 0, so the credit note has 200
        // beside its bills. Its balance goes back to -200 and the invoice's to 1000, as the bill
        // sees them.
        if (instalment.sign() < 0) {
            const Dec gone = lesser(-instalment, not_negative(item.beside_bills()));
            item.balance = item.balance - gone;
            settled = settled + gone;
        } else if (!invoice || item.beside_bills().compare(invoice->beside_bills()) < 0)
            invoice = &item;
    }
    if (invoice)
        invoice->balance = invoice->balance + settled;
}

// With 600 waiting and 200 in the portfolio, 400 still stands in the item's balance as well.
Dec PartysBills::also_in_items() const
{
    Dec both;
    for (const auto& [reference, item] : items)
        if (item.open_item != 0)
            both = both + item.waiting - item.in_portfolio;
    return both;
}

// What the bill gets of the amounts that its invoices have left, which lose it. An invoice that isn't among
// them gives all.
static Dec take_share(BillView bill, std::map<std::string, Dec>& left)
{
    // It starts from the whole bill and takes off what an invoice can't give. A bill of 1000 for
    // 600 and 400, where the first invoice has 500 left, gets 900. That invoice then has 0 for the
    // next bill, so each call depends on those before it.
    Dec share = rules::in_account_currency(bill[DBEF::amount]);
    for (const auto& [reference, instalment] : instalments_in(bill))
        if (const auto item = left.find(reference); item != left.end()) {
            const Dec given = instalment.sign() < 0 ? -lesser(-instalment, -item->second)
                                                    : lesser(instalment, item->second);
            share = share - (instalment - given);
            item->second = item->second - given;
        }
    return share;
}

std::map<std::int32_t, Dec> PartysBills::beside_items() const
{
    std::map<std::string, Dec> carried_over;
    for (const auto& [reference, item] : items)
        if (item.open_item != 0)
            carried_over[reference] = item.in_portfolio;
    std::map<std::int32_t, Dec> beside;
    // Bills come by due date: with 600 carried over and two bills of 400, the first has 400 and
    // the second 200.
    for (const BillView bill : bills)
        if (!bill[DBEF::paid])
            beside[bill[DBEF::number]] = take_share(bill, carried_over);
    return beside;
}

// Of one that came back, what no open item has, and no copy asks for or has brought.
Dec PartysBills::owed_without_item(BillView returned) const
{
    std::set<std::string> invoices;
    for (const PartOfBill& part : instalments_in(returned))
        if (items.at(part.reference).open_item == 0)
            invoices.insert(part.reference);
    // This is the bill without the instalments of other invoices. If 400 of 1000 belongs to an
    // invoice without an open item, and a copy names 150 of it, 250 is owed.
    const auto own_part = [&](BillView bill) {
        Dec part = rules::in_account_currency(bill[DBEF::amount]);
        for (const auto& [reference, instalment] : instalments_in(bill))
            if (!invoices.contains(reference))
                part = part - instalment;
        return part;
    };
    Dec owed = own_part(returned);
    // A copy is subtracted whatever its state. One that came back itself is counted on its own
    // turn in credit().
    for (const BillView bill : bills)
        if (bill[DBEF::copy_of] == returned[DBEF::number])
            owed = owed - own_part(bill);
    return not_negative(owed);
}

// Of credit notes and money on account, less what he owes without bills, which may be more.
Dec PartysBills::credit(EntriesWithoutItem& entries) const
{
    Dec credit = money_to_set_off(party, entries);
    for (const BillView bill : bills)
        if (bill[DBEF::unpaid] && !bill[DBEF::paid])
            credit = credit - owed_without_item(bill);
    for (const auto& item : scan(DBPA::by_document(party))) {
        const Dec balance = rules::in_account_currency(item[DBPA::balance]);
        const auto billed = items.find(item[DBPA::year] + item[DBPA::document]);
        // An item without a waiting bill counts whole, an invoice against him and a credit note
        // for him. One that a bill sets off gives what the bill doesn't use: a balance of -200
        // with -150 asked and nothing carried over leaves 50. For an invoice, what was paid beyond
        // the portfolio counts for him, and its unbilled part against him.
        if (billed == items.end())
            credit = credit - balance;
        else if (const Item& known = billed->second; known.still_asked().sign() < 0)  // a bill has set it off
            credit = credit + not_negative(known.still_asked() - known.in_portfolio - balance);
        else
            credit = credit + not_negative(-balance - known.in_portfolio) - known.unbilled;
    }
    return credit;
}

// Before anything else that he has is set off.
std::map<std::int32_t, Dec> PartysBills::due_by_invoices() const
{
    std::map<std::string, Dec> owed;
    // Credit notes stay out, so take_share() lets a bill have them in full.
    for (const auto& [reference, item] : items)
        if (item.open_item != 0 && item.waiting.sign() >= 0)
            owed[reference] = not_negative(item.balance + item.in_portfolio);
    std::map<std::int32_t, Dec> due;
    // Going backwards leaves the shortfall to the earliest bills. If 500 is owed and two bills ask
    // for 400 each, the later one gets 400 and the first 100, since payments settle the first
    // instalments.
    for (const BillView bill : std::views::reverse(bills))
        if (bill[DBEF::unpaid])
            due[bill[DBEF::number]] = rules::in_account_currency(bill[DBEF::amount]);
        else if (!bill[DBEF::paid])
            due[bill[DBEF::number]] = take_share(bill, owed);
    return due;
}

// Answers what no bill has taken.
Dec PartysBills::settle(std::map<std::int32_t, Dec>& due, Dec left) const
{
    // The earliest bills are settled first: 150 against dues of 100 and 80 leaves 0 and 30, and
    // returns 0.
    for (const BillView bill : bills)
        if (still_asks(bill) && !bill[DBEF::definitive]) {  // the bank has those
            Dec& of_bill = due[bill[DBEF::number]];
            const Dec settled = lesser(left, not_negative(of_bill));
            of_bill = of_bill - settled;
            left = left - settled;
        }
    return left;
}

std::map<std::int32_t, Dec> PartysBills::still_due(EntriesWithoutItem& entries) const
{
    auto due = due_by_invoices();
    // Credit may be below 0 when he owes more without bills. That must not raise what the bills
    // ask for.
    settle(due, not_negative(credit(entries)));
    return due;
}

Dec PartysBills::collected_beyond(const Dec& credited) const
{
    Dec at_bank;
    for (const BillView bill : bills)
        if (still_asks(bill) && bill[DBEF::definitive] && bill[DBEF::due] >= today())
            at_bank = at_bank + rules::in_account_currency(bill[DBEF::amount]);
    // Without such bills the answer is 0, and the entries needn't be read.
    if (at_bank.sign() == 0)
        return {};
    EntriesWithoutItem entries;
    auto due = due_by_invoices();
    // With 500 credited and a credit of -100, 400 is to be settled. If the open bills take 250,
    // 150 is left, and that is the answer as long as the bank has that much to collect.
    const Dec left = settle(due, not_negative(credit(entries) + credited));
    return lesser(lesser(left, credited), at_bank);
}

Dec paid_without_entry(const std::string& party, const Dec& on_account)
{
    Dec paid;
    PartyBills bills;
    const auto is_marked = [](BillView bill) { return bill[DBEF::paid] && !bill[DBEF::unpaid]; };
    for (const auto& item : scan(DBPA::by_document(party)))
        if (!item.blank(DBPA::balance) && std::ranges::any_of(bills.of(item), is_marked))
            for (const ItemDue& due : fill_inscadenza(item, bills))
                paid = paid + rules::in_account_currency(due.awaited);
    return not_negative(paid - not_negative(on_account));
}

rules::LireEuro remaining_credit(RecordView<DBCF::Stored> customer)
{
    EntriesWithoutItem entries;
    return remaining_credit(customer, entries);
}

rules::LireEuro remaining_credit(RecordView<DBCF::Stored> customer, EntriesWithoutItem& entries)
{
    rules::LireEuro left = customer[DBCF::CFFI];
    for (const auto& used : {DBCF::open_items, DBCF::CFf2, DBCF::CFf3})
        left = rules::sum(left, -customer[used]);
    // Items and bills were subtracted apart, so what stands in both is added back once.
    if (!customer.blank(DBCF::CFf2))
        left = rules::sum(left, rules::in_both(PartysBills(customer[DBCF::CFCD]).also_in_items()));
    if (!customer.blank(DBCF::CFFI) || company_status()[SYST::checks_credit]) {
        const std::string party = customer[DBCF::CFCD];
        // The greater of the two sums counts, not both together: with 100 on account and 300 paid
        // without an entry, the second call gives 200 and the total is 300.
        const Dec on_account = money_on_account(party, {}, entries);
        left = rules::sum(left, rules::in_both(on_account + paid_without_entry(party, on_account)));
    }
    return left;
}

rules::LireEuro RemainingCredit::of(RecordView<DBCF::Stored> customer)
{
    const archinfo* const bills = getnamedarchinfo(DBEF::code);
    const std::int32_t changes = bills ? bills->rereads : 0;
    // The count of rereads shows changes to bills that leave the customer's record as it was.
    if (changes != bills_seen || !std::ranges::equal(customer.bytes(), customer_before.bytes())) {
        // The watch must exist before the reading starts. If a read fails, the answer is still
        // returned but not remembered, so the next call works it out again.
        const database::AnswerWatch all_read;
        before = remaining_credit(customer);
        if (all_read.result() == 0) {
            customer_before.assign(customer);
            bills_seen = changes;
        }
    }
    return before;
}

}
