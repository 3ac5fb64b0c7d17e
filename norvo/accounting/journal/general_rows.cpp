// The rows of a general entry: an account on each side, and the open item that they move.
#include "common/journal.h"
#include "common/ledger.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/waiting_vat.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/company_records.h"
#include "rules/account_code.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"
#include "rules/money.h"

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;

// What the debit was when it was typed, proposed or read last.
struct DebitBefore {
    rules::Dec amount;
};

// What was proposed for a row: by an item of this party; without a party, what the entry lacked.
struct ProposedAmounts {
    std::string party;
    bool in_debit = false;
    rules::Dec own;            // on that side
    rules::Dec other;          // that came with it; 0: it was typed, or has no account
    rules::Dec most;           // that the item takes
    bool is_withheld = false;  // for the tax office: it gets another amount than the payee
    bool is_no_money = false;  // the payee has had hers: no bank pays what is left
};

// Whose item a row names, and which one the program has chosen: another one is a person's choice.
struct ChosenItem {
    std::string party;
    std::string reference;
    bool is_of_head = false;  // whose document a person has named
};

static bool has_two_parties(const Row& row)
{
    return database::is_party(row[debit_account]) && database::is_party(row[credit_account]);
}

// Its amount stands in other rows. One beside it would count in the totals and reach no account.
static bool is_of_other_rows(const Row& row, const TypedField<DBRN::Stored, std::string>& account)
{
    return rules::account_kind(row[account]) == rules::AccountKind::special;
}

// Only this side has an account, and so an amount.
static bool stands_alone(const Row& row, const TypedField<DBRN::Stored, std::string>& account,
    const TypedField<DBRN::Stored, std::string>& other)
{
    return !row.blank(account) && !is_of_other_rows(row, account)
        && (row.blank(other) || is_of_other_rows(row, other));
}

void JournalCard::general_rules(RowRules& r)
{
    r.editable({debit}, [](const Row& row) {
        return !row.blank(debit) || !stands_alone(row, credit_account, debit_account);
    });
    r.editable({credit}, [](const Row& row) {
        return !row.blank(credit) || !stands_alone(row, debit_account, credit_account);
    });
    r.editable({open_item}, [this](const Row& row) {
        return !row.blank(open_item) || !party_of(row).empty()
            || collects_bills(row[debit_account], row[credit_account]);
    });
    r.shown([this](Row& row) {
        row.extra<DebitBefore>().amount = row[debit];
        row.extra<ProposedAmounts>() = {};
        row.extra<ChosenItem>() = {party_of(row), {}, false};
    });
    for (const Account& side : {debit_account, credit_account})
        r.changed(side, [this, side](Row& row) {
            const std::string account = row[side];
            const std::int32_t refusal = account.empty() ? 0 : gencksk(account);
            const int movement = side.id == debit_account.id ? lskm::debit : lskm::credit;
            return refusal ? refusal : ask_first(*this, ComeSiMuove(account, movement));
        });
    const auto forget_bill = [](Row& row) { return row.extra<MoneyOfBill>() = {}, 0; };
    for (const FieldId field : {FieldId(debit_account), FieldId(credit_account), FieldId(open_item),
             FieldId(debit), FieldId(credit)})
        r.changed(field, forget_bill);
    for (const auto& [account, amount] : {std::pair(debit_account, debit), std::pair(credit_account, credit)})
        r.changed(amount, [account, amount](Row& row) {
            return is_of_other_rows(row, account) && !row.blank(amount) ? refusal::amount_without_account : 0;
        });
    for (const Account& side : {debit_account, credit_account})
        r.changed(side, [this, side](Row& row) { return account_changed(row, side), 0; });
    r.changed(open_item, [this](Row& row) { return reference_changed(row); });
    r.changed(debit, [this](Row& row) {
        follow_withholding(row);
        propose_credit(row);
        return 0;
    });
    for (const FieldId amount : {FieldId(debit), FieldId(credit)})
        r.changed(amount, [this](Row& row) { return follow_amount(row), 0; });
    // It would count in the totals and reach no account.
    for (const auto& [account, amount] : {std::pair(debit_account, debit), std::pair(credit_account, credit)})
        r.saving(account, [account, amount](Row& row) {
            return row.blank(account) && !row.blank(amount) ? refusal::amount_without_account
                                                            : check_on_file(row[account]);
        });
    r.saving(open_item, [this](Row& row) {
        if (names_item(row) && has_two_parties(row))
            return refusal::row_with_two_parties;
        const ItemPayment* const payment = payment_by(row);
        if (payment)  // about a withholding the whole entry asks
            return payment->warning == warning::withholding_paid_out ? 0 : payment->warning;
        for (const std::int32_t question :
            {question_about_head(row), question_about_bills(row), question_about_payment(row)})
            if (question)
                return question;
        return leaves_items_open(row) ? warning::payment_on_account : 0;
    });
    r.total(TODA, debit).total(TOAV, credit);
    r.after_change([this] {
        set(SBIL, (*this)[TODA] - (*this)[TOAV]);
        fill_mogistuff();
    });
}

void JournalCard::gen_contiprop(const Reason& chosen)
{
    for (std::size_t i = 0; i < TBCC::CAD.size(); ++i) {
        prop_one_conto(debit_account, static_cast<int>(i) + 1, chosen[TBCC::CAD[i]]);
        prop_one_conto(credit_account, static_cast<int>(i) + 1, chosen[TBCC::CAA[i]]);
    }
}

// The account has bills of others whose VAT waits for their money, and none of this item.
static bool awaits_other_money(const std::string& account, const std::string& reference, std::int32_t entry)
{
    const auto waiting = invoices_awaiting_money_on(account, entry);
    return !waiting.empty() && bills_left_on(account, {reference}, entry).empty()
        && std::ranges::none_of(waiting,
            [&](const auto& invoice) { return invoice[DBFD::year] + invoice[DBFD::document] == reference; });
}

// Of a customer or supplier, or of the invoice whose bills the row collects, unless the head names one.
std::string JournalCard::proposed_item(const Row& row, const std::string& account) const
{
    if (database::is_party(account) && !withholding_account(row).empty())
        if (const std::string item = item_with_withholding(row); !item.empty())
            return item;
    if (!moves_open_items(reason()))
        return {};
    if (!collects_bills(row[debit_account], row[credit_account]))
        return try_to_fill_andoc(account, &row);
    const std::string bills = row[credit_account];
    const auto is_of_another
        = [&] { return account == bills && awaits_other_money(bills, row[open_item], stored_number()); };
    if (!row.blank(open_item) && !is_of_another()
        && invoice_of_bill(row[open_item], stored_number()).code >= 0)
        return row[open_item];
    return names_own_document() ? "" : only_item_on(bills, stored_number());
}

// Where the row takes what is withheld from a payee; nowhere if it is her own money. Under a reason that
// moves no items that may stand in a row of its own.
std::string JournalCard::withholding_account(const Row& row) const
{
    const std::string payee = row[debit_account];
    if (carries_withholding(payee, row[credit_account]))
        return row[credit_account];
    if (!allowed(open_item) && stands_alone(row, debit_account, credit_account))
        for (const Row& other : rows())
            if (stands_alone(other, credit_account, debit_account)
                && carries_withholding(payee, other[credit_account]))
                return other[credit_account];
    return {};
}

void JournalCard::propose_items()
{
    for (Row& row : rows())
        if (row.blank(open_item) && !row.blank(debit_account) && !row.blank(credit_account)
            && !has_two_parties(row)) {
            const std::string party = party_of(row);
            choose_item(row, party.empty() ? row[credit_account] : party);
        }
}

// Under a reason that moves none, what is still written there isn't stored, unless it is a withholding's.
bool JournalCard::names_item(const Row& row) const
{
    return !row.blank(open_item) && (allowed(open_item) || !withholding_account(row).empty());
}

static Filed<DBFD::Stored> document_in_head(const JournalEntry& entry)
{
    const std::int32_t number = entry.head[DBPN::deferred_document];
    return number == 0 ? Filed<DBFD::Stored>() : find_record(DBFD::by_number(number));
}

// The item whose document a person has named there, if it is of this party.
std::string JournalCard::item_of_head(const std::string& party) const
{
    const auto document = names_own_document()
        ? find_record(DBFD::by_number((*this)[DBPN::deferred_document]))
        : Filed<DBFD::Stored>();
    const std::string reference = document[DBFD::year] + document[DBFD::document];
    return document[DBFD::party] == party && has_record(database::item_key(party, reference)) ? reference
                                                                                              : "";
}

// A row whose item nobody has typed pays what is typed there.
void JournalCard::name_document_of_head()
{
    for (Row& row : rows()) {
        const std::string party = party_of(row);
        if (row.was_typed(open_item.id) || has_two_parties(row) || item_of_head(party).empty())
            continue;
        choose_item(row, party);
        fill_mogistuff();
    }
}

// Then nobody was asked whose money it was. What a row has paid stands there, too.
static bool named_invoice_in_head(const JournalEntry& read)
{
    const auto document = document_in_head(read);
    const std::string party = document[DBFD::party];
    const std::string reference = document[DBFD::year] + document[DBFD::document];
    return document.id != 0 && std::ranges::none_of(read.rows, [&](const GeneralRow& row) {
        return row.open_item == reference
            && (row.debit_account == party || row.credit_account == party
                || collects_bills(row.debit_account, row.credit_account));
    });
}

// The row pays another invoice, and both would make VAT due, unless the head's is there for the money of
// bills. A stored entry was asked about.
std::int32_t JournalCard::question_about_head(const Row& row) const
{
    if (!names_own_document() || !names_item(row) || row.blank(open_item) || party_of(row).empty()
        || named_invoice_in_head(as_read))
        return 0;
    for (const Row& other : rows())
        if (other.blank(open_item) && collects_bills(other[debit_account], other[credit_account]))
            return 0;
    return warning::head_names_other_invoice;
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
        || (!was_asked() && !invoices_awaiting_money_on(account, stored_number(), named).empty());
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
                   && has_record(KeyValue<DBFD::Stored> {
                       DBFD::by_document.number, database::item_key(party, row.open_item).value});
           });
}

// The item of an invoice from other books whose VAT nobody has told: its payment makes none due.
static bool lacks_waiting_vat(const std::string& party, const std::string& reference)
{
    const auto key = database::item_key(party, reference);
    const auto item = find_record(key);
    const int handling = find_record(TBCC::by_code(item[DBPA::reason]))[TBCC::vat_handling];
    return item && item[DBPA::entry] == 0 && database::defers_vat(handling)
        && !has_record(KeyValue<DBFD::Stored> {DBFD::by_document.number, key.value});
}

// On account, under a reason that is there to make VAT due. A stored entry was asked about, unless that was
// another party's money, or named an invoice then.
std::int32_t JournalCard::question_about_payment(const Row& row) const
{
    const std::string party = party_of(row);
    const bool is_purchase = rules::account_kind(party) == rules::AccountKind::supplier;
    const bool pays = database::is_party(party) && party == row[is_purchase ? debit_account : credit_account];
    if (!pays || names_own_document() || !database::collects_vat(reason()[TBCC::vat_handling]))
        return 0;
    if (names_item(row)) {
        const std::string reference = row[DBRN::open_item];
        const bool was_paid = std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
            return read.open_item == reference
                && party == (is_purchase ? read.debit_account : read.credit_account);
        });
        return !was_paid && lacks_waiting_vat(party, reference) ? warning::paid_without_its_vat : 0;
    }
    const bool was_asked = database::collects_vat(as_read.head[DBPN::vat_handling])
        && !named_invoice_in_head(as_read) && std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
               return read.open_item.empty()
                   && party == (is_purchase ? read.debit_account : read.credit_account);
           });
    return !was_asked && (has_vat_that_waits(party) || paid_waiting_vat(as_read, party))
        ? warning::payment_of_no_invoice
        : 0;
}

static rules::Dec raised_by(const GeneralRow& row, const std::string& party)
{
    return database::raised_by(party, row.debit_account == party ? row.debit : rules::Dec(),
        row.credit_account == party ? row.credit : rules::Dec());
}

// What it takes off its party's items, be it only by the amount that it will be proposed.
rules::Dec JournalCard::taken_by(const Row& row, const std::string& party) const
{
    const bool in_debit = row[debit_account] == party;
    const auto& [own, other] = in_debit ? std::pair(debit, credit) : std::pair(credit, debit);
    const bool is_alone = in_debit ? stands_alone(row, debit_account, credit_account)
                                   : stands_alone(row, credit_account, debit_account);
    rules::Dec amount = !row.blank(own) ? row[own] : row[other];
    if (amount.sign() == 0 && is_alone)
        amount = rules::not_negative(in_debit ? -imbalance_of(entry()) : imbalance_of(entry()));
    return -database::raised_by(party, in_debit ? amount : rules::Dec(), in_debit ? rules::Dec() : amount);
}

void JournalCard::choose_item(Row& row, const std::string& account)
{
    auto& chosen = row.extra<ChosenItem>();
    chosen = {party_of(row), proposed_item(row, account), !item_of_head(account).empty()};
    row.set(open_item, chosen.reference);
}

// Who has said something about the item is left alone, and so is what the item itself has proposed.
void JournalCard::follow_amount(Row& row)
{
    const std::string party = party_of(row);
    const auto& chosen = row.extra<ChosenItem>();
    const auto& proposed = row.extra<ProposedAmounts>();
    const bool is_as_proposed
        = proposed.most.sign() != 0 && row[proposed.in_debit ? debit : credit] == proposed.most;
    if (party.empty() || has_two_parties(row) || row.was_typed(open_item.id) || !moves_open_items(reason())
        || !withholding_account(row).empty() || chosen.is_of_head
        || (is_as_proposed && !row.blank(open_item)))
        return;
    row[open_item] == chosen.reference ? choose_item(row, party) : replace_item(row);
}

// One that was stored, or copied, gives way where the amount is more than it has left. Without another one it
// stays, and is asked about: the money may have been entered twice.
void JournalCard::replace_item(Row& row)
{
    const std::string party = party_of(row);
    const std::string before = row[open_item];
    const rules::Dec taken = taken_by(row, party);
    const auto left_of = [&](const std::string& reference) {
        const auto item = find_record(database::item_key(party, reference));
        return item ? left_of_item(row, item) : rules::Dec();
    };
    const rules::Dec left = left_of(before);
    if (left.sign() != 0 && (left.sign() != taken.sign() || taken.absolute().compare(left.absolute()) <= 0))
        return;
    choose_item(row, party);
    if (left_of(row[open_item]).sign() != taken.sign())
        row.set(open_item, before);
}

void JournalCard::name_open_items()
{
    fill_mogistuff();  // what stands in the head is what the rows had paid
    for (Row& row : rows())
        if (!row.blank(open_item) && !has_two_parties(row)
            && has_record(database::item_key(party_of(row), row[open_item])))
            replace_item(row);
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

// Unless a person has typed another one: then both stay.
void JournalCard::withdraw_proposed_amounts(Row& row)
{
    const auto proposed = std::exchange(row.extra<ProposedAmounts>(), {});
    const auto& [own, other] = proposed.in_debit ? std::pair(debit, credit) : std::pair(credit, debit);
    if (proposed.own.sign() == 0 || row[own] != proposed.own)
        return;
    row.clear(own);
    if (row[other] == proposed.other)
        row.clear(other);
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<MoneyOfBill>() = {};
}

void JournalCard::propose_amounts()
{
    const bool moves_items = moves_open_items(reason());
    for (Row& row : rows()) {
        if (row.blank(open_item) || has_two_parties(row)
            || !(moves_items || !withholding_account(row).empty()))
            continue;
        const std::string party = party_of(row);
        if (const auto item = find_record(database::item_key(party, row[open_item])))
            fill_daav_from_pap(row, row[debit_account] == party ? debit_account : credit_account, item);
    }
}

static bool is_money(const std::string& account)
{
    return !account.empty() && !database::is_party(account) && gettipoconto(account) == lskt::assets;
}

// A reference stays as long as one of the row's accounts has that item. One that was proposed for a payee's
// money isn't meant for her withholding.
void JournalCard::account_changed(Row& row, const Account& side)
{
    const std::string account = row[side];
    typed_accounts.insert(account);
    if (is_of_other_rows(row, side)) {
        row.clear(side.id == debit_account.id ? debit : credit);
        row.extra<DebitBefore>().amount = row[debit];
    }
    const auto has_item
        = [&](const Account& column) { return has_record(database::item_key(row[column], row[open_item])); };
    const auto& proposed = row.extra<ProposedAmounts>();
    const bool is_other_money = withholding_account(row).empty() == proposed.is_withheld;
    const bool lost_its_side = row.blank(debit) != row.blank(credit)
        && !stands_alone(row, debit_account, credit_account)
        && !stands_alone(row, credit_account, debit_account);
    if (party_of(row) != proposed.party || lost_its_side
        || (proposed.is_no_money && is_money(row[credit_account])) || is_other_money)
        withdraw_proposed_amounts(row);
    const std::string party_before = std::exchange(row.extra<ChosenItem>().party, party_of(row));
    const bool is_other_item
        = (is_other_money || party_of(row) != party_before) && !row.was_typed(open_item.id);
    if (is_other_item)
        row.clear(open_item);
    if (row.blank(open_item) || !(has_item(debit_account) || has_item(credit_account))) {
        const Account& column = is_other_money && is_other_item ? debit_account : side;
        const std::string party = row[column];
        choose_item(row, party);
        if (!row.blank(open_item) && database::is_party(party))
            fill_daav_from_pap(row, column, find_record(database::item_key(party, row[open_item])));
    } else if (row.blank(debit) && row.blank(credit)) {  // the other account may tell what to propose
        const Account& party = has_item(debit_account) ? debit_account : credit_account;
        fill_daav_from_pap(row, party, find_record(database::item_key(row[party], row[open_item])));
    }
    if (!row.blank(debit))
        propose_credit(row);
    else if (!row.blank(credit))
        propose_debit(row);
    else if (row.blank(open_item))
        propose_rest(row);
    follow_amount(row);
    for (Row& other : rows())
        if (other.number() != row.number())
            follow_withholding(other);
}

std::int32_t JournalCard::reference_changed(Row& row)
{
    if (row.blank(open_item))
        return 0;
    if (collects_bills(row[debit_account], row[credit_account]))
        return std::min(invoice_of_bill(row[open_item], stored_number()).code, 0);
    if (has_two_parties(row))
        return refusal::row_with_two_parties;
    const bool is_debited = database::is_party(row[debit_account]);
    if (!is_debited && !database::is_party(row[credit_account]))
        return row.blank(debit_account) || row.blank(credit_account) ? refusal::row_without_party
                                                                     : refusal::no_such_open_item;
    const Account& column = is_debited ? debit_account : credit_account;
    const auto item = find_record(database::item_key(row[column], row[open_item]));
    if (!item)
        return refusal::no_such_open_item;
    withdraw_proposed_amounts(row);
    fill_daav_from_pap(row, column, item);
    return 0;
}

// Of an item, what is left once the entry's other rows have moved it. What was to stay open beside
// `offered`, as a withholding does, is proposed last.
static rules::Dec left_to_propose(
    const rules::Dec& offered, const rules::Dec& balance, const rules::Dec& moved, const rules::Dec& carried)
{
    const rules::Dec left = balance + moved;
    if (moved.sign() == 0 || left.sign() != balance.sign())
        return moved.sign() == 0 ? offered : rules::Dec();
    const rules::Dec rest = balance - offered - carried;
    const rules::Dec first = rest.sign() == balance.sign() ? left - rest : left;
    return first.sign() == balance.sign() ? first : left;
}

// What the stored entry has moved, its rows tell as they are now.
Record<DBPA::Stored> JournalCard::without_entry(RecordView<DBPA::Stored> item, std::int32_t entry)
{
    rules::Dec balance = in_account_currency(item[DBPA::balance]);
    if (entry != 0)
        for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
            if (row[DBRP::entry] == entry && (row[DBRP::bill] == 0 || database::is_named_by_mark(row)))
                balance = balance - database::raised_by_row(row);
    return Record<DBPA::Stored>(item).set(DBPA::balance, rules::in_both(balance));
}

// By the entry's other rows as they are now.
rules::Dec JournalCard::left_of_item(const Row& row, RecordView<DBPA::Stored> item) const
{
    const std::string reference = item[DBPA::year] + item[DBPA::document];
    const bool was_moved
        = std::ranges::find(as_read.rows, reference, &GeneralRow::open_item) != as_read.rows.end();
    const auto balance
        = was_moved ? without_entry(item, stored_number())[DBPA::balance] : item[DBPA::balance];
    return in_account_currency(balance) + moved_by_other_rows(row, item[DBPA::party], item);
}

// What an item leaves to a row, and how much of that is for the tax office.
struct JournalCard::PayeesPart {
    Withheld withheld;
    rules::Dec balance;  // without the entry
    rules::Dec moved;    // by the other rows
    rules::Dec waits;    // of what is withheld, for the tax office: without the entry
    rules::Dec carried;  // to where it waits, by the other rows
    rules::Dec for_row;  // of what is withheld, by its account

    rules::Dec left() const { return balance + moved; }
    rules::Dec to_carry() const
    {
        return withheld.left.sign() > 0 && left().sign() > 0 ? waits - carried : rules::Dec();
    }
    bool is_for_tax_office() const { return to_carry().sign() > 0 && left() == to_carry(); }
    // Nothing where only what goes to another account still waits.
    rules::Dec to_carry_by_row() const
    {
        return to_carry() == withheld.left - for_row ? rules::Dec()
                                                     : rules::no_more_than(for_row, to_carry());
    }
};

JournalCard::PayeesPart JournalCard::payees_part(
    const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const
{
    const std::string party = item[DBPA::party];
    const std::string reference = item[DBPA::year] + item[DBPA::document];
    const std::int32_t stored = stored_number();
    const auto open = without_entry(item, stored);
    PayeesPart left {.withheld = fees.withheld_from(item),
        .balance = in_account_currency(open[DBPA::balance]),
        .moved = moved_by_other_rows(row, party, item)};
    left.waits = still_withheld(open, left.withheld, stored);
    left.for_row = withheld_for(withholding_account(row), left.withheld);
    for (const Row& other : rows())
        if (other.number() != row.number() && other[debit_account] == party && other[open_item] == reference
            && is_withheld(other[credit_account], other[credit], left.withheld))
            left.carried = left.carried + other[credit];
    return left;
}

// What is withheld from a payee isn't for her, though she may get it. How much of it still waits is only
// asked where that decides.
bool JournalCard::leaves_to_party(
    const Row& row, RecordView<DBPA::Stored> item, const rules::Dec& amount, const FeesOfParty& fees) const
{
    const rules::Dec left = left_of_item(row, item);
    if (left.sign() <= 0 || amount.compare(left) >= 0)
        return left == amount;
    const rules::Dec withheld = fees.withheld_from(item).left;
    if (withheld.sign() <= 0 || amount.compare(left - withheld) < 0)
        return false;
    return left - payees_part(row, item, fees).to_carry() == amount;
}

bool JournalCard::owes_withholding_alone(
    const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const
{
    return left_of_item(row, item).sign() > 0 && leaves_to_party(row, item, {}, fees);
}

// The one that withholds as much as is typed, or else that the row names; or the oldest, first of those whose
// payee has had hers.
std::string JournalCard::item_with_withholding(const Row& row) const
{
    using Place = std::tuple<bool, bool, bool, DayNumber, std::string>;
    const FeesOfParty fees(row[debit_account]);
    const auto place_of = [&](const auto& item, bool has_amount, bool is_for_tax_office) {
        const std::string reference = item[DBPA::year] + item[DBPA::document];
        return Place(!has_amount, reference != row[open_item], !is_for_tax_office, item[DBPA::document_date],
            reference);
    };
    std::map<Place, Record<DBPA::Stored>> items;  // where each stands if all that it withholds still waits
    for (const auto& item : scan(DBPA::by_document(row[debit_account]))) {
        const rules::Dec left = left_of_item(row, item);
        const rules::Dec withheld = fees.withheld_from(item).left;
        if (left.sign() > 0 && withheld.sign() > 0)
            items.emplace(place_of(item, !row.blank(debit) && row[debit].compare(withheld) <= 0,
                              left.compare(withheld) <= 0),
                item);
    }
    std::set<Place> found;
    for (const auto& [best, item] : items) {
        if (!found.empty() && *found.begin() < best)
            break;
        const PayeesPart left = payees_part(row, item, fees);
        if (const rules::Dec own = left.to_carry_by_row(); own.sign() > 0)
            found.insert(place_of(item, own == row[debit], left.is_for_tax_office()));
    }
    return found.empty() ? "" : std::get<std::string>(*found.begin());
}

// Beside an amount goes what the entry lacks. Where that would be below zero other rows lack it, and this one
// balances itself.
static rules::Dec offered_beside(const rules::Dec& amount, const rules::Dec& lacking)
{
    return lacking.sign() == -amount.sign() ? amount : lacking;
}

// Where nobody can type the item, the amount tells it.
void JournalCard::follow_withholding(Row& row)
{
    if (!allowed(open_item) && !withholding_account(row).empty())
        row.set(open_item, item_with_withholding(row));
}

// A row may carry what was withheld from several invoices: each of them gets a row.
void JournalCard::share_withholdings()
{
    for (Row& row : rows()) {
        const auto item = find_record(database::item_key(row[debit_account], row[open_item]));
        if (!item || row[debit] != row[credit] || withholding_account(row).empty())
            continue;
        const rules::Dec whole = row[debit];
        const rules::Dec own = payees_part(row, item, FeesOfParty(row[debit_account])).to_carry_by_row();
        if (own.sign() <= 0 || whole.compare(own) <= 0)
            continue;
        Row& next = rows().insert(row.number() + 1);
        next.assign(row.record<DBRN::Stored>().bytes());
        for (const auto& side : {debit, credit}) {
            row.set(side, own);
            next.set(side, whole - own);
        }
        next.set(open_item, item_with_withholding(next));
        update_desc_saldo_pn(next);
        if (!next.blank(open_item))
            continue;
        rows().remove(next);
        row.set(debit, whole);
        row.set(credit, whole);
    }
}

// What a credit note left is proposed as a positive amount on the side that refunds it. Money isn't proposed
// to a payee who has had hers: the rest is for the tax office.
void JournalCard::fill_daav_from_pap(Row& row, const Account& side, RecordView<DBPA::Stored> item)
{
    const bool in_debit = side.id == debit_account.id;
    if (!row.blank(in_debit ? debit : credit))
        return;
    const bool has_amount = !row.blank(in_debit ? credit : debit);
    const bool raises = in_debit == (rules::account_kind(row[side]) == rules::AccountKind::customer);
    const rules::Dec marked = marked_by_bills(item, raises);
    const bool carries_bills = !raises && database::is_transfer_of_bills(text(DBPN::reason), fixed_codes());
    const PayeesPart left = payees_part(row, item, FeesOfParty(row[side]));
    const auto& [withheld, balance, moved, waits, carried, for_row] = left;
    const std::string other_account = row[in_debit ? credit_account : debit_account];
    const bool is_no_money = !raises && left.is_for_tax_office();
    if (is_no_money && is_money(other_account))
        return;
    rules::Dec offered = carries_bills ? bills_to_carry(item) : payable_to_payee(balance, waits);
    if (!raises && withheld.left.sign() != 0)
        offered = paid_to(other_account, balance, offered);
    const bool is_withheld = !raises && for_row.sign() > 0 && left.to_carry().sign() > 0;
    const rules::Dec to_carry = left.to_carry_by_row();
    const rules::Dec residual = marked.sign() != 0 && !carries_bills ? marked.absolute()
        : is_withheld ? (moved.sign() != 0 ? rules::no_more_than(left.left(), to_carry) : to_carry)
                      : left_to_propose(offered, balance, moved, carried);
    const rules::Dec most = raises ? residual.absolute() : residual;
    const auto& [own, other, amount]
        = in_debit ? std::tuple(debit, credit_account, credit) : std::tuple(credit, debit_account, debit);
    const rules::Dec lacking = in_debit ? -imbalance_of(entry()) : imbalance_of(entry());
    row.set(own, has_amount ? rules::lesser(most, offered_beside(row[amount], lacking)) : most);
    if (!has_amount && !row.blank(other) && !is_of_other_rows(row, other))
        row.set(amount, most);
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<ProposedAmounts>() = {row[side], in_debit, row[own], has_amount ? rules::Dec() : row[amount],
        most, is_withheld, is_no_money};
}

// The second side follows the first as long as both are equal, but for what its item doesn't take: that is
// for other rows. An amount that reaches no account would make the entry seem balanced.
void JournalCard::propose_credit(Row& row)
{
    const rules::Dec before = std::exchange(row.extra<DebitBefore>().amount, row[debit]);
    if (is_of_other_rows(row, credit_account))
        return row.clear(credit);
    auto& proposed = row.extra<ProposedAmounts>();
    const bool is_limited = !row.blank(open_item) && !proposed.in_debit && proposed.most.sign() > 0;
    const auto taken_of = [&](const rules::Dec& amount) {
        return is_limited ? rules::lesser(amount, proposed.most) : amount;
    };
    const bool is_typed = !row.blank(credit) && row[credit] != taken_of(before);
    if (!row.blank(credit) && !is_typed)
        row.set(credit, taken_of(row[debit]));
    if (row.blank(credit) && !row.blank(credit_account))
        row.set(credit, offered_beside(row[debit], imbalance_of(entry())));
    const std::string party = row[credit_account];
    if (!is_typed && !proposed.in_debit && database::is_party(party)) {  // her item may take less
        proposed.party = party;
        proposed.own = row[credit];
    }
}

void JournalCard::propose_debit(Row& row)
{
    if (row.blank(debit) && !row.blank(debit_account) && !is_of_other_rows(row, debit_account))
        row.set(debit, offered_beside(row[credit], -imbalance_of(entry())));
    row.extra<DebitBefore>().amount = row[debit];
}

// A row with one account is there for what the others lack.
void JournalCard::propose_rest(Row& row)
{
    const rules::Dec lacking = imbalance_of(entry());
    const bool in_debit = lacking.sign() < 0;
    if (!row.blank(debit) || !row.blank(credit)
        || !(in_debit ? stands_alone(row, debit_account, credit_account)
                      : stands_alone(row, credit_account, debit_account)))
        return;
    row.set(in_debit ? debit : credit, lacking.absolute());
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<ProposedAmounts>() = {.in_debit = in_debit, .own = lacking.absolute()};
}

}
