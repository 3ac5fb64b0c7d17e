/*
 * Decides whether a movement concerns the chosen warehouse and deposit, and puts into words its
 * route and its document. These helpers keep no state; where the kind of sale matters, the sales
 * document is looked up at each call.
 */
#include "norvo/warehouse/prints/movement_filter.h"

#include "database/records.h"
#include "records/DBDF.h"

namespace norvo {

using namespace DBMV;

bool Places::touches(RecordView<Stored> movement) const
{
    // Warehouse and deposit must fit on the same side: a transfer from 01/02 to 02/01 doesn't
    // touch deposit 01 of warehouse 01, though both codes occur in it.
    const auto is_there = [&](const std::string& store, const std::string& shelf) {
        return (warehouse.empty() || warehouse == store) && (deposit.empty() || deposit == shelf);
    };
    return is_there(movement[from_warehouse], movement[from_deposit])
        || is_there(movement[to_warehouse], movement[to_deposit]);
}

std::string Places::in_words() const
{
    return (warehouse.empty() ? "Tutti i magazzini e " : "Solo il magazzino " + warehouse + " e ")
        + (deposit.empty() ? "tutti i depositi" : "solo il deposito " + deposit);
}

Sides sides_of(RecordView<Stored> movement, const rules::Dec& quantity)
{
    // A quantity of 5 gives {5, 0} for a load, {0, 5} for an unload and {5, 5} for a transfer.
    return {movement[kind] == unload ? 0 : quantity, movement[kind] == load ? 0 : quantity};
}

std::string route_of(RecordView<Stored> movement)
{
    const std::string from = movement[from_warehouse] + "/" + movement[from_deposit];
    const std::string to = movement[to_warehouse] + "/" + movement[to_deposit];
    if (movement[kind] == load)
        return to;
    return movement[kind] == unload ? from : from + " > " + to;
}

rules::DocumentKind kind_of_sale(RecordView<Stored> movement)
{
    if (movement.blank(sales_document))
        return rules::DocumentKind::none;
    return rules::kind_of(find_record(DBDF::by_internal_number(movement[sales_document])));
}

std::string sale_in_brief(RecordView<Stored> movement, const std::string& invoice)
{
    const rules::DocumentKind sale = kind_of_sale(movement);
    if (sale == rules::DocumentKind::credit_note)
        return "N.C. ";
    return sale == rules::DocumentKind::fiscal_receipt ? "Ric. " : invoice;
}

std::string document_of(RecordView<Stored> movement)
{
    // The delivery note goes before the invoice when a movement has both.
    if (!movement.blank(note_number))
        return "DdT " + movement[note_number];
    if (!movement.blank(invoice_number))
        return sale_in_brief(movement, "Fatt. ") + movement[invoice_number];
    return movement[automatic] ? "Bozza" : "";
}

}
