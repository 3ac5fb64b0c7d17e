// VAT that falls due when its invoice is paid: the invoice makes a card, each payment adds a row.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "records/SYST.h"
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
    for (const auto& same : books.all(key_of(card)))
        if (same.id != card.number())
            books.refuse(refusal::document_registered);
}

void post_deferred_vat(Books& books, const DeferredVat* before, DeferredVat* after)
{
    if (!after)
        return;
    if (!before || key_of(*before).value != key_of(*after).value)
        check_is_only_one(books, *after);
    if (before && !books.posts_for_another_card())
        keep_posted_rows(*before, *after, DBRD::entry, DBRD::date);
    after->head.set(DBFD::outstanding, after->head[DBFD::vat]);
    for (const auto& row : after->rows)
        after->head.add(DBFD::outstanding, -row[DBRD::vat]);
}

static bool defers(const StoredEntry* entry)
{
    return entry && entry->head[DBPN::type] != DBPN::general && defers_vat(entry->head[DBPN::vat_handling]);
}

static bool collects(const StoredEntry* entry)
{
    return entry && collects_vat(entry->head[DBPN::vat_handling])
        && entry->head[DBPN::deferred_document] != 0;
}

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

static void follow_invoice(Books& books, std::int32_t number, const StoredEntry* after)
{
    const auto made = books.find(DBFD::by_entry(number));
    DeferredVat card = made ? *books.read_card<DeferredVat>(made->id) : DeferredVat();
    const std::string key_before = key_of(card).value;
    if (defers(after))
        describe(books, card, *after);
    if (!card.rows.empty() && (!defers(after) || key_of(card).value != key_before))
        books.refuse(refusal::already_paid);
    if (defers(after))
        books.write_card(card);
    else if (made)
        books.delete_card(card);
}

static void take_row_back(Books& books, const StoredEntry& entry)
{
    if (auto card = books.read_card<DeferredVat>(entry.head[DBPN::deferred_document])) {
        std::erase_if(card->rows, [&](const auto& row) { return row[DBRD::entry] == entry.number(); });
        books.write_card(*card);
    }
}

static void add_row(Books& books, EntryHead head)
{
    auto card = books.read_card<DeferredVat>(head[DBPN::deferred_document]);
    if (!card)
        books.refuse(refusal::not_in_archive);
    card->rows.emplace_back()
        .set(DBRD::entry, head[DBPN::number])
        .set(DBRD::date, head[DBPN::date])
        .set(DBRD::document_date, document_date_of(head))
        .set(DBRD::document, head[DBPN::document])
        .set(DBRD::reason, head[DBPN::reason])
        .set(DBRD::vat, rules::in_both(head[DBPN::credit_note] ? -head[DBPN::vat] : head[DBPN::vat]));
    books.write_card(*card);
}

void post_deferred_vat_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    if (!defers(before) && !defers(after) && !collects(before) && !collects(after))
        return;
    if (before && before->head[DBPN::deferred_vat_unlinked])
        return;
    const std::int32_t number = (after ? after : before)->number();
    if (after && after->head[DBPN::date] <= books.status()[SYST::DUPA])
        after = nullptr;  // what was open by then was taken over by hand
    if (collects(before))
        take_row_back(books, *before);
    if (defers(before) || defers(after))
        follow_invoice(books, number, after);
    if (collects(after))
        add_row(books, after->head);
}

}
