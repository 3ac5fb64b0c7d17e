// What the ledger's cards post.
#pragma once

#include "database/entry_facts.h"
#include "database/postings/books.h"
#include "records/DBCF.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/DBSK.h"

namespace database {

using OpenItem = WholeCard<DBPA::Stored, DBRP::Stored>;
using DeferredVat = WholeCard<DBFD::Stored, DBRD::Stored>;

void post_entry(Books& books, const StoredEntry* before, StoredEntry* after);
void post_open_item(Books& books, const OpenItem* before, OpenItem* after);
void post_deferred_vat(Books& books, const DeferredVat* before, DeferredVat* after);
void post_party(Books& books, const Record<DBCF::Stored>* before, Record<DBCF::Stored>* after);

// ---- The steps of an entry's posting

void post_protocol(Books& books, const StoredEntry* before, StoredEntry* after);
void post_balances(Books& books, const StoredEntry* before, const StoredEntry* after);
void post_items_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after);
void post_deferred_vat_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after);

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
