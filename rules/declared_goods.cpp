#include "rules/declared_goods.h"

#include "records/DBDI.h"
#include "rules/document_kind.h"

namespace rules {

bool is_sold_within_union(RecordView<DBDF::Stored> document)
{
    const bool is_paid_before = document.blank(DBDF::total);  // with its VAT
    const bool is_taxed_here
        = document.blank(DBDF::vat_number) && (is_paid_before || !document.blank(DBDF::vat));
    return document[DBDF::intra_eu] && !is_taxed_here;
}

int sign_of_declared_goods(RecordView<DBDF::Stored> document, const Causal& causal)
{
    if (!document[DBDF::confirmed] || !is_sold_within_union(document))
        return 0;
    const DocumentKind kind = kind_of(document);
    // The invoice of delivery notes repeats goods that those have declared.
    if (kind == DocumentKind::invoice)
        return !document[DBDF::moved_elsewhere] || document[DBDF::from_receipt];
    // What a customer only tries isn't sold, and what he fetches of an invoice was declared with it.
    if (kind != DocumentKind::delivery_note || causal.is_transfer() || document[DBDF::fetched_invoice] != 0)
        return 0;
    // What he brings back changes the sale where it comes off his invoice.
    return !causal.is_return() ? 1 : document[DBDF::to_invoice] ? -1 : 0;
}

int section_of_declared_goods(RecordView<DBMV::Stored> movement, const Causal& causal)
{
    if (!movement[DBMV::intra_eu])
        return 0;
    if (movement[DBMV::kind] == DBMV::load)
        return causal.is_return() ? 0 : DBDI::purchases;
    // What goes back to a supplier leaves the country like a sale. A document declares its own goods.
    const bool goes_back = movement[DBMV::kind] == DBMV::unload && !movement[DBMV::automatic]
        && causal.type == MovementType::supplier_return;
    return goes_back ? DBDI::sales : 0;
}

}
