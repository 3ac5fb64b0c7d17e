/*
 * Compares typed goods with those of a recorded movement and words a question when both are the
 * same and an order was closed by it. Goods are compared as sums of pieces by article, so the
 * order of rows and their splitting don't matter; lots are checked apart.
 */
#include "norvo/trade/same_delivery.h"

#include "records/DBAQ.h"
#include "records/DBMG.h"
#include "records/DBOR.h"
#include "records/DBRM.h"

namespace norvo {

static void leave_out_services(PiecesByArticle& pieces)
{
    std::erase_if(pieces, [](const auto& goods) {
        // An article that isn't on file reads as a blank record and drops out like a service.
        return goods.second.sign() == 0 || !find_record(DBMG::by_code(goods.first))[DBMG::kept_in_stock];
    });
}

static bool has_closed_order(RecordView<DBRM::Stored> row)
{
    // One stored number tells both the order and its side; 0 is a row without an order.
    const auto [order, is_purchase] = rules::OrderReference::stored(row[DBRM::order]);
    if (order == 0)
        return false;
    return is_purchase ? find_record(DBAQ::by_internal_number(order))[DBAQ::fully_evaded]
                       : find_record(DBOR::by_internal_number(order))[DBOR::fully_evaded];
}

bool has_same_goods(RecordView<DBMV::Stored> movement, PiecesByArticle typed, const RowLots& lots)
{
    PiecesByArticle moved;
    for (const auto& row : scan(DBRM::by_head(movement[DBMV::number])))
        if (rules::names_article(row[DBRM::article]))
            moved[row[DBRM::article]] = moved[row[DBRM::article]] + row[DBRM::fiscal_quantity];
    leave_out_services(typed);
    leave_out_services(moved);
    // Services alone never count as the same delivery, since nothing is left to compare.
    return !typed.empty() && typed == moved && !lots.has_others_than(movement[DBMV::number]);
}

std::string question_about_same_delivery(
    RecordView<DBMV::Stored> movement, PiecesByArticle typed, const RowLots& lots, const std::string& name)
{
    bool closes_order = false;
    for (const auto& row : scan(DBRM::by_head(movement[DBMV::number])))
        closes_order |= has_closed_order(row);
    if (!closes_order || !has_same_goods(movement, std::move(typed), lots))
        return {};
    return "La stessa merce è già nel " + name
        + " dello stesso giorno, che ha evaso un ordine. Vuoi registrare anche questo?";
}

}
