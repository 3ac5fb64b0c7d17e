/*
 * Builds an order to a supplier in memory and writes it only at the end. The constructor fills the
 * head, and each row added reads its currency and date from there, so changes to these belong
 * before the rows. Rows and head are worked on through one trade, which looks at the same data
 * that is finally written. A price in a currency without a rate doesn't stop a row: the currency
 * is kept in awaited, and the whole order is refused when it is to be written.
 */
#include "norvo/orders/jobs/purchase_writer.h"

#include "common/documents.h"
#include "common/errors.h"
#include "common/orders.h"
#include "database/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBDF.h"
#include "rules/deposits.h"

namespace norvo {

// Only head and row are taken over from the usual purchase fields, so the references listed there
// don't come along. The static makes one object that outlives each draft.
static const TradeFields& at_standing_prices()
{
    static const TradeFields fields {.head = Buying::fields.head,
        .row = Buying::fields.row,
        .buys = true,
        .price = standing_purchase_price};
    return fields;
}

Result check_purchase_type(std::string_view code)
{
    const auto type = find_record(TBTD::by_code(code));
    if (!type)
        return refusal::document_type_missing;
    return kind_of(type) == Buying::document ? 0 : refusal::not_an_order_type;
}

// The trade is built on the bytes of a head that is filled afterwards in place. Type and party
// must be set before their terms are taken, and the answer on expenses comes last because it is
// read from the party found by then.
PurchaseDraft::PurchaseDraft(
    std::string_view supplier, std::string_view type, DayNumber date, std::string_view deposit)
    : trade(at_standing_prices(), order.head.bytes(), rows)
{
    order.head = new_order<Buying>(date);
    order.head.set(DBAQ::type, type).set(DBAQ::party, supplier).set(DBAQ::carried_by, DBDF::by_sender);
    take_type_and_party(trade);
    order.head.set(DBAQ::charges_expenses, trade.party()[DBCF::CFsp]);
    if (!deposit.empty())
        order.head.set(DBAQ::to_warehouse, warehouse_code(zrt_udp.warehouse)).set(DBAQ::to_deposit, deposit);
}

bool PurchaseDraft::ro_to_acq(std::string_view code, const rules::Dec& quantity)
{
    const Article* const article = trade.article(code);
    if (!article)
        return false;
    const rules::Dec least = (*article)[DBMG::minimum_purchase];
    // Inserting at the row count appends, which is why order.rows.back() below is this same row.
    const TradeRow row = trade.insert_row(trade.row_count());
    scrivo_riga(trade, row, *article);
    // Written only when a currency is found, so that a later row with a good price doesn't clear
    // what an earlier one left.
    if (const std::string currency = currency_awaited(trade, row); !currency.empty())
        awaited = currency;
    // With a least purchase of 100, a request for 60 becomes 100 and one for 150 stays 150. An
    // order of day 1000 with 7 days of reordering is due on day 1007.
    order.rows.back()
        .set(DBRA::quantity, rules::RowQuantity(quantity.compare(least) < 0 ? least : quantity))
        .set(DBRA::account, (*article)[DBMG::purchase_account])
        // Prices that await a rate are still in euro.
        .set(DBRA::currency, awaits_rate(trade.head) ? "" : order.head[DBAQ::currency])
        .set(DBRA::delivery_date,
            static_cast<DayNumber>(order.head[DBAQ::date] + (*article)[DBMG::planned_reorder_days]));
    scrivo_rigastato(trade, row);
    return true;
}

bool PurchaseDraft::ro_to_acq(std::string_view code, const rules::Dec& quantity, const rules::LireEuro& price,
    DayNumber delivery, const SettleRow& settle)
{
    // The other overload may note the currency of a list price that is replaced here. Putting the
    // old value back drops that note, but keeps one left by an earlier row.
    const std::string awaited_by_others = awaited;
    if (!ro_to_acq(code, quantity))
        return false;
    awaited = awaited_by_others;
    order.rows.back()
        .set(DBRA::quantity, rules::RowQuantity(quantity))
        .set(DBRA::price, price)
        .set(DBRA::discount, "")
        .set(DBRA::delivery_date, delivery);
    // The caller's changes come before the row's state is written again, so that they are in the
    // row by then.
    const TradeRow row = trade.row(trade.row_count() - 1);
    if (settle)
        settle(row);
    scrivo_rigastato(trade, row);
    return true;
}

void PurchaseDraft::add_text_row(std::string_view text, std::uint32_t printed_on)
{
    norvo::add_text_row(trade, text, printed_on);
}

Result PurchaseDraft::genera_dbaq_from_rowlist(OrderNumber number)
{
    if (const Result fit = check_purchase_type(order.head[DBAQ::type]); !fit.ok())
        return fit;
    if (trade.party().blank(DBCF::CFCD))
        return refusal::not_in_archive;
    // An order that gets its number at confirmation may still wait for the rate of its own
    // currency; one numbered now may not. A row's awaited currency refuses both.
    if (!awaited.empty() || (number != OrderNumber::at_confirmation && awaits_rate(trade.head)))
        return refusal::currency_without_rate;
    rules::Totals totals;
    if (const Result added = Upd_Castle_and_Tot(trade, totals); !added.ok())
        return added;
    // Checked after the totals, so that a failed read while totalling also keeps the order from
    // being written.
    if (const Result whole = answers.result(); !whole.ok())
        return whole;
    return write_order<Buying>(order, number);
}

}
