/*
 * Finds, totals and rewrites the entry rows by which VAT that waited for payment comes to the
 * ordinary VAT account. One test tells such a row and a second ties it to its document; the sum
 * moved so far and the accounts in use both rest on these. On a write the document's old rows are
 * taken out and at most one new row goes in, on the accounts of the row before it, else on the
 * invoice's waiting account and the fixed ones. Lookups prefer the entry that the caller has in
 * hand to the stored one, so that unsaved changes count.
 */
#include "database/postings/due_vat.h"

#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "records/TBCC.h"

namespace database {

using rules::Dec;

using Fixed = RecordView<TBXF::Stored>;

// They name the document, and bear the accounts that were fixed when they were posted; those of earlier
// versions are known by the accounts alone.
bool moves_due_vat(RecordView<DBRN::Stored> row, Fixed fixed)
{
    const auto goes = [&](const auto& from, const auto& to) {
        return row[DBRN::debit_account] == fixed[from] && row[DBRN::credit_account] == fixed[to];
    };
    return row[DBRN::no_vat_line]
        && (row[DBRN::deferred_document] != 0 || goes(TBXF::deferred_vat, TBXF::sales_vat)
            || goes(TBXF::purchases_vat, TBXF::deferred_vat));
}

// Entries of earlier versions name their only document in the head.
static bool makes_due(RecordView<DBRN::Stored> row, EntryHead head, std::int32_t document, Fixed fixed)
{
    // The row's own number wins; the head's document counts only for a row that names none.
    const std::int32_t named = row[DBRN::deferred_document];
    return moves_due_vat(row, fixed) && (named != 0 ? named : head[DBPN::deferred_document]) == document;
}

Dec moved_by(const StoredEntry& entry, std::int32_t document, Fixed fixed)
{
    Dec moved;
    for (const auto& row : entry.rows)
        if (makes_due(row, entry.head, document, fixed))
            moved = moved + row[DBRN::debit];
    return moved;
}

std::optional<VatAccounts> accounts_so_far(const StoredEntry* entry, std::int32_t document, Fixed fixed)
{
    if (entry)
        for (const auto& row : entry->rows)
            if (makes_due(row, entry->head, document, fixed))
                return VatAccounts {row[DBRN::debit_account], row[DBRN::credit_account]};
    return {};
}

std::optional<StoredEntry> entry_with(Books& books, std::int32_t number, const StoredEntry* in_hand)
{
    if (number == 0)
        return {};
    return in_hand && in_hand->number() == number ? std::optional(*in_hand)
                                                  : books.read_card<StoredEntry>(number);
}

KnownEntries::KnownEntries(Books& books, const StoredEntry* in_hand)
    : books(books)
    , in_hand(in_hand)
{
}

const StoredEntry* KnownEntries::find(std::int32_t number)
{
    if (number == 0)
        return nullptr;
    if (in_hand && in_hand->number() == number)
        return in_hand;
    const auto [known, is_new] = read.try_emplace(number);
    // A failed read is kept as well, so an entry that doesn't exist is looked up only once.
    if (is_new)
        known->second = books.read_card<StoredEntry>(number);
    return known->second ? &*known->second : nullptr;
}

bool carries_bills(Books& books, RecordView<DBRP::Stored> row, KnownEntries& entries)
{
    const auto fixed = books.fixed_codes();
    if (is_transfer_of_bills(row[DBRP::reason], fixed))
        return true;
    // The entry is read only for a row that lowers its item; other rows can carry bills by their
    // reason alone.
    const StoredEntry* entry = row[DBRP::lowers] ? entries.find(row[DBRP::entry]) : nullptr;
    return entry && std::ranges::any_of(entry->rows, [&](const auto& posted) {
        return is_account_of_bills(posted[DBRN::debit_account], fixed);
    });
}

// Where an invoice has put its VAT when it was posted. The fixed codes may name another account by now.
static std::string account_of_waiting(
    Books& books, RecordView<DBFD::Stored> document, bool bought, Fixed fixed, const StoredEntry* in_hand)
{
    // The invoice's own VAT row has other_rows on one side, the debit of a sale or the credit of a
    // purchase, and the waiting account on the other. Rows that name a document are passed over.
    if (const auto invoice = entry_with(books, document[DBFD::entry], in_hand))
        for (const auto& row : invoice->rows)
            if (row[DBRN::no_vat_line] && row[DBRN::deferred_document] == 0
                && row[bought ? DBRN::credit_account : DBRN::debit_account] == other_rows)
                return row[bought ? DBRN::debit_account : DBRN::credit_account];
    return fixed[TBXF::deferred_vat];
}

static std::optional<VatAccounts> accounts_of_document(
    Books& books, RecordView<DBFD::Stored> document, Fixed fixed, const StoredEntry* in_hand)
{
    const bool bought = document[DBFD::register_kind] == lrvt::purchases;
    const std::string waiting = account_of_waiting(books, document, bought, fixed, in_hand);
    const std::string ordinary = fixed[bought ? TBXF::purchases_vat : TBXF::sales_vat];
    // Nothing has to move where no account waits, or where it is the ordinary one itself. Asked
    // before the refusal, so that a missing ordinary account matters only when VAT has to go
    // there.
    if (waiting.empty() || waiting == ordinary)
        return {};
    if (ordinary.empty())
        books.refuse(refusal::fixed_accounts_missing);
    return bought ? VatAccounts {ordinary, waiting} : VatAccounts {waiting, ordinary};
}

void move_due_vat(Books& books, const StoredEntry* before, StoredEntry& entry,
    RecordView<DBFD::Stored> document, const Dec& moved, Fixed fixed, const StoredEntry* in_hand)
{
    const std::int32_t number = document[DBFD::number];
    // Taken out even when nothing is moved any more, or the old amount would stay. So before must
    // be another object than entry: its rows still have to tell the accounts below.
    std::erase_if(entry.rows, [&](const auto& row) { return makes_due(row, entry.head, number, fixed); });
    if (moved.sign() == 0)
        return;
    auto accounts = accounts_so_far(before, number, fixed);
    if (!accounts)
        accounts = accounts_of_document(books, document, fixed, in_hand);
    if (!accounts)
        return;
    const auto reason = books.find(TBCC::by_code(entry.head[DBPN::reason]));
    // Both sides bear the same amount, and a negative one stays negative instead of changing
    // sides. By its document and the no_vat_line mark the next write finds the row again.
    entry.rows.emplace_back()
        .set(DBRN::debit_account, accounts->debit)
        .set(DBRN::credit_account, accounts->credit)
        .set(DBRN::debit, moved)
        .set(DBRN::credit, moved)
        .set(DBRN::description, reason ? (*reason)[TBCC::row_text] : "")
        .set(DBRN::deferred_document, number)
        .set(DBRN::no_vat_line);
}

}
