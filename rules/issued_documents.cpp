/*
 * Answers from stored fields alone whether a document stands in the ledger, and whether a bill
 * names it.
 */
#include "rules/issued_documents.h"

#include "rules/document_kind.h"

#include <algorithm>

namespace rules {

bool is_in_the_ledger(RecordView<DBDF::Stored> document, RecordView<SYST::Stored> status)
{
    return document[DBDF::confirmed] && is_posted_to_the_ledger(kind_of(document))
        && !document[DBDF::not_in_accounts] && status[SYST::posts_to_accounts];
}

bool collects(RecordView<DBEF::Document::Stored> place, RecordView<DBDF::Stored> document)
{
    using namespace DBEF::Document;
    return place[date] == document[DBDF::date]
        && place[reference] == fill_numdoc_from_fields(document[DBDF::number], document[DBDF::suffix]);
}

bool collects(RecordView<DBEF::Stored> bill, RecordView<DBDF::Stored> document)
{
    // A place is matched by day and reference only, so the party has to be compared on the bill;
    // otherwise another party's document of the same day and number would match.
    return bill[DBEF::party] == document[DBDF::party]
        && std::ranges::any_of(
            DBEF::document, [&](const auto& place) { return collects(bill[place], document); });
}

bool is_untouched(RecordView<DBEF::Stored> bill)
{
    return bill[DBEF::state] == 0;
}

}
