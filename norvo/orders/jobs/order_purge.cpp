/*
 * Deletes an order that has been printed and clears the references to it in movements and sales
 * documents, which themselves stay. purge_order holds the card, compares it with what was printed,
 * collects the documents, deletes the order and unlinks, all in one transaction that is committed
 * only if each step succeeded.
 */
#include "norvo/orders/jobs/order_purge.h"

#include "common/order-jobs.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/held_card.h"
#include "norvo/orders/order.h"
#include "norvo/sales/from_order.h"
#include "records/DBMV.h"
#include "records/DBRI.h"
#include "records/DBRM.h"

#include <set>

namespace norvo {

// What the order has given it stays.
static Result unlink_document(std::int32_t document, std::int32_t order)
{
    auto head = find_record(DBDF::by_internal_number(document));
    // A draft delivery stops the whole purge, also where other documents have already been
    // unlinked: nothing is committed then.
    if (head && !head[DBDF::confirmed])
        return refusal::delivery_is_draft;
    if (head && head[DBDF::typed_terms] & by_orders::all) {
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] & ~by_orders::all);
        if (const Result stored = store_record(head); !stored.ok())
            return stored;
    }
    auto rows = scan(DBRI::by_head(document));
    for (auto& row : rows) {
        // A document may hold rows of several orders; the others keep their references.
        if (row[DBRI::order] != order)
            continue;
        row.set(DBRI::order, 0).set(DBRI::order_row, 0);
        if (const Result stored = store_record(row); !stored.ok())
            return stored;
    }
    return rows.result();
}

static Result unlink_ordine(rules::OrderReference order, const StoredHeads& invoices)
{
    // A set, because an invoice and several movements may lead to the same document, which is then
    // unlinked once.
    std::set<std::int32_t> documents;
    for (const auto& invoice : invoices)
        documents.insert(invoice[DBDF::internal_number]);
    auto rows = scan(DBRM::by_order(order.to_store()));
    for (auto& row : rows) {
        documents.insert(find_record(DBMV::by_number(row[DBRM::head]))[DBMV::sales_document]);
        row.set(DBRM::order, 0).set(DBRM::order_row, 0);
        if (const Result stored = store_record(row); !stored.ok())
            return stored;
    }
    // 0 comes from movements that have no sales document.
    documents.erase(0);
    for (const std::int32_t document : documents) {
        if (const Result unlinked = unlink_document(document, order.to_store()); !unlinked.ok())
            return unlinked;
    }
    return rows.result();
}

template <class Side> Result purge_order(const PrintedOrder& printed, DocumentsOwing& owing)
{
    const std::int32_t internal_number = printed.internal_number;
    RecordLock lock;
    if (const Result held = hold_card(Side::Head::code, internal_number, lock); !held.ok())
        return held;
    Transaction transaction;
    OrderOf<Side> order;
    Result result = read_card(internal_number, order);
    // Compared only once the card is held, so the order can't change between this check and its
    // deletion.
    if (result.ok() && Fingerprint(order) != printed.content)
        result = refusal::order_changed_meanwhile;
    const rules::OrderReference reference {internal_number, Side::purchases};
    StoredHeads invoices;
    // The documents are looked for while the order still exists, and unlinked after it is gone.
    if (result.ok())
        result = owing.find(reference, order.head[Side::party], invoices);
    if (result.ok())
        result = ZRTKillArchFromRecID(Side::Head::code, internal_number);
    if (result.ok())
        result = unlink_ordine(reference, invoices);
    return result.ok() ? transaction.commit() : result;
}

template Result purge_order<Selling>(const PrintedOrder&, DocumentsOwing&);
template Result purge_order<Buying>(const PrintedOrder&, DocumentsOwing&);

}
