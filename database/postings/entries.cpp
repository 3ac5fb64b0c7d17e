// A journal entry: what keeps it from being written, and the collection that it may make by itself.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "records/SYST.h"
#include "records/TBCC.h"
#include "records/TBRV.h"
#include "records/TBXF.h"

namespace database {

static void check_period_is_open(Books& books, EntryHead head)
{
    if (head[DBPN::date] <= books.status()[SYST::journal_printed_to])
        books.refuse(refusal::journal_printed);
    if (head[DBPN::type] == DBPN::general)
        return;
    const auto vat_register = books.find(TBRV::by_code(head[DBPN::vat_register]));
    if (vat_register && head[DBPN::date] <= (*vat_register)[TBRV::printed_to])
        books.refuse(refusal::register_printed);
}

static void check_stored_entry(Books& books, EntryHead head)
{
    check_period_is_open(books, head);
    if (head[DBPN::type] != DBPN::general && head[DBPN::date] <= books.status()[SYST::settled_to])
        books.refuse(refusal::register_printed);
    if (!books.posts_for_another_card() && books.read<DBPN::Stored>(head[DBPN::collected_entry]))
        books.refuse(refusal::automatic_entry);
}

static void check_written_entry(Books& books, EntryHead head)
{
    if (head[DBPN::date] == 0)
        books.refuse(refusal::date_missing);
    check_period_is_open(books, head);
    if (head[DBPN::type] != DBPN::general && head[DBPN::date] <= books.status()[SYST::settled_to])
        books.refuse(refusal::vat_settled);  // no settlement would ever count it
}

// A payment of a settled period may be written, but the deferred VAT that fell due in it stays as it is.
static void check_settled_vat_stays(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    const auto settled = [&](const StoredEntry* entry) {
        using Due = std::tuple<std::int32_t, DayNumber, rules::Dec>;
        if (!entry || entry->head[DBPN::deferred_document] == 0
            || entry->head[DBPN::date] > books.status()[SYST::settled_to])
            return Due();
        return Due(entry->head[DBPN::deferred_document], entry->head[DBPN::date], entry->head[DBPN::vat]);
    };
    if (settled(before) != settled(after))
        books.refuse(refusal::vat_settled);
}

// Rows repeat the date and the fiscal year, for their keys.
static void complete_rows(StoredEntry& entry)
{
    const bool previous = entry.head[DBPN::previous_year];
    for (auto& row : entry.rows)
        row.set(DBRN::date, entry.head[DBPN::date])
            .set(DBRN::previous_year, previous)
            .set(DBRN::year, previous ? DBRN::in_previous_year : DBRN::in_current_year);
}

// Only an unlinking sets these marks; a copy of an unlinked entry is an entry like any other.
static void keep_unlinked(const StoredEntry* before, StoredEntry& after)
{
    for (const auto& mark : {DBPN::items_unlinked, DBPN::deferred_vat_unlinked})
        after.head.set(mark, before && before->head[mark]);
}

static void note_last_date(Books& books, EntryHead head)
{
    auto status = books.status();
    status.set(
        head[DBPN::previous_year] ? SYST::previous_year_entry_date : SYST::entry_date, head[DBPN::date]);
    if (status.id != 0)
        books.write(status);
}

// ---- What is paid at once: a general entry that is made, changed and deleted with the invoice

static Record<DBRN::Stored> collection_row(Books& books, const StoredEntry& entry)
{
    const std::string account = books.fixed_codes()[TBXF::receipts_account];
    const auto reason = books.find(TBCC::by_code(entry.head[DBPN::collection_reason]));
    if (account.empty() || !reason)
        books.refuse(reason ? refusal::fixed_accounts_missing : refusal::not_in_table);
    const bool sale = entry.head[DBPN::sale];
    Record<DBRN::Stored> row;
    row.set(sale ? DBRN::debit_account : DBRN::credit_account, account)
        .set(sale ? DBRN::credit_account : DBRN::debit_account, party_of(entry))
        .set(DBRN::debit, owed_by(entry))
        .set(DBRN::credit, owed_by(entry))
        .set(DBRN::description, (*reason)[TBCC::row_text]);
    if (books.find(DBPA::by_entry(entry.number())))
        row.set(DBRN::open_item, item_reference(document_date_of(entry.head), entry.head[DBPN::document]));
    return row;
}

// The invoice's deferred VAT falls due with it, and leaves its account for the ordinary one.
static void collect_deferred_vat(Books& books, const StoredEntry& invoice, StoredEntry& collection)
{
    const int handling = invoice.head[DBPN::vat_handling];
    if (const auto document = books.find(DBFD::by_entry(invoice.number())); document || !defers_vat(handling))
        collection.head.set(DBPN::deferred_document, document ? document->id : 0);
    const bool collects = collection.head[DBPN::deferred_document] != 0;
    collection.head.set(DBPN::vat_handling, collects ? collection_handling(handling) : lcai::none)
        .set(DBPN::vat, collects ? invoice.head[DBPN::vat] : rules::Dec());
    const auto fixed = books.fixed_codes();
    const bool sale = invoice.head[DBPN::sale];
    for (const auto& row : invoice.rows) {
        if (!collects || !row[DBRN::no_vat_line]
            || row[sale ? DBRN::credit_account : DBRN::debit_account] != fixed[TBXF::deferred_vat])
            continue;
        const rules::Dec waiting = row[sale ? DBRN::credit : DBRN::debit];
        collection.rows.emplace_back()
            .set(DBRN::debit_account, fixed[sale ? TBXF::deferred_vat : TBXF::purchases_vat])
            .set(DBRN::credit_account, fixed[sale ? TBXF::sales_vat : TBXF::deferred_vat])
            .set(DBRN::debit, waiting)
            .set(DBRN::credit, waiting)
            .set(DBRN::description, collection.rows.front()[DBRN::description])
            .set(DBRN::no_vat_line);
    }
}

static void collect(Books& books, StoredEntry& entry, std::optional<StoredEntry> collection)
{
    entry.head.set(DBPN::collection, 0);
    if (entry.head.blank(DBPN::collection_reason) || party_of(entry).empty()) {
        if (collection)
            books.delete_card(*collection);
        return;
    }
    StoredEntry made = collection.value_or(StoredEntry());
    made.head.set(DBPN::type, DBPN::general)
        .set(DBPN::automatic)
        .set(DBPN::previous_year, entry.head[DBPN::previous_year])
        .set(DBPN::collected_entry, entry.number())
        .set(DBPN::date, entry.head[DBPN::date])
        .set(DBPN::reason, entry.head[DBPN::collection_reason])
        .set(DBPN::document, entry.head[DBPN::document])
        .set(DBPN::document_date, entry.head[DBPN::document_date]);
    made.rows = {collection_row(books, entry)};
    collect_deferred_vat(books, entry, made);
    books.write_card(made);
    entry.head.set(DBPN::collection, made.number());
}

// Without rows it keeps its number, and lets go of the invoice's open item and deferred VAT.
static std::optional<StoredEntry> emptied_collection(Books& books, const StoredEntry& entry)
{
    auto collection = books.read_card<StoredEntry>(entry.head[DBPN::collection]);
    if (!collection || collection->head[DBPN::collected_entry] != entry.number())
        return {};
    collection->rows.clear();
    if (books.find(DBFD::by_entry(entry.number())))
        collection->head.set(DBPN::deferred_document, 0);
    books.write_card(*collection);
    return collection;
}

void post_entry(Books& books, const StoredEntry* before, StoredEntry* after)
{
    const bool previous = (after ? after : before)->head[DBPN::previous_year];
    books.work_in(previous ? Books::Year::previous : Books::Year::current);
    if (before)
        check_stored_entry(books, before->head);
    if (after) {
        check_written_entry(books, after->head);
        complete_rows(*after);
        keep_unlinked(before, *after);
        if (!books.posts_for_another_card())
            after->head.set(DBPN::collected_entry, 0);
    }
    check_settled_vat_stays(books, before, after);
    const auto collection = before ? emptied_collection(books, *before) : std::nullopt;
    post_protocol(books, before, after);
    post_balances(books, before, after);
    post_items_of_entry(books, before, after);
    post_deferred_vat_of_entry(books, before, after);
    if (after) {
        collect(books, *after, collection);
        note_last_date(books, after->head);
    } else if (collection) {
        books.delete_card(*collection);
    }
}

}
