/*
 * Collects the rows of a customer's confirmed orders that still have something to evade, with the
 * stock available for them. Each order's head is filtered first, then the whole order is read, and
 * its rows are picked in their own sequence. The orders with no such row are dropped, and the rest
 * are sorted at the end.
 */
#include "norvo/orders/open_rows.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/stock_tables.h"
#include "rules/row_traits.h"
#include "rules/stock.h"

namespace norvo {

static OpenOrderRow with_stock(
    Trade& order, const Record<DBRO::Stored>& row, const rules::DepositKinds& kinds)
{
    // Available starts without a value and stays so for an unknown article or one not kept in
    // stock, which differs from a stock of 0.
    OpenOrderRow open {row, row[DBRO::article], {}};
    const Article* const article = order.article(open.code);
    if (!article)
        return open;
    // Done before the test on stock, so that articles without stock get the other code too. The
    // stock is still that of the article found by the row's own code.
    if (is_on(program_option::reseller) && !article->blank(DBMG::alternative_code))
        open.code = (*article)[DBMG::alternative_code];
    if (!(*article)[DBMG::kept_in_stock])
        return open;
    const std::string deposit = order.head[&OfHead::from_deposit];
    const rules::Stock stock = rules::stock_on_hand(*article);
    open.available = deposit.empty() ? calcgiac(stock, rules::own_deposits, kinds).available
                                     : stock_in(*article, deposit);
    return open;
}

static OpenOrderRows open_rows_of(OrderOf<Selling>& order, const rules::DepositKinds& kinds)
{
    OrderTrade<Selling> trade(order);
    OpenOrderRows open {order.head, {}, {}};
    for (const auto& row : order.rows) {
        // Taken for each row before any is left out, so the traits follow the positions in the
        // order. A description, an evaded article, an open article and a description give four
        // traits but two rows.
        open.traits.push_back(rules::traits_of<Selling>(row));
        // Differs from 0 rather than exceeds it, so a negative open quantity counts as well.
        if (rules::is_description(row[DBRO::article]) ? !open.rows.empty()
                                                      : rules::open_in_row<Selling>(row).sign() != 0)
            open.rows.push_back(with_stock(trade, row, kinds));
    }
    return open;
}

Result righe_altri_ord(std::string_view customer, std::vector<OpenOrderRows>& orders)
{
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    auto heads = scan(DBOR::by_party(customer));
    for (const auto& head : heads) {
        if (!head[DBOR::confirmed] || head[DBOR::fully_evaded])
            continue;
        OrderOf<Selling> order;
        // A card that can't be read ends the search at once; the orders found until then stay in
        // the list, not yet sorted.
        if (const Result read = read_card(head[DBOR::internal_number], order); !read.ok())
            return read;
        if (OpenOrderRows open = open_rows_of(order, kinds); !open.rows.empty())
            orders.push_back(std::move(open));
    }
    // Sorts the whole list, with whatever the caller had in it already.
    std::ranges::sort(
        orders, {}, [](const OpenOrderRows& order) { return order.head[DBOR::internal_number]; });
    return heads.result();
}

}
