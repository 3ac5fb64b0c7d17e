/*
 * Frees delivery notes when the sales invoice that charged their work is deleted, stops being an
 * invoice or passes to another party: their link to it is cleared and they are marked to be
 * invoiced again.
 */
#include "database/postings/notes_of_work.h"

#include "rules/document_kind.h"

namespace database {

void post_notes_of_work(Books& books, const SalesDocument* before, SalesDocument* after)
{
    const auto is_invoice
        = [](const SalesDocument* one) { return one && is_sales_invoice(rules::kind_of(one->head)); };
    if (!is_invoice(before) || (is_invoice(after) && after->head[DBDF::party] == before->head[DBDF::party]))
        return;
    for (const std::int32_t number : notes_naming(books, before->head, DBDF::work_invoice))
        if (auto note = books.read_card<SalesDocument>(number)) {
            note->head.set(DBDF::work_invoice, 0).set(DBDF::to_invoice, true);
            books.write_card(*note);
        }
}

}
