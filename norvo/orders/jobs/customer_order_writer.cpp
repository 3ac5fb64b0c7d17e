/*
 * Builds a customer's order in memory and writes it at the end. The constructor fills the head
 * from the type and the customer, later calls change terms or append rows, and
 * genera_dbor_from_rowlist totals and stores the whole. `trade` is laid over the bytes of `order`
 * and its rows, so both see the same values. A row copies currency and delivery date from the head
 * when it is added, so changes to the head come before the rows.
 */
#include "norvo/orders/jobs/customer_order_writer.h"

#include "common/errors.h"
#include "common/orders.h"
#include "database/records.h"
#include "norvo/sales/document.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/trade_totals.h"
#include "records/TBSC.h"
#include "rules/evasion.h"
#include "rules/stock_value.h"

namespace norvo {

static const TradeFields& at_given_prices()
{
    // Pricing answers true and leaves the row alone, so the price that a caller gives stands; the
    // rest is as in Selling.
    static const TradeFields fields {.head = Selling::fields.head,
        .row = Selling::fields.row,
        .payments = Selling::fields.payments,
        .price = [](Trade&, TradeRow) { return true; },
        .keeps_last_band = Selling::fields.keeps_last_band};
    return fields;
}

CustomerOrderDraft::CustomerOrderDraft(std::string_view customer, std::string_view type, DayNumber date)
    : trade(at_given_prices(), order.head.bytes(), stored_rows)
{
    order.head = new_order<Selling>(date);
    // Both must be in the head first: take_type_and_party works from what it names.
    order.head.set(DBOR::type, type).set(DBOR::party, customer);
    take_type_and_party(trade);
    if (order.head.blank(DBOR::carrier))
        order.head.set(DBOR::carried_by, DBDF::by_sender);
}

void CustomerOrderDraft::use_own_currency()
{
    if (!rules::is_foreign(order.head[DBOR::currency]))
        return;
    order.head.set(DBOR::currency, "");
    take_currency(trade.head);
    if (!order.head.blank(DBOR::transport))
        order.head.set(DBOR::transport, trade.party()[DBCF::CFtr]);
    df_updincasso(trade.head);
}

void CustomerOrderDraft::use_payment(std::string_view terms)
{
    const auto of_customer = find_record(TBSC::by_code(trade.party()[DBCF::discount_code]));
    order.head.set(DBOR::payment, terms).set(DBOR::discount, of_customer[TBSC::SCSC]);
    // A discount that is refused is left blank, and the caller isn't told.
    if (!take_discount(trade.head).ok())
        order.head.set(DBOR::discount, "");
    take_payment(trade.head);
}

bool CustomerOrderDraft::take_destination(std::string_view customer)
{
    // Looked up before the head is touched, so a false answer leaves the order as it was.
    if (customer.empty() || !has_record(DBCF::by_code(customer)))
        return false;
    order.head.set(DBOR::destination, customer);
    norvo::take_destination(trade);
    return true;
}

bool CustomerOrderDraft::ro_to_ord(std::string_view code, const rules::Dec& quantity,
    const rules::LireEuro& price, DayNumber delivery, const SettleRow& settle)
{
    const Article* const article = trade.article(code);
    if (!article)
        return false;
    const TradeRow row = trade.insert_row(trade.row_count());
    // The article's proposals are written first, so that the given values below replace them.
    scrivo_riga(trade, row, *article);
    row.set(&OfRow::quantity, rules::RowQuantity(quantity));
    row.set(&OfRow::price, price);
    row.set(&OfRow::surcharge, {});
    row.set(&OfRow::cost, rules::supplier_price(*article));
    // Kept from before `settle`, to tell what it changed: if it sets only another agent,
    // row_term::agent is noted beside price and discount, and row_term::cost isn't.
    const std::string agent = row[&OfRow::agent];
    const rules::LireEuro cost = row[&OfRow::cost];
    if (settle)
        settle(row);
    // What the flow doesn't say is as the cards propose it, and follows them: above all the VAT code.
    note_typed(row,
        typed_terms_are_known | row_term::price | row_term::discount
            | (row[&OfRow::agent] == agent ? 0 : row_term::agent)
            | (row[&OfRow::cost] == cost ? 0 : row_term::cost));
    // The new row is the last one, since it was inserted at row_count(). A delivery of 0 stands
    // for the head's date.
    order.rows.back()
        .set(DBRO::currency, order.head[DBOR::currency])
        .set(DBRO::delivery_date, delivery ? delivery : order.head[DBOR::delivery_date]);
    scrivo_rigastato(trade, row);
    return true;
}

void CustomerOrderDraft::refer_rows_to(std::string_view reference)
{
    for (auto& row : order.rows) {
        if (!rules::is_description(row[DBRO::article]))
            row.set(DBRO::reference, reference);
    }
}

void CustomerOrderDraft::describe(std::string_view text)
{
    aggiungi_righe_desc(trade, trade.row_count(), text);
}

void CustomerOrderDraft::add_text_row(std::string_view text, std::uint32_t printed_on)
{
    norvo::add_text_row(trade, text, printed_on);
}

Result CustomerOrderDraft::genera_dbor_from_rowlist(Number number)
{
    if (kind_of(find_record(TBTD::by_code(order.head[DBOR::type]))) != Selling::document)
        return refusal::not_an_order_type;
    if (trade.party().blank(DBCF::CFCD))
        return refusal::not_in_archive;
    rules::Totals totals;
    if (const Result added = Upd_Castle_and_Tot(trade, totals); !added.ok())
        return added;
    // `answers` is the first member, so it has watched since before the head was filled; a failed
    // read in an earlier call stops the writing here.
    if (const Result whole = answers.result(); !whole.ok())
        return whole;
    RemainingCredit credit;
    update_orsf(order.head, credit);
    return write_order<Selling>(order, number);
}

}
