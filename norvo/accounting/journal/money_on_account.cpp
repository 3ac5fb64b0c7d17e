#include "norvo/accounting/journal/money_on_account.h"

#include "common/journal.h"
#include "common/ledger.h"
#include "database/item_rows.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "rules/account_code.h"
#include "rules/bounds.h"
#include "rules/exchange_rates.h"
#include "rules/money.h"

namespace norvo {

// What the entry's rows without an open item leave on each party's account; below 0 they take it from there.
static std::map<std::string, rules::Dec> put_on_account(const JournalEntry& entry)
{
    std::map<std::string, rules::Dec> money;
    for (const GeneralRow& row : entry.rows)
        for (const std::string& party : {row.debit_account, row.credit_account})
            if (row.open_item.empty() && database::is_party(party))
                money[party] = money[party] - raised_by(row, party);
    return money;
}

// In both years while the previous one is open, whichever the session works on: items know of no years.
static rules::Dec balance_by_now(RecordView<DBCF::Stored> card)
{
    const auto status = company_status();
    const auto balance_in
        = [&](std::size_t year) -> rules::Dec { return card[DBCF::totals[year]][DBCF::Totals::balance]; };
    const rules::Dec current = balance_in(database::current_totals);
    return status[SYST::previous_year_open] && status[SYST::adds_previous_balances]
        ? current + in_this_years_currency(balance_in(database::previous_totals))
        : current;
}

// By how much the party's open items ask for more than its account.
static rules::Dec asked_beyond_account(const std::string& party)
{
    rules::Dec money = -database::raised_by(party, balance_by_now(find_record(DBCF::by_code(party))), {});
    for (const auto& item : scan(DBPA::by_document(party)))
        money = money + in_account_currency(item[DBPA::balance]);
    return money;
}

bool has_money_on_account(const std::string& party, const JournalEntry& stored)
{
    return (asked_beyond_account(party) - put_on_account(stored)[party]).sign() > 0;
}

static bool moves_items(const JournalEntry& entry)
{
    return moves_open_items(find_record(TBCC::by_code(entry.head[DBPN::reason])));
}

static bool pays_item(const JournalEntry& entry, const std::string& party)
{
    return std::ranges::any_of(entry.rows,
        [&](const GeneralRow& row) { return !row.open_item.empty() && raised_by(row, party).sign() < 0; });
}

// Costs that are charged to somebody beside his items are owed, too: no money on account has paid them. An
// entry without items keeps a deposit for good.
static rules::Dec charged_in(const JournalEntry& entry, const std::string& party)
{
    if (std::ranges::all_of(entry.rows, [](const GeneralRow& row) { return row.open_item.empty(); }))
        return {};
    const bool is_customer = rules::account_kind(party) == rules::AccountKind::customer;
    rules::Dec charged;
    for (const GeneralRow& row : entry.rows) {
        const int kind = gettipoconto(is_customer ? row.credit_account : row.debit_account);
        if (kind == lskt::costs || kind == lskt::revenues)
            charged = charged + (is_customer ? row.credit : row.debit);
    }
    return charged;
}

static bool opens_accounts(const JournalEntry& entry)
{
    return entry.head[DBPN::reason] == fixed_codes()[TBXF::opening_reason];
}

static bool carries_balances(const JournalEntry& entry)
{
    return opens_accounts(entry) || entry.head[DBPN::reason] == fixed_codes()[TBXF::balance_closing_reason];
}

// Their money is still to come.
static bool transfers_bills(const JournalEntry& entry)
{
    return !moves_items(entry) && std::ranges::any_of(entry.rows, [](const GeneralRow& row) {
        return database::is_account_of_bills(row.debit_account, fixed_codes());
    });
}

// By whatever has brought it: a payment, or a transfer from another account. Below 0 what an entry takes from
// there for an item; what others take may as well be a debt without one.
static rules::Dec left_on_account(const JournalEntry& entry, const std::string& party)
{
    const rules::Dec put = put_on_account(entry)[party];
    if (put.sign() > 0)
        return carries_balances(entry) || transfers_bills(entry) ? rules::Dec() : put;
    return moves_items(entry) ? -rules::not_negative(-put - charged_in(entry, party)) : rules::Dec();
}

std::vector<JournalEntry> EntriesWithoutItem::of(const std::string& party)
{
    std::map<std::int32_t, std::vector<Record<DBRN::Stored>>> own_rows;
    each_row_of_account(party, [&](const auto& row) {
        if (row.blank(DBRN::open_item) && row.blank(DBRN::taxable))
            own_rows[row[DBRN::entry]].emplace_back(row.bytes());
        return true;
    });
    std::vector<std::int32_t> unread;
    for (const auto& [number, rows] : own_rows)
        if (!openings.contains(number))
            unread.push_back(number);
    database::will_read_cards(DBPN::code, unread);
    std::vector<JournalEntry> entries;
    for (auto& [number, rows] : own_rows) {
        JournalEntry entry;
        if (const auto opening = openings.find(number); opening != openings.end()) {
            database::StoredEntry stored;
            stored.head = opening->second;
            stored.rows = std::move(rows);
            entry = from_stored(stored);
        } else if (!read_entry(number, entry).ok()) {
            continue;
        } else if (opens_accounts(entry)) {
            openings.emplace(number, entry.head);
        }
        entries.push_back(std::move(entry));
    }
    return entries;
}

// Of payments alone. What an opening has on the account may be the rest of old invoices, or a deposit: nobody
// can tell.
static bool sets_off_more_than_was_paid(
    const std::string& party, const JournalEntry& before, const JournalEntry& after)
{
    rules::Dec left;
    bool is_set_off = false;
    const auto add = [&](const JournalEntry& entry) {
        const rules::Dec put = left_on_account(entry, party);
        left = left + put;
        is_set_off |= put.sign() < 0 && pays_item(entry, party);
    };
    add(after);
    for (const JournalEntry& entry : EntriesWithoutItem().of(party)) {
        if (entry.number() == before.number())
            continue;
        if (opens_accounts(entry))
            return false;
        add(entry);
    }
    return is_set_off && left.sign() < 0;
}

// Refunds, openings and charges take nothing that has paid an item. Where the account had asked for more than
// the items before, nobody can tell.
bool overdraws_account(const JournalEntry& before, const JournalEntry& after)
{
    auto had = carries_balances(before) ? std::map<std::string, rules::Dec>() : put_on_account(before);
    auto has = put_on_account(after);
    for (const auto& [party, money] : had)
        has.try_emplace(party);
    return std::ranges::any_of(has, [&](const auto& of_party) {
        const auto& [party, money] = of_party;
        const rules::Dec more = money - had[party];
        if (more.sign() >= 0 || (had[party].sign() <= 0 && !pays_item(after, party)))
            return false;
        const rules::Dec now = asked_beyond_account(party);
        return now.sign() >= 0 && (now + more).sign() < 0
            && sets_off_more_than_was_paid(party, before, after);
    });
}

// Beside rows of what he owes. A year's closing names what is money on account: the rest that it opens in his
// favour has paid invoices of other books, which the ledger never had.
static rules::Dec opened_in_favour_of(const std::string& party, const JournalEntry& opening)
{
    const bool names_money = opening.head[DBPN::opens_year];
    rules::Dec money;
    for (const GeneralRow& row : opening.rows)
        if (row.open_item.empty() && (!names_money || row.description == money_in_opening))
            money = money + rules::not_negative(-raised_by(row, party));
    return money;
}

namespace {

struct LeftByPayments {
    rules::Dec money;
    std::int32_t payment = 0;  // that has brought all of it, and can still be changed
};

enum class Came { before, then, since };
using WhenItCame = std::function<Came(database::EntryHead)>;

}

static Came then(database::EntryHead)
{
    return Came::then;
}

// Items may ask for more than the account for other reasons, too: they were brought from other books, or a
// bill came back that the bank hasn't charged yet. So only what entries have left counts, and an opening in
// the party's favour; and no more than the items ask for beyond the account.
static LeftByPayments left_by_payments(const std::string& party, rules::Dec most,
    const std::vector<JournalEntry>& entries, const WhenItCame& when = then, std::int32_t without = 0)
{
    rules::Dec left;
    std::int32_t payment = 0;
    for (const JournalEntry& entry : entries) {
        const Came came = when(entry.head);
        if (entry.number() == without || came == Came::before)
            continue;
        if (came == Came::since) {
            most = most - put_on_account(entry)[party];
            continue;
        }
        const bool opens = opens_accounts(entry);
        const rules::Dec put = opens ? opened_in_favour_of(party, entry) : left_on_account(entry, party);
        if (put.sign() == 0)
            continue;
        const bool is_alone = left.sign() == 0 && put.sign() > 0;
        left = left + put;
        payment = is_alone && moves_items(entry) && journal::lock_of(entry.head) == 0 ? entry.number() : 0;
    }
    const rules::Dec money = rules::not_negative(rules::lesser(left, most));
    return {money, money == left ? payment : 0};
}

rules::Dec money_on_account(
    const std::string& party, const JournalEntry& without, EntriesWithoutItem& entries)
{
    const rules::Dec most = asked_beyond_account(party) - put_on_account(without)[party];
    return most.sign() > 0 ? left_by_payments(party, most, entries.of(party), then, without.number()).money
                           : rules::Dec();
}

rules::Dec money_on_account(const std::string& party, const JournalEntry& without)
{
    EntriesWithoutItem entries;
    return money_on_account(party, without, entries);
}

static std::map<std::string, rules::Dec> money_of_parties(
    const Range<std::string>& parties, const WhenItCame& when, bool may_have_gone_since)
{
    std::map<std::string, rules::Dec> asked;  // by the items
    for (const auto& item :
        scan_between(DBPA::by_document.beginning(parties.from), DBPA::by_document.beginning(parties.to))) {
        rules::Dec& sum = asked[item[DBPA::party]];
        sum = sum + in_account_currency(item[DBPA::balance]);
    }
    std::map<std::string, rules::Dec> money;
    EntriesWithoutItem entries;
    for (const auto& card :
        scan_between(DBCF::by_code.beginning(parties.from), DBCF::by_code.beginning(parties.to))) {
        const std::string party = card[DBCF::CFCD];
        const rules::Dec most = asked[party] - database::raised_by(party, balance_by_now(card), {});
        if (most.sign() <= 0 && !may_have_gone_since)
            continue;
        if (const rules::Dec left = left_by_payments(party, most, entries.of(party), when).money;
            left.sign() > 0)
            money[party] = left;
    }
    return money;
}

std::map<std::string, rules::Dec> money_on_account(
    const Range<std::string>& parties, const Range<DayNumber>& days)
{
    const auto came = [&](database::EntryHead entry) {
        const DayNumber day = entry[DBPN::date];
        return days.begins_after(day) ? Came::before : days.ends_before(day) ? Came::since : Came::then;
    };
    return money_of_parties(parties, came, days.to != 0);
}

// Its books may have payments of the first days after it.
std::map<std::string, rules::Dec> money_on_account_of_previous_year()
{
    const auto came
        = [](database::EntryHead entry) { return entry[DBPN::previous_year] ? Came::then : Came::since; };
    return money_of_parties({}, came, true);
}

rules::Dec free_to_set_off(const std::string& party, const rules::Dec& money)
{
    return money.sign() > 0
        ? rules::not_negative(money - paid_for_orders(party) - carried_beside_items(party))
        : money;
}

rules::Dec money_to_set_off(const std::string& party, const JournalEntry& without)
{
    return free_to_set_off(party, money_on_account(party, without));
}

rules::Dec money_to_set_off(const std::string& party, EntriesWithoutItem& entries)
{
    return free_to_set_off(party, money_on_account(party, {}, entries));
}

static std::string in_words(const rules::Dec& money)
{
    return grouped(money.at(rules::settings().account_decimals()).text());
}

// What his invoices have taken off would come off a second time.
static rules::Dec without_taken_off(
    const std::string& party, const rules::Dec& money, const std::string& item = {})
{
    return money.sign() == 0 ? money : rules::not_negative(money - taken_off_by_invoices(party, item));
}

// A payment that can still be changed names the item itself, if all of its money is there and the item owes
// as much.
std::string how_to_set_off(const std::string& party, const std::string& item)
{
    const rules::Dec owed = in_account_currency(find_record(database::item_key(party, item))[DBPA::balance]);
    const rules::Dec most = owed.sign() > 0 ? asked_beyond_account(party) : rules::Dec();
    if (most.sign() <= 0)
        return {};
    const auto& [money, payment] = left_by_payments(party, most, EntriesWithoutItem().of(party));
    const rules::Dec free = free_to_set_off(party, without_taken_off(party, money, item));
    if (free.sign() == 0)
        return {};
    const std::string amount = in_words(free);
    return payment != 0 && money.compare(owed) <= 0 && free == money
        ? MGetString(text_id::PNIA, {amount, item, std::to_string(payment)})
        : MGetString(text_id::PNIK, {amount, item});
}

// What the account has beyond his open items and his orders, unless he has only paid some cents too much.
static rules::Dec left_beyond_items(const std::string& party)
{
    const rules::Dec has = -database::raised_by(party, balance_by_now(find_record(DBCF::by_code(party))), {});
    if (has.compare(1) < 0)
        return {};
    const rules::Dec money = without_taken_off(party, money_on_account(party, JournalEntry()));
    const rules::Dec free = free_to_set_off(party, rules::lesser(has, money));
    return free.compare(1) < 0 ? rules::Dec() : free;
}

std::string how_to_correct_cash(const std::string& party, const std::string& item)
{
    const rules::Dec money = left_beyond_items(party);
    return money.sign() == 0 ? "" : MGetString(text_id::PNIC, {in_words(money), item});
}

std::string how_to_take_off(const std::string& party, const rules::LireEuro& rates)
{
    const rules::LireEuro money = rules::exchanged(rules::in_both(left_beyond_items(party)), {}, rates);
    return money == rules::LireEuro()
        ? ""
        : MGetString(text_id::PNIP, {in_words(rules::in_account_currency(money))});
}

}
