#include "rules/issued_documents.h"

#include "rules/document_kind.h"

namespace rules {

bool is_in_the_ledger(RecordView<DBDF::Stored> document, RecordView<SYST::Stored> status)
{
    return document[DBDF::confirmed]
        && is_posted_to_the_ledger(static_cast<DocumentKind>(document[DBDF::kind]))
        && !document[DBDF::not_in_accounts] && status[SYST::posts_to_accounts];
}

}
