// What is asked before the save about money whose invoice nobody has named.
#include "common/journal.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/waiting_vat.h"
#include "norvo/session/company_records.h"
#include "rules/account_code.h"
#include "rules/money.h"

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;

static Filed<DBFD::Stored> document_in_head(const JournalEntry& entry)
{
    const std::int32_t number = entry.head[DBPN::deferred_document];
    return number == 0 ? Filed<DBFD::Stored>() : find_record(DBFD::by_number(number));
}

// Then nobody was asked whose money it was. What a row has paid stands there, too.
static bool named_invoice_in_head(const JournalEntry& read)
{
    const auto document = document_in_head(read);
    const std::string party = document[DBFD::party];
    const std::string reference = reference_of(document);
    return document.id != 0 && std::ranges::none_of(read.rows, [&](const GeneralRow& row) {
        return row.open_item == reference
            && (row.debit_account == party || row.credit_account == party
                || collects_bills(row.debit_account, row.credit_account));
    });
}

static bool has_deferred_vat(const std::string& party, const std::string& reference)
{
    return has_record(
        KeyValue<DBFD::Stored> {DBFD::by_document.number, database::item_key(party, reference).value});
}

// The row pays an invoice whose VAT waits, and another one's document stands in the head: both would make VAT
// due, unless that is there for the money of bills. A stored entry may have them so.
std::int32_t JournalCard::check_head(const Row& row) const
{
    if (!names_own_document() || !names_item(row) || !has_deferred_vat(party_of(row), row[open_item])
        || named_invoice_in_head(as_read))
        return 0;
    for (const Row& other : rows())
        if (other.blank(open_item) && collects_bills(other[debit_account], other[credit_account]))
            return 0;
    return refusal::head_names_other_invoice;
}

// Money of bills without its invoice, while the VAT of one waits for it. A stored entry was asked about.
std::int32_t JournalCard::question_about_bills(const Row& row) const
{
    const auto is_unnamed = [](const std::string& debited, const std::string& credited, bool has_item) {
        return !has_item && database::is_account_of_bills(credited, fixed_codes())
            && collects_bills(debited, credited);
    };
    if (!is_unnamed(row[debit_account], row[credit_account], names_item(row)) || names_own_document())
        return 0;
    const auto was_asked = [&] {
        return std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
            return is_unnamed(read.debit_account, read.credit_account, !read.open_item.empty());
        });
    };
    const std::string account = row[credit_account];
    std::map<std::string, rules::Dec> named;  // by the other rows
    for (const Row& other : rows())
        if (names_item(other) && other[credit_account] == account
            && collects_bills(other[debit_account], account))
            named[other[open_item]] = named[other[open_item]] + other[DBRN::credit];
    const bool hides_whose = named_invoice_in_head(as_read)
        || (!was_asked() && !invoices_awaiting_money_on(account, stored_number(), named, 1).empty());
    return !hides_whose              ? 0
        : moves_open_items(reason()) ? warning::bills_of_nobody
                                     : warning::bills_under_other_reason;
}

// It waits again once the entry no longer names the invoice.
static bool paid_waiting_vat(const JournalEntry& read, const std::string& party)
{
    return document_in_head(read)[DBFD::party] == party
        || std::ranges::any_of(read.rows, [&](const GeneralRow& row) {
               return !row.open_item.empty() && (row.debit_account == party || row.credit_account == party)
                   && has_deferred_vat(party, row.open_item);
           });
}

// The item of an invoice from other books whose VAT nobody has told: its payment makes none due.
static bool lacks_waiting_vat(const std::string& party, const std::string& reference)
{
    const auto item = find_record(database::item_key(party, reference));
    const int handling = find_record(TBCC::by_code(item[DBPA::reason]))[TBCC::vat_handling];
    return item && item[DBPA::entry] == 0 && database::defers_vat(handling)
        && !has_deferred_vat(party, reference);
}

// On account, while VAT waits for money. A reason that moves no items can't name the invoice: a person's own
// one, for another bank, may be so by oversight. A stored entry was asked about, unless that was another
// party's money, or named an invoice then.
std::int32_t JournalCard::question_about_payment(const Row& row) const
{
    const std::string party = party_of(row);
    const bool is_purchase = rules::account_kind(party) == rules::AccountKind::supplier;
    const bool pays = database::is_party(party) && party == row[is_purchase ? debit_account : credit_account];
    if (!pays || names_own_document())
        return 0;
    const auto has_paid = [&](const GeneralRow& read) {
        return party == (is_purchase ? read.debit_account : read.credit_account);
    };
    if (!database::collects_vat(reason()[TBCC::vat_handling]))
        return !moves_open_items(reason()) && std::ranges::none_of(as_read.rows, has_paid)
                && has_vat_that_waits(party) && is_paid_with_money(row, party)
            ? warning::payment_under_other_reason
            : 0;
    const std::string reference = names_item(row) ? row[open_item] : "";
    const bool was_paid = std::ranges::any_of(
        as_read.rows, [&](const GeneralRow& read) { return read.open_item == reference && has_paid(read); });
    if (!reference.empty())
        return !was_paid && lacks_waiting_vat(party, reference) ? warning::paid_without_its_vat : 0;
    const bool was_asked = was_paid && database::collects_vat(as_read.head[DBPN::vat_handling])
        && !named_invoice_in_head(as_read);
    return !was_asked && (has_vat_that_waits(party) || paid_waiting_vat(as_read, party))
        ? warning::payment_of_no_invoice
        : 0;
}

// The row of the VAT that the entry makes due is added when it is posted. A stored entry was asked about.
bool JournalCard::moves_vat_twice(const Row& row) const
{
    const std::string waiting = fixed_codes()[TBXF::deferred_vat];
    const auto moves_it = [&](const GeneralRow& general) {
        return general.debit_account == waiting || general.credit_account == waiting;
    };
    const bool was_asked = as_read.head[DBPN::vat].sign() != 0 && std::ranges::any_of(as_read.rows, moves_it);
    return !waiting.empty() && !blank(DBPN::vat) && database::collects_vat(reason()[TBCC::vat_handling])
        && moves_it(general_row_of(row)) && !was_asked;
}

// Its money, or the money that goes back to him, could settle one. A stored entry was asked about.
bool JournalCard::leaves_items_open(const Row& row) const
{
    const std::string party = party_of(row);
    if (party.empty() || !row.blank(open_item) || !moves_open_items(reason()) || names_own_document())
        return false;
    const int sign = raised_by(general_row_of(row), party).sign();
    const bool was_asked = text(DBPN::reason) == as_read.head[DBPN::reason]
        && std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
               return read.open_item.empty() && raised_by(read, party).sign() == sign;
           });
    if (sign == 0 || was_asked)
        return false;
    const FeesOfParty fees(party);
    for (const auto& item : scan(DBPA::by_document(party)))
        if (left_of_item(row, item).sign() == -sign && !owes_withholding_alone(row, item, fees))
            return true;
    return false;
}

// Be it in rows of their own, beside others that balance themselves. Costs that are charged to somebody are
// no money.
bool JournalCard::is_paid_with_money(const Row& row, const std::string& party) const
{
    const bool in_debit = row[debit_account] == party;
    const Account& own = in_debit ? debit_account : credit_account;
    const Account& other = in_debit ? credit_account : debit_account;
    if (!stands_alone(row, own))
        return is_money(row[other]);
    bool has_money = false;
    for (const Row& line : rows()) {
        const bool balances_itself
            = !stands_alone(line, own) && !stands_alone(line, other) && line[debit] == line[credit];
        if (balances_itself)
            continue;
        const bool is_beside = stands_alone(line, other);
        if (is_beside ? !is_money(line[other]) : line[own] != party)
            return false;
        has_money |= is_beside;
    }
    return has_money;
}

// A collection under a supplier's name, or a payment under a customer's: the balance grows that the reason is
// there to settle. A stored entry was asked about.
bool JournalCard::moves_money_backwards(const Row& row) const
{
    const std::string party = party_of(row);
    const auto is_backwards = [&](const GeneralRow& general) {
        return general.open_item.empty() && raised_by(general, party).sign() > 0 && general.debit.sign() >= 0
            && general.credit.sign() >= 0;
    };
    const bool was_asked
        = text(DBPN::reason) == as_read.head[DBPN::reason] && std::ranges::any_of(as_read.rows, is_backwards);
    return !party.empty() && !was_asked && reason()[TBCC::open_items] == lcap::lowers
        && is_backwards(general_row_of(row)) && is_paid_with_money(row, party);
}

// Nobody has paid it yet, so its money goes the wrong way. The bank's costs may be charged with it: they are
// less than a tenth. Where no item is named, the amount tells which one was meant. A stored entry was asked
// about, and bills that come back have a question of their own.
bool JournalCard::gives_back_unpaid(const Row& row) const
{
    const std::string party = party_of(row);
    const GeneralRow typed = general_row_of(row);
    const rules::Dec raised = raised_by(typed, party);
    const bool was_asked = std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
        return read.open_item == typed.open_item && raised_by(read, party).sign() > 0;
    });
    if (party.empty() || raised.sign() <= 0 || was_asked || !moves_open_items(reason())
        || database::is_return_of_bills(text(DBPN::reason), fixed_codes()) || !is_paid_with_money(row, party))
        return false;
    const auto is_unpaid = [&](const auto& item) {
        const rules::Dec total = in_account_currency(item[DBPA::total]);
        return total.sign() > 0 && left_of_item(row, item).compare(total) >= 0;
    };
    if (!typed.open_item.empty()) {
        const auto item = find_record(database::item_key(party, typed.open_item));
        return is_unpaid(item) && raised.compare(in_account_currency(item[DBPA::total]).over(10, 2)) > 0;
    }
    bool is_meant = false;
    for (const auto& item : scan(DBPA::by_document(party))) {
        if (!is_unpaid(item))
            return false;
        is_meant |= left_of_item(row, item) == raised;
    }
    return is_meant && !has_money_on_account(party, as_read);
}

}
