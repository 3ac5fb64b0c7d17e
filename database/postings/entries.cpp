// A journal entry: what keeps it from being written, and the collection that it may make by itself.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "records/SYST.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBRV.h"
#include "records/TBXF.h"

namespace database {

static void check_period_is_open(Books& books, EntryHead head)
{
    // The last printed day is closed itself, not just those before it.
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
    if (head[DBPN::type] != DBPN::general && vat_date_of(head) <= books.status()[SYST::settled_to])
        books.refuse(refusal::register_printed);
    // A collection made by itself can't be changed alone while its invoice exists. A write that
    // the program makes for another card passes.
    if (!books.posts_for_another_card() && books.read<DBPN::Stored>(head[DBPN::collected_entry]))
        books.refuse(refusal::automatic_entry);
}

static void check_written_entry(Books& books, EntryHead head)
{
    // Asked first, because a date of 0 would otherwise be refused as a day that is already
    // printed.
    if (head[DBPN::date] == 0)
        books.refuse(refusal::date_missing);
    check_period_is_open(books, head);
    if (head[DBPN::type] != DBPN::general && vat_date_of(head) <= books.status()[SYST::settled_to])
        books.refuse(refusal::vat_settled);  // no settlement would ever count it
}

// Rows bear a date and year of their own, copied from the head. Call it once the last row is in
// and before the balances are posted.
void complete_rows(StoredEntry& entry)
{
    const bool previous = entry.head[DBPN::previous_year];
    for (auto& row : entry.rows)
        row.set(DBRN::date, entry.head[DBPN::date])
            .set(DBRN::previous_year, previous)
            .set(DBRN::year, previous ? DBRN::in_previous_year : DBRN::in_current_year);
}

// These marks say what has become of the entry. Its copy is an entry like any other.
static void keep_marks(const StoredEntry* before, StoredEntry& after)
{
    // Whatever the caller has brought in these marks is overwritten: a changed entry keeps the
    // stored ones, and a new one starts without them.
    for (const auto& mark :
        {DBPN::items_unlinked, DBPN::deferred_vat_unlinked, DBPN::made_assets, DBPN::moved_assets})
        after.head.set(mark, before && before->head[mark]);
}

// Whoever hasn't stated them means the table's.
static void complete_vat_terms(Books& books, StoredEntry& entry)
{
    for (auto& row : entry.rows) {
        // Rows without a code, and those that keep their terms already, are left alone. One whose
        // code isn't in the table isn't marked, so it still counts as not stated.
        const auto code = row.blank(DBRN::vat_code) || row[DBRN::keeps_vat_terms]
            ? std::nullopt
            : books.find(TBAI::by_code(row[DBRN::vat_code]));
        if (code)
            row.set(DBRN::keeps_vat_terms)
                .set(DBRN::vat_rate, (*code)[TBAI::rate])
                .set(DBRN::undeductible, (*code)[TBAI::undeductible])
                .set(DBRN::reverse_charge, (*code)[TBAI::reverse_charge])
                .set(DBRN::out_of_scope, (*code)[TBAI::AIel] == lrei::out_of_scope)
                .set(DBRN::vat_operation, (*code)[TBAI::AIel]);
    }
}

static void keep_reason_kind(Books& books, const StoredEntry* before, StoredEntry& after)
{
    // While the reason is the same its kind stays, though the fixed codes may have changed since.
    // Another reason has the kind worked out anew.
    if (before && before->head[DBPN::keeps_reason_kind]
        && before->head[DBPN::reason] == after.head[DBPN::reason])
        after.head.set(DBPN::reason_kind, before->head[DBPN::reason_kind]);
    else
        keep_reason_kind(after.head, books.fixed_codes());
}

static void note_last_date(Books& books, EntryHead head)
{
    auto status = books.status();
    // The two fiscal years have a field each. It takes the date of the entry posted last, even
    // when that is earlier than the date it had.
    status.set(
        head[DBPN::previous_year] ? SYST::previous_year_entry_date : SYST::entry_date, head[DBPN::date]);
    if (status.id != 0)
        books.write(status);
}

// ---- What is paid at once: a general entry that is made, changed and deleted with the invoice

// The money stays where it was received, though the fixed codes name another account by now.
static std::string account_of_money(Books& books, const StoredEntry* before, const StoredEntry& entry,
    const std::optional<StoredEntry>& collection)
{
    const bool sale = entry.head[DBPN::sale];
    // There is a collection only where there was an entry before, so before may be read here. The
    // first row is the one with the money, because collect puts it in front.
    const bool stays = collection && !collection->rows.empty() && before->head[DBPN::sale] == sale
        && before->head[DBPN::collection_reason] == entry.head[DBPN::collection_reason];
    return stays ? collection->rows.front()[sale ? DBRN::debit_account : DBRN::credit_account]
                 : books.fixed_codes()[TBXF::receipts_account];
}

static Record<DBRN::Stored> collection_row(Books& books, const StoredEntry& entry, const std::string& account)
{
    const auto reason = books.find(TBCC::by_code(entry.head[DBPN::collection_reason]));
    if (account.empty() || !reason)
        books.refuse(reason ? refusal::fixed_accounts_missing : refusal::not_in_table);
    const bool sale = entry.head[DBPN::sale];
    // What is withheld isn't paid out: of 1,220 owed with 200 withheld, 1,020 changes hands.
    const rules::Dec paid = owed_by(entry) - withheld_of(books, entry);
    Record<DBRN::Stored> row;
    row.set(sale ? DBRN::debit_account : DBRN::credit_account, account)
        .set(sale ? DBRN::credit_account : DBRN::debit_account, party_of(entry))
        .set(DBRN::debit, paid)
        .set(DBRN::credit, paid)
        .set(DBRN::description, (*reason)[TBCC::row_text]);
    // The invoice's item must be posted by now, or the collection of a new invoice would name none
    // and leave the item open.
    if (books.find(DBPA::by_entry(entry.number())))
        row.set(DBRN::open_item, item_reference(document_date_of(entry.head), entry.head[DBPN::document]));
    return row;
}

static void collect(
    Books& books, const StoredEntry* before, StoredEntry& entry, const std::optional<StoredEntry>& collection)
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
    std::erase_if(
        made.rows, [](const auto& row) { return !row[DBRN::no_vat_line]; });  // the VAT it has freed
    // The account is asked of the old collection, not of made, whose rows have just been thinned
    // out.
    made.rows.insert(
        made.rows.begin(), collection_row(books, entry, account_of_money(books, before, entry, collection)));
    if (const auto document = books.find(DBFD::by_entry(entry.number())))
        made.head.set(DBPN::deferred_document, document->id).set(DBPN::vat, entry.head[DBPN::vat]);
    // A new collection has its number only once it is written, so the invoice's head is set after
    // this.
    books.write_card(made);
    entry.head.set(DBPN::collection, made.number());
}

// Stored without rows it keeps its number, and lets go of the invoice's open item and deferred VAT. Answers
// it with the rows that it had.
static std::optional<StoredEntry> emptied_collection(Books& books, const StoredEntry& entry)
{
    auto collection = books.read_card<StoredEntry>(entry.head[DBPN::collection]);
    if (!collection || collection->head[DBPN::collected_entry] != entry.number())
        return {};
    // The rows return only after the write: the stored card is empty, while the answer can still
    // tell which account took the money.
    auto rows = std::exchange(collection->rows, {});
    collection->head.set(DBPN::deferred_document, 0);
    books.write_card(*collection);
    collection->rows = std::move(rows);
    return collection;
}

// ---- Another fiscal year

static bool changes_year_alone(const StoredEntry& before, const StoredEntry& after)
{
    // Both year fields are set back on a copy of the new head. If all else is equal only the year
    // has changed; any other difference sends the entry through the whole of post_entry.
    Record<DBPN::Stored> head = after.head;
    head.set(DBPN::previous_year, before.head[DBPN::previous_year]).set(DBPN::year, before.head[DBPN::year]);
    return after.head[DBPN::previous_year] != before.head[DBPN::previous_year] && head == before.head
        && after.rows == before.rows;
}

// Its balances go along. All else goes by its date, and so do the books that are printed already.
static void change_year(Books& books, const StoredEntry& before, StoredEntry& after)
{
    complete_rows(after);
    post_balances(books, &before, &after);
    note_last_date(books, after.head);
    auto collection = books.read_card<StoredEntry>(after.head[DBPN::collection]);
    if (!collection || collection->head[DBPN::collected_entry] != after.number())
        return;
    collection->head.set(DBPN::previous_year, after.head[DBPN::previous_year])
        .set(DBPN::year, after.head[DBPN::year]);
    books.write_card(*collection);
}

// Without before the entry is new, without after it is deleted; one of them must be there. The
// checks come first, then the postings in an order where each step finds what the one before has
// made.
void post_entry(Books& books, const StoredEntry* before, StoredEntry* after)
{
    const bool previous = (after ? after : before)->head[DBPN::previous_year];
    books.work_in(previous ? Books::Year::previous : Books::Year::current);
    if (before && after && changes_year_alone(*before, *after))
        return change_year(books, *before, *after);
    if (before)
        check_stored_entry(books, before->head);
    if (after) {
        if (after->head[DBPN::vat_date] <= books.status()[SYST::settled_to])
            after->head.set(DBPN::vat_date, 0);  // too late for that month
        take_vat_along(after->head);
        check_written_entry(books, after->head);
        keep_marks(before, *after);
        if (!books.posts_for_another_card())
            after->head.set(DBPN::collected_entry, 0);
        if (!before)
            complete_vat_terms(books, *after);
        keep_reason_kind(books, before, *after);
    }
    // Notes how the fees stand while nothing is posted yet. Made any later it would take the new
    // state for the old, and follow() at the end would find no change.
    const PaidFees paid_fees(books, before, after);
    // Emptied before the items and the VAT are posted, so that the old collection no longer pays
    // an invoice that is about to change.
    const auto collection = before ? emptied_collection(books, *before) : std::nullopt;
    post_protocol(books, before, after);
    post_items_of_entry(books, before, after);
    post_fees_of_entry(books, before, after);
    post_due_vat(books, before, after);
    // Rows added by post_due_vat have no date or year until this has run, and the balances are
    // posted next.
    if (after)
        complete_rows(*after);
    post_balances(books, before, after);
    post_deferred_vat_of_invoice(books, before, after);
    post_assets_of_entry(books, before, after);
    if (after) {
        // The invoice has its item and deferred VAT by now, which the collection names. The
        // payments are followed after it, when its money counts too.
        collect(books, before, *after, collection);
        follow_payments_of(books, *after);
        note_last_date(books, after->head);
    } else if (collection) {
        books.delete_card(*collection);
    }
    paid_fees.follow();
}

}
