/*
 * Gives the row of a customer's order its agreement or its cost, and answers 0 or the refusal that
 * applies.
 */
#include "norvo/orders/order_prices.h"

#include "common/errors-sales.h"
#include "common/orders.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBOR.h"

namespace norvo {

using rules::LireEuro;

std::int32_t take_order_agreement(Trade& order, TradeRow row)
{
    const RecordView<DBOR::Stored> head(order.head.bytes);
    if (is_on(program_option::reseller) && (head[DBOR::partly_evaded] || head[DBOR::fully_evaded]))
        return refusal::row_of_evaded_order;
    // A row without an agreement isn't refused: its cost is worked out from the article, or is
    // empty when there is none.
    if (row[&OfRow::agreement].empty()) {
        const Article* const article = order.article_of(row);
        row.set(&OfRow::cost, article ? fill_std_ropm(*article) : LireEuro());
        return 0;
    }
    return take_agreement(order, row) ? 0 : refusal::article_not_in_agreement;
}

}
