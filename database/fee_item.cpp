#include "database/fee_item.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "rules/money.h"

#include <algorithm>
#include <map>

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

Dec carried_to_tax_office(const StoredEntry& entry, const std::string& party, const std::string& reference,
    const Dec& withheld, const FeeBooks& books)
{
    Dec carried;
    for (const auto& row : entry.rows) {
        const bool is_of_item = row.blank(DBRN::debit_account)
            || (row[DBRN::debit_account] == party && row[DBRN::open_item] == reference);
        if (is_of_item && row[DBRN::credit].compare(withheld) <= 0
            && is_for_tax_office(row[DBRN::credit_account], row[DBRN::credit], withheld, books))
            carried = carried + row[DBRN::credit];
    }
    return carried;
}

// Of the payment that had it, or else of all that day.
static void take_off(std::vector<rules::PaymentMade>& payments, DayNumber day, const Dec& carried)
{
    const auto same = std::ranges::find(payments, carried, &rules::PaymentMade::amount);
    if (same != payments.end())
        payments.erase(same);
    else
        payments.push_back({day, -carried});
}

// The journal's definitive print unties entries and item; the rows of its party still tell them.
std::vector<rules::PaymentMade> payments_to_payee(RecordView<DBPA::Stored> item,
    const std::vector<Record<DBRP::Stored>>& rows, const Dec& withheld, const FeeBooks& books)
{
    const std::string party = item[DBPA::party];
    const std::string reference = item[DBPA::year] + item[DBPA::document];
    const auto carried_by = [&](const StoredEntry& entry) {
        return entry.head[DBPN::type] == DBPN::general && withheld.sign() != 0
            ? carried_to_tax_office(entry, party, reference, withheld, books)
            : Dec();
    };
    std::vector<rules::PaymentMade> payments;
    std::map<std::int32_t, rules::PaymentMade> by_entry;
    for (const auto& row : rows) {
        const bool is_note = books.reason(row[DBRP::reason])[TBCC::kind] == lcat::purchase_credit_note;
        const std::int32_t number = row[DBRP::entry];
        const auto entry
            = number != 0 && !by_entry.contains(number) ? books.entry(number) : std::optional<StoredEntry>();
        if (entry)
            by_entry[number] = {entry->head[DBPN::date], -carried_by(*entry), is_note};
        if (const auto known = by_entry.find(number); known != by_entry.end())
            known->second.amount = known->second.amount - raised_by_row(row);
        else
            payments.push_back({row[DBRP::date], -raised_by_row(row), is_note});
    }
    const auto names_item = [&](const auto& row) { return row[DBRN::open_item] == reference; };
    if (!payments.empty() && withheld.sign() != 0)
        for (const std::int32_t number : books.entries_with(party))
            if (const auto entry = books.entry(number);
                entry && entry->head[DBPN::items_unlinked] && std::ranges::any_of(entry->rows, names_item))
                if (const Dec carried = carried_by(*entry); carried.sign() != 0)
                    take_off(payments, entry->head[DBPN::date], carried);
    for (const auto& [number, payment] : by_entry)
        payments.push_back(payment);
    return payments;
}

}
