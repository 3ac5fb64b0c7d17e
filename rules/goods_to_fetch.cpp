/*
 * Tells from a document's causal and kind whether it adds to what a customer has yet to fetch, and
 * from a row how many pieces that concerns.
 */
#include "rules/goods_to_fetch.h"

#include "rules/document_kind.h"

namespace rules {

bool leaves_goods_here(RecordView<DBDF::Stored> document, const Causal& causal)
{
    return causal.type == MovementType::sale_to_fetch && !document[DBDF::moved_elsewhere];
}

// What comes back in exchange for others is his again.
int sign_to_fetch(RecordView<DBDF::Stored> document, const Causal& causal, std::string_view buyer)
{
    // A document that names an invoice is settled here, whatever its kind; without a buyer, or
    // with another party's, it counts 0.
    if (document[DBDF::fetched_invoice] != 0)
        return buyer.empty() || document.characters(DBDF::party) != buyer ? 0 : causal.is_return() ? 1 : -1;
    if (!leaves_goods_here(document, causal))
        return 0;
    const DocumentKind kind = kind_of(document);
    return is_sales_invoice(kind) ? 1 : kind == DocumentKind::credit_note ? -1 : 0;
}

Dec pieces_to_fetch(RecordView<DBRI::Stored> row)
{
    return row[DBRI::fiscal_quantity] - row[DBRI::given_pieces];
}

}
