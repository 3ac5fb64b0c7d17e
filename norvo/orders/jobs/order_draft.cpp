/*
 * Appends lines of text to a draft and stores finished orders, either as drafts without a number
 * or confirmed, with a number taken now or given in the head. write_order works on its own copy,
 * so the number and the confirmation don't reach the caller's order.
 */
#include "norvo/orders/jobs/order_draft.h"

#include "database/records.h"
#include "database/transaction.h"
#include "norvo/trade/trade_rows.h"

namespace norvo {

void add_text_row(Trade& trade, std::string_view text, std::uint32_t printed_on)
{
    const TradeRow row = trade.insert_row(trade.row_count());
    make_description(row, text);
    row.set(&OfRow::printed_on, printed_on);
}

template <class Side> static Result add_draft(OrderOf<Side>& order)
{
    TradeHead(Side::fields.head, order.head.bytes()).set(&OfHead::number, 0);
    return add_card(order);
}

template <class Side> Result write_order(OrderOf<Side> order, OrderNumber number)
{
    if (number == OrderNumber::at_confirmation)
        return add_draft<Side>(order);
    const TradeHead head(Side::fields.head, order.head.bytes());
    // Declared before the transaction and so released after it: nobody else takes a number until
    // this one is committed or dropped.
    TypeLock numbers;
    if (number == OrderNumber::next) {
        const Result taken = getlock_td_num(head[&OfHead::type], numbers);
        if (taken == database::code::cancelled)
            return add_draft<Side>(order);
        if (!taken.ok())
            return taken;
        head.set(&OfHead::number, numbers.next_number());
    }
    Transaction transaction;
    order.head.set(Side::confirmed);
    // The counter is stored in the same transaction as the order, so a failed write uses up no
    // number. A given number leaves the counter alone.
    Result result
        = number == OrderNumber::next ? numbers.store(head[&OfHead::number], head[&OfHead::date]) : Result();
    if (result.ok())
        result = add_card(order);
    if (result.ok())
        if (const Result committed = transaction.commit(); !committed.ok())
            return committed;
    return result;
}

template Result write_order<Selling>(OrderOf<Selling>, OrderNumber);
template Result write_order<Buying>(OrderOf<Buying>, OrderNumber);

}
