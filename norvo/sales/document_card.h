// The card in which delivery notes, invoices and credit notes are written and confirmed.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"
#include "norvo/sales/from_order.h"

namespace norvo {

std::unique_ptr<CardLogic> new_document_card();
void documents_list(ListLogic& list);
void customer_invoices_lookup(ListLogic& list);  // of the customer of the open card
void order_advances_lookup(ListLogic& list);     // the same for an order
void customer_items_lookup(ListLogic& list);
void document_parties_lookup(ListLogic& list);
void document_causals_lookup(ListLogic& list);
void document_reasons_lookup(ListLogic& list);

// What its button does with the document as the card holds it: answers the number of the transmission, or 0.
using ElectronicInvoice = std::int32_t (*)(const Document& document);
void install_electronic_invoice(ElectronicInvoice write);

// For the windows of the orders: rows of the order go into the document that is being written, or into a new
// one. The card tells what it refuses; false: nothing was taken.
bool list_2_df(OrderHead order, std::span<RowToDeliver> wanted = {});

// For the files of warehouses that ship for the firm: the document that somebody is writing.
std::optional<std::string> customer_being_served();  // none while nobody writes one
// The pieces of an order's row that it can still take.
rules::Dec open_beside_document(RecordView<DBRO::Stored> row);
// Its first order gives it the head.
Result ship_into_document(OrderHead order, std::span<ShippedRow> shipped);
void set_parcels_of_document(int parcels);

}
