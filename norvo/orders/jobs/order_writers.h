// Documents and movements made of customers' orders, without a card. Their rows name the orders' rows, so
// writing them is what evades the orders.
#pragma once

#include "norvo/sales/from_order.h"
#include "norvo/trade/lots_by_expiry.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <span>

namespace norvo {

using UnloadMovement = WholeCard<DBMV::Stored, DBRM::Stored>;

struct EvasionDates {
    DayNumber date = 0;
    DayNumber departure_date = 0;
    std::int32_t departure_time = 0;
};

// So much of a row of an order.
struct RowToEvade {
    OrderHead order;
    RecordView<DBRO::Stored> row;
    rules::RowQuantity quantity;
};

// A draft without rows, of the type that the order is evaded with; its number is a proposal.
Document move_dbor_to_dbdf(OrderHead order, const EvasionDates& dates);
// The same for several orders that leave together, with the expenses of all.
Document document_for(std::span<const OrderHead> orders, const EvasionDates& dates);
// With the rows, as it is written once it is totalled.
Document document_of(std::span<const RowToEvade> rows, const EvasionDates& dates);
// Adds the rows that name the order, and answers how many they are.
int crea_riga_riford(OrderHead order, Document& document);

// They work out what follows from head and rows, and write the card whole or not at all. 0, or why not.
Result genera_dbdf_from_rowlist(Document& document);
Result genera_dbmv_from_rowlist(UnloadMovement& movement);  // writes the movement that unloads the rows

// Whether its document is a credit note, which takes only what comes back.
bool gives_back(OrderHead order);
// Refuses an order without a document type where it needs one, and one whose causal moves no goods out.
Result check_evasion(OrderHead order);
// One document or movement, as the first row's order asks: with its head, and the expenses of all the orders.
// Its goods leave with the lots that expire first. Refused when a row no longer is as given.
Result Genera_doc(
    std::span<const RowToEvade> rows, const EvasionDates& dates, AssignedLots* assigned = nullptr);

}
