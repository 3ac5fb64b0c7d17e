// Which open item a row of money names: by what was typed, what is open and what was settled.
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/session/company_records.h"
#include "records/DBEF.h"
#include "records/DBRP.h"
#include "rules/bounds.h"
#include "rules/money.h"

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;

std::string reference_of(RecordView<DBPA::Stored> item)
{
    return item[DBPA::year] + item[DBPA::document];
}

std::string reference_of(RecordView<DBFD::Stored> document)
{
    return document[DBFD::year] + document[DBFD::document];
}

rules::Dec raised_by(const GeneralRow& row, const std::string& party)
{
    return database::raised_by(party, row.debit_account == party ? row.debit : rules::Dec(),
        row.credit_account == party ? row.credit : rules::Dec());
}

// What it takes off its party's items, be it only by the amount that it will be proposed.
rules::Dec JournalCard::taken_by(const Row& row, const std::string& party) const
{
    const bool in_debit = row[debit_account] == party;
    const auto& [own, other] = in_debit ? std::pair(debit, credit) : std::pair(credit, debit);
    const bool is_alone = stands_alone(row, in_debit ? debit_account : credit_account);
    rules::Dec amount = !row.blank(own) ? row[own] : row[other];
    if (amount.sign() == 0 && is_alone)
        amount = rules::not_negative(in_debit ? -imbalance_of(entry()) : imbalance_of(entry()));
    return -database::raised_by(party, in_debit ? amount : rules::Dec(), in_debit ? rules::Dec() : amount);
}

bool JournalCard::gives_back(const Row& row, const std::string& party) const
{
    const bool is_customer = rules::account_kind(party) == rules::AccountKind::customer;
    return (row[debit_account] == party) == is_customer
        && !database::is_return_of_bills(text(DBPN::reason), fixed_codes());
}

std::vector<JournalCard::MarkOfBill> JournalCard::marks_of_bills(RecordView<DBPA::Stored> item, bool raises)
{
    std::vector<MarkOfBill> marks;
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (const std::int32_t bill = database::marked_bill(row, item, fixed_codes());
            bill != 0 && row[DBRP::entry] == 0 && row[DBRP::lowers] != raises)
            marks.push_back({bill, database::raised_by_row(row)});
    return marks;
}

rules::Dec JournalCard::marked_by_bills(RecordView<DBPA::Stored> item, bool raises)
{
    rules::Dec marked;
    for (const MarkOfBill& mark : marks_of_bills(item, raises))
        marked = marked + mark.raised;
    return marked;
}

// Of the bill that nobody has marked as unpaid: the last one that was due, and rather one that isn't marked
// as paid.
rules::Dec JournalCard::returned_unmarked(RecordView<DBPA::Stored> item) const
{
    if (!database::is_return_of_bills(text(DBPN::reason), fixed_codes()))
        return {};
    rules::Dec instalment;
    PartyBills of_party;
    for (const bool is_paid : {true, false})
        for (const auto& bill : of_party.of(item))
            if (bill[DBEF::paid] == is_paid && !bill[DBEF::unpaid] && bill[DBEF::due] <= (*this)[DBPN::date])
                instalment = in_account_currency(database::instalment_in_bill(bill, item));
    return instalment;
}

// Those that a bill may have moved so: it came back, or is a promissory note.
static std::set<std::string> items_moved_by_bills(const std::string& party)
{
    std::set<std::string> items;
    for (const auto& bill : scan(DBEF::by_party(party)))
        if (bill[DBEF::unpaid] || bill[DBEF::kind] == DBEF::promissory_note)
            for (const PartOfBill& part : instalments_in(bill))
                items.insert(part.reference);
    return items;
}

// Whose document a person has named there, if it is this party's.
std::string JournalCard::item_of_head(const std::string& party) const
{
    if (!names_own_document())
        return {};
    const auto document = find_record(DBFD::by_number((*this)[DBPN::deferred_document]));
    const std::string reference = reference_of(document);
    const bool is_his = document[DBFD::party] == party && has_record(database::item_key(party, reference));
    return is_his ? reference : "";
}

static std::string only_one(const std::vector<std::string>& references)
{
    return references.size() == 1 ? references.front() : "";
}

// The only item of which so much, or more, could go back: it had come too much, or was paid, unless he gets
// back what he has on account. With a bill the bank charges its costs, too: less than a tenth.
std::string JournalCard::item_to_open_again(
    const Row& row, const std::string& party, const rules::Dec& amount, bool is_on_account) const
{
    const bool returns_bills = database::is_return_of_bills(text(DBPN::reason), fixed_codes());
    std::vector<std::string> as_much;
    std::vector<std::string> enough;
    const std::set<std::string> of_bills = items_moved_by_bills(party);
    for (const auto& item : scan(DBPA::by_document(party))) {
        const rules::Dec left = left_of_item(row, item);
        const rules::Dec marked
            = of_bills.contains(reference_of(item)) ? marked_by_bills(item, true) : rules::Dec();
        const rules::Dec most = marked.sign() != 0 ? marked
            : left.sign() < 0                      ? -left
            : is_on_account                        ? rules::Dec()
                                                   : in_account_currency(item[DBPA::total]) - left;
        if (most == amount)
            as_much.push_back(reference_of(item));
        const rules::Dec costs = returns_bills ? most.over(10, 2) : rules::Dec();
        if (most.sign() > 0 && amount.compare(most + costs) <= 0)
            enough.push_back(reference_of(item));
    }
    return as_much.size() == 1 ? as_much.front() : only_one(enough);
}

std::string JournalCard::try_to_fill_andoc(const std::string& party, const Row* row) const
{
    if (!moves_open_items(reason()) || !database::is_party(party))
        return {};
    return row ? item_of_money(*row, party) : item_of_note(party);
}

// The only one that is open, or else the only one. A credit note lowers no other credit note.
std::string JournalCard::item_of_note(const std::string& party) const
{
    const bool raises = reason()[TBCC::open_items] == lcap::raises;
    std::vector<std::string> all;
    std::vector<std::string> open;
    for (const auto& item : scan(DBPA::by_document(party))) {
        const int left = in_account_currency(item[DBPA::balance]).sign();
        if (raises || in_account_currency(item[DBPA::total]).sign() > 0)
            all.push_back(reference_of(item));
        if (left > 0 || (raises && left < 0))
            open.push_back(reference_of(item));
    }
    return open.size() == 1 ? open.front() : only_one(all);
}

// What the head says, or what the amount tells; else the only one that the money could be for.
std::string JournalCard::item_of_money(const Row& row, const std::string& party) const
{
    if (const std::string named = item_of_head(party); !named.empty())
        return named;
    const bool raises = reason()[TBCC::open_items] == lcap::raises;
    const bool is_on_account = gives_back(row, party) && has_money_on_account(party, as_read);
    const rules::Dec taken = taken_by(row, party);
    const FeesOfParty fees(party);
    std::string told;
    if (!raises && taken.sign() != 0)
        told = item_paid_whole(row, party, taken, fees);
    else if (raises && taken.sign() < 0)
        told = item_to_open_again(row, party, -taken, is_on_account);
    if (!told.empty() || is_on_account)
        return told;
    return database::is_return_of_bills(text(DBPN::reason), fixed_codes())
        ? item_of_returned_bill(row, party)
        : item_that_waits(row, party, taken, fees);
}

static bool was_lowered(RecordView<DBPA::Stored> item)
{
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::lowers])
            return true;
    return false;
}

// Its bill has been marked as unpaid, or else some of it had been paid: what was always open has none back.
std::string JournalCard::item_of_returned_bill(const Row& row, const std::string& party) const
{
    std::vector<std::string> marked;
    std::vector<std::string> paid;
    const std::set<std::string> of_bills = items_moved_by_bills(party);
    for (const auto& item : scan(DBPA::by_document(party))) {
        const std::string reference = reference_of(item);
        if (of_bills.contains(reference) && marked_by_bills(item, true).sign() != 0)
            marked.push_back(reference);
        if (left_of_item(row, item).compare(in_account_currency(item[DBPA::total])) < 0 || was_lowered(item))
            paid.push_back(reference);
    }
    return only_one(marked.empty() ? paid : marked);
}

std::string JournalCard::item_paid_whole(
    const Row& row, const std::string& party, const rules::Dec& amount, const FeesOfParty& fees) const
{
    std::vector<std::string> paid;
    for (const auto& item : scan(DBPA::by_document(party)))
        if (leaves_to_party(row, item, amount, fees))
            paid.push_back(reference_of(item));
    return only_one(paid);
}

// Money that comes in settles no credit note, none goes back for what is still owed, and an item that owes
// nothing but a withholding waits for none. A settled one is meant by the money of a bill that has settled
// it, and by a reason that opens it again, as an unpaid bill does.
std::string JournalCard::item_that_waits(
    const Row& row, const std::string& party, const rules::Dec& taken, const FeesOfParty& fees) const
{
    const bool raises = reason()[TBCC::open_items] == lcap::raises;
    const bool is_refund = gives_back(row, party);
    std::vector<std::string> waiting;
    std::vector<Filed<DBPA::Stored>> settled;
    for (const auto& item : scan(DBPA::by_document(party))) {
        const rules::Dec left = left_of_item(row, item);
        const bool is_still_owed
            = is_refund && left.sign() > 0 && left.compare(fees.withheld_from(item).left) >= 0;
        const bool suits = raises || taken.sign() == 0 || left.sign() == taken.sign();
        if (left.sign() == 0)
            settled.push_back(item);
        else if (suits && !is_still_owed && (raises || !owes_withholding_alone(row, item, fees)))
            waiting.push_back(reference_of(item));
    }
    if (raises && waiting.empty() && settled.size() == 1)
        return reference_of(settled.front());
    if (!settled.empty() && waiting.size() < 2) {
        const std::set<std::string> of_bills = items_moved_by_bills(party);
        for (const auto& item : settled)
            if (of_bills.contains(reference_of(item)) && marked_by_bills(item, raises).sign() != 0)
                waiting.push_back(reference_of(item));
    }
    return only_one(waiting);
}

// The account has bills of others whose VAT waits for their money, and none of this item.
static bool awaits_other_money(const std::string& account, const std::string& reference, std::int32_t entry)
{
    const auto waiting = invoices_awaiting_money_on(account, entry);
    return !waiting.empty() && bills_left_on(account, {reference}, entry).empty()
        && std::ranges::none_of(
            waiting, [&](const auto& invoice) { return reference_of(invoice) == reference; });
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

void JournalCard::choose_item(Row& row, const std::string& account)
{
    auto& chosen = row.extra<ChosenItem>();
    chosen = {.party = party_of(row),
        .reference = proposed_item(row, account),
        .is_of_head = !item_of_head(account).empty()};
    row.set(open_item, chosen.reference);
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

// What a row named until the document in the head took its place.
struct BeforeHead {
    std::string reference;
    ChosenItem chosen;
};

// What was typed there before counts no more. The first row whose item nobody has typed pays what is typed
// now, and the others keep theirs. So do all where one pays it already.
void JournalCard::name_document_of_head()
{
    bool is_paid = false;
    for (Row& row : rows()) {
        auto& chosen = row.extra<ChosenItem>();
        const std::string party = party_of(row);
        const auto before = std::exchange(row.extra<BeforeHead>(), {});
        if (chosen.is_of_head && before.chosen.party == party && !row.was_typed(open_item.id)) {
            withdraw_proposed_amounts(row);
            row.set(open_item, before.reference);
            chosen = before.chosen;
        }
        is_paid |= !chosen.is_of_head && !row.blank(open_item) && row[open_item] == item_of_head(party);
    }
    for (Row& row : rows()) {
        const std::string party = party_of(row);
        const bool is_his = !is_paid && !item_of_head(party).empty();
        const BeforeHead before {row[open_item], row.extra<ChosenItem>()};
        if (!(is_his || before.chosen.is_of_head) || row.was_typed(open_item.id) || has_two_parties(row))
            continue;
        is_paid |= is_his;
        withdraw_proposed_amounts(row);
        choose_item(row, party);
        row.extra<BeforeHead>() = before;
    }
    propose_amounts();
    for (Row& row : rows())
        if (row.blank(credit) && !row.blank(debit))
            propose_credit(row);
    fill_mogistuff();
}

// Who has said something about the item is left alone, and so is what the item itself has proposed. Money
// that was stored on account stays there, unless it pays one whole by now.
void JournalCard::follow_amount(Row& row)
{
    const std::string party = party_of(row);
    auto& chosen = row.extra<ChosenItem>();
    const auto& proposed = row.extra<ProposedAmounts>();
    const bool is_as_proposed
        = proposed.most.sign() != 0 && row[proposed.in_debit ? debit : credit] == proposed.most;
    if (party.empty() || has_two_parties(row) || row.was_typed(open_item.id) || !moves_open_items(reason())
        || !withholding_account(row).empty() || chosen.is_of_head
        || (is_as_proposed && !row.blank(open_item)))
        return;
    if (row[open_item] != chosen.reference)
        return replace_item(row);
    const bool is_agreed = chosen.is_agreed;
    choose_item(row, party);
    chosen.is_agreed = is_agreed;
    const auto item = find_record(database::item_key(party, row[open_item]));
    if (item && is_agreed && !leaves_to_party(row, item, taken_by(row, party), FeesOfParty(party))) {
        row.clear(open_item);
        chosen.reference.clear();
    }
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

// Under a reason that moves none, what is still written there isn't stored, unless it is a withholding's.
bool JournalCard::names_item(const Row& row) const
{
    return !row.blank(open_item) && (allowed(open_item) || !withholding_account(row).empty());
}

}
