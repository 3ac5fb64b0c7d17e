// What the write of an entry, an open item or a fee makes due, and what a deletion takes back.
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "database/postings/due_vat.h"
#include "records/TBCC.h"

namespace database {

using rules::Dec;

using EntryRow = Record<DBRN::Stored>;

// False without an entry. One dated on the very day in DUPA doesn't count either, only a later
// one.
bool is_after_take_over(Books& books, const StoredEntry* entry)
{
    return entry && entry->head[DBPN::date] > books.status()[SYST::DUPA];
}

// The reason decides first: any handling other than none and opens means that the entry moves
// items. Only where the reason is silent, or not in the table, do the rows tell: one that names an
// open item must have its debit account carry withholding together with the credit account of some
// row, which may be the same one.
bool moves_open_items(Books& books, const StoredEntry* entry)
{
    if (!is_after_take_over(books, entry))
        return false;
    const auto reason = books.find(TBCC::by_code(entry->head[DBPN::reason]));
    const int handling = reason ? (*reason)[TBCC::open_items] : lcap::none;
    if (handling != lcap::none)
        return handling != lcap::opens;
    return std::ranges::any_of(entry->rows, [&](const EntryRow& row) {
        if (row.blank(DBRN::open_item))
            return false;
        const FeeBooks payees = fee_books(books, nullptr);
        return std::ranges::any_of(entry->rows, [&](const EntryRow& other) {
            return carries_withholding(row[DBRN::debit_account], other[DBRN::credit_account], payees);
        });
    });
}

// Those of payees whose VAT falls due by the same withholding as that of one of these items.
static std::set<std::int32_t> documents_sharing_with(
    Books& books, const std::set<PayeesItem>& items, MoneyOfPayees& payees)
{
    // An item and its deferred VAT document share one key, so the item's key value is looked up as
    // that of a document. Items without such a document drop out.
    std::set<std::int32_t> documents;
    for (const auto& [party, reference] : payees.sharing_with(items))
        if (const auto found
            = books.find(KeyValue<DBFD::Stored> {DBFD::by_document.number, item_key(party, reference).value}))
            documents.insert(found->id);
    return documents;
}

void follow_payments_of(Books& books, StoredEntry& invoice)
{
    MoneyOfPayees payees(fee_books(books, &invoice));
    std::set<std::int32_t> documents;
    if (invoice.head[DBPN::type] != DBPN::general)
        documents = documents_sharing_with(books, {{party_of(invoice), item_of(invoice)}}, payees);
    if (const auto document = books.find(DBFD::by_entry(invoice.number())))
        documents.insert(document->id);
    for (const std::int32_t number : documents) {
        DueVat due(books, payees, *books.read_card<DeferredVat>(number), &invoice, &invoice);
        due.invoice_in_hand = &invoice;
        due.follow();
    }
}

void follow_payments_of(Books& books, const DeferredVat& document)
{
    // No entry is being written here, so an empty one stands for both before and after, and the
    // payments are read as they are stored.
    const StoredEntry none {};
    MoneyOfPayees payees(fee_books(books, nullptr));
    DueVat(books, payees, document, &none, &none).follow();
}

void follow_payments_of(Books& books, const OpenItem& item)
{
    const auto& head = item.head;
    const auto document
        = books.find(DBFD::by_document(head[DBPA::party], head[DBPA::year], head[DBPA::document]));
    if (!document)
        return;
    const StoredEntry none {};
    MoneyOfPayees payees(fee_books(books, nullptr));
    DueVat due(books, payees, *books.read_card<DeferredVat>(document->id), &none, &none);
    due.item_in_hand = &item;
    due.follow();
}

static FeeBooks with_more_withheld(FeeBooks books, const MoreWithheld& more)
{
    // The old reader is copied into the new one before it is replaced; called through
    // books.withheld, the new one would call itself without end. An item with 200 withheld in the
    // books and a change of 50 reads as 250.
    books.withheld = [read = books.withheld, more](const PayeesItem& item) {
        const auto change = more.find(item);
        return change == more.end() ? read(item) : read(item) + change->second;
    };
    return books;
}

void follow_payments_of(Books& books, const MoreWithheld& more, std::int32_t entry)
{
    const StoredEntry none {};
    MoneyOfPayees payees(with_more_withheld(fee_books(books, nullptr), more));
    std::set<PayeesItem> items;
    for (const auto& [item, change] : more)
        items.insert(item);
    for (const std::int32_t document : documents_sharing_with(books, items, payees)) {
        DueVat due(books, payees, *books.read_card<DeferredVat>(document), &none, &none);
        due.more_withheld = more;
        due.entry_of_fee = entry;
        due.follow();
    }
}

void name_money_of_bills(Books& books, const StoredEntry& invoice)
{
    const auto fixed = books.fixed_codes();
    const std::string reference
        = item_reference(document_date_of(invoice.head), invoice.head[DBPN::document]);
    for (const std::string& account : accounts_of_bills(fixed)) {
        std::vector<EntryRow> rows;
        // The rows are gathered before any entry is stored, so the search through the account
        // doesn't run over cards that are being changed.
        each_row_of_account(books, account, [&](const auto& row) { rows.emplace_back(row); });
        const UnnamedMoney money = unnamed_money_of(party_of(invoice), reference, account, std::move(rows));
        for (const auto& [number, own] : money.rows) {
            // Read anew for each account, since an entry may hold bills of several: what was set
            // for the account before must not be lost when the entry is stored again.
            StoredEntry entry = *books.read_card<StoredEntry>(number);
            if (!moves_open_items(books, &entry) || entry.head[DBPN::deferred_document] != 0)
                continue;
            for (auto& row : entry.rows)
                if (own.contains(row[DBRN::row]) && collects_bills(row, fixed))
                    row.set(DBRN::open_item, reference);
            books.store_card(entry);
        }
    }
}

// The document that an entry names counts by the VAT typed beside it, unless a row pays its item.
void post_due_vat(Books& books, const StoredEntry* before, StoredEntry* after)
{
    const auto fixed = books.fixed_codes();
    const StoredEntry given = after ? *after : StoredEntry();  // a collection at once comes with such rows
    // Rows of due VAT are made anew on each write. Those of a document that the entry no longer
    // pays would otherwise stay.
    if (after)
        std::erase_if(after->rows, [&](const auto& row) { return moves_due_vat(row, fixed); });
    // An unlinked entry keeps the due VAT rows that it was stored with, whatever the caller has
    // brought: those of after are out already, and those of before take their place. No document
    // is followed.
    if (before && before->head[DBPN::deferred_vat_unlinked]) {
        if (after)
            std::ranges::copy_if(before->rows, std::back_inserter(after->rows),
                [&](const auto& row) { return moves_due_vat(row, fixed); });
        return;
    }
    const auto paid_before = documents_paid_by(books, before);
    const auto paid = documents_paid_by(books, after);
    std::set<std::int32_t> documents;
    // Documents paid before the change count too, for they have to take back what this entry
    // freed, even when it no longer pays them.
    for (const auto& some : {paid_before, paid, bills_paid_by(books, before), bills_paid_by(books, after)})
        for (const auto& [document, amount] : some)
            documents.insert(document);
    MoneyOfPayees payees(fee_books(books, after));
    documents.merge(documents_sharing_with(books, items_moved_by(books, before, after), payees));
    const bool is_general = after && after->head[DBPN::type] == DBPN::general;
    std::int32_t named = after ? after->head[DBPN::deferred_document] : 0;
    const bool was_named = before && before->head[DBPN::deferred_document] == named;
    // This has to be asked before named joins the set. A document that the rows pay is counted by
    // them; on a later write this also drops the one that the last statement put into the head by
    // itself.
    if (documents.contains(named) || !is_after_take_over(books, after)
        || (was_named && named != 0 && !books.read<DBFD::Stored>(named)))  // its invoice owes it at once now
        named = 0;
    if (after)
        after->head.set(DBPN::deferred_document, named);
    for (const std::int32_t document : {named, before ? before->head[DBPN::deferred_document] : 0})
        if (document != 0)
            documents.insert(document);

    Dec vat;
    std::int32_t first = 0;
    for (const std::int32_t number : documents) {
        const auto document = books.read_card<DeferredVat>(number);
        // Only a document newly put into the head is refused. One that was named before and has
        // gone since was set to 0 above.
        if (!document && number == named)
            books.refuse(refusal::not_in_archive);
        if (!document)
            continue;
        const Freed freed = DueVat(books, payees, *document, before, after).follow();
        if (!after)
            continue;
        move_due_vat(books, accounts_so_far(before, number, fixed) ? before : &given, *after, document->head,
            freed.moved, fixed, after);
        // Without a named document the head gets the sum of all: 22.00 and 10.00 freed make 32.00.
        // With one, its own VAT alone counts, though rows are still made for the others.
        if (number == named || named == 0)
            vat = vat + freed.vat;
        if (first == 0 && freed.vat.sign() != 0)
            first = number;
    }
    if (is_general)
        after->head.set(DBPN::vat, vat).set(DBPN::deferred_document, named != 0 ? named : first);
}

// A person has said so in the head. Nothing else would tell it, should the VAT wait again.
static bool is_named_by_hand(Books& books, const StoredEntry& payer, std::int32_t document)
{
    return payer.head[DBPN::deferred_document] == document
        && !documents_paid_by(books, &payer).contains(document) && money_of_bills(books, &payer).empty();
}

void take_back_due_vat(Books& books, const DeferredVat& document)
{
    const auto status = books.status();
    const DayNumber closed = std::max(status[SYST::settled_to], status[SYST::journal_printed_to]);
    std::set<std::int32_t> payers;
    for (const auto& row : document.rows) {
        // Rows of the document's own entry are no payments. Where neither has an entry, 0 isn't
        // taken for a match: entry_with answers nothing for 0, and the row leads to the refusal.
        if (row[DBRD::entry] == document.head[DBFD::entry] && row[DBRD::entry] != 0)
            continue;
        const auto entry = entry_with(books, row[DBRD::entry], nullptr);
        if (!entry || entry->head[DBPN::deferred_vat_unlinked] || entry->head[DBPN::date] <= closed
            || is_named_by_hand(books, *entry, document.number()))
            books.refuse(refusal::already_paid);
        payers.insert(entry->number());
    }
    // The refusals above come before anything is changed. The document must be gone before its
    // payers are posted again, or post_due_vat would find it and free its VAT once more.
    books.delete_card(document);
    for (const std::int32_t number : payers) {
        const StoredEntry payer = *books.read_card<StoredEntry>(number);
        StoredEntry changed = payer;
        // Rows that move due VAT keep the number here: post_due_vat knows them by it and takes
        // them out.
        for (auto& row : changed.rows)
            if (row[DBRN::deferred_document] == document.number() && !row[DBRN::no_vat_line])
                row.set(DBRN::deferred_document, 0);
        if (changed.head[DBPN::deferred_document] == document.number())
            changed.head.set(DBPN::deferred_document, 0);
        post_due_vat(books, &payer, &changed);
        complete_rows(changed);
        post_balances(books, &payer, &changed);
        books.store_card(changed);
    }
}

}
