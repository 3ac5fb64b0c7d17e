/*
 * Reads the delivered quantities of an order's rows from a card, and brings the stored rows up to
 * such a list by changing what is carried over. The place in the list is the row's number less
 * one, so the rows must keep their order in between. For customer orders, what documents still owe
 * can be taken off the carried quantity in the card itself, where nothing is stored yet.
 */
#include "norvo/exchange/cards/delivered_orders.h"

#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/session/session.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "rules/evasion.h"

namespace norvo {

template <class Orders> static Deliveries deliveries_in(Card& order)
{
    Deliveries deliveries;
    for (int row = 1; row <= order.rows(); ++row)
        deliveries.push_back(RecordView<typename Orders::Row>(order.row(row))[Orders::evaded]);
    return deliveries;
}

Deliveries deliveries_of(Code archive, Card& order)
{
    return archive == DBOR::code ? deliveries_in<rules::CustomerOrders>(order)
        : archive == DBAQ::code  ? deliveries_in<rules::PurchaseOrders>(order)
                                 : Deliveries();
}

// In the unit of the row, below 0 for what has come back. Movements that still name it count by themselves.
template <class Orders>
static rules::Dec not_told(RecordView<typename Orders::Row> row, const rules::RowQuantity& delivered)
{
    // 10 delivered against 6 in the row leaves 4. With 12 in the row the difference is -2, of the
    // other sign, and counts as nothing. For goods that came back, -5 against -2 leaves -3.
    const rules::Dec missing = delivered.typed() - row[Orders::evaded].typed();
    return missing.sign() == delivered.sign() ? missing : rules::Dec();
}

template <class Orders> static Result keep(std::int32_t order, const Deliveries& deliveries)
{
    // Where movements or documents are exchanged as well, or the order may not be modified, the
    // rows aren't touched, and the answer is merely 1 if something is missing.
    const bool stays_open = is_exchanged(DBMV::code) || is_exchanged(DBDF::code)
        || get_permission(Orders::Head::code, right::modify) == 0;
    bool is_open_again = false;
    for (std::size_t i = 0; i < deliveries.size(); ++i) {
        auto row = find_record(Orders::rows_by_head(order, static_cast<int>(i) + 1));
        if (!row)
            return row.result;
        const rules::Dec missing = not_told<Orders>(row, deliveries[i]);
        if (missing.sign() == 0)
            continue;
        is_open_again = true;
        if (stays_open)
            continue;
        row.set(Orders::carried_over, rules::RowQuantity(row[Orders::carried_over].typed() + missing));
        if (const Result stored = store_record(row); !stored.ok())
            return stored;
    }
    if (!is_open_again || stays_open)
        return is_open_again;
    // The function passed here alters nothing, but the order goes through change_card() once its
    // rows are stored. The answer is then 0, or the failure below 0.
    const Result counted = change_card<typename Orders::Head>(order, [](auto&) { return 0; });
    return std::min(counted.code, 0);
}

Result keep_deliveries(Code archive, std::int32_t order, const Deliveries& deliveries)
{
    return archive == DBOR::code ? keep<rules::CustomerOrders>(order, deliveries)
        : archive == DBAQ::code  ? keep<rules::PurchaseOrders>(order, deliveries)
                                 : Result(0);
}

Result leave_to_its_invoices(Card& order, DocumentsOwing& owing)
{
    const RecordView<DBOR::Stored> ordered(order.bytes());
    const std::int32_t number = ordered[DBOR::internal_number];
    const database::AnswerWatch answers;  // what can't be read is owed, too
    StoredHeads documents;
    if (const Result read = owing.find({number}, ordered[DBOR::party], documents); !read.ok())
        return read;
    for (const auto& document : documents) {
        if (!is_sales_invoice(kind_of(document)))
            continue;
        for (const auto& owed : scan(DBRI::by_head(document[DBDF::internal_number]))) {
            // Rows count from 1, so 0 or a place behind the last one would lead outside the order.
            const int place = owed[DBRI::order_row];
            if (owed[DBRI::order] != number || place < 1 || place > order.rows())
                continue;
            RecordRef<DBRO::Stored> row(order.row(place));
            // Taken off in pieces and turned back into the unit of the row: with 12 pieces to a
            // box, 2 boxes less 12 pieces leave 1. Further lines for the same row go on from
            // there.
            const rules::RowUnit unit = rules::unit_of<rules::CustomerOrders>(row);
            if (row[DBRO::article] == owed[DBRI::article])
                row.set(DBRO::carried_over,
                    unit.holding(unit.pieces_in(row[DBRO::carried_over]) - rules::pieces_of(owed)));
        }
    }
    return answers.result();
}

}
