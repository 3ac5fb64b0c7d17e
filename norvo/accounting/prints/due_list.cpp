/*
 * Chooses open items by the options of a print and breaks them down into the instalments still
 * due. due_list is the main path: each_selected_item walks the archive, dues_to_party gives an
 * item's instalments, await_bank notes what bills may bring, falls_due keeps those that the print
 * wants, and paid_on_account adds a negative row for money on account. The order matters, as
 * falls_due reads what await_bank sets. each_item_as_listed is the simpler path, item by item and
 * without instalments.
 */
#include "norvo/accounting/prints/due_list.h"

#include "database/item_rows.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/prints/dues_on_account.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/list_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"

namespace norvo {

static bool passes(ItemHead item, const LIPA::Options& wanted)
{
    if (!wanted.parties.holds(item[DBPA::party]) || !wanted.agents.holds(item[DBPA::agent])
        || (!wanted.terms.empty() && wanted.terms != item[DBPA::terms]) || !wanted.conditions.pass(item))
        return false;
    // The party's card is read only where a condition asks for it. An item whose party can't be
    // found passes.
    if (!wanted.conditions.any(DBCF::code))
        return true;
    const auto party = find_record(DBCF::by_code(item[DBPA::party]));
    return !party || wanted.conditions.pass(party);
}

static std::string letter_of(Counterpart side)
{
    return side == Counterpart::both ? "" : std::string(1, static_cast<char>(side));
}

Range<std::string> beginnings_of_codes(const LIPA::Options& wanted, Counterpart side)
{
    const std::string letter = letter_of(side);
    // Suppliers up to F00200 give F to F00200; with no codes asked for, F to F, which as
    // beginnings cover all suppliers. The upper code isn't held to the side, hence the check of
    // the letter in each_selected_item.
    return {std::max(letter, wanted.parties.from), wanted.parties.to.empty() ? letter : wanted.parties.to};
}

void each_selected_item(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<void(ItemHead)>& take)
{
    const Range<std::string> codes = beginnings_of_codes(wanted, side);
    auto items = scan_between(DBPA::by_document.beginning(codes.from), DBPA::by_document.beginning(codes.to));
    for (const auto& item : report.walk(items))
        if (item[DBPA::party].starts_with(letter_of(side)) && passes(item, wanted))
            take(item);
}

static bool comes_before(const scadpa& one, const scadpa& other)
{
    const auto key = [](const scadpa& due) {
        return std::tuple(std::string_view(due.group), due.due(), due.item.characters(DBPA::party));
    };
    // Equal keys are left to numdoc_cmp. A row of money on account ties in full with its
    // instalment, and the stable sort keeps it behind.
    if (key(one) != key(other))
        return key(one) < key(other);
    return numdoc_cmp(one.item.characters(DBPA::document), other.item.characters(DBPA::document)) < 0;
}

bool is_selected(RecordView<DBCF::Stored> party, const LIPA::Options& wanted)
{
    // Without an item there are no terms or item fields to compare, so asking for either rules him
    // out.
    return wanted.parties.holds(party[DBCF::CFCD]) && wanted.agents.holds(party[DBCF::CFAG])
        && wanted.terms.empty() && !wanted.conditions.any(DBPA::code) && wanted.conditions.pass(party);
}

void each_item_as_listed(
    BasicReport& report, const LIPA::Options& wanted, const std::function<void(ItemHead)>& take)
{
    // The document order is left to each_selected_item, which also narrows the range by code; the
    // others read the whole archive and filter it. A key not named here falls back to by_number.
    const int key = shared_list(*getnamedarchinfo(DBPA::code))->view.key();
    if (key == DBPA::by_document.number)
        return each_selected_item(report, wanted, Counterpart::both, take);
    auto items = scan(key == DBPA::by_agent.number ? DBPA::by_agent()
            : key == DBPA::by_entry.number         ? DBPA::by_entry()
                                                   : DBPA::by_number());
    for (const auto& item : report.walk(items))
        if (passes(item, wanted))
            take(item);
}

// A reminder sets off what the customer is owed without waiting for its day. That may have lowered a bill
// that the bank collects later: the rest of its instalment is listed, too.
static bool falls_due(const ItemDue& unpaid, ItemHead item, const LIPA::Options& wanted)
{
    const bool is_reminder
        = wanted.print == LIPA::Print::reminders || wanted.print == LIPA::Print::reminders_by_agent;
    const bool is_owed_to_him = !unpaid.is_set_off && in_account_currency(unpaid.still_due).sign() < 0;
    // An instalment of 1000 with 700 awaited from the bank leaves 300 to ask for.
    const bool has_lowered_bill = in_account_currency(unpaid.awaited).sign() > 0
        && in_account_currency(sum(unpaid.still_due, -unpaid.awaited)).sign() > 0;
    // For a reminder with dates from 1 to 31 March, a credit due on 30 April is listed if its
    // document is of 10 March, but not if it is of 5 April.
    return wanted.dates.holds(unpaid.scheduled.due)
        || (is_reminder && (is_owed_to_him || has_lowered_bill)
            && !wanted.dates.begins_after(unpaid.scheduled.due)
            && !wanted.dates.ends_before(item[DBPA::document_date]));
}

// One that was written in place of another may fall due on the day of an instalment, and collects none.
static bool collects(
    RecordView<DBEF::Stored> bill, const ItemDue& due, std::span<const Filed<DBEF::Stored>> bills)
{
    // The number of a new bill settles it. Without one the same due date is needed, and neither an
    // instalment that came back nor a renewal counts.
    return due.new_bill != 0
        ? due.new_bill == bill[DBEF::number]
        : !due.came_back && due.scheduled.due == bill[DBEF::due] && !is_renewal(bill, bills);
}

// The bank collects it on its day. Once that is over the bill may have come back: whoever marks it tells.
static void await_bank(std::vector<ItemDue>& dues, ItemHead item, PartyBills& bills)
{
    if (dues.empty())
        return;
    // perhaps_paid starts from awaited and grows with each part below, awaited only with those of
    // bills whose day isn't over. So the first includes the second.
    for (ItemDue& due : dues)
        due.perhaps_paid = due.awaited;
    const auto own = bills.of(item);
    const auto is_at_bank = [](const auto& bill) { return was_sent(bill) && still_asks(bill); };
    database::ItemBills::OpenItem whole;
    // The item's card is read only when a bill is at the bank. If that fails, the dues keep what
    // they came with.
    if (std::ranges::none_of(own, is_at_bank) || !read_card(item[DBPA::number], whole).ok())
        return;
    std::erase_if(whole.rows,  // they may be as much as a bill, and are no money
        [](const auto& row) { return is_credit_note(find_record(TBCC::by_code(row[DBRP::reason]))); });
    const database::ItemBills owed(whole, own, fixed_codes(), carries_bills);
    for (const auto& bill : own) {
        if (!is_at_bank(bill) || owed.still_here(bill[DBEF::number]) == rules::Dec())
            continue;
        rules::Dec left = in_account_currency(database::instalment_in_bill(bill, item));
        for (ItemDue& due : dues) {
            if (!collects(bill, due, own))
                continue;
            // Taking off perhaps_paid keeps two bills from covering the same money. A share of 500
            // on two instalments open for 300 and 400 gives 300 and 200.
            const rules::Dec open = in_account_currency(sum(due.still_due, -due.perhaps_paid));
            const rules::Dec part = rules::no_more_than(left, open);
            left = left - part;
            due.perhaps_paid = sum(due.perhaps_paid, rules::in_both(part));
            // A bill due today is still awaited; from tomorrow on it is only perhaps paid.
            if (bill[DBEF::due] >= today())
                due.awaited = sum(due.awaited, rules::in_both(part));
        }
    }
}

// With it goes as much of what the instalment still waits for because a bill's money isn't entered.
static ItemDue paid_on_account(ItemDue due, const rules::Dec& money)
{
    // Money of 700 on an instalment of 1000 with 600 awaited gives a row of -700 with -600
    // awaited: together they leave 300 due and nothing awaited.
    due.still_due = rules::in_both(-money);
    for (rules::LireEuro* const awaited : {&due.awaited, &due.perhaps_paid})
        *awaited = rules::in_both(-rules::lesser(money, in_account_currency(*awaited)));
    return due;
}

std::vector<scadpa> due_list(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<std::string(ItemHead)>& group_of)
{
    std::vector<scadpa> list;
    PartyBills bills;
    DuesOnAccount on_account(money_on_account(beginnings_of_codes(wanted, side)));
    each_selected_item(report, wanted, side, [&](ItemHead item) {
        std::vector<ItemDue> dues = dues_to_party(item, bills);
        await_bank(dues, item, bills);
        // The place counts skipped instalments too, since paid_of finds the money by it.
        for (std::size_t place = 0; place < dues.size(); ++place) {
            if (!falls_due(dues[place], item, wanted))
                continue;
            list.push_back({dues[place], Record<DBPA::Stored>(item.bytes()), group_of(item)});
            if (const rules::Dec paid = on_account.paid_of(item, place); paid.sign() > 0) {
                scadpa money = list.back();
                static_cast<ItemDue&>(money) = paid_on_account(money, paid);
                money.is_on_account = true;
                list.push_back(std::move(money));
            }
        }
    });
    std::ranges::stable_sort(list, comes_before);
    report.phase(static_cast<std::int32_t>(list.size()));
    return list;
}

std::string agent_and_party(ItemHead item)
{
    return item[DBPA::agent] + ' ' + item[DBPA::party];
}

PrintOrder open_items_order()
{
    return {.steps = get_num_in_file(DBPA::code), .action = LIPA::Options::code};
}

std::string open_items_selection(
    const LIPA::Options& wanted, std::string_view dates_of, DayNumber balances_of)
{
    return std::string(Selection()
                           .add("Situazione al " + day_in_words(balances_of))
                           .add(dates_of, wanted.dates)
                           .add("Codice", wanted.parties)
                           .add("Agente", wanted.agents)
                           .add("Pagamento " + wanted.terms, !wanted.terms.empty())
                           .add(wanted.conditions));
}

std::string title_for(std::string_view print, Counterpart side)
{
    // Both sides would read as customers; the cash flow brings a title of its own.
    return std::string(print) + (side == Counterpart::suppliers ? " fornitori" : " clienti");
}

}
