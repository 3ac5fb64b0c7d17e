// The card of an invoice whose VAT falls due when it is paid. What frees it is in due_vat.cpp.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/bill_costs.h"
#include "database/item_vat.h"
#include "records/TBRV.h"
#include "rules/money.h"

namespace database {

static KeyValue<DBFD::Stored> key_of(const DeferredVat& card)
{
    return DBFD::by_document(card.head[DBFD::party], card.head[DBFD::year], card.head[DBFD::document]);
}

// A payment finds its card by the invoice's customer, year and number.
static void check_is_only_one(Books& books, const DeferredVat& card)
{
    // The card being posted may be in the books already, so only a card with a different number
    // counts as a double.
    for (const auto& same : books.all(key_of(card)))
        if (same.id != card.number())
            books.refuse(refusal::document_registered);
}

// Works out what is still outstanding each time the card is written, so nobody has to keep that
// field up to date by hand. A deletion has nothing to work out and returns at once.
void post_deferred_vat(Books& books, const DeferredVat* before, DeferredVat* after)
{
    if (!after)
        return;
    // The key is checked only for a new card or a changed key. Otherwise each later payment would
    // repeat the search.
    if (!before || key_of(*before).value != key_of(*after).value)
        check_is_only_one(books, *after);
    if (before && !books.posts_for_another_card())
        keep_posted_rows(*before, *after, DBRD::entry, DBRD::date);
    // Starts from the whole VAT and takes off each row: with 220 of VAT and rows of 100 and 50, 70
    // stays outstanding. Adding to the former value instead would count old rows twice.
    after->head.set(DBFD::outstanding, after->head[DBFD::vat]);
    for (const auto& row : after->rows)
        after->head.add(DBFD::outstanding, -row[DBRD::vat]);
}

static bool defers(const StoredEntry* entry)
{
    return entry && entry->head[DBPN::type] != DBPN::general && defers_vat(entry->head[DBPN::vat_handling]);
}

// Fills the card from the entry, and overwrites its key as well: a caller that has to compare the
// keys must keep the old one first. A VAT register that isn't found gives kind 0.
static void describe(Books& books, DeferredVat& card, const StoredEntry& entry)
{
    const EntryHead head = entry.head;
    const auto vat_register = books.find(TBRV::by_code(head[DBPN::vat_register]));
    card.head.set(DBFD::party, party_of(entry))
        .set(DBFD::year, item_reference(document_date_of(head), {}))
        .set(DBFD::document, head[DBPN::document])
        .set(DBFD::document_date, document_date_of(head))
        .set(DBFD::date, head[DBPN::date])
        .set(DBFD::reason, head[DBPN::reason])
        .set(DBFD::vat_register, head[DBPN::vat_register])
        .set(DBFD::register_kind, vat_register ? (*vat_register)[TBRV::kind] : 0)
        .set(DBFD::taxable, rules::in_both(head[DBPN::taxable]))
        .set(DBFD::vat, rules::in_both(head[DBPN::vat]))
        .set(DBFD::entry, entry.number())
        .set(DBFD::protocol, head[DBPN::protocol])
        .set(DBFD::kind, head[DBPN::vat_handling] == lcai::cash_basis ? lfdk::cash_basis : lfdk::deferred);
}

void post_deferred_vat_of_invoice(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    // Past this point at least one of the two entries defers its VAT, so one of them exists and
    // the search by entry number below has something to go by.
    if ((!defers(before) && !defers(after)) || (before && before->head[DBPN::deferred_vat_unlinked]))
        return;
    const bool waits = defers(after) && is_after_take_over(books, after);
    const auto made = books.find(DBFD::by_entry((after ? after : before)->number()));
    DeferredVat card = made ? *books.read_card<DeferredVat>(made->id) : DeferredVat();
    // The entry stays but no longer defers, and payments have already freed some VAT: that is
    // taken back instead of being refused as below.
    if (after && !defers(after) && !card.rows.empty())
        return take_back_due_vat(books, card);
    // Taken before describe changes the head. A card that is new has no rows, so its empty key
    // can't cause the refusal below.
    const std::string key_before = key_of(card).value;
    if (waits)
        describe(books, card, *after);
    // Rows hang on the key. Once there are some, the invoice can neither be deleted nor change its
    // customer, year or number.
    if (!card.rows.empty() && (!waits || key_of(card).value != key_before))
        books.refuse(refusal::already_paid);
    if (waits)
        books.write_card(card);
    else if (made)
        books.delete_card(card);
    // Only for a sale that was in the books without a card and has just got one: its bills may
    // have brought money before there was anything to free.
    if (waits && before && !made && after->head[DBPN::sale])
        name_money_of_bills(books, *after);
}

// ---- Of an open item that no entry has opened

static std::optional<Record<DBFD::Stored>> waiting_vat_of(Books& books, const OpenItem* item)
{
    const auto reason = item ? books.find(TBCC::by_code(item->head[DBPA::reason])) : std::nullopt;
    if (!reason)
        return {};
    const auto vat_register = books.find(TBRV::by_code((*reason)[TBCC::vat_register]));
    return waiting_vat_of(item->head, *reason, vat_register.value_or(Filed<TBRV::Stored>()));
}

static void follow_item(
    Record<DBFD::Stored>& card, const Record<DBFD::Stored>& was, const Record<DBFD::Stored>& is)
{
    // The three parts of the key are set outright, since the card has to be found under them. The
    // other fields go through follow, which is given the item's former and present values.
    card.set(DBFD::party, is[DBFD::party])
        .set(DBFD::year, is[DBFD::year])
        .set(DBFD::document, is[DBFD::document]);
    follow(card, was, is, DBFD::document_date, DBFD::date, DBFD::reason, DBFD::vat_register,
        DBFD::register_kind, DBFD::taxable, DBFD::vat, DBFD::kind);
}

// A mark of a bill tells which part of what has come back with it are the bank's costs.
static void follow_named_returns(Books& books, const OpenItem* item)
{
    const auto fixed = books.fixed_codes();
    if (item && !books.posts_for_another_card()
        && std::ranges::any_of(item->rows, [&](const auto& row) { return is_entered_return(row, fixed); }))
        follow_payments_of(books, *item);
}

// The item's own card makes it. Whoever clears away closed items leaves what still waits.
void post_vat_of_item(Books& books, const OpenItem* before, const OpenItem* after)
{
    follow_named_returns(books, before ? after : nullptr);
    // When another card's posting writes the item, no former VAT is looked for, and the function
    // ends here.
    const auto was = books.posts_for_another_card() ? std::nullopt : waiting_vat_of(books, before);
    if (!was)
        return;
    const auto made
        = books.find(DBFD::by_document((*was)[DBFD::party], (*was)[DBFD::year], (*was)[DBFD::document]));
    // A card with an entry number belongs to that entry, and post_deferred_vat_of_invoice looks
    // after it. Only cards with entry 0 follow the item.
    if (!made || (*made)[DBFD::entry] != 0)
        return;
    DeferredVat card = *books.read_card<DeferredVat>(made->id);
    // Only rows with an entry number count as payments here.
    const bool is_paid
        = std::ranges::any_of(card.rows, [](const auto& row) { return row[DBRD::entry] != 0; });
    const auto is = waiting_vat_of(books, after);
    if (is) {
        const std::string key_before = key_of(card).value;
        const Record<DBFD::Stored> head = card.head;
        follow_item(card.head, *was, *is);
        if (is_paid && key_of(card).value != key_before)
            books.refuse(refusal::already_paid);
        // Nothing that the card holds has changed, so neither it nor its payments are posted
        // again.
        if (card.head == head)
            return;
        books.write_card(card);
        if (is_paid)
            follow_payments_of(books, card);
    } else if (after && is_paid) {
        // The item is still there but no VAT waits on it any more, though some has been paid:
        // refused, since the card would lose its payments.
        books.refuse(refusal::already_paid);
    } else if (after || (!is_paid && rules::in_account_currency(before->head[DBPA::balance]).sign() != 0)) {
        // Reached when the item stays without waiting VAT, or is deleted unpaid with a balance. An
        // item deleted at balance 0 keeps its card, and so does a deleted one whose card has
        // payments.
        books.delete_card(card);
    }
}

}
