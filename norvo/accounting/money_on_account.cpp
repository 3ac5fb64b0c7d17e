#include "norvo/accounting/money_on_account.h"

#include "common/errors.h"
#include "common/journal.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/held_card.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "records/DBPM.h"
#include "rules/bounds.h"

#include <map>

namespace norvo {

using rules::Dec;

static bool may_name_item(database::EntryHead entry)
{
    const auto status = company_status();
    return entry[DBPN::type] == DBPN::general && !entry[DBPN::automatic] && !entry[DBPN::items_unlinked]
        && entry[DBPN::date] > std::max(status[SYST::DUPA], status[SYST::journal_printed_to])
        && moves_open_items(find_record(TBCC::by_code(entry[DBPN::reason])))
        && !has_record(DBPM::by_paying_entry(entry[DBPN::number]));
}

// By their entries; below 0 what went back, or a receipt that came without an invoice.
using Amounts = std::map<std::int32_t, MoneyOnAccount>;

static bool is_general(std::int32_t entry)
{
    return find_record(DBPN::by_number(entry))[DBPN::type] == DBPN::general;
}

static bool take_opposite(Amounts& amounts, const Dec& amount)
{
    const auto other = std::ranges::find_if(amounts,
        [&](const auto& entry) { return entry.second.amount == -amount && is_general(entry.first); });
    if (other == amounts.end())
        return false;
    other->second.amount = {};
    return true;
}

// A refund that is none's whole amount is of the last money before it.
static void take_refunds(const Amounts& amounts, std::vector<MoneyOnAccount>& money)
{
    for (const auto& [refund, back] : amounts) {
        if (back.amount.sign() >= 0 || !is_general(refund))
            continue;
        Dec left = -back.amount;
        for (auto earlier = money.rbegin(); earlier != money.rend() && left.sign() > 0; ++earlier)
            if (earlier->entry < refund) {
                const Dec taken = lesser(left, earlier->amount);
                earlier->amount = earlier->amount - taken;
                left = left - taken;
            }
    }
    std::erase_if(money, [](const MoneyOnAccount& payment) { return payment.amount.sign() == 0; });
}

std::vector<MoneyOnAccount> money_on_account(const std::string& party, std::int32_t but_of_entry)
{
    Amounts amounts;
    each_row_of_account(party, [&](const auto& row) {
        const bool is_of_invoice = !row.blank(DBRN::taxable);
        if (row.blank(DBRN::open_item) && !is_of_invoice && row[DBRN::entry] != but_of_entry) {
            MoneyOnAccount& all = amounts[row[DBRN::entry]];
            all = {row[DBRN::entry], row[DBRN::date],
                all.amount
                    - database::raised_by(party, row[DBRN::debit_account] == party ? row[DBRN::debit] : Dec(),
                        row[DBRN::credit_account] == party ? row[DBRN::credit] : Dec())};
        }
        return true;
    });
    std::vector<MoneyOnAccount> money;
    for (const auto& [entry, payment] : amounts)
        if (payment.amount.sign() > 0 && !take_opposite(amounts, payment.amount))
            money.push_back(payment);
    take_refunds(amounts, money);
    std::ranges::stable_sort(money, {}, &MoneyOnAccount::date);
    return money;
}

Result enter_for_item(const MoneyOnAccount& money, const std::string& party, const std::string& reference)
{
    const std::int32_t entry = money.entry;
    const bool is_customer = rules::account_kind(party) == rules::AccountKind::customer;
    const auto& account = is_customer ? &GeneralRow::credit_account : &GeneralRow::debit_account;
    const auto& amount = is_customer ? &GeneralRow::credit : &GeneralRow::debit;
    const auto& other_amount = is_customer ? &GeneralRow::debit : &GeneralRow::credit;
    RecordLock lock;
    if (const Result held = hold_card(DBPN::code, entry, lock); !held.ok())
        return held;
    return change_entry(entry, [&](JournalEntry& payment) {
        Dec owed = lesser(money.amount,
            in_account_currency(find_record(database::item_key(party, reference))[DBPA::balance]));
        std::vector<GeneralRow> rest;
        for (GeneralRow& row : payment.rows) {
            if (row.*account != party || !row.open_item.empty() || (row.*amount).sign() <= 0
                || owed.sign() <= 0)
                continue;
            const GeneralRow whole = row;
            row.open_item = reference;
            row.*amount = lesser(owed, whole.*amount);
            owed = owed - row.*amount;
            if (row.*amount == whole.*amount)
                continue;
            row.*other_amount = lesser(row.*amount, whole.*other_amount);
            GeneralRow& left = rest.emplace_back(whole);
            left.*amount = whole.*amount - row.*amount;
            left.*other_amount = whole.*other_amount - row.*other_amount;
        }
        payment.rows.insert(payment.rows.end(), rest.begin(), rest.end());
    });
}

bool ask_about_money_on_account(std::int32_t invoice)
{
    const auto opened = find_record(DBPA::by_entry(invoice));
    const auto owed = [&] {
        return in_account_currency(find_record(DBPA::by_number(opened[DBPA::number]))[DBPA::balance]);
    };
    if (!opened || owed().sign() <= 0 || get_permission(DBPN::code, right::modify) == 0)
        return false;
    const std::string party = opened[DBPA::party];
    auto waiting = money_on_account(party);
    std::ranges::stable_partition(
        waiting, [whole = owed()](const Dec& amount) { return amount == whole; }, &MoneyOnAccount::amount);
    constexpr std::size_t few = 3;  // who leaves all payments on account is asked once
    bool was_given = false;
    for (const MoneyOnAccount& money : waiting) {
        if (owed().sign() <= 0)
            break;
        if (!may_name_item(find_record(DBPN::by_number(money.entry))))
            continue;
        const std::string question = MGetString(text_id::PNOA,
            {grouped(money.amount.at(2).text()), std::to_string(money.entry),
                date_text(money.date, date_form::separators | date_form::full_year)});
        if (!agreed(question, "È per &questa fattura", "È per &altro")) {
            if (waiting.size() > few)
                break;
            continue;
        }
        const std::string reference = opened[DBPA::year] + opened[DBPA::document];
        const Result given = enter_for_item(money, party, reference);
        std::string what = MGetString(text_id::PNON);
        if (given == refusal::card_in_use)  // nobody asks again
            what += " Scrivi poi la partita " + reference + " nella registrazione "
                + std::to_string(money.entry) + ".";
        was_given |= tell_failure(given, what).ok();
    }
    return was_given;
}

}
