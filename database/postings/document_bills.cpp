// A document that the ledger doesn't have asks for its money by its bills alone. When it is deleted they go,
// too: typed anew, it would be collected twice.
#include "database/postings/documents.h"
#include "rules/document_kind.h"
#include "rules/issued_documents.h"

namespace database {

// Those in use come first.
static void take_out(Record<DBEF::Stored>& bill, RecordView<DBDF::Stored> document)
{
    auto free = DBEF::document.begin();
    for (const auto& place : DBEF::document) {
        const Record<DBEF::Document::Stored> collected(bill[place].bytes());
        bill[place].clear();
        if (!rules::collects(collected, document))
            bill[*free++].assign(collected);
    }
}

void post_bills_of_document(Books& books, const SalesDocument* before, SalesDocument* after)
{
    if (after || !before->head[DBDF::confirmed] || !makes_bills(rules::kind_of(before->head))
        || rules::is_in_the_ledger(before->head, books.status()))
        return;
    for (auto& bill : books.all(DBEF::by_party(before->head[DBDF::party]))) {
        if (!rules::is_untouched(bill) || !rules::collects(bill, before->head))
            continue;
        take_out(bill, before->head);
        const auto first = bill[DBEF::document.front()];
        if (first.blank(DBEF::Document::reference) && first.blank(DBEF::Document::instalment))
            books.delete_card(bill);
        else
            books.write_card(bill);
    }
}

}
