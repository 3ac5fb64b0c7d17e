#include "database/fee_item.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "rules/awaited_vat.h"
#include "rules/money.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

namespace database {

using rules::Dec;

std::string item_of(const StoredEntry& invoice)
{
    if (invoice.head[DBPN::credit_note] && !invoice.rows.empty() && !invoice.rows[0].blank(DBRN::open_item))
        return invoice.rows[0][DBRN::open_item];
    return item_reference(document_date_of(invoice.head), invoice.head[DBPN::document]);
}

// Earlier versions gave a credit note's fee an item of its own.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read)
{
    const bool is_known = !fee.blank(DBPM::open_item);
    if (is_known && rules::in_account_currency(fee[DBPM::gross]).sign() >= 0)
        return fee[DBPM::open_item];
    if (const auto invoice = fee[DBPM::entry] != 0 ? read(fee[DBPM::entry]) : std::nullopt)
        return item_of(*invoice);
    return is_known ? fee[DBPM::open_item] : item_reference(fee[DBPM::document_date], fee[DBPM::document]);
}

static bool is_of_debts(const std::string& account, const FeeBooks& books)
{
    return !account.empty() && !is_party(account)
        && books.account(account.substr(0, account.find('.')))[DBSK::kind] == lskt::liabilities;
}

// An account of debts that stands in the balance sheet where the VAT does. Where one of them has no place
// there, any account of debts may be the one. In a chart that has it elsewhere, the amount tells.
bool is_for_tax_office(
    const std::string& account, const Dec& amount, const Dec& withheld, const FeeBooks& books)
{
    if (!is_of_debts(account, books))
        return false;
    const std::string line = books.account(account)[DBSK::layout_line];
    const std::string of_vat = books.account(books.vat_account)[DBSK::layout_line];
    return line.empty() || of_vat.empty() || line == of_vat || (amount.sign() != 0 && amount == withheld);
}

PayeesItem payees_item(RecordView<DBPA::Stored> item, const Dec& withheld)
{
    return {item[DBPA::party], item[DBPA::year] + item[DBPA::document],
        rules::in_account_currency(item[DBPA::total]), withheld};
}

// With an account on one side only, as a bank's order is typed.
static bool stands_alone(const std::string& other_account)
{
    return other_account.empty() || other_account == other_rows;
}

namespace {

// What the rows of an entry that stand alone have paid, by party and open item. All that isn't a payee's
// stands under one blank name.
using PaidTogether = std::map<std::pair<std::string, std::string>, Dec>;

}

// Rows that stand alone don't say from which item they were taken. The amounts tell it, as far as they can:
// what is paid beyond the payee's part was withheld, and so may be the same share of each item.
static Dec carried_from(const PayeesItem& item, const PaidTogether& paid, const Dec& carried)
{
    const auto found = paid.find({item.party, item.reference});
    if (found == paid.end())
        return {};
    const Dec& own = found->second;
    const auto is_of_payee = [](const auto& other) { return !other.first.first.empty(); };
    const bool is_only_one = std::ranges::count_if(paid, is_of_payee) == 1;
    if (paid.size() == 1 || (is_only_one && carried == item.withheld))
        return carried;
    const Dec beyond = own == item.withheld ? own : own - (item.total - item.withheld);
    if (beyond.sign() > 0)
        return beyond.compare(carried) < 0 ? beyond : carried;
    Dec sum;
    for (const auto& other : paid | std::views::filter(is_of_payee))
        sum = sum + other.second;
    const bool is_all_of_one = !is_only_one && carried == item.withheld
        && std::ranges::any_of(paid, [&](const auto& other) { return other.second != own; });
    const Dec share = rules::share(item.withheld, own, item.total);
    const Dec difference = share - rules::share(carried, own, sum);
    return !is_all_of_one && difference.absolute().compare(Dec(1, 2)) <= 0 ? share : Dec();
}

Dec carried_to_tax_office(const StoredEntry& entry, const PayeesItem& item, const FeeBooks& books)
{
    const auto& [party, reference, total, withheld] = item;
    const auto is_withheld = [&](const std::string& account, const Dec& amount) {
        return is_for_tax_office(account, amount, item.withheld, books)
            || (amount.sign() > 0 && amount.compare(item.withheld) <= 0 && is_of_debts(account, books)
                && amount.compare(books.contributions(item)) <= 0);
    };
    PaidTogether paid;
    for (const auto& row : entry.rows)
        if (const std::string account = row[DBRN::debit_account];
            !stands_alone(account) && stands_alone(row[DBRN::credit_account])) {
            const bool is_of_payee = !row.blank(DBRN::open_item) && books.is_payee(account);
            Dec& sum = is_of_payee ? paid[{account, row[DBRN::open_item]}] : paid[{}];
            sum = sum + row[DBRN::debit];
        }
    Dec carried;
    Dec carried_alone;
    for (const auto& row : entry.rows) {
        const bool is_alone = stands_alone(row[DBRN::debit_account]);
        const bool is_of_item = row[DBRN::debit_account] == party && row[DBRN::open_item] == reference;
        if ((is_of_item || is_alone) && (row[DBRN::credit].compare(withheld) <= 0 || paid.size() > 1)
            && is_withheld(row[DBRN::credit_account], row[DBRN::credit])) {
            Dec& sum = is_alone ? carried_alone : carried;
            sum = sum + row[DBRN::credit];
        }
        // What was too much comes back to the item.
        if (row[DBRN::credit_account] == party && row[DBRN::open_item] == reference
            && is_withheld(row[DBRN::debit_account], row[DBRN::debit]))
            carried = carried - row[DBRN::debit];
    }
    carried = carried + carried_from(item, paid, carried_alone);
    return carried.sign() > 0 && carried.compare(withheld) > 0 ? withheld : carried;
}

Dec take_withheld(Dec& left, const Dec& carried)
{
    const bool goes_beyond = carried.sign() > 0 && carried.compare(left) > 0;
    const Dec taken = !goes_beyond ? carried : left.sign() > 0 ? left : Dec();
    left = left - taken;
    return taken;
}

// Some of the amounts that make up the sum; of the first dozen, since each doubles the choices.
static std::optional<std::vector<Dec>> that_add_up(const std::vector<Dec>& amounts, const Dec& sum)
{
    std::vector<std::pair<Dec, std::vector<Dec>>> choices {{Dec(), {}}};
    for (const Dec& amount : amounts | std::views::take(12))
        for (std::size_t i = choices.size(); i-- > 0;) {
            const Dec more = choices[i].first + amount;
            std::vector<Dec> chosen = choices[i].second;
            chosen.push_back(amount);
            if (more == sum)
                return chosen;
            const auto is_same = [&](const auto& choice) { return choice.first == more; };
            if (more.compare(sum) < 0 && std::ranges::none_of(choices, is_same))
                choices.emplace_back(more, std::move(chosen));
        }
    return {};
}

// The amounts tell it: they are the withholding, also in parts, or what belongs to the part of the invoice
// that was paid with it.
std::vector<Dec> carried_by_untold(
    const std::vector<Dec>& untold, const Dec& left, const Dec& withheld, const Dec& total)
{
    if (left.sign() == 0)
        return {};
    if (const auto whole = that_add_up(untold, left))
        return *whole;
    std::vector<Dec> carried;
    Dec sum;
    for (const Dec& amount : untold)
        if (std::ranges::any_of(untold, [&](const Dec& paid) {
                return total.sign() != 0 && rules::share(withheld, paid + amount, total) == amount;
            })) {
            carried.push_back(amount);
            sum = sum + amount;
        }
    return sum.compare(left) < 0 ? carried : std::vector<Dec>();
}

// One of that day, or else of any.
static auto find_payment(std::vector<rules::PaymentMade>& payments, DayNumber day, const Dec& amount)
{
    const auto that_day = std::ranges::find_if(payments,
        [&](const rules::PaymentMade& payment) { return payment.date == day && payment.amount == amount; });
    return that_day != payments.end() ? that_day
                                      : std::ranges::find(payments, amount, &rules::PaymentMade::amount);
}

static Dec paid_by_row(const Record<DBRN::Stored>& row, const std::string& party)
{
    return -raised_by(party, row[DBRN::debit_account] == party ? row[DBRN::debit] : Dec(),
        row[DBRN::credit_account] == party ? row[DBRN::credit] : Dec());
}

// The journal's definitive print unties entries and item; the rows of its party still tell them, until the
// closing of their year removes them.
PayeesMoney money_of_payee(RecordView<DBPA::Stored> item, const std::vector<Record<DBRP::Stored>>& rows,
    const Dec& withheld, const FeeBooks& books)
{
    const std::string party = item[DBPA::party];
    const std::string reference = item[DBPA::year] + item[DBPA::document];
    std::vector<rules::PaymentMade> untold;
    Dec carried_untold;
    std::map<std::int32_t, rules::PaymentMade> by_entry;
    Dec left = withheld;
    const auto add = [&](const StoredEntry& entry, const rules::PaymentMade& payment) {
        const auto [known, is_new] = by_entry.try_emplace(
            entry.number(), rules::PaymentMade {entry.head[DBPN::date], {}, payment.is_credit_note});
        Dec& amount = known->second.amount;
        amount = amount + payment.amount;
        if (!is_new || entry.head[DBPN::type] != DBPN::general || withheld.sign() == 0)
            return Dec();
        const Dec carried
            = take_withheld(left, carried_to_tax_office(entry, payees_item(item, withheld), books));
        amount = amount - carried;
        return carried;
    };
    for (const auto& row : rows) {
        const bool is_note = books.reason(row[DBRP::reason])[TBCC::kind] == lcat::purchase_credit_note;
        const rules::PaymentMade payment {row[DBRP::date], -raised_by_row(row), is_note};
        if (const auto entry = row[DBRP::entry] != 0 ? books.entry(row[DBRP::entry]) : std::nullopt)
            add(*entry, payment);
        else
            untold.push_back(payment);
    }
    if (!untold.empty() && withheld.sign() != 0) {
        for (const std::int32_t number : books.entries_with(party))
            if (const auto entry = books.entry(number); entry && entry->head[DBPN::items_unlinked])
                for (const auto& row : entry->rows)
                    if (row[DBRN::open_item] == reference)
                        if (const auto told
                            = find_payment(untold, document_date_of(entry->head), paid_by_row(row, party));
                            told != untold.end()) {
                            carried_untold = carried_untold + add(*entry, *told);
                            untold.erase(told);
                        }
        std::vector<Dec> amounts;
        for (const rules::PaymentMade& payment : untold)
            if (!payment.is_credit_note && payment.amount.sign() > 0)
                amounts.push_back(payment.amount);
        for (const Dec& carried :
            carried_by_untold(amounts, left, withheld, rules::in_account_currency(item[DBPA::total]))) {
            carried_untold = carried_untold + carried;
            untold.erase(std::ranges::find_if(untold, [&](const rules::PaymentMade& payment) {
                return !payment.is_credit_note && payment.amount == carried;
            }));
        }
    }
    for (const auto& [number, payment] : by_entry)
        untold.push_back(payment);
    return {std::move(untold), carried_untold};
}

}
