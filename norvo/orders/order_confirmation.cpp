/*
 * Turns a stored draft into a numbered order, for customers and suppliers alike. The order's
 * record lock is taken before the order is read and held to the end, so what `agreed` was shown is
 * what gets the number. The type's lock comes only after the answer, and the number is drawn under
 * it, just before one transaction writes both the type's last number and the order.
 */
#include "norvo/orders/order_confirmation.h"

#include "common/documents.h"
#include "common/errors.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/open_card.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"

namespace norvo {

// The order's number and date become its type's last.
template <class Side> static Result write_confirmed(OrderOf<Side>& order, TypeLock& numbers)
{
    const TradeHead head(Side::fields.head, order.head.bytes());
    Transaction transaction;
    Result result = numbers.store(head[&OfHead::number], head[&OfHead::date]);
    // The stored record is changed in place, not replaced by the copy that was read: the corrected
    // party, the number and the confirmed mark are what is put into it.
    if (result.ok())
        result = change_card<typename Side::Head>(order.number(), [&](auto& stored) {
            const TradeHead confirmed(Side::fields.head, stored.bytes());
            take_corrected_party(confirmed);
            confirmed.set(&OfHead::number, head[&OfHead::number]);
            return stored.set(Side::confirmed), 0;
        });
    return result.ok() ? transaction.commit() : result;
}

// Refused while somebody else changes it.
template <class Side>
static Result read_locked(std::int32_t internal_number, RecordLock& lock, OrderOf<Side>& order)
{
    if (const Result locked = lock.take(Side::Head::code, internal_number, nullptr); !locked.ok())
        return locked == database::code::held_elsewhere ? Result(refusal::card_in_use) : locked;
    // A positive answer of read_card counts as success here; negative ones pass through as errors.
    return std::min<std::int32_t>(read_card(internal_number, order), 0);
}

template <class Side>
Result confirm_order(std::int32_t internal_number, const std::function<Result(const OrderOf<Side>&)>& agreed)
{
    RecordLock lock;
    OrderOf<Side> order;
    // For an order that is confirmed already `read` is 0, so the caller gets success without
    // `agreed` having been called.
    if (const Result read = read_locked<Side>(internal_number, lock, order);
        !read.ok() || order.head[Side::confirmed])
        return read;
    const TradeHead head(Side::fields.head, order.head.bytes());
    if (awaits_rate(head))  // whatever the table says by now: its prices aren't in that currency yet
        return rate_missing(Side::fields);
    if (const auto type = find_record(TBTD::by_code(head[&OfHead::type])); type.missing())
        return refusal::numbering_missing;
    take_corrected_party(head);
    if (const Result answer = agreed ? agreed(order) : Result(); answer != 0)
        return answer;
    TypeLock numbers;
    if (const Result taken = getlock_td_num(head[&OfHead::type], numbers); !taken.ok())
        return taken;
    head.set(&OfHead::number, numbers.next_number());
    return write_confirmed<Side>(order, numbers);
}

template Result confirm_order<Selling>(std::int32_t, const std::function<Result(const OrderOf<Selling>&)>&);
template Result confirm_order<Buying>(std::int32_t, const std::function<Result(const OrderOf<Buying>&)>&);

}
