#include "norvo/exchange/cards/contradictions.h"

#include "common/upkeep.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/trade/kept_terms.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

static database::CardImage image_of(Card& card)
{
    return {{card.bytes().begin(), card.bytes().end()}, {card.all_rows().begin(), card.all_rows().end()}};
}

static bool is_balanced(const database::StoredEntry& entry)
{
    AccountTurnover turnover;
    for (const auto& row : entry.rows)
        turnover += turnover_of(row);
    return turnover.balance().sign() == 0;
}

static bool has_its_totals(Trade& trade)
{
    rules::Totals totals;
    if (!_upd_Castle_and_Tot(trade, totals).ok())
        return false;
    const auto same = [&](OfHead::Amount OfHead::*role, const rules::LireEuro& amount) {
        return !trade.head.has(role) || in_account_currency(trade.head[role]) == in_account_currency(amount);
    };
    return same(&OfHead::total, totals.total) && same(&OfHead::vat, totals.vat)
        && same(&OfHead::taxable, totals.taxable);
}

// Only of rows in the article's first unit is it known how many pieces they are: the other may have held more
// when they were written.
static bool has_its_pieces(RecordView<DBMG::Stored> article, std::string_view unit, const rules::RowUnit& row)
{
    return unit != article[DBMG::unit] || row.quantity.typed() == row.pieces;
}

static bool has_its_pieces(Trade& trade, TradeRow row)
{
    const Article* const article = is_article(row) ? trade.article_of(row) : nullptr;
    return !article
        || has_its_pieces(*article, row[&OfRow::unit], {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]});
}

static bool has_its_pieces(const Record<DBRM::Stored>& row)
{
    const auto article = find_record(DBMG::by_code(row[DBRM::article]));
    return !article
        || has_its_pieces(article, row[DBRM::unit], {row[DBRM::quantity], row[DBRM::fiscal_quantity]});
}

static std::vector<std::int32_t> contradictions_in(Trade& trade)
{
    std::vector<std::int32_t> found;
    if (!has_its_totals(trade))
        found.push_back(warning::totals_against_rows);
    for (std::size_t i = 0; i < trade.row_count(); ++i)
        if (!has_its_pieces(trade, trade.row(i))) {
            found.push_back(warning::pieces_against_quantity);
            break;
        }
    return found;
}

template <class Side> static std::vector<std::int32_t> contradictions_in_order(Card& card)
{
    OrderOf<Side> order(image_of(card));
    OrderTrade<Side> trade(order);
    return contradictions_in(trade);
}

std::vector<std::int32_t> contradictions_in(Code archive, Card& card)
{
    using Warnings = std::vector<std::int32_t>;
    switch (archive) {
    case DBPN::code:
        return is_balanced(database::StoredEntry(image_of(card))) ? Warnings()
                                                                  : Warnings {warning::entry_came_unbalanced};
    case DBMV::code: {
        const WholeCard<DBMV::Stored, DBRM::Stored> movement(image_of(card));
        const bool is_right
            = std::ranges::all_of(movement.rows, [](const auto& row) { return has_its_pieces(row); });
        return is_right ? Warnings() : Warnings {warning::pieces_against_quantity};
    }
    case DBDF::code: {
        Document document(image_of(card));
        DocumentTrade trade(document);
        find_terms(trade);
        return contradictions_in(trade);
    }
    case DBOR::code:
        return contradictions_in_order<Selling>(card);
    case DBAQ::code:
        return contradictions_in_order<Buying>(card);
    default:
        return {};
    }
}

}
