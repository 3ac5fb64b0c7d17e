// The order is the promise, the movement the fact: what is evaded of an order, and what articles have
// committed and on order, follows from the rows of both. What a card says of these itself is ignored.
#pragma once

#include "database/postings/movements.h"
#include "rules/evasion.h"

#include <map>
#include <string>
#include <utility>

namespace database {

using CustomerOrder = WholeCard<DBOR::Stored, DBRO::Stored>;
using PurchaseOrder = WholeCard<DBAQ::Stored, DBRA::Stored>;

// When a change moves rows, those of movements and documents that name them follow. Deleting an order leaves
// its movements alone.
void post_customer_order(Books& books, const CustomerOrder* before, CustomerOrder* after);
void post_purchase_order(Books& books, const PurchaseOrder* before, PurchaseOrder* after);

// By article, to what its card has as committed or on order.
void add_to_articles(Books& books, const TypedField<DBMG::Stored, rules::Dec>& figure,
    const std::map<std::string, rules::Dec>& changes);

// Pieces by a customer order's row and its article, that an invoice owes in place of the order though nothing
// has moved yet: more of them, or fewer below 0.
using InvoicedRows = std::map<std::pair<std::int32_t, std::string>, rules::Dec>;
void post_invoiced_rows(Books& books, std::int32_t order, const InvoicedRows& rows);

// For all orders that the movement named or names.
void post_evasion(Books& books, const StockMovement* before, const StockMovement* after);

}
