// What the ledger's cards post.
#pragma once

#include "database/fee_item.h"
#include "database/postings/books.h"
#include "records/DBCE.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBPE.h"
#include "records/DBPM.h"
#include "records/DBRC.h"
#include "records/DBRD.h"
#include "records/DBRE.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBXF.h"

#include <limits>
#include <map>
#include <set>

namespace database {

using DeferredVat = WholeCard<DBFD::Stored, DBRD::Stored>;
using Asset = WholeCard<DBCE::Stored, DBRC::Stored>;
using FeeCard = WholeCard<DBPM::Stored, DBRE::Stored>;  // or a remittance of fees

void post_entry(Books& books, const StoredEntry* before, StoredEntry* after);
void post_open_item(Books& books, const OpenItem* before, OpenItem* after);
// Those that it has left since it was written follow it, and owe its money again when it goes.
void post_items_of_note(Books& books, const Record<DBEF::Stored>& before, const Record<DBEF::Stored>* after);
void post_deferred_vat(Books& books, const DeferredVat* before, DeferredVat* after);
void post_asset(Books& books, const Asset* before, Asset* after);
void post_fee(Books& books, const FeeCard* before, FeeCard* after);
void post_payee(Books& books, const Record<DBPE::Stored>* before, Record<DBPE::Stored>* after);
void post_party(Books& books, const Record<DBCF::Stored>* before, Record<DBCF::Stored>* after);
// The totals of all customers and suppliers go to the summary accounts that the company now names.
void follow_summary_accounts(Books& books, RecordView<TBXF::Stored> before, RecordView<TBXF::Stored> after);

// ---- The steps of an entry's posting

void post_protocol(Books& books, const StoredEntry* before, StoredEntry* after);
void post_balances(Books& books, const StoredEntry* before, const StoredEntry* after);
void post_items_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after);
// What a payment makes due, as rows of the entry itself.
void post_due_vat(Books& books, const StoredEntry* before, StoredEntry* after);
void post_deferred_vat_of_invoice(Books& books, const StoredEntry* before, const StoredEntry* after);
// Of one that no entry has opened.
void post_vat_of_item(Books& books, const OpenItem* before, const OpenItem* after);
void follow_payments_of(Books& books, StoredEntry& invoice);  // after it or its VAT has changed
void follow_payments_of(Books& books, const DeferredVat& document);
void follow_payments_of(Books& books, const OpenItem& item);  // that isn't stored yet
// Before a fee of that entry withholds more from some items, or less.
using MoreWithheld = std::map<PayeesItem, Withheld>;
void follow_payments_of(Books& books, const MoreWithheld& more, std::int32_t entry);
// The invoice owes its VAT at once now: the card goes, with all that payments have made due. Refused where a
// settlement or a printed journal has some of it, or a payment names the card by hand.
void take_back_due_vat(Books& books, const DeferredVat& document);
// An invoice whose VAT waits only now may have been paid already, by bills whose money had to name none.
void name_money_of_bills(Books& books, const StoredEntry& invoice);

using FeeDays = std::map<std::int32_t, DayNumber>;  // on which payments have covered them, by their numbers

// The cards that were made from it.
void post_fees_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after);
// The fees that stand on the items which an entry moves. Made before its posting, it knows on which days
// their payments had covered them; follow() then brings those days up to the books as they have become.
class PaidFees {
public:
    PaidFees(Books& books, const StoredEntry* before, const StoredEntry* after);
    void follow() const;

private:
    void find_paid_on_account();
    void follow_paid_on_account() const;
    void follow(const PayeesItem& item, const PayeesMoney& money) const;
    void keep_remitted(const std::vector<FeeCard>& fees, RecordView<DBPA::Stored> item, FeeDays& paid) const;

    Books& books;
    const StoredEntry* const before;
    const StoredEntry* const after;
    const bool is_new_payment;  // whether it pays a fee, its window asks
    std::set<PayeesItem> items;
    std::set<PayeesItem> as_paid;  // whose fees stand as their payments say: who has typed others meant it
    FeeDays days;
    std::map<std::string, std::map<std::int32_t, PaidBy>> on_account;  // by payees, fees that have no item
};
void post_assets_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after);
rules::Dec withheld_of(Books& books, const StoredEntry& invoice);  // by its fees: it isn't paid to the payee
FeeBooks fee_books(Books& books, const StoredEntry* in_hand);

// ---- What the steps share

// By how much an entry raises what a customer owes, or what a supplier is owed.
struct Debt {
    std::string party;
    std::string reference;  // of the open item; without one it is on account
    rules::Dec amount;
    std::string description;
    std::int32_t bill = 0;  // that has moved the item before its money was entered
};
std::vector<Debt> debts_of(Books& books, const StoredEntry& entry);

// The one in hand isn't stored yet.
std::optional<StoredEntry> entry_with(Books& books, std::int32_t number, const StoredEntry* in_hand);

// Each is read once, though many rules ask for it.
class KnownEntries {
public:
    KnownEntries(Books& books, const StoredEntry* in_hand);
    const StoredEntry* find(std::int32_t number);  // null without it

private:
    Books& books;
    const StoredEntry* in_hand;
    std::map<std::int32_t, std::optional<StoredEntry>> read;
};

// Whether the row of an open item has carried bills to their account, under any reason.
bool carries_bills(Books& books, RecordView<DBRP::Stored> row, KnownEntries& entries);

bool moves_open_items(
    Books& books, const StoredEntry* entry);  // its rows lower or raise those that they name
// Those that it moves as it was, and as it will be.
std::set<PayeesItem> items_moved_by(Books& books, const StoredEntry* before, const StoredEntry* after);

// In both years while the previous one is open.
template <class Take> void each_row_of_account(Books& books, const std::string& account, const Take& take)
{
    constexpr auto last = std::numeric_limits<DayNumber>::max();
    for (const int year : {DBRN::in_current_year, DBRN::in_previous_year})
        books.each(DBRN::by_account(account, year, DayNumber {0}), DBRN::by_account(account, year, last),
            [&](const Filed<DBRN::Stored>& row) { return take(row), true; });
}

// The figures that a card has from an entry follow it, except where somebody has typed another.
template <class Of, class... Values>
void follow(
    Record<Of>& card, const Record<Of>& was, const Record<Of>& is, const TypedField<Of, Values>&... fields)
{
    const auto take = [&](const auto& field) {
        if (card[field] == was[field])
            card.set(field, is[field]);
    };
    (take(fields), ...);
}

// What is dated up to the take-over was open by then, and is taken over by hand.
bool is_after_take_over(Books& books, const StoredEntry* entry);
void complete_rows(StoredEntry& entry);  // they repeat the date and the fiscal year, for their keys

// Rows with the number of an entry belong to that entry's posting. A card that was open meanwhile doesn't
// know them as they are now.
template <class Head, class Row>
void keep_posted_rows(const WholeCard<Head, Row>& before, WholeCard<Head, Row>& after,
    const TypedField<Row, std::int32_t>& entry, const TypedField<Row, holds::Date>& date)
{
    const auto is_posted = [&](const Record<Row>& row) { return row[entry] != 0; };
    std::erase_if(after.rows, is_posted);
    std::vector<Record<Row>> posted;
    std::ranges::copy_if(before.rows, std::back_inserter(posted), is_posted);
    after.rows.insert(after.rows.begin(), posted.begin(), posted.end());
    if (!posted.empty())
        std::ranges::stable_sort(after.rows, {}, [&](const Record<Row>& row) { return row[date]; });
}

}
